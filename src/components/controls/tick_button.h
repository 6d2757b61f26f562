#pragma once
#include <QAbstractButton>

// A check box or radio button whose text wraps, so that a long answer is read whole.
class TickButton : public QAbstractButton {
    Q_OBJECT
  public:
    explicit TickButton(QWidget* parent = nullptr);

    bool isRadio() const { return radio; }
    void setRadio(bool on);
    // Texts come from data, so an ampersand is no shortcut.
    void setText(const QString& text);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

  protected:
    void paintEvent(QPaintEvent*) override;

  private:
    QSize indicatorSize() const;
    QRect textArea(int width) const;

    static constexpr int margin = 4;
    bool radio = false;
};
