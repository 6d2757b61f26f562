#include "common/login.h"
#include "screen/filters/filters.h"
#include "stock/stores/entry_panel.h"
#include "stock/stores/screens.h"

using namespace stock::stores;

namespace {

enum { Materials, Suppliers, Prices };

RowEditor priceEditor()
{
    RowEditor editor = entryPanel(
        {.table = "erp_material_cost_input",
         .code = "mc_in_cd",
         .owner = ownStore,
         .parents = {"mc_mat_cd"},
         .codes = {CodeRule::Database},
         .stamps = {stamp::time("mc_in_date", "yyyy-MM-dd").whenNew()}},
        {Field("mc_in_cd", "EditCD", "코드", 6).readOnly(), materialField("mc_mat_cd"),
         chosenField("mc_com_cd", "EditComName", "거래처명",
                     "select com_in_cd, com_in_name from erp_company_input where store_idx = :own_store"),
         Field("mc_mat_pu_cost", "EditMatCost", "구매단가", Field::Number).mayBeNegative().initially("0"),
         Field("mc_in_use_yn", "EditUseYN", "사용여부", useChoices()).initially("Y"),
         Field("mc_in_date", "EditDate", "등록일자", 10).readOnly()},
        {notZero("mc_mat_pu_cost", "구매단가을 입력하여 주십시오."),
         {"mc_com_cd", [](const Form& form) { return form.choices("mc_com_cd").size() > 1; },
          "거래처등록을 먼저하여 주십시오."},
         required("mc_com_cd", "거래처를 선택하여 주십시오."),
         required("mc_in_use_yn", "사용 여부를 선택하여 주십시오.")});
    editor.loaded = RowEditor::ByClick;
    editor.onShown = [](Form& form) {
        if (form.isNew()) form.setValue("mc_in_date", QDate::currentDate().toString(Qt::ISODate));
    };
    editor.noParent = "자재등록을 먼저하여 주십시오.";
    return editor;
}

// A new price of the current material begins as its own purchase price.
void ResetPriceEntry(ReportScreen& screen)
{
    Form& form = editorOf(screen, Prices).form();
    form.startNew();
    if (const auto material = screen.grid(Materials).currentRow())
        form.setValue("mc_mat_pu_cost", material->decimal("mat_in_purchase_money").rounded(0).toString());
    form.countAsRead();
}

void connectPrices(ReportScreen& screen)
{
    Form& form = editorOf(screen, Prices).form();
    QObject::connect(&screen.grid(Prices), &grid::Grid::filled, &form, [&] {
        if (form.isNew() && !form.hasChanges()) ResetPriceEntry(screen);
    });
    whenTaken(screen.grid(Materials), [&](const db::Row&) {
        if (!screen.mayDropChanges()) return;
        ResetPriceEntry(screen);
        form.focus("mc_mat_pu_cost");
    });
    whenTaken(screen.grid(Suppliers), [&](const db::Row& supplier) {
        if (!form.isNew() && form.value("mc_com_cd") != supplier.text("com_in_cd")) {
            if (!screen.mayDropChanges()) return;
            ResetPriceEntry(screen);
        }
        const bool isTyped = form.hasChanges();
        form.setValue("mc_com_cd", supplier.text("com_in_cd"));
        if (!isTyped) form.countAsRead();
    });
    form.control("mc_com_cd")->setFocusProxy(&screen.grid(Suppliers));
    walkByEnter(editorOf(screen, Prices), {"mc_mat_pu_cost", "mc_in_use_yn", "mc_in_date"});
}

} // namespace

void ShowMaterialCostInputForm()
{
    static const RowEditor editor = priceEditor();
    grid::Columns ofSuppliers = supplierColumns();
    ofSuppliers.swapItemsAt(4, 5);
    showToStore(
        {.name = "TfmMaterialCostInput",
         .title = "자재별 거래처 등록",
         .filters = {filter::disabled(filter::brand())},
         .lists =
             {{.name = "GridMaterial",
               .title = "자재",
               .columns =
                   materialColumns() + grid::Columns{{"mat_in_use_yn", "사용여부", Code}} + purchaseColumns(),
               .statement = R"(
                        select *, mat_in_cd as mc_mat_cd from find_store_materials(:own_store, :class_1, :class_2, :class_3, :use, :barcode)
                        where mat_in_name like concat('%', :name::text, '%') escape '' order by mat_in_cd)",
               .key = {"mat_in_cd"},
               .share = 68,
               .filters = {materialClassFilter(Sorted::ByCode, GetStoreIdx()), useFilter("EditMatUseYN", "Y"),
                           filter::text("barcode", "EditBCD_Search", "바코드",
                                        {.limit = 13, .tabIsEnter = true}),
                           filter::text("name", "EditMatNMSh", "자재명", {.limit = 40, .tabIsEnter = true})},
               .actions = {searchList("BtnSearch", Materials)}},
              {.name = "GridCompany",
               .title = "거래처",
               .columns = ofSuppliers,
               .statement = R"(
                        select * from erp_company_input
                        where store_idx = :own_store and (com_in_use_yn = :use or :use is null)
                          and com_in_name like concat('%', :name::text, '%') escape '' order by com_in_cd)",
               .key = {"com_in_cd"},
               .share = 32,
               .filters = {filter::text("name", "EditComNMSh", "거래처명", {.limit = 40, .tabIsEnter = true}),
                           useFilter("EditComUseYN", "Y")},
               .actions = {searchList("bsSkinButton1", Suppliers)}},
              {.name = "GridMatCost",
               .title = "구매단가",
               .filled = List::ByRow,
               .of = "GridMaterial",
               .columns = {{"mname", "자재명"},
                           {"cname", "거래처명"},
                           {"mc_acc_cd", "순차", Count},
                           {"mc_mat_pu_cost", "구매단가", Money},
                           useColumn("mc_in_use_yn", "사용"),
                           {"mc_in_date", "등록일자", Day},
                           {"mc_in_cd", "코드", Count}},
               .statement = R"(
                        select p.*, :mat_in_name::text as mname, c.com_in_name as cname
                        from erp_material_cost_input p
                        left join erp_company_input c on (c.store_idx, c.com_in_cd) = (p.store_idx, p.mc_com_cd)
                        where p.store_idx = :own_store and p.mc_mat_cd = :mc_mat_cd order by p.mc_com_cd, p.mc_acc_cd)",
               .key = {"mc_in_cd"},
               .band = 1,
               .editor = &editor}},
         .tools = {},
         .searchButton = nullptr,
         .fillsAtOnce = true,
         .onOpen = connectPrices});
}
