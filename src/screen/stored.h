#pragma once
#include "platform/db/session.h"
#include "screen/values.h"

class Form;

// Ends a save: nothing is written, and the user reads just this message.
class Refusal : public db::Error {
    using Error::Error;
};

// What the user reads where a colleague was faster.
inline constexpr auto rowOvertaken = "이미 변경되었거나 삭제된 자료입니다.";

// Until the transaction ends, nobody else saves rows of this franchise, brand or store: what is checked from
// here on still holds at the commit. Statements and routines call `lock_owner`.
void lockOwner(const QString& owner);

// Several statements as one action, in turn with the editors of the login's franchise or store. False when
// `work` threw: the user has then read its `Refusal`, or `failed`.
bool inTransaction(const QString& failed, const std::function<void()>& work);
// `inTransaction` for rows of a store or brand other than the login's: nobody else writes for this owner
// meanwhile. Without a text a failure is only logged.
bool writeFor(const QString& owner, const QString& failed, const std::function<void()>& work);
// A statement that has to find its row: it throws when it hits none, a `Refusal` if there is a text for it.
// Of the values it takes those that it asks for.
void changeRow(const QByteArray& statement, const db::Params& values, const QString& gone = {});

// Who gives a new row its code.
struct CodeRule {
    enum Giver {
        User,     // types it
        Database, // by a trigger or a default
        Counted,  // one more than the highest, when the row is saved; a used-up range refuses it
        Proposed, // the same, shown when the row is begun: two users may get one, and the slower is told
        Sequence  // a key such as "I25122600001"
    };
    Giver by = User;
    int digits = 3; // filled up with zeros
    int first = 1, last = 999;
    bool acrossParents = false; // counted over all rows of the owner
    bool isNamed = false;       // `free_code` gives it: other rows may still name that of a deleted one
    bool ofGroup = false;       // the master of a franchise group numbers from 101, its members enter no rows
    const char* sequence = nullptr;
};

// A column that the user doesn't fill.
struct Stamp {
    QByteArray column;
    std::function<db::Value(const QDateTime& now)> value;
    bool isForNew = true, isForChanged = true;

    Stamp whenNew() const { return {column, value, true, false}; }
    Stamp whenChanged() const { return {column, value, false, true}; }
};
namespace stamp {
Stamp time(const char* column, const QString& format = "yyyy-MM-dd HH:mm:ss"); // of the database
Stamp user(const char* column);
Stamp value(const char* column, const db::Value& value);
Stamp forTills(); // they fetch the rows whose `send_yn` is 'N'
} // namespace stamp

// What an editor stores. Owner, parents and code together are the key of a row.
struct Stored {
    struct Owner {
        const char* column = nullptr; // null: the table has none
        const char* value = nullptr;  // its name in statements, such as "franchise", "own_store" or "owner"
    };
    db::Name table;
    const char* code;
    Owner owner = {"franchise_idx", "franchise"};
    QByteArrayList parents = {}; // columns; a field, a given value, a filter or the list above has their name
    CodeRule codes = {};
    QList<Stamp> stamps = {};
    // Says itself why not. The code is empty for a new row.
    std::function<bool(const QString& code)> mayWrite = {};
    // Takes the place of the insert or update of a form, where a row is several; returns the code.
    std::function<QString(const Form&)> write = {};
    // Writes what belongs to the row, in the same transaction. The form knows the code by then.
    std::function<void(const Form&)> alsoSave = {};
    // After the checks and before the transaction, for what takes time: sends files, and sets the fields that
    // name them. Says itself why the save can't go on.
    std::function<bool(Form&)> beforeSave = {};
    // Removes what belongs to the row that a `RowEditor` deletes, before the commit; throws when it can't.
    std::function<void(const Form&)> alsoRemove = {};
};

// For `mayWrite`: a store that keeps its master data at the till changes none here.
bool masterLock(const QString& code);
// For `mayWrite`: members of a franchise group enter no rows, and change none with a code above this one.
std::function<bool(const QString& code)> groupCodesAbove(int last);

// The rows of one owner and parent, for editors and for saves written by hand: open a transaction, `lock`,
// check, write. What can't be written throws.
class StoredRows {
  public:
    // Owner and parents are found by name among these values and those of the login.
    StoredRows(const Stored& stored, const ValueSource& values);
    explicit StoredRows(const Stored& stored, const db::Params& values = {});

    bool hasParents() const; // and an owner
    bool mayWrite(const QString& code = {}) const { return !stored_.mayWrite || stored_.mayWrite(code); }
    void lock() const;

    db::Rows read(const QString& code, const QByteArray& columns = "*") const;
    // Whether a row other than `code` has this value.
    struct Among {
        bool anyCase = false, allParents = false;
    };
    bool isTaken(const QByteArray& column, const QString& value, const QString& code, Among among) const;
    QString nextCode() const;

    // Without a code among the values the rule gives one. Returns it.
    QString insert(const db::Params& values) const;
    void update(const QString& code, const db::Params& values) const;
    void put(const QString& code, const db::Params& values) const; // the one or the other
    void remove(const QString& code) const;

  private:
    db::Params key(const QString& code) const;
    db::Params stamped(db::Params values, bool isNew) const;
    db::Rows query(const QByteArray& sql, db::Params params, const db::Params& key) const;

    const Stored& stored_;
    db::Params owner_, parents_;
};
