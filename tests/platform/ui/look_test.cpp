#include <gtest/gtest.h>
#include <QLabel>
#include <QScrollArea>
#include <QSpinBox>
#include <QTest>
#include <QToolTip>
#include <QWheelEvent>

// A name with a picture in it would load the file.
TEST(Look, ANameInALabelIsNoHtml)
{
    const QString name = "<img src='/etc/hostname' width=900>R&D";
    QWidget window;
    auto* before = new QLabel(name, &window);
    auto* later = new QLabel(&window);
    window.show();
    later->setText(name);
    for (const QLabel* label : {before, later})
        EXPECT_LT(label->sizeHint().width(), 900);
}

TEST(Look, TheWheelMovesAFormAndNoNumberInIt)
{
    for (const int height : {100, 1000}) {
        QScrollArea form;
        auto* number = new QSpinBox;
        number->setMinimumHeight(500);
        form.setWidget(number);
        form.resize(200, height);
        form.show();
        number->setFocus();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&form));
        QWheelEvent wheel({5, 5}, number->mapToGlobal(QPointF(5, 5)), {}, {0, 120}, {}, {}, Qt::NoScrollPhase,
                          false);
        QCoreApplication::sendEvent(number, &wheel);
        EXPECT_EQ(number->value(), height == 100 ? 0 : 1);
    }
}

// A dark desktop hands on its own ground for tips, but not its letters.
TEST(Look, ATipIsLightOnEveryDesktop)
{
    const QPalette before = QToolTip::palette();
    QToolTip::setPalette(QPalette(Qt::black));
    QWidget window;
    window.show();
    QToolTip::showText({}, "재고", &window);
    int tips = 0;
    for (QWidget* widget : QApplication::topLevelWidgets())
        if (widget->inherits("QTipLabel") && widget->isVisible()) {
            ++tips;
            EXPECT_GT(widget->grab().toImage().pixelColor(3, 3).lightness(), 200);
        }
    EXPECT_EQ(tips, 1);
    QToolTip::setPalette(before);
}
