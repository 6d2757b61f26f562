#pragma once
#include "platform/grid/model.h"

#include <QHeaderView>

namespace grid {

// Captions in one or more rows; equal upper captions of neighbours are drawn as one cell. Over a tick column
// stands a box that ticks all lines.
class Header : public QHeaderView {
    Q_OBJECT
  public:
    Header(Model& model, QWidget* parent);
    void refresh();
    // Widens the columns under upper captions that they would cut.
    void makeRoomForCaptions();
    QSize sizeHint() const override;

  protected:
    void paintSection(QPainter* painter, const QRect& rect, int section) const override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    bool viewportEvent(QEvent* event) override;

  private:
    QStringList parts(int section) const;
    std::pair<int, int> spanOf(int section, int row) const;
    int widthOf(const QString& caption) const;
    int captionHeight() const;

    Model& model_;
    int rows_ = 1;
};

// Shows a text whole and as it was typed, beside the mouse while that stays in `place`.
void showTip(const QPoint& mouse, const QString& text, QWidget* widget, const QRect& place);

} // namespace grid
