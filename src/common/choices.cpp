#include "common/choices.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"

#include <QComboBox>

Choices choicesOf(const QByteArray& sql, const db::Params& params, const QString& first)
{
    const db::Rows rows = readRowsOnce(sql, params, tenant().changes());
    Choices choices;
    choices.reserve(rows.size() + 1);
    if (!first.isEmpty()) choices += Choice{"", first};
    for (int row = 0; row < rows.size(); ++row)
        choices += Choice{rows.text(row, 0), rows.text(row, 1)};
    return choices;
}

QStringList namesMeant(const QString& typed, const Choices& all)
{
    QStringList same, longer;
    for (const auto& [code, name] : all) {
        if (name.compare(typed, Qt::CaseInsensitive) == 0) same += name;
        if (name.contains(typed, Qt::CaseInsensitive)) longer += name;
    }
    return same.isEmpty() ? longer : same;
}

Choices brandChoices(const QString& first, bool allBrands)
{
    if (IsStoreLogin())
        return choicesOf(R"(select b.brand_idx, b.brand_nm
            from directory.ecm_store_info s join directory.ecm_brand b on b.brand_idx = s.brand_idx
            where s.store_idx = :store)",
                         {{"store", GetStoreIdx()}});
    return choicesOf(R"(select b.brand_idx, b.brand_nm
        from directory.ecm_brand b left join directory.erp_user u on u.us_idx = :user
        where b.franchise_idx = :franchise
          and (:all or case u.us_ctrl_store_type
              when '2' then exists (select from erp_user_brand_mng m
                  where m.us_idx = u.us_idx and m.manager_check = 1 and m.brand_idx = b.brand_idx)
              when '3' then exists (select from erp_user_store_mng m
                  join directory.ecm_store_info s on s.store_idx = m.store_idx
                  where m.us_idx = u.us_idx and m.manager_check = 1 and s.brand_idx = b.brand_idx)
              else true end)
        order by b.brand_nm)",
                     {{"all", allBrands || !IsBrandSelectByUser()}}, first);
}

Choices groupBrandChoices(const QString& franchise, bool withOwn, const QString& first)
{
    return choicesOf(R"(select brand_idx, brand_nm from (
            select 1 as part, f.franchise_idx, f.franchise_nm, b.brand_idx, b.brand_nm
            from directory.ecm_franchise f join directory.ecm_brand b on b.franchise_idx = f.franchise_idx
            where f.franchise_idx = :own and :with_own
            union all
            select 2, g.franchise_idx, g.franchise_nm, b.brand_idx, b.brand_nm
            from ecm_franchise_group g
            join ecm_brand_group b on b.master_franchise_idx = g.master_franchise_idx
                                  and b.franchise_idx = g.franchise_idx
            where g.master_franchise_idx = :own and g.is_use = 'Y') brands
        where (franchise_idx = :franchise or :franchise is null)
        order by part, franchise_nm, brand_nm)",
                     {{"own", GetFranchiseIdx()}, {"with_own", withOwn}, {"franchise", franchise}}, first);
}

Choices centerChoices(const QString& first, bool allCenters, const QString& member)
{
    return choicesOf(
        R"(select center_code, center_name from ecm_controlcenter_all
        where franchise_idx = coalesce(:member, :franchise) and (center_code = :center or :center is null)
        order by center_name)",
        {{"member", member}, {"center", IsCenterLogin() && !allCenters ? GetCenterCode() : QString()}},
        first);
}

Choices deliveryCourseChoices(const QString& first, const QString& member)
{
    return choicesOf(R"(select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse_all
        where franchise_idx = coalesce(:member, :franchise) order by baesongcourse_name, baesongcourse_code)",
                     {{"member", member}}, first);
}

Choices zoneChoices(ZoneType type, const QString& member)
{
    return choicesOf(R"(select zone_code, zone_name from ecm_zone_all
        where franchise_idx = coalesce(:member, :franchise) and zone_type = :type order by zone_name)",
                     {{"member", member}, {"type", int(type)}});
}

Choices userChoices(const QString& first)
{
    const Choices users = choicesOf(R"(select us_idx, us_name from directory.erp_user
        where franchise_idx = :franchise and us_fran_or_store in ('1', '3') order by us_name)",
                                    {}, first);
    return users.size() > (first.isEmpty() ? 0 : 1) ? users : Choices();
}

Choices purchaseCompanyChoices()
{
    return choicesOf(R"(select purchase_code, purchase_name from ecm_purchasecompany
        where franchise_idx = :franchise order by purchase_name)");
}

Choices clientCompanyChoices(const QString& store, const QString& first, bool withUndefined)
{
    Choices companies = choicesOf(R"(select com_in_cd, com_in_name from erp_company_input
        where store_idx = :store order by com_in_name)",
                                  {{"store", store}}, first);
    if (withUndefined) companies += Choice{"NOT_DEFINE", "미지정 매입처"};
    return companies;
}

Choices materialClassChoices(int level, const QString& above)
{
    const QString number = QString::number(level), prefix = "jaje_l" + number;
    return choicesOf(R"(select distinct :code, :name from :classes
        where franchise_idx = :franchise and (:parent = :above or :all) order by :name, :code)",
                     {{"code", db::Name(prefix + "_cd")},
                      {"name", db::Name(prefix + "_nm")},
                      {"classes", db::Name("ecm_jaje_pi_" + number)},
                      {"parent", db::Name(level == 1 ? "brand_idx" : QString("jaje_l%1_cd").arg(level - 1))},
                      {"above", above},
                      {"all", level == 1 && above.isEmpty()}});
}

Choices goodsClassChoices(int level, const QString& owner, const QString& above)
{
    const QString number = QString::number(level), prefix = "prod_l" + number;
    return choicesOf(R"(select :code, :name from :classes
        where store_idx = :owner and :parent = :above order by seq, :code)",
                     {{"code", db::Name(prefix + "_cd")},
                      {"name", db::Name(prefix + "_nm")},
                      {"classes", db::Name("pi_" + number)},
                      {"parent", db::Name(level == 1 ? "store_idx" : QString("prod_l%1_cd").arg(level - 1))},
                      {"owner", owner},
                      {"above", level == 1 ? owner : above}});
}

Choices posChoices(const QString& store)
{
    return choicesOf("select pos_no, pos_nm from ss_master where store_idx = :store order by pos_nm",
                     {{"store", store}});
}

Choices bankChoices()
{
    return choicesOf(R"(select option_cd, option_nm from local_option_list
        where option_type = 'VIRTUALACCOUNT' order by option_seq)",
                     {}, "선택하세요");
}

Choices systemChoices(SystemList list)
{
    const QString column = list == SystemList::Units      ? "pimaster_unit_gb"
                           : list == SystemList::TaxKinds ? "pimaster_tax_sw"
                                                          : "pimaster_prodgb";
    return choicesOf(R"(select :code, :name from directory.system_option_list
        where :name is not null order by :seq)",
                     {{"code", db::Name(column + "_cd")},
                      {"name", db::Name(column + "_name")},
                      {"seq", db::Name(column + "_seq")}});
}

Choices smsYearChoices()
{
    return choicesOf(
        "select year_list, year_list from directory.view_sms_table_year_list order by year_list desc");
}

Choices yearChoices(int from, bool newestFirst)
{
    Choices years;
    const int last = GetServerDate().date().year();
    for (int year = from; year <= last; ++year) {
        const QString text = QString::number(year);
        years.insert(newestFirst ? 0 : years.size(), Choice{text, text});
    }
    return years;
}

int FillCombo(QComboBox* combo, const Choices& choices, const QString& selected)
{
    const QSignalBlocker quiet(combo);
    combo->clear();
    for (const Choice& choice : choices)
        combo->addItem(choice.text, choice.code);
    const int index = combo->findData(selected);
    combo->setCurrentIndex(qMax(0, index));
    return index;
}
