-- More of what people write to each other, and the maker's service desk.

create temp table board_head as
select franchise_idx, us_idx as head, today from login join franchise on franchise.no = login.franchise, chain
where code = 'HEAD';

-- Opinions and inquiries of stores, the latter in every state.
create temp table store_post as
select pg_temp.idx('I', today - back, 98100 + n) as idx, today - back + time '14:20' as written, p.*, store_idx,
       brand_idx, franchise_idx
from (values (1, 9, 1, '001', '점심 세트에 국을 고를 수 있으면 좋겠습니다.', '001', '001', '3', '주방 냉장고 온도가 내려가지 않습니다.'),
             (2, 4, 2, '002', '발주 마감을 한 시간 늦춰 주십시오.', '001', '002', '2', '홀 에어컨에서 물이 떨어집니다.'),
             (3, 2, 3, '001', '포장용 소스를 따로 찾는 손님이 많습니다.', '002', '003', '1', '영수증 글씨가 흐리게 나옵니다.'),
             (4, 1, 6, '002', '주말 배송을 늘려 주십시오.', '002', '003', '1', '주방 프린터 용지가 자주 걸립니다.'))
     p (n, back, no, opinion_type, opinion, as_type, detail, state, inquiry)
join shop using (no) join brand on brand.no = shop.brand, board_head;
insert into erp_opinion_board
    (opinion_idx, title, note, base_opinion_idx, reply_depth, seq, opinion_type, write_type, writer_type, writer_cd,
     franchise_idx, brand_idx, reg_date)
select idx, opinion, opinion, idx, 0, 0, opinion_type, '1', '1', store_idx, franchise_idx, brand_idx, written
from store_post;
insert into erp_as_board
    (as_idx, title, note, base_as_idx, reply_depth, seq, as_type, as_detail_type, as_status, write_type, writer_type,
     writer_cd, franchise_idx, brand_idx, reg_date)
select idx, inquiry, inquiry, idx, 0, 0, as_type, detail, state, '1', '1', store_idx, franchise_idx, brand_idx, written
from store_post;

-- A request that head office has not read yet, and a notice for stores and customers.
insert into erp_notice
    (notice_idx, reg_type, reg_kind, title, note, franchise_or_store_idx, franchise_or_store, write_user,
     base_notice_idx, seq, write_type, regdate)
select idx, '2', '1', '메뉴판 추가 요청', '새 메뉴판 열 부가 더 필요합니다.', owner, '2', us_idx, idx, 1, '1', today - 1 + time '18:10'
from login, board_head, pg_temp.idx('I', today - 1, 97101) idx where code = 'STORE3'
union all
select idx, '1', '1', '연휴 영업 안내', '연휴에도 모든 매장이 정상 영업합니다.', franchise_idx, '1', head, idx, 1, '1', today - 15 + time '10:00'
from board_head, pg_temp.idx('I', today - 15, 97102) idx;
insert into erp_notice_list
    (notice_list_idx, notice_idx, from_franchise_or_store_idx, to_franchise_or_store_idx, franchise_or_store,
     read_count)
select pg_temp.idx('I', date '2024-01-02', 81000 + row_number() over (order by notice, receiver)), *
from (select pg_temp.idx('I', today - 1, 97101), d.*
      from board_head, shop,
           lateral (values (store_idx, franchise_idx, '1', 0), (franchise_idx, store_idx, '2', 1)) d
      where no = 3
      union all
      select pg_temp.idx('I', today - 15, 97102), franchise_idx, franchise_idx, '1', 1 from board_head
      union all
      select pg_temp.idx('I', today - 15, 97102), franchise_idx, store_idx, '2', 1
      from board_head, shop where no <= 4) delivery (notice, sender, receiver, side, readings);
insert into erp_notice_board
    (board_idx, title, note, base_board_idx, reply_board_idx, reply_depth, seq, write_type, writer_type, writer_cd,
     franchise_idx, reg_date)
select post, '연휴 영업 안내', '연휴에도 모든 매장이 정상 영업합니다.', post, null, 0, 0, '1', '1', head, franchise_idx,
       today - 15 + time '10:00'
from board_head, pg_temp.idx('I', today - 15, 97102) post
union all
select pg_temp.idx('I', today - 14, 97103), '포장 문의', '포장도 되나요?', post, post, 1, 1, '2', '2', 'b1u1', franchise_idx,
       today - 14 + time '19:05'
from board_head, pg_temp.idx('I', today - 15, 97102) post;

-- An event that is over.
insert into erp_story_board
    (board_idx, title, note, base_board_idx, reply_depth, seq, write_type, writer_type, writer_cd, franchise_idx, reg_date)
select post, '신규회원 환영 이벤트', '가입하시면 1,000 포인트를 드립니다.', post, 0, 0, '1', '1', head, franchise_idx, today - 60
from board_head, pg_temp.idx('I', today - 60, 98110) post;
insert into erp_point_board_head
    (epbh_idx, story_board_idx, form_type, start_date, end_date, event_type, event_point_use, event_point_value,
     event_close_yn, event_limit)
select post, post, 'JOIN', today - 60, today - 30, 'S01', 'Y', 1000, 'Y', 1
from board_head, pg_temp.idx('I', today - 60, 98110) post;

-- A survey that members answered too, and a finished one; each has one question.
create temp table poll as
select p.*, concat(left(pg_temp.idx('I', today - back, 0), 7), 99) as stem, today - back as day, franchise_idx, head
from board_head, (values (20, '포장 용기 선호도', '3', 'N', '어느 용기가 좋습니까?', 4, '{종이,다회용,상관없음}'::text[]),
                     (45, '여름 유니폼', '1', 'Y', '색상을 골라 주십시오.', 1, '{남색,흰색,회색}'))
             p (back, title, audience, done, question, kind, answers);
insert into erp_survey
    (survey_idx, si_franchise_idx, si_title, si_create_date, si_user_idx, si_done, si_item_count, question_count,
     answer_count, editable_yn, si_store_or_user, push_store_or_user, si_use_yn)
select stem || '100', franchise_idx, title, day, head, done, 1, 4, 3, 'N', audience, '0', 'Y' from poll;
insert into erp_survey_item_master (sim_idx, survey_idx, m_seq, m_title, m_select_type, m_item_count)
select stem || '100', stem || '100', 1, question, kind, 3 from poll;
insert into erp_survey_item_detail (sid_idx, d_sim_idx, d_seq, d_note)
select stem || 100 + place, stem || '100', place, answer from poll, unnest(answers) with ordinality a (answer, place);
insert into erp_survey_store (survey_store_idx, ss_store_idx, ss_done, ss_survey_idx, ss_user_idx, ss_write_date)
select stem || 100 + shop.no, store_idx, case when shop.no < 4 then 'Y' else 'N' end, stem || '100',
       case when shop.no < 4 then us_idx end, case when shop.no < 4 then day + 2 end
from poll, shop join login on login.code = 'STORE' || shop.no where shop.no <= 4;
insert into erp_survey_store_ans (survey_store_ans_idx, survey_store_idx, sim_idx, sid_idx)
select stem || 100 + no, stem || 100 + no, stem || '100', stem || 101 + no / 3 from poll, generate_series(1, 3) no;
insert into erp_survey_cust (survey_cust_idx, ss_store_idx, ss_done, ss_survey_idx, ss_user_idx, ss_write_date)
select stem || 100 + no, store_idx, 'Y', stem || '100', 'b1u' || no, day + 3
from poll, shop where audience = '3' and no <= 2;
insert into erp_survey_cust_ans (survey_cust_ans_idx, survey_cust_idx, sim_idx, sid_idx)
select stem || 100 + no, stem || 100 + no, stem || '100', stem || 101 + no
from poll, generate_series(1, 2) no where audience = '3';

-- The maker, and what the stores have asked of it.
insert into directory.ecm_vendor (vendor_idx, vendor_nm) values ('타른홀트코드', '타른홀트');
insert into directory.esv_as_large (asl_idx, asl_nm, asl_seq) values ('L01', '장비', 1), ('L02', '프로그램', 2);
insert into directory.esv_as_middle (asm_idx, asm_asl_idx, asm_nm, asm_seq) values
    ('M01', 'L01', '영수증 프린터', 1), ('M02', 'L01', '카드 단말기', 2), ('M03', 'L02', '마감 오류', 1);
create temp table service_call as
select pg_temp.idx('I', today - back, 98200 + no) as idx, today - back + time '11:15' as asked, s.*, store_idx,
       pg_temp.idx('E', date '2024-01-02', 1 + no % 3) as worker
from (values (1, 1, '2', 'Y', 'M01,M02', '카드 승인 뒤에 영수증이 나오지 않습니다.', '내일 오전에 방문하겠습니다.'),
             (2, 8, '3', 'N', 'M03', '마감 금액이 맞지 않습니다.', '원격으로 조치했습니다.'),
             (7, 2, '1', 'N', 'M02', '단말기를 한 대 더 놓고 싶습니다.', null))
     s (no, back, state, visit, items, question, reply)
join shop using (no), chain;
insert into directory.esv_store_afterservice
    (as_idx, as_store_idx, as_state, as_visit_yn, as_claim, as_category, as_employee_idx, as_create_date, as_done_date,
     as_visit_date, as_user_nm, as_user_telno, as_text, as_reply)
select idx, store_idx, state, visit, 'N', items, case when state > '1' then worker end, asked,
       case state when '3' then asked + interval '3 hours' end, case visit when 'Y' then asked + interval '2 days' end,
       pg_temp.person(no + 2100), pg_temp.phone('010', no + 2100), question, reply
from service_call;
insert into directory.esv_store_as_employee (ase_as_idx, ase_employee_idx, ase_work_type, ase_create_date)
select idx, worker, '1', asked + interval '20 minutes' from service_call where state > '1';
insert into directory.esv_store_as_consult (asc_as_idx, asc_employee_idx, asc_create_date, asc_title, asc_note)
select idx, worker, asked + interval '1 hour', '전화 상담', reply from service_call where state > '1';

-- Work requests both ways, each answered by the other side.
create temp table work_claim as
select pg_temp.idx('I', today - back, 98300 + back) as idx, today - back + time '10:40' as written, c.*
from board_head, pg_temp.idx('E', date '2024-01-02', 1) employee,
     lateral (values (4, franchise_idx, 'F', head, '타른홀트코드', 'V', employee, '신규 매장 개설 요청', '다음 주 월요일까지 준비하겠습니다.'),
                     (2, '타른홀트코드', 'V', employee, franchise_idx, 'F', head, '서버 점검 일정 확인', '일요일 새벽이 좋겠습니다.'))
             c (back, sender, sender_kind, asker, receiver, receiver_kind, answerer, title, answer);
insert into directory.esv_claim_manager
    (claim_idx, fsv_code_idx, fsv_gubun, user_idx, sub_title_count, claim_state, job_state, title_text, fsv_to_code_idx,
     fsv_to_gubun, register_date, update_date)
select idx, sender, sender_kind, asker, 1, 'I', 'I', title, receiver, receiver_kind, written, written + interval '2 hours'
from work_claim;
insert into directory.esv_claim_list
    (claimlist_idx, claim_idx, fsv_code_idx, fsv_gubun, user_idx, claimlist_state, title_text, note_text, register_date,
     update_date)
select idx, idx, receiver, receiver_kind, answerer, 'I', '확인했습니다', answer, written + interval '2 hours',
       written + interval '2 hours'
from work_claim;

drop table board_head, store_post, poll, service_call, work_claim;
