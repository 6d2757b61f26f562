#pragma once
#include <QProcess>
#include <QTemporaryDir>

namespace test {

// Real printers while it lives, in place of those of this machine. "Office" and "Wide" have margins and take
// only A4, as many lasers do; "Pairs" is an "Office" that is set to two pages on a sheet; "Closed" takes no
// jobs.
class PrintSystem {
  public:
    PrintSystem();
    ~PrintSystem();
    QString printed(const QString& printer) const; // its last job, as a PDF file

  private:
    QTemporaryDir folder_;
    QProcess server_;
};

} // namespace test
