// Where a store's sales are booked. A program outside does that; it reads these rows, and so their passwords
// too.
#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "ordering/links/accounting_pickers.h"
#include "ordering/links/screens.h"
#include "ordering/links/words.h"
#include "platform/db/table.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/live_grid.h"
#include "screen/reports/pane.h"

#include <QGroupBox>
#include <QLabel>
#include <QVBoxLayout>

using namespace ordering::links;

namespace {

// One edition of the accounting product.
struct Edition {
    QString name;
    const char* table;
    const char* saveButton;
    QList<Field> fields;
    QList<Check> checks; // behind those of the server
    db::Params ofNewRow = {};
    // Looks at the codes; says itself what is wrong.
    std::function<bool(Form&, AccountingConnection&)> verify = {};
    std::function<QWidget*()> below = {};
};

bool verify(const Edition& edition, Form& form)
{
    std::optional<AccountingConnection> connection;
    try {
        connection.emplace(AccountingServer{form.value("dzn_ip"), form.value("dzn_port").toInt(),
                                            form.value("dzn_id"), form.value("dzn_password")});
        return !edition.verify || edition.verify(form, *connection);
    } catch (const AccountingError& error) {
        const QString product = "더존(" + edition.name + ") ";
        ShowFailure((connection ? QString() : product + "서버 접속에 실패하였습니다.\n") + "%1\n" + product +
                        "관리자에게 문의해주시기 바랍니다.",
                    error);
        return false;
    }
}

db::Rows readLink(const Edition& edition)
{
    return readRows("select * from :table where dzn_store_idx = :store and dzn_fran_or_store = '2'",
                    {{"table", db::Name("directory", edition.table)}, {"store", GetStoreIdx()}});
}

void save(const Edition& edition, Form& form)
{
    if (!form.check() || (form.value("dzn_use_yn") == "Y" && !verify(edition, form))) return;
    const auto write = [&](Form&) {
        const db::Name table("directory", edition.table);
        const db::Params key{{"dzn_store_idx", GetStoreIdx()}, {"dzn_fran_or_store", "2"}},
            changes = changedValues(form, edition.fields);
        const int count = readLink(edition).size();
        if (count == 0)
            return db::insertRow(tenant(), table,
                                 key + everyValue(form, edition.fields) + edition.ofNewRow) == 1;
        return count == 1 && (changes.isEmpty() || db::updateRows(tenant(), table, key, changes) == 1);
    };
    if (form.save({"저장에 성공하였습니다.", "작업에 실패하였습니다."}, write)) form.countAsRead();
}

QWidget* makePage(const Edition& edition)
{
    auto* page = new QWidget;
    if (!IsStoreLogin()) return page;
    const QList<Check> ofServer{required("dzn_ip", "더존 IP를 확인해주십시오."),
                                hasPort("dzn_port", "더존 PORT를 확인해주십시오."),
                                required("dzn_id", "더존 ID를 확인해주십시오."),
                                required("dzn_password", "더존 PASSWORD를 확인해주십시오.")};
    auto* form = new Form(edition.fields,
                          whileInUse("dzn_use_yn", "사용여부를 확인해주십시오.", ofServer + edition.checks));
    auto* button = ui::makeButton(edition.saveButton, "저장", [edition, form] { save(edition, *form); });
    auto* group = new QGroupBox("매장 선택");
    (new QVBoxLayout(page))->addWidget(group);
    auto* rows = new QVBoxLayout(group);
    rows->addWidget(form);
    rows->addWidget(button, 0, Qt::AlignRight);
    edition.below ? rows->addWidget(edition.below(), 1) : rows->addStretch(1);
    try {
        if (const db::Rows link = readLink(edition); !link.isEmpty()) {
            form->load(link.first());
            form->setValue("dzn_password", link.first().text("dzn_password"));
            form->countAsRead();
        }
    } catch (const db::Error& error) {
        button->setEnabled(false); // it would save the first values over the stored ones
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    return page;
}

// Codes that the accounting database doesn't know are picked from it.
bool verifyICube(Form& form, AccountingConnection& connection)
{
    QString company = form.value("dzn_co_cd"), division = form.value("dzn_div_cd");
    if (connection
                .query("SELECT CD.CO_CD FROM ZA_COMPANY_RIDUVI CD,ZA_DIV_RIDUVI DD "
                       "WHERE CD.CO_CD=DD.CO_CD AND CD.CO_CD=? AND DD.DIV_CD=?",
                       {company, division})
                .size() != 1 &&
        !pickCompany(connection, company, division)) {
        ShowMsg("회사 및 사업장 선택 실패");
        return false;
    }
    form.setValue("dzn_co_cd", company);
    form.setValue("dzn_div_cd", division);

    QString purchases = form.value("dzn_acct_cd_left"), sales = form.value("dzn_acct_cd_right");
    if (connection
                .query("SELECT ACCT_CD FROM ZA_ACCT_RIDUVI WHERE CO_CD=? AND ACCT_CD IN (?,?)",
                       {company, purchases, sales})
                .size() != 2 &&
        !pickAccounts(connection, company, purchases, sales)) {
        ShowMsg("매입 및 매출 계정 선택 실패");
        return false;
    }
    form.setValue("dzn_acct_cd_left", purchases);
    form.setValue("dzn_acct_cd_right", sales);
    return true;
}

Field::Reaction emptying(const QByteArrayList& columns)
{
    return [columns](Form& form) {
        for (const QByteArray& column : columns)
            form.setValue(column, {});
    };
}

// The partners under which the store's kinds of payment are booked.
class CardPartners : public QGroupBox {
  public:
    CardPartners() : QGroupBox("카드 거래처")
    {
        grid_->setObjectName("GridDuzonIUPartner");
        grid_->setColumns({{"card_type", "카드명"},
                           {"dzn_partner_nm", "더존 카드 이름"},
                           {"dzn_partner_cd", "더존 카드 코드", grid::Centre.wide(100)},
                           {"dzn_no_company", "카드 사업자번호", grid::Centre.wide(110)}});
        grid_->setKey({"pay_kind", "card_type"});
        hint_->setObjectName("LblDuzonIU");
        auto* cells = new QGridLayout(this);
        cells->addWidget(grid_, 0, 0, 3, 1);
        cells->addWidget(form_, 0, 1);
        cells->addWidget(ui::makeButton("BtnDuzonIUCardSave", "저장", [this] { save(); }), 1, 1,
                         Qt::AlignRight);
        cells->addWidget(hint_, 3, 0, 1, 2);
        cells->setRowStretch(2, 1);
        cells->setColumnStretch(0, 1);
        pane::follow(*grid_, form_, [this](const std::optional<db::Row>& row) { display(row); });
        grid_->load(R"(
            select pay_kind, card_type, dzn_partner_nm, dzn_partner_cd, dzn_no_company from edm_store_duzon_iu_partner
            where dzn_store_idx = :store and dzn_fran_or_store = '2' order by pay_kind, card_type)",
                    {{"store", GetStoreIdx()}});
    }

  private:
    static bool isCash(const Form& form) { return form.value("pay_kind") == "01"; }

    void display(const std::optional<db::Row>& row)
    {
        row ? form_->load(*row) : form_->clear();
        if (isCash(*form_)) form_->setValue("dzn_partner_nm", {});
        form_->countAsRead();
        const QString kind = form_->value("pay_kind");
        hint_->setText(QString("메시지 : ") +
                       (kind == "02" ? "카드 사업자번호는 더존 iU에 등록한 카드사의 사업자번호입니다."
                        : QStringList{"01", "03", "04"}.contains(kind)
                            ? "카드 사업자번호는 업체 사업자등록번호입니다."
                            : ""));
    }

    void save()
    {
        const auto row = grid_->currentRow();
        const auto write = [&](Form& form) {
            const db::Params key{{"dzn_store_idx", GetStoreIdx()},
                                 {"dzn_fran_or_store", "2"},
                                 {"pay_kind", row->text("pay_kind")},
                                 {"card_type", row->text("card_type")}};
            const db::Params changes = changedValues(form, fields_);
            if (!changes.isEmpty() && !db::updateRows(tenant(), "edm_store_duzon_iu_partner", key, changes))
                throw db::Error("the card partner is gone");
            return true;
        };
        if (row && form_->save({}, write)) grid_->refresh();
    }

    const QList<Field> fields_{Field("pay_kind", "").unseen().apart(),
                               Field("dzn_partner_nm", "EditDuzonIUCardName", "카드 이름").closedWhen(isCash),
                               Field("dzn_partner_cd", "EditDuzonIUCardCode", "카드 코드", 20),
                               Field("dzn_no_company", "EditDuzonIUCardNumber", "사업자번호", 20)};
    LiveGrid* const grid_ = new LiveGrid;
    Form* const form_ = new Form(fields_);
    QLabel* const hint_ = new QLabel("메시지 : ");
};

} // namespace

QWidget* MakeDuzonICubePage()
{
    return makePage({
        .name = "iCube",
        .table = "edm_store_duzon",
        .saveButton = "BtnDuzonStore",
        .fields =
            {Field("dzn_ip", "EditDuzonIP", "IP").group("서버"),
             Field("dzn_port", "EditDuzonPort", "PORT", Field::Number).upTo(5).optional(),
             Field("dzn_id", "EditDuzonID", "ID"),
             Field("dzn_password", "EditDuzonPassword", "비밀번호", Field::Secret),
             Field("dzn_co_cd", "EditDuzonCoCd", "회사코드", 10).groupBeside("코드"),
             Field("dzn_div_cd", "EditDuzonDivCd", "사업장코드", 10)
                 .button("BtnDuzonCompany", "삭제",
                         emptying({"dzn_co_cd", "dzn_div_cd", "dzn_acct_cd_left", "dzn_acct_cd_right"})),
             Field("dzn_acct_cd_left", "EditDuzonAcctLeft", "매입계정", 10).initially("10300"),
             Field("dzn_acct_cd_right", "EditDuzonAcctRight", "매출계정", 10)
                 .initially("40101")
                 .button("BtnDuzonAcct", "삭제", emptying({"dzn_acct_cd_left", "dzn_acct_cd_right"})),
             Field("dzn_use_yn", "EditDuzonUse", "사용여부", inUseOrNot).groupBeside("전송"),
             Field("dzn_send_auto", "EditDuzonSendAuto", "자동 / 수동",
                   Choices{{"Y", "자동"}, {"N", "수동"}}),
             Field("dzn_jeonja_yn", "EditDuzonJeonja", "전자세금계산", Choices{{"0", "여"}, {"1", "부"}}),
             Field("dzn_send_pause", "EditDuzonPause", "전송 멈춤", Choices{{"N", "동작"}, {"Y", "멈춤"}})},
        .ofNewRow = {{"dzn_tax_cd", "25500"}},
        .verify = verifyICube,
    });
}

QWidget* MakeDuzonIUPage()
{
    return makePage({
        .name = "iU",
        .table = "edm_store_duzon_iu",
        .saveButton = "BtnDuzoniUStore",
        .fields = {Field("dzn_ip", "EditDuzoniUIP", "IP").group("서버"),
                   Field("dzn_port", "EditDuzoniUPort", "PORT", Field::Number).upTo(5).optional(),
                   Field("dzn_id", "EditDuzoniUID", "ID"),
                   Field("dzn_password", "EditDuzoniUPwd", "비밀번호", Field::Secret),
                   Field("dzn_co_cd", "EditDuzoniUCoCd", "회사코드", 10),
                   Field("dzn_div_cd", "EditDuzoniUDivCd", "사업장코드", 10),
                   Field("dzn_acct_cd_left1", "EditDuzoniUAcctLeft1", "현금", 10)
                       .initially("10100")
                       .groupBeside("차변 계정"),
                   Field("dzn_acct_cd_left2", "EditDuzoniUAcctLeft2", "카드", 10).initially("10803"),
                   Field("dzn_acct_cd_left3", "EditDuzoniUAcctLeft3", "상품권", 10),
                   Field("dzn_acct_cd_left4", "EditDuzoniUAcctLeft4", "외상", 10),
                   Field("dzn_acct_cd_right1", "EditDuzoniUAcctRight1", "기본", 10)
                       .initially("40403")
                       .groupBeside("대변 계정"),
                   Field("dzn_acct_cd_right2", "EditDuzoniUAcctRight2", "부가", 10).initially("25500"),
                   Field("dzn_wdept", "EditDuzoniUWDept", "부서코드", 12).group(""),
                   Field("dzn_write", "EditDuzoniUWrite", "사원코드", 12),
                   Field("dzn_use_yn", "EditDuzoniUUse", "사용여부", inUseOrNot)},
        .checks = {required("dzn_co_cd", "회사코드를 확인해주십시오."),
                   required("dzn_div_cd", "사업장코드를 확인해주십시오."),
                   required("dzn_acct_cd_left1", "차변계정(현금)을 확인해주십시오."),
                   required("dzn_acct_cd_left2", "차변계정(카드)을 확인해주십시오."),
                   required("dzn_acct_cd_left3", "차변계정(상품권)을 확인해주십시오."),
                   required("dzn_acct_cd_left4", "차변계정(외상)을 확인해주십시오."),
                   required("dzn_acct_cd_right1", "대변계정(기본)을 확인해주십시오."),
                   required("dzn_acct_cd_right2", "대변계정(부가)을 확인해주십시오."),
                   required("dzn_wdept", "부서코드를 확인해주십시오."),
                   required("dzn_write", "사원코드를 확인해주십시오.")},
        .below = [] { return new CardPartners; },
    });
}
