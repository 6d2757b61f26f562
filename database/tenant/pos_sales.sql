-- Sales that the tills deposit; the back office only reads them.
-- Amounts are 0 where there is nothing, unless they may be empty: totals leave out a bill that lacks one.
-- A bill that is refunded on a later day stays as it is, and reports take it off on that day: each of its payments gets
-- allpay_yn 'B' and that day in bigo, and is written once more on that day, with cancel_yn and allpay_yn 'Z' and the same
-- bill_no and amount (not below 0).

create table os_master (
    store_idx  text,  -- ref ecm_store_info; a cancelled bill can repeat day and number of another
    sal_ymd    text,  -- sale day 'YYYYMMDD'
    sal_seq    integer,  -- bill number of the store and day
    sal_dt     text,  -- opened, 'YYYY-MM-DD HH24:MI:SS'
    tbl_no     text,  -- table; from '1000' delivery; ref ti_master
    tot_inwon  integer,  -- number of guests
    sal_amt    numeric,  -- goods sold, with tax and before discounts; without those given free
    svc        numeric,  -- goods given free, at their price
    svc_charge numeric,  -- service charge
    menu_dc    numeric,  -- goods discount
    code_dc    numeric,  -- discount-code discount
    point_dc   numeric,  -- point discount
    balance_dc numeric,  -- paid from the deposit; may be empty
    prom_dc    numeric,  -- promotion discount; may be empty
    vat        numeric,  -- tax contained
    cash       numeric,  -- paid in cash
    card       numeric,  -- paid by card
    gcard      numeric,  -- paid by gift certificate
    sikgwon    numeric,  -- paid by meal ticket
    cre_amt    numeric,  -- sold on credit
    gc_rep     numeric,  -- change refunded on gift certificates
    clr_cd     text,  -- empty = valid bill, '04' = cancelled; others occur
    ord_empno  text,  -- order taker; ref ei_employee
    cal_empno  text,  -- cashier; ref ei_employee
    pos_no     text,  -- number of the POS terminal; ref ss_master
    cust_cd    text,  -- member; ref ms_master
    cal_time   text,  -- settlement time as text
    upd_dt     text  -- paid, 'YYYY-MM-DD HH24:MI:SS'
);
create index on os_master (store_idx, sal_ymd, sal_seq);
create index on os_master (sal_ymd);
-- Else the planner takes these to repeat, and keeps the lines of every bill for a second use.
create statistics os_master_key (ndistinct) on store_idx, sal_ymd, sal_seq from os_master;
comment on table os_master is 'Bills; written by the POS terminals';

create table os_pay (
    store_idx     text,  -- ref ecm_store_info
    sal_ymd       text,  -- sale day 'YYYYMMDD'
    sal_seq       integer,  -- bill number of the store and day
    bill_no       text,  -- receipt number in the first 16 characters, then - and the payment number
    pay_kind      text,  -- '01' cash, '02' card, '03' credit, '04' gift certificate
    pay_amt       numeric,  -- amount of the payment
    vat           numeric,  -- tax of the payment
    card_no       text,  -- card or cash-receipt number
    card_month    text,  -- months as text; empty or 0 = at once
    card_apv_no   text,  -- cash-receipt approval on 01/04, null if none
    card_apv_date text,  -- approval date
    card_type     text,  -- card company; may be empty
    cancel_yn     text,  -- 'N' valid, 'Y' cancelled, 'Z' returned
    allpay_yn     text,  -- 'B' refunded on a later day, 'Z' refund row
    bigo          text,  -- refund day 'YYYYMMDD' where allpay_yn is 'B'; else a mark of the ordering app
    tbl_no        text,  -- table
    pos_no        text,  -- POS terminal; ref ss_master
    upd_dt        text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_empno     text,  -- employee who took the payment; ref ei_employee
    refund_ymd    text generated always as (case when allpay_yn = 'B' and cancel_yn = 'N' then bigo end) stored
                  -- day on which the whole bill was refunded later
);
create index on os_pay (store_idx, sal_ymd, sal_seq);
create index os_pay_refunds_of_day on os_pay (refund_ymd, store_idx, sal_ymd, sal_seq) where refund_ymd is not null;
create index os_pay_refunds_of_bill on os_pay (store_idx, sal_ymd, sal_seq, refund_ymd) where refund_ymd is not null;
create index on os_pay (store_idx, bigo);
create index on os_pay (store_idx, bill_no);
create index on os_pay (store_idx, sal_ymd) where cancel_yn = 'Y';
comment on table os_pay is 'Payment lines of bills, refund lines included; written by the POS terminals';

create table os_order (
    store_idx       text,  -- ref ecm_store_info
    sal_ymd         text,  -- sale day 'YYYYMMDD'
    sal_seq         integer,  -- bill number of the store and day
    tbl_sal_seq     integer,  -- line number in the bill
    prod_cd         text,  -- goods code; ref pi_master
    prod_l1_cd      text,  -- large class
    prod_l2_cd      text,  -- middle class
    prod_l3_cd      text,  -- small class
    kic_send_nm     text,  -- goods name as sold
    qty             numeric,  -- quantity; a dish that is taken back is a further line, with qty and amt below 0
    unit_price      numeric,
    amt             numeric,  -- line amount with tax, before discounts; 0 where given free
    vat             numeric,
    menu_dc         numeric,  -- goods discount
    code_dc         numeric,  -- discount-code discount
    point_dc        numeric,  -- point discount; may be empty
    prom_dc         numeric,  -- promotion discount; may be empty
    ord_gb          text,  -- 'T' take-out, 'S' service, 'Z' take-out service
    clr_cd          text,  -- empty = valid line, '04' = cancelled
    balance_dc      numeric,  -- deposit discount; may be empty
    svc_cd          text,  -- kind of service; empty = none
    pos_no          text,  -- POS terminal; ref ss_master
    code_dccd       text,  -- discount code; ref dc_code
    pay_sw          text,  -- '0' open, '1' paid
    ord_time        text,  -- 'HH24:MI:SS'
    join_pre_tbl_no text,  -- table; ref ti_master
    cust_cd         text,  -- member of the bill; ref ms_master
    scale_g         numeric,  -- weighed grams
    upd_dt          text,  -- 'YYYY-MM-DD HH24:MI:SS'
    upd_empno       text  -- order taker; ref ei_employee
);
create index on os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq);
create index on os_order (store_idx, prod_cd, sal_ymd);
create index on os_order (store_idx, sal_ymd, sal_seq) where ord_gb in ('S', 'Z');
create index on os_order (store_idx, sal_ymd, sal_seq) where qty < 0;
create index on os_order (store_idx, sal_ymd, sal_seq) where coalesce(point_dc, 0) <> 0;
create statistics os_order_points on (coalesce(point_dc, 0)) from os_order;
comment on table os_order is 'Goods lines of bills; written by the POS terminals';

create table os_order_setitem (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    tbl_sal_seq integer,  -- line the component belongs to
    prod_cd     text,  -- set goods of the line
    prod_i_cd   text,  -- component goods; ref pi_master
    prod_nm     text,  -- name; the first two characters are a prefix
    kic_send_nm text,  -- second name
    qty         numeric,  -- quantity
    unit_price  numeric,  -- unit price
    amt         numeric,  -- amount (tax included)
    vat         numeric,  -- tax of the component
    clr_cd      text,  -- empty = valid line
    pos_no      text,  -- POS terminal; ref ss_master
    pay_sw      text  -- '1' paid
);
create index on os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq);
comment on table os_order_setitem is 'Components of set goods on bills; written by the POS terminals';

create table os_order_h (
    store_idx text,  -- ref ecm_store_info
    sal_ymd   text,  -- sale day 'YYYYMMDD'
    sal_seq   integer,  -- bill number of the store and day
    pay_sw    text,  -- '0' open
    amt       numeric,  -- amount
    tbl_no    text,  -- ref ti_master
    in_won    integer  -- guests
);
create index on os_order_h (store_idx, sal_ymd, sal_seq);
comment on table os_order_h is 'Open orders, header; written by the POS terminals';

create table os_associates (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    type        text,  -- dc_seq of the partner code in dc_code group 0001, as text; 91 and 74 are gift cards used and refunded
    use_point   numeric,  -- amount, empty read as 0
    cancel_yn   text,  -- 'N' valid
    type_seqno  integer,  -- line number in the bill
    dc_type     text,  -- uses of points have '1' with type 17, '0' with type 61
    dc_amt      numeric,  -- discount or payment amount
    dc_amt_etc1 numeric,  -- second amount
    apv_type    text,  -- approval kind
    prod_cd     text,  -- POS goods; ref pi_master
    prod_nm     text,  -- product of the coupon
    code_no     text,  -- coupon, card or barcode
    tel_no      text,  -- telephone
    user_name   text,
    upd_dt      text
);
create index on os_associates (store_idx, sal_ymd, sal_seq);
create index on os_associates (store_idx, type, sal_ymd);
comment on table os_associates is 'Partner and coupon lines of bills; written by the POS terminals';

create table os_mobile_pay (
    store_idx    text,  -- ref ecm_store_info
    sal_ymd      text,  -- sale day 'YYYYMMDD'
    sal_seq      integer,  -- bill number of the store and day
    type_seqno   integer,  -- payment line number within the bill
    pay_type     text,  -- dc_seq of the partner code in dc_code group 0001, as text
    service_type text,  -- payment means as the terminal names it
    approval_amt numeric,  -- approved amount
    cancel_yn    text  -- 'N' valid
);
create index on os_mobile_pay (store_idx, sal_ymd, sal_seq);
comment on table os_mobile_pay is 'Mobile payments of bills; written by the POS terminals';

create table os_giftpay (
    store_idx text,  -- ref ecm_store_info
    sal_ymd   text,  -- sale day 'YYYYMMDD'
    sal_seq   integer,  -- bill number of the store and day
    gift_cd   text,
    gift_nm   text,
    gift_num  integer,  -- running number on the bill
    qty       numeric,  -- certificates
    gift_amt  numeric,  -- face value
    totamt    numeric,  -- amount collected
    etcnum    text,  -- characters 18 on of bill_no in os_pay
    cancel_yn text,  -- 'N' valid, 'Y' on a bill refunded later
    clr_cd    text  -- empty = valid
);
create index on os_giftpay (store_idx, sal_ymd, sal_seq);
comment on table os_giftpay is 'Gift certificates taken on bills; written by the POS terminals';

create table os_smart_header (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    servicecode text,
    servicename text
);
create index on os_smart_header (store_idx, sal_ymd, sal_seq);
comment on table os_smart_header is 'Delivery-app data of bills; written by the POS terminals';

create table os_deliveryapp (
    store_idx  text,  -- ref ecm_store_info
    sal_ymd    text,  -- sale day 'YYYYMMDD'
    sal_seq    integer,  -- bill number of the store and day
    channel_nm text  -- name of the channel the order came through
);
create index on os_deliveryapp (store_idx, sal_ymd, sal_seq);
comment on table os_deliveryapp is 'Order channel of delivery bills; written by the POS terminals';

create table os_etc_inwon (
    store_idx text,  -- ref ecm_store_info
    sal_ymd   text,  -- sale day 'YYYYMMDD'
    sal_seq   integer,  -- bill number of the store and day
    n11       integer,  -- teens, female
    n12       integer,  -- teens, male
    n21       integer,  -- twenties, female
    n22       integer,  -- twenties, male
    n31       integer,  -- thirties, female
    n32       integer,  -- thirties, male
    n41       integer,  -- forties, female
    n42       integer,  -- forties, male
    n51       integer,  -- fifties, female
    n52       integer,  -- fifties, male
    n61       integer,  -- sixty and over, female
    n62       integer  -- sixty and over, male
);
create index on os_etc_inwon (store_idx, sal_ymd, sal_seq);
comment on table os_etc_inwon is 'Guests by age band and sex per bill; written by the POS terminals';

create table os_staff_score (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    staff_code  text,  -- staff member's POS employee number (emp_no of ei_employee)
    staff_name  text,  -- staff member's name as recorded; max 50
    staff_score text  -- one digit
);
create index on os_staff_score (store_idx, sal_ymd, sal_seq);
comment on table os_staff_score is 'Scores given to staff on bills; written by the POS terminals';

create table os_cancel_msg (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    cancel_type text,  -- '3' cancelled bill, '5' service line
    bill_no     text,  -- receipt number; for kind '5' the line number as text
    cancel_msg  text  -- message text
);
create index on os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type);
comment on table os_cancel_msg is 'Messages attached to cancelled bills and service lines; written by the POS terminals';

create table os_order_cancel_msg (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- sale day 'YYYYMMDD'
    sal_seq     integer,  -- bill number of the store and day
    tbl_sal_seq integer,  -- line number in the bill; 0 = whole bill
    clr_nm      text  -- reason name
);
create index on os_order_cancel_msg (store_idx, sal_ymd, sal_seq, tbl_sal_seq);
comment on table os_order_cancel_msg is 'Reasons of cancelled order lines; written by the POS terminals';

create table os_order_type_info (
    store_idx text,  -- ref ecm_store_info
    type_nm   text
);
create index on os_order_type_info (store_idx);
comment on table os_order_type_info is 'Order types of a store; written by the POS terminals';

create table os_order_type_data (
    store_idx text,  -- ref ecm_store_info
    sal_ymd   text,  -- sale day 'YYYYMMDD'
    sal_seq   integer,  -- bill number of the store and day
    type_idx  text,
    type_nm   text  -- name at sale time
);
create index on os_order_type_data (store_idx, sal_ymd, sal_seq);
comment on table os_order_type_data is 'Order type of a bill; written by the POS terminals';

create table os_ticket_sale_mst (
    store_idx       text,  -- ref ecm_store_info
    sal_ymd         text,  -- sale day 'YYYYMMDD'
    ticket_sale_idx text,  -- receipt number, 12 characters
    posno           text,
    pay_kind        text,  -- '01' cash, anything else card
    card_type       text,  -- card company
    sale_type       integer,  -- 1 and 10 sale; 2, 3, 12 and 13 return
    cancel_yn       text,  -- 'Y' cancelled
    total_sum       numeric,  -- amount with tax
    vat             numeric,
    upd_dt          text  -- settled, 'YYYY-MM-DD HH24:MI:SS'
);
create index on os_ticket_sale_mst (store_idx, sal_ymd, ticket_sale_idx);
comment on table os_ticket_sale_mst is 'Meal-ticket sales, payment; written by the POS terminals';

create table os_ticket_sale_sub (
    store_idx       text,  -- ref ecm_store_info
    sal_ymd         text,  -- sale day 'YYYYMMDD'
    ticket_sale_idx text,  -- ref os_ticket_sale_mst
    dc_ticket_cd    text,  -- ref dc_ticket
    dc_ticket_nm    text,  -- max 40
    dc_money        numeric,  -- unit price
    qty             numeric,  -- quantity
    money_sum       numeric,  -- amount without tax
    sale_type       integer
);
create index on os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx);
comment on table os_ticket_sale_sub is 'Meal-ticket sales, tickets; written by the POS terminals';

create table oc_register (
    store_idx    text,  -- ref ecm_store_info
    sal_ymd      text,  -- business day 'YYYYMMDD'
    pos_no       text,  -- ref ss_master; '001' has the figures of the store
    reg_seq      integer,  -- number of the registration
    oc_gb        text,  -- '1' opening, '2' day closing, '3' interim
    sum_gb       text,  -- '1' counts, '2' amounts
    open_dt      text,  -- opened, 'YYYY-MM-DD HH24:MI:SS'
    close_dt     text,  -- closed, 'YYYY-MM-DD HH24:MI:SS'
    cancel_yn    text,  -- 'N' valid
    tot          numeric,  -- total sales
    cash         numeric,  -- cash sales
    card         numeric,  -- card sales
    cre          numeric,  -- credit sales
    cre_rcv      numeric,  -- credit collected in cash
    cre_rcv_card numeric,  -- credit collected by card
    dep          numeric,  -- reservation deposits taken in cash
    dep_card     numeric,  -- reservation deposits taken by card
    use_dep      numeric,  -- advance payments used
    rtn_gcard    numeric,  -- gift certificates taken
    dc           numeric,  -- discounts
    point_dc     numeric,  -- point discounts
    balance_dc   numeric,  -- customer deposits used
    prom_dc      numeric,  -- promotion discounts
    svc          numeric,  -- service (free goods)
    svc_charge   numeric,  -- service charge
    tot_sum      numeric,  -- sales total
    vat          numeric,
    pure_sum     numeric,  -- net sales
    res          numeric,  -- cash drawer: float at opening
    rcv          numeric,  -- cash paid in
    snd          numeric,  -- cash paid out
    gc_rep       numeric,  -- change refunded on gift certificates
    curr_money   numeric,  -- cash held
    sal_clr      numeric,  -- sale cancellations
    ord_clr      numeric,  -- order cancellations
    card_clr     numeric,  -- card cancellations
    card_mnu     numeric,  -- manual card approvals
    cashbill_apv numeric,  -- cash receipts approved
    cashbill_clr numeric,  -- cash receipts cancelled
    gc_sal       numeric,  -- gift certificates sold
    gc_rtn       numeric  -- gift certificates returned
);
create index on oc_register (store_idx, sal_ymd, pos_no);
comment on table oc_register is 'Opening and closing registrations of the terminals; written by the POS terminals';

create table rm_master (
    store_idx  text,  -- ref ecm_store_info
    sal_ymd    text,  -- day the deposit was taken
    newsal_ymd text,  -- day it was applied
    tot_amt    numeric  -- deposit amount of the reservation
);
create index on rm_master (store_idx, sal_ymd);
create index on rm_master (store_idx, newsal_ymd);
comment on table rm_master is 'Reservations with a deposit; written by the POS terminals';

create table rm_master_amt (
    store_idx  text,  -- ref ecm_store_info
    sal_ymd    text,  -- day the deposit was taken
    newsal_ymd text,  -- day it was applied
    amt        numeric,  -- amount
    cancel_yn  text,  -- 'N' = valid; only 'N' rows count anywhere
    pos_no     text,  -- POS terminal; ref ss_master
    upd_empno  text  -- staff number; ref ei_employee
);
create index on rm_master_amt (store_idx, sal_ymd);
create index on rm_master_amt (store_idx, newsal_ymd);
comment on table rm_master_amt is 'Deposit payments of reservations; written by the POS terminals';

create table cs_master (
    store_idx text,  -- ref ecm_store_info
    cust_cd   text,  -- member; ref ms_master
    sal_ymd   text,  -- sale day 'YYYYMMDD'
    bill_no   text,  -- receipt number; max 19
    cre_amt   numeric,  -- amount put on credit
    use_yn    text,  -- 'Y' counts
    upd_dt    text  -- text timestamp
);
create index on cs_master (store_idx, cust_cd, sal_ymd);
comment on table cs_master is 'Credit sales; written by the POS terminals';

create table cs_master_sum (
    store_idx    text,  -- ref ecm_store_info
    cust_cd      text,  -- member; ref ms_master
    mdate        text,  -- date of the balance; only the greatest counts
    tot_nrcv_amt numeric  -- total outstanding
);
create index on cs_master_sum (store_idx, cust_cd, mdate);
comment on table cs_master_sum is 'Outstanding credit of a customer; written by the POS terminals';

create table cs_received (
    store_idx   text,  -- ref ecm_store_info
    sal_ymd     text,  -- collection date
    rcv_amt     numeric,  -- amount collected
    cancel_yn   text,  -- 'N' counts
    cust_cd     text,  -- member; ref ms_master
    bill_no     text,  -- receipt number; max 19
    pay_kind    text,  -- '01' cash, '02' card
    cut_amt     numeric,  -- amount cut off
    card_type   text,  -- card company
    card_month  text,
    card_no     text,  -- card number
    card_apv_no text,
    pos_no      text,  -- POS terminal; ref ss_master
    upd_dt      text,
    upd_empno   text  -- staff member who recorded it; ref ei_employee
);
create index on cs_received (store_idx, sal_ymd);
create index on cs_received (store_idx, cust_cd);
comment on table cs_received is 'Collections of credit sales; written by the POS terminals';

create table cs_balance (
    store_idx    text,  -- ref ecm_store_info
    cust_cd      text,  -- member; ref ms_master
    sal_ymd      text,  -- 'YYYYMMDD'
    balance_seq  text,  -- movement number; max 14
    balance_type text,  -- '0' deposit, '1' use, '2' cut-off of small change
    balance_amt  numeric,
    bigo         text,  -- remark; max 100
    cancel_yn    text,  -- only 'N' counts
    sal_seq      integer,  -- bill of the movement
    upd_dt       text  -- text timestamp
);
create index on cs_balance (store_idx, cust_cd, sal_ymd);
create index on cs_balance (store_idx, sal_ymd);
comment on table cs_balance is 'Movements of customers'' deposits; written by the POS terminals';

create table cs_balance_sum (
    store_idx   text,  -- ref ecm_store_info
    cust_cd     text,  -- member; ref ms_master
    balance_sum numeric  -- current balance
);
create index on cs_balance_sum (store_idx, cust_cd);
comment on table cs_balance_sum is 'Current deposit of a customer; written by the POS terminals';

create table di_calllist (
    store_idx text,  -- ref ecm_store_info
    ymd       text,  -- sale day 'YYYYMMDD'; ref os_master
    seq       integer,  -- bill number; ref os_master
    dpt_empno text,  -- delivery person; ref ei_employee; may be empty
    status    text,
    use_yn    text  -- 'Y' = in use
);
create index on di_calllist (store_idx, ymd, seq);
comment on table di_calllist is 'Delivery orders with the delivery person; written by the POS terminals';

create table spider_order (
    store_idx      text,  -- ref ecm_store_info
    order_no       text,
    order_app_kind text  -- ref spider_order_code_info code_name
);
create index on spider_order (store_idx, order_no);
comment on table spider_order is 'Orders relayed by the delivery service; written by its service';

create table spider_order_state (
    store_idx text,  -- ref ecm_store_info
    sal_ymd   text,  -- empty = not linked to a bill
    sal_seq   integer,  -- empty = not linked to a bill
    order_no  text  -- ref spider_order
);
create index on spider_order_state (store_idx, sal_ymd, sal_seq);
create index on spider_order_state (store_idx, order_no);
comment on table spider_order_state is 'Link of a relayed order to a bill; written by the delivery service';

create table spider_order_code_info (
    group_name    text,  -- ORDER_APP_KIND ordering apps
    code_name     text,
    code_kor_name text,
    primary key (group_name, code_name)
);
comment on table spider_order_code_info is 'Code texts of the delivery service; entered by the maker';

create table goods_day_sum (
    store_idx text,  -- ref ecm_store_info
    count_ymd text,  -- day on which the bills count, 'YYYYMMDD'
    prod_cd   text,  -- goods code; ref pi_master
    qty       numeric,
    amtsum    numeric  -- amount after discounts
);
create index on goods_day_sum (store_idx, count_ymd);
comment on table goods_day_sum is 'Goods sold per store and day, refunds taken off; filled by the database';

create table goods_day_due (
    store_idx text,  -- ref ecm_store_info
    first_day text  -- 'YYYYMMDD'; from this day on the sums are not in goods_day_sum, or not right
);
create index on goods_day_due (store_idx, first_day);
comment on table goods_day_due is 'Days whose goods are still to be summed; written by the database';
