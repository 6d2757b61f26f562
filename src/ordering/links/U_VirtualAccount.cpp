// The bank accounts that stores pay into, issued in the name of head office or of a brand. Every change
// writes our row first, then asks the service, then commits.
#include "common/choices.h"
#include "common/dm.h"
#include "common/files.h"
#include "common/keys.h"
#include "common/login.h"
#include "ordering/links/bank_exchange.h"
#include "ordering/links/screens.h"
#include "platform/text/korean.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/excel.h"
#include "screen/forms/form.h"
#include "screen/live_grid.h"
#include "screen/screen.h"
#include "subjects/filters.h"
#include "subjects/store_pickers.h"

#include <QBoxLayout>
#include <QGroupBox>
#include <QLabel>

using namespace ordering::links;

namespace {

using grid::Centre, grid::Text;

constexpr auto stopAccount = R"(
    update erp_vbank set vb_use_yn = 'N' where franchise_idx = :franchise and vbank_idx = :vbank_idx and vb_use_yn = 'Y')";

Choices owners(const FilterBar&)
{
    const bool seesAll = LookupFieldValue("select coalesce(us_ctrl_store_type, '0') in ('0', '1') from "
                                          "directory.erp_user where us_idx = :user") == "t";
    return (seesAll ? Choices{{"", "본사"}} : Choices()) + brandChoices();
}

QGroupBox* framed(const QString& title, const QList<QWidget*>& widgets)
{
    auto* group = new QGroupBox(title);
    auto* rows = new QVBoxLayout(group);
    for (QWidget* widget : widgets)
        rows->addWidget(widget);
    return group;
}

class TfmVirtualAccount : public Screen {
  public:
    TfmVirtualAccount();
    void command(Tool tool) override;

  private:
    enum Mode {
        Closed,
        Unissued,
        Issued,
        Unnumbered, // the number never arrived: an inquiry may find it
        Found,
        Gone // issued, but an inquiry finds no account: a deletion that broke off was carried out
    };
    void arrange();
    QString brand() const { return filters_->codeOf("brand"); }
    void LoadVirtualAccountList();
    void showRow(const db::Row& row);
    void leaveRow();
    void setMode(Mode mode);

    std::optional<VirtualBankAccount> member() const;
    Check holderFits() const;
    VaRequest request(VaRequest::Kind kind) const;
    bool isAccountInTheWay() const;
    bool write(const char* statement);
    void change(const QString& done, const QString& failed, const char* statement,
                const std::optional<VaRequest::Kind>& kind);
    void finish(const QString& message);

    void startNew();
    void save();
    void RegisterVirtualAccount(const VirtualBankAccount& member);
    void remove();
    void inquire();

    Mode mode_ = Closed;
    FilterBar* filters_;
    Form* form_;
    QGroupBox* panel_;
    LiveGrid *const stores_ = new LiveGrid, *const history_ = new LiveGrid;
    QPushButton* const new_ = ui::makeButton("btnNew", "신규등록", [this] { startNew(); });
    QPushButton* const save_ = ui::makeButton("btnDeposit", {}, [this] { save(); });
    QPushButton* const remove_ = ui::makeButton("btnDel", "회원삭제", [this] { remove(); });
    QPushButton* const inquire_ = ui::makeButton("btnSearch", "계좌조회", [this] { inquire(); });
};

TfmVirtualAccount::TfmVirtualAccount()
{
    setWindowTitle("가상계좌 관리");
    EnsureCertificateFile();
    // Not the usual store filter: its picker would change the brand, and with it the owner.
    const auto pickStore = [this](QString& store, QString& name) {
        QString ofBrand = brand();
        return ShowStoreInfoList(ofBrand, store, name);
    };
    filters_ = new FilterBar(
        {filter::choice("brand", {.object = "OptionBrand", .label = "브랜드", .choices = owners}),
         filter::lookup("store",
                        {.object = "OptionStore", .label = "매장", .find = pickStore, .after = "brand"})},
        this);
    filters_->add(ui::makeButton("BtnOpen", "조회", [this] { LoadVirtualAccountList(); }));
    form_ =
        new Form({Field("vbank_idx", "EditIdx", "코드", 12).readOnly(),
                  Field("store_idx", "EditStoreidx", "가맹점코드", 12).readOnly(),
                  Field("store_nm", "LableStoreNM", "가맹점").readOnly(),
                  Field("vb_bank_code", "CbBankList", "은행", bankChoices()).closedWhen([this](const Form&) {
                      return mode_ != Unissued;
                  }),
                  Field("vb_account_holder", "EditHolder", "예금주").upTo(12),
                  Field("vb_virtual_account", "EditAccount", "계좌번호", 15).readOnly()});
    arrange();
    const auto search = [this] { mayDropChanges() ? LoadVirtualAccountList() : filters_->goBack(); };
    connect(filters_, &FilterBar::submitted, this, search);
    connect(filters_, &FilterBar::changed, this, [search](const Filter* filter) {
        if (filter->name() == "brand") search();
    });
    connect(stores_, &grid::Grid::currentRowChanged, this, [this] {
        if (!form_->hasChanges()) leaveRow();
    });
    connect(stores_, &grid::Grid::clicked, this, &TfmVirtualAccount::showRow);
    connect(stores_, &grid::Grid::activated, this, &TfmVirtualAccount::showRow);
    LoadVirtualAccountList();
}

void TfmVirtualAccount::arrange()
{
    stores_->setObjectName("DBAdvGrid1");
    stores_->setColumns({{"seq", "순번", grid::Count},
                         {"store_nm", "가맹점", Text.wide(140)},
                         {"bank_nm", "은행명", Centre},
                         {"vb_virtual_account", "계좌번호", Centre.wide(130)},
                         {"vb_account_holder", "예금주"}});
    stores_->setKey({"store_idx"});
    history_->setObjectName("DBAdvGrid2");
    history_->setColumns({{"vb_bank_name", "은행", Centre},
                          {"vb_virtual_account", "계좌번호", Centre.wide(130)},
                          {"vb_account_holder", "예금주", Text.wide(110)},
                          {"vb_use_yn", "사용여부", Centre.wide(64)}});
    auto* buttons = new QWidget;
    auto* row = new QHBoxLayout(buttons);
    for (QPushButton* button : {new_, save_, remove_, inquire_})
        row->addWidget(button);
    panel_ = framed("계좌 정보", {form_, buttons});
    panel_->setObjectName("ControlPanel");

    auto* cells = new QGridLayout(this);
    cells->setContentsMargins({});
    cells->addWidget(filters_, 0, 0, 1, 2);
    cells->addWidget(
        framed("매장 목록", {new QLabel("* 코드를 클릭하시면 해당 계좌 정보가 우측에 출력됩니다."), stores_}),
        1, 0, 2, 1);
    cells->addWidget(panel_, 1, 1);
    cells->addWidget(framed("계좌 발급 리스트", {history_}), 2, 1);
    cells->setRowStretch(2, 1);
    cells->setColumnStretch(0, 1);
}

void TfmVirtualAccount::command(Tool tool)
{
    if (tool == Tool::Refresh) LoadVirtualAccountList();
    if (tool == Tool::Excel)
        ExportGridToExcel("가상계좌발급", "가상계좌발급 관리", *stores_, {.toReport = false});
}

void TfmVirtualAccount::LoadVirtualAccountList()
{
    leaveRow();
    if (!IsServerConnected()) return stores_->clear();
    const auto valuesFor = [this](const char* statement) {
        return collectValues(statement, {valuesOf({{"stores", filter::storesOfBox(*filters_)}}),
                                         [this](const QByteArray& name) { return filters_->value(name); }});
    };
    constexpr auto isServed = R"(
        select vbank_use_yn from edm_vbank
        where franchise_idx = :franchise and trim(brand_idx) = coalesce(:brand, :franchise)
          and franchise_or_brand = case when :brand is null then 'F' else 'B' end)";
    panel_->setEnabled(LookupFieldValue(isServed, valuesFor(isServed)) == "Y");
    constexpr auto statement = R"(
        select row_number() over (order by s.store_nm, s.store_idx) as seq, s.store_idx, s.store_nm, v.vbank_idx, v.vb_bank_code,
               b.option_nm as bank_nm, v.vb_virtual_account, v.vb_account_holder
        from store_scope(:user, :brand, always_limited => true) s
        left join erp_vbank v on v.franchise_idx = :franchise and v.store_idx = s.store_idx and v.vb_use_yn = 'Y'
                             and v.vb_etc1 is not distinct from :brand
        left join local_option_list b on b.option_type = 'VIRTUALACCOUNT' and b.option_cd = v.vb_bank_code
        where s.store_idx = any(:stores) order by seq)";
    stores_->load(statement, valuesFor(statement));
    filters_->searched();
}

void TfmVirtualAccount::showRow(const db::Row& row)
{
    const QString store = form_->value("store_idx");
    if (form_->hasChanges() && (row.text("store_idx") == store || !mayDropChanges()))
        return void(stores_->goTo({{"store_idx", store}}));
    form_->load(row);
    setMode(row.isNull("vbank_idx") ? Unissued : row.isNull("vb_virtual_account") ? Unnumbered : Issued);
    history_->load(R"(
        select * from erp_vbank where franchise_idx = :franchise and store_idx = :store and (vb_etc1 = :brand or :brand is null)
        order by regdate desc, vbank_idx desc)",
                   {{"store", row.text("store_idx")}, {"brand", brand()}});
}

void TfmVirtualAccount::leaveRow()
{
    form_->clear();
    history_->clear();
    setMode(Closed);
}

void TfmVirtualAccount::setMode(Mode mode)
{
    mode_ = mode;
    form_->setViewOnly(mode == Closed);
    new_->setEnabled(mode == Unissued);
    save_->setText(mode == Issued                       ? "예금주 변경"
                   : mode == Closed || mode == Unissued ? "회원등록 및 계좌발급"
                                                        : "조회결과 저장");
    save_->setEnabled(mode != Closed && mode != Unnumbered);
    remove_->setEnabled(mode == Issued || mode == Gone);
    inquire_->setEnabled(mode != Closed && mode != Unissued);
}

std::optional<VirtualBankAccount> TfmVirtualAccount::member() const
{
    if (!IsServerConnected()) return {};
    const auto found = LoadVirtualBankAccount(brand(), false);
    if (!found) ShowMsg("현재 가상계좌를 사용할 수 없습니다.");
    return found;
}

Check TfmVirtualAccount::holderFits() const
{
    return {"vb_account_holder",
            [](const Form& form) { return korean::length(form.value("vb_account_holder")) <= vaHolderBytes; },
            "예금주는 한글 10자까지 입력할 수 있습니다."};
}

// What the form must hold, whether the field is open or not.
Check filled(const char* column, const QString& message)
{
    return {"", required(column, message).holds, message};
}

VaRequest TfmVirtualAccount::request(VaRequest::Kind kind) const
{
    return {kind, form_->value("store_idx"), form_->value("vb_bank_code"), form_->value("vb_account_holder")};
}

// For head office that of any owner is; a row of the form's own that never got its number is not.
bool TfmVirtualAccount::isAccountInTheWay() const
{
    return !readRows(R"(
        select from erp_vbank
        where franchise_idx = :franchise and store_idx = :store and vb_use_yn = 'Y' and (vb_etc1 = :brand or :brand is null)
          and (vbank_idx <> :key or vb_virtual_account is not null))",
                     {{"store", form_->value("store_idx")},
                      {"brand", brand()},
                      {"key", form_->value("vbank_idx")}})
                .isEmpty();
}

// The form's row; false when the statement didn't hit it.
bool TfmVirtualAccount::write(const char* statement)
{
    form_->given = {{"brand", brand()},
                    {"bank_name", form_->chosen("vb_bank_code").value_or(Choice()).text},
                    {"today", QDate::currentDate().toString("yyyyMMdd")}};
    return form_->exec(statement) == 1;
}

void TfmVirtualAccount::finish(const QString& message)
{
    ShowMsg(message);
    const QString store = form_->value("store_idx");
    LoadVirtualAccountList();
    // What was typed since may leave the store out; the next command must not mean another one.
    if (const auto row = stores_->currentRow(); row && row->text("store_idx") == store) showRow(*row);
}

// Changes the row in use, and has the service do the same.
void TfmVirtualAccount::change(const QString& done, const QString& failed, const char* statement,
                               const std::optional<VaRequest::Kind>& kind)
{
    const auto account = member();
    if (!account) return;
    VaReply reply;
    try {
        const QString library = kind ? FindVaLibrary() : QString();
        db::Transaction transaction(tenant());
        if (!write(statement)) throw db::Error("the account is no longer in use");
        if (kind) reply = RunVaRequest(library, *account, request(*kind));
        if (!kind || reply.outcome == VaReply::Accepted) transaction.commit();
    } catch (const db::Error& error) {
        return ShowFailure(failed, error);
    }
    if (!kind || reply.outcome == VaReply::Accepted) return finish(done);
    if (!reply.message.isEmpty()) ShowMsg(reply.message);
    if (reply.outcome == VaReply::BrokenOff)
        ShowMsg(failed + "\n계좌조회로 처리 여부를 확인해주십시오.");
    else if (kind != VaRequest::memDel)
        ShowMsg(failed);
}

void TfmVirtualAccount::startNew()
{
    const auto row = stores_->currentRow();
    if (!row || !mayDropChanges() || !member()) return;
    form_->load(*row);
    // A row whose membership never came about is used again.
    if (row->isNull("vbank_idx")) form_->setValue("vbank_idx", GetSeqValue("V", "virtualaccount"));
    form_->setValue("vb_bank_code", {});
    form_->countAsRead();
    form_->focus("vb_account_holder");
}

void TfmVirtualAccount::save()
{
    const auto account = member();
    const Check hasNone{"vb_account_holder",
                        [this](const Form&) { return mode_ != Unissued || !isAccountInTheWay(); },
                        "현재 사용중인 가상계좌가 있습니다."};
    if (!account || !form_->check({filled("vbank_idx", "신규등록 버튼을 클릭하세요."), hasNone,
                                   required("vb_account_holder", "예금주를 입력하세요."), holderFits(),
                                   filled("vb_bank_code", "은행을 선택하세요.")}))
        return;
    if (mode_ == Issued)
        return change("예금주 변경이 성공하였습니다.", "예금주 변경이 실패하였습니다.", R"(
            update erp_vbank set vb_account_holder = :vb_account_holder
            where franchise_idx = :franchise and vbank_idx = :vbank_idx and vb_use_yn = 'Y')",
                      VaRequest::memCng);
    const QString saved = "계좌조회 결과 저장이 성공하였습니다.",
                  notSaved = "계좌조회 결과 저장에 실패하였습니다.";
    if (mode_ == Found)
        return change(saved, notSaved, R"(
            update erp_vbank set (vb_bank_code, vb_bank_name, vb_account_holder, vb_virtual_account)
                               = (:vb_bank_code, :bank_name, :vb_account_holder, :vb_virtual_account)
            where franchise_idx = :franchise and vbank_idx = :vbank_idx and vb_use_yn = 'Y')",
                      {});
    if (mode_ != Gone) return RegisterVirtualAccount(*account);
    if (agrees("조회된 계좌가 없습니다. 이 계좌의 사용을 중지하시겠습니까?"))
        change(saved, notSaved, stopAccount, {});
}

void TfmVirtualAccount::RegisterVirtualAccount(const VirtualBankAccount& member)
{
    const QString failed = "계좌 발급이 실패하였습니다.";
    QString library;
    VaReply reply;
    // Where the service may have issued an account, the row stays even without its number.
    const auto mayExist = [&] { return !reply.account.isEmpty() || reply.outcome == VaReply::BrokenOff; };
    try {
        library = FindVaLibrary();
        db::Transaction transaction(tenant());
        lockOwner(form_->value("store_idx"));
        if (isAccountInTheWay() || !write(R"(
                insert into erp_vbank (vbank_idx, franchise_idx, store_idx, store_nm, vb_bank_code, vb_bank_name,
                                       vb_account_holder, vb_etc1, vb_use_yn, vb_issue, regdate)
                values (:vbank_idx, :franchise, :store_idx, :store_nm, :vb_bank_code, :bank_name, :vb_account_holder,
                        :brand, 'Y', :today, sysdate())
                on conflict (vbank_idx) do update
                set (vb_bank_code, vb_bank_name, vb_account_holder, vb_issue)
                  = (excluded.vb_bank_code, excluded.vb_bank_name, excluded.vb_account_holder, excluded.vb_issue)
                where erp_vbank.vb_virtual_account is null and erp_vbank.vb_use_yn = 'Y')"))
            throw Refusal("현재 사용중인 가상계좌가 있습니다.");
        reply = RunVaRequest(library, member, request(VaRequest::memReg));
        if (mayExist()) {
            tenant().exec("update erp_vbank set vb_virtual_account = :account where vbank_idx = :key",
                          {{"account", reply.account}, {"key", form_->value("vbank_idx")}});
            transaction.commit();
        }
    } catch (const Refusal& refusal) {
        return finish(refusal.message());
    } catch (const db::Error& error) {
        if (mayExist() &&
            RunVaRequest(library, member, request(VaRequest::memDel)).outcome != VaReply::Accepted)
            qWarning("the account '%s' of %s has no row and couldn't be given back",
                     qPrintable(reply.account), qPrintable(form_->value("store_idx")));
        return ShowFailure(failed, error);
    }
    if (reply.outcome == VaReply::BrokenOff)
        return finish(failed + "\n계좌조회로 발급 여부를 확인해주십시오.");
    if (!reply.account.isEmpty()) return finish("가상계좌 발급이 성공하였습니다.");
    if (!reply.message.isEmpty()) ShowMsg(reply.message);
    ShowMsg(failed);
}

void TfmVirtualAccount::remove()
{
    if (agrees("회원정보를 삭제 하시겠습니까?") &&
        form_->check({filled("vb_bank_code", "삭제할 계좌를 선택하세요."), holderFits()}))
        change("회원정보 삭제가 성공하였습니다.", "회원정보 삭제가 실패하였습니다.", stopAccount,
               VaRequest::memDel);
}

void TfmVirtualAccount::inquire()
{
    const auto account = member();
    if (!account ||
        !form_->check({required("vb_account_holder", "조회 할 가맹점의 예금주를 입력하세요."), holderFits()}))
        return;
    VaReply reply;
    try {
        reply = RunVaRequest(FindVaLibrary(), *account, request(VaRequest::memSrh));
    } catch (const db::Error& error) {
        return ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    if (!reply.message.isEmpty()) ShowMsg(reply.message);
    if (reply.outcome != VaReply::Accepted) return;
    form_->setValue("vb_virtual_account", reply.account); // also none: the service may have closed it
    if (!reply.account.isEmpty()) {
        form_->setValue("vb_account_holder", reply.holder);
        form_->setValue("vb_bank_code", reply.bank);
    }
    if (mode_ == Unnumbered) setMode(reply.account.isEmpty() ? Unissued : Found);
    if (mode_ == Issued || mode_ == Gone) setMode(reply.account.isEmpty() ? Gone : Issued);
    ShowMsg("회원 정보 조회가 완료 되었습니다.");
}

} // namespace

void ShowVirtualAccountForm()
{
    if (GetLoginType() == ltFranChise)
        openScreen("TfmVirtualAccount", [] { return new TfmVirtualAccount; });
    else
        ShowMsg("본사 전용입니다.");
}
