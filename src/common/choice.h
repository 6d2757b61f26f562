#pragma once
#include <QList>
#include <QString>

// An entry of a combo or a tick list: what is shown and the code behind it; "" stands for "no condition".
struct Choice {
    QString code, text;
    bool operator==(const Choice&) const = default;
};
using Choices = QList<Choice>;
