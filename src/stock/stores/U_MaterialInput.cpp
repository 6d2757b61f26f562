#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "screen/filters/cascade_filter.h"
#include "screen/filters/filters.h"
#include "screen/reports/buttons.h"
#include "screen/reports/row_editor.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"
#include "subjects/launchers.h"

using namespace stock::stores;

namespace {

constexpr auto lastClasses = "MATERIALINPUT_LAST_CD";
const std::pair<const char*, const char*> classSettings[]{{"mat_in_class_l1_cd", "LARGECODE"},
                                                          {"mat_in_class_m1_cd", "MIDDLECODE"},
                                                          {"mat_in_class_s1_cd", "SMALLCODE"}};

// A material without a class of that level has '0000' there.
Field::Offer classesOfLevel(int level)
{
    return [level](const Form& form) {
        const QString large = level > 1 ? form.value("mat_in_class_l1_cd") : QString(),
                      middle = level > 2 ? form.value("mat_in_class_m1_cd") : QString();
        Choices choices{{level == 1 ? "" : "0000", "선택"}};
        if (level == 1 || (!large.isEmpty() && (level == 2 || (!middle.isEmpty() && middle != "0000"))))
            choices += classChoices(GetStoreIdx(), Sorted::ByName, large, middle);
        return choices;
    };
}

void presetNew(FormDialog& dialog)
{
    Form& form = dialog.form();
    if (!form.isNew()) return;
    TIniInfo& settings = TDM::instance().IniInfo;
    for (const auto& [column, key] : classSettings)
        if (const QString code = settings.ReadString(lastClasses, key);
            std::ranges::count(form.choices(column), code, &Choice::code))
            form.setValue(column, code);
    QObject::connect(&dialog, &QDialog::accepted, [&] {
        for (const auto& [column, key] : classSettings)
            settings.WriteString(lastClasses, key, form.value(column).remove("0000"));
    });
}

Check offered(const char* column, const QString& message)
{
    return {column,
            [column](const Form& form) {
                const QString code = form.value(column).trimmed();
                return !code.isEmpty() && std::ranges::count(form.choices(column), code, &Choice::code) > 0;
            },
            message};
}

DialogEditor materialEditor()
{
    const Choices units = systemChoices(SystemList::Units), yesNo{{"Y", "Y"}, {"N", "N"}};
    const QString today = QDate::currentDate().toString(Qt::ISODate);
    const auto number = [](const char* column, const char* object, const QString& label) {
        return Field(column, object, label, Field::Number).initially("0");
    };
    const auto labelKinds = [](const Form& form) {
        return form.choicesOf(
            "select bar_kind, bar_name from erp_barcode_information where store_idx = :own_store");
    };
    return {
        .name = "TfmMaterialInputDetail",
        .title = "자재등록 / 수정",
        .stored = Stored{.table = "erp_material_input",
                         .code = "mat_in_cd",
                         .owner = ownStore,
                         .codes = {CodeRule::Database},
                         .stamps = {stamp::time("mat_in_date", "yyyy-MM-dd").whenNew(),
                                    stamp::time("mat_in_last_date", "yyyy-MM-dd")}},
        .fields =
            {Field("mat_in_cd", "EditProdCD", "코드", 8).readOnly().initially("자동생성").group("기본 정보"),
             Field("mat_in_class_l1_cd", "EditLargeGroup", "대분류").offering(classesOfLevel(1)),
             Field("mat_in_class_m1_cd", "EditMiddleGroup", "중분류")
                 .after("mat_in_class_l1_cd", classesOfLevel(2)),
             Field("mat_in_class_s1_cd", "EditSmallGroup", "소분류")
                 .after("mat_in_class_m1_cd", classesOfLevel(3)),
             Field("mat_in_name", "EditProdNM", "자재명", 40),
             Field("mat_in_eng_name", "EditProdENNM", "영문명칭", 40),
             Field("mat_in_standard", "EditSPEC", "규격", 20),
             Field("mat_in_management_cd", "EditMgrCD", "관리코드", 4),
             // A scanner ends its code with Enter, which must not save half a row.
             Field("mat_in_barcode", "EditBCD_NO", "바코드", 16).latin().onEnter(&Form::focusNext),
             Field("mat_in_bar_kind", "EditBarKind", "바코드종류").offering(labelKinds).initially("01"),
             Field("mat_in_country", "EditORGCD", "원산지", 20),
             Field("mat_in_production", "EditMFRCD", "생산지", 20),
             Field("mat_in_bigo", "EditBigo", "비고", 60),
             Field("mat_in_purchase_unit", "EditSN", "구매단위", units)
                 .initially("01")
                 .groupBeside("구매 / 재고"),
             number("mat_in_purchase_weight", "EditWT", "구매중량"),
             Field("mat_in_weight_unit", "EditUnit", "중량단위", units).initially("01"),
             number("mat_in_purchase_money", "EditPURTOTAMT", "구매단가").decimals(2),
             Field("mat_in_tax_division", "EditTAXSW", "과/면세", systemChoices(SystemList::TaxKinds))
                 .initially("1"),
             number("mat_in_sale_money", "EditSALTOTAMT", "판매단가"),
             number("mat_in_consumer_money", "EditConsumer", "소비자가"),
             number("mat_in_valid_date", "EditValidDate", "유효기간").unit("일"),
             Field("mat_in_stock_yn", "EditINV_YN", "재고YN", yesNo).initially("N"),
             number("mat_in_propriety_stock", "EditSfInvQty", "적정재고"),
             Field("mat_in_use_yn", "EditUseYN", "사용여부", yesNo),
             Field("mat_in_date", "EditRegDT", "등록일자", 10).readOnly().initially(today),
             Field("mat_in_last_date", "EditLastDate", "최종수정일", 10).readOnly().initially(today)},
        .checks = {offered("mat_in_class_l1_cd", "대분류코드를 확인해주십시오."),
                   required("mat_in_name", "자재명을 확인해주십시오."),
                   unique("mat_in_name", "자재명이 이미 존재합니다.", StoredRows::Among{.anyCase = true}),
                   offered("mat_in_purchase_unit", "구매단위를 확인해주십시오."),
                   offered("mat_in_weight_unit", "중량단위를 확인해주십시오."),
                   offered("mat_in_tax_division", "과/면세를 확인해주십시오."),
                   offered("mat_in_bar_kind", "바코드종류를 확인해주십시오."),
                   unique("mat_in_barcode", "바코드가 이미 존재합니다.", StoredRows::Among{.anyCase = true})},
        .texts = {.failed = "등록 작업에 실패하였습니다.", .changeFailed = "수정 작업에 실패하였습니다."},
        .onOpen = presetNew};
}

void OpenMaterialLabelDialog(ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (!row) return;
    const QString barcode = row->text("mat_in_barcode").trimmed();
    if (barcode.isEmpty()) return ShowMsg("바코드가 등록되어 있지 않습니다.");
    launch::ShowBarCodePrint(&screen, {GetStoreIdx(), row->text("mat_in_cd"), row->text("mat_in_name"),
                                       barcode, row->text("mat_in_sale_money")});
}

void beginWithFirstClass(ReportScreen& screen)
{
    screen.filters().find<CascadeFilter>()->chooseFirstClass();
    screen.search();
}

} // namespace

void ShowMaterialInputForm()
{
    showToStore({.name = "TfmMaterialInput",
                 .title = "자재 등록",
                 .filters = {filter::disabled(filter::brand()),
                             materialClassFilter(Sorted::ByName, GetStoreIdx()), useFilter("EditUseSearch"),
                             filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                             filter::text("name", "EditProdNMSh", "자재명", {.limit = 40})},
                 .lists = {{.name = "cxGrid1",
                            .columns = materialColumns() +
                                       grid::Columns{{"pimaster_unit_gb_name", "구매단위", Code},
                                                     {"mat_in_purchase_weight", "구매중량", Count},
                                                     {"mat_in_purchase_money", "구매단가", Amount},
                                                     {"pimaster_tax_sw_name", "과/면세", Centre},
                                                     {"mat_in_sale_money", "판매단가", Money},
                                                     {"mat_in_management_cd", "관리코드", Code},
                                                     {"mat_in_barcode", "바코드"},
                                                     {"mat_in_date", "등록일", Day},
                                                     useColumn("mat_in_use_yn"),
                                                     {"mat_in_bar_kind", "바코드종류", Code},
                                                     {"mat_in_consumer_money", "소비자금액", Money}},
                            .statement = R"(
                        select * from find_store_materials(:own_store, :class_1, :class_2, :class_3, :use, :barcode, :name) m
                        where pimaster_unit_gb_name is not null and pimaster_tax_sw_name is not null
                          and (not :only_goods or exists (
                                   select from pi_master g where (g.store_idx, g.prod_cd, g.virtual) = (m.store_idx, m.prodcd, 'N')))
                        order by mat_in_name)",
                            .key = {"mat_in_cd"},
                            .excel = "자재 등록",
                            .edit =
                                [](ReportScreen&, const std::optional<db::Row>& row) {
                                    return editRow(materialEditor(),
                                                   row ? row->text("mat_in_cd") : QString());
                                }}},
                 .actions = {{.name = "BtnBar",
                              .caption = "바코드출력",
                              .run = OpenMaterialLabelDialog,
                              .shown = [](ReportScreen&) { return bool(launch::ShowBarCodePrint); }}},
                 .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Excel,
                 .commands = {{Tool::Excel, exportOrSay(0, "엑셀저장 할 데이터가 없습니다.")}},
                 .given = {{"only_goods", ListsOnlyMaterialsOfGoods()}},
                 .searchButton = "BtnSearch",
                 .searchedBy = {"class", "use"},
                 .onOpen = beginWithFirstClass});
}
