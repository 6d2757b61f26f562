-- Head office buys from suppliers.

create table erp_purchase_order (
    purchase_order_idx text,  -- voucher key; same counter as order lines
    franchise_idx      text,  -- ref ecm_franchise
    purchase_code      text,  -- ref ecm_purchasecompany
    center_code        text,  -- centre that receives; ref ecm_controlcenter
    form_types         text,  -- '1' order, '4' return, '5' disposal
    jeonpyo_state      text,  -- 'Y' registered, 'A' confirmed, 'B' received
    note               text,
    ipgo_pre_date      date,  -- expected receiving day
    balju_date         date,  -- confirmed
    ipgo_date          date,  -- receiving day of an order voucher; empty until receipt is confirmed
    money_sum          numeric,  -- amount without tax
    tax_sum            numeric,  -- tax
    total_sum          numeric,  -- amount with tax
    money_sumi         numeric,  -- received lines, amount without tax
    tax_sumi           numeric,  -- received lines, tax
    total_sumi         numeric,  -- received lines, amount with tax
    money_summ         numeric,  -- always 0
    tax_summ           numeric,  -- always 0
    total_summ         numeric,  -- always 0
    reg_id             text,  -- ref erp_user
    reg_date           timestamp,
    upd_id             text,  -- who changed voucher or state last; ref erp_user
    upd_date           timestamp,
    moved_date         date,  -- of what was taken back: the day on which its goods had moved
    primary key (purchase_order_idx)
);
create index on erp_purchase_order (franchise_idx, form_types, jeonpyo_state);
create index on erp_purchase_order (purchase_code);
create index on erp_purchase_order (balju_date);
create index on erp_purchase_order (ipgo_date);
comment on table erp_purchase_order is 'Purchase, return and disposal vouchers of head office, header';

create table erp_purchase_order_list (
    purchase_order_list_idx     text,  -- line key
    purchase_order_idx          text,  -- ref erp_purchase_order
    form_types                  text,  -- '1' ordered, '2' received, '3' shortfall, '4' return, '5' disposal
    jaje_code                   text,  -- ref ecm_jaje_master
    unit_gubun                  text,  -- 'R' release unit, 'W' weight unit
    unit_qty                    numeric,  -- quantity in the line's unit
    jaje_qty                    numeric,  -- quantity in weight units
    release_price               numeric,  -- price per unit_gubun
    tax_sw                      text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1                  numeric,  -- purchase price 1
    buy_price2                  numeric,  -- purchase price 2
    money_sum                   numeric,  -- amount without tax
    tax_sum                     numeric,  -- tax
    total_sum                   numeric,  -- amount with tax
    ori_purchase_order_list_idx text,  -- ordered line a received or shortfall line comes from
    form_types_3_rtn_flag       text,  -- shortfall lines: 'Y' waiting for send-back, 'A' sent back
    late_date                   date,  -- received lines: the day on which goods came that had been missing
    primary key (purchase_order_list_idx)
);
create index on erp_purchase_order_list (purchase_order_idx, form_types);
create index on erp_purchase_order_list (jaje_code);
create index on erp_purchase_order_list (ori_purchase_order_list_idx);
comment on table erp_purchase_order_list is 'Purchase, return and disposal vouchers of head office, lines';

create table erp_purchase_order_list_temp (
    group_temp_idx              text,  -- key of one use of the dialog
    purchase_order_list_idx     text,  -- line key
    purchase_order_idx          text,  -- ref erp_purchase_order
    jaje_code                   text,  -- material; ref ecm_jaje_master
    jaje_qty                    numeric,  -- quantity in weight units
    release_price               numeric,  -- price per line unit
    tax_sw                      text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1                  numeric,  -- purchase price 1
    buy_price2                  numeric,  -- purchase price 2
    money_sum                   numeric,  -- amount without tax
    tax_sum                     numeric,  -- tax
    total_sum                   numeric,  -- amount with tax
    form_types                  text,  -- '1' ordered, '2' received, '3' shortfall, '4' return, '5' disposal
    unit_gubun                  text,  -- 'R' release unit, 'W' weight unit
    unit_qty                    numeric,  -- quantity in the line's unit
    ori_purchase_order_list_idx text,  -- ordered line a received or shortfall line comes from
    db_state                    text,  -- 'UPDATE' loaded from a saved voucher, 'INSERT' new
    change_yn                   text,  -- 'Y' changed in the dialog
    deleting_yn                 text  -- 'Y' deleted in the dialog
);
create index on erp_purchase_order_list_temp (group_temp_idx, purchase_order_list_idx);
comment on table erp_purchase_order_list_temp is 'Work table: lines of a purchase voucher while it is entered';
