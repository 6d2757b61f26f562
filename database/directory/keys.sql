-- The counters of sql_get_seq that exist from the start, so that no open transaction makes another one wait.
create sequence "key_CLAIMADDFILEIDX_5";
create sequence "key_CLAIMLISTIDX_5";
create sequence "key_CLAIMMANAGERIDX_5";
create sequence "key_CLAIMMNGTEMP_5";
create sequence "key_DAREVODU_LOGIN_5";
create sequence "key_ERPBRANDIMGMNG_5";
create sequence "key_ERPCONSENT_5";
create sequence "key_ERPNOTICE_5";
create sequence "key_ERPUSER_5";
create sequence "key_ERP_CONSENT_ADDFILE_5";
create sequence "key_ERP_CONSENT_LIST_5";
create sequence "key_MMSCONTENTS_4";
create sequence "key_WORK_GROUPWORK_5";
create sequence "key_emoticon_4";
create sequence "key_tarncashCng_4";
