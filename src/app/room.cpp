#include "common/rooms.h"

#include "app/screens.h"
#include "subjects/launchers.h"

static const room::Launchers launchers([] {
    launch::ShowMakerNotice = [](const QString& viewKind) {
        if (CountValidNotices(viewKind) > 0) ShowMakerNotice(viewKind);
    };
    launch::ShowPendingConsent = ShowPendingConsent;
    launch::OpenSmsCharge = OpenSmsCharge;
});

static const room::Windows windows{
    {"MENU_fmConfigSetup", ShowConfigSetup},
};
