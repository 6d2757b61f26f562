#include "support/file_server.h"
#include "windows.h"

#include <QAction>
#include <QBuffer>
#include <QImage>
#include <QLabel>
#include <QTest>

namespace {

class Files : public Company {
  protected:
    QString fileWith(const QString& name, const QByteArray& content) const
    {
        test::writeFile(folder.filePath(name), content);
        return folder.filePath(name);
    }
    static QByteArray png(Qt::GlobalColor colour)
    {
        QImage image(40, 30, QImage::Format_RGB32);
        image.fill(colour);
        QBuffer bytes;
        image.save(&bytes, "PNG");
        return bytes.data();
    }
    test::FileServers servers;

  private:
    QTemporaryDir folder;
};

// What the tills and kiosks show. Another brand has a background for its kiosks.
class Images : public Files {
  protected:
    Images()
    {
        tenant().exec("insert into erp_brand_img_mng (img_idx, brand_idx, img_types, img_note) "
                      "values ('X', 'B24010200002', '5', '남의 바탕')");
        open(ShowBrandLogoManagerForm);
    }
    // Returns what the user is told at the end, behind the transfer's own.
    QString add(const char* kind)
    {
        test::choose(*screen, "OptionSelect", kind);
        QString told;
        inEditor(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditImgNote", "대기");
            formOf(editor).chooseFile("img_filename", fileWith("Idle.jpg", png(Qt::red)));
            told = press("BtnOK", &editor).section('|', -1);
        });
        return told;
    }
    // 강남점 adds one of its own to that of head office.
    void addAtStore()
    {
        tenant().script(R"(
            insert into erp_brand_img_mng (img_idx, brand_idx, img_types, img_note) values ('HQ', 'B24010200001', '6', '본사 것');
            insert into ss_image_logo (store_idx, img_idx, img_types, img_note, img_filename, img_use_yn)
            values ('I24010200001', 'HQ', 6, '본사 것', 'IDLE.JPG', 'Y'))");
        become("STORE1");
        open(ShowBrandLogoManagerForm);
        EXPECT_EQ(add(idle), "");
    }
    static constexpr auto idle = "키오스크_대기"; // of which there is none yet
};

// What customers see of a store between their orders.
class Ads : public Files {
  protected:
    void openOf(const char* store)
    {
        become(store);
        open(ShowAdvUploadForm);
    }
    QString save(const QString& name, const QByteArray& content)
    {
        formOf(*screen).chooseFile("picture", fileWith(name, content));
        return press("BtnSave");
    }
    QByteArray file() const // of the ad of STORE2
    {
        return test::readFile(servers.programFile(
            ask("select add_fullfilename from erp_adv_board where store_idx = 'I24010200002'")));
    }
};

} // namespace

TEST_F(Images, OneOfSeveralIsDeleted)
{
    test::choose(*screen, "OptionSelect", "포스_듀얼");
    goTo("누리봄밥상 개점 행사");
    EXPECT_EQ(refusalOf(Tool::Delete), "삭제하시겠습니까?");
    EXPECT_EQ(
        ask("select string_agg(img_note, '|' order by img_idx) from erp_brand_img_mng where img_types = 3"),
        "누리봄밥상 계절 메뉴|달보드레분식 계절 메뉴|달보드레분식 개점 행사");
}

TEST_F(Images, WhatStoresShowIsDeletedAfterAWarning)
{
    test::choose(*screen, "OptionSelect", "포스_듀얼");
    goTo("누리봄밥상 계절 메뉴");
    EXPECT_TRUE(refusalOf(Tool::Delete).startsWith("삭제하여도 매장에서는 계속 표시됩니다."));
}

TEST_F(Images, NeedADescriptionAndAFile)
{
    test::choose(*screen, "OptionSelect", idle);
    inEditor(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditImgNote", "대기");
        expectRequired(editor, "BtnOK", {{"EditImgNote", "설명을 확인해주십시오."}});
        EXPECT_EQ(press("BtnOK", &editor), "이미지를 확인해주십시오.");
        test::picture(editor, "image");
    });
}

TEST_F(Images, OneStaysOfEachKindThatNeedsIt)
{
    EXPECT_EQ(add("키오스크_바탕"), "");
    for (const char* kind : {"키오스크_바탕", "키오스크_로고", "포스_로그인"}) {
        test::choose(*screen, "OptionSelect", kind);
        EXPECT_EQ(refusalOf(Tool::New), "한개 이상을 등록할 수 없습니다.");
        EXPECT_EQ(refusalOf(Tool::Delete), "최소 한개는 존재하여야 합니다.");
    }
}

TEST_F(Images, OutliveANewDescriptionAndReachTheTills)
{
    add(idle);
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditImgNote", "새 설명");
        test::click(editor, "BtnOK");
    });
    tick(*screen, "BtnSendMsg", {"강남점"});
    EXPECT_TRUE(said().contains("매장에 적용하시겠습니까?"));
    const QString name =
        ask("select string_agg(img_fullname, '') from ss_image_logo where img_note = '새 설명'");
    EXPECT_EQ(name.mid(12), "-B24010200001-Idle.jpg");
    EXPECT_EQ(test::readFile(servers.tillFile("IMAGE/" + name)), png(Qt::red));
    test::inDialog([&] { test::doubleClick(*screen, first, 0); },
                   [](QWidget& history) {
                       EXPECT_EQ(test::gridOf(history).lineCount(), 1);
                       EXPECT_EQ(test::captioned(history, first, 0),
                                 QDate::currentDate().toString("매장명 강남점|일자 yyyy-MM-dd|파일명 ") +
                                     "IDLE.JPG|타입 키오스크_대기|다운여부 미적용|개점여부 개점");
                   });
}

TEST_F(Images, HistoriesHideTheStoresOfOthers)
{
    add(idle);
    tick(*screen, "BtnSendMsg", {"강남점", "분당점"});
    become("HEADSTORE"); // who has 분당점
    open(ShowBrandLogoManagerForm);
    test::choose(*screen, "OptionSelect", "키오스크_대기");
    goTo("대기");
    test::inDialog(
        [&] { test::click(*screen, "btnSendHistory"); },
        [](QWidget& history) { EXPECT_EQ(test::column(history, first, "STORE_NM"), QStringList("분당점")); });
}

TEST_F(Images, AStoreAddsItsOwnForItsTills)
{
    addAtStore();
    EXPECT_FALSE(test::find(*screen, "BtnSendMsg")->isVisibleTo(screen));
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("img_note"), "대기");
    EXPECT_EQ(test::captioned(*screen, first, goTo("본사 것")),
              "사용여부 사용|설명 본사 것|파일 및 경로 IDLE.JPG");
    EXPECT_EQ(ask("select string_agg(concat(img_types, base_folder, send_yn, download_yn), ' ') from "
                  "ss_image_logo where img_note = '대기'"),
              "6CFNN");
}

TEST_F(Images, AStoreDeletesItsOwnButTheLastOne)
{
    addAtStore();
    goTo("본사 것");
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제 권한이 없습니다.");
    tenant().exec("insert into ss_image_logo (store_idx, img_idx, img_note) "
                  "select 'I24010200003', img_idx, '분당' from ss_image_logo where img_note = '대기'");
    tenant().exec("update ss_image_logo set img_types = 6 where img_note = '분당'");
    goTo("대기");
    tenant().exec("update ss_image_logo set img_types = 5 where img_note = '본사 것'"); // a colleague
    EXPECT_TRUE(refusalOf(Tool::Delete).endsWith("이미 변경되었거나 삭제된 자료입니다.")) << "the last one";
    tenant().exec("update ss_image_logo set img_types = 6 where img_note = '본사 것'");
    command(Tool::Refresh);
    goTo("대기");
    EXPECT_EQ(refusalOf(Tool::Delete), "삭제하시겠습니까?");
    EXPECT_EQ(ask("select string_agg(img_note, ' ') from ss_image_logo where img_note in ('대기', '분당')"),
              "분당")
        << "only this store's";
}

TEST_F(Images, OneThatDoesNotGoUpIsNotListed)
{
    servers.stop();
    EXPECT_EQ(add(idle), "등록작업에 실패하였습니다.");
    command(Tool::Refresh);
    EXPECT_EQ(column("IMG_FILENAME"), "");
}

TEST_F(Images, ForAllStoresStayWithinTheirBrand)
{
    test::asMaker("delete from ss_image_logo");
    open(ShowBrandLogoManagerForm);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    test::inDialog([&] { test::click(*screen, "BtnSendMsg"); },
                   [](QWidget& picker) {
                       EXPECT_FALSE(test::find(picker, "OptionBrand")->isEnabled());
                       test::click(picker, "bsSkinButton1");
                       test::click(picker, "BtnOK");
                   });
    EXPECT_EQ(ask("select string_agg(distinct brand_idx, ' ') from ss_image_logo join "
                  "directory.ecm_store_info using (store_idx)"),
              "B24010200002");
}

TEST_F(Ads, BelongToAStore)
{
    open(ShowAdvUploadForm);
    EXPECT_EQ(press("BtnSave"), "매장을 선택해 주세요.");
}

TEST_F(Ads, ShowForAWeekWhatIsAtMostTenMegabytesLarge)
{
    openOf("STORE2");
    formOf(*screen).chooseFile("picture", fileWith("large.png", png(Qt::red).leftJustified(10'000'001)));
    EXPECT_EQ(messages.last(), "10메가 바이트를 초과할 수 없습니다.");
    EXPECT_EQ(save("전단.png", png(Qt::red)), "입력되었습니다.");
    EXPECT_EQ(test::captioned(*screen, first, 0),
              QDate::currentDate().toString("파일명 전단.png|시작일자 yyyy-MM-dd|") +
                  QDate::currentDate().addDays(7).toString("종료일자 yyyy-MM-dd|사용유무 Y"));
    test::doubleClick(*screen, first, 0);
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return !test::find<QLabel>(*screen, "picturePreview")->pixmap().isNull(); }));
    test::picture(*screen, "ad");
}

TEST_F(Ads, KeepTheirFileUntilAnotherTakesItsPlace)
{
    openOf("STORE2");
    save("전단.png", png(Qt::red));
    test::doubleClick(*screen, first, 0);
    formOf(*screen).setValue("end_date", "20991231");
    EXPECT_EQ(press("BtnSave"), "수정되었습니다.");
    EXPECT_EQ(column("END_DATE"), "2099-12-31");
    EXPECT_EQ(file(), png(Qt::red));

    test::doubleClick(*screen, first, 0);
    EXPECT_EQ(formOf(*screen).value("picture") + formOf(*screen).value("end_date"), "전단.png20991231");
    test::click(*screen, "pictureClear");
    EXPECT_EQ(press("BtnSave"), "첨부파일을 선택해 주십시요.");
    EXPECT_EQ(save("new.png", png(Qt::blue)), "수정되었습니다.");
    EXPECT_EQ(column("ADD_FILENAME"), "new.png");
    EXPECT_EQ(file(), png(Qt::blue));
}

TEST_F(Ads, AreDeletedWithTheirFile)
{
    openOf("STORE2");
    save("전단.png", png(Qt::red));
    test::doubleClick(*screen, first, 0);
    const QString name = formOf(*screen).value("add_fullfilename");
    EXPECT_TRUE(name.startsWith("Adv\\I24010200002_I") && name.endsWith("_전단.png"));
    EXPECT_TRUE(press("BtnDelete").endsWith("삭제 되었습니다."));
    EXPECT_EQ(test::readFile(servers.programFile(name)), "no such file");
}

TEST_F(Ads, AreSavedWithTheirFileOrNotAtAll)
{
    openOf("STORE2");
    save("stays.png", png(Qt::red));
    test::doubleClick(*screen, first, 0);
    tenant().exec("update erp_adv_board set adv_idx = 'x' || adv_idx");
    EXPECT_EQ(save("lost.png", png(Qt::blue)), "작업에 실패하였습니다.");
    EXPECT_EQ(file(), png(Qt::red)) << "it goes up with its row alone";
    tenant().exec("update erp_adv_board set adv_idx = substr(adv_idx, 2)");
    servers.stop();
    EXPECT_EQ(save("lost.png", png(Qt::red)).section('|', -1), "첨부파일 업로드에 실패하였습니다.");
    test::doubleClick(*screen, first, 0);
    EXPECT_TRUE(press("BtnDelete").endsWith("삭제에 실패하였습니다."));
    command(Tool::Refresh);
    EXPECT_EQ(column("ADD_FILENAME"), "stays.png");
}

TEST_F(Ads, AreListedByTheirUse)
{
    tenant().exec(R"(
        insert into erp_adv_board (store_idx, adv_idx, seq, start_date, end_date, add_filename, use_yn)
        values ('I24010200001', 'A', 1, '20200101', '20200102', 'a.png', 'Y'),
               ('I24010200001', 'B', 1, '20200101', '20200102', 'b.png', 'N'),
               ('I24010200002', 'C', 1, '20200101', '20200102', 'c.png', 'N'))");
    open(ShowAdvUploadForm);
    test::type(*screen, "OptionStore", "강남점\n");
    for (const auto& [use, files] :
         {std::pair("사용", "a.png|이달의메뉴.jpg"), std::pair("미사용", "b.png|개점기념.jpg"),
          std::pair("전체", "a.png|b.png|개점기념.jpg|이달의메뉴.jpg")}) {
        test::choose(*screen, "OptionUseYn", use);
        command(Tool::Refresh);
        EXPECT_EQ(column("ADD_FILENAME"), files);
    }
}

TEST_F(Ads, ATypedOneIsAskedForBeforeAnotherStoresTakeItsPlace)
{
    tenant().exec(
        "insert into erp_adv_board (store_idx, adv_idx, seq, start_date, end_date, add_filename, use_yn) "
        "values ('I24010200001', 'A', 1, '20200101', '20200102', 'a.png', 'Y')");
    open(ShowAdvUploadForm);
    const auto choose = [&](const char* how, int answer) {
        said();
        messages.answers = {answer};
        if (how == QString("brand"))
            test::choose(*screen, "OptionBrand", "달보드레분식");
        else
            test::inDialog(
                [&] { test::find<QLineEdit>(*screen, "OptionStore")->actions().first()->trigger(); },
                [](QWidget& stores) { test::doubleClick(stores, first, 0); });
        EXPECT_EQ(said().count("저장하지 않은"), 1) << how;
    };
    for (const char* how : {"brand", "store"}) {
        test::choose(*screen, "OptionBrand", "누리봄밥상");
        test::type(*screen, "OptionStore", "강남점\n");
        test::doubleClick(*screen, first, 0);
        formOf(*screen).setValue("use_yn", "N");
        choose(how, 0);
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionStore")->text(), "강남점") << how;
        EXPECT_EQ(formOf(*screen).code() + formOf(*screen).value("use_yn"), "AN") << how;
        choose(how, 1);
        EXPECT_TRUE(formOf(*screen).isNew()) << how;
    }
}
