#pragma once
class QWidget;

// Asks for ID and password until a login succeeds or the user gives up. True after a login.
bool ShowLoginDialog(QWidget* owner);
