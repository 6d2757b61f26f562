#include "stock/stores/words.h"

#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/filters/cascade_filter.h"
#include "screen/reports/report.h"
#include "subjects/partner_pickers.h"

namespace stock::stores {

Choices useChoices()
{
    return wordChoices({"Y", "N"});
}

Choices wordChoices(const QStringList& words)
{
    Choices choices{{"", "선택"}};
    for (const QString& word : words)
        choices += Choice{word, word};
    return choices;
}

Column useColumn(const char* field, const QString& caption, const QString& other)
{
    return Column(field, caption, Code)
        .named({{"Y", "사용"}, {"y", "사용"}, {"N", "중지"}, {"n", "중지"}}, other);
}

grid::Columns materialColumns()
{
    return {{"mat_in_cd", "코드", Code},          {"mat_in_name", "자재명"},
            {"lname", "대분류", Centre.wide(70)}, {"mname", "중분류", Centre.wide(70)},
            {"sname", "소분류", Centre.wide(70)}, {"mat_in_standard", "규격", Centre.wide(70)}};
}

grid::Columns supplierColumns()
{
    return {{"com_in_cd", "코드", Code},
            {"com_in_name", "거래처명"},
            {"com_in_ceo_name", "대표자명", Centre},
            {"com_in_business_license", "사업자번호", Centre},
            Column("com_in_business_kind", "개인/법인", Code).named({{"1", "개인"}, {"2", "법인"}}, "미지정"),
            useColumn("com_in_use_yn", "사용여부", "미지정"),
            {"com_in_registration_number", "주민/법인번호", Centre},
            {"com_in_business_type", "업종", Centre},
            {"com_in_business_condition", "업태", Centre},
            {"com_in_responsibility", "담당자", Centre},
            {"com_in_responsibility_tel", "담당자연락처"},
            {"com_in_tel", "전화번호"},
            {"com_in_fax", "팩스번호"},
            {"com_in_email", "EMail"},
            {"com_in_remark", "REMARK"},
            {"com_in_postal_code", "우편번호", Code},
            {"com_in_address", "주소"},
            {"com_in_detail_address", "상세주소"},
            {"com_in_bank", "은행", Centre},
            {"com_in_account_number", "계좌번호"},
            {"com_in_user_code", "관리코드", Code},
            {"com_in_date", "등록일자", Day}};
}

Choices classChoices(const QString& store, Sorted sorted, const QString& large, const QString& middle)
{
    return choicesOf(
        R"(
        select code, mat_class_name
        from erp_material_class_input,
             coalesce(nullif(mat_class_s1_cd, '0000'), nullif(mat_class_m1_cd, '0000'), mat_class_l1_cd) code
        where store_idx = :store
          and case when :large::text is null then mat_class_m1_cd = '0000' and mat_class_s1_cd = '0000'
                   when :middle::text is null then mat_class_l1_cd = :large and mat_class_m1_cd <> '0000' and mat_class_s1_cd = '0000'
                   else mat_class_l1_cd = :large and mat_class_m1_cd = :middle and mat_class_s1_cd <> '0000' end
        order by case when :by_name then mat_class_name end, code)",
        {{"store", store},
         {"large", large},
         {"middle", middle},
         {"by_name", sorted == Sorted::ByName || (sorted == Sorted::LargeByCode && !large.isEmpty())}});
}

MakeFilter classFilter(const ClassesBelow& below, bool isSecond)
{
    return [=](FilterBar& bar) {
        const auto choices = [&bar, below](int level, const QString& above) {
            if (level < 3) return below(bar, level == 2 ? above : QString(), {});
            return below(bar, QString::fromUtf8(bar.value("class_1")->text()), above);
        };
        return new CascadeFilter(
            bar, "class",
            {.levels = {{"class_1", isSecond ? "EditLargeGroupMat" : "EditLargeGroupSh", "대분류"},
                        {"class_2", isSecond ? "EditMiddleGroupMat" : "EditMiddleGroupSh", "중분류"},
                        {"class_3", isSecond ? "EditSmallGroupMat" : "EditSmallGroupSh", "소분류"}},
             .choices = choices,
             .after = "store"});
    };
}

MakeFilter materialClassFilter(Sorted sorted, const QString& store, bool isSecond)
{
    return classFilter(
        [=](const FilterBar& bar, const QString& large, const QString& middle) {
            return classChoices(store.isEmpty() ? bar.codeOf("store") : store, sorted, large, middle);
        },
        isSecond);
}

MakeFilter useFilter(const char* object, const QString& initial)
{
    return filter::choice("use", object, "사용", useChoices(), initial);
}

QList<MakeFilter> storeFilters(const QString& missing)
{
    return {filter::brand(filter::BrandFirst::ByLogin, {.label = "브랜드"}), filter::oneStore(missing)};
}

MakeFilter supplierFilter(const QString& label)
{
    return [label](FilterBar& bar) {
        const auto find = [&bar](QString& code, QString& name) {
            const QString store = bar.codeOf("store");
            if (store.isEmpty()) ShowMsg("매장을 먼저 선택해주십시오.");
            return !store.isEmpty() && SearchClientCompany(store, code, name);
        };
        const auto all = [&bar] {
            return choicesOf(
                "select com_in_cd, com_in_name from erp_company_input where store_idx = any(:stores)",
                {{"stores", filter::storesOfBox(bar)}});
        };
        // A typed name may mean something in another store too.
        struct Supplier : LookupFilter {
            using LookupFilter::LookupFilter;
            void refill() override
            {
                if (!code().isEmpty()) reset();
            }
        };
        return new Supplier(bar, "supplier",
                            {.object = "OptionCom",
                             .label = label,
                             .find = find,
                             .all = all,
                             .picksOnEnter = true,
                             .after = "store"});
    };
}

MakeFilter lastWeek(const QString& label, const char* useObject)
{
    return filter::period({.label = label,
                           .fromObject = "EditStDateSh",
                           .toObject = "EditEndDateSh",
                           .firstDay = -7,
                           .useObject = useObject});
}

MakeFilter secondLastWeek(const QString& label)
{
    return filter::period({.label = label,
                           .fromObject = "EditInStdateSh",
                           .toObject = "EditInEndDateSh",
                           .from = "from_2",
                           .to = "to_2",
                           .firstDay = -7,
                           .useObject = "MINDateBox"});
}

void showToStore(Report report)
{
    if (!IsStoreLogin()) return ShowMsg("열람 권한이 없습니다.");
    showReport(std::move(report));
}

std::function<void(ReportScreen&)> exportUnopened(int list)
{
    return [list](ReportScreen& screen) {
        if (screen.grid().lineCount() == 0) return;
        ExportWorkbookToExcel(screen.expand(screen.report().lists[list].excel, list), screen.sheets(),
                              {.opens = false});
    };
}

grid::Columns ownerColumns()
{
    return IsStoreLogin()
               ? grid::Columns()
               : grid::Columns{{"brand_nm", "브랜드", Text.wide(90)}, {"store_nm", "매장", Text.wide(90)}};
}

} // namespace stock::stores
