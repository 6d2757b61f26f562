// The texts of a material: on its label, and on the statements of orders.
#include "common/lookups.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "screen/reports/row_editor.h"

#include <QPushButton>

using namespace master::materials;

// The materials of a brand, with the columns of `texts` behind their names.
static Report textsOfMaterials(const char* name, List texts)
{
    texts.columns = Columns{{"JAJE_CODE", "자재코드", Centre}} + classColumns() +
                    Columns{{"JAJE_NAME", "자재명", Text.wide(160)}, {"STANDARD_TYPE", "규격"}} +
                    texts.columns;
    texts.key = {"JAJE_CODE"};
    return {.name = name,
            .title = "자재 라벨 관리",
            .filters = {waitingBrandFilter(filter::BrandFirst::ByLogin), filter::materialClasses(),
                        nameFilter(), useFilter()},
            .lists = {texts},
            .tools = texts.edit ? Tool::Refresh | Tool::Save : Tools(Tool::Refresh),
            .fillsAtOnce = true,
            .refusesStores = true};
}

// -- Labels

static const Choices sellerKinds{{"1", "소분/판매원"}, {"2", "제조/판매원"}};

// A material without a label begins with what the row SAMPLE says for all.
static constexpr auto storedLabel = R"(
    select m.jaje_code, m.jaje_name, coalesce(shared.expiration_date, 0) as expiration_date, shared.sales_type,
           shared.sales_text, shared.banpum, shared.fail_tel, shared.counseling_tel,
           l.materials, l.keep_condition, l.pack_type, l.jaje_note, l.nutrient, l.suger, l.box_text
    from ecm_jaje_master m
    left join edm_jaje_label l using (franchise_idx, jaje_code)
    left join edm_jaje_label shared
           on shared.franchise_idx = m.franchise_idx and shared.jaje_code = coalesce(l.jaje_code, 'SAMPLE')
    where m.franchise_idx = :franchise and m.jaje_code = :jaje_code)";

static QString SaveMaterialLabel(const Form& form)
{
    form.exec(R"(
        insert into edm_jaje_label
            (franchise_idx, jaje_code, expiration_date, sales_type, sales_text, banpum, fail_tel, counseling_tel)
        values (:franchise, :jaje_code, :expiration_date, :sales_type, :sales_text, :banpum, :fail_tel, :counseling_tel)
        on conflict do nothing)");
    form.rows().update(form.code(), form.values());
    return form.code();
}

static DialogEditor labelEditor()
{
    DialogEditor editor{
        .name = "TfmJajeLabelReg",
        .title = "자재 라벨 수정",
        .stored = Stored{.table = "edm_jaje_label", .code = "jaje_code", .write = SaveMaterialLabel},
        .fields = {Field("jaje_name", "자재명").readOnly(),
                   Field("materials", "원재료명 및 함량", Field::Memo).upTo(1000).lines(3),
                   Field("box_text", "성분", 200),
                   Field("expiration_date", "유통기간", Field::Number).upTo(4).optional().unit("일"),
                   Field("sales_type", "소분 / 제조 구분", sellerKinds).beside(),
                   Field("sales_text", "소분/제조/판매원 내용", 1000), Field("banpum", "반품 및 교환", 100),
                   Field("keep_condition", "보관조건", 100), Field("pack_type", "포장재질", 100),
                   Field("fail_tel", "부정불량식품신고", 100), Field("counseling_tel", "소비자상담실", 100),
                   Field("jaje_note", "보관 및 취급 시 주의사항", Field::Memo).upTo(1000).lines(3),
                   Field("nutrient", "영양성분", 100),
                   Field("suger", "1회제공량당함량", Field::Memo).upTo(1000).lines(3)},
        .checks = {{"expiration_date", [](const Form& form) { return form.number("expiration_date") >= 1; },
                    "유통기간을 확인해주십시오."},
                   required("sales_type", "소분/제조 구분을 선택해주십시오.")},
        .statement = storedLabel,
        .texts = {.failed = "수정작업에 실패하였습니다."},
        .buttons = {"저장"},
    };
    for (Field& text : editor.fields)
        text.untrimmed();
    return editor;
}

void ShowLabelForJajeForm()
{
    showReport(textsOfMaterials(
        "TfmLabelForJaje", {.name = "DBAdvGrid1",
                            .columns = {{"EXPIRATION_DATE", "유통기간", grid::Count},
                                        {"MATERIALS", "원재료명 및 함량"},
                                        {"BOX_TEXT", "성분"},
                                        Column("SALES_TYPE", "소분/제조", Centre).named(codesOf(sellerKinds)),
                                        {"SALES_TEXT", "소분/제조/판매원 내용"},
                                        {"BANPUM", "반품 및 교환"},
                                        {"KEEP_CONDITION", "보관조건"},
                                        {"PACK_TYPE", "포장재질"},
                                        {"FAIL_TEL", "부정불량식품신고"},
                                        {"COUNSELING_TEL", "소비자상담실"},
                                        {"JAJE_NOTE", "보관 및 취급 시 주의사항"},
                                        {"NUTRIENT", "영양성분"},
                                        {"SUGER", "1회제공량당함량"}},
                            .statement = R"(
            select jaje_code, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_name, standard_type, expiration_date, materials,
                   box_text, sales_type, sales_text, banpum, keep_condition, pack_type, fail_tel, counseling_tel,
                   jaje_note, nutrient, suger
            from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use)
            left join edm_jaje_label using (franchise_idx, jaje_code)
            order by jaje_name)",
                            .edit = editIn(labelEditor())}));
}

// -- The sentence on statements

// Statements find the sentence by the code that the material has.
static constexpr auto mark = R"(
    insert into edm_jaje_master_etc (franchise_idx, jaje_code, print_bill_use, print_bill_code)
    select :franchise, :jaje_code, 1, coalesce(min(print_bill_code) filter (where print_bill_code = (
               select print_bill_code from edm_jaje_master_etc where franchise_idx = :franchise and jaje_code = :jaje_code)),
           min(print_bill_code))
    from erp_jaje_master_bill_info where franchise_idx = :franchise and option_type = 1
    on conflict (franchise_idx, jaje_code) do update set print_bill_use = 1, print_bill_code = excluded.print_bill_code)";
static constexpr auto unmark = R"(
    update edm_jaje_master_etc set print_bill_use = 0 where franchise_idx = :franchise and jaje_code = :jaje_code)";

static void TogglePrintBillUse(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (field == "PRINT_BILL_USE")
        turning(0, "print_bill_use", mark, unmark, "작업에 실패하였습니다:%1")(screen, row, field);
}

// Only the maker adds sentences.
static void editSentence(ReportScreen&)
{
    const auto onOpen = [](FormDialog& dialog) {
        dialog.setButtons({"저장"});
        dialog.okButton->setEnabled(!dialog.form().isNew());
    };
    editRow({.name = "TfmPrintForJajeReg",
             .title = "문장 설정",
             .stored = Stored{.table = "erp_jaje_master_bill_info",
                              .code = "print_bill_code",
                              .parents = {"option_type"}},
             .fields = {Field("print_bill_text", QString(), Field::Memo)
                            .lines(6)
                            .group("발주 거래명세서 출력 문장을 등록해주십시오.")},
             .checks = {asking("저장하시겠습니까?")},
             .texts = {.failed = "저장에 실패하였습니다:%1"},
             .onOpen = onOpen},
            LookupFieldValue(R"(select min(print_bill_code) from erp_jaje_master_bill_info
                                where franchise_idx = :franchise and option_type = 1)"),
            {{"option_type", 1}});
}

void ShowPrintForJajeForm()
{
    Report report = textsOfMaterials("TfmPrintForJaje",
                                     {.name = "DBAdvGrid1",
                                      .columns = {Column("PRINT_BILL_USE", "선택상태", Centre).marked()},
                                      .statement = R"(
            select jaje_code, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_name, standard_type,
                   case print_bill_use when 1 then '선택' end as print_bill_use
            from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use)
            left join edm_jaje_master_etc using (franchise_idx, jaje_code)
            order by jaje_name)",
                                      .onDoubleClick = TogglePrintBillUse});
    report.actions = {{"BtnPrnBaljuSetup", "문장 설정", editSentence}};
    showReport(std::move(report));
}
