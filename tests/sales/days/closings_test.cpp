#include "february.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "sales/days/U_SaleStateList.h"
#include "support/sheet.h"

#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <QRegularExpression>

namespace {

class Closings : public SalesInFebruary {
  protected:
    Closings()
    {
        test::asMaker(R"(
            insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb, open_dt, close_dt, cancel_yn, tot)
            values ('I24010200001', '20120131', '001', 9, '2', '2', '2012-02-06 09:30:00', '2012-02-06 23:59:00', 'N', 77), -- late
                   ('I24010200002', '20120206', '001', 9, '2', '2', '2012-02-06 09:30:00', '2012-02-06 23:58:00', 'N', 88),
                   ('I24010200001', '20120206', '001', 1, '1', '1', '2012-02-06 08:50:00', null, 'N', 0))");
    }
    static QString boxesOf(const Screen& form)
    {
        QStringList texts;
        for (const char* name : {"EdCloseDay", "EdSaleQty1", "EdSaleCost1", "EdEtcQty9", "EdEtcCost9"})
            texts += test::find<QLineEdit>(form, name)->text();
        return texts.join('|');
    }
};

TEST_F(Closings, TheDayHasTheLatestFiguresOfItsFirstTill)
{
    Screen& form = search(ShowSaleDaySettleForm, 6, 6);
    EXPECT_EQ(form.windowTitle(), "일일 마감현황");
    EXPECT_EQ(boxesOf(form), "02월 06일 23:10|3|3,000|1|20,000");
    const auto boxes = form.findChildren<QGroupBox*>();
    EXPECT_TRUE(std::ranges::count(boxes, "마감 현황 정보 (POS 001)", &QGroupBox::title))
        << "002 has closed, too";
    form.command(Tool::Excel);
    said();
    const office::Table sheet =
        office::readWorkbook(workFolder("Excel") + "/일일 마감현황(2012-02-06).xlsx").first();
    QString cells;
    for (const QStringList& row : sheet.rows)
        cells += row.join(',') + '\n';
    for (const char* row : {"개점시간,02월 06일 09:00,,,준비금", ",반품금액,1,20,000"})
        EXPECT_TRUE(cells.contains(row)) << row << '\n' << cells.toStdString();
}

TEST_F(Closings, ADayThatWasNotClosedEmptiesTheForm)
{
    search(ShowSaleDaySettleForm, 6, 6);
    Screen& form = search(ShowSaleDaySettleForm, 3, 3);
    EXPECT_EQ(said(), QStringList{"일일마감 데이터가 없습니다.\n조회일자를 확인해 주세요."});
    EXPECT_EQ(boxesOf(form), "|0|0|0|0");
}

TEST_F(Closings, AreListedFromTheOpeningOn)
{
    Screen& registrations = search(ShowSaleDeadlineSearchForm);
    EXPECT_EQ(line(registrations, "DBAdvGrid1", total, {"OC_GB", "TOT"}), "5|6,000")
        << "the day's closing has the sales of the interim one";
    const QByteArrayList times{"STORE_NM", "SAL_YMD", "OC_GB", "OPEN_DT", "CLOSE_DT"};
    EXPECT_EQ(line(registrations, "DBAdvGrid1", 0, times), "강남점|2012-02-06|개점|2012-02-06 08:50:00|");
    EXPECT_EQ(line(registrations, "DBAdvGrid1", 1, times),
              "강남점|2012-02-06|중간마감|2012-02-06 09:00:00|2012-02-06 23:40:00");
    test::choose(registrations, "OC_GB_Combo", "일일마감");
    registrations.command(Tool::Refresh);
    EXPECT_EQ(line(registrations, "DBAdvGrid1", total, {"OC_GB", "TOT"}), "3|6,000");
    test::choose(registrations, "OC_GB_Combo", "중간마감");
    registrations.command(Tool::Refresh);
    EXPECT_EQ(line(registrations, "DBAdvGrid1", total, {"OC_GB", "TOT"}), "1|5,000");
}

TEST_F(Closings, TellOverHowManyDaysAMonthIsAveraged)
{
    // March was never closed, and the 6th of February after an interim closing.
    test::asMaker("insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) "
                  "values ('I24010200001', '20120301', 1, 5000);"
                  "delete from oc_register where sal_ymd = '20120131' or oc_gb = '2' and reg_seq = 2");
    Screen& months = search(ShowSearchSaleForMonthForm);
    for (const int row : {1, total})
        EXPECT_EQ(line(months, "DBAdvGrid1", row, {"AVER", "MONTHAVER"}), "1|30,000");
    EXPECT_EQ(test::barsOf(months, "DBChart1"), " 0 30000 5000 0 0 0 0 0 0 0 0 0");
}

// Each figure of it is another one here.
TEST_F(SalesInFebruary, AClosingReadsAlikeInItsFormAndInTheList)
{
    test::asMaker(R"(
        create temp table closing as select * from oc_register where pos_no = '001' and reg_seq = 3 and sum_gb = '2' and sal_ymd = '20120206';
        delete from oc_register where store_idx = 'I24010200001' and sal_ymd = '20120206';
        insert into oc_register
        select (jsonb_populate_record(closing, amounts)).*
        from closing, (select jsonb_object_agg(attname, attnum * 1000) from pg_attribute
                       where attrelid = 'oc_register'::regclass and atttypid = 'numeric'::regtype) a (amounts))");
    const auto plain = [](QString name) { return name.remove(QRegularExpression("[()]|매출$|액$")); };
    std::map<QString, QString> listed{
        {"준비금", "29,000"}, {"입금", "30,000"}, {"출금", "31,000"}, {"보유현금", "33,000"}};
    for (const auto& [caption, text] : figuresOf(search(ShowSaleDeadlineSearchForm), "DBAdvGrid1", 0))
        listed[plain(caption)] = text;
    Screen& form = search(ShowSaleDaySettleForm, 6, 6);
    int same = 0;
    const QRegularExpression amounts("^Ed([A-Z][a-z]+)Cost([0-9]+)$");
    for (const auto* amount : form.findChildren<QLineEdit*>(amounts)) {
        const auto name = amounts.match(amount->objectName());
        const auto* label = form.findChild<QLabel*>("Lb" + name.captured(1) + name.captured(2));
        if (!label) label = form.findChild<QLabel*>("Label1"); // one stands apart
        if (!listed.contains(plain(label->text()))) continue;
        EXPECT_EQ(amount->text(), listed[plain(label->text())]) << label->text().toStdString();
        ++same;
    }
    EXPECT_EQ(same, 34);
}

class Vouchers : public SalesInFebruary {
  protected:
    Vouchers()
    {
        tenant().exec(R"(
            insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_type, cancel_yn)
            select 'I24010200001', '20120206', 100 + n, '02', n, company, 'N'
            from unnest('{삼성,국민,신한,외환,하나,비씨,EDC,현대,롯데,우리,농협,씨티,수협,전북,제주}'::text[]) with ordinality c (company, n)
            union all select 'I24010200001', '20120206', 200, '03', 100, null, 'N')");
    }
    static QStringList accounts(const Screen& screen, const QByteArrayList& fields)
    {
        QStringList rows;
        for (int row = 0; row < test::gridOf(screen).lineCount(); ++row)
            rows += line(screen, "DBAdvGrid1", row, fields);
        return rows;
    }
};

TEST_F(Vouchers, HaveARowForEachAccountAndBookChangeOnCertificates)
{
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleStateListForm, 6, 8));
    test::picture(screen, "TfmSaleStateList");
    EXPECT_EQ(accounts(screen, {"CARDNAME", "PAY_CNT", "PAY_AMT", "RGCNT"}),
              (QStringList{
                  "현금매출현금|-1|-8,500|0", "외상매출금삼성카드|1|1|0", "외상매출금국민카드|0|-19,998|0",
                  "외상매출금신한카드|1|3|0", "외상매출금하나카드|2|9|0", "외상매출금비씨카드|2|13|0",
                  "외상매출금현대카드|1|8|0", "외상매출금롯데카드|1|9|0", "외상매출금기타|7|175|0",
                  "미수금자사상품권|1|21,500|0", "부가세|0|0|300", "총매출액|0|0|8", "매출에누리|39|39|0"}));
    EXPECT_EQ(line(screen, "DBAdvGrid1", 11), "012|강남점|총매출액|0|0|8|5,700");
}

TEST_F(Vouchers, TellOfNightsThatAreNotClosedYet)
{
    const auto headline = [](Screen& vouchers) { return test::find<QLabel>(vouchers, "LabelTitle")->text(); };
    EXPECT_TRUE(headline(search(ShowSaleStateListForm, 1, 6)).endsWith("포함되지 않았습니다: 2012-02-03"));
    EXPECT_EQ(headline(search(ShowSaleStateListForm, 6, 6)), "");
}

TEST_F(Vouchers, ReadWhatTheTillsLeftEmptyAsNothing)
{
    tenant().exec("update oc_register set vat = null, gc_rep = null, dc = nullif(dc, reg_seq * 5), point_dc "
                  "= case pos_no when '001' then 2 end, svc = case pos_no when '002' then 1 end");
    tenant().exec("update os_master set gc_rep = null");
    Screen& screen = search(ShowSaleStateListForm, 6, 8);
    EXPECT_EQ(accounts(screen, {"CARDNAME", "PAY_AMT"}),
              (QStringList{"현금매출현금|-7,000", "외상매출금삼성카드|1", "외상매출금국민카드|-19,998",
                           "외상매출금신한카드|3", "외상매출금하나카드|9", "외상매출금비씨카드|13",
                           "외상매출금현대카드|8", "외상매출금롯데카드|9", "외상매출금기타|175",
                           "미수금자사상품권|20,000", "부가세|0", "총매출액|0", "매출에누리|25"}));
    EXPECT_EQ(test::cell(screen, "DBAdvGrid1", 11, "RGAMT"), "6,000");
    EXPECT_EQ(test::captioned(screen, "DBAdvGrid2", 0),
              "건수 0|총매출 -10,000|매출합계 -9,000|순매출 -9,000|부가세 0|현금 -7,000|카드 -20,000|상품권 "
              "20,000|외상 0|할인 -1,000|서비스 0");
}

TEST_F(Vouchers, PrintEveryRow)
{
    auto& screen = static_cast<ReportScreen&>(search(ShowSaleStateListForm, 6, 8));
    const printing::Document document = sales::days::voucherSummaryOf(screen);
    QStringList printed;
    for (int page = 0; page < document.pageCount(); ++page)
        printed += test::texts(document, page);
    for (const QString& text :
         test::column(screen, "AdvStringGrid9", "CARD_COMPANY") + QStringList{"매출에누리", "환불"})
        EXPECT_TRUE(printed.contains(text)) << text.toStdString();
    EXPECT_TRUE(printed.join(' ').contains("2012년02월06일 ~ 2012년02월08일"));
    bool isPreviewed = false;
    const auto opening = test::whenDialogOpens([&](QWidget& preview) {
        isPreviewed = true;
        test::picture(preview, "TfmSaleStateList-preview");
        preview.close();
    });
    screen.command(Tool::Preview);
    delete opening;
    EXPECT_TRUE(isPreviewed);
}

} // namespace
