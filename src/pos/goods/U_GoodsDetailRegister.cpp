// The dialog of one goods item.
#include "common/choices.h"
#include "common/login.h"
#include "common/switches.h"
#include "components/controls/painting.h"
#include "pos/goods/dialogs.h"
#include "screen/reports/row_editor.h"
#include "subjects/value_dialogs.h"

#include <QColorDialog>

namespace pos::goods {
namespace {

using db::Decimal;

// -- Prices

// The rules go by the place of the tax kind in its list, not by its code.
enum Tax { Unknown = -1, OnTop, Included, Free };

Tax taxOf(const Form& form)
{
    const Choices& kinds = form.choices("tax_sw");
    const auto place = std::ranges::find(kinds, form.value("tax_sw"), &Choice::code) - kinds.begin();
    return place < kinds.size() && place <= Free ? Tax(place) : Unknown;
}

// The first amount computed is rounded, the last completes the sum.
void calculate(Form& form, const QByteArray& prefix, int places, db::Rounding rounding)
{
    const QByteArray price = prefix + "_tot_amt", supply = prefix + "_amt", vat = prefix + "_vat";
    const Tax tax = taxOf(form);
    if (tax == OnTop) {
        const Decimal net = form.number(supply);
        const Decimal added = places ? net - Decimal::divide(net * 9, 10, places, rounding)
                                     : Decimal::divide(net, 10, 0, rounding);
        form.setValue(vat, added.toString());
        form.setValue(price, (net + added).toString());
    } else {
        const Decimal gross = form.number(price);
        const Decimal net = tax == Free       ? gross
                            : tax == Included ? Decimal::divide(gross * 10, 11, places, rounding)
                                              : supplyValueOf(gross);
        form.setValue(supply, net.toString());
        form.setValue(vat, (gross - net).toString());
    }
}

void CalcSaleAmounts(Form& form)
{
    calculate(form, "sal", 0, db::Rounding::HalfUp);
}

void CalcPurchaseAmounts(Form& form)
{
    calculate(form, "pur", 2, db::Rounding::HalfEven);
}

void showVatRate(Form& form)
{
    if (taxOf(form) == Unknown) return;
    form.setValue("vat_percent", taxOf(form) == OnTop ? "10" : "0");
    form.setValue("vat_rate", taxOf(form) == OnTop ? "0.1" : "0");
}

void applyTax(Form& form)
{
    showVatRate(form);
    CalcSaleAmounts(form);
    CalcPurchaseAmounts(form);
}

void storeService(Form& form)
{
    const Decimal shown = form.number("svc_shown");
    form.setValue("svc_amt",
                  (form.value("svc_gb") == "1" ? Decimal::divide(shown, 100, 2) : shown).toString());
}

// -- The key at the till

QColor nameColour(const Form& form)
{
    return storedColour(form.value("menu_color_cd"));
}

void showLook(Form& form)
{
    const auto paint = [&](const char* column, const QColor& colour) {
        form.control(column)->setStyleSheet(QString("background: %1; color: %1").arg(colour.name()));
    };
    paint("bg_color_cd", controls::tableColour(form.value("bg_color_cd").toInt(), form.palette()));
    paint("menu_color_cd", nameColour(form));
    form.setValue("amt_color_cd", form.value("menu_color_cd"));
    form.setUnit("svc_shown", QStringList{" ", "%", "원"}.value(form.value("svc_gb").toInt()));
}

void setKeyColour(Form& form, int number)
{
    if (number >= 0) form.setValue("bg_color_cd", QString::number(number).rightJustified(2, '0'));
    showLook(form);
}

void setNameColour(Form& form, const QColor& colour)
{
    if (colour.isValid()) form.setValue("menu_color_cd", colourToStore(colour));
    showLook(form);
}

// -- The form

constexpr const char* classColumns[] = {"prod_l1_cd", "prod_l2_cd", "prod_l3_cd"};

QList<Field> fieldsOf(const QString& owner, bool hasPriceLock)
{
    const auto isHeadOffices = [](const Form& form) {
        return IsStoreLogin() && !form.isNew() && !form.code().startsWith('9');
    };
    const auto isLocked = [=](const Form& form) { return hasPriceLock && isHeadOffices(form); };
    const auto number = [](const char* column, const char* object, const QString& label, int digits = 7) {
        return Field(column, object, label, Field::Number).upTo(digits).initially("0");
    };
    const auto flag = [](const char* column, const char* object, const QString& label,
                         const QString& initial) {
        return Field(column, object, label, Choices{{"Y", "Y"}, {"N", "N"}}).initially(initial);
    };
    const auto unit = [units = systemChoices(SystemList::Units)](const char* column, const char* object) {
        return Field(column, object, "", units).initially("01").beside();
    };
    // The tax kind decides which amount is typed. Under a price lock all boxes of own dishes are open.
    enum Amount { Price, Supply, Vat };
    const auto amount = [=](const char* column, const char* object, const QString& label, Amount which) {
        const bool isSale = QByteArray(column).startsWith("sal");
        return number(column, object, label, 9)
            .decimals(isSale || (which == Price && HasWholePurchasePrices()) ? 0 : 2)
            .together(isSale ? "amounts" : "purchase") // a colleague may have changed the other price
            .onChange(isSale ? CalcSaleAmounts : CalcPurchaseAmounts)
            .closedWhen([=](const Form& form) {
                if (hasPriceLock) return isSale && isLocked(form);
                return which != (taxOf(form) == OnTop ? Supply : Price);
            });
    };
    const auto classes = [owner](Level level) {
        return [=](const Form& form) {
            if (level == Large) return realClasses(owner, 1, {});
            return realClasses(owner, level + 1, form.value(classColumns[level - 1]), {.first = "선택"});
        };
    };
    const Choices printers = choicesOf(R"(
        select p.pos_no, peripheral_nm from ss_peripheral p join bf_kind k on k.store_idx = p.store_idx and kind_cd = dvc_kind
        where p.store_idx = :owner and kind_type = 'KITCHEN' order by peripheral_nm)",
                                       {{"owner", owner}}, "선택");
    const auto setVendor = [](Form& form, const Choice& vendor) {
        form.setValue("pur_cd", vendor.code);
        form.setValue("vendor_nm", vendor.text);
    };
    const auto chooseVendor = [=](Form& form) {
        if (const auto vendor = ShowClientCodePicker(form.window(), owner)) setVendor(form, *vendor);
    };
    const auto chooseService = [](Form& form) {
        form.setValue("svc_shown", form.value("svc_gb") == "1" ? "10" : "0");
        storeService(form);
        showLook(form);
    };
    QList<Field> foreign = ForeignNames::fields("Edit%1AltLangProdNm", 50);

    return {
        Field("prod_l1_cd", "EditLargeGroupName", "대분류")
            .offering(classes(Large))
            .together("classes")
            .kept()
            .closedWhen(isLocked),
        Field("prod_l2_cd", "EditMiddleGroupName", "중분류")
            .after("prod_l1_cd", classes(Middle))
            .together("classes")
            .kept()
            .closedWhen(isLocked)
            .beside(),
        Field("prod_l3_cd", "EditSmallGroupName", "소분류")
            .after("prod_l2_cd", classes(Small))
            .together("classes")
            .kept()
            .closedWhen(isLocked)
            .beside(),

        Field("prod_cd", "EditProdCD", "코드", 10).initially("자동생성").readOnly().group("기본항목"),
        Field("prod_nm", "EditProdNM", "상품명", 40).closedWhen(isHeadOffices).beside(),
        // A scanner ends its code with Enter, which must not save half a row.
        Field("bcd_no", "EditBCD_NO", "바코드", 20)
            .latin()
            .onEnter([](Form& form) { form.focus("prod_en_nm"); })
            .beside(),
        Field("prod_en_nm", "EditProdENNM", "영문명칭", 40).wide(230),
        Field("prt_cmd", "EditPRT_CMD", "인쇄명령", 40).beside(),
        Field("sn", "EditSN", "S / N", 20).beside(),
        foreign[0],
        foreign[1].beside(),
        foreign[2].beside(),
        Field("tax_sw", "EditTAXSW", "과/면세", systemChoices(SystemList::TaxKinds))
            .initially("2")
            .closedWhen(isLocked)
            .together("amounts")
            .onChange(applyTax),
        Field("vat_percent", "EditVATRATE", "부가세율", 4).initially("10").unit("%").readOnly().beside(),
        Field("vat_rate", "").initially("0.1").together("amounts").unseen(),
        number("prt_seq", "EditPRT_SEQ", "인쇄순번").beside(),
        amount("sal_tot_amt", "EditSALTOTAMT", "판매가", Price),
        amount("sal_amt", "EditSALAMT", "공급가", Supply).beside(),
        amount("sal_vat", "EditSALVAT", "VAT", Vat).beside(),
        amount("pur_tot_amt", "EditPURTOTAMT", "매입가", Price),
        amount("pur_amt", "EditPURAMT", "공급가", Supply).beside(),
        amount("pur_vat", "EditPURVAT", "VAT", Vat).beside(),
        number("add_amt", "EditAddAmt", "추가금액", 9).closedWhen(isLocked),
        number("dep_amt", "EditDepAmt", "보증금", 9).closedWhen(isLocked).beside(),
        flag("mk_price_sw", "EditMKPriceSw", "시세상품", "N").closedWhen(isLocked).beside(),
        Field("svc_gb", "EditSVC_GB", "봉사료구분", Choices{{"0", "없음"}, {"1", "%"}, {"2", "금액"}})
            .closedWhen(isLocked)
            .together("service")
            .onChange(chooseService),
        number("svc_shown", "EditSVCAMT", "봉사료")
            .apart()
            .unit("원")
            .closedWhen(isLocked)
            .onChange(storeService)
            .beside(),
        Field("svc_amt", "").initially("0").together("service").unseen(),
        Field("d_time", "EditDTime", "D-Time", Field::Time).storedAs("HH:mm:ss").beside(),
        flag("point_add_sw", "EditPointAddSw", "포인트적립", "Y"),
        flag("dccode_use", "ComboSaleCode", "할인코드 적용", "Y").beside(),
        Field("prod_gb", "EditProdGB", "상품구분", systemChoices(SystemList::GoodsKinds)).beside(),

        Field("spec", "EditSPEC", "규격", 40).group("재고항목"),
        unit("unit_spec", "EditUnit_Spec"),
        number("wt", "EditWT", "중량").beside(),
        unit("unit_wt", "EditUnit_WT"),
        number("wt_unit_price", "EditWTUnitPrice", "중량단가").beside(),
        flag("inv_yn", "EditINV_YN", "재고YN", "N").beside(),
        number("sf_inv_qty", "EditSfInvQty", "적정재고"),
        unit("unit_sf_inv_qty", "EditUnit_Sf_Inv_Qty"),
        number("in_qty", "EditInQty", "입수").beside(),
        unit("unit_in_qty", "EditUnit_In_Qty"),
        number("min_qty", "EditMinQty", "최소발주수량").beside(),
        unit("unit_min_qty", "EditUnit_Min_Qty"),
        number("calory", "EditCalory", "칼로리").beside(),
        Field("mfr_cd", "EditMFRCD", "생산지", 80),
        Field("org_cd", "EditORGCD", "원산지", 80).beside(),
        Field("color", "EditColor", "색상", 40).beside(),
        Field("pi_size", "EditPISize", "사이즈", 40).beside(),
        Field("vendor_nm", "EditPURCD", "거래처")
            .readOnly()
            .button("EditPURCDButton", "선택", chooseVendor)
            .button("bsSkinButton1", "제거", [=](Form& form) { setVendor(form, {}); }),
        Field("pur_cd", "").unseen(),
        Field("mgr_cd", "EditMgrCD", "관리코드").beside(),
        Field("reg_day", "EditRegDT", "등록일", 10)
            .initially(QDate::currentDate().toString(Qt::ISODate))
            .readOnly()
            .beside(),
        Field("upd_day", "EditUpdDT", "최종수정일", 10).readOnly().beside(),

        number("base_time", "EditBaseTime", "기본시간").closedWhen(isLocked).group("부가정보"),
        number("past_time", "EditPastTime", "경과시간").closedWhen(isLocked).beside(),
        number("past_money", "EditPastMoney", "초가금액").closedWhen(isLocked).beside(),
        flag("guestgubun_yn", "EditGuestGubunYN", "객수구분", "N").beside(),
        number("maxlimit", "EditMaxLimit", "상한값").closedWhen(isLocked),
        number("minlimit", "EditMinLimit", "하한값").closedWhen(isLocked).beside(),
        number("usecircle", "EditUseCircle", "이용권갯수").closedWhen(isLocked).beside(),
        flag("material_yn", "EditMaterialYN", "자재등록", "Y").beside(),
        flag("multiprint_use", "EditMultiPrtUse", "주방제어", "N"),
        Field("multiprint_com", "EditMultiPrtCom", "주방제어 설정", printers).beside(),
        Field("plu_cd", "EditPLUCD", "PLU 키보드", 5).beside(),
        Field("bg_color_cd", "EditBgColorCD", "키 색상", 2)
            .initially("00")
            .filledBy("BtnBgColor", "선택",
                      [](Form& form) {
                          setKeyColour(form, ShowSeatColorPicker(form.value("bg_color_cd").toInt()));
                      })
            .button("bsSkinButton2", "지정칼라", [](Form& form) { setKeyColour(form, 0); }),
        Field("menu_color_cd", "EditMenuColorCD", "글자 색상", 2)
            .initially("0")
            .filledBy("BtnMenuColor", "선택",
                      [](Form& form) {
                          setNameColour(form, QColorDialog::getColor(nameColour(form), &form, "기본색상"));
                      })
            .button("bsSkinButton3", "기본색상", [](Form& form) { setNameColour(form, Qt::black); })
            .beside(),
        Field("amt_color_cd", "").unseen(),
    };
}

// Somebody may have deleted or moved it since it was offered. Goods that stay where they are need no proof.
Check classIsThere(const QString& owner, Level level, const QString& message)
{
    const auto holds = [=](const Form& form) {
        ClassPath path;
        bool isChosen = form.isNew();
        for (const Level each : levels) {
            path[each] = form.value(classColumns[each]);
            isChosen |= form.hasChanged(classColumns[each]);
        }
        return !isChosen || path[level].isEmpty() || hasClass(owner, path, level);
    };
    return {classColumns[level], holds, message};
}

// A schedule takes what the brand has at its time: whoever sets the price back before loses the one for the
// weekend.
Check priceMayBeScheduled()
{
    return asking(
        noRowIn("sal_tot_amt",
                "적용 대기중인 예약에 있는 상품입니다.\r예약된 매장에도 지금 입력한 판매가가 적용됩니다.\r"
                "저장하시겠습니까?",
                R"(
        select from erp_schedule
        join (select schedule_idx, prod_cd from erp_schedule_type1_goods
              union all select schedule_idx, prod_cd from erp_schedule_type3_sltitem) goods using (schedule_idx)
        where brand_idx = :owner and schedule_state = 'READY' and prod_cd = :prod_cd)"),
        {"sal_tot_amt"});
}

QList<Check> checks(const QString& owner)
{
    const auto nameIsFree = [](const char* column) {
        return unique(column, "자료가 이미 존재합니다.", R"(
            select from pi_master
            where store_idx = :owner and upper(prod_nm) = upper(:prod_nm) and prod_cd is distinct from nullif(:prod_cd, '자동생성')
              and prod_l1_cd = :prod_l1_cd and (prod_l2_cd = :prod_l2_cd or prod_l2_cd is null)
              and (prod_l3_cd = :prod_l3_cd or prod_l3_cd is null))");
    };
    return {
        {"prod_l1_cd", [](const Form& form) { return !form.choices("prod_l1_cd").isEmpty(); },
         "대분류코드가 존재하지 않습니다."},
        required("prod_l1_cd", "대분류코드를 확인해주십시오."),
        classIsThere(owner, Large, "대분류코드가 존재하지 않습니다."),
        classIsThere(owner, Middle, "중분류가 존재하지 않습니다."),
        classIsThere(owner, Small, "소분류가 존재하지 않습니다."),
        required("prod_nm", "상품명을 확인해 주십시오."),
        unique("bcd_no", "바코드가 중복되었습니다."),
        nameIsFree("prod_nm"),
        nameIsFree("prod_l1_cd")}; // for stores, which may change the classes of goods but not their names
}

} // namespace

QString ShowGoodsDetailDialog(const QString& owner, const QString& code, const ClassPath& classes)
{
    if (!IsServerConnected()) return {};
    const bool hasPriceLock = goodsLock() == GoodsLock::Prices;
    const QList<Field> fields = fieldsOf(owner, hasPriceLock);
    const auto foreignNames = [&](const Form& form) {
        return ForeignNames{"pi_master_alt_lang", {{"store_idx", owner}, {"prod_cd", form.code()}}};
    };
    const Stamp lastPlace{"seq", [&](const QDateTime&) {
                              return tenant().value(
                                  "select count(*) + 1 from pi_master where store_idx = :owner",
                                  {{"owner", owner}});
                          }};
    const auto onOpen = [&](FormDialog& dialog) {
        Form& form = dialog.form();
        dialog.setButtons({"저장", "닫기", "BtnSave", "BtnGoogsDetailRegisterClose"});
        dialog.addButton("RkImgButton2", "이력관리", [&] { ShowGoodsHistory(&dialog, owner, code); })
            ->setEnabled(!code.isEmpty());
        limitToBytes(form, fields);

        if (code.isEmpty())
            for (const Level level : levels)
                form.setValue(classColumns[level], classes[level]);
        foreignNames(form).show(form);
        const auto begin = [&form, hasPriceLock] {
            // A stored price stays: computed anew from its rounded supply value it may be a won off.
            const Tax tax = taxOf(form);
            if (!hasPriceLock && tax != Unknown) tax == OnTop ? showVatRate(form) : applyTax(form);
            showLook(form);
            QMetaObject::invokeMethod(
                &form, [&form] { form.focus("prod_nm"); }, Qt::QueuedConnection);
        };
        QObject::connect(&form, &Form::shown, &form, begin);
        begin();
    };
    const DialogEditor editor{
        .name = "TfmGoodsDetailRegister",
        .title = "상품세부등록",
        .stored = Stored{.table = "pi_master",
                         .code = "prod_cd",
                         .owner = {"store_idx", "owner"},
                         .codes = {CodeRule::Database},
                         .stamps = {stamp::forTills(), stamp::time("upd_dt").whenChanged(),
                                    stamp::value("upd_dt", nullptr).whenNew(), lastPlace.whenNew(),
                                    stamp::value("aowner", IsStoreLogin() ? "N" : "Y").whenNew()},
                         .mayWrite = masterLock,
                         .alsoSave = [&](const Form& form) { foreignNames(form).save(form); }},
        .fields = fields,
        .checks = checks(owner) << priceMayBeScheduled(),
        .statement = R"(
            select (jsonb_populate_record(g, jsonb_build_object(
                       'dccode_use', coalesce(nullif(trim(dccode_use), ''), 'Y'), 'maxlimit', coalesce(maxlimit, 0),
                       'minlimit', coalesce(minlimit, 0), 'usecircle', coalesce(usecircle, 0)))).*,
                   round(vat_rate * 100) as vat_percent, round(svc_amt * case svc_gb when '1' then 100 else 1 end) as svc_shown,
                   (select vendor_nm from franchise_vendor where franchise_idx = :franchise and vendor_cd = g.pur_cd),
                   reg_dt::date as reg_day, upd_dt::date as upd_day
            from pi_master g where store_idx = :owner and prod_cd = :prod_cd)",
        .texts = {"등록이 성공하였습니다.", "등록이 실패하였습니다.", "수정이 성공하였습니다.",
                  "수정이 실패하였습니다."},
        .staysOpen = true,
        .onOpen = onOpen,
    };
    return editRow(editor, code, {{"owner", owner}});
}

} // namespace pos::goods
