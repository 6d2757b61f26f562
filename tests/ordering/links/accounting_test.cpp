/*
 * Tests the links to accounting: monthly sales vouchers, the booking codes of stores, payment link
 * codes and the settings behind them. Two databases take part, the program's own, which asMaker()
 * changes and ask() reads, and one that Books creates to play the accounting side. A transfer
 * prepares lines from orders and returns, writes them to fi_adocu and marks them as sent in the
 * program's own tables, and several tests step in between. Handlers for dialogs have to be
 * registered with whenDialogOpens() before the click that opens the dialog.
 */
#include "links_fixture.h"
#include "ordering/links/accounting.h"
#include "ordering/links/bookings.h"
#include "platform/folders.h"
#include "screen/filters/filters.h"
#include "screen/reports/report.h"
#include "support/chain.h"
#include "support/narrowing.h"
#include "support/server.h"

#include <bit>
#include <QComboBox>
#include <QDialog>
#include <QFile>
#include <QLabel>
#include <QStringDecoder>
#include <QtEndian>

using namespace ordering::links;
using namespace test;

namespace {

// Semicolon, brace and equals sign have a meaning in an ODBC connection string, so this password
// only works where it is quoted.
const QString password = "a;b}c=d";

// An accounting database on the server of the tests, with a login of the same name.
struct Books {
    Books()
    {
        // The lock belongs to this session and so lasts until admin is destroyed, after the
        // destructor has dropped the database. A second run on the same server waits here until
        // then.
        admin.open(server("postgres"));
        admin.script("select pg_advisory_lock(1)"); // the server has one database of that name
        // An aborted run may have left the database or the role behind, and creating them again
        // would fail.
        drop();
        // PostgreSQL refuses to create a database inside a transaction block, and statements sent
        // as one string form such a block. Hence a call for each.
        admin.script(R"(create role "NEOE" login)");
        admin.script(R"(create database "NEOE" owner "NEOE")");
        // Signs in as the owner, so the tables belong to NEOE, the login that the iCube test uses
        // to read them.
        db::Server own = server("NEOE");
        own.user = "NEOE";
        session.open(own);
        // Around the accounts that the picker offers are some that miss by one column: 10200 by
        // drcr_fg, 10500 by group_cd and 10400 by co_cd, and in the same way 40200, 40300 and
        // 40400. Division 1009 exists in both companies, so a lookup by division alone would find
        // two.
        session.script(R"(
            create table za_company_riduvi (co_cd, co_nm, fr_dt, to_dt) as values ('1000', '누리봄 ', '20240101', '20241231'), ('2000', '달보', '', '');
            create table za_div_riduvi (co_cd, div_cd, div_nm, reg_nb, ceo_nm) as
            values ('1000', '1001', '강남', '1234567890', '김'), ('1000', '1009', '역삼', '2234567890', '이'), ('2000', '1009', '남', null, null);
            create table za_acct_riduvi (co_cd, acct_cd, acct_nm, group_cd, drcr_fg) as
            values ('1000', '10100', '현금', '1110', '1'), ('1000', '10800', '외상', '1110', '1'), ('1000', '40100', '상품', '4110', '2'), ('1000', '40150', '제품', '4110', '2'),
                   ('1000', '10300', '예금', '1110', '1'),
                   ('1000', '10200', '대손', '1110', '2'), ('1000', '10500', '이자', '9110', '1'), ('2000', '10400', '당좌', '1110', '1'),
                   ('1000', '40200', '할인', '4110', '1'), ('1000', '40300', '잡손', '9110', '2'), ('2000', '40400', '제품', '4110', '2');
            create table fi_adocu (row_no integer, no_doline integer, amt numeric(19, 4), am_taxstd numeric, am_addtax numeric,
                                   am_supply1 numeric, am_tax1 numeric, nm_mngd5 numeric, nm_mngd6 numeric))");
        // These columns are not null, so a transfer that leaves one out fails at the insert. Their
        // order is also that of the row text which a test compares as a whole.
        for (const QByteArray& column : QByteArray("row_id no_docu cd_company cd_wdept id_write cd_pc "
                                                   "cd_docu dt_acct st_docu nm_pumm dt_write no_tax tp_drcr "
                                                   "cd_acct cd_partner nm_partner cd_mngd1 nm_mngd1 tp_job "
                                                   "cls_job nm_ceo nm_note dt_start tp_tax no_company "
                                                   "st_tax cd_bizarea md_tax1 cd_mngd2 nm_mngd2 cd_mngd3 "
                                                   "nm_mngd3 cd_mngd4 nm_mngd4 nm_mngd7 jeonjasend15_yn")
                                            .split(' '))
            session.script("alter table fi_adocu add " + column + " varchar(100) not null");
    }
    ~Books()
    {
        session.close();
        drop();
    }
    void drop()
    {
        // The database goes first, since PostgreSQL doesn't drop a role that still owns one. Force
        // ends connections that are still open to it.
        admin.script(R"(drop database if exists "NEOE" with (force))");
        admin.script(R"(drop role if exists "NEOE")");
    }
    const QString host = server("NEOE").host, port = QString::number(server("NEOE").port);
    db::Session admin, session;
};

// Begins each test with saved settings and a month ready to be sent. 강남점 has an order of 1000 with
// 100 tax and 500 untaxed, and a return of 200 with 20 tax. That leaves 800, 80 and 500, together
// 1380. The other vouchers each have something that keeps them out: the state, the day, the store
// or the franchise.
class Bookings : public Links {
  protected:
    Bookings()
    {
        set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
        set("ACCOUNTING_KEY", "key of the installation");
        // Leaves a row of another franchise in the table, so settings that are read or saved
        // without regard to the franchise show up.
        asMaker("delete from edm_franchise_duzon_iu;"
                "insert into edm_franchise_duzon_iu (dzn_franchise_idx, dzn_use_yn) values ('FX', 'N')");
        // Has to be waiting before BtnSetup is clicked, as the dialog is filled, saved and closed
        // from in here.
        whenDialogOpens([&](QWidget& dialog) {
            for (const auto& [box, text] : {std::pair("EditIP", books.host),
                                            {"EditPort", books.port},
                                            {"EditID", server("").user},
                                            {"EditPassword", password},
                                            {"EditCoCd", "1000"},
                                            {"EditYesanDanwe", "3000"},
                                            {"EditCoNm", "누리봄"},
                                            {"EditIdWrite", "D100"},
                                            {"EditCdWdept", "E2001"},
                                            {"EditAcctLeft1", "10800"},
                                            {"EditAcctRight1", "40100"},
                                            {"EditAcctRight2", "25500"}})
                type(dialog, box, text);
            EXPECT_EQ(find<QLineEdit>(dialog, "EditPassword")->echoMode(), QLineEdit::Password);
            picture(dialog, "settings");
            click(dialog, "BtnOK");
            dialog.close();
        });
        click(screen, "BtnSetup");
        // On the 31st the demo has nothing to send of last month.
        asMaker("update elg_duzon_iu_log set send_yn = 'N'" + ofMonth +
                ";"
                "delete from erp_store_balju; delete from erp_store_banpum;"
                "insert into erp_duzon_iu_store (dzn_store_idx, dzn_use_yn) values ('I24010200009', 'Y');" +
                shipped("1", "balju", "C", "(1000, 100, '0'), (500, 0, '1'), (0, 0, '0')") +
                shipped("2", "banpum", "A", "(200, 20, '2')", gangnam, first().addMonths(1).addDays(-1)) +
                shipped("3", "balju", "A", "(7000, 700, '0')") +
                shipped("0", "balju", "B", "(3000, 300, '0')", "I24010200004") + // takes no part
                shipped("9", "balju", "B", "(4000, 400, '0')", "I24010200009") + // another franchise
                shipped("6", "banpum", "Y", "(50, 5, '0')") +
                shipped("7", "balju", "B", "(60, 6, '0')", gangnam, first().addDays(-1)) +
                shipped("8", "balju", "B", "(70, 7, '0')", gangnam, first().addMonths(1)));
        // Of the franchise that 강남점 has left in that month.
        asMaker(QString(R"(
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
        // The key of a line is made of the voucher's key and the net amount, such as 1-1000 and
        // 1-500, so two lines of equal amount in one voucher would share a key. The total is net
        // plus tax, 1100 for the first line.
        return "insert into erp_store_" + kind +
               " (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('" + key + "', '" + store +
               "', '" + state + "', '" + day.toString(Qt::ISODate).toLatin1() + "'); insert into erp_store_" +
               kind +
               "_list (jaje_code, balju_list_idx, balju_idx, money_sum, tax_sum, total_sum, tax_sw) "
               "select 'X', concat('" +
               key + "-', m), '" + key + "', m, t, m + t, k from (values " + lines + ") l (m, t, k);";
    }
    // Takes the month through refresh, preparation and sending. The dialog opens when the lines
    // are prepared, and meanwhile() runs before its send button is clicked, which is where a test
    // can play another user.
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
        // When the preparation fails no dialog opens. The handler would then stay behind and act
        // on the next dialog of the test.
        delete user;
    }
    // Gives the lines in the books as tp_drcr, account and amount, voucher by voucher. trim_scale
    // makes 80 of 80.0000. Without a line string_agg gives null, which the tests compare as an
    // empty text.
    QString booked()
    {
        return books.session.value(
            "select string_agg(concat_ws(' ', tp_drcr, cd_acct, trim_scale(amt)), ', ' "
            "order by row_id, row_no) from fi_adocu");
    }
    static constexpr auto gangnam = "I24010200001";
    static QDate first()
    {
        const QDate today = QDate::currentDate();
        // Goes to the first of this month before it steps back. From 31 March a step back alone
        // ends on the last day of February, and the 30 days taken off after that would lead into
        // January.
        return today.addDays(1 - today.day()).addMonths(-1);
    }
    const QString month = "1 10800 1380, 2 40100 800, 2 25500 80, 2 40100 500";
    // Begins with where, so it goes right behind the table's name, and a caller adds conditions
    // with and.
    const QByteArray ofMonth = " where franchise_idx = 'F11062000001' and year_month_date = '" +
                               first().toString("yyyy-MM").toLatin1() + '\'';
    // Stands before screen so that the accounting database exists by the time the screen opens;
    // members are initialised in this order.
    Books books;
    Screen& screen = open(ShowFranchiseDuzonIUForm);
};

} // namespace

TEST_F(Bookings, TheSettingsKeepWhatAColleagueHasChangedMeanwhile)
{
    asMaker("update edm_franchise_duzon_iu set dzn_use_yn = null"); // shown as "사용"
    whenDialogOpens([&](QWidget& dialog) {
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
        // Comes after the dialog has read its values. Saving must write the 10899 typed next and
        // leave this 40111 alone, instead of putting back the 40100 that was loaded.
        asMaker("update edm_franchise_duzon_iu set dzn_acct_cd_right1 = '40111'");
        type(dialog, "EditAcctLeft1", "10899");
        click(dialog, "BtnOK");
        dialog.close();
    });
    click(screen, "BtnSetup");
    // The null that the dialog showed as 사용 ends up as Y, though the user never touched that box.
    EXPECT_EQ(ask("select concat_ws(' ', dzn_id, dzn_co_cd, dzn_yesan_danwe, dzn_co_nm, dzn_id_write, "
                  "dzn_cd_wdept, "
                  "dzn_acct_cd_left1, dzn_acct_cd_right1, dzn_acct_cd_right2, dzn_use_yn) from "
                  "edm_franchise_duzon_iu where dzn_franchise_idx = 'F11062000001'"),
              server("").user + " 1000 3000 누리봄 D100 E2001 10899 40111 25500 Y");
    EXPECT_EQ(readBookingServer()->password, password);

    // The changes add up. version_no is still 1 in the second round, so its message also shows
    // that use is looked at before the version.
    for (const auto& [change, message] :
         {std::pair("version_no = 1", "버전이 일치하지 않습니다.\nDarevODU를 업데이트 하십시오."),
          {"dzn_use_yn = 'N'", "사용안함으로 설정되어있습니다."}}) {
        asMaker(QByteArray("update edm_franchise_duzon_iu set ") + change);
        EXPECT_FALSE(readBookingServer());
        EXPECT_EQ(messages.last(), message);
    }
    transfer();
    EXPECT_EQ(booked(), "");
    asMaker("update edm_franchise_duzon_iu set (version_no, dzn_use_yn, dzn_password) = (2, 'Y', null)");
    EXPECT_FALSE(readBookingServer());
    EXPECT_EQ(messages.last(), "PASSWORD를 다시 입력해주십시오.");
    set("ACCOUNTING_KEY", "");
    EXPECT_FALSE(readBookingServer());
    EXPECT_EQ(messages.last(), "암호화 키(ACCOUNTING_KEY) 설정을 확인해주십시오.");
    whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "PASSWORD를 확인해주십시오.");
        type(dialog, "EditPassword", password);
        EXPECT_EQ(press("BtnOK", &dialog), "암호화 키(ACCOUNTING_KEY) 설정을 확인해주십시오.");
        // Settings that are switched off may be incomplete, so the same button now saves without a
        // password and without an IP.
        type(dialog, "EditPassword", "");
        type(dialog, "EditIP", "");
        choose(dialog, "EditUseYn", "미사용");
        EXPECT_EQ(press("BtnOK", &dialog), "");
        dialog.close();
    });
    said();
    click(screen, "BtnSetup");
    // concat_ws leaves out nulls but would set a separator before an empty text. A bare N
    // therefore means that address and password are null.
    EXPECT_EQ(ask("select concat_ws(' ', dzn_use_yn, dzn_ip, dzn_password) from edm_franchise_duzon_iu "
                  "where dzn_franchise_idx = 'F11062000001'"),
              "N");
    asMaker("delete from edm_franchise_duzon_iu where dzn_franchise_idx = 'F11062000001'");
    EXPECT_FALSE(readBookingServer());
    EXPECT_EQ(messages.last(), "환경설정을 확인해주십시오.");
}

// Follows one month from its first sending through later corrections. What is in the books isn't
// changed any more; a later transfer adds a voucher with the difference between what the orders
// now come to and what was booked before.
TEST_F(Bookings, TheMonthIsBookedOnceAndALateOrderFollowsAlone)
{
    const Neighbour neighbour(login.database);
    EXPECT_FALSE(ask("select string_agg(dzn_password, '') from edm_franchise_duzon_iu").contains(password));
    // An unsent store of a month long past. Sending last month must leave it as it is, which
    // others() watches over.
    asMaker(R"(
        insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, v_tax_sum, v_total_sum, nv_tax_sum, nv_total_sum, send_yn)
        values ('F11062000001', '2020-01', 'I24010200001', 0, 5, 0, 0, 'N');
        insert into sim_fran_duzon_server (franchise_idx, year_month_date, store_idx, dzn_row_id, dzn_row_no, dzn_amt, send_yn)
        values ('F11062000001', '2020-01', 'I24010200001', 'X', 1, 5, 'N'))");
    // Adds up a hash for each row outside of the tested franchise and month. The sum doesn't
    // depend on the order of rows, so it is equal at the end unless a transfer has touched someone
    // else's.
    const auto others = [] {
        return ask(R"(
            select concat_ws(' ', (select sum(hashtext(l::text)) from elg_duzon_iu_log l where (franchise_idx, year_month_date) <> (:ours, :month)),
                             (select sum(hashtext(l::text)) from elg_duzon_iu_data_log l where (franchise_idx, year_month_date) <> (:ours, :month)),
                             (select sum(hashtext(l::text)) from sim_fran_duzon_server l where (franchise_idx, year_month_date) <> (:ours, :month))))",
                   {{"ours", "F11062000001"}, {"month", first().toString("yyyy-MM")}});
    };
    const QString before = others();
    screen.command(Tool::Refresh);
    // Agrees to the first message and declines the second, which asks whether to send again.
    messages.answers = {1, 2};
    screen.command(Tool::New);
    EXPECT_TRUE(said().endsWith(" 미전송 이력이 존재합니다.|재전송 작업을 진행하겠습니까?"));
    whenDialogOpens([](QWidget& dialog) { dialog.close(); }); // prepared, but not sent
    screen.command(Tool::New);
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    EXPECT_EQ(booked(), month);
    const QString text = first().toString("yyyy-MM 상품매출 강남점"),
                  lastDay = first().addMonths(1).addDays(-1).toString("yyyyMMdd");
    // Compares the whole third line, the tax of 80 on 800, in the order of the table's columns.
    // The voucher's number stands in two of them and is replaced by ID, as it can't be written
    // down beforehand.
    EXPECT_EQ(
        books.session.value("select replace(b::text, row_id, 'ID') from fi_adocu b where row_no = 3"),
        QString("(3,3,80.0000,800,80,0,0,0,0,ID,ID,1000,D100,E2001,3000,11,%2,1,\"%1\",%3,*,2,25500,20001,"
                "강남점,S101,강남점,음식점업,한식,장서빈,\"%1\",%2,11,9998800101,\"\",3000")
                .arg(text, lastDay, QDate::currentDate().toString("yyyyMMdd")) +
            QString(",\"\"").repeated(9) + ')');
    // The untaxed 500 has 13 as its tp_tax, where the line above has 11.
    EXPECT_EQ(books.session.value("select concat_ws(' ', am_taxstd, tp_tax) from fi_adocu where row_no = 4"),
              "500 13");
    // Nothing has changed since, so this transfer must add nothing. Lines booked twice would show
    // in the next comparison with booked().
    transfer();
    EXPECT_TRUE(messages.last().endsWith(" 전송 이력이 존재합니다."));
    EXPECT_EQ(shown(screen), first().toString("완료|yyyy-MM|강남점|S101|2|800|80|880|1|500|500"));
    EXPECT_EQ(gridOf(screen).lineCount(), 1);
    picture(screen, "month");
    screen.command(Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Report") + "/더존전송_(" +
                              QDate::currentDate().toString(Qt::ISODate) + ").xlsx"));

    // Order 3 leaves state A, in which it wasn't counted, and brings 7000 and 700. They get a
    // voucher of their own over 7700, and the 1380 stays as booked.
    asMaker("update erp_store_balju set jeonpyo_state = 'B';"
            "update elg_duzon_iu_log set (resend_count, create_date) = (null, '2026-01-02')" +
            ofMonth);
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
    // Back in state A the order no longer counts. Its voucher stays in the books, and a second one
    // with the negative amounts brings the 110 down to 0.
    asMaker("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = '4'"); // taken back
    transfer();
    const QString back =
        late + ", 1 10800 110, 2 40100 100, 2 25500 10, 1 10800 -110, 2 40100 -100, 2 25500 -10";
    EXPECT_EQ(booked(), back);
    // Taxed goods are exchanged for others of the same total; 강남점 no longer takes part.
    asMaker("update erp_duzon_iu_store set dzn_use_yn = 'N' where dzn_store_idx = 'I24010200001';" +
            shipped("5", "balju", "B", "(110, 0, '1'), (-100, -10, '0')", "I24010200002"));
    // The new order comes to 0 in total, 110 untaxed against -100 and -10, but moves money between
    // accounts. A voucher has to follow all the same, with 0 in its first line; looking at the
    // total alone would miss it.
    transfer();
    EXPECT_EQ(booked(), back + ", 1 10800 0, 2 40100 -100, 2 25500 -10, 2 40100 110");
    // 880 from the first voucher and 7700 from the second. The untaxed 500 is kept in
    // nv_total_sum.
    EXPECT_EQ(ask("select sum(v_total_sum)::integer from elg_duzon_iu_data_log" + ofMonth +
                  " and store_idx = 'I24010200001'"),
              "8580")
        << "what was booked stays";
    EXPECT_EQ(others(), before);
}

// Two users who see different stores send the same month. HEADSTORE has 강남역점 alone, so the month
// stays open after that transfer, and HEAD closes it by sending the rest.
TEST_F(Bookings, AMonthIsDoneWhenAllWhoLookAfterItsStoresHaveBooked)
{
    // Without a row in this log the month counts as never sent, which brings the plain question
    // rather than the one for sending again.
    asMaker("delete from elg_duzon_iu_log");
    asMaker(shipped("4", "balju", "B", "(100, 10, '0')", "I24010200002") +
            shipped("old", "balju", "B", "(1, 0, '1')", gangnam, QDate(2019, 5, 1)));
    // Sends the month as that user and returns its mark with the stores listed, such as "N 강남역점".
    // The stores are read before sending, to compare them with those that the dialog of booked
    // stores shows afterwards.
    const auto sendAs = [&](const QString& user) {
        become(user);
        Screen& month = open(ShowFranchiseDuzonIUForm);
        EXPECT_GE(find<QComboBox>(month, "OptionYear")->findText("2019", Qt::MatchStartsWith), 0)
            << "that of the first order";
        month.command(Tool::Refresh);
        const QStringList stores = column(month, "DBAdvGrid1", "store_nm");
        whenDialogOpens([](QWidget& dialog) {
            click(dialog, "BtnDuzonSend");
            EXPECT_FALSE(find(dialog, "BtnDuzonSend")->isEnabled()) << "sent is sent";
            dialog.close();
        });
        month.command(Tool::New);
        EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
        whenDialogOpens([&](QWidget& details) {
            EXPECT_EQ(column(details, "DBAdvGrid1", "store_nm"), stores);
            details.close();
        });
        showBookedStores(&month, first().toString("yyyy-MM"));
        return ask("select send_yn from elg_duzon_iu_log") + ' ' + stores.join(' ');
    };
    EXPECT_EQ(sendAs("HEADSTORE"), "N 강남역점");
    // contains() compares whole texts here, so the questions about sending again or in addition,
    // which end in the same words, don't count.
    EXPECT_TRUE(messages.texts.contains("전송 작업을 진행하겠습니까?"));
    EXPECT_EQ(booked(), "1 10800 110, 2 40100 100, 2 25500 10");
    // Sorted by store, so N belongs to 강남점 and Y to 강남역점.
    EXPECT_EQ(ask("select string_agg(send_yn, '' order by store_idx) from elg_duzon_iu_data_log" + ofMonth),
              "NY")
        << "강남점 still waits";
    // Goods of kind 1, untaxed, that carry a tax of 3 nevertheless. The voucher has to balance all
    // the same, 33 against 3 and 30, without a taxed sales line of 0.
    asMaker(shipped("5", "balju", "B", "(30, 3, '1')", "I24010200003"));
    EXPECT_EQ(sendAs("HEAD"), "Y 강남역점 강남점 분당점");
    EXPECT_EQ(ask("select count(*) from duzon_iu_due" + ofMonth + " and amount <> 0"), "0")
        << "nothing is booked twice";
    EXPECT_EQ(books.session.value("select string_agg(concat_ws(' ', tp_drcr, cd_acct, trim_scale(amt)), ', ' "
                                  "order by row_no) from fi_adocu where nm_partner = '분당점'"),
              "1 10800 33, 2 25500 3, 2 40100 30")
        << "nothing but tax-free goods, taxed by mistake";
}

// The books and the marks are in different databases, each with a commit of its own, and a cut can
// fall between the two. undo brings about that state: the voucher is booked, but the marks say it
// isn't. The next transfer has to recognise what is already there.
TEST_F(Bookings, ACutBetweenTheCommitsBooksNothingTwice)
{
    const QByteArray undo =
        "update sim_fran_duzon_server set send_yn = 'N'; update elg_duzon_iu_log set send_yn = 'N'";
    // Refuses the tax line alone. The others would pass, so an empty table afterwards means that
    // they were rolled back along with it.
    books.session.script("alter table fi_adocu add constraint closed check (cd_acct <> '25500')");
    transfer();
    EXPECT_TRUE(messages.last().startsWith("전송 오류:강남점 ("));
    EXPECT_EQ(booked(), "") << "all of a voucher or nothing";
    books.session.script("alter table fi_adocu drop constraint closed");
    transfer();
    asMaker(undo);
    books.session.script("update fi_adocu set cd_company = '2000' where row_no = 1");
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    // Another company's voucher under the same number is none of ours.
    books.session.script("delete from fi_adocu where cd_company = '2000'");
    // Order 3 joins in with 7000 and 700, so the prepared amounts no longer match the 1380 that
    // the books hold under the same number. This has to end as an error and not as a success or a
    // second voucher.
    asMaker(undo + "; update erp_store_balju set jeonpyo_state = 'B'");
    transfer();
    EXPECT_TRUE(messages.last().startsWith("전송 오류:강남점 (") &&
                messages.last().contains("): 더존에 금액이 다른 전표"))
        << messages.last().toStdString();
    EXPECT_EQ(booked(), month);
}

// Each attempt fails in another way, and the empty books at the end stand for all of them.
TEST_F(Bookings, TheSlowerOfTwoUsersBooksNothing)
{
    asMaker("update edm_franchise_duzon_iu set dzn_port = 1");
    transfer();
    EXPECT_TRUE(messages.last().startsWith("더존 서버 연결 오류:"));
    asMaker("update edm_franchise_duzon_iu set dzn_port = " + books.port.toLatin1());
    // The dialog still goes by the amounts it was opened with. Sending has to notice that the
    // lines have changed underneath and book none of them.
    transfer([] { asMaker("update sim_fran_duzon_server set dzn_amt = dzn_amt + 1"); }); // prepared anew
    EXPECT_TRUE(messages.last().startsWith("전송 오류:"));
    // Declared out here so that the rival isn't destroyed when the lambda returns, which is before
    // the send button is clicked.
    std::optional<Rival> rival;
    transfer([&] {
        rival.emplace(login.database,
                      "call lock_duzon_iu('F11062000001'); update sim_fran_duzon_server set send_yn = 'Y'");
    });
    EXPECT_TRUE(messages.last().startsWith("전송 오류:"));
    // Without the procedure nothing can be prepared. Lines of the earlier attempts are still in
    // the table, and the dialog must not open on those.
    asMaker("drop procedure sp_fran_duzon_in_date_sim");
    transfer([] { ADD_FAILURE() << "offers what was prepared before"; });
    EXPECT_TRUE(messages.last().startsWith("생성작업에 실패하였습니다:"));
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, AStoreDeletedWhileItWaitsIsBookedOnce)
{
    // The store's row goes between preparation and sending. What the first transfer reports isn't
    // compared; what counts is that the books hold the voucher once after the second.
    transfer([&] { asMaker("delete from elg_duzon_iu_data_log" + ofMonth); });
    transfer();
    EXPECT_EQ(booked(), month);
}

TEST_F(Bookings, TheSimulationOnlyMarks)
{
    // In this mode a transfer reports success and marks the month, but writes nothing to the
    // books.
    TDM::instance().IniInfo.WriteString("OPTION", "MODE", "DEBUG");
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    EXPECT_EQ(booked(), "");
}

// The order raises the sums to 890.9091 and 89.0909, which are booked as 891 and 89. With the
// untaxed 500 they make 1480, the amount of the first line, so the rounded voucher still balances.
TEST_F(Bookings, TheBooksTakeWholeWon)
{
    asMaker(shipped("4", "balju", "B", "(90.9091, 9.0909, '0')"));
    transfer();
    EXPECT_EQ(booked(), "1 10800 1480, 2 40100 891, 2 25500 89, 2 40100 500");
    EXPECT_EQ(
        books.session.value("select concat_ws(' ', am_taxstd, am_addtax) from fi_adocu where row_no = 3"),
        "891 89");
}

// Plays the accounting server during the login, to read the password just as the driver has sent
// it. If the connection is refused beforehand, nothing arrives and the result stays empty.
TEST_F(Links, TheUsualDriverSendsThePasswordAsTypedOrNotAtAll)
{
    const auto arriving = [](const QString& typed) {
        // Stands outside of the block because the server's handler writes to it. The server is
        // gone when the block ends, before the text is returned.
        QString read;
        {
            const Server accounting([&](QTcpSocket& socket) {
                // Takes off the eight bytes of the packet's header. If nothing comes, the packet
                // is empty, which the check of the size further down catches.
                const auto packet = [&] {
                    return socket.waitForReadyRead() ? socket.readAll().mid(8) : QByteArray();
                };
                packet();
                socket.write(QByteArray::fromHex("0401000f00000100 0100060001ff 02")); // no encryption
                const QByteArray login = packet();
                // The last number read below ends at byte 47, so a shorter packet can't be a
                // login.
                if (login.size() < 48) return;
                // Place and length of the password are two-byte numbers at 44 and 46. The length
                // counts UTF-16 units, so it is doubled to get bytes.
                QByteArray word = login.mid(qFromLittleEndian<quint16>(login.data() + 44),
                                            2 * qFromLittleEndian<quint16>(login.data() + 46));
                // Takes back what the protocol does to a password, first the xor and then the swap
                // of the half bytes. An a arrives as 0xb3; xor 0xa5 gives 0x16, and turned by four
                // bits that is 0x61. std::rotl takes unsigned types only, hence the cast.
                for (char& byte : word)
                    byte = char(std::rotl(uchar(byte ^ 0xa5), 4));
                read = QStringDecoder(QStringDecoder::Utf16LE)(word);
            });
            ConnectDouzonePayment({"127.0.0.1", accounting.port, "user", typed});
        }
        return read;
    };
    // Both texts need quoting in the connection string and have to arrive unchanged, including
    // blanks and braces.
    for (const QString& typed : {password, QString("{비 밀}}")})
        EXPECT_EQ(arriving(typed), typed);
    // These two are turned down with a message, and no password gets to the server.
    for (const char* typed : {"x};y", "x}Driver=other.so;"}) {
        EXPECT_EQ(arriving(typed), "");
        EXPECT_TRUE(messages.last().startsWith("접속 정보에 사용할 수 없는")) << typed;
    }
}

TEST_F(Bookings, ADeletedStoreStartsAnew)
{
    transfer();
    // Empties the books, so that what the last transfer writes can be compared with a single
    // month's voucher.
    books.session.script("delete from fi_adocu");
    // Gives the month a second store, 홍대점, without any sums. It keeps the month in the history
    // once 강남점 is deleted.
    asMaker("insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, send_yn) "
            "select franchise_idx, year_month_date, 'I24010200006', 'Y' from elg_duzon_iu_log on conflict do "
            "nothing");
    // A row for the current month fills this year's list in January too, when last month belongs
    // to the year before.
    asMaker("insert into elg_duzon_iu_log (franchise_idx, year_month_date, reg_user) "
            "select franchise_idx, to_char(current_date, 'YYYY-MM'), reg_user from elg_duzon_iu_log "
            "where franchise_idx = 'F11062000001' limit 1;"
            "update elg_duzon_iu_log set create_date = '2026-01-02 03:04'");
    const QString others = ask("select count(*) from elg_duzon_iu_data_log");
    whenDialogOpens([&](QWidget& history) {
        EXPECT_GT(gridOf(history).lineCount(), 0) << "this year's at once";
        history.findChild<PeriodFilter*>()->setPeriod(first(), first());
        click(history, "BtnOpen");
        EXPECT_EQ(gridOf(history).lineCount(), 1);
        EXPECT_EQ(shown(history),
                  first().toString("완료|yyyy-MM|2026-01-02 03:04:00|김하늘|2|2|800|80|880|1|500"));
        picture(history, "history");
        history.findChild<PeriodFilter*>()->setPeriod(first(), QDate::currentDate());
        click(history, "BtnOpen");
        EXPECT_EQ(column(history, "DBAdvGrid1", "year_month_date"),
                  (QStringList{QDate::currentDate().toString("yyyy-MM"), first().toString("yyyy-MM")}));
        gridOf(history).goTo(1);
        const auto user = whenDialogOpens([&](QWidget& details) {
            EXPECT_EQ(shown(details), first().toString("완료|yyyy-MM|강남점|20001|2|800|80|880|1|500|500"));
            click(details, "BtnExcel");
            EXPECT_TRUE(QFile::exists(workFolder("Report") + "/더존전송_(" +
                                      QDate::currentDate().toString(Qt::ISODate) + ").xlsx"));
            click(details, "BtnDelete");
            EXPECT_TRUE(messages.last().startsWith(first().toString("선택하신 자료는 ( yyyy-MM : 강남점 )")));
            EXPECT_EQ(column(details, "DBAdvGrid1", "store_nm"), QStringList("홍대점"));
            details.close();
        });
        click(history, "BtnDetail");
        // The history has to show the new sums by itself when the details close, without another
        // click on BtnOpen.
        EXPECT_EQ(cell(history, "DBAdvGrid1", 1, "v_total_sum"), "") << "강남점 was all of it";
        delete user;
        history.close();
    });
    click(screen, "BtnSendHistory");
    // Just one row is gone; the one of 홍대점 stays.
    EXPECT_EQ(ask("select count(*) + 1 from elg_duzon_iu_data_log"), others);
    transfer();
    EXPECT_EQ(booked(), month);
}

// A store that takes part needs a full registration number. One that doesn't may keep an
// incomplete number it already has, but can't be given a new incomplete one.
TEST_F(Links, AStoreGetsItsBookingCodes)
{
    // Stores that take no part get the short number 123, so their entry opens with something that
    // wouldn't be accepted if typed.
    asMaker("update directory.ecm_store_info set store_use = 'N' where store_nm = '홍대점';"
            "update erp_duzon_iu_store set dzn_no_company = '123' where dzn_use_yn = 'N'");
    whenDialogOpens([&](QWidget& stores) {
        EXPECT_LT(lineOf(stores, "홍대점"), 0) << "closed stores are left out at first";
        expectNarrowing(*stores.findChild<ReportScreen*>(),
                        {{"OptionBrand", "달보드레분식", "store_nm", {"신촌점"}},
                         {"OptionStoreNm", "강남", "store_nm", {"강남점", "강남역점"}},
                         {"OptionDznUse", "적용", "store_nm", {"강남점", "강남역점", "분당점"}},
                         {"OptionDznUse", "미적용", "store_nm", {"신촌점", "수원시청점"}}});
        EXPECT_EQ(shown(stores, lineOf(stores, "강남점")),
                  "누리봄밥상|강남점|개점|S101|20001|999-88-00101|적용");
        choose(stores, "OptionStoreUse", "폐점");
        EXPECT_EQ(column(stores, "DBAdvGrid1", "store_use"), QStringList(3, "폐점"));
        choose(stores, "OptionStoreUse", "전체");
        gridOf(stores).goTo(lineOf(stores, "신촌점"));
        whenDialogOpens([&](QWidget& entry) {
            type(entry, "EditDznCode", "S1");
            type(entry, "EditDznCodeCompany", "2");
            type(entry, "EditDznNoCompany", "1");
            expectNeeded(entry, "BtnOK",
                         {{"EditDznCode", "더존코드를 확인해주십시오."},
                          {"EditDznCodeCompany", "거래처코드를 확인해주십시오."},
                          {"EditDznNoCompany", "사업자번호를 확인해주십시오."}});
            // The short number is refused with either choice of use, and only the full one is
            // saved. Messages are cleared in each round so that it sees no earlier one.
            for (const auto& [number, use] :
                 {std::pair("123-45-678", "미적용"), {"123-45-678", "적용"}, {"123-45-67890", "적용"}}) {
                messages.texts.clear();
                choose(entry, "EditDznUse", use);
                type(entry, "EditDznNoCompany", number);
                click(entry, "BtnOK");
                // The QString makes this a comparison of texts. Two plain char pointers would be
                // compared by address.
                EXPECT_EQ(said(), number == QString("123-45-67890") ? "" : "사업자번호를 확인해주십시오.");
            }
            entry.close();
        });
        click(stores, "BtnUpdate");
        EXPECT_EQ(shown(stores, lineOf(stores, "신촌점")), "달보드레분식|신촌점|개점|S1|2|123-45-67890|적용");
        gridOf(stores).goTo(lineOf(stores, "수원시청점"));
        whenDialogOpens([&](QWidget& entry) {
            type(entry, "EditDznCode", "S9");
            choose(entry, "EditDznUse", "적용");
            // Nobody has touched the 123, yet switching the store on demands a full number.
            EXPECT_EQ(press("BtnOK", &entry), "사업자번호를 확인해주십시오.");
            choose(entry, "EditDznUse", "미적용");
            EXPECT_EQ(press("BtnOK", &entry), "") << "it may keep what it has";
            entry.close();
        });
        click(stores, "BtnUpdate");
        // Without a number the store can still be saved as not taking part. The number becomes
        // null, which concat_ws leaves out, so the text below ends with N.
        whenDialogOpens([&](QWidget& entry) {
            type(entry, "EditDznNoCompany", "");
            EXPECT_EQ(press("BtnOK", &entry), "");
            entry.close();
        });
        click(stores, "BtnUpdate");
        EXPECT_EQ(ask("select concat_ws('|', dzn_duzon_iu_code, dzn_code_company, dzn_use_yn, "
                      "dzn_no_company) from erp_duzon_iu_store where dzn_store_idx = 'I24010200004'"),
                  "S9|20004|N");
        stores.close();
    });
    click(open(ShowFranchiseDuzonIUForm), "BtnStoreLink");
}

TEST_F(Links, ALinkCodeIsPickedFromTheAccountingDatabase)
{
    const Books books;
    set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
    // The second franchise is in use too, but for company 2000 and without an address. The picker
    // has to go by the row of the first.
    asMaker(QString("insert into directory.edm_duzon_icubu_payment values ('F11062000001', '%1', '%2', "
                    "'1000', '%3', 'x', 'NEOE', 'Y'), ('F24010200002', '', '', '2000', '', '', '', 'Y')")
                .arg(books.host, books.port, server("").user)
                .toUtf8());
    const Neighbour neighbour(login.database);
    Screen& screen = open(ShowStoreLinkCdForm);
    expectNarrowing(dynamic_cast<ReportScreen&>(screen),
                    {{"OptionBrand", "달보드레분식", "store_nm", {"홍대점", "신촌점", "인천구월점"}},
                     {"OptionDzniCUBUPaymentUse", "사용", "store_nm", {"강남점", "강남역점", "홍대점"}},
                     {"OptionStore", "분당\n", "store_nm", {"분당점"}}});
    // Removes the row instead of switching it off, because a store that was never linked has to be
    // found under 미사용 as well.
    asMaker("delete from erp_store_info_link_code "
            "where franchise_idx = 'F11062000001' and store_idx = 'I24010200003'");
    choose(screen, "OptionDzniCUBUPaymentUse", "미사용");
    screen.command(Tool::Refresh);
    EXPECT_TRUE(column(screen, "DBAdvGrid1", "store_nm").contains("분당점")) << "has no link at all";
    choose(screen, "OptionDzniCUBUPaymentUse", "전체");
    screen.command(Tool::Refresh);
    command(screen, Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/매장 연동코드 관리.xlsx"));
    EXPECT_EQ(shown(screen, 1), "강남점|N0001|1001|사용") << "by name, behind 강남역점";
    whenDialogOpens([&](QWidget& dialog) {
        // A code that differs only in case counts as no change. Once the payment code changes too,
        // it is saved as typed, so the row later reads n0001.
        type(dialog, "EditBonsaCd", "n0001");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "변경된 사항이 없습니다.");
        type(dialog, "EditDzniCubuPayment", "");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "더존 iCUBU 출금 연동코드를 확인해주십시오.");
        picture(dialog, "link-code");
        whenDialogOpens([](QWidget& picker) {
            // Company 1000 has these two divisions. The 1009 of company 2000 must not be among
            // them.
            EXPECT_EQ(column(picker, "DBAdvGrid1", "reg_nb"), (QStringList{"123-45-67890", "223-45-67890"}));
            type(picker, "OptionDivNm", "역\n");
            EXPECT_EQ(shown(picker), "1009|역삼|223-45-67890|이");
            doubleClick(picker, "DBAdvGrid1", 0);
        });
        click(dialog, "BtnSearch");
        // Comes in while the dialog is open. The user hasn't touched the use, so saving must keep
        // this N, and the last column is empty afterwards.
        asMaker("update erp_store_info_link_code set dzn_icubu_payment_use = 'N' "
                "where franchise_idx = 'F11062000001'"); // a colleague
        click(dialog, "BtnOK");
        dialog.close();
    });
    doubleClick(screen, "DBAdvGrid1", lineOf(screen, "강남점"));
    EXPECT_EQ(shown(screen, lineOf(screen, "강남점")), "강남점|n0001|1009|");
    // Each of the new codes occurs once in its column, so no other store was saved along with this
    // one.
    EXPECT_EQ(column(screen, "DBAdvGrid1", "bonsa_cd").count("n0001"), 1);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "dzn_icubu_payment").count("1009"), 1);
    whenDialogOpens([](QWidget& dialog) {
        choose(dialog, "EditDzniCubuPaymentUse", "사용");
        click(dialog, "BtnOK");
        dialog.close();
    });
    gridOf(screen).goTo(lineOf(screen, "강남점"));
    command(screen, Tool::Save);
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf(screen, "강남점"), "dzn_icubu_payment_use_txt"), "사용");
    asMaker("update directory.edm_duzon_icubu_payment set dzn_use_yn = 'N'");
    EXPECT_FALSE(LoadDouzoneSettings());
    // Now two rows in use belong to the same franchise, and none of them may be taken at random.
    asMaker(
        "update directory.edm_duzon_icubu_payment set (franchise_idx, dzn_use_yn) = ('F11062000001', 'Y')");
    EXPECT_FALSE(LoadDouzoneSettings()) << "one of two";
}

// The link is saved only after the server has let the user in and a company and accounts are
// picked. A page opened later starts with the saved codes and saves again without asking for them.
TEST_F(StoreLinks, TheICubeLinkIsVerifiedAndSaved)
{
    const Books books;
    set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
    // Rows whose keys come close: the same store with 1 in dzn_fran_or_store, and another store
    // with 2. Neither may change when the page saves its own.
    asMaker("insert into directory.edm_store_duzon (dzn_store_idx, dzn_fran_or_store, dzn_id) "
            "values ('I24010200001', '1', 'ours'), ('I24010200002', '2', 'theirs')");
    const std::unique_ptr<QWidget> page(MakeDuzonICubePage());
    // Put in without quoting, the end of this text would name another database. It has to remain a
    // part of the password, in the connection as well as in the saved row.
    const QString secret = password + ";DATABASE=other";
    type(*page, "EditDuzonIP", books.host);
    type(*page, "EditDuzonPort", books.port);
    type(*page, "EditDuzonID", "nobody");
    type(*page, "EditDuzonPassword", secret);
    click(*page, "BtnDuzonStore");
    EXPECT_TRUE(messages.last().startsWith("더존(iCube) 서버 접속에 실패하였습니다."));
    EXPECT_FALSE(messages.last().contains(password));

    type(*page, "EditDuzonID", "NEOE");
    // Whoever picks no code saves nothing.
    whenDialogOpens([](QWidget& companies) { static_cast<QDialog&>(companies).reject(); });
    click(*page, "BtnDuzonStore");
    EXPECT_EQ(messages.last(), "회사 및 사업장 선택 실패");
    EXPECT_EQ(ask("select count(*) from directory.edm_store_duzon"), "2");
    // The accounts dialog follows the companies dialog, so its handler is registered from inside
    // the first one's. Registered together, both would wait for the same dialog. second is
    // declared first because the lambda assigns to it.
    QPointer<QTimer> second,
        first = whenDialogOpens([&](QWidget&companies) {
            EXPECT_EQ(shown(companies, 1), "1000|누리봄|1009|역삼|20240101|20241231");
            doubleClick(companies, "DBAdvGrid1", 1);
            second = whenDialogOpens([](QWidget& accounts) {
                picture(accounts, "accounts-picker");
                // 10800 isn't offered, although its company, group_cd and drcr_fg are those of
                // 10300.
                EXPECT_EQ(column(accounts, "DBAdvGrid1", "acct_cd"), (QStringList{"10100", "10300"}));
                EXPECT_EQ(column(accounts, "DBAdvGrid2", "acct_cd"), (QStringList{"40100", "40150"}));
                click(accounts, "BtnOK");
            });
        });
    click(*page, "BtnDuzonStore");
    // Removes a handler whose dialog never opened. A QPointer turns null when its timer is gone,
    // so deleting works either way.
    delete first;
    delete second;
    EXPECT_EQ(find<QLineEdit>(*page, "EditDuzonPassword")->echoMode(), QLineEdit::Password);
    picture(*page, "icube");
    const std::unique_ptr<QWidget> again(MakeDuzonICubePage());
    expectNeeded(*again, "BtnDuzonStore",
                 {{"EditDuzonIP", "더존 IP를 확인해주십시오."},
                  {"EditDuzonPort", "더존 PORT를 확인해주십시오."},
                  {"EditDuzonID", "더존 ID를 확인해주십시오."},
                  {"EditDuzonPassword", "더존 PASSWORD를 확인해주십시오."}});
    choose(*again, "EditDuzonPause", "멈춤");
    choose(*again, "EditDuzonJeonja", "부");
    click(*again, "BtnDuzonStore");
    EXPECT_EQ(messages.last(), "저장에 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', dzn_id, dzn_co_cd, dzn_div_cd, dzn_acct_cd_left, "
                  "dzn_acct_cd_right, dzn_tax_cd, dzn_send_auto, dzn_jeonja_yn, dzn_send_pause, dzn_use_yn, "
                  "dzn_password), ',' order by dzn_id) from directory.edm_store_duzon"),
              "NEOE 1000 1009 10300 40100 25500 Y 1 Y Y " + secret + ",ours,theirs");

    const auto codes = [&] {
        QString texts;
        for (const char* box : {"EditDuzonCoCd", "EditDuzonDivCd", "EditDuzonAcctLeft", "EditDuzonAcctRight"})
            texts += find<QLineEdit>(*again, box)->text() + ' ';
        return texts.trimmed();
    };
    // Empties company, division and both accounts at once, as codes of one company mean nothing in
    // another.
    click(*again, "BtnDuzonCompany");
    EXPECT_EQ(codes(), "");
    for (const char* box : {"EditDuzonCoCd", "EditDuzonAcctLeft", "EditDuzonAcctRight"})
        type(*again, box, "1");
    // Empties the accounts only. The 1 left over is the company's, since the division wasn't
    // filled in.
    click(*again, "BtnDuzonAcct");
    EXPECT_EQ(codes(), "1");
    // The left account stays empty, which makes saving ask for the accounts. The right one is
    // given, and the picker starts with its cursor there.
    for (const auto& [box, code] :
         {std::pair("EditDuzonCoCd", "1000"), {"EditDuzonDivCd", "1009"}, {"EditDuzonAcctRight", "40150"}})
        type(*again, box, code);
    whenDialogOpens([](QWidget& accounts) {
        EXPECT_EQ(gridOf(accounts, "DBAdvGrid2").currentRow()->text("acct_cd"), "40150");
        static_cast<QDialog&>(accounts).reject();
    });
    click(*again, "BtnDuzonStore");
    EXPECT_EQ(messages.last(), "매입 및 매출 계정 선택 실패");
}

TEST_F(StoreLinks, ACardPartnerIsNamedByKindAndCard)
{
    // Both halves of the union read the table as it was before the insert, so no copy is copied
    // again. The copies belong to another store and to the same store under 1, and the grid may
    // show neither.
    asMaker("update edm_store_duzon_iu_partner set card_type = '현금' where pay_kind = '03';"
            "update edm_store_duzon_iu_partner set dzn_partner_nm = 'unseen' where pay_kind = '01';"
            "insert into edm_store_duzon_iu_partner select 'I24010200002', '2', pay_kind, card_type from "
            "edm_store_duzon_iu_partner union all select 'I24010200001', '1', pay_kind, card_type from "
            "edm_store_duzon_iu_partner");
    const std::unique_ptr<QWidget> page(MakeDuzonIUPage());
    EXPECT_EQ(column(*page, "GridDuzonIUPartner", "card_type"),
              (QStringList{"현금", "국민카드", "신한카드", "현금", "외상"}));
    EXPECT_EQ(shown(*page, 1, "GridDuzonIUPartner"), "국민카드|국민카드(주)|99601|9998802602");
    EXPECT_EQ(find<QLineEdit>(*page, "EditDuzoniUPwd")->echoMode(), QLineEdit::Password);
    picture(*page, "iu");
    // The user changes nothing but the code, so this number and the stored name have to survive
    // the save.
    asMaker("update edm_store_duzon_iu_partner set dzn_no_company = '1112233333'"); // a colleague
    type(*page, "EditDuzonIUCardCode", "77");
    click(*page, "BtnDuzonIUCardSave");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', pay_kind, dzn_no_company, dzn_partner_nm), ',') from "
                  "edm_store_duzon_iu_partner "
                  "where dzn_partner_cd = '77'"),
              "01 1112233333 unseen");
    for (const int line : {0, 3, 4, 2}) {
        clickCell(*page, "GridDuzonIUPartner", line, "card_type");
        EXPECT_EQ(find<QLabel>(*page, "LblDuzonIU")->text(),
                  line == 2 ? "메시지 : 카드 사업자번호는 더존 iU에 등록한 카드사의 사업자번호입니다."
                            : "메시지 : 카드 사업자번호는 업체 사업자등록번호입니다.")
            << line;
        EXPECT_EQ(find<QLineEdit>(*page, "EditDuzonIUCardName")->text(),
                  line == 0 ? "" : cell(*page, "GridDuzonIUPartner", line, "dzn_partner_nm"));
    }
    type(*page, "EditDuzonIUCardCode", "88");
    click(*page, "BtnDuzonIUCardSave");
    EXPECT_EQ(ask("select pay_kind || card_type from edm_store_duzon_iu_partner where dzn_partner_cd = '88'"),
              "02신한카드");
    EXPECT_EQ(gridOf(*page, "GridDuzonIUPartner").currentRow()->text("dzn_partner_cd"), "88");

    // The ten boxes that a new page leaves to the user come first. The last four already hold
    // accounts, 10100, 10803, 40403 and 25500, as the saved row further down shows.
    const QList<std::pair<const char*, QString>> boxes{
        {"EditDuzoniUIP", "더존 IP를 확인해주십시오."},
        {"EditDuzoniUPort", "더존 PORT를 확인해주십시오."},
        {"EditDuzoniUID", "더존 ID를 확인해주십시오."},
        {"EditDuzoniUPwd", "더존 PASSWORD를 확인해주십시오."},
        {"EditDuzoniUCoCd", "회사코드를 확인해주십시오."},
        {"EditDuzoniUDivCd", "사업장코드를 확인해주십시오."},
        {"EditDuzoniUAcctLeft3", "차변계정(상품권)을 확인해주십시오."},
        {"EditDuzoniUAcctLeft4", "차변계정(외상)을 확인해주십시오."},
        {"EditDuzoniUWDept", "부서코드를 확인해주십시오."},
        {"EditDuzoniUWrite", "사원코드를 확인해주십시오."},
        {"EditDuzoniUAcctLeft1", "차변계정(현금)을 확인해주십시오."},
        {"EditDuzoniUAcctLeft2", "차변계정(카드)을 확인해주십시오."},
        {"EditDuzoniUAcctRight1", "대변계정(기본)을 확인해주십시오."},
        {"EditDuzoniUAcctRight2", "대변계정(부가)을 확인해주십시오."}};
    // A different number in each box makes visible in the saved row which column it went to.
    for (int i = 0; i < 10; ++i)
        type(*page, boxes[i].first, QString::number(i + 1));
    expectNeeded(*page, "BtnDuzoniUStore", boxes);
    set("ACCOUNTING_DRIVER", "none");
    click(*page, "BtnDuzoniUStore");
    EXPECT_TRUE(messages.last().startsWith("더존(iU) 서버 접속에 실패하였습니다."));
    EXPECT_EQ(ask("select count(*) from directory.edm_store_duzon_iu"), "0");
    // A link that is switched off is saved without connecting, which couldn't work with this
    // driver.
    choose(*page, "EditDuzoniUUse", "미사용");
    click(*page, "BtnDuzoniUStore");
    asMaker("update directory.edm_store_duzon_iu set dzn_write = 'E55'");
    // Only the department changes in these two saves, so the colleague's E55 has to outlast both.
    // The second save empties the department, hence the two commas before E55.
    for (const char* department : {"D1", ""}) {
        type(*page, "EditDuzoniUWDept", department);
        click(*page, "BtnDuzoniUStore");
    }
    EXPECT_EQ(ask("select string_agg(s::text, '') from directory.edm_store_duzon_iu s"),
              "(I24010200001,2,1,2,3,4,5,6,10100,10803,7,8,40403,25500,,E55,N)");
    asMaker("alter table directory.edm_store_duzon_iu rename to gone");
    const std::unique_ptr<QWidget> unread(MakeDuzonIUPage());
    EXPECT_TRUE(messages.last().startsWith("데이터 조회에 실패하였습니다."));
    EXPECT_FALSE(find(*unread, "BtnDuzoniUStore")->isEnabled()) << "it would save first values over the link";
}
