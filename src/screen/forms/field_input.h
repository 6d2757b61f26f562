#pragma once
#include "platform/db/value.h"
#include "screen/forms/field.h"

#include <memory>
#include <QWidget>

// The controls of one field of a `Form`: one class for each kind of field.
class FieldInput : public QWidget {
  public:
    static FieldInput* make(const Field& field);

    const Field field;
    std::function<void()> changed; // by the user

    // What the controls show, as it would be stored.
    virtual QString text() const = 0;
    virtual void setText(const QString& text) = 0;
    virtual QString value() const { return text(); } // what that stands for
    virtual db::Value toStore() const { return value(); }
    // False when what was typed is nothing that the field can hold; the user has been told.
    virtual bool isSound() { return true; }
    virtual void reset() { setText(field.initial); }
    virtual void setEditable(bool editable);
    virtual void setChoices(const Choices& choices) { choices_ = choices; }
    const Choices& choices() const { return choices_; }
    QWidget* control() const { return controls_.first(); }
    const QList<QWidget*>& controls() const { return controls_; }
    bool isWide() const
    {
        return control()->maximumWidth() == QWIDGETSIZE_MAX;
    } // takes the room that is left

  protected:
    explicit FieldInput(const Field& field);
    template<class Control>
    Control* add(Control* control, const QString& suffix = {})
    {
        place(control, suffix);
        return control;
    }

    QList<QWidget*> controls_;
    Choices choices_;

  private:
    void place(QWidget* control, const QString& suffix);
};

// A file or a picture.
class FileInput : public FieldInput {
  public:
    explicit FileInput(const Field& field);

    QString text() const override;
    void setText(const QString& text) override;
    db::Value toStore() const override;
    void setEditable(bool editable) override;

    void choose(const QString& path); // says itself why it can't be taken
    const QString& path() const { return path_; }
    void showPicture(const QImage& picture);

  private:
    class QLineEdit* name_;
    class QLabel* preview_ = nullptr;
    QList<QWidget*> buttons_;
    QString path_;
    QByteArray picture_; // as it was when it was chosen
};
