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
    QSize sizeHint() const override;

  protected:
    void paintSection(QPainter* painter, const QRect& rect, int section) const override;
    void mouseReleaseEvent(QMouseEvent* event) override;

  private:
    QStringList parts(int section) const;
    int captionHeight() const;

    Model& model_;
    int rows_ = 1;
};

} // namespace grid
