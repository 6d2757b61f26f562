/*
 * Checks whom a maker's notice reaches and how it looks when opened. The first test keeps changing
 * one notice and its addressees and counts it under three logins; the second shows a notice with
 * markup characters, blanks and pictures in the real window.
 */
#include "app/main_window.h"
#include "app/screens.h"
#include "common/dm.h"
#include "opens.h"
#include "subjects/launchers.h"
#include "support/captions.h"
#include "support/file_server.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QBuffer>
#include <QComboBox>
#include <QLineEdit>
#include <QTest>
#include <QTextBrowser>

namespace {

const QString franchise = "F11062000001", gangnam = "I24010200001", bundang = "I24010200003";

} // namespace

TEST(MakerNotices, ReachThoseWhomTheyAreMeantFor)
{
    const test::Login login("HEAD");
    // The changes add up, since each is applied to the same notice, so the order of the rows
    // matters. The addressees are replaced each time. For example, the fifth row admits everyone
    // in the franchise but excludes one store, leaving "OB"; the far end date later gives "OGB"
    // only because all_yn is still Y from the sixth row.
    const struct {
        const char *change, *addressees;
        QString readers; // Office, Gangnam, Bundang
    } cases[] = {
        {"all_yn = 'Y'", "", "OGB"},
        {"all_yn = 'N'", "", ""},
        {"all_yn = 'N'", "('1', null, 'F', 'N')", "O"},
        {"all_yn = 'N'", "('1', null, 'S', 'Y')", "GB"},
        {"all_yn = 'N'", "('1', null, 'A', 'Y'), ('2', 'I24010200001', null, 'N')", "OB"},
        {"all_yn = 'Y'", "('1', null, 'S', 'N'), ('2', 'I24010200001', null, 'Y')", "OG"},
        {"valid_use_yn = 'Y'", "", ""},
        {"valid_end = '2999-01-01'", "", "OGB"},
        {"use_yn = 'N'", "", ""},
        {"use_yn = 'Y', delete_yn = 'Y'", "", ""},
        {"delete_yn = 'N', vendor_idx = 'X'", "", ""},
        {"vendor_idx = '타른홀트코드', view_type = 'POS'", "", ""},
    };
    test::asMaker(
        R"(insert into directory.erp_notice (en_idx, vendor_idx, view_type, view_kind, use_yn, delete_yn,
                                                       valid_use_yn, valid_start, valid_end)
                     values ('X', '타른홀트코드', 'ALL', 'X', 'Y', 'N', 'N', '2001-01-01', '2001-01-02'))");
    for (const auto& [change, addressees, expected] : cases) {
        test::asMaker(QByteArray("delete from directory.erp_notice_list; update directory.erp_notice set ") +
                      change);
        // Rows for another franchise and for another notice are present in each round. They would
        // admit everybody if a condition on either key were missing.
        test::asMaker(R"(insert into directory.erp_notice_list
                (en_idx, franchise_idx, gubun, store_idx, fran_store_all_type, store_all_yn)
            values ('X', 'FX', '1', null, 'A', 'Y'), ('X', 'FX', '2', 'IX', 'A', 'Y'),
                   ('another', 'F11062000001', '1', null, 'A', 'Y'),
                   ('another', 'F11062000001', '2', 'I24010200001', 'A', 'Y'))");
        // An empty text means no addressees; it has to be skipped because "values ()" is not valid
        // SQL.
        if (*addressees)
            test::asMaker(QByteArray(R"(insert into directory.erp_notice_list
                    (en_idx, franchise_idx, gubun, store_idx, fran_store_all_type, store_all_yn)
                select 'X', 'F11062000001', * from (values )") +
                          addressees + ") v");
        QString readers;
        // An empty store stands for the head office. Letters are added in this order, which is why
        // the expected texts follow it too.
        for (const auto& [letter, store] : {std::pair('O', QString()), {'G', gangnam}, {'B', bundang}}) {
            test::become(store.isEmpty() ? LoginKind::HeadOffice : LoginKind::Store, franchise, store);
            if (CountValidNotices("X") == 1) readers += letter;
        }
        EXPECT_EQ(readers, expected) << change << addressees;
    }
    // After the last case the notice is for another kind of view, so asking for it directly must
    // open nothing.
    EXPECT_FALSE(opens([] { launch::ShowMakerNotice("X"); }));
}

TEST(MakerNotices, ReadAsTheyWereTypedAlsoWithAPictureMissing)
{
    test::Program program;
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    const test::FileServers files;
    QImage red(340, 30, QImage::Format_RGB32);
    red.fill(Qt::red);
    QBuffer png;
    red.save(&png, "PNG");
    test::writeFile(files.programFile("Notice/a.png"), png.data());
    // The tag and the signs < and & must appear as typed, and the carriage return and double blank
    // must survive. One picture does not exist on the server; the other is named with a backslash
    // but lies under a forward slash.
    test::asMaker(R"(update directory.erp_notice set title_txt = '<i>요금', note_txt = E'1 < 2 & 3\r  끝'
                     where en_idx = 'N24010200001';
                     insert into directory.erp_notice_add_file (en_idx, ftp_path_name1, ftp_path_name5)
                     values ('N24010200001', 'Notice\gone.png', 'Notice\a.png'))");
    EXPECT_TRUE(opens([] { launch::ShowMakerNotice("SMS"); },
                      [](QWidget& dialog) {
                          EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "title_txt"),
                                    QStringList({"<i>요금", "강남점 발신번호 확인 요청"}));
                          EXPECT_EQ(test::find<QComboBox>(dialog, "OptionViewKind")->count(), 5);
                          auto* page = test::find<QTextBrowser>(dialog, "WebBrowser1");
                          EXPECT_TRUE(page->toPlainText().trimmed().startsWith("<i>요금\n1 < 2 & 3\n  끝"))
                              << page->toPlainText().toStdString();
                          // Pictures may arrive after the text, so this polls until it holds or
                          // time runs out. The picture is 340 by 30, so it neither reaches column
                          // 600 nor gives more than 30 red lines unless enlarged; over 50 lines
                          // means a width above 566.
                          EXPECT_TRUE(QTest::qWaitFor([page] {
                              const QImage shown = page->grab().toImage();
                              int redLines = 0;
                              for (int y = 0; y < shown.height(); ++y)
                                  redLines += shown.pixelColor(600, y) == Qt::red;
                              return redLines > 50;
                          }));
                          test::picture(dialog, "notices");
                          // Choosing a kind narrows the list, and the title box has to follow to
                          // the notice that is left.
                          test::choose(dialog, "OptionViewKind", "점검");
                          EXPECT_EQ(test::find<QLineEdit>(dialog, "EditTitle")->text(), "정기 점검 안내");
                      }));
    window.close();
}
