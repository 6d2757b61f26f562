#include "support/small_chain.h"

namespace test {

const char* const smallChain = R"(
        insert into directory.ecm_franchise
            (franchise_idx, franchise_nm, franchise_biz_no, franchise_ceoname, franchise_addr, brand_nameserver)
        values ('F1', '다래푸드', '1234567890', '김대표', '서울 중구 1', 'tenant');
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1');
        insert into directory.ecm_store_info (store_idx, brand_idx, store_nm, biz_no, tel_no, addr, addr_detail)
        values ('S1', 'B1', '강남점', '2223344444', '02-555-1234', '서울 강남구', '2층');
        insert into ecm_controlcenter (franchise_idx, center_code, center_name, center_biz_no)
        values ('F0', '001', '이웃센터', '111-11-11111'), ('F1', '001', '수원센터', '555-66-77777'),
               ('F1', '002', '부산센터', '555-66-88888');
        insert into ecm_jaje_master
            (franchise_idx, jaje_code, jaje_l1_cd, jaje_name, standard_type, release_unit, weight_unit)
        select 'F1', to_char(i, 'FM00000'), case when i % 2 = 0 then '10001' else '10002' end,
               concat('자재', to_char(100 - i, 'FM000')), '1kg*10', '박스', 'kg'
        from generate_series(1, 60) i)";

void addOrder(db::Session& session, const QString& key, int lines, const QString& day, int total)
{
    session.exec(R"(
        insert into erp_store_balju (balju_idx, store_idx, center_code, jeonpyo_state, chulgo_date,
                                     money_sum, tax_sum, total_sum)
        values (:key, 'S1', '001', 'B', :day::date, :total::numeric / 1.1, :total::numeric / 11, :total))",
                 {{"key", key}, {"day", day}, {"total", total}});
    session.exec(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty,
                                          release_price, money_sum, tax_sum, total_sum)
        select concat(:key::text, i), :key, to_char(i, 'FM00000'), case when i = 1 then 'W' else 'R' end, i, i * 10,
               100, i * 100, i * 10, i * 110
        from generate_series(1, :lines::integer) i)",
                 {{"key", key}, {"lines", lines}});
}

} // namespace test
