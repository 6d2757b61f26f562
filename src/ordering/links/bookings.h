#pragma once
#include "ordering/links/accounting.h"
#include "platform/grid/column.h"

class QWidget;

// The dialogs of "더존 IU 관리". Months read 'YYYY-MM'.
namespace ordering::links {

inline constexpr int bookingVersion = 2;

void showBookingSettings();
void showBookingStores(QWidget* owner);
// Nothing, after a message, unless the franchise's settings are in use and of this version.
std::optional<AccountingServer> readBookingServer();

void showWaitingBookings(QWidget* owner, const QString& month, const AccountingServer& server);
void showBookedStores(QWidget* owner, const QString& month);

// Counts and amounts, taxed and tax-free.
grid::Columns bookingFigures(grid::Footer footer);
grid::Column bookingState(const QString& caption, const QString& unprepared = "대기");

} // namespace ordering::links
