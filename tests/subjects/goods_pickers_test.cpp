#include "common/dm.h"
#include "common/lists.h"
#include "subjects/goods_pickers.h"
#include "support/captions.h"
#include "support/windows.h"

#include <QComboBox>
#include <QDateEdit>
#include <QHeaderView>

namespace {

const QString brand = "B24010200001";

// Ticks goods of 누리봄밥상. 돌솥비빔밥 has no middle class.
class TickedGoods : public test::OneScreen<> {
  protected:
    TickedGoods() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        tenant().exec(R"(insert into erp_goods_list_temp (temp_idx, prod_cd, check_value)
            select :list, prod_cd, 0 from pi_master where store_idx = :brand)",
                      {{"list", list.key()}, {"brand", brand}});
        tenant().script(R"(
            delete from pi_master where prod_l2_cd is null;
            update pi_master set reg_dt = '2020-01-01', upd_dt = '2020-01-01';
            update pi_master set upd_dt = now() where prod_nm in ('낙지볶음', '돌솥비빔밥');
            update pi_master set virtual = 'Y' where prod_nm = '공기밥';
            update pi_master set mgr_cd = 'M1', use_yn = 'N' where prod_nm = '물냉면';
            update pi_master set prod_l2_cd = null, prod_l3_cd = null where prod_nm = '돌솥비빔밥')");
    }
    void inPicker(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog([&](QWidget& dialog) {
            act(dialog);
            test::click(dialog, "BtnOK");
        });
        EXPECT_TRUE(ShowGoodsMultiSelect(list.key(), brand));
    }
    static QString names(const QWidget& dialog)
    {
        return test::column(dialog, "DBAdvGrid1", "prod_nm").join(',');
    }
    const WorkList list{NewGoodsTempIdx(), ClearGoodsTempList};
};

// Of the brand B: two kinds of dishes that are sold alone, a service and a blank key.
class MenuItems : public test::OneScreen<> {
  protected:
    MenuItems() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        tenant().script(R"(
            insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb, virtual, use_yn, tax_sw, prod_l1_cd, prod_l2_cd, prod_l3_cd,
                                   svc_gb, svc_amt)
            values ('B', '1', 'a', '01', 'N', 'Y', '1', '1', '2', '3', '1', 0.1), ('B', '2', 'b', '02', 'N', 'N', '3', '1', '2', '3', '2', 500),
                   ('B', '3', 'c', '09', 'N', 'Y', '1', null, null, null, '0', 0), ('B', '4', 'd', '01', 'Y', 'Y', '1', null, null, null, '0', 0),
                   ('C', '1', 'e', '01', 'N', 'Y', '1', null, null, null, '0', 0);
            insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('B', '1', '대'), ('B', '9', '다른 대'), ('C', '1', '남의 대');
            insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('B', '1', '2', '중'), ('B', '1', '9', '다른 중'), ('C', '1', '2', '남의 중');
            insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm) values ('B', '2', '3', '소'), ('B', '2', '9', '다른 소'), ('C', '2', '3', '남의 소');
            insert into erp_pisltitem_list_temp (temp_idx, prod_cd, check_value)
            select 'T', prod_cd, 0 from pi_master where store_idx = 'B')");
    }
};

using TickedDiscounts = test::OneScreen<>;

} // namespace

TEST_F(TickedGoods, AreFoundByTheirClasses)
{
    inPicker([&](QWidget& dialog) {
        test::choose(dialog, "OptionLargeGroup", "포장상품");
        EXPECT_EQ(names(dialog), "제철나물 한봉,포기김치 1kg,햅쌀 4kg");
        test::choose(dialog, "OptionLargeGroup", "식사");
        test::choose(dialog, "OptionMiddleGroup", "찌개");
        test::choose(dialog, "OptionSmallGroup", "장찌개");
        EXPECT_EQ(names(dialog), "돌솥비빔밥,우렁된장찌개,청국장");
        test::choose(dialog, "OptionMiddleGroup", "면류");
        EXPECT_EQ(names(dialog), "돌솥비빔밥,물냉면,비빔냉면") << "also one without a middle class";
    });
}

TEST_F(TickedGoods, AreSortedByAColumnAndThenByName)
{
    inPicker([&](QWidget& dialog) {
        test::choose(dialog, "OptionLargeGroup", "식사");
        test::choose(dialog, "OptionMiddleGroup", "면류");
        const auto sort = [&](const char* field) {
            const grid::Grid& grid = test::gridOf(dialog);
            emit test::gridOf(dialog).table().horizontalHeader()->sectionClicked(
                grid.model().columnOf(field));
        };
        sort("sal_tot_amt");
        EXPECT_EQ(names(dialog), "돌솥비빔밥,물냉면,비빔냉면") << "equal prices stay by name";
        sort("sal_tot_amt");
        EXPECT_EQ(names(dialog), "물냉면,비빔냉면,돌솥비빔밥");
    });
}

TEST_F(TickedGoods, AreThoseThatAreShown)
{
    tenant().exec(
        "insert into erp_goods_list_temp (temp_idx, prod_cd, check_value) select 'colleague', prod_cd, 1 "
        "from pi_master where store_idx = :brand",
        {{"brand", brand}});
    inPicker([&](QWidget& dialog) {
        const auto ticks = [&] {
            return test::column(dialog, "DBAdvGrid1", "check_value_text").count("선택");
        };
        EXPECT_FALSE(names(dialog).contains("공기밥")) << "a blank key";
        test::choose(dialog, "OptionLargeGroup", "식사");
        test::type(dialog, "OptionGoods", "냉면\n");
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(ticks(), 2);
        test::choose(dialog, "OptionLargeGroup", "선택하세요");
        EXPECT_EQ(ticks(), 2);
        test::type(dialog, "OptionGoods", "없는 상품\n");
    });
    inPicker([&](QWidget& dialog) {
        test::choose(dialog, "OptionUse", "중지");
        EXPECT_EQ(names(dialog), "물냉면,비빔냉면");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품코드 000009|관리코드 M1|상품 명칭 물냉면|판매금액 9,500|사용여부 중지|선택 선택");
    });
}

TEST_F(TickedGoods, AreFoundByTheDayOfTheirEntryOrLastChange)
{
    inPicker([&](QWidget& dialog) {
        test::click(dialog, "Date_Check");
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(names(dialog), "낙지볶음,돌솥비빔밥");
        for (const auto& [day, found] : {std::pair(QDate(2020, 1, 1), 25), {QDate(2020, 1, 2), 0}}) {
            test::find<QDateEdit>(dialog, "OptionStartDate")->setDate(day);
            test::click(dialog, "BtnSearch");
            EXPECT_EQ(test::gridOf(dialog).lineCount(), found);
        }
    });
}

TEST_F(MenuItems, AreTickedAmongDishesForSale)
{
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "PROD_NM"), QStringList({"a", "c"}));
        test::click(dialog, "bsSkinButton1");
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowMenuItemMultiSelect("T", "B"));
    EXPECT_EQ(ask("select prod_cd from erp_pisltitem_list_temp where check_value = 1"), "3");
}

TEST_F(MenuItems, AreSearchedByName)
{
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 3);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품명 a|대분류 대|중분류 중|소분류 소|사용여부 사용|상품구분 선택상품|과세구분 "
                  "부가세별도|봉사료 10%");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 1),
                  "상품명 b|대분류 대|중분류 중|소분류 소|사용여부 중지|상품구분 세트상품|과세구분 "
                  "면세|봉사료 500원");
        test::type(dialog, "OptionGoods", "B\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "prod_nm"), QStringList("b"));
    });
    EXPECT_FALSE(ShowGoodsSearch("B", "", ""));
}

TEST_F(TickedDiscounts, AreChosenWithinTheirGroup)
{
    const WorkList list(NewDcCodeTempIdx(), ClearDcCodeTempList);
    tenant().exec(R"(insert into erp_dccode_list_temp (temp_idx, dcgrp_cd, dc_cd, check_value)
        select unnest(array[:list, 'colleague']), dcgrp_cd, dc_cd, 0 from dc_code where store_idx = :brand)",
                  {{"list", list.key()}, {"brand", brand}});
    test::inNextDialog([&](QWidget& dialog) {
        test::choose(dialog, "OptionGroupCd", "쿠폰");
        EXPECT_EQ(test::find<QComboBox>(dialog, "OptionGroupCd")->count(), 4) << "those of the brand, once";
        EXPECT_EQ(test::find<QComboBox>(dialog, "OptionDcCode")->count(), 3);
        EXPECT_EQ(test::column(dialog, "GridEIEmployee", "dc_nm"),
                  QStringList({"2천원 할인쿠폰", "개점기념 쿠폰"}));
        for (const auto& [button, state] : {std::pair("bsSkinButton1", "선택"), {"bsSkinButton2", ""}}) {
            test::click(dialog, button);
            EXPECT_EQ(test::column(dialog, "GridEIEmployee", "check_value_text"),
                      QStringList({state, state}));
        }
        test::doubleClick(dialog, "GridEIEmployee", 1);
        test::choose(dialog, "OptionDcCode", "개점기념 쿠폰");
        EXPECT_EQ(test::column(dialog, "GridEIEmployee", "check_value_text"), QStringList("선택"));
        test::choose(dialog, "OptionGroupCd", "선택하세요");
        test::type(dialog, "OptionDcNm", "개점\n");
        EXPECT_EQ(test::captioned(dialog, "GridEIEmployee", 0),
                  "구분코드 명칭 쿠폰|할인명칭 개점기념 쿠폰|선택 선택");
        EXPECT_EQ(test::gridOf(dialog, "GridEIEmployee").lineCount(), 1);
        test::click(dialog, "BtnCancel");
    });
    EXPECT_FALSE(ShowDcCodeMultiSelect(list.key(), brand));
    EXPECT_EQ(ask("select string_agg(dc_cd, ',') from erp_dccode_list_temp where check_value = 1"), "700002");
}
