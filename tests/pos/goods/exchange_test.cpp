#include "fixture.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "pos/goods/dialogs.h"
#include "support/libreoffice.h"

#include <QPlainTextEdit>

class GoodsSheets : public GoodsRoom {
  protected:
    // By the numbers of their columns: 0 is the large class, 6 the code, 7 the name, 26 the barcode.
    using Cells = QMap<int, QString>;
    GoodsSheets()
    {
        add({{0, "PROD_L1_NM"}, {60, "MULTIPRINT_COM"}});
        add({{0, "대분류"}});
    }
    void add(const Cells& cells)
    {
        office::Row row{QList<office::Cell>(61)};
        for (const auto& [column, text] : cells.asKeyValueRange())
            row.cells[column].content = text;
        sheet.rows += row;
    }
    QString written() const { return office::writeWorkbook(folder.filePath("goods.xlsx"), {sheet}); }
    // Returns which goods came in.
    static QString bringIn(const QString& file)
    {
        QString names;
        inNextDialog([&](QWidget& dialog) {
            chooseFile(file);
            click(dialog, "BtnOpen");
            click(dialog, "BtnSave");
            names = find<QPlainTextEdit>(dialog, "Memo1")->toPlainText();
        });
        ShowGoodsImport(nullptr, brand1);
        return names;
    }
    // What is stored of these goods, but for their class, code and place.
    static QString stored(const QString& name)
    {
        return ask(R"(select string_agg(key || ' ' || value, '|' order by key)
                      from pi_master g, jsonb_each_text(to_jsonb(g) - '{store_idx, prod_nm, prod_l1_cd, prod_l2_cd, seq, reg_dt, upd_dt}'::text[])
                      where prod_nm = :name)",
                   {{"name", name}});
    }
    office::Sheet sheet{.name = "상품", .header = {office::Row{{{QString("상품")}}}}};
};

TEST_F(GoodsSheets, BringInTheirGoodRowsOnly)
{
    add({{0, "수입"}, {7, "좋은"}, {26, "0017"}});
    add({{0, "수입"}, {7, "겹친"}, {26, "0017"}});
    add({{0, "수입"}, {7, "줄어든"}, {26, "17"}}); // as a spreadsheet leaves it
    add({{7, "무소속"}});
    add({{0, "수입"}, {26, "0019"}});
    add({{0, "수입"}, {7, "깨진"}, {16, "1500.5"}});
    add({{0, "수입"}, {6, "1"}, {7, "있는"}}); // 000001, as a spreadsheet leaves it
    add({{0, "수입"}, {7, QString(21, u'긴')}});
    add({{0, "수입"}, {7, "표시"}, {44, "사용"}});
    add({{0, "수입"}, {7, "쉼표"}, {19, "0,1"}});
    add({{0, QString(41, u'x')}, {7, "분류"}});
    const QString file = convert(written(), "xls");
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    inNextDialog([&](QWidget& dialog) {
        chooseFile(file);
        click(dialog, "BtnOpen");
        EXPECT_TRUE(captioned(dialog, "AdvStringGrid1", 0).startsWith("PROD_L1_NM 대분류 수입"));
        EXPECT_EQ(press("BtnSave", &dialog), "상품 전송이 완료되었습니다.");
        picture(dialog, "import");
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(),
                  "-----상품명 리스트-----\n상품명->좋은");
        for (const char* line : {"바코드중복 상품명->겹친", "바코드중복 상품명->줄어든",
                                 "상품등록에러-> 깨진", "상품등록에러-> 있는"})
            EXPECT_TRUE(find<QPlainTextEdit>(dialog, "Memo2")->toPlainText().contains(line)) << line;
        EXPECT_EQ(press("BtnSave", &dialog), "전송된 상품이 없습니다.") << "the same once more";
        closeWith("BtnClose", dialog);
    });
    click(screen, "BtnExcelIn");
    EXPECT_EQ(column(screen, "GridLargeGroup", "NAME").last(), "수입");
}

TEST_F(GoodsSheets, OneThatComesInAgainIsAskedAbout)
{
    add({{0, "수입"}, {7, "굴국밥"}, {16, "9000"}});
    bringIn(written());
    said();
    sheet.rows.last().cells[16].content = QString("9500");
    messages.answers = {2};
    EXPECT_EQ(bringIn(written()), "");
    EXPECT_TRUE(said().startsWith("이름이 같은 상품이 이미 1건 있습니다."));
    EXPECT_EQ(ask("select sal_tot_amt::integer from pi_master where prod_nm = '굴국밥'"), "9000");
}

TEST_F(GoodsSheets, FillEachColumnOfTheirGoodsOrLeaveTheUsualSettings)
{
    // Where nothing else is needed a cell holds the number of its column.
    QMap<int, QString> full{{0, "수입"},   {2, "찌개"},    {6, "888"}, {7, "좋은"},  {9, "1"},
                            {13, "5,500"}, {16, "12,000"}, {18, "2"},  {26, "0017"}, {44, "Y"}};
    for (const int flag : {10, 20, 22, 46, 57, 58, 59})
        full[flag] = QChar('A' + flag % 26);
    for (int column = 8; column < 61; ++column)
        if (!full.contains(column)) full[column] = QString::number(column);
    add(full);
    add({{0, "수입"}, {7, "빈"}, {13, "1100"}, {16, "1100"}, {18, "3"}}); // free of tax
    bringIn(written());
    EXPECT_EQ(stored("좋은"),
              "add_amt 17|amt_color_cd 29|aowner G|base_time 54|bcd_no 0017|bg_color_cd 28|calory 31|color "
              "37|d_time 47|dccode_use Y|dep_amt 36|guestgubun_yn F|in_qty 33|inv_yn U|menu_color_cd "
              "30|mfr_cd 24|mgr_cd 39|min_qty 34|mk_price_sw K|multiprint_com 60|multiprint_use H|org_cd "
              "23|past_money 56|past_time 55|pi_size 38|point_add_sw W|prod_cd 000888|prod_en_nm 8|prod_gb "
              "01|prt_cmd 42|prt_seq 43|pur_amt 5000|pur_cd 000025|pur_tot_amt 5500|pur_vat 500|rel_cd "
              "000045|sal_amt 10909|sal_tot_amt 12000|sal_vat 1091|send_yn N|sf_inv_qty 35|sn 32|spec "
              "27|svc_amt 21|svc_gb U|tax_sw 2|unit_in_qty 51|unit_min_qty 52|unit_sf_inv_qty 50|unit_spec "
              "48|unit_wt 49|use_yn Y|vat_rate 19|virtual N|wt 40|wt_unit_price 41");
    EXPECT_EQ(ask("select prod_l1_nm, prod_l2_nm from pi_master join pi_1 using (store_idx, prod_l1_cd) "
                  "join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd) where prod_nm = '좋은'"),
              "수입,찌개");
    EXPECT_EQ(
        stored("빈"),
        "add_amt 0|amt_color_cd 0|aowner Y|base_time 0|bg_color_cd 00|calory 0|d_time 00:00:00|dccode_use "
        "Y|dep_amt 0|guestgubun_yn N|in_qty 0|inv_yn N|menu_color_cd 0|min_qty 0|mk_price_sw "
        "N|multiprint_use N|past_money 0|past_time 0|point_add_sw Y|prod_cd 001702|prod_gb 00|prt_seq "
        "0|pur_amt 1000|pur_tot_amt 1100|pur_vat 100|sal_amt 1100|sal_tot_amt 1100|sal_vat 0|send_yn "
        "N|sf_inv_qty 0|svc_amt 0|svc_gb 0|tax_sw 3|unit_in_qty 01|unit_min_qty 01|unit_sf_inv_qty "
        "01|unit_spec 01|unit_wt 01|use_yn Y|vat_rate 0.1|virtual N|wt 0|wt_unit_price 0");
    EXPECT_EQ(
        ask("select seq = (select count(*) from pi_master where store_idx = g.store_idx) from pi_master g "
            "where prod_nm = '빈'"),
        "t");
}

TEST_F(GoodsSheets, GiveNoCodeOfAStoreAndAreRefusedInAnotherForm)
{
    tenant().exec("insert into pi_master (store_idx, prod_cd) values ('I24010200001', '000889')");
    add({{0, "식사"}, {6, "889"}, {7, "남의"}});
    add({{0, "수입"}, {6, "900123"}, {7, "매장"}}); // which one of them may get
    EXPECT_EQ(bringIn(written()), "-----상품명 리스트-----\n상품명->남의\n상품명->매장");
    EXPECT_EQ(ask("select store_idx from pi_master where prod_cd in ('000889', '900123')"), store1);

    for (office::Row& row : sheet.rows)
        row.cells.resize(60);
    said();
    bringIn(written());
    EXPECT_EQ(said(), "엑셀IN 형식이 아닙니다.");
}

TEST_F(GoodsSheets, AreWrittenWithAllGoodsOfABrand)
{
    tenant().exec("update pi_master set bcd_no = '0017', pur_tot_amt = 5500 where store_idx = :brand and "
                  "prod_nm = '청국장'",
                  {{"brand", brand1}});
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    inNextDialog([](QWidget& dialog) {
        click(dialog, "BtnOpen");
        EXPECT_EQ(QString::number(gridOf(dialog).lineCount()),
                  ask("select count(*) from pi_master where store_idx = 'B24010200001'"));
        EXPECT_EQ(captioned(dialog, "DBAdvGrid1", goTo(dialog, "DBAdvGrid1", "bcd_no", "0017")),
                  "대분류 식사|중분류 찌개|소분류 장찌개|상품코드 000002|상품명 청국장|판매가 9,500|매입가 "
                  "5,500|바코드 "
                  "0017|사용여부 사용|가상 구분 정상");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", goTo(dialog, "DBAdvGrid1", "prod_nm", "비빔냉면"), "USE_TXT"),
                  "미사용");
        picture(dialog, "export");
        click(dialog, "BtnExcel");
    });
    click(screen, "BtnExcelOut");
    const QString written = messages.last().remove("에 저장되었습니다.");
    EXPECT_TRUE(written.contains("상품마스터(누리봄밥상)")) << qPrintable(written);
    EXPECT_TRUE(std::ranges::any_of(office::readWorkbook(written).first().rows,
                                    [](const QStringList& row) { return row.contains("0017"); }));
    QFile::remove(written);
}
