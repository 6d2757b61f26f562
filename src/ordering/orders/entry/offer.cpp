#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"
#include "ordering/orders/entry/order_entry.h"

namespace ordering::orders {

// The centre whose materials are offered; "" for all.
static QString centerOf(const Entry& entry)
{
    const bool isByCenter = BaljuCenterOption.is("PART_CENTER");
    QString center;
    if (IsCenterLogin()) {
        if (entry.center.isEmpty())
            center = GetCenterCode();
        else if (!IsAllMaterialsClient() || isByCenter)
            center = entry.center;
    } else if (isByCenter) {
        center = entry.isNew ? entry.heldCenter : entry.center;
    }
    return center.isEmpty() && IsClientB() ? entry.givenCenter : center;
}

void offerMaterials(const Entry& entry, const Offer& offer)
{
    const bool isOrder = entry.isOrder();
    const bool isCalendarKept =
        isOrder && IsStoreLogin() && IsClientEOrTest() && entry.onlyMaterial.isEmpty();
    const QString kind = CheckSlipKindAllowed(entry.orderKind, false) ? entry.orderKind : QString();
    const QString operateGubun =
        LookupFieldValue("select operate_gubun from directory.edm_store_erp where erp_store_idx = :store",
                         {{"store", entry.store}});
    const QString priceColumn = GetPriceColumnOfKind(kind, operateGubun, GetChulgoDangaType(entry.store));

    db::Transaction transaction(tenant());
    tenant().exec(
        R"(
        insert into erp_jaje_master_temp
            (group_temp_idx, franchise_idx, brand_idx, store_idx, jaje_l1_cd, jaje_l1_nm, jaje_l2_cd, jaje_l3_cd,
             jaje_code, jaje_name, standard_type, release_unit, weight_unit, unit_gubun, tax_sw, barcode_no,
             center_code, baesong_idx, chulgodanga_type, release_price, buy_price1, buy_price2,
             unit_qty, jaje_qty, money_sum, tax_sum, total_sum)
        select :group, m.franchise_idx, s.brand_idx, s.store_idx, m.jaje_l1_cd, l.jaje_l1_nm, m.jaje_l2_cd,
               m.jaje_l3_cd, m.jaje_code, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit, u.unit,
               m.tax_sw, m.barcode_no, way.center, way.course, :price_column,
               coalesce(release_price_of(m, :price_column), 0) / case u.unit when 'R' then 1 else m.release_weight end,
               case :kind when 'H' then 0 when 'I' then m.buy_price2 else m.buy_price1 end,
               case :kind when 'H' then 0 when 'I' then m.buy_price1 else m.buy_price2 end,
               0, 0, 0, 0, 0
        from directory.ecm_store_info s
        join directory.ecm_brand b on b.brand_idx = s.brand_idx and b.franchise_idx = :franchise
        join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
        join ecm_jaje_master m on m.franchise_idx = b.franchise_idx
        cross join way_to_store(m, :store, :course_center) way
        cross join lateral (select case when :in_boxes or known_weight(m.release_weight) is null then 'R'
                                        else m.unit_gubun end) u (unit)
        join ecm_jaje_pi_1 l on l.franchise_idx = m.franchise_idx and l.brand_idx = s.brand_idx
                            and l.jaje_l1_cd = m.jaje_l1_cd
        where s.store_idx = :store
          and (m.jaje_use_yn = :in_use or :in_use is null)
          and (way.center = :center or :center is null)
          and (way.course = :course or :course is null)
          and (l.use_yn = 'Y' or not :used_classes)
          and (m.store_account_yn = '1' or not :store_account)
          and not exists (select from ecm_jaje_store x
                          where x.franchise_idx = m.franchise_idx and x.store_idx = s.store_idx
                            and x.jaje_code = m.jaje_code)
          and not (:leaves_out_course
                   and exists (select from ecm_jaje_baesongcourse x
                               where x.franchise_idx = m.franchise_idx and x.baesongcourse_code = e.erp_baesongcourse_idx
                                 and x.baesongcourse_type = 'Y' and x.jaje_code = m.jaje_code))
          and (not :by_group
               or exists (select from erp_storejaje_jaje j
                          join erp_storejaje_store g on g.sj_group_code = j.sj_group_code
                          where j.franchise_idx = m.franchise_idx and j.jaje_code = m.jaje_code and g.store_idx = s.store_idx))
          and (m.jaje_code = :only or :only is null)
          and (not :calendar
               or :calendar_open and m.jaje_code in (select jaje_code from open_material_days(:franchise, :now))
               or :calendar_free and not exists (select from edm_balju_jaje x
                                                 where x.franchise_idx = m.franchise_idx
                                                   and x.jaje_code = m.jaje_code)))",
        {{"group", entry.group},
         {"store", entry.store},
         {"price_column", priceColumn},
         {"kind", kind},
         {"in_use", offer.inUse},
         {"center", centerOf(entry)},
         {"course", !entry.isNew && BaljuJajeBaesongOption.is("PART_BAESONG") ? entry.course : QString()},
         {"course_center", centerOfCourses(entry.givenCenter)},
         {"in_boxes", entry.isByTouch},
         {"used_classes", entry.isByTouch && OffersOnlyClassesInUse()},
         {"by_group", IsStoreGroupOrderFranchise()},
         {"only", entry.onlyMaterial},
         {"store_account", IsCenterOrderFranchiseKey()},
         {"leaves_out_course", isOrder && offer.leavesOutCourse},
         // Materials with a calendar of their own go with new orders only, and only while they can be
         // ordered.
         {"calendar", isCalendarKept},
         {"calendar_open", entry.isNew},
         {"calendar_free", !entry.isNew || !entry.isOutsideWindow},
         {"now", entry.opened}});
    transaction.commit();
}

} // namespace ordering::orders
