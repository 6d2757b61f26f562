#include "platform/print/preview.h"
#include "platform/print/printers.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QPushButton>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>

using namespace printing;

namespace {

Document pages(int count)
{
    Document document;
    document.title = "시험";
    for (int page = 1; page <= count; ++page)
        document.addPage().text({20, 20, 100, 0}, QString::number(page));
    return document;
}

struct PrintPreview : testing::Test {
    Preview preview{"미리보기"};
    PageView& view = preview.view();
    test::Messages messages;

    PrintPreview() { test::activate(preview); }
    QPushButton& button(const char* name) { return *test::find<QPushButton>(preview, name); }
};

} // namespace

TEST_F(PrintPreview, TurnsPagesWithButtonsAndKeys)
{
    EXPECT_FALSE(button("BtnPrint").isEnabled());
    preview.setDocument(pages(3));
    EXPECT_FALSE(button("BtnPrePage").isEnabled());
    button("BtnNextPage").click();
    EXPECT_EQ(view.page(), 1);
    QTest::keyClick(&view, Qt::Key_PageDown);
    EXPECT_EQ(view.page(), 2);
    EXPECT_FALSE(button("BtnNextPage").isEnabled());
    QTest::keyClick(&view, Qt::Key_PageDown);
    EXPECT_EQ(view.page(), 2);
    QTest::keyClick(&view, Qt::Key_Home);
    EXPECT_EQ(view.page(), 0);
}

TEST_F(PrintPreview, ScrollsAHighPageBeforeItTurns)
{
    preview.setDocument(pages(3));
    button("BtnSizeWidth").click();
    EXPECT_EQ(view.horizontalScrollBar()->maximum(), 0);
    QTest::keyClick(&view, Qt::Key_PageDown);
    EXPECT_EQ(view.page(), 0);
    EXPECT_GT(view.verticalScrollBar()->value(), 0);
    button("BtnSizeFit").click();
    EXPECT_EQ(view.verticalScrollBar()->maximum(), 0);
    QTest::keyClick(&view, Qt::Key_Plus);
    EXPECT_GT(view.verticalScrollBar()->maximum(), 0);
}

TEST_F(PrintPreview, StaysOpenWithoutAPrinter)
{
    const QTemporaryDir folder;
    preview.setDocument(pages(1));
    divertJobs(folder.path(), {});
    button("BtnPrint").click();
    EXPECT_EQ(messages.texts, QStringList{"프린터가 없습니다."});
    EXPECT_TRUE(preview.isVisible());
}

TEST_F(PrintPreview, PrintsAtTheSizeOfThePaperAndCloses)
{
    const QTemporaryDir folder;
    preview.setDocument(pages(1));
    divertJobs(folder.path(), {"사무실"});
    QTest::keyClick(&preview, Qt::Key_P, Qt::ControlModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !preview.isVisible(); }));
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList{"시험 1.pdf"});

    // The printer draws at the size of the paper, whatever its resolution.
    QProcess reader;
    reader.start("pdftotext", {"-bbox", folder.filePath("시험 1.pdf"), "-"});
    ASSERT_TRUE(reader.waitForFinished());
    const QString boxes = QString::fromUtf8(reader.readAllStandardOutput());
    EXPECT_TRUE(boxes.contains("xMin=\"56.69")) << qPrintable(boxes); // 20 mm, in points
}

TEST_F(PrintPreview, SavesAPdfWhereTheUserWants)
{
    const QTemporaryDir folder;
    preview.setDocument(pages(2));
    for (const QString& name : {folder.filePath("명세서"), folder.filePath("none/명세서")}) {
        test::whenDialogOpens([&](QWidget& dialog) {
            test::find<QLineEdit>(dialog, "fileNameEdit")->setText(name);
            dynamic_cast<QDialog&>(dialog).accept();
            if (dialog.isVisible()) dynamic_cast<QDialog&>(dialog).reject();
        });
        button("BtnPdf").click();
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList{"명세서.pdf"});
    EXPECT_TRUE(preview.isVisible());
}
