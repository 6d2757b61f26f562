#pragma once
#include "platform/print/document.h"

#include <QAbstractScrollArea>
#include <QDialog>

class QHBoxLayout;
class QLabel;
class QPushButton;

namespace printing {

// One page of a document at a time.
class PageView : public QAbstractScrollArea {
    Q_OBJECT
  public:
    explicit PageView(QWidget* parent = nullptr);

    void setDocument(Document document);
    const Document& document() const { return document_; }
    int page() const { return page_; }
    void turnTo(int page); // stays within the document

    void fitPage() { fit(Fit::Page); }
    void fitWidth() { fit(Fit::Width); }
    void zoomBy(double factor);
    double zoom() const { return zoom_; } // 1 is the size on paper

  signals:
    void changed(); // page, document or zoom

  protected:
    void paintEvent(QPaintEvent*) override;
    void resizeEvent(QResizeEvent*) override { layOut(); }
    void enterEvent(QEnterEvent*) override { setFocus(Qt::MouseFocusReason); }
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    enum class Fit { None, Page, Width };
    void fit(Fit fit);
    void layOut();
    QSizeF sheet() const; // on the screen
    void scrollOrTurn(int direction);

    Document document_;
    int page_ = 0;
    Fit fit_ = Fit::Page;
    double zoom_ = 1;
};

// The preview window of every printed document. Page keys, Home and End turn the pages, Ctrl and wheel or +
// and - zoom, Ctrl+P prints, Escape closes.
class Preview : public QDialog {
    Q_OBJECT
  public:
    explicit Preview(const QString& title, QWidget* parent = nullptr);

    // Shows the first page. Without pages there is nothing to print.
    void setDocument(Document document);
    PageView& view() { return *view_; }
    void setPrintCaption(const QString& caption);

  protected:
    virtual QString printer() const;
    virtual int copies() const { return 1; }
    // Controls of a document's own: before the buttons that print and close, or in a row below them.
    QHBoxLayout& options() { return *options_; }
    void addControls(QWidget* row);

  private:
    void print();
    void savePdf();
    void showState();

    PageView* view_;
    QHBoxLayout* options_;
    QPushButton *previous_, *next_, *print_, *pdf_;
    QLabel* state_;
};

} // namespace printing
