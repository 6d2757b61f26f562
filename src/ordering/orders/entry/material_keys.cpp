#include "ordering/orders/entry/material_keys.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"
#include "components/controls/key_pages.h"
#include "screen/values.h"

#include <QVBoxLayout>

namespace ordering::orders {

enum { Large, Middle, Small, Materials };
static constexpr int materialRows = 7;

// A material without a middle or small class stands under each.
static constexpr const char* keysOf[]{
    R"(select jaje_l1_cd as code, jaje_l1_nm as name from ecm_jaje_pi_1
       where (franchise_idx, brand_idx, jaje_l1_cd)
             in (select franchise_idx, brand_idx, jaje_l1_cd from erp_jaje_master_temp where group_temp_idx = :group)
       order by seq, code)",
    R"(select jaje_l2_cd as code, jaje_l2_nm as name from ecm_jaje_pi_2
       where jaje_l1_cd = :large and (use_yn = 'Y' or not :in_use)
         and (franchise_idx, jaje_l1_cd, jaje_l2_cd)
             in (select franchise_idx, jaje_l1_cd, jaje_l2_cd from erp_jaje_master_temp where group_temp_idx = :group)
       order by name)",
    R"(select jaje_l3_cd as code, jaje_l3_nm as name from ecm_jaje_pi_3
       where jaje_l2_cd = :middle and (use_yn = 'Y' or not :in_use)
         and (franchise_idx, jaje_l2_cd, jaje_l3_cd)
             in (select franchise_idx, jaje_l2_cd, jaje_l3_cd from erp_jaje_master_temp where group_temp_idx = :group)
       order by name)",
    R"(select jaje_code as code, jaje_name as name, release_unit,
              with_tax(release_price, :with_tax and tax_sw = '0') as price
       from erp_jaje_master_temp
       where group_temp_idx = :group and jaje_l1_cd = :large
         and coalesce(jaje_l2_cd, 'BLANK') in (:middle, 'BLANK') and coalesce(jaje_l3_cd, 'BLANK') in (:small, 'BLANK')
       order by case when :by_code then jaje_code end, name)"};

MaterialKeys::MaterialKeys(const QString& group)
    : group_(group),
      levels_{new KeyPages({"BtnLargeMenu", "BtnLargeLeft", "BtnLargeRight", 4, 2, true}),
              new KeyPages({"BtnMiddleMenu", "BtnMiddleLeft", "BtnMiddleRIght", 4, 1, true}),
              new KeyPages({"BtnSmallMenu", "BtnSmallLeft", "BtnSmallRight", 4, 1, true}),
              new KeyPages({"BtnGoodsMenu", "BtnGoodsLeft", "BtnGoodsRight", 4, materialRows})}
{
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    const char* names[]{"LargePanel", "MiddlePanel", "SmallPanel", "GoodsPanel"};
    for (int level = Large; level <= Materials; ++level) {
        levels_[level]->setObjectName(names[level]);
        rows->addWidget(levels_[level], level == Materials);
        connect(levels_[level], &KeyPages::choiceChanged, this, [=, this] { showFrom(level + 1); });
    }
    connect(levels_[Materials], &KeyPages::pressed, this,
            [this](int index) { emit touched(levels_[Materials]->keys()[index].code); });
    for (const int level : {Middle, Small})
        levels_[level]->hide();
}

void MaterialKeys::restart()
{
    showFrom(Large);
}

void MaterialKeys::showFrom(int first)
{
    try {
        for (int level = first; level <= Materials; ++level)
            showLevel(level);
    } catch (const db::Error& error) {
        levels_[Materials]->setKeys({});
        ShowFailure("Open 실패:%1", error);
    }
}

void MaterialKeys::showLevel(int level)
{
    const db::Params given{{"group", group_},
                           {"large", levels_[Large]->chosenCode()},
                           {"middle", levels_[Middle]->chosenCode()},
                           {"small", levels_[Small]->chosenCode()},
                           {"in_use", OffersOnlyClassesInUse()},
                           {"by_code", GoodsSortOption.is("CODE_SORT")},
                           {"with_tax", !IsStoreLogin() || !TaxIncludeOption.is("TAX_NOT_INCLUDE")}};
    const bool showsPrices = IsMoneyShown(MoneyOf::StoreLines);
    static const QColor colours[]{"#d6e4f2", "#e2ecdc", "#f5ecd7", {}};
    QList<KeyPages::Key> keys;
    for (const db::Row& row :
         tenant().query(keysOf[level], collectValues(keysOf[level], {valuesOf(given)}))) {
        keys += {.code = row.text("code"), .text = row.text("name"), .colour = colours[level]};
        if (level != Materials) continue;
        keys.last().second = row.text("release_unit");
        if (showsPrices) keys.last().amount = grid::Money.text(row.text("price"));
    }
    // The rows of the lower classes take their room from the materials.
    if (level == Materials)
        levels_[level]->setRows(materialRows - !levels_[Middle]->isHidden() - !levels_[Small]->isHidden());
    else if (level != Large)
        levels_[level]->setHidden(keys.isEmpty());
    levels_[level]->setKeys(keys);
}

} // namespace ordering::orders
