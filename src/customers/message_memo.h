#pragma once
#include "customers/words.h"

#include <QGroupBox>

class QLabel;
class QPlainTextEdit;

namespace customers {

// The box in which a message is written, with its count of bytes and buttons below.
class MessageMemo : public QGroupBox {
  public:
    // The suffix tells the controls of a second one apart.
    explicit MessageMemo(MessageKind kind, const QString& suffix = {});

    // Trimmed, with line breaks as they travel; the prompt is no text.
    QString text() const;
    void setText(const QString& text, const QString& phrase = {}, bool isTyped = false);
    void clear() { setText({}); }
    void insert(const QString& text);
    bool isTyped() const;
    bool mayReplaceText() const; // asks when something was typed
    void reset();                // asks too

    // Head and tail that the program has put around the text; `unframe` leaves what is the user's.
    void frame(const QString& head, const QString& tail);
    void unframe();

    const QString& phrase() const { return phrase_; } // key of the library's phrase that the text began as
    bool checkFilled();                               // asks for a text when there is none

    // Each placeholder counts once, at the length of its field.
    int bytes() const;
    void showBytes(int bytes);
    void setFields(const QList<MergeField>& fields);
    void setKind(MessageKind kind);

    // Says how long SMS are split; it turns red when this one will be.
    void addNote(const QString& words);
    void addAbove(QWidget* widget);
    void addButtons(const QList<QWidget*>& buttons); // as one row

  private:
    QString typed() const;

    QPlainTextEdit* edit_;
    QLabel *count_, *limit_, *note_;
    QString phrase_, head_, tail_;
    QList<MergeField> fields_;
};

} // namespace customers
