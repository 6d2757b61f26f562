#pragma once
#include <QDialog>

namespace ui {

// A control whose typed work waits for its window's "저장".
class HoldsWork {
  public:
    virtual bool hasChanges() const = 0;
    virtual void countAsRead() = 0; // what stands there now is no change

  protected:
    ~HoldsWork() = default;
};

// Whether such controls of a window, or its texts, hold what would be lost.
bool holdsWork(const QWidget& window);

// For dialogs in which something is entered. Their cross, Escape and "닫기", which calls `close`, ask before
// that is lost; "취소" has said so and calls `reject`.
class Dialog : public QDialog {
    Q_OBJECT
  public:
    using QDialog::QDialog;
    void setVisible(bool visible) override; // what they show at first is no change

  protected:
    virtual bool hasChanges() const { return holdsWork(*this); }
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
};

} // namespace ui
