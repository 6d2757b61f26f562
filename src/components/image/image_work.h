#pragma once
#include "components/image/filter.h"
#include "components/image/transform.h"

#include <memory>
#include <QObject>
#include <typeindex>

// Runs pictures through a transform, and holds one filter, chosen by its class or its display name.
class TImageWork : public QObject {
    Q_OBJECT
  public:
    explicit TImageWork(QObject* parent = nullptr);

    TImageTransform& Transform() { return transform_; }
    const QImage& Result() const { return result_; }

    TImageBaseFilter& Filter() { return *filter_; }
    void SetFilter(const TImageBaseFilter& filter); // its class and its settings
    void SetFilterClass(std::type_index filterClass);
    QString FilterName() const;
    void SetFilterName(const QString& name); // a name that isn't in the list changes nothing
    static QStringList FilterNames();

    // True when `Result` holds the transformed picture.
    bool ProcessGraphic(const QImage& graphic);

  signals:
    void OnProcessBegin();
    void OnProcessEnd(); // also after an error
    void OnProcessSuccess();
    void OnProcessFail();
    void OnFilterChange();
    void OnTransformChange();

  private:
    QImage result_;
    TImageTransform transform_;
    std::unique_ptr<TImageBaseFilter> filter_;
};
