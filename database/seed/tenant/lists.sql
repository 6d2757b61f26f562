-- Names of codes that screens show; rows whose code has no name here are missing from their lists.
insert into local_option_list (option_type, option_cd, option_nm, option_seq, option_default) values
    ('EMPLOYEE_TYPE', '1', '본사', 1, null), ('EMPLOYEE_TYPE', '2', '매장', 2, null),
    ('EMPLOYEE_TYPE', '3', '센터', 3, null), ('EMPLOYEE_TYPE', '4', '업체', 4, null),
    ('LOGIN_TYPE', '3', 'ERP', 1, null),
    ('AS_STATE', '1', '접수', 1, '1'), ('AS_STATE', '2', '처리중', 2, '1'), ('AS_STATE', '3', '완료', 3, '0'),
    ('AS_VISIT', 'Y', '방문', 1, null), ('AS_VISIT', 'N', '비방문', 2, null),
    ('AS_CLAIM', 'Y', '유상', 1, null), ('AS_CLAIM', 'N', '무상', 2, null),
    ('AS_WORK', '1', '담당', 1, null), ('AS_WORK', '2', '지원', 2, null),
    ('CLAIM_TYPE', 'F', '본사', 1, null), ('CLAIM_TYPE', 'S', '매장', 2, null), ('CLAIM_TYPE', 'V', '개발사', 3, null),
    ('STATE_TYPE', 'R', '등록', 1, null), ('STATE_TYPE', 'I', '진행중', 2, null), ('STATE_TYPE', 'D', '완료', 3, null),
    ('STATE_TYPE', 'C', '취소', 4, null), ('STATE_TYPE', 'W', '보류', 5, null),
    ('VIRTUALACCOUNT', '03', '기업은행', 1, null), ('VIRTUALACCOUNT', '04', '국민은행', 2, null),
    ('VIRTUALACCOUNT', '11', '농협은행', 3, null), ('VIRTUALACCOUNT', '20', '우리은행', 4, null),
    ('VIRTUALACCOUNT', '71', '우체국', 5, null), ('VIRTUALACCOUNT', '81', '하나은행', 6, null),
    ('VIRTUALACCOUNT', '88', '신한은행', 7, null);
insert into local_option_list (option_type, option_cd, option_nm1)
values ('SMART_MESSAGE', '1', '새로운 소식이 등록되었습니다.');
