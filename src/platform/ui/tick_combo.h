#pragma once
#include <QComboBox>

namespace ui {

// A combo whose entries are ticked, not chosen: its list stays open meanwhile.
class TickCombo : public QComboBox {
    Q_OBJECT
  public:
    explicit TickCombo(QWidget* parent = nullptr);

    void addEntry(const QString& text, const QString& code);
    QStringList ticked() const;
    void setTicked(const QStringList& codes);
    QString text() const; // of the ticked entries

    void hidePopup() override;

  signals:
    void ticksChanged(); // by the user, once the list has closed

  protected:
    void showPopup() override;
    void paintEvent(QPaintEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    QStringList before_;
    QPersistentModelIndex pressed_;
};

} // namespace ui
