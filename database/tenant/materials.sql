-- Materials that stores order, their classes, prices and links.

create table ecm_jaje_master (
    franchise_idx         text,  -- ref ecm_franchise
    jaje_code             text,  -- given by the database, rising; above 20000 those of a franchise group
    jaje_l1_cd            text,  -- large class; ref ecm_jaje_pi_1
    jaje_l2_cd            text,  -- middle class, may be empty; ref ecm_jaje_pi_2
    jaje_l3_cd            text,  -- small class, may be empty; ref ecm_jaje_pi_3
    jaje_name             text,  -- unique within the franchise; max 120
    center_code           text,  -- centre that ships it; ref ecm_controlcenter
    course_code           text,  -- delivery course, empty = the store's; ref ecm_baesongcourse
    standard_type         text,  -- specification; max 40
    tax_sw                text,  -- '0' tax on top, '1' tax-free, '2' tax included
    purchase_unit         text,  -- name of the purchase unit; max 40
    box_qty               numeric default 1,  -- release units per box
    release_unit          text,  -- name of the release unit; max 40
    release_weight        numeric,  -- weight units per release unit; may be 0 or empty
    weight_unit           text,  -- name of the weight unit; max 40
    buy_price1            numeric,  -- purchase price 1
    buy_price2            numeric,  -- purchase price 2
    store_price           numeric,
    branch_price          numeric,
    release_price1        numeric,  -- release price 1
    release_price2        numeric,  -- release price 2
    release_price3        numeric,  -- release price 3
    release_price4        numeric,  -- release price 4
    release_price5        numeric,  -- release price 5
    release_price6        numeric,  -- release price 6
    release_price7        numeric,  -- release price 7
    release_price8        numeric,  -- release price 8
    jaje_eng_name         text,  -- max 150
    jaje_acronym          text,  -- short name; for two franchises the sub-centre
    jaje_origin           text,  -- country of origin; max 120
    jaje_area             text,  -- area of production; max 120
    jaje_expiryday1       text,  -- count and one unit digit: '0' hours, '1' days, '2' months, '3' years
    jaje_expiryday2       text,  -- as jaje_expiryday1
    bigo                  text,  -- remark; max 200
    base_price            numeric,  -- opening price
    base_stock            integer,  -- opening stock
    proper_stock          integer,  -- target stock
    direct_delivery_yn    text,  -- direct delivery used: '0' yes, '1' no
    profit_type           text,  -- margin kind: '0' none, '1' amount, '2' rate
    profit_price          numeric,  -- margin; empty = 0
    barcode_no            text,  -- max 20
    store_move_yn         text,  -- store-to-store transfer allowed: '0' yes, '1' no
    sample_type           text,  -- 'N' normal, anything else a sample
    new_code              text,  -- management code of the franchise; max 12
    store_account_yn      text,  -- settled by the store: '0' yes, '1' no; F16121200003: '1' = stores may order it
    distribute_account_yn text,  -- logistics settlement applies: '0' yes, '1' no
    stock_qty             numeric,  -- not used
    unit_gubun            text default 'R',  -- 'R' release unit, 'W' weight unit
    image_file            text,  -- not used
    image_check           text,  -- not used
    image                 bytea,  -- JPEG picture
    jaje_use_yn           text,  -- '0' in use, '1' stopped
    reg_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_code)
);
create index on ecm_jaje_master (franchise_idx, jaje_l1_cd);
create index on ecm_jaje_master (franchise_idx, jaje_name);
create index on ecm_jaje_master (franchise_idx, new_code);
create index on ecm_jaje_master (franchise_idx, barcode_no);
comment on table ecm_jaje_master is 'Materials of head office with units, prices and classes';

create table ecm_jaje_master_ext (
    franchise_idx text,  -- ref ecm_franchise
    jaje_code     text,  -- material; ref ecm_jaje_master
    mng_code_use  text,  -- 'N' or no row: no trace numbers
    primary key (franchise_idx, jaje_code)
);
comment on table ecm_jaje_master_ext is 'Materials that need trace numbers';

create table ecm_jaje_master_sub (
    ejms_idx      text,
    franchise_idx text,  -- ref ecm_franchise
    jaje_code     text,  -- main material code; ref ecm_jaje_master
    sub_jaje_code text,  -- sub-material code; ref ecm_jaje_master
    bigo          text,  -- remark
    use_yn        text,  -- 'Y' in use
    reg_user      text,  -- ref erp_user
    upd_user      text,  -- ref erp_user
    reg_date      timestamp default localtimestamp(0),
    upd_date      timestamp default localtimestamp(0),
    primary key (ejms_idx)
);
create index on ecm_jaje_master_sub (franchise_idx, jaje_code);
create index on ecm_jaje_master_sub (franchise_idx, sub_jaje_code);
comment on table ecm_jaje_master_sub is 'Links between material codes';

create table ecm_jaje_pi_1 (
    franchise_idx text,  -- ref ecm_franchise
    jaje_l1_cd    text,  -- given by the database, one for all brands of a class; above 20000 those of a franchise group
    brand_idx     text,  -- ref ecm_brand
    jaje_l1_nm    text,  -- unique within the franchise; max 40
    seq           integer,  -- display order
    use_yn        text,  -- 'Y' in use
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l1_cd, brand_idx)
);
comment on table ecm_jaje_pi_1 is 'Large classes of materials, one row per class and brand';

create table ecm_jaje_pi_2 (
    franchise_idx text,  -- ref ecm_franchise
    jaje_l2_cd    text,  -- given by the database, unique within the franchise
    jaje_l1_cd    text,  -- parent; ref ecm_jaje_pi_1
    jaje_l2_nm    text,  -- unique within the franchise; max 40
    use_yn        text default 'Y',  -- 'Y' in use
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l2_cd)
);
create index on ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd);
comment on table ecm_jaje_pi_2 is 'Middle classes of materials';

create table ecm_jaje_pi_3 (
    franchise_idx text,  -- ref ecm_franchise
    jaje_l3_cd    text,  -- given by the database, unique within the franchise
    jaje_l2_cd    text,  -- parent; ref ecm_jaje_pi_2
    jaje_l3_nm    text,  -- unique within the franchise; max 40
    use_yn        text default 'Y',  -- 'Y' in use
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l3_cd)
);
create index on ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd);
comment on table ecm_jaje_pi_3 is 'Small classes of materials';

create table ecm_jaje_purchase (
    franchise_idx   text,  -- ref ecm_franchise
    jaje_code       text,  -- material code; ref ecm_jaje_master
    purchase_code   text,  -- ref ecm_purchasecompany
    reg_dt          text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt          text,  -- 'YYYY-MM-DD HH24:MI:SS'
    purchase_use_yn text
);
create index on ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code);
create index on ecm_jaje_purchase (franchise_idx, purchase_code);
comment on table ecm_jaje_purchase is 'Suppliers of a material';

create table ecm_jaje_center (
    franchise_idx text,  -- ref ecm_franchise
    center_code   text,  -- ref ecm_controlcenter
    jaje_code     text,  -- material code; ref ecm_jaje_master
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    center_use_yn text,  -- 'N': the centre does not handle the material
    primary key (franchise_idx, center_code, jaje_code)
);
comment on table ecm_jaje_center is 'Materials a centre does not handle';

create table ecm_jaje_store (
    franchise_idx text,  -- ref ecm_franchise
    store_idx     text,  -- store key; ref ecm_store_info
    jaje_code     text,  -- material code (ecm_jaje_master)
    chulgo_type   text,  -- always 'Y'
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, store_idx, jaje_code)
);
comment on table ecm_jaje_store is 'Materials withheld from a store';

create table ecm_jaje_store_group (
    franchise_idx text,  -- member franchise; ref ecm_franchise
    brand_idx     text,  -- ref ecm_brand
    use_yn        text  -- 'Y' in use
);
create index on ecm_jaje_store_group (franchise_idx, brand_idx);
comment on table ecm_jaje_store_group is 'Withheld materials per brand of a group; filled by the maker';

create table ecm_jaje_baesongcourse (
    franchise_idx      text,  -- ref ecm_franchise
    baesongcourse_code text,  -- ref ecm_baesongcourse
    jaje_code          text,  -- material code (ecm_jaje_master)
    baesongcourse_type text,  -- 'Y': the material may not be ordered on the course
    reg_date           timestamp,
    primary key (franchise_idx, baesongcourse_code, jaje_code)
);
comment on table ecm_jaje_baesongcourse is 'Materials blocked on a delivery course';

create table erp_storejaje_group (
    franchise_idx   text,  -- ref ecm_franchise
    sj_group_code   text,
    sj_group_name   text,
    sj_group_note   text,
    sj_group_use_yn text,  -- 'Y' in use
    primary key (franchise_idx, sj_group_code)
);
comment on table erp_storejaje_group is 'Store-material groups';

create table erp_storejaje_store (
    store_idx     text,  -- in one group at most; ref ecm_store_info
    sj_group_code text,  -- ref erp_storejaje_group
    primary key (store_idx)
);
create index on erp_storejaje_store (sj_group_code);
comment on table erp_storejaje_store is 'Store-material group of a store';

create table erp_storejaje_jaje (
    franchise_idx text,  -- ref ecm_franchise
    jaje_code     text,  -- ref ecm_jaje_master
    sj_group_code text,  -- ref erp_storejaje_group
    primary key (franchise_idx, jaje_code, sj_group_code)
);
create index on erp_storejaje_jaje (franchise_idx, sj_group_code);
comment on table erp_storejaje_jaje is 'Materials of a store-material group';

create table edm_balju_jaje (
    franchise_idx           text,  -- ref ecm_franchise
    jaje_code               text,  -- ref ecm_jaje_master
    store_delivery_week_day text,  -- delivery weekday, one Hangul letter
    store_po_week_day       text,  -- weekday of the first order window, one Hangul letter
    from_time_start         text,  -- first window from, 'HH:MM:SS'
    from_time_end           text,  -- first window to, 'HH:MM:SS'
    store_po_week_day2      text,  -- weekday of the second order window, one Hangul letter
    to_time_start           text,  -- second window from, 'HH:MM:SS'
    to_time_end             text,  -- second window to, 'HH:MM:SS'
    iud_type                text,  -- last operation: 'INSERT', 'UPDATE', 'DELETE'
    reg_date                timestamp,
    reg_user                text  -- ref erp_user
);
create index on edm_balju_jaje (franchise_idx, jaje_code, store_delivery_week_day);
comment on table edm_balju_jaje is 'Delivery weekdays and order windows of a material with its own order calendar';

create table edm_jaje_label (
    franchise_idx   text,  -- ref ecm_franchise
    jaje_code       text,  -- ref ecm_jaje_master, or 'SAMPLE'
    expiration_date integer,  -- days that it keeps
    materials       text,  -- raw materials and their content; max 1000
    sales_type      text,  -- '1' repacked and sold by, '2' made and sold by
    sales_text      text,  -- name and address of that company; max 1000
    banpum          text,  -- return and exchange text; max 100
    keep_condition  text,  -- storage condition; max 100
    pack_type       text,  -- packaging material; max 100
    fail_tel        text,  -- telephone for reports of bad food; max 100
    counseling_tel  text,  -- consumer counselling telephone; max 100
    jaje_note       text,  -- storage and handling cautions, multi-line text; max 1000
    nutrient        text,  -- nutrition text; max 100
    suger           text,  -- content per serving, multi-line text; max 1000
    box_text        text,  -- ingredients text; max 200
    primary key (franchise_idx, jaje_code)
);
comment on table edm_jaje_label is 'Label texts of a material; the row SAMPLE is the pattern for new ones';

create table edm_jaje_master_etc (
    franchise_idx   text,  -- ref ecm_franchise
    jaje_code       text,  -- material code; ref ecm_jaje_master
    print_bill_use  integer,  -- 1: its sentence stands on statements
    print_bill_code text,  -- ref erp_jaje_master_bill_info
    primary key (franchise_idx, jaje_code)
);
comment on table edm_jaje_master_etc is 'Statement text printed with a material';

create table erp_jaje_master_bill_info (
    franchise_idx   text,  -- ref ecm_franchise
    option_type     integer,  -- 1: for statements of orders
    print_bill_code text,
    print_bill_text text,
    primary key (franchise_idx, option_type, print_bill_code)
);
comment on table erp_jaje_master_bill_info is 'Sentences that can be printed on statements; rows are entered by the maker';

create table erp_jaje_recipe (
    recipe_idx text,
    store_idx  text,  -- brand key; ref ecm_brand
    prod_cd    text,  -- POS goods of the brand; ref pi_master
    jaje_code  text,  -- ref ecm_jaje_master
    yield_rate numeric,  -- yield in percent
    used_qty   numeric,  -- quantity per goods, in weight units
    use_yn     text,  -- 'Y' in use
    primary key (recipe_idx)
);
create index on erp_jaje_recipe (store_idx, prod_cd);
create index on erp_jaje_recipe (jaje_code);
comment on table erp_jaje_recipe is 'Materials used by a POS goods (recipe of the brand)';

create table pi_master_consignor (
    franchise_idx text,  -- ref ecm_franchise
    brand_idx     text,  -- ref ecm_brand
    prod_cd       text,  -- POS goods of the brand; ref pi_master
    cons_code     text,  -- ref ecm_consignor
    primary key (franchise_idx, brand_idx, prod_cd)
);
create index on pi_master_consignor (franchise_idx, cons_code);
comment on table pi_master_consignor is 'Consignor of a POS goods';

create table erp_jajemasterdanga_tmp (
    group_idx          text,  -- key of one use of the screen
    jaje_code          text,  -- material code
    barcode_no         text,  -- barcode, copied from the material
    new_code           text,  -- management code, copied from the material
    buy_price1_old     numeric,  -- purchase price 1 before
    release_price1_old numeric,  -- release price 1 before
    release_price2_old numeric,  -- release price 2 before
    buy_price1_new     numeric,  -- new one; starts as the old one
    release_price1_new numeric,  -- new one; starts as the old one
    release_price2_new numeric,  -- new one; starts as the old one
    is_change          text default 'N',  -- 'Y' once a new price differs
    jaje_use_yn        text,  -- material's use code ('0' in use, '1' stopped)
    update_date        timestamp  -- time of the last edit of the row
);
create index on erp_jajemasterdanga_tmp (group_idx, jaje_code);
comment on table erp_jajemasterdanga_tmp is 'Work table: materials of one bulk price change';

create table ecm_jaje_master_group (
    master_franchise_idx text,  -- ref ecm_franchise
    franchise_idx        text,  -- member; ref ecm_franchise
    jaje_code            text,  -- material of the master, which the member uses too
    s_release_price1     numeric,  -- release price 1 for the member
    s_release_price2     numeric,  -- release price 2 for the member
    s_release_price3     numeric,  -- release price 3 for the member
    s_release_price4     numeric,  -- release price 4 for the member
    s_release_price5     numeric,  -- release price 5 for the member
    s_release_price6     numeric,  -- release price 6 for the member
    s_release_price7     numeric,  -- release price 7 for the member
    s_release_price8     numeric,  -- release price 8 for the member
    user_idx             text,  -- ref erp_user
    apply_date           timestamp,  -- when the prices were sent to the member
    use_yn               text,  -- 'Y' set, 'N' cancelled
    reg_date             timestamp,
    upd_date             timestamp,
    primary key (master_franchise_idx, franchise_idx, jaje_code)
);
comment on table ecm_jaje_master_group is 'Release prices a group master sets for a member''s material';

create table ecm_jaje_master_group_apply (
    group_temp_idx       text,  -- key of one run
    jaje_code            text,  -- material; ref ecm_jaje_master
    apply_date           timestamp,
    master_franchise_idx text,
    franchise_idx        text,  -- ref ecm_franchise
    release_price1       numeric,  -- release price 1
    release_price2       numeric,  -- release price 2
    release_price3       numeric,  -- release price 3
    release_price4       numeric,  -- release price 4
    release_price5       numeric,  -- release price 5
    release_price6       numeric,  -- release price 6
    release_price7       numeric,  -- release price 7
    release_price8       numeric,  -- release price 8
    s_release_price1     numeric,  -- release price 1 for the member
    s_release_price2     numeric,  -- release price 2 for the member
    s_release_price3     numeric,  -- release price 3 for the member
    s_release_price4     numeric,  -- release price 4 for the member
    s_release_price5     numeric,  -- release price 5 for the member
    s_release_price6     numeric,  -- release price 6 for the member
    s_release_price7     numeric,  -- release price 7 for the member
    s_release_price8     numeric,  -- release price 8 for the member
    user_idx             text  -- ref erp_user
);
create index on ecm_jaje_master_group_apply (group_temp_idx, jaje_code);
create index on ecm_jaje_master_group_apply (master_franchise_idx, franchise_idx);
comment on table ecm_jaje_master_group_apply is 'Prices sent to members, one row per material and run';

create table elg_ecm_jaje_master (
    create_date           timestamp default localtimestamp(0),
    franchise_idx         text,  -- ref ecm_franchise
    jaje_code             text,  -- ref ecm_jaje_master
    jaje_l1_cd            text,  -- large class
    jaje_l2_cd            text,  -- middle class
    jaje_l3_cd            text,  -- small class
    jaje_name             text,  -- name; max 120
    center_code           text,  -- logistics centre; ref ecm_controlcenter
    course_code           text,  -- delivery course, a baesongcourse_code of ecm_baesongcourse, or empty
    standard_type         text,  -- specification; max 40
    tax_sw                text,  -- '0' tax on top, '1' tax-free, '2' tax included
    purchase_unit         text,  -- max 40
    box_qty               numeric,  -- release units per box
    release_unit          text,  -- name of the release unit; max 40
    release_weight        numeric,  -- weight units per release unit
    weight_unit           text,  -- name of the weight unit; max 40
    buy_price1            numeric,  -- purchase price 1
    buy_price2            numeric,  -- purchase price 2
    store_price           numeric,  -- store price, a whole number
    branch_price          numeric,  -- branch price, a whole number
    release_price1        numeric,  -- release price 1
    release_price2        numeric,  -- release price 2
    release_price3        numeric,  -- release price 3
    release_price4        numeric,  -- release price 4
    release_price5        numeric,  -- release price 5
    release_price6        numeric,  -- release price 6
    release_price7        numeric,  -- release price 7
    release_price8        numeric,  -- release price 8
    jaje_eng_name         text,  -- max 150
    jaje_acronym          text,  -- max 100
    jaje_origin           text,  -- max 120
    jaje_area             text,  -- max 120
    jaje_expiryday1       text,  -- count and one unit digit: '0' hours, '1' days, '2' months, '3' years
    jaje_expiryday2       text,  -- as jaje_expiryday1
    bigo                  text,  -- remark; max 200
    base_price            numeric,  -- opening price, a whole number
    base_stock            integer,  -- opening stock, a whole number
    proper_stock          integer,  -- target stock, a whole number
    direct_delivery_yn    text,  -- direct delivery used: '0' yes, '1' no
    profit_type           text,  -- margin kind: '0' none, '1' amount, '2' rate
    profit_price          numeric,  -- margin value, a whole number; read as 0 when empty
    barcode_no            text,  -- barcode; max 20
    store_move_yn         text,  -- store-to-store transfer allowed: '0' yes, '1' no
    sample_type           text,  -- 'N' normal, 'S' sample; any value other than 'N' reads as sample
    new_code              text,  -- management code
    store_account_yn      text,  -- settled by the store: '0' yes, '1' no
    distribute_account_yn text,  -- logistics settlement applies: '0' yes, '1' no
    stock_qty             numeric,  -- not used
    unit_gubun            text,  -- 'R' release unit, 'W' weight unit
    image_file            text,  -- not used
    image_check           text,  -- not used
    jaje_use_yn           text,  -- '0' in use, '1' stopped
    reg_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    work_ip               text,  -- workstation's address
    work_computer         text,  -- workstation's name
    upd_user              text  -- ref erp_user
);
create index on elg_ecm_jaje_master (franchise_idx, jaje_code, create_date);
comment on table elg_ecm_jaje_master is 'Change log of materials';

create table elg_ecm_jaje_master_history (
    franchise_idx  text,  -- ref ecm_franchise
    jaje_code      text,  -- material; ref ecm_jaje_master
    create_date    timestamp default localtimestamp(0),
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    box_qty        numeric,  -- release units per box
    release_weight numeric,  -- weight units per release unit
    buy_price1     numeric,  -- purchase price 1
    release_price1 numeric,  -- release price 1
    release_price2 numeric,  -- release price 2
    release_price3 numeric,  -- release price 3
    release_price4 numeric,  -- release price 4
    release_price5 numeric,  -- release price 5
    release_price6 numeric,  -- release price 6
    release_price7 numeric,  -- release price 7
    release_price8 numeric  -- release price 8
);
create index on elg_ecm_jaje_master_history (franchise_idx, jaje_code, create_date);
comment on table elg_ecm_jaje_master_history is 'Price history of materials; filled by the database';

create table elg_ecm_jaje_master_group (
    master_franchise_idx text,  -- ref ecm_franchise
    franchise_idx        text,  -- ref ecm_franchise
    jaje_code            text,  -- material; ref ecm_jaje_master
    work_state           text,  -- short text describing the change
    user_idx             text,  -- ref erp_user
    s_release_price1     numeric,  -- release price 1 for the member
    s_release_price2     numeric,  -- release price 2 for the member
    s_release_price3     numeric,  -- release price 3 for the member
    s_release_price4     numeric,  -- release price 4 for the member
    s_release_price5     numeric,  -- release price 5 for the member
    s_release_price6     numeric,  -- release price 6 for the member
    s_release_price7     numeric,  -- release price 7 for the member
    s_release_price8     numeric,  -- release price 8 for the member
    create_date          timestamp default localtimestamp(0),
    use_yn               text  -- 'Y' in use
);
create index on elg_ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code);
comment on table elg_ecm_jaje_master_group is 'Change log of ecm_jaje_master_group; filled by the database';
