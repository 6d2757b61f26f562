#include "master/company/U_UserBrandStoreMng.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "master/company/words.h"
#include "platform/db/table.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/dialog.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/live_grid.h"

#include <QButtonGroup>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

using namespace master::company;

namespace {

enum Type { Unset, AllStores, ByBrand, ByStore };

constexpr auto brands = R"(
    select b.brand_idx as idx, b.brand_nm as nm, b.brand_nm,
           case when exists (select from erp_user_brand_mng m
                             where m.us_idx = :us_idx and m.brand_idx = b.brand_idx and m.manager_check = 1)
                then '선택' end as selected
    from directory.ecm_brand b
    where b.franchise_idx = :franchise and b.brand_idx = any(:own_brands)
    order by b.brand_nm)";
constexpr auto stores = R"(
    select s.store_idx as idx, s.store_nm as nm, b.brand_nm,
           case when exists (select from erp_user_store_mng m
                             where m.us_idx = :us_idx and m.store_idx = s.store_idx and m.manager_check = 1)
                then '선택' end as selected
    from store_scope(:user) s join directory.ecm_brand b using (brand_idx)
    where b.franchise_idx = :franchise and has_plain_text(s.store_nm, :name)
    order by s.store_nm)";

// Brands and stores younger than the user have no row yet.
constexpr auto setTicks = R"(
    merge into :ticks t
    using unnest(:keys::text[]) listed (idx) on t.us_idx = :us_idx and :subject = listed.idx
    when matched then update set manager_check = :value
    when not matched then insert (:key, :subject, us_idx, manager_check)
        values (sql_get_seq('I', :sequence, 5), listed.idx, :us_idx, :value))";

QStringList ownBrands()
{
    QStringList keys;
    for (const Choice& brand : brandChoices())
        keys += brand.code;
    return keys;
}

// Under any other type a limited user could see more than before.
bool liftsOwnLimit(const QString& user, const QString& type)
{
    return user == GetLoginUserIdx() && IsBrandSelectByUser() &&
           !tenant()
                .query(R"(select from directory.erp_user
                          where us_idx = :user and us_ctrl_store_type in ('2', '3') and us_ctrl_store_type <> :type)",
                       {{"user", user}, {"type", type}})
                .isEmpty();
}

class VisibilityDialog : public ui::Dialog {
  public:
    VisibilityDialog(const QString& user, int type);
    void tellEffect() const;
    bool isChanged = false;

  private:
    // Ticks are stored at once, and look as if the limit held already.
    bool hasChanges() const override { return types_.checkedId() != savedType_; }
    void showType();
    void load();
    bool tick(const QStringList& keys, bool on);
    void turn(const db::Row& row);
    void tickAll(bool on);
    void save();

    const QString user_;
    int savedType_ = -1;
    QButtonGroup types_;
    QLineEdit* name_ = new QLineEdit;
    QPushButton *search_, *all_, *none_;
    LiveGrid* grid_ = new LiveGrid;
};

VisibilityDialog::VisibilityDialog(const QString& user, int type) : Dialog(ui::windowInUse()), user_(user)
{
    setObjectName("TfmUserBrandStoreMng");
    setWindowTitle("조회조건 설정");
    using ui::makeButton;

    auto* condition = new QGroupBox("조건");
    condition->setObjectName("SelectType");
    auto* choices = new QHBoxLayout(condition);
    for (const char* caption : {"미지정", "전체매장", "브랜드별", "매장별"}) {
        auto* choice = new QRadioButton(caption);
        const int code = int(types_.buttons().size());
        choice->setObjectName("SelectType" + QString::number(code));
        types_.addButton(choice, code);
        choices->addWidget(choice);
    }
    choices->addStretch();
    choices->addWidget(makeButton("BtnOptionSave", "저장", [this] { save(); }));

    name_->setObjectName("SelectOption");
    search_ = makeButton("BtnSelect", "검색", [this] { load(); });
    all_ = makeButton("BtnSelectAll", "전체선택", [this] { tickAll(true); });
    none_ = makeButton("BtnUnSelectAll", "전체취소", [this] { tickAll(false); });
    grid_->setObjectName("GridList");
    grid_->setKey({"IDX"});
    grid_->setSortable(false);

    auto* list = new QGroupBox("조건 목록");
    auto* bar = new QHBoxLayout;
    bar->addWidget(new QLabel("명칭 검색조건"));
    bar->addWidget(name_, 1);
    bar->addWidget(search_);
    bar->addSpacing(16);
    bar->addWidget(all_);
    bar->addWidget(none_);
    auto* inside = new QVBoxLayout(list);
    inside->addLayout(bar);
    inside->addWidget(grid_, 1);

    auto* rows = new QVBoxLayout(this);
    rows->addWidget(condition);
    rows->addWidget(list, 1);
    rows->addWidget(makeButton("BtnClose", "닫기", [this] { close(); }), 0, Qt::AlignRight);
    ui::sizeWindow(*this, {560, 560});

    connect(name_, &QLineEdit::returnPressed, this, &VisibilityDialog::load);
    connect(grid_, &grid::Grid::doubleClicked, this, &VisibilityDialog::turn);
    connect(&types_, &QButtonGroup::idClicked, this, &VisibilityDialog::showType);
    if (auto* current = types_.button(type)) current->setChecked(true);
    savedType_ = types_.checkedId();
    showType();
}

void VisibilityDialog::showType()
{
    const int type = types_.checkedId();
    name_->setEnabled(type == ByStore);
    search_->setEnabled(type == ByStore);
    all_->setEnabled(type >= ByBrand);
    none_->setEnabled(type >= ByBrand);
    grid::Columns columns{{"NM", "명칭"}, {"SELECTED", "선택여부", grid::Centre}};
    if (type != ByBrand) columns.prepend({"BRAND_NM", "브랜드명"});
    columns[columns.size() - 2].stretching();
    grid_->clear();
    grid_->setColumns(columns);
    name_->clear();
    load();
}

void VisibilityDialog::load()
{
    const int type = types_.checkedId();
    if (type < ByBrand || !IsServerConnected()) return grid_->clear();
    db::Params params{{"us_idx", user_}};
    if (type == ByStore)
        params += {{"name", name_->text().trimmed()}};
    else
        params += {"own_brands", ownBrands()};
    grid_->load(type == ByBrand ? brands : stores, params);
    name_->clear(); // it serves one search
}

bool VisibilityDialog::tick(const QStringList& keys, bool on)
{
    const bool isBrand = types_.checkedId() == ByBrand;
    const bool isWritten = inTransaction(workFailed, [&] {
        tenant().exec(setTicks, {{"ticks", db::Name(isBrand ? "erp_user_brand_mng" : "erp_user_store_mng")},
                                 {"key", db::Name(isBrand ? "ubm_idx" : "usm_idx")},
                                 {"subject", db::Name(isBrand ? "brand_idx" : "store_idx")},
                                 {"sequence", isBrand ? "USERBRANDMNG" : "USERSTOREMNG"},
                                 {"us_idx", user_},
                                 {"keys", keys},
                                 {"value", int(on)}});
    });
    isChanged = isChanged || isWritten;
    return isWritten;
}

void VisibilityDialog::turn(const db::Row& row)
{
    const QString key = row.text("idx");
    if (!tick({key}, row.text("selected").isEmpty())) return;
    load();
    grid_->goTo({{"IDX", key}});
}

void VisibilityDialog::tickAll(bool on)
{
    QStringList keys;
    for (const db::Row& row : grid_->model().rows())
        keys += row.text("idx");
    if (tick(keys, on)) grid_->refresh();
}

void VisibilityDialog::save()
{
    const QString type = QString::number(types_.checkedId());
    const bool isWritten = inTransaction(workFailed, [&] {
        if (liftsOwnLimit(user_, type)) throw Refusal("권한이 없습니다.");
        if (db::updateRows(tenant(), {"directory", "erp_user"}, {{"us_idx", user_}},
                           {{"us_ctrl_store_type", type}, {"us_update_date", GetServerDate()}}) == 0)
            throw db::Error("the user is gone");
    });
    if (!isWritten) return;
    isChanged = true;
    savedType_ = type.toInt();
}

// The list of users names the limit, whether or not it leaves them what it should.
void VisibilityDialog::tellEffect() const
{
    if (savedType_ < ByBrand) return;
    if (ExecScalarInt("select count(*) from store_scope(:limited, always_limited => true)",
                      {{"limited", user_}}) == 0)
        ShowMsg("이 조건으로 조회되는 매장이 없습니다.\r'조회조건 설정'에서 선택해주십시오.");
    else if (!IsBrandSelectByUser())
        ShowMsg("이 조건은 대부분의 화면에 적용되지 않습니다.\r"
                "적용하려면 '환경 설정 관리'에서 매장 / 브랜드 구분을 "
                "'지정 매장/브랜드 구분방식'으로 선택해주십시오.");
}

} // namespace

bool ShowUserVisibility(const QString& user, int type)
{
    VisibilityDialog dialog(user, type);
    dialog.exec();
    if (dialog.isChanged) dialog.tellEffect();
    return dialog.isChanged;
}
