#include "components/controls/GlowLabel.h"
#include "components/controls/RkImgButton.h"
#include "components/controls/RkImgTable.h"
#include "components/controls/RkImgTableEditCtr.h"
#include "components/controls/RkKeyPad.h"
#include "components/controls/RkOptionBox.h"
#include "components/controls/RkSetLevel.h"
#include "components/controls/Survey.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QLineEdit>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTest>

using Commands = TRkImgTableEditCtr;

TEST(ImageButton, WrapsItsCaptionByBytesOfTheKoreanCodePage)
{
    const std::pair<QString, QString> captions[] = {
        {"ABCDEFGHIJKLM", "ABCDEFGHIJKLM"},
        {"ABCDEFGHIJKLMN", "ABCDEFGHIJKLM\nN"},
        {"가나다라마바사아", "가나다라마바\n사아"}, // the 13th byte would split 사
    };
    for (const auto& [text, lines] : captions) {
        TRkImgButton key;
        key.SetTxt(text);
        EXPECT_EQ(key.Txt(), lines);
        key.SetTxt(key.Txt());
        EXPECT_EQ(key.Txt(), lines);
    }
}

TEST(ImageButton, ShowsItselfPressedUntilTheNextClick)
{
    TRkImgButton key;
    QPixmap up(10, 10), down(10, 10);
    up.fill(Qt::green);
    down.fill(Qt::red);
    key.SetImageUp(up);
    key.SetImageDown(down);
    const auto colour = [&] { return key.grab().toImage().pixelColor(20, 20); };
    QSignalSpy clicks(&key, &TRkImgButton::clicked);
    key.SetButtonUpState(false);
    EXPECT_EQ(colour(), Qt::red);
    QTest::mouseClick(&key, Qt::LeftButton);
    EXPECT_EQ(colour(), Qt::green);
    QTest::mousePress(&key, Qt::LeftButton);
    EXPECT_EQ(colour(), Qt::red);
    QTest::mouseRelease(&key, Qt::LeftButton, {}, QPoint(-5, 5));
    EXPECT_EQ(colour(), Qt::green);
    EXPECT_EQ(clicks.size(), 1);
}

TEST(ImageButton, TypesIntoTextsAndNumbers)
{
    const auto type = [](QWidget& edit, std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys) {
            TRkImgButton button;
            button.ButtonKeyPad = key;
            button.SendCharMessage(&edit);
            QCoreApplication::processEvents();
        }
    };
    QLineEdit text;
    type(text, {Qt::Key_1, Qt::Key_0, Qt::Key_7, Qt::Key_Backspace});
    EXPECT_EQ(text.text(), "10");
    type(text, {Qt::Key_Clear});
    EXPECT_EQ(text.text(), "");

    text.setText("7");
    text.setReadOnly(true);
    type(text, {Qt::Key_Clear, Qt::Key_1});
    EXPECT_EQ(text.text(), "7");

    QSpinBox number;
    number.setRange(1, 999);
    number.selectAll();
    type(number, {Qt::Key_4, Qt::Key_2, Qt::Key_5, Qt::Key_Backspace});
    EXPECT_EQ(number.text(), "42");
    type(number, {Qt::Key_Clear, Qt::Key_Backspace});
    EXPECT_EQ(number.text(), "1");
}

TEST(KeyPad, ReportsEveryKeyAndLeavesTheFocus)
{
    QWidget window;
    QLineEdit edit(&window);
    TRkKeyPad pad(&window);
    pad.SetButtonAttr2(TRkKeyPad::btnClear);
    window.show();
    edit.setFocus();
    QStringList heard;
    QObject::connect(&pad, &TRkKeyPad::OnButtonClick, [&](QChar key, bool command, const QString& name) {
        heard << (command ? name : QString(key));
    });
    for (const char* key : {"Key7", "Key0", "KeyCommand1", "KeyCommand2"})
        QTest::mouseClick(pad.findChild<QPushButton*>(key), Qt::LeftButton);
    pad.SetButtonAttr1(TRkKeyPad::btnBackSpace);
    QTest::mouseClick(pad.findChild<QPushButton*>("KeyCommand1"), Qt::LeftButton);
    EXPECT_EQ(heard, QStringList({"7", "0", "CLEAR", "CLEAR", "BACKSPACE"}));
    EXPECT_EQ(window.focusWidget(), &edit);
}

class Designer : public testing::Test {
  protected:
    Designer()
    {
        layer.resize(826, 706);
        layer.show();
    }
    TRkImgTableEdit* add(const QRect& bounds, int style = 1, bool selected = true)
    {
        auto* tile = new TRkImgTableEdit(&layer);
        tile->SetDesignStyle(style);
        tile->setGeometry(bounds);
        tile->SetUseHitTest(selected);
        tile->show();
        return tile;
    }
    static void drag(TRkImgTableEdit* tile, QPoint from, QPoint by)
    {
        QTest::mousePress(tile, Qt::LeftButton, {}, from);
        const QPoint target = tile->mapToGlobal(from) + by;
        QTest::mouseMove(tile, tile->mapFromGlobal(target));
        QTest::mouseRelease(tile, Qt::LeftButton, {}, tile->mapFromGlobal(target));
    }
    QWidget layer;
};

TEST_F(Designer, ASelectedTileIsMovedAndSizedWithTheMouse)
{
    struct Case {
        QPoint from, by;
        QRect after;
    };
    const QRect start(100, 100, 200, 100);
    for (const Case& each :
         {Case{{50, 50}, {30, -20}, {130, 80, 200, 100}}, Case{{2, 50}, {20, 20}, {120, 100, 180, 100}},
          Case{{2, 98}, {-20, 20}, {80, 100, 220, 120}}, Case{{198, 98}, {20, 20}, {100, 100, 220, 120}},
          Case{{50, 50}, {2, 0}, {102, 100, 200, 100}}, Case{{198, 50}, {3, 0}, {100, 100, 203, 100}},
          Case{{2, 2}, {150, 150}, {169, 134, 131, 66}}}) { // not below the smallest size
        TRkImgTableEdit* tile = add(start);
        QSignalSpy moves(tile, &TRkImgTableEdit::OnPanelMoved);
        drag(tile, each.from, each.by);
        EXPECT_EQ(tile->geometry(), each.after);
        ASSERT_FALSE(moves.isEmpty());
        EXPECT_EQ(moves.last()[0].toRect(), each.after);
        delete tile;
    }
}

TEST_F(Designer, APressSelectsBeforeItMoves)
{
    TRkImgTableEdit* tile = add({100, 100, 200, 100}, 1, false);
    drag(tile, {50, 50}, {30, 30});
    EXPECT_EQ(tile->pos(), QPoint(100, 100));
    QObject::connect(tile, &TRkImgTableEdit::OnMouseDown,
                     [=](Qt::MouseButton, Qt::KeyboardModifiers modifiers) {
                         tile->SetUseHitTest(modifiers == Qt::ControlModifier);
                     });
    QTest::keyClick(tile, Qt::Key_Space, Qt::ControlModifier);
    EXPECT_TRUE(tile->UseHitTest());
    QTest::keyClick(tile, Qt::Key_Right);
    QTest::keyClick(tile, Qt::Key_Down, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(tile->geometry(), QRect(101, 100, 200, 110));
}

TEST_F(Designer, ATileThatMustStayInsideComesBack)
{
    TRkImgTableEdit* tile = add({100, 100, 200, 100});
    tile->AutoPosCheck = true;
    tile->move(-30, 900);
    EXPECT_EQ(tile->pos(), QPoint(0, 706 - 50));
}

TEST_F(Designer, ATableInUseHasARedCaption)
{
    TRkImgTableEdit* tile = add({0, 0, 140, 100}, 1, false);
    const auto hasRed = [&] {
        const QImage image = tile->grab().toImage();
        for (int x = 0; x < image.width(); ++x)
            if (const QColor c = image.pixelColor(x, image.height() / 2); c.red() > 2 * c.green())
                return true;
        return false;
    };
    EXPECT_FALSE(hasRed());
    tile->SetUse(true);
    EXPECT_TRUE(hasRed());
}

TEST_F(Designer, StylesLimitTheSize)
{
    TRkImgTableEdit* tile = add({0, 0, 131, 66});
    tile->SetDesignStyle(2);
    EXPECT_EQ(tile->size(), QSize(131, 98));
    tile->SetDesignStyle(3);
    tile->resize(300, 300);
    EXPECT_EQ(tile->size(), QSize(60, 59));
}

TEST_F(Designer, CommandsArrangeTheSelectedTiles)
{
    using Layout = QList<QRect>;
    struct Case {
        void (*command)(QWidget*);
        Layout after;
    };
    const Layout before{
        {100, 10, 150, 70}, {300, 200, 200, 80}, {200, 400, 140, 90}}; // the second is the reference
    const Case cases[] = {
        {Commands::CommandLeftLayer, {{100, 10, 150, 70}, {100, 200, 200, 80}, {100, 400, 140, 90}}},
        {Commands::CommandRightLayer, {{350, 10, 150, 70}, {300, 200, 200, 80}, {360, 400, 140, 90}}},
        {Commands::CommandTopLayer, {{100, 10, 150, 70}, {300, 10, 200, 80}, {200, 10, 140, 90}}},
        {Commands::CommandBottomLayer, {{100, 420, 150, 70}, {300, 410, 200, 80}, {200, 400, 140, 90}}},
        {Commands::CommandSizeHLayer, {{100, 10, 200, 70}, {300, 200, 200, 80}, {200, 400, 200, 90}}},
        {Commands::CommandSizeVLayer, {{100, 10, 150, 80}, {300, 200, 200, 80}, {200, 400, 140, 80}}},
        {Commands::CommandSizeHVLayer, {{100, 10, 200, 80}, {300, 200, 200, 80}, {200, 400, 200, 80}}},
        {Commands::CommandStepVLayer, {{100, 10, 150, 70}, {300, 200, 200, 80}, {200, 400, 140, 90}}},
        // The gap is negative: the tiles overlap evenly.
        {Commands::CommandStepHLayer, {{100, 10, 150, 70}, {300, 200, 200, 80}, {205, 400, 140, 90}}},
    };
    QList<TRkImgTableEdit*> tiles;
    for (const QRect& bounds : before)
        tiles << add(bounds);
    tiles[1]->SetBoss(true);
    const auto layout = [&] {
        Layout bounds;
        for (const auto* tile : tiles)
            bounds << tile->geometry();
        return bounds;
    };
    for (const Case& each : cases) {
        for (int i = 0; i < 3; ++i) {
            tiles[i]->setGeometry(before[i]);
            tiles[i]->SetResultMode(TRkImgTableEdit::ibNormal);
        }
        each.command(&layer);
        EXPECT_EQ(layout(), each.after) << "command " << &each - cases;
        EXPECT_EQ(tiles[2]->ResultMode() == TRkImgTableEdit::ibUpdate,
                  each.command != Commands::CommandStepVLayer);
    }
    tiles[0]->SetUseHitTest(false);
    tiles[1]->SetUseHitTest(false);
    const Layout last = layout();
    for (const Case& each : cases)
        each.command(&layer);
    EXPECT_EQ(layout(), last); // one tile alone has nothing to line up with
}

TEST_F(Designer, OnlyTablesAreRestyledAndDeleted)
{
    TRkImgTableEdit* table = add({0, 0, 140, 100});
    TRkImgTableEdit* icon = add({200, 0, 60, 59}, 3);
    Commands::CommandTablesDesignChange(&layer, 2);
    Commands::CommandTablesColorChange(&layer, 7);
    EXPECT_EQ(table->DesignStyle(), 2);
    EXPECT_EQ(table->ColorStyle(), 7);
    EXPECT_EQ(icon->DesignStyle(), 3);
    EXPECT_EQ(icon->ColorStyle(), 1);
    EXPECT_EQ(Commands::CommandTablesDelete(&layer), 1);
    Commands::CommandTablesColorChange(&layer, 3);
    Commands::CommandLeftLayer(&layer);
    EXPECT_EQ(table->ResultMode(), TRkImgTableEdit::ibDelete);
    Commands::CommandAllUnSelect(&layer);
    EXPECT_EQ(Commands::GetSelectedCount(&layer), 0);
    Commands::CommandRemoveItems(&layer, 3);
    EXPECT_EQ(layer.findChildren<TRkImgTableEdit*>(), QList{table});
}

TEST_F(Designer, OneTableOrPictureCanBeCopied)
{
    QString message;
    EXPECT_FALSE(Commands::CommandTableCopy(&layer, message));
    EXPECT_EQ(message, "선택한 자료가 없습니다.");
    TRkImgTableEdit* icon = add({200, 0, 60, 59}, 3);
    EXPECT_FALSE(Commands::CommandTableCopy(&layer, message));
    EXPECT_EQ(message, "층아이콘은 삭제할수없습니다.");
    TRkImgTableEdit* picture = add({0, 0, 140, 100}, 4);
    EXPECT_FALSE(Commands::CommandTableCopy(&layer, message));
    EXPECT_EQ(message, "하나의 데이블을 선택후 시도해주십시오.");
    icon->InitTable();
    EXPECT_EQ(Commands::CommandTableCopy(&layer, message), picture);
    EXPECT_EQ(message, "");
    picture->SetResultMode(TRkImgTableEdit::ibDelete);
    EXPECT_FALSE(Commands::CommandTableCopy(&layer, message));
    EXPECT_EQ(message, "삭제한 오브젝은 복사할 수 없습니다.");
}

TEST(OptionBox, RadioBoxesOfAGroupExcludeEachOther)
{
    QWidget page;
    QList<TRkOptionBox*> boxes;
    for (const int group : {1, 1, 2, 0}) {
        auto* box = new TRkOptionBox(&page);
        box->KeyRadioGroup = group;
        box->SetKeyRadioType(group > 0);
        box->SetKeySetCheck(group != 1);
        boxes << box;
    }
    const auto ticks = [&] {
        QList<bool> on;
        for (const auto* box : boxes)
            on << box->KeySetCheck();
        return on;
    };
    for (const int clicked : {0, 1, 1, 3})
        QTest::mouseClick(boxes[clicked], Qt::LeftButton);
    EXPECT_EQ(ticks(), QList<bool>({false, true, true, false}));
}

TEST(SetLevel, OnlyTheUserMarksAChange)
{
    TRkSetLevel row;
    row.SetLevelAuth(true);
    EXPECT_FALSE(row.DataChangeCheck);
    row.findChild<QCheckBox*>("LevelSecu")->click();
    EXPECT_TRUE(row.DataChangeCheck);
    EXPECT_TRUE(row.LevelAuth() && row.LevelSecu());
}

TEST(GlowLabel, HasAHaloWhileEnabled)
{
    TGlowLabel label("가");
    label.SetGlowColor(Qt::magenta);
    const auto glows = [&] {
        const QImage image = label.grab().toImage();
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                if (image.pixelColor(x, y) == Qt::magenta) return true;
        return false;
    };
    EXPECT_TRUE(glows());
    label.setEnabled(false);
    EXPECT_FALSE(glows());
}

TEST(Survey, AnswersWithTheCodesOfTheChosenItems)
{
    using Answer = std::optional<QStringList>;
    struct Case {
        TSurvey::TSurveyViewType view;
        QStringList stored;
        Answer answer;
    };
    for (const Case& each :
         {Case{TSurvey::svRadio, {"", "", ""}, {}}, Case{TSurvey::svRadio, {"", "12", ""}, {{"12"}}},
          Case{TSurvey::svCheckBox, {"", "", ""}, {}},
          Case{TSurvey::svCheckBox, {"11", "", "13"}, {{"11", "13"}}},
          Case{TSurvey::svDrop, {"", "", ""}, {}}, Case{TSurvey::svDrop, {"", "", "13"}, {{"13"}}}}) {
        TSurvey question(each.view);
        for (int i = 0; i < 3; ++i)
            question.Item_Add(QString::number(11 + i), "보기", each.stored[i]);
        EXPECT_EQ(question.Return_Result(), each.answer);
    }
    TSurvey memo(TSurvey::svEdit);
    EXPECT_EQ(memo.Return_Result(), QStringList(""));
    memo.Item_Add("11", "", "좋아요, 또 \"만나요\"");
    EXPECT_EQ(memo.Return_Result(), QStringList("좋아요, 또 \"만나요\""));
}

TEST(Survey, IsAnsweredOnlyWhileItMayBe)
{
    TSurvey question(TSurvey::svRadio);
    question.Item_Add("11", "예", "11");
    question.Item_Add("12", "아니오", "11");
    question.SetEditAble(false);
    auto* no = question.findChild<QAbstractButton*>("Answer12");
    EXPECT_NE(no->palette().color(QPalette::WindowText), QApplication::palette().color(QPalette::WindowText));
    QTest::mouseClick(no, Qt::LeftButton);
    EXPECT_EQ(question.Return_Result(), QStringList("11"));
    question.SetEditAble(true);
    QTest::mouseClick(no, Qt::LeftButton);
    EXPECT_EQ(question.Return_Result(), QStringList("12"));
}

TEST(Survey, GrowsWithLongTexts)
{
    TSurvey question(TSurvey::svRadio);
    question.SetQuestionSubject("질문\r\n ");
    question.Item_Add("11", "예", {});
    const int low = question.heightForWidth(400);
    question.Item_Add("12", QString("아주 긴 보기 ").repeated(30), {});
    EXPECT_GT(question.heightForWidth(400), low + 4 * question.fontMetrics().height());
}

TEST(Survey, KeepsItsAnswerWhenTheWheelPasses)
{
    TSurvey question(TSurvey::svDrop);
    question.Item_Add("11", "오전", "11");
    question.Item_Add("12", "오후", "11");
    question.show();
    auto* list = question.findChild<QComboBox*>();
    const QPointF at(5, 5);
    QWheelEvent wheel(at, list->mapToGlobal(at), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(list, &wheel);
    EXPECT_EQ(question.Return_Result(), QStringList("11"));
}
