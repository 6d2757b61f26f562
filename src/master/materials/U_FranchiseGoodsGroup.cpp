#include "common/choices.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "master/materials/chosen.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "screen/reports/row_editor.h"

#include <QPushButton>

using namespace master::materials;

namespace {

struct Level {
    QString name;
    const char *table, *code, *text;
    const char *grid, *searchBox, *searchButton, *saveButton, *newButton;
    const char* statement;
};

const Level large{"대분류",
                  "ecm_jaje_pi_1",
                  "jaje_l1_cd",
                  "jaje_l1_nm",
                  "DBAdvGrid1",
                  "LabelLargeGroupSearch",
                  "BtnLargeGroupSearch",
                  "BtnLargeGroupSave",
                  "BtnLargeGroupInsert",
                  R"(
    select jaje_l1_cd, min(jaje_l1_nm) as jaje_l1_nm, min(upper(use_yn)) as use_yn, string_agg(brand_idx, ',') as brands
    from ecm_jaje_pi_1
    where franchise_idx = :franchise and has_text(jaje_l1_nm, :name)
    group by jaje_l1_cd having bool_or(brand_idx = :brand) or :brand is null
    order by jaje_l1_cd)"};
const Level middle{"중분류",
                   "ecm_jaje_pi_2",
                   "jaje_l2_cd",
                   "jaje_l2_nm",
                   "DBAdvGrid2",
                   "LabelMiddleGroupSearch",
                   "BtnMiddleGroupSearch",
                   "BtnMiddleGroupSave",
                   "BtnMiddleGroupInsert",
                   R"(
    select jaje_l2_cd, jaje_l2_nm, upper(use_yn) as use_yn from ecm_jaje_pi_2
    where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd
      and has_text(jaje_l2_nm, :name)
    order by jaje_l2_cd)"};
const Level small{"소분류",
                  "ecm_jaje_pi_3",
                  "jaje_l3_cd",
                  "jaje_l3_nm",
                  "DBAdvGrid3",
                  "LabelSmallGroupSearch",
                  "BtnSmallGroupSearch",
                  "BtnSmallGroupSave",
                  "BtnSmallGroupInsert",
                  R"(
    select jaje_l3_cd, jaje_l3_nm, upper(use_yn) as use_yn from ecm_jaje_pi_3
    where franchise_idx = :franchise and jaje_l2_cd = :jaje_l2_cd
      and has_text(jaje_l3_nm, :name)
    order by jaje_l3_cd)"};

} // namespace

static const Chosen chosenBrands{
    .column = "brands",
    .object = "CbBrandList",
    .button = "bsSkinButton1",
    .label = "브랜드",
    .none = "선택버튼을 클릭",
    .names = R"(select brand_idx, brand_nm from directory.ecm_brand
                where brand_idx = any(string_to_array(:brands, ',')) order by franchise_idx <> :franchise, brand_nm)",
    .offer = [] { return groupBrandChoices({}, true); },
    .dialog = "TfmFranchiseGoodsGroupBrand",
    .title = "브랜드선택",
    .hint = "* %1할 브랜드를 더블클릭 하세요.",
    .nothing = "적용할 브랜드가 없습니다.",
};

// A large class has a row for each of its brands, all alike.
static constexpr auto storedLargeClass = R"(
    select jaje_l1_cd, min(jaje_l1_nm) as jaje_l1_nm, min(use_yn) as use_yn, string_agg(brand_idx, ',') as brands
    from ecm_jaje_pi_1 where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd group by jaje_l1_cd)";
static constexpr auto addBrands = R"(
    insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm, seq, use_yn, reg_dt, upd_dt)
    select franchise_idx, jaje_l1_cd, brand, jaje_l1_nm, seq, use_yn, reg_dt, upd_dt
    from (select * from ecm_jaje_pi_1 where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd
          order by seq limit 1) class
    cross join (select unnest(string_to_array(:brands, ','))
                except select unnest(string_to_array(:old_brands, ','))) added (brand)
    on conflict do nothing)";

// What a brand's stores aren't offered any more needn't be withheld from them.
static constexpr auto dropBrands = R"(
    with gone as (
        delete from ecm_jaje_pi_1
        where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd
          and brand_idx = any(string_to_array(:old_brands, ',')) and brand_idx <> all(string_to_array(:brands, ','))
        returning brand_idx),
    of_members as (
        delete from ecm_jaje_store_group
        where franchise_idx = :franchise and is_group_master(:franchise) and use_yn = 'Y' and brand_idx in (table gone))
    delete from ecm_jaje_store w using directory.ecm_store_info s, ecm_jaje_master m
    where w.franchise_idx = :franchise and s.store_idx = w.store_idx and s.brand_idx in (table gone)
      and m.franchise_idx = :franchise and m.jaje_code = w.jaje_code and m.jaje_l1_cd = :jaje_l1_cd)";

static QString writeLargeClass(const Form& form)
{
    if (form.isNew())
        return form.rows().insert(form.values() + db::Params{{"brand_idx", form.ticked("brands").first()}});
    form.rows().update(form.code(), form.values());
    return form.code();
}

static const QString chooseBrand = "브랜드를 선택하세요.";

static void saveBrands(const Form& form)
{
    if (!form.hasChanged("brands")) return;
    form.exec(addBrands);
    form.exec(dropBrands);
    // Somebody else has taken out the others meanwhile; without any the class would be gone.
    if (form.rows().read(form.code()).isEmpty()) throw Refusal(chooseBrand);
}

// Stores are offered a material by its own use, whatever its classes are.
static Check materialsStay()
{
    return asking(
        noRowIn("use_yn",
                "사용 중인 자재가 있는 분류입니다.\r분류를 중지해도 매장에서 그 자재를 계속 발주할 수 "
                "있습니다.\r저장하시겠습니까?",
                R"(
        select from ecm_jaje_master
        where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd and jaje_use_yn = '0' and :use_yn = 'N' limit 1)"),
        {"use_yn"});
}

static RowEditor editorFor(const Level& level, const Level* above)
{
    RowEditor editor{
        .stored = Stored{.table = level.table,
                         .code = level.code,
                         .codes = {.by = CodeRule::Database},
                         .stamps = {stamp::time("reg_dt").whenNew(), stamp::time("upd_dt")},
                         .mayWrite = groupCodesAbove(20000)},
        .title = {},
        .isBelow = true,
        .loaded = RowEditor::ByClick,
        .newButton = level.newButton,
        .saveButton = level.saveButton,
        .newCaption = "초기화",
        .fields = {Field(level.code, "코드", 5).readOnly(),
                   Field("use_yn", level.code + QByteArray("_use"), "사용", Choices{{"Y", "Y"}, {"N", "N"}})
                       .beside(),
                   Field(level.text, "명칭", 40)},
        .checks = {required(level.text, level.name + "명칭을 입력하세요."),
                   unique(level.text, "이미 등록된 " + level.name + "명칭 입니다.",
                          StoredRows::Among{.allParents = true})},
        .onShown = [](Form& form) { form.setValue("use_yn", form.value("use_yn").toUpper()); },
        .noParent = {},
        .texts = {"저장에 성공하였습니다.", "저장에 실패하였습니다.", "수정에 성공하였습니다.",
                  "수정에 실패하였습니다."},
    };
    if (above) {
        editor.stored.parents = {above->code};
        editor.title = "* 선택한 " + above->name + "의 브랜드와 동일하게 적용됩니다.";
    } else {
        editor.stored.write = writeLargeClass;
        editor.stored.alsoSave = saveBrands;
        editor.fields += fieldsOf(chosenBrands);
        editor.checks += {required("brands_shown", chooseBrand), materialsStay()};
        editor.statement = storedLargeClass;
        editor.onShown = [showUse = editor.onShown](Form& form) {
            showUse(form);
            showFirst(form, "brands_shown");
        };
    }
    return editor;
}

static List listOf(int index, const Level& level, const RowEditor& editor)
{
    return {
        .name = level.grid,
        .title = level.name,
        .filled = index == 0 ? List::BySearch : List::ByRow,
        .columns = {{level.code, "코드", Centre.wide(64)},
                    {level.text, "명칭", Text.wide(150)},
                    Column("USE_YN", "사용", Centre.wide(56)).named({{"Y", "사용"}, {"N", "중지"}}, "에러")},
        .statement = level.statement,
        .key = {level.code},
        .filters = {filter::text("name", level.searchBox, "명칭")},
        .actions = {searchList(level.searchButton, index)},
        .editor = &editor};
}

static Choices brandsToList(const FilterBar&)
{
    if (IsGroupMasterLogin()) return groupBrandChoices({}, true, "전체");
    return IsHeadOfficeLogin() ? brandChoices() : brandChoices("전체", true);
}

static void closeForMembers(ReportScreen& screen)
{
    for (int list = 0; list < screen.report().lists.size(); ++list)
        editorOf(screen, list).newButton().setEnabled(GetFranchiseGroupRole() != "S");
}

void ShowFranchiseGoodsGroupForm()
{
    static const RowEditor editors[]{editorFor(large, nullptr), editorFor(middle, &large),
                                     editorFor(small, &middle)};
    showReport(Report{
        .name = "TfmFranchiseGoodsGroup",
        .title = "자재분류관리",
        .filters = {filter::choice(
            "brand", {.object = "OptionBrand", .label = "브랜드", .choices = brandsToList, .width = 150})},
        .lists = {listOf(0, large, editors[0]), listOf(1, middle, editors[1]), listOf(2, small, editors[2])},
        .tools = Tool::Refresh,
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"brand"},
        .onOpen = closeForMembers});
}
