#include "common/choices.h"
#include "common/dm.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"

using namespace master::materials;

// Goods belong to one consignor at most.
static constexpr auto assign = R"(
    insert into pi_master_consignor (franchise_idx, brand_idx, prod_cd, cons_code)
    select :franchise, :brand, unnest(:keys::text[]), :cons_code on conflict do nothing)";
static constexpr auto unassign = R"(
    delete from pi_master_consignor
    where franchise_idx = :franchise and brand_idx = :brand and prod_cd = any(:keys) and cons_code = :cons_code)";

static bool hasConsignor(ReportScreen& screen)
{
    const auto consignor = screen.rowWanted();
    return consignor && (!consignor->isNull("cons_code") ||
                         refuse("[거래처관리-위탁업체관리]에서 먼저 등록후 적용가능합니다."));
}

static void turn(ReportScreen& screen, const db::Row& goods, const QByteArray&)
{
    if (!hasConsignor(screen)) return;
    if (!goods.isNull("assigned")) {
        screen.write(unassign, ReportScreen::Current, 1, "해제 작업에 실패하였습니다.");
        return;
    }
    const auto write = [&] {
        const db::Params keys{{"keys", QStringList{goods.text("prod_cd")}}};
        if (tenant().exec(assign, keys + screen.parameters(assign, 1)) == 0)
            throw Refusal("이미 선택된 상태입니다. 갱신버튼 클릭후 확인해주시기 바랍니다.");
    };
    if (inTransaction("등록 작업에 실패하였습니다.", write)) screen.refresh(1);
}

static std::function<void(ReportScreen&)> forAllListedGoods(const char* statement, const QString& question)
{
    return [=](ReportScreen& screen) {
        if (hasConsignor(screen)) forAllListed(1, statement, question, "해제 작업에 실패하였습니다.")(screen);
    };
}

void ShowGoodsMngForConsignorForm()
{
    const auto brands = [](const FilterBar&) { return brandChoices("선택", true); };
    showReport({
        .name = "TfmGoodsMngForConsignor",
        .title = "위탁업체 별 상품 관리",
        .filters = {filter::choice("brand", {.object = "OptionBrand", .label = "브랜드", .choices = brands}),
                    brandGoodsClasses(
                        {.objects = {"OptionLargeGroup", "OptionMiddleGroup", "OptionSmallGroup"},
                         .first = "선택하세요"}),
                    filter::text("goods", "OptionProdNM", "상품명"),
                    filter::text("barcode", "OptionBarcode", "바코드")},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "위탁업체명 목록",
                   .columns = {{"CONS_CODE", "코드", Centre.wide(56)},
                               {"CONS_NAME", "위탁업체명"},
                               {"CONS_USE_YN", "사용여부", Centre.wide(64)}},
                   // Without any consignor an empty line leads to the goods.
                   .statement = R"(
                select cons_code, cons_name,
                       case when cons_use_yn = 'Y' then '사용' when cons_code is not null then '중지' end as cons_use_yn
                from (select) one left join ecm_consignor on franchise_idx = :franchise order by cons_name)",
                   .key = {"CONS_CODE"}},
                  {.name = "DBAdvGrid2",
                   .title = "상품 목록",
                   .filled = List::ByRow,
                   .columns = {{"ASSIGNED", "선택", Centre.wide(50)},
                               {"PROD_L1_NM", "대분류", Text.wide(90)},
                               {"PROD_L2_NM", "중분류", Text.wide(90)},
                               {"PROD_L3_NM", "소분류", Text.wide(90)},
                               {"PROD_NM", "상품", Text.wide(160)},
                               {"BCD_NO", "바코드"},
                               {"SPEC", "규격", Text.wide(80)}},
                   .statement = R"(
                select p.prod_cd, p.prod_nm, p.bcd_no, p.spec, prod_l1_nm, prod_l2_nm, prod_l3_nm,
                       case when c.cons_code = :cons_code then '선택' end as assigned
                from pi_master p
                left join pi_1 l1 on (l1.store_idx, l1.prod_l1_cd) = (p.store_idx, p.prod_l1_cd)
                left join pi_2 l2 on (l2.store_idx, l2.prod_l2_cd) = (p.store_idx, p.prod_l2_cd)
                left join pi_3 l3 on (l3.store_idx, l3.prod_l3_cd) = (p.store_idx, p.prod_l3_cd)
                left join pi_master_consignor c
                       on (c.franchise_idx, c.brand_idx, c.prod_cd) = (:franchise, p.store_idx, p.prod_cd)
                where p.store_idx = :brand and (c.cons_code = :cons_code) is not false
                  and (p.prod_l1_cd = :class_1 or :class_1 is null)
                  and (p.prod_l2_cd = :class_2) is not false and (p.prod_l3_cd = :class_3) is not false
                  and has_text(p.prod_nm, :goods)
                  and (p.bcd_no = :barcode or :barcode is null)
                order by prod_l1_nm, prod_l2_nm, prod_l3_nm, p.prod_nm, p.prod_cd)",
                   .key = {"PROD_CD"},
                   .excel = "위탁상품(%today%)",
                   .sheet = "%cons_name%",
                   .excelToReport = true,
                   .onDoubleClick = turn,
                   .actions = {{"BtnAllSelect", "전체 선택",
                                forAllListedGoods(assign, "전체를 선택하시겠습니까?")},
                               {"BtnAllCancel", "전체 해제",
                                forAllListedGoods(unassign, "[ 주의 ] 전체를 해제하시겠습니까?")}}}},
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"brand", "class"},
    });
}
