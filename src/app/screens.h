#pragma once
#include <QString>

class QWidget;

void ShowConfigSetup();

// The maker's notices for this login: of one kind or, without one, of all.
int CountValidNotices(const QString& viewKind);
void ShowMakerNotice(const QString& viewKind);

// Where the login's franchise or store stands with a consent. All is empty unless exactly one is in force.
struct PendingConsent {
    QString state; // "N": not given yet; only then the rest is filled
    QString key = {};
    bool isPopup = false;
};
PendingConsent GetPendingConsents(const QString& consentCode, bool record);
void ShowConsentRegister(QWidget* owner, const QString& consent);
// Records that it was presented, and shows it as long as it has not been given.
void ShowPendingConsent(QWidget* owner, const QString& consentCode);

// The page of the message service on which its account is charged, logged in as the current user.
void OpenSmsCharge();

// Needs no login.
enum class LoginSearch { Id = 1, Password };
void ShowLoginSearch(QWidget* owner, LoginSearch mode);
