#pragma once
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QDialog>

namespace test {

// Works in the dialog that `opening` must open, and leaves it if it is still there then.
inline void inDialog(const std::function<void()>& opening, const std::function<void(QWidget& dialog)>& act)
{
    const auto waiting = whenDialogOpens([&](QWidget& dialog) {
        act(dialog);
        if (dialog.isVisible()) static_cast<QDialog&>(dialog).reject();
    });
    opening();
    if (!waiting || !waiting->isActive()) return;
    ADD_FAILURE() << "no dialog opened";
    delete waiting;
}

} // namespace test
