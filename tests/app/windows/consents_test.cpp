/*
 * Checks which consent papers are put before a login, how often that is counted and how a paper's
 * attachment is saved. The Consents tests log in as STORE1, alter papers or login, call present,
 * and then look at whether a dialog opened and at what record reads from the table. The last test
 * needs files and a folder for downloads, so it runs a whole program with a file server.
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
#include <QAbstractButton>
#include <QPlainTextEdit>
#include <QStandardPaths>

namespace {

const QString franchise = "F11062000001", gangnam = "I24010200001", bundang = "I24010200003",
              hongdae = "I24010200006";

// The one for reply numbers, which 홍대점 alone has given.
class Consents : public testing::Test {
  protected:
    // Gives kind, consent and count of one party, a store or a franchise alike: "S,N,1" is a store
    // that has not consented and was shown the paper once.
    static QString record(const QString& party)
    {
        return ask("select g_fsv, data_info, check_count from directory.erp_store_consent_list where fsv_idx "
                   "= :party",
                   {{"party", party}});
    }
    static void present() { launch::ShowPendingConsent(nullptr, "CALLBACK"); }

    const test::Login login{"STORE1"};
};

} // namespace

TEST_F(Consents, ArePresentedAndCountedUntilTheyAreGiven)
{
    // Adds what must not interfere: another party's count of 5 for the same paper, a paper with
    // another code, and a disused one with the same code.
    test::asMaker(R"(
        insert into directory.erp_store_consent_list (consent_idx, g_fsv, fsv_idx, data_info, check_count)
        values ('I24010225001', 'S', 'another', 'N', 5);
        insert into directory.erp_store_consent (consent_idx, consent_code, g_franchise, g_store, is_popup, use_yn)
        values ('another', 'another', 'Y', 'Y', 'Y', 'Y'), ('old', 'CALLBACK', 'Y', 'Y', 'Y', 'N'))");
    {
        // Lives only within this block, so it is gone before the counts are read. With the same
        // presentation made from its side too, the store's count must still be 1.
        const test::Rival rival(login.database,
                                "select directory.present_consent('I24010225001', 'S', 'I24010200001')");
        EXPECT_TRUE(opens(present, [](QWidget& dialog) {
            EXPECT_TRUE(test::captioned(dialog).startsWith(
                "코드 CALLBACK|구분 문자 발송|제목 발신번호 사전 등록 동의서|"));
            const auto* text = test::find<QPlainTextEdit>(dialog, "EditText");
            EXPECT_TRUE(text->toPlainText().startsWith("문자는 미리 등록한") && text->isReadOnly());
            for (const char* chosen :
                 {"EditFranchise1", "EditStore1", "EditVendor2", "EditUseYn1", "EditPopup1"})
                EXPECT_TRUE(test::find<QAbstractButton>(dialog, chosen)->isChecked()) << chosen;
            test::picture(dialog, "consent");
        }));
    }
    EXPECT_EQ(record(gangnam) + '|' + record("another"), "S,N,1|S,N,5");

    // This store has already consented: nothing opens, a direct call answers false, and the count
    // stays 0.
    test::become(LoginKind::Store, franchise, hongdae);
    EXPECT_FALSE(opens(present));
    EXPECT_EQ(ask("select directory.present_consent('I24010225001', 'S', 'I24010200006')"), "f");
    EXPECT_EQ(record(hongdae), "S,Y,0");
}

TEST_F(Consents, AreAskedOnlyOfThoseWhomTheyConcern)
{
    // Two separate reasons not to ask: stores are no longer concerned, and the paper no longer
    // pops up for the franchise either.
    test::asMaker("update directory.erp_store_consent set g_store = 'N', is_popup = 'N'");
    test::become(LoginKind::Store, franchise, bundang);
    EXPECT_EQ(GetPendingConsents("CALLBACK", true).state, "");
    test::become(LoginKind::HeadOffice, franchise);
    EXPECT_FALSE(opens(present));
    // The franchise has a row, but its count stays 0 because nothing was shown.
    EXPECT_EQ(record(franchise), "F,N,0");
    EXPECT_THROW(tenant().query("select directory.present_consent('I24010225001', 'S', 'stranger')"),
                 db::Error);
}

TEST(ConsentForm, OffersItsAttachmentAPlaceAmongDownloads)
{
    test::Program program;
    const QByteArray home = qgetenv("HOME");
    // On Unix the download folder is derived from HOME, so this keeps the test out of the real
    // one. The variable belongs to the process and is put back at the end, after the path has been
    // worked out.
    qputenv("HOME", QFile::encodeName(program.folder.filePath("home")));
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    const test::FileServers files;
    // On the server the name carries a prefix with the paper's number, "AddFileI24010225001_"; the
    // saved copy must have only what follows it.
    test::writeFile(files.programFile("TarnERP/ErpConsent/AddFileI24010225001_발신번호 동의서.pdf"), "form");
    test::asMaker("update directory.erp_store_consent set (g_franchise, g_store, g_vendor, is_popup) = ('N', "
                  "'Y', null, 'N')");
    opens([] { ShowConsentRegister(nullptr, "I24010225001"); },
          [](QWidget& dialog) {
              // The null for vendors counts as a no: like the N values, it selects the button
              // ending in 2.
              for (const char* chosen :
                   {"EditFranchise2", "EditStore1", "EditVendor2", "EditUseYn1", "EditPopup2"})
                  EXPECT_TRUE(test::find<QAbstractButton>(dialog, chosen)->isChecked()) << chosen;
              // Accepts the place the chooser proposes, so the folder and name checked below are
              // the program's own suggestion.
              test::whenDialogOpens([](QWidget& chooser) { static_cast<QDialog&>(chooser).accept(); });
              test::click(dialog, "BtnFile");
          });
    const QString downloads = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
    EXPECT_EQ(test::readFile(downloads + "/발신번호 동의서.pdf"), "form");
    qputenv("HOME", home);
    window.close();
}
