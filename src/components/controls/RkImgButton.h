#pragma once
#include "components/controls/painting.h"

#include <QAbstractButton>
#include <QPixmap>

// Types a key of an on-screen pad into the edit field of a text or of a number: a digit, Qt::Key_Backspace,
// Qt::Key_Clear or Qt::Key_Return.
void typeKey(QWidget* edit, Qt::Key key);

// The touch key of the screens that lay out POS keys. Without pictures it looks like every button, in the
// Button colour of its palette. It has a place in the tab order, but a click leaves the focus in the field
// that the user is filling.
class TRkImgButton : public QAbstractButton {
    Q_OBJECT
  public:
    enum TibButtonTypes { ibButton, ibLargeMenu, ibMiddleMenu, ibSmallMenu, ibGoodsMenu, ibKeyPad };
    enum TibButtonAttrs { ibNormal, ibLeft, ibRight, ibVirtual, ibNone };

    explicit TRkImgButton(QWidget* parent = nullptr);

    // What the screen keeps with its key. The key itself draws nothing from it.
    TibButtonTypes ButtonType = ibButton;
    TibButtonAttrs ButtonAttr = ibNormal;
    int SeqNo = 0, PositionNo = 0, BGColor = 0, DrawWidth = 1, DrawHeight = 1;
    bool Down = false, NotMove = false, BaljuAble = false;
    QString CommandName;
    QStringList KeyField, KeyValue;

    // What a key of a number pad types.
    Qt::Key ButtonKeyPad = Qt::Key_1;
    void SendCharMessage(QWidget* edit) const { typeKey(edit, ButtonKeyPad); }

    // The caption, in lines of at most TextWidth bytes of the Korean code page. Where it finds no room the
    // tool tip has it whole.
    int TextWidth = 13;
    const QString& Txt() const { return caption; }
    void SetTxt(const QString& text);
    // A second line below the caption.
    const QString& Txt1() const { return second; }
    void SetTxt1(const QString& text) { controls::change(this, second, text); }
    // The amount at the foot, in the button's own font and WindowText colour.
    const QString& Amt() const { return amount; }
    void SetAmt(const QString& text) { controls::change(this, amount, text); }

    void SetImageUp(const QPixmap& picture) { controls::change(this, imageUp, picture); }
    void SetImageDown(const QPixmap& picture) { controls::change(this, imageDown, picture); }
    const QPixmap& ImageUp() const { return imageUp; }

    // False shows the key pressed until it is clicked next, as the chosen one of its row.
    bool ButtonUpState() const { return !isDown() && !isChecked(); }
    void SetButtonUpState(bool up) { setChecked(!up); }

    QSize sizeHint() const override { return {130, 87}; }

  protected:
    void paintEvent(QPaintEvent*) override;
    void nextCheckState() override { setChecked(false); }

  private:
    QString caption, second, amount;
    QPixmap imageUp, imageDown;
};
