#include "app/update_windows.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/folders.h"
#include "platform/ui/button.h"
#include "platform/ui/icons.h"
#include "platform/ui/window_size.h"
#include "screen/forms/form.h"

#include <QElapsedTimer>
#include <QEvent>
#include <QFormLayout>
#include <QLabel>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QStackedWidget>
#include <QTabWidget>

void ShowUpgradeInfoBox(QWidget* owner, const QString& version, const QString& title, const QString& note)
{
    FormDialog box("TfmUpgradeInfoBox", "업데이트 정보",
                   {Field("running", "EditOldVersion", "현재 버젼", 16).initially(GetAppVersion()),
                    Field("version", "EditNewVersion", "변경 버젼", 16).initially(version),
                    Field("title", "EditTitle", "제         목").initially(title),
                    Field("note", "EditNote", "내         용", Field::Memo).lines(10).initially(note)},
                   {}, owner);
    box.add(new QLabel("최신 버젼으로 업데이트를 할 수 있습니다.\n"
                       "프로그램 하단의 [업데이트체크]를 클릭하시거나\n"
                       "프로그램 종료 또는 시작하시거나 재 로그인을 해주시기 바랍니다."));
    box.setViewOnly();
    box.setButtons({.close = "확인"});
    box.exec();
}

namespace {

QString newestReleaseNote()
{
    try {
        const db::Rows rows = readRowsToShow(R"(
            select upgrade_version, upgrade_title, upgrade_note from directory.ess_upgrade
            where upgrade_type = '2' order by upgrade_create_date desc nulls last limit 1)");
        if (!rows.isEmpty())
            return QString("Version : %1\n\n제목 : %2\n\n내용 : %3")
                .arg(rows.text(0, 0), rows.text(0, 1), rows.text(0, 2));
    } catch (const db::Error& error) {
        qWarning("release note: %s", error.what());
    }
    return "일부 개선사항이 적용되었습니다.";
}

template<class Widget>
Widget* named(const char* name)
{
    auto* widget = new Widget;
    widget->setObjectName(name);
    return widget;
}

// It is left by the update, once that has failed, or by a double click on its picture.
class TfmUpgrade : public QDialog {
  public:
    TfmUpgrade(QWidget* owner, const QList<Download>& files)
        : QDialog(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint), files_(files)
    {
        setObjectName("TfmUpgrade");
        setWindowTitle("DarevODU UPDATE");
        auto* picture = named<QLabel>("Image1");
        picture->setPixmap(ui::icon("refresh").pixmap(32));
        picture->installEventFilter(this);
        message_->setText("업데이트가 있습니다.");
        message_->setStyleSheet("font-weight: bold");
        pages_->addWidget(informationPage());
        pages_->addWidget(progressPage());
        close_->hide();

        auto* head = new QHBoxLayout;
        head->addWidget(picture);
        head->addWidget(message_, 1);
        auto* rows = new QVBoxLayout(this);
        rows->addLayout(head);
        rows->addWidget(pages_, 1);
        rows->addWidget(start_, 0, Qt::AlignRight);
        rows->addWidget(close_, 0, Qt::AlignRight);
        ui::sizeWindow(*this, {480, 380});
    }

    void reject() override
    {
        if (!close_->isHidden()) QDialog::reject();
    }
    bool eventFilter(QObject* object, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonDblClick) done(Rejected);
        return QDialog::eventFilter(object, event);
    }

  private:
    QWidget* informationPage() const
    {
        auto* note = named<QPlainTextEdit>("UpgradeNote");
        note->setReadOnly(true);
        note->setPlainText(newestReleaseNote());
        auto* names = named<QListWidget>("FileList");
        for (const Download& file : files_)
            names->addItem(file.source.section('/', -1));
        auto* tabs = new QTabWidget;
        tabs->addTab(note, "업데이트 내용");
        tabs->addTab(names, "업데이트 파일");
        return tabs;
    }

    QWidget* progressPage() const
    {
        auto* page = new QWidget;
        auto* rows = new QFormLayout(page);
        rows->setContentsMargins({});
        rows->addRow(steps_);
        rows->addRow("경과 시간", elapsed_);
        rows->addRow("남은 시간", remaining_);
        rows->addRow("전송 속도", rate_);
        rows->addRow("파일", fileGauge_);
        rows->addRow("전체", totalGauge_);
        return page;
    }

    void upgrade()
    {
        message_->setText("업데이트 진행중입니다. 잠시만 기다리세요.");
        start_->hide();
        pages_->setCurrentIndex(1);
        layout()->activate();
        TByteLogin::instance().SetLoginState(false);
        time_.start();
        try {
            InstallDownloads(files_, installedFolder(),
                             [this](const DownloadProgress& progress) { showProgress(progress); });
            accept();
        } catch (const net::Error& error) {
            message_->setText("업데이트를 진행 할 수 없습니다.");
            close_->show();
            ShowFailure("업데이트를 진행 할 수 없습니다.\r%1\r관리자에게 문의하세요.", error);
        }
    }

    void showProgress(const DownloadProgress& progress)
    {
        const auto tell = [&](const char* step) {
            steps_->addItem(progress.fileName + step);
            steps_->scrollToBottom();
        };
        if (std::exchange(current_, progress.index) != progress.index) tell("...Loading");
        if (progress.step == DownloadProgress::Loaded) {
            tell("...Download Done");
            loadedBytes_ += progress.total;
        } else if (progress.step == DownloadProgress::Unpacking) {
            tell("...Unzip");
            tell("...Deleting");
        } else if (sincePainted_.isValid() && !sincePainted_.hasExpired(100)) {
            return;
        }
        const double ofFile = progress.total > 0 ? double(progress.done) / double(progress.total) : 0;
        const double ofAll = (progress.index + ofFile) / double(files_.size());
        const double seconds = double(time_.elapsed() + 1) / 1000;
        const qint64 bytes = loadedBytes_ + (progress.step == DownloadProgress::Loading ? progress.done : 0);
        elapsed_->setText(QString("%1초").arg(qRound(seconds)));
        if (ofAll > 0) remaining_->setText(QString("%1초").arg(qRound(seconds / ofAll - seconds)));
        rate_->setText(db::Decimal(qRound(double(bytes) / 1024 / seconds)).toString(0) + " KB/초");
        fileGauge_->setValue(qRound(ofFile * 100));
        totalGauge_->setValue(qRound(ofAll * 100));
        repaint(); // no events run during a download
        sincePainted_.start();
    }

    const QList<Download> files_;
    QLabel *message_ = named<QLabel>("LabelMessage"), *elapsed_ = new QLabel, *remaining_ = new QLabel,
           *rate_ = new QLabel;
    QStackedWidget* pages_ = new QStackedWidget;
    QListWidget* steps_ = named<QListWidget>("ProgressList");
    QProgressBar *fileGauge_ = named<QProgressBar>("FileGauge"),
                 *totalGauge_ = named<QProgressBar>("TotalGauge");
    QPushButton* start_ = ui::makeButton("BtnStart", "업데이트 시작", [this] { upgrade(); });
    QPushButton* close_ = ui::makeButton("BtnClose", "닫기", [this] { reject(); });
    QElapsedTimer time_, sincePainted_;
    int current_ = -1;
    qint64 loadedBytes_ = 0;
};

} // namespace

bool ShowUpgrade(QWidget* owner, const QList<Download>& files)
{
    return TfmUpgrade(owner, files).exec() == QDialog::Accepted;
}
