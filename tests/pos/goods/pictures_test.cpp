#include "fixture.h"
#include "pos/goods/dialogs.h"
#include "support/files.h"
#include "support/photo.h"

#include <QPlainTextEdit>
#include <QTest>

class SetPictures : public SharedGoods {
  protected:
    // Of the brand's sets 누리봄 점심세트 has a picture and a note, 오늘의 반찬 선택 neither. Another brand
    // has both.
    SetPictures()
    {
        tenant().exec(
            "update pi_master set prod_gb = '09' where prod_nm = '오늘의 반찬 선택' and store_idx = :brand",
            {{"brand", brand1}});
        tenant().exec("insert into pi_master (store_idx, prod_nm, prod_gb, virtual, use_yn) "
                      "values (:brand, '공란', '01', 'Y', 'Y'), (:brand, '옛 세트', '01', 'N', 'N')",
                      {{"brand", brand1}});
        tenant().exec(
            "insert into pi_sltitem (store_idx, prod_cd, bigo, send_yn) " // of another brand
            "select 'B24010200002', prod_cd, 'other', 'Y' from pi_master where store_idx = :brand and "
            "prod_gb <> '00'",
            {{"brand", brand1}});
        tenant().exec("update pi_sltitem set image_data = 'old' where store_idx = :brand",
                      {{"brand", brand1}});
    }
    ~SetPictures() override
    {
        EXPECT_EQ(ask("select count(*) from pi_sltitem where bigo = 'other' and image_data is null"), "4")
            << "pictures of another brand";
    }
    static void inDialog(const std::function<void(QWidget& dialog)>& act)
    {
        inNextDialog(act);
        ShowSelectionImages(nullptr, brand1);
    }
    // A bitmap.
    void choosePicture(const QWidget& dialog, const QSize& size) const
    {
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::blue);
        image.save(folder.filePath("menu.bmp"));
        chooseFile(folder.filePath("menu.bmp"));
        click(dialog, "brnImage");
    }
    static QString note(const QWidget& dialog)
    {
        return find<QPlainTextEdit>(dialog, "Memo1")->toPlainText();
    }
    static QSize shown(const QWidget& dialog) { return find<QLabel>(dialog, "Image2")->pixmap().size(); }
};

TEST_F(SetPictures, AreForSetsInUse)
{
    Screen& sets = open("HEAD", ShowSetGoodsRegisterForm);
    choose(sets, "OptionBrand", "누리봄밥상");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(column(dialog, "GridSetGroupList", "PROD_NM"),
                  QStringList({"누리봄 점심세트", "오늘의 반찬 선택"}));
        picture(dialog, "images");
        closeWith("btnClose", dialog);
    });
    click(sets, "btnImage");
}

TEST_F(SetPictures, AreForHeadOfficeOnly)
{
    open("STORE1", ShowSetGoodsRegisterForm);
    EXPECT_EQ(press("btnImage"), "본사 선택메뉴만 사용할수 있습니다.");
}

TEST_F(SetPictures, AreNoLargerThanTheTillsShowThem)
{
    inDialog([&](QWidget& dialog) {
        gridOf(dialog, "GridSetGroupList").goTo(1);
        for (const QSize size : {QSize(271, 250), {270, 251}}) {
            choosePicture(dialog, size);
            EXPECT_NE(shown(dialog), size);
            EXPECT_EQ(press("btnSave", &dialog),
                      "가로, 세로 (270, 250) 픽셀 이상의 사진은 등록할 수 없습니다.|이미지가 없습니다.");
        }
    });
}

TEST_F(SetPictures, GoToTheTillsUprightAndOnWhite)
{
    inDialog([&](QWidget& dialog) {
        chooseFile(test::writeFile(folder.filePath("phone.jpg"), test::phonePhoto({40, 30})));
        click(dialog, "brnImage");
        EXPECT_EQ(shown(dialog), QSize(30, 40));
        QImage clear(9, 9, QImage::Format_ARGB32);
        clear.fill(Qt::transparent);
        clear.save(folder.filePath("clear.jpg"), "PNG");
        chooseFile(folder.filePath("clear.jpg"));
        click(dialog, "brnImage");
        EXPECT_EQ(find<QLabel>(dialog, "Image2")->pixmap().toImage().pixelColor(4, 4), Qt::white);
    });
}

TEST_F(SetPictures, KeepToTheSetTheyWereChosenFor)
{
    inDialog([&](QWidget& dialog) {
        choosePicture(dialog, {9, 9});
        EXPECT_EQ(note(dialog), "찌개와 음료를 하나씩 고르세요.");
        gridOf(dialog, "GridSetGroupList").goTo(1);
        EXPECT_EQ(note(dialog), "");
        EXPECT_EQ(press("btnSave", &dialog), "이미지가 없습니다.");
    });
}

class ChangedSetPictures : public SetPictures {
    const Bystander bystander;
};

TEST_F(ChangedSetPictures, LeaveTheNoteOfAColleagueWhereNoneWasTyped)
{
    inDialog([&](QWidget& dialog) {
        choosePicture(dialog, {9, 9});
        auto* memo = find<QPlainTextEdit>(dialog, "Memo1");
        QTest::keyClick(memo, Qt::Key_X);
        QTest::keyClick(memo, Qt::Key_Backspace);
        tenant().exec("update pi_sltitem set bigo = 'new' where store_idx = :brand", {{"brand", brand1}});
        click(dialog, "btnSave");
        EXPECT_EQ(note(dialog), "new");
    });
}

TEST_F(ChangedSetPictures, AreStoredAsJpegReplacedAndDeletedOneByOne)
{
    inDialog([&](QWidget& dialog) {
        choosePicture(dialog, {9, 9});
        click(dialog, "btnSave");
    });
    EXPECT_EQ(
        ask("select prod_cd, send_yn, image_data <> 'old' from pi_sltitem where store_idx = 'B24010200001'"),
        "000025,N,t");
    tenant().exec("update pi_sltitem set send_yn = 'Y'");
    inDialog([&](QWidget& dialog) {
        gridOf(dialog, "GridSetGroupList").goTo(1);
        choosePicture(dialog, {270, 250});
        find<QPlainTextEdit>(dialog, "Memo1")->setPlainText("고르세요");
        click(dialog, "btnSave");
        EXPECT_EQ(note(dialog), "고르세요");
        EXPECT_EQ(shown(dialog), QSize(270, 250));
        const db::Rows saved = tenant().query("select image_data from pi_sltitem where send_yn = 'N'");
        EXPECT_EQ(QImage::fromData(saved.first().bytes("image_data")).width(), 270);
        EXPECT_TRUE(saved.first().bytes("image_data").startsWith("\xff\xd8"));
        click(dialog, "btnDelete");
    });
    EXPECT_EQ(ask("select prod_cd from pi_sltitem where store_idx = 'B24010200001'"), "000025");
}
