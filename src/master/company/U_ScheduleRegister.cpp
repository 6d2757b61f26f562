#include "master/company/U_ScheduleRegister.h"

#include "common/choices.h"
#include "common/dm.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/goods_pickers.h"
#include "subjects/store_pickers.h"

namespace master::company {

static const ScheduleMembers scheduledStores{
    .label = "매장선택",
    .missing = "매장을 선택해주십시오.",
    .button = "BtnStoreSelect",
    .stored = {.table = "erp_schedule_type1_store",
               .parent = "schedule_idx",
               .column = "store_idx",
               .key = "schedule_type1_sidx",
               .sequence = "SCHEDULETYPE1STORE",
               .list = "erp_store_list_temp",
               .listed = "store_idx",
               .drawKey = NewStoreTempIdx,
               .clear = ClearStoreTempList},
    .fill = R"(insert into erp_store_list_temp (temp_idx, store_idx)
               select :temp_idx, store_idx from directory.ecm_store_info where brand_idx = :brand)",
    .tick = ShowStoreMultiSelect,
};

const ScheduleMembers scheduledGoods{
    .label = "상품선택",
    .missing = "상품을 선택해주십시오.",
    .button = "BtnGoodsSelect",
    .stored = {.table = "erp_schedule_type1_goods",
               .parent = "schedule_idx",
               .column = "prod_cd",
               .key = "schedule_type1_gidx",
               .sequence = "SCHEDULETYPE1GOODS",
               .list = "erp_goods_list_temp",
               .listed = "prod_cd",
               .drawKey = NewGoodsTempIdx,
               .clear = ClearGoodsTempList},
    .fill = R"(insert into erp_goods_list_temp (temp_idx, prod_cd)
               select :temp_idx, prod_cd from pi_master where store_idx = :brand)",
    .tick = ShowGoodsMultiSelect,
};

const ScheduleMembers scheduledDiscounts{
    .label = "할인선택",
    .missing = "할인코드를 선택해주십시오.",
    .button = "BtnDcCodeSelect",
    .stored = {.table = "erp_schedule_type2_dccode",
               .parent = "schedule_idx",
               .column = "dc_cd",
               .key = "schedule_type2_didx",
               .sequence = "SCHEDULETYPE2DCCODE",
               .list = "erp_dccode_list_temp",
               .listed = "dc_cd",
               .drawKey = NewDcCodeTempIdx,
               .clear = ClearDcCodeTempList},
    .fill = R"(insert into erp_dccode_list_temp (temp_idx, dcgrp_cd, dc_cd)
               select :temp_idx, dcgrp_cd, dc_cd from dc_code join dc_groupcode using (store_idx, dcgrp_cd)
               where store_idx = :brand)",
    .tick = ShowDcCodeMultiSelect,
};

const ScheduleMembers scheduledMenuItems{
    .label = "상품선택",
    .missing = "선택메뉴를 선택해주십시오.",
    .button = "BtnDcCodeSelect",
    .stored = {.table = "erp_schedule_type3_sltitem",
               .parent = "schedule_idx",
               .column = "prod_cd",
               .key = "schedule_type3_gidx",
               .sequence = "SCHEDULETYPE3SLTITEM",
               .list = "erp_pisltitem_list_temp",
               .listed = "prod_cd",
               .drawKey = NewMenuItemTempIdx,
               .clear = ClearMenuItemTempList},
    .fill = R"(insert into erp_pisltitem_list_temp (temp_idx, prod_cd)
               select :temp_idx, prod_cd from pi_master where store_idx = :brand and prod_gb in ('01', '09'))",
    .tick = ShowMenuItemMultiSelect,
};

namespace {

const Check brandChosen = chosen("brand_idx", "브랜드가 선택되지 않았습니다.");

// The field in which they are chosen, and an unseen one: unsaved ticks are typed work. Its list is empty
// until the picker is opened: the members of a schedule stay as they are then.
class MemberField {
  public:
    explicit MemberField(const ScheduleMembers& members) : members_(members), selection_(members.stored) {}

    QList<Field> fields()
    {
        return {Field(members_.stored.table, members_.label, 6)
                    .readOnly()
                    .button(members_.button, "선택하기", [this](Form& form) { choose(form); }),
                Field(changed_, {}).unseen().apart()};
    }

    Check check() const
    {
        return {
            {},
            [this](const Form& form) { return (!form.isNew() && !isTouched_) || !chosen(form).isEmpty(); },
            members_.missing};
    }

    void forget(Form& form)
    {
        if (isTouched_) selection_.clear();
        isTouched_ = false;
        showCount(form);
    }

    void save(const Form& form) const { selection_.save(form.code()); }

    QStringList chosen(const Form& form) const
    {
        return isTouched_ ? selection_.ticked() : selection_.savedOf(form.code());
    }

  private:
    // Each time it begins with what is saved.
    void choose(Form& form)
    {
        if (!brandChosen.holds(form)) return ShowMsg("브랜드를 선택해주십시오.");
        const QString brand = form.value("brand_idx");
        const auto fill = [&] {
            selection_.clear();
            tenant().exec(members_.fill, {{"temp_idx", selection_.key()}, {"brand", brand}});
            selection_.tickSaved(form.code());
        };
        if (!selection_ || !inTransaction(workFailed, fill)) return;
        members_.tick(selection_.key(), brand);
        isTouched_ = true;
        showCount(form);
    }

    void showCount(Form& form) const
    {
        form.setValue(members_.stored.table, countText([&] { return int(chosen(form).size()); }));
        form.setValue(changed_, countText([&] { return selection_.countChanged(); }));
    }

    const ScheduleMembers& members_;
    const QByteArray changed_ = members_.stored.column + QByteArray("_changed");
    Selection selection_;
    bool isTouched_ = false;
};

// The time box begins with the present one. Whoever only chooses a later day means its morning.
bool isTimeMeant(const Form& form)
{
    return !form.isNew() || form.hasChanged("notify_time") ||
           form.value("notify_day") <= QDate::currentDate().toString(Qt::ISODate);
}

// At the end of a month, whoever types only the day of the next one gets this month's: all stores would sell
// at the new prices at once.
Check dayIsNotPast()
{
    const auto holds = [](const Form& form) {
        return form.value("notify_day") >= QDate::currentDate().toString(Qt::ISODate);
    };
    return asking(
        {"notify_day", holds, "%notify_day%은 지난 날짜이므로 매장에 바로 적용됩니다.\r저장하시겠습니까?"},
        {"notify_day"});
}

// A schedule takes what the brand has at its time: with two of them the price for the holidays comes days too
// soon. None waits where most stores sell the dish as the brand has it; a few have prices of their own.
Check goodsWaitOnce(const MemberField& stores, const MemberField& goods)
{
    const auto holds = [&](const Form& form) {
        if (!form.has("prod_cd_changed")) return true; // discounts have days of their own
        const char* alsoWaiting = R"(
            select from erp_schedule join erp_schedule_type1_store using (schedule_idx)
            join (select schedule_idx, prod_cd from erp_schedule_type1_goods
                  union all select schedule_idx, prod_cd from erp_schedule_type3_sltitem) goods using (schedule_idx)
            join pi_master next on (next.store_idx, next.prod_cd) = (brand_idx, goods.prod_cd)
            left join pi_master sold on (sold.store_idx, sold.prod_cd) = (erp_schedule_type1_store.store_idx, goods.prod_cd)
            where schedule_state = 'READY' and schedule_idx is distinct from :schedule and notify_date::date <> :day::date
              and erp_schedule_type1_store.store_idx = any(:stores) and goods.prod_cd = any(:goods)
            group by goods.prod_cd
            having 2 * count(*) filter (where (next.sal_tot_amt, next.use_yn) is distinct from
                                              (sold.sal_tot_amt, sold.use_yn)) > count(*)
            limit 1)";
        return tenant()
            .query(alsoWaiting, {{"schedule", form.code()},
                                 {"day", form.value("notify_day")},
                                 {"stores", stores.chosen(form)},
                                 {"goods", goods.chosen(form)}})
            .isEmpty();
    };
    return asking(
        {{},
         holds,
         "같은 매장의 같은 상품이 다른 날짜의 예약에도 있습니다.\r지금 본사에 입력된 판매가와 사용여부가 "
         "더 이른 날짜부터 적용됩니다.\r저장하시겠습니까?"},
        {"notify_day", "store_idx_changed", "prod_cd_changed"});
}

// The lock waits for a job that is carrying the schedule out, and keeps the next one waiting.
bool isStillWaiting(const Form& form)
{
    return form.isNew() || form.exec("select from erp_schedule where schedule_idx = :schedule_idx and "
                                     "schedule_state = 'READY' for update") > 0;
}

QString writeHeader(const Form& form)
{
    db::Params values = form.values();
    if (form.isNew() || form.hasChanged("notify_day") || form.hasChanged("notify_time"))
        values += {"notify_date", form.value("notify_day") + ' ' + form.value("notify_time")};
    if (form.isNew()) return form.rows().insert(values);
    form.rows().update(form.code(), values);
    return form.code();
}

} // namespace

QString OpenScheduleEditor(const ScheduleEditor& editor, const QString& schedule)
{
    if (!IsServerConnected()) return {};
    MemberField stores(scheduledStores), items(*editor.items);
    const auto forget = [&](Form& form) {
        stores.forget(form);
        items.forget(form);
    };
    const auto saveMembers = [&](const Form& form) {
        stores.save(form);
        items.save(form);
    };
    return editRow(
        {.name = editor.name,
         .title = editor.title,
         .stored =
             Stored{.table = "erp_schedule",
                    .code = "schedule_idx",
                    .codes = {.by = CodeRule::Sequence, .sequence = "SCHEDULE"},
                    .stamps = {stamp::value("schedule_type", editor.type).whenNew(),
                               stamp::value("schedule_state", "READY").whenNew(),
                               stamp::time("create_date").whenNew(), stamp::user("create_user").whenNew(),
                               stamp::time("modify_date"), stamp::user("modify_user")},
                    .write = writeHeader,
                    .alsoSave = saveMembers},
         .fields =
             QList{Field("schedule_title", "EditScheduleTitle", "제       목"),
                   Field("notify_day", "EditNotifyDate", "적용날짜", Field::Date).apart(),
                   Field("notify_time", "EditNotifyTime", "", Field::Time)
                       .storedAs("HH:mm:ss")
                       .initially(QTime::currentTime().toString("HH:mm:ss"))
                       .beside()
                       .apart(),
                   Field("brand_idx", "EditBrandIdx", "브  랜  드", brandChoices()).fixed().onChange(forget),
                   Field("schedule_note", "EditScheduleNote", "설        명", Field::Memo).upTo(400)} +
             stores.fields() + items.fields(),
         .checks = {required("schedule_title", "제목을 확인해주십시오."),
                    brandChosen,
                    stores.check(),
                    items.check(),
                    dayIsNotPast(),
                    asking({"notify_time", isTimeMeant,
                            "%notify_day% %notify_time%부터 적용됩니다.\r저장하시겠습니까?"}),
                    goodsWaitOnce(stores, items),
                    {{}, isStillWaiting, "진행 또는 완료된 상태이므로 수정이 불가능합니다."}},
         .statement = R"(
             select *, notify_date::date as notify_day, notify_date::time as notify_time
             from erp_schedule where schedule_idx = :schedule_idx and franchise_idx = :franchise)",
         .texts = {"등록 작업이 성공하였습니다.", "등록 작업이 실패하였습니다.",
                   "수정 작업이 성공하였습니다.", "수정 작업이 실패하였습니다."},
         .onOpen = [&](FormDialog& dialog) { forget(dialog.form()); }},
        schedule);
}

} // namespace master::company
