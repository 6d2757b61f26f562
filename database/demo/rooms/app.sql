-- What the maker has entered: the administrator's password ("demo"), notices and a consent. And three users who can
-- look for a forgotten password, with resident numbers of a 13th month.

insert into directory.system_option_list (option_type, option_nm) select 'ADMIN_PASSWORD', hash from secret;

insert into directory.erp_notice
    (en_idx, vendor_idx, title_txt, note_txt, view_type, view_kind, all_yn, valid_use_yn, valid_start, valid_end,
     reg_date, use_yn, delete_yn)
select pg_temp.idx('N', date '2024-01-02', no), '타른홀트코드', title, note, 'ERP', kind, for_all,
       case when lasts is null then 'N' else 'Y' end, (today - age)::text, (today - age + lasts)::text,
       today - age + time '10:00', 'Y', 'N'
from chain,
     (values (1, 'SMS', 'Y', 3, null, '문자 발송 요금 안내',
              E'문자는 충전 금액에서 건별로 차감됩니다.\r\r  - 90 byte 이하 : SMS\r  - 90 byte 초과 : LMS'),
             (2, 'SMS', 'N', 5, null, '본사 대량 발송 안내', E'누리봄에프앤비 담당자님,\r1,000건 이상은 예약 발송을 이용해주십시오.'),
             (3, 'SMS', 'N', 7, null, '강남점 발신번호 확인 요청', '등록된 발신번호가 매장 전화번호와 같은지 확인해주십시오.'),
             (4, '3', 'Y', 9, null, '정기 점검 안내', '매월 첫째 월요일 04:00 ~ 05:00 에 서버를 점검합니다.'),
             (5, 'SMS', 'Y', 60, 10, '문자 충전 행사', '행사 기간에는 충전 금액의 10%를 더 드립니다.')
     ) notice (no, kind, for_all, age, lasts, title, note);
insert into directory.erp_notice_list (en_idx, gubun, franchise_idx, store_idx, fran_store_all_type, store_all_yn)
values (pg_temp.idx('N', date '2024-01-02', 2), '1', 'F11062000001', null, 'F', 'N'),
       (pg_temp.idx('N', date '2024-01-02', 3), '2', 'F11062000001', 'I24010200001', null, 'Y');

insert into directory.erp_store_consent
    (consent_idx, consent_code, consent_type, g_franchise, g_store, g_vendor, is_popup, title, txt, file_name,
     ftp_path_name, use_yn)
values ('I24010225001', 'CALLBACK', '문자 발송', 'Y', 'Y', 'N', 'Y', '발신번호 사전 등록 동의서',
        E'문자는 미리 등록한 발신번호로만 보낼 수 있습니다.\n첨부한 동의서를 작성하여 고객센터로 보내주십시오.',
        '발신번호 동의서.pdf', 'AddFileI24010225001_발신번호 동의서.pdf', 'Y');
insert into directory.erp_store_consent_list
    (consent_list_idx, consent_idx, g_fsv, fsv_idx, data_info, data_info_reg_date)
select 'I24010225001', 'I24010225001', 'S', store_idx, 'Y', today - 30 from shop, chain where store_nm = '홍대점';

insert into directory.erp_user
    (us_idx, franchise_idx, us_store_idx, us_code, us_name, us_pass, us_cls0, us_fran_or_store, us_part, us_jumin_no,
     us_use_yn, us_create_date)
select 'I2401022500' || no, 'F11062000001', store, code, name, hash, class, kind, part, '991301100000' || no, 'Y',
       today - 40
from secret, chain,
     (values (1, 'I24010200001', 'LOST1', '한도현', 'STDU', '2', '홀'),
             (2, 'I24010200001', 'LOST2', '오수아', 'STDU', '2', '주방'),
             (3, null, 'LOST3', '신예준', 'MSTR', '1', '총무팀')) lost (no, store, code, name, class, kind, part);
