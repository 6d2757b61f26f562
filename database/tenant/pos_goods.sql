-- Goods, classes, sets and recipes of the tills.

create table pi_1 (
    store_idx  text,  -- store or brand key
    prod_l1_cd text,  -- given by the database
    prod_l1_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text default 'Y',  -- 'Y' in use
    send_yn    text default 'N',  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd)
);
comment on table pi_1 is 'Large classes of POS goods per store or brand';

create table pi_2 (
    store_idx  text,  -- store or brand key
    prod_l1_cd text,  -- parent; ref pi_1
    prod_l2_cd text,  -- given by the database
    prod_l2_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text default 'Y',  -- 'Y' in use
    send_yn    text default 'N',  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd, prod_l2_cd)
);
create index on pi_2 (store_idx, prod_l2_cd);
comment on table pi_2 is 'Middle classes of POS goods per store or brand';

create table pi_3 (
    store_idx  text,  -- store or brand key
    prod_l2_cd text,  -- parent; ref pi_2
    prod_l3_cd text,  -- given by the database
    prod_l3_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text default 'Y',  -- 'Y' in use
    send_yn    text default 'N',  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l2_cd, prod_l3_cd)
);
create index on pi_3 (store_idx, prod_l3_cd);
comment on table pi_3 is 'Small classes of POS goods per store or brand';

create table pi_former_name (
    brand_idx text,  -- ref ecm_brand
    class_cd  text,  -- level and code of one of its classes
    class_nm  text,  -- a name that it had before; stores may still know it by that
    primary key (brand_idx, class_cd, class_nm)
);
comment on table pi_former_name is 'Former names of the classes of POS goods of a brand';

create table pi_1_alt_lang (
    store_idx     text,  -- store or brand key
    prod_l1_cd    text,  -- large class
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- name as URL-encoded UTF-8; at most 30 characters before
    encode        text,  -- 'Y'
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd, alt_lang_type)
);
comment on table pi_1_alt_lang is 'Names of large goods classes in other languages';

create table pi_2_alt_lang (
    store_idx     text,  -- store or brand key
    prod_l1_cd    text,  -- large class
    prod_l2_cd    text,  -- middle class
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- name as URL-encoded UTF-8; at most 30 characters before
    encode        text,  -- 'Y'
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd, prod_l2_cd, alt_lang_type)
);
comment on table pi_2_alt_lang is 'Names of middle goods classes in other languages';

create table pi_3_alt_lang (
    store_idx     text,  -- store or brand key
    prod_l2_cd    text,  -- middle class
    prod_l3_cd    text,  -- small class
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- name as URL-encoded UTF-8; at most 30 characters before
    encode        text,  -- 'Y'
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l2_cd, prod_l3_cd, alt_lang_type)
);
comment on table pi_3_alt_lang is 'Names of small goods classes in other languages';

create table pi_master (
    store_idx       text,  -- store or brand key
    prod_cd         text,  -- assigned by the database when empty; a store's own goods begin with '9'
    prod_nm         text,  -- name, 공란 = blank key; max 40
    mgr_cd          text,  -- link code
    sal_tot_amt     numeric,  -- sale price with tax
    virtual         text default 'N',  -- 'N' goods, 'Y' blank key
    prod_l1_cd      text,  -- large class
    prod_l2_cd      text,  -- middle class
    prod_l3_cd      text,  -- small class
    prod_gb         text default '00',  -- ref system_option_list pimaster_prodgb_cd
    bcd_no          text,  -- barcode, unique per store_idx when given; max 20
    spec            text,  -- size or standard; max 40
    seq             integer,  -- order
    prod_en_nm      text,  -- max 40
    sn              text,  -- management number; max 20
    plu_cd          text,  -- PLU code
    rel_cd          text,  -- related code
    tax_sw          text default '2',  -- ref system_option_list pimaster_tax_sw_cd
    vat_rate        numeric,  -- the rate to add on top, 0.1 = 10 %; 0 where the price includes VAT
    sal_amt         numeric,  -- sale price without tax
    sal_vat         numeric,  -- tax of the sale price
    pur_tot_amt     numeric,  -- purchase price with tax
    pur_amt         numeric,  -- purchase price without tax
    pur_vat         numeric,  -- tax of the purchase price
    add_amt         numeric,  -- extra amount
    mk_price_sw     text,  -- 'Y' market price
    dep_amt         numeric,  -- deposit
    point_add_sw    text,  -- 'Y' gives points
    dccode_use      text default 'Y',  -- 'Y' collects stamps; empty = 'Y'
    svc_gb          text,  -- service charge kind: '0' none, '1' rate, '2' amount
    svc_amt         numeric,  -- fraction for '1', won for '2'
    pur_cd          text,  -- ref cm_vendor, same store_idx
    unit_spec       text,  -- unit; ref system_option_list pimaster_unit_gb_cd
    wt              numeric,  -- weight
    unit_wt         text,  -- unit of wt
    wt_unit_price   numeric,  -- price per weight unit
    sf_inv_qty      numeric,  -- safety stock
    unit_sf_inv_qty text,  -- unit of sf_inv_qty
    in_qty          numeric,  -- contents
    unit_in_qty     text,  -- unit of in_qty
    min_qty         numeric,  -- smallest order
    unit_min_qty    text,  -- unit of min_qty
    inv_yn          text,  -- 'Y' stock kept
    org_cd          text,  -- origin; max 80
    mfr_cd          text,  -- maker; max 80
    color           text,  -- max 40
    pi_size         text,  -- max 40
    calory          numeric,  -- calories
    material_yn     text,  -- 'Y' has materials
    prt_cmd         text,  -- print name; max 40
    prt_seq         integer,  -- print order
    multiprint_use  text,  -- 'Y' printed on a second printer
    multiprint_com  text,  -- pos_no of a kitchen printer; ref ss_peripheral
    guestgubun_yn   text,  -- 'Y' asks for guest kind
    d_time          text,  -- 'hh:mm:ss'
    base_time       integer,  -- basic time
    past_time       integer,  -- extra time
    past_money      numeric,  -- price of the extra time
    maxlimit        integer,  -- largest choice
    minlimit        integer,  -- smallest choice
    usecircle       integer,  -- choice rule
    bg_color_cd     text,  -- key colour '00'-'10'
    menu_color_cd   text,  -- colour of the name, decimal RGB value
    amt_color_cd    text,  -- colour of the price, decimal RGB value
    aowner          text,  -- 'Y' = registered by head office
    bigo            text,  -- remark; max 80
    use_yn          text default 'Y',  -- 'Y' in use
    upd_dt          timestamp default localtimestamp(0),
    reg_dt          timestamp default localtimestamp(0),
    send_yn         text default 'N',  -- 'N' = the terminals still have to fetch the row
    reg_empno       text,
    upd_empno       text,  -- staff number
    primary key (store_idx, prod_cd)
);
create index on pi_master (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd);
create index on pi_master (store_idx, bcd_no);
create index on pi_master (store_idx, prod_nm);
comment on table pi_master is 'POS goods per store or brand';

create table pi_master_alt_lang (
    store_idx     text,  -- store or brand key
    prod_cd       text,  -- POS goods; ref pi_master
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- name as URL-encoded UTF-8; at most 50 characters before
    encode        text,  -- 'Y'
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_cd, alt_lang_type)
);
comment on table pi_master_alt_lang is 'Names of POS goods in other languages';

create table pi_master_history (
    create_date timestamp default localtimestamp(0),  -- time of logging
    like pi_master
);
create index on pi_master_history (store_idx, prod_cd, create_date);
comment on table pi_master_history is 'Earlier states of POS goods; filled by the database';

create table cm_vendor (
    vendor_cd   text,  -- given by the database
    vendor_nm   text,  -- unique; max 40
    io_gb       text,  -- '1' buys from, '2' sells to, '3' both
    ceo_nm      text,  -- name of the representative
    tel_no      text,  -- three groups joined by '-'; max 14
    fax_no      text,  -- max 14
    cp_no       text,  -- mobile telephone; max 14
    biz_div_nm  text,  -- max 80
    biz_kind_nm text,  -- max 80
    biz_no      text,  -- business number as 999-99-99999
    reg_no      text,  -- resident or corporate number
    emp_no      text,  -- vendor's employee in charge
    email_addr  text,  -- max 30
    zip_no      text,  -- post code; max 7
    addr        text,  -- address; max 80
    pay_ymd     integer,  -- day of payment, 1 to 31
    trs_bank_nm text,  -- max 40
    acct_owner  text,
    acct_no     text,  -- max 30
    cms_cd      text,
    biigo       text,  -- remark; max 80
    biz_gb      text,  -- '1' individual, '2' corporation
    store_idx   text,  -- store or brand key: that of the login, goods find vendors by it
    reg_dt      timestamp,
    reg_empno   text,  -- ref erp_user
    upd_dt      timestamp,
    upd_empno   text,  -- staff number; ref erp_user
    use_yn      text default 'Y',
    send_yn     text default 'N',  -- 'N'
    primary key (vendor_cd)
);
create index on cm_vendor (store_idx);
create index on cm_vendor (vendor_nm);
comment on table cm_vendor is 'Vendors of POS goods';
create sequence cm_vendor_code maxvalue 999999;

create table erp_printer_form (
    store_idx     text,  -- store or brand key
    gubun         text,  -- 'GOOD_BARCODE'
    field_name    text,  -- column of pi_master that it prints; max 30
    locate_x      numeric,  -- left edge of a text
    locate_y      numeric,  -- top edge
    font_size     numeric,  -- 7 to 15, of a text
    locate_width  numeric,  -- width of a barcode
    locate_height numeric,  -- height of a barcode with its digits
    is_number     text,  -- 'Y': with thousands separators
    is_barcode    text,  -- 'Y': as a barcode
    note          text,  -- not used
    use_yn        text,  -- 'Y' printed
    primary key (store_idx, gubun, field_name)
);
comment on table erp_printer_form is 'Items of the goods label form';

create table pi_setgroup (
    store_idx      text,  -- owner key
    setgrp_prod_no integer,  -- unique within store_idx
    prod_g_cd      text,  -- set goods it belongs to; ref pi_master
    prod_g_nm      text,  -- max 40
    qty            integer,  -- how many to choose
    seq            integer,  -- order from 1
    use_yn         text,  -- 'Y' in use
    send_yn        text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, setgrp_prod_no)
);
create index on pi_setgroup (store_idx, prod_g_cd);
comment on table pi_setgroup is 'Choice groups of a set goods';

create table pi_setgroup_alt_lang (
    store_idx     text,  -- owner key
    prod_cd       text,  -- prod_g_cd of the group
    setgroup_no   integer,  -- setgrp_prod_no of the group
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- name as URL-encoded UTF-8; at most 50 characters before
    encode        text,  -- 'Y'
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_cd, setgroup_no, alt_lang_type)
);
comment on table pi_setgroup_alt_lang is 'Names of choice groups in other languages';

create table pi_setitem (
    store_idx       text,  -- owner key
    setitem_prod_no integer,  -- ref pi_setgroup
    prod_i_cd       text,  -- prod_cd of the component goods
    qty             integer,  -- always 1
    seq             integer,  -- order on the screen from 1
    seq_prt         integer,  -- order in print from 1
    use_yn          text,  -- 'Y' in use
    send_yn         text  -- 'N' = the terminals still have to fetch the row
);
create index on pi_setitem (store_idx, setitem_prod_no);
create index on pi_setitem (store_idx, prod_i_cd);
comment on table pi_setitem is 'Component goods of a choice group';

create table pi_sltitem (
    store_idx  text,  -- brand key
    prod_cd    text,  -- selection goods; ref pi_master
    bigo       text,  -- note
    image_use  text,  -- always 'Y'
    image_data bytea,  -- JPEG
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_cd)
);
comment on table pi_sltitem is 'Images of selection goods';

create table erp_store_pi_recipe_mng (
    store_idx text,  -- store key
    prod_cd   text,  -- ref pi_master
    use_yn    integer,  -- 1 in use
    reg_user  text,  -- ref erp_user
    upd_user  text,  -- ref erp_user
    upd_date  timestamp,
    primary key (store_idx, prod_cd)
);
comment on table erp_store_pi_recipe_mng is 'Goods for which a store uses the head-office recipe';

create table pi_1_erp_group (
    store_idx  text,  -- brand key
    prod_l1_cd text,  -- given by the database
    prod_l1_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text,  -- 'Y' in use
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd)
);
comment on table pi_1_erp_group is 'Head-office aggregation of POS goods, large classes';

create table pi_2_erp_group (
    store_idx  text,  -- brand key
    prod_l1_cd text,  -- parent; ref pi_1_erp_group
    prod_l2_cd text,  -- given by the database
    prod_l2_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text,  -- 'Y' in use
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l1_cd, prod_l2_cd)
);
create index on pi_2_erp_group (store_idx, prod_l2_cd);
comment on table pi_2_erp_group is 'Head-office aggregation of POS goods, middle classes';

create table pi_3_erp_group (
    store_idx  text,  -- brand key
    prod_l2_cd text,  -- parent; ref pi_2_erp_group
    prod_l3_cd text,  -- given by the database
    prod_l3_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    rcv_yn     text,  -- not used
    use_yn     text,  -- 'Y' in use
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l2_cd, prod_l3_cd)
);
create index on pi_3_erp_group (store_idx, prod_l3_cd);
comment on table pi_3_erp_group is 'Head-office aggregation of POS goods, small classes';

create table pi_master_erp_group (
    store_idx  text,  -- brand key
    prod_cd    text,  -- ref pi_master
    prod_l1_cd text,  -- large class
    prod_l2_cd text,  -- middle class
    prod_l3_cd text,  -- small class
    prod_nm    text,  -- name of the goods when it was assigned; max 100
    primary key (store_idx, prod_cd)
);
create index on pi_master_erp_group (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd);
comment on table pi_master_erp_group is 'Aggregation class of a POS goods';
