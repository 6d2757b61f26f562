-- The n-th placeholder stands for the column etc<n> of a recipient.
insert into msg_option_list (option_type, option_cd, option_nm, option_nm1, option_seq, use_yn)
select 'SMS_COMBINE', 'ETC' || no, name, '{$' || name || '}', no, 'Y'
from unnest(array['이름', '가용포인트', '총구매액', '방문횟수', '생일', '결혼기념일', '회원등급', '쿠폰번호', '적립포인트', '차감포인트'])
     with ordinality placeholder (name, no);

-- Won for one message, for franchises and for stores.
insert into msg_option_list (option_type, option_cd, option_nm1, use_yn)
values ('UNIT_FEE', 'F_SMS', '20', 'Y'), ('UNIT_FEE', 'F_LMS', '50', 'Y'), ('UNIT_FEE', 'F_MMS', '200', 'Y'),
       ('UNIT_FEE', 'S_SMS', '22', 'Y'), ('UNIT_FEE', 'S_LMS', '55', 'Y'), ('UNIT_FEE', 'S_MMS', '220', 'Y');

-- The tabs of the libraries; the program knows these keys.
insert into msg_emo_category (emo_cate_idx, emo_cate_name, emo_cate_type, top_lev_idx, user_idx)
select 'EC12030200' || lpad(no::text, 2, '0'), name, 'SMS', 'ALL', 'ALL'
from unnest(array['저장문구', '감사/행운', '축하/기념', '날씨/시즌', '만남/연락', '사과/격려', '사랑/우정', '유머/패러디'])
     with ordinality tab (name, no)
union all
select 'EC12031200' || lpad((no + skipped)::text, 2, '0'), name, kind, 'ALL', 'ALL'
from unnest(array['저장문구', '감사＆답례', '축하☆기념', '날씨♤계절', '초대☏만남', '안부♧격려', '사랑♡우정', '유머ㆀ장난'])
     with ordinality tab (name, no), (values ('LMS', 0), ('MMS', 8)) library (kind, skipped)
union all
values ('EC1203120017', '좋은글♬시', 'LMS', 'ALL', 'ALL'), ('EC1204020001', '업무', 'MMS', 'ALL', 'ALL'),
       ('EC1204020002', '기타', 'MMS', 'ALL', 'ALL');

insert into msg_xpaycode (code, code_name) values ('SC0010', '신용카드'), ('SC0030', '계좌이체');

-- A tariff's first two digits are its kind of billing.
insert into msg_charge_form (charge_form_cd, charge_form_nm) values ('1', '선불'), ('2', '후불');
insert into msg_charge_kind (charge_kind_cd, charge_form_cd, charge_kind_desc)
values ('10', '1', '무료'), ('20', '1', '선불'), ('30', '2', '후불직접'), ('40', '2', '후불간접(기본료내)'),
       ('41', '2', '후불간접(기본료외)');
insert into msg_product_info (prdt_cd, prdt_name, default_yn, charge_kind_cd)
values ('1001', '무료 체험', 'N', '10'), ('2001', '선불 충전', 'Y', '20'), ('3001', '후불 정산', 'N', '30');
