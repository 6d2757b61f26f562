#include "common/dm.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

using namespace master::company;

// Without a form the stores return to the franchise's; their own one stays stored.
static Action setForm(const char* name, const QString& caption, const char* form)
{
    const auto SetStoreOrderFormType = [=](ReportScreen& screen) {
        const QStringList stores = storesMeant(screen, 0, "매장을 선택해주십시오.");
        if (stores.isEmpty()) return;
        const QString count = grid::Count.text(QString::number(stores.size()));
        if (!agrees("선택하신 매장은 " + count + "건 입니다.\r" + caption + "으로 설정하시겠습니까?")) return;
        const bool isDone = inTransaction("작업에 실패하였습니다:%1", [&] {
            tenant().exec(R"(
                merge into erp_store_ext e using unnest(:stores::text[]) s (store_idx) on e.store_idx = s.store_idx
                when matched and :form::text is null then update set bfts_default = 'Y'
                when matched then update set balju_form_type_store = :form, bfts_default = 'N'
                when not matched and :form is not null then
                    insert (store_idx, balju_form_type_store, bfts_default) values (s.store_idx, :form, 'N'))",
                          {{"stores", stores}, {"form", form}});
        });
        if (!isDone) return;
        screen.grid().untick();
        screen.refresh();
    };
    return {name, caption, SetStoreOrderFormType};
}

static const Report erpStoreExt{
    .name = "TfmErpStoreExt",
    .title = "매장 발주타입 설정",
    .filters = {filter::waitingBrand(filter::BrandFirst::All), filter::store()},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {grid::Column::tick(),
                    {"STORE_IDX", "매장코드", grid::Centre},
                    {"BRAND_NM", "브랜드명"},
                    {"STORE_NM", "매장명"},
                    grid::Column("FORM_TYPE", "발주타입", grid::Centre)
                        .named({{"POS_TYPE", "포스방식"}}, "목록방식"),
                    yesOrNo("BFTS_DEFAULT", "설정", "기본", "지정")},
        .statement = R"(
            select store_idx, b.brand_nm, s.store_nm, coalesce(e.bfts_default, 'Y') as bfts_default,
                   coalesce(case coalesce(e.bfts_default, 'Y')
                                when 'Y' then franchise_option(:franchise, 'BALJU_FORM_TYPE_STORE')
                                else e.balju_form_type_store
                            end, 'POS_TYPE') as form_type
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            left join erp_store_ext e using (store_idx)
            where store_idx = any(:stores) and s.delete_yn = 'N'
            order by s.store_nm)",
        .key = {"STORE_IDX"},
    }},
    .actions = {setForm("BtnPosType", "포스방식", "POS_TYPE"),
                setForm("BtnGridType", "목록방식", "GRID_TYPE"), setForm("BtnDefault", "기본방식", "")},
    .tools = Tool::Refresh,
    .fillsAtOnce = true,
};

void ShowErpStoreExtForm()
{
    showReport(erpStoreExt);
}
