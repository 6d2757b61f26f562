#pragma once
#include "components/image/process.h"

#include <QColor>
#include <QImage>
#include <QTransform>

enum TResample { rsNearestNeighbor, rsBilinear, rsBicubic };
enum TTransformationKind { tkRotate, tkOffset, tkScale, tkSkew };

// One step of a transform: degrees for rotate and skew, pixels for offset, percent for scale. x grows to the
// right, y upwards.
class TTransformation {
  public:
    TTransformationKind Kind() const { return kind_; }
    float X() const { return x_; }
    float Y() const { return y_; }
    float Angle() const { return angle_; }

    void SetKind(TTransformationKind kind); // another kind starts from its own neutral values
    void SetX(float x);                     // a skew by an odd multiple of 90 degrees is refused
    void SetY(float y);
    void SetAngle(float angle) { angle_ = angle; }

    QString DisplayName() const;
    QTransform Matrix() const;

  private:
    bool isValid(float value) const;

    TTransformationKind kind_ = tkRotate;
    float x_ = 0, y_ = 0, angle_ = 0;
};

using TTransformations = QList<TTransformation>;

// Turns, moves, scales and skews a picture, in the order of its list.
class TImageTransform : public TImageBaseProcess {
  public:
    // Without a valid colour: black, or clear when the picture has transparent pixels.
    QColor BackColor() const { return backColor_; }
    TResample Resample() const { return resample_; }
    const TTransformations& Transformations() const { return transformations_; }

    void SetBackColor(const QColor& color);
    void SetResample(TResample resample);
    void SetTransformations(const TTransformations& transformations);
    void Assign(const TImageTransform& other);
    void EndUpdate() override;

    // The target keeps what it holds when the source or the result has no pixels. Throws std::domain_error
    // for a transform that flattens the picture to a line.
    bool Apply(QImage& target, const QImage& source) const;

  private:
    void updateMatrix();

    QColor backColor_;
    TResample resample_ = rsBilinear;
    TTransformations transformations_;
    QTransform matrix_;
};
