-- Materials that stores order, their classes, prices and links.

create table ecm_jaje_master (
    franchise_idx         text,  -- franchise key 12 characters
    jaje_code             text,  -- assigned by the database, rising numeric text; above 20000 = code of the group
    jaje_l1_cd            text,  -- large-class code, required; a numeric text such as "10001"; ref ecm_jaje_pi_1
    jaje_l2_cd            text,  -- middle-class code or empty; ref ecm_jaje_pi_2
    jaje_l3_cd            text,  -- small-class code or empty; ref ecm_jaje_pi_3
    jaje_name             text,  -- material name, up to 120 characters, required, unique within the franchise
    center_code           text,  -- shipping centre, a center_code of ecm_controlcenter, or empty
    course_code           text,  -- delivery course, a baesongcourse_code of ecm_baesongcourse, or empty
    standard_type         text,  -- specification text, up to 40 characters
    tax_sw                text,  -- tax kind: '0' VAT on top, '2' VAT included, '1' tax-free
    purchase_unit         text,  -- purchase unit text, up to 40 characters
    box_qty               numeric default 1,  -- release units per box; the editor saves 1
    release_unit          text,  -- release unit text, up to 40 characters
    release_weight        numeric,  -- weight units per release unit; may be 0 or empty
    weight_unit           text,  -- weight unit text, up to 40 characters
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
    jaje_eng_name         text,  -- English name, up to 150 characters
    jaje_acronym          text,  -- short name, for two clients the sub-centre; ref ecm_sub_controlcenter
    jaje_origin           text,  -- country of origin, up to 120 characters
    jaje_area             text,  -- production area, up to 120 characters
    jaje_expiryday1       text,  -- count and one unit digit: '0' hours, '1' days, '2' months, '3' years
    jaje_expiryday2       text,  -- as jaje_expiryday1
    bigo                  text,  -- remark, up to 200 characters
    base_price            numeric,  -- opening price, a whole number
    base_stock            integer,  -- opening stock, a whole number
    proper_stock          integer,  -- target stock, a whole number
    direct_delivery_yn    text,  -- direct delivery used: '0' yes, '1' no
    profit_type           text,  -- margin kind: '0' none, '1' amount, '2' rate
    profit_price          numeric,  -- margin value, a whole number; read as 0 when empty
    barcode_no            text,  -- barcode, up to 20 characters
    store_move_yn         text,  -- store-to-store transfer allowed: '0' yes, '1' no
    sample_type           text,  -- 'N' normal, 'S' sample; any value other than 'N' reads as sample
    new_code              text,  -- management code: typed by the user, up to 12 characters
    store_account_yn      text,  -- settled by the store: '0' yes, '1' no; for one client '1' = orderable
    distribute_account_yn text,  -- logistics settlement applies: '0' yes, '1' no
    stock_qty             numeric,  -- not used
    unit_gubun            text default 'R',  -- 'R' release unit, 'W' weight unit
    image_file            text,  -- not used
    image_check           text,  -- not used
    image                 bytea,  -- JPEG picture
    jaje_use_yn           text,  -- '0' in use, '1' stopped
    reg_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'; format the date when writing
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
    mng_code_use  text,  -- 'N' when there is no row
    primary key (franchise_idx, jaje_code)
);
comment on table ecm_jaje_master_ext is 'Materials that need trace numbers';

create table ecm_jaje_master_sub (
    ejms_idx      text,  -- link
    franchise_idx text,  -- franchise key
    jaje_code     text,  -- main material code; ref ecm_jaje_master
    sub_jaje_code text,  -- sub-material code; ref ecm_jaje_master
    bigo          text,  -- remark, stored trimmed
    use_yn        text,  -- 'Y' in use, 'N' not in use
    reg_user      text,  -- user keys of the creator; ref erp_user
    upd_user      text,  -- of the last editor; ref erp_user
    reg_date      timestamp default localtimestamp(0),  -- creation time, set by the database
    upd_date      timestamp default localtimestamp(0),  -- time of the last edit; the insert leaves it to the database
    primary key (ejms_idx)
);
create index on ecm_jaje_master_sub (franchise_idx, jaje_code);
create index on ecm_jaje_master_sub (franchise_idx, sub_jaje_code);
comment on table ecm_jaje_master_sub is 'Links between material codes';

create table ecm_jaje_pi_1 (
    franchise_idx text,  -- ref ecm_franchise
    jaje_l1_cd    text,  -- assigned by the database; one code for all brand rows of a class; above 20000 = class of the group
    brand_idx     text,  -- ref ecm_brand
    jaje_l1_nm    text,  -- class name (the program accepts at most 40 characters), unique within the franchise
    seq           integer,  -- display order
    use_yn        text,  -- 'Y' in use, 'N' stopped when it is neither (compared in upper case)
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l1_cd, brand_idx)
);
comment on table ecm_jaje_pi_1 is 'Large classes of materials, one row per class and brand';

create table ecm_jaje_pi_2 (
    franchise_idx text,  -- franchise key
    jaje_l2_cd    text,  -- assigned by the database, unique per franchise
    jaje_l1_cd    text,  -- code of the parent large class; ref ecm_jaje_pi_1
    jaje_l2_nm    text,  -- name (at most 40 characters), unique within the franchise across all parents
    use_yn        text default 'Y',  -- 'Y' in use
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l2_cd)
);
create index on ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd);
comment on table ecm_jaje_pi_2 is 'Middle classes of materials';

create table ecm_jaje_pi_3 (
    franchise_idx text,  -- franchise key
    jaje_l3_cd    text,  -- assigned by the database, unique per franchise
    jaje_l2_cd    text,  -- code of the parent middle class; ref ecm_jaje_pi_2
    jaje_l3_nm    text,  -- name (at most 40 characters), unique within the franchise across all parents
    use_yn        text default 'Y',  -- 'Y' in use
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (franchise_idx, jaje_l3_cd)
);
create index on ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd);
comment on table ecm_jaje_pi_3 is 'Small classes of materials';

create table ecm_jaje_purchase (
    franchise_idx   text,  -- franchise key
    jaje_code       text,  -- material code; ref ecm_jaje_master
    purchase_code   text,  -- supplier code (ecm_purchasecompany)
    reg_dt          text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt          text,  -- 'YYYY-MM-DD HH24:MI:SS'
    purchase_use_yn text
);
create index on ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code);
create index on ecm_jaje_purchase (franchise_idx, purchase_code);
comment on table ecm_jaje_purchase is 'Suppliers of a material';

create table ecm_jaje_center (
    franchise_idx text,  -- franchise key
    center_code   text,  -- centre code (ecm_controlcenter)
    jaje_code     text,  -- material code; ref ecm_jaje_master
    reg_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    center_use_yn text,  -- 'N': the centre does not handle the material
    primary key (franchise_idx, center_code, jaje_code)
);
comment on table ecm_jaje_center is 'Materials a centre does not handle';

create table ecm_jaje_store (
    franchise_idx text,  -- franchise key
    store_idx     text,  -- store key; ref ecm_store_info
    jaje_code     text,  -- material code (ecm_jaje_master)
    chulgo_type   text,  -- always written 'Y'; store order entry treats any row as a withholding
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
    franchise_idx      text,  -- franchise key
    baesongcourse_code text,  -- course code (ecm_baesongcourse)
    jaje_code          text,  -- material code (ecm_jaje_master)
    baesongcourse_type text,  -- 'Y': the material may not be ordered on the course
    reg_date           timestamp,  -- database time of the block
    primary key (franchise_idx, baesongcourse_code, jaje_code)
);
comment on table ecm_jaje_baesongcourse is 'Materials blocked on a delivery course';

create table erp_storejaje_group (
    franchise_idx   text,  -- franchise key
    sj_group_code   text,  -- group code
    sj_group_name   text,  -- group name, trimmed, not empty; two groups may share a name
    sj_group_note   text,  -- free description, trimmed, may be empty
    sj_group_use_yn text,  -- 'Y' when the group is created
    primary key (franchise_idx, sj_group_code)
);
comment on table erp_storejaje_group is 'Store-material groups';

create table erp_storejaje_store (
    store_idx     text,  -- store key; the key of the table, so a store belongs to at most one group; ref ecm_store_info
    sj_group_code text,  -- store's group (erp_storejaje_group of the store's franchise)
    primary key (store_idx)
);
create index on erp_storejaje_store (sj_group_code);
comment on table erp_storejaje_store is 'Store-material group of a store';

create table erp_storejaje_jaje (
    franchise_idx text,  -- ref ecm_franchise
    jaje_code     text,  -- materials of a group; ref ecm_jaje_master
    sj_group_code text,  -- group of erp_storejaje_group
    primary key (franchise_idx, jaje_code, sj_group_code)
);
create index on erp_storejaje_jaje (franchise_idx, sj_group_code);
comment on table erp_storejaje_jaje is 'Materials of a store-material group';

create table edm_balju_jaje (
    franchise_idx           text,  -- franchise key of the logged-in user
    jaje_code               text,  -- ref ecm_jaje_master
    store_delivery_week_day text,  -- delivery weekday, one Hangul letter
    store_po_week_day       text,  -- weekday of the first order window, one Hangul letter
    from_time_start         text,  -- first window from, 'HH:MM:SS'
    from_time_end           text,  -- first window to, 'HH:MM:SS'
    store_po_week_day2      text,  -- weekday of the second order window, one Hangul letter
    to_time_start           text,  -- second window from, 'HH:MM:SS'
    to_time_end             text,  -- second window to, 'HH:MM:SS'
    iud_type                text,  -- last operation: 'INSERT', 'UPDATE', 'DELETE'
    reg_date                timestamp,  -- database time of that operation
    reg_user                text  -- user key of the logged-in user; ref erp_user
);
create index on edm_balju_jaje (franchise_idx, jaje_code, store_delivery_week_day);
comment on table edm_balju_jaje is 'Delivery weekdays and order windows of a material with its own order calendar';

create table edm_jaje_label (
    franchise_idx   text,  -- franchise key
    jaje_code       text,  -- material code, or SAMPLE for the template row (so no foreign key)
    expiration_date integer,  -- shelf days, a whole number of at least 1
    materials       text,  -- raw materials and their content, multi-line text; max 1000
    sales_type      text,  -- '1' (repacked and sold by), '2' (made and sold by)
    sales_text      text,  -- name and address text of the repacker, maker or seller; max 1000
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
    franchise_idx   text,  -- franchise key
    jaje_code       text,  -- material code; ref ecm_jaje_master
    print_bill_use  integer,  -- 1: the statement sentence is printed for this material; 0: not; a missing row counts as 0
    print_bill_code text,  -- ref erp_jaje_master_bill_info
    primary key (franchise_idx, jaje_code)
);
comment on table edm_jaje_master_etc is 'Statement text printed with a material';

create table erp_jaje_master_bill_info (
    franchise_idx   text,  -- franchise key
    option_type     integer,  -- 1: the sentence printed on order transaction statements
    print_bill_code text,  -- rows created outside the program
    print_bill_text text,  -- sentence, multi-line text
    primary key (franchise_idx, option_type, print_bill_code)
);
comment on table erp_jaje_master_bill_info is 'Sentences that can be printed on statements; rows are entered by the maker';

create table erp_jaje_recipe (
    recipe_idx text,
    store_idx  text,  -- brand key; ref ecm_brand
    prod_cd    text,  -- goods code (prod_cd of pi_master under that key)
    jaje_code  text,  -- material code (jaje_code of ecm_jaje_master of the franchise)
    yield_rate numeric,  -- yield in percent
    used_qty   numeric,  -- quantity per goods, in weight units
    use_yn     text,  -- 'Y' in use, 'N' not in use; 'Y' for a new line
    primary key (recipe_idx)
);
create index on erp_jaje_recipe (store_idx, prod_cd);
create index on erp_jaje_recipe (jaje_code);
comment on table erp_jaje_recipe is 'Materials used by a POS goods (recipe of the brand)';

create table pi_master_consignor (
    franchise_idx text,  -- franchise key
    brand_idx     text,  -- brand key; head office keeps its POS goods under the brand key in the column store_idx
    prod_cd       text,  -- POS goods code (pi_master)
    cons_code     text,  -- consignor code (cons_code of ecm_consignor)
    primary key (franchise_idx, brand_idx, prod_cd)
);
create index on pi_master_consignor (franchise_idx, cons_code);
comment on table pi_master_consignor is 'Consignor of a POS goods';

create table erp_jajemasterdanga_tmp (
    group_idx          text,  -- screen's work number
    jaje_code          text,  -- material code
    barcode_no         text,  -- barcode, copied from the material
    new_code           text,  -- management code, copied from the material
    buy_price1_old     numeric,  -- prices of the material when the copy was made
    release_price1_old numeric,  -- prices of the material when the copy was made
    release_price2_old numeric,  -- prices of the material when the copy was made
    buy_price1_new     numeric,  -- new prices; start equal to the old ones
    release_price1_new numeric,  -- new prices; start equal to the old ones
    release_price2_new numeric,  -- new prices; start equal to the old ones
    is_change          text default 'N',  -- 'Y' for a row whose new prices were changed, 'N' otherwise
    jaje_use_yn        text,  -- material's use code ('0' in use, '1' stopped)
    update_date        timestamp  -- time of the last edit of the row
);
create index on erp_jajemasterdanga_tmp (group_idx, jaje_code);
comment on table erp_jajemasterdanga_tmp is 'Work table: materials of one bulk price change';

create table ecm_jaje_master_group (
    master_franchise_idx text,  -- master franchise key (the logged-in franchise)
    franchise_idx        text,  -- member franchise key
    jaje_code            text,  -- master's material code, which the member's material master uses too
    s_release_price1     numeric,  -- release price 1 for the member
    s_release_price2     numeric,  -- release price 2 for the member
    s_release_price3     numeric,  -- release price 3 for the member
    s_release_price4     numeric,  -- release price 4 for the member
    s_release_price5     numeric,  -- release price 5 for the member
    s_release_price6     numeric,  -- release price 6 for the member
    s_release_price7     numeric,  -- release price 7 for the member
    s_release_price8     numeric,  -- release price 8 for the member
    user_idx             text,  -- user key of the last writer; ref erp_user
    apply_date           timestamp,  -- time of the last sending to the member; set by the database
    use_yn               text,  -- 'Y' set, 'N' cancelled
    reg_date             timestamp,  -- creation
    upd_date             timestamp,  -- last change
    primary key (master_franchise_idx, franchise_idx, jaje_code)
);
comment on table ecm_jaje_master_group is 'Release prices a group master sets for a member''s material';

create table ecm_jaje_master_group_apply (
    group_temp_idx       text,  -- work number of the apply
    jaje_code            text,  -- material; ref ecm_jaje_master
    apply_date           timestamp,  -- database time of the apply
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
    user_idx             text  -- user key of the applying user; ref erp_user
);
create index on ecm_jaje_master_group_apply (group_temp_idx, jaje_code);
create index on ecm_jaje_master_group_apply (master_franchise_idx, franchise_idx);
comment on table ecm_jaje_master_group_apply is 'Prices sent to members, one row per material and run';

create table elg_ecm_jaje_master (
    create_date           timestamp default localtimestamp(0),  -- DATE: database time of the change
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
    store_account_yn      text,  -- settled by the store: '0' yes, '1' no; for one client '1' = orderable
    distribute_account_yn text,  -- logistics settlement applies: '0' yes, '1' no
    stock_qty             numeric,  -- not used
    unit_gubun            text,  -- 'R' release unit, 'W' weight unit
    image_file            text,  -- not used
    image_check           text,  -- not used
    jaje_use_yn           text,  -- '0' in use, '1' stopped
    reg_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_dt                text,  -- 'YYYY-MM-DD HH24:MI:SS'
    work_ip               text,  -- IP address of the client computer
    work_computer         text,  -- name of the client computer
    upd_user              text  -- user key of the user who saved
);
create index on elg_ecm_jaje_master (franchise_idx, jaje_code, create_date);
comment on table elg_ecm_jaje_master is 'Change log of materials';

create table elg_ecm_jaje_master_history (
    franchise_idx  text,  -- ref ecm_franchise
    jaje_code      text,  -- material; ref ecm_jaje_master
    create_date    timestamp default localtimestamp(0),  -- date and time of the change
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
    create_date          timestamp default localtimestamp(0),  -- time of insert
    use_yn               text  -- 'Y' in use
);
create index on elg_ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code);
comment on table elg_ecm_jaje_master_group is 'Change log of ecm_jaje_master_group; filled by the database';
