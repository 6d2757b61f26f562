// Barcode labels and show cards: goods are collected in a list, and printed on one sheet.
#include "platform/print/preview.h"
#include "platform/ui/clicks.h"
#include "pos/goods/labels.h"
#include "pos/goods/screens.h"
#include "pos/goods/words.h"
#include "screen/screen.h"
#include "subjects/filters.h"

namespace pos::goods {
namespace {

// -- The sheets, in pixels of 1/96 inch

struct Label {
    QString name, price, barcode;
};

// A text that is too long for its box becomes smaller.
void write(printing::Canvas& cell, const QRectF& box, const QString& text, double size, Qt::Alignment align,
           const QColor& colour = Qt::black)
{
    cell.text(box, text, {.size = size, .align = align | Qt::AlignVCenter, .bold = true, .color = colour});
}

void drawWideLabel(printing::Canvas& cell, const Label& label)
{
    write(cell, {50, 50, 217, 20}, label.name, 10, Qt::AlignHCenter);
    drawCentred(cell, {50, 70, 217, 40}, exactCode39(label.barcode));
    write(cell, {50, 110, 217, 14}, label.barcode, 8, Qt::AlignHCenter);
    write(cell, {50, 125, 217, 20}, label.price, 10, Qt::AlignRight);
}

void drawSmallLabel(printing::Canvas& cell, const Label& label)
{
    write(cell, {50, 100, 103, 17}, label.name, 10, Qt::AlignHCenter);
    drawCentred(cell, {50, 117, 105, 21}, exactEan13(label.barcode));
    write(cell, {50, 138, 103, 11}, label.barcode, 8, Qt::AlignHCenter);
    write(cell, {50, 149, 103, 18}, label.price, 10, Qt::AlignRight);
}

void drawCard(printing::Canvas& cell, const Label& label)
{
    write(cell, {74, 108, 155, 21}, label.name, 12, Qt::AlignLeft);
    cell.fill({74, 130, 155, 3}, Qt::darkGreen);
    write(cell, {80, 146, 150, 46}, label.price, 28, Qt::AlignRight, Qt::red);
}

void drawCardWithBars(printing::Canvas& cell, const Label& label)
{
    write(cell, {74, 100, 155, 19}, label.name, 10, Qt::AlignLeft);
    cell.fill({74, 120, 155, 3}, Qt::darkGreen);
    drawCentred(cell, {120, 130, 100, 30}, exactEan13(label.barcode));
    write(cell, {120, 160, 100, 13}, label.barcode, 7, Qt::AlignHCenter);
    write(cell, {80, 174, 150, 25}, label.price, 15, Qt::AlignRight, Qt::red);
}

void drawCutLines(printing::Canvas& page)
{
    constexpr double mm = printing::Millimetre / printing::Pixel;
    const QRectF frame(18.3 * mm, 25.9 * mm, 175.9 * mm, 229.9 * mm);
    page.frame(frame);
    for (const double x : {62.2, 106.4, 150.3})
        page.line({x * mm, frame.top()}, {x * mm, frame.bottom()});
    for (const double y : {54.5, 83.1, 111.7, 140.5, 169.3, 198.2, 226.7})
        page.line({frame.left(), y * mm}, {frame.right(), y * mm});
}

struct Sheet {
    const char* name;
    int columns, rows;
    QPoint pitch;
    void (*draw)(printing::Canvas& cell, const Label&); // the first of the sheet
};

// -- The screen

struct Kind {
    const char *name, *title, *preview, *previewTitle;
    const char *sheetObject, *sheetLabel;
    QList<Sheet> sheets;
    bool isForCards; // also of a brand's goods, with filters for the classes and a choice of paper
};

const Kind barcodeLabels{
    "TfmLabelPrint",
    "바코드프린트",
    "TfmLabelPrint_Views",
    "프린터 미리보기",
    "BCD_SIZE",
    "바코드규격",
    {{"27칸(3X9)", 3, 9, {240, 110}, drawWideLabel}, {"60칸(5X12)", 5, 12, {150, 80}, drawSmallLabel}},
    false};
const Kind showCards{
    "TfmShowCard",
    "쇼카드",
    "TfmShowCard_Print",
    "프린트미리보기",
    "ShowCard_SIZE",
    "쇼카드규격",
    {{"32칸(바코드X)", 4, 8, {166, 109}, drawCard}, {"32칸(바코드O)", 4, 8, {166, 109}, drawCardWithBars}},
    true};

class SheetScreen : public Screen {
  public:
    explicit SheetScreen(const Kind& kind) : kind_(kind)
    {
        setWindowTitle(kind.title);
        setTools(Tool::Refresh | Tool::Preview);
        const grid::Columns ofGoods{grid::Column("PROD_NM", "상품명").stretching(),
                                    {"SAL_TOT_AMT", "판매가", grid::Money},
                                    {"BCD_NO", "바코드", grid::Text.wide(110)}};
        classes_ = makeGrid("DBAdvGrid1",
                            {{"PROD_L1_CD", "코드", grid::Centre.wide(50)},
                             grid::Column("PROD_L1_NM", kind.isForCards ? "분류명" : "상품명").stretching(),
                             {"USE_YN_TXT", "사용여부", grid::Centre.wide(64)}});
        goods_ = makeGrid("Pi_Master_Grid", ofGoods);
        list_ = makeGrid("pi_master_temp_grid", ofGoods);
        list_->setSortable(false);
        connect(classes_, &grid::Grid::activated, this,
                [this](const db::Row& row) { listGoods(row.text("prod_l1_cd")); });
        connect(goods_, &grid::Grid::activated, this, [this] { collect(false); });
        connect(list_, &grid::Grid::activated, this, [this] { drop(false); });

        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->addWidget(makeTopBar());
        auto* columns = new QHBoxLayout;
        rows->addLayout(columns, 1);
        columns->addWidget(framed("대분류", kind.isForCards ? QList<QWidget*>{makeClassBar(), classes_}
                                                            : QList<QWidget*>{classes_}),
                           3);
        columns->addWidget(framed("상품", {makeGoodsBar(), goods_}), 5);
        auto* arrows = new QVBoxLayout;
        arrows->addStretch(1);
        arrows->addWidget(ui::makeButton("InBtn", "▶", [this] { collect(false); }));
        arrows->addWidget(ui::makeButton("OutBtn", "◀", [this] { drop(false); }));
        arrows->addWidget(ui::makeButton("AllInBtn", "▶▶", [this] { collect(true); }));
        arrows->addWidget(ui::makeButton("AllOutBtn", "◀◀", [this] { drop(true); }));
        arrows->addStretch(1);
        columns->addLayout(arrows);
        columns->addWidget(framed("출력 리스트", {list_}), 4);
        goodsBar_->find("name")->setFocus();
    }

    void command(Tool tool) override { tool == Tool::Preview ? preview() : listClasses(); }

  private:
    QWidget* makeTopBar()
    {
        Choices sheets;
        for (const Sheet& sheet : kind_.sheets)
            sheets += {QString::number(sheets.size()), sheet.name};
        QList<MakeFilter> filters{
            filter::brand(kind_.isForCards ? filter::BrandFirst::ByLogin : filter::BrandFirst::OwnBrands),
            filter::oneStore(kind_.isForCards ? "" : "매장을 선택해주세요."),
            filter::choice("sheet", kind_.sheetObject, kind_.sheetLabel, sheets)};
        if (kind_.isForCards)
            filters +=
                filter::choice("paper", "Paper_combo", "용지선택", {{"plain", "A4용지"}, {"cut", "라벨지"}});
        top_ = new FilterBar(filters, this);
        top_->add(ui::makeButton("BtnOpen", "조회", [this] { listClasses(); }));
        connect(top_, &FilterBar::submitted, this, [this] { listClasses(); });
        connect(top_, &FilterBar::changed, this, [this] { followOwner(); });
        return top_;
    }

    QWidget* makeClassBar()
    {
        classBar_ = new FilterBar({filter::textOnce("name", "goods_Edit", "분류명", {.width = 90}),
                                   filter::choice("use", "YNComboBox", "사용여부",
                                                  {{"", "전체"}, {"Y", "사용"}, {"N", "중지"}}, "Y")},
                                  this);
        classBar_->add(ui::makeButton("BtnCodeSearch", "조회", [this] { listClasses(true); }));
        connect(classBar_, &FilterBar::submitted, this, [this] {
            listClasses(true);
            classBar_->searched();
        });
        connect(classBar_, &FilterBar::changed, this, [this] { listClasses(); });
        return classBar_;
    }

    QWidget* makeGoodsBar()
    {
        goodsBar_ = new FilterBar({filter::textOnce("name", "SelectProdNM", "상품명", {.width = 90}),
                                   filter::textOnce("price", "SelectPrice", "판매가", {.width = 60}),
                                   filter::textOnce("barcode", "SelectBarcode", "바코드", {.width = 100})},
                                  this);
        goodsBar_->add(ui::makeButton("BtnItemSearch", "조회", [this] { listGoods({}); }));
        connect(goodsBar_, &FilterBar::submitted, this, [this] {
            listGoods({});
            goodsBar_->searched();
        });
        return goodsBar_;
    }

    // What is listed and collected is of one owner.
    void followOwner()
    {
        const QString store = top_->codeOf("store"),
                      owner = store.isEmpty() && kind_.isForCards ? top_->codeOf("brand") : store;
        if (std::exchange(owner_, owner) == owner) return;
        classes_->clear();
        goods_->clear();
        drop(true);
    }

    bool maySearch()
    {
        const bool may = top_->check() && IsServerConnected();
        followOwner();
        return may;
    }

    void listClasses(bool byName = false)
    {
        goods_->clear();
        if (!maySearch()) return classes_->clear();
        load(*classes_, R"(
            select prod_l1_cd, prod_l1_nm, case use_yn when 'Y' then '사용' when 'N' then '중지' end as use_yn_txt from pi_1
            where store_idx = :owner and (use_yn = :use or :use is null) and (strpos(upper(prod_l1_nm), upper(:name)) > 0 or :name is null)
            order by 1)",
             {{"owner", owner_},
              {"use", classBar_ && !byName ? classBar_->codeOf("use") : QString()},
              {"name", byName ? classBar_->find("name")->text() : QString()}});
    }

    // Of a class or, without one, by the first of the boxes that is filled.
    void listGoods(const QString& ofClass)
    {
        goods_->clear();
        if (!maySearch()) return;
        db::Params values{{"owner", owner_}, {"class", ofClass}, {"any_case", kind_.isForCards}};
        for (const Filter* box : goodsBar_->all())
            values += {box->name(), box->text()};
        load(*goods_, R"(
            select prod_nm, sal_tot_amt, bcd_no from pi_master
            where store_idx = :owner
              and case when :class::text is not null then prod_l1_cd = :class
                       when :name::text is not null then strpos(prod_nm, :name) > 0 or :any_case and strpos(upper(prod_nm), upper(:name)) > 0
                       when :price::text is not null then trim_scale(sal_tot_amt)::text = replace(:price, ',', '')
                       else bcd_no = :barcode or :barcode is null end
            order by seq)",
             values);
    }

    static bool isMeant(grid::Grid& grid, int line, bool all)
    {
        return all || grid.table().selectionModel()->isRowSelected(line);
    }

    void collect(bool all)
    {
        if (goods_->lineCount() == 0) return ShowMsg("상품을 선택하세요.");
        for (int line = 0; line < goods_->lineCount(); ++line)
            if (const db::Row row = goods_->model().row(line); isMeant(*goods_, line, all))
                collected_ += QStringList{row.text("prod_nm"), row.text("sal_tot_amt"), row.text("bcd_no")};
        showCollected();
    }

    void drop(bool all)
    {
        int following = 0;
        for (int line = list_->lineCount() - 1; line >= 0; --line)
            if (isMeant(*list_, line, all)) collected_.removeAt(following = line);
        showCollected();
        if (!collected_.isEmpty()) list_->goTo(std::min(following, list_->lineCount() - 1));
        ui::rowIsGone(); // a double click on "◀" means one row
    }

    void showCollected() { list_->setRows(db::Rows::of({"prod_nm", "sal_tot_amt", "bcd_no"}, collected_)); }

    void preview()
    {
        const Sheet& sheet = kind_.sheets[top_->codeOf("sheet").toInt()];
        if (const int room = sheet.columns * sheet.rows; collected_.size() > room)
            return ShowMsg(QString("%1개이상입니다.").arg(room));
        printing::Document document(printing::Pixel);
        document.title = kind_.title;
        document.keepsSize = true;
        printing::Canvas page = document.addPage();
        if (top_->codeOf("paper") == "plain") drawCutLines(page);
        for (const db::Row& row : list_->model().rows()) {
            printing::Canvas cell = page.part(QPoint(row.index() % sheet.columns * sheet.pitch.x(),
                                                     row.index() / sheet.columns * sheet.pitch.y()));
            sheet.draw(cell,
                       {row.text("prod_nm"), row.decimal("sal_tot_amt").toString(0), row.text("bcd_no")});
        }
        printing::Preview window(kind_.previewTitle, this);
        window.setObjectName(kind_.preview);
        window.setPrintCaption("인쇄");
        window.setDocument(std::move(document));
        window.exec();
    }

    const Kind& kind_;
    FilterBar *top_, *classBar_ = nullptr, *goodsBar_;
    LiveGrid *classes_, *goods_, *list_;
    QString owner_;
    QList<QStringList> collected_;
};

} // namespace

void ShowLabelPrintForm()
{
    openScreen(barcodeLabels.name, [] { return new SheetScreen(barcodeLabels); });
}

void ShowShowCardForm()
{
    openScreen(showCards.name, [] { return new SheetScreen(showCards); });
}

} // namespace pos::goods
