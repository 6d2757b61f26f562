#pragma once
#include "common/dm.h"
#include "customers/U_SmsSend.h"
#include "support/dialog.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDateEdit>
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

// What the user is told when the messages have gone.
inline QString report(int targets, int sent)
{
    return QString("대상건수 : [ %1 ] 건\n발송건수 : [ %2 ] 건\n중복제거 : [ %3 ] 건\n문자메시지가 발송 "
                   "되었습니다.")
        .arg(targets)
        .arg(sent)
        .arg(targets - sent);
}

inline QString waiting()
{
    return ask("select count(*) from message.sc_tran");
}

// In the window that changes cash into credits.
inline void convert(const QWidget& dialog, const QString& kind, const QString& count)
{
    test::choose(dialog, "CbPrdtUnitFee", kind);
    test::type(dialog, "EdAddCnt", count);
    test::type(dialog, "EdTel", "01000000000");
    test::click(dialog, "BtnOK");
}

// The send window of a login, for a message that is no advertisement. Nothing waits in the queues.
struct SendWindow {
    explicit SendWindow(const QString& id = "HEAD") : login(id, &test::sharedDemo)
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
    // Sets the time of a message that is to wait.
    void reserve(const QDateTime& at)
    {
        test::find<QDateEdit>(window, "OptionReserveDate")->setDate(at.date());
        test::choose(window, "OptionReserveHour", at.toString("HH"));
        test::choose(window, "OptionReserveMinute", at.toString("mm"));
    }
    // By the button for one kind of messages.
    QString cancel(const char* button)
    {
        behind(window, "btnSendResult", [&](QWidget& results) { test::click(results, button); });
        return messages.last();
    }
    // What is left of the free messages and of the paid ones.
    QString credits() const
    {
        QStringList figures;
        for (const char* figure : {"EdFreeSms", "EdSmsCnt", "EdLmsCnt", "EdMmsCnt"})
            figures += textOf(window, figure);
        return figures.join(' ');
    }

    test::Login login;
    test::Messages messages;
    const SendBatch batch = SendBatch::begin();
    TfmSmsSend window{batch};
};
