#include "boards.h"

#include "common/options.h"
#include "common/ordering/notices.h"
#include "screen/reports/report_windows.h"
#include "support/chain.h"
#include "support/narrowing.h"

#include <QBuffer>
#include <QFileDialog>
#include <QTest>
#include <QTextEdit>

class Notices : public Boards {
  protected:
    static constexpr auto list = "bsSkinDBGrid1", readers = "bsSkinDBGrid2";
    const QString notices =
        "연말 영업시간 조사|냉장 차량 지연|원산지 표시판 교체|연휴 영업 안내|가을 신메뉴 교육 안내";

    void openRequests(const char* id)
    {
        open(ShowNoticeForm, id);
        test::choose(*screen, "OptionType", "요청사항");
    }
    Act saving(const QString& title)
    {
        return [=, this](QWidget& editor) {
            write(editor, title, "본문");
            EXPECT_EQ(press(editor), "");
        };
    }
    void sendTo(const QString& group) const
    {
        behind("BtnSendMsg", [&](QWidget& picker) {
            test::doubleClick(picker, "StoreGroupDBGrid", test::lineOf(picker, group, "StoreGroupDBGrid"));
        });
    }
    int count(const QString& title) const { return int(test::column(*screen, list, "TITLE").count(title)); }
};

TEST_F(Notices, AnUrgentOneReachesTheGroupOnceAndIsReadWithItsFiles)
{
    test::FileServers files;
    tenant().exec("update erp_notice_list set read_count = 1");
    QImage red(60, 20, QImage::Format_RGB32);
    red.fill(Qt::red);
    QBuffer jpeg;
    red.save(&jpeg, "JPEG");
    const QString title = "1 < 2 & 3 '%'", text = "a  <b> & c\n둘째 줄";
    const QByteArray pdf("%PDF\r\n\0\xff", 8);

    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        write(editor, "  ", "");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        write(editor, title, "");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
        write(editor, "초안", "본문");
        attach(editor, "file_1", "menu.jpg", jpeg.data());
        attach(editor, "file_4", "plan.pdf", pdf);
        test::picture(editor, "notice-editor");
        EXPECT_EQ(press(editor), "");
    });
    tenant().exec("delete from erp_notice_rich"); // older ones have plain text alone
    behind(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(test::find<QTextEdit>(editor, "EditNote")->toPlainText(), "본문");
        EXPECT_FALSE(test::find(editor, "OptionGubun3")->isEnabled()); // it stays where it is
        EXPECT_EQ(test::captioned(editor).section('|', 1),
                  "구분 일반/2|*제목 초안|첨부1 MENU.JPG|첨부4 PLAN.PDF");
        EXPECT_TRUE(buttons(editor).startsWith(
            "찾기|삭제1|찾기|삭제2|찾기|삭제3|찾기|삭제4|찾기|삭제5|찾기|삭제6|확인"));
        write(editor, title, text);
        test::choose(editor, "EditRegKind", "긴급");
        test::type(editor, "EditYoutubeLink", "www.example.com");
        EXPECT_EQ(press(editor), "");
    });
    for (int i = 0; i < 2; ++i)
        sendTo("서울 매장");
    EXPECT_EQ(buttons(*screen), "조회|읽기|덧글 등록|적용|선택 매장 공지사항 삭제");
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "강남역점|강남점|신촌점|홍대점");

    open(ShowNoticeForm, "STORE1");
    NoticeCheckOption.set(2);
    EXPECT_FALSE(screen->tools().testFlag(Tool::New));
    EXPECT_EQ(CountUnreadNotices().notices, 1);
    test::type(*screen, "OptionTitleText", "%\n");
    test::choose(*screen, "OptionViewType", "확인");
    EXPECT_EQ(column(list, "TITLE"), "");
    test::choose(*screen, "OptionViewType", "전체");
    ASSERT_EQ(column(list, "TITLE"), title);
    EXPECT_EQ(line(*screen, list, 0), "작성|긴급|누리봄에프앤비|" + title + '|' + text + "||김하늘");
    EXPECT_EQ(buttons(*screen), "조회|읽기|덧글 등록");
    behindRow(list, 0, [&](QWidget& view) {
        EXPECT_EQ(test::find<QTextEdit>(view, "WebBrowser1")->toPlainText(),
                  text + "\n\n" + QChar(QChar::ObjectReplacementCharacter));
        EXPECT_TRUE(test::find(view, "BtnImage1")->isEnabled() &&
                    !test::find(view, "BtnImage4")->isEnabled());
        const QTextDocument* page = test::find<QTextEdit>(view, "WebBrowser1")->document();
        EXPECT_TRUE(QTest::qWaitFor([page] { return page->size().height() > 200; })); // the picture has come
        auto* preview = test::find(view, "acWebImage1");
        EXPECT_GT(preview->grab().toImage().pixelColor(preview->rect().center()).hslSaturation(), 200);
        test::picture(view, "notice-view");
        EXPECT_EQ(test::captioned(view).section('|', 1),
                  "구분 긴급/2|제목 " + title + "|링크 www.example.com|첨부1 MENU.JPG|첨부4 PLAN.PDF");
        saveAs(view, "BtnAddFile4", "saved.pdf");
        test::click(view, "BtnImageView");
        EXPECT_EQ(test::find<QPushButton>(view, "BtnImageView")->text(), "이미지보기");
        EXPECT_FALSE(test::find(view, "acWebImage1")->isVisible());
        test::click(view, "BtnImageView");
        EXPECT_TRUE(test::find(view, "acWebImage1")->isVisible());
    });
    EXPECT_EQ(test::readFile(folder.filePath("saved.pdf")), pdf);
    test::choose(*screen, "OptionViewType", "확인");
    EXPECT_EQ(column(list, "READ_COUNT_TEXT"), "확인");
    EXPECT_FALSE(CountUnreadNotices());

    open(ShowNoticeForm);
    goTo(title, list);
    EXPECT_EQ(column(readers, "READ_COUNT_TXT"), "|확인||");
}

TEST_F(Notices, AStoreIsTakenOffWithoutTheOthers)
{
    open(ShowNoticeForm);
    behind(Tool::New, saving("안내"));
    sendTo("서울 매장");
    EXPECT_EQ(press(*screen, "bsSkinButton1"), "선택하신 \n\n강남역점\n\n 매장을 삭제하시겠습니까?");
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "강남점|신촌점|홍대점");
    test::gridOf(*screen, readers).setFocus();
    messages.answers = {2};
    command(Tool::Delete); // with the keyboard there it doesn't mean the notice
    EXPECT_EQ(messages.last(), "선택하신 \n\n강남점\n\n 매장을 삭제하시겠습니까?");
    open(ShowNoticeForm, "HEADSTORE");
    goTo("안내", list);
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "홍대점");
}

TEST_F(Notices, AReplyGoesToNoGroup)
{
    open(ShowNoticeForm);
    behind("BtnReply", saving("덧글"));
    expectNoDialog([&] { test::click(*screen, "BtnSendMsg"); });
}

TEST_F(Notices, HeadOfficeIsToldWhatNoStoreHas)
{
    const QString onlyHere = "본사 목록에만 등록되었습니다. 매장에는 전달되지 않습니다.";
    open(ShowNoticeForm);
    behind(Tool::New, saving("안내"));
    behind("BtnReply", saving("정정"));
    EXPECT_EQ(messages.last(), onlyHere);
    openRequests("HEAD");
    behind(Tool::New, saving("본사에서"));
    EXPECT_EQ(messages.last(), onlyHere);
    goTo("메뉴판 추가 요청", list);
    behind("BtnReply", saving("대답"));
    EXPECT_EQ(messages.last(), "");
}

TEST_F(Notices, AnAnswerReachesTheStoreThatHasAskedBelowOne)
{
    open(ShowNoticeForm);
    behind(Tool::New, saving("연휴 발주"));
    sendTo("서울 매장");
    behind("BtnReply", saving("메모")); // for head office itself
    for (const char* store : {"STORE1", "STORE2"}) {
        open(ShowNoticeForm, store);
        goTo("연휴 발주", list);
        behind("BtnReply", saving(QString("질문 ") + store));
    }
    open(ShowNoticeForm);
    goTo("질문 STORE1", list);
    for (const char* answer : {"대답", "덧붙임"}) // the second is to the first
        behind("BtnReply", saving(answer));
    for (const auto& [store, entries] :
         {std::pair("STORE1", "연휴 발주|질문 STORE1|대답|덧붙임"), {"STORE2", "연휴 발주|질문 STORE2"}}) {
        open(ShowNoticeForm, store);
        EXPECT_EQ(column(list, "TITLE"), entries + ('|' + notices)) << store;
    }
    open(ShowNoticeForm, "HEADSTORE");
    EXPECT_EQ(column(list, "TITLE"), "연휴 발주|메모|질문 STORE2|" + notices) << "STORE1 is out of its scope";
}

TEST_F(Notices, ALimitedUserReachesOnlyOwnStoresOfAGroup)
{
    open(ShowNoticeForm, "HEADSTORE");
    behind(Tool::New, saving("일부"));
    sendTo("서울 매장");
    EXPECT_EQ(ask(R"(select string_agg(store_nm, '|' order by store_nm)
                       from erp_notice join erp_notice_list using (notice_idx)
                       join directory.ecm_store_info on store_idx = to_franchise_or_store_idx where title = '일부')"),
              "강남역점|홍대점");

    tenant().exec(R"(delete from erp_store_group_list using directory.ecm_store_info
                     where store_idx = brand_or_store_idx and store_nm in ('강남역점', '홍대점'))");
    sendTo("서울 매장");
    EXPECT_EQ(messages.last(), "선택한 매장이 없습니다.");
}

TEST_F(Notices, AreNarrowedByEachFilter)
{
    open(ShowNoticeForm, "STORE1");
    EXPECT_EQ(column(list, "TITLE"), notices);
    test::expectNarrowing(static_cast<ReportTabs*>(screen)->tab(0),
                          {{"OptionViewType", "미확인", "TITLE", {"연말 영업시간 조사"}},
                           {"OptionTitleText", "차량", "TITLE", {"냉장 차량 지연"}},
                           {"OptionNoteText", "본사", "TITLE", {"가을 신메뉴 교육 안내"}}});
}

TEST_F(Notices, ARequestAndItsAnswerStayBetweenTheStoreAndHeadOffice)
{
    openRequests("STORE1");
    EXPECT_EQ(column(list, "TITLE"), "간판 조명 수리 요청|간판 조명 수리 요청");
    behind(Tool::New, [&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "OptionGubun3")->isEnabled()); // it is for head office
        saving("질문")(editor);
    });
    EXPECT_EQ(line(*screen, list, 0), "작성|일반|강남점|질문|본문|확인|장서빈");
    open(ShowNoticeForm);
    EXPECT_EQ(column(list, "TITLE"), notices);
    openRequests("HEAD");
    behind(Tool::New, saving("본사에서"));
    EXPECT_EQ(column(list, "TITLE"),
              "본사에서|질문|메뉴판 추가 요청|간판 조명 수리 요청|간판 조명 수리 요청");
    EXPECT_EQ(test::cell(*screen, list, goTo("질문", list), "READ_COUNT_TEXT"), "");
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "강남점");
    behind("BtnReply", saving("대답"));

    for (const auto& [id, expected] :
         {std::pair("STORE2", 0), {"HEADSTORE", 0}, {"GROUP", 0}, {"CENTER2", 2}, {"STORE1", 2}}) {
        openRequests(id);
        EXPECT_EQ(count("질문") + count("대답"), expected) << id;
    }

    tenant().exec(R"(delete from erp_notice_list l using erp_notice n
                     where n.notice_idx = l.notice_idx and title in ('질문', '대답') and l.franchise_or_store = '2')");
    openRequests("HEADSTORE");
    EXPECT_EQ(count("질문") + count("대답") + count("간판 조명 수리 요청"), 0)
        << "also without the store's own rows";
}

TEST_F(Notices, HeadOfficeDeletesARequestWithItsAnswersAndAStoreItsOwnRequestAlone)
{
    openRequests("STORE1");
    behind(Tool::New, saving("질문"));
    openRequests("HEAD");
    goTo("질문", list);
    behind("BtnReply", saving("대답"));
    openRequests("STORE1");
    EXPECT_EQ(line(*screen, list, goTo("대답", list)), " →|일반|누리봄에프앤비|대답|본문||김하늘");
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "타업체 등록글은 삭제할 수 없습니다.");
    behind("BtnReply", saving("다시"));
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "누리봄에프앤비");
    command(Tool::Delete);
    EXPECT_EQ(column(list, "TITLE"), "질문|대답|다시|간판 조명 수리 요청|간판 조명 수리 요청");
    goTo("왼쪽 조명이 꺼져 있습니다.", list);
    command(Tool::Delete);
    EXPECT_EQ(count("간판 조명 수리 요청"), 1); // head office's reply stays

    openRequests("HEAD");
    goTo("간판 조명 수리 요청", list);
    behind("BtnReply", saving("늦은 답"));
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "강남점");
    press(*screen, "bsSkinButton1"); // only of a first entry
    EXPECT_EQ(column(readers, "TO_FRAN_OR_STORE_TXT"), "강남점");
    test::gridOf(*screen, list).setFocus();
    command(Tool::Delete);
    EXPECT_EQ(count("늦은 답") + count("간판 조명 수리 요청"), 1);
    goTo("질문", list);
    messages.answers = {2};
    command(Tool::Delete);
    EXPECT_EQ(count("질문"), 1) << "it was declined";
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "덧글도 모두 자동 삭제됩니다.\n삭제하시겠습니까?");
    EXPECT_EQ(ask("select count(*) from erp_notice where title in ('질문', '대답', '다시')"), "0");
}

TEST_F(Notices, OneForAllLeavesItsCustomerPostWithFormatsAndFiles)
{
    tenant().script(R"(
        insert into erp_notice_add_file (notice_idx, seq_no, add_filename) values ('other', 2, 'OTHER');
        insert into erp_notice_rich (n_idx, rich, gubun, rich_text) values ('other', 'Y', 'BOARD', 'other'))");
    test::FileServers files;
    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        write(editor, "모두에게", "굵게");
        test::find<QTextEdit>(editor, "EditNote")->selectAll();
        for (const char* style : {"FontBold", "FontItalic", "FontUnderLine"})
            test::click(editor, style);
        test::find(editor, "FontSize")->setFocus(Qt::TabFocusReason);
        test::keys("14\n");
        ASSERT_TRUE(editor.isVisible());
        test::click(editor, "OptionGubun3");
        attach(editor, "file_2", "b.txt");
        attach(editor, "file_3", "c.txt");
        EXPECT_EQ(press(editor), "");
    });
    command(Tool::Delete);
    EXPECT_EQ(count("모두에게"), 0);

    const auto furtherFiles = [] {
        return ask(R"(
            select string_agg(concat(seq_no, f.add_filename), ' ' order by seq_no)
            from erp_notice_add_file f join erp_notice_board on board_idx = notice_idx where title ~ '^모두에게')");
    };
    EXPECT_EQ(furtherFiles(), "2B.TXT 3C.TXT");
    static_cast<ReportTabs*>(screen)->showTab(1);
    behindRow("DBAdvGrid1", goTo("모두에게"), [&](QWidget& editor) {
        EXPECT_EQ(editor.windowTitle(), "공지사항 - 고객용 (수정)");
        const QTextEdit& note = *test::find<QTextEdit>(editor, "EditNote");
        EXPECT_TRUE(note.fontWeight() == QFont::Bold && note.fontItalic() && note.fontUnderline());
        EXPECT_EQ(note.fontPointSize(), 14);
        EXPECT_EQ(test::find(editor, "FontSize")->property("value"), 14);
        for (const char* style : {"FontBold", "FontItalic", "FontUnderLine"})
            EXPECT_TRUE(test::find<QPushButton>(editor, style)->isChecked()) << style;
        EXPECT_TRUE(test::find<QLineEdit>(editor, "EditYoutubeLink")->isReadOnly());
        test::type(editor, "EditTitle", "모두에게 2");
        test::click(editor, "BtnDelFile2");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(furtherFiles(), "3C.TXT");
    EXPECT_EQ(ask("select string_agg(add_filename || rich_text, '') from erp_notice_add_file "
                  "join erp_notice_rich on n_idx = notice_idx where notice_idx = 'other'"),
              "OTHERother");
}

TEST_F(Notices, AreChangedUnlessSomebodyElseWasFaster)
{
    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        test::find<QTextEdit>(editor, "EditNote")->setFontWeight(QFont::Bold);
        saving("일반")(editor);
    });
    behind(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(test::find<QTextEdit>(editor, "EditNote")->fontWeight(), QFont::Bold);
        test::type(editor, "EditTitle", "제목");
        tenant().exec("update erp_notice set note = 'x', updatedate = sysdate()"); // a colleague
        EXPECT_EQ(press(editor), "수정작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
    });
    static_cast<ReportTabs*>(screen)->showTab(1);
    behindRow("DBAdvGrid1", goTo("겨울 한상 출시"), [&](QWidget& editor) {
        for (const char* colleague : {"delete_yn = 'Y'", "delete_yn = 'N', update_date = current_date"}) {
            tenant().exec(QByteArray("update erp_notice_board set ") + colleague);
            EXPECT_EQ(press(editor), "수정작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.")
                << colleague;
        }
    });
}

TEST_F(Notices, ACorrectionIsShownAgainToThoseWhoKnowTheEarlierWordsIfItsWriterWants)
{
    openRequests("STORE1");
    behind(Tool::New, saving("컵 10개"));
    tenant().exec("update erp_notice_list set read_count = 1");
    messages.answers = {2, 1};
    for (const QString read : {"11 21", "10 21"}) { // by head office and by the store itself
        behind(Tool::Save, [&](QWidget& editor) {
            test::type(editor, "EditTitle", "컵 100개 " + read);
            EXPECT_EQ(press(editor),
                      "이미 확인한 곳이 있습니다.\n수정한 글을 다시 미확인으로 표시하시겠습니까?");
        });
        EXPECT_EQ(ask("select string_agg(concat(l.franchise_or_store, read_count), ' ' order by "
                      "l.franchise_or_store) "
                      "from erp_notice_list l join erp_notice using (notice_idx) where title ~ '^컵'"),
                  read);
    }
    EXPECT_EQ(ask("select count(*) from erp_notice_list where read_count = 0"), "1");
    behind(Tool::Save, [&](QWidget& editor) { EXPECT_EQ(press(editor), ""); });
}

TEST_F(Notices, ThoseForCustomersAloneStandInTheirOwnListAndTakeComments)
{
    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        write(editor, "고객에게만", "본문");
        test::click(editor, "OptionGubun2");
        press(editor);
    });
    EXPECT_EQ(messages.last(), "고객용 목록에 등록되었습니다.");
    EXPECT_EQ(count("고객에게만"), 0);
    static_cast<ReportTabs*>(screen)->showTab(1);
    behind(Tool::New, saving("손님께"));
    EXPECT_EQ(ask("select count(*) from erp_notice where title = '손님께'"), "0");
    goTo("겨울 한상 출시");
    behind("BtnListAdd", saving("답"));
    EXPECT_EQ(column("DBAdvGrid2", "NEW_TITLE"), "기대됩니다!|    → 본문");
    test::gridOf(*screen, "DBAdvGrid2").setFocus();
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "덧글은 삭제할 수 없습니다.");
    test::gridOf(*screen, "DBAdvGrid1").setFocus();
    goTo("손님께");
    command(Tool::Delete);
    EXPECT_EQ(column("DBAdvGrid1", "NEW_TITLE"), "고객에게만|겨울 한상 출시|연휴 영업 안내");
    EXPECT_EQ(column("DBAdvGrid1", "WRITER_NM"), "김하늘|김하늘|김하늘");
}

TEST_F(Notices, WhoCorrectsOneForAllIsToldThatCustomersStillReadTheOther)
{
    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        test::click(editor, "OptionGubun3");
        saving("설 영업")(editor);
    });
    goTo("설 영업", list);
    behind(Tool::Save, saving("설날 영업"));
    EXPECT_EQ(messages.last(), "고객용 목록의 같은 글은 변경되지 않았습니다.");
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "고객용 목록의 같은 글은 삭제되지 않습니다.\n삭제하시겠습니까?");
}

TEST_F(Notices, OneChainKeepsThemByBrand)
{
    open(ShowNoticeForm, "HEADBRAND");
    behind(Tool::New, saving("전체"));
    EXPECT_EQ(line(*screen, list, goTo("전체", list)).section('|', 2, 2), "누리봄에프앤비");
    command(Tool::Delete);
    test::giveFranchiseKey("F14080400001");
    open(ShowNoticeForm, "HEADBRAND");
    behind(Tool::New, saving("브랜드"));
    EXPECT_EQ(column(list, "TITLE") + column(list, "FRANCHISE_OR_STORE_IDX_TEXT"), "브랜드누리봄 브랜드팀");
    open(ShowNoticeForm, "STORE6");
    EXPECT_EQ(test::cell(*screen, list, 0, "FRANCHISE_OR_STORE_IDX_TEXT"), "달보드레분식");
}

TEST_F(Notices, NoEditorLeavesARowWhenItsFileDoesNotArrive)
{
    test::FileServers files;
    files.stop();
    const auto rows = [] {
        return ask(
            R"(select concat_ws(' ', (select count(*) from erp_notice), (select count(*) from erp_notice_list),
            (select count(*) from erp_story_board), (select count(*) from directory.esv_claim_list),
            (select count(add_filename) from erp_survey)))");
    };
    const QString before = rows(), notSent = "첨부파일 업로드에 실패하였습니다.";
    open(ShowNoticeForm);
    behind(Tool::New, [&](QWidget& editor) {
        write(editor, "제목", "본문");
        attach(editor, "file_6", "a.jpg");
        EXPECT_EQ(press(editor), "등록작업에 실패하였습니다.");
        EXPECT_TRUE(editor.isVisible());
    });
    open(ShowStoryBoardForm);
    behind(Tool::New, [&](QWidget& editor) {
        write(editor, "제목", "본문");
        test::choose(editor, "EditFormType", "이벤트게시판");
        attach(editor, "add_filename2", "a.jpg");
        EXPECT_EQ(press(editor), notSent);
    });
    open(ShowSurveyForm);
    behindRow(list, goTo("연말 영업시간", list), [&](QWidget& editor) {
        attach(editor, "add_filename", "a.jpg");
        EXPECT_EQ(press(editor), notSent);
    });
    open(ShowRequiryMngForm);
    behind("BtnInsert", [&](QWidget& editor) {
        test::type(editor, "EditTitleText", "제목");
        test::find<QPlainTextEdit>(editor, "EditNoteText")->setPlainText("본문");
        attach(editor, "add_filename", "a.jpg");
        EXPECT_EQ(press(editor), notSent);
    });
    EXPECT_EQ(rows(), before);
}
