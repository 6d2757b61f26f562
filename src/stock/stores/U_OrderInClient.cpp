// The editor of orders and returns.
#include "common/choices.h"
#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "stock/stores/purchases.h"
#include "subjects/partner_pickers.h"
#include "subjects/store_pickers.h"

#include <QHBoxLayout>
#include <QLineEdit>

namespace stock::stores {

namespace {

void empty(Form& form, std::initializer_list<const char*> columns)
{
    for (const char* column : columns)
        form.setValue(column, {});
}

void findStore(Form& form, QString name)
{
    QString brand = form.value("brand"), store = form.value("store");
    if (!FindOrPickStore(brand, store, name)) return;
    form.setValue("brand", brand);
    form.setValue("store", store);
    form.setValue("store_nm", name);
    empty(form, {"supplier", "com_in_name"});
    form.focus("com_in_name");
}

void findSupplier(Form& form, QString name)
{
    if (form.value("store").isEmpty()) return ShowMsg("매장을 먼저 선택해주십시오.");
    QString code = form.value("supplier");
    if (!SearchClientCompany(form.value("store"), code, name)) return;
    form.setValue("supplier", code);
    form.setValue("com_in_name", name);
}

// By what is typed in `box`; once there is a `code`, among all.
Field::Reaction finding(void (*find)(Form&, QString), const char* box, const char* code = nullptr)
{
    return [=](Form& form) {
        const bool isChosen = code && !form.value(code).isEmpty();
        find(form, isChosen ? QString() : form.value(box));
    };
}

// Store and supplier are fixed once the voucher has a line.
QList<Field> headerFields(bool isReturn)
{
    const auto isFixed = [](const Form& form) { return !form.value("fixed").isEmpty(); };
    const auto hasStore = [=](const Form& form) { return IsStoreLogin() || isFixed(form); };
    return {Field("brand", "OptionBrand", "브랜드", brandChoices({}, true))
                .closedWhen(hasStore)
                .onChange([](Form& form) {
                    empty(form, {"store", "store_nm", "supplier", "com_in_name"});
                }),
            Field("store_nm", "EditStoreName", "매장", 20)
                .beside()
                .closedWhen(hasStore)
                .button("BtnStoreSearch", "찾기", finding(findStore, "store_nm", "store"))
                .onEnter(finding(findStore, "store_nm"))
                .onChange([](Form& form) {
                    empty(form, {"store", "supplier", "com_in_name"});
                }),
            Field("com_in_name", "EditComName", "거래처", 20)
                .beside()
                .closedWhen(isFixed)
                .button("BtnComSearch", "찾기", finding(findSupplier, "com_in_name", "supplier"))
                .onEnter(finding(findSupplier, "com_in_name"))
                .onChange([](Form& form) { empty(form, {"supplier"}); }),
            Field("day", "EditInDT", isReturn ? "반품일자" : "입고예정일", Field::Date),
            Field("remark", "EditBigo", "비  고", 40).beside(),
            Field("store", {}).unseen(),
            Field("supplier", {}).unseen(),
            Field("fixed", {}).unseen()};
}

PurchaseEditor::Description description(Purchase kind)
{
    const bool isReturn = kind == Purchase::Return;
    return {.name = "TfmOrderInClient",
            .title = isReturn ? "자재 반품 상세 등록" : "발주 상세 등록",
            .kind = kind,
            .fields = headerFields(isReturn),
            .grid = "GridWorkClient",
            .columns = {{"or_c_cd", "순번", Count},
                        {"mat_in_name", "자재명", Text.wide(200)},
                        {"or_c_standard", "규격", Centre},
                        {"pimaster_unit_gb_name", "발주단위", Centre},
                        {"or_c_cost", "단가", Amount},
                        {"or_c_quamtity", "수량", GetQtyDisplayFormat()},
                        {"or_c_money", "금액", Amount, Sum},
                        {"or_c_tax", "부가세", Amount, Sum},
                        {"or_c_sum", "합계", Amount, Sum},
                        {"mat_quamtity", "현재고", Money}},
            .lines = R"(
                select w.*, m.mat_in_name, m.mat_quamtity, u.pimaster_unit_gb_name
                from erp_order_work_client w
                left join store_material m on (m.store_idx, m.mat_in_cd) = (w.store_idx, w.or_c_mat_cd)
                left join directory.system_option_list u on u.pimaster_unit_gb_cd = w.or_c_unit
                where w.or_work_cd = :work order by w.or_c_cd)",
            .quantity = "or_c_quamtity",
            .save = isReturn ? "call save_store_return(:work, :store, :voucher, :supplier, :day, :remark)"
                             : "call save_store_order(:work, :store, :voucher, :supplier, :day, :remark)",
            .stateLeft = "발주완료된 전표만 저장이 가능합니다.",
            .noLines = "자료가 존재하지 않습니다."};
}

class TfmOrderInClient : public PurchaseEditor {
  public:
    TfmOrderInClient(Purchase kind, const QString& voucher, const QString& state, QWidget* owner)
        : PurchaseEditor(description(kind), voucher, state, owner)
    {
        buttons->addWidget(ui::makeButton("BtnInsert", "등록", [this] { addLines(); }));
        buttons->addWidget(ui::makeButton("BtnDel", "삭제", [this] { deleteLine(); }));
        connect(lines, &grid::Grid::filled, this, [this, isNew = state.isEmpty()] {
            form().setValue("fixed", isNew && lines->lineCount() == 0 ? "" : "Y");
        });
    }

    void setPartners(const QString& brand, const QString& store, const QString& supplier)
    {
        if (!brand.isEmpty()) form().setValue("brand", brand);
        form().setValue("store", store);
        form().setValue("store_nm", GetStoreName(store));
        form().setValue("supplier", supplier);
        form().setValue("com_in_name", LookupFieldValue("select com_in_name from erp_company_input where "
                                                        "store_idx = :store and com_in_cd = :supplier",
                                                        {{"store", store}, {"supplier", supplier}}));
    }

  private:
    bool has(const char* key, const char* box, const QString& missing)
    {
        if (!form().value(key).isEmpty()) return true;
        ShowMsg(missing);
        form().focus(box);
        return false;
    }

    void addLines()
    {
        if (!finishTyping(*this) || !isEditable("발주완료된 전표만 등록이 가능합니다.")) return;
        if (has("store", "store_nm", "매장을 선택하여 주십시요!") &&
            has("supplier", "com_in_name", "거래처를 선택하여 주십시요!") &&
            OpenMaterialPicker(form().value("store"), form().value("supplier"), voucher, work.key()))
            showLines();
    }

    void deleteLine()
    {
        if (!finishTyping(*this) || !isEditable("발주완료된 전표만 삭제가 가능합니다.")) return;
        const auto line = lines->currentRow();
        if (!line || !agrees("삭제하시겠습니까?")) return;
        inTransaction("삭제에 실패하였습니다.", [&] {
            tenant().exec("delete from erp_order_work_client where or_work_cd = :work and or_c_cd = :line",
                          {{"work", work.key()}, {"line", line->text("or_c_cd")}});
        });
        showLines();
    }
};

} // namespace

void enterPurchase(Purchase kind, ReportScreen& list)
{
    if (!IsServerConnected()) return;
    TfmOrderInClient editor(
        kind, GetSeqValue("I", kind == Purchase::Return ? "ERPRETURNINMASTER" : "ERPORDERINMASTER"), {},
        &list);
    editor.setPartners(list.valueOf("brand"), list.valueOf("store"), list.valueOf("supplier"));
    const QString saved = editor.run();
    if (!saved.isEmpty()) showVoucher(list, saved);
}

QString editPurchase(Purchase kind, QWidget* owner, const db::Row& voucher)
{
    const db::Rows saved =
        readRowsToShow("select * from store_purchase where store_idx = :store and voucher = :voucher",
                       {{"store", voucher.text("store_idx")}, {"voucher", voucher.text("voucher")}});
    if (saved.isEmpty()) return {};
    const db::Row header = saved.first();
    TfmOrderInClient editor(kind, header.text("voucher"), kind == Purchase::Return ? "반품준비" : "발주완료",
                            owner);
    editor.setPartners(header.text("brand_idx"), header.text("store_idx"), header.text("com_in_cd"));
    editor.form().setValue("day", header.text("day"));
    editor.form().setValue("remark", header.text("remark"));
    const bool isCopied = editor.copyLines(R"(
        insert into erp_order_work_client
            (or_work_cd, store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity,
             or_c_money, or_c_tax, or_c_sum, or_c_sale_cost)
        select :work, store_idx, voucher, line, mat_in_cd, standard, unit, price, quantity, money, tax, total, sale_price
        from store_purchase_line where store_idx = :store and voucher = :voucher)");
    return isCopied ? editor.run() : QString();
}

} // namespace stock::stores
