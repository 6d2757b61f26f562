#pragma once
#include <QPushButton>

// An on-screen number pad. It types nothing itself and never takes the focus: its owner hears of every key.
class TRkKeyPad : public QWidget {
    Q_OBJECT
  public:
    enum TbtnExtTypes { btnBackSpace, btnClear };

    explicit TRkKeyPad(QWidget* parent = nullptr);

    // What the two keys beside the 0 do.
    void SetButtonAttr1(TbtnExtTypes type) { setCommand(first, type); }
    void SetButtonAttr2(TbtnExtTypes type) { setCommand(second, type); }

  signals:
    // A digit comes as its character, the other keys as the command "BACKSPACE" or "CLEAR".
    void OnButtonClick(QChar CharData, bool IsControl, const QString& Command);

  private:
    void setCommand(QPushButton* key, TbtnExtTypes type);

    QPushButton *first, *second;
};
