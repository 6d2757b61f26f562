#include "customers/picture_slots.h"

#include "customers/controls.h"

#include <QButtonGroup>
#include <QToolButton>

namespace customers {

PictureSlots::PictureSlots() : buttons_(new QButtonGroup(this)), view_(named<QLabel>("acWebImage"))
{
    view_->setFrameShape(QFrame::StyledPanel);
    view_->setAlignment(Qt::AlignCenter);
    view_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    auto* numbers = new QVBoxLayout;
    for (int slot = 0; slot < count; ++slot) {
        auto* button = named<QToolButton>("SlotButton" + QByteArray::number(slot + 1));
        button->setText(QString::number(slot + 1));
        button->setCheckable(true);
        buttons_->addButton(button, slot);
        numbers->addWidget(button);
    }
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->addWidget(view_, 1);
    row->addLayout(numbers);
    connect(buttons_, &QButtonGroup::idClicked, this, &PictureSlots::turnTo);
    turnTo(0);
}

void PictureSlots::put(const LibraryEntry& picture)
{
    pictures_[buttons_->checkedId()] = picture;
    view_->setPixmap(picture.picture.isNull()
                         ? QPixmap()
                         : picture.picture.scaled(view_->contentsRect().size(), Qt::KeepAspectRatio,
                                                  Qt::SmoothTransformation));
}

void PictureSlots::clear()
{
    std::ranges::fill(pictures_, LibraryEntry());
    turnTo(0);
}

void PictureSlots::turnTo(int slot)
{
    for (int before = 0; before < slot; ++before) {
        if (!pictures_[before].picture.isNull()) continue;
        ShowMsg(QString("%1번부터 이미지를 설정하시기 바랍니다.").arg(before + 1));
        slot = before;
    }
    buttons_->button(slot)->setChecked(true);
    put(pictures_[slot]);
}

} // namespace customers
