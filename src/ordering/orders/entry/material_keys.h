#pragma once
#include <QWidget>

class KeyPages;

namespace ordering::orders {

// The materials that are offered under the key of a group, as touch keys below their three levels of classes.
class MaterialKeys : public QWidget {
    Q_OBJECT
  public:
    explicit MaterialKeys(const QString& group);
    void restart(); // with the first class, after the offer was made

  signals:
    void touched(const QString& material);

  private:
    void showFrom(int level);
    void showLevel(int level);

    const QString group_;
    QList<KeyPages*> levels_; // the classes from large to small, then the materials
};

} // namespace ordering::orders
