#pragma once
#include "components/controls/painting.h"

#include <QAbstractButton>
#include <QPixmap>

// A table of a floor plan as the POS terminal shows it. Where it is there to be clicked it needs a focus
// policy.
class TRkImgTable : public QAbstractButton {
    Q_OBJECT
  public:
    // A colour that is not set is the palette's.
    struct Texts {
        QString Text1, Text2;     // at the top, left and right
        QString Text8;            // in the middle, left
        QString GroupText, Text3; // in the middle
        QString Text4, Text5;     // at the foot, left and right
        QStringList Text7, Text9; // the lines of the list style, left and right
        QString IconText;         // the name of a floor icon
        QColor Color1, Color2, Color3, Color4, Color5, Color8, ListFontColor;
        int ListFontSize = 9;
    };

    explicit TRkImgTable(QWidget* parent = nullptr);

    // 1 box, 2 circle, 3 list, 4 floor icon, 5 picture.
    void SetDesignStyle(int style);
    void SetColorStyle(int style) { controls::change(this, colorStyle, style); }
    void SetPic(const QPixmap& picture) { controls::change(this, pic, picture); }
    void SetTexts(const Texts& all) { controls::change(this, texts, all); }
    // Empties Text1 to Text9.
    void DataClear();

    QSize sizeHint() const override { return {131, 98}; }

  protected:
    void paintEvent(QPaintEvent*) override;

  private:
    struct Text {
        QString text;
        QColor colour;
    };
    void drawTexts(QPainter& painter, const QRect& area) const;
    void drawRow(QPainter& painter, const QRect& row, const Text& left, const Text& right,
                 Qt::Alignment alone = Qt::AlignRight) const;

    int designStyle = 1, colorStyle = 1;
    QPixmap pic;
    Texts texts;
};
