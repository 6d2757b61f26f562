#include "common/dm.h"
#include "sales/goods/screens.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>

namespace {

class ErpClasses : public test::OneReport {
  protected:
    ErpClasses() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        tenant().script(R"(
            insert into pi_1_erp_group (store_idx, prod_l1_cd, prod_l1_nm, virtual) values ('B24010200001', '0000', '가상', 'Y');
            insert into pi_2_erp_group (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, virtual) values ('B24010200001', '0001', '0000', '가상', 'Y');
            insert into pi_3_erp_group (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, virtual) values ('B24010200001', '0001', '0000', '가상', 'Y'))");
        open(ShowERPGoodsRegisterForm);
        brand = screen->valueOf("brand").toUtf8();
    }

    void inDialog(const char* button, const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([&](QWidget& dialog) {
            act(dialog);
            test::picture(dialog, "erp-classes");
            test::click(dialog, "BtnClose");
        });
        test::click(*screen, button);
    }
    QString save(QWidget& dialog, const QByteArray& level, const QString& name)
    {
        test::find<QLineEdit>(dialog, "Edit" + level)->setText(name);
        test::click(dialog, "BtnSave" + level);
        return messages.last();
    }
    QStringList large() const { return test::column(*screen, "GridLarge", "PROD_L1_NM"); }
    QStringList assigned() const { return test::column(*screen, "GridAssigned", "PROD_NM"); }
    // An empty class as the target, and a goods that is in none under the cursor.
    void prepare()
    {
        inDialog("BtnNewLarge", [&](QWidget& dialog) { save(dialog, "Large", "여름"); });
        test::doubleClick(*screen, "GridLarge", 2);
        test::type(*screen, "EditGoodsName", "물냉면\n");
    }
    QByteArray assignment(const QByteArray& code) const
    {
        return "select assign_erp_goods('" + brand + "', '" + code + "', null, null, '{000009}')";
    }
    // Puts goods into a class, and shows those of the third large one.
    void assign(const QByteArray& classes, const QByteArray& goods)
    {
        ask("select assign_erp_goods('" + brand + "', " + classes + ", '{" + goods + "}')");
        test::doubleClick(*screen, "GridLarge", 2);
    }

    QByteArray brand;
};

// Another brand has classes and a goods under the codes that new ones get.
class NewErpClasses : public ErpClasses {
  protected:
    NewErpClasses()
    {
        tenant().script(R"(
            insert into pi_1_erp_group (store_idx, prod_l1_cd, prod_l1_nm) values ('B24010200002', '0003', '남');
            insert into pi_2_erp_group (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('B24010200002', '0003', '0003', '남'), ('B24010200002', '0003', '0004', '남');
            insert into pi_3_erp_group (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm) values ('B24010200002', '0003', '0003', '남'), ('B24010200002', '0003', '0004', '남');
            insert into pi_master_erp_group (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd) values ('B24010200002', '900000', '0003', '0003', '0003'))");
    }
    // "it's\" stands between the others: 식사류 with 탕류 and 찜류, and 별미류.
    void enter()
    {
        tenant().script(R"(
            update pi_1_erp_group set seq = 4 where prod_l1_nm = '곁들임';
            insert into pi_1_erp_group values ('B24010200001', '0003', 'it''s\', 3, 'N', 'Y');
            insert into pi_2_erp_group values ('B24010200001', '0003', '0003', '식사류', 1, 'N', 'Y'),
                                              ('B24010200001', '0003', '0004', '별미류', 2, 'N', 'Y');
            insert into pi_3_erp_group (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq, use_yn)
            values ('B24010200001', '0003', '0003', '탕류', 1, 'Y'), ('B24010200001', '0003', '0004', '찜류', 2, 'Y'))");
        screen->search();
        screen->grid(0).goTo(1);
    }
    static QString stored()
    {
        return ask(R"(
            select string_agg(concat_ws(' ', right(brand_idx, 1), parent_cd, code, name, use_yn), '|' order by level, brand_idx, parent_cd, seq, code)
            from erp_class where code > '0002')");
    }
};

TEST_F(NewErpClasses, AreEnteredLevelByLevelUnderNamesOfTheirOwn)
{
    inDialog("BtnNewLarge", [&](QWidget& dialog) {
        EXPECT_EQ(save(dialog, "Large", " "), "대분류 명칭을 입력해 주십시오.");
        EXPECT_EQ(save(dialog, "Middle", "식사류"), "중불류 [식사류] 자료가 중복되었습니다");
        EXPECT_EQ(save(dialog, "Large", " it's\\ "), "대분류 [it's\\] 신규 등록되었습니다");
        EXPECT_EQ(save(dialog, "Large", "IT'S\\"), "대분류 [IT'S\\] 자료가 중복되었습니다");
        EXPECT_EQ(save(dialog, "Small", "소"), "중분류가 존재하지 않습니다.");
        EXPECT_EQ(save(dialog, "Middle", "식사류"), "중분류 [식사류] 신규 등록되었습니다");
        EXPECT_EQ(save(dialog, "Small", "탕류"), "소분류 [탕류] 신규 등록되었습니다");
        save(dialog, "Small", "찜류");
        save(dialog, "Middle", "별미류");
    });
    EXPECT_EQ(large(), (QStringList{"주력", "곁들임", "it's\\"}));
    EXPECT_EQ(stored(), "1 0003 it's\\ Y|2 0003 남|1 0003 0003 식사류 Y|1 0003 0004 별미류 Y|2 0003 0003 남|"
                        "2 0003 0004 남|1 0003 0003 탕류 Y|1 0003 0004 찜류 Y|2 0003 0003 남|2 0003 0004 남");
}

TEST_F(NewErpClasses, AreMovedAmongTheirOwn)
{
    enter();
    inDialog("BtnEditLarge", [&](QWidget& dialog) {
        test::clickCell(dialog, "GridSmall", 1, "PROD_L3_NM");
        test::click(dialog, "BtnUpSmall");
        EXPECT_EQ(test::column(dialog, "GridSmall", "PROD_L3_NM"), (QStringList{"찜류", "탕류"}));
        test::clickCell(dialog, "GridMiddle", 1, "PROD_L2_NM");
        test::click(dialog, "BtnUpMiddle");
        EXPECT_EQ(test::column(dialog, "GridMiddle", "PROD_L2_NM"), (QStringList{"별미류", "식사류"}));
        test::click(dialog, "BtnDownMiddle");
        test::click(dialog, "BtnUpLarge");
    });
    EXPECT_EQ(large(), (QStringList{"it's\\", "주력", "곁들임"}));
    EXPECT_EQ(stored(), "1 0003 it's\\ Y|2 0003 남|1 0003 0003 식사류 Y|1 0003 0004 별미류 Y|2 0003 0003 남|"
                        "2 0003 0004 남|1 0003 0004 찜류 Y|1 0003 0003 탕류 Y|2 0003 0003 남|2 0003 0004 남");
}

TEST_F(NewErpClasses, AreRenamedUnlessSomebodyElseWasFaster)
{
    enter();
    inDialog("BtnEditLarge", [&](QWidget& dialog) {
        EXPECT_EQ(save(dialog, "Large", "주력"), "[주력] 자료가 중복되었습니다");
        test::find<QLineEdit>(dialog, "EditMiddle")->setText("면류");
        EXPECT_EQ(save(dialog, "Large", "IT'S\\"), "[IT'S\\] 수정되었습니다");
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditMiddle")->text(), "면류");
        tenant().exec("update pi_1_erp_group set prod_l1_nm = '남의 것' where prod_l1_cd = '0003'");
        EXPECT_TRUE(save(dialog, "Large", "내 것").contains("실패"));
        test::clickCell(dialog, "GridLarge", 2, "PROD_L1_NM");
        EXPECT_EQ(test::column(dialog, "GridMiddle", "PROD_L2_NM"), QStringList{"주류와 음료"});
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditLarge")->text(), "곁들임");
    });
}

TEST_F(NewErpClasses, AreDeletedOnceTheyAreEmpty)
{
    enter();
    screen->grid(0).goTo(2);
    test::click(*screen, "BtnDeleteSmall");
    EXPECT_EQ(messages.last(), "Error] 등록된 상품이 존재하여 삭제할 수 없습니다.");
    screen->grid(0).goTo(1);
    test::click(*screen, "BtnDeleteLarge");
    EXPECT_EQ(messages.last(), "중분류 또는 상품마스터에 자료가\n존재하여 삭제할 수 없습니다.");
    inDialog("BtnEditMiddle", [&](QWidget& dialog) {
        messages.answers = {2}; // it was asked whether it should
        test::click(dialog, "BtnDeleteSmall");
        EXPECT_TRUE(stored().contains("찜류") && stored().contains("탕류"));
        for (const char* button : {"BtnDeleteMiddle", "BtnDeleteSmall", "BtnDeleteSmall", "BtnDeleteMiddle"})
            test::click(dialog, button);
        EXPECT_TRUE(messages.texts.contains("소분류 또는 상품마스터에 자료가\n존재하여 삭제할 수 없습니다."));
        EXPECT_EQ(stored(), "1 0003 it's\\ Y|2 0003 남|1 0003 0004 별미류 Y|2 0003 0003 남|"
                            "2 0003 0004 남|2 0003 0003 남|2 0003 0004 남");
        test::click(dialog, "BtnDeleteMiddle");
        messages.texts.clear();
        test::keys("\n"); // deletes no other one
        EXPECT_EQ(messages.texts, QStringList());
    });
    test::click(*screen, "BtnDeleteLarge");
    EXPECT_EQ(stored(), "2 0003 남|2 0003 0003 남|2 0003 0004 남|2 0003 0003 남|2 0003 0004 남");
    EXPECT_EQ(messages.last(), "[0003]가 삭제되었습니다.");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "current_1_name")->text(), "곁들임");
}

TEST_F(ErpClasses, TakeFreeGoodsOneByOneOrAllInSight)
{
    test::click(*screen, "BtnAdd");
    EXPECT_EQ(messages.last(), "등록하실 분류를 선택해 주십시요.");
    prepare();
    EXPECT_EQ(test::column(*screen, "GridGoods", "PROD_NM"), QStringList("물냉면"));
    test::click(*screen, "BtnAdd");
    EXPECT_EQ(assigned(), QStringList{"물냉면"});
    test::whenDialogOpens([](QWidget& picker) { test::doubleClick(picker, "DBAdvGrid1", 1); });
    test::click(*screen, "BtnSearchGoods");
    EXPECT_EQ(screen->grid(3).currentLine(), 1);
    test::click(*screen, "BtnAddAll");
    EXPECT_TRUE(assigned().contains("병맥주"));
    EXPECT_FALSE(assigned().contains("청국장"));
    screen->resize(1280, 700);
    test::picture(*screen, "erp-register");
}

TEST_F(ErpClasses, GiveBackTheirOwnGoodsAlone)
{
    prepare();
    assign("'0003', null, null", "000009,000018");
    const qsizetype count = assigned().size();
    tenant().exec(
        "insert into pi_master_erp_group (store_idx, prod_cd, prod_l1_cd) "
        "select 'B24010200003', prod_cd, '0003' from pi_master_erp_group where prod_l1_cd = '0003'");
    test::click(*screen, "BtnRemove");
    EXPECT_EQ(assigned().size(), count - 1);
    test::click(*screen, "BtnRemoveAll");
    EXPECT_EQ(assigned(), QStringList());
    EXPECT_EQ(ask("select count(*) from pi_master_erp_group where store_idx = 'B24010200003' and "
                  "prod_l1_cd = '0003'"),
              QString::number(count))
        << "of another brand";
}

TEST_F(ErpClasses, HoldTheGoodsOfThoseBelow)
{
    prepare();
    assign("'0001', null, null", "000009");   // 물냉면
    assign("'0001', '0001', null", "000018"); // 병맥주
    EXPECT_EQ(test::column(*screen, "GridMiddle", "PROD_L2_NM") +
                  test::column(*screen, "GridSmall", "PROD_L3_NM"),
              QStringList());
    const auto without = [&](const char* list) {
        test::doubleClick(*screen, list, 0);
        EXPECT_TRUE(assigned().contains("청국장"));
        return !assigned().contains("물냉면") + !assigned().contains("병맥주");
    };
    EXPECT_EQ(without("GridLarge"), 0);
    EXPECT_EQ(test::column(*screen, "GridMiddle", "PROD_L2_NM"), QStringList("식사류"));
    EXPECT_EQ(test::column(*screen, "GridSmall", "PROD_L3_NM"), QStringList("전체 식사"));
    EXPECT_EQ(without("GridMiddle"), 1);
    EXPECT_EQ(without("GridSmall"), 2);
    EXPECT_EQ(test::captioned(*screen, "GridAssigned", 0),
              "매장코드 B24010200001|대분류코드 0001|대분류 주력|중분류코드 0001|중분류 식사류|"
              "소분류코드 0001|소분류 전체 식사|상품코드 000011|상품명 고등어구이");
    test::click(*screen, "btnReset");
    EXPECT_EQ(assigned(), QStringList());
    EXPECT_EQ(test::find<QLineEdit>(*screen, "target_1_code")->text(), "");
}

TEST_F(ErpClasses, FreeGoodsAreFoundByClassVendorAndBarcode)
{
    tenant().script("update pi_master set use_yn = 'N' where store_idx = '" + brand +
                    R"(' and prod_nm = '소주';
        update pi_2 set use_yn = 'N' where prod_l2_nm = '추가';
        update pi_master set prod_l2_cd = null, prod_l3_cd = null where prod_nm = '공기밥';
        update pi_master set pur_cd = null where prod_nm = '병맥주')");
    test::choose(*screen, "OptionLargeGroup", "주류·음료");
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionMiddleGroup")->findText("추가"), -1);
    test::choose(*screen, "OptionMiddleGroup", "주류");
    QString offered;
    const auto found = [&] {
        test::whenDialogOpens([&](QWidget& picker) {
            offered = test::captioned(picker, "DBAdvGrid1", 1);
            test::doubleClick(picker, "DBAdvGrid1", 1);
        });
        test::click(*screen, "BtnSearchGoods");
        return test::column(*screen, "GridGoods", "PROD_NM").join(' ');
    };
    EXPECT_EQ(found(), "누리막걸리 병맥주");
    EXPECT_EQ(offered, "상품명칭 병맥주|대분류 주류·음료|중분류 주류|소분류 맥주|바코드 8800999900181|"
                       "사용여부 사용");
    test::choose(*screen, "OptionSmallGroup", "맥주");
    test::click(*screen, "BtnSearchGoods");
    EXPECT_EQ(test::column(*screen, "GridGoods", "PROD_NM"), QStringList("병맥주"));
    test::choose(*screen, "OptionLargeGroup", "전체");
    test::choose(*screen, "OptionUse", "전체");
    test::find<QLineEdit>(*screen, "EditVendor")->setText("밥상 음료");
    EXPECT_EQ(found(), "누리막걸리 소주 사이다 매실차 공기밥");
    test::type(*screen, "EditBarcode", "8800999900518\n");
    EXPECT_EQ(test::column(*screen, "GridGoods", "PROD_NM"), QStringList("햅쌀 4kg"));
}

TEST_F(ErpClasses, EachValueOfADishStandsAtItsCaption)
{
    tenant().exec(R"(
        update pi_master set sal_tot_amt = 11, sal_amt = 12, sal_vat = 13, pur_tot_amt = 14, pur_amt = 15, pur_vat = 16, add_amt = 17, org_cd = '원산지',
            mfr_cd = '생산지', spec = '규격', sn = 'S/N', color = '색상', pi_size = '사이즈', prt_cmd = '인쇄명칭', prod_en_nm = '영문명칭'
        where prod_nm = '누리막걸리')");
    test::type(*screen, "EditGoodsName", "누리막걸리\n");
    QStringList prices;
    for (int column = 2; column < 9; ++column)
        prices += screen->grid(3).model().text(0, column);
    EXPECT_EQ(prices.join('|'), "11|12|13|14.00|15.00|16.00|17");
    const grid::Model& goods = screen->grid(3).model();
    int named = 0; // what stands under its own name
    for (int column = 0; column < goods.columnCount(); ++column)
        named += goods.text(0, column) == goods.columns()[column].caption;
    EXPECT_EQ(named, 8);
}

TEST_F(ErpClasses, AnotherBrandBeginsAnew)
{
    prepare();
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(large().size(), 2);
    EXPECT_EQ(screen->grid(3).lineCount(), 0);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "target_1_code")->text(), "");
}

TEST_F(ErpClasses, ANewClassUnderAnOldCodeIsLeftAlone)
{
    prepare();
    inDialog("BtnEditLarge", [&](QWidget& dialog) { save(dialog, "Large", "한여름"); });
    test::click(*screen, "BtnAdd");
    EXPECT_EQ(assigned(), QStringList{"물냉면"});
    test::click(*screen, "BtnRemove");
    tenant().script(R"(
        update pi_1_erp_group set prod_l1_nm = '겨울' where prod_l1_cd = '0003';
        insert into pi_1_erp_group (store_idx, prod_l1_cd, prod_l1_nm) values ('B24010200002', '0003', '한여름'))");
    test::click(*screen, "BtnDeleteLarge");
    EXPECT_EQ(messages.last(), "Error] 이미 삭제된 분류입니다.");
    EXPECT_EQ(large().last(), "겨울");
    test::click(*screen, "BtnAdd");
    EXPECT_EQ(messages.last(), "이미 삭제된 분류입니다.");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "target_1_name")->text(), "");
    EXPECT_EQ(ask("select count(*) from pi_master_erp_group where prod_l1_cd = '0003'"), "0");
}

TEST_F(ErpClasses, NothingIsDoneToAMiddleClassElsewhere)
{
    // In another large one, or of another brand
    tenant().exec("insert into pi_2_erp_group (store_idx, prod_l1_cd, prod_l2_cd) "
                  "values ('B24010200002', '0002', '0000'), ('B24010200002', '0002', '0001')");
    for (const char* elsewhere :
         {"select coalesce(assign_erp_goods('%1', '0002', '0001', null, '{000009}'), 0)",
          "call pi_erp_group_delete('%1', 2, '0002', '0000', null, null, null, null, null, null)"})
        EXPECT_EQ(tenant().value(QString(elsewhere).arg(brand).toUtf8()), "0") << elsewhere;
}

TEST_F(ErpClasses, GoodsThatAreInAnotherOneByNowStayThere)
{
    prepare();
    test::click(*screen, "BtnAdd");
    for (const QByteArray level : {"prod_l3_cd", "prod_l2_cd", "prod_l1_cd"}) {
        tenant().exec("update pi_master_erp_group set " + level + " = '0001' where prod_cd = '000009'");
        test::click(*screen, "BtnRemove"); // what is in another class by now
        EXPECT_EQ(ask("select " + level + " from pi_master_erp_group where prod_cd = '000009'"), "0001");
    }
}

TEST_F(ErpClasses, TheSlowerOfTwoUsersIsTold)
{
    prepare();
    {
        const test::Rival rival(login.database, assignment("0003"));
        test::click(*screen, "BtnDeleteLarge");
    }
    EXPECT_EQ(messages.last(), "Error] 등록된 상품이 존재하여 삭제할 수 없습니다.");
    tenant().exec("delete from pi_master_erp_group where prod_l1_cd = '0003'");
    {
        const test::Rival rival(login.database, assignment("0001"));
        test::click(*screen, "BtnAdd");
    }
    EXPECT_EQ(messages.last(), "이미 분류에 등록된 상품입니다.");
    tenant().exec("delete from pi_master_erp_group where prod_cd = '000009'");
    {
        const test::Rival rival(login.database,
                                "call pi_erp_group_delete('" + brand +
                                    "', 1, '0003', null, null, null, null, null, null, null)");
        test::click(*screen, "BtnAdd");
    }
    EXPECT_EQ(messages.last(), "이미 삭제된 분류입니다.");
    EXPECT_EQ(ask("select count(*) from pi_master_erp_group where prod_cd = '000009'"), "0");
    inDialog("BtnNewLarge", [&](QWidget& dialog) {
        const test::Rival rival(login.database,
                                "insert into pi_1_erp_group (store_idx, prod_l1_nm) select '" + brand +
                                    "', '겨울' from lock_owner('" + brand + "')");
        EXPECT_EQ(save(dialog, "Large", "겨울"), "대분류 [겨울] 자료가 중복되었습니다");
    });
}

} // namespace
