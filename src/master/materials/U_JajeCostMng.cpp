#include "common/lookups.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/launchers.h"

#include <QHBoxLayout>

using namespace master::materials;

// The release prices that can be set as a percentage of the purchase price.
static const QByteArrayList rated{"1", "2", "3", "4", "5", "6"};
static const QString noRate = "적용 비율을 확인해주십시오.";

static Field::Condition isUnticked(const QByteArray& n)
{
    return [n](const Form& form) { return form.value("apply" + n) != "Y"; };
}

static Field rateField(const QByteArray& n)
{
    return Field("rate" + n, "OptionRate" + n, QString(), Field::Number)
        .upTo(4)
        .decimals(2)
        .initially("120")
        .unit("%")
        .closedWhen(isUnticked(n))
        .apart()
        .beside();
}

// -- One material

static void recompute(Form& form, const QByteArray& n)
{
    const db::Decimal product = form.number("buy_price1") * form.number("rate" + n);
    form.setValue("release_price" + n,
                  isUnticked(n)(form) ? form.value("old_price" + n)
                                      : db::Decimal::divide(product, 100, product.scale() + 2).toString());
}

static DialogEditor priceEditor()
{
    const auto price = [](const QByteArray& column, const QByteArray& object, const QString& label) {
        return Field(column, object, label, Field::Number).upTo(9).decimals(3).shownWhole();
    };
    const auto recomputeAll = [](Form& form) {
        for (const QByteArray& n : rated)
            recompute(form, n);
    };
    QList<Field> fields{
        Field("jaje_name", "자재명").readOnly(),
        price("old_buy_price", "EditBuyPrice1", "구매단가").readOnly().group("현재 단가 → 변경 단가"),
        price("buy_price1", "NewEditBuyPrice1", "→").onChange(recomputeAll).beside()};
    QList<Check> checks{required("buy_price1", "구매단가를 확인해주십시오.")};
    for (const QByteArray& n : rated) {
        checks += {required("rate" + n, noRate), required("release_price" + n, "출고단가를 확인해주십시오.")};
        const auto follow = [n](Form& form) { recompute(form, n); };
        fields +=
            {price("old_price" + n, "EditReleasePrice" + n, "출고단가" + QString(n)).readOnly(),
             price("release_price" + n, "NewEditReleasePrice" + n, "→").closedWhen(isUnticked(n)).beside(),
             Field("apply" + n, "OptionApply" + n, QString(), Field::Tick)
                 .unit("적용")
                 .onChange(follow)
                 .apart()
                 .beside(),
             rateField(n).onChange(follow)};
    }
    const auto begin = [](FormDialog& dialog) {
        dialog.setButtons({"저장"});
        Form& form = dialog.form();
        dialog.okButton->setEnabled(!form.isNew());
        form.setValue("old_buy_price", form.value("buy_price1"));
        for (const QByteArray& n : rated) {
            form.setValue("old_price" + n, form.value("release_price" + n));
            form.setValue("rate" + n, "120");
        }
    };
    return {.name = "TfmJajeCostMngReg",
            .title = "자재 단가 수정",
            .stored =
                Stored{.table = "ecm_jaje_master", .code = "jaje_code", .stamps = {stamp::time("upd_dt")}},
            .fields = fields,
            .checks = checks,
            .texts = {.failed = "수정 작업에 실패하였습니다."},
            .onOpen = begin};
}

static void editPrices(ReportScreen& screen)
{
    const auto material = screen.rowWanted();
    if (material && !editRow(priceEditor(), material->text("jaje_code")).isEmpty()) screen.refresh();
}

static void showPriceHistory(ReportScreen& screen)
{
    if (const auto material = screen.rowWanted())
        launch::ShowMaterialCostHistory(material->text("jaje_code"));
}

// -- Many materials

// A price without a rate stays, and so do those of a material without a purchase price: they would become 0.
static constexpr auto applyRates = R"(
    update ecm_jaje_master
    set release_price1 = coalesce(trim_scale(buy_price1 * :rate1 * 0.01), release_price1),
        release_price2 = coalesce(trim_scale(buy_price1 * :rate2 * 0.01), release_price2),
        release_price3 = coalesce(trim_scale(buy_price1 * :rate3 * 0.01), release_price3),
        release_price4 = coalesce(trim_scale(buy_price1 * :rate4 * 0.01), release_price4),
        release_price5 = coalesce(trim_scale(buy_price1 * :rate5 * 0.01), release_price5),
        release_price6 = coalesce(trim_scale(buy_price1 * :rate6 * 0.01), release_price6),
        upd_dt = sysdate_text()
    where franchise_idx = :franchise and jaje_code = any(:keys) and buy_price1 <> 0)";

// A material has its prices for all brands, also where those of one brand are listed. The members of a group
// have prices of their own.
static constexpr auto soldToOthers = R"(
    select count(*) from ecm_jaje_master
    where franchise_idx = :franchise and jaje_code = any(:keys) and buy_price1 <> 0 and jaje_l1_cd in (
        select jaje_l1_cd from ecm_jaje_pi_1 join directory.ecm_brand using (franchise_idx, brand_idx)
        join directory.ecm_store_info s using (brand_idx)
        join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
        where franchise_idx = :franchise and brand_idx <> :brand and s.store_use = 'Y'
          and coalesce(substring(trim(chulgodanga_type) from '^[2-8]$'), '1') = any(:prices)))";

static void applyRatesOf(Form& form, ReportScreen& screen)
{
    const QList<db::Row> materials = screen.rowsWanted(ReportScreen::Ticked, 0, "자재가 존재하지 않습니다.");
    if (materials.isEmpty() || !form.check()) return;
    const auto unpriced = std::ranges::count_if(
        materials, [](const db::Row& material) { return material.decimal("buy_price1").isZero(); });
    QString question = "선택하신 자재를 적용하시겠습니까?";
    if (unpriced > 0) question += QString("\r구매단가가 없는 자재 %1건은 변경되지 않습니다.").arg(unpriced);
    db::Params rates;
    QStringList prices;
    for (const QByteArray& n : rated) {
        rates += {"rate" + n, isUnticked(n)(form) ? QString() : form.value("rate" + n)};
        if (!isUnticked(n)(form)) prices += n;
    }
    const int shared = ExecScalarInt(soldToOthers, {{"keys", keysOf(materials, "jaje_code")},
                                                    {"brand", *valueIn(screen.grid().params(), "brand")},
                                                    {"prices", prices}});
    if (shared > 0)
        question += QString("\r자재 %1건은 다른 브랜드 매장의 단가도 함께 변경됩니다.").arg(shared);
    if (std::ranges::all_of(rates, &db::Value::isNull, &db::Param::value))
        ShowMsg("적용 항목을 선택해주십시오.");
    else if (carryOut({.statement = applyRates, .question = question, .done = {}, .given = rates}, screen)) {
        form.countAsRead();
        ShowMsg(QString("%1 건이 적용되었습니다.").arg(materials.size() - unpriced));
    }
}

static void addRates(ReportScreen& screen)
{
    QList<Field> fields;
    QList<Check> checks;
    for (const QByteArray& n : rated) {
        checks += required("rate" + n, noRate);
        Field tick =
            Field("apply" + n, "OptionCheck" + n, QString(), Field::Tick).unit("출고단가" + QString(n));
        fields += {n == "4" ? tick : tick.beside(), rateField(n)};
    }
    auto* box = new QGroupBox("적용 항목 선택");
    auto* row = new QHBoxLayout(box);
    row->setContentsMargins(0, 0, 0, 0);
    auto* form = new Form(fields, checks);
    row->addWidget(form);
    row->addWidget(ui::makeButton("BtnAllApply", "적용", [form, &screen] { applyRatesOf(*form, screen); }));
    row->addStretch(1);
    screen.addBelow(box);
}

// -- Trace numbers

static constexpr auto trace = R"(
    insert into ecm_jaje_master_ext (franchise_idx, jaje_code, mng_code_use)
    select :franchise, unnest(:keys::text[]), 'Y'
    on conflict (franchise_idx, jaje_code) do update set mng_code_use = 'Y')";
static constexpr auto untrace =
    "delete from ecm_jaje_master_ext where franchise_idx = :franchise and jaje_code = any(:keys)";

static Action traceButton(const char* name, const QString& verb, const char* statement)
{
    return {name, "선택" + verb, [=](ReportScreen& screen) {
                carryOut({statement, "선택하신 자재를 이력번호관리 " + verb + "(으)로 적용하시겠습니까?"},
                         screen);
            }};
}

static void openPrices(ReportScreen& screen, const db::Row&, const QByteArray& field)
{
    if (field == "BUY_PRICE1") editPrices(screen);
}

static void turnTracing(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (field == "MNSG_CODE_USE_TXT")
        turning(0, "mnsg_code_use_txt", trace, untrace, "저장에 실패하였습니다.")(screen, row, field);
}

void ShowJajeCostMngForm()
{
    showReport(Report{
        .name = "TfmJajeCostMng",
        .title = "자재 단가 관리",
        .filters = {waitingBrandFilter(), filter::materialClasses({.levels = 2}), nameFilter(), useFilter(),
                    filter::ownCenter({.label = "센터 선택"})},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "자재 목록",
                   .columns = Columns{Column::tick(),
                                      {"JAJE_CODE", "자재코드", Centre.wide(64)},
                                      {"JAJE_L1_NM", "대분류", Text.wide(76)},
                                      {"JAJE_NAME", "자재명"},
                                      {"STANDARD_TYPE", "규격", Text.wide(76)},
                                      {"PURCHASE_UNIT", "구매단위", Centre.wide(60)},
                                      Column("BUY_PRICE1", "구매단가", Money).marked(),
                                      {"BOX_QTY", "박스수량", grid::Count},
                                      {"RELEASE_UNIT", "출고단위", Centre.wide(60)},
                                      {"RELEASE_WEIGHT", "출고중량", grid::Count},
                                      {"WEIGHT_UNIT", "중량단위", Centre.wide(60)}} +
                              priceColumns("RELEASE_PRICE", "출고단가%1") +
                              Columns{Column("MNSG_CODE_USE_TXT", "이력번호관리", Centre).marked()},
                   .statement = R"(
                select jaje_code, jaje_l1_nm, jaje_name, standard_type, purchase_unit, buy_price1, box_qty, release_unit,
                       release_weight, weight_unit, release_price1, release_price2, release_price3, release_price4,
                       release_price5, release_price6, release_price7, release_price8,
                       case mng_code_use when 'Y' then '설정' end as mnsg_code_use_txt
                from find_materials(:franchise, :brand, :class_1, :class_2, null, :material, :use, :center)
                left join ecm_jaje_master_ext using (franchise_idx, jaje_code)
                where brands is not null
                order by jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm)",
                   .key = {"JAJE_CODE"},
                   .excel = "자재구매단가(%today%)",
                   .sheet = "자재",
                   .excelToReport = true,
                   .onRow = openPrices,
                   .onDoubleClick = turnTracing}},
        .actions = {traceButton("BtnTraceOn", "설정", trace), traceButton("BtnTraceOff", "취소", untrace)},
        .tools = (Tool::Refresh | Tool::Save | Tool::Excel)
                     .setFlag(Tool::Preview, bool(launch::ShowMaterialCostHistory)),
        .commands = {{Tool::Save, editPrices}, {Tool::Preview, showPriceHistory}},
        .fillsAtOnce = true,
        .refusesStores = true,
        .onOpen = addRates});
}
