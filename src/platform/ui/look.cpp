#include "platform/ui/look.h"

#include "platform/ui/number_box.h"

#include <clocale>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QFont>
#include <QFontDatabase>
#include <QKeyEvent>
#include <QLabel>
#include <QLibraryInfo>
#include <QLineEdit>
#include <QLocale>
#include <QPalette>
#include <QProxyStyle>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QTranslator>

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
    QToolTip { background: #f3f5f7; color: #222b34; border: 1px solid #b8c2cc; padding: 2px 4px; }
    QMenuBar { background: #ffffff; border-bottom: 1px solid #e3e8ec; }
    QMenuBar::item { padding: 5px 9px; background: transparent; }
    QMenuBar::item:selected { background: #dfe9f3; }
    QMenuBar > QToolButton { padding: 0; border: none; }
    QMenu { background: #ffffff; border: 1px solid #b8c2cc; padding: 3px 0; }
    QMenu::item { padding: 4px 26px 4px 22px; }
    QMenu::item:selected { background: #dfe9f3; color: #222b34; }
    QMenu::item:disabled { color: #9aa3ac; }
    QMenu::separator { height: 1px; background: #d3d9df; margin: 3px 8px; }
    QGroupBox { border: 1px solid #d3d9df; border-radius: 3px; margin-top: 1.1em; padding: 4px; }
    QGroupBox::title { subcontrol-origin: margin; left: 8px; color: #2a629b; }
    QPushButton { background: #ffffff; border: 1px solid #bcc6cf; border-radius: 3px; padding: 3px 12px; min-width: 44px; }
    QPushButton:hover { border-color: #2a629b; background: #f4f8fb; }
    QPushButton:focus { border-color: #2a629b; }
    QPushButton:pressed, QPushButton:checked { background: #dfe9f3; }
    QPushButton:default { border-color: #2a629b; color: #2a629b; }
    QPushButton:disabled { color: #9aa3ac; border-color: #d3d9df; background: #f3f5f7; }
    QToolButton { border: 1px solid transparent; border-radius: 3px; padding: 3px 4px; }
    QToolButton:hover { background: #e6eef5; }
    QToolButton:pressed, QToolButton:checked { background: #cfdfee; }
    QTabBar::tab { background: transparent; color: #55606b; border-bottom: 2px solid transparent; padding: 5px 12px 4px; }
    QTabBar#bsSkinMDITabsBar1::tab { padding-right: 4px; }
    QTabBar::tab:hover { background: #e9eef3; }
    QTabBar::tab:selected { background: #ffffff; color: #2a629b; border-bottom: 2px solid #2a629b; }
    QTabBar::tear { width: 0; }
    QTabBar::scroller { width: 40px; }
    QTabBar QToolButton { padding: 1px; }
    QScrollBar:vertical { width: 12px; background: #f3f5f7; margin: 0; }
    QScrollBar:horizontal { height: 12px; background: #f3f5f7; margin: 0; }
    QScrollBar::handle { background: #c5ced6; border-radius: 4px; margin: 2px; min-width: 28px; min-height: 28px; }
    QScrollBar::handle:hover { background: #a7b3be; }
    QScrollBar::add-line, QScrollBar::sub-line { width: 0; height: 0; }
    QScrollBar::add-page, QScrollBar::sub-page { background: transparent; }
    QStatusBar { border-top: 1px solid #d3d9df; }
    QStatusBar::item { border: none; }
    QLineEdit:read-only, QPlainTextEdit:read-only { background-color: #eef1f4; }
    QStatusBar QLabel { padding: 1px 8px; border-right: 1px solid #d3d9df; }
    QLabel[isAlert="true"] { color: #c0392b; }
)";

class Style : public QProxyStyle {
  public:
    Style() : QProxyStyle("Fusion") {}

    using QProxyStyle::polish;
    void polish(QWidget* widget) override
    {
        QProxyStyle::polish(widget);
        // A name may hold HTML, and that of another chain may want to load a file. Tips need theirs to wrap.
        if (auto* label = qobject_cast<QLabel*>(widget);
            label && label->textFormat() == Qt::AutoText && !label->inherits("QTipLabel"))
            label->setTextFormat(Qt::PlainText);
        if ((qobject_cast<QLineEdit*>(widget) && isForNumbers(widget)) || qobject_cast<QPushButton*>(widget))
            widget->installEventFilter(this);
        if (!qobject_cast<QComboBox*>(widget) && !qobject_cast<QAbstractSpinBox*>(widget)) return;
        widget->installEventFilter(this);
        if (widget->focusPolicy() == Qt::WheelFocus) widget->setFocusPolicy(Qt::StrongFocus);
    }
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override
    {
        if (hint == SH_DialogButtonBox_ButtonsHaveIcons || hint == SH_ItemView_ActivateItemOnSingleClick)
            return 0;
        return QProxyStyle::styleHint(hint, option, widget, data);
    }

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        auto* widget = static_cast<QWidget*>(watched);
        if (auto* button = qobject_cast<QPushButton*>(widget))
            return event->type() == QEvent::KeyPress && press(*button, static_cast<QKeyEvent&>(*event));
        if (isForNumbers(widget)) selectNumber(*widget, *event);
        // The wheel changes a value only where the user works and nothing scrolls, not wherever the mouse
        // happens to be.
        if (event->type() != QEvent::Wheel || (widget->hasFocus() && !isScrolled(*widget))) return false;
        event->ignore();
        return true;
    }

  private:
    static bool isScrolled(const QWidget& box)
    {
        for (const QWidget* around = &box; around; around = around->parentWidget())
            if (const auto* form = qobject_cast<const QScrollArea*>(around);
                form && form->window() == box.window() && form->verticalScrollBar()->maximum() > 0)
                return true;
        return false;
    }

    // Enter presses the button that has the focus, also where none is pressed by the way.
    static bool press(QPushButton& button, const QKeyEvent& key)
    {
        if (button.autoDefault() || (key.key() != Qt::Key_Return && key.key() != Qt::Key_Enter)) return false;
        button.click();
        return true;
    }
};

} // namespace

void applyLook(QApplication& application)
{
    application.setStyle(new Style);
    const QColor ground(0xf3, 0xf5, 0xf7), ink(0x22, 0x2b, 0x34);
    QPalette palette(ground);
    palette.setColor(QPalette::Window, ground);
    palette.setColor(QPalette::Button, ground);
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::Disabled, QPalette::Base, colour::header);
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
    // Otherwise a widget's font and palette would no longer reach its children.
    QApplication::setAttribute(Qt::AA_UseStyleSheetPropagationInWidgetStyles);
    application.setStyleSheet(sheet);
    // Last, as a new style gives menus and toolbars the desktop's own letters.
    QFont font(readableKoreanFont());
    font.setPointSizeF(9);
    application.setFont(font);

    // Calendars, file dialogs and the menus of text fields.
    QLocale::setDefault(QLocale(QLocale::Korean));
    auto* words = new QTranslator(&application);
    if (words->load("qtbase_ko", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        application.installTranslator(words);
    // Workbooks and bookings need a decimal point, whatever the desktop wants.
    std::setlocale(LC_NUMERIC, "C");
}

} // namespace ui
