#include "common/options.h"
#include "jobs/run_mail.h"
#include "ordering/links/U_BaljuAutoConfirmEmailSetup.h"
#include "platform/db/installation.h"
#include "platform/folders.h"
#include "screen/filters/filters.h"
#include "support/captions.h"
#include "web.h"

#include <QFile>
#include <thread>

using namespace test;

namespace {

// Head office has its orders confirmed by themselves, and those of one class of materials mailed. The order
// "OURS" of 강남점 waits.
class ConfirmationRuns : public Links {
  protected:
    ConfirmationRuns()
    {
        UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", true);
        UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_JAJE_L1_CD",
                           ask("select max(jaje_l1_cd) from ecm_jaje_pi_1 where franchise_idx = :franchise"),
                           true);
        asMaker(R"(
            update erp_send_email set work_date = (current_date - 7)::text; -- the run before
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
        session.open(server(login.database.server().database));
    }
    static void run() { asMaker("call job_auto_confirm()"); }
    QString sendMails() { return jobs::sendWaitingRunMails(session, "tenant", web.address()).join('|'); }
    QStringList mails() const { return web.posted("sendMail.asp"); }
    // Of the orders that the fixture enters.
    QString statesAfterJobs()
    {
        EXPECT_EQ(db::Installation(server("postgres")).runJobs(session.server().database), QStringList());
        EXPECT_EQ(sendMails(), "");
        return ask("select string_agg(concat_ws(' ', balju_idx, jeonpyo_state), ', ' order by balju_idx) "
                   "from erp_store_balju where upd_id = 'U'");
    }
    // The lines of the latest run.
    void inLines(const std::function<void(QWidget& lines)>& act)
    {
        open(ShowBaljuAutoConfirmEmailForm);
        gridOf(*screen).goTo(0);
        inNextDialog(act);
        click(*screen, "BtnDetail");
    }
    void inMail(const std::function<void(QWidget& mail)>& act)
    {
        inLines([&](QWidget& lines) {
            inNextDialog(act);
            click(lines, "bsSkinButton3");
        });
    }

    Web web{{{"sendMail.asp", R"({"Result":"success"})"}}};
    db::Session session;
    const QString today = QDate::currentDate().toString(Qt::ISODate);
};

// The last run has confirmed one of two orders that can be merged, with four 묵은지, and another order with
// three.
class MergedOrders : public Links {
  protected:
    MergedOrders()
    {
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
    }
    static void merge()
    {
        tenant().exec("call sp_balju_group_add('F11062000001', :day, 'I24010220001')",
                      {{"day", ask("select max(chulgo_date) from mergeable_order")}});
    }
    static QString lines()
    {
        return ask("select string_agg(concat(reg_date, store_nm, chulgo_date, jaje_name, "
                   "trim_scale(unit_qty)), ',' order by place) from auto_confirm_line");
    }
    static QString doubled()
    {
        return ask("select count(balju_list_idx) - count(distinct balju_list_idx) from auto_confirmed");
    }
};

// "환경 설정" of the runs. There, 구매팀 and 물류팀 get copies.
class RunSettings : public Links {
  protected:
    RunSettings()
    {
        UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", true);
        UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_JAJE_L1_CD", classCode, true);
    }
    static void inSetup(const std::function<void(QWidget& setup)>& act)
    {
        inNextDialog(act);
        ordering::links::showAutoConfirmSetup(nullptr);
    }
    static QString stored()
    {
        return ask(
            "select string_agg(concat_ws(' ', option_name, data_01, use_yn), ', ' order by option_name) "
            "from erp_config_setup where option_name like 'AUTO_BALJU%' and store_idx = :franchise");
    }
    static QString recipients()
    {
        return ask("select user_name, user_email, use_yn from erp_send_email_list "
                   "where franchise_idx = :franchise order by email_idx");
    }
    const QString classCode =
        ask("select max(jaje_l1_cd) from ecm_jaje_pi_1 where franchise_idx = :franchise");
};

} // namespace

TEST_F(RunSettings, NeedAnAddressAndAClass)
{
    asMaker("delete from erp_config_setup where option_name like 'AUTO_BALJU%'");
    inSetup([&](QWidget& setup) {
        type(setup, "EditEmail", "to@example.kr");
        expectNeeded(setup, "BtnOk", {{"EditEmail", "수신이메일을 확인해주십시오."}});
        choose(setup, "EditJajeL1Cd", "선택");
        said();
        EXPECT_EQ(press("BtnOk", &setup), "대분류를 확인해주십시오.");
        choose(setup, "EditJajeL1Cd",
               ask("select jaje_l1_nm from ecm_jaje_pi_1 where franchise_idx = :franchise "
                   "and jaje_l1_cd = :class",
                   {{"class", classCode}}));
        EXPECT_EQ(press("BtnOk", &setup), "저장하시겠습니까?");
    });
    EXPECT_EQ(stored(), "AUTO_BALJU_CONFIRM to@example.kr Y, AUTO_BALJU_JAJE_L1_CD " + classCode + " Y");
}

TEST_F(RunSettings, StayAsTheyAreShownWhenSavedUnchanged)
{
    for (const char* use : {"Y", "N"}) {
        asMaker(QByteArray("update erp_config_setup set use_yn = '") + use +
                "' where option_name like 'AUTO_BALJU%'");
        const QString before = stored();
        inSetup([&](QWidget& setup) { EXPECT_EQ(press("BtnOk", &setup), "저장하시겠습니까?"); });
        EXPECT_EQ(stored(), before);
    }
}

TEST_F(RunSettings, ListWhoGetsACopy)
{
    inSetup([&](QWidget& setup) {
        EXPECT_EQ(column(setup, "DBAdvGrid1", "user_name"), (QStringList{"구매팀", "물류팀", "전임자"}));
        EXPECT_EQ(shown(setup, 2), "전임자|former@example.kr|N");
        inNextDialog([&](QWidget& recipient) {
            type(recipient, "EditUserName", "새");
            type(recipient, "EditUserEmail", "new@example.kr");
            expectNeeded(recipient, "BtnOk",
                         {{"EditUserName", "수신자명을 확인해주십시오."},
                          {"EditUserEmail", "수신이메일을 확인해주십시오."}});
            click(recipient, "BtnOk");
        });
        click(setup, "BtnInsert");
        gridOf(setup).goTo(0);
        inNextDialog([](QWidget& recipient) {
            type(recipient, "EditUserEmail", "buyer@example.kr");
            click(recipient, "BtnOk");
        });
        click(setup, "BtnUpdate");
    });
    EXPECT_EQ(recipients(),
              "구매팀,buyer@example.kr,Y|물류팀,logistics@example.kr,Y|전임자,former@example.kr,N|"
              "새,new@example.kr,Y");
}

TEST_F(RunSettings, OpenInMaintenanceModeOnly)
{
    EXPECT_FALSE(find(open(ShowBaljuAutoConfirmEmailForm), "BtnSetup")->isEnabled());
}

TEST_F(ConfirmationRuns, ConfirmWhatTheFranchisesStoresHaveSubmittedOnceWhileTheyAreOn)
{
    UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", false);
    EXPECT_EQ(statesAfterJobs(), "BACK Y, DRAFT N, OURS Y, THEIRS Y, X Y");

    UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", true);
    EXPECT_EQ(statesAfterJobs(), "BACK Y, DRAFT N, OURS A, THEIRS Y, X Y");
    EXPECT_EQ(
        ask("select concat(user_id is null, confirm_date = current_date, upd_date::date = current_date) "
            "from elg_erp_store_balju_state "
            "join erp_store_balju using (balju_idx) where balju_idx = 'OURS' and to_state = 'A'"),
        "ttt");

    asMaker("update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = 'OURS'");
    EXPECT_EQ(statesAfterJobs(), "BACK Y, DRAFT N, OURS Y, THEIRS Y, X Y");
    EXPECT_EQ(mails().size(), 1);
}

TEST_F(ConfirmationRuns, MailTheChosenClassToTheFranchisesRecipientsWithoutAnotherTenantsOrder)
{
    run();
    EXPECT_EQ(sendMails(), "");
    const QJsonObject mail = objectOf(mails().value(0));
    EXPECT_EQ(mail["toEmail"].toString(), "to@example.kr");
    EXPECT_EQ(mail["cc"].toString(), "buying@example.kr; logistics@example.kr");
    EXPECT_THAT(
        mail["contents"].toString().toStdString(),
        testing::EndsWith(
            R"(<p>&lt;b&gt;&quot;김치</p></td><td><p align="right">1,234</p></td></tr></tbody></table></div>)"));

    asMaker(R"(
        insert into erp_auto_balju_confirm (group_work_idx, balju_idx)
        select group_work_idx, 'X' from erp_auto_balju_confirm where balju_idx = 'OURS';
        update erp_send_email set send_yn = 'N', send_date = null where to_email = 'to@example.kr')");
    EXPECT_EQ(sendMails(), "");
    EXPECT_EQ(mails().value(1), mails().value(0));
}

TEST_F(ConfirmationRuns, BelongToTheFranchiseOfTheirOrders)
{
    asMaker("insert into erp_config_setup values "
            "('Y', 'F24010200002', '1', 'AUTO_BALJU_CONFIRM', 'theirs@example.kr', 'Y')");
    run();
    EXPECT_EQ(ask("select balju_idx, to_email, franchise_idx from auto_confirm_run "
                  "join erp_auto_balju_confirm using (group_work_idx) where to_email like 't%' order by 1"),
              "OURS,to@example.kr,F11062000001|THEIRS,theirs@example.kr,F24010200002");
}

TEST_F(ConfirmationRuns, AMailThatIsTooLongIsReportedOnce)
{
    run();
    asMaker("update directory.ecm_store_info set biz_no = repeat('1', 10000000) "
            "where store_idx = 'I24010200001'");
    EXPECT_TRUE(sendMails().endsWith("too long for a mail"));
    EXPECT_EQ(sendMails(), "");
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

TEST_F(ConfirmationRuns, AreListedByDayWithTheLinesOfTheirMail)
{
    run();
    sendMails();
    asMaker("insert into erp_auto_balju_confirm (group_work_idx, balju_idx) values ('X', 'THEIRS');"
            "insert into erp_send_email (send_idx, group_work_idx, work_date, to_email) "
            "values ('X', 'X', current_date::text, 'to@example.kr')"); // of another franchise
    open(ShowBaljuAutoConfirmEmailForm);
    auto& period = *screen->findChild<PeriodFilter*>();
    const QDate lastDay = QDate::currentDate();
    for (const int runs : {0, 1}) {
        period.setPeriod(lastDay.addDays(-6), lastDay.addDays(runs - 1));
        screen->command(Tool::Refresh);
        EXPECT_EQ(gridOf(*screen).lineCount(), runs);
        if (!runs) click(*screen, "BtnDetail"); // of none
    }
    EXPECT_THAT(
        captioned(*screen, "DBAdvGrid1", 0).toStdString(),
        testing::MatchesRegex(
            QString(
                R"(작업일자 %1\|등록일자 %1 [0-9:]+\|전송 상태 Y\|전송일자 %1 [0-9:]+\|)"
                R"(제목 \[누리봄에프앤비\] %1 발주 내역\|전표 수량 1\|수신 이메일 to@example.kr\|수신 이름 발주 담당자)")
                .arg(today)
                .toStdString()));
    picture(*screen, "runs");

    inLines([&](QWidget& lines) {
        EXPECT_EQ(gridOf(lines).lineCount(), 1);
        EXPECT_EQ(captioned(lines, "DBAdvGrid1", 0),
                  "주문일자 2026-02-03|배송일자 2026-02-05|점포코드 I24010200001|점포명 강남점|사업자번호 "
                  "9998800101|바코드 880|상품명 <b>\"김치|발주수량 1,234");
        click(lines, "bsSkinButton2");
        EXPECT_TRUE(QFile::exists(workFolder("Report") + "/반찬류_(" + today + ").xlsx"));
    });
}

TEST_F(ConfirmationRuns, StayListedWhenTheirOrdersHaveBecomeEmpty)
{
    run();
    sendMails();
    asMaker("insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) "
            "values ('NEXT', 'I24010200001', 'Y')");
    run();
    open(ShowBaljuAutoConfirmEmailForm);
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "send_yn"), (QStringList{"N", "Y"})) << "the latest first";
    asMaker("delete from erp_store_balju_list");
    screen->command(Tool::Refresh);
    EXPECT_EQ(gridOf(*screen).lineCount(), 2);
}

TEST_F(ConfirmationRuns, TheirMailIsSentAgainOnRequestOrSaysWhyNot)
{
    run();
    sendMails();
    inMail([&](QWidget& mail) {
        EXPECT_EQ(captioned(mail), "수신이메일 to@example.kr|수신자명 발주 담당자|제목 [누리봄에프앤비] " +
                                       today + " 발주 내역|작업일자 " + today);
        for (const auto* box : mail.findChildren<QLineEdit*>())
            EXPECT_TRUE(box->isReadOnly()) << box->objectName().toStdString();
        messages.answers = {2};
        click(mail, "BtnSend");
        EXPECT_EQ(mails().size(), 1);
        click(mail, "BtnSend");
        EXPECT_EQ(messages.last(), "송신을 완료하였습니다.");
    });
    EXPECT_EQ(mails().value(1), mails().value(0));

    said();
    inMail([&](QWidget& mail) {
        const auto switchTo = [](bool use) {
            UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", "to@example.kr", use);
        };
        switchTo(false);
        EXPECT_EQ(press("BtnSend", &mail), "서비스가 중지상태입니다.");
        switchTo(true);
        const Web refusing({{"sendMail.asp", R"({"Result":"fail","msg":"거절"})"}});
        EXPECT_EQ(press("BtnSend", &mail), "송신하시겠습니까?|거절");
        EXPECT_FALSE(find(mail, "BtnSend")->isEnabled());
    });
    inLines([&](QWidget& lines) {
        asMaker("alter view auto_confirm_run rename to gone");
        inNextDialog([](QWidget& mail) { EXPECT_FALSE(find(mail, "BtnSend")->isEnabled()); });
        EXPECT_TRUE(press("bsSkinButton3", &lines).startsWith("데이터 조회에 실패하였습니다."));
    });
}

TEST_F(Links, TheLinesOfARunGoFromStoreToStoreOfTheUser)
{
    EXPECT_EQ(
        ask("select count(*) > 0, bool_and((a.store_nm, a.jaje_name) <= (b.store_nm, b.jaje_name)) "
            "from auto_confirm_line a join auto_confirm_line b using (send_idx) where a.place < b.place"),
        "t,t");

    become("HEADSTORE");
    inNextDialog(
        [](QWidget& lines) { EXPECT_EQ(column(lines, "DBAdvGrid1", "store_nm"), QStringList("강남역점")); });
    click(open(ShowBaljuAutoConfirmEmailForm), "BtnDetail");
}

TEST_F(MergedOrders, KeepTheirLinesInTheRun)
{
    const QString confirmed = lines();
    EXPECT_TRUE(confirmed.contains("묵은지3,") && confirmed.endsWith("묵은지4"));
    merge();
    EXPECT_EQ(lines(), confirmed);
    asMaker("update erp_store_balju_list set unit_qty = 5 where unit_qty = 4 "
            "and balju_idx in (select balju_idx from erp_store_balju_add_his)");
    EXPECT_TRUE(lines().endsWith("묵은지5")); // corrected since
}

TEST_F(MergedOrders, HaveTheirLinesOnceWhenBothWereOfTheRun)
{
    merge();
    asMaker("insert into erp_auto_balju_confirm (group_work_idx, balju_idx) "
            "select group_work_idx, min(balju_idx) from erp_send_email, erp_store_balju_add_his group by 1");
    EXPECT_EQ(doubled(), "0");
}

TEST_F(MergedOrders, HaveAllTheirLinesInARunAfterTheMerge)
{
    const QString merged = lines().section(',', -1);
    merge();
    asMaker(R"(
        delete from erp_auto_balju_confirm;
        update erp_store_balju_add_his set work_date = work_date - interval '1 minute';
        update erp_store_balju set jeonpyo_state = 'Y' where balju_idx in (select balju_idx from erp_store_balju_add_his);
        delete from elg_erp_store_balju_state; -- as if they had never been confirmed
        insert into erp_config_setup values ('X', 'F11062000001', '1', 'AUTO_BALJU_CONFIRM', 'to@example.kr', 'Y');
        call job_auto_confirm())");
    EXPECT_EQ(lines().count(merged), 1);
    EXPECT_EQ(doubled(), "0");
}

TEST_F(MergedOrders, AndOthersLeaveTheRunWhenTheyAreTakenBack)
{
    merge();
    asMaker("update erp_store_balju set jeonpyo_state = 'Y'");
    EXPECT_EQ(lines(), "");
}
