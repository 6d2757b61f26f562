#include "sales/goods/U_ERPGoodsRegister.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "sales/goods/screens.h"
#include "screen/dialogs/picker.h"
#include "screen/filters/cascade_filter.h"
#include "subjects/filters.h"
#include "subjects/till_goods.h"

#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

using grid::Centre, grid::Column, grid::Money;
using Register = TfmERPGoodsRegister;

namespace {

const QString classIsGone = "이미 삭제된 분류입니다.";

// Shows code and name of a class, and hands the code to the statements.
class ClassBoxes : public Filter {
  public:
    ClassBoxes(FilterBar& bar, const QByteArray& name, const QString& codeLabel, const QString& nameLabel)
        : Filter(bar, name, codeLabel), code_(new QLineEdit), name_(new QLineEdit)
    {
        place(code_, name + "_code", 44);
        layout()->addWidget(new QLabel(nameLabel));
        place(name_, name + "_name", 110);
        code_->setReadOnly(true);
        name_->setReadOnly(true);
    }
    void showClass(int level, const std::optional<db::Row>& row)
    {
        code_->setText(row ? row->text(Register::codeField(level)) : QString());
        name_->setText(row ? row->text(Register::nameField(level)) : QString());
    }
    QString code() const override { return code_->text(); }
    QString text() const override { return name_->text(); }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != name()) return {};
        return code();
    }

  private:
    QLineEdit *code_, *name_;
};

// "current_1" … "target_3"
QByteArray boxesName(const char* role, int level)
{
    return role + ('_' + QByteArray::number(level + 1));
}

MakeFilter classBoxes(const char* role, int level)
{
    return [=](FilterBar& bar) {
        const QString name = Register::levelName(level);
        return new ClassBoxes(bar, boxesName(role, level), name + "코드", name + "명칭");
    };
}

Filter* tillClasses(FilterBar& bar)
{
    const auto choices = [&bar](int level, const QString& above) {
        return choicesOf(
            R"(
            select :code, :name from :classes where store_idx = :brand and :parent = :above and use_yn = 'Y' order by 1)",
            {{"code", db::Name(Register::codeField(level - 1).constData())},
             {"name", db::Name(Register::nameField(level - 1).constData())},
             {"classes", db::Name(QString("pi_%1").arg(level))},
             {"parent", db::Name(level > 1 ? Register::codeField(level - 2).constData() : "store_idx")},
             {"brand", bar.codeOf("brand")},
             {"above", above}});
    };
    return new CascadeFilter(bar, "class",
                             {.label = "POS 분류",
                              .levels = {{"class_1", "OptionLargeGroup"},
                                         {"class_2", "OptionMiddleGroup"},
                                         {"class_3", "OptionSmallGroup"}},
                              .choices = choices,
                              .after = "brand",
                              .first = "전체"});
}

Column useColumn(const QString& other)
{
    return Column("IN_USE", "사용여부", Centre.wide(60)).named({{"Y", "사용"}, {"N", "중지"}}, other);
}

Register& registerOf(ReportScreen& screen)
{
    return static_cast<Register&>(screen);
}

List classList(int level, const char* name, const char* statement, const std::array<const char*, 3>& buttons)
{
    return {
        .name = name,
        .title = "ERP " + Register::levelName(level),
        .filled = level == 0 ? List::BySearch : List::ByRow,
        .columns = {{Register::codeField(level), "코드", Centre.wide(56)},
                    {Register::nameField(level), "명칭", grid::Text.wide(190)},
                    useColumn("에러")},
        .statement = statement,
        .key = {Register::codeField(level)},
        .fixedOrder = true,
        .onRow = [level](ReportScreen& screen, auto&, auto&) { registerOf(screen).chooseTarget(level + 1); },
        .filters = {classBoxes("current", level)},
        .actions = {{buttons[0], "신규",
                     [level](ReportScreen& screen) { registerOf(screen).editClasses(level, true); }},
                    {buttons[1], "수정",
                     [level](ReportScreen& screen) { registerOf(screen).editClasses(level, false); }},
                    {buttons[2], "삭제",
                     [level](ReportScreen& screen) { registerOf(screen).deleteClass(level); }}},
    };
}

const QByteArray brandGoods = "with m as (select *, " + QByteArray(goodsTexts) + R"( from pi_master)
    select m.*, c1.prod_l1_nm, c2.prod_l2_nm, c3.prod_l3_nm, v.vendor_nm, upper(m.use_yn) as in_use,
           (upper(m.prod_nm) = upper(:goods_name) or :goods_name is null) and (m.bcd_no = upper(:barcode) or :barcode is null)
               and (upper(v.vendor_nm) = upper(:vendor) and v.store_idx = m.store_idx or :vendor is null) as is_exact
    from m
    join pi_1 c1 on (c1.store_idx, c1.prod_l1_cd) = (m.store_idx, m.prod_l1_cd) and upper(c1.virtual) = 'N'
    left join pi_2 c2 on (c2.store_idx, c2.prod_l1_cd, c2.prod_l2_cd) = (m.store_idx, m.prod_l1_cd, m.prod_l2_cd)
    left join pi_3 c3 on (c3.store_idx, c3.prod_l2_cd, c3.prod_l3_cd) = (m.store_idx, m.prod_l2_cd, m.prod_l3_cd)
    left join franchise_vendor v on v.vendor_cd = m.pur_cd and v.franchise_idx = :franchise
    where m.store_idx = :brand and (m.use_yn = :use or :use is null)
      and (strpos(upper(m.prod_nm), upper(:goods_name)) > 0 or :goods_name is null)
      and (strpos(upper(m.bcd_no), upper(:barcode)) > 0 or :barcode is null)
      and (strpos(upper(v.vendor_nm), upper(:vendor)) > 0 or :vendor is null)
      and (m.prod_l1_cd = :class_1 or :class_1 is null) and (m.prod_l2_cd = :class_2 or :class_2 is null)
      and (m.prod_l3_cd = :class_3 or :class_3 is null)
    order by c1.seq, c2.seq, c3.seq, m.prod_cd)";

grid::Columns goodsColumns()
{
    using grid::Quantity;
    constexpr grid::Format cents = grid::Money.places(2);
    constexpr grid::Format word = Centre.wide(64);
    return {{"PROD_NM", "상품명"},
            useColumn("미지정"),
            {"SAL_TOT_AMT", "판매가", Money},
            {"SAL_AMT", "공급가", Money},
            {"SAL_VAT", "VAT", Money},
            {"PUR_TOT_AMT", "매입가", cents},
            {"PUR_AMT", "공급가", cents},
            {"PUR_VAT", "VAT", cents},
            {"ADD_AMT", "추가금액", Money},
            {"MK_PRICE_SW", "시세상품", word},
            {"POINT_ADD_SW", "포인트적립", word},
            {"DCCODE_USE1", "할인코드적용", word},
            {"ORG_CD", "원산지", word},
            {"MFR_CD", "생산지", word},
            {"PUR_CD", "거래처", word},
            {"BCD_NO", "바코드", Centre},
            {"SPEC", "규격", word},
            {"CALORY", "칼로리", Quantity},
            {"SN", "S/N", word},
            {"IN_QTY", "입수", Quantity},
            {"MIN_QTY", "최소발주수량", Quantity},
            {"SF_INV_QTY", "적정재고", Quantity},
            {"DEP_AMT", "보증금", Money},
            {"COLOR", "색상", word},
            {"PI_SIZE", "사이즈", word},
            {"WT", "중량", Quantity},
            {"WT_UNIT_PRICE", "중량단가", Quantity},
            {"PRT_CMD", "인쇄명칭"},
            {"PRT_SEQ", "인쇄순번", grid::Count},
            {"INV_YN", "재고", word},
            {"REG_DT", "등록일", grid::Moment},
            {"UPD_DT", "최종수정일", grid::Moment},
            {"D_TIME", "D-TIME", word},
            {"PIMASTER_PRODGB_NAME", "상품구분", Centre},
            {"PIMASTER_TAX_SW_NAME", "과/면세", word},
            {"SVC_GB_TXT", "봉사료구분", word},
            {"SVC_AMT_TXT", "봉사료", word},
            {"VAT_RATE_TXT", "부가세율", word},
            {"PROD_EN_NM", "영문명칭"}};
}

const Picker goodsPicker{
    .name = "TfmERPGoodsRegisterSelect",
    .title = "ERP집계분류상품선택",
    .columns = {{"PROD_NM", "상품명칭"},
                {"PROD_L1_NM", "대분류", Centre},
                {"PROD_L2_NM", "중분류", Centre},
                {"PROD_L3_NM", "소분류", Centre},
                {"BCD_NO", "바코드", Centre},
                useColumn("에러"),
                {"VENDOR_NM", "거래처명"}},
    .statement = brandGoods.constData(),
    .key = {"PROD_CD"},
    .search = {},
    .accept = {"BtnOK", "확인"},
};

const Report description{
    .name = "TfmERPGoodsRegister",
    .title = "ERP집계분류관리",
    .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "브랜드"})},
    .lists =
        {
            classList(0, "GridLarge", R"(
            select *, upper(use_yn) as in_use from pi_1_erp_group
            where store_idx = :brand and upper(virtual) = 'N' order by seq, prod_l1_cd)",
                      {"BtnNewLarge", "BtnEditLarge", "BtnDeleteLarge"}),
            classList(1, "GridMiddle", R"(
            select *, upper(use_yn) as in_use from pi_2_erp_group
            where store_idx = :brand and prod_l1_cd = :prod_l1_cd and upper(virtual) = 'N' order by seq, prod_l2_cd)",
                      {"BtnNewMiddle", "BtnEditMiddle", "BtnDeleteMiddle"}),
            classList(2, "GridSmall", R"(
            select *, upper(use_yn) as in_use from pi_3_erp_group
            where store_idx = :brand and prod_l2_cd = :prod_l2_cd and upper(virtual) = 'N' order by seq, prod_l3_cd)",
                      {"BtnNewSmall", "BtnEditSmall", "BtnDeleteSmall"}),
            {
                .name = "GridGoods",
                .title = "상품 목록",
                .filled = List::ByButton,
                .columns = goodsColumns(),
                .statement = brandGoods.constData(),
                .key = {"PROD_CD"},
                .frozen = 1,
                .band = 1,
                .share = 9,
                .filters = {tillClasses,
                            filter::choice("use", "OptionUse", "사용여부",
                                           {{"", "전체"}, {"Y", "Y"}, {"N", "N"}}, "Y"),
                            filter::textOnce("goods_name", "EditGoodsName", "품명", {.width = 90}),
                            filter::textOnce("barcode", "EditBarcode", "바코드", {.width = 90}),
                            filter::textOnce("vendor", "EditVendor", "거래처명", {.width = 90})},
                .actions = {{"BtnSearchGoods", "조회",
                             [](ReportScreen& screen) { registerOf(screen).searchGoods(); }}},
                .onEnter = [](ReportScreen& screen) { registerOf(screen).searchGoods(); },
            },
            {
                .name = "GridAssigned",
                .title = "***** 등록하기 원하는 ERP 분류를 더블클릭으로 선택해 주십시요. *****",
                .filled = List::ByButton,
                .columns = {{"STORE_IDX", "매장코드", Centre},
                            {"PROD_L1_CD", "대분류코드", Centre.wide(56)},
                            {"PROD_L1_NM", "대분류", Centre.wide(56)},
                            {"PROD_L2_CD", "중분류코드", Centre.wide(56)},
                            {"PROD_L2_NM", "중분류", Centre.wide(56)},
                            {"PROD_L3_CD", "소분류코드", Centre.wide(56)},
                            {"PROD_L3_NM", "소분류", Centre.wide(56)},
                            {"PROD_CD", "상품코드", Centre.wide(56)},
                            {"PROD_NM", "상품명"}},
                .statement = R"(
                select m.*, prod_l1_nm, prod_l2_nm, prod_l3_nm
                from pi_master_erp_group m
                left join pi_1_erp_group using (store_idx, prod_l1_cd)
                left join pi_2_erp_group using (store_idx, prod_l1_cd, prod_l2_cd)
                left join pi_3_erp_group using (store_idx, prod_l2_cd, prod_l3_cd)
                where store_idx = :brand and prod_l1_cd = :target_1
                  and (prod_l2_cd = :target_2 or :target_2 is null) and (prod_l3_cd = :target_3 or :target_3 is null)
                order by prod_nm, prod_cd)",
                .key = {"PROD_CD"},
                .band = 1,
                .share = 11,
                .filters = {classBoxes("target", 0), classBoxes("target", 1), classBoxes("target", 2)},
                .actions = {{"btnReset", "초기화",
                             [](ReportScreen& screen) { registerOf(screen).chooseTarget(0); }}},
            },
        },
    .tools = Tool::Refresh,
    .commands = {{Tool::Refresh, &ReportScreen::search}},
    .heights = {1, 2},
};

// Only from the class in which the user saw it.
const char* const unassign = R"(
    delete from pi_master_erp_group
    where store_idx = :store_idx and prod_cd = :prod_cd and prod_l1_cd = :prod_l1_cd
      and prod_l2_cd is not distinct from :prod_l2_cd and prod_l3_cd is not distinct from :prod_l3_cd)";

} // namespace

TfmERPGoodsRegister::TfmERPGoodsRegister() : ReportScreen(description)
{
    for (int level = 0; level < levels; ++level) {
        auto* boxes = static_cast<ClassBoxes*>(filters(level).find(boxesName("current", level)));
        pane::follow(grid(level), boxes,
                     [=](const std::optional<db::Row>& row) { boxes->showClass(level, row); });
    }
    connect(&filters(), &FilterBar::changed, this, [this] {
        chooseTarget(0);
        search();
    });

    auto* between = new QWidget;
    auto* column = new QVBoxLayout(between);
    column->setContentsMargins(2, 0, 2, 0);
    column->addStretch();
    column->addWidget(ui::makeButton("BtnAddAll", "추가", [this] { assign(All); }));
    column->addWidget(ui::makeButton("BtnAdd", ">", [this] { assign(Current); }));
    column->addWidget(ui::makeButton(
        "BtnRemove", "<", [this] { write(unassign, Current, assignedList, "삭제가 실패하였습니다."); }));
    column->addWidget(ui::makeButton(
        "BtnRemoveAll", "삭제", [this] { write(unassign, All, assignedList, "삭제가 실패하였습니다."); }));
    column->addStretch();
    between->setFixedWidth(between->sizeHint().width());
    addTo(goodsList, Qt::RightEdge, between);
    search();
}

QString TfmERPGoodsRegister::currentCode(int level)
{
    const auto row = grid(level).currentRow();
    return row ? row->text(codeField(level)) : QString();
}

void TfmERPGoodsRegister::showClass(int level, const QString& code)
{
    refresh(level);
    if (!grid(level).goTo({{codeField(level), code}}) && grid(level).lineCount() > 0)
        grid(level).goTo(grid(level).lineCount() - 1);
}

void TfmERPGoodsRegister::editClasses(int level, bool isNew)
{
    const int needed = isNew ? level - 1 : level;
    if (needed < 0 ? !filters().codeOf("brand").isEmpty() : rowWanted(needed).has_value())
        ShowERPGoodsRegisterGroup(*this, level, isNew);
}

// The current class as the routines name it: by its own code and that of its parent.
db::Params TfmERPGoodsRegister::keyOf(int level)
{
    db::Params key{{"brand", filters().codeOf("brand")}, {"level", level + 1}};
    for (int i = 0; i < levels; ++i)
        key += {codeField(i), i == level || i == level - 1 ? currentCode(i) : QString()};
    return key;
}

bool TfmERPGoodsRegister::holdsClass(int level, const QString& code, const QString& name)
{
    return tenant()
        .query("select holds_erp_class(:brand, :level, :code, :name) as holds",
               {{"brand", filters().codeOf("brand")}, {"level", level + 1}, {"code", code}, {"name", name}})
        .first()
        .flag("holds");
}

bool TfmERPGoodsRegister::holdsTarget()
{
    for (int level = 0; level < levels; ++level) {
        const Filter& target = *filters(assignedList).find(boxesName("target", level));
        if (!target.code().isEmpty() && !holdsClass(level, target.code(), target.text())) return false;
    }
    return true;
}

void TfmERPGoodsRegister::renamed(int level)
{
    auto* target = static_cast<ClassBoxes*>(filters(assignedList).find(boxesName("target", level)));
    if (target->code() == currentCode(level)) target->showClass(level, grid(level).currentRow());
}

void TfmERPGoodsRegister::deleteClass(int level)
{
    const auto row = rowWanted(level);
    if (!row || !IsServerConnected()) return;
    const QString code = row->text(codeField(level)), name = row->text(nameField(level));
    try {
        if (!readRows(
                 "select from erp_class where brand_idx = :brand and level = :level and parent_cd = :code",
                 {{"brand", filters().codeOf("brand")}, {"level", level + 2}, {"code", code}})
                 .isEmpty()) {
            ShowMsg(levelName(level + 1) + " 또는 상품마스터에 자료가\r존재하여 삭제할 수 없습니다.");
            return;
        }
        if (!agrees("경고 : " + code + " 삭제하시겠습니까?")) return;
        db::Transaction transaction(tenant());
        const db::Rows answers =
            holdsClass(level, code, name)
                ? tenant().query(
                      "call pi_erp_group_delete(:brand, :level, :prod_l1_cd, :prod_l2_cd, :prod_l3_cd, "
                      "null, null, null, null, null)",
                      keyOf(level))
                : db::Rows::of({"return_value", "return_msg"}, {{"0", classIsGone}});
        transaction.commit();
        const db::Row answer = answers.first();
        if (answer.integer("return_value") != 1) {
            refresh(level);
            ShowMsg("Error] " + answer.text("return_msg"));
            return;
        }
        showClass(level, answer.text("prodl" + QByteArray::number(level + 1) + "_next"));
        // The next new class may get the same code.
        if (filters(assignedList).codeOf(boxesName("target", level)) == code) chooseTarget(0);
        ShowMsg('[' + code + "]가 삭제되었습니다.");
    } catch (const db::Error& error) {
        ShowFailure("삭제가 실패하였습니다.", error);
    }
}

void TfmERPGoodsRegister::moveClass(int level, bool up)
{
    if (!rowWanted(level) || grid(level).lineCount() < 2 || !IsServerConnected()) return;
    try {
        db::Transaction transaction(tenant());
        tenant().exec(
            "call prod_erp_group_seq_change(:brand, :level, :arrow, :prod_l1_cd, :prod_l2_cd, :prod_l3_cd)",
            keyOf(level) << db::Param("arrow", up ? 1 : 2));
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("moving a class: %s", error.what());
    }
    refresh(level);
}

// The list goes to the one goods that is named exactly, else to the one that the user picks.
void TfmERPGoodsRegister::searchGoods()
{
    grid(goodsList).clear();
    const FilterBar& bar = filters(goodsList);
    const auto isGiven = [&](const QByteArray& name) { return !bar.value(name)->isNull(); };
    if (!isGiven("brand") ||
        std::ranges::none_of(QByteArrayList{"goods_name", "barcode", "vendor", "use"}, isGiven))
        return filters(goodsList).searched();
    const db::Params conditions = parameters(brandGoods, goodsList);
    follow(goodsList);
    const db::Rows found = grid(goodsList).model().rows();
    if (found.isEmpty()) return;
    const db::Rows exact = found.where("is_exact", "t");
    const auto picked = exact.size() == 1 ? exact.first() : pickRow(goodsPicker, {}, conditions);
    if (picked && grid(goodsList).goTo({{"PROD_CD", picked->text("prod_cd")}})) grid(goodsList).setFocus();
}

void TfmERPGoodsRegister::chooseTarget(int depth)
{
    for (int level = 0; level < levels; ++level)
        static_cast<ClassBoxes*>(filters(assignedList).find(boxesName("target", level)))
            ->showClass(level, level < depth ? grid(level).currentRow() : std::nullopt);
    depth > 0 ? follow(assignedList) : grid(assignedList).clear();
}

void TfmERPGoodsRegister::assign(Rows rows)
{
    if (filters(assignedList).codeOf("target_1").isEmpty()) {
        ShowMsg("등록하실 분류를 선택해 주십시요.");
        return;
    }
    QStringList goods;
    for (const db::Row& row : rowsWanted(rows, goodsList))
        goods += row.text("prod_cd");
    if (goods.isEmpty() || !IsServerConnected()) return;
    const char* const statement = "select assign_erp_goods(:brand, :target_1, :target_2, :target_3, :goods)";
    QString added;
    try {
        db::Transaction transaction(tenant());
        if (holdsTarget())
            added =
                tenant().value(statement, parameters(statement, assignedList) << db::Param("goods", goods));
        transaction.commit();
    } catch (const db::Error& error) {
        return ShowFailure("저장에 실패하였습니다.", error);
    }
    if (added.isEmpty()) {
        chooseTarget(0);
        search();
        ShowMsg(classIsGone);
        return;
    }
    follow(assignedList);
    if (added == "0") ShowMsg("이미 분류에 등록된 상품입니다.");
}

void ShowERPGoodsRegisterForm()
{
    openScreen<TfmERPGoodsRegister>();
}
