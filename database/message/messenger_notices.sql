-- Messenger notices: templates, bindings and results.

create table kakao_al_large (
    large_idx  text,  -- class key
    large_name text,
    seq        integer,  -- order
    primary key (large_idx)
);
comment on table kakao_al_large is 'Large classes of messenger notices; entered by the maker';

create table kakao_al_middle (
    middle_idx    text,
    middle_name   text,
    large_idx     text,  -- ref kakao_al_large
    seq           integer,  -- order
    template_code text,  -- command of the POS terminals that sends the notice
    primary key (middle_idx)
);
create index on kakao_al_middle (large_idx);
comment on table kakao_al_middle is 'Middle classes of messenger notices; entered by the maker';

create table kakao_al_template (
    template_idx    text,
    plus_friend_idx text,  -- sender profile; ref kakao_al_plus_friend
    template_title  text,  -- title shown in lists
    template_code   text,  -- template code registered at the messenger service together with the channel ID
    template_name   text,  -- template name
    template_text   text,  -- message text with its parameters
    json_data       text,  -- JSON text that goes with the template
    param_kind      integer,  -- number of parameters, 0 to 10
    large_idx       text,  -- ref kakao_al_large
    middle_idx      text,  -- ref kakao_al_middle
    use_yn          text,  -- 'Y' in use
    primary key (template_idx)
);
create index on kakao_al_template (middle_idx);
comment on table kakao_al_template is 'Messenger-notice templates; entered by the maker';

create table kakao_al_template_param (
    template_idx text,  -- ref kakao_al_template
    param_code1  text,  -- parameter 1: code
    param_code2  text,  -- parameter 2: code
    param_code3  text,  -- parameter 3: code
    param_code4  text,  -- parameter 4: code
    param_code5  text,  -- parameter 5: code
    param_code6  text,  -- parameter 6: code
    param_code7  text,  -- parameter 7: code
    param_code8  text,  -- parameter 8: code
    param_code9  text,  -- parameter 9: code
    param_code10 text,  -- parameter 10: code
    param_text1  text,  -- parameter 1: label
    param_text2  text,  -- parameter 2: label
    param_text3  text,  -- parameter 3: label
    param_text4  text,  -- parameter 4: label
    param_text5  text,  -- parameter 5: label
    param_text6  text,  -- parameter 6: label
    param_text7  text,  -- parameter 7: label
    param_text8  text,  -- parameter 8: label
    param_text9  text,  -- parameter 9: label
    param_text10 text,  -- parameter 10: label
    primary key (template_idx)
);
comment on table kakao_al_template_param is 'Parameters of a messenger template; entered by the maker';

create table kakao_al_master (
    master_idx    text,
    template_idx  text,  -- ref kakao_al_template
    note          text,
    franchise_yn  text,  -- 'Y' for franchises
    store_yn      text,  -- 'Y' for stores
    vendor_yn     text,  -- 'Y' for branches
    common_yn     text,  -- 'Y' shared by all
    master_use_yn text,
    primary key (master_idx)
);
create index on kakao_al_master (template_idx);
comment on table kakao_al_master is 'Templates offered to customers; entered by the maker';

create table kakao_al_plus_friend (
    plus_friend_idx  text,
    plus_friend_id   text,  -- channel ID shown to users
    plus_friend_name text,
    primary key (plus_friend_idx)
);
comment on table kakao_al_plus_friend is 'Sender profiles (messenger channels); entered by the maker';

create table kakao_al_pos (
    pos_idx        text,
    fran_or_vendor text,  -- owner kind: 'F' franchise (head office), 'S' store, 'V' branch
    store_idx      text,  -- owner's key: franchise key for 'F', store key for 'S'
    master_idx     text,  -- bound master; ref kakao_al_master
    template_code  text,  -- POS command of the binding
    pay_user_idx   text,  -- user key whose message account pays the notices of this binding
    note_text      text,  -- description of the binding
    user_code      text,  -- management code of the user, upper case
    use_yn         text,  -- 'Y' in use
    reg_user       text,  -- ref erp_user
    upd_user       text,  -- ref erp_user
    upd_date       timestamp,  -- database time of the last change
    upd_vfs        text,  -- who changed it last: 'F' head office, 'S' store
    primary key (pos_idx)
);
create index on kakao_al_pos (store_idx, fran_or_vendor);
comment on table kakao_al_pos is 'Messenger notices used by a franchise or store; rows are entered by the maker';

create table kakao_log_yyyymm (
    msgkey            text,  -- message key
    subject           text,  -- subject
    phone             text,  -- telephone number
    msg               text,
    rslt              text,  -- '100' success
    alim_templatecode text,
    primary key (msgkey)
);
comment on table kakao_log_yyyymm is 'Pattern of the monthly messenger logs kakao_log_202501 and so on; filled by the messenger agent';

create table send_cost_info_kakao (
    msgkey         text,  -- message key
    user_idx       text,  -- paying user
    fran_or_vendor text,  -- 'F' franchise, 'S' store, 'V' branch
    al_fr          text,  -- 'AL' notice message, 'FR' friend message
    pay_type       text,  -- '20' prepaid, '30' postpaid
    cost_vfs_al    numeric,
    cost_vfs_fr    numeric,  -- price of the message
    etc1           integer,  -- 0 while the refund of a failed message is not yet settled
    reg_date       timestamp,
    primary key (msgkey)
);
create index on send_cost_info_kakao (user_idx, reg_date);
comment on table send_cost_info_kakao is 'Cost of each messenger message; written by the messenger agent';

create table msg_result_code_kakao (
    rslt_code text,  -- result code
    comments  text,  -- reason shown for a result
    primary key (rslt_code)
);
comment on table msg_result_code_kakao is 'Texts of the messenger result codes; entered by the maker';
