#include "common/dm.h"
#include "common/keys.h"
#include "common/lookups.h"
#include "common/ordering/vouchers.h"
#include "platform/ui/window_size.h"
#include "stock/stores/purchases.h"
#include "subjects/voucher_states.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPushButton>

namespace stock::stores {

static constexpr auto typeIntoLine = R"(
    update erp_order_work_client
    set (or_c_quamtity, or_c_cost, or_c_money, or_c_tax, or_c_sum) = (
        select quantity, price, a.*
        from coalesce(:value::numeric, 0) typed,
             lateral (select case when :is_price then or_c_quamtity else typed end,
                             case when :is_price then typed else or_c_cost end) line (quantity, price),
             store_material_amounts(store_idx, or_c_mat_cd, quantity * price) a)
    where or_work_cd = :work and or_c_cd = :or_c_cd)";

PurchaseEditor::PurchaseEditor(const Description& description, const QString& voucher, const QString& state,
                               QWidget* owner)
    : FormDialog(description.name, description.title, description.fields, description.checks, owner),
      voucher(voucher),
      // From the counter of the vouchers: the stock routine takes either key.
      work({.tables = {{"erp_order_work_client", "or_work_cd"}}}, GetSeqValue("I", "ERPORDERWORKCLIENT")),
      lines(new LiveGrid),
      buttons(new QHBoxLayout),
      description_(description),
      state_(state)
{
    const auto isStillOpen = [this](const db::Row&, const QString&) {
        return isEditable(description_.stateLeft);
    };
    lines->setObjectName(description.grid);
    lines->setColumns(description.columns);
    lines->setKey({"or_c_cd"});
    lines->setFooterLabel("합  계");
    lines->setEdits({{.field = "or_c_cost",
                      .write = typeIntoLine,
                      .given = {{"is_price", true}},
                      .isWhole = description.kind == Purchase::Receipt,
                      .isZeroWhenEmptied = true,
                      .check = isStillOpen},
                     {.field = description.quantity,
                      .write = typeIntoLine,
                      .given = {{"is_price", false}},
                      .isZeroWhenEmptied = true,
                      .check = isStillOpen}});

    auto* box = new QWidget;
    auto* rows = new QVBoxLayout(box);
    rows->setContentsMargins({});
    buttons->addStretch();
    rows->addLayout(buttons);
    rows->addWidget(lines, 1);
    add(box);
    setButtons({.ok = "저장", .okName = "BtnSave"});
    texts.failed = "저장 작업에 실패하였습니다.";
    save = [this](Form&) { return SaveVoucher(); };
    staysOnEscape = true;
    form().given = {{"work", work.key()}, {"voucher", voucher}};
    ui::sizeWindow(*this, {1016, 620});
}

QString PurchaseEditor::readVersion() const
{
    return tenant().value("select store_purchase_version(:store, :voucher)",
                          {{"store", store_}, {"voucher", voucher}});
}

bool PurchaseEditor::copyLines(const char* statement)
{
    store_ = form().value("store");
    return inTransaction("데이터 조회에 실패하였습니다.", [&] {
        lockOwner(store_);
        version_ = readVersion();
        tenant().exec(statement, {{"work", work.key()}, {"store", store_}, {"voucher", voucher}});
    });
}

void PurchaseEditor::showLines()
{
    lines->load(description_.lines, {{"work", work.key()}});
}

bool PurchaseEditor::isEditable(const QString& refusal) const
{
    return state_.isEmpty() || isInState(store_, voucher, state_, refusal);
}

QString PurchaseEditor::run()
{
    if (voucher.isEmpty() || !work) return {};
    work.countAsRead();
    showLines();
    return exec() == Accepted ? voucher : QString();
}

bool PurchaseEditor::SaveVoucher()
{
    lockOwner(form().value("store"));
    lines->requireShown();
    if (!state_.isEmpty()) {
        const Voucher saved = description_.kind == Purchase::Return ? Voucher{.table = "erp_return_in_master",
                                                                              .code = voucher,
                                                                              .key = "re_statement_cd",
                                                                              .state = "re_m_state"}
                                                                    : Voucher{.table = "erp_order_in_master",
                                                                              .code = voucher,
                                                                              .key = "or_statement_cd",
                                                                              .state = "or_m_state"};
        if (!moveVoucher(saved, state_, state_)) throw Refusal(description_.stateLeft);
        if (readVersion() != version_) throw Refusal(voucherChanged);
    }
    // A receipt may tell that nothing came.
    if (readRows("select from erp_order_work_client where or_work_cd = :work and (or_c_quamtity <> 0 or "
                 ":is_receipt)",
                 {{"work", work.key()}, {"is_receipt", description_.kind == Purchase::Receipt}})
            .isEmpty())
        throw Refusal(description_.noLines);
    form().exec(description_.save);
    return true;
}

// Enter belongs to the box or cell that has the cursor.
void PurchaseEditor::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) FormDialog::keyPressEvent(event);
}

} // namespace stock::stores
