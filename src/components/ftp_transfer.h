#pragma once
#include <QString>

enum TIdFTPTransferType { ftASCII, ftBinary };

// Moves one file between the disk and an FTP server, while a small window shows each step.
class TJovFTPSendRecv {
  public:
    enum Direction { Receive, Send };

    QString Host;
    int Port = 21;
    QString Username, Password;
    bool Passive = true; // for sending; receiving is always passive
    TIdFTPTransferType TransferType = ftBinary;
    int DelayTime = 15;       // milliseconds that each step of the progress bar can be seen
    bool MakeFolders = false; // those that are missing on the server, for sending

    // The remote name is a path on the server; for receiving it starts at the root. True when the file
    // arrived whole; otherwise the user has seen why.
    bool Execute(Direction direction, const QString& localFile, const QString& remoteFile);
};
