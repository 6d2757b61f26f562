// The classes of one owner, and the goods in them.
#include "common/lookups.h"
#include "common/switches.h"
#include "pos/goods/dialogs.h"
#include "pos/goods/labels.h"
#include "pos/goods/screens.h"
#include "screen/dialogs/picker.h"
#include "screen/screen.h"
#include "subjects/filters.h"

#include <QSplitter>
#include <utility>

namespace pos::goods {
namespace {

// Goods without a class at some level show under every class of it.
const QByteArray goodsOfClasses = QByteArray("select *, ") + goodsTexts + R"(
    from pi_master
    where store_idx = :owner and virtual = 'N' and (use_yn = :use or :use is null)
      and (:all or (prod_l1_cd = :class_1) is not false and (prod_l2_cd = :class_2) is not false
                   and (prod_l3_cd = :class_3) is not false)
    order by prod_nm, prod_cd)";

constexpr auto goodsFound = R"(
    select g.prod_cd, prod_nm, g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd, prod_l1_nm, prod_l2_nm, prod_l3_nm, bcd_no, vendor_nm,
           case upper(g.use_yn) when 'Y' then '사용' when 'N' then '중지' else '에러' end as yn_txt
    from pi_master g
    join pi_1 l using (store_idx, prod_l1_cd)
    left join pi_2 m using (store_idx, prod_l1_cd, prod_l2_cd)
    left join pi_3 s using (store_idx, prod_l2_cd, prod_l3_cd)
    left join franchise_vendor v on v.vendor_cd = g.pur_cd and v.franchise_idx = :franchise
    where g.store_idx = :owner and g.virtual = 'N' and upper(l.virtual) = 'N' and (g.use_yn = :use or :use is null)
      and not exists (select from (values (prod_nm, :name::text), (bcd_no, :barcode::text), (vendor_nm, :vendor::text)) f (has, typed)
                      where typed is not null
                        and case when :exactly then upper(has) = upper(typed) else strpos(upper(has), upper(typed)) > 0 end is not true)
    order by l.seq, m.seq, s.seq, prod_nm)";

const Picker goodsPicker{
    .name = "TfmGoodsRegisterSelect",
    .title = "상품등록",
    .columns = {{"PROD_NM", "상품명칭", grid::Text.wide(160)},
                {"PROD_L1_NM", "대분류", grid::Text.wide(90)},
                {"PROD_L2_NM", "중분류", grid::Text.wide(90)},
                {"PROD_L3_NM", "소분류", grid::Text.wide(90)},
                {"BCD_NO", "바코드"},
                {"YN_TXT", "사용여부", grid::Centre},
                {"VENDOR_NM", "거래처명"}},
    .statement = goodsFound,
    .key = {"prod_cd"},
    .grid = "bsSkinDBGrid1",
    .search = {},
    .accept = {"BtnOK", "확인"},
    .cancel = {"BtnCancel", "취소"},
};

class TfmGoodsRegister : public Screen {
  public:
    TfmGoodsRegister()
    {
        setWindowTitle("상품관리");
        setTools(isLocked_ ? Tools(Tool::Refresh) : Tool::New | Tool::Refresh | Tool::Save);
        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->setSpacing(0);
        rows->addWidget(owner_);
        owner_->add(ui::makeButton("BtnOpen", "조회", [this] { command(Tool::Refresh); }));
        for (const bool use : {true, false}) {
            QPushButton* button =
                ui::makeButton(use ? "bsSkinButton1" : "bsSkinButton2", use ? "사용" : "중지",
                               [this, use] { ChangeUseFlag(use ? "Y" : "N"); });
            button->setFocusPolicy(Qt::NoFocus); // it acts on the list that has it
            owner_->add(button);
            button->setHidden(isLocked_);
        }
        connect(owner_, &FilterBar::changed, this, [this] { RefreshClassTree(); });
        connect(owner_, &FilterBar::submitted, this, [this] { RefreshClassTree(); });

        for (const Level level : levels)
            addClassButtons(level);
        auto* bands = new QSplitter(Qt::Vertical);
        bands->setChildrenCollapsible(false);
        bands->addWidget(tree_);
        bands->addWidget(makeGoodsPanel());
        bands->setSizes({2000, 3000});
        rows->addWidget(bands, 1);
        tree_->onMoved = [this](Level) {
            const std::pair shown(tree_->owner(), tree_->path());
            if (std::exchange(listed_, shown) != shown) goods_->clear();
            LoadGoods();
        };
        RefreshClassTree();
    }

    void command(Tool tool) override
    {
        if (tool == Tool::Refresh && owner_->check()) IsServerConnected() ? RefreshClassTree() : clear();
        if (tool == Tool::New) NewGoods();
        if (tool == Tool::Save) EditGoods();
    }

  private:
    void addClassButtons(Level level)
    {
        if (isLocked_) return;
        const QByteArray name = "Btn" + levelObjects[level].toUtf8() + "Group";
        const auto remove = [=, this] {
            if (mayEdit(*owner_)) tree_->remove(level);
        };
        tree_->addBelow(
            level, inRow({nullptr,
                          ui::makeButton(level == Middle ? "bsSkinButton4" : (name + "Insert").constData(),
                                         "신규", [=, this] { OpenClassDialog(level, true); }),
                          ui::makeButton((name + "Edit").constData(), "수정",
                                         [=, this] { OpenClassDialog(level, false); }),
                          ui::makeButton((name + "Delete").constData(), "삭제", remove)}));
    }

    QWidget* makeGoodsPanel()
    {
        const auto box = [this](const char* name, const char* object, const QString& label) {
            return filter::textOnce(name, object, label, {.onEnter = [this](Filter&) { search(true); }});
        };
        filters_ = new FilterBar(
            {box("barcode", "SelectBCD_CD", "바코드"), box("name", "SelectProdNM", "상품명"),
             box("vendor", "SelectVendorNM", "거래처명"),
             filter::choice("use", "SelectUseYN", "사용여부", {{"", "전체"}, {"Y", "Y"}, {"N", "N"}}, "Y"),
             filter::flag("all", "OptionTarnAllList", "관리자 (전체보기)")},
            this);
        filters_->find("all")->setVisible(IsMaintenanceMode());
        connect(filters_->find("all"), &Filter::changed, this, [this] { LoadGoods(); });
        const auto add = [this](const char* name, const QString& caption,
                                const std::function<void()>& press) {
            QPushButton* button = ui::makeButton(name, caption, press);
            filters_->add(button);
            return button;
        };
        add("bsSkinButton3", "조회", [this] { search(false); });
        add("BtnExcelIn", "엑셀 IN", [this] {
            if (!mayEdit(*owner_)) return;
            ShowGoodsImport(this, tree_->owner());
            RefreshClassTree();
        })->setDisabled(isLocked_);
        add("BtnExcelOut", "엑셀 OUT", [this] {
            if (!CheckOwnerChosen(*owner_)) return;
            const bool isBrand = tree_->owner() == owner_->codeOf("brand");
            ShowGoodsExport(this, tree_->owner(),
                            isBrand ? owner_->find("brand")->text() : GetStoreName(tree_->owner()), isBrand);
        });
        add("BtnBarcodeAutoCreate", "바코드자동생성", [] {})->setEnabled(false);
        add("BtnBatchChange", "일괄변경", [] {})->setEnabled(false);
        add("BtnBarcodePrint", "바코드 출력", [this] { ShowGoodsBarcodePrint(this, tree_->owner()); });
        goods_->setFrozen(1);
        return framed("상품", {filters_, goods_});
    }

    db::Params values() const
    {
        db::Params values = tree_->values(Large);
        for (const Filter* filter : filters_->all())
            values += {filter->name(), *filter->value(filter->name())};
        return values;
    }

    void RefreshClassTree()
    {
        const QString owner = owner_->codeOf("owner");
        tree_->load(owner, owner == tree_->owner() ? tree_->path() : ClassPath());
    }

    void clear()
    {
        for (const Level level : levels)
            tree_->grid(level).clear();
        goods_->clear();
    }

    bool LoadGoods() { return !tree_->owner().isEmpty() && load(*goods_, goodsOfClasses, values()); }

    // Where it lies in another class now, no other goods are current: the next command would mean them.
    void showSaved(const QString& code)
    {
        if (!code.isEmpty() && LoadGoods() && !goods_->goTo({{"prod_cd", code}})) tellThatItIsHidden(*goods_);
    }

    void OpenClassDialog(Level level, bool isNew)
    {
        const int needed = isNew ? level - 1 : level;
        if (!mayEdit(*owner_) || (needed >= 0 && tree_->path()[size_t(needed)].isEmpty())) return;
        tree_->reload(ShowClassDialog(this, tree_->owner(), tree_->path(), level, isNew));
    }

    void NewGoods()
    {
        if (mayEdit(*owner_)) showSaved(ShowGoodsDetailDialog(tree_->owner(), {}, tree_->path()));
    }

    std::optional<db::Row> goodsWanted()
    {
        const auto row = goods_->currentRow();
        if (!row && goods_->lineCount() > 0) refuse("목록에서 먼저 선택해주십시오.", goods_);
        return row;
    }

    void EditGoods()
    {
        if (!mayEdit(*owner_)) return;
        if (const auto row = goodsWanted())
            showSaved(ShowGoodsDetailDialog(tree_->owner(), row->text("prod_cd")));
    }

    // Of the current row in the list with the focus; what lies below it keeps its own flag.
    void ChangeUseFlag(const QString& flag)
    {
        const QWidget* focused = focusWidget();
        if (!mayEdit(*owner_)) return;
        const auto change = [&](const grid::Grid& list, const char* statement, const db::Params& key) {
            const auto row = list.currentRow();
            return row && row->text("use_yn") != flag && writeFor(tree_->owner(), workFailed, [&] {
                       changeRow(statement, key + db::Params{{"flag", flag}});
                   });
        };
        for (const Level level : levels) {
            if (!tree_->grid(level).isAncestorOf(focused)) continue;
            if (change(tree_->grid(level), R"(update :classes set use_yn = :flag, send_yn = 'N'
                                              where store_idx = :owner and :parent_column = :parent and :code_column = :code)",
                       tree_->values(level)))
                RefreshClassTree();
            return;
        }
        if (!goods_->isAncestorOf(focused))
            return ShowMsg("대/중/소분류 항목이 선택되지 않았습니다.\r분류 항목을 선택을 해주십시오.");
        if (const auto row = goodsWanted();
            row && change(*goods_,
                          "update pi_master set use_yn = :flag, send_yn = 'N' where store_idx = :owner and "
                          "prod_cd = :code",
                          {{"owner", tree_->owner()}, {"code", row->text("prod_cd")}}))
            goods_->keepingToRow([this] { LoadGoods(); });
    }

    std::optional<db::Row> findGoods() const
    {
        const db::Params exactly = values() + db::Params{{"exactly", true}},
                         partly = values() + db::Params{{"exactly", false}};
        try {
            if (const db::Rows same = query(goodsFound, exactly); same.size() == 1) return same.first();
            if (query(goodsFound, partly).isEmpty()) return {};
        } catch (const db::Error& error) {
            ShowFailure("데이터 조회에 실패하였습니다.", error);
            return {};
        }
        return pickRow(goodsPicker, {}, partly);
    }

    void search(bool byEnter)
    {
        if (!IsServerConnected()) return goods_->clear();
        const bool hasText = !filters_->expand("%name%%barcode%%vendor%").trimmed().isEmpty();
        if (!hasText && !byEnter) return void(LoadGoods());
        const auto hit = hasText || !filters_->codeOf("use").isEmpty() ? findGoods() : std::nullopt;
        if (hit) {
            tree_->reload({hit->text("prod_l1_cd"), hit->text("prod_l2_cd"), hit->text("prod_l3_cd")});
            goods_->goTo({{"prod_cd", hit->text("prod_cd")}});
            goods_->setFocus();
        }
        filters_->searched();
        if (byEnter) static_cast<ChoiceFilter*>(filters_->find("use"))->choose({});
    }

    const bool isLocked_ = goodsLock() == GoodsLock::Registration;
    FilterBar *const owner_ = new FilterBar(filter::anyOwner(), this), *filters_;
    ClassTree* const tree_ = new ClassTree("Grid%1Group", "%1", true);
    LiveGrid* const goods_ = makeGrid("GridGoods", goodsColumns(), {"prod_cd"});
    std::pair<QString, ClassPath> listed_; // whose goods: while that stays, so does the cursor
};

} // namespace

void ShowGoodsRegisterForm()
{
    openScreen("TfmGoodsRegister", [] { return new TfmGoodsRegister; });
}

} // namespace pos::goods
