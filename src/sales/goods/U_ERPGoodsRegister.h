#pragma once
#include "screen/reports/report.h"

// Head office's own classes of a brand's goods, and which goods belong to them. Levels count from 0 here:
// they are the first three lists.
class TfmERPGoodsRegister : public ReportScreen {
    Q_OBJECT
  public:
    static constexpr int levels = 3, goodsList = 3, assignedList = 4;
    static QString levelName(int level) { return QStringList{"대분류", "중분류", "소분류"}[level]; }
    static QByteArray codeField(int level) { return "prod_l" + QByteArray::number(level + 1) + "_cd"; }
    static QByteArray nameField(int level) { return "prod_l" + QByteArray::number(level + 1) + "_nm"; }

    TfmERPGoodsRegister();

    QString currentCode(int level); // "" in an empty list
    void showClass(int level,
                   const QString& code); // reads the list again; without such a class the last is current
    void editClasses(int level, bool isNew);
    void renamed(int level); // the current class, by this user: as the target it goes by its new name
    void deleteClass(int level);
    void moveClass(int level, bool up);

    void searchGoods();
    void chooseTarget(int depth); // the current classes of so many levels; 0: none
    void assign(Rows rows);

  private:
    db::Params keyOf(int level);
    bool holdsClass(int level, const QString& code, const QString& name); // in a transaction
    bool holdsTarget();
};

// The dialog in which classes are entered or renamed. It shows the lists of the screen.
void ShowERPGoodsRegisterGroup(TfmERPGoodsRegister& screen, int level, bool isNew);
