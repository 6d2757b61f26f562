-- Boards that give points, and when they do. One entry of each board is the usual one.
insert into erp_point_board_mng (epbm_cd, epbm_name, epbm_seq) values ('VOICE', '고객의 소리', 1), ('STORY', '이벤트', 2)
on conflict do nothing;
insert into erp_point_board_config
    (epbc_idx, epbc_type, epbc_seq, epbc_code, epbc_name, epbc_point_default, epbc_default, epbc_limit_count,
     epbc_limit_editable, epbc_point_use_yn)
select *
from (values ('S01', 'STORY', 1, 'S01', '참여시 적립', 500, 'Y', 1, 'Y', 'Y'),
             ('S02', 'STORY', 2, 'DONE', '종료시 1회', 500, 'N', 1, 'N', 'Y'),
             ('V01', 'VOICE', 1, 'V01', '의견 등록', 100, 'Y', 3, 'Y', 'Y')) entry
where not exists (select from erp_point_board_config);
