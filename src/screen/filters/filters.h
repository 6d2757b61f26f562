#pragma once
#include "common/choice.h"
#include "platform/db/value.h"

#include <QWidget>

class QCheckBox;
class QComboBox;
class QLabel;
class QLineEdit;
class FilterBar;
namespace ui {
class DateEdit;
class TickCombo;
} // namespace ui

// One condition in the bar above a list: it hands named values to the statements and words to file names.
// Setting it from code never tells anybody; only the user's own changes do.
class Filter : public QWidget {
    Q_OBJECT
  public:
    Filter(FilterBar& bar, const QByteArray& name, const QString& label);

    const QByteArray& name() const { return name_; }
    QLabel* label() const { return label_; } // the first one; null without any
    void addButton(QWidget* button);         // it stays beside the control, and is closed with it
    // What a statement gets for `:parameter`; nothing when it is not this filter's.
    virtual std::optional<db::Value> value(const QByteArray& parameter) const = 0;
    virtual QString text() const = 0;
    // What stands for %word% in the name of a file: its text under its name, unless it has more to say.
    virtual QHash<QByteArray, QString> words() const { return {{name_, text()}}; }
    virtual QString code() const { return {}; } // the one thing chosen, for the filters that follow it
    // Says what is missing, and false, when no search can start.
    virtual bool check() { return true; }
    virtual void reset() {}
    virtual void searched() { chosen_.clear(); } // some serve one search only
    // Sets all that it shows now again, whatever was chosen in between.
    virtual std::function<void()> wayBack();
    // Reads its choices again when the user has changed a filter that it follows. When they can't be read,
    // the user is told and offered none; the next search reads them.
    virtual bool follows(const QByteArray&) const { return false; }
    virtual void refill() {}
    void refillKeeping(); // what is still offered stays chosen
    void refillAnew();

    // After a change, what is listed belongs to somebody else and goes. Most changes wait for the next
    // search.
    bool emptiesList = false;

  signals:
    void changed();     // by the user
    void submitted();   // by the user: search now
    void textChanged(); // in a box to type into: after each letter, and also when code sets it

  protected:
    void place(QWidget* control, const char* objectName, int width);
    void addLabel(const QString& text);
    void keyPressEvent(QKeyEvent* event) override;
    // Another entry there is a change. Code sets its entries through `showEntry` and `fill`, which are none.
    void watch(QComboBox* combo);
    static void tryToRead(const std::function<void()>& read); // tells the user of a failure
    static void showEntry(QComboBox* combo, int index);
    static void fill(QComboBox* combo, const Choices& choices);
    FilterBar& bar_;

  private:
    QByteArray name_;
    QLabel* label_ = nullptr;
    Choices chosen_; // before its choices were read again
};

// The filters of a screen in the order of its description.
using MakeFilter = std::function<Filter*(FilterBar&)>;

class FilterBar : public QWidget {
    Q_OBJECT
  public:
    // A bar for one list of a screen also knows the filters of the `outer` one.
    FilterBar(const QList<MakeFilter>& filters, QWidget* parent, FilterBar* outer = nullptr);

    void add(QWidget* button); // the buttons stand together behind the filters
    bool check();
    void searched();
    void goBack(); // to what was searched last, for a user who keeps what was typed for it
    void reset();
    // What the user chooses from a list, such as a brand, lets all below begin anew. Another store or day
    // leaves chosen what it offers too.
    void refillAfter(const QByteArray& name, bool isAnew = false);
    std::optional<db::Value> value(const QByteArray& parameter) const;
    QHash<QByteArray, QString> words() const;     // of all its own filters
    QString codeOf(const QByteArray& name) const; // what is chosen there, or ""
    // "금일 매출조회(%day%)": each %name% is replaced by what that filter shows, %today% by the day.
    QString expand(QString pattern) const;
    const QList<Filter*>& all() const { return filters_; }
    Filter* find(const QByteArray& name) const;
    template<class T>
    T* find() const
    {
        for (Filter* filter : filters_)
            if (auto* found = qobject_cast<T*>(filter)) return found;
        return outer_ ? outer_->find<T>() : nullptr;
    }

  signals:
    void changed(Filter* filter);
    void submitted();

  protected:
    void keyPressEvent(QKeyEvent* event) override;

  private:
    FilterBar* outer_;
    QList<FilterBar*> inner_;
    QList<Filter*> filters_;
    QList<std::function<void()>> waysBack_;
};

class ChoiceFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        const char* object; // name of the combo
        QString label;
        std::function<Choices(const FilterBar&)> choices;
        QByteArray after = {}; // the filter whose change refills this one
        QString required = {}; // said when nothing is chosen
        QString initial = {};  // code chosen at first; else the first entry
        int width = 120;
        bool emptiesList = false;
    };
    ChoiceFilter(FilterBar& bar, const QByteArray& name, const Options& options);

    QString code() const override;
    QStringList offered() const; // the codes
    bool choose(const QString& code);
    void fix(const QString& code); // for good: the user can't choose another
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    bool check() override;
    void reset() override { chooseInitial(); }
    bool follows(const QByteArray& other) const override { return other == options_.after; }
    void refill() override
    {
        tryToRead([this] { readChoices(); });
    }

  private:
    void readChoices();
    void chooseInitial();
    Options options_;
    QComboBox* combo_;
    bool isStale_ = false; // its choices couldn't be read
};

// One condition that is on or off.
class FlagFilter : public Filter {
    Q_OBJECT
  public:
    FlagFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
               bool isTicked = false);
    bool isTicked() const;
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override;

  private:
    QCheckBox* box_;
    bool initial_;
};

// Several codes at once. Nothing ticked is an empty list: it matches nothing with "= any".
class ChecksFilter : public Filter {
    Q_OBJECT
  public:
    ChecksFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
                 const Choices& choices, const QStringList& ticked);
    QStringList codes() const;
    void setCodes(const QStringList& codes);
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override { setCodes(initial_); }

  private:
    QStringList initial_;
    QList<QCheckBox*> boxes_;
};

// The same for long lists: they open on demand, and count as changed once, when they close.
class TicksFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        const char* object;
        QString label;
        std::function<Choices(const FilterBar&)> choices;
        QByteArray after = {}; // the filter whose change reads the choices again
        bool isFixed = false;  // all are ticked for good
        int width = 130;
        // A search button, which adds what it finds: gets the only ticked code or none, returns another.
        const char* searchObject = nullptr;
        std::function<QString(const QString& code)> search = {};
    };
    TicksFilter(FilterBar& bar, const QByteArray& name, const Options& options);
    QStringList codes() const;
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    bool check() override;
    void reset() override;
    bool follows(const QByteArray& other) const override { return other == options_.after; }
    void refill() override
    {
        tryToRead([this] { readChoices(); });
    }

  private:
    void readChoices();
    Options options_;
    ui::TickCombo* combo_;
};

class TextFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        int width = 110;
        int limit = 0;                             // of its characters
        std::function<void(Filter&)> onEnter = {}; // in place of a search
        bool tabIsEnter = false;                   // Tab does the same before it leaves
        bool servesOnce = false;                   // emptied by the search
        QByteArray after = {};                     // the filter whose change empties this one
        bool isReadOnly = false;
        QString placeholder = {};
    };
    TextFilter(FilterBar& bar, const QByteArray& name, const char* object, const QString& label,
               const Options& options);
    void setText(const QString& text);
    void searched() override;
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override;
    bool follows(const QByteArray& other) const override { return other == after_; }
    void refill() override { reset(); }

  protected:
    bool eventFilter(QObject* box, QEvent* event) override;

  private:
    QLineEdit* edit_;
    bool servesOnce_;
    QByteArray after_;
};

// One thing found through its picker, `:name`, or those that a typed name means, `:name_names`. Typing drops
// the code.
class LookupFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        const char* object;
        QString label;
        std::function<bool(QString& code, QString& name)> find; // false: nothing was chosen
        std::function<Choices()> all;                           // that a typed name may mean
        bool picksOnEnter = false; // then Enter searches once something is picked
        QByteArray after = {};     // the filter whose change empties this one
        bool waits = false;        // what is picked, for the next search
    };
    LookupFilter(FilterBar& bar, const QByteArray& name, const Options& options);
    void set(const QString& code, const QString& text);
    void pick(const QString& text); // takes what is found by it, or lets the user choose
    QString code() const override { return code_; }
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override { set({}, {}); }
    bool follows(const QByteArray& other) const override { return other == options_.after; }
    void refill() override { reset(); }
    std::function<void()> wayBack() override
    {
        return [this, code = code_, back = Filter::wayBack()] { code_ = code, back(); };
    }

  private:
    const Options options_;
    QLineEdit* edit_;
    QString code_;
};

// Days reach the statements as 'YYYYMMDD', which PostgreSQL also reads as a date.
class DayFilter : public Filter {
    Q_OBJECT
  public:
    // With the buttons "전일" and "금일", which search at once.
    DayFilter(FilterBar& bar, const char* object, const QString& label, bool hasButtons = true);
    QDate day() const;
    void setDay(QDate day);
    void pickOnly(); // from the calendar: no stray key or turn of the wheel changes it
    bool check() override;
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override { setDay(QDate::currentDate()); }

  protected:
    bool eventFilter(QObject* box, QEvent* event) override;

  private:
    ui::DateEdit* edit_;
};

class PeriodFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        QString label = "조회일자";
        const char* fromObject = "OptionStartDate";
        const char* toObject = "OPtionEndDate";
        QByteArray from = "from", to = "to"; // parameters of the statements
        int firstDay = 0, lastDay = 0;       // at first, as days from today
        // With the name of a box the period can be left out; its parameters and their words are then empty.
        const char* useObject = nullptr;
        bool isUsed = true; // at first
        QString leaveOut =
            {}; // with this caption the box stands behind the days, and its tick leaves them out
        // The option in which every owner keeps another beginning, and the button to change it.
        const char* option = nullptr;
        const char* setupObject = nullptr;
    };
    PeriodFilter(FilterBar& bar, const Options& options);
    QDate from() const;
    QDate to() const;
    void setPeriod(QDate from, QDate to);
    bool check() override;
    QHash<QByteArray, QString> words() const override; // also %from% and %to%
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    void reset() override;
    std::function<void()> wayBack() override
    {
        return [this, period = period_, back = Filter::wayBack()] { period_ = period, back(); };
    }

  protected:
    enum End { First, Last };
    // The user has moved one end. A period of a certain length sets itself right here.
    virtual void moved(End) {}
    void setOpen(End end, bool isOpen);

  private:
    bool isUsed() const;
    void setUsed(bool used);
    void takeDay(End end);
    Options options_;
    QCheckBox* use_ = nullptr;
    ui::DateEdit *from_, *to_;
    std::pair<QDate, QDate> period_; // before the user's latest change
};

// A calendar month or, without a combo for it, a year: `:year`, `:month` ('YYYYMM'), and the first and last
// day as `:from` and `:to`. Names of files have %year%, %month% and %mm%.
class MonthFilter : public Filter {
    Q_OBJECT
  public:
    struct Options {
        QString label = "조회기간";
        const char* yearObject = "OptionYear";
        const char* monthObject = "OptionMonth";
        QByteArray suffix = {};   // tells a second one apart: "_2" makes `:month_2`, %year_2% …
        int firstMonth = 0;       // at first, as months from this one
        Choices years = {};       // in place of those since 2011
        bool namesMonths = false; // "1월" in place of "01"
    };
    MonthFilter(FilterBar& bar, const Options& options);
    QDate from() const;
    QDate to() const;
    void setMonth(QDate day);
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    QHash<QByteArray, QString> words() const override;
    bool check() override;
    void reset() override;

  private:
    void offerThisYear();

    Options options_;
    QComboBox *year_, *month_ = nullptr;
};

// The filters as descriptions name them. Those about the restaurant are in subjects/filters.h.
namespace filter {

// Where a screen names a control otherwise than most. What is left out stays as usual; "" is no text.
struct Look {
    const char* object = nullptr;
    QString label = {};
    QString first = {}; // the entry that chooses nothing
};
Look orUsual(const Look& look, const Look& usual);

// -- Time

MakeFilter day(bool hasButtons = true, const Look& look = {});
MakeFilter period(const PeriodFilter::Options& options = {});
MakeFilter month(const MonthFilter::Options& options = {});
MakeFilter year(const QString& label = "조회년도");

// -- Anything else

MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options);
// One of a few codes; the first at first.
MakeFilter choice(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QString& initial = {});
MakeFilter flag(const QByteArray& name, const char* object, const QString& label, bool isTicked = false);
MakeFilter checks(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QStringList& ticked);
MakeFilter text(const QByteArray& name, const char* object, const QString& label,
                const TextFilter::Options& options = {});
// Emptied by the search that it served.
MakeFilter textOnce(const QByteArray& name, const char* object, const QString& label,
                    TextFilter::Options options = {});
MakeFilter lookup(const QByteArray& name, const LookupFilter::Options& options);

MakeFilter disabled(const MakeFilter& filter); // it stands in its place, without effect
MakeFilter emptying(const MakeFilter& filter); // its change empties the list
MakeFilter adjusted(const MakeFilter& filter, void (*adjust)(Filter&));

} // namespace filter
