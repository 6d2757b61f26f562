#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "common/choices.h"
#include "common/login.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>

namespace goods = sales::goods;

namespace {

// `:goods`, one of the chosen class, or `:goods_names`, those that a typed name means. Enter narrows the list
// to the names that hold what was typed.
class GoodsFilter : public Filter {
  public:
    explicit GoodsFilter(FilterBar& bar) : Filter(bar, "goods", "상품"), combo_(new QComboBox)
    {
        combo_->setEditable(true);
        combo_->setInsertPolicy(QComboBox::NoInsert);
        combo_->setCompleter(nullptr);
        combo_->installEventFilter(this);
        // What is typed stays typed when the box is left; an entry of the same name is picked all the same.
        disconnect(combo_->lineEdit(), &QLineEdit::editingFinished, combo_, nullptr);
        connect(combo_, &QComboBox::activated, this, [this] { combo_->lineEdit()->setModified(false); });
        place(combo_, "CbPiMasterCode", 150);
        offer({});
    }
    QString code() const override
    {
        return combo_->lineEdit()->isModified() ? QString() : combo_->currentData().toString();
    }
    QString text() const override { return combo_->currentText().trimmed(); }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == name()) return code();
        if (parameter != "goods_names") return {};
        if (!code().isEmpty() || typed().isEmpty()) return db::Value();
        return namesMeant(typed(), goodsWith(typed()));
    }
    bool follows(const QByteArray& other) const override { return other == "class"; }
    void refill() override
    {
        tryToRead([this] { offer({}); });
    }

  protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
        if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
        const QString name = typed();
        offer(name);
        if (!name.isEmpty()) combo_->setEditText(name);
        combo_->lineEdit()->setModified(!name.isEmpty()); // still typed, whatever entry has the same name
        if (combo_->count() > 1) combo_->showPopup();
        return true;
    }

  private:
    QString typed() const { return text() == "전체" ? QString() : text(); }
    Choices goodsWith(const QString& typed) const
    {
        return choicesOf(
            R"(
            select prod_cd, prod_nm from pi_master
            where store_idx = any(:stores) and has_plain_text(prod_nm, :typed)
              and (prod_l1_cd = :class or :class is null and :typed is not null)
            group by 1, 2 order by 2, 1)",
            {{"stores", filter::storesOfBox(bar_)}, {"class", *bar_.value("class_1")}, {"typed", typed}},
            "전체");
    }
    void offer(const QString& typed)
    {
        FillCombo(combo_, {});
        FillCombo(combo_, goodsWith(typed));
    }

    QComboBox* combo_;
};

// Stores see the box too, with nobody in it.
Filter* supervisor(FilterBar& bar)
{
    if (IsStoreLogin()) return filter::choice("supervisor", "bsSkinComboBox1", "담당자", {{"", "전체"}})(bar);
    return filter::supervisor({"bsSkinComboBox1"})(bar);
}

// One goods, class or name in each store. A set that is found brings the quantities of its parts.
const Report saleInquiryForGoodsDetail{
    .name = "TfmSaleInquiryForGoodsDetail",
    .title = "특정 상품별 매출 조회",
    .filters = {filter::brand(), filter::storeByPicker(),
                filter::goodsClasses({.levels = 1, .first = "선택"}),
                [](FilterBar& bar) { return new GoodsFilter(bar); },
                filter::text("name", "EdProdNm", "상품명"), supervisor, filter::period()},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = grid::Columns{{"STORE_NM", "매장명"}} + goods::numberClassAndName().mid(1) +
                   grid::Columns{{"UNIT_PRICE", "판매가", grid::Money, grid::Sum}} + goods::figures(),
        .statement = R"(
            select store_nm, prod_l1_nm, goods_nm, unit_price, sum(qty) as qty, sum(totamt) as totamt, sum(amtsum) as amtsum,
                   sum(amtsum - vat) as pureamt, sum(vat) as vat, sum(dc) as dc, sum(pdc) as pdc, sum(promdc) as promdc
            from goods_sales(:stores, :from, :to, 'loose', 'counted')
            where (prod_l1_cd = :class_1 or :class_1 is null) and is_meant(line_prod_cd, present_nm, :goods, :goods_names)
              and (strpos(present_nm, :name) > 0 or :name is null)
            group by store_idx, store_nm, prod_l1_cd, prod_l1_nm, goods_nm, unit_price
            order by store_nm, store_idx, prod_l1_nm, prod_l1_cd, goods_nm, unit_price)",
        .excel = "특정 상품별 매출 조회(%period%)",
        .sheet = "%period%",
    }},
};

} // namespace

void ShowSaleInquiryForGoodsDetailForm()
{
    showReport(saleInquiryForGoodsDetail);
}
