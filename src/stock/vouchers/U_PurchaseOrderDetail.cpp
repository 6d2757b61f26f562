#include "stock/vouchers/U_PurchaseOrderDetail.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/money.h"
#include "common/switches.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/forms/form.h"
#include "stock/vouchers/U_EcmJajeMasterSelect2.h"
#include "stock/vouchers/voucher_lines.h"
#include "subjects/material_boxes.h"
#include "subjects/partner_pickers.h"

#include <QBoxLayout>
#include <QGroupBox>

using grid::Column, grid::Money, grid::Sum;

namespace {

constexpr grid::Format quantity = grid::Money.places(1, 3);

const Work workLines{.tables = {{"erp_purchase_order_list_temp", "group_temp_idx"}}, .fill = R"(
    insert into erp_purchase_order_list_temp
        (group_temp_idx, purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
         release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx,
         db_state, change_yn, deleting_yn)
    select :work, purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun, unit_qty, jaje_qty,
           release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum, ori_purchase_order_list_idx,
           'UPDATE', 'N', 'N'
    from erp_purchase_order_list where purchase_order_idx = :voucher and form_types = :form)"};

const stock::vouchers::LineEditor editor{.vouchers = nullptr,
                                         .key = "group_temp_idx",
                                         .lines = "erp_purchase_order_list_temp",
                                         .lineKey = "purchase_order_list_idx",
                                         .follow = R"(
    update :lines set change_yn = 'Y' where :key = :voucher and :line_key = :line_idx)"};

constexpr auto readHeader = R"(
    select h.purchase_order_idx, h.jeonpyo_state, h.purchase_code, p.purchase_name, h.center_code, c.center_name, h.note,
           h.ipgo_pre_date, h.upd_date, case :form when '2' then h.ipgo_date else h.balju_date end as day
    from erp_purchase_order h
    left join ecm_purchasecompany p using (franchise_idx, purchase_code)
    left join ecm_controlcenter c using (franchise_idx, center_code)
    where h.purchase_order_idx = :voucher and franchise_idx = :franchise)";

constexpr auto readLines = R"(
    select w.group_temp_idx as voucher, w.purchase_order_list_idx as line_idx, w.jaje_code, m.jaje_name, m.standard_type,
           m.release_unit, m.weight_unit, m.release_weight as weight_now, box.weight as release_weight, w.unit_gubun,
           w.unit_qty,
           case w.unit_gubun when 'R' then m.release_unit else m.weight_unit end as unit_gubun_text,
           case when w.form_types <> '2' then w.unit_qty
                when l.late_date is null then quantity_in_unit(o.jaje_qty, w.unit_gubun, box.weight) end as balju_qty,
           w.release_price * :purchase_prices as release_price, w.money_sum * :purchase_prices as money_sum,
           w.tax_sum * :purchase_prices as tax_sum, w.total_sum * :purchase_prices as total_sum
    from erp_purchase_order_list_temp w
    join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = w.jaje_code
    left join erp_purchase_order_list l using (purchase_order_list_idx)
    left join erp_purchase_order_list o on o.purchase_order_list_idx = w.ori_purchase_order_list_idx,
    lateral weight_of_line(o.unit_gubun, o.unit_qty, o.jaje_qty, m.release_weight) box (weight) -- as it was ordered
    where w.group_temp_idx = :work and w.deleting_yn = 'N'
    order by m.jaje_name, w.purchase_order_list_idx)";

constexpr auto insertHeader = R"(
    insert into erp_purchase_order
        (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types, jeonpyo_state, note, ipgo_pre_date,
         money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
    values (:voucher, :franchise, :purchase_code, :center_code, :form, 'Y', :note, :ipgo_pre_date, 0, 0, 0, :user,
            sysdate(), :user, sysdate()))";

constexpr auto updateHeader = R"(
    update erp_purchase_order
    set note = :note, ipgo_pre_date = :ipgo_pre_date, upd_id = :user, upd_date = sysdate(),
        :day_column = coalesce(:day::date, :day_column)
    where purchase_order_idx = :voucher and jeonpyo_state = :jeonpyo_state and upd_date is not distinct from :upd_date)";

// What the boxes above the lines ask about.
struct Locks {
    bool partners = false; // supplier and centre stay once there are lines
    bool day = true;       // until the voucher has one
};

Field::Reaction finding(decltype(SelectControlCenter) select, const char* codeField, const char* nameField)
{
    return [select = *select, codeField, nameField](Form& form) {
        QString code = form.value(codeField), name;
        if (!select(GetFranchiseIdx(), code, name)) return;
        form.setValue(codeField, code);
        form.setValue(nameField, name);
    };
}

QList<Field> fieldsOf(PurchaseForm kind, const std::shared_ptr<const Locks>& locks)
{
    return {Field("purchase_order_idx", "EditOrderIdx", "전표번호").readOnly(),
            Field("purchase_name", "EditPurchase", "매입처")
                .filledBy("BtnFindPurchase", "찾기",
                          finding(SelectPurchaseCompany, "purchase_code", "purchase_name"))
                .closedWhen([locks](const Form&) { return locks->partners; })
                .beside(),
            Field("center_name", "EditCenter", "물류센터")
                .filledBy("BtnFindCenter", "찾기", finding(SelectControlCenter, "center_code", "center_name"))
                .closedWhen([locks](const Form&) { return locks->partners || IsCenterLogin(); })
                .beside(),
            Field("note", "EditNote", "설         명"),
            Field("day", "EditDate", nameOf(kind) + "일자", Field::Date)
                .optional()
                .closedWhen([locks](const Form&) { return locks->day; })
                .beside(),
            Field("ipgo_pre_date", "EditIpgoPreDate", "입고예정일", Field::Date).beside(),
            Field("purchase_code", "").unseen(),
            Field("center_code", "").unseen()};
}

// Works on copies of the lines; only "저장" touches the voucher.
class TfmPurchaseOrderDetail : public FormDialog {
  public:
    TfmPurchaseOrderDetail(QWidget* owner, PurchaseForm kind,
                           const std::shared_ptr<Locks>& locks = std::make_shared<Locks>())
        : FormDialog("TfmPurchaseOrderDetail", nameOf(kind) + " 전표", fieldsOf(kind, locks),
                     {whenNew(required("purchase_code", "매입처를 확인해주십시오.")),
                      whenNew(required("center_code", "물류센터를 확인해주십시오.")),
                      required("day", "날짜를 입력하세요.")},
                     owner),
          kind_(kind),
          locks_(locks)
    {
        setButtons({"저장"});
        save = [this](Form&) { return write(); };
        add(buildLines());
        ui::sizeWindow(*this, {980, 600});
    }

    QString run(const QString& voucher)
    {
        voucher_ = voucher.isEmpty() ? GetSeqValue("I", "ERPSTOREBALJULIST") : voucher;
        const db::Params given{{"voucher", voucher_}, {"form", codeOf(kind_)}, {"work", work_.key()}};
        form().given += given;
        form().given += {"day_column", db::Name(kind_ == PurchaseForm::Receipt ? "ipgo_date" : "balju_date")};
        if (voucher_.isEmpty()) return {};
        voucher.isEmpty() ? begin() : read();
        if (!work_.prepare(valuesOf(given))) return {};
        staysOnEscape = isOpen();
        if (staysOnEscape) lines_->setEdits(edits());
        lines_->load(readLines, collectValues(readLines, {valuesOf(given)}));
        return exec() == Accepted ? voucher_ : QString();
    }

  private:
    bool hasChanges() const override { return FormDialog::hasChanges() || work_.hasChanges(); }
    QWidget* buildLines()
    {
        lines_->setObjectName("DBAdvGrid1");
        lines_->setColumns({Column("jaje_name", "자재명").width(170),
                            {"balju_qty", "발주수량", quantity, Sum},
                            {"unit_qty", "입고수량", quantity, Sum},
                            Column("unit_gubun_text", "단위").width(56),
                            Column("standard_type", "규격").width(100),
                            {"release_price", "단가", Money},
                            {"money_sum", "금액", Money.wide(86), Sum},
                            {"tax_sum", "부가세", Money, Sum},
                            {"total_sum", "합계", Money.wide(86), Sum}});
        lines_->setKey({"line_idx"});
        lines_->setFooterLabel("합   계");
        auto* list = new QGroupBox("자재목록");
        (new QVBoxLayout(list))->addWidget(lines_);

        auto* side = new QGroupBox("세부 정보");
        auto* buttons = new QVBoxLayout(side);
        const auto addButton = [&](const char* name, const QString& caption, bool isAllowed, auto act) {
            buttons->addWidget(ui::makeButton(name, caption, [this, isAllowed, act] {
                if (!finishTyping(*this) || !IsServerConnected()) return;
                if (!isAllowed || !isOpen()) return ShowMsg("보기만 가능합니다.");
                (this->*act)();
            }));
        };
        const bool hasOwnLines = kind_ != PurchaseForm::Receipt;
        addButton("BtnInsert", "등록", hasOwnLines, &TfmPurchaseOrderDetail::addLines);
        addButton("BtnSave", "수정", true, &TfmPurchaseOrderDetail::changeLine);
        addButton("BtnDelete", "삭제", hasOwnLines, &TfmPurchaseOrderDetail::removeLine);
        buttons->addStretch();

        auto* both = new QWidget;
        auto* row = new QHBoxLayout(both);
        row->setContentsMargins(0, 0, 0, 0);
        row->addWidget(list, 1);
        row->addWidget(side);
        return both;
    }

    static QList<CellEdit> edits()
    {
        QList<CellEdit> edits{editor.quantity(IsClientBOrTest()), editor.unit()};
        if (IsMoneyShown(MoneyOf::Purchases)) edits += editor.price();
        return edits;
    }

    void begin()
    {
        form().setValue("purchase_order_idx", voucher_);
        if (!IsCenterLogin()) return;
        form().setValue("center_code", GetCenterCode());
        form().setValue("center_name", GetCenterName());
    }

    void read()
    {
        isNew_ = false;
        open(readHeader, {{"voucher", voucher_}});
        locks_->day = form().value("day").isEmpty();
        fixPartners();
    }

    void fixPartners()
    {
        locks_->partners = true;
        form().setValue("purchase_code", form().value("purchase_code")); // the form asks its conditions again
    }

    bool isOpen() const
    {
        return isNew_ ||
               LookupFieldValue(
                   "select jeonpyo_state from erp_purchase_order where purchase_order_idx = :voucher",
                   {{"voucher", voucher_}}) == openStateOf(kind_);
    }

    void addLines()
    {
        if (!form().check({required("purchase_code", "매입처를 선택해주십시오."),
                           required("center_code", "물류센터를 선택해주십시오.")}) ||
            !ShowSupplierMaterialPicker(work_.key(), voucher_, kind_, form().value("purchase_code")))
            return;
        lines_->refresh();
        fixPartners();
    }

    // A price that nobody touched follows the unit, as the weight does; without a weight the unit stays.
    void changeLine()
    {
        const auto line = lines_->currentRow();
        if (!line) return;
        db::Decimal qty = line->decimal("unit_qty"), price = line->decimal("release_price");
        QString unit = line->text("unit_gubun");
        if (!ShowStoreBaljuInputBox(IsMoneyShown(MoneyOf::Purchases), qty, price, line->text("release_unit"),
                                    line->text("weight_unit"), unit))
            return;
        if (unit != line->text("unit_gubun") && line->decimal("weight_now") <= 0)
            return ShowMsg("출고중량이 없는 자재는 단위를 바꿀 수 없습니다.");
        CellEdit all = editor.edit({}, R"(
            update :lines
            set unit_gubun = :unit::text, unit_qty = :value::numeric,
                jaje_qty = weight_in(:unit::text, :value::numeric, :release_weight),
                release_price = coalesce(:price::numeric, price_in_unit(release_price, unit_gubun, :unit::text,
                                             weight_of_line(unit_gubun, unit_qty, jaje_qty, :release_weight)))
            where :key = :voucher and :line_key = :line_idx)");
        all.given +=
            db::Params{{"unit", unit},
                       {"price", price == line->decimal("release_price") ? QString() : price.toString()}};
        lines_->write(lines_->currentLine(), all, qty.toString());
    }

    void removeLine()
    {
        if (!lines_->currentRow() || !agrees("삭제하시겠습니까?")) return;
        CellEdit removal = editor.edit({}, R"(
            update :lines set deleting_yn = 'Y', jaje_qty = 0, release_price = 0
            where :key = :voucher and :line_key = :line_idx)");
        removal.failure = "삭제 작업이 실패하였습니다.";
        lines_->write(lines_->currentLine(), removal, {});
    }

    bool write()
    {
        lines_->requireShown();
        if (form().exec(isNew_ ? insertHeader : updateHeader) == 0)
            throw Refusal("저장에 실패하였습니다.\r이미 변경되었거나 삭제된 자료입니다.");
        form().exec("call insert_erppurchaseorderlist(:work)");
        return true;
    }

    const PurchaseForm kind_;
    const std::shared_ptr<Locks> locks_;
    WorkArea work_{workLines};
    LiveGrid* lines_ = new LiveGrid;
    QString voucher_;
    bool isNew_ = true;
};

} // namespace

QString nameOf(PurchaseForm form)
{
    return QStringList{"", "발주", "입고", "", "반품", "폐기"}[int(form)];
}

QString ShowPurchaseOrderDetail(QWidget* owner, PurchaseForm form, const QString& voucher)
{
    try {
        return IsServerConnected() ? TfmPurchaseOrderDetail(owner, form).run(voucher) : QString();
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return {};
    }
}
