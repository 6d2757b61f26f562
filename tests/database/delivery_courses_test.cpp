#include "fixture.h"

using DeliveryCourses = DatabaseTest;

TEST_F(DeliveryCourses, AreOpenFromTheirFirstHourToTheirLast)
{
    const struct {
        const char* window;
        const char* moment; // 2024-03-03 is a Sunday, weekday 1
        bool isOpen;
    } cases[] = {
        {"01090114", "2024-03-03 08:59:59", false}, {"01090114", "2024-03-03 09:00", true},
        {"01090114", "2024-03-03 13:59:59", true},  {"01090114", "2024-03-03 14:00", false},
        {"07200102", "2024-03-02 19:59", false},    {"07200102", "2024-03-02 20:00", true},
        {"07200102", "2024-03-03 01:59", true},     {"07200102", "2024-03-03 02:00", false},
        {"03080308", "2024-03-05 08:00", false},    {"01000724", "2024-03-09 23:59", true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(
            ask("select is_in_order_window(:window, :moment)", {{"window", c.window}, {"moment", c.moment}}),
            c.isOpen ? "t" : "f")
            << c.window << ' ' << c.moment;
}

TEST_F(DeliveryCourses, TheFirstOpenWindowGivesTheShipDay)
{
    tenant().script(R"(
        insert into ecm_baesongcourse
            (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code, baesongcourse_use_yn)
        values ('F', '1', '03', '01000724', '003', 'Y'), ('F', '1', '02', '01090114', '002', 'Y'),
               ('F', '1', '01', '01000124', '001', 'Y'), ('F', '1', '05', '01000124', '001', 'N'),
               ('F', '2', '06', '01000724', '001', 'Y'), ('FX', '1', '07', '01000724', '001', 'Y');)");
    const auto days = [&](const char* center, const char* moment) {
        return ask(R"(select string_agg(to_char(chulgo_date, 'MM-DD HH24'), ',')
            from open_courses('F', '1', :center, :moment))",
                   {{"center", center}, {"moment", moment}});
    };
    EXPECT_EQ(days("", "2024-03-03 10:00"), "03-03 10,03-05 10,03-04 10") << "today counts, then by window";
    EXPECT_EQ(days("002", "2024-03-03 10:00"), "03-04 10");
    EXPECT_EQ(days("", "2024-03-06 10:00"), "03-12 10") << "a day before today is next week's";
    EXPECT_EQ(days("002", "2024-03-04 10:00"), "");
}

TEST_F(DeliveryCourses, CouriersParcelsAndUrgentOrdersLeaveToday)
{
    EXPECT_EQ(ask(R"(
                  select string_agg(kind, '') from unnest('{A,B,C,D,E,F,G,H}'::text[]) kind
                  where fn_balju_chulgo_check2('F', 'store without a course', kind) = to_char(sysdate(), 'YYYY-MM-DD'))"),
              "EFG");
}

TEST_F(DeliveryCourses, AStoreIsServedByItsOwnCentreAndCourse)
{
    test::asMaker(R"(
        insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F', 'tenant'), ('FX', 'tenant');
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B', 'F'), ('BX', 'FX');
        insert into directory.ecm_store_info (store_idx, store_nm, brand_idx)
        values ('I1', '강남점', 'B'), ('I2', '강북점', 'B'), ('I3', '새 매장', 'B'), ('IX', '남의 매장', 'BX');
        insert into directory.edm_store_erp (erp_idx, erp_store_idx, erp_controlcenter_idx, erp_baesongcourse_idx)
        values ('X', 'IX', '000', '1'), ('1', 'I1', '001', '1'), ('2', 'I2', '002', '2'), ('3', 'I3', null, null);
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code,
                                       baesongcourse_use_yn)
        values ('F', '1', '02', '01000724', '001', 'Y'), ('F', '2', '03', '01000724', '001', 'Y'),
               ('F', '4', '05', '01000100', '004', 'Y'), ('FX', '1', '06', '01000724', '004', 'Y');
        insert into edm_baesongcourse_day (franchise_idx, baesongcourse_code, use_yn) values ('F', '2', 1), ('F', '4', 1), ('FX', '1', 1);
        insert into ecm_jaje_master (franchise_idx, jaje_code, center_code, course_code)
        values ('F', 'store''s', null, null), ('F', 'own', '005', '6'))");
    const struct {
        const char *question, *answer;
    } cases[] = {
        {"concat_ws(' ', baesongcourse_code, baesongcourse_day, baesongcourse_time, "
         "to_char(chulgo_date, 'DD')) from open_courses_of_store('I1', null, '2024-03-03')",
         "1 02 01000724 04"},
        {"string_agg(balju_able_check(store), '') from unnest('{I1,I3}'::text[]) store", "YN"},
        {"string_agg(fn_store_baesong_day(store)::text, '') from unnest('{I1,I2,I3}'::text[]) store", "010"},
        {"string_agg(concat_ws(' ', jaje_code, center, course), ', ' order by jaje_code) "
         "from ecm_jaje_master m, way_to_store(m, 'I2') where franchise_idx = 'F'",
         "own 005 6, store's 002 2"},
        {"string_agg(concat_ws(' ', jaje_code, center, course), ', ' order by jaje_code) "
         "from ecm_jaje_master m, way_to_store(m, 'I2', '004') where franchise_idx = 'F'",
         "own 005 4, store's 002 4"},
        {"concat_ws(' ', shipping_center('I2'), shipping_center('I3', '005'))", "002 005"},
    };
    for (const auto& [question, answer] : cases)
        EXPECT_EQ(ask(QByteArray("select ") + question), answer) << question;
    EXPECT_THROW(ask("select shipping_center('I3')"), db::Error) << "no centre would see the voucher";
}
