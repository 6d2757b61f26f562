// darevodu-page ADDRESS WIDTH HEIGHT: posts the JSON text of its standard input to a web page and shows that.

#include <QApplication>
#include <QFile>
#include <QMainWindow>
#include <QScreen>
#include <QStatusBar>
#include <QWebEngineHttpRequest>
#include <QWebEngineView>

namespace {

class Window : public QMainWindow {
  public:
    explicit Window(QSize size)
    {
        setAttribute(Qt::WA_DeleteOnClose);
        setCentralWidget(view);
        connect(view, &QWebEngineView::titleChanged, this, &QWidget::setWindowTitle);
        connect(view, &QWebEngineView::urlChanged, this,
                [bar = statusBar()](const QUrl& address) { bar->showMessage(address.host()); });
        connect(view->page(), &QWebEnginePage::windowCloseRequested, this, &QWidget::close);
        const QSize room = screen()->availableSize() - QSize(40, 60); // for its place and title
        resize(size.boundedTo(room));
        move(20, 20);
        show();
        activateWindow();
    }

    // Banks and card companies open windows of their own.
    struct View : QWebEngineView {
        QWebEngineView* createWindow(QWebEnginePage::WebWindowType) override
        {
            return (new Window(size()))->view;
        }
    };
    QWebEngineView* const view = new View;
};

} // namespace

int main(int argc, char** argv)
{
    QApplication application(argc, argv);
    const QStringList words = QApplication::arguments();
    QFile input;
    if (words.size() != 4 || !input.open(stdin, QFile::ReadOnly)) return 2;
    QWebEngineHttpRequest request(QUrl(words[1]), QWebEngineHttpRequest::Post);
    request.setHeader("Content-Type", "application/json");
    request.setPostData(input.readAll());
    (new Window({words[2].toInt(), words[3].toInt()}))->view->load(request);
    return QApplication::exec();
}
