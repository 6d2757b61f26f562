/*
 * Switching on a radio box, by click or by code, switches off its group's others; their own
 * toggled signal then returns at once.
 */
#include "components/controls/RkOptionBox.h"

TRkOptionBox::TRkOptionBox(QWidget* parent) : TickButton(parent)
{
    connect(this, &TRkOptionBox::toggled, this, [this](bool on) {
        if (!on || !KeyRadioType() || !parentWidget()) return;
        for (auto* other : parentWidget()->findChildren<TRkOptionBox*>(Qt::FindDirectChildrenOnly))
            if (other != this && other->KeyRadioType() && other->KeyRadioGroup == KeyRadioGroup)
                other->SetKeySetCheck(false);
    });
}
