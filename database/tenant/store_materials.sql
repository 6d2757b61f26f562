-- Materials, suppliers and stock that a store keeps for itself.

create table erp_material_class_input (
    store_idx        text,  -- ref ecm_store_info
    mat_class_l1_cd  text,  -- given by the database
    mat_class_m1_cd  text,  -- given by the database; '0000' on a large class
    mat_class_s1_cd  text,  -- given by the database; '0000' on a large or middle class
    mat_class_name   text,  -- max 40
    mat_class_use_yn text,  -- 'Y' in use, 'N' stopped
    primary key (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd)
);
comment on table erp_material_class_input is 'A store''s own material classes, three levels';

create table erp_material_input (
    store_idx              text,  -- owning store
    mat_in_cd              text,  -- given by the database
    mat_in_name            text,  -- unique within the store; max 40
    mat_in_class_l1_cd     text,  -- large class, required
    mat_in_class_m1_cd     text,  -- middle class, '0000' when none
    mat_in_class_s1_cd     text,  -- small class, '0000' when none
    mat_in_standard        text,  -- specification; max 20
    mat_in_purchase_unit   text,  -- ref system_option_list pimaster_unit_gb_cd
    mat_in_purchase_weight numeric,
    mat_in_weight_unit     text,  -- ref system_option_list pimaster_unit_gb_cd
    mat_in_purchase_money  numeric,  -- purchase price
    mat_in_tax_division    text,  -- '1' tax on top, '2' tax included, other none
    mat_in_sale_money      numeric,  -- sale price
    mat_in_management_cd   text,  -- management code
    mat_in_barcode         text,  -- unique within the store; max 25
    mat_in_date            text,  -- registered, 'YYYY-MM-DD'
    mat_in_valid_date      numeric,  -- days that it keeps
    mat_in_country         text,  -- country of origin; max 20
    mat_in_production      text,  -- place of production; max 20
    mat_in_stock_yn        text,  -- 'Y' stock kept
    mat_in_eng_name        text,  -- English name; max 40
    mat_in_propriety_stock numeric,  -- target stock
    mat_in_last_date       text,  -- changed, 'YYYY-MM-DD'
    mat_in_bigo            text,  -- remark; max 60
    mat_in_consumer_money  numeric,  -- consumer price, 'ORIG' on labels
    mat_in_bar_kind        text,  -- label layout; ref erp_barcode_information
    prodcd                 text,  -- POS goods that it is; ref pi_master
    mat_in_use_yn          text,  -- 'Y' in use, 'N' stopped
    primary key (store_idx, mat_in_cd)
);
create index on erp_material_input (store_idx, mat_in_name);
create index on erp_material_input (store_idx, mat_in_barcode);
comment on table erp_material_input is 'A store''s own materials';

create table erp_company_input (
    store_idx                  text,  -- owning store
    com_in_cd                  text,  -- given by the database
    com_in_name                text,  -- unique within the store; max 40
    com_in_ceo_name            text,  -- name of the representative; max 20
    com_in_business_license    text,  -- business number, groups joined by -
    com_in_business_kind       text,  -- '1' individual, '2' corporation
    com_in_registration_number text,  -- resident or corporate number; max 14
    com_in_business_type       text,  -- line of business; max 30
    com_in_business_condition  text,  -- business category; max 30
    com_in_responsibility      text,  -- person in charge; max 20
    com_in_responsibility_tel  text,  -- contact person's phone; max 15
    com_in_tel                 text,  -- phone; max 15
    com_in_fax                 text,  -- max 15
    com_in_email               text,  -- e-mail address; max 20
    com_in_remark              text,  -- max 50
    com_in_postal_code         text,  -- post code
    com_in_address             text,  -- address; max 50
    com_in_detail_address      text,  -- address detail; max 70
    com_in_bank                text,  -- bank; max 30
    com_in_account_number      text,  -- bank account number; max 20
    com_in_user_code           text,  -- management code
    com_in_date                text,  -- registered, 'YYYY-MM-DD'
    com_in_use_yn              text,  -- 'Y' in use
    primary key (store_idx, com_in_cd)
);
comment on table erp_company_input is 'A store''s own suppliers';

create table erp_material_cost_input (
    store_idx      text,  -- owning store
    mc_in_cd       integer,  -- given by the database
    mc_mat_cd      text,  -- ref erp_material_input
    mc_com_cd      text,  -- supplier; ref erp_company_input
    mc_acc_cd      integer,  -- given by the database: the highest of material and supplier is the price in force
    mc_mat_pu_cost numeric,  -- price
    mc_in_date     text,  -- 'YYYY-MM-DD'
    mc_in_use_yn   text,  -- 'Y' in use
    primary key (store_idx, mc_in_cd)
);
create index on erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd, mc_acc_cd);
comment on table erp_material_cost_input is 'Prices of a store''s material per supplier; the newest counts';

create table erp_barcode_information (
    store_idx        text,  -- store key
    bar_kind         text,
    bar_name         text,
    bar_top          numeric,  -- vertical offset of the barcode, pixels
    bar_height       numeric,  -- extra barcode height, pixels
    bar_mat_yn       integer,  -- 1: the code is printed
    bar_mat_x        numeric,  -- place of the code
    bar_mat_y        numeric,  -- place of the code
    bar_sale_x       numeric,  -- place of the line 'NOW'
    bar_sale_y       numeric,  -- place of the line 'NOW'
    bar_consumer_x   numeric,  -- place of the line 'ORIG'
    bar_consumer_y   numeric,  -- place of the line 'ORIG'
    bar_line_yn      integer,  -- 1: 'ORIG' is struck through
    bar_line_x       numeric,  -- start of that stroke, from 'ORIG'
    bar_left         numeric,  -- not used
    bar_modul        numeric,  -- not used
    bar_mat_fontsize numeric,  -- not used
    bar_sale_yn      integer,  -- not used
    bar_consumer_yn  integer,  -- not used
    primary key (store_idx, bar_kind)
);
comment on table erp_barcode_information is 'Label layouts of a store; entered by the maker';

create table erp_recipe_input (
    store_idx    text,  -- ref ecm_store_info
    re_in_cd     integer,  -- given by the database
    re_prod_cd   text,  -- POS goods; ref pi_master
    re_mat_cd    text,  -- ref erp_material_input
    re_com_cd    text,  -- not used
    re_amount    numeric,  -- quantity for one goods
    re_rate      numeric,  -- yield in percent
    re_in_date   text,  -- 'YYYY-MM-DD'
    re_in_use_yn text,  -- 'Y' in use, 'N' stopped
    primary key (store_idx, re_in_cd)
);
create index on erp_recipe_input (store_idx, re_prod_cd);
comment on table erp_recipe_input is 'A store''s own recipes: materials used by a POS goods';

create table erp_order_in_master (
    store_idx       text,  -- store key
    or_statement_cd text,  -- voucher key
    or_m_com_cd     text,  -- supplier; ref erp_company_input
    or_m_in_date    text,  -- expected day 'YYYY-MM-DD'; the receipt overwrites it
    or_m_date       timestamp,  -- ordered
    or_m_money      numeric,  -- amount without tax
    or_m_tax        numeric,
    or_m_sum        numeric,  -- amount with tax
    or_m_sale_money numeric,  -- sale amount without tax
    or_m_sale_tax   numeric,  -- sale tax
    or_m_sale_sum   numeric,  -- sale amount with tax
    or_m_state      text,  -- 발주완료 ordered, 입고완료 received
    or_m_bigo       text,
    primary key (store_idx, or_statement_cd)
);
create index on erp_order_in_master (store_idx, or_m_in_date);
comment on table erp_order_in_master is 'A store''s orders to its own suppliers, header';

create table erp_order_in_client (
    store_idx       text,  -- ref ecm_store_info
    or_statement_cd text,  -- ref erp_order_in_master
    or_c_cd         integer,  -- line number
    or_c_mat_cd     text,  -- store material; ref erp_material_input
    or_c_standard   text,  -- specification; max 20
    or_c_unit       text,  -- unit; ref system_option_list pimaster_unit_gb_cd
    or_c_cost       numeric,  -- price per unit
    or_c_quamtity   numeric,  -- quantity
    or_c_money      numeric,  -- amount without tax
    or_c_tax        numeric,  -- tax
    or_c_sum        numeric,  -- amount with tax
    or_c_sale_money numeric,  -- sale amount
    or_c_sale_tax   numeric,  -- sale tax
    or_c_sale_sum   numeric,  -- sale total
    or_c_sale_cost  numeric,  -- sale price
    primary key (store_idx, or_statement_cd, or_c_cd)
);
comment on table erp_order_in_client is 'A store''s orders to its own suppliers, lines';

create table erp_stockin_master (
    store_idx          text,  -- store key
    st_statement_cd    text,  -- key of the order
    st_m_com_cd        text,  -- supplier; ref erp_company_input
    st_m_date          text,  -- receipt date, text 'YYYY-MM-DD'
    st_m_money         numeric,  -- amount without tax
    st_m_tax           numeric,
    st_m_sum           numeric,  -- amount with tax
    st_or_statement_cd text,  -- order key again; ref erp_order_in_master
    st_m_bigo          text,  -- remark; max 40
    primary key (store_idx, st_statement_cd)
);
create index on erp_stockin_master (store_idx, st_or_statement_cd);
create index on erp_stockin_master (store_idx, st_m_date);
comment on table erp_stockin_master is 'Receipts of a store from its own suppliers, header';

create table erp_stockin_client (
    store_idx          text,  -- ref ecm_store_info
    st_statement_cd    text,  -- voucher key; equals the order key
    st_c_cd            integer,  -- line number
    st_c_mat_cd        text,  -- store material; ref erp_material_input
    st_c_standard      text,  -- specification; max 20
    st_c_unit          text,  -- unit; ref system_option_list pimaster_unit_gb_cd
    st_c_cost          numeric,  -- price per unit
    st_c_quamtity      numeric,  -- quantity
    st_c_money         numeric,  -- amount without tax
    st_c_tax           numeric,  -- tax
    st_c_sum           numeric,  -- amount with tax
    st_or_statement_cd text,  -- ref erp_order_in_master
    primary key (store_idx, st_statement_cd, st_c_cd)
);
create index on erp_stockin_client (store_idx, st_or_statement_cd);
comment on table erp_stockin_client is 'Receipts of a store from its own suppliers, lines';

create table erp_return_in_master (
    store_idx       text,  -- ref ecm_store_info
    re_statement_cd text,  -- voucher key
    re_m_com_cd     text,  -- ref erp_company_input
    re_m_date       text,  -- 'YYYY-MM-DD'
    re_m_money      numeric,
    re_m_tax        numeric,
    re_m_sum        numeric,
    re_m_sale_money numeric,
    re_m_sale_tax   numeric,
    re_m_sale_sum   numeric,
    re_m_state      text,  -- 반품준비 being prepared, 반품확정 confirmed
    re_m_bigo       text,  -- max 60
    primary key (store_idx, re_statement_cd)
);
create index on erp_return_in_master (store_idx, re_m_date);
comment on table erp_return_in_master is 'Returns of a store to its own suppliers, header';

create table erp_return_in_client (
    store_idx       text,  -- ref ecm_store_info
    re_statement_cd text,  -- ref erp_return_in_master
    re_c_cd         integer,  -- line number
    re_c_mat_cd     text,  -- store material; ref erp_material_input
    re_c_standard   text,  -- specification; max 20
    re_c_unit       text,  -- unit; ref system_option_list pimaster_unit_gb_cd
    re_c_cost       numeric,  -- price per unit
    re_c_quamtity   numeric,  -- quantity
    re_c_money      numeric,  -- amount without tax
    re_c_tax        numeric,  -- tax
    re_c_sum        numeric,  -- amount with tax
    re_c_sale_money numeric,  -- sale amount
    re_c_sale_tax   numeric,  -- sale tax
    re_c_sale_sum   numeric,  -- sale total
    re_c_sale_cost  numeric,  -- sale price
    primary key (store_idx, re_statement_cd, re_c_cd)
);
comment on table erp_return_in_client is 'Returns of a store to its own suppliers, lines';

create table erp_yet_stockin_client (
    store_idx           text,  -- store key
    yet_statement_cd    text,
    yet_c_cd            integer,  -- line number
    yet_c_mat_cd        text,  -- ref erp_material_input
    yet_c_standard      text,  -- specification; max 20
    yet_c_unit          text,  -- unit code
    yet_c_cost          numeric,  -- unit price
    yet_c_quamtity      numeric,  -- quantity not yet received
    yet_c_money         numeric,  -- amount without tax
    yet_c_tax           numeric,
    yet_c_sum           numeric,  -- amount with tax
    yet_or_statement_cd text,  -- ref erp_order_in_master
    yet_ori_c_quamtity  numeric,  -- not used
    yet_new_c_quamtity  numeric,  -- quantity that finally came
    yet_new_c_money     numeric,  -- given by the database
    yet_new_c_tax       numeric,  -- given by the database
    yet_new_c_sum       numeric,  -- given by the database
    yet_state           text,  -- 미입고등록 open, 입고완료 received, 반송완료 sent back
    yet_m_com_cd        text,  -- supplier; ref erp_company_input
    yet_m_in_date       text,  -- order day 'YYYY-MM-DD'
    yet_m_date          text,  -- expected day 'YYYY-MM-DD'
    yet_create_date     text,  -- registration day 'YYYY-MM-DD'
    primary key (store_idx, yet_statement_cd, yet_c_cd, yet_c_mat_cd)
);
create index on erp_yet_stockin_client (store_idx, yet_or_statement_cd);
comment on table erp_yet_stockin_client is 'Ordered lines of a store not yet received; created by the database';

create table erp_order_work_client (
    or_work_cd      text,  -- key of one use of the editor
    or_c_cd         integer,  -- line number
    store_idx       text,  -- store key of the line
    or_c_mat_cd     text,  -- store material; ref erp_material_input
    or_c_standard   text,  -- specification; max 20
    or_c_unit       text,  -- unit; ref system_option_list pimaster_unit_gb_cd
    or_c_cost       numeric,  -- price per unit
    or_c_quamtity   numeric,  -- quantity
    or_c_money      numeric,  -- amount without tax
    or_c_tax        numeric,  -- tax
    or_c_sum        numeric,  -- amount with tax
    or_statement_cd text,  -- order or return being edited
    or_c_sale_money numeric,  -- sale amount; unused: computed when the lines are saved
    or_c_sale_tax   numeric,  -- sale tax; unused: computed when the lines are saved
    or_c_sale_sum   numeric,  -- sale total; unused: computed when the lines are saved
    or_c_sale_cost  numeric  -- sale price
);
create index on erp_order_work_client (or_work_cd, or_c_cd);
comment on table erp_order_work_client is 'Work table: lines of a store''s own voucher while it is entered';

create table erp_material_input_temp (
    group_idx       text,  -- key of one use of the picker
    mat_in_cd       text,  -- material
    store_idx       text,  -- store key
    mc_com_cd       text,  -- supplier code of the voucher
    purchase_money  numeric,  -- unit price offered (editable)
    comp_gubun      text,  -- price from: 'E' supplier price list, 'B' material
    tax_division    text,  -- material's tax kind, trimmed
    qty             numeric,  -- quantity typed by the user (0 at filling)
    money_sum       numeric,  -- amount without tax
    tax_sum         numeric,  -- tax
    total_sum       numeric,  -- amount with tax
    mat_in_standard text,  -- specification text of the material; max 20
    unit_gb_nm      text,  -- name of the purchase unit
    tax_nm          text,  -- name of the tax kind
    mat_in_unit     text  -- purchase unit code of the material, written when the row is edited
);
create index on erp_material_input_temp (group_idx, mat_in_cd);
comment on table erp_material_input_temp is 'Work table: materials offered by the store material picker';

create table erp_material_temp (
    group_idx             text,  -- key of one use of the screen
    mat_in_cd             text,  -- copied from erp_material_input
    store_idx             text,  -- store key
    mat_in_name           text,  -- copied from erp_material_input; max 40
    mat_in_standard       text,  -- copied from erp_material_input; max 20
    mat_in_purchase_unit  text,  -- copied from erp_material_input
    mat_in_purchase_money numeric,  -- copied from erp_material_input
    mat_in_class_l1_cd    text,  -- copied from erp_material_input
    mat_in_class_m1_cd    text,  -- copied from erp_material_input
    mat_in_class_s1_cd    text,  -- copied from erp_material_input
    mat_in_barcode        text,  -- copied from erp_material_input; max 25
    mat_quamtity          numeric,  -- book stock at the sheet's day
    mat_buffer            numeric,  -- counted stock, starts equal to the book stock
    mat_data_change       text,  -- 'Y' once a count was entered
    user_set_date         date,  -- day of the count
    mat_in_use_yn         text  -- copied from erp_material_input
);
create index on erp_material_temp (group_idx, mat_in_cd);
comment on table erp_material_temp is 'Work table: stock count of a store''s own materials';

create table erp_material_collectpay_temp (
    group_idx             text,  -- key of one use of the screen
    mat_in_cd             text,  -- store material code (mat_in_cd of erp_material_input)
    store_idx             text,  -- store key
    late_qty              numeric,  -- stock before the period
    ipgo_qty              numeric,  -- received, quantity
    ipgo_sum              numeric,  -- received, amount
    sale_qty              numeric,  -- sold, quantity
    sale_sum              numeric,  -- sold, amount
    return_qty            numeric,  -- returned, quantity
    return_sum            numeric,  -- returned, amount
    recalc_qty            numeric,  -- correction, quantity
    recalc_sum            numeric,  -- correction, amount
    last_qty              numeric,  -- stock at the end, quantity
    last_sum              numeric,  -- stock at the end, amount
    mat_in_purchase_money numeric,  -- purchase price
    db_state              text  -- not used
);
create index on erp_material_collectpay_temp (group_idx, mat_in_cd);
comment on table erp_material_collectpay_temp is 'Work table: figures of the daily receipts and issues report; filled by insert_erpmatcollectpaytemp';

create table erp_material (
    store_idx    text,  -- ref ecm_store_info
    mat_cd       text,  -- ref erp_material_input
    mat_quamtity numeric default 0,  -- current stock
    primary key (store_idx, mat_cd)
);
comment on table erp_material is 'Current stock of a store''s own materials; kept by the database';

create table erp_material_management (
    store_idx         text,  -- ref ecm_store_info
    mana_cd           bigint,  -- rising number
    mana_mat_cd       text,  -- ref erp_material_input
    mana_date         timestamp default localtimestamp(0),  -- with time
    mana_division     text,  -- kind of work: 자재입고, 자재삭제, 자재수정, 반품입고, 반품삭제, 반품수정, 미입고등록, 실사재고
    mana_now_quamtity numeric,  -- before
    mana_due_quamtity numeric,
    mana_rev_quamtity numeric,  -- change
    mana_bigo         text,
    primary key (store_idx, mana_cd)
);
create index on erp_material_management (store_idx, mana_mat_cd, mana_date);
comment on table erp_material_management is 'Stock history of a store''s own materials; written by the database';

create table erp_material_day_sum (
    store_idx     text,  -- ref ecm_store_info
    mat_in_cd     text,  -- store material; ref erp_material_input
    base_day      date,  -- day
    ipgo_qty      numeric not null default 0,  -- received, quantity
    sale_qty      numeric not null default 0,  -- sold on the POS, quantity
    sale_sum      numeric not null default 0,  -- sold on the POS, amount
    return_qty    numeric not null default 0,  -- returned to suppliers, quantity
    recalc_qty    numeric not null default 0,  -- correction, quantity
    trans_in_qty  numeric not null default 0,  -- transferred in, quantity
    trans_out_qty numeric not null default 0,  -- transferred out, quantity
    primary key (store_idx, mat_in_cd, base_day)
);
comment on table erp_material_day_sum is 'Movements of a store''s own materials per day; filled by the database';

create table erp_material_month_sum (
    store_idx       text,  -- ref ecm_store_info
    mat_in_cd       text,  -- store material; ref erp_material_input
    base_year_month date,  -- a date standing for its month
    ipgo_qty        numeric not null default 0,  -- received, quantity
    sale_qty        numeric not null default 0,  -- sold on the POS, quantity
    return_qty      numeric not null default 0,  -- returned to suppliers, quantity
    recalc_qty      numeric not null default 0,  -- stock-taking correction, quantity
    trans_in_qty    numeric not null default 0,  -- transferred in, quantity
    trans_out_qty   numeric not null default 0,  -- transferred out, quantity
    primary key (store_idx, mat_in_cd, base_year_month)
);
comment on table erp_material_month_sum is 'Movements of a store''s own materials per month; filled by the database';

create table erp_material_day_sum_history (
    emds_idx       bigint generated by default as identity,  -- order of writing
    store_idx      text,  -- ref ecm_store_info
    mat_in_cd      text,  -- store material; ref erp_material_input
    gubun          text,  -- 'INSERT', 'UPDATE', 'DELETE'
    base_day       date,  -- day
    old_ipgo_qty   numeric,  -- before the change: received
    ipgo_qty       numeric,  -- received, quantity
    ipgo_sum       numeric,  -- received, amount
    old_return_qty numeric,  -- before the change: returned
    return_qty     numeric,  -- returned to suppliers, quantity
    return_sum     numeric,  -- returned to suppliers, amount
    old_sale_qty   numeric,  -- before the change: sold
    sale_qty       numeric,  -- sold on the POS, quantity
    sale_sum       numeric,  -- sold on the POS, amount
    old_recalc_qty numeric,  -- before the change: correction
    recalc_qty     numeric,  -- stock-taking correction, quantity
    recalc_sum     numeric,  -- stock-taking correction, amount
    reg_date       timestamp default localtimestamp(0),
    primary key (emds_idx)
);
create index on erp_material_day_sum_history (store_idx, mat_in_cd, base_day);
comment on table erp_material_day_sum_history is 'Changes of erp_material_day_sum; filled by the database';

create table erp_store_transfer_s (
    transfer_idx  text,  -- voucher key
    store_idx     text,  -- sending store; ref ecm_store_info
    to_store_idx  text,  -- receiving store; ref ecm_store_info
    jeonpyo_state text,  -- 'N', 'Y', 'A'; any state may follow any other
    trans_date    date,  -- day only
    money_sum     numeric,  -- amount without tax
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    reg_date      timestamp,
    reg_id        text,  -- ref erp_user
    upd_date      timestamp,
    upd_id        text,  -- ref erp_user
    primary key (transfer_idx)
);
create index on erp_store_transfer_s (store_idx, trans_date);
create index on erp_store_transfer_s (to_store_idx, trans_date);
comment on table erp_store_transfer_s is 'Sales transfers of a store''s own materials between stores, header';

create table erp_store_transfer_s_list (
    transfer_list_idx text,  -- line key
    transfer_idx      text,  -- ref erp_store_transfer_s
    jaje_code         text,  -- store material code prodcd of the sending store
    jaje_qty          numeric,  -- quantity in weight units
    unit_qty          numeric,  -- quantity in the line's unit
    release_price     numeric,  -- price per line unit
    tax_sw            text,  -- '1' tax on top, '2' tax included
    buy_price1        numeric,  -- purchase price 1
    buy_price2        numeric,  -- purchase price 2
    unit_gubun        text,  -- 'R' release unit, 'W' weight unit
    money_sum         numeric,  -- amount without tax
    tax_sum           numeric,  -- tax
    total_sum         numeric,  -- amount with tax
    primary key (transfer_list_idx)
);
create index on erp_store_transfer_s_list (transfer_idx);
comment on table erp_store_transfer_s_list is 'Sales transfers of a store''s own materials between stores, lines';
