#include "support/login.h"

#include "common/dm.h"
#include "platform/ui/message.h"

#include <gtest/gtest.h>

namespace test {

Program::Program()
{
    tenant().open(database_.server());
    ui::setMessageHandler([this](const QString& text, int) {
        messages += text;
        return 1;
    });
}

Program::~Program()
{
    TByteLogin::instance().SetLoginState(false);
    ui::setMessageHandler({});
    tenant().close();
}

void Program::loseConnection()
{
    EXPECT_THROW(tenant().open({.host = "/nowhere", .database = "none"}), db::ConnectionLost);
}

void Program::logIn(LoginKind kind, const QString& franchise, const QString& store, const QString& user)
{
    TByteLogin& login = TByteLogin::instance();
    login.SetLoginState(false);
    login.Kind = kind;
    login.LoginType = kind == LoginKind::Store ? ltStore : ltFranChise;
    login.FranChiseID = franchise;
    login.StoreID = store;
    login.UserText = user;
    login.SetLoginState(true);
}

} // namespace test
