-- Accounts, phrases and prices of the message service.

create table msg_smsinfo (
    smsinfo_idx   text,  -- account key
    user_idx      text,  -- ref erp_user
    top_lev_idx   text,  -- ref ecm_franchise
    paid_cnt      numeric,  -- credits bought
    use_cnt       numeric,  -- credits used
    event_cnt     numeric,  -- free credits given
    event_use_cnt numeric,  -- free credits used
    prdt_cd       text,  -- tariff; ref msg_product_info
    sendable_yn   text,  -- 'Y' may send
    tarncash      numeric,  -- prepaid cash; empty = 0
    callback_no   text,  -- reply number
    user_type     text,  -- 'F' franchise, 'S' store, 'V' maker
    primary key (smsinfo_idx)
);
create index on msg_smsinfo (user_idx, top_lev_idx);
comment on table msg_smsinfo is 'SMS account with credits and prepaid cash of a user; opened by the maker';

create table msg_lmsinfo (
    lmsinfo_idx   text,
    user_idx      text,  -- ref erp_user
    top_lev_idx   text,  -- ref ecm_franchise
    paid_cnt      numeric,  -- credits bought
    use_cnt       numeric,  -- credits used
    prdt_cd       text,  -- tariff; ref msg_product_info
    callback_no   text,  -- reply number
    event_use_cnt numeric,  -- free credits used
    primary key (lmsinfo_idx)
);
create index on msg_lmsinfo (user_idx, top_lev_idx);
comment on table msg_lmsinfo is 'LMS account with credits of a user; opened by the maker';

create table msg_mmsinfo (
    mmsinfo_idx   text,
    user_idx      text,  -- ref erp_user
    top_lev_idx   text,  -- ref ecm_franchise
    paid_cnt      numeric,  -- credits bought
    use_cnt       numeric,  -- credits used
    prdt_cd       text,  -- tariff; ref msg_product_info
    callback_no   text,  -- reply number
    event_use_cnt numeric,  -- free credits used
    primary key (mmsinfo_idx)
);
create index on msg_mmsinfo (user_idx, top_lev_idx);
comment on table msg_mmsinfo is 'MMS account with credits of a user; opened by the maker';

create table msg_tarncash_change_log (
    mex_idx             text,
    mex_franchise_idx   text,  -- ref ecm_franchise
    mex_store_idx       text,  -- message-account user key
    mex_type            text,  -- 'SMS', 'LMS' or 'MMS'
    mex_original_cnt    numeric,  -- remaining credits of that kind before the conversion
    mex_change_cnt      numeric,  -- credits added
    mex_change_use_cash numeric,  -- cash spent
    mex_old_tarncash    numeric,  -- cash before
    mex_new_tarncash    numeric,  -- cash after
    mex_sms_unitfee     numeric,  -- price of an SMS at that time
    mex_lms_unitfee     numeric,  -- price of an LMS at that time
    mex_mms_unitfee     numeric,  -- price of an MMS at that time
    mex_name            text,  -- applicant's name
    mex_tel             text,  -- contact number
    mex_rrn             text,  -- not used
    mex_rsltcode        text,  -- always '0'
    reg_date            timestamp,
    primary key (mex_idx)
);
create index on msg_tarncash_change_log (mex_franchise_idx, reg_date);
comment on table msg_tarncash_change_log is 'Conversions of prepaid cash into message credits';

create table msg_emo_category (
    emo_cate_idx  text,  -- category key
    emo_cate_name text,
    emo_cate_type text,  -- 'SMS', 'LMS' or 'MMS'
    top_lev_idx   text,  -- 'ALL' shared, else the owner's franchise
    user_idx      text,  -- 'ALL' shared, else the owner
    primary key (emo_cate_idx)
);
create index on msg_emo_category (emo_cate_type);
comment on table msg_emo_category is 'Categories of message phrases and pictures; entered by the maker';

create table msg_emoticon (
    emo_idx      text,
    top_lev_idx  text,  -- 'ALL' shared, else the owner's franchise
    user_idx     text,  -- 'ALL' shared, else the owner
    emo_cate_idx text,  -- ref msg_emo_category
    emo_subject  text,
    emo_content  text,
    emo_thema    text,  -- category name
    emo_lank     text,
    emo_hit      integer,  -- how often it was used
    urlcallback  text,  -- link sent with the text
    emo_type     text,  -- 'SMS' or 'LMS'
    reg_date     timestamp,
    primary key (emo_idx)
);
create index on msg_emoticon (top_lev_idx, user_idx, emo_type);
comment on table msg_emoticon is 'Message phrases, shared and own';

create table msg_mms_contents (
    mms_idx      text,
    top_lev_idx  text,  -- ref ecm_franchise
    user_idx     text,  -- ref erp_user
    emo_cate_idx text,  -- ref msg_emo_category
    mms_subject  text,
    mms_content  text,
    mms_thema    text,
    mms_lank     text,
    mms_hit      integer,
    urlcallback  text,  -- link sent with the text
    mms_type     text,  -- always 'MMS'
    file_path    text,
    file_name    text,
    file_size    integer,
    public_yn    text,
    utd_date     timestamp,
    use_yn       text,  -- 'Y' in use
    reg_date     timestamp,
    primary key (mms_idx)
);
create index on msg_mms_contents (top_lev_idx, user_idx);
comment on table msg_mms_contents is 'Pictures for MMS, shared and own';

create table msg_option_list (
    option_type text,  -- 'SMS_COMBINE': merge fields
    option_cd   text,
    option_nm   text,
    option_nm1  text,  -- placeholder {$...}
    option_seq  integer,  -- order
    use_yn      text,  -- 'Y' in use
    primary key (option_type, option_cd)
);
comment on table msg_option_list is 'Code lists of the message screens, such as merge placeholders; entered by the maker';

create table msg_payment_lgd (
    lgd_idx          bigint generated by default as identity,  -- key, increasing
    lgd_respcode     text,  -- gateway answer code, '0000' = paid
    lgd_respmsg      text,  -- gateway answer text
    lgd_mid          text,  -- merchant
    lgd_tid          text,  -- transaction
    lgd_amount       numeric,  -- amount paid
    lgd_paytype      text,  -- payment means code: 'SC0010' credit card, 'SC0030' account transfer; ref msg_xpaycode
    lgd_paydate      text,
    lgd_buyerid      text,
    lgd_buyeraddress text,
    lgd_cardacquirer text,
    status           text,
    price_sum        numeric,
    bonus_point      numeric,  -- bonus cash granted
    bonus_sms        integer,  -- bonus SMS credits granted
    bonus_rate       numeric,
    top_lev_idx      text,  -- ref ecm_franchise
    user_idx         text,  -- message-account user key
    regdate          timestamp,
    primary key (lgd_idx)
);
create index on msg_payment_lgd (top_lev_idx, user_idx);
comment on table msg_payment_lgd is 'Card and bank payments of prepaid cash; written by the payment gateway';

create table msg_xpaycode (
    code      text,  -- as lgd_paytype
    code_name text,
    primary key (code)
);
comment on table msg_xpaycode is 'Names of the payment means; entered by the maker';

create table msg_auto_option_detail (
    msg_a_o_detail_idx   text,  -- key of the rule
    server_dblink        text,  -- not used
    msg_smsinfo_idx      text,  -- SMS account key; ref msg_smsinfo
    msg_top_lev_idx      text,  -- franchise of the owner
    msg_user_idx         text,  -- user key of the owner
    ma_option_idx        text,  -- key of the event kind; characters 11 and 12 carry the event number
    ma_option_title      text,  -- name of the event
    ma_use_yn            text,  -- 'Y' in use
    ma_sendtype          text,  -- 'SMS' or 'LMS'
    ma_lms_title         text,  -- LMS subject (empty for SMS)
    ma_combine_msg       text,  -- message text with merge fields
    ma_reply_no          text,  -- reply number
    ma_compare_view      text,  -- view that the event compares
    ma_compare_column    text,  -- column that the event compares
    ma_compare_data      numeric,  -- threshold of the comparison: hours, points, won or visits by event
    ma_compare_scope     text,  -- 'H' (before, or at least), 'L' (after, or at most), 'E' (equal)
    ma_reserve_column    text,  -- base date of delivery: 'TODAY', 'BIRTH_YMD' or 'WED_YMD'
    ma_reserve_opt       text,  -- 'B' before or 'A' after the base date
    ma_reserve_day       integer,  -- days before or after the base date; 0 is the same day
    ma_reserve_time      text,  -- delivery time of day, 'HH:MM:00'
    ma_schedule_time     text,  -- time of day at which the service applies the rule, 'HH:MM:00'
    ma_schedule_period   integer,  -- rule is applied every this many days
    ma_schedule_lastdate timestamp,  -- date of the last application by the service
    ma_process           text,  -- state kept by the sending service
    ma_state             text,  -- low-credit alarm 'SEND' (on) or 'STOP' (off)
    ma_sendcnt           integer,  -- alarm threshold of remaining SMS credits
    ma_sendcash          numeric,  -- alarm threshold of remaining prepaid cash (won)
    ma_admin_hp          text,  -- mobile number that receives the alarm; max 20
    ma_interval          integer,  -- minutes between alarm messages
    ma_reserve_cnt       integer,  -- number of alarm messages
    ma_alrimmsg          text,  -- alarm text; max 40
    ma_restore           text,  -- 'Y' the service resumes the paused rule by itself, else 'N'
    ma_coupon_yn         text,  -- 'Y' a coupon number goes with each message
    ma_coupon_dccode     text,  -- discount code (dc_code, group '0002') of the coupon
    ma_coupon_expirydate integer,  -- coupon validity in days from the send date
    ma_franchise_idx     text,  -- scope: franchise
    ma_brand_idx         text,  -- scope: brand, may be empty
    ma_store_idx         text,  -- scope: store, empty for head office
    ma_farnorstore       text,  -- '1' rule of a head-office login, '2' of a store login
    ma_memo              text,  -- note, not shown
    primary key (msg_a_o_detail_idx)
);
create index on msg_auto_option_detail (msg_top_lev_idx, msg_user_idx);
comment on table msg_auto_option_detail is 'Rules of automatic messages; rows are entered by the maker';

create table msg_product_info (
    prdt_cd        text,
    prdt_name      text,
    default_yn     text,
    charge_kind_cd text,  -- ref msg_charge_kind
    primary key (prdt_cd)
);
comment on table msg_product_info is 'Tariffs of the message accounts; entered by the maker';

create table msg_charge_kind (
    charge_kind_cd   text,
    charge_form_cd   text,  -- ref msg_charge_form
    charge_kind_desc text,
    primary key (charge_kind_cd)
);
comment on table msg_charge_kind is 'Kinds of charging; entered by the maker';

create table msg_charge_form (
    charge_form_cd text,
    charge_form_nm text,
    primary key (charge_form_cd)
);
comment on table msg_charge_form is 'Forms of charging (prepaid, postpaid); entered by the maker';
