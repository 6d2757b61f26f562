#include "subjects/store_group_picker.h"

#include "common/dm.h"
#include "common/lists.h"
#include "common/lookups.h"
#include "platform/grid/grid.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/stored.h"
#include "subjects/store_pickers.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QHeaderView>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

static const QString noStores = "선택한 매장이 없습니다.";

static db::Rows readGroups()
{
    return readRowsToShow(R"(
        select g.*, u.us_name,
               case g.group_type when 'A' then '전체매장' when 'B' then '브랜드별' when 'S' then '매장별' end as group_type_text
        from erp_store_group g join directory.erp_user u on u.us_idx = g.create_user
        where g.franchise_idx = :franchise
        order by g.group_name)");
}

QString ShowStoreGroupPicker(const QString& list)
{
    QDialog dialog(ui::windowInUse());
    dialog.setObjectName("TfmStoreGroupSelect");
    dialog.setWindowTitle("매장 그룹 선택");
    auto* options = new QGroupBox("매장 그룹에서 항목을 선택 또는 직접 매장을 선택해 매장을 선택하십시오.");
    auto* byGroup = new QRadioButton("매장 그룹 선택");
    auto* byStore = new QRadioButton("직접 매장 선택");
    auto* stores = new QPushButton("직접 매장 선택");
    auto* groups = new grid::Grid;
    options->setObjectName("OptionSelect");
    byGroup->setObjectName("OptionSelect0");
    byStore->setObjectName("OptionSelect1");
    stores->setObjectName("BtnStoreSelect");
    stores->setAutoDefault(false);
    groups->setObjectName("StoreGroupDBGrid");
    groups->setColumns({{"GROUP_TYPE_TEXT", "구분형태", grid::Centre},
                        {"GROUP_NAME", "그룹명칭"},
                        {"US_NAME", "등록자", grid::Centre},
                        {"REGISTER_DATE", "등록날짜", grid::Day},
                        {"GROUP_NOTE", "설명"}});
    groups->table().horizontalHeader()->setStretchLastSection(true);
    groups->setRows(readGroups());
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("bsSkinButton1");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("bsSkinButton2");

    auto* choice = new QHBoxLayout(options);
    choice->addWidget(byGroup);
    choice->addWidget(byStore);
    choice->addWidget(stores);
    choice->addStretch();
    auto* rows = new QVBoxLayout(&dialog);
    rows->addWidget(options);
    rows->addWidget(groups, 1);
    rows->addWidget(buttons);
    ui::sizeWindow(dialog, {680, 420});

    QObject::connect(byGroup, &QRadioButton::toggled, groups, &QWidget::setEnabled);
    QObject::connect(byStore, &QRadioButton::toggled, stores, &QWidget::setEnabled);
    stores->setEnabled(false);
    byGroup->setChecked(true);

    QString chosen;
    const auto accept = [&] {
        if (byGroup->isChecked()) {
            if (const auto group = groups->currentRow())
                chosen = group->text("esg_idx");
            else
                ShowMsg("선태한 매장 그룹이 존재하지 않습니다.");
        } else {
            const int ticked = ExecScalarInt(
                "select count(*) from erp_store_list_temp where temp_idx = :list and check_value = 1",
                {{"list", list}});
            if (ticked > 0) chosen = "DIRECT_SELECTED";
            if (ticked == 0) ShowMsg(noStores);
        }
        if (!chosen.isEmpty()) dialog.accept();
    };
    QObject::connect(stores, &QPushButton::clicked, &dialog, [&] { ShowStoreMultiSelect(list); });
    QObject::connect(groups, &grid::Grid::activated, &dialog, accept);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    dialog.exec();
    return chosen;
}

bool deliverToStores(Delivery kind, const QString& item, const std::function<QString(const QString&)>& choose)
{
    const QString failed = "작업에 실패하였습니다.";
    const WorkList stores(NewStoreTempIdx(), ClearStoreTempList);
    if (!stores || !FillStoreTempList(stores.key())) {
        ShowMsg(failed);
        return false;
    }
    const QString group = choose(stores.key());
    return !group.isEmpty() && inTransaction(failed, [&] {
        const db::Params to{{"list", stores.key()}, {"group", group}};
        if (tenant().query("select addressed_stores(:list, :group, :user)", to).isEmpty())
            throw Refusal(noStores);
        tenant().exec("call store_select_gen(:list, :group, :kind, :item, :user)",
                      to + db::Params{{"kind", int(kind)}, {"item", item}});
    });
}
