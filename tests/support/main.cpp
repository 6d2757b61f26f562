#include "platform/ui/look.h"

#include <gtest/gtest.h>
#include <QSettings>
#include <QTemporaryDir>

int main(int argc, char** argv)
{
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    // Windows without a screen complain about every size hint.
    static const QtMessageHandler print =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            if (!text.startsWith("This plugin does not support")) print(type, context, text);
        });
    QApplication application(argc, argv);
    // A login that is kept for a restart must not reach another test program.
    const QTemporaryDir registry;
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, registry.path());
    ui::applyLook(application);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
