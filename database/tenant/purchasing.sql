-- Head office buys from suppliers.

create table erp_purchase_order (
    purchase_order_idx text,  -- voucher key; same counter as order lines
    franchise_idx      text,  -- franchise of the voucher; every query filters on the logged-in franchise
    purchase_code      text,  -- supplier (purchase_code of ecm_purchasecompany in the same franchise)
    center_code        text,  -- logistics centre (center_code of ecm_controlcenter in the same franchise) that receives
    form_types         text,  -- '1' order, '4' return, '5' disposal
    jeonpyo_state      text,  -- 'Y' registered, 'A' confirmed, 'B' received
    note               text,  -- free remark entered in the entry dialog
    ipgo_pre_date      date,  -- expected receiving day
    balju_date         date,  -- day of confirmation (order confirmed, return confirmed, disposal confirmed)
    ipgo_date          date,  -- receiving day of an order voucher; empty until receipt is confirmed
    money_sum          numeric,  -- amount without tax
    tax_sum            numeric,  -- tax
    total_sum          numeric,  -- amount with tax
    money_sumi         numeric,  -- received lines, amount without tax
    tax_sumi           numeric,  -- received lines, tax
    total_sumi         numeric,  -- received lines, amount with tax
    money_summ         numeric,  -- only ever 0
    tax_summ           numeric,  -- only ever 0
    total_summ         numeric,  -- only ever 0
    reg_id             text,  -- user key of the user who created the voucher; ref erp_user
    reg_date           timestamp,  -- creation time (database database time)
    upd_id             text,  -- user key of the last user who changed the header or its state; ref erp_user
    upd_date           timestamp,  -- time of that change (database database time)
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
    jaje_code                   text,  -- material (jaje_code of ecm_jaje_master in the voucher's franchise)
    unit_gubun                  text,  -- 'R' release unit, 'W' weight unit
    unit_qty                    numeric,  -- quantity in the line's unit
    jaje_qty                    numeric,  -- quantity in weight units
    release_price               numeric,  -- unit price per line unit (per box for 'R', per weight unit for 'W')
    tax_sw                      text,  -- '0' tax on top, '1' tax-free, '2' tax included
    buy_price1                  numeric,  -- purchase price 1
    buy_price2                  numeric,  -- purchase price 2
    money_sum                   numeric,  -- amount without tax
    tax_sum                     numeric,  -- tax
    total_sum                   numeric,  -- amount with tax
    ori_purchase_order_list_idx text,  -- ordered line a received or shortfall line comes from
    form_types_3_rtn_flag       text,  -- shortfall lines: 'Y' waiting for send-back, 'A' sent back
    primary key (purchase_order_list_idx)
);
create index on erp_purchase_order_list (purchase_order_idx, form_types);
create index on erp_purchase_order_list (jaje_code);
create index on erp_purchase_order_list (ori_purchase_order_list_idx);
comment on table erp_purchase_order_list is 'Purchase, return and disposal vouchers of head office, lines';

create table erp_purchase_order_list_temp (
    group_temp_idx              text,  -- row key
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
    db_state                    text,  -- "UPDATE" on rows copied from existing lines
    change_yn                   text,  -- 'N' on copied rows; 'Y' once the row was changed or deleted
    deleting_yn                 text  -- 'N'; 'Y' when the row was deleted in the program
);
create index on erp_purchase_order_list_temp (group_temp_idx, purchase_order_list_idx);
comment on table erp_purchase_order_list_temp is 'Work table: lines of a purchase voucher while it is entered';
