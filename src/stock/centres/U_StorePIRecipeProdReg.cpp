#include "stock/centres/U_StorePIRecipeProdReg.h"

#include "common/dm.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/forms/form.h"
#include "screen/reports/save_button.h"
#include "stock/centres/words.h"

#include <QGroupBox>
#include <QHBoxLayout>

using namespace stock::centres;
using grid::Money;

namespace {

constexpr auto changeFailed = "변경작업에 실패하였습니다.";

constexpr auto fillWork = R"(
    insert into erp_jaje_recipe_product_temp
        (group_idx, prod_cd, ori_product_qty, product_qty, ori_discard_qty, discard_qty, db_state, is_change)
    select :work, g.prod_cd, coalesce(product_qty, 0), coalesce(product_qty, 0), coalesce(discard_qty, 0),
           coalesce(discard_qty, 0), case when p.prod_cd is null then 'INSERT' else 'UPDATE' end, 'N'
    from producible_goods(:store, :day) g
    left join erp_jaje_recipe_product_plan p on (p.store_idx, p.base_day, p.prod_cd) = (:store, :day, g.prod_cd))";

constexpr auto workRows = R"(
    select w.*, n.prod_nm, t.chulgo_qty, t.bipgo_qty, case w.is_change when 'N' then null else '수정' end as is_change_txt
    from erp_jaje_recipe_product_temp w
    left join pi_master g on g.store_idx = :store and g.prod_cd = w.prod_cd
    left join pi_master n on n.store_idx = coalesce(:own_store, :brand) and n.prod_cd = w.prod_cd
    cross join lateral (select sum(chulgo_qty), sum(bipgo_qty) from erp_jaje_recipe_product
                        where store_idx = :store and base_day = :day and prod_cd = w.prod_cd) t (chulgo_qty, bipgo_qty)
    where w.group_idx = :work and has_plain_text(n.prod_nm, :name)
      and (g.prod_l1_cd = :class_1 or :class_1 is null) and (g.prod_l2_cd = :class_2 or :class_2 is null)
      and (g.prod_l3_cd = :class_3 or :class_3 is null)
    order by n.prod_nm)";

CellEdit quantityCell(const char* field)
{
    return {.field = field,
            .write = R"(update erp_jaje_recipe_product_temp set :column = :value::numeric
                        where group_idx = :work and prod_cd = :prod_cd)",
            .given = {{"column", db::Name(field)}},
            .failure = changeFailed,
            .isWhole = true};
}

class ProductionEditor : public QDialog {
  public:
    ProductionEditor(QWidget* owner, const QString& brand, const QString& store, QDate day);

    bool read();
    void reject() override;

  private:
    db::Params valuesFor(const char* statement) const;
    QWidget* buildDetails();
    void showRows();
    bool isTypedBeside() const;
    bool apply();
    void save();

    WorkArea work_{{.tables = {{"erp_jaje_recipe_product_temp", "group_idx"}}, .fill = fillWork}};
    const QDate day_;
    const db::Params given_;
    FilterBar* filters_;
    LiveGrid* grid_ = new LiveGrid;
    Form* details_ = nullptr;
    bool isEdited_ = false;
};

ProductionEditor::ProductionEditor(QWidget* owner, const QString& brand, const QString& store, QDate day)
    : QDialog(owner),
      day_(day),
      given_{{"work", work_.key()}, {"brand", brand}, {"store", store}, {"day", day}},
      filters_(new FilterBar(
          {goodsClasses({{"OptionJajePI1", "OptionJajePI2", "OptionJajePI3"}, store}), materialName()}, this))
{
    setObjectName("TfmStorePIRecipeProdReg");
    setWindowTitle("상품 레시피 생산");
    filters_->add(ui::makeButton("bsSkinButton1", "갱신", [this] { showRows(); }));
    connect(filters_, &FilterBar::submitted, this, &ProductionEditor::showRows);
    grid_->setObjectName("DBAdvGrid1");
    grid_->setColumns({{"prod_nm", "상품명", grid::Text.wide(200)},
                       {"product_qty", "생산량", Money},
                       {"discard_qty", "폐기량", Money},
                       {"chulgo_qty", "출고수량", Money},
                       {"bipgo_qty", "취소수량", Money},
                       {"is_change_txt", "상태", grid::Centre.wide(50)}});
    grid_->setKey({"prod_cd"});
    grid_->setEdits({quantityCell("product_qty"), quantityCell("discard_qty")});
    connect(grid_, &LiveGrid::written, this, [this] { isEdited_ = true; });

    auto* parts = new QHBoxLayout;
    parts->addWidget(grid_, 1);
    parts->addWidget(buildDetails());
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnOK", "저장", [this] { save(); }));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [this] { reject(); }));
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(filters_);
    rows->addLayout(parts, 1);
    rows->addLayout(buttons);
    ui::sizeWindow(*this, {940, 580});
}

QWidget* ProductionEditor::buildDetails()
{
    details_ = new Form({Field("prod_nm", "상품명").readOnly(),
                         Field("product_qty", "EditProductQty", "생산량", Field::Number).initially("0"),
                         Field("discard_qty", "EditDiscardQty", "폐기량", Field::Number).initially("0")});
    auto* box = new QGroupBox("상세내역");
    auto* rows = new QVBoxLayout(box);
    rows->addWidget(details_);
    rows->addWidget(ui::makeButton("BtnApply", "적용", [this] { apply(); }), 0, Qt::AlignRight);
    rows->addStretch(1);
    pane::follow(*grid_, details_, [this](const std::optional<db::Row>& row) {
        row ? details_->load(*row) : details_->startNew();
    });
    return box;
}

db::Params ProductionEditor::valuesFor(const char* statement) const
{
    return collectValues(
        statement, {valuesOf(given_), [this](const QByteArray& name) { return filters_->value(name); }});
}

bool ProductionEditor::read()
{
    if (!work_.prepare(valuesOf(given_))) return false;
    showRows();
    return true;
}

void ProductionEditor::showRows()
{
    if (grid_->finishTyping() && IsServerConnected()) grid_->load(workRows, valuesFor(workRows));
}

bool ProductionEditor::isTypedBeside() const
{
    const auto row = grid_->currentRow();
    return row && details_->hasChanges() &&
           (details_->number("product_qty") != row->decimal("product_qty") ||
            details_->number("discard_qty") != row->decimal("discard_qty")); // an emptied box is a 0
}

bool ProductionEditor::apply()
{
    if (!grid_->finishTyping() || !details_->check()) return false;
    if (!isTypedBeside()) return refuse("변경사항이 없습니다.");
    return grid_->write(
        grid_->currentLine(),
        {.field = "product_qty",
         .write = R"(update erp_jaje_recipe_product_temp set product_qty = :value, discard_qty = :discarded
                              where group_idx = :work and prod_cd = :prod_cd)",
         .given = {{"discarded", details_->number("discard_qty")}},
         .failure = changeFailed},
        details_->number("product_qty").toString());
}

void ProductionEditor::save()
{
    if (!grid_->finishTyping() || (details_->hasChanges() && !details_->check())) return;
    if (isTypedBeside() && !apply()) return;
    if (!work_.hasChanges()) return ShowMsg(isEdited_ ? "변경내용이 없습니다." : "변경사항이 없습니다.");
    const auto store = [this] {
        grid_->requireShown();
        const char* statement = "select fn_recipe_product_reg(:work, :day, :store, :user)";
        if (tenant().value(statement, valuesFor(statement)).toInt() < 0)
            throw db::Error("the store is unknown");
    };
    if (agrees(askedOfDay(day_, "저장하시겠습니까?")) && inTransaction("저장에 실패하였습니다.", store))
        accept();
}

void ProductionEditor::reject()
{
    grid_->finishTyping();
    if ((!isTypedBeside() && !work_.hasChanges()) || insists("변경사항이 있습니다.\r취소하시겠습니까?"))
        QDialog::reject();
}

} // namespace

bool OpenRecipeProductionEditor(QWidget* owner, const QString& brand, const QString& store, QDate day)
{
    ProductionEditor editor(owner, brand, store, day);
    return editor.read() && editor.exec() == QDialog::Accepted;
}
