#pragma once
#include <QObject>

struct Download;

// Keeps the program up to date: through the external updater where the update server answers, else by itself.
class ProgramUpdate : public QObject {
    Q_OBJECT
  public:
    explicit ProgramUpdate(QWidget* window);

    // Milliseconds that the user waits for the servers' answers.
    static inline int patienceAtLogin = 2000, patienceByHand = 10'000;

    bool UpdateRestartPending = false; // the program is on its way out, and asks nothing any more
    bool UpdateInfoPending = true;     // a new release may still be announced

    // True when the updater was started or the update window shown, which logs the user out.
    bool CheckUpdateAtLogin();
    void CheckUpdateManually(); // the update window logs the user out
    // Of the release that the directory names.
    void announce(const QString& version, const QString& title, const QString& note);

  signals:
    void stateChanged(const QString& text, bool isAlert);
    void leaving(); // another program has taken over

  private:
    bool startUpdater();
    bool upgradeItself(const QList<Download>& files);
    void leave();

    QWidget* window_;
};

inline constexpr auto updateCheckCaption = "업데이트 체크";

// 1: the version file at that address names a newer version, 0: it doesn't, -1: it could not be read in time.
int CheckUpdateNeeded(const QString& address, int milliseconds);

// Keeps the login for the next start, which uses it once.
void KeepLoginForRestart(const QString& id, const QString& password);
QStringList TakeLoginAfterRestart(); // ID and password, or two empty texts
