-- Program versions, the maker's notices and consents.

create table erp_update (
    gubun            text,  -- '2' = this program
    update_info_path text,
    root_id          text,
    root_pwd         text,
    version          text,  -- current release, = ess_upgrade.upgrade_version
    primary key (gubun)
);
comment on table erp_update is 'Current release and update address per program; entered by the maker';

create table ess_upgrade (
    upgrade_type        text,  -- codes as erp_update.gubun
    upgrade_version     text,  -- compared as text with file version
    upgrade_title       text,
    upgrade_note        text,
    upgrade_create_date timestamp,
    primary key (upgrade_type, upgrade_version)
);
comment on table ess_upgrade is 'Release notes; entered by the maker';

create table erp_file_checksum (
    file_name text,  -- without folders, in any case: 'vornaerpdll.cab'
    sha256    text,  -- hexadecimal
    primary key (file_name)
);
comment on table erp_file_checksum is 'Checksums of the downloads that are run or loaded; entered by the maker';

create table erp_notice (
    en_idx       text,  -- notice key
    vendor_idx   text,  -- publisher; ref ecm_vendor
    title_txt    text,
    note_txt     text,  -- text; lines end with CR
    view_type    text,  -- 'ALL', 'ERP' and others
    view_kind    text,  -- ref system_option_list type ERP_NOTICE
    all_yn       text,  -- 'Y' for all franchises
    valid_use_yn text,  -- 'Y' only between valid_start and valid_end
    valid_start  text,  -- 'YYYY-MM-DD'
    valid_end    text,  -- 'YYYY-MM-DD'
    reg_date     timestamp,
    use_yn       text,  -- 'Y' in use
    delete_yn    text,  -- 'Y' deleted
    primary key (en_idx)
);
comment on table erp_notice is 'Service notices of the maker to all franchises; entered by the maker (the tenants have another table of this name)';

create table erp_notice_list (
    en_idx              text,  -- ref directory.erp_notice
    gubun               text,  -- '1' franchise row, '2' store row
    franchise_idx       text,  -- ref ecm_franchise
    store_idx           text,  -- ref ecm_store_info
    fran_store_all_type text,  -- 'A', 'F' and others
    store_all_yn        text
);
create index on erp_notice_list (en_idx, gubun, franchise_idx);
create index on erp_notice_list (store_idx);
comment on table erp_notice_list is 'Franchises and stores a service notice is addressed to; entered by the maker';

create table erp_notice_add_file (
    en_idx         text,  -- ref directory.erp_notice
    ftp_path_name1 text,  -- path on the file server
    ftp_path_name2 text,  -- path on the file server
    ftp_path_name3 text,  -- path on the file server
    ftp_path_name4 text,  -- path on the file server
    ftp_path_name5 text,  -- path on the file server
    primary key (en_idx)
);
comment on table erp_notice_add_file is 'Image paths of a service notice; entered by the maker';

create table erp_store_consent (
    consent_idx   text,
    consent_code  text,  -- CALLBACK
    consent_type  text,
    g_franchise   text,
    g_store       text,
    g_vendor      text,
    is_popup      text,
    title         text,
    txt           text,
    file_name     text,
    ftp_path_name text,
    use_yn        text,  -- 'Y' in use
    primary key (consent_idx)
);
create index on erp_store_consent (consent_code);
comment on table erp_store_consent is 'Consent texts for services; entered by the maker';

create table erp_store_consent_list (
    consent_list_idx   text,  -- given by the database
    consent_idx        text,  -- ref erp_store_consent
    g_fsv              text,  -- 'F' franchise, 'S' store
    fsv_idx            text,  -- franchise or store key
    data_info          text,  -- 'N' = presented, not given
    data_info_reg_date timestamp,
    check_count        integer default 0,
    primary key (consent_list_idx)
);
create index on erp_store_consent_list (consent_idx, g_fsv, fsv_idx);
comment on table erp_store_consent_list is 'Consents presented to and given by franchises and stores';
