-- Goods, classes, sets and recipes of the tills.

create table pi_1 (
    store_idx  text,  -- store or brand key
    prod_l1_cd text,  -- assigned by the database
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
    prod_l2_cd text,  -- assigned by the database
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
    prod_l3_cd text,  -- assigned by the database
    prod_l3_nm text,  -- name; max 40
    seq        integer,  -- order among its siblings; new rows come last
    virtual    text default 'N',  -- 'N' class, 'Y' blank key
    use_yn     text default 'Y',  -- 'Y' in use
    send_yn    text default 'N',  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_l2_cd, prod_l3_cd)
);
create index on pi_3 (store_idx, prod_l3_cd);
comment on table pi_3 is 'Small classes of POS goods per store or brand';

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
    vat_rate        numeric,  -- 0.1 = 10 %
    sal_amt         numeric,  -- sale price without tax
    sal_vat         numeric,  -- tax of the sale price
    pur_tot_amt     numeric,  -- two decimals shown
    pur_amt         numeric,  -- 2 decimals shown
    pur_vat         numeric,  -- two decimals shown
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
    upd_dt          timestamp default localtimestamp(0),  -- time of the last change
    reg_dt          timestamp default localtimestamp(0),  -- time of insert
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
    vendor_cd   text,  -- assigned by the database
    vendor_nm   text,  -- unique; max 40
    io_gb       text,  -- '1', '2', '3'
    ceo_nm      text,  -- name of the representative
    tel_no      text,  -- three groups joined by '-'; max 14
    fax_no      text,  -- max 14
    cp_no       text,  -- mobile telephone; max 14
    biz_div_nm  text,  -- max 80
    biz_kind_nm text,  -- max 80
    biz_no      text,  -- 3-2-5
    reg_no      text,  -- resident or corporate number
    emp_no      text,  -- staff number; ref ei_employee
    email_addr  text,  -- max 30
    zip_no      text,  -- post code; max 7
    addr        text,  -- address; max 80
    pay_ymd     integer,  -- day of payment, 1 to 31
    trs_bank_nm text,  -- max 40
    acct_owner  text,
    acct_no     text,  -- max 30
    cms_cd      text,
    biigo       text,  -- remark; max 80
    biz_gb      text,  -- '1','2'
    store_idx   text,  -- store or brand key; set it to the login's own key on insert, goods look vendors up by it
    reg_dt      timestamp,  -- time of insert
    reg_empno   text,  -- ref erp_user
    upd_dt      timestamp,  -- time of the last change
    upd_empno   text,  -- staff number; ref erp_user
    use_yn      text default 'Y',
    send_yn     text default 'N',  -- 'N'
    primary key (vendor_cd)
);
create index on cm_vendor (store_idx);
create index on cm_vendor (vendor_nm);
comment on table cm_vendor is 'Vendors of POS goods';

create table erp_printer_form (
    store_idx     text,  -- owner key: a brand key ('B...') for the head-office goods set of a brand, or a store key
    gubun         text,  -- form kind; always 'GOOD_BARCODE' (goods barcode label); max 20
    field_name    text,  -- printed item: a column name of pi_master (the catalogue's field_code); max 30
    locate_x      numeric,  -- left edge of a text item; 0 for a barcode item
    locate_y      numeric,  -- top edge of the item
    font_size     numeric,  -- font size of a text item, 7 to 15; 0 for a barcode item
    locate_width  numeric,  -- barcode item: width of the band, starting at the label's left edge, in which bars
    locate_height numeric,  -- barcode item: height of bars plus the digits below them; at least 5; 0 for a text item
    is_number     text,  -- copied from the catalogue: print the value as a whole number with thousands separators
    is_barcode    text,  -- copied from the catalogue: print the value as a barcode
    note          text,  -- always NULL as written; max 80
    use_yn        text,  -- 'Y' the item is printed; 'N' the row stays but is not printed
    primary key (store_idx, gubun, field_name)
);
comment on table erp_printer_form is 'Items of the goods label form';

create table pi_setgroup (
    store_idx      text,  -- owner key
    setgrp_prod_no integer,  -- group number, a number unique per owner key
    prod_g_cd      text,  -- prod_cd of the set or selection goods that owns the group; ref pi_master
    prod_g_nm      text,  -- group name, at most 40 characters, unique per set goods ignoring case
    qty            integer,  -- quantity, whole number of one or two digits
    seq            integer,  -- position of the group within its set goods, 1 to n without gaps
    use_yn         text,  -- 'Y' when written; only 'Y' rows are listed
    send_yn        text,  -- 'N' after every write
    primary key (store_idx, setgrp_prod_no)
);
create index on pi_setgroup (store_idx, prod_g_cd);
comment on table pi_setgroup is 'Choice groups of a set goods';

create table pi_setgroup_alt_lang (
    store_idx     text,  -- owner key
    prod_cd       text,  -- prod_g_cd of the group
    setgroup_no   integer,  -- setgrp_prod_no of the group
    alt_lang_type text,  -- '001' English, '002' Japanese, '003' Chinese
    alt_string    text,  -- trimmed name (at most 50 characters, Unicode) as UTF-8 bytes
    encode        text,  -- 'Y' (the text is encoded)
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, prod_cd, setgroup_no, alt_lang_type)
);
comment on table pi_setgroup_alt_lang is 'Names of choice groups in other languages';

create table pi_setitem (
    store_idx       text,  -- owner key
    setitem_prod_no integer,  -- = pi_setgroup.setgrp_prod_no
    prod_i_cd       text,  -- prod_cd of the component goods
    qty             integer,  -- always 1
    seq             integer,  -- screen order within the group, 1 to n without gaps
    seq_prt         integer,  -- print order within the group, 1 to n without gaps
    use_yn          text,  -- 'Y' in use
    send_yn         text  -- 'N' after every write
);
create index on pi_setitem (store_idx, setitem_prod_no);
create index on pi_setitem (store_idx, prod_i_cd);
comment on table pi_setitem is 'Component goods of a choice group';

create table pi_sltitem (
    store_idx  text,  -- brand key
    prod_cd    text,  -- selection goods (the prod_cd of a pi_master row of the same key)
    bigo       text,  -- note text, empty when the note box holds only blanks
    image_use  text,  -- 'Y' when the row is inserted; not changed by updates
    image_data bytea,  -- picture file's bytes unchanged (a large-object column), shown as a JPEG picture
    send_yn    text,  -- 'N' after every write, so that the POS terminals fetch the row
    primary key (store_idx, prod_cd)
);
comment on table pi_sltitem is 'Images of selection goods';

create table erp_store_pi_recipe_mng (
    store_idx text,  -- store key
    prod_cd   text,  -- goods code (pi_master of the store)
    use_yn    integer,  -- number: 1 the recipe is in use, 0 not in use
    reg_user  text,  -- user key of the login that inserted the row
    upd_user  text,  -- user key of the last change
    upd_date  timestamp,  -- date and time of the last change
    primary key (store_idx, prod_cd)
);
comment on table erp_store_pi_recipe_mng is 'Goods for which a store uses the head-office recipe';

create table pi_1_erp_group (
    store_idx  text,  -- brand key
    prod_l1_cd text,  -- assigned by the database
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
    prod_l2_cd text,  -- assigned by the database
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
    prod_l3_cd text,  -- assigned by the database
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
    prod_cd    text,  -- POS goods code (prod_cd of the brand's goods set in pi_master)
    prod_l1_cd text,  -- large class
    prod_l2_cd text,  -- middle class
    prod_l3_cd text,  -- small class
    prod_nm    text,  -- goods name copied from prod_nm of pi_master when the row is inserted (not updated later); max 100
    primary key (store_idx, prod_cd)
);
create index on pi_master_erp_group (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd);
comment on table pi_master_erp_group is 'Aggregation class of a POS goods';
