#include "books.h"
#include "ordering/links/bookings.h"
#include "platform/folders.h"
#include "screen/filters/filters.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/narrowing.h"

#include <QComboBox>
#include <QFile>

using namespace ordering::links;
using namespace test;

namespace {

// "더존 IU 관리" with its settings entered, beside those of another franchise.
class BookingSettings : public Links {
  protected:
    BookingSettings()
    {
        set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
        set("ACCOUNTING_KEY", "key of the installation");
        asMaker("delete from edm_franchise_duzon_iu;"
                "insert into edm_franchise_duzon_iu (dzn_franchise_idx, dzn_use_yn) values ('FX', 'N')");
        inSettings([&](QWidget& dialog) {
            for (const auto& [box, text] : {std::pair("EditIP", server("").host),
                                            {"EditPort", QString::number(server("").port)},
                                            {"EditID", server("").user},
                                            {"EditPassword", booksPassword},
                                            {"EditCoCd", "1000"},
                                            {"EditYesanDanwe", "3000"},
                                            {"EditCoNm", "누리봄"},
                                            {"EditIdWrite", "D100"},
                                            {"EditCdWdept", "E2001"},
                                            {"EditAcctLeft1", "10800"},
                                            {"EditAcctRight1", "40100"},
                                            {"EditAcctRight2", "25500"}})
                type(dialog, box, text);
            EXPECT_EQ(press("BtnOK", &dialog), "");
        });
    }
    void inSettings(const std::function<void(QWidget& dialog)>& act)
    {
        inNextDialog(act);
        click(screen, "BtnSetup");
    }
    QString readingFails()
    {
        said();
        EXPECT_FALSE(readBookingServer());
        return said();
    }
    Screen& screen = open(ShowFranchiseDuzonIUForm);
};

// Last month waits to be booked: 강남점 got two deliveries and returned something.
class Bookings : public BookingSettings {
  protected:
    Bookings()
    {
        // On the 31st the demo has nothing to send of last month.
        asMaker("update elg_duzon_iu_log set send_yn = 'N'" + ofMonth +
                ";"
                "truncate erp_store_balju, erp_store_banpum;"
                "insert into erp_duzon_iu_store (dzn_store_idx, dzn_use_yn) values ('I24010200009', 'Y');" +
                shipped("1", "balju", "C", "(1000, 100, '0'), (500, 0, '1'), (0, 0, '0')") +
                shipped("2", "banpum", "A", "(200, 20, '2')", gangnam, first().addMonths(1).addDays(-1)) +
                shipped("3", "balju", "A", "(7000, 700, '0')") +
                shipped("0", "balju", "B", "(3000, 300, '0')", "I24010200004") + // takes no part
                shipped("9", "balju", "B", "(4000, 400, '0')", "I24010200009") + // another franchise
                shipped("6", "banpum", "Y", "(50, 5, '0')") +
                shipped("7", "balju", "B", "(60, 6, '0')", gangnam, first().addDays(-1)) +
                shipped("8", "balju", "B", "(70, 7, '0')", gangnam, first().addMonths(1)) +
                // Of the franchise that 강남점 has left in that month.
                QString(R"(
            insert into elg_duzon_iu_log (franchise_idx, year_month_date, reg_user, send_yn)
            select 'FX', '%1', us_idx, 'N' from directory.erp_user where us_code = 'HEAD';
            insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, v_tax_sum, v_total_sum, nv_tax_sum, nv_total_sum, send_yn)
            values ('FX', '%1', '%2', 1, 9, 0, 4, 'Y');
            insert into sim_fran_duzon_server (franchise_idx, year_month_date, store_idx, dzn_row_id, dzn_row_no, dzn_amt, send_yn)
            select 'FX', '%1', '%2', 'FX', line, 3, 'Y' from generate_series(1, 4) line)")
                    .arg(first().toString("yyyy-MM"), gangnam)
                    .toUtf8());
    }
    // A voucher of last month, of 강남점 unless told otherwise.
    static QByteArray shipped(const QByteArray& key, const QByteArray& kind, const QByteArray& state,
                              const QByteArray& lines, const QByteArray& store = gangnam,
                              const QDate& day = first())
    {
        return "insert into erp_store_" + kind +
               " (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('" + key + "', '" + store +
               "', '" + state + "', '" + day.toString(Qt::ISODate).toLatin1() + "'); insert into erp_store_" +
               kind +
               "_list (jaje_code, balju_list_idx, balju_idx, money_sum, tax_sum, total_sum, tax_sw) "
               "select 'X', concat('" +
               key + "-', m), '" + key + "', m, t, m + t, k from (values " + lines + ") l (m, t, k);";
    }
    void transfer(const std::function<void()>& meanwhile = [] {})
    {
        screen.command(Tool::Refresh);
        const auto user = whenDialogOpens([&](QWidget& dialog) {
            picture(dialog, "transfer");
            meanwhile();
            click(dialog, "BtnDuzonSend");
            dialog.close();
        });
        screen.command(Tool::New);
        delete user;
    }
    QString booked()
    {
        return books.session.value(
            "select string_agg(concat_ws(' ', tp_drcr, cd_acct, trim_scale(amt)), ', ' "
            "order by row_id, row_no) from fi_adocu");
    }
    // A transfer broke off when the books had it, but not yet the program.
    static void cut()
    {
        asMaker("update sim_fran_duzon_server set send_yn = 'N'; update elg_duzon_iu_log set send_yn = 'N'");
    }
    // The orders that still were on their way when the month was booked.
    static void deliverTheRest() { asMaker("update erp_store_balju set jeonpyo_state = 'B'"); }
    // All rows of bookings but those of the month.
    static QString others()
    {
        return ask(R"(
            select concat_ws(' ', (select sum(hashtext(l::text)) from elg_duzon_iu_log l where (franchise_idx, year_month_date) <> (:ours, :month)),
                             (select sum(hashtext(l::text)) from elg_duzon_iu_data_log l where (franchise_idx, year_month_date) <> (:ours, :month)),
                             (select sum(hashtext(l::text)) from sim_fran_duzon_server l where (franchise_idx, year_month_date) <> (:ours, :month))))",
                   {{"ours", "F11062000001"}, {"month", first().toString("yyyy-MM")}});
    }
    static constexpr auto gangnam = "I24010200001";
    static QDate first()
    {
        const QDate today = QDate::currentDate();
        return today.addDays(1 - today.day()).addMonths(-1);
    }
    const QString month = "1 10800 1380, 2 40100 800, 2 25500 80, 2 40100 500";
    const QByteArray ofMonth = " where franchise_idx = 'F11062000001' and year_month_date = '" +
                               first().toString("yyyy-MM").toLatin1() + '\'';
    Books& books = Books::emptied();
};

// "매장코드 설정"
class BookingStores : public Links {
  protected:
    void inStores(const std::function<void(QWidget& stores)>& act)
    {
        inNextDialog(act);
        click(open(ShowFranchiseDuzonIUForm), "BtnStoreLink");
    }
    void edit(const QWidget& stores, const QString& store, const std::function<void(QWidget& entry)>& act)
    {
        gridOf(stores).goTo(test::lineOf(stores, store));
        inNextDialog(act);
        click(stores, "BtnUpdate");
    }
};

} // namespace

TEST_F(BookingSettings, AreAllNeededWhileInUse)
{
    inSettings([&](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "EditPassword")->echoMode(), QLineEdit::Password);
        expectNeeded(dialog, "BtnOK",
                     {{"EditIP", "IP를 확인해주십시오."},
                      {"EditPort", "PORT를 확인해주십시오."},
                      {"EditID", "ID를 확인해주십시오."},
                      {"EditCoCd", "회사코드를 확인해주십시오."},
                      {"EditYesanDanwe", "예산단위코드를 확인해주십시오."},
                      {"EditCoNm", "회사명칭을 확인해주십시오."},
                      {"EditIdWrite", "부서코드를 확인해주십시오."},
                      {"EditCdWdept", "직원코드를 확인해주십시오."},
                      {"EditAcctLeft1", "외상매출금을 확인해주십시오."},
                      {"EditAcctRight1", "상품매출액을 확인해주십시오."},
                      {"EditAcctRight2", "부가세예수금을 확인해주십시오."}});
        type(dialog, "EditIP", "");
        choose(dialog, "EditUseYn", "미사용");
        said();
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(ask("select dzn_use_yn, dzn_ip from edm_franchise_duzon_iu "
                  "where dzn_franchise_idx = 'F11062000001'"),
              "N,");
}

TEST_F(BookingSettings, KeepWhatAColleagueHasChangedMeanwhile)
{
    asMaker("update edm_franchise_duzon_iu set dzn_use_yn = null"); // shown as "사용"
    inSettings([&](QWidget& dialog) {
        asMaker("update edm_franchise_duzon_iu set dzn_acct_cd_right1 = '40111'");
        type(dialog, "EditAcctLeft1", "10899");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(ask("select concat_ws(' ', dzn_id, dzn_co_cd, dzn_yesan_danwe, dzn_co_nm, dzn_id_write, "
                  "dzn_cd_wdept, "
                  "dzn_acct_cd_left1, dzn_acct_cd_right1, dzn_acct_cd_right2, dzn_use_yn) from "
                  "edm_franchise_duzon_iu where dzn_franchise_idx = 'F11062000001'"),
              server("").user + " 1000 3000 누리봄 D100 E2001 10899 40111 25500 Y");
    EXPECT_EQ(readBookingServer()->password, booksPassword);
}

TEST_F(BookingSettings, AreReadWhileInUseAndOfThisVersion)
{
    for (const auto& [change, message] :
         {std::pair("update edm_franchise_duzon_iu set version_no = 1",
                    "버전이 일치하지 않습니다.\nDarevODU를 업데이트 하십시오."),
          {"update edm_franchise_duzon_iu set (version_no, dzn_use_yn) = (2, 'N')",
           "사용안함으로 설정되어있습니다."},
          {"delete from edm_franchise_duzon_iu where dzn_franchise_idx = 'F11062000001'",
           "환경설정을 확인해주십시오."}}) {
        asMaker(change);
        EXPECT_EQ(readingFails(), message);
    }
}

TEST_F(BookingSettings, KeepThePasswordUnderTheKeyOfTheInstallation)
{
    EXPECT_FALSE(
        ask("select string_agg(dzn_password, '') from edm_franchise_duzon_iu").contains(booksPassword));
    asMaker("update edm_franchise_duzon_iu set dzn_password = null");
    EXPECT_EQ(readingFails(), "PASSWORD를 다시 입력해주십시오.");
    set("ACCOUNTING_KEY", "");
    EXPECT_EQ(readingFails(), "암호화 키(ACCOUNTING_KEY)가 설정되지 않았습니다.\n관리자에게 문의하세요.");
    inSettings([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "PASSWORD를 확인해주십시오.");
        type(dialog, "EditPassword", booksPassword);
        EXPECT_EQ(press("BtnOK", &dialog),
                  "암호화 키(ACCOUNTING_KEY)가 설정되지 않았습니다.\n관리자에게 문의하세요.");
        type(dialog, "EditPassword", "");
        choose(dialog, "EditUseYn", "미사용");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(ask("select count(dzn_password) from edm_franchise_duzon_iu"), "0");
}

TEST_F(Bookings, AMonthThatWasPreparedButNotSentIsBookedWhole)
{
    screen.command(Tool::Refresh);
    messages.answers = {1, 2};
    screen.command(Tool::New);
    EXPECT_TRUE(said().endsWith(" 미전송 이력이 존재합니다.|재전송 작업을 진행하겠습니까?"));
    inNextDialog([](QWidget&) {}); // prepared, but not sent
    screen.command(Tool::New);
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    EXPECT_EQ(booked(), month);
}

TEST_F(Bookings, StoresWithoutACodeAreNamedBefore)
{
    asMaker(shipped("4", "balju", "B", "(100, 10, '0')", "I24010200007"));
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "store_nm"), QStringList("강남점"));
    messages.answers = {1, 2};
    screen.command(Tool::New);
    EXPECT_TRUE(messages.last().startsWith("매장코드가 없는 신촌점의 출고는 전송되지 않습니다."));
}

TEST_F(Bookings, AMonthIsBookedOnceLessWhatWasReturnedAndTellsStoreDayAndTax)
{
    transfer();
    const QString text = first().toString("yyyy-MM 상품매출 강남점"),
                  lastDay = first().addMonths(1).addDays(-1).toString("yyyyMMdd");
    EXPECT_EQ(
        books.session.value("select replace(b::text, row_id, 'ID') from fi_adocu b where row_no = 3"),
        QString("(3,3,80.0000,800,80,0,0,0,0,ID,ID,1000,D100,E2001,3000,11,%2,1,\"%1\",%3,*,2,25500,20001,"
                "강남점,S101,강남점,음식점업,한식,장서빈,\"%1\",%2,11,9998800101,\"\",3000")
                .arg(text, lastDay, QDate::currentDate().toString("yyyyMMdd")) +
            QString(",\"\"").repeated(9) + ')');
    EXPECT_EQ(books.session.value("select concat_ws(' ', am_taxstd, tp_tax) from fi_adocu where row_no = 4"),
              "500 13");

    transfer();
    EXPECT_TRUE(messages.last().endsWith(" 전송 이력이 존재합니다."));
    EXPECT_EQ(booked(), month);

    screen.command(Tool::Refresh);
    EXPECT_EQ(
        captioned(screen, "DBAdvGrid1", 0),
        first().toString("상태 완료|일자 yyyy-MM|매장명 강남점|더존코드 S101|과세건수 2|과세공급가 "
                         "800|과세부가세 80|과세합계금액 880|면세건수 1|면세공급가 500|면세합계금액 500"));
    EXPECT_EQ(gridOf(screen).lineCount(), 1);
    picture(screen, "month");
    screen.command(Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Report") + "/더존전송_(" +
                              QDate::currentDate().toString(Qt::ISODate) + ").xlsx"));
}

TEST_F(Bookings, ALateOrderFollowsAlone)
{
    transfer();
    deliverTheRest();
    asMaker("update elg_duzon_iu_log set (resend_count, create_date) = (null, '2026-01-02')" + ofMonth);
    transfer();
    EXPECT_TRUE(messages.texts.contains("추가전송 작업을 진행하겠습니까?"));
    const QString late = month + ", 1 10800 7700, 2 40100 7000, 2 25500 700";
    EXPECT_EQ(booked(), late);
    EXPECT_EQ(ask("select create_date::date from elg_duzon_iu_log" + ofMonth), "2026-01-02")
        << "an addition doesn't prepare the month anew";
    asMaker(shipped("4", "balju", "B", "(100, 10, '0')", "I24010200002")); // nothing more of 강남점
    transfer();
    EXPECT_EQ(booked(), late + ", 1 10800 110, 2 40100 100, 2 25500 10");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "store_nm"), (QStringList{"강남역점", "강남점"}));
}

TEST_F(Bookings, WhatIsTakenBackOrExchangedForTheSameTotalIsBookedBack)
{
    asMaker(shipped("4", "balju", "B", "(100, 10, '0')", "I24010200002"));
    transfer();
    QString before = booked();
    asMaker("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = '4'");
    transfer();
    EXPECT_EQ(booked(), before + ", 1 10800 -110, 2 40100 -100, 2 25500 -10");

    asMaker("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = '4'");
    transfer();
    before = booked();
    asMaker("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = '4';" +
            shipped("5", "balju", "B", "(110, 0, '1')", "I24010200002"));
    transfer();
    EXPECT_EQ(booked(), before + ", 1 10800 0, 2 40100 -100, 2 25500 -10, 2 40100 110");
}

// An order leaves later than it was booked, and would be in the books of both months.
TEST_F(Bookings, OfAMonthThatHasChangedSinceWaitAndAreNamedWithTheNext)
{
    transfer();
    asMaker(
        "update erp_store_balju set chulgo_date = chulgo_date + interval '1 month' where balju_idx = '1'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "send_yn"), QStringList("대기"));
    screen.findChild<MonthFilter*>()->setMonth(QDate::currentDate());
    screen.command(Tool::Refresh);
    said();
    messages.answers = {2};
    screen.command(Tool::New);
    EXPECT_TRUE(said().startsWith(first().toString("yyyy-MM에 전송되지 않은 내역이 있습니다.\n")));
}

TEST_F(Bookings, WhatWasBookedStaysWhenAStoreNoLongerTakesPart)
{
    transfer();
    asMaker("update erp_duzon_iu_store set dzn_use_yn = 'N' where dzn_store_idx = 'I24010200001';" +
            shipped("4", "balju", "B", "(100, 10, '0')", "I24010200002"));
    transfer();
    EXPECT_EQ(booked(), month + ", 1 10800 110, 2 40100 100, 2 25500 10");
    EXPECT_EQ(ask("select sum(v_total_sum)::integer from elg_duzon_iu_data_log" + ofMonth +
                  " and store_idx = 'I24010200001'"),
              "880");
}

TEST_F(Bookings, OtherMonthsAndFranchisesStayAsTheyAre)
{
    const Neighbour neighbour;
    asMaker(R"(
        insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, v_tax_sum, v_total_sum, nv_tax_sum, nv_total_sum, send_yn)
        values ('F11062000001', '2020-01', 'I24010200001', 0, 5, 0, 0, 'N');
        insert into sim_fran_duzon_server (franchise_idx, year_month_date, store_idx, dzn_row_id, dzn_row_no, dzn_amt, send_yn)
        values ('F11062000001', '2020-01', 'I24010200001', 'X', 1, 5, 'N'))");
    const QString before = others();
    transfer();
    deliverTheRest();
    transfer();
    EXPECT_EQ(others(), before);
}

TEST_F(Bookings, AMonthIsDoneWhenAllWhoLookAfterItsStoresHaveBooked)
{
    asMaker("delete from elg_duzon_iu_log");
    asMaker(shipped("4", "balju", "B", "(100, 10, '0')", "I24010200002"));
    const auto sendAs = [&](const QString& user) {
        become(user);
        Screen& month = open(ShowFranchiseDuzonIUForm);
        month.command(Tool::Refresh);
        const QStringList stores = column(month, "DBAdvGrid1", "store_nm");
        inNextDialog([](QWidget& dialog) {
            click(dialog, "BtnDuzonSend");
            EXPECT_FALSE(find(dialog, "BtnDuzonSend")->isEnabled()) << "sent is sent";
        });
        month.command(Tool::New);
        EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
        inNextDialog([&](QWidget& details) { EXPECT_EQ(column(details, "DBAdvGrid1", "store_nm"), stores); });
        showBookedStores(&month, first().toString("yyyy-MM"));
        return ask("select send_yn from elg_duzon_iu_log") + ' ' + stores.join(' ');
    };
    EXPECT_EQ(sendAs("HEADSTORE"), "N 강남역점");
    EXPECT_TRUE(messages.texts.contains("전송 작업을 진행하겠습니까?"));
    EXPECT_EQ(booked(), "1 10800 110, 2 40100 100, 2 25500 10");
    EXPECT_EQ(ask("select string_agg(send_yn, '' order by store_idx) from elg_duzon_iu_data_log" + ofMonth),
              "NY")
        << "강남점 still waits";
    EXPECT_EQ(sendAs("HEAD"), "Y 강남역점 강남점");
    EXPECT_EQ(ask("select count(*) from duzon_iu_due" + ofMonth + " and amount <> 0"), "0")
        << "nothing is booked twice";
}

TEST_F(BookingSettings, TheYearsGoBackToTheFirstOrder)
{
    asMaker("insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date) "
            "values ('old', 'I24010200001', 'B', '2019-05-01')");
    become("HEAD");
    EXPECT_GE(
        find<QComboBox>(open(ShowFranchiseDuzonIUForm), "OptionYear")->findText("2019", Qt::MatchStartsWith),
        0);
}

TEST_F(Bookings, TaxOnTaxFreeGoodsIsBookedToo)
{
    asMaker(shipped("5", "balju", "B", "(30, 3, '1')", "I24010200003"));
    transfer();
    EXPECT_EQ(books.session.value("select string_agg(concat_ws(' ', tp_drcr, cd_acct, trim_scale(amt)), ', ' "
                                  "order by row_no) from fi_adocu where nm_partner = '분당점'"),
              "1 10800 33, 2 25500 3, 2 40100 30");
}

TEST_F(Bookings, AVoucherIsBookedWholeOrNotAtAll)
{
    books.session.script("alter table fi_adocu add constraint closed check (cd_acct <> '25500')");
    transfer();
    EXPECT_TRUE(messages.last().startsWith("전송 오류:강남점 ("));
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, AfterACutBetweenTheCommitsNothingIsBookedTwiceNorOverAnotherAmount)
{
    transfer();
    cut();
    // Another company's voucher under the same number is none of ours.
    books.session.script("update fi_adocu set cd_company = '2000' where row_no = 1");
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    books.session.script("delete from fi_adocu where cd_company = '2000'");
    EXPECT_EQ(booked(), month);

    cut();
    deliverTheRest();
    transfer();
    EXPECT_TRUE(messages.last().startsWith("전송 오류:강남점 (") &&
                messages.last().contains("): 더존에 금액이 다른 전표"))
        << messages.last().toStdString();
    EXPECT_EQ(booked(), month);
}

TEST_F(Bookings, TheSlowerOfTwoUsersBooksNothing)
{
    transfer([] { asMaker("update sim_fran_duzon_server set dzn_amt = dzn_amt + 1"); }); // prepared anew
    EXPECT_TRUE(messages.last().startsWith("전송 오류:"));
    std::optional<Rival> rival;
    transfer([&] {
        rival.emplace(login.database,
                      "call lock_duzon_iu('F11062000001'); update sim_fran_duzon_server set send_yn = 'Y'");
    });
    EXPECT_TRUE(messages.last().startsWith("전송 오류:"));
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, NothingIsBookedWithoutSettingsAServerOrAPreparation)
{
    const auto failsAfter = [&](const QByteArray& change) {
        asMaker(change);
        transfer();
        return messages.last();
    };
    EXPECT_EQ(failsAfter("update edm_franchise_duzon_iu set dzn_use_yn = 'N'"),
              "사용안함으로 설정되어있습니다.");
    EXPECT_TRUE(failsAfter("update edm_franchise_duzon_iu set (dzn_use_yn, dzn_port) = ('Y', 1)")
                    .startsWith("더존 서버 연결 오류:"));
    asMaker("drop procedure sp_fran_duzon_in_date_sim");
    transfer([] { ADD_FAILURE() << "offers what was prepared before"; });
    EXPECT_TRUE(messages.last().startsWith("생성작업에 실패하였습니다:"));
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, AStoreDeletedWhileItWaitsIsBookedOnce)
{
    transfer([&] { asMaker("delete from elg_duzon_iu_data_log" + ofMonth); });
    transfer();
    EXPECT_EQ(booked(), month);
}

TEST_F(Bookings, TheSimulationOnlyMarks)
{
    TDM::instance().IniInfo.WriteString("OPTION", "MODE", "DEBUG");
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, TheBooksTakeWholeWon)
{
    asMaker(shipped("4", "balju", "B", "(90.9091, 9.0909, '0')"));
    transfer();
    EXPECT_EQ(booked(), "1 10800 1480, 2 40100 891, 2 25500 89, 2 40100 500");
    EXPECT_EQ(
        books.session.value("select concat_ws(' ', am_taxstd, am_addtax) from fi_adocu where row_no = 3"),
        "891 89");
}

TEST_F(Bookings, TheHistoryTellsEachMonthLatestFirst)
{
    transfer();
    asMaker("insert into elg_duzon_iu_log (franchise_idx, year_month_date, reg_user) "
            "select franchise_idx, to_char(current_date, 'YYYY-MM'), reg_user from elg_duzon_iu_log "
            "where franchise_idx = 'F11062000001' limit 1;"
            "update elg_duzon_iu_log set create_date = '2026-01-02 03:04'");
    inNextDialog([&](QWidget& history) {
        EXPECT_GT(gridOf(history).lineCount(), 0) << "this year's at once";
        history.findChild<PeriodFilter*>()->setPeriod(first(), first());
        click(history, "BtnOpen");
        EXPECT_EQ(gridOf(history).lineCount(), 1);
        EXPECT_EQ(captioned(history, "DBAdvGrid1", 0),
                  first().toString("전송상태 완료|발행일자 yyyy-MM|작업일자 2026-01-02 03:04:00|작업자 "
                                   "김하늘|버전 2|과세건수 2|과세공급가 800|과세부가세 80|과세합계금액 880|"
                                   "면세건수 1|면세합계금액 500"));
        history.findChild<PeriodFilter*>()->setPeriod(first(), QDate::currentDate());
        click(history, "BtnOpen");
        EXPECT_EQ(column(history, "DBAdvGrid1", "year_month_date"),
                  (QStringList{QDate::currentDate().toString("yyyy-MM"), first().toString("yyyy-MM")}));
    });
    click(screen, "BtnSendHistory");
}

TEST_F(Bookings, ADeletedStoreStartsAnew)
{
    transfer();
    books.session.script("delete from fi_adocu");
    asMaker("insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, send_yn) "
            "select franchise_idx, year_month_date, 'I24010200006', 'Y' from elg_duzon_iu_log on conflict do "
            "nothing");
    const QString others = ask("select count(*) from elg_duzon_iu_data_log");
    inNextDialog([&](QWidget& history) {
        history.findChild<PeriodFilter*>()->setPeriod(first(), first());
        click(history, "BtnOpen");
        inNextDialog([&](QWidget& details) {
            EXPECT_EQ(
                captioned(details, "DBAdvGrid1", 0),
                first().toString("상태 완료|일자 yyyy-MM|매장명 강남점|더존코드 20001|과세건수 2|과세공급가 "
                                 "800|과세부가세 80|과세합계금액 880|면세건수 1|면세공급가 500|"
                                 "면세합계금액 500"));
            click(details, "BtnExcel");
            EXPECT_TRUE(QFile::exists(workFolder("Report") + "/더존전송_(" +
                                      QDate::currentDate().toString(Qt::ISODate) + ").xlsx"));
            click(details, "BtnDelete");
            EXPECT_TRUE(messages.last().startsWith(first().toString("선택하신 자료는 ( yyyy-MM : 강남점 )")));
            EXPECT_EQ(column(details, "DBAdvGrid1", "store_nm"), QStringList("홍대점"));
        });
        click(history, "BtnDetail");
        EXPECT_EQ(cell(history, "DBAdvGrid1", 0, "v_total_sum"), "") << "강남점 was all of it";
    });
    click(screen, "BtnSendHistory");
    EXPECT_EQ(ask("select count(*) + 1 from elg_duzon_iu_data_log"), others);
    transfer();
    EXPECT_EQ(booked(), month);
}

TEST_F(BookingStores, AreThoseOfTheUserWithTheirCodesAndOpenAtFirst)
{
    become("HEADSTORE");
    inStores([](QWidget& stores) {
        EXPECT_EQ(column(stores, "DBAdvGrid1", "store_nm"), (QStringList{"강남역점", "분당점", "홍대점"}));
    });

    become("HEAD");
    asMaker("update directory.ecm_store_info set store_use = 'N' where store_nm = '홍대점'");
    inStores([&](QWidget& stores) {
        EXPECT_FALSE(column(stores, "DBAdvGrid1", "store_nm").contains("홍대점"))
            << "closed stores are left out at first";
        expectNarrowing(*stores.findChild<ReportScreen*>(),
                        {{"OptionBrand", "달보드레분식", "store_nm", {"신촌점"}},
                         {"OptionStoreNm", "강남", "store_nm", {"강남점", "강남역점"}},
                         {"OptionDznUse", "적용", "store_nm", {"강남점", "강남역점", "분당점"}},
                         {"OptionDznUse", "미적용", "store_nm", {"신촌점", "수원시청점"}}});
        EXPECT_EQ(captioned(stores, "DBAdvGrid1", test::lineOf(stores, "강남점")),
                  "브랜드명 누리봄밥상|매장명 강남점|개폐점 개점|연동코드 S101|거래처코드 20001|"
                  "사업자코드 999-88-00101|적용여부 적용");
        choose(stores, "OptionStoreUse", "폐점");
        EXPECT_EQ(column(stores, "DBAdvGrid1", "store_use"), QStringList(3, "폐점"));
    });
}

TEST_F(BookingStores, NeedCodesAndABusinessNumberToTakePart)
{
    inStores([&](QWidget& stores) {
        edit(stores, "신촌점", [&](QWidget& entry) {
            type(entry, "EditDznCode", "S1");
            type(entry, "EditDznCodeCompany", "2");
            type(entry, "EditDznNoCompany", "1");
            expectNeeded(entry, "BtnOK",
                         {{"EditDznCode", "더존코드를 확인해주십시오."},
                          {"EditDznCodeCompany", "거래처코드를 확인해주십시오."},
                          {"EditDznNoCompany", "사업자번호를 확인해주십시오."}});
            for (const auto& [number, use] :
                 {std::pair("123-45-678", "미적용"), {"123-45-678", "적용"}, {"123-45-67890", "적용"}}) {
                messages.texts.clear();
                choose(entry, "EditDznUse", use);
                type(entry, "EditDznNoCompany", number);
                click(entry, "BtnOK");
                EXPECT_EQ(said(), number == QString("123-45-67890") ? "" : "사업자번호를 확인해주십시오.");
            }
        });
        EXPECT_EQ(shown(stores, test::lineOf(stores, "신촌점")),
                  "달보드레분식|신촌점|개점|S1|2|123-45-67890|적용");
    });
}

TEST_F(BookingStores, WhoTakesNoPartMayKeepAnUnfinishedNumber)
{
    asMaker("update erp_duzon_iu_store set dzn_no_company = '123' where dzn_use_yn = 'N'");
    inStores([&](QWidget& stores) {
        edit(stores, "수원시청점", [&](QWidget& entry) {
            type(entry, "EditDznCode", "S9");
            choose(entry, "EditDznUse", "적용");
            EXPECT_EQ(press("BtnOK", &entry), "사업자번호를 확인해주십시오.");
            choose(entry, "EditDznUse", "미적용");
            EXPECT_EQ(press("BtnOK", &entry), "");
        });
        edit(stores, "수원시청점", [&](QWidget& entry) {
            type(entry, "EditDznNoCompany", "");
            EXPECT_EQ(press("BtnOK", &entry), "");
        });
    });
    EXPECT_EQ(ask("select concat_ws('|', dzn_duzon_iu_code, dzn_code_company, dzn_use_yn, "
                  "dzn_no_company) from erp_duzon_iu_store where dzn_store_idx = 'I24010200004'"),
              "S9|20004|N");
}
