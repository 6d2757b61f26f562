#include "platform/ui/look.h"
#include "purchases.h"
#include "screen/dialogs/import.h"
#include "support/file_server.h"
#include "support/workbook.h"

#include <QRegularExpression>
#include <QTemporaryDir>

namespace {

class DeliveryLists : public Purchases {
  protected:
    DeliveryLists() { open(ShowStockInMasterForm); }
    void read(const QWidget& dialog, const QList<QStringList>& lines) const
    {
        read(dialog, test::writeWorkbook(folder.filePath("sheet.xlsx"), lines));
    }
    static void read(const QWidget& dialog, const QString& file)
    {
        dialog.findChild<ImportPanel*>()->read(file);
    }
    // One 대파, of a day and from a supplier.
    void readLeek(const QWidget& dialog, const QString& day, const QString& supplier) const
    {
        read(dialog,
             {{"입고날짜", day, "거래처", supplier}, {"번호", "바코드", "수량"}, {"1", "S10001", "1"}});
    }
    void inImport(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        press("BtnExcelIn");
    }
    // The lines without the first word of each caption, that of the band above it.
    static QString checked(const QWidget& dialog)
    {
        static const QRegularExpression band(R"((^|\|)\S+ )");
        QStringList lines;
        for (int i = 0; i < test::gridOf(dialog, sheet).lineCount(); ++i)
            lines += test::captioned(dialog, sheet, i).remove('\n').replace(band, "\\1");
        return lines.join('\n');
    }

    QTemporaryDir folder;
    static constexpr auto sheet = "GridExcel";
};

// In every store 두부 and 애호박 have the same barcode; here so have two without a known unit or tax kind.
class DeliveryListLines : public DeliveryLists {
  protected:
    DeliveryListLines()
    {
        addUnlisted("mat_in_purchase_unit");
        addUnlisted("mat_in_tax_division");
        test::asMaker("update erp_material_input set mat_in_barcode = 'TWICE' "
                      "where mat_in_cd in ('0002', '0003') or mat_in_cd like 'mat%'");
    }
};

} // namespace

TEST_F(DeliveryListLines, BelongToOneStore)
{
    become("HEAD");
    open(ShowStockInMasterForm);
    EXPECT_EQ(press("BtnExcelIn"), "매장을 먼저 선택해주십시오.");
}

TEST_F(DeliveryListLines, OtherFilesAreRefused)
{
    inImport([&](QWidget& dialog) {
        const QString other = test::writeWorkbook(folder.filePath("other.xlsx"), {{"매장코드"}});
        read(dialog, other);
        EXPECT_EQ(said(), "엑셀IN 형식이 아닙니다.");
        test::writeFile(folder.filePath("damaged.xlsx"), test::readFile(other).left(700));
        read(dialog, folder.filePath("damaged.xlsx"));
        EXPECT_NE(said(), "");
    });
}

TEST_F(DeliveryListLines, EachIsCheckedAndPriced)
{
    ask("update erp_material_input set mat_in_weight_unit = '02', mat_in_use_yn = case mat_in_cd when '0102' "
        "then 'N' else 'Y' end where store_idx = :store returning 1");
    inImport([&](QWidget& dialog) {
        read(dialog, {{"입고날짜", "2020.3.7", "거래처", "1"},
                      {"번호", "바코드", "수량", "구매단가"},
                      {"1", "S10001", "4", "3000"},
                      {"2", "TWICE", "1"},
                      {"3", "S10004", "둘"},
                      {"4", "NONE", "1"},
                      {"5", "S10005", "2.004"},
                      {"6", "S10102", "1"},
                      {"7", "", "1"},
                      {"8", "S10101", "1", "싸게"}});
        EXPECT_EQ(said(), "6건의 오류가 발견되었습니다.");
        EXPECT_EQ(
            checked(dialog),
            "번호 1|자재 바코드 S10001|수량 4.00|결과 정상|자재코드 0001|자재명 대파|규격 1개|"
            "발주단위 개|발주단위코드 01|과/면세 면세|과/면세코드 3|매입단가 3,000|매입금액 12,000|"
            "매입세액 0|매입합계 12,000|판매단가 7,000|판매금액 28,000|판매세액 0|판매합계 28,000\n"
            "번호 2|자재 바코드 TWICE|수량 1.00|결과 중복실패\n"
            "번호 3|자재 바코드 S10004|수량 둘|결과 수량오류\n"
            "번호 4|자재 바코드 NONE|수량 1.00|결과 검색실패\n"
            "번호 5|자재 바코드 S10005|수량 2.00|결과 정상|자재코드 0005|자재명 행주|규격 1개|"
            "발주단위 개|발주단위코드 01|과/면세 부가세포함|과/면세코드 2|매입단가 7,700|매입금액 14,000|"
            "매입세액 1,400|매입합계 15,400|판매단가 15,400|판매금액 28,000|판매세액 2,800|"
            "판매합계 30,800\n"
            "번호 6|자재 바코드 S10102|수량 1.00|결과 사용중지|자재코드 0102|자재명 병맥주|규격 1병|"
            "발주단위 개|발주단위코드 01|과/면세 부가세포함|과/면세코드 2|매입단가 1,900|"
            "매입금액 1,727.27|매입세액 172.73|매입합계 1,900|판매단가 5,500|판매금액 5,000|판매세액 500|"
            "판매합계 5,500\n"
            "번호 7|수량 1.00|결과 바코드없음\n"
            "번호 8|자재 바코드 S10101|수량 1.00|결과 금액오류|매입단가 싸게");
        const grid::Model& rows = test::gridOf(dialog, sheet).model();
        EXPECT_EQ(rows.style(0, rows.columnOf("cost")).text, ui::colour::warning) << "a price of its own";
    });
}

TEST_F(DeliveryListLines, AMaterialIsChosenWhereSeveralHaveTheBarcode)
{
    ask("update erp_material_cost_input set mc_in_use_yn = 'N' where store_idx = :store and mc_mat_cd = "
        "'0003' and mc_acc_cd = 2");
    ask("delete from erp_material_cost_input where store_idx = :store and mc_mat_cd = '0002' returning 1");
    inImport([&](QWidget& dialog) {
        read(dialog,
             {{"입고날짜", "2020.3.7", "거래처", "1"}, {"번호", "바코드", "수량"}, {"1", "TWICE", "1"}});
        test::inNextDialog([](QWidget& picker) {
            EXPECT_EQ(captionedLines(picker, first), "자재코드 0003|사용여부 Y|자재명 두부|규격 1개|"
                                                     "단위 개|부가세 구분 면세|매입가 1,700|"
                                                     "판매가 3,600\n"
                                                     "자재코드 0002|사용여부 Y|자재명 애호박|규격 1개|"
                                                     "단위 개|부가세 구분 면세|매입가 2,200|판매가 4,400");
            test::doubleClick(picker, first, 0);
        });
        test::doubleClick(dialog, sheet, 0);
        EXPECT_EQ(checked(dialog),
                  "번호 1|자재 바코드 TWICE|수량 1.00|결과 정상|자재코드 0003|자재명 두부|규격 1개|"
                  "발주단위 개|발주단위코드 01|과/면세 면세|과/면세코드 3|매입단가 1,700|매입금액 1,700|"
                  "매입세액 0|매입합계 1,700|판매단가 3,600|판매금액 3,600|판매세액 0|판매합계 3,600");
        const grid::Model& rows = test::gridOf(dialog, sheet).model();
        for (const char* column : {"mat_in_name", "cost"})
            EXPECT_EQ(rows.style(0, rows.columnOf(column)).text, ui::colour::accent) << column;
    });
}

TEST_F(DeliveryLists, TheDayIsWrittenInManyWays)
{
    inImport([&](QWidget& dialog) {
        for (const char* day : {"20200301", "43892", "20년 3월 3일", "2020-03-04", "2020.13.5"}) {
            readLeek(dialog, day, "0001");
            EXPECT_EQ(press("BtnInsert", &dialog).contains("입고날짜가 정확하지 않습니다."),
                      QString(day).contains("13"));
        }
        test::inNextDialog([](QWidget&) {}); // the receipt of the last
    });
    EXPECT_EQ(ask("select string_agg(right(or_m_in_date, 2), ' ' order by or_statement_cd) from "
                  "erp_order_in_master where store_idx = :store and or_m_in_date like '2020-03%'"),
              "01 02 03 04");
}

TEST_F(DeliveryListLines, TheSupplierIsOneInUse)
{
    inImport([&](QWidget& dialog) {
        tenant().exec("update erp_company_input set com_in_use_yn = 'N' where com_in_cd = '0002'");
        for (const auto& [supplier, head, refusal] :
             {std::tuple{"", "거래처코드가 존재하지 않습니다.", "거래처코드가 존재하지 않습니다."},
              {"9", "거래처가 존재하지 않습니다.", "거래처가 존재하지 않습니다."},
              {"2", "한길주방 중지상태입니다.", "거래처가 중지상태입니다."}}) {
            readLeek(dialog, "2020.3.1", supplier);
            EXPECT_EQ(dialog.findChild<ImportPanel*>()->title(),
                      QString("입고날짜 : 2020.3.1    거래처명 : ") + head);
            EXPECT_EQ(press("BtnInsert", &dialog), refusal);
        }
        readLeek(dialog, "2020.3.1", "1");
        tenant().exec("update erp_company_input set com_in_use_yn = 'N' where com_in_cd = '0001'");
        EXPECT_EQ(press("BtnInsert", &dialog), "거래처가 중지상태입니다.") << "by now";
    });
}

TEST_F(DeliveryLists, BecomeTheCurrentOrderWhoseReceiptFollows)
{
    become("HEAD");
    open(ShowStockInMasterForm);
    test::type(*screen, "OptionStore", "강남점\n");
    test::type(*screen, "OptionCom", "한길");
    test::choose(*screen, "EditStateSh", "발주완료"); // hides it, as the days of delivery do
    inImport([&](QWidget& dialog) {
        read(dialog, {{"입고날짜", "2020.3.7", "거래처", "1"},
                      {"번호", "바코드", "수량", "구매단가"},
                      {"1", "S10001", "4", "3000"},
                      {"2", "NONE", "1"},
                      {"3", "S10005", "2.004"}});
        said();
        EXPECT_EQ(press("BtnInsert", &dialog), "새벽시장 채소입니다. 거래처가 정확합니까?|오류가 존재합니다. "
                                               "그래도 저장하시겠습니까?|저장에 성공하였습니다.");
        test::inNextDialog([&](QWidget& editor) {
            EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "remark"), "sheet.xlsx");
            test::typeCell(editor, work, 0, "work_quamtity", "3");
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press("BtnClose", &dialog);
    });
    EXPECT_EQ(
        current().replace(screen->grid().currentRow().value().text("voucher"), "V"),
        "전표번호 V|발주일자 " + day(0) +
            "|브랜드 누리봄밥상|매장 강남점|거래처명 새벽시장 채소|입고날자 2020-03-07|상태구분 입고완료|"
            "발주금액 26,000.00|발주세액 1,400.00|발주합계 27,400.00|입고금액 23,000.00|"
            "입고세액 1,400.00|입고합계 24,400.00|판매금액 56,000|판매세액 2,800|판매합계 58,800|"
            "비고 sheet.xlsx");
    EXPECT_EQ(captionedLines(*screen, second),
              "순번 1|자재명 대파|규격 1개|발주단위 개|단가 3,000.00|수량 4|금액 12,000.00|부가세 0.00|"
              "합계 12,000.00|판매금액 28,000|판매세액 0|판매합계 28,000|현재고 16\n"
              "순번 2|자재명 행주|규격 1개|발주단위 개|단가 7,700.00|수량 2|금액 14,000.00|"
              "부가세 1,400.00|합계 15,400.00|판매금액 28,000|판매세액 2,800|판매합계 30,800|현재고 19");
}

TEST_F(DeliveryListLines, NothingFollowsUntilOneIsSaved)
{
    test::inNextDialog([](QWidget&) {});
    EXPECT_EQ(press("BtnExcelIn"), "");
}

TEST_F(DeliveryLists, NoGoodsAreReceivedTwiceOrNeverWithoutAWord)
{
    test::inNextDialog([&](QWidget& dialog) {
        readLeek(dialog, "2020-03-01", "1");
        press("BtnInsert", &dialog);
        EXPECT_FALSE(test::find(dialog, "BtnExcelIn")->isEnabled()) << "only the last was received";
        test::inNextDialog([](QWidget&) {}); // its receipt is closed
    });
    EXPECT_TRUE(press("BtnExcelIn").startsWith("입고등록을 하지 않아 재고에 반영되지 않았습니다."));
    for (const char* received : {"'2020-03-01'", "current_date"}) {
        tenant().exec(QByteArray("update erp_order_in_master set or_m_in_date = ") + received +
                      " where or_m_in_date = '2020-03-01'");
        inImport([&](QWidget& dialog) {
            readLeek(dialog, "2020-03-01", "1");
            messages.answers = {1, 0};
            EXPECT_TRUE(
                press("BtnInsert", &dialog).contains("같은 날 발주하거나 매입한 자재가 이미 1건 있습니다."))
                << received;
        });
    }
    EXPECT_EQ(ask("select count(*) from erp_order_in_master where store_idx = :store and or_m_in_date = "
                  "'2020-03-01'"),
              "0");
}
