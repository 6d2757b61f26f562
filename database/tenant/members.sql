-- Members, cards, points and coupons.

create table ms_master (
    store_idx   text,  -- store or brand key
    cust_cd     text,  -- member code; '0' and '1' own, from '2' shared by the brand
    cust_nm     text,  -- customer name
    cp_no       text,  -- mobile number
    cust_id     text,  -- login of the member
    sms_yn      text,  -- '2' = messages allowed
    home_telno  text,
    able_point  numeric,  -- points available
    pur_amt     numeric,  -- purchase price without tax
    tot_vis_cnt integer,  -- visits
    cust_grade  text,  -- member's grade, a dc_cd of the discount group '0003'
    primary key (store_idx, cust_cd)
);
create index on ms_master (cust_id);
create index on ms_master (cp_no);
comment on table ms_master is 'Members (customers); also written by the tills';

create table ms_card (
    store_idx text,  -- store or brand key
    card_no   text,  -- card number
    cust_cd   text  -- member; ref ms_master
);
create index on ms_card (store_idx, card_no);
create index on ms_card (store_idx, cust_cd);
comment on table ms_card is 'Member cards; also written by the tills';

create table ms_point_detail (
    store_idx    text,  -- ref ecm_store_info
    sal_ymd      text,  -- sale day 'YYYYMMDD'
    sal_seq      integer,  -- bill number of the store and day
    cash_point   numeric,
    cashno_point numeric,
    card_point   numeric,
    wesang_point numeric,
    random_point numeric,
    grade_point  numeric,
    cust_cd      text  -- member of the bill; ref ms_master
);
create index on ms_point_detail (store_idx, sal_ymd, sal_seq);
create index on ms_point_detail (store_idx, cust_cd);
comment on table ms_point_detail is 'Points of members per bill; written by the POS terminals';

create table ms_coupon (
    coupon_idx            text,
    coupon_num            text,
    coupon_smstype        text,
    coupon_smssend_yn     text,
    coupon_cust_cd        text,
    coupon_cust_store_idx text,
    coupon_pub_type       text,  -- 'B' brand, 'S' store
    coupon_pub_idx        text,  -- brand or store key
    coupon_tel            text,
    coupon_dc_cd          text,  -- discount code; ref dc_code
    expiry_start_dt       text,  -- 'YYYY-MM-DD HH:MM:SS'
    expiry_end_dt         text,  -- 'YYYY-MM-DD 23:59:59'
    us_idx                text,  -- account user; ref erp_user
    coupon_use_yn         text,
    regdate               text,  -- 'YYYY-MM-DD HH:MM:SS'
    primary key (coupon_idx)
);
create index on ms_coupon (coupon_num);
comment on table ms_coupon is 'Coupons issued with messages';

create table ms_coupon_temp (
    coupon_idx text
);
comment on table ms_coupon_temp is 'Work table of the coupon issue; the program only empties it';
