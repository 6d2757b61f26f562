#include "platform/print/preview.h"

#include "platform/print/printers.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QFileDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QScrollBar>
#include <QShortcut>
#include <QStandardPaths>
#include <QTimer>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace printing {

namespace {
constexpr int surround = 12; // around the sheet
}

PageView::PageView(QWidget* parent) : QAbstractScrollArea(parent)
{
    setObjectName("PageView");
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setBackgroundRole(QPalette::Midlight);
    viewport()->setAutoFillBackground(true);
    verticalScrollBar()->setSingleStep(48);
    horizontalScrollBar()->setSingleStep(48);
}

void PageView::setDocument(Document document)
{
    document_ = std::move(document);
    page_ = 0;
    layOut();
    verticalScrollBar()->setValue(0);
}

void PageView::turnTo(int page)
{
    page = std::clamp(page, 0, std::max(0, document_.pageCount() - 1));
    if (page == page_) return;
    page_ = page;
    verticalScrollBar()->setValue(0);
    viewport()->update();
    emit changed();
}

void PageView::fit(Fit fit)
{
    fit_ = fit;
    layOut();
}

void PageView::zoomBy(double factor)
{
    zoom_ = std::clamp(zoom_ * factor, 0.2, 5.);
    fit(Fit::None);
}

QSizeF PageView::sheet() const
{
    return document_.size() * (logicalDpiX() / 1440. * zoom_);
}

void PageView::layOut()
{
    const QSizeF paper = document_.size() * (logicalDpiX() / 1440.);
    // Without the scroll bars that may show now: the page gets the room they take.
    const QSize room = maximumViewportSize() - QSize(2 * surround, 2 * surround);
    const double byWidth = room.width() / paper.width(), byHeight = room.height() / paper.height();
    if (fit_ == Fit::Page) zoom_ = std::min(byWidth, byHeight);
    if (fit_ == Fit::Width)
        zoom_ = byWidth <= byHeight
                    ? byWidth
                    : (room.width() - verticalScrollBar()->sizeHint().width()) / paper.width();
    zoom_ = std::max(zoom_, 0.05);

    const QSize whole = sheet().toSize() + QSize(2 * surround, 2 * surround);
    const QSize shown = fit_ == Fit::Page ? whole : viewport()->size();
    verticalScrollBar()->setRange(0, std::max(0, whole.height() - shown.height()));
    verticalScrollBar()->setPageStep(viewport()->height());
    horizontalScrollBar()->setRange(0, fit_ == Fit::None ? std::max(0, whole.width() - shown.width()) : 0);
    horizontalScrollBar()->setPageStep(viewport()->width());
    viewport()->update();
    emit changed();
}

void PageView::paintEvent(QPaintEvent*)
{
    if (document_.pageCount() == 0) return;
    QPainter painter(viewport());
    const QSize size = sheet().toSize();
    const int left =
        std::max(surround, (viewport()->width() - size.width()) / 2) - horizontalScrollBar()->value();
    const int top =
        std::max(surround, (viewport()->height() - size.height()) / 2) - verticalScrollBar()->value();
    const QRect paper(QPoint(left, top), size);
    painter.fillRect(paper.adjusted(-1, -1, 1, 1), palette().color(QPalette::Mid));
    painter.fillRect(paper, Qt::white);
    painter.setClipRect(paper);
    painter.translate(paper.topLeft());
    painter.scale(logicalDpiX() / 1440. * zoom_, logicalDpiX() / 1440. * zoom_);
    document_.paint(page_, painter);
}

void PageView::wheelEvent(QWheelEvent* event)
{
    if (event->modifiers() & Qt::ControlModifier)
        zoomBy(event->angleDelta().y() > 0 ? 1.1 : 1 / 1.1);
    else
        QAbstractScrollArea::wheelEvent(event);
}

void PageView::scrollOrTurn(int direction)
{
    QScrollBar& bar = *verticalScrollBar();
    const int end = direction > 0 ? bar.maximum() : bar.minimum();
    if (bar.value() != end)
        bar.triggerAction(direction > 0 ? QScrollBar::SliderPageStepAdd : QScrollBar::SliderPageStepSub);
    else
        turnTo(page_ + direction);
}

void PageView::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_PageDown:
    case Qt::Key_Space:
        return scrollOrTurn(1);
    case Qt::Key_PageUp:
        return scrollOrTurn(-1);
    case Qt::Key_Home:
        return turnTo(0);
    case Qt::Key_End:
        return turnTo(document_.pageCount() - 1);
    case Qt::Key_Plus:
    case Qt::Key_Equal:
        return zoomBy(1.1);
    case Qt::Key_Minus:
        return zoomBy(1 / 1.1);
    default:
        QAbstractScrollArea::keyPressEvent(event);
    }
}

Preview::Preview(const QString& title, QWidget* parent) : QDialog(parent)
{
    setWindowTitle(title);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    ui::sizeWindow(*this, {860, 940});

    const auto button = [this](const char* name, const QString& text) {
        auto* button = new QPushButton(text, this);
        button->setObjectName(name);
        button->setAutoDefault(false);
        return button;
    };
    view_ = new PageView(this);
    previous_ = button("BtnPrePage", "이전");
    next_ = button("BtnNextPage", "다음");
    auto* sizeFit = button("BtnSizeFit", "Size Fit");
    auto* sizeWidth = button("BtnSizeWidth", "Size Width");
    print_ = button("BtnPrint", "출력");
    pdf_ = button("BtnPdf", "PDF");
    auto* close = button("BtnClose", "닫기");
    state_ = new QLabel(this);
    state_->setObjectName("PageState");
    state_->setMinimumWidth(fontMetrics().horizontalAdvance("000 / 000  000 %"));
    state_->setAlignment(Qt::AlignCenter);
    options_ = new QHBoxLayout;

    auto* panel = new QHBoxLayout;
    for (QWidget* widget : std::initializer_list<QWidget*>{previous_, next_, state_, sizeFit, sizeWidth})
        panel->addWidget(widget);
    panel->addStretch();
    panel->addLayout(options_);
    panel->addSpacing(8);
    for (QWidget* widget : {print_, pdf_, close})
        panel->addWidget(widget);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(8, 8, 8, 8);
    layout->addLayout(panel);
    layout->addWidget(view_, 1);
    view_->setFocus();

    connect(previous_, &QPushButton::clicked, this, [this] { view_->turnTo(view_->page() - 1); });
    connect(next_, &QPushButton::clicked, this, [this] { view_->turnTo(view_->page() + 1); });
    connect(sizeFit, &QPushButton::clicked, view_, &PageView::fitPage);
    connect(sizeWidth, &QPushButton::clicked, view_, &PageView::fitWidth);
    connect(print_, &QPushButton::clicked, this, &Preview::print);
    connect(pdf_, &QPushButton::clicked, this, &Preview::savePdf);
    connect(close, &QPushButton::clicked, this, &QDialog::reject);
    connect(view_, &PageView::changed, this, &Preview::showState);
    print_->setShortcut(QKeySequence::Print);
    showState();
}

void Preview::setPrintCaption(const QString& caption)
{
    print_->setText(caption);
}

void Preview::addControls(QWidget* row)
{
    static_cast<QVBoxLayout*>(layout())->insertWidget(1, row);
}

void Preview::setDocument(Document document)
{
    view_->setDocument(std::move(document));
}

void Preview::showState()
{
    const int pages = view_->document().pageCount(), page = view_->page();
    state_->setText(pages > 0
                        ? QString("%1 / %2   %3 %").arg(page + 1).arg(pages).arg(qRound(view_->zoom() * 100))
                        : QString());
    previous_->setEnabled(page > 0);
    next_->setEnabled(page + 1 < pages);
    print_->setEnabled(pages > 0);
    pdf_->setEnabled(pages > 0);
}

QString Preview::printer() const
{
    return defaultPrinter();
}

void Preview::print()
{
    if (printerNames().isEmpty()) {
        ShowMsg("프린터가 없습니다.");
    } else if (!send(view_->document(), printer(), copies())) {
        ShowMsg("출력에 실패하였습니다.");
    } else {
        accept();
    }
}

void Preview::savePdf()
{
    QFileDialog dialog(this, "PDF", QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
                       "PDF (*.pdf)");
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix("pdf");
    dialog.selectFile(view_->document().title + ".pdf");
    if (dialog.exec() != QDialog::Accepted) return;
    const QString path = dialog.selectedFiles().value(0);
    if (!view_->document().savePdf(path)) ShowMsg(path + "생성에 실패하였습니다.");
}

} // namespace printing
