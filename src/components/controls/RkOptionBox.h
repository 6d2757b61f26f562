#pragma once
#include "components/controls/tick_button.h"

// One row of an option editor, with the keys of the option that it stands for. Radio buttons with the same
// parent and KeyRadioGroup exclude each other.
class TRkOptionBox : public TickButton {
    Q_OBJECT
  public:
    explicit TRkOptionBox(QWidget* parent = nullptr);

    QString KeySetGBCD, KeySetCD, KeyOptionIdx;
    bool KeySetCheckOld = false; // as loaded; the screen finds the changes by it
    int KeyRadioGroup = 0;

    bool KeySetCheck() const { return isChecked(); }
    void SetKeySetCheck(bool on) { setChecked(on); }
    bool KeyRadioType() const { return isRadio(); }
    void SetKeyRadioType(bool radio) { setRadio(radio); }

  protected:
    void nextCheckState() override { setChecked(KeyRadioType() || !isChecked()); }
};
