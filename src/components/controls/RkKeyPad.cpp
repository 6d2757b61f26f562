/*
 * Builds a grid of ten digit keys and two command keys and turns their clicks into OnButtonClick.
 * A command key has no stored type: setCommand writes its caption, and the click handler reads
 * that caption back to choose the command.
 */
#include "components/controls/RkKeyPad.h"

#include <QGridLayout>

TRkKeyPad::TRkKeyPad(QWidget* parent) : QWidget(parent)
{
    auto* keys = new QGridLayout(this);
    keys->setContentsMargins(4, 3, 4, 3);
    keys->setSpacing(2);
    const auto add = [&](const QString& name, int row, int column) {
        auto* key = new QPushButton(this);
        key->setObjectName(name);
        key->setFocusPolicy(Qt::NoFocus);
        key->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
        key->setStyleSheet("padding: 0"); // else three are wider than the pad
        QFont large = key->font();
        large.setPointSizeF(large.pointSizeF() * 1.3);
        key->setFont(large);
        keys->addWidget(key, row, column);
        return key;
    };
    for (int digit = 0; digit <= 9; ++digit) {
        // Puts 7 8 9 at the top: 5 gets row 2 - 4 / 3 = 1 and column 4 % 3 = 1, while 0 goes to
        // the left of the fourth row.
        const int row = digit ? 2 - (digit - 1) / 3 : 3, column = digit ? (digit - 1) % 3 : 0;
        QPushButton* key = add(QString("Key%1").arg(digit), row, column);
        key->setText(QString::number(digit));
        connect(key, &QPushButton::clicked, this,
                [this, digit] { emit OnButtonClick(QChar('0' + digit), false, {}); });
    }
    first = add("KeyCommand1", 3, 1);
    second = add("KeyCommand2", 3, 2);
    for (QPushButton* key : {first, second})
        connect(key, &QPushButton::clicked, this,
                [this, key] { emit OnButtonClick({}, true, key->text() == "BS" ? "BACKSPACE" : "CLEAR"); });
    SetButtonAttr1(btnClear);
    SetButtonAttr2(btnBackSpace);
    setFixedSize(205, 220);
}

void TRkKeyPad::setCommand(QPushButton* key, TbtnExtTypes type)
{
    // The click handler compares with exactly "BS"; with another caption the key would send CLEAR.
    key->setText(type == btnBackSpace ? "BS" : "Clear");
}
