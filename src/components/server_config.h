#pragma once
#include <QObject>

// Where the servers are: read from a small document on the service's web server.
class TRkServerConfig : public QObject {
    Q_OBJECT
  public:
    using QObject::QObject;

    struct Directory {
        QString DB, Ver, Sid, IP;
        int Port = 81;
    };
    struct FileServer {
        QString IP, Dir;
        int Port = 81;
    };
    Directory NameServer1, NameServer2, NameServer3; // the third is never in the document
    FileServer DarevOdu, VornaPos;
    int ServerNo = 1; // the directory in use

    // 0: read; -1: no address, or not such a document; -2: not reached
    int Execute(const QString& address);
    bool read(const QByteArray& document);

  signals:
    void OnDone(int code);

  private:
    void clear();
};
