#include "ordering/orders/U_EcmJajeMasterSelect.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/lists.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/switches.h"
#include "ordering/orders/material_import.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/cascade_filter.h"
#include "screen/live_grid.h"
#include "screen/picker.h"
#include "screen/subjects.h"
#include "screen/value_dialogs.h"
#include "screen/values.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QSplitter>
#include <QVBoxLayout>

namespace ordering {

using grid::Column, grid::Money, ui::makeButton;

namespace {

const Picker usualQuantities{
    .name = "TfmEcmJajeMasterAutoSet",
    .title = "발주 자동 주문 수량",
    .columns = {Column("jaje_name", "자재명").width(189), Column("balju_count4", "4주 건수", Money).width(64),
                Column("jumun_qty4", "4주 수량", Money).width(64),
                Column("balju_count8", "8주 건수", Money).width(64),
                Column("jumun_qty8", "8주 수량", Money).width(64),
                Column("gubun", "기준", grid::Centre).width(64),
                Column("avg_qty", "적용 수량", Money).width(64)},
    .statement = R"(
        select u.*, m.jaje_name from usual_order_quantities(:store, :day) u
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = u.jaje_code
        where u.jaje_code in (select jaje_code from erp_jaje_master_temp where group_temp_idx = :group)
        order by m.jaje_name)",
    .key = {"jaje_code"},
    .grid = "DBAdvGrid3",
    .search = {},
    .accept = {"BtnOK", "적용"},
    .cancel = {"BtnCancel", "취소"},
};

constexpr auto offered = R"(
    select o.*, m.new_code, z.center_name,
           (select min(baesongcourse_name) from ecm_baesongcourse
            where franchise_idx = o.franchise_idx and baesongcourse_code = o.baesong_idx) as baesongcourse_name,
           case o.unit_gubun when 'W' then o.weight_unit else o.release_unit end as unit_gubun_text,
           o.release_price * :prices as grelease_price, o.money_sum * :prices as gmoney_sum,
           o.tax_sum * :prices as gtax_sum, o.total_sum * :prices as gtotal_sum,
           o.money_sum * :sums as money, o.tax_sum * :sums as tax, o.total_sum * :sums as total
    from erp_jaje_master_temp o
    left join ecm_jaje_master m on m.franchise_idx = o.franchise_idx and m.jaje_code = o.jaje_code
    left join ecm_controlcenter z on z.franchise_idx = o.franchise_idx and z.center_code = o.center_code
    where o.group_temp_idx = :group
      and (o.jaje_l1_cd = :class_1 or :class_1 is null)
      and (o.jaje_l2_cd in (:class_2, 'BLANK') or :class_2 is null)
      and (o.jaje_l3_cd in (:class_3, 'BLANK') or :class_3 is null)
      and (strpos(upper(o.jaje_name), upper(:name)) > 0 or :name is null)
      and (strpos(o.barcode_no, :barcode) > 0 or :barcode is null)
      and (m.new_code = :new_code or :new_code is null)
      and (not :by_group
           or exists (select from erp_storejaje_jaje j
                      join erp_storejaje_store s on s.sj_group_code = j.sj_group_code
                      where j.franchise_idx = o.franchise_idx and j.jaje_code = o.jaje_code
                        and s.store_idx = o.store_idx))
    order by case when :by_code then o.jaje_l1_cd end, case when :by_code then o.jaje_code end, o.jaje_name,
             o.jaje_code)";

constexpr auto writeQuantity = R"(
    update erp_jaje_master_temp
    set unit_qty = case when :whole then ceil(:value::numeric) else :value::numeric end
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";
constexpr auto writePrice = R"(
    update erp_jaje_master_temp set release_price = :value::numeric
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";
constexpr auto writeUnit = R"(
    update erp_jaje_master_temp set unit_gubun = :value
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";

class TfmEcmJajeMasterSelect : public QDialog {
  public:
    explicit TfmEcmJajeMasterSelect(const Entry& entry);
    bool hasAdded() const { return hasAdded_; }
    void reject() override {} // quantities that were typed are not lost by the way: only "닫기" closes

  protected:
    // Enter belongs to the field or cell that has the cursor.
    void keyPressEvent(QKeyEvent*) override {}

  private:
    void makeFilters();
    void makeGrid();
    void offer();
    void search();
    void switchUnit();
    void takeUsualQuantities();
    void save();

    const Entry entry_;
    const WorkList offer_;
    const bool isMoneyShown_ = IsBaljuMoneyShown() && !IsClientOrTestA();
    FilterBar* filters_;
    LiveGrid* grid_ = new LiveGrid;
    bool hasAdded_ = false;
};

TfmEcmJajeMasterSelect::TfmEcmJajeMasterSelect(const Entry& entry)
    : QDialog(QApplication::activeWindow()), entry_(entry), offer_(entry.group, clearOffer)
{
    setObjectName("TfmEcmJajeMasterSelect");
    setWindowTitle("자재 선택");
    auto* rows = new QVBoxLayout(this);
    makeFilters();
    rows->addWidget(filters_);
    auto* lists = new QSplitter(Qt::Vertical);
    lists->setChildrenCollapsible(false);
    rows->addWidget(lists, 1);
    makeGrid();
    lists->addWidget(grid_);
    auto* import = new MaterialImport(entry_.group);
    import->hide();
    lists->addWidget(import);
    connect(import, &MaterialImport::applied, grid_, &LiveGrid::refresh);

    filters_->add(
        makeButton("BtnExcelIControl", "엑셀 IN", [import] { import->setVisible(import->isHidden()); }));
    if (entry_.kind == EntryKind::Order && entry_.isNew && IsUsualQuantityClient())
        filters_->add(makeButton("OptionAutoCalc", "자동 계산", [this] { takeUsualQuantities(); }));
    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    buttons->addStretch();
    buttons->addWidget(makeButton("BtnSave", "저장", [this] { save(); }));
    buttons->addWidget(makeButton("BtnClose", "닫기", [this] { done(hasAdded_ ? Accepted : Rejected); }));

    offer();
    resize(std::clamp(grid_->sizeHint().width() + 24, 860, 1240), 660);
    grid_->setFocus();
}

void TfmEcmJajeMasterSelect::makeFilters()
{
    const auto classes = [this](int level, const QString& above) {
        if (level > 1) return materialClassChoices(level, above);
        return choicesOf(R"(
            select l.jaje_l1_cd, l.jaje_l1_nm from ecm_jaje_pi_1 l
            join directory.ecm_store_info s on s.brand_idx = l.brand_idx
            where l.franchise_idx = :franchise and s.store_idx = :store and l.use_yn = 'Y' order by l.jaje_l1_nm)",
                         {{"franchise", GetFranchiseIdx()}, {"store", entry_.store}});
    };
    QList<MakeFilter> filters{
        [=](FilterBar& bar) {
            return new CascadeFilter(bar, "class",
                                     {.levels = {{"class_1", "OptionJajePI1", "대분류"},
                                                 {"class_2", "OptionJajePI2", "중분류"},
                                                 {"class_3", "OptionJajePI3", "소분류"}},
                                      .choices = classes});
        },
        filter::text("name", "OptionJajeNM", "자재명"), filter::text("barcode", "OptionBarcode", "바코드"),
        filter::text("new_code", "OptionNewCode", "관리코드", 80)};
    filters += {filter::notForStores(filter::choice("in_use", "OptionJajeUse", "사용여부",
                                                    {{"0", "사용"}, {"1", "중지"}, {"", "전체"}}, "0")),
                filter::notForStores(filter::choice("by_course", "OptionJajeBaesong", "배송옵션",
                                                    {{"Y", "적용"}, {"N", "미적용"}}))};
    filters_ = new FilterBar(filters, this);
    filters_->find("new_code")->setVisible(!IsNotWelfareOrderClient());
    filters_->add(makeButton("BtnSearch", "검색", [this] { search(); }));
    connect(filters_, &FilterBar::submitted, this, &TfmEcmJajeMasterSelect::search);
    connect(filters_, &FilterBar::changed, this, [this](Filter* filter) {
        if (filter->name() == "in_use" || filter->name() == "by_course") offer();
    });
}

void TfmEcmJajeMasterSelect::makeGrid()
{
    const bool isOwnClient = !IsNotWelfareOrderClient(); // its units and prices are fixed
    const grid::Format quantity = GetQtyDisplayFormat();
    const bool isUnitFixed = isOwnClient || IsCollectionReportClient();
    Column unit = Column("unit_gubun_text", "단위").width(73);
    Column code = Column("new_code", "관리코드").width(66);
    Column center = Column("center_name", "센터명").width(110);
    Column course = Column("baesongcourse_name", "배송코스").width(110);
    const bool isReturn = entry_.kind == EntryKind::Return;
    if (!isUnitFixed) unit.marked();
    if (!isOwnClient) code.hidden();
    if (isReturn || !BaljuCenterOption.is("PART_CENTER")) center.hidden();
    if (isReturn || !BaljuJajeBaesongOption.is("PART_BAESONG")) course.hidden();

    QList<CellEdit> edits{{.field = "unit_qty",
                           .write = writeQuantity,
                           .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
                           .given = {{"whole", IsClientE()}, {"work", db::Name("erp_jaje_master_temp")}}}};
    if (!IsStoreLogin() && isMoneyShown_ && !isOwnClient) edits += CellEdit{"grelease_price", writePrice};

    grid_->setObjectName("DBAdvGrid1");
    grid_->setColumns(
        {code, Column("jaje_name", "자재명").width(187),
         Column("unit_qty", "수량", quantity.wide(60)).sumOf(isOwnClient ? "unit_qty" : "jaje_qty"), unit,
         Column("standard_type", "규격").width(100), Column("grelease_price", "단가", Money).width(86),
         Column("gmoney_sum", "금액", Money).width(86).sumOf("money"),
         Column("gtax_sum", "부가세", Money).width(86).sumOf("tax"),
         Column("gtotal_sum", "합계", Money).width(86).sumOf("total"), center, course});
    grid_->setKey({"jaje_code"});
    grid_->setFooterLabel("합   계");
    grid_->setEdits(edits);
    connect(grid_, &grid::Grid::activated, this, [this](const db::Row&, const QByteArray& field) {
        if (field == "unit_gubun_text") switchUnit();
    });
}

// Offers the materials anew, without quantities.
void TfmEcmJajeMasterSelect::offer()
{
    if (!IsServerConnected()) return;
    offer_.clear();
    try {
        const QString inUse = IsStoreLogin() ? "0" : filters_->codeOf("in_use");
        const bool takesAll =
            IsStoreLogin() && entry_.kind == EntryKind::Return && IsStoppedMaterialReturnClient();
        offerMaterials(entry_, {.inUse = takesAll ? QString() : inUse,
                                .leavesOutCourse = IsStoreLogin() || filters_->codeOf("by_course") == "Y"});
    } catch (const db::Error& error) {
        qWarning("materials for %s: %s", qPrintable(entry_.store), error.what());
        ShowMsg("데이터 조회에 실패하였습니다.");
    }
    search();
}

void TfmEcmJajeMasterSelect::search()
{
    if (!IsServerConnected()) return;
    const auto value = [this](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "group") return entry_.group;
        if (name == "prices") return int(isMoneyShown_);
        if (name == "sums") return int(!IsClientOrTestA());
        if (name == "by_group") return IsStoreGroupOrderFranchise();
        if (name == "by_code") return GoodsSortOption.is("CODE_SORT");
        return filters_->value(name);
    };
    grid_->load(offered, collectValues(offered, {value}));
    filters_->find("name")->reset();
    filters_->find("barcode")->reset();
}

void TfmEcmJajeMasterSelect::switchUnit()
{
    const auto row = grid_->currentRow();
    if (!row || IsCollectionReportClient() || !IsNotWelfareOrderClient()) return;
    QString unit = row->text("unit_gubun");
    if (ShowUnitPicker(row->text("franchise_idx"), row->text("jaje_code"), unit))
        grid_->write(grid_->currentLine(), {"unit_gubun", writeUnit}, unit);
}

void TfmEcmJajeMasterSelect::takeUsualQuantities()
{
    if (ShowMsg("자동계산을 적용하시겠습니까?", 2) != 1) return;
    const db::Params given{{"store", entry_.store}, {"day", entry_.shipDay}, {"group", entry_.group}};
    if (!pickRow(usualQuantities, {}, given) || !IsServerConnected()) return;
    try {
        db::Transaction transaction(tenant());
        const qint64 changed = tenant().exec(R"(
            update erp_jaje_master_temp o set unit_qty = u.avg_qty
            from usual_order_quantities(:store, :day) u
            where o.group_temp_idx = :group and o.jaje_code = u.jaje_code)",
                                             given);
        transaction.commit();
        ShowMsg(QString("%1 건이 적용되었습니다.").arg(changed));
    } catch (const db::Error& error) {
        ShowFailure("적용에 실패하였습니다.", error);
    }
    grid_->refresh();
}

void TfmEcmJajeMasterSelect::save()
{
    if (!IsServerConnected()) return;
    grid_->setFocus(); // ends the typing in a cell
    try {
        db::Transaction transaction(tenant());
        tenant().exec(R"(
            select fn_inserterpstorebaljulisttmp(group_temp_idx, franchise_idx, :voucher, jaje_code)
            from erp_jaje_master_temp where group_temp_idx = :group and jaje_qty <> 0)",
                      {{"voucher", entry_.voucher}, {"group", entry_.group}});
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure("작업에 실패하였습니다.", error);
        return;
    }
    hasAdded_ = true;
    offer();
}

} // namespace

bool ShowMaterialPicker(const Entry& entry)
{
    TfmEcmJajeMasterSelect dialog(entry);
    dialog.exec();
    return dialog.hasAdded();
}

} // namespace ordering
