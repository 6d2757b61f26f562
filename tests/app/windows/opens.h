#pragma once
#include "support/screen.h"

#include <QDialog>

// Whether the call opened a dialog.
inline bool opens(
    const std::function<void()>& call, const std::function<void(QWidget&)>& look = [](QWidget&) {})
{
    bool opened = false;
    const QPointer<QTimer> waiting = test::whenDialogOpens([&](QWidget& dialog) {
        opened = true;
        look(dialog);
        dialog.close();
    });
    call();
    delete waiting;
    return opened;
}
