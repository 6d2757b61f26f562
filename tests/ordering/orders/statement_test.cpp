#include "ordering/orders/paper/statement_print.h"

#include "common/dm.h"
#include "common/options.h"
#include "platform/print/printers.h"
#include "platform/text/korean.h"
#include "support/print_system.h"
#include "support/screen.h"
#include "support/sheet.h"
#include "support/small_chain.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QComboBox>
#include <QLineEdit>
#include <QProcess>
#include <QRegularExpression>
#include <QSpinBox>
#include <QTemporaryDir>
#include <QTest>

using namespace ordering::orders;

using test::drawn, test::texts;

class Statements : public testing::Test {
  protected:
    const QTemporaryDir folder;
    static inline test::Scene scene{[] { test::asMaker(test::smallChain); }};
    test::Login login{"HEAD", &scene};
    test::Messages messages;

    Statements()
    {
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
        printing::divertJobs(folder.path(), {"사무실", "창고"});
        tenant().exec("insert into erp_store_balju_prn_temp (group_idx, group_no, idx, balju_idx, jaje_name) "
                      "values ('OTHER', 1, 1, 'OTHER', 'OTHER')"); // another user prints too
        test::become(LoginKind::HeadOffice, "F1");
    }

    static printing::Document draw(const QStringList& vouchers, StatementKind kind = StatementKind::Order)
    {
        StatementRows rows(kind, false);
        rows.BuildRowsFromList(vouchers);
        return drawStatements(rows);
    }

    static QList<QPointF> places(const printing::Document& document, int page, const QString& text)
    {
        QList<QPointF> places;
        for (const printing::Text& item : document.page(page).texts)
            if (item.text == text) places += item.box.topLeft() / printing::Pixel;
        return places;
    }
};

TEST_F(Statements, PutBothCopiesOfAPageOnOneSheet)
{
    test::addOrder(tenant(), "I1", 16);
    const printing::Document document = draw({"I1"});
    ASSERT_EQ(document.pageCount(), 2);

    // The margins are 5 and 10 mm, the upper copy is 549 high: exact, so that two copies fit.
    const QPointF corner(5 * printing::Millimetre / printing::Pixel,
                         10 * printing::Millimetre / printing::Pixel);
    for (int page = 0; page < 2; ++page) {
        const QList<QPointF> marks =
            places(document, page, "( 공  급  자 )") + places(document, page, "( 공급받는자 )");
        ASSERT_EQ(marks.size(), 2);
        EXPECT_NEAR(marks[1].y() - marks[0].y(), 549, 1e-6);
        const QList<QPointF> quantities = places(document, page, "수 량");
        ASSERT_EQ(quantities.size(), 2);
        EXPECT_NEAR(quantities[0].x(), corner.x() + 226, 1e-6);
        EXPECT_NEAR(quantities[0].y(), corner.y() + 138, 1e-6);
        for (const printing::Shape& shape : document.page(page).shapes)
            EXPECT_LE(shape.box.bottom(), document.size().height());
    }
}

TEST_F(Statements, HaveFifteenLinesAPageAndTheSumsOnTheLast)
{
    test::addOrder(tenant(), "I1", 16, "2024-01-15", 12340);
    const printing::Document document = draw({"I1"});
    const QStringList first = texts(document, 0), second = texts(document, 1);
    EXPECT_TRUE(first.join('|').contains("|100|200|20|220")) << first.join('|').toStdString();
    EXPECT_TRUE(drawn(document, 0).contains("|순번|품 명|수 량|단 위|규 격|단 가|금 액|부가세|합 계|"));
    EXPECT_TRUE(first.contains("1/2"));
    EXPECT_FALSE(first.contains("12,340"));
    EXPECT_EQ(second.count("12,340"), 4); // the total and the debt, on both copies
    EXPECT_TRUE(second.contains("16") && !second.contains("15"));
    EXPECT_TRUE(drawn(document, 1)
                    .contains("|16|자재099|10.0|kg|1kg*10|100|100|10|110|공급가액|11,218|부 가 세|"
                              "1,122|합 계|12,340|"));
}

TEST_F(Statements, NameStoreSupplierAndDriver)
{
    test::addOrder(tenant(), "I24011500001", 1);
    test::asMaker(R"(
        insert into directory.edm_store_erp (erp_idx, erp_store_idx, baesongcar_cd) values ('1', 'S1', '7');
        insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name, baesongcar_gisa_tel)
        values ('F1', '6', '0호차', '010-0'), ('F1', '7', '1호차', '010-1'))");
    const printing::Document document = draw({"I24011500001"});
    EXPECT_EQ(drawn(document, 0).section("|순번", 0, 0),
              "거 래 명 세 서|( 공 급 자 )|납품년월일 : 2024-01-15|배송기사 : 1호차 010-1|전 표 번 "
              "호|I240115-00001|사업자 번호|"
              "222-33-44444|전화번호|02-555-1234|상 호|강남점|주 소|서울 강남구 2층|공 급 자|사업자 "
              "번호|123-45-67890|상 호|"
              "다래푸드|대 표 자|김대표|주 소|서울 중구 1");
    for (const char* number : {"222-33-44444", "123-45-67890"})
        EXPECT_EQ(texts(document, 0).count(number), 2) << number << ", on both copies";
}

TEST_F(Statements, TellWhatTheStoreOwesAndLastPaid)
{
    test::addOrder(tenant(), "I24011500001", 1, "2024-01-15", 12340);
    test::addOrder(tenant(), "I24011500002", 1, "2024-01-15", 660);
    tenant().script(R"(
        update erp_store_balju set note = '뒷문';
        insert into ecm_ipgeum_record (store_idx, center_code, reg_date, ipgeum_date, ipgeum_kind, ipgeum_bank_money)
        values ('S1', '001', '2024-01-14 10:00', '2024-01-14', 'B', 340), ('S1', '001', '2024-01-15 10:00', '2024-01-15', 'B', 60),
               ('S2', '001', '2024-01-15 11:00', '2024-01-15', 'B', 5))");
    const printing::Document document = draw({"I24011500001", "I24011500002"});
    EXPECT_TRUE(
        drawn(document, 0)
            .endsWith("|전 미 수|-340|직전입금액|60|미수잔액|11,940|메 모|뒷문|인 수 자|(인)|입금계좌 :|1/1"))
        << qPrintable(drawn(document, 0));
    EXPECT_EQ(texts(document, 1).count("12,600"), 2) << "it owes both";
    EXPECT_TRUE(texts(document, 1).contains("( 공급받는자 )"));
}

TEST_F(Statements, ShowLongNamesWhole)
{
    const QString name(30, u'가');
    test::addOrder(tenant(), "I1", 13);
    test::addOrder(tenant(), "I2", 15);
    tenant().exec(
        "update ecm_jaje_master set jaje_name = :name where franchise_idx = 'F1' and jaje_code = '00001'",
        {{"name", name}});
    const printing::Document document = draw({"I1", "I2"});
    ASSERT_EQ(document.pageCount(), 2);
    const QString lines = korean::wrapped(name, 28);
    EXPECT_EQ(lines.count('\n'), 2);
    ASSERT_EQ(places(document, 0, lines).size(), 2); // in the room of the two empty lines
    EXPECT_EQ(places(document, 1, name).size(), 2);  // no room to spare: smaller print
    EXPECT_NEAR(places(document, 0, "합      계")[1].y(), places(document, 1, "합      계")[1].y(), 1e-6);

    test::addOrder(tenant(), "I3", 2);
    tenant().exec("update ecm_jaje_master set standard_type = '10kg*10봉지 냉동 무항생제 국내산 한우' where "
                  "jaje_code = '00002'");
    const printing::Document small = draw({"I3"});
    for (const printing::Page& page : {document.page(0), small.page(0)})
        for (const printing::Text& item : page.texts)
            EXPECT_LE(double(item.lines.size()) * item.height, item.box.height()) << item.text.toStdString();
}

TEST_F(Statements, KeepALongMemoReadable)
{
    const QString memo(500, u'가');
    test::addOrder(tenant(), "I1", 1);
    test::addOrder(tenant(), "I2", 15);
    tenant().exec("update erp_store_balju set note = :note", {{"note", memo}});
    const printing::Document document = draw({"I1", "I2"});
    ASSERT_EQ(document.pageCount(), 2);
    for (int page = 0; page < 2; ++page) {
        const double points = page == 0 ? 9 : 5; // in the room of the empty lines, or only below the box
        EXPECT_EQ(places(document, page, memo).size(), 2);
        for (const printing::Text& item : document.page(page).texts)
            EXPECT_TRUE(item.text != memo || item.height >= points * printing::Point) << page;
    }
    EXPECT_NEAR(places(document, 0, "수 량")[1].y(), places(document, 1, "수 량")[1].y(), 1e-6);
}

TEST_F(Statements, NameTheAccountToPayInto)
{
    test::addOrder(tenant(), "I1", 1);
    tenant().script(R"(
        insert into ecm_bankbook (franchise_idx, bankbook_code, bank_name, bank_account, bank_fran_or_store)
        values ('F1', '1', '국민은행', '123-45', '1');
        insert into edm_store_erp_extend (store_idx, bankbook_code) values ('S1', '1'))");
    const auto line = [&] {
        const QStringList lines = texts(draw({"I1"}), 0).filter("계좌");
        return lines.value(0);
    };
    EXPECT_EQ(line(), "입금계좌 : 국민은행 (123-45) ");
    PrintBankInfoOption.set(1);
    EXPECT_EQ(line(), "가상계좌 : ");
    tenant().script(R"(
        insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx, vbank_use_yn) values ('F1', 'F', 'F1', 'Y');
        insert into local_option_list (option_type, option_cd, option_nm) values ('VIRTUALACCOUNT', 'T1', '새마을');
        insert into erp_vbank (vbank_idx, store_idx, vb_bank_code, vb_virtual_account, vb_account_holder, vb_use_yn)
        values ('1', 'S1', 'T1', '777', '강남점', 'Y'))");
    EXPECT_EQ(line(), "가상계좌 : 새마을 777 강남점");
    PrintBankInfoOption.set(2);
    EXPECT_EQ(line(), "");
}

TEST_F(Statements, ArePrintedAsTheirChainHasThem)
{
    test::addOrder(tenant(), "I1", 2, "2024-01-15", 770);
    tenant().script(R"(
        insert into ecm_bankbook (franchise_idx, bankbook_code, bank_name, bank_account, bank_fran_or_store, bank_store_idx,
                                  bank_use_yn, reg_date)
        select f, code, bank, code, owner, center, used, date '2024-01-01' + code::integer
        from unnest('{F1,F12022400001,F17011300001}'::text[]) f,
             (values ('1', '국민', '1', null, 'Y'), ('2', '농협', '3', '001', 'Y'), ('3', '신한', '3', '002', 'Y'),
                     ('4', '하나', '3', '001', 'N'), ('5', '기업', '1', null, 'Y')) b (code, bank, owner, center, used);
        insert into edm_store_erp_extend (store_idx, bankbook_code) values ('S1', '1');
        insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx, vbank_use_yn) values ('F1', 'F', 'F1', 'Y');
        insert into local_option_list (option_type, option_cd, option_nm) values ('VIRTUALACCOUNT', 'T1', '새마을');
        insert into erp_vbank (vbank_idx, store_idx, vb_bank_code, vb_virtual_account, vb_account_holder, vb_use_yn)
        values ('1', 'S1', 'T1', '777', '강남점', 'Y');
        insert into erp_store_balju_list_ext2 (mng_idx, balju_list_idx, mng_code) values ('1', 'I11', 'K100');
        insert into edm_jaje_master_etc (franchise_idx, jaje_code, print_bill_use, print_bill_code)
        values ('F17011300001', '00001', 0, 'A'), ('F17011300001', '00002', 1, 'B'), ('F1', '00002', 1, 'A');
        insert into erp_jaje_master_bill_info (franchise_idx, option_type, print_bill_code, print_bill_text)
        values ('F17011300001', 1, 'A', '냉동'), ('F17011300001', 2, 'B', '상온'), ('F17011300001', 1, 'B', '냉장'),
               ('F17011300001', 3, 'B', '건조'), ('F1', 1, 'A', '냉동'))");
    const struct {
        const char *franchise, *copy, *foot;
    } cases[] = {
        {"F1", "( 공 급 자 )",
         "전 미 수|0|직전입금액|0|미수잔액|770|메 모|인 수 자|(인)|입금계좌 : 국민 (1)|1/1"},
        {"F12022400001", "( 공 급 자 )",
         "전 미 수|0|직전입금액|0|미수잔액|770|메 모|인 수 자|(인)|가상계좌 : 새마을 777 강남점|1/1"},
        {"F17011300001", "( 공급받는자 )",
         "전 미 수|직전입금액|미수잔액|메 모|인 수 자|(인)|입금계좌 : 농협 (2)|1/1|냉장"}};
    for (const auto& [franchise, copy, foot] : cases) {
        test::become(LoginKind::HeadOffice, franchise);
        const QString text = drawn(draw({"I1"}), 0);
        EXPECT_EQ(text.section('|', 1, 1), copy) << franchise;
        EXPECT_EQ(text.mid(text.lastIndexOf("전 미 수")), foot) << franchise;
        EXPECT_FALSE(text.contains("K100")) << "only some chains name the trace numbers";
    }
    StatementRows fullPage(StatementKind::Order, true);
    fullPage.BuildRowsFromList({"I1"});
    EXPECT_TRUE(drawn(drawStatements(fullPage), 0).contains("입금계좌 : 국민 (1)")) << "the store's";
}

TEST_F(Statements, NameTheCentreThatSuppliesButNotToStores)
{
    test::addOrder(tenant(), "I1", 2);
    BaljuSupplierOption.set(1);
    tenant().exec("update ecm_controlcenter set center_ceo_nm = '정센터', center_addr = '수원 1', "
                  "center_addrdetail = '2층' "
                  "where franchise_idx = 'F1'");
    EXPECT_EQ(texts(draw({"I1"}), 0).count("수원센터"), 2);
    EXPECT_TRUE(
        drawn(draw({"I1"}), 0).contains("|555-66-77777|상 호|수원센터|대 표 자|정센터|주 소|수원 1 2층|"));
    test::become(LoginKind::Store, "F1", "S1");
    EXPECT_EQ(texts(draw({"I1"}), 0).count("다래푸드"), 2) << "a store deals with its franchise";
}

TEST_F(Statements, HaveTheirLinesByClassAndNameOrCode)
{
    test::addOrder(tenant(), "I3", 3);
    const auto materials = [] { return texts(draw({"I3"}), 0).filter("자재").mid(0, 3).join(' '); };
    EXPECT_EQ(materials(), "자재098 자재097 자재099") << "by class and name";
    GoodsSortOption.set(1);
    EXPECT_EQ(materials(), "자재098 자재099 자재097") << "by class and code";
}

TEST_F(Statements, HidePricesFromTheCentresOfSomeFranchises)
{
    test::asMaker(R"(
        update directory.ecm_brand set franchise_idx = 'F11062000001' where brand_idx = 'B1';
        delete from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_code in (
            select jaje_code from ecm_jaje_master where franchise_idx = 'F1');
        update ecm_jaje_master set franchise_idx = 'F11062000001' where franchise_idx = 'F1')");
    test::addOrder(tenant(), "I1", 1, "2024-01-15", 770);
    test::become(LoginKind::HeadOffice, "F11062000001");
    EXPECT_TRUE(texts(draw({"I1"}), 0).contains("770"));
    test::become(LoginKind::Center, "F11062000001", "001");
    const QStringList seen = texts(draw({"I1"}), 0);
    EXPECT_FALSE(seen.contains("770") || seen.contains("110"));
    EXPECT_EQ(seen.count("0"), 8);
}

using FaultyStatements = Statements;

TEST_F(FaultyStatements, KeepThePapersBeforeThem)
{
    for (const char* order : {"I1", "I2", "I3"})
        test::addOrder(tenant(), order, 1);
    login.keepChanges(); // a refusal ends a transaction
    test::asMaker(R"(
        alter table tenant.erp_store_balju_prn_temp add constraint faulty check (balju_idx <> 'I2'))");
    StatementRows rows(StatementKind::Order, false);
    EXPECT_THROW(rows.BuildRowsFromList({"I1", "I2", "I3"}), db::Error);
    EXPECT_EQ(drawStatements(rows).pageCount(), 1);
    test::whenDialogOpens([](QWidget& window) {
        EXPECT_EQ(dynamic_cast<TfmPrintSujuManager&>(window).view().document().pageCount(), 1);
        test::click(window, "BtnClose");
    });
    ShowStatementPrint(nullptr, StatementKind::Order, 1, {"I1", "I2", "I3"}, {});
    EXPECT_EQ(messages.texts, QStringList("오류가 발생하였습니다. 다시 시도해 주십시오."));
}

TEST_F(Statements, OpenForTickedVouchersAndLeaveNoRows)
{
    test::addOrder(tenant(), "I1", 1);
    test::addOrder(tenant(), "I2", 1);
    test::addOrder(tenant(), "I3", 1);
    const GroupTemp ticked({"I2", "I1"}), byAnother({"I3"});
    test::whenDialogOpens([&](QWidget& window) {
        auto& preview = dynamic_cast<TfmPrintSujuManager&>(window);
        EXPECT_EQ(preview.windowTitle(), "거래명세서 출력 미리보기");
        EXPECT_EQ(preview.view().document().pageCount(), 2);
        test::click(window, "BtnPrint");
    });
    ShowStatementPrint(nullptr, StatementKind::Order, 2, {}, ticked.key());
    EXPECT_EQ(QDir(folder.path()).entryList({"거래명세서_*.pdf"}).size(), 1);
    EXPECT_EQ(ask("select count(*) from erp_store_balju_prn_temp where group_idx <> 'OTHER'"), "0");
    EXPECT_TRUE(messages.texts.isEmpty());
}

TEST_F(Statements, RememberTheirPrinter)
{
    test::addOrder(tenant(), "I1", 1);
    test::whenDialogOpens([](QWidget& window) {
        test::choose(window, "OptionPrinters", "창고");
        test::click(window, "BtnPrint");
    });
    ShowStatementPrint(nullptr, StatementKind::Order, 1, {"I1"}, {});
    EXPECT_EQ(TDM::instance().IniInfo.ReadString("PRINTER", "BALJU_HALF"), "창고");
    test::whenDialogOpens([](QWidget& window) {
        EXPECT_EQ(test::find<QComboBox>(window, "OptionPrinters")->currentText(), "창고");
        test::click(window, "BtnClose");
    });
    ShowStatementPrint(nullptr, StatementKind::Return, 1, {"I1"}, {});
}

TEST_F(Statements, OfNoVoucherCannotBePrinted)
{
    test::whenDialogOpens([](QWidget& window) {
        EXPECT_FALSE(test::find(window, "BtnPrint")->isEnabled());
        EXPECT_TRUE(
            dynamic_cast<TfmPrintSujuManager&>(window).view().document().title.startsWith("반품명세서"));
        test::click(window, "BtnClose");
    });
    ShowStatementPrint(nullptr, StatementKind::Return, 2, {}, "none");
    EXPECT_TRUE(messages.texts.isEmpty());
}

TEST_F(Statements, PrintChosenCopiesOnSheetsOfTheirOwn)
{
    test::addOrder(tenant(), "I1", 31);
    BillListTypeOption.set(1);
    test::whenDialogOpens([&](QWidget& window) {
        auto& preview = dynamic_cast<TfmPrintSujuManager1&>(window);
        const auto marks = [&] {
            QStringList marks;
            for (int page = 0; page < preview.view().document().pageCount(); ++page)
                marks += texts(preview.view().document(), page).filter("( 공").value(0).remove(' ');
            return marks.join(' ');
        };
        EXPECT_TRUE(QTest::qWaitFor([&] { return preview.view().document().pageCount() > 0; }));
        EXPECT_EQ(marks(), "(공급자) (공급받는자) (공급자) (공급받는자)");
        EXPECT_EQ(test::find<QAbstractButton>(window, "OptionPrint2")->text(), "공급받는자");
        test::click(window, "OptionPrint2");
        EXPECT_EQ(marks(), "(공급받는자) (공급받는자)");
        auto* copies = test::find<QSpinBox>(window, "OptionMaxPage");
        QTest::mouseClick(copies->findChild<QLineEdit*>(), Qt::LeftButton); // behind the 1
        QTest::keyClick(copies, Qt::Key_3);
        test::click(window, "BtnPrint");
    });
    ShowStatementPrint(nullptr, StatementKind::Order, 1, {"I1"}, {});
    EXPECT_EQ(QDir(folder.path()).entryList({"*.pdf"}).size(), 3);
    EXPECT_EQ(TDM::instance().IniInfo.ReadString("OPTION", "거래명세서"), "2");
    test::whenDialogOpens([](QWidget& window) {
        EXPECT_TRUE(QTest::qWaitFor(
            [&] { return test::find<QAbstractButton>(window, "OptionPrint2")->isChecked(); }));
        EXPECT_EQ(dynamic_cast<TfmPrintSujuManager1&>(window).view().document().title, "폐 기 명 세 서");
        test::click(window, "BtnClose");
    });
    ShowStatementPrint(nullptr, StatementKind::Disposal, 1, {"I1"}, {});
}

TEST_F(Statements, ComeOutOfARealPrinterAsTheyWereDrawn)
{
    const test::PrintSystem printers;
    test::addOrder(tenant(), "I1", 1, "2024-01-15", 316800);
    test::whenDialogOpens([&](QWidget& window) {
        test::choose(window, "OptionPrinters", "Closed");
        test::click(window, "BtnPrint");
        EXPECT_EQ(messages.texts, QStringList{"출력에 실패하였습니다."});
        EXPECT_TRUE(window.isVisible());
        test::click(window, "BtnClose");
    });
    ShowStatementPrint(nullptr, StatementKind::Order, 1, {"I1"}, {});
    // In points. The column ends 752 pixels from the margin of 5 mm; "Wide" has one of 18 points. The sheet
    // of "Pairs" lies on its side, and its two pages leave the margins free.
    for (const auto& [printer, end] :
         {std::pair("Office", 5 / 25.4 * 72 + 752 * .75), {"Wide", 574.}, {"Pairs", 354.}}) {
        test::whenDialogOpens([&](QWidget& window) {
            test::choose(window, "OptionPrinters", printer);
            test::click(window, "BtnPrint");
            EXPECT_FALSE(window.isVisible());
        });
        ShowStatementPrint(nullptr, StatementKind::Order, 1, {"I1"}, {});
        QProcess reader;
        reader.start("pdftotext", {"-bbox", printers.printed(printer), "-"});
        ASSERT_TRUE(reader.waitForFinished());
        const QString words = QString::fromUtf8(reader.readAllStandardOutput());
        const auto total = QRegularExpression(R"re(xMax="([0-9.]+)" yMax="[0-9.]+">316,800<)re").match(words);
        ASSERT_TRUE(total.hasMatch()) << qPrintable(words);
        EXPECT_NEAR(total.captured(1).toDouble(), end, 1);
    }
}
