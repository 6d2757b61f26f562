#include "ordering/shipments/screens.h"

#include "common/options.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

using grid::Centre, grid::Column, grid::Columns, grid::Day, grid::Money, grid::Sum;

namespace {

// What tells the status of orders, shipments and returns apart.
struct Status {
    const char* name;
    QString title;
    QString vouchers;        // their table
    QStringList states = {}; // those that are listed; none: all
    QString periodLabel;
    const char* periodColumn;
    Columns days;
    QString workbook;
    QList<MakeFilter> filters = {};
};

// One row for each line of a voucher, the sums of each voucher below it.
Report statusReport(const Status& status)
{
    grid::Format quantity = GetQtyDisplayFormat();
    quantity.alignment = Qt::AlignHCenter;
    const QList<grid::Code> kindNames{
        {"A", "정발주"}, {"B", "기타출고"}, {"C", "직발주"}, {"D", "기타출고2"}};
    return {
        .name = status.name,
        .title = status.title,
        .filters =
            QList<MakeFilter>{
                filter::member(), filter::memberLink(), filter::brand(filter::BrandFirst::Choose),
                filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true}),
                filter::choice("kind", "optionJeonpyoKind", "전표종류", orderKindChoices()),
                filter::text("code", "editJeonpyoCd", "전표번호"), filter::ownCenter({.label = "센터 선택"}),
                filter::period({.label = status.periodLabel})} +
            status.filters,
        .lists = {{
            .name = "AdvStringGrid8",
            .columns =
                status.days +
                Columns{Column("JEONPYO_CODE", "전표번호", Centre).width(95).oncePerGroup(),
                        Column("STORE_NM", "매장명", Centre).width(140).oncePerGroup(),
                        Column("CENTER_NAME", "관할센터", Centre).width(104).oncePerGroup(),
                        Column("JEONPYO_KIND", "전표종류", Centre).named(kindNames, "기타").oncePerGroup(),
                        Column("JAJE_NAME", "자재명", Centre).width(130),
                        Column("UNIT_QTY", "수량", quantity),
                        Column("RELEASE_UNIT", "단위", Centre),
                        Column("STANDARD_TYPE", "규격", Centre).width(130),
                        {"RELEASE_PRICE", "단가", Money, Sum},
                        {"MONEY_SUM", "금액", Money, Sum},
                        {"TAX_SUM", "부가세", Money, Sum},
                        {"TOTAL_SUM", "합계", Money, Sum}},
            .statement = R"(
                select v.balju_date, v.chulgo_date, v.jeonpyo_code, s.store_nm, c.center_name, v.jeonpyo_kind,
                       m.jaje_name, case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as release_unit,
                       m.standard_type, l.unit_qty, l.release_price,
                       l.money_sum, l.tax_sum, l.total_sum, concat(v.home, v.balju_idx) as voucher
                from :vouchers v
                join :lines l on l.home = v.home and l.balju_idx = v.balju_idx
                join directory.ecm_store_info s on s.store_idx = v.store_idx
                join directory.ecm_brand b on b.brand_idx = s.brand_idx
                join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = l.jaje_code
                left join ecm_controlcenter_all c on c.franchise_idx = b.franchise_idx and c.center_code = v.center_code
                where v.store_idx = any(:stores)
                  and (v.center_code = :own_center or :own_center is null)
                  and v.:period >= :from::date and v.:period < :to::date + 1
                  and (v.jeonpyo_state = any(:states) or :states::text[] is null)
                  and (v.jeonpyo_state = :state or :state is null)
                  and (v.jeonpyo_kind = :kind or :kind is null)
                  and (v.jeonpyo_code = :code or :code is null)
                  and (v.center_code = :center or :center is null)
                order by case when :by_opening then s.shop_open_date end, v.store_idx, s.store_nm, v.jeonpyo_code,
                         voucher, l.balju_list_idx)",
            .breaks = {{"VOUCHER"}},
            .excel = status.workbook + "(%period%)",
            .sheet = "%period%",
            .excelWhenEmpty = true,
        }},
        .actions = {{"btnReset", "초기화",
                     [](ReportScreen& screen) {
                         screen.filters().reset();
                         screen.search();
                     }}},
        .given = {{"vouchers", db::Name(status.vouchers + "_all")},
                  {"lines", db::Name(status.vouchers + "_list_all")},
                  {"period", db::Name(status.periodColumn)},
                  {"states", db::Value::anyOf(status.states)},
                  {"state", ""},
                  {"by_opening", false}},
        .searchedBy = {"member", "brand", "center"},
    };
}

} // namespace

void ShowOrderPresentConditionForm()
{
    showReport(statusReport({
        .name = "TfmOrderPresentCondition",
        .title = "매장 별 발주 현황",
        .vouchers = "erp_store_balju",
        .states = {"A"},
        .periodLabel = "조회일자",
        .periodColumn = "balju_date",
        .days = {Column("BALJU_DATE", "발주일자", Day).oncePerGroup()},
        .workbook = "매장별발주현황",
    }));
}

void ShowChulgoPresentConditionForm()
{
    QList<MakeFilter> byOpening;
    if (IsStoreOpeningOrderClient())
        byOpening += filter::flag("by_opening", "cbFirstOpenShop", "최초 오픈 일자별 정렬");
    showReport(statusReport({
        .name = "TfmChulgoPresentCondition",
        .title = "매장 별 출고 현황",
        .vouchers = "erp_store_balju",
        .states = {"B", "C"},
        .periodLabel = "출고일자",
        .periodColumn = "chulgo_date",
        .days = {Column("BALJU_DATE", "발주일자", Day).oncePerGroup(),
                 Column("CHULGO_DATE", "출고일자", Day).oncePerGroup()},
        .workbook = "매장별출고현황",
        .filters = byOpening,
    }));
}

void ShowBanpumPresentConditionForm()
{
    showReport(statusReport({
        .name = "TfmBanpumPresentCondition",
        .title = "매장 별 반품 현황",
        .vouchers = "erp_store_banpum",
        .periodLabel = "반품일자",
        .periodColumn = "balju_date",
        .days = {Column("BALJU_DATE", "반품등록일자", Day).oncePerGroup(),
                 Column("CHULGO_DATE", "반품확정일자", Day).oncePerGroup()},
        .workbook = "매장별반품현황",
        .filters = {filter::choice(
            "state", "optionJeonpyoState", "전표상태",
            {{"", "선택하세요"}, {"N", "반품준비중"}, {"Y", "반품등록"}, {"A", "반품확정"}})},
    }));
}
