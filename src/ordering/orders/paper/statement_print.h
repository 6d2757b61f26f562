#pragma once
#include "ordering/orders/paper/statement_page.h"
#include "platform/print/preview.h"

class QButtonGroup;
class QComboBox;
class QProgressBar;
class QSpinBox;

namespace ordering::orders {

// The vouchers to print: with mode 1 those of the list, with mode 2 those that the caller keeps in
// erp_group_temp under the key.
struct StatementRequest {
    StatementKind kind;
    int mode;
    QStringList vouchers;
    QString groupTempIdx;
};

class StatementPreview : public printing::Preview {
  protected:
    StatementPreview(const StatementRequest& request, bool fullPage, QWidget* owner);
    // What could be written stays, and is shown.
    void buildRows();
    void showStatements(const QString& title, StatementCopies copies = StatementCopies::Both);
    StatementKind kind() const { return request_.kind; }

  private:
    const StatementRequest request_;
    StatementRows rows_;
};

// Both copies of a page on one sheet.
class TfmPrintSujuManager : public StatementPreview {
    Q_OBJECT
  public:
    TfmPrintSujuManager(const StatementRequest& request, QWidget* owner);

  protected:
    QString printer() const override;

  private:
    QComboBox* printers_;
};

// Every copy of a page on a sheet of its own. The user chooses which copies are printed, and how often.
class TfmPrintSujuManager1 : public StatementPreview {
    Q_OBJECT
  public:
    TfmPrintSujuManager1(const StatementRequest& request, QWidget* owner);

  protected:
    int copies() const override;
    void showEvent(QShowEvent* event) override;

  private:
    void start();
    void choose(int copies);

    QWidget* controls_;
    QButtonGroup* choice_;
    QSpinBox* copies_;
    QProgressBar* progress_;
    bool started_ = false;
};

// Shows the statements in a window above `owner` until the user prints or closes it.
void ShowStatementPrint(QWidget* owner, StatementKind kind, int mode, const QStringList& vouchers,
                        const QString& groupTempIdx);

} // namespace ordering::orders
