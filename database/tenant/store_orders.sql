-- Orders, returns and disposals of the stores, with their work and print rows.

create table erp_store_balju (
    balju_idx      text,
    jeonpyo_code   text,  -- voucher number shown; mostly the key
    store_idx      text,  -- ref ecm_store_info
    jeonpyo_state  text,  -- 'N' being entered, 'Y' submitted, 'A' confirmed, 'B' shipped, 'C' received
    jeonpyo_kind   text default 'A',  -- 'A' regular, 'B' to 'I' other kinds per franchise
    balju_date     timestamp,  -- order date and time
    chulgo_date    date,  -- ship date: the centre ships and the store receives
    note           text,
    center_code    text,  -- centre that ships it; ref ecm_controlcenter
    group_idx      text,  -- key of the save: one save may make several vouchers
    baesong_idx    text,  -- delivery course; ref ecm_baesongcourse
    gubun          text,  -- 'GROUP', or the material with an order calendar of its own
    jeonpyo_option text,  -- 'B': one material with an order calendar of its own
    money_sum      numeric not null default 0,  -- amount without tax
    tax_sum        numeric not null default 0,  -- tax
    total_sum      numeric not null default 0,  -- amount with tax
    confirm_date   date,  -- day of confirmation by head office
    ipgo_date      timestamp,  -- time of receipt by the store
    suju_date      timestamp,  -- shipped, written by the logistics partner
    reg_id         text,  -- ref erp_user
    reg_date       timestamp,
    upd_id         text,  -- ref erp_user
    upd_date       timestamp,
    primary key (balju_idx)
);
create index on erp_store_balju (store_idx, chulgo_date) include (center_code, jeonpyo_state, total_sum, balju_idx);
create index on erp_store_balju (chulgo_date);
create index on erp_store_balju (balju_date);
create index on erp_store_balju (jeonpyo_code);
create index on erp_store_balju (group_idx);
create index on erp_store_balju (jeonpyo_state);
comment on table erp_store_balju is 'Store orders, header';

create table erp_store_balju_list (
    balju_list_idx text,  -- line key; one counter for all three voucher kinds
    balju_idx      text,  -- ref erp_store_balju
    jaje_code      text,  -- ref ecm_jaje_master
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    unit_qty       numeric,  -- quantity in the line's unit
    jaje_qty       numeric,  -- quantity in weight units
    release_price  numeric,  -- price per unit_gubun
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    primary key (balju_list_idx)
);
create index on erp_store_balju_list (balju_idx);
create index on erp_store_balju_list (jaje_code);
comment on table erp_store_balju_list is 'Store orders, lines';

create table erp_store_balju_list_ext2 (
    mng_idx        text,
    balju_list_idx text,  -- ref erp_store_balju_list
    mng_code       text,  -- trace number
    qty            numeric,
    primary key (mng_idx)
);
create index on erp_store_balju_list_ext2 (balju_list_idx);
comment on table erp_store_balju_list_ext2 is 'Trace numbers of an order line';

create table erp_store_banpum (
    balju_idx     text,  -- drawn from the same counter as orders
    jeonpyo_code  text,  -- the key
    store_idx     text,  -- ref ecm_store_info
    jeonpyo_state text,  -- 'N' being prepared, 'Y' registered, 'A' confirmed
    jeonpyo_kind  text default 'A',  -- order kind; lists leave out 'N'
    balju_date    timestamp,
    chulgo_date   date,  -- effective day
    ipgo_date     timestamp,  -- time of the confirmation
    confirm_date  date,  -- day of the confirmation
    note          text,  -- printed on the statement
    center_code   text,  -- centre; ref ecm_controlcenter
    group_idx     text,  -- key of the save that made the voucher
    money_sum     numeric,  -- amount without tax; empty until the first line
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    reg_id        text,  -- ref erp_user
    reg_date      timestamp,
    upd_id        text,  -- ref erp_user
    upd_date      timestamp,
    primary key (balju_idx)
);
create index on erp_store_banpum (store_idx, chulgo_date);
create index on erp_store_banpum (chulgo_date);
create index on erp_store_banpum (jeonpyo_code);
create index on erp_store_banpum (group_idx);
comment on table erp_store_banpum is 'Store returns, header';

create table erp_store_banpum_list (
    balju_list_idx text,  -- line key; one counter for all three voucher kinds
    balju_idx      text,  -- ref erp_store_banpum
    jaje_code      text,  -- ref ecm_jaje_master
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    unit_qty       numeric,  -- quantity in the line's unit
    jaje_qty       numeric,  -- quantity in weight units
    release_price  numeric,  -- price per unit_gubun
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    minor_cd       text,  -- reason; ref erp_store_banpum_reason_link
    primary key (balju_list_idx)
);
create index on erp_store_banpum_list (balju_idx);
create index on erp_store_banpum_list (jaje_code);
comment on table erp_store_banpum_list is 'Store returns, lines; inserted by the line mover of the database';

create table erp_store_disuse (
    balju_idx     text,  -- drawn from the same counter as orders
    jeonpyo_code  text,  -- the key
    store_idx     text,  -- ref ecm_store_info
    jeonpyo_state text,  -- 'N' being prepared, 'Y' registered, 'A' confirmed
    jeonpyo_kind  text default 'A',  -- order kind; lists leave out 'N'
    balju_date    timestamp,
    chulgo_date   date,  -- effective day
    ipgo_date     timestamp,  -- time of the confirmation
    confirm_date  date,  -- day of the confirmation
    note          text,  -- printed on the statement
    center_code   text,  -- centre; ref ecm_controlcenter
    group_idx     text,  -- key of the save that made the voucher
    money_sum     numeric,  -- amount without tax; empty until the first line
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    reg_id        text,  -- ref erp_user
    reg_date      timestamp,
    upd_id        text,  -- ref erp_user
    upd_date      timestamp,
    primary key (balju_idx)
);
create index on erp_store_disuse (store_idx, chulgo_date);
create index on erp_store_disuse (chulgo_date);
create index on erp_store_disuse (jeonpyo_code);
create index on erp_store_disuse (group_idx);
comment on table erp_store_disuse is 'Store disposals, header';

create table erp_store_disuse_list (
    balju_list_idx text,  -- line key; one counter for all three voucher kinds
    balju_idx      text,  -- ref erp_store_balju
    jaje_code      text,  -- material; ref ecm_jaje_master
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    unit_qty       numeric,  -- quantity in the line's unit
    jaje_qty       numeric,  -- quantity in weight units
    release_price  numeric,  -- price per unit_gubun
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    minor_cd       text,  -- reason, usually empty; ref erp_store_banpum_reason_link
    primary key (balju_list_idx)
);
create index on erp_store_disuse_list (balju_idx);
create index on erp_store_disuse_list (jaje_code);
comment on table erp_store_disuse_list is 'Store disposals, lines; inserted by the line mover of the database';

create table erp_store_banpum_reason_link (
    franchise_idx text,  -- ref ecm_franchise
    minor_cd      text,
    minor_nm      text,
    primary key (franchise_idx, minor_cd)
);
comment on table erp_store_banpum_reason_link is 'Reasons for returns and disposals; entered by the maker';

create table erp_store_balju_list_temp (
    group_temp_idx text,  -- key of one use of the dialog
    balju_list_idx text,  -- key of the line to be
    balju_idx      text,  -- key of the voucher to be
    jaje_code      text,  -- ref ecm_jaje_master
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    unit_qty       numeric,  -- quantity in the line's unit
    jaje_qty       numeric,  -- quantity in weight units
    release_price  numeric,  -- price per line unit
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    db_state       text,  -- 'UPDATE' loaded from a saved voucher, 'INSERT' new
    change_yn      text,  -- 'Y' changed in the dialog
    deleting_yn    text,  -- 'Y' deleted in the dialog
    create_seq     integer default 1,  -- 0 loaded from the voucher, 1 added or copied
    center_code    text,  -- logistics centre of the line
    baesong_idx    text,  -- delivery course of the line
    franchise_idx  text,  -- ref ecm_franchise
    release_weight numeric,  -- weight units per release unit
    minor_cd       text,  -- reason; ref erp_store_banpum_reason_link
    minor_nm       text,  -- name of the reason
    auto_calc      text,  -- 'N' = the amounts are given and not recomputed
    royalty_idx    text  -- the royalty that the line charges; ref erp_store_balju_royalty
);
create index on erp_store_balju_list_temp (group_temp_idx, balju_list_idx);
create index on erp_store_balju_list_temp (group_temp_idx, jaje_code);
comment on table erp_store_balju_list_temp is 'Work table: lines of a voucher while it is entered';

create table erp_jaje_master_temp (
    group_temp_idx   text,  -- key of one use of the dialog
    jaje_code        text,  -- copied from ecm_jaje_master
    franchise_idx    text,  -- ref ecm_franchise
    brand_idx        text,  -- ref ecm_brand
    store_idx        text,  -- store ordered for; ref ecm_store_info
    jaje_l1_cd       text,  -- large class
    jaje_l2_cd       text,  -- middle class
    jaje_l3_cd       text,  -- small class
    jaje_l1_nm       text,  -- name of the large class
    jaje_name        text,  -- copied from ecm_jaje_master
    standard_type    text,  -- copied from ecm_jaje_master
    release_unit     text,  -- copied from ecm_jaje_master
    weight_unit      text,  -- copied from ecm_jaje_master
    barcode_no       text,  -- copied from ecm_jaje_master
    tax_sw           text,  -- '0' tax on top, '1' tax-free, '2' tax included
    chulgodanga_type text,  -- release price used, '1' to '8'; 'X' in purchases
    release_price    numeric,  -- price per unit_gubun
    unit_gubun       text,  -- 'R' release unit, 'W' weight unit
    unit_qty         numeric default 0,  -- quantity in the line's unit
    jaje_qty         numeric default 0,  -- quantity in weight units
    money_sum        numeric,  -- amount without tax
    tax_sum          numeric,  -- tax
    total_sum        numeric,  -- amount with tax
    buy_price1       numeric,  -- purchase price 1
    buy_price2       numeric,  -- purchase price 2
    center_code      text,  -- logistics centre
    baesong_idx      text  -- delivery course
);
create index on erp_jaje_master_temp (group_temp_idx, jaje_code);
comment on table erp_jaje_master_temp is 'Work table: materials offered by an open picker or order form';

create table erp_store_balju_royalty (
    r_idx         text,
    franchise_idx text,  -- ref ecm_franchise
    store_idx     text,  -- ref ecm_store_info
    jaje_code     text,  -- material that stands for it on orders; ref ecm_jaje_master
    pay_date      text,  -- month billed, text 'YYYY-MM'
    pay_money     numeric,
    balju_idx     text,  -- order that carries it; empty while none does; ref erp_store_balju
    apply_date    timestamp,  -- put on that order
    note_text     text,  -- max 100
    reg_date      timestamp,
    reg_user      text,  -- ref erp_user
    upd_date      timestamp,
    upd_user      text,  -- ref erp_user
    primary key (r_idx)
);
create index on erp_store_balju_royalty (franchise_idx, store_idx, pay_date);
create index on erp_store_balju_royalty (balju_idx);
comment on table erp_store_balju_royalty is 'Monthly royalties charged with a store''s order';

create table erp_store_balju_delete (
    balju_idx     text,  -- ref erp_store_balju
    jeonpyo_code  text,  -- voucher number shown; equals balju_idx for vouchers of the entry dialogs
    store_idx     text,  -- ref ecm_store_info
    jeonpyo_state text,  -- 'N' being entered, 'Y' submitted, 'A' confirmed, 'B' shipped, 'C' received
    jeonpyo_kind  text,  -- 'A' regular, 'B' to 'I' other kinds per franchise
    balju_date    timestamp,  -- order date and time
    chulgo_date   date,  -- ship date
    note          text,  -- free note, trimmed before saving
    center_code   text,  -- logistics centre; ref ecm_controlcenter
    group_idx     text,  -- key of one use of the screen
    baesong_idx   text,  -- delivery course; ref ecm_baesongcourse
    money_sum     numeric,  -- amount without tax
    tax_sum       numeric,  -- tax
    total_sum     numeric,  -- amount with tax
    confirm_date  date,  -- day of confirmation by head office
    ipgo_date     timestamp,  -- time of receipt by the store
    suju_date     timestamp,  -- shipping time; written by the logistics partner
    reg_id        text,  -- ref erp_user
    reg_date      timestamp,
    upd_id        text,  -- ref erp_user
    upd_date      timestamp,
    restore_yn    text  -- written 'N'
);
create index on erp_store_balju_delete (balju_idx);
comment on table erp_store_balju_delete is 'Archive of deleted orders, header';

create table erp_store_balju_list_delete (
    balju_list_idx text,  -- line key; one counter for all three voucher kinds
    balju_idx      text,  -- ref erp_store_balju
    jaje_code      text,  -- material; ref ecm_jaje_master
    unit_gubun     text,  -- 'R' release unit, 'W' weight unit
    unit_qty       numeric,  -- quantity in the line's unit
    jaje_qty       numeric,  -- quantity in weight units
    release_price  numeric,  -- price per line unit
    tax_sw         text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1     numeric,  -- purchase price 1
    buy_price2     numeric,  -- purchase price 2
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric  -- amount with tax
);
create index on erp_store_balju_list_delete (balju_idx);
comment on table erp_store_balju_list_delete is 'Archive of deleted orders, lines';

create table erp_store_balju_add_his (
    group_temp_idx text,  -- key of one use of the screen
    balju_idx      text,  -- ref erp_store_balju
    work_date      timestamp,
    chulgo_date    date,  -- ship date
    store_idx      text,  -- ref ecm_store_info
    balju_date     timestamp,  -- order date and time
    reg_date       timestamp,
    upd_date       timestamp
);
create index on erp_store_balju_add_his (group_temp_idx, balju_idx);
comment on table erp_store_balju_add_his is 'Orders taken into a merge; written by sp_balju_group_add';

create table erp_store_balju_list_add_his (
    group_temp_idx text,  -- key of one use of the screen
    balju_idx      text,  -- ref erp_store_balju
    jaje_code      text,  -- material; ref ecm_jaje_master
    unit_qty       numeric,  -- quantity in the line's unit
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    balju_list_idx text  -- ref erp_store_balju_list
);
create index on erp_store_balju_list_add_his (group_temp_idx, balju_idx);
create index on erp_store_balju_list_add_his (balju_list_idx);
comment on table erp_store_balju_list_add_his is 'Lines of the orders taken into a merge; written by sp_balju_group_add';

create table elg_store_balju (
    franchise_idx  text,  -- ref ecm_franchise
    start_date     timestamp,  -- opened
    fran_or_store  text,  -- '1' head office, '2' store
    store_idx      text,  -- ref ecm_store_info; empty for head office
    group_temp_idx text,  -- key of one use of the dialog
    erp_version    text,  -- program version
    computer_name  text,  -- computer name
    ip_address     text,  -- local IP address
    login_idx      text,  -- ref edm_login
    end_date       timestamp,  -- closed; empty until then
    user_idx       text,  -- ref erp_user
    form_name      text,  -- name of the dialog
    db_mode        text  -- 'INSERT' for a new voucher, 'UPDATE' for an edited one
);
create index on elg_store_balju (franchise_idx, start_date);
create index on elg_store_balju (group_temp_idx);
comment on table elg_store_balju is 'Openings and closings of the order entry dialogs';

create table elg_store_balju_cost_change (
    balju_idx         text,  -- voucher key
    franchise_idx     text,  -- ref ecm_franchise
    group_temp_idx    text,  -- work key of the run; groups the rows of one run
    balju_list_idx    text,  -- line key
    jaje_code         text,  -- material code
    release_price     numeric,  -- line's values before the run
    tax_sw            text,  -- line's values before the run
    buy_price1        numeric,  -- line's values before the run
    buy_price2        numeric,  -- line's values before the run
    money_sum         numeric,  -- line's values before the run
    tax_sum           numeric,  -- line's values before the run
    total_sum         numeric,  -- line's values before the run
    new_release_price numeric,  -- new value where it differs from the old one, otherwise empty
    new_tax_sw        text,  -- new value where it differs from the old one, otherwise empty
    new_buy_price1    numeric,  -- new value where it differs from the old one, otherwise empty
    new_buy_price2    numeric,  -- new value where it differs from the old one, otherwise empty
    new_money_sum     numeric,  -- new value where it differs from the old one, otherwise empty
    new_tax_sum       numeric,  -- new value where it differs from the old one, otherwise empty
    new_total_sum     numeric,  -- new value where it differs from the old one, otherwise empty
    reg_date          timestamp,
    reg_user          text  -- ref erp_user
);
create index on elg_store_balju_cost_change (balju_idx);
create index on elg_store_balju_cost_change (franchise_idx, jaje_code, reg_date);
comment on table elg_store_balju_cost_change is 'Price changes re-applied to order lines';

create table elg_erp_store_balju_state (
    balju_idx   text,  -- voucher key
    balju_type  text,  -- 'BALJU' order, 'BANPUM' return, 'DISUSE' disposal
    store_idx   text,  -- voucher's store
    chulgo_date date,  -- voucher's ship date
    from_state  text,  -- state codes before
    to_state    text,
    work_state  text,  -- 'I' registered, 'U' changed, 'D' deleted
    user_id     text,  -- key of the acting user
    create_date timestamp default localtimestamp(0)  -- time of the change
);
create index on elg_erp_store_balju_state (balju_idx);
create index on elg_erp_store_balju_state (store_idx, create_date);
comment on table elg_erp_store_balju_state is 'State changes of orders, returns and disposals; filled by the database';

create table erp_auto_balju_confirm (
    group_work_idx text,  -- key of one run
    balju_idx      text  -- order voucher of erp_store_balju
);
create index on erp_auto_balju_confirm (group_work_idx, balju_idx);
comment on table erp_auto_balju_confirm is 'Orders confirmed by one run of the automatic confirmation; filled by the database';

create table erp_send_email (
    send_idx       text,
    to_email       text,  -- recipient address (up to 80 characters)
    to_name        text,  -- recipient name (up to 80 characters)
    send_subject   text,  -- mail subject (up to 200 characters)
    send_date      timestamp,  -- sent by the maker
    reg_count      integer,  -- number of vouchers confirmed in the run
    work_date      text,  -- day of the run as text 'YYYY-MM-DD' (10 characters)
    group_work_idx text,  -- key of the run's group in erp_auto_balju_confirm, 12 characters
    reg_date       timestamp default localtimestamp(0),
    send_yn        text,  -- 'Y' sent, set by the maker
    primary key (send_idx)
);
create index on erp_send_email (work_date);
create index on erp_send_email (group_work_idx);
comment on table erp_send_email is 'Mails to be sent by one run of the automatic confirmation; filled by the database';

create table erp_send_email_list (
    email_idx     text,
    franchise_idx text,  -- ref ecm_franchise
    user_name     text,  -- recipient name
    user_email    text,  -- recipient address
    use_yn        text,  -- 'Y' in use, 'N' stopped
    primary key (email_idx)
);
create index on erp_send_email_list (franchise_idx);
comment on table erp_send_email_list is 'Copy recipients of the confirmation mails';

create table erp_store_bj_bp_det_pramo (
    ord_seq   text,  -- ref erp_store_balju_list
    inbox_qty numeric,  -- units per box
    ipgo_qty  numeric  -- received, quantity
);
create index on erp_store_bj_bp_det_pramo (ord_seq);
comment on table erp_store_bj_bp_det_pramo is 'Received quantities per order line; written by the logistics partner';

create table erp_store_bj_bp_det_si_pramo (
    ord_seq   text,  -- ref erp_store_balju_list
    inbox_qty numeric,  -- units per box
    ipgo_qty  numeric  -- received, quantity
);
create index on erp_store_bj_bp_det_si_pramo (ord_seq);
comment on table erp_store_bj_bp_det_si_pramo is 'Received quantities per order line of direct purchases; written by the logistics partner';

create table erp_store_ipgo_temp_pramo (
    group_idx    text,  -- key of one use of the screen
    jaje_code    text,  -- material; ref ecm_jaje_master
    ord_unit     text,
    inbox_qty    numeric,  -- units per box
    chulgo_qty   numeric,  -- issued, quantity
    chulgo_money numeric,
    chulgo_tax   numeric,
    ipgo_qty     numeric,  -- received, quantity
    ipgo_money   numeric,
    ipgo_tax     numeric
);
create index on erp_store_ipgo_temp_pramo (group_idx, jaje_code);
comment on table erp_store_ipgo_temp_pramo is 'Work table: materials of one order being received from the logistics partner; filled by pramo_ipgo_temp_ver2';

create table erp_store_balju_excel_temp (
    group_temp_idx text,  -- key of one use of the screen
    jeonpyo_no     integer,  -- supplier's voucher number
    jaje_code      text,  -- material code found
    chulgo_date    text,  -- ship date text (A)
    chulgo_danga   numeric,  -- unit price (G)
    qty            numeric,  -- quantity (H)
    tax_sw         text,  -- '0' when the VAT (J) is not 0, '1' when it is 0
    money_sum      numeric,  -- amount without tax
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- amount with tax
    store_idx      text,  -- store key found
    mng_code       text,  -- trace number (L)
    is_reg         text,
    balju_idx      text,  -- order
    balju_list_idx text  -- line keys given during saving
);
create index on erp_store_balju_excel_temp (group_temp_idx, jeonpyo_no, jaje_code);
comment on table erp_store_balju_excel_temp is 'Work table: lines of one order import of a client';

create table test_balju_temp (
    work_group_idx text,  -- key of one use of the screen
    pos_nm_in      text,  -- store's name in the sheet; max 60
    biz_no_in      text,  -- business number in the sheet
    jaje_code_in   text,  -- material in the sheet
    qty_in         numeric,  -- quantity
    balju_date_in  date,  -- order date
    chulgo_date_in date,  -- ship date
    store_nm       text,  -- found by the database; max 60
    store_idx      text,  -- ref ecm_store_info
    money_sum      numeric,  -- supply value
    tax_sum        numeric,  -- tax
    total_sum      numeric,  -- total of the line
    job_state      text  -- 'N': no store matches
);
create index on test_balju_temp (work_group_idx);
comment on table test_balju_temp is 'Work table: lines of one welfare-card order import';

create table edm_franchise_duzon_iu (
    dzn_franchise_idx  text,  -- franchise key (row key)
    dzn_ip             text,  -- address of the accounting database server
    dzn_port           integer,  -- server port
    dzn_id             text,  -- database account
    dzn_password       text,  -- protected
    dzn_co_cd          text,  -- company code in Douzone iU
    dzn_yesan_danwe    text,  -- budget unit code
    dzn_co_nm          text,  -- company name
    dzn_id_write       text,  -- despite its name the department that writes the vouchers
    dzn_cd_wdept       text,  -- and the employee
    dzn_acct_cd_left1  text,  -- account code for receivables (debit side)
    dzn_acct_cd_right1 text,  -- account code for goods sales (credit side)
    dzn_acct_cd_right2 text,  -- account code for VAT received (credit side)
    version_no         integer,  -- layout version of the export; every save writes 2
    dzn_use_yn         text,  -- 'Y' in use
    primary key (dzn_franchise_idx)
);
comment on table edm_franchise_duzon_iu is 'iU accounting link of a franchise';

create table edm_store_duzon_iu_partner (
    dzn_store_idx     text,  -- ref ecm_store_info
    dzn_fran_or_store text,  -- '2' store
    pay_kind          text,  -- 01..04
    card_type         text,  -- card company
    dzn_partner_nm    text,
    dzn_partner_cd    text,
    dzn_no_company    text  -- business number
);
create index on edm_store_duzon_iu_partner (dzn_store_idx, dzn_fran_or_store);
comment on table edm_store_duzon_iu_partner is 'Partner codes of the iU accounting link per store and card kind; rows are entered by the maker';

create table erp_duzon_iu_store (
    dzn_store_idx     text,  -- store key (row key)
    dzn_duzon_iu_code text,  -- store's link code in Douzone iU (up to 7 characters)
    dzn_code_company  text,  -- store's partner code in Douzone iU (up to 10 characters)
    dzn_no_company    text,  -- store's business registration number, 10 digits without separators
    dzn_use_yn        text,  -- 'Y' (exported), 'N'; a store without a row counts as 'N'
    primary key (dzn_store_idx)
);
comment on table erp_duzon_iu_store is 'iU accounting codes of a store';

create table elg_duzon_iu_log (
    franchise_idx   text,  -- ref ecm_franchise
    year_month_date text,  -- month 'YYYY-MM'
    version_no      integer,  -- layout version (set to 2 by the transfer)
    resend_count    integer,  -- number of additions prepared after the last transfer; reset to 0 by the transfer
    create_date     timestamp,  -- when the month's data was prepared
    reg_user        text,  -- ref erp_user
    send_yn         text,  -- 'Y' transferred, 'N' prepared but not transferred
    primary key (franchise_idx, year_month_date)
);
comment on table elg_duzon_iu_log is 'Months prepared for the iU accounting link; filled by sp_fran_duzon_iu_data_gen';

create table elg_duzon_iu_data_log (
    franchise_idx    text,  -- ref ecm_franchise
    year_month_date  text,  -- 'YYYY-MM'
    store_idx        text,  -- ref ecm_store_info
    dzn_code_company text,  -- store's partner code in Douzone iU
    v_cnt            integer,  -- taxed lines: count
    v_money_sum      numeric,  -- supply amount
    v_tax_sum        numeric,
    v_total_sum      numeric,  -- total
    nv_cnt           integer,  -- tax-free lines: the same four
    nv_money_sum     numeric,  -- tax-free lines: the same four
    nv_tax_sum       numeric,  -- tax-free lines: the same four
    nv_total_sum     numeric,  -- tax-free lines: the same four
    send_yn          text,  -- 'Y' transferred, 'N' not yet
    primary key (franchise_idx, year_month_date, store_idx)
);
comment on table elg_duzon_iu_data_log is 'Sums per store of a prepared month; filled by sp_fran_duzon_iu_data_gen';

create table sim_fran_duzon_server (
    franchise_idx       text,  -- ref ecm_franchise
    year_month_date     text,  -- 'YYYY-MM'
    store_idx           text,  -- ref ecm_store_info
    dzn_row_id          text,
    dzn_no_docu         text,
    dzn_row_no          integer,
    dzn_no_doline       integer,
    dzn_cd_company      text,
    dzn_cd_wdept        text,
    dzn_id_write        text,
    dzn_cd_pc           text,
    dzn_cd_docu         text,
    dzn_dt_acct         text,
    dzn_st_docu         text,
    dzn_nm_pumm         text,
    dzn_dt_write        text,
    dzn_no_tax          text,
    dzn_tp_drcr         text,
    dzn_cd_acct         text,
    dzn_amt             numeric,
    dzn_cd_partner      text,
    dzn_nm_partner      text,
    dzn_cd_mngd1        text,
    dzn_cd_mngd2        text,
    dzn_cd_mngd3        text,
    dzn_cd_mngd4        text,
    dzn_nm_mngd1        text,
    dzn_nm_mngd2        text,
    dzn_nm_mngd3        text,
    dzn_nm_mngd4        text,
    dzn_nm_mngd5        numeric,
    dzn_nm_mngd6        numeric,
    dzn_nm_mngd7        text,
    dzn_tp_job          text,
    dzn_cls_job         text,
    dzn_nm_ceo          text,
    dzn_nm_note         text,
    dzn_dt_start        text,
    dzn_am_taxstd       numeric,
    dzn_am_addtax       numeric,
    dzn_tp_tax          text,
    dzn_no_company      text,  -- business number
    dzn_st_tax          text,
    dzn_bizarea         text,
    dzn_md_tax1         text,
    dzn_am_supply1      numeric,
    dzn_am_tax1         numeric,
    dzn_jeonjasend15_yn text,
    send_yn             text  -- 'N' waiting, 'Y' transferred
);
create index on sim_fran_duzon_server (franchise_idx, year_month_date, store_idx);
comment on table sim_fran_duzon_server is 'Accounting rows waiting for transfer; filled by sp_fran_duzon_in_date_sim';

create table erp_store_balju_prn_temp (
    group_idx         text,  -- key of one print
    idx               integer,  -- running number
    group_no          integer,  -- copy and page group: odd = supplier copy, the next = receiver copy
    count_no          integer,  -- line number; empty on filler rows
    balju_idx         text,  -- voucher of any of the three kinds; empty on filler rows
    biz_no            text,  -- receiver's business registration number, ten digits without separators
    store_nm          text,  -- receiver's (store's) name
    addr              text,  -- receiver's address and address detail joined by a blank
    franchise_biz_no  text,  -- supplier's business registration number (franchise or centre)
    franchise_nm      text,  -- supplier's name
    franchise_ceoname text,  -- supplier's representative
    franchise_addr    text,  -- supplier's address and detail joined by a blank
    jaje_name         text,  -- material name (optionally followed by ":" and a management code)
    standard_type     text,  -- material standard
    release_unit      text,  -- unit of the printed quantity
    jaje_qty          numeric,  -- quantity in weight units
    release_price     numeric,  -- unit price
    money_sum         numeric,  -- amount without tax
    tax_sum           numeric,  -- tax
    total_sum         numeric,  -- amount with tax
    pageno            text,  -- page number within the voucher, "/", the voucher's page count (for example 2/3)
    misu_sum          numeric,  -- what the store owes after this voucher
    last_ipgum        numeric,  -- latest deposit of the store
    last_misu         numeric,  -- what the store owed before it
    f_money_sum       numeric,  -- supply amount of the whole voucher
    f_tax_sum         numeric,  -- VAT of the whole voucher
    f_total_sum       numeric,  -- total of the whole voucher
    franchise_idx     text,  -- member of the franchise group
    ceo_nm            text,  -- receiver's representative; tax invoice only
    s_biz_type        text,  -- receiver's business item (종목); tax invoice only
    s_biz_kind        text,  -- receiver's kind of business (업태); tax invoice only
    f_biz_type        text,  -- supplier's business item (종목); tax invoice only
    f_biz_kind        text,  -- supplier's kind of business (업태); tax invoice only
    reg_date          text  -- delivery date, printed after the label; for orders the voucher's ship date as YYYY-MM-DD
);
create index on erp_store_balju_prn_temp (group_idx, idx);
create index on erp_store_balju_prn_temp (balju_idx);
comment on table erp_store_balju_prn_temp is 'Work table: lines of a printed statement or tax invoice; filled by the statement procedures';
