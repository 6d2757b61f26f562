#include "common/ordering/goods_payment.h"
#include "ordering/links/payment_pages.h"
#include "support/file_server.h"
#include "web.h"

#include <QFile>

using namespace test;

namespace {

// 강남점 has received the order "PAID". Another program in the browser's place writes down what it is given.
class PaymentPages : public StoreLinks {
  protected:
    PaymentPages()
    {
        asMaker(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name)
            values ('F11062000001', 'X1', '가"지'), ('F11062000001', 'X2', '나|물'), ('F24010200002', 'X1', '남의 가지');
            insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('PAID', 'I24010200001', 'C'), ('OPEN', 'I24010200001', 'B'), ('THEIRS', 'I24010200002', 'C');
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
            values ('1', 'PAID', 'X2', 'W', 1, 2.5, 1000), ('2', 'PAID', 'X1', 'R', 2, 20, 22000), ('3', 'PAID', 'X1', 'R', 0, 0, 0),
                   ('4', 'OPEN', 'X1', 'R', 1, 1, 1), ('5', 'THEIRS', 'X1', 'R', 1, 1, 1))");
        writeFile(folder.filePath("page"), "#!/bin/sh\n{ echo $*; cat; } > $0.tmp && mv $0.tmp $0.posted");
        QFile::setPermissions(folder.filePath("page"), QFile::ReadOwner | QFile::ExeOwner);
        set("PAGE_PROGRAM", folder.filePath("page"));
    }
    QString opened() const
    {
        const QString path = folder.filePath("page.posted");
        EXPECT_TRUE(waitFor([&] { return QFile::exists(path); }));
        return QString(readFile(path)).replace(web.address(), "WEB").replace(GetLoginUserIdx(), "USER");
    }

    Web web{{{"goodpayment.asp", "<script>window.close()</script>"}}};
};

} // namespace

TEST_F(PaymentPages, TheBrowserPostsEachLineWithItsUnitPriceAndQuantity)
{
    set("PAGE_PROGRAM", PAGE_PROGRAM);
    qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu");
    set("WEB_SERVICE_ADDRESS", web.address() + '/');
    ASSERT_TRUE(StartGoodsPayment("PAID"));
    ASSERT_TRUE(waitFor([&] { return !web.posted("goodpayment.asp").isEmpty(); }));
    QString request = web.posted("goodpayment.asp")[0];
    request.replace(objectOf(request)["loan_idx"].toString(), "LOAN")
        .replace(GetLoginUserIdx(), "USER")
        .replace(web.address(), "WEB");
    EXPECT_EQ(
        request,
        R"({"franchise_idx":"F11062000001","store_idx":"I24010200001","reg_user":"USER","cancel_user":"USER","loan_idx":"LOAN","balju_idx":"PAID","anpMDgubun":"10","anpMDArray":"가\"지|11000|2||나 물|400|2.5","anpMDcheckUrl":"WEB/goodpayment/client/checkPayment.html","anpMDKey":"F11062000001LOAN"})");
}

TEST_F(PaymentPages, AreForReceivedOrdersOfTheUsersStores)
{
    EXPECT_FALSE(StartGoodsPayment("OPEN"));
    EXPECT_FALSE(StartGoodsPayment("THEIRS"));
    become("HEAD");
    ASSERT_TRUE(StartGoodsPayment("THEIRS"));
    EXPECT_TRUE(opened().startsWith("WEB/goodpayment/client/goodpayment.asp 1000 700\n"
                                    R"({"franchise_idx":"F11062000001","store_idx":"I24010200002",)"));
}

TEST_F(PaymentPages, NeedTheAddressOfTheService)
{
    set("WEB_SERVICE_ADDRESS", "");
    EXPECT_FALSE(StartGoodsPayment("PAID"));
    EXPECT_EQ(said(), "웹 서비스 주소(WEB_SERVICE_ADDRESS)가 설정되지 않았습니다.\n관리자에게 문의하세요.");
}

TEST_F(PaymentPages, AContractNeedsAllSettingsOfTheFranchise)
{
    for (const auto& [settings, fault] :
         {std::pair(GoodsPaymentSettings{false, "1", "2", "3"}, "서비스가 중지상태입니다."),
          {{true, " ", "2", "3"}, "계약회사명이 존재하지 않습니다."},
          {{true, "1", " ", "3"}, "고유관리코드가 존재하지 않습니다."},
          {{true, "1", "2", " "}, "고유계좌코드가 존재하지 않습니다."}}) {
        SaveGoodsPaymentSettings(GetFranchiseIdx(), settings);
        EXPECT_FALSE(CheckGoodsPaymentReady(GetStoreIdx()));
        EXPECT_TRUE(messages.last().startsWith(fault)) << fault;
    }
    SaveGoodsPaymentSettings(GetFranchiseIdx(), {true, "누리봄", "1", "2"});
    ASSERT_TRUE(CheckGoodsPaymentReady(GetStoreIdx()));
    EXPECT_EQ(
        opened(),
        "WEB/goodpayment/client/joinpayment.asp 1247 836\n"
        R"({"franchise_idx":"F11062000001","store_idx":"I24010200001","reg_user":"USER","cancel_user":"","compNmKey":"누리봄","compNoKey":"1","bankUniqueKey":"2"})");
}
