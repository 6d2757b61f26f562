#pragma once
#include "common/choice.h"
#include "common/ordering/vouchers.h"
#include "platform/db/rows.h"

#include <QMap>

namespace ordering::orders {

enum class EntryKind { Order = 1, Return, Disposal };

struct KindTraits {
    QString word; // "발주"
    const char *headers, *lines;
};
const KindTraits& traitsOf(EntryKind kind);
Choices statesOf(EntryKind kind); // as this login calls them

// A voucher of a store while it is entered. Its lines, and the materials offered for it, lie in work tables
// under the key of its group.
struct Entry {
    EntryKind kind = EntryKind::Order;
    bool isNew = false;
    QString voucher, group; // keys
    QString copied;         // the voucher that a new one starts with
    QString store;
    QString orderKind; // 'A' regular order ...
    QString note;
    QDateTime ordered;
    QDate shipDay;
    QString center, course;          // of the voucher
    QString heldCenter, givenCenter; // what the caller prescribes, for single franchises
    bool isOutsideWindow = false;    // a store orders although its order window is closed
    bool isByTouch = false;
    QString onlyMaterial;            // of a store's order of a material with a calendar of its own
    QDate windowDay;                 // on which orders of its order window are shipped
    QMap<QString, QDate> courseDays; // where each course has an order of its own: when that is shipped
    QDateTime opened;                // "now" for all order windows
    QString state;
    std::optional<db::Row> saved; // its header, as the user saw it
    QString delivery;             // with which the order goes, where stores have delivery days of their own

    bool isOrder() const { return kind == EntryKind::Order; }
    Voucher stored() const { return {.table = traitsOf(kind).headers, .code = voucher, .key = "balju_idx"}; }
};

// -- The lines, in erp_store_balju_list_temp. All of these throw what the database says.

void loadLines(const Entry& entry);

// One voucher for each centre, course and calendar that the lines belong to, as the options say. False when
// there was no line to save.
bool insertVouchers(const Entry& entry);

// A voucher that was changed by somebody else meanwhile stays as it is: false.
bool updateVoucher(const Entry& entry);
bool updateVoucherDates(const Entry& entry);

// Notes when an entry dialog was opened and closed, and by whom.
class EntryHistory {
  public:
    EntryHistory(const Entry& entry, const QString& form);
    ~EntryHistory();
    Q_DISABLE_COPY_MOVE(EntryHistory)

  private:
    const QString group_, form_;
};

// -- The materials, in erp_jaje_master_temp

struct Offer {
    QString inUse = "0";         // '0' materials in use, '1' stopped ones, "" both
    bool leavesOutCourse = true; // without what the store's delivery course doesn't carry
};
void offerMaterials(const Entry& entry, const Offer& offer);

// A material's parts are ordered with it: their quantities become the sums of all that they belong to. Of
// several lines of one part, at different prices, the first takes the sum. `:work` is either work table.
inline constexpr auto sumSubMaterials = R"(
    update :work w set unit_qty = x.unit_qty * p.is_first, jaje_qty = x.jaje_qty * p.is_first
    from (select s.sub_jaje_code, sum(m.unit_qty) as unit_qty, sum(m.jaje_qty) as jaje_qty
          from ecm_jaje_master_sub s
          join :work m on m.group_temp_idx = :group_temp_idx and m.jaje_code = s.jaje_code
          where s.franchise_idx = :franchise and s.use_yn = 'Y'
            and s.sub_jaje_code in (select sub_jaje_code from ecm_jaje_master_sub
                                    where franchise_idx = :franchise and jaje_code = :jaje_code and use_yn = 'Y')
          group by s.sub_jaje_code) x
    join (select p.ctid as place, p.jaje_code,
                 (row_number() over (partition by p.jaje_code order by to_jsonb(p) ->> 'deleting_yn',
                                                                       to_jsonb(p) ->> 'balju_list_idx') = 1)::integer as is_first
          from :work p where p.group_temp_idx = :group_temp_idx) p on p.jaje_code = x.sub_jaje_code
    where w.ctid = p.place)";

} // namespace ordering::orders
