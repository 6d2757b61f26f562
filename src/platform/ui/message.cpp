#include "platform/ui/message.h"

#include "platform/ui/desktop.h"
#include "platform/ui/icons.h"

#include <QAbstractButton>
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

static int show(const QString& text, int kind, QMessageBox::StandardButton atEnter)
{
    QString shown = text;
    shown.replace("\r\n", "\n").replace('\r', '\n');
    if (handler()) return handler()(shown, kind);

    QMessageBox box(QMessageBox::Information, "알림", shown, QMessageBox::Ok, ui::windowInUse());
    box.setTextFormat(Qt::PlainText);
    box.setIconPixmap(ui::icon("information").pixmap(32));
    box.button(QMessageBox::Ok)->setText("예");
    if (kind == 2) box.addButton(QMessageBox::Cancel)->setText("취소");
    box.setDefaultButton(atEnter);
    return box.exec() == QMessageBox::Ok ? 1 : 2;
}

void ShowMsg(const QString& text)
{
    show(text, 1, QMessageBox::Ok);
}

bool agrees(const QString& question)
{
    return show(question, 2, QMessageBox::Ok) == 1;
}

bool insists(const QString& question)
{
    return show(question, 2, QMessageBox::Cancel) == 1;
}

bool mayGiveUp()
{
    return insists("변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
}

bool mayReplaceWork()
{
    return insists("저장하지 않은 변경사항이 있습니다.\r변경사항을 버리고 계속하시겠습니까?");
}

bool refuse(const QString& reason, QWidget* control)
{
    ShowMsg(reason);
    if (control) control->setFocus();
    return false;
}
