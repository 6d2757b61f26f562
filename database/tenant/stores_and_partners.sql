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
    store_idx             text,  -- store; key of the table; ref ecm_store_info
    balju_form_type_store text,  -- store's own form: 'POS_TYPE' or 'GRID_TYPE'
    bfts_default          text,  -- 'Y': the store follows the franchise default; 'N': its own form applies
    primary key (store_idx)
);
comment on table erp_store_ext is 'Order form chosen for a store';

create table ecm_zone (
    franchise_idx text,  -- franchise key
    zone_type     text,  -- '1' region, '2' trade area
    zone_code     text,  -- code of the entry, assigned by the database when the row is inserted
    zone_name     text,  -- unique per franchise over both types, upper case; max 20
    brand_idx     text,  -- brand key; carried by the table, not written by the program; ref ecm_brand
    zone_use_yn   text default 'Y',  -- 'Y' entry in use; only 'Y' entries are offered in the store editor
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, zone_type, zone_code)
);
comment on table ecm_zone is 'Regions and trade areas';

create table ecm_baesongcourse (
    franchise_idx        text,  -- franchise key
    baesongcourse_code   text,  -- '001' to '100' own, from '101' of the group
    baesongcourse_day    text,  -- delivery weekday '01' Sunday to '07' Saturday
    baesongcourse_name   text,  -- course name (up to 120 characters), repeated on every row of the course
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
    use_yn             integer,  -- 0, 1
    primary key (franchise_idx, baesongcourse_code)
);
comment on table edm_baesongcourse_day is 'Mark of a delivery course, set in maintenance mode';

create table ecm_baesongcar (
    franchise_idx       text,  -- franchise key
    baesongcar_code     text,  -- car code, three digits ("000" format), made by the screen; key with the franchise
    baesongcar_name     text,  -- name of the car (up to 120 characters)
    baesongcar_gisa     text,  -- driver's name (up to 120 characters)
    baesongcar_gisa_tel text,  -- driver's telephone (up to 120 characters)
    baesongcar_use_yn   text,  -- 'Y' in use, 'N' out of use; only cars in use are offered in the store editor
    upd_dt              text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, baesongcar_code)
);
comment on table ecm_baesongcar is 'Delivery cars';

create table erp_adv_board (
    store_idx        text,  -- store key
    adv_idx          text,  -- image
    seq              integer,  -- number, always 1
    start_date       text,  -- first and last day of showing, text 'YYYYMMDD' (listed as 'YYYY-MM-DD')
    end_date         text,  -- first and last day of showing, text 'YYYYMMDD' (listed as 'YYYY-MM-DD')
    add_filename     text,  -- image's file name as chosen on the user's computer (without folder)
    add_fullfilename text,  -- image's name on the file server: "Adv\" + store key + "_" + image key + "_" + file name
    reg_dt           timestamp,  -- database time of insertion
    upd_dt           timestamp,  -- time of the last change
    use_yn           text,  -- 'Y' in use, 'N' not
    primary key (store_idx, adv_idx, seq)
);
comment on table erp_adv_board is 'Image ads shown by a store';

create table ecm_purchasecompany (
    franchise_idx                 text,  -- franchise key (12 characters)
    purchase_code                 text,  -- supplier code: a decimal number formatted "000" (three digits, zero-padded)
    purchase_name                 text,  -- supplier name; unique within the franchise, compared upper-cased; max 120
    purchase_id                   text,  -- supplier's user ID, stored trimmed and upper-cased; unique over the whole table; max 12
    purchase_pw                   text,  -- one-way hash of the password
    purchase_ceo_nm               text,  -- representative; max 10
    purchase_biz_no               text,  -- business registration number; max 12
    purchase_corporate_no         text,  -- resident or corporate registration number; max 15
    purchase_corporate_type       text,  -- '1' individual, '2' corporation; '2' by default
    purchase_business_type        text,  -- type of business; max 50
    purchase_business_condition   text,  -- business condition; max 50
    purchase_empnm                text,  -- contact person; printed width 12
    purchase_emp_telno            text,  -- telephone of the person in charge; max 20
    purchase_business_telno       text,  -- business telephone; max 20
    purchase_business_fax         text,  -- printed width 20; max 20
    purchase_email                text,  -- e-mail address; max 30
    purchase_bigo                 text,  -- remark; max 100
    purchase_zip_no               text,  -- post code, only from the post-code search; max 7
    purchase_addr                 text,  -- address, only from the post-code search; max 100
    purchase_addrdetail           text,  -- address detail; max 100
    purchase_bank                 text,  -- bank name; max 30
    purchase_bankno               text,  -- account number; max 30
    purchase_order_day            text,  -- order weekdays: seven characters '1' (order day) or '0', Sunday first
    purchase_direct_order         text,  -- direct orders: 'Y' / 'N'; 'Y' by default
    purchase_normal_order         text,  -- normal orders: 'Y' / 'N'; 'Y' by default
    purchase_tax_type             text,  -- '0' not chosen, '1' taxable, '2' tax-free; '0' by default
    purchase_distribution_caltype text,  -- settled through logistics: 'Y' / 'N'; 'Y' by default
    purchase_store_caltype        text,  -- settled by the stores: 'Y' / 'N'; 'Y' by default
    purchase_use_yn               text,  -- supplier in use: 'Y' / 'N'; 'Y' by default
    reg_dt                        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, purchase_code)
);
comment on table ecm_purchasecompany is 'Suppliers of head office';

create table ecm_controlcenter (
    franchise_idx             text,  -- franchise key of the owning head office (12 characters); ref ecm_franchise
    center_code               text,  -- centre code: a decimal number formatted "000"
    center_name               text,  -- centre name; unique within the franchise, compared upper-cased; max 120
    center_id                 text,  -- centre's login ID, stored trimmed and upper-cased; max 12
    center_pw                 text,  -- one-way hash of the centre's login password
    center_ceo_nm             text,  -- representative; max 10
    center_biz_no             text,  -- business registration number, stored as typed; max 12
    center_corporate_no       text,  -- resident or corporate registration number; max 15
    center_corporate_type     text,  -- '1' individual, '2' corporation; '2' by default
    center_business_type      text,  -- type of business; max 50
    center_business_condition text,  -- business condition; max 50
    center_empnm              text,  -- person in charge; printed width 20
    center_emp_telno          text,  -- telephone of the person in charge; max 20
    center_business_telno     text,  -- business telephone; max 20
    center_business_fax       text,  -- printed width 20; max 20
    center_zip_no             text,  -- post code, only from the post-code search; max 7
    center_addr               text,  -- address, only from the post-code search; max 100
    center_addrdetail         text,  -- address detail, typed; max 100
    center_use_yn             text,  -- 'Y' in use, 'N' not in use; most screens that offer centres list both values
    reg_dt                    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, center_code)
);
comment on table ecm_controlcenter is 'Logistics centres';

create table ecm_sub_controlcenter (
    franchise_idx     text,  -- franchise key
    center_code       text,  -- centre (ecm_controlcenter) the sub-centre belongs
    sub_center_code   text,  -- sub-centre code: a decimal number formatted "000"
    sub_center_name   text,  -- sub-centre name (120 characters)
    sub_center_use_yn text,  -- 'Y' in use, 'N' not
    primary key (franchise_idx, center_code, sub_center_code)
);
comment on table ecm_sub_controlcenter is 'Sub-centres of a logistics centre';

create table ecm_consignor (
    franchise_idx           text,  -- franchise key
    cons_code               text,  -- consignor code: a decimal number formatted "000"
    cons_name               text,  -- consignor name; unique within the franchise (exact comparison of the trimmed text); max 120
    cons_id                 text,  -- login ID, stored trimmed and upper-cased; unique over the whole table; max 12
    cons_pw                 text,  -- one-way hash of the consignor's login password
    cons_ceo_nm             text,  -- representative; max 10
    cons_biz_no             text,  -- business registration number; max 12
    cons_corporate_no       text,  -- resident or corporate registration number; max 15
    cons_corporate_type     text,  -- '1' individual, '2' corporation; '2' by default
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
    cons_use_yn             text,  -- 'Y' in use / 'N' not in use; other screens show 'N'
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
    franchise_idx      text,  -- franchise key of the logged-in franchise; ref ecm_franchise
    store_idx          text,  -- store key; ref ecm_store_info
    store_nm           text,  -- store name at registration
    vb_bank_code       text,  -- bank code: option_cd of a local_option_list row with option_type 'VIRTUALACCOUNT'
    vb_bank_name       text,  -- that row's option_nm at registration
    vb_account_holder  text,  -- account holder's name (at most 12 characters typed)
    vb_virtual_account text,  -- account number issued by the service (15-character telegram field); max 15
    vb_etc1            text,  -- owner: NULL for the franchise (head office), the brand key for a brand
    vb_etc2            text,  -- read with the row
    vb_etc3            text,  -- never written
    vb_issue           text,  -- issue date as 'YYYYMMDD', from the workstation's clock
    vb_use_yn          text,  -- 'Y' in use; 'N' after the membership was deleted
    regdate            timestamp,  -- database time of the insert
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
    reg_date           timestamp,  -- time of insert
    primary key (franchise_idx, bankbook_code)
);
comment on table ecm_bankbook is 'Bank accounts of a franchise or centre';

create table ecm_ipgeum_record (
    store_idx         text,  -- ref ecm_store_info
    reg_date          timestamp,  -- registration time
    center_code       text,  -- logistics centre; ref ecm_controlcenter
    ipgeum_date       text,  -- deposit date, compared with a 'YYYY-MM-DD' text
    ipgeum_kind       text,  -- 'P': the amount is in ipgeum_pn_money, otherwise in ipgeum_bank_money
    ipgeum_pn_money   numeric,
    ipgeum_bank_money numeric
);
create index on ecm_ipgeum_record (store_idx, reg_date);
create index on ecm_ipgeum_record (store_idx, ipgeum_date);
comment on table ecm_ipgeum_record is 'Deposits of stores';

create table ecm_duzon_icubu_payment_code (
    franchise_idx text,  -- ref ecm_franchise
    dzn_code      text,
    primary key (franchise_idx, dzn_code)
);
comment on table ecm_duzon_icubu_payment_code is 'Withdrawal codes of the iCUBE payment link';

create table erp_loan_store (
    store_idx         text,  -- store; key of the table; ref ecm_store_info
    store_loan_use_yn text,  -- 'Y': restricted; 'N': not restricted
    reg_date          timestamp,  -- database time when the row was inserted
    reg_user          text,  -- logged-in user who inserted it; ref erp_user
    update_date       timestamp,  -- database time of the last switch after the insert
    update_user       text,  -- logged-in user of the last switch; ref erp_user
    primary key (store_idx)
);
comment on table erp_loan_store is 'Stores restricted to goods payment';

create table erp_loan (
    balju_idx text,  -- ref erp_store_balju
    state_yn  text,  -- 'Y' = paid
    reg_date  timestamp  -- time of insert
);
create index on erp_loan (balju_idx);
comment on table erp_loan is 'Payments of orders; written by the maker''s goods-payment service';

create table erp_store_info_link_code (
    franchise_idx         text,  -- franchise
    store_idx             text,  -- store; ref ecm_store_info
    dzn_icubu_payment     text,  -- store's division code in the accounting database (div_cd)
    dzn_icubu_payment_use text,  -- withdrawal link is used or not; no row counts as 'N'
    primary key (franchise_idx, store_idx)
);
comment on table erp_store_info_link_code is 'Link of a store to a division of the accounting database';

create table erp_store_balju_ctrl (
    store_idx  text,  -- store; key of the table; ref ecm_store_info
    ipgo_check text,  -- 'Y': the store is restricted; 'N': not restricted
    primary key (store_idx)
);
comment on table erp_store_balju_ctrl is 'Order restrictions of a store';
