#include "boards.h"

#include "components/controls/Survey.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "support/narrowing.h"

#include <QAbstractButton>
#include <QFile>
#include <QLabel>
#include <QScrollArea>
#include <QScrollBar>
#include <QTest>

class Surveys : public Boards {
  protected:
    static constexpr auto list = "bsSkinDBGrid1", second = "bsSkinDBGrid2";
    static constexpr auto yearEnd = "연말 영업시간";

    void inSurvey(const QString& title, const Act& act) { behindRow(list, goTo(title, list), act); }
    static void enter(QWidget& editor, const char* button, const char* box, const QString& text,
                      const char* kind = nullptr)
    {
        test::inDialog([&] { test::click(editor, button); },
                       [&](QWidget& dialog) {
                           test::type(dialog, box, text);
                           if (kind) test::click(dialog, kind);
                           test::click(dialog, "BtnOK");
                       });
    }
    // "새 설문" asks three stores for a word, and for one or more of 가, 나 and 다.
    void enterSurvey()
    {
        open(ShowSurveyForm);
        behind(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditSITitle", "새 설문");
            enter(editor, "BtnMasterInsert", "EditTitle", "한마디", "EditType3");
            enter(editor, "BtnDetailInsert", "EditNote", "글");
            enter(editor, "BtnMasterInsert", "EditTitle", "여럿", "EditType2");
            for (const char* item : {"가", "나", "다"})
                enter(editor, "BtnDetailInsert", "EditNote", item);
            for (const char* store : {"강남역점", "강남점", "분당점"})
                test::doubleClick(editor, "bsSkinDBGrid3", test::lineOf(editor, store, "bsSkinDBGrid3"));
            press(editor); // and confirm who is notified
        });
        goTo("새 설문", list);
    }
    // 강남점 does, with these words and every choice.
    void answer(const QString& words)
    {
        open(ShowSurveyForm, "STORE1");
        inSurvey("새 설문", [&](QWidget& form) {
            answerAll(form);
            form.findChild<QPlainTextEdit*>()->setPlainText(words);
            EXPECT_EQ(press(form), "");
        });
    }
    static void openForColleague()
    {
        tenant().exec("call copy_survey_to_work('colleague', :survey, :user)",
                      {{"survey", ask("select survey_idx from erp_survey where si_title = '연말 영업시간'")},
                       {"user", GetLoginUserIdx()}});
    }
    // Every choice in turn: the last of a single choice, all of several.
    static void answerAll(QWidget& form)
    {
        for (const TSurvey* panel : form.findChildren<TSurvey*>())
            for (QAbstractButton* choice : panel->findChildren<QAbstractButton*>())
                choice->click();
    }
    static QString lines(QWidget& dialog, const char* name)
    {
        const grid::Model& model = test::gridOf(dialog, name).model();
        QStringList all;
        for (int line = 0; line < model.rowCount(); ++line) {
            QStringList cells;
            for (int column = 0; column < model.columnCount(); ++column)
                cells += model.text(line, column);
            all += cells.join(',');
        }
        return all.join('|');
    }
    static constexpr auto rivalAnswers = R"(
        update erp_survey set answer_count = 1, editable_yn = 'N' where si_title = '연말 영업시간';
        update erp_survey_store set ss_done = 'Y' from erp_survey
        where survey_idx = ss_survey_idx and si_title = '연말 영업시간' and ss_store_idx = 'I24010200001')";
    static QString answers()
    {
        return ask(R"(select concat(answer_count, ' ', count(*) filter (where ss_done = 'Y'))
                        from erp_survey join erp_survey_store on survey_idx = ss_survey_idx
                        where si_title = '연말 영업시간' group by survey_idx)");
    }
};

TEST_F(Surveys, NeedATitleQuestionsAndTheirAnswers)
{
    open(ShowSurveyForm);
    behind(Tool::New, [&](QWidget& editor) {
        EXPECT_TRUE(QTest::qWaitForWindowActive(&editor));
        EXPECT_EQ(editor.focusWidget(), test::find(editor, "EditSITitle"));
        EXPECT_EQ(press(editor), "제목을 입력해주십시오.");
        test::type(editor, "EditSITitle", "새 설문");
        EXPECT_EQ(press(editor), "질문 문항이 존재하지 않습니다.");
        EXPECT_EQ(messages.texts.first(), "푸쉬 알림은 전체 (으)로 선택하셨습니다.\n확인해주십시오.");
        enter(editor, "BtnMasterInsert", "EditTitle", "");
        EXPECT_EQ(messages.last(), "질문을 입력해주십시오.");
        enter(editor, "BtnMasterInsert", "EditTitle", "의견");
        EXPECT_EQ(press(editor, "BtnMasterDelete"), "최소 1개의 질문 문항을 가지고 있어야 합니다.");
        enter(editor, "BtnDetailInsert", "EditNote", "");
        EXPECT_EQ(messages.last(), "답변이 입력되지 않아 등록을 취소합니다.");
        EXPECT_EQ(press(editor), "답변 항목이 존재하지 않습니다.");
    });
}

TEST_F(Surveys, ANewOneThatNoStoreWouldSeeIsAskedAbout)
{
    open(ShowSurveyForm);
    behind(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditSITitle", "새 설문");
        enter(editor, "BtnMasterInsert", "EditTitle", "한마디", "EditType3");
        enter(editor, "BtnDetailInsert", "EditNote", "글");
        messages.answers = {1, 2};
        EXPECT_TRUE(press(editor).startsWith("선택한 매장이 없어"));
        EXPECT_TRUE(editor.isVisible());
        test::choose(editor, "EditStoreUser", "고객");
        EXPECT_TRUE(press(editor).startsWith("푸쉬 알림은"));
    });
}

TEST_F(Surveys, AFreeQuestionHasOneAnswer)
{
    open(ShowSurveyForm);
    behind(Tool::New, [&](QWidget& editor) {
        enter(editor, "BtnMasterInsert", "EditTitle", "의견");
        enter(editor, "BtnMasterUpdate", "EditTitle", "한마디", "EditType3");
        enter(editor, "BtnDetailInsert", "EditNote", "글");
        EXPECT_EQ(press(editor, "BtnDetailInsert"), "답변 항목을 추가 할 수 없습니다.");
        EXPECT_EQ(press(editor, "BtnDetailDelete"), "최소 1개의 답변 문항을 가지고 있어야 합니다.");
        EXPECT_EQ(lines(editor, list), "1,한마디,1,직접입력");
    });
}

TEST_F(Surveys, QuestionsAndAnswersAreNumberedAsTheyAreMoved)
{
    openForColleague();
    open(ShowSurveyForm);
    behind(Tool::New, [&](QWidget& editor) {
        enter(editor, "BtnMasterInsert", "EditTitle", "버릴 것");
        enter(editor, "BtnMasterInsert", "EditTitle", "몇", "EditType2");
        enter(editor, "BtnMasterUpdate", "EditTitle", "여럿"); // of the same kind
        for (const char* item : {"나", "다", "가"})
            enter(editor, "BtnDetailInsert", "EditNote", item);
        test::click(editor, "BtnDetailUp");
        test::click(editor, "BtnDetailUp");
        EXPECT_EQ(lines(editor, second), "1,가|2,나|3,다");
        test::click(editor, "BtnDetailDown");
        EXPECT_EQ(lines(editor, second), "1,나|2,가|3,다");
        enter(editor, "BtnMasterInsert", "EditTitle", "의견");
        test::click(editor, "BtnMasterUp");
        test::clickCell(editor, list, 0, "M_TITLE");
        messages.answers = {2};
        test::click(editor, "BtnMasterDelete");
        EXPECT_EQ(test::gridOf(editor, list).lineCount(), 3) << "it was declined";
        test::click(editor, "BtnMasterDelete");
        EXPECT_EQ(lines(editor, list), "1,의견,0,단일선택|2,여럿,3,복수선택");
    });
}

TEST_F(Surveys, AskTheTickedStoresWhateverIsListed)
{
    openForColleague();
    open(ShowSurveyForm);
    inSurvey(yearEnd, [&](QWidget& editor) {
        test::click(editor, "BtnAllUnSelect");
        test::choose(editor, "OptionBrand", "누리봄밥상");
        test::click(editor, "BtnAllSelect");
        for (const int store : {3, 0, 0}) // the last one is ticked again
            test::doubleClick(editor, "bsSkinDBGrid3", store);
        test::type(editor, "OptionStoreName", "\n");
        EXPECT_TRUE(editor.isVisible());
        test::choose(editor, "OptionBrand", "달보드레분식");
        EXPECT_FALSE(test::column(editor, "bsSkinDBGrid3", "SS_SELECTED_TEXT").contains("선택"));
        test::click(editor, "BtnAllUnSelect"); // the others stay
        test::choose(editor, "OptionBrand", "전체");
        test::choose(editor, "OptionSelect", "선택");
        EXPECT_EQ(test::column(editor, "bsSkinDBGrid3", "STORE_NM").join('|'), "강남역점|강남점|분당점");
        test::picture(editor, "survey-editor");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(second, "STORE_NM"), "강남역점|강남점|분당점");
    EXPECT_EQ(ask("select string_agg(distinct groupidx, ' ') from erp_survey_store_temp"), "colleague");
}

TEST_F(Surveys, ANewOneIsOpenAndLeavesTheOthers)
{
    const auto others = [] { // their choices and answers
        return ask(R"(
            select concat_ws(' ', (select count(*) from survey_item where survey_idx = any (keys)),
                                  (select count(*) from survey_answer where ss_survey_idx = any (keys)))
            from (select array_agg(survey_idx) as keys from erp_survey where si_title <> '새 설문') other)");
    };
    const QString before = others();
    enterSurvey();
    EXPECT_EQ(others(), before);
    EXPECT_EQ(
        ask(
            R"(select concat_ws(' ', us_name, si_use_yn, si_done, si_store_or_user, push_store_or_user, answer_count,
                                        question_count, si_item_count, editable_yn)
                       from erp_survey join directory.erp_user on us_idx = si_user_idx where si_title = '새 설문')"),
        "김하늘 Y N 1 3 0 3 2 Y");
    behind("BtnDetail",
           [](QWidget& matrix) { EXPECT_EQ(lines(matrix, "AdvStringGrid1"), ""); }); // no answers yet
}

TEST_F(Surveys, AStoreAnswersAllQuestionsBeforeItReadsTheResults)
{
    enterSurvey();
    open(ShowSurveyForm, "STORE1");
    goTo("새 설문", list);
    EXPECT_EQ(press(*screen, "BtnReply"), "설문을 먼저 작성해 주십시오.");
    inSurvey("새 설문", [&](QWidget& form) {
        QStringList questions;
        for (const auto* label : test::find(form, "ScrollBox")->findChildren<QLabel*>())
            questions += label->text();
        EXPECT_EQ(questions.join(' '), "질문 1) 한마디 질문 2) 여럿");
        EXPECT_EQ(press(form), "미답변 항목이 있습니다.");
        answerAll(form);
        QTest::keyClick(test::find(form, "ScrollBox")->findChild<QAbstractButton*>(), Qt::Key_Return);
        QTest::keyClick(&form, Qt::Key_Escape);
        EXPECT_TRUE(form.isVisible());
        form.findChild<QPlainTextEdit*>()->setPlainText("1 < 2, 그리고  '%'");
        test::picture(form, "survey-form");
        EXPECT_EQ(press(form), "");
    });
    test::choose(*screen, "OptionWriteYn", "작성");
    inSurvey("새 설문", [&](QWidget& form) {
        EXPECT_EQ(form.findChild<QPlainTextEdit*>()->toPlainText(), "1 < 2, 그리고  '%'");
        EXPECT_TRUE(form.findChild<QPlainTextEdit*>()->isReadOnly());
        EXPECT_FALSE(test::find(form, "BtnOK")->isEnabled());
    });
    EXPECT_EQ(buttons(*screen), "통계");
    EXPECT_EQ(line(*screen, list, 0), "매장|새 설문|3|1|2|사용|진행|작성|김하늘");
    behind("BtnReply", [](QWidget& statistics) { EXPECT_EQ(buttons(statistics), "확인|닫기"); });
}

TEST_F(Surveys, HeadOfficeReadsTheAnswersOfAStoreAndOfAll)
{
    enterSurvey();
    answer("1 < 2, 그리고  '%'");
    open(ShowSurveyForm);
    goTo("새 설문", list);
    test::doubleClick(*screen, second, 0);
    EXPECT_EQ(messages.last(), "설문이 미작성되었습니다");
    behindRow(second, 1, [](QWidget& matrix) {
        EXPECT_EQ(lines(matrix, "AdvStringGrid1"),
                  "강남점,1 < 2, 그리고  '%',1,1,1|합   계,,1,1,1|응답율,,100.00%,100.00%,100.00%");
    });
    behind("BtnReply", [](QWidget& statistics) {
        EXPECT_EQ(test::find<QLineEdit>(statistics, "EditTitle")->text(), "새 설문");
        EXPECT_EQ(lines(statistics, "DBAdvGrid1"), "2,여럿,1,가,1,33.3%|,,2,나,1,33.3%|,,3,다,1,33.3%");
    });
    inSurvey("새 설문", [&](QWidget& editor) {
        EXPECT_EQ(press(editor), "설문조사 이미 자료가 입력되어 수정할 수 없습니다.");
    });
    tenant().exec("delete from erp_survey_store"); // a colleague
    test::doubleClick(*screen, second, 0);
    EXPECT_EQ(messages.last(), "해당 설문이 존재하지 않습니다.");
}

TEST_F(Surveys, TheEditorChangesItsOwnCopyAndAsksBeforeItIsDropped)
{
    openForColleague();
    const auto copy = [] {
        return ask(
            R"(select concat((select string_agg(concat(m_title, m_item_count), '|' order by m_seq) from erp_survey_item_master_temp where groupidx = 'colleague'),
                                      (select string_agg(concat(d_note, d_seq), '|' order by d_note) from erp_survey_item_detail_temp where groupidx = 'colleague'),
                                      (select string_agg(ss_selected::text, '' order by ss_store_idx) from erp_survey_store_temp where groupidx = 'colleague')))");
    };
    const QString before = copy();
    test::asMaker("update directory.ecm_brand set brand_use = 'N' where brand_nm = '달보드레분식'");
    open(ShowSurveyForm);
    inSurvey(yearEnd, [&](QWidget& editor) {
        EXPECT_FALSE(test::column(editor, "bsSkinDBGrid3", "STORE_NM").contains("홍대점"));
        enter(editor, "BtnMasterUpdate", "EditTitle", "물음");
        EXPECT_EQ(lines(editor, list).section('|', 0, 0), "1,물음,3,단일선택");
        enter(editor, "BtnMasterUpdate", "EditTitle", "물음", "EditType3");
        EXPECT_EQ(press(editor), "답변 항목이 한 개가 존재해야 합니다.");
        test::click(editor, "BtnAllUnSelect");
        test::doubleClick(editor, "bsSkinDBGrid3", 0);
        enter(editor, "BtnDetailUpdate", "EditNote", "아주 좋음");
        EXPECT_EQ(lines(editor, second), "1,아주 좋음|2,보통|3,나쁨");
        messages.answers = {2};
        for (const char* left : {"1,아주 좋음|2,보통|3,나쁨", "1,보통|2,나쁨"}) { // declined first
            test::click(editor, "BtnDetailDelete");
            EXPECT_EQ(lines(editor, second), left);
        }
        test::click(editor, "BtnMasterDelete");
        EXPECT_EQ(copy(), before);
        test::clickCell(editor, list, 1, "M_TITLE");
        messages.texts.clear();
        editor.close();
        EXPECT_EQ(messages.texts.join('|'), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
    });
}

TEST_F(Surveys, AnAnswerOrAColleagueThatComesFirstStopsTheEditor)
{
    open(ShowSurveyForm);
    inSurvey(yearEnd, [&](QWidget& editor) {
        tenant().exec("update erp_survey set si_done = 'Y' where si_title = '연말 영업시간'");
        EXPECT_EQ(press(editor), "수정작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
    });
    inSurvey(yearEnd, [&](QWidget& editor) {
        const test::Rival rival(login.database, rivalAnswers);
        EXPECT_EQ(press(editor), "설문조사 이미 자료가 입력되어 수정할 수 없습니다.");
    });
    EXPECT_EQ(answers(), "1 1");
}

TEST_F(Surveys, AStoreAnswersOnceAndOnlyWhatIsStillAsked)
{
    tenant().script(R"(
        update erp_survey set si_franchise_idx = 'F1' where si_title = '신메뉴 만족도';
        delete from erp_survey_store using erp_survey
        where survey_idx = ss_survey_idx and si_title = '포장 용기 선호도' and ss_store_idx = 'I24010200001')");
    open(ShowSurveyForm, "STORE1");
    test::choose(*screen, "OptionWriteYn", "전체");
    EXPECT_EQ(column(list, "SI_TITLE"), yearEnd); // not another chain's, nor one for others
    EXPECT_EQ(column(second, "STORE_NM"), "강남점");
    inSurvey(yearEnd, [&](QWidget& form) {
        answerAll(form);
        for (const char* closed : {"si_done = 'Y'", "si_done = 'N', si_use_yn = 'N'"}) {
            tenant().exec(QByteArray("update erp_survey set ") + closed);
            EXPECT_EQ(press(form), "설문이 존재하지 않습니다.") << closed;
        }
        tenant().exec("update erp_survey set si_use_yn = 'Y'");
    });
    const QByteArray edits = "update erp_survey set si_title = si_title; update erp_survey_item_";
    for (const QByteArray& meanwhile :
         {edits + "detail set d_note = d_note || '?'", edits + "master set m_title = m_title || '?'",
          edits + "master set m_select_type = 2 where m_select_type = 1", QByteArray(rivalAnswers)})
        inSurvey(yearEnd, [&](QWidget& form) {
            answerAll(form);
            const test::Rival rival(login.database, meanwhile);
            EXPECT_EQ(press(form), "설문이 존재하지 않습니다.");
        });
    EXPECT_EQ(answers(), "1 1");

    for (const auto& [change, refusal] : {std::pair("si_done = 'Y'", "설문이 마감되었습니다."),
                                          {"si_use_yn = 'N'", "해당 설문이 유효하지 않습니다."}}) {
        tenant().exec(QByteArray("update erp_survey set ") + change);
        expectNoDialog([&] { test::doubleClick(*screen, list, 0); });
        EXPECT_EQ(messages.last(), refusal);
    }
}

TEST_F(Surveys, ALimitedUserAsksAndReadsOwnStoresWhileRatesCountAll)
{
    addMembersOfOthers();
    open(ShowSurveyForm, "HEADSTORE");
    const int line = goTo(yearEnd, list), asked = test::cell(*screen, list, line, "QUESTION_COUNT").toInt();
    const auto questions = [] {
        return ask(
            R"(select string_agg(concat(m_seq, m_title, m_select_type, m_item_count, d_seq, d_note), '|' order by m_seq, d_seq)
                        from erp_survey_item_master join erp_survey_item_detail on d_sim_idx = sim_idx
                        join erp_survey using (survey_idx) where si_title = '연말 영업시간')");
    };
    const QString before = questions();
    EXPECT_EQ(column(second, "STORE_NM"), "강남역점|분당점|홍대점");
    inSurvey(yearEnd, [&](QWidget& editor) {
        test::click(editor, "BtnAllUnSelect");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(test::cell(*screen, list, line, "QUESTION_COUNT").toInt(), asked - 3);
    EXPECT_EQ(questions(), before);

    goTo("포장 용기 선호도", list);
    behind("BtnDetail", [](QWidget& matrix) {
        EXPECT_EQ(test::column(matrix, "AdvStringGrid1", "STORE_NM").mid(0, 2).join('|'), "강남역점|분당점");
        EXPECT_TRUE(lines(matrix, "AdvStringGrid1").endsWith("합   계,1,1,1|응답율,33.33%,33.33%,33.33%"));
    });
    EXPECT_EQ(lines(*screen, second), "매장,강남역점,작성|매장,분당점,작성|고객,권민아,작성");
    behindRow(second, 2, [](QWidget& matrix) {
        EXPECT_EQ(lines(matrix, "AdvStringGrid1"), "권민아,,,1|합   계,0,0,1|응답율,0.00%,0.00%,100.00%");
    });
    behind("BtnReply", [](QWidget& statistics) {
        EXPECT_EQ(test::column(statistics, "DBAdvGrid1", "ANSWER_RATE").join('|'), "50.0%|50.0%|25.0%");
    });
}

TEST_F(Surveys, ResultsGoToWorkbooks)
{
    open(ShowSurveyForm);
    goTo("신메뉴 만족도", list);
    const auto exported = [&](const char* button, const QString& name) {
        const QString file =
            workFolder("Report") + '/' + name + QDate::currentDate().toString("_(yyyy-MM-dd)") + ".xlsx";
        QFile::remove(file);
        behind(button, [&](QWidget& dialog) {
            test::picture(dialog, button);
            test::click(dialog, "BtnExcel");
        });
        return office::readWorkbook(file).first().rows;
    };
    const auto matrix = exported("BtnDetail", "설문조사_상세보기");
    EXPECT_EQ(matrix.value(0).value(1), "신메뉴 만족도");
    EXPECT_EQ(matrix.value(2).value(4), "2) 보완할 점을 모두 고르십시오.");
    EXPECT_EQ(matrix.last().join('|'), "응답율|33.33|33.33|33.33|33.33|33.33|33.33|0");
    const auto statistics = exported("BtnReply", "설문조사");
    EXPECT_EQ(statistics.value(2).join('|'), "1|새 메뉴의 반응은 어떻습니까?|1|좋음|1|16.6666666666667%");
    EXPECT_EQ(statistics.last().join('|'), "||4|조리시간|0|0%"); // also what nobody chose
}

TEST_F(Surveys, AreNarrowedByEachFilter)
{
    tenant().exec("update erp_survey set si_use_yn = 'N' where si_title = '연말 영업시간'");
    open(ShowSurveyForm);
    test::choose(*screen, "OptionWriteYn", "작성");
    goTo("신메뉴 만족도", list);
    EXPECT_EQ(column(second, "STORE_NM"), "강남역점|수원시청점|홍대점");
    test::type(*screen, "OptionStoreName", "수원\n");
    EXPECT_EQ(column(second, "STORE_NM"), "수원시청점");
    test::choose(*screen, "OptionUseYn", "전체");
    test::choose(*screen, "OptionDoneYn", "전체");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"OptionUseYn", "미사용", "SI_TITLE", {yearEnd}},
                           {"OptionDoneYn", "완료", "SI_TITLE", {"여름 유니폼"}},
                           {"OptionStoreUser", "매장", "SI_TITLE", {"신메뉴 만족도", yearEnd, "여름 유니폼"}},
                           {"OptionTitle", "유니", "SI_TITLE", {"여름 유니폼"}}});
}

TEST_F(Surveys, KeepTheirPictureAndWhoIsInCharge)
{
    test::FileServers files;
    open(ShowSurveyForm);
    inSurvey(yearEnd, [&](QWidget& editor) {
        test::type(editor, "EditSITitle", "year");
        test::choose(editor, "EditUser", "용인물류센터");
        attach(editor, "add_filename", "a.jpg");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(test::readFile(files.programFile(
                  ask("select add_fullfilename from erp_survey where add_filename = 'a.jpg'"))),
              "content");
    EXPECT_EQ(test::cell(*screen, list, goTo("year", list), "US_NAME"), "용인물류센터");
}

TEST_F(Surveys, FortyQuestionsScroll)
{
    tenant().script(R"(
        insert into erp_survey_item_master
        select n, survey_idx, n, '질문', 1, 1 from erp_survey, generate_series(4, 40) n where si_title = '연말 영업시간';
        insert into erp_survey_item_detail select n, n, 1, '예' from generate_series(4, 40) n)");
    open(ShowSurveyForm, "STORE1");
    inSurvey(yearEnd, [](QWidget& form) {
        EXPECT_LE(form.height(), 700);
        EXPECT_GT(test::find<QScrollArea>(form, "ScrollBox")->verticalScrollBar()->maximum(), 1000);
    });
}
