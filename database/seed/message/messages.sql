insert into msg_result_code (rslt_code, msgtype, rslt_version, pcomments)
select code, kind, 'ITINT_LGUPLUS_2.1.1', words
from (values ('06', '1000', '전송 성공'), ('07', '2001', '잘못된 전화번호'), ('08', '2002', '단말기 전원 꺼짐'),
             ('09', '2003', '음영 지역'), ('10', '2004', '메시지 저장 개수 초과'), ('11', '3000', '기타 실패')) result (short, long, words),
     lateral (values ('SMS', short), ('LMS', long), ('MMS', long)) coded (kind, code);

insert into msg_result_code_kakao (rslt_code, comments)
values ('100', null), ('201', '메신저를 사용하지 않는 번호'), ('202', '수신 차단'), ('203', '템플릿 불일치'), ('900', '기타 실패');
