#pragma once

class QWidget;

namespace links {

// Switches the automatic confirmation on and off, and keeps who gets its mails.
void showAutoConfirmSetup(QWidget* owner);

} // namespace links
