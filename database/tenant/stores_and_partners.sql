-- Store extras, regions, delivery courses, suppliers, centres, consignors.

create table edm_store_erp2 (
    store_idx       text,  -- store key; ref ecm_store_info
    contract_date   text,  -- date of the first contract, text 'YYYY-MM-DD'
    transfer_date   text,  -- date of the last transfer of the store to a new owner, same form
    store_area_size text,  -- floor area in square metres, as typed
    primary key (store_idx)
);
comment on table edm_store_erp2 is 'Contract data of a store, kept for one client; rows are entered by the maker';

create table edm_store_erp_extend (
    store_idx     text,  -- store key; ref ecm_store_info
    bankbook_code text,  -- head-office bank account; ref ecm_bankbook
    primary key (store_idx)
);
comment on table edm_store_erp_extend is 'Bank account printed for a store';

create table erp_store_ext (
    store_idx             text,  -- ref ecm_store_info
    balju_form_type_store text,  -- store's own form: 'POS_TYPE' or 'GRID_TYPE'
    bfts_default          text,  -- 'Y': the store follows the franchise default; 'N': its own form applies
    primary key (store_idx)
);
comment on table erp_store_ext is 'Order form chosen for a store';

create table ecm_zone (
    franchise_idx text,  -- ref ecm_franchise
    zone_type     text,  -- '1' region, '2' trade area
    zone_code     text,  -- given by the database; from 101 in a franchise group
    zone_name     text,  -- unique per franchise over both types, upper case; max 20
    brand_idx     text,  -- not used
    zone_use_yn   text default 'Y',  -- 'Y' in use
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, zone_type, zone_code)
);
comment on table ecm_zone is 'Regions and trade areas';

create table ecm_baesongcourse (
    franchise_idx        text,  -- ref ecm_franchise
    baesongcourse_code   text,  -- '001' to '100' own, from '101' of the group
    baesongcourse_day    text,  -- delivery weekday '01' Sunday to '07' Saturday
    baesongcourse_name   text,  -- the same on every row of the course; max 120
    baesongcourse_time   text,  -- order window: weekday, hour, weekday, hour, two digits each
    center_code          text,  -- centre that owns the course, one client only; empty = head office
    upd_dt               text,  -- 'YYYY-MM-DD HH24:MI:SS'
    baesongcourse_use_yn text default 'Y'
);
create index on ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day);
comment on table ecm_baesongcourse is 'Delivery courses, one row per course and delivery weekday';

create table edm_baesongcourse_day (
    franchise_idx      text,  -- ref ecm_franchise
    baesongcourse_code text,
    use_yn             integer,  -- 1: order and ship dates come from proc_store_baesongcourse
    primary key (franchise_idx, baesongcourse_code)
);
comment on table edm_baesongcourse_day is 'Mark of a delivery course, set in maintenance mode';

create table ecm_baesongcar (
    franchise_idx       text,  -- ref ecm_franchise
    baesongcar_code     text,  -- three digits
    baesongcar_name     text,  -- max 120
    baesongcar_gisa     text,  -- driver; max 120
    baesongcar_gisa_tel text,  -- driver's telephone; max 120
    baesongcar_use_yn   text,  -- 'Y' in use
    upd_dt              text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, baesongcar_code)
);
comment on table ecm_baesongcar is 'Delivery cars';

create table erp_adv_board (
    store_idx        text,  -- store key
    adv_idx          text,  -- image
    seq              integer,  -- always 1
    start_date       text,  -- first day, 'YYYYMMDD'
    end_date         text,  -- last day, 'YYYYMMDD'
    add_filename     text,  -- name of the picked file
    add_fullfilename text,  -- image's name on the file server: "Adv\, store key, image key and file name
    reg_dt           timestamp,
    upd_dt           timestamp,
    use_yn           text,  -- 'Y' in use, 'N' not
    primary key (store_idx, adv_idx, seq)
);
comment on table erp_adv_board is 'Image ads shown by a store';

create table ecm_purchasecompany (
    franchise_idx                 text,  -- ref ecm_franchise
    purchase_code                 text,  -- three digits
    purchase_name                 text,  -- unique within the franchise; max 120
    purchase_id                   text,  -- login, upper case, unique over all franchises; max 12
    purchase_pw                   text,  -- hash of the password
    purchase_ceo_nm               text,  -- representative; max 10
    purchase_biz_no               text,  -- business registration number; max 12
    purchase_corporate_no         text,  -- resident or corporate registration number; max 15
    purchase_corporate_type       text,  -- '1' individual, '2' corporation
    purchase_business_type        text,  -- type of business; max 50
    purchase_business_condition   text,  -- business condition; max 50
    purchase_empnm                text,  -- person in charge; max 12
    purchase_emp_telno            text,  -- telephone of the person in charge; max 20
    purchase_business_telno       text,  -- business telephone; max 20
    purchase_business_fax         text,  -- max 20
    purchase_email                text,  -- e-mail address; max 30
    purchase_bigo                 text,  -- remark; max 100
    purchase_zip_no               text,  -- post code, only from the post-code search; max 7
    purchase_addr                 text,  -- address, only from the post-code search; max 100
    purchase_addrdetail           text,  -- address detail; max 100
    purchase_bank                 text,  -- bank name; max 30
    purchase_bankno               text,  -- account number; max 30
    purchase_order_day            text,  -- seven characters from Sunday, '1' = order day
    purchase_direct_order         text,  -- 'Y' takes direct orders
    purchase_normal_order         text,  -- 'Y' takes ordinary orders
    purchase_tax_type             text,  -- '1' taxable, '2' tax-free, '0' not chosen
    purchase_distribution_caltype text,  -- 'Y' settled through logistics
    purchase_store_caltype        text,  -- 'Y' settled by the stores
    purchase_use_yn               text,  -- 'Y' in use
    reg_dt                        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, purchase_code)
);
comment on table ecm_purchasecompany is 'Suppliers of head office';

create table ecm_controlcenter (
    franchise_idx             text,  -- ref ecm_franchise
    center_code               text,  -- three digits; from 101 those of a franchise group
    center_name               text,  -- unique within the franchise; max 120
    center_id                 text,  -- login, upper case; max 12
    center_pw                 text,  -- hash of the login's password
    center_ceo_nm             text,  -- representative; max 10
    center_biz_no             text,  -- business number, as typed; max 12
    center_corporate_no       text,  -- resident or corporate registration number; max 15
    center_corporate_type     text,  -- '1' individual, '2' corporation
    center_business_type      text,  -- type of business; max 50
    center_business_condition text,  -- business condition; max 50
    center_empnm              text,  -- person in charge; max 20
    center_emp_telno          text,  -- telephone of the person in charge; max 20
    center_business_telno     text,  -- business telephone; max 20
    center_business_fax       text,  -- max 20
    center_zip_no             text,  -- post code, only from the post-code search; max 7
    center_addr               text,  -- address, only from the post-code search; max 100
    center_addrdetail         text,  -- address detail, typed; max 100
    center_use_yn             text,  -- 'Y' in use
    reg_dt                    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, center_code)
);
comment on table ecm_controlcenter is 'Logistics centres';

create table ecm_sub_controlcenter (
    franchise_idx     text,  -- ref ecm_franchise
    center_code       text,  -- ref ecm_controlcenter
    sub_center_code   text,  -- three digits
    sub_center_name   text,  -- max 120
    sub_center_use_yn text,  -- 'Y' in use, 'N' not
    primary key (franchise_idx, center_code, sub_center_code)
);
comment on table ecm_sub_controlcenter is 'Sub-centres of a logistics centre';

create table ecm_consignor (
    franchise_idx           text,  -- ref ecm_franchise
    cons_code               text,  -- three digits
    cons_name               text,  -- unique within the franchise; max 120
    cons_id                 text,  -- login, upper case, unique over all franchises; max 12
    cons_pw                 text,  -- hash of the login's password
    cons_ceo_nm             text,  -- representative; max 10
    cons_biz_no             text,  -- business registration number; max 12
    cons_corporate_no       text,  -- resident or corporate registration number; max 15
    cons_corporate_type     text,  -- '1' individual, '2' corporation
    cons_business_type      text,  -- type of business; max 50
    cons_business_condition text,  -- business condition; max 50
    cons_empnm              text,  -- person in charge; required; max 12
    cons_emp_telno          text,  -- telephone of the person in charge; max 20
    cons_business_telno     text,  -- business telephone; max 20
    cons_business_fax       text,  -- fax number; max 20
    cons_zip_no             text,  -- post code, only from the post-code search; max 7
    cons_addr               text,  -- address, only from the post-code search; max 100
    cons_addrdetail         text,  -- address detail; max 100
    pur_cd                  text,  -- consignor's company code, free text; max 5
    cons_commission         text,  -- commission rate, free text; max 2
    cons_use_yn             text,  -- 'Y' in use
    reg_dt                  text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                  text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, cons_code)
);
comment on table ecm_consignor is 'Consignor companies';

create table edm_vbank (
    franchise_idx      text,  -- ref ecm_franchise
    franchise_or_brand text,  -- 'F' franchise, 'B' brand
    brand_idx          text,  -- brand key; the franchise key in rows of kind 'F'
    vbank_id           text,  -- member ID at the service
    vbank_pwd          text,  -- password at the service
    vbank_use_yn       text,  -- 'Y' service on
    primary key (franchise_idx, franchise_or_brand, brand_idx)
);
comment on table edm_vbank is 'Virtual-account service of a franchise or brand; entered by the maker';

create table erp_vbank (
    vbank_idx          text,
    franchise_idx      text,  -- ref ecm_franchise
    store_idx          text,  -- store key; ref ecm_store_info
    store_nm           text,  -- name of the store then
    vb_bank_code       text,  -- ref local_option_list type VIRTUALACCOUNT
    vb_bank_name       text,  -- name of the bank then
    vb_account_holder  text,  -- max 12
    vb_virtual_account text,  -- account number given by the service; max 15
    vb_etc1            text,  -- owner: a brand, or empty for the franchise
    vb_etc2            text,  -- not used
    vb_etc3            text,  -- not used
    vb_issue           text,  -- issued, 'YYYYMMDD'
    vb_use_yn          text,  -- 'Y' in use
    regdate            timestamp,
    primary key (vbank_idx)
);
create index on erp_vbank (franchise_idx, store_idx);
create index on erp_vbank (vb_virtual_account);
comment on table erp_vbank is 'Virtual accounts issued to stores';

create table ecm_bankbook (
    franchise_idx      text,  -- ref ecm_franchise
    bankbook_code      text,
    bank_name          text,
    bank_account       text,
    bank_fran_or_store text,  -- '1' franchise account, '3' centre account
    bank_store_idx     text,  -- centre code of a centre account
    bank_note          text,
    bank_use_yn        text,
    reg_date           timestamp,
    primary key (franchise_idx, bankbook_code)
);
comment on table ecm_bankbook is 'Bank accounts of a franchise or centre';

create table ecm_ipgeum_record (
    store_idx         text,  -- ref ecm_store_info
    reg_date          timestamp,
    center_code       text,  -- logistics centre; ref ecm_controlcenter
    ipgeum_date       text,  -- 'YYYY-MM-DD'
    ipgeum_kind       text,  -- 'P': the amount is in ipgeum_pn_money, otherwise in ipgeum_bank_money
    ipgeum_pn_money   numeric,
    ipgeum_bank_money numeric
);
create index on ecm_ipgeum_record (store_idx, reg_date);
create index on ecm_ipgeum_record (store_idx, ipgeum_date)
    include (center_code, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money, reg_date);
comment on table ecm_ipgeum_record is 'Deposits of stores';

create table ecm_duzon_icubu_payment_code (
    franchise_idx text,  -- ref ecm_franchise
    dzn_code      text,
    primary key (franchise_idx, dzn_code)
);
comment on table ecm_duzon_icubu_payment_code is 'Withdrawal codes of the iCUBE payment link';

create table erp_loan_store (
    store_idx         text,  -- ref ecm_store_info
    store_loan_use_yn text,  -- 'Y' restricted
    reg_date          timestamp,
    reg_user          text,  -- ref erp_user
    update_date       timestamp,
    update_user       text,  -- ref erp_user
    primary key (store_idx)
);
comment on table erp_loan_store is 'Stores restricted to goods payment';

create table erp_loan (
    balju_idx text,  -- ref erp_store_balju
    state_yn  text,  -- 'Y' = paid
    reg_date  timestamp
);
create index on erp_loan (balju_idx);
comment on table erp_loan is 'Payments of orders; written by the maker''s goods-payment service';

create table erp_store_info_link_code (
    franchise_idx         text,  -- ref ecm_franchise
    store_idx             text,  -- ref ecm_store_info
    dzn_icubu_payment     text,  -- division in the accounting database
    dzn_icubu_payment_use text,  -- 'Y' linked
    primary key (franchise_idx, store_idx)
);
comment on table erp_store_info_link_code is 'Link of a store to a division of the accounting database';

create table erp_store_balju_ctrl (
    store_idx  text,  -- ref ecm_store_info
    ipgo_check text,  -- 'Y': may not order before the last goods are received
    primary key (store_idx)
);
comment on table erp_store_balju_ctrl is 'Order restrictions of a store';
