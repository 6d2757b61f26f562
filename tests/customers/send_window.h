#pragma once
#include "common/dm.h"
#include "customers/U_SmsSend.h"
#include "support/dialog.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>
#include <QTest>

using namespace customers;

inline QPlainTextEdit& memoOf(const QWidget& window, const char* name = "EdMsg")
{
    return *test::find<QPlainTextEdit>(window, name);
}

inline QString textOf(const QWidget& window, const char* name)
{
    return test::find(window, name)->property("text").toString();
}

inline void behind(const QWidget& window, const char* button, const std::function<void(QWidget&)>& act)
{
    test::inDialog([&] { test::click(window, button); }, act);
}

// The send window of a login, for a message that is no advertisement. Nothing waits in the queues.
struct SendWindow {
    explicit SendWindow(const QString& id = "HEAD") : login(id)
    {
        test::asMaker("delete from message.sc_tran; delete from message.mms_msg");
        window.show();
        test::click(window, "ckadvertis");
    }
    void add(const QString& number, const QString& name = {})
    {
        test::type(window, "EdAddName", name);
        test::type(window, "EdAddPhone", number + '\n');
    }
    // What the user is told last.
    QString send(const QString& text, const char* memo = "EdMsg")
    {
        memoOf(window, memo).setPlainText(text);
        test::click(window, "btnSendMsg");
        return messages.last();
    }
    void useCoupons(const QString& discount)
    {
        test::choose(window, "CbCouponYN", "사용");
        test::choose(window, "CbCouponDcCode", discount);
        QTest::mouseClick(test::find(window, "EdCouponExpiryDate"), Qt::LeftButton); // before its 0
        test::keys("7");
    }

    test::Login login;
    test::Messages messages;
    const SendBatch batch = SendBatch::begin();
    TfmSmsSend window{batch};
};
