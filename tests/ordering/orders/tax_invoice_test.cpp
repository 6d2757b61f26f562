#include "ordering/orders/paper/tax_invoice.h"

#include "common/dm.h"
#include "common/lists.h"
#include "common/options.h"
#include "platform/print/printers.h"
#include "platform/text/korean.h"
#include "support/screen.h"
#include "support/sheet.h"
#include "support/small_chain.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace ordering::orders;

using test::texts;

class TaxInvoices : public testing::Test {
  protected:
    const QTemporaryDir folder;
    static inline test::Scene scene{[] { test::asMaker(test::smallChain); }};
    const test::Login login{"HEAD", &scene};
    test::Messages messages;

    TaxInvoices()
    {
        printing::divertJobs(folder.path(), {"사무실"});
        tenant().exec("insert into erp_store_balju_prn_temp (group_idx, group_no, idx, balju_idx, jaje_name) "
                      "values ('OTHER', 1, 1, 'OTHER', 'OTHER')"); // another user prints too
        test::become(LoginKind::HeadOffice, "F1");
    }

    static printing::Document preview(const QStringList& vouchers, BillKind kind)
    {
        const GroupTemp chosen(vouchers);
        TfmPrintBillList1 window(chosen.key(), kind, nullptr);
        EXPECT_EQ(ask("select count(*) from erp_store_balju_prn_temp where group_idx <> 'OTHER'"), "0");
        return window.view().document();
    }
};

TEST_F(TaxInvoices, SumUpTheLinesOfEachVoucherTheLatestFirst)
{
    test::addOrder(tenant(), "I1", 2);
    test::addOrder(tenant(), "I2", 5);
    const printing::Document document = preview({"I1", "I2"}, BillKind::Voucher);
    ASSERT_EQ(document.pageCount(), 2);
    EXPECT_EQ(texts(document, 0).filter("자재").join(' '), "자재095 외 4건 자재095 외 4건");
    EXPECT_EQ(texts(document, 0).count("1,650"), 2); // 1500 and 150 of tax
}

TEST_F(TaxInvoices, NameBothParties)
{
    test::addOrder(tenant(), "I1", 1);
    test::asMaker(R"(
        update directory.ecm_store_info set ceo_nm = '박점주', biz_type = '음식업', biz_kind = '한식' where store_idx = 'S1';
        update directory.ecm_franchise set franchise_biz_type = '도소매', franchise_biz_kind = '식품' where franchise_idx = 'F1')");
    EXPECT_EQ(test::drawn(preview({"I1"}, BillKind::Voucher), 0).section('|', 12, 33),
              "업 태|다래푸드|성 명|김대표|(인)|서울 중구 1|도소매|종 목|식품|공 급 받 는 자|등록번호|상 호 "
              "(법인명)|"
              "사업장 주 소|업 태|강남점|성 명|박점주|(인)|서울 강남구 2층|음식업|종 목|한식");
}

TEST_F(TaxInvoices, PutAmountsDigitByDigitOnBothCopies)
{
    test::addOrder(tenant(), "I1", 2);
    tenant().script(R"(
        update erp_store_balju_list set money_sum = 1234500, tax_sum = 0 where balju_list_idx = 'I12';
        update erp_store_balju_list set money_sum = 0, tax_sum = 0 where balju_list_idx = 'I11')");
    const printing::Document document = preview({"I1"}, BillKind::Voucher);
    for (const double top : {20., 20 + 72.2 + 4 * 7.1 + 46.6}) {
        const auto cells = [&](double left, double right, double from = 58.7, double to = 65.9) {
            return texts(document, 0, {35 + left, top + from, right - left, to - from}).join(' ');
        };
        EXPECT_EQ(cells(0, 19.3), QDate::currentDate().toString("yy MM dd"));
        EXPECT_EQ(cells(19.3, 31.2), "4");
        EXPECT_EQ(cells(31.2, 86.5), "1 2 3 4 5 0 0");
        EXPECT_EQ(cells(51.3, 56.4), "1"); // millions
        EXPECT_EQ(cells(86.5, 137.6), "0");
        EXPECT_EQ(cells(23, 85.5, 10.8, 20.9), "123-45-67890");
        EXPECT_EQ(cells(109, 164.8, 10.8, 20.9), "2 2 2 - 3 3 - 4 4 4 4 4");
        EXPECT_EQ(cells(74.6, 90.7, 0, 10.8), top == 20 ? "공 급 자\n보 관 용" : "공급받는자\n보 관 용");
    }
    EXPECT_EQ(texts(document, 0).count("1,234,500"), 4); // line and total
    const QString page = test::drawn(document, 0);
    EXPECT_TRUE(page.contains("|월|일|품 목|규 격|수 량|단 가|공급가액|세 액|비 고|"));
    EXPECT_TRUE(
        page.contains(QDate::currentDate().toString("|MM|dd") + "|2|자재098|1kg*10|100|1,234,500|0|"));

    tenant().script("update erp_store_balju_list set money_sum = 123456789012 where balju_list_idx = 'I12'");
    EXPECT_EQ(texts(preview({"I1"}, BillKind::Voucher), 0, {35 + 31.2, 20 + 58.7, 55.3, 7.2}).join(' '),
              "12 3 4 5 6 7 8 9 0 1 2");
}

TEST_F(TaxInvoices, SumUpAPeriodByStoreOrByCentre)
{
    test::addOrder(tenant(), "I1", 1);
    test::addOrder(tenant(), "I2", 2);
    test::addOrder(tenant(), "I3", 3);
    test::addOrder(tenant(), "I4", 4);
    const GroupTemp byAnother({"I4"});
    test::asMaker(R"(
        update erp_store_balju set center_code = '002' where balju_idx = 'I2';
        insert into directory.ecm_store_info (store_idx, brand_idx, store_nm) values ('S2', 'B1', '홍대점');
        update erp_store_balju set store_idx = 'S2' where balju_idx = 'I3';
        update ecm_controlcenter set center_business_condition = '도매', center_business_type = '유통' where franchise_idx = 'F1')");
    BaljuSupplierOption.set(0);
    const printing::Document one = preview({"I1", "I2", "I3"}, BillKind::Store);
    ASSERT_EQ(one.pageCount(), 2);
    EXPECT_EQ(texts(one, 0).count("440"), 2);
    BaljuSupplierOption.set(1);
    const printing::Document two = preview({"I1", "I2"}, BillKind::Store);
    ASSERT_EQ(two.pageCount(), 2);
    EXPECT_EQ(texts(two, 0).count("110"), 2);
    EXPECT_TRUE(texts(two, 0).contains("수원센터") && texts(two, 1).contains("부산센터"));
    EXPECT_TRUE(test::drawn(two, 0).contains("|도매|종 목|유통|"));
    EXPECT_EQ(texts(two, 1).count("330"), 2);
    EXPECT_TRUE(texts(preview({"I1"}, BillKind::Voucher), 0).contains("수원센터"));
}

TEST_F(TaxInvoices, ShowLongNamesWholeInThePdf)
{
    test::addOrder(tenant(), "I1", 1);
    test::addOrder(tenant(), "I2", 4);
    tenant().script(R"(
        update ecm_jaje_master set jaje_name = repeat('가나다라마바사아자차', 3), standard_type = '500g*20봉(냉동)'
        where franchise_idx = 'F1';
        update directory.ecm_store_info set store_nm = '다래오디유 강남역 11번출구 대로변 본점', ceo_nm = '남궁하늘별님',
            addr = '서울특별시 강남구 테헤란로 123길 45-6 다래오디유타워 지하 1층 101호',
            biz_type = '음식점업 및 도소매업', biz_kind = '한식 일반 음식점업' where store_idx = 'S1';
        update directory.ecm_franchise set franchise_nm = '주식회사 다래푸드시스템 코리아', franchise_biz_type = '도소매',
            franchise_biz_kind = '식자재 및 주방용품', franchise_addr = '경기도 성남시 분당구 판교역로 235 에이치스퀘어 엔동 7층'
        where franchise_idx = 'F1')");
    const GroupTemp chosen({"I1", "I2"});
    TfmPrintBillList1 window(chosen.key(), BillKind::Voucher, nullptr);
    window.show();
    test::picture(window, "tax_invoice");
    const QString name = QString("가나다라마바사아자차").repeated(3);
    EXPECT_EQ(texts(window.view().document(), 0).count(name), 8); // no room for three lines
    EXPECT_EQ(texts(window.view().document(), 1)
                  .count(name.left(13) + '\n' + name.mid(13, 13) + '\n' + name.mid(26)),
              2);
    const QString standard = korean::wrapped("500g*20봉지*2상자(냉동)", 6);
    tenant().script("update ecm_jaje_master set standard_type = '500g*20봉지*2상자(냉동)'");
    EXPECT_EQ(texts(preview({"I1"}, BillKind::Voucher), 0).count(standard), 2) << "higher than the name";
    test::click(window, "BtnPrint");
    EXPECT_FALSE(window.isVisible());
    const QStringList files = QDir(folder.path()).entryList({"세금계산서*.pdf"});
    ASSERT_EQ(files.size(), 1);
    if (const QString pictures = qEnvironmentVariable("ODU_PICTURES"); !pictures.isEmpty())
        QFile::copy(folder.filePath(files[0]), pictures + "/tax_invoice.pdf");
}
