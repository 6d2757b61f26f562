#pragma once
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"
#include "screen/stored.h"
#include "subjects/filters.h"
#include "subjects/till_goods.h"

class QVBoxLayout;

namespace pos::tills {

// What all windows share that keep rows for the tills. Their `:owner` is the store that is logged in, or the
// brand that head office has chosen.

// Rows that are marked for the tills with every change, and closed to stores that keep them at the till.
Stored tillRows(const char* table, const char* code, const QByteArrayList& parents = {},
                const CodeRule& codes = {CodeRule::Database});

// For a new row of `dc_code` or `dc_master`. Head office's begin with 7, also where it enters them for a
// store.
CodeRule discountCodes();

// Runs a command of a report only where the login may change master data.
std::function<void(ReportScreen&)> gated(const std::function<void(ReportScreen&)>& command);

// `editRow` with the buttons "저장" and "닫기". A row that is gone is not opened.
QString editTillRow(DialogEditor editor, const QString& code, const db::Params& given,
                    const QString& gone = "데이터가 존재하지 않습니다.");
// The code that a new row gets when it is saved.
Field givenCode(const char* column, const QString& label);
// The statement finds a row.
Check found(const char* column, const QString& message, const char* statement);
// The post code with "주소검색", which also fills `addr`.
Field postCode(const QString& label);

MakeFilter tillOfOwner(); // `:pos`

// A screen that is no list: a header that says whose settings are meant, and a panel in the middle below it.
class SettingsScreen : public Screen {
  public:
    void command(Tool tool) override;

    template<class Settings>
    static void open(const char* name)
    {
        openScreen(name, [] {
            SettingsScreen* screen = new Settings;
            screen->reload();
            return screen;
        });
    }

  protected:
    SettingsScreen(const QString& title, Tools tools, const QList<MakeFilter>& header = {filter::owner()});
    QString owner() const { return header_->codeOf("owner"); }
    QString pos() const { return header_->codeOf("pos"); }
    FilterBar& header() const { return *header_; }
    virtual void reload();
    bool isLoaded() const { return isLoaded_; }
    bool read(const std::function<void()>& reading); // false, after a message, when it failed
    // Says why not. After a failed reading the panel still shows the settings of the brand or till before.
    bool maySave() const;

    virtual void load() = 0; // may throw
    virtual void save() {}   // the toolbar's, where the login may change master data

    QVBoxLayout* const panel;

  private:
    FilterBar* header_;
    bool isLoaded_ = false;
};

} // namespace pos::tills
