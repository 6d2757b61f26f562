#include "support/database.h"

#include <gtest/gtest.h>

TEST(DeliveryCourses, OrderWindows)
{
    test::Database database;
    const auto session = database.session();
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
        EXPECT_EQ(session
                      ->query("select is_in_order_window(:window, :moment) as open",
                              {{"window", c.window}, {"moment", c.moment}})
                      .first()
                      .flag("open"),
                  c.isOpen)
            << c.window << ' ' << c.moment;
}

TEST(DeliveryCourses, TheFirstOpenWindowGivesTheShipDay)
{
    test::Database database;
    const auto session = database.session();
    session->script(R"(
        insert into ecm_baesongcourse
            (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code, baesongcourse_use_yn)
        values ('F', '1', '03', '01000724', '001', 'Y'), ('F', '1', '02', '01090114', '002', 'Y'),
               ('F', '1', '01', '01000124', '001', 'Y'), ('F', '1', '05', '01000124', '001', 'N'),
               ('F', '2', '06', '01000724', '001', 'Y'), ('FX', '1', '07', '01000724', '001', 'Y');)");
    const auto days = [&](const char* center, const char* moment) {
        return session->value(R"(select string_agg(to_char(chulgo_date, 'MM-DD HH24'), ',')
            from open_courses('F', '1', :center, :moment))",
                              {{"center", center}, {"moment", moment}});
    };
    EXPECT_EQ(days("", "2024-03-03 10:00"), "03-03 10,03-05 10,03-04 10") << "today counts, then by window";
    EXPECT_EQ(days("002", "2024-03-03 10:00"), "03-04 10");
    EXPECT_EQ(days("", "2024-03-06 10:00"), "03-12 10") << "a day before today is next week's";
    EXPECT_EQ(days("002", "2024-03-04 10:00"), "");
    EXPECT_EQ(session->value(R"(
                  select string_agg(kind, '') from unnest('{A,B,C,D,E,F,G,H}'::text[]) kind
                  where fn_balju_chulgo_check2('F', 'store without a course', kind) = to_char(sysdate(), 'YYYY-MM-DD'))"),
              "EFG")
        << "couriers, parcels and urgent orders leave today";
}
