#include "platform/ui/icons.h"

#include "platform/ui/look.h"

#include <QAction>
#include <QHash>
#include <QIconEngine>
#include <QLineEdit>
#include <QPainter>
#include <QSvgRenderer>

namespace ui {

namespace {

// Lines on a field of 16 x 16.
const QHash<QString, QByteArray>& drawings()
{
    static const QHash<QString, QByteArray> drawings{
        {"previous", "M10 3 5 8l5 5"},
        {"next", "M6 3l5 5-5 5"},
        {"close", "M4 4l8 8M12 4l-8 8"},
        {"new", "M9.5 1.5h-6v13h9v-10zM9.5 1.5v3h3M8 7v5M5.5 9.5h5"},
        {"refresh", "M13 6.5A5.3 5.3 0 1 0 13.3 9M13.5 2.5v4h-4"},
        {"save", "M2.5 13.5l.7-3L11 2.7l2.3 2.3-7.8 7.8zM9.3 4.4l2.3 2.3"},
        {"cancel", "M5.5 3 2.5 6l3 3M2.5 6h7a3.7 3.7 0 0 1 0 7.4H5"},
        {"delete", "M2.5 4h11M6 4V2h4v2M4 4l.7 10h6.6L12 4M6.7 6.5v5M9.3 6.5v5"},
        {"preview", "M4 6V2h8v4M4 12H2V6h12v6h-2M4.5 9.5h7v5h-7z"},
        {"excel", "M2 2.5h12v11H2zM2 6h12M2 9.7h12M6 2.5v11"},
        {"document", "M3.5 1.5h9v13h-9zM5.5 5h5M5.5 8h5M5.5 11h3"},
        {"slides", "M2 2.5h12v8H2zM8 10.5v2M5 14.5l3-2 3 2"},
        {"search", "M7 2.5a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9zM10.3 10.3 14 14"},
        {"message", "M2 3h12v8H7.5L4.5 14v-3H2z"},
        {"information", "M8 1.8a6.2 6.2 0 1 0 0 12.4A6.2 6.2 0 0 0 8 1.8zM8 7.3v3.9M8 4.9v.1"},
        {"warning", "M8 2.2l6.5 11.3h-13zM8 6.5V10M8 11.9v.1"},
    };
    return drawings;
}

class Engine : public QIconEngine {
  public:
    Engine(const QString& name, const QColor& ink) : name_(name), ink_(ink) {}

    void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State) override
    {
        const QColor ink = mode == QIcon::Disabled ? QColor(0xb4, 0xbc, 0xc4) : ink_;
        const QByteArray svg =
            "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 16 16'><path fill='none' "
            "stroke-width='1.3' stroke-linecap='round' stroke-linejoin='round' stroke='" +
            ink.name().toLatin1() + "' d='" + drawings()[name_] + "'/></svg>";
        QSvgRenderer(svg).render(painter, QRectF(rect));
    }
    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override
    {
        QPixmap pixmap(size);
        pixmap.fill(Qt::transparent);
        QPainter painter(&pixmap);
        paint(&painter, QRect(QPoint(), size), mode, state);
        return pixmap;
    }
    QIconEngine* clone() const override { return new Engine(*this); }

  private:
    QString name_;
    QColor ink_;
};

} // namespace

QIcon icon(const QString& name, const QColor& ink)
{
    return QIcon(new Engine(name, ink));
}

void addLens(QLineEdit* box, const QString& tip, const std::function<void()>& pick)
{
    QAction* lens = box->addAction(icon("search"), QLineEdit::TrailingPosition);
    lens->setToolTip(tip + " (Alt+↓)");
    lens->setShortcut(Qt::ALT | Qt::Key_Down);
    lens->setShortcutContext(Qt::WidgetShortcut);
    QObject::connect(lens, &QAction::triggered, box, pick);
}

} // namespace ui
