#include "ordering/orders/entry/U_JajeView.h"

#include "common/lookups.h"
#include "common/pictures.h"
#include "platform/ui/button.h"
#include "screen/forms/form.h"

#include <QLabel>
#include <QVBoxLayout>

TfmJajeVIew::TfmJajeVIew(QWidget* owner)
    : QDialog(owner),
      form_(new Form({Field("jaje_name", "자재명").readOnly(), Field("standard_type", "규격").readOnly(),
                      Field("release_unit", "단위").readOnly()})),
      picture_(new QLabel)
{
    setObjectName("TfmJajeVIew");
    setWindowTitle("자재 상세 보기");
    picture_->setObjectName("Image1");
    picture_->setFrameShape(QFrame::StyledPanel);
    picture_->setAlignment(Qt::AlignCenter);
    picture_->setFixedSize(400, 300);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    rows->addWidget(picture_);
    rows->addWidget(ui::makeButton("BtnClose", "닫기", [this] { close(); }), 0, Qt::AlignRight);
    move(owner->geometry().topLeft() + QPoint(12, 120)); // over the lines, not over the keys
}

void TfmJajeVIew::showMaterial(const QString& material)
{
    const db::Rows found =
        readRowsToShow("select jaje_name, standard_type, release_unit, image from ecm_jaje_master where "
                       "franchise_idx = :franchise and jaje_code = :material",
                       {{"material", material}});
    if (found.isEmpty()) return;
    form_->load(found.first());
    QImage picture = DecodePicture(found.first().bytes("image"));
    if (!picture.isNull())
        picture =
            picture.scaled(picture_->contentsRect().size(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    picture_->setPixmap(QPixmap::fromImage(picture));
    show();
}
