/*
 * Lays out one row of two check boxes and a caption, and records the user's clicks in
 * DataChangeCheck.
 */
#include "components/controls/RkSetLevel.h"

#include <QHBoxLayout>

TRkSetLevel::TRkSetLevel(QWidget* parent)
    : QWidget(parent), authority(new QCheckBox(this)), security(new QCheckBox(this)), title(new QLabel(this))
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(2, 1, 2, 1);
    authority->setObjectName("LevelAuth");
    security->setObjectName("LevelSecu");
    authority->setToolTip("권한");
    security->setToolTip("보안");
    for (QCheckBox* box : {authority, security}) {
        // setChecked doesn't emit clicked, so filling the row through SetLevelAuth or SetLevelSecu
        // leaves the flag alone.
        connect(box, &QCheckBox::clicked, this, [this] { DataChangeCheck = true; });
        row->addWidget(box);
    }
    title->setTextFormat(Qt::PlainText);
    row->addWidget(title, 1);
}
