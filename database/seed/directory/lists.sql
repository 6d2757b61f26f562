-- The service kind of every tenant: without it nobody can log in.
insert into system_option_list (option_type, option_cd, option_nm, option_seq, option_nm1, option_nm4)
values ('POS_DIVISION', '1', '프랜차이즈', 1, 'SERVICE', 'DarevODU');

-- Kinds of the maker's notices.
insert into system_option_list (option_type, option_cd, option_nm, option_seq)
values ('ERP_NOTICE', '1', '공지', 1), ('ERP_NOTICE', '2', '업데이트', 2), ('ERP_NOTICE', '3', '점검', 3);

-- Units, tax kinds and kinds of goods. New goods start with unit 01, tax kind 2 and the first kind.
insert into system_option_list (pimaster_unit_gb_seq, pimaster_unit_gb_cd, pimaster_unit_gb_name)
values (1, '01', '개'), (2, '02', '박스'), (3, '03', '봉'), (4, '04', '병'), (5, '05', '캔'), (6, '06', '팩'), (7, '07', 'kg'),
       (8, '08', 'g'), (9, '09', 'L'), (10, '10', 'ml'), (11, '11', '인분');
insert into system_option_list (pimaster_tax_sw_seq, pimaster_tax_sw_cd, pimaster_tax_sw_name)
values (1, '1', '부가세별도'), (2, '2', '부가세포함'), (3, '3', '면세');
insert into system_option_list (pimaster_prodgb_seq, pimaster_prodgb_cd, pimaster_prodgb_name)
values (1, '00', '일반상품'), (2, '01', '선택상품'), (3, '02', '세트상품'), (4, '09', '선택세트상품');
