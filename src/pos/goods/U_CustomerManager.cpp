// The vendors that goods name.
#include "common/rights.h"
#include "components/controls/RkKeyPad.h"
#include "pos/goods/dialogs.h"
#include "screen/reports/row_editor.h"
#include "subjects/post_code.h"

#include <QLineEdit>

namespace pos::goods {
namespace {

constexpr auto vendors = R"(
    select v.*, e.emp_nm, v.reg_dt::date as reg_day
    from cm_vendor v left join ei_employee e using (store_idx, emp_no)
    where v.store_idx = :owner and (vendor_cd = :vendor_cd or :vendor_cd is null) order by vendor_cd)";

QList<Field> vendorFields()
{
    const auto phone = [](const char* column, const QString& label) {
        return Field(column, label, Field::Phone)
            .inParts({4, 4, 4}, Field::WithDashes)
            .leftWhenFull()
            .beside();
    };
    return {Field("vendor_cd", "거래처코드", 10).readOnly(),
            Field("vendor_nm", "거래처명", 40).beside(),
            Field("ceo_nm", "대표자", 10),
            phone("tel_no", "전화"),
            Field("emp_nm", "담당자", 10).readOnly(),
            phone("cp_no", "휴대폰"),
            Field("io_gb", "구분(매입/출)", Choices{{"1", "매입"}, {"2", "매출"}, {"3", "매입출"}}),
            phone("fax_no", "FAX"),
            Field("biz_div_nm", "업   태", 80),
            Field("biz_kind_nm", "업   종", 80),
            Field("email_addr", "메   일", 30),
            Field("zip_no", "주   소", 7)
                .filledBy("BtnZipSearch", "주소검색", findAddress("zip_no", "addr", "addr")),
            Field("addr", "", 80),
            Field("reg_day", "등록일", 10).readOnly(),
            Field("pay_ymd", "결제일", Field::Number).upTo(2).initially("1").beside(),
            Field("biz_no", "사업자번호").inParts({3, 2, 5}, Field::WithDashes).leftWhenFull().beside(),
            Field("acct_owner", "예금주", 10),
            Field("trs_bank_nm", "은   행", 40).beside(),
            Field("acct_no", "계   좌", 30).beside(),
            Field("reg_no", "주민(법인)No").inParts({6, 7}, Field::WithDashes).leftWhenFull(),
            Field("use_yn", "사용여부", Choices{{"Y", "Y"}, {"N", "N"}}).beside(),
            Field("biz_gb", "개인/법인", Choices{{"1", "개인"}, {"2", "법인"}}),
            Field("cms_cd", "CMS코드", 10).beside(),
            Field("biigo", "비   고", 80)};
}

bool hasPayDay(const Form& form)
{
    return !form.hasChanged("pay_ymd") || (form.number("pay_ymd") >= 1 && form.number("pay_ymd") <= 31);
}

void addKeyPad(FormDialog& dialog)
{
    auto* day = dialog.form().control<QLineEdit>("pay_ymd");
    auto* pad = new TRkKeyPad;
    pad->setObjectName("RkKeyPad1");
    pad->setFixedSize(180, 220);
    dialog.addBeside(pad);
    QObject::connect(pad, &TRkKeyPad::OnButtonClick, &dialog,
                     [&dialog, day](QChar digit, bool isCommand, const QString& command) {
                         auto* edit = qobject_cast<QLineEdit*>(dialog.focusWidget());
                         if (!edit || edit->isReadOnly()) return;
                         if (isCommand) {
                             command == "CLEAR" ? edit->selectAll() : edit->end(false);
                             edit->backspace();
                         } else {
                             edit->insert(digit);
                         }
                         if (day->text().isEmpty()) day->setText("1");
                     });
}

QString ShowVendorDetail(const QString& owner, const QString& code)
{
    const QList<Field> fields = vendorFields();
    const DialogEditor editor{
        .name = "TfmCustomerManagerDetail",
        .title = "거래처등록",
        .stored = Stored{.table = "cm_vendor",
                         .code = "vendor_cd",
                         .owner = {"store_idx", "owner"},
                         .codes = {CodeRule::Database},
                         .stamps = {stamp::forTills(), stamp::time("reg_dt").whenNew(),
                                    stamp::user("reg_empno").whenNew(), stamp::time("upd_dt"),
                                    stamp::user("upd_empno")},
                         .mayWrite = masterLock},
        .fields = fields,
        .checks = {required("vendor_nm", "거래처명을 확인해주십시오."),
                   unique("vendor_nm", "거래처명이 이미 존재합니다."),
                   {"pay_ymd", hasPayDay, "결제일을 확인해주십시오.", Check::WhenNew}},
        .statement = vendors,
        .texts = {"신규등록에 성공하였습니다.", "신규등록에 실패하였습니다.", "업데이트에 성공하였습니다.",
                  "업데이트에 실패하였습니다."},
        .buttons = {"저장", "닫기", "BtnSave", "BtnClose"},
        .onOpen =
            [&](FormDialog& dialog) {
                limitToBytes(dialog.form(), fields);
                addKeyPad(dialog);
                if (code.isEmpty()) {
                    dialog.form().setValue("vendor_cd", "자동생성");
                } else if (dialog.form().isNew()) {
                    ShowMsg("데이터가 존재하지 않습니다.");
                    QMetaObject::invokeMethod(&dialog, &QDialog::reject, Qt::QueuedConnection);
                }
            },
    };
    return editRow(editor, code, {{"owner", owner}});
}

} // namespace

std::optional<Choice> ShowClientCodePicker(QWidget* parent, const QString& owner, bool isPicker)
{
    QDialog dialog(parent);
    QVBoxLayout* rows = beginDialog(dialog, "TfmCustomerManager", "거래처코드", {940, 680});
    LiveGrid* list = makeGrid("GridVendor",
                              {{"VENDOR_CD", "거래처코드", grid::Centre},
                               {"VENDOR_NM", "거래처명", grid::Text.wide(170)},
                               {"CEO_NM", "대표자명", grid::Text.wide(80)},
                               {"TEL_NO", "전화"},
                               {"EMP_NM", "담당자", grid::Text.wide(80)},
                               {"EMAIL_ADDR", "메일", grid::Text.wide(160)},
                               {"BIZ_DIV_NM", "업태", grid::Text.wide(80)},
                               {"BIZ_KIND_NM", "종목", grid::Text.wide(80)}},
                              {"vendor_cd"});
    QList<Field> fields = vendorFields();
    fields.removeIf([](const Field& field) { return field.column == "zip_no"; });
    std::ranges::replace_if(
        fields, [](const Field& field) { return field.column == "addr"; }, Field("addr", "주   소"));
    auto* panel = new Form(fields);
    panel->setViewOnly(true);
    const auto clearPanel = [=] {
        panel->startNew();
        panel->setValue("io_gb", {});
        panel->setValue("pay_ymd", {});
    };
    const auto showPanel = [=] {
        if (!list->currentRow()) return clearPanel();
        panel->load(*list->currentRow());
    };
    QObject::connect(list, &grid::Grid::currentRowChanged, panel, showPanel);
    QObject::connect(list, &grid::Grid::filled, panel, showPanel);

    const auto current = [=] {
        return list->currentRow() ? list->currentRow()->text("vendor_cd") : QString();
    };
    const auto edit = [&](bool isNew) {
        if (!CheckErpMasterControl()) return;
        if (!isNew && current().isEmpty()) return ShowMsg("수정할 자료가 없습니다.");
        if (const QString saved = ShowVendorDetail(owner, isNew ? QString() : current());
            !saved.isEmpty() && list->refresh())
            list->goTo({{"vendor_cd", saved}});
    };
    const auto remove = [&] {
        if (!CheckErpMasterControl() || current().isEmpty() || !agrees("삭제하시겠습니까?")) return;
        const auto write = [&] {
            changeRow("delete from cm_vendor where store_idx = :owner and vendor_cd = :code",
                      {{"owner", owner}, {"code", current()}});
        };
        if (!writeFor(owner, "삭제에 실패하였습니다.", write)) return;
        list->refresh();
        ShowMsg("삭제에 성공하였습니다.");
    };
    const auto choose = [&] {
        if (isPicker && list->currentRow()) dialog.accept();
    };
    QObject::connect(list, &grid::Grid::activated, &dialog, choose);

    QList<QWidget*> buttons{ui::makeButton("BtnInit", "초기화", clearPanel), nullptr};
    if (isPicker)
        buttons << ui::makeButton("BtnOK", "선택", choose);
    else
        buttons << ui::makeButton("BtnInsert", "신규등록", [&] { edit(true); })
                << ui::makeButton("BtnUpdate", "수정", [&] { edit(false); })
                << ui::makeButton("BtnDelete", "삭제", remove);
    rows->addWidget(framed("거래처 목록", {list}), 1);
    rows->addWidget(framed("기본정보", {panel}));
    rows->addWidget(inRow(buttons << ui::makeButton("BtnClose", "닫기", [&] { dialog.reject(); })));
    load(*list, vendors, {{"owner", owner}, {"vendor_cd", nullptr}});
    if (dialog.exec() != QDialog::Accepted) return {};
    return Choice{current(), list->currentRow()->text("vendor_nm")};
}

} // namespace pos::goods
