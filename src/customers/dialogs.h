#pragma once
#include "customers/words.h"

class QWidget;

namespace customers {

class MessageMemo;

// The dialogs that the send window and the automatic rules open. Those that write return true when they have.

// Stays open, and puts every entry that is chosen into the memo.
void ShowSpecialCharacters(MessageMemo& memo, const char* name = "TfmSmsSpecialChar");

struct AllowedPlaceholders {
    bool coupon, points;
};
// After OK the memo holds the new text.
void ShowMessageCombine(MessageMemo& memo, const SendBatch& batch, AllowedPlaceholders allowed);

// Saves the text of the memo as a phrase of one's own, or deletes the one that it was taken from.
bool ShowMessageSave(MessageMemo& memo, MessageKind kind);
bool ShowMmsImageManager(QWidget* owner);
bool ShowCashChange(QWidget* owner);

// Both return false when they were closed by the frame.
bool ShowSendResult(QWidget* owner, MessageKind kind);
bool ShowPaymentInfo(QWidget* owner);

} // namespace customers
