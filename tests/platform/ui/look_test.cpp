#include <gtest/gtest.h>
#include <QLabel>
#include <QTemporaryDir>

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
