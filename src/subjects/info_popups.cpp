#include "subjects/info_popups.h"

#include "common/dm.h"
#include "common/pictures.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/window_size.h"
#include "screen/excel.h"
#include "screen/live_grid.h"
#include "screen/values.h"
#include "subjects/filters.h"

#include <QCheckBox>
#include <QDialog>
#include <QHeaderView>
#include <QPainter>
#include <QScrollArea>
#include <QTabWidget>
#include <QVBoxLayout>

using grid::Column;

namespace {

class Popup : public QDialog {
  public:
    Popup(QWidget* owner, const char* name, const QString& title, QWidget* content, QSize size)
        : QDialog(owner ? owner : ui::windowInUse())
    {
        setObjectName(name);
        setWindowTitle(title);
        auto* rows = new QVBoxLayout(this);
        rows->addWidget(content, 1);
        rows->addWidget(ui::makeButton("BtnClose", "닫기", [this] { accept(); }), 0, Qt::AlignHCenter);
        ui::sizeWindow(*this, size);
    }
};

// Filters, a list and its workbook.
class ListPage : public QWidget {
  public:
    struct Options {
        char number = '1'; // ends the names of its grid and buttons
        QList<MakeFilter> filters = {};
        grid::Columns columns;
        const char* statement;
        db::Params given = {};
        QString excel, sheet;
        QString excelButton = "엑셀 출력";
    };
    explicit ListPage(const Options& options)
        : options_(options), filters_(new FilterBar(options.filters, this))
    {
        const auto named = [&](const char* name) { return QByteArray(name).append(options.number); };
        grid_->setObjectName(named("DBAdvGrid"));
        grid_->setColumns(options.columns);
        grid_->table().horizontalHeader()->setStretchLastSection(true);
        if (!options.filters.isEmpty())
            filters_->add(ui::makeButton(named("BtnOpen"), "갱신", [this] { load(); }));
        filters_->add(ui::makeButton(named("BtnExcel"), options.excelButton, [this] {
            if (grid_->lineCount() > 0)
                ExportGridToExcel(filters_->expand(options_.excel), options_.sheet, *grid_);
        }));
        connect(filters_, &FilterBar::submitted, this, &ListPage::load);
        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins(0, 0, 0, 0);
        rows->addWidget(filters_);
        rows->addWidget(grid_, 1);
    }

    void load()
    {
        if (!IsServerConnected()) return grid_->clear();
        const auto ofFilter = [this](const QByteArray& name) { return filters_->value(name); };
        grid_->load(options_.statement, options_.given + collectValues(options_.statement, {ofFilter}));
    }

  private:
    Options options_;
    FilterBar* filters_;
    LiveGrid* grid_ = new LiveGrid;
};

// In the middle of its room; smaller than it is only where the room is.
class Picture : public QWidget {
  public:
    QPixmap picture;

  protected:
    void paintEvent(QPaintEvent*) override
    {
        QRect place(QPoint(), picture.size().scaled(picture.size().boundedTo(size()), Qt::KeepAspectRatio));
        place.moveCenter(rect().center());
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(place, picture);
    }
};

ListPage* storeCodes()
{
    return new ListPage({
        .filters = {filter::brand(filter::BrandFirst::All, {.label = "브랜드"}),
                    filter::choice("open", "OptionOpen", "개점여부",
                                   {{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}}, "Y"),
                    filter::text("name", "OptionStore", "매장명", {.after = "brand"})},
        .columns = {{"brand_nm", "브랜드"},
                    {"store_nm", "매장명"},
                    {"store_cd", "매장코드", grid::Centre},
                    {"store_use_txt", "개점여부", grid::Centre}},
        .statement = R"(
            select b.brand_nm, s.store_nm, s.store_cd, case s.store_use when 'Y' then '개점' else '폐점' end as store_use_txt
            from store_scope(:user, :brand, store_name => :name, open => :open) s
            join directory.ecm_brand b using (brand_idx)
            order by b.brand_nm, s.store_nm)",
        .excel = "매장코드정보_(%today%)",
        .sheet = "매장목록",
        .excelButton = "엑셀출력",
    });
}

ListPage* centerCodes()
{
    return new ListPage({
        .number = '2',
        .filters = {filter::choice("use", "OptionUse", "사용여부",
                                   {{"", "전체"}, {"Y", "사용"}, {"N", "중지"}}, "Y"),
                    filter::text("name", "OptionCenter", "센터명")},
        .columns = {{"center_name", "센터명"},
                    {"center_code", "센터코드", grid::Centre},
                    {"center_use_txt", "사용여부", grid::Centre}},
        .statement = R"(
            select center_name, center_code, case center_use_yn when 'Y' then '사용' else '중지' end as center_use_txt
            from ecm_controlcenter
            where franchise_idx = :franchise and has_text(center_name, :name) and (center_use_yn = :use or :use is null)
            order by center_name)",
        .excel = "센터코드정보_(%today%)",
        .sheet = "센터목록",
        .excelButton = "엑셀출력",
    });
}

ListPage* accountCodes()
{
    return new ListPage({
        .number = '3',
        .filters = {filter::choice("kind", "OptionKind", "본사구분",
                                   {{"", "전체"}, {"1", "본사"}, {"3", "센터"}}),
                    filter::text("account", "OptionAccount", "계좌번호")},
        .columns =
            {Column("bank_fran_or_store", "본사구분", grid::Centre).named({{"1", "본사"}, {"3", "센터"}}),
             {"center_name", "센터명"},
             {"bank_name", "은행"},
             {"bank_account", "계좌번호"},
             {"bank_note", "비고"},
             {"bank_use_txt", "사용여부", grid::Centre}},
        .statement = R"(
            select b.*, c.center_name, case b.bank_use_yn when 'Y' then '사용' else '중지' end as bank_use_txt
            from ecm_bankbook b
            left join ecm_controlcenter c
                on (c.franchise_idx, c.center_code, '3') = (b.franchise_idx, b.bank_store_idx, b.bank_fran_or_store)
            where b.franchise_idx = :franchise and b.bank_fran_or_store in ('1', '3')
              and (b.bank_fran_or_store = :kind or :kind is null) and has_text(b.bank_account, :account)
            order by b.bank_fran_or_store, c.center_name, b.bank_name, b.bank_account)",
        .excel = "계좌코드정보_(%today%)",
        .sheet = "계좌목록",
        .excelButton = "엑셀출력",
    });
}

} // namespace

void ShowImageView(const QString& address)
{
    if (address.isEmpty()) return;
    auto* content = new QWidget;
    auto* fits = new QCheckBox("사이즈 자동 조절");
    fits->setObjectName("CheckAutoSize");
    fits->setChecked(true);
    auto* view = new Picture;
    auto* panel = new QScrollArea;
    panel->setObjectName("ScrollPanel");
    panel->setWidgetResizable(true);
    panel->setWidget(view);
    auto* rows = new QVBoxLayout(content);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->addWidget(fits);
    rows->addWidget(panel, 1);
    Popup popup(nullptr, "TfmImageView", "이미지 보기", content, {800, 620});

    const auto fit = [=] {
        view->setMinimumSize(fits->isChecked() ? QSize(0, 0) : view->picture.size());
        view->update();
    };
    QObject::connect(fits, &QCheckBox::toggled, view, fit);
    LoadPicture(address, view, [=](const QImage& picture) {
        view->picture = QPixmap::fromImage(picture);
        fit();
    });
    popup.exec();
}

void ShowInfoPopup(QWidget* owner)
{
    auto* tabs = new QTabWidget;
    tabs->addTab(storeCodes(), "매장 정보");
    tabs->addTab(centerCodes(), "센터 정보");
    tabs->addTab(accountCodes(), "계좌 정보");
    Popup(owner, "TfmInfoShow", "정보 보기", tabs, {760, 500}).exec();
}

void ShowTableInfoView(QWidget* owner, const QString& table)
{
    auto* page = new ListPage({
        .columns = {{"column_id", "순번", grid::Count},
                    Column("column_name", "필드명").width(170),
                    {"pk", "PK", grid::Count},
                    Column("nullable", "NULL Y", grid::Centre).width(60),
                    Column("data_type", "필드 타입").width(80),
                    {"data_length", "길이", grid::Count},
                    {"comments", "설명"}},
        // Texts have no length here: a comment ends with "; max 120" where the editors have one.
        .statement = R"(
            select row_number() over (order by a.attnum) as column_id, upper(a.attname) as column_name,
                   array_position(k.conkey, a.attnum) as pk, case when a.attnotnull then 'N' else 'Y' end as nullable,
                   upper(format_type(a.atttypid, a.atttypmod)) as data_type,
                   split_part(note, '; max ', 2) as data_length, split_part(note, '; max ', 1) as comments
            from pg_class t
            join pg_attribute a on a.attrelid = t.oid and a.attnum > 0 and not a.attisdropped
            left join pg_constraint k on k.conrelid = t.oid and k.contype = 'p'
            cross join col_description(t.oid, a.attnum) note
            where t.relname = lower(:table) and t.relkind = 'r'
              and t.relnamespace = (select oid from pg_namespace where nspname = current_schema)
            order by a.attnum)",
        .given = {{"table", table}},
        .excel = "테이블(" + table + ")",
        .sheet = table,
    });
    Popup popup(owner, "TfmTableInfoView", "테이블 구조", page, {820, 560});
    page->load();
    popup.exec();
}

void ShowMaterialDaySumHistory(const QString& store, const QString& material, const QString& name)
{
    using grid::Money;
    auto* page = new ListPage({
        .filters = {filter::period({.firstDay = -7})},
        .columns = {{"reg_date", "등록일", grid::Moment},
                    Column("gubun", "작업구분", grid::Centre)
                        .width(60)
                        .named({{"INSERT", "등록"}, {"UPDATE", "수정"}, {"DELETE", "삭제"}}, "기타"),
                    {"base_day", "작업일자", grid::Day},
                    {"old_ipgo_qty", "전 입고수량", Money},
                    {"ipgo_qty", "후 입고수량", Money},
                    {"ipgo_sum", "입고금액", Money},
                    {"old_return_qty", "전 반품수량", Money},
                    {"return_qty", "후 반품수량", Money},
                    {"return_sum", "반품금액", Money},
                    {"old_sale_qty", "전 판매수량", Money},
                    {"sale_qty", "후 반매수량", Money},
                    {"sale_sum", "판매금액", Money},
                    {"old_recalc_qty", "전 실사수량", Money},
                    {"recalc_qty", "후 실사수량", Money},
                    {"recalc_sum", "실사금액", Money}},
        .statement = R"(
            select * from erp_material_day_sum_history
            where store_idx = :store and mat_in_cd = :material and base_day between :from and :to
            order by emds_idx)",
        .given = {{"store", store}, {"material", material}},
        .excel = "자재이력_" + material + "(%today%)",
        .sheet = "자재이력_" + material,
    });
    Popup popup(nullptr, "TfmMaterialDaySumHistory", name + " 자재 이력 조회", page, {1000, 480});
    page->load();
    popup.exec();
}
