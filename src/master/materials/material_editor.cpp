#include "master/materials/material_editor.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "master/materials/chosen.h"
#include "master/materials/material_dialogs.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"

namespace master::materials {

bool hasChangeLog()
{
    return !LookupFieldValue("select to_regclass('elg_ecm_jaje_master')").isEmpty();
}

QString releasePriceName(int number, const QString& usual)
{
    static const QHash<int, QString> names{{1, "촐고(가맹)"},
                                           {2, "촐고(직영)"},
                                           {6, "촐고(증정)"},
                                           {7, "촐고(가맹할인)"},
                                           {8, "촐고(직영할인)"}};
    return HasNamedReleasePrices() && names.contains(number) ? names[number] : usual.arg(number);
}

// -- What is offered

static Field::Offer offer(const char* statement, const QString& first = {})
{
    return [=](const Form& form) { return form.choicesOf(statement, first); };
}

// A material keeps its large class when that is stopped.
static constexpr auto largeClasses = R"(
    select distinct jaje_l1_cd, jaje_l1_nm from ecm_jaje_pi_1
    where franchise_idx = :franchise
      and (use_yn = 'Y' or jaje_l1_cd = (select jaje_l1_cd from ecm_jaje_master
                                         where franchise_idx = :franchise and jaje_code = :jaje_code))
    order by 2)";
static constexpr auto middleClasses = R"(
    select jaje_l2_cd, jaje_l2_nm from ecm_jaje_pi_2
    where franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd and use_yn = 'Y' order by 2)";
static constexpr auto smallClasses = R"(
    select jaje_l3_cd, jaje_l3_nm from ecm_jaje_pi_3
    where franchise_idx = :franchise and jaje_l2_cd = :jaje_l2_cd and use_yn = 'Y' order by 2)";
static constexpr auto brandsOfClass = R"(
    select brand_idx, brand_nm from ecm_jaje_pi_1 c join directory.ecm_brand using (brand_idx)
    where c.franchise_idx = :franchise and jaje_l1_cd = :jaje_l1_cd order by 2)";
static constexpr auto subCenters = R"(
    select sub_center_code, sub_center_name from ecm_sub_controlcenter
    where franchise_idx = :franchise and center_code = :center_code and sub_center_use_yn in ('Y', 'N') order by 1)";
static constexpr auto groups = R"(
    select sj_group_code, sj_group_name from erp_storejaje_group where franchise_idx = :franchise order by 2)";

// Without a course a material goes on that of the store.
static Choices courses(const Form&)
{
    Choices choices{{}};
    for (const db::Row& row : readRowsToShow(R"(
            select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse
            where franchise_idx = :franchise and baesongcourse_use_yn = 'Y' and (center_code is null or not :by_center)
            order by 1)",
                                             {{"by_center", IsClientB()}}))
        choices += {row.text("baesongcourse_code"), row.text("baesongcourse_name")};
    return choices;
}

static QList<Field> supplierFields()
{
    QList<Field> fields = fieldsOf(Chosen{
        .column = "suppliers",
        .object = "CbPurchase",
        .button = "BtnPurchase",
        .label = "매입처",
        .none = "선택버튼 클릭",
        .names = R"(select purchase_code, purchase_name from ecm_purchasecompany,
                                array_position(string_to_array(:suppliers, ','), purchase_code) place
                    where franchise_idx = :franchise and place is not null order by place)",
        .offer = purchaseCompanyChoices,
        .dialog = "TfmFranchiseMaterialPurchase",
        .title = "매입처 선택",
        .hint = "* %1할 매입처를 더블클릭 하세요.",
        .nothing = "적용할 매입처가 없습니다.",
    });
    fields.last().beside();
    return fields;
}

// -- Buttons

static void proposeBarcode(Form& form)
{
    const db::Rows found = readRowsToShow(R"(
        select max(barcode_no collate "C") !~ '^\d+$' as has_letters,
               to_char(coalesce(nullif(max(substring(barcode_no from '^\d+$')::numeric), 0) + 1, 1000000000000),
                       'FM99999990000000000000') as next
        from ecm_jaje_master where franchise_idx = :franchise)");
    if (found.isEmpty()) return;
    if (found.first().flag("has_letters"))
        ShowMsg("기존 바코드에 문자가 포함되어 있어 자동생성이 불가능 합니다.");
    else
        form.setValue("barcode_no", found.first().text("next"));
}

static void checkManagementCode(Form& form)
{
    const QString code = form.value("new_code");
    if (code.isEmpty())
        ShowMsg("관리코드를 확인해주십시오.");
    else if (const Check isFree = unique("new_code", {}, {.anyCase = true}); form.check({isFree}))
        ShowMsg("사용 가능한 관리코드 입니다.");
    else if (agrees("중복되는 관리코드가 있습니다.\r확인하시겠습니까?"))
        ShowNewCodeDuplicates(&form, code.toUpper());
    form.focus("new_code");
}

// -- Fields

static Field number(const QByteArray& column, const QByteArray& object, const QString& label)
{
    return Field(column, object, label, Field::Number).upTo(9).initially("0");
}

static QList<Field> shelfLife(const QByteArray& n)
{
    const Choices units{{"0", "시"}, {"1", "일"}, {"2", "월"}, {"3", "년"}};
    return {number("life" + n, "EditExpiryDay" + n, "유효기간" + QString(n)).upTo(4).apart().beside(),
            Field("life_unit" + n, "CbExpiryDay" + n, {}, units).apart().beside()};
}

static QList<Field> basics()
{
    QList<Field> fields{
        Field("jaje_l1_cd", "CbL1cd", "분류").offering(offer(largeClasses, "대분류")).group({}),
        Field("jaje_l2_cd", "CbL2cd", QString()).after("jaje_l1_cd", offer(middleClasses, "중분류")).beside(),
        Field("jaje_l3_cd", "CbL3cd", QString()).after("jaje_l2_cd", offer(smallClasses, "소분류")).beside(),
        Field("class_brand", "CbBrand", "적용될브랜드")
            .after("jaje_l1_cd", offer(brandsOfClass))
            .apart()
            .listing()
            .beside(),
        Field("jaje_name", "EditJajeName", "자재명", 120),
    };
    fields += supplierFields();
    fields += {
        Field("center_code", "CbCenter", "출고센터")
            .offering([](const Form&) { return centersByCode(); })
            .group({}),
        HasSubCenters() ? Field("jaje_acronym", "CbSubCenter", "센터구분")
                              .after("center_code", offer(subCenters, "선택"))
                              .beside()
                        : Field("jaje_acronym", "EditAcronym", "약칭", 100).beside(),
        Field("course_code", "CbCourseCode", "배송코스").offering(courses).beside(),
        Field("tax_sw", "CbTax", "과세구분", taxKinds).initially("0").beside(),
        // Initially in use: the last one may have been stopped for this one.
        Field("jaje_use_yn", "CbJajeUse", "사용여부", usedOrNot).initially("0").beside(),
        Field("standard_type", "EditStandType", "규격", 40),
        Field("purchase_unit", "EditPurchaseUnit", "구매단위", 40).beside(),
        Field("release_unit", "EditReleaseUnit", "출고단위", 40).beside(),
        number("box_qty", "EditBoxQty", "박스수량").initially("1").beside(),
        number("release_weight", "EditReleaseWeight", "출고중량").upTo(6).decimals(3).initially("1").beside(),
        Field("jaje_origin", "EditOrigin", "원산지", 120),
        Field("jaje_area", "EditArea", "생산지", 120).beside(),
        Field("weight_unit", "EditWeightUnit", "중량단위", 40).beside(),
    };
    return fields + shelfLife("1") + shelfLife("2");
}

static QList<Field> prices()
{
    const auto isLocked = [](const Form&) { return LocksMaterialsAndPrices(); };
    QList<Field> fields{
        number("buy_price1", "EditBuyPrice1", "구매단가01").decimals(2).closedWhen(isLocked).group("단가"),
        number("buy_price2", "EditBuyPrice2", HasNamedReleasePrices() ? "할인단가02" : "구매단가02")
            .decimals(2)
            .beside(),
        number("store_price", "EditStorePrice", "매장단가").beside(),
        number("branch_price", "EditBranchPrice", "지사단가").beside(),
        number("base_price", "EditBasePrice", "기초단가").beside(),
    };
    for (int n = 1; n <= 8; ++n) {
        const QByteArray digit = QByteArray::number(n);
        Field price =
            number("release_price" + digit, "EditReleasePrice" + digit, releasePriceName(n, "출고단가 %1"));
        if (n <= 6) price.closedWhen(isLocked);
        fields += n % 5 == 1 ? price : price.beside();
    }
    return fields + QList{Field("profit_type", "CbProfitType", "마진구분", marginKinds).beside(),
                          number("profit_price", "EditProfitPrice", "마진금액").beside()};
}

static QList<Field> particulars()
{
    QList<Field> fields{
        Field("direct_delivery_yn", "CbDeliveryUse", "직송사용여부", usedOrNot).group({}),
        Field("store_move_yn", "CbStoreMove", "점간이동", usedOrNot).beside(),
        Field("store_account_yn", "CbStoreAccountUse", "로얄티여부", usedOrNot)
            .initially(StartsMaterialsWithoutRoyalty() ? "1" : "")
            .beside(),
        Field("distribute_account_yn", "CbDistributeAccountUse", "물류정산여부", usedOrNot).beside(),
        number("base_stock", "EditBaseStock", "기초재고").upTo(7).beside(),
        number("proper_stock", "EditProperStock", "적정재고").upTo(7).beside(),
        Field("barcode_no", "EditBarCodeNo", "바코드번호", 20)
            .button("BtnBarcode", "자동", proposeBarcode)
            .group({}),
        Field("new_code", "EditNewCode", "관리코드", HasLongManagementCodes() ? 16 : 12)
            .button("BtnCodeChk", "중복", checkManagementCode)
            .beside(),
        Field("sample_type", "RbSample", "샘플여부", {Field::Radio, {{"N", "정상"}, {"S", "샘플"}}}).beside(),
        Field("jaje_eng_name", "EditEngName", "영문명칭", 150),
        Field("bigo", "EditBigo", "비고", 200).beside(),
        Field("image", "EditImage", "이미지", Field::Picture)
            .accepting("JPG Files(*.JPG *.jpg)", 1025 * 1024 - 1, "1MB 이상의 이미지는 저장할 수 없습니다.")
            .button("BtnImage", "선택")
            .button("BtnDelete", "삭제")
            .lines(1)
            .group({}),
        Field("reg_dt", "EditRegDt", "등록일자", 16).readOnly().beside(),
        Field("upd_dt", "EditUpdDt", "수정일자", 16).readOnly().beside(),
    };
    if (IsStoreGroupOrderFranchise())
        fields += Field("groups", "EdtiStoreJajeGroup", "자재 그룹", Field::TickList)
                      .offering(offer(groups))
                      .apart();
    return fields;
}

// Sales go on taking a stopped material out of the stock, and as many grams of it as kilograms before.
// Members of a group get both from its master.
static Check recipesStay()
{
    return asking(noRowIn("jaje_use_yn",
                          "이 자재를 사용하는 상품 레시피가 있습니다.\r레시피의 자재와 사용량, 매장의 재고 "
                          "수량은 그대로 남습니다.\r저장하시겠습니까?",
                          R"(
        select from recipe_use r join directory.ecm_brand b using (brand_idx)
        join pi_master g on (g.store_idx, g.prod_cd, g.use_yn) = (r.brand_idx, r.prod_cd, 'Y')
        where jaje_code = :jaje_code and (:jaje_use_yn = '1' or :weight_unit <> :old_weight_unit)
          and (b.franchise_idx = :franchise
               or is_groups('jaje_code', jaje_code)
                  and (:franchise, b.franchise_idx, current_schema()) in (table active_member)))"),
                  {"jaje_use_yn", "weight_unit"});
}

// Five boxes on order would be read as five of the new packs, each at the price of a box.
static Check ordersStay()
{
    return asking(
        noRowIn("release_unit",
                "진행 중인 발주가 있는 자재입니다.\r단위나 중량을 바꿔도 발주의 수량과 단가는 환산되지 "
                "않습니다.\r저장하시겠습니까?",
                R"(
        select 1 from erp_store_balju_all join erp_store_balju_list_all using (home, balju_idx)
        join directory.ecm_store_info using (store_idx) join directory.ecm_brand b using (brand_idx)
        where jaje_code = :jaje_code and jeonpyo_state in ('N', 'Y', 'A') and chulgo_date >= current_date
          and (b.franchise_idx = :franchise
               or is_groups('jaje_code', jaje_code) and (:franchise, b.franchise_idx, home) in (table active_member))
        union all
        select 1 from erp_purchase_order h join erp_purchase_order_list using (purchase_order_idx)
        where jaje_code = :jaje_code and franchise_idx = :franchise and h.form_types = '1' and jeonpyo_state in ('Y', 'A')
          and ipgo_pre_date >= current_date - 31 -- some centres never take them in
        limit 1)"),
        {"release_unit", "release_weight", "weight_unit"});
}

// In another large class nothing is withheld any more.
static Check nothingWithheld()
{
    return asking(
        noRowIn("jaje_l1_cd",
                "출고 취소된 매장이 있는 자재입니다.\r대분류를 변경하면 그 매장에도 다시 "
                "출고됩니다.\r저장하시겠습니까?",
                "select from ecm_jaje_store where franchise_idx = :franchise and jaje_code = :jaje_code"),
        {"jaje_l1_cd"});
}

// Stores can order it at once, and pay what it costs by then.
static Check hasPrice()
{
    QByteArrayList prices;
    for (int n = 1; n <= 8; ++n)
        prices += "release_price" + QByteArray::number(n);
    const auto isPriced = [prices](const Form& form) {
        return form.value("jaje_use_yn") == "1" ||
               std::ranges::any_of(prices, [&](const auto& price) { return !form.number(price).isZero(); });
    };
    return asking(
        {prices.first(), isPriced, "출고단가가 없어 매장에서 0원에 발주할 수 있습니다.\r저장하시겠습니까?"},
        prices + QByteArrayList{"jaje_use_yn"});
}

static QList<Check> checks()
{
    QList<Check> checks{
        required("jaje_l1_cd", "대분류를 선택하세요."),
        required("class_brand", "브랜드가 없습니다. 대분류를 확인하세요."),
        required("jaje_name", "자재명을 입력하세요."),
        unique("jaje_name", "중복되는 자재명이 있습니다."),
        {"box_qty", [](const Form& form) { return form.number("box_qty") == 1; },
         "박스수량을 확인해주십시오.(기본값:1)"},
        {"release_weight", [](const Form& form) { return form.number("release_weight") >= 1; },
         "출고중량을 확인해주십시오."},
    };
    for (const QByteArray n : {"1", "2"})
        checks += {"life_unit" + n,
                   [n](const Form& form) {
                       return form.number("life" + n).isZero() || form.chosen("life_unit" + n);
                   },
                   "유효기간" + QString(n) + "의 단위를 선택하세요.",
                   Check::Nothing,
                   false,
                   {"life" + n, "life_unit" + n}};
    if (!AllowsRepeatedManagementCodes()) checks += unique("new_code", "중복되는 관리코드가 있습니다.");
    checks += {recipesStay(), ordersStay(), nothingWithheld()};
    return checks << asking(required("suppliers_shown", "매입처 선택이 안되어 있습니다.\r\n수발주 등록에 "
                                                        "표시가 되지 않습니다.\r\n진행하시겠습니까?"))
                  << hasPrice();
}

// -- Reading and writing

static constexpr auto storedMaterial = R"(
    select m.*, left(jaje_expiryday1, -1) as life1, right(jaje_expiryday1, 1) as life_unit1,
           left(jaje_expiryday2, -1) as life2, right(jaje_expiryday2, 1) as life_unit2,
           (select string_agg(purchase_code, ',' order by purchase_name)
            from ecm_jaje_purchase p join ecm_purchasecompany using (franchise_idx, purchase_code)
            where (franchise_idx, p.jaje_code) = (m.franchise_idx, m.jaje_code)) as suppliers,
           (select string_agg(sj_group_code, ',') from erp_storejaje_jaje g
            where (g.franchise_idx, g.jaje_code) = (m.franchise_idx, m.jaje_code)) as groups
    from ecm_jaje_master m where franchise_idx = :franchise and jaje_code = :jaje_code)";

static void logOldRow(const QString& code)
{
    tenant().exec(R"(
        insert into elg_ecm_jaje_master
        select old.* from ecm_jaje_master m, jsonb_populate_record(null::elg_ecm_jaje_master,
            to_jsonb(m) || jsonb_build_object('create_date', sysdate(), 'upd_user', :user::text,
                                              'work_ip', :address::text, 'work_computer', :computer::text)) old
        where m.franchise_idx = :franchise and m.jaje_code = :code)",
                  {{"address", GetLocalIpAddress()}, {"computer", GetComputerName()}, {"code", code}});
}

static QString writeMaterial(const Form& form)
{
    db::Params values = form.values();
    for (const QByteArray n : {"1", "2"})
        if (form.isNew() || form.hasChanged("life" + n) || form.hasChanged("life_unit" + n))
            values += {"jaje_expiryday" + n,
                       form.number("life" + n).toString() + form.number("life_unit" + n).toString()};
    if (form.isNew()) return form.rows().insert(values);
    if (hasChangeLog()) logOldRow(form.code());
    form.rows().update(form.code(), values);
    return form.code();
}

// Links that stay are not entered anew: that would give them back to a member or colleague who has dropped
// them. New ones get the time at which the material first got a supplier.
static constexpr auto saveSuppliers = R"(
    with wanted as (select unnest(string_to_array(:suppliers, ',')) as code),
    shown as (select unnest(string_to_array(:old_suppliers, ',')) as code),
    old as (select * from ecm_jaje_purchase where franchise_idx = :franchise and jaje_code = :jaje_code),
    dropped as (delete from ecm_jaje_purchase
                where franchise_idx = :franchise and jaje_code = :jaje_code
                  and purchase_code in (table shown except table wanted)),
    kept as (update ecm_jaje_purchase set purchase_use_yn = 'Y', upd_dt = sysdate_text()
             where franchise_idx = :franchise and jaje_code = :jaje_code and purchase_code in (table wanted))
    insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code, reg_dt, upd_dt, purchase_use_yn)
    select :franchise, :jaje_code, code, coalesce((select min(reg_dt) from old), sysdate_text()), sysdate_text(), 'Y'
    from (table wanted except table shown except select purchase_code from old) added)";
static constexpr auto saveGroups = R"(
    with wanted as (select unnest(string_to_array(:groups, ',')) as code),
    shown as (select unnest(string_to_array(:old_groups, ',')) as code),
    dropped as (delete from erp_storejaje_jaje where franchise_idx = :franchise and jaje_code = :jaje_code
                                                 and sj_group_code in (table shown except table wanted))
    insert into erp_storejaje_jaje (franchise_idx, jaje_code, sj_group_code)
    select :franchise, :jaje_code, code from (table wanted except table shown) added on conflict do nothing)";

static void saveLinks(const Form& form)
{
    if (form.hasChanged("suppliers")) form.exec(saveSuppliers);
    if (form.has("groups") && form.hasChanged("groups")) form.exec(saveGroups);
    if (form.hasChanged("jaje_l1_cd"))
        form.exec("delete from ecm_jaje_store where franchise_idx = :franchise and jaje_code = :jaje_code");
}

static bool mayWrite(const QString& code)
{
    if (!code.isEmpty() || !LocksMaterialsAndPrices()) return groupCodesAbove(20000)(code);
    ShowMsg("권한이 없습니다.");
    return false;
}

static void completeShown(Form& form)
{
    showFirst(form, "class_brand");
    showFirst(form, "suppliers_shown");
    if (form.value("sample_type") != "N") form.setValue("sample_type", "S");
}

RowEditor materialEditor()
{
    QList<Field> fields = basics() + prices() + particulars();
    for (Field& field : fields) // for a series of similar materials
        if (field.type.kind == Field::Pick && field.initial.isEmpty()) field.kept();
    return {
        .stored = Stored{.table = "ecm_jaje_master",
                         .code = "jaje_code",
                         .codes = {.by = CodeRule::Database},
                         .stamps = {stamp::time("reg_dt").whenNew(), stamp::time("upd_dt")},
                         .mayWrite = mayWrite,
                         .write = writeMaterial,
                         .alsoSave = saveLinks},
        .title = {},
        .isBelow = true,
        .loaded = RowEditor::ByDoubleClick,
        .fields = fields,
        .checks = checks(),
        .statement = storedMaterial,
        .onShown = completeShown,
    };
}

} // namespace master::materials
