-- Floors, codes, devices and options of the tills.

create table fi_master (
    store_idx text,  -- layout key: store or brand
    floor     integer,  -- number 1-10
    use_yn    text,  -- 'Y' in use
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, floor)
);
comment on table fi_master is 'Floors of the seat layout; created with the store or brand';

create table fi_design (
    store_idx  text,  -- ref ecm_store_info
    floor      integer,
    floor_nm   text,
    st_x       integer,
    st_y       integer,
    width      integer,
    height     integer,
    clipart_cd integer,  -- '1' stairs, '2' toilet, '3' counter
    use_yn     text,  -- 'Y' in use
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, floor)
);
comment on table fi_design is 'Name and icon of a floor; created with the store or brand';

create table ti_master (
    store_idx text,  -- ref ecm_store_info
    floor     integer,  -- floor number
    tbl_no    text,  -- '000' format, four digits from 1000
    tbl_nm    text,  -- table name shown on receipts
    tbl_gb    text,  -- '1' orders allowed, '2' not
    virtual   text,  -- 'N' for real slots
    use_yn    text,  -- 'Y' the slot holds a table, 'N' free
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, floor, tbl_no)
);
create index on ti_master (store_idx, tbl_no);
comment on table ti_master is 'Tables of the seat layout, a fixed set of slots per floor; created with the store or brand';

create table ti_design (
    store_idx       text,  -- ref ecm_store_info
    floor           integer,
    tbl_no          text,
    design_style_cd text,  -- two-digit text: '01' box, '02' round
    color_style_cd  text,  -- two-digit text '01'-'10'
    width           integer,
    height          integer,
    st_x            integer,
    st_y            integer,  -- pixels on the layout panel
    color1          integer,  -- always 0
    color2          integer,  -- always 0
    color3          integer,  -- always 0
    color4          integer,  -- always 0
    color5          integer,  -- always 0
    color6          integer,  -- always 0
    use_yn          text,  -- 'Y' in use
    send_yn         text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, floor, tbl_no)
);
comment on table ti_design is 'Position and look of a table; created with the store or brand';

create table dc_groupcode (
    store_idx text,  -- store or brand key
    dcgrp_cd  text,  -- '0003' = member grades
    dcgrp_nm  text,  -- name shown
    sep_cd    text,  -- group kind; 'COUP' coupon groups
    user_sw   integer,  -- 1 = the group's codes show the member-grade panel
    bigo      text,
    upd_dt    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_empno text,  -- staff number
    use_yn    text,  -- 'Y' in use
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, dcgrp_cd)
);
comment on table dc_groupcode is 'Groups of discount codes; created with the store or brand';

create table dc_code (
    store_idx text,  -- store or brand key
    dcgrp_cd  text,  -- group: '0001' partners, '0002' coupons, '0003' member grades
    dc_cd     text,  -- six digits: below 700000 store, below 900000 head office, 900070 stamps, 9xxxxx partners
    dc_nm     text,  -- max 40
    dc_seq    integer,  -- order in the group; for partner codes the type used in os_associates and os_mobile_pay (text there)
    bigo      text,  -- remark; on the stamp code 'BRAND', 'STORE', 'STNBR' or empty
    use_sw    integer,  -- member grade: 0 none, 1 points, 2 discount, 3 threshold
    use_p1    integer,  -- points, for use_sw 1
    use_p2    integer,  -- discount in percent, for use_sw 2
    use_p3    integer,  -- threshold of points, for use_sw 3
    add_p1    numeric,  -- points in percent, cash
    add_p2    numeric,  -- points in percent, card
    add_p3    numeric,  -- points in percent, credit
    add_p4    numeric,  -- points in percent, fourth kind
    add_p5    numeric,  -- points in percent, fifth kind
    add_p6    numeric,  -- points in percent, sixth kind
    use_yn    text,  -- 'Y' in use, 'N' stopped
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    upd_dt    timestamp,
    upd_empno text,  -- ref erp_user
    primary key (store_idx, dcgrp_cd, dc_cd)
);
create index on dc_code (store_idx, dc_cd);
comment on table dc_code is 'Discount, coupon, partner and stamp codes';

create table dc_master (
    store_idx   text,  -- store or brand key
    dcmst_cd    text,  -- six digits
    dcgrp_cd    text,  -- ref dc_groupcode
    dc_cd       text,  -- ref dc_code
    st_ymd      date,  -- first day
    end_ymd     date,  -- last day
    st_time     timestamp,  -- first day with the time of day from which it holds
    end_time    timestamp,  -- last day with the time of day until which it holds
    dc_gb       text,  -- discount kind: '1' amount, '2' rate
    dc_amt      numeric,  -- won, or a fraction for dc_gb '2'
    num_chk     text,  -- 'Y': the coupon number is checked
    tot_use_num integer,  -- number of coupons to use
    rep_gb      text,  -- gift-certificate refund kind: '1' amount, '2' rate
    rep_rate    numeric,  -- as dc_amt
    day_num     integer,  -- goods per day
    notetext    text,  -- text, at most 80 characters
    onetime_yn  text,  -- 'Y' used up at once
    inverse_yn  text,  -- 'Y': for all goods but these; the same on every row of a code
    prodl1cd    text,  -- large class
    prodl2cd    text,  -- middle class
    prodl3cd    text,  -- small class
    prodcd      text,  -- goods, empty for a class; ref pi_master
    use_yn      text,  -- 'Y' in use
    send_yn     text,  -- 'N' = the terminals still have to fetch the row
    upd_dt      text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_empno   text,  -- not used
    primary key (store_idx, dcmst_cd)
);
create index on dc_master (store_idx, dcgrp_cd, dc_cd);
create index on dc_master (store_idx, prodcd);
comment on table dc_master is 'Goods and conditions of a discount code';

create table dc_ticket (
    store_idx    text,  -- ref ecm_store_info
    dc_ticket_cd text,
    dc_ticket_nm text,  -- max 40
    primary key (store_idx, dc_ticket_cd)
);
comment on table dc_ticket is 'Meal-ticket kinds of a store; written by the POS terminals';

create table gi_master (
    store_idx text,  -- ref ecm_store_info
    gift_cd   text,  -- certificate code
    gift_nm   text,  -- certificate name
    primary key (store_idx, gift_cd)
);
comment on table gi_master is 'Gift certificates a store accepts; written by the POS terminals';

create table ss_master (
    store_idx text,  -- ref ecm_store_info
    pos_no    text,  -- POS number, text
    pos_nm    text,
    aff_nm    text,  -- store's name held with its POS terminals
    primary key (store_idx, pos_no)
);
comment on table ss_master is 'POS terminals of a store; entered by the maker';

create table ss_etc_option (
    store_idx text,  -- store key or layout key
    title     text,  -- PIMASTERLOCK goods lock, YSMSG receipt footer, FRANEMPNM and FRANTELNO supervisor, BADAK floor tile
    posno     text,  -- POS number; '001' or empty for store-wide rows
    note      text,  -- value; max 2000
    upddt     text,  -- date of the change as 'YYYY-MM-DD' text
    send_yn   text default 'N'  -- 'N' = changed, not yet fetched by the POS
);
create index on ss_etc_option (store_idx, title, posno);
comment on table ss_etc_option is 'Key and value rows fetched by the POS terminals';

create table ss_option (
    store_idx   text,  -- ref ecm_store_info
    option_idx  text,  -- key of the option
    set_cd      text,  -- two-digit position on the page, '01' to '20'
    set_gb_cd   text,  -- two-digit page code
    au_grade    text,  -- '01'
    set_nm      text,  -- caption shown
    check_radio integer,  -- 0 or less: a check box of its own
    use_yn      text,  -- 'Y' shown
    primary key (store_idx, option_idx)
);
comment on table ss_option is 'Catalogue of the POS options; created with the store or brand';

create table ss_option_pos (
    store_idx text,  -- ref ecm_store_info
    op_idx    text,  -- ref ss_option
    op_pos_no text,  -- ref ss_master
    op_set_yn text,  -- 'Y' on
    op_upd_dt text,  -- 'YYYY-MM-DD HH24:MI:SS'
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, op_idx, op_pos_no)
);
comment on table ss_option_pos is 'POS options switched on per terminal; created with the store or brand';

create table ss_print_useoption (
    store_idx text,  -- ref ecm_store_info
    maintitle text,  -- 1 receipt, 2 order sheet, 3 kitchen
    title     text,  -- title; max 20
    no1       text,  -- line 1 of the form, 'Y' on
    no2       text,  -- line 2 of the form, 'Y' on
    no3       text,  -- line 3 of the form, 'Y' on
    no4       text,  -- line 4 of the form, 'Y' on
    no5       text,  -- line 5 of the form, 'Y' on
    no6       text,  -- line 6 of the form, 'Y' on
    no7       text,  -- line 7 of the form, 'Y' on
    no8       text,  -- line 8 of the form, 'Y' on
    no9       text,  -- line 9 of the form, 'Y' on
    no10      text,  -- line 10 of the form, 'Y' on
    no11      text,  -- line 11 of the form, 'Y' on
    no12      text,  -- line 12 of the form, 'Y' on
    no13      text,  -- line 13 of the form, 'Y' on
    no14      text,  -- line 14 of the form, 'Y' on
    no15      text,  -- line 15 of the form, 'Y' on
    no16      text,  -- line 16 of the form, 'Y' on
    no17      text,  -- line 17 of the form, 'Y' on
    no18      text,  -- line 18 of the form, 'Y' on
    no19      text,  -- line 19 of the form, 'Y' on
    no20      text,  -- line 20 of the form, 'Y' on
    no21      text,  -- line 21 of the form, 'Y' on
    no22      text,  -- line 22 of the form, 'Y' on
    no23      text,  -- line 23 of the form, 'Y' on
    no24      text,  -- line 24 of the form, 'Y' on
    no25      text,  -- line 25 of the form, 'Y' on
    no26      text,  -- line 26 of the form, 'Y' on
    primary key (store_idx, maintitle)
);
comment on table ss_print_useoption is 'Receipt form: lines printed and title; created with the store';

create table ss_print_fontoption (
    store_idx text,  -- ref ecm_store_info
    maintitle text,  -- 1 receipt, 2 order sheet, 3 kitchen
    no1       text,  -- line 1 of the form, 'Y' on
    no2       text,  -- line 2 of the form, 'Y' on
    no3       text,  -- line 3 of the form, 'Y' on
    no4       text,  -- line 4 of the form, 'Y' on
    no5       text,  -- line 5 of the form, 'Y' on
    no6       text,  -- line 6 of the form, 'Y' on
    no7       text,  -- line 7 of the form, 'Y' on
    no8       text,  -- line 8 of the form, 'Y' on
    no9       text,  -- line 9 of the form, 'Y' on
    no10      text,  -- line 10 of the form, 'Y' on
    no11      text,  -- line 11 of the form, 'Y' on
    no12      text,  -- line 12 of the form, 'Y' on
    no13      text,  -- line 13 of the form, 'Y' on
    no14      text,  -- line 14 of the form, 'Y' on
    no15      text,  -- line 15 of the form, 'Y' on
    primary key (store_idx, maintitle)
);
comment on table ss_print_fontoption is 'Receipt form: lines in large type; created with the store';

create table ss_print_shadowoption (
    store_idx text,  -- ref ecm_store_info
    maintitle text,  -- 1 receipt, 2 order sheet, 3 kitchen
    no1       text,  -- line 1 of the form, 'Y' on
    no2       text,  -- line 2 of the form, 'Y' on
    no3       text,  -- line 3 of the form, 'Y' on
    no4       text,  -- line 4 of the form, 'Y' on
    no5       text,  -- line 5 of the form, 'Y' on
    no6       text,  -- line 6 of the form, 'Y' on
    no7       text,  -- line 7 of the form, 'Y' on
    no8       text,  -- line 8 of the form, 'Y' on
    no9       text,  -- line 9 of the form, 'Y' on
    no10      text,  -- line 10 of the form, 'Y' on
    no11      text,  -- line 11 of the form, 'Y' on
    no12      text,  -- line 12 of the form, 'Y' on
    no13      text,  -- line 13 of the form, 'Y' on
    no14      text,  -- line 14 of the form, 'Y' on
    no15      text,  -- line 15 of the form, 'Y' on
    no16      text,  -- line 16 of the form, 'Y' on
    no17      text,  -- line 17 of the form, 'Y' on
    no18      text,  -- line 18 of the form, 'Y' on
    no19      text,  -- line 19 of the form, 'Y' on
    primary key (store_idx, maintitle)
);
comment on table ss_print_shadowoption is 'Receipt form: shaded lines; created with the store';

create table ss_keymap (
    store_idx     text,  -- store key
    pos_no        text,  -- POS number
    key_gb        text,  -- 1 pre-paid, 2 post-paid, 3 retail
    button_no     integer,  -- 44 for an empty place
    button_x      integer,  -- column 1 to 5
    button_y      integer,  -- row 1 to 4 (top slot of a tall key)
    command       text,  -- key's command code; 'NONE' for an empty slot
    button_width  integer,  -- always 1
    button_height integer,  -- 1, 2
    send_yn       text  -- 'N' = the terminals still have to fetch the row
);
create index on ss_keymap (store_idx, pos_no, key_gb);
comment on table ss_keymap is 'Function keys placed on the POS panel';

create table ss_keymap_func (
    store_idx     text,  -- ref ecm_store_info
    pos_no        text,  -- POS terminal; ref ss_master
    key_gb        text,
    button_no     integer,
    command       text,
    button_width  integer,  -- key's width, 1
    button_height integer,  -- key's height
    send_yn       text  -- 'N' = the terminals still have to fetch the row
);
create index on ss_keymap_func (store_idx, pos_no, key_gb);
comment on table ss_keymap_func is 'Function keys kept in the additional list of the POS';

create table ss_peripheral (
    store_idx     text,  -- store key
    pos_no        text,  -- number of the device, not of a terminal;given by the database
    pos_gb        text,  -- POS terminal it belongs to; ref ss_master
    pos_seq       integer,  -- order; new devices come last
    dvc_config    text,  -- device, model and connection; ref ss_device_config
    dvc_kind      text,  -- output kind (kind_cd of bf_kind)
    peripheral_nm text,  -- description, at most 30 characters, required
    port_no       text,  -- serial port: 'COM' followed by a number 1 to 12
    port_rate     text,  -- speed, or "Custom"
    use_yn        text,  -- 'Y' in use
    send_yn       text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, pos_no)
);
create index on ss_peripheral (store_idx, pos_gb);
comment on table ss_peripheral is 'Devices connected to a POS terminal';

create table ss_device (
    store_idx text,  -- ref ecm_store_info
    dvc_no    text,
    dvc_nm    text,
    dvc_seq   integer,
    dvc_cd    text,  -- = bf_kind.kind_gb
    primary key (store_idx, dvc_no)
);
comment on table ss_device is 'Catalogue of device kinds; created with the store or brand';

create table ss_device_model (
    store_idx   text,  -- ref ecm_store_info
    dvcm_no     text,
    dvcm_nm     text,
    dvcm_dvc_no text,  -- ref ss_device
    primary key (store_idx, dvcm_no)
);
create index on ss_device_model (store_idx, dvcm_dvc_no);
comment on table ss_device_model is 'Catalogue of device models; created with the store or brand';

create table ss_device_option (
    store_idx   text,  -- ref ecm_store_info
    dvco_no     text,
    dvco_dvc_cd text,  -- 'PORT' = serial port
    dvco_nm     text,
    primary key (store_idx, dvco_no)
);
comment on table ss_device_option is 'Catalogue of connection ways; created with the store or brand';

create table ss_device_config (
    store_idx    text,  -- ref ecm_store_info
    dvcc_no      text,
    dvcc_dvcm_no text,  -- ref ss_device_model
    dvcc_dvco_no text,  -- ref ss_device_option
    primary key (store_idx, dvcc_no)
);
create index on ss_device_config (store_idx, dvcc_dvcm_no);
comment on table ss_device_config is 'Connection ways of a device model; created with the store or brand';

create table bf_kind (
    store_idx text,  -- ref ecm_store_info
    kind_cd   text,
    kind_nm   text,
    kind_gb   text,  -- matches the device code dvc_cd of ss_device
    kind_seq  integer,  -- order
    kind_type text,  -- 'KITCHEN' for kitchen printers
    primary key (store_idx, kind_cd)
);
comment on table bf_kind is 'Kinds of output, such as kitchen printers; created with the store or brand';

create table tst_name (
    store_idx   text,  -- ref ecm_store_info
    fieldname   text,  -- name of a flag column of ss_device_link
    field_posno text,  -- the printer; ref ss_peripheral
    primary key (store_idx, fieldname)
);
comment on table tst_name is 'Flag column of ss_device_link that stands for a printer; written by the POS terminals';

create table ss_device_link (
    store_idx text,  -- ref ecm_store_info
    link_cd   text,
    prodcd    text,  -- goods item, prod_cd of pi_master
    print_01  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_02  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_03  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_04  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_05  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_06  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_07  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_08  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_09  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_10  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_11  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_12  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_13  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_14  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_15  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_16  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_17  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_18  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_19  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_20  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_21  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_22  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_23  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_24  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_25  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_26  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_27  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_28  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_29  text default '0',  -- '1' printed on the device that tst_name names for this column
    print_30  text default '0',  -- '1' printed on the device that tst_name names for this column
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, link_cd)
);
create index on ss_device_link (store_idx, prodcd);
comment on table ss_device_link is 'Printers on which a goods is printed; created with the goods';

create table os_order_changed (
    store_idx      text,  -- ref ecm_store_info; a store may have several rows
    functionkey_sw text  -- '1' = changed
);
create index on os_order_changed (store_idx);
comment on table os_order_changed is 'Change switches of a store read by its terminals; created with the store';

create table os_trans_bigdata (
    trans_no  bigint generated by default as identity,  -- order in which the terminals apply the rows
    store_idx text,  -- store whose terminals apply the row
    tb_id     text,  -- table the statement is for: DC_CODE or PI_MASTER
    func      text,  -- '1'
    key_field text,  -- statement for the terminals, stored as written
    key_name  text  -- empty
);
create index on os_trans_bigdata (store_idx, trans_no);
comment on table os_trans_bigdata is 'Statements queued for the POS terminals';

create table os_stamp_mode (
    st_store_idx text,  -- key: brand key or store key
    st_mode      text,  -- deduction order: '0' stamps collected at the store of use first
    st_store_qty integer,  -- brand basis only: the least number of stamps a customer must have collected at the store
    st_cut_qty   integer,  -- stamps deducted on one redemption, at most 16
    st_amt       numeric,  -- discount amount of one redemption
    st_prod_cd   text,  -- not used
    st_exp_month integer,  -- not used
    send_yn      text,  -- 'N' when the row is created; not changed by later saves
    primary key (st_store_idx)
);
comment on table os_stamp_mode is 'Stamp rules of a store or brand';

create table erp_stamp_store_send (
    idx       text,
    store_idx text,  -- store chosen for the job; ref ecm_store_info
    reg_dt    text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (idx, store_idx)
);
comment on table erp_stamp_store_send is 'Stores chosen for one sending of stamp settings';

create table erp_stamp_prodcd_send (
    idx     text,  -- max 13
    prod_cd text,  -- stamp goods of the brand at the time of sending; ref pi_master
    reg_dt  text,  -- 'YYYY-MM-DD HH24:MI:SS'
    primary key (idx, prod_cd)
);
comment on table erp_stamp_prodcd_send is 'Goods sent with one sending of stamp settings';
