#include "boards.h"

#include "support/narrowing.h"

#include <QAbstractButton>

namespace {

// Between the chain and those who serve it. Ours is "새 요청".
class WorkRequests : public Boards {
  protected:
    WorkRequests()
    {
        test::asMaker("insert into directory.ecm_vendor (vendor_idx, vendor_nm) values ('other', 'other')");
        open(ShowRequiryMngForm);
        behind(Tool::New, [&](QWidget& editor) {
            EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
            test::type(editor, "EditTitleText", "새 요청");
            EXPECT_EQ(press(editor), "");
        });
    }
    // "자료", with a file, on the request of the vendor.
    void addNote()
    {
        goTo(vendors, requests);
        behind("BtnInsert", [&](QWidget& editor) {
            test::type(editor, "EditTitleText", "자료");
            test::find<QPlainTextEdit>(editor, "EditNoteText")->setPlainText("붙입니다");
            attach(editor, "add_filename", "report.txt");
            EXPECT_EQ(press(editor), "");
        });
    }

    static constexpr auto requests = "bsSkinDBGrid1", notes = "bsSkinDBGrid2",
                          vendors = "서버 점검 일정 확인";
    test::FileServers files;
};

class ServiceRequests : public Boards {
  protected:
    ServiceRequests() { test::asMaker("update directory.ecm_store_info set mng_employee_idx = null"); }

    static constexpr auto requests = "DBGridEcmAsAcceptance";
};

} // namespace

TEST_F(WorkRequests, GoBothWaysButOnlyOurOwnAreChanged)
{
    EXPECT_EQ(column(requests, "TO_NAME"), "타른홀트|누리봄에프앤비|타른홀트");
    EXPECT_EQ(line(*screen, requests, 0), "누리봄에프앤비|본사|김하늘|타른홀트|새 요청|등록|진행중|0");
    EXPECT_EQ(line(*screen, requests, 1),
              "타른홀트|개발사|정예윤|누리봄에프앤비|서버 점검 일정 확인|진행중|진행중|1");
    const QByteArray earlier = "register_date = date_trunc('day', register_date)";
    tenant().exec("update directory.esv_claim_manager set " + earlier + " where title_text = '새 요청'");
    behind(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "EditJobState", "완료");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(line(*screen, requests, 0), "누리봄에프앤비|본사|김하늘|타른홀트|새 요청|등록|완료|0");
    EXPECT_EQ(ask("select title_text from directory.esv_claim_manager where " + earlier), "새 요청");
    goTo(vendors, requests);
    expectNoDialog([&] { command(Tool::Save); });
    EXPECT_EQ(messages.last(), "타업체에서 등록한 자료는 수정할 수 없습니다.");
}

TEST_F(WorkRequests, AreNarrowedByEachFilter)
{
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"OptionClaimState", "등록", "TITLE_TEXT", {"새 요청"}},
                           {"OptionTitle", "서버", "TITLE_TEXT", {vendors}}});
    test::choose(*screen, "OptionToName", "누리봄에프앤비");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), vendors);
    test::choose(*screen, "OptionToName", "선택하세요");
    test::choose(*screen, "OptionFromName", "타른홀트");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), vendors);
    test::choose(*screen, "OptionFromName", "선택하세요");
    test::asMaker("update directory.esv_claim_manager set register_date = register_date - interval '9 days'");
    command(Tool::Refresh);
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "");
    test::click(*screen, "OptionRegisterDate");
    command(Tool::Refresh);
    EXPECT_TRUE(column(requests, "TITLE_TEXT").contains(vendors));
}

TEST_F(WorkRequests, AreReadByTheTwoWhomTheyConcern)
{
    test::asMaker(
        "update directory.esv_claim_manager set fsv_gubun = 'S', fsv_code_idx = 'I24010200001', "
        "fsv_to_gubun = 'F', fsv_to_code_idx = 'F11062000001' where title_text = '신규 매장 개설 요청'");
    for (const auto& [id, sees] : {std::pair("HEAD", true), {"HEADSTORE", false}, {"STORE1", true}}) {
        open(ShowRequiryMngForm, id);
        EXPECT_EQ(column(requests, "TITLE_TEXT").contains("신규 매장"), sees) << id;
    }
    open(ShowRequiryMngForm, "GROUP");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "") << "another chain";
}

TEST_F(WorkRequests, TakeNotesWithFiles)
{
    test::asMaker("update directory.esv_claim_manager set sub_title_count = null where title_text = '서버 "
                  "점검 일정 확인'");
    addNote();
    EXPECT_EQ(column(requests, "SUB_TITLE_COUNT"), "0|1|1");
    EXPECT_EQ(
        test::readFile(files.programFile(
            ask("select add_fullfilename from directory.esv_claim_list where add_filename = 'REPORT.TXT'"))),
        "content");
    behind("BtnInsert", [&](QWidget& editor) {
        EXPECT_EQ(buttons(editor), "찾기|확인|닫기");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오");
        test::type(editor, "EditTitleText", "자료");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
    });
    test::choose(*screen, "OptionClaimListState", "진행중");
    EXPECT_EQ(column(notes, "TITLE_TEXT"), "확인했습니다");
}

TEST_F(WorkRequests, OnlyTheNoteThatIsMeantChangesUnlessSomebodyWasFaster)
{
    addNote();
    test::asMaker(R"(
        insert into directory.esv_claim_list
        select same_time.*
        from directory.esv_claim_list ours
        join directory.esv_claim_manager other on other.title_text = '새 요청',
             jsonb_populate_record(ours, jsonb_build_object('claimlist_idx', 'X', 'claim_idx', other.claim_idx,
                                                            'add_filename', null)) same_time
        where ours.title_text = '자료')");
    behind("BtnUpdate", [&](QWidget& editor) {
        test::type(editor, "EditTitleText", "고친 자료");
        test::choose(editor, "EditClaimListState", "보류");
        test::find<QPlainTextEdit>(editor, "EditNoteText")->setPlainText("다시 붙입니다");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(notes, "TITLE_TEXT"), "고친 자료|확인했습니다");
    EXPECT_EQ(ask("select title_text from directory.esv_claim_list where claimlist_idx = 'X'"), "자료");
    EXPECT_EQ(line(*screen, notes, 0), "김하늘|고친 자료|누리봄에프앤비|보류");
    behind("BtnRead", [](QWidget& view) {
        EXPECT_TRUE(test::find(view, "BtnFileSave")->isEnabled());
        EXPECT_FALSE(test::find(view, "BtnOK")->isEnabled());
        EXPECT_TRUE(test::find<QPlainTextEdit>(view, "EditNoteText")->isReadOnly());
        EXPECT_EQ(test::find<QPlainTextEdit>(view, "EditNoteText")->toPlainText(), "다시 붙입니다");
    });
    behind("BtnUpdate", [&](QWidget& editor) {
        test::asMaker("update directory.esv_claim_list set update_date = current_date"); // a colleague
        EXPECT_EQ(press(editor), "수정작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
    });
    goTo("신규 매장 개설 요청", requests);
    EXPECT_EQ(press(*screen, "BtnUpdate"), "읽기만 가능합니다.");
}

TEST_F(ServiceRequests, ShowByStateAndScope)
{
    for (const auto& [id, open_, all] : {std::tuple("HEAD", "강남점|신촌점", "강남점|신촌점|강남역점"),
                                         {"HEADSTORE", "", "강남역점"},
                                         {"STORE1", "강남점", "강남점"},
                                         {"GROUP", "", ""}}) {
        open(ShowAsAcceptanceForm, id);
        EXPECT_EQ(column(requests, "STORE_NM"), open_) << id;
        for (QAbstractButton* box : screen->findChildren<QAbstractButton*>())
            if (box->isChecked()) box->click();
        EXPECT_EQ(column(requests, "STORE_NM"), all) << id;
    }
    open(ShowAsAcceptanceForm);
    QStringList states;
    for (const QAbstractButton* box : screen->findChildren<QAbstractButton*>())
        if (box->isCheckable() && !box->text().isEmpty()) states += box->text();
    EXPECT_EQ(states.join('|'), "접수|처리중|완료");
}

TEST_F(ServiceRequests, EachHasItsOwnDetailsWorkersAndNotes)
{
    open(ShowAsAcceptanceForm);
    test::picture(*screen, "service-request");
    QStringList details;
    for (const auto* box : screen->findChild<Form*>()->findChildren<QLineEdit*>())
        if (!QRegularExpression("^(I|20|$)").match(box->text()).hasMatch()) details += box->text();
    EXPECT_EQ(details.join('|'), "처리중|누리봄밥상|강남점|장지석|010-0287-2677|무상|방문|이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 1);
    EXPECT_EQ(column("GridQuestionItems", "ASM_NM"), "영수증 프린터|카드 단말기");
    EXPECT_EQ(line(*screen, "GridQuestionItems", 0), "장비|영수증 프린터");
    EXPECT_EQ(line(*screen, requests, 0),
              "처리중|누리봄밥상|강남점|장지석|카드 승인 뒤에 영수증이 나오지 않습니다.|010-0287-2677|||"
              "내일 오전에 방문하겠습니다.|무상|방문|이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 2);
    EXPECT_EQ(line(*screen, "GridWorkers", 0), "담당|이수윤");
    EXPECT_EQ(column("GridWorkers", "EMPLOYEE_NM"), "이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 3);
    EXPECT_EQ(line(*screen, "GridConsultNotes", 0), "이수윤|전화 상담");
    goTo("신촌점", requests); // which nobody has answered yet
    EXPECT_EQ(column("GridConsultNotes", "EMPLOYEE_NM"), "");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 2);
    EXPECT_EQ(column("GridWorkers", "EMPLOYEE_NM"), "");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 0);
    EXPECT_EQ(screen->findChild<Form*>()->value("store_nm"), "신촌점");
}

TEST_F(ServiceRequests, NameTheEmployeeInCharge)
{
    test::nameColumns("directory.ecm_employee", "employee_nm employee_telno employee_cpno", "true");
    test::asMaker("update directory.ecm_store_info set mng_employee_idx = (select min(employee_idx) from "
                  "directory.ecm_employee)");
    open(ShowAsAcceptanceForm);
    const QString form = test::captioned(*screen->findChild<Form*>());
    EXPECT_TRUE(form.contains("담당자 employee_nm|담당자전화 employee_telno|담당자휴대 employee_cpno|"))
        << form.toStdString();
}
