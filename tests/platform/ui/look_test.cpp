#include <gtest/gtest.h>
#include <QLabel>
#include <QScrollArea>
#include <QSpinBox>
#include <QTest>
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
