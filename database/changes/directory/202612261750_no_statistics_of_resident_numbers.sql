-- Giving the type again drops what was gathered so far.
alter table ecm_store_info alter corp_no type text, alter corp_no set statistics 0;
