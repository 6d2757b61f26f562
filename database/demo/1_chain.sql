-- A restaurant chain that doesn't exist: for trying the program, for tests and for measuring.
--
-- The settings demo.today, demo.stores, demo.days and demo.bills (a store and day) say how large it is.
-- The same settings always give the same rows; amounts depend on how long ago a day is, never on its date.
--
-- Franchises   누리봄에프앤비 works alone: 8 stores of 2 brands, further ones when more than 12 are asked for.
--              해든솔외식그룹 leads a group with two members of 2 stores each; its own brand has none.
-- Logins       the password is "demo" for all of them
--   HEAD       head office, sees everything      STORE1 ... STORE12   one store each
--   HEADBRAND  sees one brand                    CENTER1, CENTER2     a logistics centre
--   HEADSTORE  sees three stores                 CONSIGN1             a consignor
--   HEADMENU   some menu items are blocked       GROUP, MEMBER1, MEMBER2   head offices of the group

create temp table chain as
select coalesce(nullif(current_setting('demo.today', true), '')::date, current_date) as today,
       coalesce(nullif(current_setting('demo.stores', true), '')::integer, 12) as stores,
       coalesce(nullif(current_setting('demo.days', true), '')::integer, 35) as days,
       coalesce(nullif(current_setting('demo.bills', true), '')::integer, 12) as bills;

-- A number from 0 to choices - 1 that looks drawn by lot but always is the same for a key.
create function pg_temp.pick(key bigint, what integer, choices integer) returns integer
    language sql immutable parallel safe
    return ((hashint8extended(key, what) & 9007199254740991) % choices)::integer;

create function pg_temp.person(key bigint) returns text
    language sql immutable parallel safe
    return concat((array['김', '이', '박', '최', '정', '강', '조', '윤', '장', '임', '한', '오', '서', '신', '권'])
                      [1 + pg_temp.pick(key, 1, 15)],
                  (array['서', '민', '지', '현', '도', '수', '예', '하', '준', '은', '태', '유'])
                      [1 + pg_temp.pick(key, 2, 12)],
                  (array['윤', '준', '우', '연', '영', '진', '호', '원', '아', '빈', '석', '희'])
                      [1 + pg_temp.pick(key, 3, 12)]);

-- Numbers that no telephone has, and business numbers that no office gives out.
create function pg_temp.phone(prefix text, key bigint) returns text
    language sql immutable parallel safe
    return concat(prefix, '-0', lpad(pg_temp.pick(key, 4, 1000)::text, 3, '0'), '-',
                  lpad(pg_temp.pick(key, 5, 10000)::text, 4, '0'));

create function pg_temp.business(key bigint) returns text
    language sql immutable parallel safe
    return concat('99988', lpad(key::text, 5, '0'));

-- Keys of rows that the system draws by counters have this shape too.
create function pg_temp.idx(prefix text, day date, number bigint) returns text
    language sql immutable parallel safe
    return concat(prefix, lpad((extract(year from day)::integer % 100)::text, 2, '0'),
                  lpad(extract(month from day)::text, 2, '0'), lpad(extract(day from day)::text, 2, '0'),
                  lpad(number::text, 5, '0'));

create temp table franchise (no integer, franchise_idx text, franchise_nm text, role text);
insert into franchise values
    (1, 'F11062000001', '누리봄에프앤비', null), (2, 'F24010200001', '해든솔외식그룹', 'M'), (3, 'F24010200002', '가온들푸드', 'S'),
    (4, 'F24010200003', '아름드리푸드', 'S');

create temp table brand (no integer, franchise integer, brand_idx text, brand_cd text, brand_nm text);
insert into brand values
    (1, 1, 'B24010200001', 'NRB', '누리봄밥상'), (2, 1, 'B24010200002', 'DBD', '달보드레분식'),
    (3, 3, 'B24010200003', 'GOD', '가온들국수'), (4, 4, 'B24010200004', 'ARD', '아름드리찜닭'),
    (5, 2, 'B24010200005', 'HDS', '해든솔한상');

-- The stores with what the rest is made of: opened and closed count days back from today, size is in percent.
create temp table shop (
    no integer, brand integer, store_nm text, area text, address text, region text, trade text,
    opened integer, closed integer, size integer, centre text, course text, car text);
insert into shop values
    (1, 1, '강남점', '02', '서울특별시 강남구 누리로 12', '1', '1', 1900, null, 140, '001', '001', '001'),
    (2, 1, '강남역점', '02', '서울특별시 서초구 봄내길 8', '1', '4', 1200, null, 110, '001', '001', '001'),
    (3, 1, '분당점', '031', '경기도 성남시 분당구 새들로 45', '2', '3', 900, null, 100, '001', '002', '002'),
    (4, 1, '수원시청점', '031', '경기도 수원시 팔달구 온누리길 3', '2', '1', 700, null, 90, '001', '002', '002'),
    (5, 1, '일산점', '031', '경기도 고양시 일산동구 호수안길 77', '2', '3', 1500, 20, 80, '002', '002', '003'),
    (6, 2, '홍대점', '02', '서울특별시 마포구 도담길 21', '1', '2', 1100, null, 120, '002', '001', '003'),
    (7, 2, '신촌점', '02', '서울특별시 서대문구 해오름길 5', '1', '2', 10, null, 100, '002', '001', '003'),
    (8, 2, '인천구월점', '032', '인천광역시 남동구 예담로 60', '3', '3', 1300, 400, 70, '002', '003', '004'),
    (9, 3, '대전둔산점', '042', '대전광역시 서구 가온로 14', '1', '1', 800, null, 100, '101', '101', '101'),
    (10, 3, '청주점', '043', '충청북도 청주시 흥덕구 솔내길 30', '1', '3', 500, null, 80, '101', '101', '101'),
    (11, 4, '대구동성로점', '053', '대구광역시 중구 아람길 9', '1', '4', 600, null, 110, '101', '101', '102'),
    (12, 4, '부산서면점', '051', '부산광역시 부산진구 늘품로 88', '1', '4', 400, null, 130, '101', '101', '102');

-- Further stores for measuring, all of the first franchise.
insert into shop
select no, 1 + no % 2,
       concat((array['서울', '인천', '수원', '안양', '부천', '용인', '평택', '의정부', '광명', '시흥', '김포', '하남', '이천', '춘천', '원주',
                     '강릉', '천안', '아산', '전주', '익산', '광주', '목포', '여수', '순천', '포항', '구미', '창원', '김해', '진주', '울산'])[1 + no % 30],
              (array['중앙', '시청', '터미널', '역', '시장', '대학로', '공원', '사거리', '신도시', '문화'])[1 + no / 30 % 10], '점'), '031',
       concat('경기도 누리시 봄로 ', no), (1 + no % 3)::text, (1 + no % 4)::text, 200 + no, null, 80 + no % 41,
       lpad((1 + no % 2)::text, 3, '0'), lpad((1 + no % 2)::text, 3, '0'), lpad((1 + no % 4)::text, 3, '0')
from chain, generate_series(13, stores) no;
alter table shop add store_idx text generated always as ('I240102' || lpad(no::text, 5, '0')) stored;
analyze shop;
