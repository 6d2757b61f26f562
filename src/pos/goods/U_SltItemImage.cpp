// The picture and the note that tills show with a selection menu.
#include "common/lookups.h"
#include "common/pictures.h"
#include "pos/goods/dialogs.h"

#include <QBuffer>
#include <QFileDialog>
#include <QLabel>
#include <QPainter>
#include <QPlainTextEdit>

namespace pos::goods {
namespace {

constexpr QSize largest(270, 250);
constexpr qint64 mostBytes = 512051; // still 500.0 KB

// Tills show nothing but JPEG. Empty, after a message, when the file can't be taken.
QByteArray pictureIn(const QString& path)
{
    const auto refuse = [](const QString& why) {
        ShowMsg(why);
        return QByteArray();
    };
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return refuse("파일을 열 수 없습니다.");
    if (file.size() > mostBytes) return refuse("500 KB 이상의 사진은 등록할 수 없습니다.");
    const QByteArray bytes = file.readAll();
    QImage image = DecodePicture(bytes);
    if (image.isNull()) return refuse("이미지 파일이 아닙니다.");
    if (image.width() > largest.width() || image.height() > largest.height())
        return refuse("가로, 세로 (270, 250) 픽셀 이상의 사진은 등록할 수 없습니다.");
    // Tills don't turn a phone's picture upright.
    if (bytes.startsWith("\xff\xd8") && image == QImage::fromData(bytes)) return bytes;
    // The alpha of many bitmaps is 0 everywhere and means nothing.
    if (bytes.startsWith("BM")) image.convertTo(QImage::Format_RGB32);
    QImage opaque(image.size(), QImage::Format_RGB32);
    opaque.fill(Qt::white);
    QPainter(&opaque).drawImage(0, 0, image);
    QBuffer jpeg;
    return opaque.save(&jpeg, "JPEG", 92) ? jpeg.data() : refuse("이미지 파일이 아닙니다.");
}

class TfmSltItemImage : public ui::Dialog {
  public:
    TfmSltItemImage(QWidget* parent, const QString& brand) : Dialog(parent), brand_(brand)
    {
        QVBoxLayout* rows = beginDialog(*this, "TfmSltItemImage", "선택메뉴 이미지", {720, 470});
        picture_->setObjectName("Image2");
        picture_->setFrameShape(QFrame::StyledPanel);
        picture_->setAlignment(Qt::AlignCenter);
        picture_->setFixedSize(largest + QSize(4, 4));
        note_->setObjectName("Memo1");
        note_->setFixedWidth(picture_->width());
        note_->setTabChangesFocus(true);
        rows->addWidget(inRow({list_, framed("이미지", {picture_, note_})}), 1);
        rows->addWidget(inRow({nullptr, ui::makeButton("brnImage", "이미지", [this] { choose(); }),
                               ui::makeButton("btnSave", "저장", [this] { save(); }),
                               ui::makeButton("btnDelete", "삭제", [this] { remove(); }),
                               ui::makeButton("btnClose", "닫기", [this] { close(); })}));
        connect(list_, &grid::Grid::currentRowChanged, this, [this] { ShowSelectionImage(); });
        connect(list_, &grid::Grid::filled, this, [this] { ShowSelectionImage(); });
        load(*list_, R"(
            select prod_cd, prod_nm, sal_tot_amt, pimaster_prodgb_name
            from pi_master join directory.system_option_list on pimaster_prodgb_cd = prod_gb
            where store_idx = :brand and virtual = 'N' and use_yn = 'Y' and prod_gb in ('01', '09') order by seq)",
             key());
    }

  private:
    bool hasChanges() const override { return Dialog::hasChanges() || !pending_.isEmpty(); }

    db::Params key() const
    {
        return {{"brand", brand_},
                {"goods", list_->currentRow() ? list_->currentRow()->text("prod_cd") : QString()}};
    }

    void showPicture(const QByteArray& bytes)
    {
        picture_->setPixmap(QPixmap::fromImage(QImage::fromData(bytes)));
    }

    void ShowSelectionImage()
    {
        pending_.clear();
        const db::Rows stored =
            readRowsToShow("select * from pi_sltitem where store_idx = :brand and prod_cd = :goods", key());
        note_->setPlainText(stored.isEmpty() ? QString() : stored.first().text("bigo"));
        storedNote_ = note_->toPlainText();
        stored_ = stored.isEmpty() ? QByteArray() : stored.first().bytes("image_data");
        showPicture(stored_);
    }

    void choose()
    {
        QFileDialog dialog(
            this, "이미지", {},
            "All (*.jpg *.jpeg *.bmp);;JPEG Image File (*.jpg);;JPEG Image File (*.jpeg);;Bitmaps (*.bmp)");
        dialog.setFileMode(QFileDialog::ExistingFile);
        pending_ =
            dialog.exec() == QDialog::Accepted ? pictureIn(dialog.selectedFiles().first()) : QByteArray();
        showPicture(pending_.isEmpty() ? stored_ : pending_);
    }

    void save()
    {
        if (pending_.isEmpty()) return ShowMsg("이미지가 없습니다.");
        const QString note = note_->toPlainText();
        const auto write = [&] {
            query(R"(
                insert into pi_sltitem (store_idx, prod_cd, bigo, image_use, image_data, send_yn)
                values (:brand, :goods, :note, 'Y', :picture, 'N')
                on conflict (store_idx, prod_cd) do update set
                    bigo = case when :is_typed then excluded.bigo else pi_sltitem.bigo end, image_data = excluded.image_data,
                    send_yn = 'N')",
                  key() + db::Params{{"note", note.trimmed().isEmpty() ? QString() : note},
                                     {"is_typed", note != storedNote_},
                                     {"picture", pending_}});
        };
        if (writeFor(brand_, "이미지 저상 실패.", write)) list_->refresh();
    }

    void remove()
    {
        const auto write = [this] {
            query("delete from pi_sltitem where store_idx = :brand and prod_cd = :goods", key());
        };
        if (writeFor(brand_, "이미지 삭제 실패.", write)) list_->refresh();
    }

    const QString brand_;
    QByteArray stored_, pending_; // pictures
    QString storedNote_;
    LiveGrid* const list_ = makeGrid("GridSetGroupList",
                                     {{"PROD_NM", "상품명칭", grid::Text.wide(200)},
                                      {"SAL_TOT_AMT", "단가", grid::Money},
                                      {"PIMASTER_PRODGB_NAME", "선택", grid::Centre}},
                                     {"prod_cd"});
    QLabel* const picture_ = new QLabel;
    QPlainTextEdit* const note_ = new QPlainTextEdit;
};

} // namespace

void ShowSelectionImages(QWidget* parent, const QString& brand)
{
    TfmSltItemImage(parent, brand).exec();
}

} // namespace pos::goods
