-- Those that `add_store` had made: the editor showed them without either. They have paid the first price all along.
update edm_store_erp set operate_gubun = '가맹', chulgodanga_type = '1', yeosinhando = coalesce(yeosinhando, 0)
where operate_gubun is null and chulgodanga_type is null;
