#pragma once
#include "common/lookups.h"

// One request to the virtual-account service: connect, log in, ask, close. It blocks, and tells the user
// nothing.

namespace ordering::links {

struct VaRequest {
    enum Kind { memReg = 1, memDel, memCng, memSrh }; // register, delete, change the holder, inquire
    Kind kind;
    QString store, bank, holder;
};

struct VaReply {
    enum Outcome {
        NotAsked, // the request never left
        Refused,
        Accepted,
        BrokenOff // the service may have carried it out
    };
    Outcome outcome = NotAsked;
    QString bank, holder, account; // of a registration or inquiry that found an account
    QString message;               // for the user
};

// In the Korean code page.
inline constexpr int vaHolderBytes = 20;

// The service's library, fetched when it is missing; "" when there is none that can be trusted.
QString FindVaLibrary();
VaReply RunVaRequest(const QString& library, const VirtualBankAccount& member, const VaRequest& request);

} // namespace ordering::links
