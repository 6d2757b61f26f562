-- The five boards: posts with their comments.

-- All of them under the same names. `new_title` shows how deep a comment stands.
create view board_entry as
select e.*,
       case when write_type = '1' and reply_depth > 0 then concat(repeat(' ', reply_depth * 2), '→ ', note)
            when write_type = '1' then title
            when reply_depth > 1 then concat(repeat(' ', (reply_depth - 1) * 4), '→ ', note)
            else note
       end as new_title,
       case when writer_type = '1' then (select us_name from directory.erp_user where us_idx = writer_cd)
            when writer_type = '2' then member_name(franchise_idx, writer_cd)
            when writer_type = '3' and board = 'erp_story_board' then cust_nm
            else 'NO NAME'
       end as writer_nm
from (select text 'erp_story_board' as board, board_idx as idx, base_board_idx as base_idx, add_filename,
             add_fullfilename, cust_nm, title, note, reply_depth, seq, write_type, writer_type, writer_cd,
             franchise_idx, brand_idx, reg_date, delete_yn
      from erp_story_board
      union all
      select 'erp_notice_board', board_idx, base_board_idx, add_filename, add_fullfilename, null,
             title, note, reply_depth, seq, write_type, writer_type, writer_cd, franchise_idx, brand_idx, reg_date,
             delete_yn
      from erp_notice_board
      union all
      select 'erp_cust_voice', voice_idx, base_voice_idx, add_filename, add_fullfilename, null,
             title, note, reply_depth, seq, write_type, writer_type, writer_cd, franchise_idx, brand_idx, reg_date,
             delete_yn
      from erp_cust_voice
      union all
      select 'erp_opinion_board', opinion_idx, base_opinion_idx, add_filename_1, add_fullfilename_1, null,
             title, note, reply_depth, seq, write_type, writer_type, writer_cd, franchise_idx, brand_idx, reg_date,
             delete_yn
      from erp_opinion_board
      union all
      select 'erp_as_board', as_idx, base_as_idx, add_filename_1, add_fullfilename_1, null,
             title, note, reply_depth, seq, write_type, writer_type, writer_cd, franchise_idx, brand_idx, reg_date,
             delete_yn
      from erp_as_board) e
where delete_yn = 'N';

-- The posts of a board on which stores write, as far as the login may meet them and the filters ask for them.
-- `stores` is an array; programs up to 1.4 name a single one.
create function find_store_posts(on_board text, franchise text, login text, brand text, stores text, words text,
                                 first_day date, last_day date) returns setof board_entry language sql stable
begin atomic
    select * from board_entry
    where board = on_board and write_type = '1' and franchise_idx = franchise
      and (brand_idx = brand or brand is null) and (writer_cd = any(case when stores ^@ '{' then stores::text[] else array[stores] end) or stores is null)
      and (writer_cd in (select hidden_stores(login))) is not true
      and has_plain_text(note, words) and in_period(reg_date, first_day, last_day);
end;

-- Enters a post or a comment; `word` is the one in the names of the board's keys, `further` has the columns that
-- differ between the boards. A comment comes to stand directly below what it answers: that place is looked up
-- here, as the one which the caller saw may have moved. The code '1' is success; with any other nothing is written.
create function add_board_entry(
    board regclass, word text, sequence text, work text, inout idx text, title text, note text, post text,
    answered text, depth integer, write_type text, writer_type text, writer text, franchise text, brand text,
    delete_yn text, further jsonb, out code text, out message text)
language plpgsql set search_path from current as $$
declare
    key_column constant text := word || '_idx';
    place integer := 0;
begin
    if work is distinct from '1' then
        select '-5', '작업구분 오류.' into code, message;
        return;
    end if;
    idx := coalesce(nullif(idx, ''), sql_get_seq('I', sequence, 5));
    if write_type = '1' then
        select idx, null, 0 into post, answered, depth;
    else
        answered := coalesce(nullif(answered, ''), post);
        depth := coalesce(depth, 0) + 1;
        perform lock_owner(concat(board, post));
        execute format($find$select coalesce(seq, 0) + 1 from %1$s
                             where %2$I = $1 and %3$I = $2 and franchise_idx = $3
                               and exists (select from %1$s where %2$I = $2 and delete_yn = 'N')$find$,
                       board, key_column, 'base_' || key_column)
        into place using answered, post, franchise;
        if place is null then
            select '-2', '원본 글이 존재하지 않습니다.' into code, message;
            return;
        end if;
        execute format('update %s set seq = seq + 1 where %I = $1 and seq >= $2', board, 'base_' || key_column)
        using post, place;
    end if;
    execute format('insert into %1$s select * from jsonb_populate_record(null::%1$s, $1)', board)
    using (select jsonb_object_agg(key, value)
           from jsonb_each(further || jsonb_build_object(
               key_column, idx, 'base_' || key_column, post, 'reply_' || key_column, answered, 'title', title,
               'note', note, 'reply_depth', depth, 'seq', place, 'write_type', write_type,
               'writer_type', writer_type, 'writer_cd', writer, 'franchise_idx', franchise, 'brand_idx', brand,
               'reg_date', sysdate(), 'use_yn', 'Y', 'delete_yn', coalesce(nullif(delete_yn, ''), 'N')))
           where value <> '""');
    code := '1';
exception when unique_violation then
    select '-1', '이미 등록된 글입니다.' into code, message;
end $$;

-- What the program, the tills and the customers' services call.

create procedure proc_notice_board(
    work_gubun_in text, inout board_idx_in text, title_in text, note_in text, base_board_idx_in text,
    reply_board_idx_in text, reply_depth_in integer, seq_in integer, write_type_in text, writer_type_in text,
    writer_cd_in text, franchise_idx_in text, brand_idx_in text, add_filename_in text, add_fullfilename_in text,
    delete_yn_in text, out rtn_code_out text, out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_notice_board', 'board', 'NOTICEBOARD', work_gubun_in, board_idx_in, title_in, note_in, base_board_idx_in,
    reply_board_idx_in, reply_depth_in, write_type_in, writer_type_in, writer_cd_in, franchise_idx_in, brand_idx_in,
    delete_yn_in,
    jsonb_build_object('add_filename', add_filename_in, 'add_fullfilename', add_fullfilename_in))
$$;

create procedure proc_cust_voice(
    work_gubun_in text, inout voice_idx_in text, title_in text, note_in text, base_voice_idx_in text,
    reply_voice_idx_in text, reply_depth_in integer, seq_in integer, write_type_in text, writer_type_in text,
    writer_cd_in text, franchise_idx_in text, brand_idx_in text, add_filename_in text, add_fullfilename_in text,
    delete_yn_in text, out rtn_code_out text, out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_cust_voice', 'voice', 'CUSTVOICE', work_gubun_in, voice_idx_in, title_in, note_in, base_voice_idx_in,
    reply_voice_idx_in, reply_depth_in, write_type_in, writer_type_in, writer_cd_in, franchise_idx_in, brand_idx_in,
    delete_yn_in,
    jsonb_build_object('add_filename', add_filename_in, 'add_fullfilename', add_fullfilename_in))
$$;

create procedure proc_story_board(
    work_gubun_in text, inout board_idx_in text, title_in text, note_in text, base_board_idx_in text,
    reply_board_idx_in text, reply_depth_in integer, seq_in integer, write_type_in text, writer_type_in text,
    writer_cd_in text, franchise_idx_in text, brand_idx_in text, add_filename_in text, add_fullfilename_in text,
    delete_yn_in text, cust_nm_in text, cust_pw_in text, out rtn_code_out text, out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_story_board', 'board', 'STORYBOARD', work_gubun_in, board_idx_in, title_in, note_in, base_board_idx_in,
    reply_board_idx_in, reply_depth_in, write_type_in, writer_type_in, writer_cd_in, franchise_idx_in, brand_idx_in,
    delete_yn_in,
    jsonb_build_object('add_filename', add_filename_in, 'add_fullfilename', add_fullfilename_in,
    'cust_nm', cust_nm_in, 'cust_pw', directory.password_hash(nullif(cust_pw_in, ''))))
$$;

create procedure proc_story_board2(
    work_gubun_in text, inout board_idx_in text, title_in text, note_in text, base_board_idx_in text,
    reply_board_idx_in text, reply_depth_in integer, seq_in integer, write_type_in text, writer_type_in text,
    writer_cd_in text, franchise_idx_in text, brand_idx_in text, add_filename_in text, add_fullfilename_in text,
    add_filename2_in text, add_fullfilename2_in text, delete_yn_in text, cust_nm_in text, cust_pw_in text,
    out rtn_code_out text, out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_story_board', 'board', 'STORYBOARD', work_gubun_in, board_idx_in, title_in, note_in, base_board_idx_in,
    reply_board_idx_in, reply_depth_in, write_type_in, writer_type_in, writer_cd_in, franchise_idx_in, brand_idx_in,
    delete_yn_in,
    jsonb_build_object('add_filename', add_filename_in, 'add_fullfilename', add_fullfilename_in,
    'add_filename2', add_filename2_in, 'add_fullfilename2', add_fullfilename2_in, 'cust_nm', cust_nm_in,
    'cust_pw', directory.password_hash(nullif(cust_pw_in, ''))))
$$;

create procedure proc_opinion_board(
    work_gubun_in text, inout opinion_idx_in text, title_in text, note_in text, base_opinion_idx_in text,
    reply_opinion_idx_in text, reply_depth_in integer, seq_in integer, opinion_type_in text, write_type_in text,
    writer_type_in text, writer_cd_in text, franchise_idx_in text, brand_idx_in text, add_filename_1_in text,
    add_fullfilename_1_in text, delete_yn_in text, out rtn_code_out text, out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_opinion_board', 'opinion', 'OPINIONBOARD', work_gubun_in, opinion_idx_in, title_in, note_in,
    base_opinion_idx_in, reply_opinion_idx_in, reply_depth_in, write_type_in, writer_type_in, writer_cd_in,
    franchise_idx_in, brand_idx_in, delete_yn_in,
    jsonb_build_object('opinion_type', opinion_type_in, 'add_filename_1', add_filename_1_in,
    'add_fullfilename_1', add_fullfilename_1_in))
$$;

create procedure proc_as_board(
    work_gubun_in text, inout as_idx_in text, title_in text, note_in text, base_as_idx_in text,
    reply_as_idx_in text, reply_depth_in integer, seq_in integer, as_type_in text, as_detail_type_in text,
    as_status_in text, write_type_in text, writer_type_in text, writer_cd_in text, franchise_idx_in text,
    brand_idx_in text, add_filename_1_in text, add_fullfilename_1_in text, delete_yn_in text, out rtn_code_out text,
    out rtn_value_out text)
language sql set search_path from current as $$
select * from add_board_entry(
    'erp_as_board', 'as', 'ASBOARD', work_gubun_in, as_idx_in, title_in, note_in, base_as_idx_in, reply_as_idx_in,
    reply_depth_in, write_type_in, writer_type_in, writer_cd_in, franchise_idx_in, brand_idx_in, delete_yn_in,
    jsonb_build_object('as_type', as_type_in, 'as_detail_type', as_detail_type_in, 'as_status', as_status_in,
    'add_filename_1', add_filename_1_in, 'add_fullfilename_1', add_fullfilename_1_in))
$$;
