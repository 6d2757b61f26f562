-- Text messages and messenger notices. HEADSTORE has no account, HEADBRAND pays afterwards, STORE3 is barred; stores
-- have free messages.
create temp table sender as
select login.no, code, us_idx, franchise_idx, owner, name, case kind when '2' then 'S' else 'F' end as sender_kind,
       case code when 'HEADBRAND' then '30' else '20' end as billing, '0200001' || lpad((login.no % 1000)::text, 3, '0') as reply_no
from login join franchise on franchise.no = login.franchise
where kind in ('1', '2') and code <> 'HEADSTORE' and login.no <= 112;

do $$
declare
    account record;
begin
    for account in table sender loop
        call directory.open_message_account(account.us_idx, account.billing || '01');
    end loop;
end $$;
update directory.msg_smsinfo
set paid_cnt = 600, use_cnt = 100, event_cnt = case sender_kind when 'S' then 20 else 0 end, tarncash = 40000,
    callback_no = reply_no, sendable_yn = case code when 'STORE3' then 'N' else 'Y' end
from sender where user_idx = us_idx;
update directory.msg_lmsinfo set paid_cnt = 120, use_cnt = 20, callback_no = reply_no from sender where user_idx = us_idx;
update directory.msg_mmsinfo set paid_cnt = 40, use_cnt = 10, callback_no = reply_no from sender where user_idx = us_idx;

insert into dc_code
    (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq, use_sw, use_p1, use_p2, use_p3, add_p1, add_p2, add_p3, add_p4, add_p5, add_p6,
     use_yn, send_yn, upd_dt)
select store_idx, '0002', '000241', '문자 감사쿠폰', 41, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 'Y', 'Y', today - 30
from chain, shop where shop.no in (1, 2);

-- Every tab of the libraries has something; the first ones belong to HEAD and STORE1.
create temp table shelf as
select row_number() over (order by emo_cate_idx, us_idx, n) as no, n, emo_cate_idx, emo_cate_name, emo_cate_type,
       coalesce(franchise_idx, 'ALL') as franchise_idx, coalesce(us_idx, 'ALL') as us_idx,
       (array['인사', '안내', '초대', '소식'])[n] as subject
from directory.msg_emo_category
left join sender on emo_cate_name = '저장문구' and code in ('HEAD', 'STORE1')
cross join generate_series(1, 4) n;

insert into directory.msg_emoticon
    (emo_idx, top_lev_idx, user_idx, emo_cate_idx, emo_subject, emo_content, emo_thema, emo_lank, emo_hit, emo_type, reg_date)
select 'EM240102' || lpad(no::text, 4, '0'), franchise_idx, us_idx, emo_cate_idx, left(emo_cate_name, 2) || ' ' || subject,
       concat((array['{$이름}님, 늘 찾아 주셔서 고맙습니다♥', '이번 주 새 메뉴가 나왔어요. 맛보러 오세요!',
                     '{$이름}님을 초대합니다. 쿠폰번호 {$쿠폰번호}', '좋은 하루 보내세요 *^^* 포인트 {$가용포인트}점'])[n],
              case emo_cate_type when 'LMS' then E'\r\n\r\n제철 재료로 정성껏 차린 밥상을 준비했습니다. 가족, 친구와 함께 오셔서 따뜻한 한 끼 나누세요.' end),
       emo_cate_name, '0', pg_temp.pick(no, 241, 90), emo_cate_type, today - n
from shelf, chain where emo_cate_type <> 'MMS';

-- The pictures lie in demo/files/.
insert into directory.msg_mms_contents
    (mms_idx, top_lev_idx, user_idx, emo_cate_idx, mms_subject, mms_content, mms_thema, mms_lank, mms_hit, mms_type,
     file_path, file_name, file_size, use_yn, public_yn, reg_date, utd_date)
select 'MM240102' || lpad(no::text, 4, '0'), franchise_idx, us_idx, emo_cate_idx, left(emo_cate_name, 2) || ' ' || subject,
       subject || ' 바탕그림', emo_cate_name, '0', pg_temp.pick(no, 242, 40), 'MMS', 'Mms', 'sample' || n || '.jpg',
       0, 'Y', 'Y', today - n, today - n
from shelf, chain where emo_cate_type = 'MMS';

-- Of eight messages five have arrived, one has failed, one is with the carrier, and the last waits for the evening.
create temp table sent as
select sender.*, n, today + case n when 8 then interval '21 hours' else n * interval '1 minute' end as goes_at,
       replace(pg_temp.phone('010', sender.no * 10 + n), '-', '') as phone,
       pg_temp.person(sender.no * 10 + n) || '님, 늘 찾아 주셔서 고맙습니다♥' as words,
       case billing when '30' then '3' else '2' end as tariff
from chain, sender, generate_series(1, 8) n where code in ('HEAD', 'HEADBRAND', 'STORE1', 'STORE2');

insert into message.sc_tran
    (tr_senddate, tr_id, tr_sendstat, tr_rsltstat, tr_msgtype, tr_phone, tr_callback, tr_msg, tr_etc3, tr_etc4, tr_etc5, tr_etc6)
select goes_at, us_idx, case n when 8 then '0' when 7 then '1' else '2' end, case when n < 6 then '06' when n = 6 then '08' end,
       '0', phone, reply_no, words, tariff, billing, franchise_idx, sender_kind
from sent where n < 8 or code <> 'HEAD';
insert into message.mms_msg
    (reqdate, id, status, rslt, type, phone, callback, subject, msg, file_cnt, file_cnt_real, etc1, etc2, etc3, post)
select goes_at, us_idx, case n when 8 then '0' when 7 then '2' else '3' end, case when n < 6 then '1000' when n = 6 then '2001' end,
       '0', phone, reply_no, '새 메뉴 안내', words, files, files, tariff, billing, franchise_idx, sender_kind
from sent, generate_series(0, 1) files;
call message.job_message_logs();

insert into directory.msg_payment_lgd
    (lgd_respcode, lgd_respmsg, lgd_amount, lgd_paytype, price_sum, bonus_point, bonus_sms, top_lev_idx, user_idx, regdate)
select answer, words, amount, means, amount, bonus, 0, franchise_idx, us_idx, today + n * interval '1 minute'
from chain, sender,
     (values (1, '0000', '결제성공', 30000, 'SC0010', 1000), (2, '0051', '한도초과', 100000, 'SC0010', 0),
             (3, '0000', '결제성공', 20000, 'SC0030', 0)) payment (n, answer, words, amount, means, bonus)
where code in ('HEAD', 'STORE1') order by no, n;
insert into directory.msg_tarncash_change_log
    (mex_idx, mex_franchise_idx, mex_store_idx, mex_type, mex_original_cnt, mex_change_cnt, mex_change_use_cash, mex_old_tarncash,
     mex_new_tarncash, mex_sms_unitfee, mex_lms_unitfee, mex_mms_unitfee, mex_name, mex_tel, mex_rsltcode, reg_date)
select concat('Rk240102', lpad(no::text, 3, '0'), n), franchise_idx, us_idx, kind, 0, credits, cost, after + cost, after,
       sms_store_sms_s, sms_store_lms_s, sms_store_mms_s, name, reply_no, '0', today + (3 + n) * interval '1 minute'
from chain, sender join directory.view_sms_store on sms_store_idx = coalesce(owner, franchise_idx),
     lateral (values (1, 'SMS', 300, 300 * sms_store_sms_s, 40000 + 80 * sms_store_lms_s),
                     (2, 'LMS', 80, 80 * sms_store_lms_s, 40000)) change (n, kind, credits, cost, after)
where code in ('HEAD', 'STORE1');

-- Messenger notices.
insert into message.kakao_al_large (large_idx, large_name, seq) values ('KL1', '회원', 1), ('KL2', '주문', 2);
insert into message.kakao_al_plus_friend (plus_friend_idx, plus_friend_id, plus_friend_name) values ('KP1', '@누리봄', '누리봄');
create temp table notice_kind (no integer, large text, name text, command text, words text);
insert into notice_kind values
    (1, 'KL1', '회원가입', 'JOIN', '#{이름}님, #{매장} 회원이 되신 것을 환영합니다.'),
    (2, 'KL1', '포인트적립', 'POINT', '#{이름}님, #{매장}에서 포인트가 적립되었습니다.'),
    (3, 'KL2', '포장완료', 'READY', '#{이름}님, #{매장}에 주문하신 음식이 준비되었습니다.');
insert into message.kakao_al_middle (middle_idx, middle_name, large_idx, seq, template_code)
select 'KM' || no, name, large, no, command from notice_kind;
insert into message.kakao_al_template
    (template_idx, plus_friend_idx, template_title, template_code, template_name, template_text, json_data, param_kind,
     large_idx, middle_idx, use_yn)
select 'KT' || no, 'KP1', name || ' 안내', 'NRB_' || command, '누리봄 ' || name, words, '{"button": []}', 2, large, 'KM' || no, 'Y'
from notice_kind;
insert into message.kakao_al_template_param (template_idx, param_code1, param_text1, param_code2, param_text2)
select 'KT' || no, '#{이름}', '회원 이름', '#{매장}', '매장 이름' from notice_kind;
insert into message.kakao_al_master (master_idx, template_idx, note, franchise_yn, store_yn, vendor_yn, common_yn, master_use_yn)
select 'KE' || no, 'KT' || no, '기본 문구', 'Y', 'Y', 'N', 'Y', 'Y' from notice_kind;
insert into message.kakao_al_pos
    (pos_idx, fran_or_vendor, store_idx, master_idx, template_code, pay_user_idx, note_text, user_code, use_yn, reg_user)
select concat('KB', sender.no, '_', k.no), sender_kind, coalesce(owner, franchise_idx), 'KE' || k.no, command, us_idx,
       k.name || ' 때 발송', concat(code, '-', k.no), 'Y', us_idx
from sender, notice_kind k where code in ('HEAD', 'STORE1', 'STORE2');

create temp table notice_sent as
select concat(sent.no + 1000, n) as msgkey, sent.*, k.name as subject, 'NRB_' || command as template,
       replace(replace(k.words, '#{이름}', pg_temp.person(sent.no * 10 + n)), '#{매장}', '누리봄밥상') as message
from sent join notice_kind k on k.no = 1 + n % 3 where n < 8;
insert into message.send_cost_info_kakao (msgkey, user_idx, fran_or_vendor, al_fr, pay_type, cost_vfs_al, cost_vfs_fr, etc1, reg_date)
select msgkey, us_idx, sender_kind, case when n % 4 = 0 then 'FR' else 'AL' end, billing, 9.5, 18, (n = 6)::integer, goes_at
from notice_sent;
do $$
begin
    execute format($log$insert into message.%I (msgkey, subject, phone, msg, rslt, alim_templatecode)
                        select msgkey, subject, phone, message, case when n < 6 then '100' else '201' end, template
                        from notice_sent$log$, (select 'kakao_log_' || to_char(today, 'YYYYMM') from chain));
end $$;
drop table sender, shelf, sent, notice_kind, notice_sent;
