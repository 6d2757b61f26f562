#include "platform/ui/message.h"

#include "platform/ui/icons.h"

#include <QAbstractButton>
#include <QApplication>
#include <QMessageBox>
#include <QPushButton>

namespace {
ui::MessageHandler& handler()
{
    static ui::MessageHandler handler;
    return handler;
}
} // namespace

void ui::setMessageHandler(MessageHandler function)
{
    handler() = std::move(function);
}

int ShowMsg(const QString& text, int kind)
{
    QString shown = text;
    shown.replace("\r\n", "\n").replace('\r', '\n');
    if (handler()) return handler()(shown, kind);

    QWidget* window = QApplication::activeWindow();
    if (!window) window = QApplication::activeModalWidget(); // the user works in another program
    QMessageBox box(QMessageBox::Information, "알림", shown, QMessageBox::Ok, window);
    box.setTextFormat(Qt::PlainText);
    box.setIconPixmap(ui::icon("information").pixmap(32));
    box.button(QMessageBox::Ok)->setText("예");
    if (kind == 2) box.addButton(QMessageBox::Cancel)->setText("취소");
    return box.exec() == QMessageBox::Ok ? 1 : 2;
}

bool refuse(const QString& reason, QWidget* control)
{
    ShowMsg(reason);
    if (control) control->setFocus();
    return false;
}
