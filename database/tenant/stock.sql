-- Stock of centres and stores, counts, transfers and production.

create table erp_store_balju_day_sum (
    franchise_idx text,  -- ref ecm_franchise
    jaje_code     text,  -- material; ref ecm_jaje_master
    base_day      date,  -- day
    disuse_qty    numeric not null default 0,  -- disposed of, quantity
    disuse_sum    numeric not null default 0,  -- disposed of, amount
    ipgo_qty      numeric not null default 0,  -- received, quantity
    ipgo_sum      numeric not null default 0,  -- received, amount
    chulgo_qty    numeric not null default 0,  -- issued, quantity
    chulgo_sum    numeric not null default 0,  -- issued, amount
    bipgo_qty     numeric not null default 0,  -- returned in, quantity
    bipgo_sum     numeric not null default 0,  -- returned in, amount
    bchulgo_qty   numeric not null default 0,  -- returned out, quantity
    bchulgo_sum   numeric not null default 0,  -- returned out, amount
    primary key (franchise_idx, jaje_code, base_day)
);
comment on table erp_store_balju_day_sum is 'Movements of head-office materials per franchise, material and day; filled by the database';

create table erp_store_balju_month_sum (
    franchise_idx   text,  -- ref ecm_franchise
    jaje_code       text,  -- material; ref ecm_jaje_master
    base_year_month date,  -- a date standing for its month; compares as the last day of the month
    ipgo_qty        numeric not null default 0,  -- received, quantity
    ipgo_sum        numeric not null default 0,  -- received, amount
    bipgo_qty       numeric not null default 0,  -- returned in, quantity
    bipgo_sum       numeric not null default 0,  -- returned in, amount
    chulgo_qty      numeric not null default 0,  -- issued, quantity
    chulgo_sum      numeric not null default 0,  -- issued, amount
    bchulgo_qty     numeric not null default 0,  -- returned out, quantity
    bchulgo_sum     numeric not null default 0,  -- returned out, amount
    disuse_qty      numeric not null default 0,  -- disposed of, quantity
    disuse_sum      numeric not null default 0,  -- disposed of, amount
    primary key (franchise_idx, jaje_code, base_year_month)
);
comment on table erp_store_balju_month_sum is 'Movements of head-office materials per franchise, material and month; filled by the database';

create table erp_center_mat_day_sum (
    center_code   text,  -- logistics centre, if the material has one; ref ecm_controlcenter
    mat_in_cd     text not null,  -- head-office material code
    base_day      date not null,  -- day
    recalc_qty    numeric not null default 0,  -- stock-taking correction, quantity
    recalc_sum    numeric not null default 0,  -- stock-taking correction, amount
    franchise_idx text,  -- ref ecm_franchise
    unique nulls not distinct (franchise_idx, center_code, mat_in_cd, base_day)
);
comment on table erp_center_mat_day_sum is 'Stock-taking corrections of a centre per day; filled by the database';

create table erp_center_mat_month_sum (
    center_code     text,  -- logistics centre, if the material has one; ref ecm_controlcenter
    mat_in_cd       text not null,  -- head-office material code
    base_year_month date not null,  -- a date standing for its month
    recalc_qty      numeric not null default 0,  -- stock-taking correction, quantity
    recalc_sum      numeric not null default 0,  -- stock-taking correction, amount
    franchise_idx   text,  -- ref ecm_franchise
    unique nulls not distinct (franchise_idx, center_code, mat_in_cd, base_year_month)
);
comment on table erp_center_mat_month_sum is 'Stock-taking corrections of a centre per month; filled by the database';

create table erp_store_goods_day_sum (
    store_idx        text,  -- ref ecm_store_info
    jaje_code        text,  -- material; ref ecm_jaje_master
    base_day         date,  -- day
    ipgo_qty         numeric not null default 0,  -- received, quantity
    ipgo_sum         numeric not null default 0,  -- received, amount
    chulgo_qty       numeric not null default 0,  -- issued, quantity
    chulgo_sum       numeric not null default 0,  -- issued, amount
    bipgo_qty        numeric not null default 0,  -- returned in, quantity
    bipgo_sum        numeric not null default 0,  -- returned in, amount
    bchulgo_qty      numeric not null default 0,  -- returned out, quantity
    bchulgo_sum      numeric not null default 0,  -- returned out, amount
    pos_etc_sale_qty numeric not null default 0,  -- other shipments, quantity
    pos_etc_sale_sum numeric not null default 0,  -- other shipments, amount
    recalc_qty       numeric not null default 0,  -- stock-taking correction, quantity
    recalc_sum       numeric not null default 0,  -- stock-taking correction, amount
    disuse_qty       numeric not null default 0,  -- disposed of, quantity
    disuse_sum       numeric not null default 0,  -- disposed of, amount
    trans_in_qty     numeric not null default 0,  -- transferred in, quantity
    trans_in_sum     numeric not null default 0,  -- transferred in, amount
    trans_out_qty    numeric not null default 0,  -- transferred out, quantity
    trans_out_sum    numeric not null default 0,  -- transferred out, amount
    primary key (store_idx, jaje_code, base_day)
);
comment on table erp_store_goods_day_sum is 'Movements of head-office materials in a store per day; filled by the database';

create table erp_store_goods_month_sum (
    store_idx        text,  -- ref ecm_store_info
    jaje_code        text,  -- material; ref ecm_jaje_master
    base_year_month  date,  -- a date standing for its month
    ipgo_qty         numeric not null default 0,  -- received, quantity
    ipgo_sum         numeric not null default 0,  -- received, amount
    chulgo_qty       numeric not null default 0,  -- issued, quantity
    chulgo_sum       numeric not null default 0,  -- issued, amount
    bipgo_qty        numeric not null default 0,  -- returned in, quantity
    bipgo_sum        numeric not null default 0,  -- returned in, amount
    bchulgo_qty      numeric not null default 0,  -- returned out, quantity
    bchulgo_sum      numeric not null default 0,  -- returned out, amount
    pos_etc_sale_qty numeric not null default 0,  -- other shipments, quantity
    pos_etc_sale_sum numeric not null default 0,  -- other shipments, amount
    recalc_qty       numeric not null default 0,  -- stock-taking correction, quantity
    recalc_sum       numeric not null default 0,  -- stock-taking correction, amount
    disuse_qty       numeric not null default 0,  -- disposed of, quantity
    disuse_sum       numeric not null default 0,  -- disposed of, amount
    trans_in_qty     numeric not null default 0,  -- transferred in, quantity
    trans_in_sum     numeric not null default 0,  -- transferred in, amount
    trans_out_qty    numeric not null default 0,  -- transferred out, quantity
    trans_out_sum    numeric not null default 0,  -- transferred out, amount
    primary key (store_idx, jaje_code, base_year_month)
);
comment on table erp_store_goods_month_sum is 'Movements of head-office materials in a store per month; filled by the database';

create table erp_stock_count (
    place     text,  -- 'centre', 'store' or 'own', as in stock_on
    owner     text,  -- franchise of the centres, or store
    jaje_code text,  -- material
    base_day  date,  -- day of the count
    primary key (place, owner, jaje_code, base_day)
);
comment on table erp_stock_count is 'What was counted when, also without a difference; written by the database';

create table erp_center_mat_temp (
    group_idx       text,  -- key of one use of the screen
    jaje_code       text,  -- from ecm_jaje_master
    brand_idx       text,  -- brand of the large class
    franchise_idx   text,  -- ref ecm_franchise
    jaje_l1_cd      text,  -- class codes and names
    jaje_l2_cd      text,  -- class codes and names
    jaje_l3_cd      text,  -- class codes and names
    jaje_l1_nm      text,  -- class codes and names; max 40
    jaje_l2_nm      text,  -- class codes and names; max 40
    jaje_l3_nm      text,  -- class codes and names; max 40
    jaje_name       text,  -- from ecm_jaje_master; max 120
    new_code        text,  -- from ecm_jaje_master
    barcode_no      text,  -- from ecm_jaje_master; max 20
    center_code     text,  -- from ecm_jaje_master
    standard_type   text,  -- from ecm_jaje_master; max 60
    release_unit    text,  -- from ecm_jaje_master; max 40
    buy_price       numeric,  -- purchase price per weight unit
    last_qty        numeric,  -- stock at the end of the day before the count day (order sums plus corrections)
    last_sum        numeric,  -- amount from the stored sums
    ipgo_qty        numeric,  -- received on the count day, quantity
    ipgo_sum        numeric,  -- received, amount
    chulgo_qty      numeric,  -- issued, quantity
    chulgo_sum      numeric,  -- issued, amount
    bipgo_qty       numeric,  -- returned in, quantity
    bipgo_sum       numeric,  -- returned in, amount
    bchulgo_qty     numeric,  -- returned out, quantity
    bchulgo_sum     numeric,  -- returned out, amount
    disuse_qty      numeric,  -- disposed of on the count day, quantity
    disuse_sum      numeric,  -- disposed of on the count day, amount
    silsa_gap_qty   numeric,  -- corrections already booked on the count day
    silsa_gap_sum   numeric,  -- corrections already booked on the count day
    late_qty        numeric,  -- book stock at the end of the day, quantity
    late_sum        numeric,  -- book stock at the end of the day, amount
    silsa_qty       numeric,  -- counted; starts as the book stock
    silsa_sum       numeric,  -- its amount
    mat_data_change text,  -- 'Y' once a count was entered
    user_set_date   date  -- day of the count
);
create index on erp_center_mat_temp (group_idx, jaje_code);
comment on table erp_center_mat_temp is 'Work table: stock count of a centre';

create table erp_store_jaje_temp (
    group_idx        text,  -- key of one use of the screen
    jaje_code        text,  -- material code
    store_idx        text,  -- store
    brand_idx        text,  -- store's brand
    franchise_idx    text,  -- material's franchise
    jaje_l1_cd       text,  -- level-1 class code
    jaje_l2_cd       text,  -- level-2 class code
    jaje_l3_cd       text,  -- level-3 class code
    jaje_l1_nm       text,  -- name of the large class; max 40
    jaje_l2_nm       text,  -- name of the middle class; max 40
    jaje_l3_nm       text,  -- name of the small class; max 40
    jaje_name        text,  -- name; max 120
    center_code      text,  -- material's centre
    new_code         text,  -- management code
    barcode_no       text,  -- barcode; max 20
    standard_type    text,  -- specification
    release_unit     text,  -- order unit; max 40
    weight_unit      text,  -- weight unit; max 40
    release_weight   numeric,  -- base quantity per order unit
    buy_price        numeric,  -- store's release price per order unit, no VAT
    last_qty         numeric,  -- opening stock
    last_sum         numeric,  -- always 0
    ipgo_qty         numeric,  -- receipts
    ipgo_sum         numeric,  -- always 0
    chulgo_qty       numeric,  -- issues
    chulgo_sum       numeric,  -- always 0
    pos_etc_sale_qty numeric,  -- other shipments
    pos_etc_sale_sum numeric,  -- always 0
    bipgo_qty        numeric,  -- return receipts
    bipgo_sum        numeric,  -- always 0
    bchulgo_qty      numeric,  -- return issues of the date
    bchulgo_sum      numeric,  -- always 0
    silsa_gap_qty    numeric,  -- stock-taking adjustments already booked on the date
    silsa_gap_sum    numeric,  -- always 0
    late_qty         numeric,  -- book stock at the end of the day
    late_sum         numeric,  -- always 0
    silsa_qty        numeric,  -- counted stock; starts as late_qty
    silsa_sum        numeric,  -- always 0
    disuse_qty       numeric,  -- disposals of the date
    disuse_sum       numeric,  -- always 0
    unit_gb          text,  -- 'W'
    mat_data_change  text,  -- 'Y' once a count was entered
    user_set_date    date,  -- day of the count
    jaje_use_yn      text  -- material's use flag ('0' in use)
);
create index on erp_store_jaje_temp (group_idx, jaje_code);
comment on table erp_store_jaje_temp is 'Work table: stock count of head-office materials in a store';

create table erp_store_sale_silsa (
    store_idx text,  -- store key
    base_year text,  -- year as text 'YYYY'
    jaje_code text,  -- ref ecm_jaje_master
    unit_01   text,  -- month 1: 'R' box, 'W' piece; empty = 'R'
    unit_02   text,  -- month 2: 'R' box, 'W' piece; empty = 'R'
    unit_03   text,  -- month 3: 'R' box, 'W' piece; empty = 'R'
    unit_04   text,  -- month 4: 'R' box, 'W' piece; empty = 'R'
    unit_05   text,  -- month 5: 'R' box, 'W' piece; empty = 'R'
    unit_06   text,  -- month 6: 'R' box, 'W' piece; empty = 'R'
    unit_07   text,  -- month 7: 'R' box, 'W' piece; empty = 'R'
    unit_08   text,  -- month 8: 'R' box, 'W' piece; empty = 'R'
    unit_09   text,  -- month 9: 'R' box, 'W' piece; empty = 'R'
    unit_10   text,  -- month 10: 'R' box, 'W' piece; empty = 'R'
    unit_11   text,  -- month 11: 'R' box, 'W' piece; empty = 'R'
    unit_12   text,  -- month 12: 'R' box, 'W' piece; empty = 'R'
    qty_01    numeric,  -- month 1: counted quantity
    qty_02    numeric,  -- month 2: counted quantity
    qty_03    numeric,  -- month 3: counted quantity
    qty_04    numeric,  -- month 4: counted quantity
    qty_05    numeric,  -- month 5: counted quantity
    qty_06    numeric,  -- month 6: counted quantity
    qty_07    numeric,  -- month 7: counted quantity
    qty_08    numeric,  -- month 8: counted quantity
    qty_09    numeric,  -- month 9: counted quantity
    qty_10    numeric,  -- month 10: counted quantity
    qty_11    numeric,  -- month 11: counted quantity
    qty_12    numeric,  -- month 12: counted quantity
    money_01  numeric,  -- month 1: amount
    money_02  numeric,  -- month 2: amount
    money_03  numeric,  -- month 3: amount
    money_04  numeric,  -- month 4: amount
    money_05  numeric,  -- month 5: amount
    money_06  numeric,  -- month 6: amount
    money_07  numeric,  -- month 7: amount
    money_08  numeric,  -- month 8: amount
    money_09  numeric,  -- month 9: amount
    money_10  numeric,  -- month 10: amount
    money_11  numeric,  -- month 11: amount
    money_12  numeric,  -- month 12: amount
    primary key (store_idx, base_year, jaje_code)
);
comment on table erp_store_sale_silsa is 'Monthly stock counts of a store, one row per year and material';

create table erp_store_sale_silsa_close (
    store_idx   text,  -- store key
    base_year   text,  -- year as text 'YYYY'
    close_yn_01 text,  -- month 1: 'Y' closed
    close_yn_02 text,  -- month 2: 'Y' closed
    close_yn_03 text,  -- month 3: 'Y' closed
    close_yn_04 text,  -- month 4: 'Y' closed
    close_yn_05 text,  -- month 5: 'Y' closed
    close_yn_06 text,  -- month 6: 'Y' closed
    close_yn_07 text,  -- month 7: 'Y' closed
    close_yn_08 text,  -- month 8: 'Y' closed
    close_yn_09 text,  -- month 9: 'Y' closed
    close_yn_10 text,  -- month 10: 'Y' closed
    close_yn_11 text,  -- month 11: 'Y' closed
    close_yn_12 text,  -- month 12: 'Y' closed
    reg_date_01 timestamp,  -- month 1: time of closing
    reg_date_02 timestamp,  -- month 2: time of closing
    reg_date_03 timestamp,  -- month 3: time of closing
    reg_date_04 timestamp,  -- month 4: time of closing
    reg_date_05 timestamp,  -- month 5: time of closing
    reg_date_06 timestamp,  -- month 6: time of closing
    reg_date_07 timestamp,  -- month 7: time of closing
    reg_date_08 timestamp,  -- month 8: time of closing
    reg_date_09 timestamp,  -- month 9: time of closing
    reg_date_10 timestamp,  -- month 10: time of closing
    reg_date_11 timestamp,  -- month 11: time of closing
    reg_date_12 timestamp,  -- month 12: time of closing
    reg_user_01 text,  -- month 1: ref erp_user
    reg_user_02 text,  -- month 2: ref erp_user
    reg_user_03 text,  -- month 3: ref erp_user
    reg_user_04 text,  -- month 4: ref erp_user
    reg_user_05 text,  -- month 5: ref erp_user
    reg_user_06 text,  -- month 6: ref erp_user
    reg_user_07 text,  -- month 7: ref erp_user
    reg_user_08 text,  -- month 8: ref erp_user
    reg_user_09 text,  -- month 9: ref erp_user
    reg_user_10 text,  -- month 10: ref erp_user
    reg_user_11 text,  -- month 11: ref erp_user
    reg_user_12 text,  -- month 12: ref erp_user
    primary key (store_idx, base_year)
);
comment on table erp_store_sale_silsa_close is 'Closing of the monthly stock counts, one row per store and year';

create table erp_store_transfer (
    transfer_idx  text,  -- voucher key
    store_idx     text,  -- sending store; ref ecm_store_info
    to_store_idx  text,  -- receiving store, of the same brand; ref ecm_store_info
    jeonpyo_state text,  -- 'N' registered, 'Y' requested, 'A' completed
    trans_date    date,  -- transfer day
    center_idx    text,  -- logistics centre; ref ecm_controlcenter
    money_sum     numeric,  -- amount without tax
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    reg_date      timestamp,
    reg_id        text,  -- ref erp_user
    upd_date      timestamp,
    upd_id        text,  -- ref erp_user
    primary key (transfer_idx)
);
create index on erp_store_transfer (store_idx, trans_date);
create index on erp_store_transfer (to_store_idx, trans_date);
comment on table erp_store_transfer is 'Transfers of materials between stores, header';

create table erp_store_transfer_list (
    transfer_list_idx text,  -- line key
    transfer_idx      text,  -- voucher; ref erp_store_transfer
    jaje_code         text,  -- ref ecm_jaje_master
    jaje_qty          numeric,  -- quantity in weight units
    unit_qty          numeric,  -- quantity in the line's unit
    release_price     numeric,  -- release price 2 when it was picked
    tax_sw            text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1        numeric,  -- purchase price 1
    buy_price2        numeric,  -- purchase price 2
    unit_gubun        text,  -- 'R' release unit, 'W' weight unit
    money_sum         numeric,  -- amount without tax
    tax_sum           numeric,  -- tax
    total_sum         numeric,  -- amount with tax
    primary key (transfer_list_idx)
);
create index on erp_store_transfer_list (transfer_idx);
comment on table erp_store_transfer_list is 'Transfers of materials between stores, lines';

create table erp_store_transfer_jaje_temp (
    group_work_idx text,  -- key of one use of the editor
    jaje_code      text,  -- material; the store material code prodcd for sales transfers
    jaje_qty       numeric,  -- quantity in weight units
    unit_qty       numeric,  -- quantity in the line's unit
    release_price  numeric,  -- price per line unit
    tax_sw         text,  -- with franchise_idx '0' on top, '1' free, '2' included; without it '1' on top, '2' included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    franchise_idx  text,  -- empty for sales transfers
    tax_auto       text,  -- 'Y' = the database computes the amounts
    ori_price      numeric,  -- price at loading
    ori_qty        numeric  -- quantity sold; sales transfers only
);
create index on erp_store_transfer_jaje_temp (group_work_idx, jaje_code);
comment on table erp_store_transfer_jaje_temp is 'Work table: materials offered by the transfer picker';

create table erp_store_transfer_list_temp (
    group_work_idx    text,  -- key of one use of the editor
    jaje_code         text,  -- material; the store material code prodcd for sales transfers
    jaje_qty          numeric,  -- quantity in weight units
    unit_qty          numeric,  -- quantity in the line's unit
    release_price     numeric,  -- price per line unit
    tax_sw            text,  -- with franchise_idx '0' on top, '1' free, '2' included; without it '1' on top, '2' included
    buy_price1        numeric,  -- purchase price 1
    buy_price2        numeric,  -- purchase price 2
    unit_gubun        text,  -- 'R' release unit, 'W' weight unit
    money_sum         numeric,  -- amount without tax
    tax_sum           numeric,  -- tax
    total_sum         numeric,  -- amount with tax
    franchise_idx     text,  -- empty for sales transfers
    tax_auto          text,  -- 'Y' = the database computes the amounts
    transfer_list_idx text,  -- empty for new lines
    transfer_idx      text  -- saved keys of a line copied from a saved voucher, empty for new lines
);
create index on erp_store_transfer_list_temp (group_work_idx, jaje_code);
comment on table erp_store_transfer_list_temp is 'Work table: lines of a transfer while it is entered';

create table erp_pos_etc_sale (
    jeonpyo_idx   text,  -- voucher key
    store_idx     text,  -- store; ref ecm_store_info
    sale_type     text,  -- 'S' sold, 'R' damaged, 'C' not shipped, 'X' expired, 'I' not received, 'D' disposed of, 'L' lost, 'E' other
    sale_date     date,  -- day the goods left the store
    reg_type      text,  -- 'ERP' when registered or changed in the back office
    jeonpyo_state text,  -- 'Y' registered, 'A' confirmed
    confirm_date  date,  -- day of confirmation, without time
    money_sum     numeric,  -- amount without tax
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    note_text     text,  -- note; max 200
    reg_date      timestamp,
    upd_date      timestamp,
    upd_user      text,  -- user key that made it; ref erp_user
    primary key (jeonpyo_idx)
);
create index on erp_pos_etc_sale (store_idx, sale_date);
comment on table erp_pos_etc_sale is 'Other shipments of a store, header; inserted by fn_erp_pos_etc_sale';

create table erp_pos_etc_sale_list (
    jeonpyo_list_idx text,
    jeonpyo_idx      text,  -- ref erp_pos_etc_sale; deleted with it
    prod_cd          text,  -- POS goods; ref pi_master
    qty              numeric,  -- quantity
    sal_danga        numeric,  -- unit price
    sal_amt          numeric,  -- sale amount without tax
    sal_vat          numeric,  -- tax of the sale amount
    sal_tot_amt      numeric,  -- sale amount with tax
    tax_sw           text,  -- '1' and '2' with tax, '3' tax-free
    pur_amt          numeric,  -- purchase price without tax
    pur_vat          numeric,  -- tax of the purchase price
    pur_tot_amt      numeric,  -- purchase price with tax
    primary key (jeonpyo_list_idx)
);
create index on erp_pos_etc_sale_list (jeonpyo_idx);
comment on table erp_pos_etc_sale_list is 'Other shipments, goods lines; written by fn_erp_pos_etc_sale';

create table erp_pos_etc_sale_recipe (
    jeonpyo_list_idx text,
    jaje_code        text,  -- material; ref ecm_jaje_master
    jeonpyo_idx      text,  -- ref erp_pos_etc_sale; deleted with it
    prod_cd          text,  -- POS goods; ref pi_master
    sal_tot_qty      numeric,  -- material quantity
    recipe_qty       numeric,  -- may be 0 or empty
    sal_danga        numeric,  -- unit price
    sal_amt          numeric,  -- sale amount without tax
    sal_vat          numeric,  -- tax of the sale amount
    sal_tot_amt      numeric,  -- sale amount with tax
    tax_sw           text,  -- '0' tax on top, '1' tax-free, '2' tax included
    pur_amt          numeric,  -- purchase price without tax
    pur_vat          numeric,  -- tax of the purchase price
    pur_tot_amt      numeric,  -- purchase price with tax
    primary key (jeonpyo_list_idx, jaje_code)
);
create index on erp_pos_etc_sale_recipe (jeonpyo_idx);
comment on table erp_pos_etc_sale_recipe is 'Other shipments, materials of a goods line; written by fn_erp_pos_etc_sale';

create table erp_pos_etc_sale_list_temp (
    group_idx        text,  -- key of one use of the screen
    prod_cd          text,  -- POS goods; ref pi_master
    jeonpyo_idx      text,  -- empty for new lines
    jeonpyo_list_idx text,  -- empty for new lines
    qty              numeric,  -- quantity
    sal_danga        numeric,  -- unit price
    sal_amt          numeric,  -- sale amount without tax
    sal_vat          numeric,  -- tax of the sale amount
    sal_tot_amt      numeric,  -- sale amount with tax
    tax_sw           text,  -- '1' and '2' with tax, '3' tax-free
    pur_amt          numeric,  -- purchase price without tax
    pur_vat          numeric,  -- tax of the purchase price
    pur_tot_amt      numeric,  -- purchase price with tax
    auto_calc        text  -- 'Y' = the database computes the amounts
);
create index on erp_pos_etc_sale_list_temp (group_idx, prod_cd);
comment on table erp_pos_etc_sale_list_temp is 'Work table: goods lines of an other shipment while it is entered';

create table erp_pos_etc_sale_pm_temp (
    group_idx   text,  -- key of one use of the screen
    prod_cd     text,  -- POS goods; ref pi_master
    qty         numeric,  -- quantity
    sal_danga   numeric,  -- unit price
    tax_sw      text,  -- '1' and '2' with tax, '3' tax-free
    pur_amt     numeric,  -- purchase price without tax
    pur_vat     numeric,  -- tax of the purchase price
    pur_tot_amt numeric,  -- purchase price with tax
    prod_l1_cd  text,  -- large class
    prod_l2_cd  text,  -- middle class
    prod_l3_cd  text,  -- small class
    sal_amt     numeric,  -- always computed by trigger
    sal_vat     numeric,  -- always computed by trigger
    sal_tot_amt numeric  -- always computed by trigger
);
create index on erp_pos_etc_sale_pm_temp (group_idx, prod_cd);
comment on table erp_pos_etc_sale_pm_temp is 'Work table: goods offered by the other-shipment picker';

create table erp_jaje_recipe_group (
    group_idx  text,  -- recipe key; the highest is the newest
    store_idx  text,  -- brand key; ref ecm_brand
    prod_cd    text,  -- POS goods; ref pi_master
    jaje_code  text,  -- material; ref ecm_jaje_master
    used_qty   numeric,  -- material used per goods
    used_money numeric,  -- value of the material used
    primary key (group_idx, store_idx, prod_cd, jaje_code)
);
create index on erp_jaje_recipe_group (store_idx, prod_cd);
comment on table erp_jaje_recipe_group is 'Dated recipes of a brand''s goods, one row per material; filled by the database';

create table erp_jaje_recipe_issue (
    store_idx text,  -- ref ecm_store_info
    base_day  date,  -- day on which the sales count
    prod_cd   text,  -- POS goods; ref pi_master
    seq       integer,  -- a further one whenever recipe or prices have changed
    qty       numeric not null,  -- goods sold; negative where more were refunded
    materials jsonb not null,  -- in one of them, as booked: {"jaje_code": [quantity, amount], …}
    waiting   numeric not null default 0,  -- goods sold, but replaced by a production: booked as they were once it is 0
    primary key (base_day, store_idx, prod_cd, seq)
);
comment on table erp_jaje_recipe_issue is 'Sales whose materials have left the stock of a store; written by book_sales';

create table erp_jaje_recipe_product (
    ejrp_idx         text,
    store_idx        text,  -- ref ecm_store_info
    base_day         date,  -- day
    recipe_group_idx text,  -- ref erp_jaje_recipe_group
    product_qty      numeric,  -- produced
    discard_qty      numeric,  -- discarded
    prod_cd          text,  -- POS goods; ref pi_master
    chulgo_qty       numeric,  -- issued
    bipgo_qty        numeric,  -- cancelled
    primary key (ejrp_idx)
);
create index on erp_jaje_recipe_product (store_idx, base_day, prod_cd);
comment on table erp_jaje_recipe_product is 'Production of a store per day, goods and recipe; written by fn_recipe_product_reg';

create table erp_jaje_recipe_product_plan (
    store_idx   text,  -- ref ecm_store_info
    base_day    date,  -- day
    prod_cd     text,  -- POS goods; ref pi_master
    product_qty numeric,  -- produced
    discard_qty numeric,  -- discarded
    primary key (store_idx, base_day, prod_cd)
);
comment on table erp_jaje_recipe_product_plan is 'Registered production of a store per day and goods; written by fn_recipe_product_reg';

create table erp_jaje_recipe_product_temp (
    group_idx       text,  -- work key
    prod_cd         text,  -- POS goods; ref pi_master
    ori_product_qty numeric,  -- production registered before
    product_qty     numeric,  -- production entered
    ori_discard_qty numeric,  -- discard registered before
    discard_qty     numeric,  -- discard entered
    db_state        text,  -- 'INSERT' when the goods has no registration for the day yet, 'UPDATE' when it has one
    is_change       text  -- 'N' as loaded; 'Y' when the entered quantities were changed
);
create index on erp_jaje_recipe_product_temp (group_idx, prod_cd);
comment on table erp_jaje_recipe_product_temp is 'Work table: production quantities while they are entered';
