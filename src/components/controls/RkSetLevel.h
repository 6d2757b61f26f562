#pragma once
#include <QCheckBox>
#include <QLabel>

// One row of the user-level editor: may the level use the menu, and does the menu ask for a password.
class TRkSetLevel : public QWidget {
    Q_OBJECT
  public:
    explicit TRkSetLevel(QWidget* parent = nullptr);

    QString ML1_CD;
    bool DataChangeCheck = false; // the user clicked a box; the owner clears it

    bool LevelAuth() const { return authority->isChecked(); }
    void SetLevelAuth(bool on) { authority->setChecked(on); }
    bool LevelSecu() const { return security->isChecked(); }
    void SetLevelSecu(bool on) { security->setChecked(on); }
    QString TitleName() const { return title->text(); }
    void SetTitleName(const QString& name) { title->setText(name); }

  private:
    QCheckBox *authority, *security;
    QLabel* title;
};
