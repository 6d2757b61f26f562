-- Selections of a user while a job runs, deleted by their key.

create table erp_group_temp (
    group_temp_idx text,  -- key of one use of the list
    data_idx       text,  -- ticked key
    seq            integer default 0,  -- optional number giving the order of the picked rows
    info1          text,  -- further value; master franchise in group mode
    info2          text  -- further value; member franchise in group mode
);
create index on erp_group_temp (group_temp_idx, data_idx);
comment on table erp_group_temp is 'Work table: keys ticked in a list and handed to one statement or screen';

create table erp_store_list_temp (
    temp_idx    text,  -- key of one use of the picker
    store_idx   text,  -- ref ecm_store_info
    check_value integer default 0  -- 1 = ticked
);
create index on erp_store_list_temp (temp_idx, store_idx);
comment on table erp_store_list_temp is 'Work table: stores ticked in a picker';

create table erp_brand_list_temp (
    temp_idx    text,  -- key of one use of the picker
    brand_idx   text,  -- ref ecm_brand
    check_value integer default 0  -- 1 = ticked
);
create index on erp_brand_list_temp (temp_idx, brand_idx);
comment on table erp_brand_list_temp is 'Work table: brands ticked in a picker';

create table erp_goods_list_temp (
    temp_idx    text,  -- list key
    prod_cd     text,  -- POS goods; ref pi_master
    check_value integer default 0,  -- 1 = ticked
    count_value integer default 0  -- number per goods
);
create index on erp_goods_list_temp (temp_idx, prod_cd);
comment on table erp_goods_list_temp is 'Work table: goods ticked in a picker';

create table erp_dccode_list_temp (
    temp_idx    text,  -- key of one use of the picker
    dcgrp_cd    text,
    dc_cd       text,
    check_value integer default 0  -- 1 = ticked
);
create index on erp_dccode_list_temp (temp_idx, dcgrp_cd, dc_cd);
comment on table erp_dccode_list_temp is 'Work table: discount codes ticked in a picker';

create table erp_pisltitem_list_temp (
    temp_idx    text,  -- key of one use of the picker
    prod_cd     text,  -- POS goods; ref pi_master
    check_value integer default 0  -- 1 = ticked
);
create index on erp_pisltitem_list_temp (temp_idx, prod_cd);
comment on table erp_pisltitem_list_temp is 'Work table: select-menu items ticked in a picker';

create table send_new_temp2 (
    send_tmp_cd   text,  -- batch code of one send
    send_user_idx text,  -- message-account user key
    tmp_seq       bigint,  -- row key, drawn by message.send_temp_seq()
    send_phone    text,  -- recipient number; the send window stores digits only
    send_stat     text,  -- '0'
    send_gubun    text,  -- 'F' franchise, 'S' store, 'V' maker
    etc1          text,
    etc2          text,  -- points
    etc3          text,  -- total purchase amount
    etc4          text,  -- visit count
    etc5          text,  -- birthday MM-DD
    etc6          text,  -- wedding day MM-DD
    etc7          text,  -- member grade name
    etc8          text,  -- coupon number
    etc9          text,  -- store name when staged by the member screen
    etc10         text,  -- empty
    etc11         text,  -- empty
    etc15         text  -- order number
);
create index on send_new_temp2 (send_tmp_cd, send_user_idx);
create index on send_new_temp2 (tmp_seq);
comment on table send_new_temp2 is 'Work table: recipients of a message before it is sent';

create table fail_send_msg (
    send_tmp_cd   text,  -- batch code of one send
    send_user_idx text,  -- account user
    send_phone    text,  -- telephone number
    ins_date      timestamp
);
create index on fail_send_msg (send_tmp_cd, send_user_idx);
comment on table fail_send_msg is 'Telephone numbers refused by a recipient import';

create table work_key_use (
    key_hash oid primary key,  -- hash of the key, as the lock of its program has it
    last_day date not null  -- on which a program was seen to hold it
);
comment on table work_key_use is 'When work keys were in use, so that a program that was away finds its rows again';
