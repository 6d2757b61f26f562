#pragma once
#include <functional>
#include <QObject>
#include <QString>
#include <QStringList>

// Owns the rows of a work table that share a key, and deletes them at its end:
//     WorkList stores(NewStoreTempIdx(), ClearStoreTempList);
//     if (!stores || !FillStoreTempList(stores.key())) return;
// What a killed program leaves behind goes with the database's `job_abandoned_work`.
class WorkList {
  public:
    using Clear = std::function<void(const QString& key)>;
    WorkList(const QString& key, const Clear& clear);
    ~WorkList();
    Q_DISABLE_COPY_MOVE(WorkList)

    const QString& key() const { return key_; }
    explicit operator bool() const { return !key_.isEmpty(); } // false: no key could be drawn
    void clear() const { clear_(key_); }                       // throws; at its end an error is only logged

  private:
    const QString key_;
    const Clear clear_;
    QMetaObject::Connection reconnected_;
};

// Keys that the user ticked, for a statement that joins erp_group_temp, a database routine or another screen.
class GroupTemp : public WorkList {
  public:
    // Each key with its infos, where there are any.
    explicit GroupTemp(const QStringList& keys, const QStringList& infos1 = {},
                       const QStringList& infos2 = {});
};

// Selection lists: every candidate stands in the list with check_value 0, a picker ticks some.
QString NewStoreTempIdx();
QString NewBrandTempIdx();
QString NewGoodsTempIdx();
QString NewDcCodeTempIdx();
QString NewMenuItemTempIdx();

// The stores or brands of the login. False when nothing could be written.
bool FillStoreTempList(const QString& key);
bool FillBrandTempList(const QString& key);

// Delete the rows of a key.
void ClearGroupTemp(const QString& key);
void ClearStoreTempList(const QString& key);
void ClearBrandTempList(const QString& key);
void ClearGoodsTempList(const QString& key);
void ClearDcCodeTempList(const QString& key);
void ClearMenuItemTempList(const QString& key);

// For the work tables of single subjects.
void clearWorkTable(const char* table, const char* keyColumn, const QString& key);
