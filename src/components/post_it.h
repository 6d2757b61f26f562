#pragma once
#include <QPointer>
#include <QWidget>

enum TJovMsgKind { mkError, mkInfo, mkWarning };
enum TJovShowPosition { spLeft, spRight, spRightTop, spRightBottom };

// Short notes that slide in from an edge of the screen, stay for a while and go again. They never take the
// focus; a click sends them away.
class TJovMessagePostIt {
  public:
    TJovMsgKind ShowMsgKind = mkInfo;
    TJovShowPosition ShowPosition = spRightBottom;
    QString MsgTextWarning = "경고", MsgTextInfo = "정보", MsgTextError = "에러";

    int ShowDelayTime() const { return seconds_; }
    void setShowDelayTime(int seconds)
    {
        if (seconds > 0) seconds_ = seconds;
    }

    void PostItShow(const QString& text, TJovMsgKind kind, TJovShowPosition position, int seconds) const;
    void PostItShowDefault(const QString& text) const
    {
        PostItShow(text, ShowMsgKind, ShowPosition, seconds_);
    }

    // The last note is no longer true.
    void takeBack() const { delete shown_; }

  private:
    int seconds_ = 5;
    mutable QPointer<QWidget> shown_;
};
