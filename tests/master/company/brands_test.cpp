#include "support/chain.h"
#include "windows.h"

namespace {

// 달보드레분식 is out of use and has no manager. One chain gives its brands codes of their own.
class Brands : public Company {
  protected:
    Brands()
    {
        test::giveFranchiseKey("F17061500001");
        tenant().exec("delete from ecm_brand_link");
        test::asMaker(
            "update directory.ecm_brand set brand_use = 'N', mng_employee_idx = null where brand_cd = 'DBD'");
        test::asMaker("update directory.ecm_brand set homepage = 'page', create_date = '2020-02-03'");
        open(ShowBrandManageForm);
    }
};

} // namespace

TEST_F(Brands, AreFoundByNameUseAndManager)
{
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "브랜드 코드 NRB|브랜드 명칭 누리봄밥상|담당자 김하늘|담당자 연락처 02-0807-8560|사용여부 "
              "Y|홈페이지 주소 page|등록일자 2020-02-03");
    test::choose(*screen, "OptionUse", "전체");
    test::type(*screen, "OptionBrandName", "분식\n");
    EXPECT_EQ(column("BRAND_CD"), "DBD");
    test::type(*screen, "OptionBrandName", "\n");
    test::choose(*screen, "OptionUse", "미사용");
    EXPECT_EQ(column("BRAND_CD"), "DBD");
    test::choose(*screen, "OptionManager", "미지정");
    EXPECT_EQ(column("BRAND_CD"), "DBD");
}

TEST_F(Brands, NeedACodeAndAName)
{
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(test::captioned(editor),
                  "*브랜드코드 NRB|*브랜드명칭 누리봄밥상|사용여부 Y/2|홈페이지 page|담당자 김하늘/9");
        expectRequired(editor, "BtnOK",
                       {{"EditBrandCD", "브랜드 코드를 확인해주십시오."},
                        {"EditBrandNM", "브랜드 명칭을 확인해주십시오."}});
    });
}

TEST_F(Brands, CodesAreSingleOverAllFranchises)
{
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::type(editor, "EditBrandCD", "god");
        EXPECT_EQ(press("BtnOK", &editor), "이미 존재합니다. 확인해주십시오.");
        test::type(editor, "EditBrandCD", "new");
        const test::Rival rival(login.database,
                                "select lock_owner('brand codes'); "
                                "update directory.ecm_brand set brand_cd = 'NEW' where brand_cd = 'ARD'");
        EXPECT_EQ(press("BtnOK", &editor), "이미 존재합니다. 확인해주십시오.");
        test::type(editor, "EditBrandCD", "nrb");
        EXPECT_EQ(press("BtnOK", &editor), "저장에 성공하였습니다.") << "its own in other letters";
    });
    EXPECT_EQ(column("BRAND_CD"), "nrb");
}

TEST_F(Brands, KeepWhateverIsTyped)
{
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "EditMngEmployeeIdx", "선택하세요");
        EXPECT_EQ(press("BtnOK", &editor), "저장에 성공하였습니다.");
    });
    test::choose(*screen, "OptionManager", "미지정");
    EXPECT_EQ(column("BRAND_CD"), "NRB") << "without a manager";
    test::choose(*screen, "OptionManager", "전체");
    test::choose(*screen, "OptionUse", "전체");
    expectStored(Tool::Save);
}

TEST_F(Brands, HaveOneCodeAtHeadOffice)
{
    QString before;
    for (const QString code : {"x1", "x2"}) {
        test::inDialog([&] { test::click(*screen, "BtnBrandBonsaCode"); },
                       [&](QWidget& editor) {
                           EXPECT_EQ(formOf(editor).value("link_brand_idx"), before);
                           test::type(editor, "EditLinkBrandIdx", code);
                           test::click(editor, "BtnOK");
                       });
        before = code.toUpper();
        EXPECT_EQ(ask("select string_agg(link_brand_idx, '') from ecm_brand_link"), before);
    }
}
