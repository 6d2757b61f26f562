#pragma once
#include "screen/forms/form.h"

#include <QMap>

// A page of the configuration screen: rows of options, each saved by a button of its own.
class OptionPage : public QWidget {
  public:
    enum Group { Everybody, HeadOffice, Stores };

    struct Row {
        QString label;
        QList<Field> fields;
        QList<Check> checks = {};
        std::function<void(Form&)> load;
        const char* button;
        std::function<void(Form&)> save; // after the checks; tells its failure
        QString caption = "저장";
        QString note = {};
        bool isLocked = false;
    };

    OptionPage();
    // Adds the rows with their stored values, if their group is for this login.
    void add(Group group, const QList<Row>& rows);

  private:
    QMap<Group, QGridLayout*> groups_;
};
