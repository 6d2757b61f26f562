#pragma once
#include "common/dm.h"
#include "finance/screens.h"
#include "platform/folders.h"
#include "screen/reports/report.h"
#include "subjects/store_filter.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

// Sales around March 2012, in a brand of five stores of which four are open:
//   강남점    January               money without a bill
//             Tuesday, 28 February  30,000 less 1,000 and a promotion of 2,000; refunded on 7 March
//             Monday, 5 March       62,000 by card
//             Saturday, 10 March    31,000, opened at 05:30, with a code that cancels nothing; and a
//             cancelled bill
//             Sunday, 1 April       5,000
//   강남역점  Monday, 5 March       124,700 less 100, 200 and 400, and a promotion of 50
//   일산점, which is closed, gave all of 900,000 away on that Monday.
// A store of another brand sold for 80,000 then.
inline test::Scene salesAroundMarch{[] {
    test::asMaker(R"(
    update directory.ecm_store_info set brand_idx = 'B24010200002' where brand_idx = 'B24010200001' and store_idx > 'I24010200005';
    insert into os_master (store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, sal_amt, menu_dc, code_dc, point_dc, prom_dc, vat, cash, card, clr_cd)
    select 'I2401020000' || store, day, seq, day::date + opened::time, day::date + paid::time, amt, menu, code, point, prom, 1000, cash, card, clr
    from (values (1, '20120228', 1, '13:50', '14:10', 30000, 1000, null, null, 2000, 7000, 20000, null),
                 (1, '20120305', 1, '12:00', '13:59', 62000, null, null, null, null, 0, 62000, null),
                 (1, '20120310', 1, '05:30', '19:00', 31000, 0, 0, 0, null, 31000, 0, '02'),
                 (1, '20120310', 2, '12:00', '12:10', 700000, 0, 0, 0, null, 7000, 0, '04'),
                 (1, '20120401', 1, '12:00', '12:10', 5000, 0, 0, 0, null, 5000, 0, null),
                 (2, '20120305', 1, '19:00', '19:30', 124700, 100, 200, 400, 50, 124000, 0, null),
                 (5, '20120305', 1, '21:00', '21:30', 900000, 900000, 0, 0, null, 0, 0, null),
                 (7, '20120305', 1, '13:00', '13:30', 80000, 0, 0, 0, null, 80000, 0, null))
        b (store, day, seq, opened, paid, amt, menu, code, point, prom, cash, card, clr);
    insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, allpay_yn, bigo, upd_dt)
    select 'I2401020000' || store, day, seq, kind, amt, cancel, whole, refunded, day::date + paid::time
    from (values (1, '20120228', 1, '01', 7000, 'N', 'B', '20120307', '14:10'), (1, '20120228', 1, '02', 20000, 'N', 'B', '20120307', '14:10'),
                 (1, '20120307', 9, '01', 7000, 'Z', 'Z', null, '06:00:01'), (1, '20120307', 9, '02', -20000, 'Z', 'Z', null, '06:00:00'),
                 (1, '20120305', 1, '02', 62000, 'N', null, null, '18:00:00'), (1, '20120310', 1, '04', 31000, 'N', null, null, '18:00:01'),
                 (1, '20120310', 2, '01', 7000, 'Y', null, null, '12:10'), (1, '20120401', 1, '01', 5000, 'N', null, null, '12:10'),
                 (1, '20120131', 1, '02', 40000, 'N', null, null, '12:10'), (2, '20120305', 1, '01', 124000, 'N', null, null, '19:30'),
                 (7, '20120305', 1, '01', 80000, 'N', null, null, '13:30'))
        p (store, day, seq, kind, amt, cancel, whole, refunded, paid);
    insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm)
    values ('I24010200001', '4000', '면'), ('I24010200001', '4002', '밥'), ('I24010200002', '4000', '파스타'), ('I24010200002', '4007', '술'),
           ('I24010200007', '4007', '호떡'); -- another brand
    insert into pi_master (store_idx, prod_cd, prod_nm) values ('I24010200001', '004000', '요리'), ('I24010200002', '004000', '요리');
    insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, amt, menu_dc, code_dc, point_dc, clr_cd)
    select 'I2401020000' || store, day, seq, line, '004000', class, amt, menu, code, point, clr
    from (values (1, '20120228', 1, 1, '4000', 30000, 1000, null, null, null), (1, '20120305', 1, 1, '4000', 62000, null, null, null, null),
                 (1, '20120305', 1, 2, '4000', 500, null, null, null, '04'), (1, '20120310', 1, 1, '4002', 31000, null, null, null, null),
                 (1, '20120310', 2, 1, '4002', 700000, null, null, null, null), (1, '20120401', 1, 1, '4000', 5000, null, null, null, null),
                 (2, '20120305', 1, 1, '4000', 100000, null, null, null, null), (2, '20120305', 1, 2, '4007', 24070, 10, 20, 40, null), (7, '20120305', 1, 1, '4007', 80000, null, null, null, null))
        l (store, day, seq, line, class, amt, menu, code, point, clr);
    insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, amt)
    values ('I24010200001', '20120305', 1, 1, '004000', '004000', 900);
    insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, tot)
    select 'I24010200001', day, pos, case day when '20120310' then 3 else 2 end, '2', kind, 1 -- after an interim one
    from unnest('{20120305, 20120310}'::text[]) day, unnest('{001, 002}'::text[]) pos, unnest('{1, 2}'::text[]) kind
    union all values ('I24010200001', '20120311', '001', 1, '2', '2', 1), ('I24010200001', '20120311', '001', 2, '3', '2', 1),
                     ('I24010200001', '20120311', '001', 2, '2', '2', null), ('I24010200002', '20120311', '001', 2, '2', '2', 1),
                     ('I24010200001', '20110310', '001', 2, '2', '2', 1);
    insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt, bigo)
    select 'I24010200001', * from (values ('20120301', '2', '001', '002', 4000, '간장'), ('20120310', '2', '001', '002', 1000, null),
                                          ('20120310', '2', '002', '004', 3000, null), ('20120310', '2', '003', '006', 500, null),
                                          ('20120310', '1', '002', '002', 800, null), ('20120310', '1', '002', '999', 70, null),
                                          ('20120229', '2', '002', '004', 700, null), ('20120401', '2', '001', '002', 60, null),
                                          ('20120131', '2', '001', '002', 55, null)) a
    union all values ('I24010200002', '20120310', '2', '001', '002', 90, null), ('I24010200007', '20120310', '2', '001', '002', 80, null);
    insert into erp_daily_maintenance_fee (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt, bigo)
    values ('I24010200001', '20120305', '001', '2', '2', 2000, '2월분'), ('I24010200001', '20120305', '000', '2', '1', 300, null),
           ('I24010200001', '20120305', '001', '1', '2', 50, null),
           ('I24010200001', '20120401', '001', '2', '2', 60, null), ('I24010200001', '20120131', '001', '2', '2', 55, null),
           ('I24010200002', '20120305', '001', '2', '2', 90, null),
           ('I24010200002', '20120305', '000', '2', '1', 90, null))");
}};

class March : public test::OneScreen<> {
  protected:
    explicit March(const QString& user = "HEAD") : OneScreen(user, {}, &salesAroundMarch) {}
    ~March() override
    {
        EXPECT_EQ(messages.texts, QStringList());
        QDir(workFolder("Excel")).removeRecursively(); // the next test isn't asked about these workbooks
    }

    // Searched for 강남점 in the month of that day, or on the day.
    Screen& search(const std::function<void()>& show, QDate day = {2012, 3, 10},
                   const QString& store = "강남점")
    {
        Screen& screen = openBeside(show);
        screen.resize(1270, 700);
        for (auto* brand : screen.findChildren<ChoiceFilter*>())
            if (brand->name() == "brand") brand->choose("B24010200001");
        screen.findChild<StoreFilter*>()->setStore(store.isEmpty() ? "" : "I24010200001", store);
        for (auto* month : screen.findChildren<MonthFilter*>())
            month->setMonth(day);
        if (auto* filter = screen.findChild<DayFilter*>()) filter->setDay(day);
        if (auto* period = screen.findChild<PeriodFilter*>())
            period->setPeriod({day.year(), day.month(), 1}, day);
        screen.command(Tool::Refresh);
        test::picture(screen, screen.objectName() + day.toString("-MM"));
        return screen;
    }
    // The cells of a line, joined by "|".
    static QString line(const QWidget& screen, const char* grid, int line)
    {
        return test::cells(screen, grid, line).join('|');
    }
    // What the only job there says, without its blanks.
    static QString printed(const QTemporaryDir& jobs)
    {
        QProcess reader;
        reader.start("pdftotext", {jobs.filePath(QDir(jobs.path()).entryList(QDir::Files).value(0)), "-"});
        reader.waitForFinished(-1);
        return QString(reader.readAll()).remove(QRegularExpression("[\\s\\x01]"));
    }
};

using StoreReports = March;

class MarchAtStore : public March {
  protected:
    MarchAtStore() : March("STORE1") {}
};
