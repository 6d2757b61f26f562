#include "stock/centres/U_ErpPosEtcSaleReg.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/ordering/order_kinds.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/dialogs/work_picker.h"
#include "screen/forms/form.h"
#include "stock/centres/words.h"
#include "subjects/store_pickers.h"
#include "subjects/voucher_states.h"

#include <QHBoxLayout>
#include <QKeyEvent>

using namespace stock::centres;
using grid::Money, grid::Sum;

namespace {

grid::Columns goodsColumns()
{
    return {{"prod_nm", "상품명", grid::Text.wide(200)},
            {"spec", "규격"},
            {"qty", "수량", Money, Sum},
            {"sal_danga", "단가", Money},
            {"sal_amt", "판매공급가", Money.wide(90), Sum},
            {"sal_vat", "판매부가세", Money.wide(90), Sum},
            {"sal_tot_amt", "판매합계", Money.wide(90), Sum}};
}

CellEdit numberCell(const char* field, const char* write)
{
    return {.field = field, .write = write, .given = {{"column", db::Name(field)}}, .isWhole = true};
}

bool OpenPosEtcSaleGoodsPicker(const QString& store, const QString& work)
{
    const char* write = R"(
        update erp_pos_etc_sale_pm_temp set :column = :value::numeric where group_idx = :work and prod_cd = :prod_cd)";
    return pickWork({.name = "TfmErpPosEtcSalePIMasterReg",
                     .title = "상품 선택",
                     .work = Work{.tables = {{"erp_pos_etc_sale_pm_temp", "group_idx"}}, .fill = R"(
             insert into erp_pos_etc_sale_pm_temp (group_idx, prod_cd, qty, sal_danga, tax_sw, pur_amt, pur_vat, pur_tot_amt,
                                                   prod_l1_cd, prod_l2_cd, prod_l3_cd)
             select :work, prod_cd, 0, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt, prod_l1_cd, prod_l2_cd, prod_l3_cd
             from shippable_goods(:store))"},
                     .filters = {goodsClasses({{"OptionPI1", "OptionPI2", "OptionPI3"}, store, true}),
                                 filter::text("name", "EditName", "상품명")},
                     .searchedBy = {"class"},
                     .columns = goodsColumns(),
                     .statement = R"(
             select o.*, g.prod_nm, g.spec from erp_pos_etc_sale_pm_temp o
             join pi_master g on g.store_idx = :store and g.prod_cd = o.prod_cd
             where o.group_idx = :work and has_plain_text(g.prod_nm, :name)
               and (g.prod_l1_cd = :class_1 or :class_1 is null) and (g.prod_l2_cd = :class_2 or :class_2 is null)
               and (g.prod_l3_cd = :class_3 or :class_3 is null)
             order by g.prod_nm)",
                     .key = {"prod_cd"},
                     .edits = {numberCell("qty", write), numberCell("sal_danga", write)},
                     .take = R"(
             merge into erp_pos_etc_sale_list_temp l
             using (select * from erp_pos_etc_sale_pm_temp where group_idx = :work and qty <> 0) p
             on l.group_idx = p.group_idx and l.prod_cd = p.prod_cd
             when matched then update set qty = l.qty + p.qty, sal_danga = p.sal_danga, tax_sw = p.tax_sw, auto_calc = 'Y'
             when not matched then
                 insert (group_idx, prod_cd, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat,
                         pur_tot_amt, auto_calc)
                 values (p.group_idx, p.prod_cd, p.qty, p.sal_danga, p.sal_amt, p.sal_vat, p.sal_tot_amt, p.tax_sw,
                         p.pur_amt, p.pur_vat, p.pur_tot_amt, 'N'))",
                     .given = {{"store", store}},
                     .failure = "등록 작업에 실패하였습니다.",
                     .grid = "GridStoreBaljuList",
                     .unchanged = "변경사항이 없습니다.",
                     .searchButton = "BtnOpen",
                     .saveButton = "BtnOK",
                     .closeButton = "BtnCancel"},
                    work);
}

class ShipmentEditor : public ui::Dialog {
  public:
    ShipmentEditor(QWidget* owner, const QString& store, const QString& voucher);

    bool read();
    const QString& voucher() const { return voucher_; }

  protected:
    bool hasChanges() const override { return Dialog::hasChanges() || work_.hasChanges(); }
    // Escape gives up a cell; once too often it must not give up the voucher.
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() != Qt::Key_Escape) Dialog::keyPressEvent(event);
    }

  private:
    QList<Field> fields();
    void setStore(const QString& store);
    void showLines();
    bool checkBeforeSave() const;
    void save();

    Voucher stored() const { return {.table = "erp_pos_etc_sale", .code = voucher_, .key = "jeonpyo_idx"}; }

    QString store_, voucher_, version_; // the last: when the lines were copied
    WorkArea work_;
    Form* form_;
    LiveGrid* grid_ = new LiveGrid;
    QPushButton* addGoods_;
    bool hasPicked_ = false;
};

ShipmentEditor::ShipmentEditor(QWidget* owner, const QString& store, const QString& voucher)
    : Dialog(owner),
      store_(store),
      voucher_(voucher),
      work_({.tables = {{"erp_pos_etc_sale_list_temp", "group_idx"}},
             .fill = R"(
                 insert into erp_pos_etc_sale_list_temp (group_idx, jeonpyo_idx, jeonpyo_list_idx, prod_cd, qty, sal_danga,
                     sal_amt, sal_vat, sal_tot_amt, tax_sw, pur_amt, pur_vat, pur_tot_amt, auto_calc)
                 select :work, jeonpyo_idx, jeonpyo_list_idx, prod_cd, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt,
                        tax_sw, pur_amt, pur_vat, pur_tot_amt, 'N'
                 from erp_pos_etc_sale_list where jeonpyo_idx = :voucher)",
             .failure = "전표 읽기에 실패하였습니다."},
            NewPosEtcSaleWorkIdx())
{
    setObjectName("TfmErpPosEtcSaleReg");
    setWindowTitle("상품 등록");
    form_ = new Form(fields());
    addGoods_ = ui::makeButton("BtnInsert", "상품 등록", [this] {
        if (!grid_->finishTyping() || !OpenPosEtcSaleGoodsPicker(store_, work_.key())) return;
        hasPicked_ = true;
        form_->setViewOnly(false); // asks again which fields are closed
        showLines();
    });
    const char* write = R"(
        update erp_pos_etc_sale_list_temp set :column = :value::numeric, auto_calc = 'Y'
        where group_idx = :work and prod_cd = :prod_cd)";
    grid_->setObjectName("GridStoreBaljuList");
    grid_->setColumns(goodsColumns());
    grid_->setKey({"prod_cd"});
    grid_->setFooterLabel("합 계");
    grid_->setEdits({numberCell("qty", write), numberCell("sal_danga", write)});

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(addGoods_);
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnOK", "저장", [this] { save(); }));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [this] { reject(); }));
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    rows->addWidget(grid_, 1);
    rows->addLayout(buttons);
    ui::sizeWindow(*this, {860, 580});
}

QList<Field> ShipmentEditor::fields()
{
    const auto pickStore = [this](Form& form) {
        QString brand, store = store_, name = store.isEmpty() ? form.value("store_nm") : QString();
        if (ShowStoreInfoList(brand, store, name)) setStore(store);
    };
    return {
        Field("jeonpyo_idx", "EditJeonpyoIdx", "등록코드", 12).initially("자동생성").readOnly(),
        Field("store_nm", "OptionStore", "매장")
            .beside()
            .button("BtnStoreSearch", "찾기", pickStore)
            .onChange([this](Form&) { // what is typed is only searched for
                store_.clear();
                addGoods_->setEnabled(false);
            })
            .closedWhen([this](const Form&) { return IsStoreLogin() || hasPicked_ || !voucher_.isEmpty(); }),
        Field("sale_type", "OptionSaleType", "매출구분", etcSaleTypeChoices(true)).initially("S"),
        Field("sale_date", "EditSaleDate", "매출일", Field::Date).beside(),
        Field("note_text", "EditNote", "비고", 200)};
}

void ShipmentEditor::setStore(const QString& store)
{
    store_ = store;
    form_->setValue("store_nm", GetStoreName(store));
    addGoods_->setEnabled(!store.isEmpty());
}

bool ShipmentEditor::read()
{
    if (voucher_.isEmpty()) {
        form_->startNew();
    } else {
        version_ = readVoucherVersion(stored());
        const db::Rows rows =
            readRows("select *, null as store_nm from erp_pos_etc_sale where jeonpyo_idx = :voucher",
                     {{"voucher", voucher_}});
        if (rows.isEmpty()) throw db::Error("the voucher is gone");
        form_->load(rows.first());
    }
    setStore(store_);
    if (!work_.prepare(valuesOf({{"voucher", voucher_}}))) return false;
    showLines();
    return true;
}

void ShipmentEditor::showLines()
{
    grid_->load(R"(
        select l.*, g.prod_nm, g.spec from erp_pos_etc_sale_list_temp l
        left join pi_master g on g.store_idx = :store and g.prod_cd = l.prod_cd
        where l.group_idx = :work order by g.prod_nm)",
                {{"store", store_}, {"work", work_.key()}});
    grid_->setFocus();
}

bool ShipmentEditor::checkBeforeSave() const
{
    QString reason;
    if (!voucher_.isEmpty() && GetPosEtcSaleState(voucher_) != "Y") {
        reason = "수정할 수 없는 상태입니다.";
    } else if (form_->value("sale_type").isEmpty()) {
        reason = "매출구분을 선택해주십시오.";
        form_->focus("sale_type");
    } else if (grid_->lineCount() == 0) {
        reason = "등록된 상품이 없습니다.";
    } else if (grid_->model().sumOfField("qty").isZero()) {
        reason = voucher_.isEmpty() ? "신규 수량이 없습니다." : "현재 수량이 없습니다.";
    }
    if (!reason.isEmpty()) ShowMsg(reason);
    return reason.isEmpty();
}

void ShipmentEditor::save()
{
    if (!grid_->finishTyping() || !IsServerConnected() || !checkBeforeSave()) return;
    const QString work = voucher_.isEmpty() ? "등록작업" : "수정작업";
    QString saved;
    const auto store = [&] {
        grid_->requireShown();
        if (!voucher_.isEmpty() && readVoucherVersion(stored()) != version_) throw Refusal(voucherChanged);
        const db::Row result = tenant()
                                   .query("select * from fn_erp_pos_etc_sale(:mode, 'ERP', :store, :voucher, "
                                          ":work, :user, :type, :day, :note)",
                                          {{"mode", voucher_.isEmpty() ? "INSERT" : "UPDATE"},
                                           {"store", store_},
                                           {"voucher", voucher_},
                                           {"work", work_.key()},
                                           {"type", form_->value("sale_type")},
                                           {"day", form_->value("sale_date")},
                                           {"note", form_->value("note_text")}})
                                   .first();
        if (result.integer("result") != 1) throw Refusal(work + " 실패(" + result.text("result") + ")");
        saved = result.text("arg_jeonpyo_idx");
    };
    if (!inTransaction(work + "에 실패하였습니다.", store)) return;
    voucher_ = saved;
    accept();
}

} // namespace

QString OpenPosEtcSaleEditor(QWidget* owner, const QString& store, const QString& voucher)
{
    if (!IsServerConnected()) return {};
    try {
        ShipmentEditor editor(owner, store, voucher);
        return editor.read() && editor.exec() == QDialog::Accepted ? editor.voucher() : QString();
    } catch (const db::Error& error) {
        ShowFailure("전표 읽기에 실패하였습니다.", error);
        return {};
    }
}
