#include "platform/folders.h"
#include "screen/filters/filters.h"
#include "support/captions.h"
#include "web.h"

#include <QAbstractButton>
#include <QDir>
#include <QFile>

using namespace test;

namespace {

// What is ordered from the maker, whose shop keeps it: the database is only read. The shop sells nine kinds
// of paper and knows one order already.
class Shop : public Links {
  protected:
    explicit Shop(const QString& user = "HEAD") : Links(user) {}
    static QByteArray goods()
    {
        QByteArray kinds = R"({"goods_idx":"1","goods_nm":"감열지","goods_price":"12000"})";
        for (int i = 2; i <= 9; ++i)
            kinds +=
                R"(,{"goods_idx":)" + QByteArray::number(i) + R"(,"goods_nm":"롤지","goods_price":3500})";
        return R"({"result":"success","goods_detail":[)" + kinds + "]}";
    }
    void waitForShop()
    {
        ASSERT_TRUE(waitFor([&] { return find(*screen, "btnSubmit")->isEnabled(); }));
    }
    // What the answer brings comes right behind the end of the waiting.
    void waitForShop(const std::function<bool()>& isTaken)
    {
        waitForShop();
        EXPECT_TRUE(QTest::qWaitFor(isTaken));
    }
    void pickStore(const QString& name)
    {
        type(*screen, "OptionStore", name + '\n');
        waitForShop();
    }
    // What the user is told once the shop has answered.
    QString submit()
    {
        said();
        click(*screen, "btnSubmit");
        waitForShop([&] { return !messages.texts.isEmpty(); });
        return said();
    }
    QString text(const char* box) const { return find<QLineEdit>(*screen, box)->text(); }
    bool isListed() const { return gridOf(*screen, "AdvStringGrid1").lineCount() > 0; }

    Web web{
        {{"goodsCall.asp", goods()},
         {"rollPaper.asp", R"({"result":"success"})"},
         {"smsSave.asp", R"({"result":"success"})"},
         {"send.asp", R"({"result":"success"})"},
         {"orderList.asp",
          R"({"result":"success","order_list":[{"ordernum":"A1","regdate":"2026-01-02","orderstatus":"접수","salesprice":"38000","goodscnt":"?","account":"110","enddate":"2026-01-09","payresult":"대기","fixdate":"2026-01-03","delivery":"우체국","tracking":7}]})"},
         {"list.asp",
          R"({"result":"success","data_list":[{"custnm":"분당점","biznum":"1","startdate":"2026-01","enddate":"2026-03","receivetype":3,"fax":"02","email":"a@b.kr","hp":"010","sendflag":"Y","regdate":"2026-04-01"}]})"}}};
    const QByteArray soldOut = R"({"result":"fail","msg":"품절"})";
};

// 강남점 orders paper.
class PaperOrders : public Shop {
  protected:
    PaperOrders() : Shop("STORE1")
    {
        open(ShowRollPaperRequestForm);
        waitForShop([&] { return isListed(); });
    }
    // Two of the first kind and four of the ninth.
    void enter()
    {
        type(*screen, "edPayerName", "이름");
        type(*screen, "edEmail", "a@b.kr");
        type(*screen, "edReceiveHp", "010-1234-5678");
        QTest::mouseClick(find(*screen, "edProdCnt_1"), Qt::LeftButton, {}, {4, 8});
        QTest::keyClicks(find(*screen, "edProdCnt_1"), "2");
        type(*screen, "edProdCnt_9", "4");
        type(*screen, "edProdCnt_3", "5");
        click(*screen, "chkProd_3"); // thinks better of it
        picture(*screen, "paper");
    }
};

// Head office asks for 분당점.
class VatReports : public Shop {
  protected:
    VatReports()
    {
        open(ShowVatReportRequestForm);
        pickStore("분당");
    }
    const QDate lastMonth = QDate::currentDate().addMonths(-1);
};

using TextCredit = Shop;
using ShopStores = Shop;

} // namespace

TEST_F(PaperOrders, AreListedAsTheShopKnowsThemAndTheWorkbookNamesTheDaysSearched)
{
    EXPECT_EQ(screen->windowTitle(), "롤지 주문 신청");
    EXPECT_EQ(captioned(*screen, "AdvStringGrid1", 0),
              "주문번호 A1|주문일자 2026-01-02|처리결과 접수|수량 ?|금액 38,000|계좌번호 110|계좌만료 "
              "2026-01-09|입금결과 대기|출고일 2026-01-03|택배사 우체국|송장번호 7");

    screen->findChild<PeriodFilter*>()->setPeriod(QDate(2020, 2, 1), QDate(2020, 3, 31));
    click(*screen, "BtnSearchStart");
    waitForShop();
    EXPECT_TRUE(web.posted("orderList.asp")
                    .value(1)
                    .contains(R"("start_date":"20200201","end_date":"20200331","stype":"롤지")"));
    screen->findChild<PeriodFilter*>()->setPeriod(QDate(2020, 4, 1), QDate(2020, 4, 2)); // not searched yet
    screen->command(Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/롤지 주문 신청 조회(2020-02-01~2020-03-31).xlsx"));
}

TEST_F(PaperOrders, NeedAQuantityAndAPayer)
{
    EXPECT_EQ(find<QAbstractButton>(*screen, "chkProd_1")->text(), "감열지");
    click(*screen, "chkProd_1"); // but no quantity
    EXPECT_EQ(press("btnSubmit"), "선택된 상품이 없습니다.");
    expectNeeded(*screen, "btnSubmit",
                 {{"edPayerName", "예금주명을 확인해 주세요."},
                  {"edEmail", "이메일 주소를 확인해 주세요."},
                  {"edReceiveHp", "휴대폰 번호를 확인해 주세요."}});
}

TEST_F(PaperOrders, HaveTheTickedGoodsAndTheirTotal)
{
    enter();
    EXPECT_EQ(submit(), "주문 신청되었습니다.\n수신하신 가상계좌번호로 입금해주세요.");
    EXPECT_EQ(
        web.posted("rollPaper.asp").value(0),
        R"({"store_idx":"I24010200001","payer_name":"이름","email":"a@b.kr","memo":"","receive_hp":"01012345678","total_price":38000,"goods":[{"goods_idx":1,"goods_cnt":2},{"goods_idx":9,"goods_cnt":4}]})");
}

TEST_F(PaperOrders, AreSentOnceHoweverLateTheShopAnswers)
{
    enter();
    web.answering.acquire(web.answering.available());
    click(*screen, "btnSubmit");
    EXPECT_TRUE(waitFor([&] { return !web.posted("rollPaper.asp").isEmpty(); }));
    click(*screen, "btnSubmit");
    EXPECT_FALSE(find(*screen, "BtnSearchStart")->isEnabled());
    web.answering.release(9);
    waitForShop([&] { return !messages.texts.isEmpty(); });
    EXPECT_EQ(web.posted("rollPaper.asp").size(), 1);
}

TEST_F(PaperOrders, RemainToBeSentWhenTheShopRefuses)
{
    const Web refusing({{"rollPaper.asp", soldOut}});
    enter();
    EXPECT_EQ(submit(), "주문 실패.품절");
    close();
    EXPECT_TRUE(said().startsWith("변경된 사항을 저장하지 않았습니다."));
}

TEST_F(PaperOrders, AreNotPossibleWithoutGoods)
{
    const Web empty(
        {{"goodsCall.asp", R"({"result":"fail"})"}, {"orderList.asp", R"({"result":"success"})"}});
    close();
    open(ShowRollPaperRequestForm);
    waitForShop();
    EXPECT_EQ(said(), "상품정보를 찾을 수 없습니다.");
}

TEST_F(PaperOrders, AWindowWithoutAShopSaysSoOnce)
{
    set("WEB_SERVICE_ADDRESS", "");
    close();
    const QString isMissing =
        "웹 서비스 주소(WEB_SERVICE_ADDRESS)가 설정되지 않았습니다.\n관리자에게 문의하세요.";
    EXPECT_TRUE(find(open(ShowRollPaperRequestForm), "btnSubmit")->isEnabled());
    EXPECT_EQ(said(), isMissing);
    become("HEAD");
    type(open(ShowRollPaperRequestForm), "OptionStore", "강남점\n");
    EXPECT_EQ(said(), isMissing);
}

TEST_F(TextCredit, IsOrderedForAStoreByItsPayer)
{
    open(ShowSmsChargeRequestForm);
    pickStore("분당");
    EXPECT_EQ(press("btnSubmit"), "충전할 금액이 없습니다.");
    click(*screen, "chkAmount5");
    EXPECT_TRUE(find<QLineEdit>(*screen, "edAmount")->isReadOnly());
    submit();
    EXPECT_EQ(
        web.posted("smsSave.asp").value(0),
        QString(
            R"({"store_idx":"I24010200003","payer_name":"%1","us_idx":"%2","store_type":"F","email":"store3@example.com","memo":"","receive_hp":"01008116911","total_price":50000,"goods_idx":103})")
            .arg(text("edPayerName"), GetLoginUserIdx()));
}

TEST_F(TextCredit, AnAnswerThatCantBeReadIsTold)
{
    const Web broken({{"orderList.asp", R"({"result":"success"})"}, {"smsSave.asp", "<html>"}});
    open(ShowSmsChargeRequestForm);
    pickStore("분당");
    click(*screen, "chkAmount5");
    EXPECT_EQ(submit(), "SMS 충전 주문 신청 예외 발생.");
}

TEST_F(TextCredit, TheAnswerToAnOrderOutlastsItsWindow)
{
    become("STORE1");
    Web late({{"orderList.asp", R"({"result":"success"})"}, {"smsSave.asp", soldOut}});
    open(ShowSmsChargeRequestForm);
    waitForShop();
    EXPECT_TRUE(late.posted("orderList.asp").value(0).endsWith(R"("stype":"SMS"})"));
    late.answering.acquire(late.answering.available());
    click(*screen, "chkAmount5");
    click(*screen, "chkAmount10"); // any other amount
    EXPECT_EQ(text("edAmount"), "50000");
    type(*screen, "edAmount", "12,345");
    click(*screen, "btnSubmit");
    close();
    late.answering.release();
    EXPECT_TRUE(QTest::qWaitFor([&] { return messages.last().endsWith("품절"); }, 30'000));
    EXPECT_TRUE(late.posted("smsSave.asp").value(0).endsWith(R"("total_price":12345,"goods_idx":103})"));
}

TEST_F(VatReports, AreForLastMonthAndComeByMailAtFirst)
{
    EXPECT_EQ(find(*screen, "edStartDate")->property("date").toDate(),
              lastMonth.addDays(1 - lastMonth.day()));
    EXPECT_EQ(find<QAbstractButton>(*screen, "chkReceiveType1")->text(), "팩스");
    EXPECT_TRUE(find<QAbstractButton>(*screen, "chkReceiveType2")->isChecked());
}

TEST_F(VatReports, NeedWhatTheirWayOfDeliveryNeeds)
{
    click(*screen, "chkReceiveType1");
    EXPECT_EQ(press("btnSubmit"), "팩스 번호를 확인해 주세요.");
    click(*screen, "chkReceiveType2");
    expectNeeded(*screen, "btnSubmit",
                 {{"edEmail", "이메일 주소를 확인해 주세요."},
                  {"edReceiveHp", "휴대폰 번호를 확인해 주세요."},
                  {"edBizNo", "사업지번호를 확인해 주세요."}});
}

TEST_F(VatReports, AreRequestedByMonthsAndBareNumbers)
{
    EXPECT_EQ(text("edBizNo"), "9998800103");
    find(*screen, "edStartDate")->setProperty("date", lastMonth.addMonths(-2));
    type(*screen, "edFax", "02-123-4567");
    type(*screen, "edReceiveHp", "010-0811-6911");
    type(*screen, "edBizNo", "999-88-00103");
    EXPECT_EQ(submit(), "부가세 내역 신청되었습니다.");
    EXPECT_EQ(
        web.posted("send.asp").value(0),
        QString(
            R"({"store_idx":"I24010200003","cust_nm":"분당점","biz_num":"9998800103","start_date":"%1","end_date":"%2","receive_type":"2","email":"store3@example.com","fax":"021234567","hp":"01008116911","memo":""})")
            .arg(lastMonth.addMonths(-2).toString("yyyyMM"), lastMonth.toString("yyyyMM")));
    close();
    EXPECT_EQ(said(), "") << "nothing is left to be sent";
}

TEST_F(VatReports, AreListedAsTheShopKnowsThem)
{
    waitForShop([&] { return isListed(); });
    EXPECT_EQ(captioned(*screen, "AdvStringGrid1", 0),
              "거래처명 분당점|사업자 1|시작일자 2026-01|종료일자 2026-03|수신타입 전부|팩스번호 02|Email "
              "a@b.kr|전화번호 010|처리여부 Y|등록일 2026-04-01");
}

TEST_F(ShopStores, APickedStoreBringsItsOwner)
{
    open(ShowSmsChargeRequestForm);
    click(*screen, "BtnSearchStart");
    EXPECT_TRUE(find(*screen, "btnSubmit")->isEnabled()) << "nothing is asked without a store";
    pickStore("분당");
    EXPECT_EQ(text("edPayerName") + text("edEmail") + text("edReceiveHp"),
              ask("select concat(ceo_nm, email_addr, replace(cp_no, '-', '')) from directory.ecm_store_info "
                  "where store_nm = '분당점'"));
    for (const char* box : {"edStoreIdx", "edStoreNm"})
        EXPECT_TRUE(find<QLineEdit>(*screen, box)->isReadOnly()) << box;
    said();
    close();
    EXPECT_EQ(said(), "") << "nobody has typed what is known of a store";
}

TEST_F(ShopStores, AnotherOneGetsItsOwnGoods)
{
    open(ShowRollPaperRequestForm);
    for (const char* store : {"강남점", "분당점"}) {
        pickStore(store);
        type(*screen, "edProdCnt_2", "3");
    }
    submit();
    const QString order = web.posted("rollPaper.asp").value(0);
    EXPECT_EQ(objectOf(order)["store_idx"].toString(), "I24010200003");
    EXPECT_TRUE(order.endsWith(R"("total_price":10500,"goods":[{"goods_idx":2,"goods_cnt":3}]})"));
}

TEST_F(ShopStores, TypingAnotherNameUnloadsTheStore)
{
    open(ShowRollPaperRequestForm);
    pickStore("분당점");
    type(*screen, "OptionStore", "강남점");
    EXPECT_FALSE(screen->findChild<QWidget*>("edProdCnt_1")) << "goods of the store before";
    EXPECT_EQ(press("btnSubmit"), "매장이 선택되어야 합니다.");
}

TEST_F(ShopStores, ATypedOnesOrdersAreListedOnceItsGoodsHaveCome)
{
    open(ShowRollPaperRequestForm);
    type(*screen, "OptionStore", "강남점");
    screen->command(Tool::Refresh);
    waitForShop();
    EXPECT_EQ(web.posted("orderList.asp").size(), 1);
    EXPECT_TRUE(QDir(workFolder("Excel")).isEmpty());
}
