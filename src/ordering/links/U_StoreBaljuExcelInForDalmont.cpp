// Shipping lists in the layout of the firm Dalmont become submitted orders.
#include "ordering/links/screens.h"
#include "ordering/links/words.h"
#include "screen/dialogs/import.h"

// Statements know the columns by their letters.
static QByteArray letterOf(int column)
{
    return "col_" + QByteArray(column < 26 ? "" : "a") + char('a' + column % 26);
}

static Import shippingList()
{
    Import import{
        .name = "TfmStoreBaljuExcelInForDalmont",
        .title = "발주 엑셀 IN",
        .firstRow = 3,
        .check = R"(
            with material as (
                select new_code, min(jaje_code) as jaje_code, count(*) from ecm_jaje_master
                where franchise_idx = :franchise group by new_code),
            shop as (
                select e.bonsa_cd, min(s.store_idx) as store_idx, count(*)
                from store_scope(:user, for_vouchers => true, always_limited => true) s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                group by e.bonsa_cd)
            select x.*, concat_ws(', ', material_fault, store_fault) as faults,
                   case when coalesce(material_fault, store_fault) is null then '정상' else '오류' end as state,
                   material_fault is not null as lacks_material, store_fault is not null as lacks_store,
                   case m.count when 1 then m.jaje_code end as jaje_code, case s.count when 1 then s.store_idx end as store_idx,
                   coalesce(material_fault, store_fault) is null
                       and came_by_sheet(s.store_idx, written_day(replace(x.col_a, '-', '')), m.jaje_code, 'EXCEL IN') as is_ordered
            from :sheet x
            left join material m on m.new_code = x.col_aj
            left join shop s on s.bonsa_cd = x.cells[21]
            cross join lateral (
                select case when x.col_aj is null then '품목코드 미기입' when m.count is null then '품목코드 없음'
                            when m.count > 1 then '품목코드 중복' end,
                       case when x.col_u is null then '매장코드 미기입' when s.count is null then '매장코드 없음'
                            when s.count > 1 then '매장코드 중복' end) f (material_fault, store_fault))",
        .confirm =
            [](ImportPanel& panel) {
                panel.check(); // somebody else may have imported it since; empties the list when it fails
                return !panel.rows().isEmpty() &&
                       ordering::links::mayOrderAgain(panel.rows().where("is_ordered", "t").size());
            },
        .save = R"(
            select write_sheet_orders(jsonb_agg(l), :user, 'EXCEL IN')
            from (select line, store_idx, jaje_code, needed_number(col_b, line) as voucher,
                         needed_day(col_a, line) as ordered, needed_day(col_a, line) as shipped,
                         needed_number(col_g, line) as price, needed_number(col_h, line, is_quantity => true) as qty,
                         needed_number(col_i, line) as money, needed_number(col_j, line) as tax,
                         case needed_number(col_j, line) when 0 then '1' else '0' end as tax_sw
                  from :good g) l)",
        .texts = {.failed = "작업에 실패하였습니다.\n%1", .saveResult = "결과 확인"},
        .importsOnce = true,
        .closeButton = "BtnOK",
    };
    const QStringList captions = QString("출고일자 전표번호 창고명 바코드 품목명 출고박스 출고단가 출고량 "
                                         "출고금액 부가세 출고거래처 이력번호 도제번호 "
                                         "가공번호 도축장 비고 입고거래처 생산일자 도축장코드 "
                                         "무항생제인증번호 출고거래처코드 입고거래처코드 "
                                         "표준도축장코드 이마트도축장코드 GS도축장코드 롯데도축장코드 "
                                         "홈플러스도축장코드 코스트코도축장코드 농협바코드 "
                                         "무항농가(인증번호) GS바코드 대분류 품목대분류명 중분류 "
                                         "품목중분류명 품목코드 생협단가 증평바코드 증평제조일 "
                                         "농협40행바코드 품목보고번호 성별 등급 지육중량 생체중량 CJ바코드1 "
                                         "CJ바코드2 이마트1 이마트2 일련바코드 "
                                         "요금바코드 EX코드")
                                     .split(' ');
    const QByteArrayList numbers{"col_b", "col_f", "col_g", "col_h", "col_i", "col_j"};
    for (int i = 0; i < captions.size(); ++i) {
        const QByteArray name = letterOf(i);
        grid::Column column(name, captions[i],
                            numbers.contains(name)
                                ? grid::Quantity
                                : grid::Text.wide(std::max(90, int(captions[i].size()) * 14)));
        if (name == "col_e" || name == "col_aj") column.styled(redWhen("lacks_material"));
        if (name == "col_k" || name == "col_u") column.styled(redWhen("lacks_store"));
        import.fields += Import::Field{
            .name = name,
            .caption = captions[i],
            .codes = name == "col_aj"
                         ? "select new_code from ecm_jaje_master where franchise_idx = :franchise"
                         : nullptr};
        import.columns += column;
    }
    import.columns += grid::Columns{{"state", "상태", grid::Centre},
                                    {"store_idx", "매장코드"},
                                    {"jaje_code", "자재코드"},
                                    { "faults",
                                      "결과내용",
                                      grid::Text.wide(220) }};
    return import;
}

QStringList ShowDalmontOrderImport(QWidget* owner)
{
    return showImport(shippingList(), {}, owner).value_or(QString()).split(',', Qt::SkipEmptyParts);
}
