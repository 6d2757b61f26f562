#include "platform/ui/look.h"

#include <QFontDatabase>
#include <QStyleFactory>

namespace ui {

namespace {

QString readableKoreanFont()
{
    const QStringList installed = QFontDatabase::families();
    for (const char* name : {"Malgun Gothic", "NanumGothic", "Noto Sans CJK KR"})
        if (installed.contains(name)) return name;
    return QApplication::font().family();
}

constexpr auto sheet = R"(
    QToolTip { border: 1px solid #b8c2cc; padding: 2px 4px; }
    QMenuBar { border-bottom: 1px solid #d3d9df; }
    QMenuBar::item { padding: 4px 9px; }
    QGroupBox { border: 1px solid #d3d9df; border-radius: 3px; margin-top: 1.1em; padding: 4px; }
    QGroupBox::title { subcontrol-origin: margin; left: 8px; color: #2a629b; }
    QStatusBar::item { border: none; }
    QLineEdit:read-only, QPlainTextEdit:read-only { background-color: #eef1f4; }
)";

} // namespace

void applyLook(QApplication& application)
{
    application.setStyle(QStyleFactory::create("Fusion"));
    const QColor ground(0xf3, 0xf5, 0xf7), ink(0x22, 0x2b, 0x34);
    QPalette palette(ground);
    palette.setColor(QPalette::Window, ground);
    palette.setColor(QPalette::Button, ground);
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::AlternateBase, colour::stripe);
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        palette.setColor(role, ink);
        palette.setColor(QPalette::Disabled, role, QColor(0x9a, 0xa3, 0xac));
    }
    palette.setColor(QPalette::Highlight, colour::accent);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Inactive, QPalette::Highlight, QColor(0xcf, 0xdf, 0xee));
    palette.setColor(QPalette::Inactive, QPalette::HighlightedText, ink);
    palette.setColor(QPalette::PlaceholderText, colour::muted);
    palette.setColor(QPalette::Link, colour::accent);
    application.setPalette(palette);
    QFont font(readableKoreanFont());
    font.setPointSizeF(9);
    application.setFont(font);
    // Otherwise a widget's font and palette would no longer reach its children.
    QApplication::setAttribute(Qt::AA_UseStyleSheetPropagationInWidgetStyles);
    application.setStyleSheet(sheet);
}

} // namespace ui
