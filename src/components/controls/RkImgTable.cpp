#include "components/controls/RkImgTable.h"

#include <QApplication>

using namespace controls;

TRkImgTable::TRkImgTable(QWidget* parent) : QAbstractButton(parent)
{
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_Hover);
    resize(sizeHint());
}

void TRkImgTable::SetDesignStyle(int style)
{
    designStyle = style;
    constexpr QSize icon(60, 59);
    setMinimumSize(style == 4 ? icon : QSize(0, 0));
    setMaximumSize(style == 4 ? icon : QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX));
    update();
}

void TRkImgTable::DataClear()
{
    for (QString* text : {&texts.Text1, &texts.Text2, &texts.Text3, &texts.Text4, &texts.Text5, &texts.Text8})
        text->clear();
    texts.Text7.clear();
    texts.Text9.clear();
    update();
}

void TRkImgTable::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    QFont bold = QApplication::font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(palette().color(QPalette::Text));
    if (designStyle == 5) {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(rect(), pic);
    } else {
        const Shape shape = designStyle == 2 ? Shape::Circle : designStyle == 3 ? Shape::List : Shape::Box;
        int colour = colorStyle;
        if (designStyle == 4) colour = 0;
        if (designStyle == 3 && colour <= 10) colour = 0; // lists have their own numbers for these: 51 to 60
        if (designStyle == 3 && colour > 50) colour -= 50;
        const QRect area = drawTable(painter, *this, shape, colour, isDown());
        if (designStyle == 4)
            drawFloorIcon(painter, area, colorStyle, texts.IconText);
        else
            drawTexts(painter, area);
    }
    drawFocus(painter, *this, rect());
}

// Two texts share a row: the right one takes what it needs, up to half of it.
void TRkImgTable::drawRow(QPainter& painter, const QRect& row, const Text& left, const Text& right,
                          Qt::Alignment alone) const
{
    const int wanted = painter.fontMetrics().horizontalAdvance(right.text) + 2;
    const int width = left.text.isEmpty() ? row.width() : qMin(wanted, row.width() / 2);
    const auto draw = [&](const Text& part, const QRect& area, Qt::Alignment alignment) {
        painter.setPen(part.colour.isValid() ? part.colour : palette().color(QPalette::Text));
        drawFitted(painter, area, alignment | Qt::AlignVCenter, part.text);
    };
    draw(left, row.adjusted(0, 0, right.text.isEmpty() ? 0 : -width - 2, 0), Qt::AlignLeft);
    draw(right, row.adjusted(row.width() - width, 0, 0, 0), left.text.isEmpty() ? alone : Qt::AlignRight);
}

void TRkImgTable::drawTexts(QPainter& painter, const QRect& area) const
{
    const bool list = designStyle == 3;
    const int height = list ? painter.fontMetrics().height() : area.height() / 3;
    const QRect top(area.left(), area.top(), area.width(), height);
    const QRect foot = top.translated(0, area.height() - height);
    drawRow(painter, top, {texts.Text1, texts.Color1}, {texts.Text2, texts.Color2});
    drawRow(painter, foot, {list ? QString() : texts.Text4, texts.Color4}, {texts.Text5, texts.Color5});
    if (!list) {
        const QString middle = QString(texts.GroupText + " " + texts.Text3).trimmed();
        drawRow(painter, top.translated(0, height), {texts.Text8, texts.Color8}, {middle, texts.Color3},
                Qt::AlignHCenter);
        return;
    }
    QFont font = QApplication::font();
    font.setPointSize(texts.ListFontSize);
    painter.setFont(font);
    QRect line = top.translated(0, height + 2);
    line.setHeight(painter.fontMetrics().height());
    for (int i = 0; i < qMax(texts.Text7.size(), texts.Text9.size()) && line.bottom() < foot.top(); ++i) {
        drawRow(painter, line, {texts.Text7.value(i), texts.ListFontColor},
                {texts.Text9.value(i), texts.ListFontColor});
        line.translate(0, line.height());
    }
}
