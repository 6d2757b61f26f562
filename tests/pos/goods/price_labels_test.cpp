#include "labels.h"
#include "platform/print/preview.h"

class PriceLabels : public Labels {
  protected:
    PriceLabels() { become("STORE1"); }
    // Two of them; returns whether they were printed.
    static bool print()
    {
        inNextDialog([](QWidget& dialog) {
            EXPECT_EQ(captioned(dialog), "바코드번호 A-1717|자재명 쌀|판매단가 9,000|출력매수 1");
            type(dialog, "EditRoof", "2");
            picture(dialog, "price-label");
            click(dialog, "bsSkinButton1");
        });
        return launch::ShowBarCodePrint(nullptr, label);
    }
    static inline const launch::PriceLabel label{store1, "0001", "쌀", "A-1717", "9,000", 1};
};

TEST_F(PriceLabels, AreLaidOutByTheirKind)
{
    tenant().exec("update erp_barcode_information set bar_top = 1, bar_height = 2, bar_mat_yn = 1, bar_mat_x "
                  "= 3, bar_mat_y = 4, "
                  "bar_sale_x = 5, bar_sale_y = 6, bar_consumer_x = 7, bar_consumer_y = 8, bar_line_yn = 1, "
                  "bar_line_x = 9 where store_idx = 'I24010200001'");
    tenant().exec("insert into erp_barcode_information (store_idx, bar_kind, bar_top) values "
                  "('I24010200003', '03', 5)");
    // The first kind has no layout here, so neither number nor line.
    for (const auto& [kind, layout] :
         {std::pair("03", "A-1717 0 321|ORIG ₩ 1,234 30 25|NOW  ₩ 9,000 30 55|bars of 30 71 286|"),
          {"02",
           "A-1717 0 324|0001 103 6|ORIG ₩ 1,234 37 33|NOW  ₩ 9,000 35 61|line 116 43|bars of 32 71 287|"},
          {"01", "쌀 0 235|A-1717 0 338|0001 103 6|ORIG ₩ 1,234 47 98|NOW  ₩ 9,000 45 141|line 126 108|bars "
                 "of 52 71 281|"}}) {
        tenant().exec("update erp_material_input set mat_in_bar_kind = :kind, mat_in_consumer_money = 1234 "
                      "where mat_in_cd = '0001'",
                      {{"kind", kind}});
        QString places;
        inNextDialog([&](QWidget& dialog) {
            const printing::Document& drawn = find<printing::PageView>(dialog, "Image1")->document();
            EXPECT_TRUE(drawn.keepsSize); // whatever the printer's paper
            const auto add = [&](const QRectF& box, const QString& what) {
                places +=
                    QString("%1 %2 %3|").arg(what).arg(box.x() / drawn.unit()).arg(box.y() / drawn.unit());
            };
            for (const printing::Text& text : drawn.page(0).texts)
                add(text.box, text.text);
            for (const printing::Shape& line : drawn.page(0).shapes)
                add(line.box, "line");
            for (const printing::Bars& bars : drawn.page(0).bars)
                add(bars.box, QString("bars of %1").arg(bars.box.height() / drawn.unit()));
        });
        launch::ShowBarCodePrint(nullptr, label);
        EXPECT_EQ(places, layout);
    }
}

TEST_F(PriceLabels, AreNotReportedAsPrintedWithoutAPrinter)
{
    printing::divertJobs(folder.path(), {});
    EXPECT_FALSE(print());
    EXPECT_EQ(said(), "프린터가 없습니다.");
}

class PrintedPriceLabels : public PriceLabels, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Resolutions, PrintedPriceLabels, resolutions);

TEST_P(PrintedPriceLabels, ScanAsTheirGoods)
{
    printing::divertJobs(folder.path(), {"Label"}, GetParam());
    EXPECT_TRUE(print());
    EXPECT_EQ(jobs(), 2);
    EXPECT_EQ(scanned(GetParam()), "A-1717 A-1717");
    EXPECT_EQ(printed("쌀"), 2);
}
