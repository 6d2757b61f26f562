#include "master/company/U_AdminSetup.h"

#include "common/dm.h"
#include "common/main_menu.h"
#include "common/menu_rules.h"
#include "common/rights.h"
#include "components/controls/RkOptionBox.h"
#include "master/company/words.h"
#include "platform/ui/desktop.h"
#include "platform/ui/window_size.h"

#include <QDialog>
#include <QGridLayout>
#include <QPushButton>
#include <QScrollArea>
#include <QTabBar>
#include <QTabWidget>

using namespace master::company;

namespace {

constexpr auto forget = R"(
    delete from esc_admin
    where esc_store_idx = :owner and esc_fran_or_store = :side and esc_user_idx = :user and esc_menu = any(:items))";
constexpr auto keep = R"(
    insert into esc_admin (esc_store_idx, esc_fran_or_store, esc_user_idx, esc_menu, esc_master_or_sub, esc_use_yn)
    select :owner, :side, :user, item, case item when :group then 'M' else 'S' end, :use
    from unnest(:items::text[]) item)";

// One tick for each item that the user could see. A box knows its item (KeyOptionIdx) and its group
// (KeySetGBCD), which is itself for that of a group.
class RightsDialog : public QDialog {
  public:
    RightsDialog(const QString& user, const QString& store);

  private:
    bool isOffered(const MenuItem& item) const;
    void addItems(const MenuItem& parent, const QString& group, QGridLayout& rows);
    void showStored();
    void store(const TRkOptionBox& box);

    const QString user_, store_;
    const bool isStore_;
    const db::Params whose_;
    QList<TRkOptionBox*> boxes_;
    QHash<const TRkOptionBox*, QString> above_; // the group that it stands in
};

RightsDialog::RightsDialog(const QString& user, const QString& store)
    : QDialog(ui::windowInUse()),
      user_(user),
      store_(store),
      isStore_(!store.isEmpty()),
      whose_{{"owner", isStore_ ? store : GetFranchiseIdx()}, {"side", isStore_ ? "2" : "1"}, {"user", user}}
{
    setObjectName("TfmAdminSetup");
    setWindowTitle("권한 설정");
    auto* tabs = new QTabWidget;
    for (const MenuItem& menu : MainMenu::instance().items()) {
        if (menu.tag > (isStore_ ? 3 : 2)) continue;
        auto* page = new QWidget;
        auto* rows = new QGridLayout(page);
        rows->setVerticalSpacing(2);
        rows->setColumnMinimumWidth(0, 16);
        rows->setColumnStretch(1, 1);
        addItems(menu, {}, *rows);
        if (rows->count() == 0) {
            delete page;
            continue;
        }
        rows->setRowStretch(rows->rowCount(), 1);
        auto* area = new QScrollArea;
        area->setWidgetResizable(true);
        area->setFrameShape(QFrame::NoFrame);
        area->setWidget(page);
        tabs->addTab(area, menu.caption);
    }
    auto* close = new QPushButton("닫기");
    close->setObjectName("BtnClose");
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(tabs, 1);
    rows->addWidget(close, 0, Qt::AlignRight);
    ui::sizeWindow(*this, {std::max(420, tabs->tabBar()->sizeHint().width() + 30), 600});
    connect(close, &QPushButton::clicked, this, &QDialog::accept);
    connect(tabs, &QTabWidget::currentChanged, this, &RightsDialog::showStored);
    showStored();
}

bool RightsDialog::isOffered(const MenuItem& item) const
{
    if (item.isRetired || item.isSeparator() || IsMenuHiddenForFranchise(item.name)) return false;
    if (item.tag == 3) return isStore_;
    const LoginKind own = IsHeadOfficeLogin() ? LoginKind::HeadOffice : LoginKind::Center;
    return (item.tag == 1 || item.tag == 2) && item.allows(isStore_ ? LoginKind::Store : own);
}

void RightsDialog::addItems(const MenuItem& parent, const QString& group, QGridLayout& rows)
{
    for (const MenuItem& item : parent.items) {
        TRkOptionBox* box = nullptr;
        if (isOffered(item) && (item.isGroup() || item.exists())) {
            box = new TRkOptionBox;
            box->setText(item.mask.isEmpty() ? "[ " + item.caption + " ]" : item.caption);
            box->KeyOptionIdx = item.name;
            box->KeySetGBCD = item.isGroup() ? item.name : group;
            connect(box, &TRkOptionBox::clicked, this, [this, box] { store(*box); });
            const int indent = group.isEmpty() ? 0 : 1;
            rows.addWidget(box, rows.rowCount(), indent, 1, 2 - indent);
            boxes_ += box;
            above_[box] = group;
        }
        if (!item.isGroup()) continue;
        addItems(item, box ? item.name : group, rows);
        if (box && boxes_.last() == box) delete boxes_.takeLast(); // nothing in it
    }
}

void RightsDialog::showStored()
{
    if (!IsServerConnected()) return;
    const QStringList withheld = WithheldMenuItems(user_, store_);
    for (TRkOptionBox* box : boxes_) {
        box->SetKeySetCheck(!withheld.contains(box->KeyOptionIdx.toUpper()));
        box->setEnabled(!withheld.contains(above_[box].toUpper()));
    }
}

void RightsDialog::store(const TRkOptionBox& box)
{
    if (!IsServerConnected()) return;
    const bool isGroup = box.KeyOptionIdx == box.KeySetGBCD;
    QStringList items{box.KeyOptionIdx};
    for (const TRkOptionBox* other : boxes_)
        if (isGroup && other != &box && other->KeySetGBCD == box.KeyOptionIdx) items += other->KeyOptionIdx;
    try {
        db::Transaction transaction(tenant());
        tenant().exec(forget, whose_ + db::Params{{"items", items}});
        // What has no row is allowed; only groups keep theirs.
        if (box.KeySetCheck()) items = isGroup ? QStringList{box.KeyOptionIdx} : QStringList();
        tenant().exec(keep, whose_ + db::Params{{"items", items},
                                                {"group", isGroup ? box.KeyOptionIdx : QString()},
                                                {"use", box.KeySetCheck() ? "Y" : "N"}});
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure(workFailed, error);
    }
    showStored();
}

} // namespace

void ShowMenuRights(const QString& user, const QString& store)
{
    RightsDialog(user, store).exec();
}
