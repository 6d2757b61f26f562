#pragma once
#include "screen/forms/field.h"

#include <QObject>

class QLineEdit;

// Makes the boxes of a number in parts take digits as if they were one: what is typed or pasted runs on into
// the next box when one is full, or at a dash.
class PartBoxes : public QObject {
  public:
    PartBoxes(const QList<QLineEdit*>& boxes, const QList<int>& lengths, const Field& field);

  protected:
    bool eventFilter(QObject* box, QEvent* event) override;

  private:
    void edited(int index);
    bool isFull(int index, const QString& digits) const;
    void refuse(int index, bool isOneKey);

    const QList<QLineEdit*> boxes_;
    const QList<int> lengths_;
    const bool isPhone_, isLeftWhenFull_;
    QStringList before_; // the edit
    bool ranOn_ = false; // into the last box, without a dash
    enum {
        Entered,
        Placed,
        Typing
    } caret_ = Entered; // the focus came, the user moved it, digits follow digits
};
