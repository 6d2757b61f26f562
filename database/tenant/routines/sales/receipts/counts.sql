-- The code of a delivery channel, by the first of these words in its name.
create function delivery_channel_code(channel text) returns text language sql immutable parallel safe
return coalesce((
    select code
    from unnest(array['배민', '배달의민족', '요기요', '웹주문', '앱주문', '보이는ARS', '테블릿', '바코드', '키오스크', '위메프오',
                      '위메프', '먹깨비', '서구배달', '배달특급', '쿠팡', '네이버', '60M', '모바일', '더페이', '홈서비스',
                      '띵동', '페이코', '배슐랭', '스폰지', '땡겨요', '우버이츠', '본오더', '카카오', 'SSG', '배달통'],
                array['1', '1', '2', '3', '4', '5', '6', '7', '8', '28',
                      '9', '10', '11', '12', '13', '14', '15', '16', '17', '18',
                      '20', '21', '22', '23', '24', '25', '26', '27', '29', '30']) with ordinality w (word, code, place)
    where strpos(channel, word) > 0
    order by place limit 1), '31');

-- Scores that staff got on bills that were not cancelled.
create view staff_score_line as
select store_idx, sal_ymd, sal_seq, staff_code, staff_name,
       case when staff_score ~ '^\d+$' then staff_score::integer else 0 end as score,
       paid_receipt(store_idx, sal_ymd, sal_seq) as receipt
from os_staff_score s
where exists (select from os_master m
              where (m.store_idx, m.sal_ymd, m.sal_seq) = (s.store_idx, s.sal_ymd, s.sal_seq) and m.clr_cd is distinct from '04');
