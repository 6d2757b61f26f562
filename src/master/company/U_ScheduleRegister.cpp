#include "master/company/U_ScheduleRegister.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/lookups.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/goods_pickers.h"
#include "subjects/store_pickers.h"

namespace company {

static const ScheduleMembers scheduledStores{
    .label = "매장선택",
    .missing = "매장을 선택해주십시오.",
    .button = "BtnStoreSelect",
    .table = "erp_schedule_type1_store",
    .key = "schedule_type1_sidx",
    .sequence = "SCHEDULETYPE1STORE",
    .columns = "store_idx",
    .candidates = "select store_idx from directory.ecm_store_info where brand_idx = :brand",
    .list = "erp_store_list_temp",
    .drawKey = NewStoreTempIdx,
    .clear = ClearStoreTempList,
    .tick = ShowStoreMultiSelect,
};

const ScheduleMembers scheduledGoods{
    .label = "상품선택",
    .missing = "상품을 선택해주십시오.",
    .button = "BtnGoodsSelect",
    .table = "erp_schedule_type1_goods",
    .key = "schedule_type1_gidx",
    .sequence = "SCHEDULETYPE1GOODS",
    .columns = "prod_cd",
    .candidates = "select prod_cd from pi_master where store_idx = :brand",
    .list = "erp_goods_list_temp",
    .drawKey = NewGoodsTempIdx,
    .clear = ClearGoodsTempList,
    .tick = ShowGoodsMultiSelect,
};

const ScheduleMembers scheduledDiscounts{
    .label = "할인선택",
    .missing = "할인코드를 선택해주십시오.",
    .button = "BtnDcCodeSelect",
    .table = "erp_schedule_type2_dccode",
    .key = "schedule_type2_didx",
    .sequence = "SCHEDULETYPE2DCCODE",
    .columns = "dcgrp_cd, dc_cd",
    .candidates = "select dcgrp_cd, dc_cd from dc_code join dc_groupcode using (store_idx, dcgrp_cd) "
                  "where store_idx = :brand",
    .list = "erp_dccode_list_temp",
    .drawKey = NewDcCodeTempIdx,
    .clear = ClearDcCodeTempList,
    .tick = ShowDcCodeMultiSelect,
};

const ScheduleMembers scheduledMenuItems{
    .label = "상품선택",
    .missing = "선택메뉴를 선택해주십시오.",
    .button = "BtnDcCodeSelect",
    .table = "erp_schedule_type3_sltitem",
    .key = "schedule_type3_gidx",
    .sequence = "SCHEDULETYPE3SLTITEM",
    .columns = "prod_cd",
    .candidates = "select prod_cd from pi_master where store_idx = :brand and prod_gb in ('01', '09')",
    .list = "erp_pisltitem_list_temp",
    .drawKey = NewMenuItemTempIdx,
    .clear = ClearMenuItemTempList,
    .tick = ShowMenuItemMultiSelect,
};

namespace {

const Check brandChosen = chosen("brand_idx", "브랜드가 선택되지 않았습니다.");

// What the user ticks while the editor is open. Its list is empty until the picker is opened: the members of
// a schedule stay as they are then.
class Selection {
  public:
    explicit Selection(const ScheduleMembers& members)
        : members_(members), list_(members.drawKey(), members.clear)
    {
    }

    Field field()
    {
        return Field(members_.table, members_.label, 6)
            .readOnly()
            .button(members_.button, "선택하기", [this](Form& form) { choose(form); });
    }

    Check check() const
    {
        return {{},
                [this](const Form& form) { return (!form.isNew() && !isTouched_) || count(form) > 0; },
                members_.missing};
    }

    void forget(Form& form)
    {
        if (std::exchange(isTouched_, false)) list_.clear();
        showCount(form);
    }

    // Members that are no candidates any more stay.
    void save(const Form& form) const
    {
        run(form, R"(
            with unticked as (delete from :members
                              where schedule_idx = :schedule_idx
                                and ($) in (select $ from :list where temp_idx = :temp_idx and check_value = 0))
            insert into :members (:key, schedule_idx, $)
            select sql_get_seq('I', :sequence, 5), :schedule_idx, $
            from :list
            where temp_idx = :temp_idx and check_value = 1
              and ($) not in (select $ from :members where schedule_idx = :schedule_idx))");
    }

  private:
    // Each time it begins with what is saved.
    void choose(Form& form)
    {
        if (!brandChosen.holds(form)) return void(ShowMsg("브랜드를 선택해주십시오."));
        const bool isFilled = list_ && inTransaction(workFailed, [&] {
                                  run(form, "delete from :list where temp_idx = :temp_idx");
                                  run(form, R"(
                insert into :list (temp_idx, $, check_value)
                select :temp_idx, $, (($) in (select $ from :members where schedule_idx = :schedule_idx))::integer
                from ()" + members_.candidates + ") candidate");
                              });
        if (!isFilled) return;
        members_.tick(list_.key(), form.value("brand_idx"));
        isTouched_ = true;
        showCount(form);
    }

    int count(const Form& form) const
    {
        return run(form, isTouched_ ? "select from :list where temp_idx = :temp_idx and check_value = 1"
                                    : "select from :members where schedule_idx = :schedule_idx")
            .size();
    }

    void showCount(Form& form) const
    {
        try {
            form.setValue(members_.table, QString("%1개").arg(count(form)));
        } catch (const db::Error& error) {
            qWarning("members of a schedule not counted: %s", error.what());
        }
    }

    // "$" stands for the columns that name a member.
    db::Rows run(const Form& form, QByteArray statement) const
    {
        const db::Params known{{"members", db::Name(members_.table)},
                               {"key", db::Name(members_.key)},
                               {"sequence", members_.sequence},
                               {"list", db::Name(members_.list)},
                               {"temp_idx", list_.key()},
                               {"schedule_idx", form.code()},
                               {"brand", form.value("brand_idx")}};
        statement.replace('$', members_.columns);
        return readRows(statement, collectValues(statement, {[&](const QByteArray& name) {
                                                     return valueIn(known, name);
                                                 }}));
    }

    const ScheduleMembers& members_;
    const WorkList list_;
    bool isTouched_ = false;
};

// The lock waits for a job that is carrying the schedule out, and keeps the next one waiting.
bool isStillWaiting(const Form& form)
{
    return form.isNew() || form.exec("select from erp_schedule where schedule_idx = :schedule_idx and "
                                     "schedule_state = 'READY' for update") > 0;
}

QString writeHeader(const Form& form)
{
    const db::Params values =
        form.values() +
        db::Params{{"notify_date", form.value("notify_day") + ' ' + form.value("notify_time")}};
    if (form.isNew()) return form.rows().insert(values);
    form.rows().update(form.code(), values);
    return form.code();
}

} // namespace

QString OpenScheduleEditor(const ScheduleEditor& editor, const QString& schedule)
{
    if (!IsServerConnected()) return {};
    Selection stores(scheduledStores), items(*editor.items);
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
         .stored = {.table = "erp_schedule",
                    .code = "schedule_idx",
                    .codes = {.by = CodeRule::Sequence, .sequence = "SCHEDULE"},
                    .stamps = {stamp::value("schedule_type", editor.type).whenNew(),
                               stamp::value("schedule_state", "READY").whenNew(),
                               stamp::time("create_date").whenNew(), stamp::user("create_user").whenNew(),
                               stamp::time("modify_date"), stamp::user("modify_user")},
                    .write = writeHeader,
                    .alsoSave = saveMembers},
         .fields = {Field("schedule_title", "EditScheduleTitle", "제       목"),
                    Field("notify_day", "EditNotifyDate", "적용날짜", Field::Date).apart(),
                    Field("notify_time", "EditNotifyTime", "", Field::Time)
                        .storedAs("HH:mm:ss")
                        .initially(QTime::currentTime().toString("HH:mm:ss"))
                        .beside()
                        .apart(),
                    Field("brand_idx", "EditBrandIdx", "브  랜  드", brandChoices()).fixed().onChange(forget),
                    Field("schedule_note", "EditScheduleNote", "설        명", Field::Memo).upTo(400),
                    stores.field(), items.field()},
         .checks = {required("schedule_title", "제목을 확인해주십시오."),
                    brandChosen,
                    stores.check(),
                    items.check(),
                    {{}, isStillWaiting, "진행 또는 완료된 상태이므로 수정이 불가능합니다."}},
         .statement = R"(
             select *, notify_date::date as notify_day, notify_date::time as notify_time
             from erp_schedule where schedule_idx = :schedule_idx and franchise_idx = :franchise)",
         .texts = {"등록 작업이 성공하였습니다.", "등록 작업이 실패하였습니다.",
                   "수정 작업이 성공하였습니다.", "수정 작업이 실패하였습니다."},
         .onOpen = [&](FormDialog& dialog) { forget(dialog.form()); }},
        schedule);
}

} // namespace company
