// The codes under which other people's books know the stores.
#include "common/choices.h"
#include "ordering/links/accounting_pickers.h"
#include "ordering/links/screens.h"
#include "ordering/links/words.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace ordering::links;

static void searchDivision(Form& form)
{
    QString division = form.value("dzn_icubu_payment");
    if (const auto settings = LoadDouzoneSettings(); settings && pickDivision(*settings, division))
        form.setValue("dzn_icubu_payment", division);
}

// Another case of its letters doesn't make a code another one.
static bool hasChanges(const Form& form)
{
    const auto differs = [&](const char* column, const char* before) {
        return form.value(column).toUpper() != form.value(before).toUpper();
    };
    return differs("bonsa_cd", "old_code") || differs("dzn_icubu_payment", "old_division") ||
           form.hasChanged("dzn_icubu_payment_use");
}

static QString writeCodes(const Form& form)
{
    if (form.hasChanged("bonsa_cd") &&
        !form.exec(
            "update directory.edm_store_erp set bonsa_cd = :bonsa_cd where erp_store_idx = :store_idx"))
        throw db::Error("the store is gone");
    const db::Params link{{"dzn_icubu_payment", form.value("dzn_icubu_payment")},
                          {"dzn_icubu_payment_use", form.value("dzn_icubu_payment_use")}};
    if (form.hasChanged("dzn_icubu_payment") || form.hasChanged("dzn_icubu_payment_use"))
        form.rows().put(form.code(), form.rows().read(form.code()).isEmpty() ? link : form.values());
    return form.code();
}

static DialogEditor editor()
{
    return {
        .name = "TfmStoreLinkCdReg",
        .title = "매장 연동코드 등록",
        .stored = Stored{.table = "erp_store_info_link_code", .code = "store_idx", .write = writeCodes},
        .fields = {Field("store_nm", "EditStoreNm", "매장명").readOnly(), Field("old_code", "").unseen(),
                   Field("old_division", "").unseen(),
                   Field("bonsa_cd", "EditBonsaCd", "코드").apart("store").group("본사코드"),
                   Field("dzn_icubu_payment", "EditDzniCubuPayment", "코드")
                       .group("더존 iCUBU 출금")
                       .button("BtnSearch", "검색", searchDivision),
                   Field("dzn_icubu_payment_use", "EditDzniCubuPaymentUse", "사용여부", inUseOrNot)},
        .checks = whileInUse("dzn_icubu_payment_use", "더존 iCUBU 출금 연동 사용을 확인해주십시오.",
                             {required("dzn_icubu_payment", "더존 iCUBU 출금 연동코드를 확인해주십시오.")}) +
                  QList<Check>{{"", hasChanges, "변경된 사항이 없습니다."}},
        .statement = R"(
            select s.store_idx, s.store_nm, e.bonsa_cd, e.bonsa_cd as old_code, l.dzn_icubu_payment,
                   l.dzn_icubu_payment as old_division,
                   case l.dzn_icubu_payment_use when 'Y' then 'Y' else 'N' end as dzn_icubu_payment_use
            from directory.ecm_store_info s
            join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            left join erp_store_info_link_code l on l.franchise_idx = :franchise and l.store_idx = s.store_idx
            where s.store_idx = :store_idx)",
        .buttons = {"저장"},
    };
}

void ShowStoreLinkCdForm()
{
    showReport({
        .name = "TfmStoreLinkCd",
        .title = "매장 연동코드 관리",
        .filters = {filter::choice("brand",
                                   {.object = "OptionBrand",
                                    .label = "매장",
                                    .choices = [](const FilterBar&) { return brandChoices("전체", true); },
                                    .width = 130}),
                    filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true}),
                    filter::choice("use", "OptionDzniCUBUPaymentUse", "더존 iCUBU 출금 사용",
                                   Choices{{"", "전체"}} + inUseOrNot)},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "가맹점명",
            .columns = {{"store_nm", "매장명", grid::Text.wide(200)},
                        {"bonsa_cd", "본사관리코드"},
                        {"dzn_icubu_payment", "더존 iCUBU 출금|연동코드", grid::Centre},
                        {"dzn_icubu_payment_use_txt", "더존 iCUBU 출금|연동 사용", grid::Centre}},
            .statement = R"(
                select s.store_idx, s.store_nm, e.bonsa_cd, l.dzn_icubu_payment,
                       case l.dzn_icubu_payment_use when 'Y' then '사용' end as dzn_icubu_payment_use_txt
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                left join erp_store_info_link_code l on l.franchise_idx = :franchise and l.store_idx = s.store_idx
                where s.store_idx = any(:stores) and (coalesce(l.dzn_icubu_payment_use, 'N') = :use or :use is null)
                order by s.store_nm)",
            .key = {"store_idx"},
            .excel = "매장 연동코드 관리",
            .edit = editIn(editor()),
        }},
        .tools = Tool::Refresh | Tool::Save | Tool::Excel,
    });
}
