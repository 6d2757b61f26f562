#include "subjects/transfers.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/ordering/vouchers.h"
#include "common/rights.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/stored.h"
#include "subjects/filters.h"
#include "subjects/partner_pickers.h"
#include "subjects/store_pickers.h"
#include "subjects/voucher_states.h"

#include <QGroupBox>
#include <QHBoxLayout>

using grid::Column, grid::Money;

namespace {

// The store of one end of a transfer, and with it the brand. In the editor the receiver comes `afterSender`,
// and is of the same brand.
bool findStore(FilterBar& bar, bool afterSender, QString& store, QString& name)
{
    auto* brands = static_cast<ChoiceFilter*>(bar.find("brand"));
    QString brand = brands->code();
    if (afterSender && bar.codeOf("sender").isEmpty())
        return refuse("기준매장을 먼저 선택해주십시오.", bar.find("sender"));
    if (brand.isEmpty() && IsBrandManagedUser())
        return refuse("브랜드를 선택후 사용하실 수 있습니다.", bar.find("brand"));
    if (!(IsStoreLogin() ? FindOrPickPartnerStore : FindOrPickStore)(brand, store, name)) return false;
    if (afterSender && brand != brands->code()) return refuse("기준매장의 브랜드와 일치하지 않습니다.");
    if (brand != brands->code()) {
        brands->choose(brand);
        bar.refillAfter("brand");
    }
    return true;
}

MakeFilter storeFilter(const QByteArray& name, const char* object, const QString& label,
                       bool afterSender = false)
{
    return filter::emptying([=](FilterBar& bar) {
        const auto find = [&bar, afterSender](QString& store, QString& text) {
            return findStore(bar, afterSender, store, text);
        };
        const auto all = [&bar] {
            return choicesOf(R"(
                select store_idx, store_nm from directory.ecm_store_info join directory.ecm_brand using (brand_idx)
                where franchise_idx = :franchise and (brand_idx = :brand or :brand is null))",
                             {{"brand", bar.codeOf("brand")}});
        };
        return new LookupFilter(bar, name,
                                {.object = object,
                                 .label = label,
                                 .find = find,
                                 .all = all,
                                 .picksOnEnter = true,
                                 .after = "brand"});
    });
}

QList<MakeFilter> storeFilters(bool isEditor)
{
    return {filter::brand(filter::BrandFirst::All, {.label = "브랜드"}),
            storeFilter("sender", "OptionFromStore", "기준매장"),
            storeFilter("receiver", "OptionToStore", "이관매장", isEditor)};
}

grid::Columns lineColumns(const Transfers& kind)
{
    grid::Format quantity = grid::Quantity;
    quantity.zeroIsEmpty = true; // so a cell may be emptied
    return {Column("jaje_name", "상품명").width(200),  {"jaje_l1_nm", "대분류"},
            {"unit_name", "단위", grid::Centre},       {"standard_type", "규격"},
            {"buy_price1", "매입가", Money},           {"unit_qty", "수량", quantity},
            {"money_sum", kind.money + "금액", Money}, {"tax_sum", "부가세", Money},
            {"total_sum", kind.money + "합계", Money}};
}

db::Params namesOf(const Transfers& kind)
{
    return {{"vouchers", db::Name(kind.vouchers.name)},
            {"lines", db::Name(kind.lines.name)},
            {"materials", db::Name(kind.materials)}};
}

Voucher voucherOf(const Transfers& kind, const QString& code)
{
    return {.table = kind.vouchers.name,
            .code = code,
            .key = "transfer_idx",
            .state = "jeonpyo_state",
            .changer = "upd_id"};
}

// -- The editor

class TransferEditor : public QDialog {
  public:
    TransferEditor(const Transfers& kind, const QString& voucher, QWidget* owner);

    bool read();
    const QString& voucher() const { return voucher_; }
    void reject() override {} // only "취소" gives the lines up

  private:
    ValueSource values() const;
    db::Rows run(const QByteArray& statement, const db::Params& further = {}) const;
    LookupFilter& store(const char* end) const { return *static_cast<LookupFilter*>(header_->find(end)); }
    ChoiceFilter& choice(const char* name) const { return *static_cast<ChoiceFilter*>(header_->find(name)); }
    void findCenter();
    void fixHeader();
    bool checkHeader();
    void showLines();
    void addLines();
    void removeLine();
    void write(const QString& key);
    void save();

    const Transfers& kind_;
    QString voucher_, version_; // when its lines were copied
    WorkArea work_;
    FilterBar* header_;
    LiveGrid* grid_ = new LiveGrid;
};

TransferEditor::TransferEditor(const Transfers& kind, const QString& voucher, QWidget* owner)
    : QDialog(owner),
      kind_(kind),
      voucher_(voucher),
      work_({.tables = {{"erp_store_transfer_list_temp", "group_work_idx"}}, .fill = R"(
          insert into erp_store_transfer_list_temp
              (group_work_idx, franchise_idx, tax_auto, transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty,
               release_price, tax_sw, buy_price1, buy_price2, unit_gubun, money_sum, tax_sum, total_sum)
          select :work, :of_franchise, 'N', transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty,
                 release_price, tax_sw, buy_price1, buy_price2, unit_gubun, money_sum, tax_sum, total_sum
          from :lines where transfer_idx = :voucher)"})
{
    setObjectName(kind.editor.name);
    setWindowTitle(kind.editor.title);
    QList<MakeFilter> filters = storeFilters(true);
    filters += filter::day(false, {"BaljuStartDate", "이관출고"});
    if (kind.isOfHeadOffice) filters += filter::ownCenter();
    header_ = new FilterBar(filters, this);
    if (IsStoreLogin()) {
        store("sender").set(GetStoreIdx(), GetStoreName(GetStoreIdx()));
        store("sender").setEnabled(false);
    }
    if (kind.isOfHeadOffice)
        choice("center").addButton(ui::makeButton("BtnCenterSelect", "검색", [this] { findCenter(); }));
    header_->add(ui::makeButton("BtnOpen", "갱신", [this] { showLines(); }));
    header_->add(ui::makeButton("BtnInsert", "등록", [this] { addLines(); }));
    header_->add(ui::makeButton("BtnDelete", "삭제", [this] { removeLine(); }));

    grid_->setObjectName("DBAdvGrid2");
    grid_->setColumns(lineColumns(kind));
    grid_->setKey({"jaje_code"});
    grid_->setEdits({{"unit_qty", R"(
        update erp_store_transfer_list_temp set tax_auto = 'Y', unit_qty = :value::numeric
        where group_work_idx = :work and jaje_code = :jaje_code)"}});
    auto* group = new QGroupBox("상품 목록");
    (new QVBoxLayout(group))->addWidget(grid_);

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnOK", "저장", [this] { save(); }));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [this] { done(Rejected); }));
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(header_);
    rows->addWidget(group, 1);
    rows->addLayout(buttons);
    ui::sizeWindow(*this, {1040, 600});
}

ValueSource TransferEditor::values() const
{
    return [this](const QByteArray& name) {
        const db::Params own{{"work", work_.key()},
                             {"voucher", voucher_},
                             {"of_franchise", kind_.isOfHeadOffice ? GetFranchiseIdx() : QString()}};
        const auto value = valueIn(own + namesOf(kind_), name);
        return value ? value : header_->value(name);
    };
}

db::Rows TransferEditor::run(const QByteArray& statement, const db::Params& further) const
{
    return tenant().query(statement, collectValues(statement, {valuesOf(further), values()}));
}

bool TransferEditor::read()
{
    if (!voucher_.isEmpty()) {
        version_ = readVoucherVersion(voucherOf(kind_, voucher_));
        const db::Rows rows = run(R"(
            select h.*, f.brand_idx, f.store_nm as from_store_nm, t.store_nm as to_store_nm from :vouchers h
            join directory.ecm_store_info f on f.store_idx = h.store_idx
            join directory.ecm_store_info t on t.store_idx = h.to_store_idx
            where h.transfer_idx = :voucher)");
        if (rows.isEmpty()) throw db::Error("the transfer is gone");
        const db::Row row = rows.first();
        choice("brand").choose(row.text("brand_idx"));
        store("sender").set(row.text("store_idx"), row.text("from_store_nm"));
        store("receiver").set(row.text("to_store_idx"), row.text("to_store_nm"));
        header_->find<DayFilter>()->setDay(row.date("trans_date"));
        if (kind_.isOfHeadOffice) choice("center").choose(row.text("center_idx"));
        fixHeader();
    }
    if (!work_.prepare(values())) return false;
    showLines();
    return true;
}

void TransferEditor::findCenter()
{
    QString code = choice("center").code(), name;
    if (SelectControlCenter(GetFranchiseIdx(), code, name)) choice("center").choose(code);
}

void TransferEditor::fixHeader()
{
    for (Filter* filter : header_->all())
        filter->setEnabled(filter == header_->find<DayFilter>());
}

bool TransferEditor::checkHeader()
{
    if (store("sender").code().isEmpty())
        return refuse("기준매장을 선택해주십시오.", header_->find("sender"));
    if (store("receiver").code().isEmpty())
        return refuse("이관매장을 선택해주십시오.", header_->find("receiver"));
    if (store("sender").code() == store("receiver").code())
        return refuse("기준매장과 이관매장이 같습니다.", header_->find("receiver"));
    if (kind_.isOfHeadOffice && choice("center").code().isEmpty())
        return refuse("센터를 선택해주십시오.", header_->find("center"));
    return true;
}

void TransferEditor::showLines()
{
    const char* statement = R"(
        select l.*, m.jaje_name, m.jaje_l1_nm, m.unit_name, m.standard_type
        from erp_store_transfer_list_temp l left join :materials(:sender) m using (jaje_code)
        where l.group_work_idx = :work order by m.jaje_name, jaje_code)";
    if (grid_->finishTyping() && IsServerConnected())
        grid_->load(statement, collectValues(statement, {values()}));
}

void TransferEditor::addLines()
{
    if (!grid_->finishTyping() || (voucher_.isEmpty() && !checkHeader())) return;
    const TransferEntry entry{work_.key(), header_->codeOf("brand"), header_->codeOf("sender"),
                              header_->codeOf("receiver"), header_->codeOf("center")};
    if (!kind_.pick(kind_, entry)) return;
    fixHeader();
    showLines();
}

void TransferEditor::removeLine()
{
    if (!grid_->finishTyping()) return;
    const auto row = grid_->currentRow();
    if (!row || !agrees("삭제하시겠습니까?")) return;
    const auto remove = [&] {
        run("delete from erp_store_transfer_list_temp where group_work_idx = :work and jaje_code = :code",
            {{"code", row->text("jaje_code")}});
    };
    if (inTransaction("삭제에 실패하였습니다.", remove)) showLines();
}

void TransferEditor::write(const QString& key)
{
    grid_->requireShown();
    const db::Params given{{"voucher", key}, {"sequence", kind_.lines.sequence}};
    const Voucher voucher = voucherOf(kind_, key);
    const bool isChanged = !voucher_.isEmpty() && readVoucherVersion(voucher) != version_;
    if (voucher_.isEmpty()) {
        run(R"(insert into :vouchers (transfer_idx, store_idx, to_store_idx, jeonpyo_state, reg_date, reg_id)
               values (:voucher, :sender, :receiver, 'N', sysdate(), :user))",
            given);
        if (kind_.isOfHeadOffice)
            run("update :vouchers set center_idx = :center where transfer_idx = :voucher", given);
    } else if (!moveVoucher(voucher, "N", "N", {"upd_date"})) {
        throw Refusal("상태가 변경되었습니다.");
    }
    if (isChanged) throw Refusal(voucherChanged);
    run("delete from :lines where transfer_idx = :voucher", given);
    run(R"(
        insert into :lines (transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw,
                            buy_price1, buy_price2, unit_gubun, money_sum, tax_sum, total_sum)
        select coalesce(transfer_list_idx, sql_get_seq('I', :sequence, 5)), :voucher, jaje_code, jaje_qty, unit_qty,
               release_price, tax_sw, buy_price1, buy_price2, unit_gubun, money_sum, tax_sum, total_sum
        from erp_store_transfer_list_temp where group_work_idx = :work)",
        given);
    run(R"(
        update :vouchers
        set trans_date = :day::date,
            (money_sum, tax_sum, total_sum) = (
                select coalesce(sum(money_sum), 0), coalesce(sum(tax_sum), 0), coalesce(sum(total_sum), 0)
                from :lines where transfer_idx = :voucher)
        where transfer_idx = :voucher)",
        given);
}

void TransferEditor::save()
{
    if (!grid_->finishTyping()) return;
    if (grid_->lineCount() == 0) return ShowMsg("저장할 상품이 존재하지 않습니다.");
    QString key = voucher_;
    const auto store = [&] {
        if (key.isEmpty())
            key = tenant().value("select sql_get_seq('I', :name, 5)", {{"name", kind_.vouchers.sequence}});
        write(key);
    };
    if (!inTransaction(key.isEmpty() ? "등록작업에 실패하였습니다." : "수정작업에 실패하였습니다.", store))
        return;
    voucher_ = key;
    accept();
}

// -- The list

bool isStillRegistered(const Transfers& kind, const db::Row& row, const QString& otherwise)
{
    try {
        return IsServerConnected() &&
               (readVoucherState(voucherOf(kind, row.text("transfer_idx"))) == "N" || refuse(otherwise));
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
}

// Whoever looks after the receiver alone may only confirm.
bool actsForSender(const db::Row& row)
{
    return row.flag("is_of_sender") || refuse("타매장 전표는 수정이 불가합니다.");
}

bool mayEdit(const Transfers& kind, const db::Row& row)
{
    if (kind.mayEdit) return kind.mayEdit(row.text("transfer_idx")) && actsForSender(row);
    if (row.text("jeonpyo_state") != "N") return refuse("수정할 수 없는 상태입니다.");
    return actsForSender(row) && isStillRegistered(kind, row, "상태가 변경되었습니다.");
}

void removeCurrent(const Transfers& kind, ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (!row) return;
    if (row->text("jeonpyo_state") != "N") return ShowMsg("삭제할 수 없는 상태입니다.");
    const QString voucher = row->text("transfer_idx");
    if (!actsForSender(*row) || !mayDeleteVoucher(voucher) || !IsServerConnected()) return;
    const db::Params values = namesOf(kind) + db::Params{{"voucher", voucher}};
    // The voucher first, by itself: it waits for a save, whose lines only a later statement sees.
    const auto remove = [&] {
        changeRow("delete from :vouchers where transfer_idx = :voucher and jeonpyo_state = 'N'", values,
                  "상태가 변경되어있습니다.");
        const char* lines = "delete from :lines where transfer_idx = :voucher";
        tenant().exec(lines, collectValues(lines, {valuesOf(values)}));
    };
    const bool isGone = inTransaction("삭제 작업에 실패하였습니다.", remove);
    screen.refresh();
    if (isGone) screen.grid().goOn();
}

// The sender's side requests and cancels. A store confirms only what it receives.
bool isOfSide(const db::Row& row, const QString& to)
{
    return to == "A" ? !IsStoreLogin() || row.text("to_store_idx") == GetStoreIdx()
                     : row.flag("is_of_sender");
}

bool mayMove(const Transfers& kind, const db::Row& row, const QString& to)
{
    const QString from = row.text("jeonpyo_state");
    return from != to && !(from == "A" && kind.isFinalWhenCompleted) && isOfSide(row, to);
}

Action moveTo(const Transfers& kind, const char* button, const QString& caption, const QString& to)
{
    Action action =
        changeState({.name = button,
                     .caption = caption,
                     .table = kind.vouchers.name,
                     .from = "N",
                     .to = to,
                     .done = {},
                     .dated = {"upd_date"},
                     .key = "transfer_idx",
                     .state = "jeonpyo_state",
                     .changer = "upd_id",
                     .alsoFrom = {"Y", "A"},
                     .isAllOrNone = true,
                     .ticksCurrent = true,
                     .texts = {.question = caption + " 하시겠습니까?"},
                     .allows = [kind, to](const db::Row& row) { return mayMove(kind, row, to); }});
    action.enabled = [to](ReportScreen& screen) {
        const QList<db::Row> meant = screen.rowsMeant(ReportScreen::Ticked);
        return std::ranges::any_of(meant, [&](const db::Row& row) { return isOfSide(row, to); });
    };
    return action;
}

constexpr auto listedVouchers = R"(
    select h.*, f.store_nm as from_store_nm, t.store_nm as to_store_nm, r.us_name as reg_user_name,
           u.us_name as upd_user_name, h.store_idx = any(scope.stores) as is_of_sender
    from :vouchers h
    cross join (select array(select store_idx from store_scope(:user, :brand, for_vouchers => true))) scope (stores)
    join directory.ecm_store_info f on f.store_idx = h.store_idx
    join directory.ecm_store_info t on t.store_idx = h.to_store_idx
    left join directory.erp_user r on r.us_idx = h.reg_id
    left join directory.erp_user u on u.us_idx = h.upd_id
    where array[h.store_idx, h.to_store_idx] && scope.stores
      and (h.reg_date::date between :entered_from::date and :entered_to::date or :entered_from is null)
      and (h.trans_date between :from::date and :to::date or :from is null)
      and (h.jeonpyo_state = any(:states::text[]) or cardinality(:states) = 0)
      and is_meant(h.store_idx, f.store_nm, :sender, :sender_names)
      and is_meant(h.to_store_idx, t.store_nm, :receiver, :receiver_names)
    order by h.trans_date desc, h.transfer_idx desc)";

} // namespace

QString OpenTransferEditor(const Transfers& transfers, const QString& voucher, QWidget* owner)
{
    if (!IsServerConnected()) return {};
    TransferEditor editor(transfers, voucher, owner);
    try {
        if (!editor.read()) return {};
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return {};
    }
    return editor.exec() == QDialog::Accepted ? editor.voucher() : QString();
}

WorkPicker transferPicker(const Transfers& transfers, const TransferEntry& entry)
{
    return {
        .name = nullptr,
        .title = {},
        .work = Work{.tables = {{"erp_store_transfer_jaje_temp", "group_work_idx"}}},
        .searchedBy = {"class"},
        .columns = lineColumns(transfers),
        .statement = nullptr,
        .key = {"jaje_code"},
        .edits = {{"unit_qty", R"(
            update erp_store_transfer_jaje_temp
            set tax_auto = 'Y', unit_qty = :value::numeric, jaje_qty = :value::numeric
            where group_work_idx = :work and jaje_code = :jaje_code)"}},
        .take = R"(
            merge into erp_store_transfer_list_temp l
            using (select * from erp_store_transfer_jaje_temp where group_work_idx = :work and unit_qty <> 0) p
            on l.group_work_idx = p.group_work_idx and l.jaje_code = p.jaje_code
            when matched then update
                set jaje_qty = l.jaje_qty + p.jaje_qty, unit_qty = l.unit_qty + p.unit_qty,
                    release_price = p.release_price, tax_sw = p.tax_sw, buy_price1 = p.buy_price1,
                    buy_price2 = p.buy_price2, unit_gubun = p.unit_gubun, tax_auto = 'Y'
            when not matched then
                insert (franchise_idx, group_work_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw, buy_price1,
                        buy_price2, unit_gubun, money_sum, tax_sum, total_sum, tax_auto)
                values (p.franchise_idx, p.group_work_idx, p.jaje_code, p.jaje_qty, p.unit_qty, p.release_price, p.tax_sw,
                        p.buy_price1, p.buy_price2, p.unit_gubun, p.money_sum, p.tax_sum, p.total_sum, 'N'))",
        .given = {{"brand", entry.brand},
                  {"sender", entry.sender},
                  {"receiver", entry.receiver},
                  {"center", entry.center}},
        .failure = "저장 작업에 실패하였습니다.",
        .grid = "DBAdvGrid2",
        .search = "조회",
    };
}

Report transferReport(const Transfers& kind)
{
    const auto edit = [kind](ReportScreen& screen, const std::optional<db::Row>& row) {
        if (row && !mayEdit(kind, *row)) return QString();
        listSaved(screen, "transfer_idx",
                  OpenTransferEditor(kind, row ? row->text("transfer_idx") : QString(), &screen));
        return QString(); // it is listed already
    };
    return {
        .name = kind.list.name,
        .title = kind.list.title,
        .filters =
            storeFilters(false) +
            QList<MakeFilter>{filter::checks("states", "OptionJeonpyoState", "이관상태",
                                             {{"N", "등록"}, {"Y", "요청"}, {"A", "완료"}}, {"N", "Y"}),
                              filter::period({.label = "이관출고일",
                                              .fromObject = "RegStartDate",
                                              .toObject = "RegEndDate",
                                              .from = "entered_from",
                                              .to = "entered_to",
                                              .firstDay = -7,
                                              .useObject = "OPtionRegDate",
                                              .isUsed = false}),
                              filter::period({.label = "이관확정일",
                                              .fromObject = "BaljuStartDate",
                                              .toObject = "BaljuEndDate",
                                              .firstDay = -7,
                                              .useObject = "OptionBaljuDate"})},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "이관 목록",
                   .columns = {Column::tick(),
                               {"reg_date", "등록일", grid::Moment},
                               {"transfer_idx", "전표번호", grid::Centre.wide(104)},
                               {"from_store_nm", "기준매장"},
                               {"to_store_nm", "이관매장"},
                               Column("jeonpyo_state", "이관상태", grid::Centre)
                                   .named(
                                       stateLabels({{"N", "이관등록"}, {"Y", "이관요청"}, {"A", "이관완료"}}),
                                       "미지정"),
                               {"trans_date", "이관확정일", grid::Day},
                               {"money_sum", kind.money + "금액", Money},
                               {"tax_sum", "부가세", Money},
                               {"total_sum", kind.money + " 합계", Money},
                               {"reg_user_name", "등록자", grid::Centre},
                               {"upd_date", "수정날짜", grid::Moment},
                               {"upd_user_name", "수정자", grid::Centre}},
                   .statement = listedVouchers,
                   .key = {"transfer_idx"},
                   .edit = edit},
                  {.name = "DBAdvGrid2",
                   .title = "이관 상품 록록",
                   .filled = List::ByRow,
                   .columns = lineColumns(kind),
                   .statement = R"(
                       select l.*, m.jaje_name, m.jaje_l1_nm, m.unit_name, m.standard_type
                       from :lines l left join :materials(:store_idx) m using (jaje_code)
                       where l.transfer_idx = :transfer_idx order by m.jaje_name, jaje_code)",
                   .band = 1}},
        .actions = {moveTo(kind, "BtnConfirm", "이관확정", "A"), moveTo(kind, "BtnRequest", "이관요청", "Y"),
                    moveTo(kind, "BtnCancel", "이관취소", "N")},
        .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::New, [](ReportScreen& screen) { screen.edit(0, {}); }},
                     {Tool::Delete, [kind](ReportScreen& screen) { removeCurrent(kind, screen); }}},
        .given = namesOf(kind),
        .fillsAtOnce = true,
        .refusesStores = !kind.isOfHeadOffice,
    };
}
