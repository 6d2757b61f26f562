#pragma once
#include <QElapsedTimer>
#include <QWidget>

// The moving picture in the middle of a window that is busy.
class TfmLoading : public QWidget {
  public:
    explicit TfmLoading(QWidget* window);
    // Paints the picture that belongs to this moment, at once: nobody serves the window's events meanwhile.
    void advance();

  protected:
    void paintEvent(QPaintEvent* event) override;

  private:
    QElapsedTimer age_;
    int frame_ = -1;
};

namespace ui {

// From now on the busy picture moves while a statement runs for longer than a moment, and the windows are
// painted again and again. No other code runs
// meanwhile, so that nothing can start a second statement; what the user clicked or typed is dropped.
// It lasts as long as the object returned, which belongs to the application.
QObject* showBusyWhileWaiting();
// Not so for the statements that follow now, up to the next command: their user types on without looking, and
// all of it arrives afterwards.
void keepInput(bool keeps = true);

} // namespace ui
