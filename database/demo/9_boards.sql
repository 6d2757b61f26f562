-- What people write to each other: notices, boards, surveys.

-- Codes that only the boards use.
insert into erp_opinion_type (opinion_type, opinion_type_name, use_yn) values
    ('001', '메뉴 제안', 'Y'), ('002', '운영 개선', 'Y'), ('003', '기타', 'N');
insert into erp_afterservice_type (as_type, as_type_name, use_yn) values ('001', '시설', 'Y'), ('002', 'POS', 'Y');
insert into erp_afterservice_detail_type (as_detail_type, as_type, as_detail_type_name, use_yn) values
    ('001', '001', '냉장고', 'Y'), ('002', '001', '에어컨', 'Y'), ('003', '002', '프린터', 'Y');

create temp table note (n integer, back integer, kind text, urgency text, title text, body text);
insert into note values
    (1, 20, '1', '1', '가을 신메뉴 교육 안내', '다음 주 화요일 오후 3시, 본사 교육장에서 진행합니다.'),
    (2, 12, '1', '1', '원산지 표시판 교체', '새 표시판을 다음 배송에 함께 보냅니다.'),
    (3, 5, '1', '2', '냉장 차량 지연', '오늘 새벽 배송이 한 시간 늦어집니다.'), (4, 2, '1', '1', '연말 영업시간 조사', '회신 부탁드립니다.'),
    (5, 1, '2', '1', '간판 조명 수리 요청', '왼쪽 조명이 꺼져 있습니다.');
insert into erp_notice
    (notice_idx, reg_type, reg_kind, title, note, franchise_or_store_idx, franchise_or_store, write_user,
     base_notice_idx, seq, write_type, regdate, updatedate)
select idx, note.kind, urgency, title, body, case note.kind when '1' then franchise_idx else owner end, note.kind,
       us_idx, idx, 1, '1', today - back + time '09:30', today - back + time '09:30'
from note join login on login.code = case note.kind when '1' then 'HEAD' else 'STORE1' end
join franchise on franchise.no = login.franchise, chain
cross join lateral (select pg_temp.idx('I', today - back, 97000 + n) as idx) i;
-- A reply to the request.
insert into erp_notice
    (notice_idx, reg_type, reg_kind, title, note, franchise_or_store_idx, franchise_or_store, write_user,
     base_notice_idx, seq, write_type, regdate, updatedate)
select pg_temp.idx('I', today, 97006), '2', '1', '간판 조명 수리 요청', '내일 오전에 기사님이 방문합니다.', franchise_idx, '1', us_idx,
       pg_temp.idx('I', today - 1, 97005), 2, '2', today + time '08:50', today + time '08:50'
from login join franchise on franchise.no = login.franchise, chain where code = 'HEAD';
-- Every notice shows in the list of its writer and of those it is for. Only the first store has read the urgent
-- one, and so may order.
insert into erp_notice_list
    (notice_list_idx, notice_idx, from_franchise_or_store_idx, to_franchise_or_store_idx, franchise_or_store,
     read_count)
select pg_temp.idx('I', date '2024-01-02', 80000 + row_number() over (order by notice_idx, reader)), notice_idx,
       case reader when franchise_or_store_idx then head.franchise_idx else franchise_or_store_idx end, reader, side,
       (side = '1' or reader = franchise_or_store_idx or regdate < today - 10
        or (reg_kind = '2' and reader = 'I24010200001'))::integer
from erp_notice, chain, (select franchise_idx from franchise where no = 1) head
cross join lateral (select head.franchise_idx as reader, '1' as side
                    union all
                    select store_idx, '2'
                    from shop where no <= 8 and closed is null and (reg_type = '1' or no = 1)) r;

-- One thread on each board, with an answer.
create temp table thread as
select n, today - 6 + n as day, pg_temp.idx('I', today - 6, 98000 + n) as idx,
       pg_temp.idx('I', today - 6, 98000) as base, franchise_idx, brand_idx, head.us_idx as head,
       store.owner as store, 'b1u1' as member
from chain, generate_series(0, 1) n, franchise, brand, login head, login store
where franchise.no = 1 and brand.no = 1 and head.code = 'HEAD' and store.code = 'STORE1';
insert into erp_notice_board
    (board_idx, title, note, base_board_idx, reply_board_idx, reply_depth, seq, write_type, writer_type, writer_cd,
     franchise_idx, brand_idx, reg_date)
select idx, case n when 0 then '겨울 한상 출시' end, case n when 0 then '따뜻한 국물 한상을 만나 보세요.' else '기대됩니다!' end, base,
       case n when 1 then base end, n, n, (n + 1)::text, (n + 1)::text, case n when 0 then head else member end,
       franchise_idx, brand_idx, day + time '10:00'
from thread;
insert into erp_cust_voice
    (voice_idx, title, note, base_voice_idx, reply_voice_idx, reply_depth, seq, write_type, writer_type, writer_cd,
     franchise_idx, brand_idx, reg_date)
select idx, case n when 0 then '친절한 응대 감사합니다' end,
       case n when 0 then '강남점 직원분이 아주 친절하셨습니다.' else '소중한 말씀 감사합니다.' end, base, case n when 1 then base end, n, n,
       (n + 1)::text, (2 - n)::text, case n when 0 then member else head end, franchise_idx, brand_idx,
       day + time '13:00'
from thread;
insert into erp_opinion_board
    (opinion_idx, title, note, base_opinion_idx, reply_opinion_idx, reply_depth, seq, opinion_type, write_type,
     writer_type, writer_cd, franchise_idx, reg_date)
select idx, case n when 0 then '어린이 메뉴가 필요합니다' end, case n when 0 then '주말에 찾는 손님이 많습니다.' else '검토하겠습니다.' end, base,
       case n when 1 then base end, n, n, '001', (n + 1)::text, '1', case n when 0 then store else head end,
       franchise_idx, day + time '15:00'
from thread;
insert into erp_as_board
    (as_idx, title, note, base_as_idx, reply_as_idx, reply_depth, seq, as_type, as_detail_type, as_status,
     write_type, writer_type, writer_cd, franchise_idx, reg_date)
select idx, case n when 0 then '주방 프린터 고장' end, case n when 0 then '주문서가 중간에 잘립니다.' else '교체품을 보냈습니다.' end, base,
       case n when 1 then base end, n, n, '002', '003', '1', (n + 1)::text, '1',
       case n when 0 then store else head end, franchise_idx, day + time '16:00'
from thread;
insert into erp_story_board
    (board_idx, title, note, base_board_idx, reply_board_idx, reply_depth, seq, write_type, writer_type, writer_cd,
     franchise_idx, brand_idx, cust_nm, reg_date)
select idx, case n when 0 then '사진 후기 이벤트' end, case n when 0 then '사진을 올리면 포인트를 드립니다.' else '참여합니다' end, base,
       case n when 1 then base end, n, n, (n + 1)::text, case n when 0 then '1' else '3' end,
       case n when 0 then head end, franchise_idx, brand_idx, case n when 1 then '김손님' end, day + time '11:00'
from thread;
insert into erp_point_board_head
    (epbh_idx, story_board_idx, form_type, start_date, end_date, event_type, event_point_use, event_point_value,
     event_close_yn, event_limit)
select idx, idx, 'STORY', day, day + 30, 'S01', 'Y', 500, 'N', 1 from thread where n = 0;

-- A survey that half of the stores have answered, and one that nobody has.
create temp table survey as
select s.n, pg_temp.idx('I', today - 8 + s.n, 99000 + s.n) as idx, today - 8 + s.n as day, title, franchise_idx,
       us_idx
from chain, franchise, login, (values (1, '신메뉴 만족도'), (2, '연말 영업시간')) s (n, title)
where franchise.no = 1 and login.code = 'HEAD';
create temp table question (n integer, kind integer, title text, answers text[]);
insert into question values
    (1, 1, '새 메뉴의 반응은 어떻습니까?', '{좋음,보통,나쁨}'), (2, 2, '보완할 점을 모두 고르십시오.', '{맛,양,가격,조리시간}'),
    (3, 3, '하고 싶은 말씀', '{의견}');
create temp table asked as
select survey.idx as survey, survey.n, store_idx, no as shop,
       concat(left(survey.idx, 7), 40000 + survey.n * 100 + no) as idx, survey.n = 1 and no % 2 = 0 as done, day
from survey, shop where no <= 8 and closed is null;
insert into erp_survey
    (survey_idx, si_franchise_idx, si_title, si_create_date, si_user_idx, si_done, si_item_count, question_count,
     answer_count, editable_yn, si_store_or_user, push_store_or_user, si_use_yn)
select idx, franchise_idx, title, day, us_idx, 'N', 3, (select count(*) from asked where asked.survey = survey.idx),
       (select count(*) from asked where asked.survey = survey.idx and done), case n when 1 then 'N' else 'Y' end, '1', '1', 'Y'
from survey;
insert into erp_survey_item_master (sim_idx, survey_idx, m_seq, m_title, m_select_type, m_item_count)
select concat(left(idx, 7), 50000 + s.n * 10 + q.n), idx, q.n, q.title, kind, cardinality(answers)
from survey s, question q;
insert into erp_survey_item_detail (sid_idx, d_sim_idx, d_seq, d_note)
select concat(left(sim_idx, 7), right(sim_idx, 5)::integer * 10 % 100000 + place), sim_idx, place, answer
from erp_survey_item_master join question on n = m_seq
cross join lateral unnest(answers) with ordinality a (answer, place);
insert into erp_survey_store (survey_store_idx, ss_store_idx, ss_done, ss_survey_idx, ss_user_idx, ss_write_date)
select asked.idx, store_idx, case when done then 'Y' else 'N' end, survey, case when done then us_idx end,
       case when done then day + 1 + time '17:00' end
from asked join login on owner = store_idx and kind = '2';
insert into erp_survey_store_ans (survey_store_ans_idx, survey_store_idx, sim_idx, sid_idx)
select concat(left(asked.idx, 7), 60000 + shop * 10 + m_seq), asked.idx, sim_idx,
       case m_select_type when 3 then '재료 손질 시간이 깁니다.' else (select min(sid_idx)
                                                             from erp_survey_item_detail
                                                             where d_sim_idx = sim_idx and d_seq = 1 + shop % 3) end
from asked join erp_survey_item_master on survey_idx = survey where done;

-- Texts that head office shows to its stores.
insert into erp_message_master (franchise_idx, msg_code, fran_or_store, note_text, max_count, use_yn)
select franchise_idx, code, side, title, 200, 'Y'
from franchise, (values ('001', 'F', '발주 화면 안내'), ('002', 'S', '매장 인사말')) m (code, side, title) where no = 1;
insert into erp_message_list (franchise_idx, msg_code, fran_store_idx, fran_or_store, msg_text, use_yn)
select franchise_idx, '001', franchise_idx, 'F', '주문은 오후 3시까지 부탁드립니다.', 'Y' from franchise where no = 1;
insert into erp_youngsu_text (youngsu_idx, youngsu_text, user_id, create_date)
select pg_temp.idx('I', date '2024-01-02', 44001), '감사합니다,또 찾아 주십시오', us_idx, today - 80
from login, chain where code = 'HEAD';
insert into erp_youngsu_list (youngsu_idx, fran_or_store_idx)
select pg_temp.idx('I', date '2024-01-02', 44001), franchise_idx from franchise where no = 1;
insert into erp_schedule
    (schedule_idx, schedule_title, schedule_note, schedule_type, franchise_idx, notify_date, schedule_state,
     brand_idx, create_date, create_user, modify_date, modify_user)
select pg_temp.idx('I', date '2024-01-02', 44100 + n), title, null, 1, franchise_idx, today + ahead + time '06:00',
       state, brand_idx, today - 12, us_idx, today - 12, us_idx
from franchise, brand, login, chain,
     (values (1, '겨울 메뉴 가격', 3, 'READY'), (2, '가을 메뉴 종료', -10, 'DONE')) s (n, title, ahead, state)
where franchise.no = 1 and brand.no = 1 and login.code = 'HEAD';
insert into erp_schedule_type1_store (schedule_type1_sidx, schedule_idx, store_idx)
select pg_temp.idx('I', date '2024-01-02', 45000 + row_number() over (order by schedule_idx, no)), schedule_idx, store_idx
from erp_schedule, shop where brand = 1 and closed is null;
insert into erp_schedule_type1_goods (schedule_type1_gidx, schedule_idx, prod_cd)
select pg_temp.idx('I', date '2024-01-02', 46000 + row_number() over (order by schedule_idx, prod_cd)), schedule_idx,
       prod_cd
from erp_schedule, goods_code where brand = 1 and place < 4;
insert into directory.edm_login
    (login_idx, employee_idx, login_date, logout_date, login_type, app_version, computer_name, ip_address)
select pg_temp.idx('L', today - back, 90000 + login.no), us_idx, today - back + time '09:10',
       today - back + time '18:20', '3', '1.0.0', 'OFFICE' || login.no, '192.0.2.' || login.no % 250
from login, chain, generate_series(1, 5) back where used = 'Y' and login.no < 110;
