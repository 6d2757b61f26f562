#pragma once
#include "screen/forms/form.h"
#include "stock/stores/words.h"

class QHBoxLayout;

// Orders to a store's own suppliers, their receipts, and returns.
namespace stock::stores {

enum class Purchase { Order, Receipt, Return };

// Vouchers over their lines, with all filters. Its rows have `store_idx`, `voucher` and the state as `stage`.
Report purchaseList(Purchase kind);
// Stands on a voucher that has just been saved. Days, supplier and state that would hide it make way.
void showVoucher(ReportScreen& list, const QString& voucher);
// Asks the database, not the row. Says the message when the voucher is gone or in another state, or that the
// server is away.
bool isInState(const QString& store, const QString& voucher, const QString& state, const QString& message);
bool isInState(const db::Row& voucher, const QString& state, const QString& message);

void enterPurchase(Purchase kind, ReportScreen& list); // a new order or return, on which the list then stands
// These return the key of what was saved, or "".
QString editPurchase(Purchase kind, QWidget* owner, const db::Row& voucher); // a saved one
QString editReceipt(QWidget* owner, const QString& store, const QString& order, bool isNew);
QString importOrder(const QString& store);

// Adds lines to the work rows of an order or return. True when something was handed over.
bool OpenMaterialPicker(const QString& store, const QString& supplier, const QString& voucher,
                        const QString& work);

// A header over work lines whose quantities and prices are typed. Its form has the fields `store`,
// `supplier`, `day` and `remark`.
class PurchaseEditor : public FormDialog {
  public:
    struct Description {
        const char* name;
        QString title;
        Purchase kind;
        QList<Field> fields;
        const char* grid;
        grid::Columns columns;
        const char* lines;    // of `:work`, with their number as `or_c_cd`
        const char* quantity; // the field of that column
        const char* save;     // gets `:work`, `:voucher` and the fields
        QString stateLeft;    // said when the saved voucher is no longer in its state
        QString noLines;      // said when there is nothing to save
        QList<Check> checks = {};
    };
    // `state` is the one that the saved voucher must stay in; empty when there is none yet.
    PurchaseEditor(const Description& description, const QString& voucher, const QString& state,
                   QWidget* owner);

    // Makes the work lines by a statement, once the form has its store. False after a message.
    bool copyLines(const char* statement);
    void showLines();
    bool isEditable(const QString& refusal) const; // says why not
    QString run();                                 // the voucher's key when it was saved

    const QString voucher;
    WorkArea work;
    LiveGrid* const lines;
    QHBoxLayout* const buttons; // above the lines

  protected:
    bool hasChanges() const override { return FormDialog::hasChanges() || work.hasChanges(); }
    void keyPressEvent(QKeyEvent* event) override;

  private:
    bool SaveVoucher();
    QString readVersion() const;

    const Description description_;
    const QString state_;
    QString store_, version_; // of the saved voucher when its lines were copied
};

} // namespace stock::stores
