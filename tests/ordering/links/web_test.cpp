#include "common/options.h"
#include "common/ordering/goods_payment.h"
#include "jobs/run_mail.h"
#include "links_fixture.h"
#include "ordering/links/payment_pages.h"
#include "ordering/links/U_BaljuAutoConfirmEmailSetup.h"
#include "platform/db/installation.h"
#include "platform/folders.h"
#include "screen/filters/filters.h"
#include "support/captions.h"
#include "support/file_server.h"
#include "support/server.h"

#include <atomic>
#include <mutex>
#include <QAbstractButton>
#include <QComboBox>
#include <QDir>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSemaphore>
#include <QTest>
#include <thread>

using namespace test;

namespace {

// The maker's web services. The answer is found by the name of the page.
class Web {
  public:
    explicit Web(const QHash<QByteArray, QByteArray>& answers) : answers_(answers)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "WEB_SERVICE_ADDRESS", address());
    }
    QString address() const { return server_.address(""); }
    QStringList posted(const QByteArray& page) const
    {
        const std::lock_guard lock(mutex_);
        return posted_.value(page);
    }
    QSemaphore answering{1000};
    std::atomic<const char*> status = "200 OK"; // "": hangs up

  private:
    void serve(QTcpSocket& socket)
    {
        const QByteArray head = readUntil(socket, "\r\n\r\n"),
                         page = head.split(' ').value(1).split('/').last();
        const int length =
            QRegularExpression("content-length: (\\d+)").match(head.toLower()).captured(1).toInt();
        while (socket.bytesAvailable() < length && socket.waitForReadyRead()) {
        }
        {
            const std::lock_guard lock(mutex_);
            posted_[page] += socket.readAll();
        }
        answering.acquire();
        if (!*status) return;
        socket.write("HTTP/1.1 " + QByteArray(status) +
                     "\r\nContent-Type: text/html\r\nConnection: close\r\n\r\n" + answers_.value(page));
    }
    const QHash<QByteArray, QByteArray> answers_;
    mutable std::mutex mutex_;
    QHash<QByteArray, QStringList> posted_;
    Server server_{[this](QTcpSocket& socket) { serve(socket); }};
};

bool waitFor(const std::function<bool()>& condition)
{
    return QTest::qWaitFor(condition, 600'000);
}

void waitForShop(const QWidget& screen)
{
    ASSERT_TRUE(waitFor([&] { return find(screen, "btnSubmit")->isEnabled(); }));
}
// What the answer brings comes right behind the end of the waiting.
void waitForShop(const QWidget& screen, const std::function<bool()>& isTaken)
{
    waitForShop(screen);
    EXPECT_TRUE(QTest::qWaitFor(isTaken));
}

QJsonObject objectOf(const QString& text)
{
    return QJsonDocument::fromJson(text.toUtf8()).object();
}

} // namespace

TEST_F(StoreLinks, PaperIsOrderedOnceHoweverLateTheShopAnswers)
{
    QByteArray goods = R"({"goods_idx":"1","goods_nm":"감열지","goods_price":"12000"})";
    for (int i = 2; i <= 9; ++i)
        goods += R"(,{"goods_idx":)" + QByteArray::number(i) + R"(,"goods_nm":"롤지","goods_price":3500})";
    Web web(
        {{"goodsCall.asp", R"({"result":"success","goods_detail":[)" + goods + "]}"},
         {"orderList.asp",
          R"({"result":"success","order_list":[{"ordernum":"A1","regdate":"2026-01-02","orderstatus":"접수","salesprice":"38000","goodscnt":"?","account":"110","enddate":"2026-01-09","payresult":"대기","fixdate":"2026-01-03","delivery":"우체국","tracking":7}]})"},
         {"rollPaper.asp", R"({"result":"fail","msg":"품절"})"}});
    Screen& screen = open(ShowRollPaperRequestForm);
    EXPECT_EQ(screen.windowTitle(), "롤지 주문 신청");
    waitForShop(screen, [&] { return gridOf(screen, "AdvStringGrid1").lineCount() > 0; });
    EXPECT_EQ(shown(screen, 0, "AdvStringGrid1"),
              "A1|2026-01-02|접수|?|38,000|110|2026-01-09|대기|2026-01-03|우체국|7");
    screen.findChild<PeriodFilter*>()->setPeriod(QDate(2020, 2, 1), QDate(2020, 3, 31));
    click(screen, "BtnSearchStart");
    waitForShop(screen);
    screen.findChild<PeriodFilter*>()->setPeriod(QDate(2020, 4, 1), QDate(2020, 4, 2)); // not searched yet
    screen.command(Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/롤지 주문 신청 조회(2020-02-01~2020-03-31).xlsx"));
    EXPECT_TRUE(web.posted("orderList.asp")
                    .value(1)
                    .contains(R"("start_date":"20200201","end_date":"20200331","stype":"롤지")"));
    EXPECT_EQ(find<QAbstractButton>(screen, "chkProd_1")->text(), "감열지");
    click(screen, "chkProd_1"); // but no quantity
    click(screen, "btnSubmit");
    EXPECT_EQ(messages.last(), "선택된 상품이 없습니다.");
    expectNeeded(screen, "btnSubmit",
                 {{"edPayerName", "예금주명을 확인해 주세요."},
                  {"edEmail", "이메일 주소를 확인해 주세요."},
                  {"edReceiveHp", "휴대폰 번호를 확인해 주세요."}});
    type(screen, "edPayerName", "이름");
    type(screen, "edEmail", "a@b.kr");
    type(screen, "edReceiveHp", "010-1234-5678");

    QTest::mouseClick(find(screen, "edProdCnt_1"), Qt::LeftButton, {}, {4, 8});
    QTest::keyClicks(find(screen, "edProdCnt_1"), "2");
    type(screen, "edProdCnt_9", "4");
    type(screen, "edProdCnt_3", "5");
    click(screen, "chkProd_3"); // thinks better of it
    picture(screen, "paper");
    web.answering.acquire(web.answering.available());
    click(screen, "btnSubmit");
    EXPECT_TRUE(waitFor([&] { return !web.posted("rollPaper.asp").isEmpty(); }));
    click(screen, "btnSubmit");
    EXPECT_FALSE(find(screen, "BtnSearchStart")->isEnabled());
    for (const char* box : {"edStoreIdx", "edStoreNm"})
        EXPECT_TRUE(find<QLineEdit>(screen, box)->isReadOnly()) << box;
    web.answering.release(9);
    waitForShop(screen, [&] { return messages.last() == "주문 실패.품절"; });
    EXPECT_EQ(messages.last(), "주문 실패.품절");
    ASSERT_EQ(web.posted("rollPaper.asp").size(), 1);
    EXPECT_EQ(
        web.posted("rollPaper.asp")[0],
        R"({"store_idx":"I24010200001","payer_name":"이름","email":"a@b.kr","memo":"","receive_hp":"01012345678","total_price":38000,"goods":[{"goods_idx":1,"goods_cnt":2},{"goods_idx":9,"goods_cnt":4}]})");
    said();
    close();
    EXPECT_TRUE(said().startsWith("변경된 사항을 저장하지 않았습니다.")) << "what was refused is not sent";
}

TEST_F(StoreLinks, TheAnswerToAnOrderOutlastsItsWindow)
{
    Web web({{"goodsCall.asp", R"({"result":"fail"})"},
             {"orderList.asp", R"({"result":"success"})"},
             {"smsSave.asp", R"({"result":"fail","msg":"품절"})"}});
    waitForShop(open(ShowRollPaperRequestForm));
    EXPECT_TRUE(messages.texts.contains("상품정보를 찾을 수 없습니다."));
    waitForShop(open(ShowSmsChargeRequestForm));
    EXPECT_TRUE(web.posted("orderList.asp").value(1).endsWith(R"("stype":"SMS"})"));
    web.answering.acquire(web.answering.available());
    click(*screen, "chkAmount5");
    click(*screen, "chkAmount10");
    EXPECT_EQ(find<QLineEdit>(*screen, "edAmount")->text(), "50000");
    type(*screen, "edAmount", "12345");
    click(*screen, "btnSubmit");
    close();
    web.answering.release();
    EXPECT_TRUE(QTest::qWaitFor([&] { return messages.last().endsWith("품절"); }, 30'000));
    EXPECT_TRUE(web.posted("smsSave.asp").value(0).endsWith(R"("total_price":12345,"goods_idx":103})"));
}

TEST_F(Links, TypingAnotherNameUnloadsTheStore)
{
    Web web(
        {{"goodsCall.asp",
          R"({"result":"success","goods_detail":[{"goods_idx":1,"goods_nm":"롤지","goods_price":3500}]})"},
         {"rollPaper.asp", R"({"result":"success"})"},
         {"orderList.asp", R"({"result":"success"})"},
         {"smsSave.asp", "<html>"},
         {"send.asp", R"({"result":"success"})"},
         {"list.asp",
          R"({"result":"success","data_list":[{"custnm":"분당점","biznum":"1","startdate":"2026-01","enddate":"2026-03","receivetype":3,"fax":"02","email":"a@b.kr","hp":"010","sendflag":"Y","regdate":"2026-04-01"}]})"}});
    Screen& screen = open(ShowSmsChargeRequestForm);
    click(screen, "BtnSearchStart");
    EXPECT_TRUE(find(screen, "btnSubmit")->isEnabled()) << "nothing is asked without a store";
    type(screen, "OptionStore", "분당\n");
    waitForShop(screen);
    EXPECT_EQ(find<QLineEdit>(screen, "edPayerName")->text() + find<QLineEdit>(screen, "edEmail")->text() +
                  find<QLineEdit>(screen, "edReceiveHp")->text(),
              ask("select concat(ceo_nm, email_addr, replace(cp_no, '-', '')) from directory.ecm_store_info "
                  "where store_nm = '분당점'"));
    click(screen, "btnSubmit");
    EXPECT_EQ(messages.last(), "충전할 금액이 없습니다.");
    click(screen, "chkAmount5");
    EXPECT_TRUE(find<QLineEdit>(screen, "edAmount")->isReadOnly());
    const auto hasSpoken = [this] { return !messages.texts.isEmpty(); };
    said();
    click(screen, "btnSubmit");
    waitForShop(screen, hasSpoken);
    EXPECT_EQ(messages.last(), "SMS 충전 주문 신청 예외 발생.");
    EXPECT_EQ(
        web.posted("smsSave.asp").value(0),
        QString(
            R"({"store_idx":"I24010200003","payer_name":"%1","us_idx":"%2","store_type":"F","email":"store3@example.com","memo":"","receive_hp":"01008116911","total_price":50000,"goods_idx":103})")
            .arg(find<QLineEdit>(screen, "edPayerName")->text(), GetLoginUserIdx()));
    type(screen, "OptionStore", "수원");
    click(screen, "btnSubmit");
    EXPECT_EQ(messages.last(), "매장이 선택되어야 합니다.");

    Screen& vat = open(ShowVatReportRequestForm);
    type(vat, "OptionStore", "분당\n");
    waitForShop(vat);
    const QDate lastMonth = QDate::currentDate().addMonths(-1);
    EXPECT_EQ(find(vat, "edStartDate")->property("date").toDate(), lastMonth.addDays(1 - lastMonth.day()));
    find(vat, "edStartDate")->setProperty("date", lastMonth.addMonths(-2));
    EXPECT_EQ(find<QAbstractButton>(vat, "chkReceiveType1")->text(), "팩스");
    EXPECT_TRUE(find<QAbstractButton>(vat, "chkReceiveType2")->isChecked());
    click(vat, "chkReceiveType1");
    click(vat, "btnSubmit");
    EXPECT_EQ(messages.last(), "팩스 번호를 확인해 주세요.");
    click(vat, "chkReceiveType2");
    expectNeeded(
        vat, "btnSubmit",
        {{"edEmail", "이메일 주소를 확인해 주세요."}, {"edReceiveHp", "휴대폰 번호를 확인해 주세요."}});
    type(vat, "edFax", "02-123-4567");
    type(vat, "edReceiveHp", "010-0811-6911");
    EXPECT_EQ(find<QLineEdit>(vat, "edBizNo")->text(), "9998800103");
    type(vat, "edBizNo", "");
    click(vat, "btnSubmit");
    EXPECT_EQ(messages.last(), "사업지번호를 확인해 주세요.");
    type(vat, "edBizNo", "999-88-00103");
    said();
    click(vat, "btnSubmit");
    waitForShop(vat, hasSpoken);
    EXPECT_EQ(messages.last(), "부가세 내역 신청되었습니다.");
    EXPECT_EQ(
        web.posted("send.asp").value(0),
        QString(
            R"({"store_idx":"I24010200003","cust_nm":"분당점","biz_num":"9998800103","start_date":"%1","end_date":"%2","receive_type":"2","email":"store3@example.com","fax":"021234567","hp":"01008116911","memo":""})")
            .arg(lastMonth.addMonths(-2).toString("yyyyMM"), lastMonth.toString("yyyyMM")));
    QTest::keyClick(find(vat, "OptionStore"), Qt::Key_Return);
    waitForShop(vat, [&] { return gridOf(vat, "AdvStringGrid1").lineCount() > 0; });
    EXPECT_EQ(shown(vat, 0, "AdvStringGrid1"), "분당점|1|2026-01|2026-03|전부|02|a@b.kr|010|Y|2026-04-01");
    said();
    close();
    EXPECT_EQ(said(), "") << "nothing is left to be sent";

    Screen& paper = open(ShowRollPaperRequestForm);
    for (const char* store : {"강남점\n", "분당점\n"}) {
        type(paper, "OptionStore", store);
        waitForShop(paper, [&] { return paper.findChild<QWidget*>("edProdCnt_1"); });
        type(paper, "edProdCnt_1", "3");
    }
    click(paper, "btnSubmit");
    waitForShop(paper, hasSpoken);
    EXPECT_EQ(messages.last(), "주문 신청되었습니다.\n수신하신 가상계좌번호로 입금해주세요.");
    const QString order = web.posted("rollPaper.asp").value(0);
    EXPECT_EQ(objectOf(order)["store_idx"].toString(), "I24010200003");
    EXPECT_TRUE(order.endsWith(R"("total_price":10500,"goods":[{"goods_idx":1,"goods_cnt":3}]})"));
    type(paper, "OptionStore", "강남점");
    EXPECT_FALSE(paper.findChild<QWidget*>("edProdCnt_1")) << "goods of the store before";
    const auto lists = web.posted("orderList.asp").size();
    paper.command(Tool::Refresh);
    waitForShop(paper);
    EXPECT_EQ(web.posted("orderList.asp").size(), lists + 1) << "behind the goods of the store";
    EXPECT_TRUE(QDir(workFolder("Excel")).isEmpty());
    said();
    close();
    EXPECT_EQ(said(), "") << "nobody has typed what is known of a store";
}

TEST_F(StoreLinks, ThePaymentPageGetsTheLinesOfTheOrder)
{
    const QByteArray page = "<script>window.close()</script>";
    Web web({{"goodpayment.asp", page}});
    set("PAGE_PROGRAM", PAGE_PROGRAM);
    qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu");
    asMaker(R"(
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name)
        values ('F11062000001', 'X1', '가"지'), ('F11062000001', 'X2', '나|물'), ('F24010200002', 'X1', '남의 가지');
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('PAID', 'I24010200001', 'C'), ('OPEN', 'I24010200001', 'B'), ('THEIRS', 'I24010200002', 'C');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        values ('1', 'PAID', 'X2', 'W', 1, 2.5, 1000), ('2', 'PAID', 'X1', 'R', 2, 20, 22000), ('3', 'PAID', 'X1', 'R', 0, 0, 0),
               ('4', 'OPEN', 'X1', 'R', 1, 1, 1), ('5', 'THEIRS', 'X1', 'R', 1, 1, 1))");
    set("WEB_SERVICE_ADDRESS", "");
    const QString unset = "웹 서비스 주소(WEB_SERVICE_ADDRESS)가 설정되지 않았습니다.";
    EXPECT_FALSE(StartGoodsPayment("PAID"));
    EXPECT_EQ(said(), unset);
    EXPECT_TRUE(find(open(ShowRollPaperRequestForm), "btnSubmit")->isEnabled());
    EXPECT_EQ(said(), unset);
    set("WEB_SERVICE_ADDRESS", web.address() + '/');
    EXPECT_FALSE(StartGoodsPayment("OPEN"));
    EXPECT_FALSE(StartGoodsPayment("THEIRS"));
    ASSERT_TRUE(StartGoodsPayment("PAID"));
    ASSERT_TRUE(waitFor([&] { return !web.posted("goodpayment.asp").isEmpty(); }));
    QString request = web.posted("goodpayment.asp")[0];
    request.replace(objectOf(request)["loan_idx"].toString(), "LOAN")
        .replace(GetLoginUserIdx(), "USER")
        .replace(web.address(), "WEB");
    EXPECT_EQ(
        request,
        R"({"franchise_idx":"F11062000001","store_idx":"I24010200001","reg_user":"USER","cancel_user":"USER","loan_idx":"LOAN","balju_idx":"PAID","anpMDgubun":"10","anpMDArray":"가\"지|11000|2||나 물|400|2.5","anpMDcheckUrl":"WEB/goodpayment/client/checkPayment.html","anpMDKey":"F11062000001LOAN"})");

    for (const auto& [settings, fault] :
         {std::pair(GoodsPaymentSettings{false, "1", "2", "3"}, "서비스가 중지상태입니다."),
          {{true, " ", "2", "3"}, "계약회사명이 존재하지 않습니다."},
          {{true, "1", " ", "3"}, "고유관리코드가 존재하지 않습니다."},
          {{true, "1", "2", " "}, "고유계좌코드가 존재하지 않습니다."}}) {
        SaveGoodsPaymentSettings(GetFranchiseIdx(), settings);
        EXPECT_FALSE(CheckGoodsPaymentReady(GetStoreIdx()));
        EXPECT_TRUE(messages.last().startsWith(fault)) << fault;
    }
    // Another program in the browser's place writes down what it is given.
    writeFile(folder.filePath("page"), "#!/bin/sh\n{ echo $*; cat; } > $0.tmp && mv $0.tmp $0.posted");
    QFile::setPermissions(folder.filePath("page"), QFile::ReadOwner | QFile::ExeOwner);
    set("PAGE_PROGRAM", folder.filePath("page"));
    const auto posted = [&] {
        const QString path = folder.filePath("page.posted");
        EXPECT_TRUE(waitFor([&] { return QFile::exists(path); }));
        const QString text = readFile(path);
        QFile::remove(path);
        return QString(text).replace(web.address(), "WEB").replace(GetLoginUserIdx(), "USER");
    };
    SaveGoodsPaymentSettings(GetFranchiseIdx(), {true, "누리봄", "1", "2"});
    ASSERT_TRUE(CheckGoodsPaymentReady(GetStoreIdx()));
    EXPECT_EQ(
        posted(),
        "WEB/goodpayment/client/joinpayment.asp 1247 836\n"
        R"({"franchise_idx":"F11062000001","store_idx":"I24010200001","reg_user":"USER","cancel_user":"","compNmKey":"누리봄","compNoKey":"1","bankUniqueKey":"2"})");
    become("HEAD");
    ASSERT_TRUE(StartGoodsPayment("THEIRS"));
    EXPECT_TRUE(posted().startsWith("WEB/goodpayment/client/goodpayment.asp 1000 700\n"
                                    R"({"franchise_idx":"F11062000001","store_idx":"I24010200002",)"));
}

TEST_F(Links, AMailThatHasLeftIsNotSentAgain)
{
    Web web({{"sendMail.asp", "<html>"}});
    ASSERT_TRUE(UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", true));
    db::Session session;
    session.open(server(login.database.server().database));
    for (const char* status : {"200 OK", "500 Internal Server Error", ""}) {
        web.status = status;
        asMaker("update erp_send_email set send_yn = 'N', send_date = null, work_date = current_date::text");
        EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", "http://127.0.0.1:1").size(), 1);
        EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", web.address()).size(), 1);
        EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", web.address()).size(), 0) << status;
    }
    EXPECT_EQ(web.posted("sendMail.asp").size(), 3);
    EXPECT_EQ(ask("select send_yn from erp_send_email"), "N");

    session.script("set lock_timeout = '100ms'");
    tenant().script("begin; lock erp_send_email");
    EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", web.address()).size(), 1);
    tenant().script("rollback");

    // Whoever is ended while the service answers has left the mark.
    asMaker("update erp_send_email set send_date = null");
    web.answering.acquire(web.answering.available());
    std::thread sender([&] { jobs::sendWaitingRunMails(session, "tenant", web.address()); });
    EXPECT_TRUE(waitFor([&] { return web.posted("sendMail.asp").size() == 4; }));
    EXPECT_EQ(ask("select send_date is null from erp_send_email"), "f");
    web.answering.release();
    sender.join();
}

TEST_F(Links, ARunKeepsTheLinesOfOrdersThatAreMerged)
{
    EXPECT_EQ(ask("select count(*) from auto_confirm_line a join auto_confirm_line b using (send_idx) "
                  "where a.place < b.place and (a.store_nm, a.jaje_name) > (b.store_nm, b.jaje_name)"),
              "0")
        << "a mail goes from store to store";
    asMaker(R"(
        update erp_config_setup set data_01 = (select jaje_l1_cd from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_name = '묵은지')
        where option_name = 'AUTO_BALJU_JAJE_L1_CD';
        update erp_store_balju set upd_date = reg_date + interval '1 day' where balju_idx in (select balju_idx from mergeable_order);
        delete from erp_auto_balju_confirm;
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx)
        select group_work_idx, max(balju_idx) from erp_send_email, mergeable_order group by group_work_idx;
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('ALONE', 'I24010200001', 'A');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_qty)
        select 'ALONE', 'ALONE', jaje_code, 3 from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_name = '묵은지';
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx) select group_work_idx, 'ALONE' from erp_send_email)");
    const auto lines = [] {
        return ask("select string_agg(concat(reg_date, store_nm, chulgo_date, jaje_name, "
                   "trim_scale(unit_qty)), ',' order by place) "
                   "from auto_confirm_line");
    };
    const auto doubled = [] {
        return ask("select count(balju_list_idx) - count(distinct balju_list_idx) from auto_confirmed");
    };
    const QString confirmed = lines();
    EXPECT_TRUE(confirmed.contains("묵은지3,") && confirmed.endsWith("묵은지4"));
    tenant().exec("call sp_balju_group_add('F11062000001', :day, 'I24010220001')",
                  {{"day", ask("select max(chulgo_date) from mergeable_order")}});
    EXPECT_EQ(lines(), confirmed);
    asMaker("update erp_store_balju_list set unit_qty = 5 where unit_qty = 4 "
            "and balju_idx in (select balju_idx from erp_store_balju_add_his)");
    EXPECT_TRUE(lines().endsWith("묵은지5")); // corrected since
    asMaker("insert into erp_auto_balju_confirm (group_work_idx, balju_idx) "
            "select group_work_idx, min(balju_idx) from erp_send_email, erp_store_balju_add_his group by 1");
    EXPECT_EQ(doubled(), "0") << "both orders were of the run";

    asMaker(R"(
        delete from erp_auto_balju_confirm;
        update erp_store_balju_add_his set work_date = work_date - interval '1 minute';
        update erp_store_balju set jeonpyo_state = 'Y' where balju_idx in (select balju_idx from erp_store_balju_add_his);
        delete from elg_erp_store_balju_state; -- as if they had never been confirmed
        insert into erp_config_setup values ('X', 'F11062000001', '1', 'AUTO_BALJU_CONFIRM', 'to@example.kr', 'Y'),
                                            ('Y', 'F24010200002', '1', 'AUTO_BALJU_CONFIRM', 'theirs@example.kr', 'Y');
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('THEIRS', 'I24010200009', 'Y');
        call job_auto_confirm())");
    EXPECT_EQ(ask("select to_email from erp_send_email join erp_auto_balju_confirm using (group_work_idx) "
                  "where balju_idx = 'THEIRS'"),
              "theirs@example.kr");
    EXPECT_EQ(ask("select string_agg(franchise_idx, ' ' order by to_email) from auto_confirm_run"),
              "F24010200002 F11062000001");
    EXPECT_EQ(lines().count(confirmed.section(',', -1).chopped(1) + '5'), 1)
        << "a run after the merge has all lines";
    EXPECT_EQ(doubled(), "0");
}

TEST_F(Links, ARunConfirmsAndMailsItsOwnFranchise)
{
    Web web({{"sendMail.asp", R"({"Result":"success"})"}});
    Screen& screen = open(ShowBaljuAutoConfirmEmailForm);
    whenDialogOpens([&](QWidget& setup) {
        EXPECT_EQ(column(setup, "DBAdvGrid1", "user_name"), (QStringList{"구매팀", "물류팀", "전임자"}));
        EXPECT_EQ(shown(setup, 2), "전임자|former@example.kr|N");
        type(setup, "EditEmail", "to@example.kr");
        whenDialogOpens([&](QWidget& recipient) {
            type(recipient, "EditUserName", "새");
            type(recipient, "EditUserEmail", "new@example.kr");
            expectNeeded(recipient, "BtnOk",
                         {{"EditUserName", "수신자명을 확인해주십시오."},
                          {"EditUserEmail", "수신이메일을 확인해주십시오."}});
            click(recipient, "BtnOk");
            recipient.close();
        });
        click(setup, "BtnInsert");
        expectNeeded(setup, "BtnOk", {{"EditEmail", "수신이메일을 확인해주십시오."}});
        const QString chosen = ask("select jaje_l1_nm from ecm_jaje_pi_1 "
                                   "where franchise_idx = 'F11062000001' order by jaje_l1_cd desc limit 1");
        choose(setup, "EditJajeL1Cd", "선택");
        click(setup, "BtnOk");
        EXPECT_EQ(messages.last(), "대분류를 확인해주십시오.");
        choose(setup, "EditJajeL1Cd", chosen);
        gridOf(setup).goTo(0);
        whenDialogOpens([](QWidget& recipient) {
            type(recipient, "EditUserEmail", "buyer@example.kr");
            click(recipient, "BtnOk");
            recipient.close();
        });
        click(setup, "BtnUpdate");
        picture(setup, "auto-setup");
        click(setup, "BtnOk");
        setup.close();
    });
    ordering::links::showAutoConfirmSetup(&screen);
    asMaker(R"(
        update erp_store_balju set jeonpyo_state = 'N' where jeonpyo_state = 'Y';
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, jaje_l1_cd)
        values ('F24010200002', 'X1', '남의 김치', franchise_option('F11062000001', 'AUTO_BALJU_JAJE_L1_CD')),
               ('F11062000001', 'X1', '<b>"김치', franchise_option('F11062000001', 'AUTO_BALJU_JAJE_L1_CD')), ('F11062000001', 'X2', '다른것', '0');
        update ecm_jaje_master set barcode_no = '880' where jaje_code = 'X1';
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, upd_id) values
            ('OURS', 'I24010200001', 'Y', 'U'), ('THEIRS', 'I24010200009', 'Y', 'U'), ('BACK', 'I24010200001', 'A', 'U'),
            ('DRAFT', 'I24010200001', 'N', 'U');
        update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = 'BACK'; -- by hand, like its confirmation
        update erp_store_balju set (reg_date, chulgo_date) = ('2026-02-03 11:00', '2026-02-05') where balju_idx = 'OURS';
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_qty) values ('1', 'OURS', 'X1', 1234), ('2', 'OURS', 'X2', 1);

        -- What another tenant's franchise could tell whoever writes its options here.
        insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('FX', 'another');
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('BX', 'FX');
        insert into directory.ecm_store_info (store_idx, brand_idx) values ('SX', 'BX');
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, upd_id) values ('X', 'SX', 'Y', 'U');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_qty) values ('X', 'X', 'X1', 1);
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_l1_cd) values ('FX', 'X1', '1');
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
        values ('X1', 'FX', '1', 'AUTO_BALJU_CONFIRM', 'to@example.kr', 'Y'), ('X2', 'FX', '1', 'AUTO_BALJU_JAJE_L1_CD', '1', 'Y'))");
    db::Session session;
    session.open(server(login.database.server().database));
    const auto statesAfterJobs = [&] {
        EXPECT_EQ(db::Installation(server("postgres")).runJobs(session.server().database), QStringList());
        EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", web.address()), QStringList());
        return ask("select string_agg(jeonpyo_state, '' order by balju_idx) from erp_store_balju where "
                   "upd_id = 'U'");
    };
    EXPECT_EQ(statesAfterJobs(), "YNAYY");
    EXPECT_EQ(
        ask("select concat(user_id is null, confirm_date = current_date, upd_date::date = current_date) "
            "from elg_erp_store_balju_state "
            "join erp_store_balju using (balju_idx) where balju_idx = 'OURS' and to_state = 'A'"),
        "ttt");
    asMaker("update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = 'OURS'");
    EXPECT_EQ(statesAfterJobs(), "YNYYY");
    ASSERT_EQ(web.posted("sendMail.asp").size(), 1);
    const QJsonObject mail = objectOf(web.posted("sendMail.asp")[0]);
    EXPECT_EQ(mail["toEmail"].toString(), "to@example.kr");
    EXPECT_EQ(mail["cc"].toString(), "buyer@example.kr; logistics@example.kr; new@example.kr");
    EXPECT_THAT(
        mail["contents"].toString().toStdString(),
        testing::EndsWith(
            R"(<p>&lt;b&gt;&quot;김치</p></td><td><p align="right">1,234</p></td></tr></tbody></table></div>)"));

    const auto settings = [] {
        return ask("select string_agg(concat_ws(' ', store_idx, option_name, data_01, use_yn), ', ' order "
                   "by config_idx) "
                   "from erp_config_setup where option_name like 'AUTO_BALJU%'");
    };
    const auto saveUnchanged = [&] {
        const QString before = settings();
        whenDialogOpens([](QWidget& setup) {
            click(setup, "BtnOk");
            setup.close();
        });
        ordering::links::showAutoConfirmSetup(&screen);
        EXPECT_EQ(messages.last(), "저장하시겠습니까?");
        EXPECT_EQ(settings(), before);
    };
    EXPECT_FALSE(settings().contains(" N")) << "both have been switched on";
    saveUnchanged();
    asMaker(R"(
        update erp_config_setup set use_yn = 'N' where option_name like 'AUTO_BALJU%' and store_idx = 'F11062000001';
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, upd_id) values ('NEXT', 'I24010200001', 'Y', 'U'))");
    saveUnchanged();
    EXPECT_EQ(statesAfterJobs(), "YNYYYY");
    asMaker(
        "update erp_config_setup set use_yn = 'Y' where option_name = 'AUTO_BALJU_CONFIRM';"
        "delete from erp_store_balju where balju_idx = 'NEXT';"
        "insert into erp_auto_balju_confirm (group_work_idx, balju_idx) values ('X', 'THEIRS');"
        "insert into erp_send_email (send_idx, group_work_idx, work_date, to_email) values ('X', 'X', "
        "current_date::text, 'to@example.kr');"
        "update erp_send_email set work_date = (current_date - 7)::text where to_email <> 'to@example.kr'");

    auto& period = *screen.findChild<PeriodFilter*>();
    const QDate lastDay = QDate::currentDate();
    for (const int runs : {0, 1}) {
        period.setPeriod(lastDay.addDays(-6), lastDay.addDays(runs - 1));
        screen.command(Tool::Refresh);
        EXPECT_EQ(gridOf(screen).lineCount(), runs);
        if (!runs) click(screen, "BtnDetail"); // of none
    }
    EXPECT_FALSE(find(screen, "BtnSetup")->isEnabled());
    gridOf(screen).goTo(0);
    const QString today = QDate::currentDate().toString(Qt::ISODate);
    EXPECT_THAT(
        shown(screen).toStdString(),
        testing::MatchesRegex(
            QString(
                R"(%1\|%1 [0-9:]+\|Y\|%1 [0-9:]+\|\[누리봄에프앤비\] %1 발주 내역\|1\|to@example.kr\|발주 담당자)")
                .arg(today)
                .toStdString()));
    picture(screen, "runs");
    whenDialogOpens([&](QWidget& lines) {
        EXPECT_EQ(gridOf(lines).lineCount(), 1);
        EXPECT_EQ(shown(lines), "2026-02-03|2026-02-05|I24010200001|강남점|9998800101|880|<b>\"김치|1,234");
        click(lines, "bsSkinButton2");
        EXPECT_TRUE(QFile::exists(workFolder("Report") + "/반찬류_(" + today + ").xlsx"));
        asMaker("alter view auto_confirm_run rename to gone");
        whenDialogOpens([](QWidget& send) {
            EXPECT_FALSE(find(send, "BtnSend")->isEnabled());
            send.close();
        });
        click(lines, "bsSkinButton3");
        EXPECT_TRUE(messages.last().startsWith("데이터 조회에 실패하였습니다."));
        asMaker("alter view gone rename to auto_confirm_run");
        const auto user = whenDialogOpens([&](QWidget& send) {
            picture(send, "mail");
            EXPECT_EQ(captioned(send),
                      "수신이메일 to@example.kr|수신자명 발주 담당자|제목 [누리봄에프앤비] " + today +
                          " 발주 내역|작업일자 " + today);
            for (const auto* box : send.findChildren<QLineEdit*>())
                EXPECT_TRUE(box->isReadOnly()) << box->objectName().toStdString();
            asMaker("update erp_config_setup set use_yn = 'N' where option_name = 'AUTO_BALJU_CONFIRM'");
            click(send, "BtnSend");
            EXPECT_EQ(messages.last(), "서비스가 중지상태입니다.");
            asMaker("update erp_config_setup set use_yn = 'Y' where option_name = 'AUTO_BALJU_CONFIRM'");
            messages.answers = {2};
            click(send, "BtnSend");
            EXPECT_EQ(web.posted("sendMail.asp").size(), 1);
            click(send, "BtnSend");
            EXPECT_EQ(messages.last(), "송신을 완료하였습니다.");
            const Web refusing({{"sendMail.asp", R"({"Result":"fail","msg":"거절"})"}});
            click(send, "BtnSend");
            EXPECT_EQ(messages.last(), "거절");
            EXPECT_FALSE(find(send, "BtnSend")->isEnabled());
            send.close();
        });
        click(lines, "bsSkinButton3");
        delete user;
        lines.close();
    });
    click(screen, "BtnDetail");
    EXPECT_EQ(web.posted("sendMail.asp").value(1), web.posted("sendMail.asp")[0]);

    asMaker(R"(
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx)
        select group_work_idx, 'X' from erp_auto_balju_confirm where balju_idx = 'OURS';
        update erp_send_email set send_yn = 'N', send_date = null where to_email = 'to@example.kr')");
    EXPECT_EQ(jobs::sendWaitingRunMails(session, "tenant", web.address()), QStringList());
    EXPECT_EQ(web.posted("sendMail.asp").value(2), web.posted("sendMail.asp")[0]);

    asMaker(R"(
        update directory.ecm_store_info set biz_no = repeat('1', 10000000) where store_idx = 'I24010200001';
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('LONG', 'I24010200001', 'Y');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_qty) values ('3', 'LONG', 'X1', 1);
        call job_auto_confirm())");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "send_yn"), (QStringList{"N", "Y"})) << "the latest first";
    const auto failures = [&] {
        return jobs::sendWaitingRunMails(session, "tenant", web.address()).join('|');
    };
    EXPECT_TRUE(failures().endsWith("too long for a mail"));
    EXPECT_EQ(failures(), "");
    asMaker("delete from erp_store_balju_list");
    screen.command(Tool::Refresh);
    EXPECT_EQ(gridOf(screen).lineCount(), 2) << "a run stays when its orders have become empty";
}
