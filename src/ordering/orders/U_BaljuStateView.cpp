#include "ordering/orders/screens.h"

#include "common/switches.h"
#include "ordering/orders/entry/order_entry.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

using grid::Column, grid::Centre;
using ordering::orders::EntryKind;

// By type and state: "BANPUM Y".
static QList<grid::Code> stateNames()
{
    QList<grid::Code> names;
    for (const auto& [type, kind] :
         {std::pair("BALJU", EntryKind::Order), std::pair("BANPUM", EntryKind::Return),
          std::pair("DISUSE", EntryKind::Disposal)}) {
        Choices states = ordering::orders::statesOf(kind);
        if (states.first().code != "N") states += Choice{"N", "수주중"};
        for (const Choice& state : states)
            names += grid::Code{type + (' ' + state.code),
                                IsMaintenanceMode() ? state.text + '(' + state.code + ')' : state.text};
    }
    return names + QList<grid::Code>{{"other", "기타"}};
}

// Who has moved which voucher, as the database has noted it.
void ShowBaljuStateViewForm()
{
    const Choices types{{"BALJU", "발주"}, {"BANPUM", "반품"}, {"DISUSE", "폐기"}};
    showReport({
        .name = "TfmBaljuStateView",
        .title = "발주 승인 이력 조회",
        .filters = {filter::period({.label = "검색기간", .toObject = "OptionEndDate", .firstDay = -3}),
                    filter::store({.object = "OptionStoreNm", .forVouchers = true}),
                    filter::text("voucher", "OptionBaljuIdx", "전표번호"),
                    filter::choice("type", "OptionBaljuType", "전표타입", Choices{{"", "선택"}} + types)},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"create_date", "작업날짜", grid::Moment},
                        Column("store_nm", "매장명").width(150),
                        Column("balju_type", "전표타입", Centre.wide(64)).named(codesOf(types), "기타"),
                        {"balju_idx", "전표번호", Centre.wide(104)},
                        {"chulgo_date", "츨고일자", grid::Day},
                        Column("us_cls0", "업체", Centre.wide(50))
                            .named({{"CONS", "업체"}, {"STDU", "매장"}, {"CNTR", "센터"}, {"MSTR", "본사"}}),
                        Column("us_name", "작업자").width(80),
                        Column("us_code", "아이디").width(80),
                        Column("before", "변경전", Centre.wide(80)).named(stateNames()),
                        Column("after", "변경후", Centre.wide(80)).named(stateNames()),
                        Column("work_state", "작업구분", Centre.wide(64))
                            .named({{"I", "등록"}, {"U", "수정"}, {"D", "삭제"}}, "미지정")},
            .statement = R"(
                select h.*, s.store_nm, u.us_cls0, u.us_name, u.us_code,
                       case when is_known then h.balju_type || ' ' || h.from_state else 'other' end as before,
                       case when is_known then h.balju_type || ' ' || h.to_state else 'other' end as after
                from elg_erp_store_balju_state h
                cross join lateral (select h.balju_type in ('BALJU', 'BANPUM', 'DISUSE')) t (is_known)
                join directory.ecm_store_info s on s.store_idx = h.store_idx
                join directory.erp_user u on u.us_idx = h.user_id
                where h.store_idx = any(:stores) and h.create_date >= :from::date and h.create_date < :to::date + 1
                  and (h.balju_type = :type or :type is null) and has_text(h.balju_idx, replace(:voucher, '-', ''))
                order by h.create_date, h.ctid)",
            .excel = "발주승인이력_(%today%)",
            .sheet = "%today%",
            .excelToReport = true,
        }},
    });
}
