#include "app/scaling.h"

#include "components/ini_info.h"

#include <QGuiApplication>
#include <QScreen>

static bool isOn = false;

bool ReadScaleOption()
{
    return TIniInfo("ServerConfig.Ini").ReadString("OPTION", "SCALE", "N") == "Y";
}

void WriteScaleOption(bool on)
{
    TIniInfo("ServerConfig.Ini").WriteString("OPTION", "SCALE", on ? "Y" : "N");
}

double ComputeScreenScale(const QRect& workArea)
{
    return std::min(workArea.width() / 1024.0, workArea.height() / 738.0);
}

void startScaling(int& argc, char** argv)
{
    {
        const QCoreApplication program(argc, argv); // knows the program's folder
        isOn = ReadScaleOption();
    }
    if (!isOn) return;
    qunsetenv("QT_SCALE_FACTOR");            // an update restarts the program, which hands its own on
    const QGuiApplication probe(argc, argv); // knows the screens; the factor must stand before the real one
    const double scale = ComputeScreenScale(QGuiApplication::primaryScreen()->availableGeometry());
    qputenv("QT_SCALE_FACTOR", QByteArray::number(scale, 'f', 2));
}

bool IsScalingOn()
{
    return isOn;
}
