#include "master/materials/material_dialogs.h"
#include "master/materials/words.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report_windows.h"

using namespace master::materials;

static Column flag(const char* field, const QString& caption)
{
    return Column(field, caption, Centre).named(codesOf(usedOrNot), "미사용");
}

static Columns changeColumns()
{
    return Columns{{"CREATE_DATE", "작성일", grid::Moment},
                   {"US_NAME", "등록자", Centre},
                   {"JAJE_CODE", "자재코드", Centre}} +
           classColumns() +
           Columns{{"JAJE_NAME", "자재명"},
                   {"CENTER_NAME", "출고센터"},
                   {"BAESONGCOURSE_NAME", "배송코스"},
                   {"STANDARD_TYPE", "규격"},
                   Column("TAX_SW", "과세구분", Centre).named(codesOf(taxKinds), "비과세"),
                   {"PURCHASE_UNIT", "구매단위", Centre},
                   {"BOX_QTY", "박스수량", Money},
                   {"RELEASE_UNIT", "출고단위", Centre},
                   {"RELEASE_WEIGHT", "출고중량", Money},
                   {"WEIGHT_UNIT", "중량단위", Centre},
                   {"BUY_PRICE1", "구매단가1", Money},
                   {"BUY_PRICE2", "구매단가2", Money},
                   {"STORE_PRICE", "매장단가", Money},
                   {"BRANCH_PRICE", "지사단가", Money}} +
           priceColumns("RELEASE_PRICE", "출고단가%1") +
           Columns{flag("JAJE_USE_YN", "사용여부"),
                   {"JAJE_ENG_NAME", "영문명칭"},
                   {"JAJE_ACRONYM", "약칭"},
                   {"JAJE_ORIGIN", "원산지"},
                   {"JAJE_AREA", "생산지"},
                   {"LIFE1", "유효기간1", Centre},
                   {"LIFE2", "유효기간2", Centre},
                   {"BIGO", "비고"},
                   {"BASE_PRICE", "기초단가", Money},
                   {"BASE_STOCK", "기초재고", Money},
                   {"PROPER_STOCK", "적정재고", Money},
                   flag("DIRECT_DELIVERY_YN", "직송사용여부"),
                   Column("PROFIT_TYPE", "마진구분", Centre).named(codesOf(marginKinds)),
                   {"PROFIT_PRICE", "마진금액", Money},
                   {"BARCODE_NO", "바코드번호"},
                   flag("STORE_MOVE_YN", "점간이동"),
                   Column("SAMPLE_TYPE", "샘플여부", Centre).named({{"N", "정상"}}, "샘플"),
                   {"NEW_CODE", "관리코드"},
                   flag("STORE_ACCOUNT_YN", "로얄티여부"),
                   flag("DISTRIBUTE_ACCOUNT_YN", "물류정산여부"),
                   {"REG_DT", "등록일", Centre.wide(142)},
                   {"WORK_IP", "등록IP"},
                   {"WORK_COMPUTER", "등록컴퓨터명"}};
}

void ShowMaterialChanges(QWidget* owner, const db::Row& material)
{
    const Report changes{
        .name = "TfmJajeMasterHistory",
        .title = "자재변경 이력 조회",
        .filters = {filter::period({.label = "검색기간", .firstDay = -6}),
                    filter::flag("all", "OptionAll", "전체 자재 검색")},
        // Else whoever corrects a price seems to have typed the wrong one.
        .lists = {{.name = "DBAdvGrid1",
                   .title = "* 등록자가 저장하기 직전의 내용입니다. 단가 화면과 엑셀에서 변경한 것은 "
                            "기록되지 않습니다.",
                   .columns = changeColumns(),
                   .statement = R"(
            select m.*, shelf_life_text(jaje_expiryday1) as life1, shelf_life_text(jaje_expiryday2) as life2,
                   us_name, center_name, jaje_l2_nm, jaje_l3_nm,
                   (select min(jaje_l1_nm) from ecm_jaje_pi_1 l1
                    where (l1.franchise_idx, l1.jaje_l1_cd) = (m.franchise_idx, m.jaje_l1_cd)) as jaje_l1_nm,
                   (select min(baesongcourse_name) from ecm_baesongcourse b
                    where (b.franchise_idx, b.baesongcourse_code) = (m.franchise_idx, m.course_code)) as baesongcourse_name
            from elg_ecm_jaje_master m
            left join ecm_jaje_pi_2 l2 on (l2.franchise_idx, l2.jaje_l2_cd) = (m.franchise_idx, m.jaje_l2_cd)
            left join ecm_jaje_pi_3 l3 on (l3.franchise_idx, l3.jaje_l3_cd) = (m.franchise_idx, m.jaje_l3_cd)
            left join ecm_controlcenter c on (c.franchise_idx, c.center_code) = (m.franchise_idx, m.center_code)
            left join directory.erp_user u on (u.franchise_idx, u.us_idx) = (m.franchise_idx, m.upd_user)
            where m.franchise_idx = :franchise and (m.jaje_code = :jaje_code or :all)
              and (m.center_code = :own_center or :own_center is null)
              and m.create_date >= :from::date and m.create_date < :to::date + 1
            order by m.jaje_name, m.create_date desc)"}},
        .search = "갱신",
        .fillsAtOnce = true,
    };
    ReportDialog(changes, owner, material).exec();
}

void ShowNewCodeDuplicates(QWidget* owner, const QString& code)
{
    const Report duplicates{
        .name = "TfmJajeNewCodeList",
        .title = "관리코드 - 중복 목록 ",
        .filters = {},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"JAJE_L1_NM", "대분류"},
                               {"JAJE_CODE", "자재코드", Centre},
                               {"JAJE_NAME", "자재명", Text.wide(200)},
                               Column("JAJE_USE_YN", "사용", Centre).named({{"0", "사용"}}, "중지")},
                   .statement = R"(
            select jaje_l1_nm, jaje_code, jaje_name, jaje_use_yn from classed_material
            where franchise_idx = :franchise and upper(new_code) = :code and brands is not null order by jaje_name)"}},
        .given = {{"code", code}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog dialog(duplicates, owner);
    ui::sizeWindow(dialog, {560, 340});
    dialog.exec();
}
