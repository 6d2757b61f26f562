// How the lists of a report are filled, and fill each other.
#include "screen/reports/report.h"

#include "common/dm.h"
#include "platform/db/statement.h"
#include "screen/reports/row_editor.h"
#include "screen/values.h"

#include <QLayout>
#include <QTabWidget>

ReportScreen::ReportScreen(const Report& report, const std::optional<db::Row>& origin) : origin_(origin)
{
    become(report);
}

void ReportScreen::become(const Report& report)
{
    buttons_.clear();
    delete layout();
    qDeleteAll(findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly));
    report_ = &report;
    work_.reset();
    if (report.work) work_.emplace(*report.work);
    setWindowTitle(report.title);
    setTools(report.tools);
    build();
    if (report.onOpen) report.onOpen(*this);
    if (report.fillsAtOnce) search();
}

ReportScreen& ReportScreen::of(const QWidget& part)
{
    for (QWidget* around = part.parentWidget(); around; around = around->parentWidget())
        if (auto* screen = qobject_cast<ReportScreen*>(around)) return *screen;
    throw std::logic_error("the part stands in no report");
}

int ReportScreen::leaderOf(int list) const
{
    const List& led = report_->lists[list];
    if (!led.of) return led.filled == List::BySearch || led.filled == List::ByButton ? -1 : list - 1;
    for (int i = 0; i < list; ++i)
        if (qstrcmp(report_->lists[i].name, led.of) == 0) return i;
    throw std::logic_error(std::string("no earlier list is named ") + led.of);
}

QList<int> ReportScreen::followersOf(int list) const
{
    QList<int> followers;
    for (int i = list + 1; i < lists_.size(); ++i)
        if (leaderOf(i) == list) followers += i;
    return followers;
}

// In a cross table `by` is a matter of the cell.
std::optional<QString> ReportScreen::fieldOf(const QByteArray& name, int list, const db::Row& row,
                                             const QByteArray& cell) const
{
    const auto& across = report_->lists[list].across;
    if (across && across->by.compare(name, Qt::CaseInsensitive) == 0) return grid::headOf(cell);
    return row.has(name) ? std::optional(row.text(name)) : std::nullopt;
}

std::optional<QString> ReportScreen::leadingField(const QByteArray& name, int list) const
{
    for (int i = list; i >= 0; i = leaderOf(i)) {
        if (!lists_[i].origin) continue; // below an empty list the rows further up still count
        if (auto field = fieldOf(name, leaderOf(i), *lists_[i].origin, lists_[i].originField)) return field;
    }
    return origin_ && origin_->has(name) ? std::optional(origin_->text(name)) : std::nullopt;
}

std::optional<db::Value> ReportScreen::value(const QByteArray& name, int list) const
{
    if (work_ && name == "work") return work_->key();
    if (const auto field = leadingField(name, list)) return *field;
    for (int i = list; i >= 0; i = leaderOf(i)) {
        const Shown& shown = lists_[i];
        // Details belong to what their row was searched with, whatever the filters say by now.
        if (i != list && shown.sent)
            if (auto value = valueIn(*shown.sent, name)) return value;
        if (shown.bar == top_) continue;
        for (const Filter* filter : shown.bar->all())
            if (auto value = filter->value(name)) return value;
    }
    if (auto value = top_->value(name)) return value;
    return valueIn(report_->given, name);
}

QString ReportScreen::valueOf(const QByteArray& name) const
{
    const db::Value found = value(name, 0).value_or(db::Value());
    return found.isNull() ? QString() : QString::fromUtf8(found.text());
}

db::Params ReportScreen::parameters(const QByteArray& statement, int list) const
{
    return collectValues(statement, {[&](const QByteArray& name) { return value(name, list); }});
}

QString ReportScreen::expand(const QString& pattern, int list) const
{
    const Shown& shown = lists_[list];
    return grid::expand(pattern, [&](const QByteArray& name) -> std::optional<QString> {
        if (const auto field = leadingField(name, list)) return field;
        if (shown.words.contains(name)) return shown.words[name];
        const QString word = '%' + QString::fromUtf8(name) + '%';
        for (const FilterBar* bar : {shown.bar, top_})
            if (const QString now = bar->expand(word); now != word) return now;
        if (shown.sent)
            for (const db::Param& param : *shown.sent)
                if (param.name == name && !param.value.isNull()) return QString::fromUtf8(param.value.text());
        const auto other = value(name, list);
        if (!other) return {};
        return other->isNull() ? QString() : QString::fromUtf8(other->text());
    });
}

void ReportScreen::clear(int list)
{
    Shown& shown = lists_[list];
    shown.origin.reset();
    shown.sent.reset();
    shown.words.clear();
    shown.isDue = false;
    shown.grid->setHeads({});
    showCaptions(list);
    shown.grid->clear();
    clearFollowers(list);
}

void ReportScreen::clearFollowers(int list)
{
    for (const int follower : followersOf(list))
        clear(follower);
}

// Before a list is filled anew. Those that follow its cursor are filled right after it, and keep their place.
void ReportScreen::closeDetails(int list)
{
    for (const int follower : followersOf(list)) {
        if (report_->lists[follower].filled == List::ByRow && isInFront(list))
            closeDetails(follower);
        else
            clear(follower);
    }
}

bool ReportScreen::maySearch()
{
    try {
        return top_->check() && (!report_->check || report_->check(*this)) && IsServerConnected() &&
               (!report_->beforeSearch || report_->beforeSearch(*this)) &&
               (!work_ || work_->prepare([this](const QByteArray& name) { return value(name, 0); }, top_));
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
}

void ReportScreen::search()
{
    QList<int> searched;
    for (int i = 0; i < lists_.size(); ++i)
        if (report_->lists[i].filled == List::BySearch) searched += i;
    for (const int list : searched)
        closeDetails(list);
    bool isGood = maySearch();
    for (const int list : searched) {
        isGood = isGood && fill(list); // one message is enough
        if (!isGood) clear(list);
    }
    if (!isGood) return;
    top_->searched();
    emit this->searched();
}

void ReportScreen::follow(int list)
{
    const int leader = leaderOf(list);
    closeDetails(list);
    if (leader < 0) {
        if (!maySearch() || !fill(list)) clear(list);
        return;
    }
    const auto row = grid(leader).currentRow();
    if (!row || !isInFront(list)) clear(list);
    if (!row) return;
    Shown& shown = lists_[list];
    const QByteArray field = grid(leader).currentField();
    const bool isOther = shown.origin && (grid(leader).keyOf(*shown.origin) != grid(leader).keyOf(*row) ||
                                          (report_->lists[leader].across && shown.originField != field));
    if (isOther) { // its details have no place to keep
        shown.grid->clear();
        clearFollowers(list);
    }
    shown.origin = row;
    shown.originField = field;
    if (!IsServerConnected() || !fill(list)) clear(list);
}

void ReportScreen::searchAgain(int list)
{
    const bool isLed = leaderOf(list) >= 0;
    if (isLed && !lists_[list].origin) return;
    readAgain(list, [&] {
        if (!(isLed ? IsServerConnected() : maySearch()) || !fill(list)) clear(list);
    });
    if (!isLed && lists_[list].sent) top_->searched();
}

// Whether the user chooses the order of the rows among the filters.
static bool isOrderedBy(const FilterBar& bar, const QByteArray& statement)
{
    const qsizetype order = statement.lastIndexOf("order by");
    if (order < 0 || statement.indexOf("from ", order) >= 0) return false;
    return std::ranges::any_of(db::parameterNames(statement.sliced(order)),
                               [&](const QByteArray& name) { return bar.find(name) != nullptr; });
}

bool ReportScreen::fill(int list)
{
    Shown& shown = lists_[list];
    const List& described = report_->lists[list];
    try {
        if (shown.bar != top_ && !shown.bar->check()) return false;
        shown.sent = parameters(described.statement, list);
        if (described.heads) shown.sentForHeads = parameters(described.heads, list);
        const int leader = leaderOf(list);
        shown.words = leader < 0 ? top_->words() : lists_[leader].words;
        if (shown.bar != top_) shown.words.insert(shown.bar->words());
        showColumns(list);
    } catch (const db::Error& error) {
        clear(list);
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
    if (shown.order && !described.order && isOrderedBy(*shown.bar, described.statement)) forgetOrder(list);
    showCaptions(list);
    loadInFront(list);
    if (shown.bar != top_) shown.bar->searched();
    return shown.sent.has_value();
}

void ReportScreen::forgetOrder(int list)
{
    lists_[list].order.reset();
    grid(list).showOrder("statement_order", Qt::AscendingOrder); // no column is marked
}

bool ReportScreen::isInFront(int list) const
{
    return lists_[list].tab < 0 || lists_[list].tab == tabs_->currentIndex();
}

void ReportScreen::showTabOf(int list)
{
    if (!isInFront(list)) tabs_->setCurrentIndex(lists_[list].tab);
}

void ReportScreen::refresh(int list)
{
    readAgain(list, [&] { loadInFront(list); });
}

// A command given once more must not mean the row that moved into the place of the one before.
void ReportScreen::readAgain(int list, const std::function<void()>& read)
{
    grid(list).keepingToRow([&] { grid(list).keepingTicks(read); });
}

void ReportScreen::loadInFront(int list)
{
    if (isInFront(list)) return load(list);
    lists_[list].isDue = lists_[list].sent.has_value();
}

void ReportScreen::load(int list)
{
    Shown& shown = lists_[list];
    const List& described = report_->lists[list];
    if (!shown.sent || !IsServerConnected()) return;
    shown.isDue = false;
    QByteArray statement = described.statement;
    if (described.editor) statement.replace(":fields", fieldsOf(*described.editor));
    db::Params params = *shown.sent;
    if (shown.order) {
        QList<db::Name> order{*shown.order};
        if (!described.sortedWithin.isEmpty())
            order.prepend(QString::fromUtf8(described.sortedWithin.toLower()));
        statement = inOrder(statement, order, params);
    }
    try {
        if (described.heads) shown.grid->setHeads(tenant().query(described.heads, shown.sentForHeads));
    } catch (const db::Error& error) {
        clear(list);
        return ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    if (shown.grid->load(statement, params))
        updateFollowers(list);
    else
        clear(list);
}

// After new rows no list shows the details of a row that is gone, or that the cursor has left.
void ReportScreen::updateFollowers(int list)
{
    const grid::Grid& leader = grid(list);
    for (const int follower : followersOf(list)) {
        const List::Filled filled = report_->lists[follower].filled;
        const auto& origin = lists_[follower].origin;
        if (filled == List::ByRow) {
            follow(follower);
        } else if (origin) {
            const int line = leader.model().find(leader.keyOf(*origin));
            const bool isLeft =
                filled != List::ByDoubleClick && !leader.key().isEmpty() && line != leader.currentLine();
            if (line < 0 || isLeft) clear(follower);
        }
    }
}

QList<grid::Code> codesOf(const Choices& choices)
{
    QList<grid::Code> codes;
    for (const Choice& choice : choices)
        codes += {choice.code, choice.text};
    return codes;
}

Action resetFilters(const char* name)
{
    return {name, "초기화", [](ReportScreen& screen) { screen.filters().reset(); }};
}

Action searchList(const char* name, int list, const QString& caption)
{
    return {name, caption, [list](ReportScreen& screen) {
                const int leader = screen.leaderOf(list);
                if (leader < 0 || screen.rowWanted(leader)) screen.follow(list);
            }};
}

Action removeRows(const char* name, int list, const QString& caption)
{
    return {name, caption, [list](ReportScreen& screen) { screen.remove(list); }};
}

Action::Condition hasRow(int list)
{
    return [list](ReportScreen& screen) { return screen.grid(list).currentRow().has_value(); };
}
