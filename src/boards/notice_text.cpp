#include "boards/notice_text.h"

#include "common/files.h"
#include "common/pictures.h"
#include "platform/ui/button.h"
#include "subjects/info_popups.h"

#include <QBoxLayout>
#include <QColorDialog>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QSpinBox>
#include <QTextBrowser>

namespace boards {

namespace {

// Enter sets the size and leads back into the text; the dialog around doesn't hear of it.
class SizeBox : public QSpinBox {
  public:
    explicit SizeBox(QTextEdit* text) : text_(text) {}

  private:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
            return QSpinBox::keyPressEvent(event);
        interpretText();
        text_->setFontPointSize(value());
        text_->setFocus();
    }

    QTextEdit* const text_;
};

} // namespace

NoticeText::NoticeText() : edit(new QTextEdit)
{
    constexpr int usualSize = 9;
    edit->setObjectName("EditNote");
    edit->setLineWrapMode(QTextEdit::NoWrap);
    edit->setAcceptRichText(false); // what can't be stored isn't pasted
    edit->setTabChangesFocus(true);
    QFont font = edit->font();
    font.setPointSize(usualSize);
    edit->setFont(font);

    auto* tools = new QHBoxLayout;
    auto* size = new SizeBox(edit);
    size->setObjectName("FontSize");
    size->setRange(1, 200);
    size->setValue(usualSize);
    connect(size, &QSpinBox::valueChanged, edit, &QTextEdit::setFontPointSize);
    tools->addWidget(new QLabel("글자 크기"));
    tools->addWidget(size);
    const auto addStyle = [&](const char* name, const QString& caption,
                              const std::function<void(bool)>& apply) {
        QPushButton* button = ui::makeButton(name, caption, [] {});
        button->setCheckable(true);
        button->setFocusPolicy(Qt::NoFocus);
        connect(button, &QPushButton::clicked, edit, apply);
        tools->addWidget(button);
        return button;
    };
    auto* bold = addStyle("FontBold", "굵기",
                          [this](bool on) { edit->setFontWeight(on ? QFont::Bold : QFont::Normal); });
    auto* underline = addStyle("FontUnderLine", "밑줄", [this](bool on) { edit->setFontUnderline(on); });
    auto* italic = addStyle("FontItalic", "기울기", [this](bool on) { edit->setFontItalic(on); });
    QPushButton* colour = ui::makeButton("FontColor", "색상", [this] {
        if (const QColor chosen = QColorDialog::getColor(edit->textColor(), this, "색상"); chosen.isValid())
            edit->setTextColor(chosen);
    });
    colour->setFocusPolicy(Qt::NoFocus);
    tools->addWidget(colour);
    QPushButton* pictures = ui::makeButton("BtnImageView", "이미지보기", [] {});
    pictures->setEnabled(false);
    tools->addWidget(pictures);
    tools->addStretch(1);

    const auto showFormat = [=](const QTextCharFormat& format) {
        const QSignalBlocker quiet(size);
        size->setValue(format.fontPointSize() > 0 ? qRound(format.fontPointSize()) : usualSize);
        bold->setChecked(format.fontWeight() > QFont::Medium);
        underline->setChecked(format.fontUnderline());
        italic->setChecked(format.fontItalic());
        QPixmap sample(12, 12);
        sample.fill(format.foreground().color());
        colour->setIcon(sample);
    };
    connect(edit, &QTextEdit::currentCharFormatChanged, size, showFormat);
    showFormat({});

    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(9, 0, 9, 0);
    rows->addLayout(tools);
    rows->addWidget(edit, 1);
}

namespace {

// One of the pictures, as large as there is room; a double click opens it in the viewer.
class Preview : public QWidget {
  public:
    explicit Preview(const QStringList& addresses) : addresses_(addresses) { setObjectName("acWebImage1"); }

    void take(int index, const QImage& picture)
    {
        pictures_[index] = picture;
        update();
    }
    void turnTo(int index)
    {
        shown_ = index;
        update();
    }

  private:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        const QImage picture = pictures_.value(shown_);
        if (picture.isNull()) return painter.drawText(rect(), Qt::AlignCenter, "이미지 없음");
        QRect place({}, picture.size().scaled(size(), Qt::KeepAspectRatio));
        place.moveCenter(rect().center());
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(place, picture);
    }
    void mouseDoubleClickEvent(QMouseEvent*) override
    {
        if (!pictures_.value(shown_).isNull()) ShowImageView(addresses_[shown_]);
    }

    const QStringList addresses_;
    QHash<int, QImage> pictures_; // those that have come
    int shown_ = 0;
};

bool isPicture(const QString& name)
{
    return QStringList{"BMP", "JPG", "JPEG"}.contains(name.section('.', -1).toUpper());
}

// With a button for each slot.
QGroupBox* boxAround(Preview* preview, const QStringList& storedFiles)
{
    auto* buttons = new QGridLayout;
    for (int slot = 0, index = 0; slot < storedFiles.size(); ++slot) {
        QPushButton* button =
            ui::makeButton("BtnImage" + QByteArray::number(slot + 1), QString("첨부%1").arg(slot + 1),
                           [=] { preview->turnTo(index); });
        button->setEnabled(isPicture(storedFiles[slot]));
        buttons->addWidget(button, slot / 3, slot % 3);
        if (button->isEnabled()) ++index;
    }
    auto* box = new QGroupBox("이미지 미리 보기 (원본보기 : 더블클릭)");
    box->setFixedWidth(320);
    auto* inside = new QVBoxLayout(box);
    inside->addLayout(buttons);
    inside->addWidget(preview, 1);
    return box;
}

} // namespace

QWidget* BuildNoticeViewPage(const QString& text, const QStringList& storedFiles)
{
    constexpr int pageWidth = 580;
    QStringList addresses;
    for (const QString& name : storedFiles)
        if (isPicture(name)) addresses += programFiles().address(name);
    auto* preview = new Preview(addresses);
    QGroupBox* box = boxAround(preview, storedFiles);

    auto* page = new QTextBrowser;
    page->setObjectName("WebBrowser1");
    page->document()->setDocumentMargin(10);
    page->setPlainText(QString(text).replace("\r\n", "\n"));
    AppendPictures(*page, addresses, pageWidth,
                   [preview](int index, const QImage& picture) { preview->take(index, picture); });

    QPushButton* toggle =
        ui::makeButton("BtnImageView", "이미지감추기", [box] { box->setHidden(!box->isHidden()); });
    QObject::connect(toggle, &QPushButton::clicked, box,
                     [=] { toggle->setText(box->isHidden() ? "이미지보기" : "이미지감추기"); });
    auto* whole = new QWidget;
    auto* places = new QGridLayout(whole);
    places->setContentsMargins(9, 0, 9, 0);
    places->addWidget(toggle, 0, 0, 1, 2, Qt::AlignRight);
    places->addWidget(page, 1, 0);
    places->addWidget(box, 1, 1);
    places->setColumnStretch(0, 1);
    return whole;
}

} // namespace boards
