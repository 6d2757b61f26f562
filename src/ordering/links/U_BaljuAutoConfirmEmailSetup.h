#pragma once

class QWidget;

namespace ordering::links {

// Switches the automatic confirmation on and off, and keeps who gets its mails.
void showAutoConfirmSetup(QWidget* owner);

} // namespace ordering::links
