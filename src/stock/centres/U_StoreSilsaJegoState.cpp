#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "stock/centres/screens.h"
#include "stock/centres/words.h"

using namespace stock::centres;

// Only the last month closed can be reopened, and only this year's current month or the one before.
static void checkReopening(const db::Params& month)
{
    const db::Row row = tenant()
                            .query(R"(
        select bool_or(close_yn = 'Y') filter (where month = :month) is true as is_closed,
               to_char(current_date, 'YYYYMM')::integer - :month::integer as age,
               bool_or(close_yn <> 'Y') filter (where month = to_char(current_date - interval '1 month', 'YYYYMM')) is true
                   as is_last_open,
               bool_or(close_yn = 'Y') filter (where month = to_char(current_date, 'YYYYMM')) is true as is_current_closed
        from count_month where store_idx = :store)",
                                   month)
                            .first();
    const int age = row.integer("age");
    if (!row.flag("is_closed")) throw Refusal("마감 상태가 아닙니다.");
    if (age != 0 && age != 1) throw Refusal("해당월은 취소가 불가능합니다.");
    if (row.flag(age == 0 ? "is_last_open" : "is_current_closed")) throw Refusal("마감 취소가 불가능합니다.");
}

static void reopenMonth(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (!field.startsWith("close_yn_")) return;
    if (!IsHeadOfficeLogin()) return ShowMsg("권한이 없습니다.");
    const QString year = row.text("base_year"), mm = QString::fromLatin1(field.right(2)),
                  store = row.text("store_idx");
    const QString failed = "마감 취소가 실패하였습니다.";
    const db::Params month{{"store", store}, {"month", year + mm}};
    if (!inTransaction(failed, [&] { checkReopening(month); })) return;
    if (!agrees(QString("%1 %2년 %3월 마감을 취소하시겠습니까?").arg(row.text("store_nm"), year, mm))) return;
    const auto reopen = [&] {
        lockOwner(store);
        checkReopening(month);
        tenant().exec("select set_count_month(:store, :month, 'N', :user)", month);
    };
    if (!inTransaction(failed, reopen)) return;
    screen.refresh();
    ShowMsg("마감 취소가 공성하였습니다.");
}

ReportScreen* ShowStoreSilsaJegoStateForm()
{
    grid::Columns columns{{"franchise_nm", "프랜차이즈"}, {"brand_nm", "브랜드"}, {"store_nm", "매장명"}};
    for (int month = 1; month <= 12; ++month)
        columns += grid::Column(("close_yn_" + QByteArray::number(month).rightJustified(2, '0')).constData(),
                                QString("%1월").arg(month), grid::Centre.wide(50))
                       .named({{"Y", "마감"}, {"N", ""}});
    return showReport({
        .name = "TfmStoreSilsaJegoState",
        .title = "매장실사재고마감현황",
        .filters = {brandByLogin(), filter::storeByPicker(), filter::emptying(filter::year("검색기간"))},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = columns,
                   .statement = R"(
                       select *
                       from (select s.store_idx, :year::text as base_year, s.store_nm, b.brand_nm, f.franchise_nm
                             from directory.ecm_store_info s
                             join directory.ecm_brand b using (brand_idx)
                             join directory.ecm_franchise f using (franchise_idx)
                             where s.store_idx = any(:stores) and s.delete_yn = 'N') s
                       left join erp_store_sale_silsa_close c using (store_idx, base_year)
                       order by brand_nm, store_nm)",
                   .key = {"store_idx"},
                   .frozen = 3,
                   .excel = "매장실사재고마감현황_(%year%)",
                   .sheet = "%year%",
                   .excelToReport = true,
                   .onDoubleClick = reopenMonth}},
        .searchButton = "BtnSearch",
    });
}
