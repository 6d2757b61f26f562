#include "ordering/orders/entry/entry_dialog.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"
#include "ordering/orders/entry/order_checks.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "platform/ui/busy.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "subjects/store_pickers.h"
#include "subjects/value_dialogs.h"
#include "subjects/voucher_states.h"

#include <QKeyEvent>

namespace ordering::orders {

// The touch form lists what was added below what was there, in the order in which it came.
static constexpr auto lines = R"(
    select l.*, row_number() over (order by case when :by_touch and l.create_seq <> 0 then l.balju_list_idx end nulls first,
                                            m.jaje_l1_cd, case when :by_code then l.jaje_code end, m.jaje_name,
                                            l.balju_list_idx) as seq,
           coalesce(m.jaje_name, l.jaje_code) as jaje_name, m.standard_type, m.store_account_yn, m.release_unit, m.weight_unit,
           case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as gubun_unit_text,
           case when l.create_seq <> 0 then '*' end as create_seq_text, trunc(l.unit_qty, 1) as d_unit_qty,
           z.center_name, (select min(baesongcourse_name) from ecm_baesongcourse
                           where franchise_idx = l.franchise_idx and baesongcourse_code = l.baesong_idx) as baesongcourse_name,
           l.release_price * :prices as grelease_price, l.money_sum * :prices as gmoney_sum,
           l.tax_sum * :prices as gtax_sum, l.total_sum * :prices as gtotal_sum,
           l.money_sum * :amounts as money, l.tax_sum * :amounts as tax, l.total_sum * :amounts as total
    from erp_store_balju_list_temp l
    left join ecm_jaje_master m on m.franchise_idx = l.franchise_idx and m.jaje_code = l.jaje_code
    left join ecm_controlcenter z on z.franchise_idx = l.franchise_idx and z.center_code = l.center_code
    where l.group_temp_idx = :work and l.deleting_yn = 'N'
    order by seq)";

// The quantity in weight units stays.
static constexpr auto writeUnit = R"(
    update erp_store_balju_list_temp
    set unit_qty = case :value when 'W' then weight_in('R', unit_qty, release_weight)
                               else trim_scale(unit_qty / known_weight(release_weight)) end,
        unit_gubun = :value, change_yn = 'Y'
    where group_temp_idx = :group_temp_idx and balju_list_idx = :balju_list_idx)";

EntryDialog::EntryDialog(const char* name, QWidget* owner, const Entry& entry)
    : Dialog(owner),
      entry_(entry),
      isEditable_(isEditable(entry)),
      form_(makeForm()),
      work_({.tables = {{"erp_store_balju_list_temp", "group_temp_idx"}}}, entry.group),
      history_(entry, name)
{
    setObjectName(name);
    setWindowTitle(QString("매장 %1 등록").arg(traitsOf(entry.kind).word));
    grid_->setObjectName("DBAdvGrid1");
    grid_->setKey({"balju_list_idx"});
    grid_->setFooterLabel("합   계");
    if (entry_.isNew && !IsStoreLogin() && !(entry_.isOrder() && IsCenterOrderFranchiseKey()))
        pickStore_ = ui::makeButton("BtnStore", "매장 선택", [this] { pickStore(); });
}

void EntryDialog::begin()
{
    if (!entry_.isNew) {
        takeHeader();
        loadLines(entry_);
        work_.countAsRead();
        showStore();
    } else if (!entry_.store.isEmpty()) {
        setStore(entry_.store, GetStoreName(entry_.store));
    }
}

bool EntryDialog::isShipDayFixed() const
{
    if (!entry_.isOrder()) return IsStoreLogin();
    const bool isAllowed = IsStoreOptionOn("BALJU_STORE_CHULGO_EDIT");
    if (entry_.isByTouch)
        return (!entry_.isNew && IsClientEOrTest()) || !(isAllowed || KeepsFormShipDayOpen());
    return IsStoreLogin() && !IsFreeShipDayClient() &&
           (IsFixedShipDayClient() || !isAllowed || !entry_.onlyMaterial.isEmpty());
}

// In the calendar of the franchise, not by typing.
bool EntryDialog::choosesShipDay() const
{
    return ChoosesShipDayByCalendar() && !isShipDayFixed();
}

Form* EntryDialog::makeForm()
{
    const auto& saved = entry_.saved;
    const bool isStore = IsStoreLogin();
    const bool isKindFixed = (saved && (!isEditable_ || !CanChangeOrderKind())) ||
                             (IsWelfareOrderClient() && (saved || !entry_.isOrder()));
    Choices kinds = entry_.isOutsideWindow ? storeOrderKindChoices() : orderKindChoices();
    if (saved && std::ranges::find(kinds, saved->text("jeonpyo_kind"), &Choice::code) == kinds.end())
        kinds += Choice{saved->text("jeonpyo_kind"), "미지정"};
    const QString note = !entry_.isOrder()  ? traitsOf(entry_.kind).word + "사유"
                         : entry_.isByTouch ? QString("메모")
                                            : QString("설명");
    const auto field = [](const char* column, const char* object, const QString& label,
                          const Field::Type& type, bool isReadOnly) {
        Field field(column, object, label, type);
        return isReadOnly ? field.readOnly() : field;
    };
    Field shipDay = field("chulgo_date", "EditChulgoDate", "출고일", Field::Date, isShipDayFixed());
    if (choosesShipDay()) shipDay.untyped();
    auto* form = new Form(
        {field("jeonpyo_code", "EditJeonPyoCode", "전표번호", 12, true),
         field("store_nm", "EditStoreIdx", "매장명", {}, true).beside(),
         field("jeonpyo_state", "EditJeonPyoState", "전표상태", statesOf(entry_.kind), true).beside(),
         field("jeonpyo_kind", "EditJeonPyoKind", "전표종류", kinds, isKindFixed)
             .onChange([this](Form&) { followKind(); })
             .beside(),
         field("balju_date", "EditBaljuDate", "발주일", Field::Date, isStore),
         field("balju_time", "EditBaljuTime", "시간", 8, isStore).beside(), shipDay.beside(),
         field("note", "EditNote", note, {}, !isEditable_)},
        {required("jeonpyo_code", "번표번호를 확인해주십시오."),
         required("jeonpyo_state", "전표상태를 선택해주십시오."),
         required("jeonpyo_kind", "전표종류를 선택해주십시오."),
         {"balju_time",
          [](const Form& form) { return QTime::fromString(form.value("balju_time"), "HH:mm:ss").isValid(); },
          "발주 시간을 확인해주십시오."}});
    if (saved) {
        form->load(*saved);
    } else {
        form->setValue("jeonpyo_code", entry_.voucher);
        form->setValue("jeonpyo_state", entry_.state);
    }
    return form;
}

QPushButton* EntryDialog::makeDeliveryButton(const QString& caption)
{
    return ui::makeButton("BtnBaesongView", choosesShipDay() ? "날짜선택" : caption, [this] {
        takeHeader();
        if (entry_.store.isEmpty())
            ShowMsg("매장을 먼저 선택해주십시오.");
        else if (!choosesShipDay())
            ShowDeliveryCourseInfo(entry_.store, entry_.givenCenter);
        else if (const auto day = ShowFranchiseCalendar(form_->control("chulgo_date"), entry_.shipDay,
                                                        entry_.store, entry_.orderKind))
            form_->setValue("chulgo_date", day->toString(Qt::ISODate));
    });
}

void EntryDialog::pickStore()
{
    QString brand, store = entry_.store, name;
    if (!ShowStoreInfoList(brand, store, name) || store == entry_.store) return;
    if (work_.hasChanges() && !mayReplaceWork()) return;
    try {
        setStore(store, name);
    } catch (const db::Error& error) {
        entry_.store.clear(); // the lines may still be those of the other one
        form_->setValue("store_nm", {});
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

// A copied order may name materials that have been stopped since.
static void tellOfStopped(const Entry& copy)
{
    const QString names = LookupFieldValue(R"(
        select string_agg(distinct m.jaje_name, ', ')
        from erp_store_balju_list_temp join ecm_jaje_master m using (franchise_idx, jaje_code)
        where group_temp_idx = :group and m.jaje_use_yn = '1')",
                                           {{"group", copy.group}});
    if (!names.isEmpty()) ShowMsg("사용 중지된 자재가 있습니다. 확인해주십시오.\r" + names);
}

// The lines and days of a new voucher are those of its store.
void EntryDialog::setStore(const QString& store, const QString& name)
{
    const bool isTyped = form_->hasChanges();
    entry_.store = store;
    form_->setValue("store_nm", name);
    findDates();
    takeHeader();
    work_.clear();
    loadLines(entry_);
    if (entry_.isOrder() && IsCenterOrderFranchiseKey())
        tenant().exec("call sp_store_balju_royalty(:group, :voucher, :franchise, :store)",
                      {{"group", entry_.group}, {"voucher", entry_.voucher}, {"store", store}});
    work_.countAsRead();
    showStore();
    if (!isTyped) form_->countAsRead(); // its days come with the store
    if (!entry_.copied.isEmpty()) tellOfStopped(entry_);
}

void EntryDialog::findDates()
{
    entry_.delivery = deliveryOf(entry_);
    std::optional<OrderDates> dates;
    const OrderDates now{entry_.opened, entry_.opened};
    // Where materials have calendars of their own, a closed course is nothing to tell of.
    const bool isQuiet = IsClientEOrTest() && (IsStoreLogin() || entry_.isByTouch);
    if (!entry_.isOrder() || (entry_.isOutsideWindow && IsStoreLogin()))
        dates = now;
    else if (!isQuiet || hasOpenOrderWindow(entry_.store, entry_.givenCenter))
        dates = GetDeliveryDates(entry_.store, entry_.givenCenter);
    else if (!IsStoreLogin())
        dates = now;
    hasShipDay_ = dates.has_value();
    form_->control("chulgo_date")->setVisible(hasShipDay_);
    if (!dates) return;
    entry_.windowDay = dates->shipped.date();
    form_->setValue("balju_date", dates->ordered.date().toString(Qt::ISODate));
    form_->setValue("balju_time", dates->ordered.toString("HH:mm:ss"));
    form_->setValue("chulgo_date", entry_.windowDay.toString(Qt::ISODate));
}

// Some kinds of order have prices of their own, some are shipped later than others, some need not be
// submitted.
void EntryDialog::followKind()
{
    if (IsWelfareOrderClient()) {
        takeHeader();
        showPricesOfKind();
    }
    if (!entry_.isOrder() || !IsStoreLogin()) return;
    const QString kind = form_->value("jeonpyo_kind");
    if (IsWelfareOrderClient() && entry_.isNew && !entry_.isByTouch) {
        entry_.state = kind == "G" ? "N" : "Y";
        form_->setValue("jeonpyo_state", entry_.state);
    }
    if (!ChoosesShipDayByCalendar()) return;
    const QString first = GetOrderOutgoingDate(entry_.store, kind);
    if (first <= form_->value("chulgo_date")) return;
    form_->setValue("chulgo_date", first);
    ShowMsg("출고일이 재조정되었습니다.");
}

void EntryDialog::fixKind()
{
    if (IsWelfareOrderClient()) form_->control("jeonpyo_kind")->setEnabled(false);
}

void EntryDialog::refresh()
{
    const auto value = [this](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "work") return entry_.group;
        if (name == "by_touch") return entry_.isByTouch;
        if (name == "by_code") return GoodsSortOption.is("CODE_SORT");
        return {};
    };
    grid_->load(lines, collectValues(lines, {value}));
}

bool EntryDialog::mayChange()
{
    if (!IsServerConnected()) return false;
    return (isEditable_ && isEditable(entry_)) || refuse("보기만 가능합니다.");
}

bool EntryDialog::isFixed(const db::Row& row) const
{
    const QString mayOrder = row.text("store_account_yn");
    return IsCenterOrderFranchiseKey() && (mayOrder == "0" || (entry_.isByTouch && mayOrder.isEmpty()));
}

bool EntryDialog::write(const CellEdit& edit, const QString& value)
{
    return grid_->write(grid_->currentLine(), edit, value);
}

bool EntryDialog::maySwitchUnits()
{
    return !IsCollectionReportClient() && !IsWelfareOrderClient();
}

void EntryDialog::switchUnit()
{
    const auto row = grid_->currentRow();
    if (!row || !maySwitchUnits() || isFixed(*row) || !mayChange()) return;
    QString unit = row->text("unit_gubun");
    if (!ShowUnitPicker(row->text("franchise_idx"), row->text("jaje_code"), unit)) return;
    ui::keepInput(); // the quantity follows
    write({"unit_gubun", writeUnit}, unit);
}

void EntryDialog::sumHiddenMoney(grid::Column& quantity, grid::Column& money, grid::Column& tax,
                                 grid::Column& total)
{
    if (IsBaljuMoneyShown()) return;
    quantity.sumOf("jaje_qty");
    money.sumOf("money");
    tax.sumOf("tax");
    total.sumOf("total");
}

void EntryDialog::takeHeader()
{
    entry_.orderKind = form_->value("jeonpyo_kind");
    entry_.note = form_->value("note").trimmed();
    entry_.ordered = QDateTime(QDate::fromString(form_->value("balju_date").left(10), Qt::ISODate),
                               QTime::fromString(form_->value("balju_time"), "HH:mm:ss"));
    entry_.shipDay = hasShipDay_ ? QDate::fromString(form_->value("chulgo_date"), Qt::ISODate) : QDate();
}

QString EntryDialog::whatIsMissing() const
{
    if (!entry_.isNew) return {};
    if (entry_.store.isEmpty()) return "매장명을 확인해주십시오.";
    if (!entry_.shipDay.isValid()) return "배송코스를 확인해주십시오.";
    if (grid_->lineCount() == 0) return "자재 등록이 존재하지 않습니다.";
    return isCopyOfCenter(entry_) ? QString() : "전표복사할 매장의 센터가 다릅니다.";
}

// Courses with orders of their own and materials with a calendar don't go by the day that was typed. What
// head office enters while such a course is closed would leave today.
static void tellOfOtherDays(const Entry& entry)
{
    if (!entry.isOrder()) return;
    try {
        const QString others = LookupFieldValue(
            R"(
            select string_agg(concat(jeonpyo_code, ' ', chulgo_date), E'\n' order by jeonpyo_code)
            from erp_store_balju
            where group_idx = :group and chulgo_date <> :day
              and (:is_typed or chulgo_date = sysdate()::date and :own_store::text is null
                                and jeonpyo_option is distinct from 'B' -- by its calendar
                                and not exists (select from open_courses(:franchise, baesong_idx, :center))))",
            {{"group", entry.group},
             {"day", entry.shipDay},
             {"is_typed", entry.shipDay != entry.windowDay},
             {"center", centerOfCourses(entry.givenCenter)}});
        if (!others.isEmpty())
            ShowMsg("입력한 출고일과 다른 날에 출고되는 전표가 있습니다. 확인해주십시오.\r" + others);
    } catch (const db::Error& error) { // it is saved all the same
        qWarning("ship days of %s: %s", qPrintable(entry.group), error.what());
    }
}

bool EntryDialog::store()
{
    // Head office may still move the days of a voucher whose lines are settled.
    const bool mayChangeLines = isEditable_ && isEditable(entry_);
    if (!mayChangeLines && (IsStoreLogin() || (IsWelfareOrderClient() && !entry_.isByTouch)))
        return refuse("보기만 가능합니다.");
    if (const QString missing = whatIsMissing(); !missing.isEmpty()) return refuse(missing);
    if (!form_->check() || (IsStoreLogin() && !mayStoreSave())) return false;
    if (!entry_.isNew)
        return (mayChangeLines ? updateVoucher(entry_) : updateVoucherDates(entry_)) ||
               refuse("전표가 변경되어 저장하지 못하였습니다.\r화면을 닫고 다시 시도해주십시오.");
    Entry entry = entry_;
    if (!findCourseDays(entry)) return false;
    if (entry.isByTouch && SubmitsCoveredOrders() && submitsItself(entry)) entry.state = "Y";
    if (!insertVouchers(entry)) return refuse("자재 등록이 존재하지 않습니다.");
    tellOfOtherDays(entry);
    return true;
}

void EntryDialog::save()
{
    if (!IsServerConnected()) return;
    takeHeader();
    try {
        if (store()) accept();
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다:%1", error);
    }
}

// Enter belongs to the field or cell that has the cursor. Escape gives up a cell; once too often it must not
// give up the order.
void EntryDialog::keyPressEvent(QKeyEvent* event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (!isEnter && !(event->key() == Qt::Key_Escape && isEditable_)) Dialog::keyPressEvent(event);
}

// False when there is no such voucher that the login may see.
static bool readSaved(Entry& entry)
{
    const db::Rows found = tenant().query(R"(
        select o.*, s.store_nm, to_char(o.balju_date, 'HH24:MI:SS') as balju_time
        from :headers o join store_scope(:user, for_vouchers => true) s on s.store_idx = o.store_idx
        where o.balju_idx = :voucher and (o.center_code = :center or :center is null))",
                                          {{"headers", db::Name(traitsOf(entry.kind).headers)},
                                           {"voucher", entry.voucher},
                                           {"center", IsCenterLogin() ? GetCenterCode() : QString()}});
    if (found.size() != 1) return false;
    const db::Row saved = found.first();
    entry.saved = saved;
    entry.store = saved.text("store_idx");
    entry.state = saved.text("jeonpyo_state");
    entry.center = entry.givenCenter = saved.text("center_code");
    if (!entry.isOrder()) return true;
    entry.course = saved.text("baesong_idx");
    entry.windowDay = saved.date("chulgo_date");
    if (IsStoreLogin() && IsClientEOrTest() && saved.text("jeonpyo_option") == "B")
        entry.onlyMaterial = saved.text("gubun");
    if (hasOwnDeliveryDays(entry.store)) entry.delivery = entry.course;
    return true;
}

QString enterVoucher(QWidget* owner, const Entry& asked, const std::function<int(const Entry&)>& show)
{
    if (!IsServerConnected()) return {};
    try {
        Entry entry = asked;
        entry.opened = GetServerDate();
        entry.group = GetSeqValue("G", "ERPSTOREBALJUTEMP");
        if (entry.isNew) {
            entry.voucher = GetSeqValue("I", "ERPSTOREBALJU");
            entry.state = entry.isOrder() && IsStoreLogin() && IsExtendedOrderKindFranchise() ? "N" : "Y";
            entry.center = GetCenterCode();
            if (IsStoreLogin()) entry.store = GetStoreIdx();
        }
        if (!entry.isNew && !readSaved(entry)) {
            if (auto* screen = qobject_cast<ReportScreen*>(owner)) screen->refresh();
            ShowMsg(voucherOvertaken);
            return {};
        }
        if (!entry.group.isEmpty() && !entry.voucher.isEmpty())
            return show(entry) == QDialog::Accepted ? entry.voucher : QString();
    } catch (const db::Error& error) {
        qWarning("voucher %s: %s", qPrintable(asked.voucher), error.what());
    }
    ShowMsg("데이터 조회에 실패하였습니다.");
    return {};
}

} // namespace ordering::orders
