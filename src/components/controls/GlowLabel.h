#pragma once
#include "components/controls/painting.h"

#include <QLabel>

// A label that stays readable on pictures: its text stands in a halo of a second colour.
class TGlowLabel : public QLabel {
    Q_OBJECT
  public:
    explicit TGlowLabel(const QString& text = {}, QWidget* parent = nullptr);

    void SetGlowing(bool on) { controls::change(this, glowing, on); }
    // Unless set, the Base colour of the palette.
    void SetGlowColor(const QColor& colour) { controls::change(this, glowColour, colour); }

  protected:
    void paintEvent(QPaintEvent*) override;

  private:
    bool glowing = true;
    QColor glowColour;
};
