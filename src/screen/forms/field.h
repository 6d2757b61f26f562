#pragma once
#include "common/choice.h"

#include <functional>

class Form;

// One input of an editor: the column it fills, its control and its label.
class Field {
  public:
    enum Kind {
        Words,
        Secret,
        Number, // whole and not negative, unless it is told otherwise; an empty box is 0
        Pick,
        Radio,
        Tick,     // 'Y' or 'N'
        Ticks,    // a box for each choice; the ticked codes, joined by commas
        TickList, // the same for many choices, or changing ones
        Phone,
        Date,
        Time,
        Memo,
        File,   // its name; the save sends `Form::file` where it belongs
        Picture // a file that is shown, and stored in its column
    };

    // What can be entered: words of any or a limited length, one of several choices, or another kind.
    struct Type {
        Type(int limit = 0) : limit(limit) {}
        Type(Kind kind, const Choices& choices = {}) : kind(kind), choices(choices) {}
        Type(const Choices& choices) : kind(Pick), choices(choices) {}
        Kind kind = Words;
        int limit = 0; // characters; 0 for no limit
        Choices choices;
    };
    using Offer = std::function<Choices(const Form&)>;
    using Condition = std::function<bool(const Form&)>;
    using Reaction = std::function<void(Form&)>;
    using Note = std::function<QString(const Form&)>;
    // How the parts of a number are stored.
    enum Joining {
        InOnePiece, // blanks fill up a short part, so that no digit changes its box
        WithDashes, // also between empty parts
        InColumns   // the field's own with 1, 2 … behind it
    };

    Field(const QByteArray& column, const QByteArray& object, const QString& label, const Type& type = {})
        : column(column), object(object), label(label), type(type)
    {
    }
    // The control is named after the column.
    Field(const QByteArray& column, const QString& label, const Type& type = {})
        : Field(column, column, label, type)
    {
    }

    // -- What it holds
    // As many characters at most, for kinds other than words.
    Field& upTo(int limit) { return set(type.limit, limit); }
    Field& initially(const QString& value) { return set(initial, value); }
    // Stored in capitals, however it was typed.
    Field& capitals() { return set(isCapitals, true).latin(); }
    // A code or an ID: asks the input method for Latin letters.
    Field& latin() { return set(isLatin, true); }
    // Takes only these characters: "[0-9.]".
    Field& taking(const QString& characters) { return set(alphabet, characters).latin(); }
    // Keeps the blanks around its text, and a memo the empty lines.
    Field& untrimmed() { return set(isUntrimmed, true); }
    // Digits in several boxes of these lengths: a business number is {3, 2, 5}.
    Field& inParts(const QList<int>& lengths, Joining how = InOnePiece)
    {
        return set(partLengths, lengths).set(joining, how);
    }
    // A digit too many for its last part moves on to the next control.
    Field& leftWhenFull() { return set(isLeftWhenFull, true); }
    Field& decimals(int count) { return set(places, count); }
    // Its places show only while it has the cursor.
    Field& shownWhole() { return set(isShownWhole, true); }
    Field& mayBeNegative() { return set(isSigned, true); }
    // How a day or a time is stored, such as "yyyyMMdd" or "HHmmss"; else "yyyy-MM-dd" and "HH:mm".
    Field& storedAs(const QString& pattern) { return set(format, pattern); }
    // A day or a number that may be empty, and is stored as NULL then. Such a day also starts empty.
    Field& optional() { return set(isOptional, true); }
    // What a tick stores. `Ticks` then store one of the two for each box: "0100010".
    Field& coded(const QString& on, const QString& off) { return set(tickCodes, {on, off}); }
    // The files that can be chosen: "JPG (*.jpg)", and their greatest size in bytes.
    Field& accepting(const QString& filter, qint64 most = 0, const QString& tooLarge = {})
    {
        return set(files, {filter, most, tooLarge});
    }
    // Its choices are asked for with each row that is shown or begun.
    Field& offering(const Offer& choices)
    {
        if (type.kind == Words) type.kind = Pick;
        return set(offer, choices);
    }
    // The same, and again whenever that field, which stands before it, gets another value.
    Field& after(const QByteArray& other, const Offer& choices)
    {
        return set(above, other).offering(choices);
    }
    // Keeps its value for the next new row: in a dialog that stays open, and beside a list.
    Field& kept() { return set(isKept, true); }
    // Fields that follow from each other, by a name for them all: when one has changed, all are written.
    Field& together(const QByteArray& name) { return set(company, name); }
    // No column of the editor's table: `Form::values(name)` has it, for whoever saves it.
    Field& apart(const QByteArray& name = "apart") { return set(part, name); }

    // -- Who changes it
    // Only shown.
    Field& readOnly() { return set(isReadOnly, true); }
    // A choice that is only a list to look at: another entry in it is no change.
    Field& listing() { return set(isListing, true); }
    // Saved, but never typed: a button fills it.
    Field& untyped() { return set(isUntyped, true); }
    // Can be set for a new row only.
    Field& fixed() { return set(isFixed, true); }
    // While this holds, the user can't change it and its checks rest.
    Field& closedWhen(const Condition& condition) { return set(isClosed, condition); }
    // The same by login or switch: `closedFor(IsStoreLogin)`.
    Field& closedFor(bool (*login)())
    {
        return closedWhen([login](const Form&) { return login(); });
    }
    // The same, and out of sight.
    Field& hiddenWhen(const Condition& condition) { return set(isHidden, condition); }
    // Never seen, but saved and checked: the key behind a name that is shown.
    Field& unseen() { return set(isUnseen, true).unlisted().untyped(); }
    // After each change by the user, never after one by the program.
    Field& onChange(const Reaction& reaction) { return set(react, reaction); }
    // The same for a choice that copies values: also when the entry that is shown is chosen again.
    Field& onChoice(const Reaction& reaction) { return onChange(reaction).set(isChosenAgain, true); }
    // Enter in its box does this, and doesn't confirm the dialog.
    Field& onEnter(const Reaction& reaction) { return set(enter, reaction); }
    // A button behind the box. On a file or a picture, the first two only name "선택" and "삭제"; one without
    // a caption is left out.
    Field& button(const char* name, const QString& caption, const Reaction& press = {})
    {
        buttons += Button{name, caption, press};
        return *this;
    }
    // Only its button fills it, and maybe other boxes too.
    Field& filledBy(const char* name, const QString& caption, const Reaction& fill)
    {
        return button(name, caption, fill).untyped();
    }

    // -- Where it stands
    // In the row of the field before it; without a label, right behind its box.
    Field& beside() { return set(isBeside, true); }
    // Begins a framed group, which lasts until the next one; without a title there is no frame.
    Field& group(const QString& title) { return set(groupTitle, title).set(beginsGroup, true); }
    // The same at the top of a new column of groups.
    Field& groupBeside(const QString& title) { return group(title).set(beginsColumn, true); }
    // Words behind the box: "원", "%".
    Field& unit(const QString& words) { return set(suffix, words); }
    // A line of HTML above its row, which may follow the form's values.
    Field& noted(const Note& text) { return set(note, text); }
    Field& noted(const QString& text)
    {
        return noted([text](const Form&) { return text; });
    }
    // For figures that are only shown.
    Field& alignedRight() { return set(isRight, true); }
    // Of its box, in pixels: that of a choice, the least of any other.
    Field& wide(int pixels) { return set(width, pixels); }
    // The height of a memo or a picture.
    Field& lines(int count) { return set(height, count); }
    // The list of the rows leaves it out.
    Field& unlisted() { return set(isUnlisted, true); }

    struct Button {
        const char* name;
        QString caption;
        Reaction press;
    };
    struct TickCodes {
        QString on, off;
    };
    struct Files {
        QString filter;
        qint64 most = 0;
        QString tooLarge;
    };

    QByteArray column, object;
    QString label;
    Type type;
    QByteArray above, part, company;
    QString initial, format, groupTitle, suffix, alphabet;
    int places = 0, height = 4, width = 0;
    QList<int> partLengths;
    Joining joining = InOnePiece;
    TickCodes tickCodes;
    Files files;
    Offer offer;
    Condition isClosed, isHidden;
    Reaction react, enter;
    Note note;
    QList<Button> buttons;
    bool isShownWhole = false, isReadOnly = false, isListing = false, isFixed = false, isUntyped = false,
         isUnseen = false, isUnlisted = false, isCapitals = false, isSigned = false, isOptional = false,
         isKept = false, isBeside = false, beginsGroup = false, beginsColumn = false, isLatin = false,
         isUntrimmed = false, isLeftWhenFull = false, isChosenAgain = false, isRight = false;

  private:
    template<class T>
    Field& set(T& member, const std::type_identity_t<T>& value)
    {
        member = value;
        return *this;
    }
};
