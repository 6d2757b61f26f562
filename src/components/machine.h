#pragma once
#include <QObject>
#include <QStringList>

class QLocalServer;

// Waits while the program goes on living: clicks, timers and other waits may run meanwhile.
class TByteDelay {
  public:
    int Duration = 1000; // ms
    static void Delay(int milliseconds);
    void DelayDefault() const { Delay(Duration); }
};

// Notices that another copy of the program runs.
class TOneInstance : public QObject {
    Q_OBJECT
  public:
    using QObject::QObject;

    bool Terminate = true; // this copy should end then
    bool InformUser = false;
    bool RaisePriorInstance = false; // and the other come to the front

    // True when this copy may go on. Copies know each other by `name`, by default the program's file name.
    bool start(const QString& name = {});

  signals:
    void ApplicationExists();
    void raiseWanted(); // by a copy that was started later

  private:
    QLocalServer* server_ = nullptr;
};

// Read anew at each call.
struct TJovComputerInfo {
    static QString ComputerName();
    static QString CurrentUser();
    static QString IPAddress(); // the first one that other machines see; "0.0.0.0" without any
    static QString SubnetMask();
};

struct TRkComport {
    static QStringList GetPortList();           // of this machine
    static QStringList GetPortList1(int count); // COM1, COM2 ...
    static QStringList GetBaudRateList();
};
