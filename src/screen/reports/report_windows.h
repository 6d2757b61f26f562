#pragma once
#include "screen/reports/report.h"

class QTabWidget;

// Reports as the tabs of one window, each with its own filters. (Tabs under one filter bar: `List::tab`.)
struct Reports {
    const char* name; // class name of the window
    QString title;
    QList<Report> tabs;
    // One workbook of every list that names a `sheet`; without it the toolbar exports the tab in front.
    QString excel = {};
    const char* tabsName = "PageControl1";
    const char* closeButton = "BtnClose";             // of a dialog; null: there is none
    QDialog::DialogCode closesAs = QDialog::Rejected; // by that button
    bool searchesOnTab = false;                       // a report searches whenever its tab comes to the front
};

// The toolbar acts on the tab in front.
class ReportTabs : public Screen {
    Q_OBJECT
  public:
    explicit ReportTabs(Reports reports, const std::optional<db::Row>& origin = {});
    ~ReportTabs() override;

    void command(Tool tool) override;
    int count() const { return int(reports_.tabs.size()); }
    ReportScreen& tab(int index) const;
    ReportScreen& current() const;
    void showTab(int index);

  private:
    const Reports reports_;
    QTabWidget* tabs_;
};

// One report or several as a dialog: `ReportDialog(history(), &screen, row).exec()`. Statements and the title
// may name the fields of `origin`.
class ReportDialog : public ui::Dialog {
    Q_OBJECT
  public:
    ReportDialog(const Reports& reports, QWidget* owner, const std::optional<db::Row>& origin = {});
    ReportDialog(const Report& report, QWidget* owner, const std::optional<db::Row>& origin = {});

    ReportScreen& report(int tab = 0) const { return tabs_->tab(tab); }

  private:
    ReportTabs* tabs_;
};

// They end the dialog in which the report stands.
void acceptDialog(ReportScreen& screen);
void rejectDialog(ReportScreen& screen);
