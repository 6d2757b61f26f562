#include "common/choices.h"
#include "common/login.h"
#include "common/lookups.h"
#include "screen/filters/filters.h"
#include "stock/stores/entry_panel.h"
#include "stock/stores/screens.h"

using namespace stock::stores;

namespace {

enum { Goods, Lines, Offer };

RowEditor lineEditor()
{
    RowEditor editor = entryPanel(
        {.table = "erp_recipe_input",
         .code = "re_in_cd",
         .owner = ownStore,
         .parents = {"re_prod_cd"},
         .codes = {CodeRule::Database},
         .stamps = {stamp::time("re_in_date", "yyyy-MM-dd").whenNew()}},
        {chosenField("re_prod_cd", "EditProdName", "상품명",
                     "select prod_cd, prod_nm from pi_master where store_idx = :own_store"),
         Field("re_in_cd", "EditCD", "코드", 6).readOnly().beside(), materialField("re_mat_cd"),
         Field("re_in_date", "EditDate", "등록일자", 10).readOnly().beside(),
         Field("re_amount", "EditAmount", "사용량", Field::Number).decimals(3).mayBeNegative().initially("0"),
         Field("re_rate", "EditRate", "수율", Field::Number)
             .upTo(4)
             .mayBeNegative()
             .initially("100")
             .unit("%")
             .beside(),
         Field("re_in_use_yn", "EditUseYN", "사용여부", useChoices()).initially("Y")},
        {notZero("re_amount", "사용량을 입력하여 주십시오."), notZero("re_rate", "수율을 입력하여 주십시오."),
         required("re_mat_cd", "자재를 선택하여 주십시오."),
         required("re_in_use_yn", "사용 여부를 선택하여 주십시오."),
         whenNew(unique("re_mat_cd", "이미 등록된 자재입니다! 다른 자재를 선택하여 주십시오."))});
    editor.isBelow = true;
    editor.loaded = RowEditor::ByRow;
    editor.onShown = [](Form& form) {
        if (form.isNew()) form.setValue("re_in_date", QDate::currentDate().toString(Qt::ISODate));
    };
    editor.noParent = "상품등록을 먼저하여 주십시오.";
    return editor;
}

Choices goodsClasses(const FilterBar&, const QString& large, const QString& middle)
{
    const int level = 1 + !large.isEmpty() + !middle.isEmpty();
    const QStringList virtualOnes =
        LookupFieldValue("select string_agg(:code, ',') from :classes where store_idx = :store and "
                         "upper(virtual) is distinct from 'N'",
                         {{"code", db::Name(QString("prod_l%1_cd").arg(level))},
                          {"classes", db::Name(QString("pi_%1").arg(level))},
                          {"store", GetStoreIdx()}})
            .split(',');
    Choices choices = goodsClassChoices(level, GetStoreIdx(), level == 3 ? middle : large);
    choices.removeIf([&](const Choice& choice) { return virtualOnes.contains(choice.code); });
    return choices;
}

void connectRecipe(ReportScreen& screen)
{
    RowEditorPanel& panel = editorOf(screen, Lines);
    Form& form = panel.form();
    // What was begun belongs to the goods before.
    QObject::connect(&screen.grid(Lines), &grid::Grid::filled, &form, [&] {
        const auto goods = screen.grid(Goods).currentRow();
        const bool isOther = goods && goods->text("re_prod_cd") != form.value("re_prod_cd");
        if (form.isNew() && screen.grid(Lines).lineCount() == 0 && isOther) form.startNew();
    });
    whenTaken(screen.grid(Goods), [&](const db::Row&) { panel.startNew(); });
    QObject::connect(&screen.grid(Lines), &grid::Grid::clicked, &panel, &RowEditorPanel::load);
    whenTaken(screen.grid(Offer), [&](const db::Row& material) {
        // Only a line that was clicked gets another material, else it is one more line.
        if (panel.isFollowing()) panel.startNew();
        if (panel.isFollowing()) return; // what is typed there is kept
        const bool isUntouched = form.isNew() && !form.hasChanges();
        form.setValue("re_mat_cd", material.text("mat_in_cd"));
        if (isUntouched) form.countAsRead();
        form.focus("re_amount");
    });
    form.control("re_mat_cd")->setFocusProxy(&screen.grid(Offer));
    walkByEnter(panel, {"re_amount", "re_rate", "re_in_use_yn"});
}

} // namespace

void ShowRecipeInputForm()
{
    static const RowEditor editor = lineEditor();
    showToStore(
        {.name = "TfmRecipeInput",
         .title = "래시피 등록",
         .filters = {filter::disabled(filter::brand())},
         .lists =
             {{.name = "QueryProdMaste",
               .title = "상품",
               .columns = {{"prod_l1_nm", "대분류", Centre.wide(70)},
                           {"prod_l2_nm", "중분류", Centre.wide(70)},
                           {"prod_l3_nm", "소분류", Centre.wide(70)},
                           {"prod_nm", "상품명"},
                           {"sal_tot_amt", "판매단가", Money},
                           {"use_yn", "사용여부", Code},
                           {"prod_en_nm", "영문명칭"},
                           {"prod_cd", "코드", Code},
                           {"reg_dt", "등록일자", Day},
                           {"bcd_no", "바코드"},
                           {"sn", "관리번호", Centre},
                           {"wt", "중량", grid::Quantity},
                           {"wt_unit_price", "중량단가", Money}},
               .statement = R"(
                        select g.*, g.prod_cd as re_prod_cd, l.prod_l1_nm, m.prod_l2_nm, s.prod_l3_nm
                        from pi_master g
                        left join pi_1 l on (l.store_idx, l.prod_l1_cd) = (g.store_idx, g.prod_l1_cd)
                        left join pi_2 m on (m.store_idx, m.prod_l1_cd, m.prod_l2_cd) = (g.store_idx, g.prod_l1_cd, g.prod_l2_cd)
                        left join pi_3 s on (s.store_idx, s.prod_l2_cd, s.prod_l3_cd) = (g.store_idx, g.prod_l2_cd, g.prod_l3_cd)
                        where g.store_idx = :own_store and (g.prod_l1_cd = :class_1 or :class_1 is null)
                          and (g.prod_l2_cd = :class_2 or :class_2 is null) and (g.prod_l3_cd = :class_3 or :class_3 is null)
                          and (g.use_yn = :use or :use is null) and has_text(g.prod_nm, :name)
                        order by g.prod_cd)",
               .key = {"prod_cd"},
               .share = 48,
               .filters = {classFilter(goodsClasses), useFilter("EditProdUseYN", "Y"),
                           filter::text("name", "EditProdNMSh", "상품명", {.limit = 40, .tabIsEnter = true})},
               .actions = {searchList("BtnSearch", Goods)}},
              {.name = "QueryReMaste",
               .title = "레시피",
               .filled = List::ByRow,
               .columns = {{"re_in_cd", "코드", Count},
                           {"prod_nm", "상품명", Text.wide(90)},
                           {"mat_in_name", "자재명", Text.wide(90)},
                           {"re_amount", "사용량", grid::Quantity.wide(52)},
                           {"re_rate", "수율", grid::Quantity.wide(48)},
                           {"mat_in_purchase_money", "원가", Money},
                           {"ratecost", "수율 원가", grid::Quantity},
                           useColumn("re_in_use_yn"),
                           {"re_in_date", "등록일자", Day}},
               .statement = R"(
                        select r.*, :prod_nm::text as prod_nm, m.mat_in_name, m.mat_in_purchase_money,
                               m.mat_in_purchase_money * r.re_amount * r.re_rate / 100 as ratecost
                        from erp_recipe_input r
                        left join erp_material_input m on (m.store_idx, m.mat_in_cd) = (r.store_idx, r.re_mat_cd)
                        where r.store_idx = :own_store and r.re_prod_cd = :re_prod_cd order by r.re_mat_cd)",
               .key = {"re_in_cd"},
               .share = 52,
               .editor = &editor},
              {.name = "QueryMatMaste",
               .title = "자재",
               .columns = materialColumns() + purchaseColumns() +
                          grid::Columns{{"mat_in_use_yn", "사용여부", Code},
                                        {"mat_in_bar_kind", "바코드종류", Code},
                                        {"mat_in_consumer_money", "소비자가", Money}},
               .statement = R"(
                        select * from find_store_materials(:own_store, :class_1, :class_2, :class_3, :use, :barcode, :name)
                        order by mat_in_cd)",
               .key = {"mat_in_cd"},
               .band = 1,
               .filters =
                   {materialClassFilter(Sorted::ByCode, GetStoreIdx(), true), useFilter("EditMatUseYN", "Y"),
                    filter::text("barcode", "EditMatBarSh", "바코드", {.limit = 40, .tabIsEnter = true}),
                    filter::text("name", "EditMatNMSh", "자재명", {.limit = 40, .tabIsEnter = true})},
               .actions = {searchList("BtnSearch2", Offer)}}},
         .tools = Tool::Refresh,
         .searchButton = nullptr,
         .fillsAtOnce = true,
         .onOpen = connectRecipe});
}
