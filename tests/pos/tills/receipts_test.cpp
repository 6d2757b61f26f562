#include "pos/tills/receipt_forms.h"
#include "tills.h"

#include <QAbstractButton>
#include <QPlainTextEdit>
#include <QRegularExpression>
#include <QTabWidget>

// The three sheets of 강남점, and the footer of its receipts.
class Receipts : public Tills {
  protected:
    Receipts()
    {
        ask("insert into ss_etc_option (store_idx, title, posno, note) values (:owner, 'BADAK', '001', '2')");
        before_ = ask(ofOthers_);
    }
    ~Receipts() override
    {
        EXPECT_EQ(ask(ofOthers_), before_);
        EXPECT_EQ(ask("select note from ss_etc_option where store_idx = :owner and title = 'BADAK'"), "2")
            << "an option beside the footer";
    }

    static void turnTo(const Screen& screen, int page)
    {
        find<QTabWidget>(screen, "PageControl1")->setCurrentIndex(page);
    }
    static QString savedFooter()
    {
        return ask("select note from ss_etc_option where store_idx = :owner and title = 'YSMSG'");
    }
    static constexpr int firstSheet = 0, lastSheet = 2, footer = 3;

  private:
    const QByteArray ofOthers_ =
        "select t::text from ss_print_useoption t where store_idx <> :owner union all "
        "select t::text from ss_etc_option t where store_idx <> :owner order by 1";
    QString before_;
};

TEST_F(Receipts, BoxesAreWrittenAtOnce)
{
    ask("update ss_print_useoption set no1 = 'y', no26 = 'N' where store_idx = :owner");
    Screen& screen = open(ShowPrintOptionForm);
    EXPECT_FALSE(find<QAbstractButton>(screen, "Check100")->isChecked());
    for (const char* box : {"BtnPrintAll1", "Check107"}) // all, then one less
        click(screen, box);
    picture(screen, "receipt");
    EXPECT_EQ(
        ask("select no1, no8, no26 from ss_print_useoption where store_idx = :owner and maintitle = '1'"),
        "Y,N,N");
    turnTo(screen, lastSheet);
    click(screen, "Check1006");
    picture(screen, "kitchen");
    EXPECT_EQ(ask("select maintitle from ss_print_fontoption where store_idx = :owner and no7 = 'Y'"), "3");
}

TEST_F(Receipts, TheSampleFollowsEachBox)
{
    Screen& screen = open(ShowPrintOptionForm);
    const auto sample = [&] { return find<QLabel>(screen, "Preview")->pixmap().toImage(); };
    const auto number = [&] { // beside the one in the queue, and as large
        const QImage paper = sample();
        return paper.copy(paper.width() / 2, 0, paper.width() / 2, paper.height());
    };
    const QImage small = number();
    click(screen, "Check200");
    EXPECT_NE(number(), small);
    turnTo(screen, lastSheet);
    for (QAbstractButton* box : find<QTabWidget>(screen, "PageControl1")
                                    ->currentWidget()
                                    ->findChildren<QAbstractButton*>(QRegularExpression("^Check")))
        for (int turn = 0; turn < 2; ++turn) {
            const QImage before = sample();
            box->click();
            EXPECT_NE(sample(), before) << qPrintable(box->objectName());
        }
}

TEST_F(Receipts, ATitleIsWrittenForItsSheetWhenItWasTyped)
{
    Screen& screen = open(ShowPrintOptionForm);
    ask("update ss_print_useoption set title = 'new' where store_idx = :owner"); // a colleague
    click(screen, "BtnSaveTitle");
    EXPECT_EQ(ask("select distinct title from ss_print_useoption where store_idx = :owner"), "new");
    turnTo(screen, footer);
    turnTo(screen, firstSheet);
    EXPECT_EQ(find<QLineEdit>(screen, "EditTitle1")->text(), "new");
    type(screen, "EditTitle1", "typed");
    click(screen, "BtnSaveTitle");
    EXPECT_EQ(ask("select title from ss_print_useoption where store_idx = :owner order by maintitle"),
              "typed|new|new");
}

TEST_F(Receipts, ATypedTitleOutlastsALookAtAnotherPage)
{
    Screen& screen = open(ShowPrintOptionForm);
    type(screen, "EditTitle1", "typed");
    turnTo(screen, footer);
    ask("update ss_print_useoption set title = 'new' where store_idx = :owner"); // a colleague
    turnTo(screen, firstSheet);
    messages.answers = {2};
    EXPECT_FALSE(screen.close());
    EXPECT_EQ(find<QLineEdit>(screen, "EditTitle1")->text(), "typed");
    click(screen, "BtnSaveTitle");
}

TEST_F(Receipts, TheFooterKeepsItsLinesBlanksAndQuotes)
{
    Screen& screen = open(ShowPrintOptionForm);
    turnTo(screen, footer);
    const QString typed = " 감사, \"또\"\n\n오세요";
    auto* edit = find<QPlainTextEdit>(screen, "EditFooter");
    edit->setPlainText(typed);
    click(screen, "BtnSaveFooter");
    EXPECT_TRUE(find(screen, "Sample")->isVisible());
    picture(screen, "footer");
    EXPECT_EQ(savedFooter(), "\" 감사, \"\"또\"\"\",,오세요");
    turnTo(screen, firstSheet);
    turnTo(screen, footer);
    EXPECT_EQ(edit->toPlainText(), typed);
    edit->clear();
    click(screen, "BtnSaveFooter");
    EXPECT_EQ(savedFooter(), "");
}

TEST_F(Receipts, ATypedFooterOutlastsAPageThatCannotBeRead)
{
    Screen& screen = open(ShowPrintOptionForm);
    turnTo(screen, footer);
    find<QPlainTextEdit>(screen, "EditFooter")->setPlainText("감사합니다");
    login.keepChanges();
    test::asMaker("alter table ss_print_useoption rename to away");
    turnTo(screen, firstSheet);
    test::asMaker("alter table away rename to ss_print_useoption");
    turnTo(screen, footer);
    click(screen, "BtnSaveFooter");
    EXPECT_EQ(savedFooter(), "감사합니다");
}

// The tills know the switches by their numbers.
TEST(ReceiptForms, HaveASwitchForEachLine)
{
    QStringList forms;
    for (const receipt::Sheet& sheet : receipt::sheets()) {
        QMap<int, const receipt::Line*> lines;
        for (const receipt::Line& line : sheet.lines)
            lines[line.columns[receipt::Printed]] = &line;
        ASSERT_EQ(lines.size(), sheet.lines.size()) << qPrintable(sheet.name);
        EXPECT_EQ(lines.lastKey(), sheet.lines.size()) << qPrintable(sheet.name);
        QStringList labels;
        int last[] = {0, 0, 0};
        for (const receipt::Line* line : std::as_const(lines)) {
            labels += line->label;
            for (const receipt::Switch kind : {receipt::Large, receipt::Shaded}) {
                const int number = line->columns[kind]; // below 0 it is that of the line before
                last[kind] += number > 0;
                EXPECT_EQ(std::abs(number), number ? last[kind] : 0) << qPrintable(line->label);
            }
        }
        forms += labels.join(' ');
    }
    EXPECT_EQ(forms,
              QStringList({"대기번호 영수증번호 상호 사업자번호 전화번호 대표자 주소 매출일자 시간 라인1 "
                           "항목 라인2 상품내용 라인3 순매출 봉사료 부가세 총매출 라인4 계산담당자 라인5 "
                           "승인내용 라인6 하단문구 바코드 주문자",
                           "타이틀 테이블번호 주문번호 객수 주문담당자 라인1 항목 라인2 내용 라인3 추가내용 "
                           "라인4 순매출 봉사료 부가세 총매출 라인5 매출일자",
                           "타이틀 테이블번호 주문번호 주문자 객수 라인1 항목 라인2 내용 라인3 주문시간"}));
}
