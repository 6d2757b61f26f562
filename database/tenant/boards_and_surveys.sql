-- Notices, boards, customer voice and surveys.

create table erp_notice (
    notice_idx             text,  -- notice key
    reg_type               text,  -- '1' notice, '2' request
    reg_kind               text,  -- '1' normal, '2' urgent
    title                  text,  -- title; max 120
    note                   text,  -- plain text
    franchise_or_store_idx text,  -- writer: franchise or store key
    franchise_or_store     text,  -- writer: '1' head office, '2' store
    write_user             text,  -- ref erp_user
    base_notice_idx        text,  -- first notice of the thread
    seq                    integer,  -- order in the thread
    write_type             text,  -- '1' first, '2' reply
    add_filename           text,  -- first attachment, name shown
    add_fullfilename       text,  -- first attachment, name on the file server
    youtube_link           text,  -- link to a film; max 120
    regdate                timestamp,
    updatedate             timestamp,
    primary key (notice_idx)
);
create index on erp_notice (base_notice_idx, seq);
create index on erp_notice (franchise_or_store_idx, regdate);
comment on table erp_notice is 'Notices and requests between head office and stores (the directory has another table of this name)';

create table erp_notice_list (
    notice_list_idx             text,
    notice_idx                  text,  -- ref erp_notice
    from_franchise_or_store_idx text,  -- writer: franchise or store key
    to_franchise_or_store_idx   text,  -- recipient: franchise or store key
    franchise_or_store          text,  -- recipient: '1' head office, '2' store
    read_count                  integer default 0,  -- 0 = unread
    primary key (notice_list_idx)
);
create index on erp_notice_list (notice_idx);
create index on erp_notice_list (to_franchise_or_store_idx, franchise_or_store);
comment on table erp_notice_list is 'Recipients of a notice with read counts; rows for stores are inserted by store_select_gen';

create table erp_notice_rich (
    n_idx     text,  -- ref erp_notice or erp_notice_board
    gubun     text,  -- 'NOTICE' or 'BOARD'
    rich      text,
    rich_text text  -- whole RTF document
);
create index on erp_notice_rich (n_idx, gubun);
comment on table erp_notice_rich is 'Formatted text of a notice or customer notice';

create table erp_notice_add_file (
    notice_idx       text,  -- ref erp_notice or erp_notice_board
    seq_no           integer,  -- 2 to 6
    add_filename     text,  -- name shown
    add_fullfilename text  -- name on the file server
);
create index on erp_notice_add_file (notice_idx, seq_no);
comment on table erp_notice_add_file is 'Second to sixth attachment of a notice';

create table erp_notice_temp (
    notice_idx text
);
comment on table erp_notice_temp is 'Work table of the notice delivery; the program only empties it';

create table erp_notice_board (
    board_idx        text,  -- row key; a notice sent to customers keeps its notice key
    title            text,
    note             text,
    base_board_idx   text,  -- post of the thread; own key for a post
    reply_board_idx  text,  -- post or comment answered
    reply_depth      integer,  -- 0 for a post
    seq              integer,  -- order in the thread
    write_type       text,  -- '1' post, '2' comment
    writer_type      text,  -- '1' user, '2' member, '3' guest
    writer_cd        text,  -- writer: us_idx, cust_id or store key
    franchise_idx    text,  -- ref ecm_franchise
    brand_idx        text,  -- ref ecm_brand
    add_filename     text,  -- attachment, name shown
    add_fullfilename text,  -- attachment, name on the file server
    reg_date         timestamp default localtimestamp(0),
    update_date      timestamp,
    use_yn           text default 'Y',  -- 'Y' in use
    delete_yn        text default 'N',  -- 'Y' deleted
    primary key (board_idx)
);
create index on erp_notice_board (franchise_idx, reg_date);
create index on erp_notice_board (base_board_idx, seq);
comment on table erp_notice_board is 'Customer notices and their comments; inserted by proc_notice_board';

create table erp_cust_voice (
    voice_idx        text,
    title            text,
    note             text,
    base_voice_idx   text,  -- post of the thread; own key for a post
    reply_voice_idx  text,  -- post or comment answered
    reply_depth      integer,  -- 0 for a post
    seq              integer,  -- order in the thread
    write_type       text,  -- '1' post, '2' comment
    writer_type      text,  -- '1' user, '2' member, '3' guest
    writer_cd        text,  -- writer: us_idx, cust_id or store key
    franchise_idx    text,  -- ref ecm_franchise
    brand_idx        text,  -- ref ecm_brand
    add_filename     text,  -- attachment, name shown
    add_fullfilename text,  -- attachment, name on the file server
    reg_date         timestamp default localtimestamp(0),
    update_date      timestamp,
    use_yn           text default 'Y',  -- 'Y' in use
    delete_yn        text default 'N',  -- 'Y' deleted
    primary key (voice_idx)
);
create index on erp_cust_voice (franchise_idx, reg_date);
create index on erp_cust_voice (base_voice_idx, seq);
comment on table erp_cust_voice is 'Customer voice: posts of customers and comments; inserted by proc_cust_voice and the smartphone service';

create table erp_story_board (
    board_idx         text,
    title             text,
    note              text,
    base_board_idx    text,  -- post of the thread; own key for a post
    reply_board_idx   text,  -- post or comment answered
    reply_depth       integer,  -- 0 for a post
    seq               integer,  -- order in the thread
    write_type        text,  -- '1' post, '2' comment
    writer_type       text,  -- '1' user, '2' member, '3' guest
    writer_cd         text,  -- writer: us_idx, cust_id or store key
    franchise_idx     text,  -- ref ecm_franchise
    brand_idx         text,  -- ref ecm_brand
    add_filename      text,  -- attachment, name shown
    add_fullfilename  text,  -- attachment, name on the file server
    add_filename2     text,  -- second attachment, name shown
    add_fullfilename2 text,  -- second attachment, name on the file server
    cust_nm           text,
    cust_pw           text,  -- hash of a guest's password
    reg_date          timestamp default localtimestamp(0),
    update_date       timestamp,
    use_yn            text default 'Y',  -- 'Y' in use
    delete_yn         text default 'N',  -- 'Y' deleted
    primary key (board_idx)
);
create index on erp_story_board (franchise_idx, reg_date);
create index on erp_story_board (base_board_idx, seq);
comment on table erp_story_board is 'Event posts and their comments; inserted by proc_story_board and proc_story_board2';

create table erp_point_board_head (
    epbh_idx          text,
    story_board_idx   text,  -- key of the post in erp_story_board
    form_type         text,  -- event kind: 'VOICE' customer voice, 'STORY' event board, 'JOIN' new member, 'LOGIN' login
    start_date        date,  -- first day
    end_date          date,  -- last day
    event_type        text,  -- ref erp_point_board_config epbc_code
    event_point_use   text,  -- 'Y' points given, 'N' not
    event_point_value numeric,  -- points, whole number
    event_close_yn    text,  -- 'N' open, otherwise closed; 'N' at insert
    event_limit       integer,  -- limit count, whole number
    primary key (epbh_idx)
);
create index on erp_point_board_head (story_board_idx);
comment on table erp_point_board_head is 'Event data of an event post';

create table erp_opinion_board (
    opinion_idx        text,
    title              text,
    note               text,
    base_opinion_idx   text,  -- post of the thread; own key for a post
    reply_opinion_idx  text,  -- post or comment answered
    reply_depth        integer,  -- 0 for a post
    seq                integer,  -- order in the thread
    opinion_type       text,  -- ref erp_opinion_type; max 40
    write_type         text,  -- '1' post, '2' comment
    writer_type        text,  -- '1' user, '2' member, '3' guest
    writer_cd          text,  -- writer: us_idx, cust_id or store key
    franchise_idx      text,  -- ref ecm_franchise
    brand_idx          text,  -- ref ecm_brand
    add_filename_1     text,  -- attachment, name shown
    add_fullfilename_1 text,  -- attachment, name on the file server
    reg_date           timestamp default localtimestamp(0),
    update_date        timestamp,
    use_yn             text default 'Y',  -- 'Y' in use
    delete_yn          text default 'N',  -- 'Y' deleted
    primary key (opinion_idx)
);
create index on erp_opinion_board (franchise_idx, reg_date);
create index on erp_opinion_board (base_opinion_idx, seq);
comment on table erp_opinion_board is 'Opinions of stores and comments; inserted by proc_opinion_board and the stores'' terminals';

create table erp_as_board (
    as_idx             text,
    title              text,
    note               text,
    base_as_idx        text,  -- post of the thread; own key for a post
    reply_as_idx       text,  -- post or comment answered
    reply_depth        integer,  -- 0 for a post
    seq                integer,  -- order in the thread
    as_type            text,  -- ref erp_afterservice_type; max 40
    as_detail_type     text,  -- max 40
    as_status          text,
    write_type         text,  -- '1' post, '2' comment
    writer_type        text,  -- '1' user, '2' member, '3' guest
    writer_cd          text,  -- writer: us_idx, cust_id or store key
    franchise_idx      text,  -- ref ecm_franchise
    brand_idx          text,  -- ref ecm_brand
    add_filename_1     text,  -- attachment, name shown
    add_fullfilename_1 text,  -- attachment, name on the file server
    reg_date           timestamp default localtimestamp(0),
    update_date        timestamp,
    use_yn             text default 'Y',  -- 'Y' in use
    delete_yn          text default 'N',  -- 'Y' deleted
    primary key (as_idx)
);
create index on erp_as_board (franchise_idx, reg_date);
create index on erp_as_board (base_as_idx, seq);
comment on table erp_as_board is 'Store messages to head office and comments; inserted by proc_as_board and the stores'' terminals';

create table erp_opinion_type (
    opinion_type      text,  -- assigned by the database on insert, zero-padded to sort as text; max 40
    opinion_type_name text,  -- max 40
    use_yn            text,  -- 'Y' in use
    primary key (opinion_type)
);
comment on table erp_opinion_type is 'Kinds of opinions';

create table erp_afterservice_type (
    as_type      text,  -- assigned by the database on insert, zero-padded; max 40
    as_type_name text,  -- max 40
    use_yn       text,  -- 'Y' in use
    primary key (as_type)
);
comment on table erp_afterservice_type is 'Kinds of store messages';

create table erp_afterservice_detail_type (
    as_detail_type      text,  -- assigned by the database on insert, zero-padded; max 40
    as_type             text,  -- ref erp_afterservice_type; may be empty
    as_detail_type_name text,  -- max 40
    use_yn              text,  -- 'Y' in use
    primary key (as_detail_type)
);
create index on erp_afterservice_detail_type (as_type);
comment on table erp_afterservice_detail_type is 'Detail kinds of store messages';

create table erp_survey (
    survey_idx         text,
    si_franchise_idx   text,  -- ref ecm_franchise
    si_title           text,  -- max 200
    si_create_date     timestamp,
    si_user_idx        text,  -- ref erp_user
    si_done            text,  -- 'N' running, 'Y' finished
    si_item_count      integer,
    question_count     integer,  -- number of target stores
    answer_count       integer default 0,  -- number of answers
    editable_yn        text,
    si_store_or_user   text,  -- asked: '1' stores, '2' members, '3' both
    add_filename       text,  -- attachment, name shown
    add_fullfilename   text,  -- attachment, name on the file server
    push_store_or_user text,  -- notified: '0' nobody, '1' stores, '2' members, '3' both
    si_use_yn          text,
    primary key (survey_idx)
);
create index on erp_survey (si_franchise_idx, si_create_date);
comment on table erp_survey is 'Surveys';

create table erp_survey_item_master (
    sim_idx       text,
    survey_idx    text,  -- ref erp_survey
    m_seq         integer,
    m_title       text,  -- max 200
    m_select_type integer,  -- 1 one choice, 2 several, 3 free text, 4 drop-down
    m_item_count  integer,
    primary key (sim_idx)
);
create index on erp_survey_item_master (survey_idx, m_seq);
comment on table erp_survey_item_master is 'Questions of a survey';

create table erp_survey_item_detail (
    sid_idx        text,
    d_sim_idx      text,  -- ref erp_survey_item_master
    d_seq          integer,
    d_note         text,  -- max 200
    d_answer_count integer,  -- not used
    primary key (sid_idx)
);
create index on erp_survey_item_detail (d_sim_idx, d_seq);
comment on table erp_survey_item_detail is 'Answer choices of a question';

create table erp_survey_store (
    survey_store_idx text,
    ss_store_idx     text,  -- ref ecm_store_info
    ss_done          text,
    ss_survey_idx    text,  -- ref erp_survey
    ss_user_idx      text,
    ss_write_date    timestamp,
    primary key (survey_store_idx)
);
create index on erp_survey_store (ss_survey_idx);
create index on erp_survey_store (ss_store_idx);
comment on table erp_survey_store is 'Stores a survey is addressed to';

create table erp_survey_store_ans (
    survey_store_ans_idx text,
    survey_store_idx     text,  -- ref erp_survey_store
    sim_idx              text,  -- ref erp_survey_item_master
    sid_idx              text,  -- answer choice, or the free text itself
    primary key (survey_store_ans_idx)
);
create index on erp_survey_store_ans (survey_store_idx);
comment on table erp_survey_store_ans is 'Answers of a store';

create table erp_survey_cust (
    survey_cust_idx text,
    ss_store_idx    text,  -- ref ecm_store_info
    ss_done         text,  -- 'Y' answered
    ss_survey_idx   text,  -- ref erp_survey
    ss_user_idx     text,  -- member (cust_id of ms_master)
    ss_write_date   timestamp,
    primary key (survey_cust_idx)
);
create index on erp_survey_cust (ss_survey_idx);
comment on table erp_survey_cust is 'Members who answered a survey; written by the smartphone service';

create table erp_survey_cust_ans (
    survey_cust_ans_idx text,
    survey_cust_idx     text,  -- ref erp_survey_cust
    sim_idx             text,  -- ref erp_survey_item_master
    sid_idx             text,  -- answer choice, or the free text itself
    primary key (survey_cust_ans_idx)
);
create index on erp_survey_cust_ans (survey_cust_idx);
comment on table erp_survey_cust_ans is 'Answers of a member; written by the smartphone service';

create table erp_survey_item_master_temp (
    groupidx      text,  -- key of one use of the editor
    sim_idx       text,
    survey_idx    text,  -- ref erp_survey
    m_seq         integer,
    m_title       text,  -- max 200
    m_select_type integer,  -- 1 one choice, 2 several, 3 free text, 4 drop-down
    m_item_count  integer
);
create index on erp_survey_item_master_temp (groupidx, sim_idx);
comment on table erp_survey_item_master_temp is 'Work table: questions of a survey while it is edited';

create table erp_survey_item_detail_temp (
    groupidx  text,  -- key of one use of the editor
    sid_idx   text,
    d_sim_idx text,  -- ref erp_survey_item_master
    d_seq     integer,
    d_note    text  -- max 200
);
create index on erp_survey_item_detail_temp (groupidx, d_sim_idx);
comment on table erp_survey_item_detail_temp is 'Work table: answer choices of a survey while it is edited';

create table erp_survey_store_temp (
    groupidx         text,  -- key of one use of the editor
    ss_store_idx     text,  -- ref ecm_store_info
    survey_store_idx text,
    ss_selected      integer  -- 1 ticked, 0 not
);
create index on erp_survey_store_temp (groupidx, ss_store_idx);
comment on table erp_survey_store_temp is 'Work table: stores of a survey while it is edited';

create table demo_anaysisforprod (
    store_idx      text,  -- ref ecm_store_info
    sal_date       date,
    prod_cd        text,  -- POS goods; ref pi_master
    sal_qty        numeric,
    occupancy_rate numeric,
    margin         numeric,
    grade          text  -- A, B, C, D
);
create index on demo_anaysisforprod (store_idx, sal_date);
comment on table demo_anaysisforprod is 'Figures of the demonstration analysis; entered by the maker';
