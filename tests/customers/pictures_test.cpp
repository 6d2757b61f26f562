#include "screen/forms/form.h"
#include "send_window.h"
#include "support/file_server.h"

using namespace test;

namespace {

// A user who sends pictures.
struct Photographer : SendWindow {
    explicit Photographer(const QString& id = "HEAD") : SendWindow(id)
    {
        QImage image(40, 30, QImage::Format_RGB32);
        image.fill(Qt::darkGreen);
        EXPECT_TRUE(image.save(photo, "JPG"));
        choose(window, "cbMsg", "MMS");
        click(window, "ckadvertismms");
        type(window, "EdSubject", "사진");
    }
    // What the user is told last, or nothing.
    QString upload(const QString& title)
    {
        messages.texts.clear();
        behind(window, "bsSkinButton10", [&](QWidget& dialog) {
            type(dialog, "EditImgSubject", title);
            type(dialog, "EditImgNote", "사진");
            choose(dialog, "EditImgPublicYn", "비공개");
            dialog.findChild<Form*>()->chooseFile("file", photo);
            picture(dialog, "upload");
            click(dialog, "BtnOK");
        });
        return messages.last();
    }
    // The picture that was uploaded last.
    void take() const
    {
        const QWidget& library = *find(window, "P_MMS");
        ASSERT_TRUE(QTest::qWaitFor([&] { return find(library, "vFrm0")->isEnabled(); }));
        click(library, "vFrm0");
    }

    QTemporaryDir folder;
    const QString photo = folder.filePath("새 메뉴 #1.JPG");
};

// The picture server of the installation.
struct PictureFolder : FileServers {
    PictureFolder()
    {
        const FileServer access = this->access();
        for (const auto& [name, value] :
             QList<std::pair<QString, QString>>{{"URL", access.webAddress},
                                                {"FTP", access.host},
                                                {"PORT", QString::number(access.port)},
                                                {"DIR", access.folder},
                                                {"USER", access.user},
                                                {"PWD", access.password}})
            tenant().exec(
                "insert into local_option_list (option_type, option_cd, option_nm, option_nm1) values "
                "('MMSHOST', :name, :name, :value)",
                {{"name", "MMSIMG" + name}, {"value", value}});
    }
};

} // namespace

TEST(Pictures, GoWithTheMessageInTheirOrder)
{
    Photographer user;
    const PictureFolder server;
    click(user.window, "SlotButton3");
    EXPECT_EQ(user.messages.last(), "1번부터 이미지를 설정하시기 바랍니다.");
    user.upload("신메뉴");
    user.take();
    user.upload("둘째");
    click(user.window, "SlotButton2");
    user.take();
    click(user.window, "SlotButton3");
    user.take();
    click(user.window, "btn_MmsImgDel");
    picture(user.window, "mms");
    user.add("01000000001");
    EXPECT_EQ(user.send("보세요", "EdMsg2"), report(1, 1));
    EXPECT_EQ(readFile(ask("select file_path1 from message.mms_msg")), readFile(user.photo));
    EXPECT_EQ(ask(R"(select string_agg(concat_ws(' ', mms_subject, mms_hit), '|' order by mms_subject)
                     from message.mms_msg
                     join directory.msg_mms_contents on concat(file_path, '/', file_name) in (file_path1, file_path2)
                     where file_cnt = 2 and file_cnt_real = 2)"),
              "둘째 1|신메뉴 1");
}

TEST(Pictures, AreStoredWithTheirFileOrNotAtAll)
{
    Photographer user;
    PictureFolder server;
    server.stop();
    EXPECT_EQ(user.upload("신메뉴"), "등록작업에 실패하였습니다.");
    EXPECT_EQ(ask("select count(*) from directory.msg_mms_contents where mms_subject = '신메뉴'"), "0");
}

TEST(Pictures, StayOnThisComputerWithoutAPictureServer)
{
    Photographer user("STORE2");
    EXPECT_EQ(user.upload("신메뉴"), "");
    EXPECT_EQ(ask("select mms_content, mms_thema, use_yn, public_yn from directory.msg_mms_contents where "
                  "mms_subject = '신메뉴'"),
              "사진,저장문구,Y,N");
    user.take();

    tenant().exec("insert into local_option_list (option_type, option_cd, option_nm, option_nm1) values "
                  "('MMSHOST', 'MMSIMGFTP', 'MMSIMGFTP', 'localhost')"); // but no port
    EXPECT_EQ(user.upload("둘째"), "등록작업에 실패하였습니다.");
}

TEST(Credits, OfLongMessagesAndPicturesComeBackAsWhatTheyWere)
{
    Photographer user;
    EXPECT_EQ(user.credits(), "0 500 100 30");
    user.upload("신메뉴");
    for (const char* text : {"보세요", "그림 없이"}) { // which stays an MMS
        if (text == QString("보세요")) user.take();
        user.add("01000000001");
        EXPECT_EQ(user.send(text, "EdMsg2"), report(1, 1));
    }
    EXPECT_EQ(ask("select string_agg(file_cnt_real::text, ' ' order by file_cnt_real) from message.mms_msg"),
              "0 1");
    choose(user.window, "cbMsg", "LMS");
    user.add("01000000001");
    EXPECT_EQ(user.send(QString(1001, u'가')), report(1, 1)); // in two parts
    EXPECT_EQ(user.credits(), "0 500 98 28");
    choose(user.window, "cbMsg", "MMS");
    user.cancel("btnCancelReserve");
    EXPECT_EQ(user.credits(), "0 500 98 30");
    choose(user.window, "cbMsg", "LMS");
    user.cancel("btnLmsCancelReserve");
    EXPECT_EQ(user.credits(), "0 500 100 30");
}
