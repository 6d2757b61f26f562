-- Text messages handed to the telecom agent, and its results.

create table send_new_temp (
    send_tmp_cd   text,  -- batch code of one send
    send_user_idx text,  -- account user
    tmp_seq       bigint,  -- from send_new_temp2; a second try repeats it
    send_phone    text,  -- telephone number
    send_stat     text,  -- '0'
    send_gubun    text,  -- 'F' franchise, 'S' store, 'V' maker
    etc1          text,
    etc2          text,  -- points
    etc3          text,  -- total purchase amount
    etc4          text,  -- visit count
    etc5          text,  -- birthday MM-DD
    etc6          text,  -- wedding day MM-DD
    etc7          text,  -- member grade name
    etc8          text,  -- copied from the staging rows
    etc9          text,  -- empty
    etc10         text,  -- empty
    etc11         text,  -- empty
    etc12         text,  -- empty
    etc13         text,  -- empty
    etc14         text,  -- empty
    etc15         text  -- order number
);
create index on send_new_temp (send_tmp_cd, send_user_idx);
comment on table send_new_temp is 'Recipients queued for one send, read by the merge functions';

create table sc_tran (
    tr_senddate timestamp,  -- time at which the message goes
    tr_id       text,  -- account user; ref erp_user
    tr_sendstat text,  -- '0' waiting, '1' sent, '2', '3'
    tr_rsltstat text,  -- '06' or '6' = success; compare as a number
    tr_msgtype  text,  -- kind of message
    tr_phone    text,  -- recipient
    tr_callback text,  -- reply number
    tr_msg      text,
    tr_net      text,  -- carrier
    tr_etc1     text,  -- read, not shown
    tr_etc2     text,  -- read, not shown
    tr_etc3     text,  -- tariff: '1' free, '2' prepaid, '21' cash-bought, '3' postpaid
    tr_etc4     text,  -- billing kind of the account
    tr_etc5     text,  -- ref ecm_franchise
    tr_etc6     text  -- 'F' franchise, 'S' store, 'V' maker
);
create index on sc_tran (tr_senddate);
create index on sc_tran (tr_id, tr_sendstat);
comment on table sc_tran is 'SMS queue of the telecom agent; filled by the merge functions';

create table sc_log_yyyymm (like sc_tran);
create index on sc_log_yyyymm (tr_id, tr_senddate);
comment on table sc_log_yyyymm is 'Pattern of the monthly SMS logs sc_log_202501 and so on; filled by the telecom agent';

create table mms_msg (
    reqdate       timestamp,  -- time at which the message goes
    id            text,  -- account user; ref erp_user
    status        text,  -- '0' waiting, '1', '2', '3'
    rslt          text,  -- '1000' = success
    type          text,  -- kind of message
    phone         text,  -- recipient
    callback      text,  -- reply number
    subject       text,  -- subject
    msg           text,
    file_cnt      integer,  -- number of files; 0 = LMS
    file_cnt_real integer,  -- number of files sent
    telcoinfo     text,  -- carrier
    etc1          text,  -- tariff: '1' free, '2' prepaid, '21' cash-bought, '3' postpaid
    etc2          text,  -- billing kind of the account
    etc3          text,  -- ref ecm_franchise
    post          text,  -- 'F' franchise, 'S' store, 'V' maker
    file_path1    text,  -- the pictures of an MMS on the picture server
    file_path2    text,
    file_path3    text
);
create index on mms_msg (reqdate);
create index on mms_msg (id, status);
comment on table mms_msg is 'LMS and MMS queue of the telecom agent; filled by the merge functions';

create table mms_log_yyyymm (like mms_msg);
create index on mms_log_yyyymm (id, reqdate);
comment on table mms_log_yyyymm is 'Pattern of the monthly LMS and MMS logs mms_log_202501 and so on; filled by the telecom agent';

create table msg_result_code (
    rslt_code    text,  -- result code
    msgtype      text,  -- 'SMS', 'LMS' or 'MMS'
    rslt_version text,  -- version of the agent's code list; only rows of "ITINT_LGUPLUS_2.1.1" are used
    pcomments    text,  -- result text shown to the user
    primary key (rslt_code, msgtype, rslt_version)
);
comment on table msg_result_code is 'Texts of the telecom agent''s result codes; entered by the maker';
