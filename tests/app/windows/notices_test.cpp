#include "app/main_window.h"
#include "app/screens.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "platform/secret.h"
#include "subjects/launchers.h"
#include "support/captions.h"
#include "support/file_server.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QBuffer>
#include <QComboBox>
#include <QDialog>
#include <QDir>
#include <QPlainTextEdit>
#include <QStandardPaths>
#include <QTest>
#include <QTextBrowser>

namespace {

const QString franchise = "F11062000001", gangnam = "I24010200001", bundang = "I24010200003",
              hongdae = "I24010200006";

// Whether the call opened a dialog.
bool opens(
    const std::function<void()>& call, const std::function<void(QWidget&)>& look = [](QWidget&) {})
{
    bool opened = false;
    const QPointer<QTimer> waiting = test::whenDialogOpens([&](QWidget& dialog) {
        opened = true;
        look(dialog);
        dialog.close();
    });
    call();
    delete waiting;
    return opened;
}

} // namespace

TEST(MakerNotices, ReachThoseWhomTheyAreMeantFor)
{
    const test::Login login("HEAD");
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
        test::asMaker(R"(insert into directory.erp_notice_list
                (en_idx, franchise_idx, gubun, store_idx, fran_store_all_type, store_all_yn)
            values ('X', 'FX', '1', null, 'A', 'Y'), ('X', 'FX', '2', 'IX', 'A', 'Y'),
                   ('another', 'F11062000001', '1', null, 'A', 'Y'),
                   ('another', 'F11062000001', '2', 'I24010200001', 'A', 'Y'))");
        if (*addressees)
            test::asMaker(QByteArray(R"(insert into directory.erp_notice_list
                    (en_idx, franchise_idx, gubun, store_idx, fran_store_all_type, store_all_yn)
                select 'X', 'F11062000001', * from (values )") +
                          addressees + ") v");
        QString readers;
        for (const auto& [letter, store] : {std::pair('O', QString()), {'G', gangnam}, {'B', bundang}}) {
            test::become(store.isEmpty() ? LoginKind::HeadOffice : LoginKind::Store, franchise, store);
            if (CountValidNotices("X") == 1) readers += letter;
        }
        EXPECT_EQ(readers, expected) << change << addressees;
    }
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
                          EXPECT_TRUE(QTest::qWaitFor([page] {
                              const QImage shown = page->grab().toImage();
                              int redLines = 0;
                              for (int y = 0; y < shown.height(); ++y)
                                  redLines += shown.pixelColor(600, y) == Qt::red;
                              return redLines > 50;
                          }));
                          test::picture(dialog, "notices");
                          test::choose(dialog, "OptionViewKind", "점검");
                          EXPECT_EQ(test::find<QLineEdit>(dialog, "EditTitle")->text(), "정기 점검 안내");
                      }));
    window.close();
}

TEST(Consents, ArePresentedAndCountedUntilTheyAreGiven)
{
    const test::Login login("STORE1");
    const auto record = [](const QString& party) {
        return tenant().value(R"(select string_agg(concat(g_fsv, data_info, check_count), ' ')
                                 from directory.erp_store_consent_list where fsv_idx = :party)",
                              {{"party", party}});
    };
    const auto present = [] { launch::ShowPendingConsent(nullptr, "CALLBACK"); };
    test::asMaker(R"(
        insert into directory.erp_store_consent_list (consent_idx, g_fsv, fsv_idx, data_info, check_count)
        values ('I24010225001', 'S', 'another', 'N', 5);
        insert into directory.erp_store_consent (consent_idx, consent_code, g_franchise, g_store, is_popup, use_yn)
        values ('another', 'another', 'Y', 'Y', 'Y', 'Y'), ('old', 'CALLBACK', 'Y', 'Y', 'Y', 'N'))");
    {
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
    EXPECT_EQ(record(gangnam) + record("another"), "SN1SN5");

    test::become(LoginKind::Store, franchise, hongdae);
    EXPECT_FALSE(opens(present));
    EXPECT_EQ(tenant().value("select directory.present_consent('I24010225001', 'S', 'I24010200006')"), "f");
    EXPECT_EQ(record(hongdae), "SY0");

    test::asMaker("update directory.erp_store_consent set g_store = 'N', is_popup = 'N'");
    test::become(LoginKind::Store, franchise, bundang);
    EXPECT_EQ(GetPendingConsents("CALLBACK", true).state, "");
    test::become(LoginKind::HeadOffice, franchise);
    EXPECT_FALSE(opens(present));
    EXPECT_EQ(record(franchise), "FN0");
    EXPECT_THROW(tenant().query("select directory.present_consent('I24010225001', 'S', 'stranger')"),
                 db::Error);
}

TEST(Consents, TheAttachmentIsOfferedAPlaceAmongDownloads)
{
    test::Program program;
    const QByteArray home = qgetenv("HOME");
    qputenv("HOME", QFile::encodeName(program.folder.filePath("home")));
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    const test::FileServers files;
    test::writeFile(files.programFile("TarnERP/ErpConsent/AddFileI24010225001_발신번호 동의서.pdf"), "form");
    test::asMaker("update directory.erp_store_consent set (g_franchise, g_store, g_vendor, is_popup) = ('N', "
                  "'Y', null, 'N')");
    opens([] { ShowConsentRegister(nullptr, "I24010225001"); },
          [](QWidget& dialog) {
              for (const char* chosen :
                   {"EditFranchise2", "EditStore1", "EditVendor2", "EditUseYn1", "EditPopup2"})
                  EXPECT_TRUE(test::find<QAbstractButton>(dialog, chosen)->isChecked()) << chosen;
              test::whenDialogOpens([](QWidget& chooser) { static_cast<QDialog&>(chooser).accept(); });
              test::click(dialog, "BtnFile");
          });
    const QString downloads = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
    EXPECT_EQ(test::readFile(downloads + "/발신번호 동의서.pdf"), "form");
    qputenv("HOME", home);
    window.close();
}

class Forgotten : public testing::Test {
  protected:
    QString search(LoginSearch mode, const QString& business, const QString& resident)
    {
        opens([&] { ShowLoginSearch(nullptr, mode); },
              [&](QWidget& dialog) {
                  test::type(dialog, "EditBizNo", business);
                  test::type(dialog, "EditJuminNo", resident);
                  test::click(dialog, "BtnOK");
                  test::picture(dialog, "search");
              });
        return program.messages.last().section("[ ", -1).section(" ]", 0, 0);
    }
    test::Program program;
};

TEST_F(Forgotten, IdsAreFoundByBothNumbers)
{
    const QString nobody = "사업자번호 또는 주민번호를 확인해주십시오.";
    const struct {
        QString business, resident, answer;
    } cases[] = {
        {"999-88-00101", "991301-1000001", "LOST1"}, {"9998800001", "9913011000003", "LOST3"},
        {"9998800001", "9913011000001", nobody},     {"9998800103", "9913011000001", nobody},
        {"9998800002", "9913011000003", nobody}, // the number of another franchise
        {"' or true --", "' or true --", nobody},    {"9998800101", "-", nobody},
        {"", "1", "사업자번호를 확인해주십시오."},   {"1", "", "주민번호를 확인해주십시오."},
    };
    for (const auto& [business, resident, answer] : cases)
        EXPECT_EQ(search(LoginSearch::Id, business, resident), answer) << business.toStdString();
    program.database.owner()->script(R"(
        update directory.ecm_store_info set biz_no = '9998800001';
        update directory.erp_user set us_jumin_no = '991301-1000001' where us_code in ('LOST3', 'CENTER1', 'CONSIGN1'))");
    EXPECT_EQ(search(LoginSearch::Id, "9998800001", "9913011000001"), "CENTER1,CONSIGN1,LOST1,LOST3");
    EXPECT_TRUE(AuthenticateUser("LOST1", "demo"));
    EXPECT_THROW(program.database.session()->query("select directory.reset_passwords('1', '1')"), db::Error);
}

TEST_F(Forgotten, ANewPasswordReplacesTheOldOneAndMustBeChanged)
{
    const QString answer = search(LoginSearch::Password, "9998800101", "9913011000001");
    ASSERT_TRUE(answer.startsWith("LOST1 : ")) << answer.toStdString();
    const QString password = answer.mid(8);
    EXPECT_FALSE(AuthenticateUser("LOST1", "demo"));
    EXPECT_TRUE(AuthenticateUser("LOST2", "demo"));
    EXPECT_NE(search(LoginSearch::Password, "9998800101", "9913011000002").mid(8), password);

    TfmMain window;
    ASSERT_TRUE(window.start({"LOST1", password.toLower()}));
    TByteLogin::instance().LogPassSave = true;
    test::whenDialogOpens([&](QWidget& dialog) {
        for (const QString& chosen : {password, QString("mine")}) {
            test::type(dialog, "EditPassNew", chosen);
            test::type(dialog, "EditPassConfirm", chosen);
            test::click(dialog, "BtnOK");
        }
    });
    QMetaObject::invokeMethod(test::find<QTimer>(window, "CheckMessageTimer"), "timeout");
    EXPECT_TRUE(AuthenticateUser("LOST1", "mine"));
    EXPECT_EQ(unprotect(TDM::instance().IniInfo.ReadString("SETUP", "DAREVODU_PASSWORD")), "mine");

    window.DoLogonLogoff();
    TByteLogin::instance().LogPassSave = false; // as in a program just started
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "Password_Edit")->text(), "mine");
        test::click(dialog, "CancelButton");
    });
    window.DoLogonLogoff();
    window.close();
}

TEST(Settings, AFileThatCannotBeReadDoesNotOpenTheDemo)
{
    test::Program program;
    TDM::instance().DirectoryServer = {};
    const QString file = program.folder.filePath("ServerConfig.Ini");
    ASSERT_TRUE(QFile::remove(file) && QDir().mkdir(file)); // rights would not stop root
    EXPECT_FALSE(PrepareNameServerSession());
    EXPECT_EQ(program.messages.last(), "설정 파일을 읽을 수 없습니다.\n" + file);
}
