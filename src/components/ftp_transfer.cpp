/*
 * Runs one FTP transfer inside a modal dialog that logs its steps and shows the progress.
 * Execute() opens the dialog, whose event loop starts transfer(); that calls receive() or send()
 * and records the outcome in succeeded_. All of this happens on the thread of the window, so the
 * callback given to the connection processes events, which lets the cancel button reach
 * stopOrClose() in the middle of a transfer. The connection lives in ftp_ and is dropped before
 * the button turns into one that closes the window.
 */
#include "components/ftp_transfer.h"

#include "components/machine.h"
#include "platform/folders.h"
#include "platform/net/ftp.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QApplication>
#include <QDialog>
#include <QFile>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QSaveFile>
#include <QTimer>
#include <QVBoxLayout>
#include <QWidget>

namespace {

class TFrmJovFTPSRForm : public QDialog {
  public:
    // Backslashes in the remote name become slashes, so "a\b.txt" is sent as "a/b.txt". The window
    // flags leave out a close button.
    TFrmJovFTPSRForm(const TJovFTPSendRecv& settings, TJovFTPSendRecv::Direction direction,
                     const QString& localFile, const QString& remoteFile)
        : QDialog(ui::windowInUse(), Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint),
          settings_(settings),
          direction_(direction),
          localFile_(localFile),
          remoteFile_(QString(remoteFile).replace('\\', '/'))
    {
        setObjectName("TFrmJovFTPSRForm");
        setWindowTitle("FTP 전송 화면");
        const bool receive = direction == TJovFTPSendRecv::Receive;
        SourceLabel->setObjectName("SourceLabel");
        SourceLabel->setText(receive ? remoteFile_ : localFile);
        TargetLabel->setObjectName("TargetLabel");
        TargetLabel->setText(receive ? localFile : remoteFile_);
        for (QLineEdit* field : {SourceLabel, TargetLabel})
            field->setReadOnly(true), field->setFocusPolicy(Qt::NoFocus);
        ProgressBar1->setObjectName("ProgressBar1");
        // A new QProgressBar has a value below its minimum. Starting at 0 lets showProgress() skip
        // the first 0 percent as unchanged.
        ProgressBar1->setValue(0);
        Memo->setObjectName("Memo");
        Memo->setReadOnly(true);
        BtnPanel->setObjectName("BtnPanel");
        BtnCancel->setObjectName("BtnCancel");
        BtnCancel->setAutoDefault(false); // Enter must not stop a transfer

        auto* fields = new QFormLayout;
        fields->addRow("Source", SourceLabel);
        fields->addRow("Target", TargetLabel);
        fields->addRow("전송률", ProgressBar1);
        auto* buttons = new QHBoxLayout(BtnPanel);
        buttons->setContentsMargins(0, 0, 0, 0);
        buttons->addWidget(BtnCancel, 0, Qt::AlignCenter);
        auto* layout = new QVBoxLayout(this);
        layout->addLayout(fields);
        layout->addWidget(Memo);
        layout->addWidget(BtnPanel);
        ui::sizeWindow(*this, {440, 360});

        connect(BtnCancel, &QPushButton::clicked, this, &TFrmJovFTPSRForm::stopOrClose);
        // Runs only once exec() has started its event loop; called directly, the transfer would
        // block the constructor before the window is shown.
        QTimer::singleShot(0, this, &TFrmJovFTPSRForm::transfer);
    }

    // Only the button closes the window, and only between transfers.
    void reject() override {}

  private:
    void transfer()
    {
        running_ = true;
        BtnCancel->setText("취소");
        try {
            succeeded_ = direction_ == TJovFTPSendRecv::Receive ? receive() : send();
        } catch (const net::FtpStopped&) {
            log("전송 취소");
        } catch (const net::Error& error) {
            // Only a failed sending opens a message; the steps of receive() have written their
            // failures to the log by now.
            if (direction_ == TJovFTPSendRecv::Send) ShowMsg(error.what());
        }
        // Also reached after an exception, so no connection is left when the button starts to
        // close the window.
        ftp_.reset();
        running_ = false;
        BtnCancel->setText("닫기");
        BtnCancel->setDefault(true);
        log(succeeded_ ? "전송 성공" : "전송 실패");
        // The click takes the same way as the user's and ends in done(Accepted). With the button
        // as context the timer is dropped if the window has been closed before.
        if (succeeded_) QTimer::singleShot(100, BtnCancel, &QPushButton::click);
    }

    // During a transfer this only asks the connection to stop; the window stays until transfer()
    // has finished and the button is clicked again.
    void stopOrClose()
    {
        if (running_) {
            if (ftp_) ftp_->stop();
        } else {
            done(succeeded_ ? Accepted : Rejected);
        }
    }

    bool receive()
    {
        step("인터넷 열기", "인터넷 열기 시도", [this] { open(true); });
        step("인터넷 연결", "인터넷 연결 시도", [this] { ftp_->connect(); });
        step("경로 변경", "경로 변경 시도", [this] { ftp_->changeFolder("/"); });
        // The folder was changed to the root above, and the path is made absolute too: "a/b.txt"
        // becomes "/a/b.txt".
        const QString path = remoteFile_.startsWith('/') ? remoteFile_ : '/' + remoteFile_;
        const std::optional<qint64> size = ftp_->size(path);
        if (!size) {
            log(remoteFile_ + " 파일이 없습니다.");
            return false;
        }
        step("파일 읽기", "파일 읽기", [&] { ftp_->openFile(path); });
        // Takes its name, and the place of an earlier file, only when it is whole.
        QSaveFile file(localFile_);
        // Opened only after the remote file is, so a failed connection does not touch the disk.
        if (!file.open(QFile::WriteOnly)) return false;
        log("전송 시작");
        const bool whole = readInto(file, *size);
        if (whole) log("전송 완료");
        log("파일 닫기");
        ftp_.reset();
        log("연결 끊기");
        log("인터넷 닫기");
        return whole;
    }

    // An empty piece marks the end of the data. A short write, a stop or an error returns false
    // before putInPlace(), and a QSaveFile that was not committed leaves an earlier file as it
    // was. Exceptions end here, so receive() still writes its closing lines.
    bool readInto(QSaveFile& file, qint64 size)
    {
        try {
            for (QByteArray piece = ftp_->read(); !piece.isEmpty(); piece = ftp_->read()) {
                if (file.write(piece) != piece.size()) return false;
                showProgress(file.pos(), size);
            }
            return putInPlace(file);
        } catch (const net::FtpStopped&) {
            log("전송 취소");
        } catch (const net::Error&) {
        }
        return false;
    }

    bool send()
    {
        if (localFile_.isEmpty()) {
            log("파일명이 없습니다.");
            return false;
        }
        QFile file(localFile_);
        if (!file.exists()) {
            log("파일이 존재하지 않습니다.");
            return false;
        }
        // Thrown as a net::Error so that transfer() shows the reason in a message.
        if (!file.open(QFile::ReadOnly)) throw net::Error(file.errorString().toStdString());
        log("FTP Connect");
        open(settings_.Passive);
        ftp_->connect();
        if (settings_.MakeFolders) ftp_->makeFoldersOf(remoteFile_);
        for (const char* line : {"연결되었음", "로그인", "연결 대기", "전송 시작", "쓰기 전송 작업 시작"})
            log(line);
        sent_ = &file;
        // `file` is local, but the connection and its callback outlive it when upload() throws.
        // The guard is declared after `file`, so it clears the pointer first.
        const auto ended = qScopeGuard([this] { sent_ = nullptr; });
        ftp_->upload(file, remoteFile_, settings_.TransferType == ftASCII);
        log("쓰기 전송 작업 완료");
        log("전송 작업 완료");
        ftp_.reset();
        log("끊겼음");
        log("FTP DisConnect");
        return true;
    }

    void open(bool passive)
    {
        const net::FtpServer server{.host = settings_.Host,
                                    .port = settings_.Port,
                                    .user = settings_.Username,
                                    .password = settings_.Password,
                                    .passive = passive};
        ftp_.emplace(server, [this] {
            QApplication::processEvents();
            // Set only while sending; for receiving, readInto() moves the bar itself.
            if (sent_) showProgress(sent_->pos(), sent_->size());
        });
    }

    // Logs the announcement and then the name with its result, such as "경로 변경 실패". The error is
    // thrown on, so the steps after it do not run.
    void step(const QString& name, const QString& announcement, const std::function<void()>& action)
    {
        log(announcement);
        try {
            action();
        } catch (const net::Error&) {
            log(name + " 실패");
            throw;
        }
        log(name + " 성공");
    }

    void showProgress(qint64 done, qint64 size)
    {
        const int percent = size > 0 ? qRound(100.0 * double(done) / double(size)) : 0;
        // Waiting only when the percentage changes bounds the delay: 100 changes of 15
        // milliseconds add 1.5 seconds, however many pieces there are. 300 of 1200 bytes give 25;
        // an empty file stays at 0.
        if (percent == ProgressBar1->value()) return;
        ProgressBar1->setValue(percent);
        TByteDelay::Delay(settings_.DelayTime);
    }

    void log(const QString& line) { Memo->appendPlainText(line); }

    // Created without a parent; the layouts built in the constructor hand the widgets to the
    // dialog, which deletes them.
    QLineEdit* SourceLabel = new QLineEdit;
    QLineEdit* TargetLabel = new QLineEdit;
    QProgressBar* ProgressBar1 = new QProgressBar;
    QPlainTextEdit* Memo = new QPlainTextEdit;
    QWidget* BtnPanel = new QWidget;
    QPushButton* BtnCancel = new QPushButton("닫기");

    // A reference is enough, since the dialog exists only during Execute() of the object it refers
    // to.
    const TJovFTPSendRecv& settings_;
    const TJovFTPSendRecv::Direction direction_;
    const QString localFile_, remoteFile_;
    std::optional<net::Ftp> ftp_;
    const QFile* sent_ = nullptr;
    bool running_ = false, succeeded_ = false;
};

} // namespace

bool TJovFTPSendRecv::Execute(Direction direction, const QString& localFile, const QString& remoteFile)
{
    return TFrmJovFTPSRForm(*this, direction, localFile, remoteFile).exec() == QDialog::Accepted;
}
