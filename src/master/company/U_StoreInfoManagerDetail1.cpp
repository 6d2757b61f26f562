#include "master/company/U_StoreInfoManagerDetail1.h"

#include "common/choices.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/switches.h"
#include "master/company/words.h"
#include "screen/dialogs/picker.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"
#include "subjects/post_code.h"

#include <QPushButton>

using namespace master::company;

namespace {

const Picker bankBookList{
    .name = "TfmBankBookList",
    .title = "계좌 검색",
    .filters = {filter::text("bank", "OptionBankName", "은행", {.width = 90}),
                filter::text("account", "OptionAccount", "계좌번호"),
                filter::text("note", "OptionNote", "비고", {.width = 90}),
                filter::choice("use", "OptionUseYn", "사용여부", Choices{{"", "전체"}} + inUseOrNot),
                filter::choice("order", "OptionSort", "정렬순서",
                               {{"", "전체"}, {"note", "비고"}, {"account", "계좌번호"}, {"bank", "은행"}})},
    .columns = {{"BANK_NAME", "은행"},
                {"BANK_ACCOUNT", "계좌번호"},
                {"BANK_NOTE", "비고"},
                yesOrNo("BANK_USE_YN", "사용여부", "사용", "미사용")},
    .statement = R"(
        select * from ecm_bankbook_all
        where franchise_idx = :owner and bank_fran_or_store = '1' and (bank_use_yn = :use or :use is null)
          and has_plain_text(bank_name, :bank) and has_plain_text(bank_account, :account)
          and has_plain_text(bank_note, :note)
        order by case :order when 'note' then bank_note when 'account' then bank_account else bank_name end,
                 case :order when 'note' then bank_name when 'bank' then bank_note else bank_account end)",
    .key = {"bankbook_code"},
};

Field::Reaction PickBankAccount(const QString& franchise)
{
    return [franchise](Form& form) {
        if (const auto account =
                pickRow(bankBookList, {}, {{"owner", franchise}}, form.value("bankbook_code")))
            form.setValue("bankbook_code", account->text("bankbook_code"));
    };
}

// -- The fields

// In the lists of the store's franchise. A member of a group has the group's rows there, and under other
// codes of its master something else.
Choices offered(const QString& franchise, const char* statement, const db::Params& more = {})
{
    return choicesOf(statement, db::Params{{"owner", franchise}} + more, "선택하세요");
}

Choices zonesInUse(const QString& franchise, ZoneType type)
{
    return offered(franchise, R"(
        select zone_code, zone_name from ecm_zone_all
        where franchise_idx = :owner and zone_type = :type and zone_use_yn = 'Y' order by zone_name)",
                   {{"type", int(type)}});
}

// It may have been deleted since the editor opened, and its code given to another.
Check zoneChosen(const QString& franchise, const char* column, ZoneType type, const QString& message)
{
    const auto isStored = [=](const Form& form) {
        const std::optional<Choice> zone = form.chosen(column);
        return zone && !zone->code.isEmpty() && zonesInUse(franchise, type).contains(*zone);
    };
    return {column, isStored, message};
}

Choices priceColumns()
{
    const QMap<int, QString> names{{1, "출고(가맹)"},
                                   {2, "출고(직영)"},
                                   {6, "출고(증정)"},
                                   {7, "출고(가맹할인)"},
                                   {8, "출고(직영할인)"}};
    Choices columns;
    for (int i = 1; i <= 8; ++i)
        columns +=
            Choice{QString::number(i),
                   HasNamedReleasePrices() && names.contains(i) ? names[i] : QString("출고단가%1").arg(i)};
    return columns;
}

QList<Field> basicFields(const QString& franchise)
{
    const Choices brands =
        choicesOf("select brand_idx, brand_nm from directory.ecm_brand where franchise_idx = :owner",
                  {{"owner", franchise}});
    return {
        Field("store_cd", "매장코드", 12).readOnly().group("매장 기본정보"),
        Field("brand_idx", "브랜드 코드", brands).readOnly().beside(),
        Field("store_nm", "매장명칭", 40),
        Field("ceo_nm", "대표자 ").beside(),
        Field("biz_no", "사업자등록번호").inParts({3, 2, 5}).closedFor([] {
            return LocksStoreBusinessNumber();
        }),
        Field("corp_no", "주민/법인번호").inParts({6, 7}).beside(),
        Field("biz_type", "업  태"),
        Field("biz_kind", "업  종").beside(),
        Field("tel_no", "매장번호", Field::Phone),
        Field("cp_no", "핸드폰번호", Field::Phone).beside(),
        Field("tel_no2", "자택번호", Field::Phone),
        Field("tel_no3", "팩스", Field::Phone).beside(),
        Field("email_addr", "E-MAIL"),
        Field("home_page", "홈페이지").beside(),
        Field("zip_no", "우편번호", 7)
            .filledBy("BtnZipSearch", "우편번호 검색", findAddress("zip_no", "addr", "addr_detail")),
        Field("addr", "주  소").untyped(),
        Field("addr_detail", "번  지").beside(),
    };
}

// What only head office changes. Those set apart lie in further tables: "erp", "contract", "account".
QList<Field> logisticFields(const QString& franchise)
{
    const Choices users = offered(franchise, R"(
        select us_idx, us_name from directory.erp_user
        where franchise_idx = :owner and us_use_yn = 'Y' and us_fran_or_store = '1' order by us_name)");
    const Choices courses = offered(franchise, R"(
        select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse_all
        where franchise_idx = :owner and baesongcourse_use_yn = 'Y' and (center_code is null or not :by_center)
        order by baesongcourse_name)",
                                    {{"by_center", IsClientB()}});
    const Choices cars = offered(franchise, R"(
        select baesongcar_code, baesongcar_name from ecm_baesongcar_all
        where franchise_idx = :owner and baesongcar_use_yn = 'Y' order by baesongcar_name)");
    const Choices centers = offered(franchise, R"(
        select center_code, center_name from ecm_controlcenter_all
        where franchise_idx = :owner and (center_use_yn = 'Y' or not :in_use) order by center_name)",
                                    {{"in_use", OffersOnlyCentersInUse()}});
    const Choices accounts = offered(franchise, R"(
        select bankbook_code, concat(bank_name, '(', bank_account, ')') from ecm_bankbook_all
        where franchise_idx = :owner and bank_fran_or_store = '1' order by bank_name)");
    QList<Field> fields{
        Field("erp_zone_idx", "지  역", zonesInUse(franchise, ZoneType::Region))
            .apart("erp")
            .group("기타 물류정보"),
        Field("erp_sanggun_idx", "상  권", zonesInUse(franchise, ZoneType::TradeArea)).apart("erp").beside(),
        Field("super_employee_idx", "담당자", users).beside(),
        Field("store_use", "오픈구분", openOrClosed),
        Field("shop_open_date", HasStoreContractDates() ? "영업개시일(오픈일자)" : "오픈일자", Field::Date)
            .optional()
            .beside(),
        Field("shop_close_date", "폐점일자", Field::Date).optional().beside(),
        Field("operate_gubun", "운영구분", Choices{{"직영", "직영"}, {"가맹", "가맹"}}).apart("erp"),
        Field("contract_date", "최초 계약 일자", Field::Date).optional().apart("contract").beside(),
        Field("transfer_date", "양도양수 일자", Field::Date).optional().apart("contract").beside(),
        Field("erp_baesongcourse_idx", "배송코스", courses).apart("erp"),
        Field("baesongcar_cd", "배송차량", cars).apart("erp").beside(),
        Field("erp_controlcenter_idx", "관할센터", centers).apart("erp").beside(),
        Field("bonsa_cd", "본사관리코드").apart("erp"),
        Field("chulgodanga_type", "출고단가 타입", priceColumns()).apart("erp").beside(),
        Field("erp_order_enable_yn", "주문여부", Choices{{"Y", "가능"}, {"N", "불가"}}).apart("erp").beside(),
        Field("yeosinhando", "여신한도", Field::Number).upTo(12).unit("원").apart("erp"),
        Field("yeosin_enabled", "", Choices{{"Y", "사용"}, {"N", "사용안함"}}).apart("erp").beside(),
        Field("imdaeryo", "임대료").apart("erp").beside(),
        Field("pyungsoo", "평  수").apart("erp"),
        Field("seats", "좌석수").apart("erp").beside(),
        Field("store_area_size", "면적 (㎡)").apart("contract").beside(),
        Field("note", "비  고").apart("erp"),
        Field("bankbook_code", "계좌 설정", accounts)
            .apart("account")
            .button("BtnBankSearch", "검색", PickBankAccount(franchise)),
    };
    for (Field& field : fields)
        field.closedWhen([isContract = field.part == "contract"](const Form&) {
            return IsStoreLogin() || (isContract && !HasStoreContractDates());
        });
    return fields;
}

// Orders are neither cancelled with their store nor move with it to another centre, which alone ships them.
Check noOrdersStayBehind()
{
    return asking(noRowIn("store_use",
                          "출고되지 않은 발주가 있는 매장입니다.\r발주는 취소되지 않고 기존 센터에 그대로 "
                          "남습니다.\r저장하시겠습니까?",
                          R"(
        select from erp_store_balju_all
        where store_idx = :store_idx and jeonpyo_state in ('Y', 'A')
          and (:store_use = 'N' or center_code = :old_erp_controlcenter_idx and center_code <> :erp_controlcenter_idx))"),
                  {"store_use", "erp_controlcenter_idx"});
}

// Papers name the present owner, whoever got the goods; what the tills print is entered by the store alone.
Check ownerBeforeIsBilled()
{
    return asking(noRowIn("biz_no",
                          "이미 출고한 발주의 세금계산서와 거래명세서도 새 사업자번호로 출력됩니다.\r"
                          "매장 영수증의 사업자번호는 매장이 'POS 매장 정보 관리'에서 변경해야 합니다.\r"
                          "저장하시겠습니까?",
                          R"(
        select from erp_store_balju_all
        where store_idx = :store_idx and jeonpyo_state in ('B', 'C') and :old_biz_no::text is not null
          and chulgo_date >= date_trunc('month', sysdate()) - interval '1 month')"),
                  {"biz_no"});
}

// A store orders for nothing what has no price in its column.
Check pricesAreThere()
{
    return asking(noRowIn("chulgodanga_type",
                          "선택한 출고단가가 등록되지 않은 자재가 있습니다.\r"
                          "매장은 그 자재를 0원에 발주하게 됩니다.\r저장하시겠습니까?",
                          R"(
        select from ecm_jaje_master_all m join ecm_jaje_pi_1_all l using (franchise_idx, jaje_l1_cd)
        where m.franchise_idx = :store_franchise and l.brand_idx = :brand_idx and m.jaje_use_yn = '0'
          and release_price_of(m, :old_chulgodanga_type) > 0
          and coalesce(release_price_of(m, :chulgodanga_type), 0) = 0
          and not exists (select from ecm_jaje_store w -- it isn't offered there
                          where (w.franchise_idx, w.store_idx, w.jaje_code) = (m.franchise_idx, :store_idx, m.jaje_code)))"),
                  {"chulgodanga_type"});
}

// -- Reading and writing

constexpr auto storedStore = R"(
    select s.*, e.*, k.contract_date, k.transfer_date, k.store_area_size,
           case when :store_franchise = :franchise
                then (select bankbook_code from edm_store_erp_extend where store_idx = s.store_idx)
                else (select bankbook_code from edm_store_erp_extend_group
                      where store_idx = s.store_idx and master_franchise_idx = :franchise)
           end as bankbook_code
    from directory.ecm_store_info s
    join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
    left join edm_store_erp2 k on k.store_idx = s.store_idx and :has_contract
    where s.store_idx = :store_idx and e.erp_idx = :erp_idx)";

void prepare(FormDialog& dialog)
{
    Form& form = dialog.form();
    dialog.setButtons({"저장", "닫기"});
    dialog.okButton->setEnabled(!form.isNew() && (IsStoreLogin() || GetFranchiseGroupRole() != "S"));
    // A stored code that isn't offered any more reads as none.
    for (const char* column : {"erp_controlcenter_idx", "bankbook_code", "super_employee_idx"})
        if (!IsStoreLogin() && !form.chosen(column)) form.setValue(column, {});
}

const Stored settings{.table = {"directory", "edm_store_erp"}, .code = "erp_idx", .owner = {}};
const Stored contracts{.table = "edm_store_erp2", .code = "store_idx", .owner = {}};

// Only what was changed is written: a store and head office may both have the record open.
QString SaveStoreDetail(const Form& form, const QString& erp)
{
    db::Params values = form.values();
    for (db::Param& value : values)
        if (value.name == "shop_close_date" && value.value.isNull()) value.value = "--";
    form.rows().update(form.code(), values);
    if (IsStoreLogin()) return form.code();

    StoredRows(settings).update(erp, form.values("erp"));
    if (const db::Params contract = form.values("contract"); !contract.isEmpty())
        StoredRows(contracts).put(form.code(), contract);
    if (form.hasChanged("bankbook_code")) form.exec("call set_store_account(:store_idx, :bankbook_code)");
    return form.code();
}

} // namespace

QString OpenStoreDetail(const QString& erp, const QString& store, const QString& franchise)
{
    return editRow(
        {.name = "TfmStoreInfoManagerDetail1",
         .title = "매장정보",
         .stored = Stored{.table = {"directory", "ecm_store_info"},
                          .code = "store_idx",
                          .owner = {},
                          .stamps = {stamp::value("reg_gubun", IsStoreLogin() ? "S" : "F"),
                                     stamp::user("reg_employee")},
                          .write = [erp](const Form& form) { return SaveStoreDetail(form, erp); }},
         .fields = basicFields(franchise) + logisticFields(franchise),
         .checks = {chosen("brand_idx", "브랜드를 선택해주십시오."),
                    zoneChosen(franchise, "erp_zone_idx", ZoneType::Region, "지역을 선택해주십시오."),
                    zoneChosen(franchise, "erp_sanggun_idx", ZoneType::TradeArea, "상권을 선택해주십시오."),
                    chosen("super_employee_idx", "담당자를 선택해주십시오."),
                    chosen("erp_baesongcourse_idx", "배송코스를 선택해주십시오."),
                    chosen("baesongcar_cd", "배송차량를 선택해주십시오."),
                    chosen("erp_controlcenter_idx", "관할센터를 선택해주십시오."), noOrdersStayBehind(),
                    ownerBeforeIsBilled(), pricesAreThere()},
         .statement = storedStore,
         .texts = {.failed = "저장 작업에 실패하였습니다."},
         .onOpen = prepare},
        store, {{"erp_idx", erp}, {"store_franchise", franchise}, {"has_contract", HasStoreContractDates()}});
}
