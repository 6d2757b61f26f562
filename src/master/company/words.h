#pragma once
#include "screen/forms/form.h"
#include "screen/reports/report.h"

namespace master::company {

// What several windows of this folder say alike.

inline const Choices openOrClosed{{"Y", "개점"}, {"N", "폐점"}};
inline const QString workFailed = "작업에 실패하였습니다.";
// Orders whose ship day has passed stand in no list of shipments, but are owed.
inline const QString ordersKeepTheirDay = "발주의 출고일은 자동으로 변경되지 않으므로 전표에서 직접 "
                                          "변경해주십시오.\r저장하시겠습니까?";

// -- Lists

// A code of 'Y' or anything else.
grid::Column yesOrNo(const char* field, const QString& caption, const QString& yes, const QString& no = {});
// A double click in this column does something, in the others nothing.
List::OnRow inColumn(const char* field, const std::function<void(ReportScreen&, const db::Row&)>& act);
// The pane takes no more room than this; 0 is no limit.
MakePane atMost(QSize size, const MakePane& pane);

// `:open`: the open stores at first.
MakeFilter storeUseFilter(const QString& label = "개/폐점");
MakeFilter courseFilter(); // `:course`

// A window in which head office marks stores: the brand, a store picked or typed, and further filters, each
// of which searches at once.
Report storeMarks(const char* name, const QString& title, const QList<MakeFilter>& filters,
                  const QList<List>& lists);
// For such a window: `:center`, `:open` and `:erp_in_use`.
QList<MakeFilter> centerAndUseFilters();
// The keys of the ticked stores of a list, else that of the current one.
QStringList storesMeant(const ReportScreen& screen, int list, const QString& nothing);
// For a removal: with the keyboard among what belongs to the current row, "삭제" doesn't mean that row.
bool isInFirstList(ReportScreen& screen, const db::Row&);

// -- Editors

// One of the choices offered is chosen, and not the one without a code.
Check chosen(const char* column, const QString& message);
// For `Stored::write`, where the editor reads a row that may not be stored yet.
QString putRow(const Form& form);

// -- Sending

// The question before `deliverToStores`.
bool confirmsDelivery();

} // namespace master::company
