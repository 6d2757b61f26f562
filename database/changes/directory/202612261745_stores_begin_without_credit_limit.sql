-- Their orders were never checked; the editor would have switched on a limit of nothing.
update edm_store_erp set yeosin_enabled = 'N' where yeosin_enabled is null and yeosinhando is null;
