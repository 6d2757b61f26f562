#include "links_fixture.h"
#include "ordering/links/accounting.h"
#include "screen/reports/report.h"
#include "support/server.h"

#include <bit>
#include <QDialog>
#include <QStringDecoder>
#include <QtEndian>

using namespace ordering::links;
using namespace test;

namespace {

const QString password = "a;b}c=d";

// An accounting database on the server of the tests, with a login of the same name.
struct Books {
    Books()
    {
        admin.open(server("postgres"));
        drop();
        admin.script(R"(create role "NEOE" login)");
        admin.script(R"(create database "NEOE" owner "NEOE")");
        db::Server own = server("NEOE");
        own.user = "NEOE";
        session.open(own);
        session.script(R"(
            create table za_company_riduvi (co_cd, co_nm, fr_dt, to_dt) as values ('1000', '누리봄', '20240101', '20241231');
            create table za_div_riduvi (co_cd, div_cd, div_nm, reg_nb, ceo_nm) as
            values ('1000', '1001', '강남', '1234567890', '김'), ('1000', '1009', '역삼', '2234567890', '이'), ('2000', '1', '남', null, null);
            create table za_acct_riduvi (co_cd, acct_cd, acct_nm, group_cd, drcr_fg) as
            values ('1000', '10100', '현금', '1110', '1'), ('1000', '10800', '외상', '1110', '1'), ('1000', '40100', '상품', '4110', '2');
            create table fi_adocu (row_no integer, no_doline integer, amt numeric(19, 4), am_taxstd numeric, am_addtax numeric,
                                   am_supply1 numeric, am_tax1 numeric, nm_mngd5 numeric, nm_mngd6 numeric))");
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
        admin.script(R"(drop database if exists "NEOE" with (force))");
        admin.script(R"(drop role if exists "NEOE")");
    }
    const QString host = server("NEOE").host, port = QString::number(server("NEOE").port);
    db::Session admin, session;
};

class Bookings : public Links {
  protected:
    Bookings()
    {
        set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
        set("ACCOUNTING_KEY", "key of the installation");
        whenDialogOpens([&](QWidget& dialog) {
            type(dialog, "EditIP", books.host);
            type(dialog, "EditPort", books.port);
            type(dialog, "EditID", "NEOE");
            type(dialog, "EditPassword", password);
            picture(dialog, "settings");
            click(dialog, "BtnOK");
            dialog.close();
        });
        click(screen, "BtnSetup");
        asMaker("delete from erp_store_balju; delete from erp_store_banpum");
        ship("1", "balju", "B", "(1000, 100, '0'), (500, 0, '1'), (0, 0, '0')");
        ship("2", "banpum", "A", "(200, 20, '0')");
        ship("3", "balju", "A", "(7000, 700, '0')");
        ship("0", "balju", "B", "(3000, 300, '0')", "I24010200004"); // takes no part
    }
    // A voucher of last month, of 강남점 unless told otherwise.
    void ship(const QByteArray& key, const QByteArray& kind, const QByteArray& state, const QByteArray& lines,
              const QByteArray& store = "I24010200001")
    {
        asMaker("insert into erp_store_" + kind +
                " (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('" + key + "', '" + store +
                "', '" + state + "', '" +
                QDate::currentDate().addMonths(-1).toString(Qt::ISODate).toLatin1() +
                "'); insert into erp_store_" + kind +
                "_list (jaje_code, balju_list_idx, balju_idx, money_sum, tax_sum, total_sum, tax_sw) "
                "select 'X', concat('" +
                key + "-', m), '" + key + "', m, t, m + t, k from (values " + lines + ") l (m, t, k)");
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
    const QString month = "1 10800 1380, 2 40100 800, 2 25500 80, 2 40100 500";
    Books books;
    Screen& screen = open(ShowFranchiseDuzonIUForm);
};

} // namespace

TEST_F(Bookings, TheSettingsKeepWhatAColleagueHasChangedMeanwhile)
{
    asMaker("update edm_franchise_duzon_iu set dzn_use_yn = null"); // shown as "사용"
    whenDialogOpens([](QWidget& dialog) {
        asMaker("update edm_franchise_duzon_iu set dzn_acct_cd_right1 = '40111'");
        type(dialog, "EditAcctLeft1", "10899");
        click(dialog, "BtnOK");
        dialog.close();
    });
    click(screen, "BtnSetup");
    EXPECT_EQ(value("select concat_ws(' ', dzn_acct_cd_left1, dzn_acct_cd_right1, dzn_use_yn) from "
                    "edm_franchise_duzon_iu"),
              "10899 40111 Y");

    for (const auto& [change, message] :
         {std::pair("version_no = 1", "버전이 일치하지 않습니다.\nDarevODU를 업데이트 하십시오."),
          {"dzn_use_yn = 'N'", "사용안함으로 설정되어있습니다."}}) {
        asMaker(QByteArray("update edm_franchise_duzon_iu set ") + change);
        transfer();
        EXPECT_EQ(messages.last(), message);
    }
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, TheMonthIsBookedOnceAndALateOrderFollowsAlone)
{
    EXPECT_FALSE(value("select dzn_password from edm_franchise_duzon_iu").contains(password));
    asMaker("insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx) values "
            "('F11062000001', '2020-01', 'I24010200001')");
    transfer();
    EXPECT_EQ(value("select count(*) from elg_duzon_iu_data_log where year_month_date = '2020-01'"), "1");
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    EXPECT_EQ(booked(), month);
    EXPECT_EQ(books.session.value("select concat_ws(' ', cd_wdept, id_write, nm_partner) from fi_adocu"),
              "D100 E2001 강남점");
    transfer();
    EXPECT_TRUE(messages.last().endsWith(" 전송 이력이 존재합니다."));
    EXPECT_EQ(cell(screen, "DBAdvGrid1", 0, "send_yn"), "완료");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", 0, "v_cnt"), "2");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", 0, "v_total_sum"), "880");
    picture(screen, "month");

    asMaker("update erp_store_balju set jeonpyo_state = 'B'");
    transfer();
    EXPECT_TRUE(messages.texts.contains("추가전송 작업을 진행하겠습니까?"));
    const QString late = month + ", 1 10800 7700, 2 40100 7000, 2 25500 700";
    EXPECT_EQ(booked(), late);
    ship("4", "balju", "B", "(100, 10, '0')", "I24010200002"); // nothing more of 강남점
    transfer();
    EXPECT_EQ(booked(), late + ", 1 10800 110, 2 40100 100, 2 25500 10");
}

TEST_F(Bookings, ACutBetweenTheCommitsBooksNothingTwice)
{
    const QByteArray undo =
        "update sim_fran_duzon_server set send_yn = 'N'; update elg_duzon_iu_log set send_yn = 'N'";
    transfer();
    asMaker(undo);
    transfer();
    EXPECT_EQ(messages.last(), "더존 전송 작업에 성공하였습니다.");
    asMaker(undo + "; update erp_store_balju set jeonpyo_state = 'B'");
    transfer();
    EXPECT_TRUE(messages.last().startsWith("전송 오류:강남점 (") &&
                messages.last().contains("): 더존에 금액이 다른 전표"))
        << messages.last().toStdString();
    EXPECT_EQ(booked(), month);
}

TEST_F(Bookings, TheSlowerOfTwoUsersBooksNothing)
{
    std::optional<Rival> rival;
    transfer([&] {
        rival.emplace(login.database,
                      "call lock_duzon_iu('F11062000001'); update sim_fran_duzon_server set send_yn = 'Y'");
    });
    EXPECT_TRUE(messages.last().startsWith("전송 오류:"));
    EXPECT_EQ(booked(), "");
}

TEST_F(Bookings, AStoreDeletedWhileItWaitsIsBookedOnce)
{
    transfer([] { asMaker("delete from elg_duzon_iu_data_log"); });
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
    ship("4", "balju", "B", "(90.9091, 9.0909, '0')");
    transfer();
    EXPECT_EQ(booked(), "1 10800 1480, 2 40100 891, 2 25500 89, 2 40100 500");
    EXPECT_EQ(
        books.session.value("select concat_ws(' ', am_taxstd, am_addtax) from fi_adocu where row_no = 3"),
        "891 89");
}

TEST_F(Links, TheUsualDriverSendsThePasswordAsTypedOrNotAtAll)
{
    const auto arriving = [](const QString& typed) {
        QString read;
        {
            const Server accounting([&](QTcpSocket& socket) {
                const auto packet = [&] {
                    return socket.waitForReadyRead() ? socket.readAll().mid(8) : QByteArray();
                };
                packet();
                socket.write(QByteArray::fromHex("0401000f00000100 0100060001ff 02")); // no encryption
                const QByteArray login = packet();
                if (login.size() < 48) return;
                QByteArray word = login.mid(qFromLittleEndian<quint16>(login.data() + 44),
                                            2 * qFromLittleEndian<quint16>(login.data() + 46));
                for (char& byte : word)
                    byte = char(std::rotl(uchar(byte ^ 0xa5), 4));
                read = QStringDecoder(QStringDecoder::Utf16LE)(word);
            });
            ConnectDouzonePayment({"127.0.0.1", accounting.port, "user", typed});
        }
        return read;
    };
    for (const QString& typed : {password, QString("{비 밀}}")})
        EXPECT_EQ(arriving(typed), typed);
    for (const char* typed : {"x};y", "x}Driver=other.so;"}) {
        EXPECT_EQ(arriving(typed), "");
        EXPECT_TRUE(messages.last().startsWith("접속 정보에 사용할 수 없는")) << typed;
    }
}

TEST_F(Bookings, ADeletedStoreStartsAnew)
{
    transfer();
    books.session.script("delete from fi_adocu");
    asMaker("insert into elg_duzon_iu_data_log (franchise_idx, year_month_date, store_idx, send_yn) "
            "select franchise_idx, year_month_date, 'I24010200006', 'Y' from elg_duzon_iu_log on conflict do "
            "nothing");
    whenDialogOpens([](QWidget& history) {
        find(history, "OptionStartDate")->setProperty("date", QDate::currentDate().addMonths(-1));
        click(history, "BtnOpen");
        picture(history, "history");
        const auto user = whenDialogOpens([](QWidget& details) {
            click(details, "BtnDelete");
            EXPECT_EQ(column(details, "DBAdvGrid1", "store_nm"), QStringList("홍대점"));
            details.close();
        });
        click(history, "BtnDetail");
        delete user;
        history.close();
    });
    click(screen, "BtnSendHistory");
    transfer();
    EXPECT_EQ(booked(), month);
}

TEST_F(Links, AStoreGetsItsBookingCodes)
{
    asMaker("update directory.ecm_store_info set store_use = 'N' where store_nm = '홍대점'");
    whenDialogOpens([](QWidget& stores) {
        EXPECT_LT(lineOf(stores, "홍대점"), 0) << "closed stores are left out at first";
        gridOf(stores).goTo(lineOf(stores, "신촌점"));
        whenDialogOpens([](QWidget& entry) {
            type(entry, "EditDznCode", "S1");
            type(entry, "EditDznCodeCompany", "2");
            for (const char* number : {"123-45-678", "123-45-67890"}) {
                type(entry, "EditDznNoCompany", number);
                click(entry, "BtnOK");
            }
            entry.close();
        });
        click(stores, "BtnUpdate");
        EXPECT_EQ(cell(stores, "DBAdvGrid1", lineOf(stores, "신촌점"), "dzn_no_company"), "123-45-67890");
        EXPECT_EQ(cell(stores, "DBAdvGrid1", lineOf(stores, "신촌점"), "dzn_use_yn"), "적용");
        stores.close();
    });
    click(open(ShowFranchiseDuzonIUForm), "BtnStoreLink");
    EXPECT_EQ(said(), "사업자번호를 확인해주십시오.");
}

TEST_F(Links, ALinkCodeIsPickedFromTheAccountingDatabase)
{
    const Books books;
    set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
    asMaker(QString("insert into directory.edm_duzon_icubu_payment values ('F11062000001', '%1', '%2', "
                    "'1000', 'NEOE', 'x', 'NEOE', 'Y')")
                .arg(books.host, books.port)
                .toUtf8());
    Screen& screen = open(ShowStoreLinkCdForm);
    screen.command(Tool::Refresh);
    whenDialogOpens([&](QWidget& dialog) {
        type(dialog, "EditBonsaCd", "n0001");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "변경된 사항이 없습니다.");
        type(dialog, "EditDzniCubuPayment", "");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "더존 iCUBU 출금 연동코드를 확인해주십시오.");
        picture(dialog, "link-code");
        whenDialogOpens([](QWidget& picker) {
            EXPECT_EQ(column(picker, "DBAdvGrid1", "reg_nb"), (QStringList{"123-45-67890", "223-45-67890"}));
            doubleClick(picker, "DBAdvGrid1", 1);
        });
        click(dialog, "BtnSearch");
        asMaker("update erp_store_info_link_code set dzn_icubu_payment_use = 'N'"); // a colleague
        click(dialog, "BtnOK");
        dialog.close();
    });
    doubleClick(screen, "DBAdvGrid1", lineOf(screen, "강남점"));
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf(screen, "강남점"), "dzn_icubu_payment_use_txt"), "");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf(screen, "강남점"), "dzn_icubu_payment"), "1009");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf(screen, "강남점"), "bonsa_cd"), "n0001");
    whenDialogOpens([](QWidget& dialog) {
        choose(dialog, "EditDzniCubuPaymentUse", "사용");
        click(dialog, "BtnOK");
        dialog.close();
    });
    doubleClick(screen, "DBAdvGrid1", lineOf(screen, "강남점"));
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf(screen, "강남점"), "dzn_icubu_payment_use_txt"), "사용");
    asMaker("update directory.edm_duzon_icubu_payment set dzn_use_yn = 'N'");
    EXPECT_FALSE(LoadDouzoneSettings());
}

TEST_F(StoreLinks, TheICubeLinkIsVerifiedAndSaved)
{
    const Books books;
    set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
    const std::unique_ptr<QWidget> page(MakeDuzonICubePage());
    const QString secret = password + ";DATABASE=other";
    type(*page, "EditDuzonIP", books.host);
    type(*page, "EditDuzonPort", books.port);
    type(*page, "EditDuzonID", "nobody");
    type(*page, "EditDuzonPassword", secret);
    click(*page, "BtnDuzonStore");
    EXPECT_TRUE(messages.last().startsWith("더존(iCube) 서버 접속에 실패하였습니다."));
    EXPECT_FALSE(messages.last().contains(password));

    type(*page, "EditDuzonID", "NEOE");
    QPointer<QTimer> second,
        first = whenDialogOpens([&](QWidget&companies) {
            doubleClick(companies, "DBAdvGrid1", 1);
            second = whenDialogOpens([](QWidget& accounts) {
                picture(accounts, "accounts-picker");
                EXPECT_EQ(column(accounts, "DBAdvGrid1", "acct_cd"), QStringList{"10100"});
                click(accounts, "BtnOK");
            });
        });
    click(*page, "BtnDuzonStore");
    delete first;
    delete second;
    picture(*page, "icube");
    const std::unique_ptr<QWidget> again(MakeDuzonICubePage());
    choose(*again, "EditDuzonPause", "멈춤");
    click(*again, "BtnDuzonStore");
    EXPECT_EQ(messages.last(), "저장에 성공하였습니다.");
    EXPECT_EQ(value("select string_agg(concat_ws(' ', dzn_div_cd, dzn_acct_cd_left, dzn_acct_cd_right, "
                    "dzn_tax_cd, dzn_send_pause, "
                    "dzn_password), ',') from directory.edm_store_duzon"),
              "1009 10100 40100 25500 Y " + secret);
}

TEST_F(StoreLinks, ACardPartnerIsNamedByKindAndCard)
{
    asMaker("update edm_store_duzon_iu_partner set card_type = '현금' where pay_kind = '03'");
    const std::unique_ptr<QWidget> page(MakeDuzonIUPage());
    picture(*page, "iu");
    asMaker("update edm_store_duzon_iu_partner set dzn_no_company = '1112233333'"); // a colleague
    type(*page, "EditDuzonIUCardCode", "77");
    click(*page, "BtnDuzonIUCardSave");
    EXPECT_EQ(
        value("select string_agg(pay_kind || ' ' || dzn_no_company, ',') from edm_store_duzon_iu_partner "
              "where dzn_partner_cd = '77'"),
        "01 1112233333");
    const db::Row second = gridOf(*page, "GridDuzonIUPartner").model().row(1);
    clickCell(*page, "GridDuzonIUPartner", 1, "card_type");
    type(*page, "EditDuzonIUCardCode", "88");
    click(*page, "BtnDuzonIUCardSave");
    EXPECT_EQ(
        value("select pay_kind || card_type from edm_store_duzon_iu_partner where dzn_partner_cd = '88'"),
        second.text("pay_kind") + second.text("card_type"));
    choose(*page, "EditDuzoniUUse", "미사용");
    click(*page, "BtnDuzoniUStore");
    asMaker("update directory.edm_store_duzon_iu set dzn_write = 'E55'");
    for (const char* department : {"D1", ""}) {
        type(*page, "EditDuzoniUWDept", department);
        click(*page, "BtnDuzoniUStore");
    }
    EXPECT_EQ(
        value("select concat_ws(' ', dzn_acct_cd_left1, dzn_acct_cd_left2, dzn_acct_cd_right1, "
              "dzn_acct_cd_right2, dzn_write, nullif(dzn_wdept, '')) from directory.edm_store_duzon_iu"),
        "10100 10803 40403 25500 E55");
}
