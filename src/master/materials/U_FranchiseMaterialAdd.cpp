#include "common/choices.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/pictures.h"
#include "common/switches.h"
#include "master/materials/material_dialogs.h"
#include "master/materials/material_editor.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"

#include <QEvent>
#include <QLabel>

using namespace master::materials;

static Choices brands(const FilterBar&)
{
    if (ListsMaterialsOfOneManagedBrand()) return brandChoices();
    return brandChoices("전체", !ListsMaterialsOfManagedBrands());
}

static Choices suppliers(const FilterBar&)
{
    return choicesOf(R"(select purchase_code, purchase_name from ecm_purchasecompany
                        where franchise_idx = :franchise and purchase_use_yn = 'Y' order by 1)",
                     {}, "전체");
}

static Choices centers(const FilterBar&)
{
    return centersByCode(IsCenterLogin() ? "" : "전체");
}

static Columns columns()
{
    Columns columns{{"ROWNUM", "순번", grid::Count},
                    {"JAJE_CODE", "자재코드", Centre.wide(64)},
                    Column("JAJE_NAME", "자재명", Text.wide(160)).styled([](const db::Row&) {
                        return grid::Style{.text = ui::colour::accent, .bold = true};
                    }),
                    {"BUY_PRICE1", "입고가", Money}};
    for (int n = 1; n <= 8; ++n)
        columns += Column("RELEASE_PRICE" + QByteArray::number(n), releasePriceName(n, "출고가 %1"), Money);
    columns += {Column("TAX_SW", "과세구분", Centre).named(codesOf(taxKinds), "비과세"),
                {"PROFIT_PRICE", "마진", Money},
                {"NEW_CODE", "관리코드", Text.wide(90)},
                {"PURCHASE_UNIT", "구매단위", Centre.wide(64)},
                {"RELEASE_UNIT", "출고단위", Centre.wide(64)},
                {"STANDARD_TYPE", "규격", Text.wide(90)}};
    if (ListsMaterialClassAndSupplier())
        columns += Columns{{"JAJE_L1_NM", "대분류"}, {"PURCHASE_NAME", "매입처"}};
    return columns << Column("CENTER_NAME", "출고센터");
}

static constexpr auto statement = R"(
    select row_number() over (order by case :sort when 'JAJE_CODE' then jaje_code else jaje_name end, jaje_code) as rownum,
           jaje_code, jaje_name, buy_price1, release_price1, release_price2, release_price3, release_price4,
           release_price5, release_price6, release_price7, release_price8, coalesce(tax_sw, '1') as tax_sw,
           coalesce(profit_price, 0) as profit_price, new_code, purchase_unit, release_unit, standard_type,
           jaje_l1_nm, purchase_name, center_name
    from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use, :center) m
    left join (select jaje_code, min(purchase_code) as purchase_code, array_agg(purchase_code) as suppliers
               from ecm_jaje_purchase where franchise_idx = :franchise group by jaje_code) p using (jaje_code)
    left join ecm_purchasecompany s on (s.franchise_idx, s.purchase_code) = (m.franchise_idx, p.purchase_code)
    left join ecm_controlcenter c on (c.franchise_idx, c.center_code) = (m.franchise_idx, m.center_code)
    where has_text(jaje_code, :code) and (:supplier = any(suppliers) or :supplier is null)
    order by rownum)";

static Report describe(const RowEditor& editor)
{
    const bool mayAdd = GetFranchiseGroupRole() != "S" && !LocksMaterialsAndPrices();
    QList<Action> actions;
    if (hasChangeLog())
        actions +=
            {.name = "BtnJajeHistoryView",
             .caption = "이력조회",
             .run = [](ReportScreen& screen) { ShowMaterialChanges(&screen, *screen.grid().currentRow()); },
             .enabled = hasRow()};
    if (IsMaintenanceMode())
        actions += {"BtnDangaExcelIn", "엑셀 IN", [](ReportScreen& screen) {
                        TfmJajeMasterExcelIn(&screen).exec();
                        screen.refresh();
                    }};
    return {
        .name = "TfmFranchiseMaterialAdd",
        .title = "자재코드관리",
        .filters = {filter::choice("brand", {.object = "OptionBrand",
                                             .label = "브랜드",
                                             .choices = brands,
                                             .required = "브랜드를 먼저 선택해주십시오."}),
                    classesInUse({.objects = {"EdL1Cd", "EdL2Cd", "EdL3Cd"}}, "분류"),
                    filter::choice("supplier",
                                   {.object = "ComboPurchase", .label = "매입처", .choices = suppliers}),
                    filter::choice("center",
                                   {.object = "ComboCenter", .label = "출고센터", .choices = centers}),
                    nameFilter("EdName"), filter::text("code", "EdCode", "자재코드", {.width = 70}),
                    filter::choice("use", "ComboUse", "사용여부", usedOrNot),
                    filter::choice("sort", "OptionSort", "정렬순서",
                                   {{"JAJE_CODE", "자재코드"}, {"JAJE_NAME", "자재명"}}, "JAJE_NAME")},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = columns(),
                   .statement = statement,
                   .key = {"JAJE_CODE"},
                   .frozen = 3,
                   .excel = "자재코드(%today%)",
                   .sheet = "자재코드",
                   .excelToReport = true,
                   .editor = &editor}},
        .actions = actions,
        .tools = (Tool::Refresh | Tool::Save | Tool::Excel).setFlag(Tool::New, mayAdd),
        .commands = {{Tool::New, [](ReportScreen& screen) { editorOf(screen).startNew(); }},
                     {Tool::Save, [](ReportScreen& screen) { editorOf(screen).save(); }}},
        .fillsAtOnce = true,
        .searchedBy = {"supplier", "center", "use", "sort"},
    };
}

namespace {

struct Description {
    const RowEditor editor = materialEditor();
    const Report described = describe(editor);
};

class TfmFranchiseMaterialAdd : Description, public ReportScreen {
  public:
    TfmFranchiseMaterialAdd() : ReportScreen(described), form_(editorOf(*this).form())
    {
        grid().setMinimumHeight(150);
        connect(&grid(), &grid::Grid::clicked, this, [this](const db::Row& row, const QByteArray& field) {
            if (field == "JAJE_NAME") emit grid().activated(row, field);
        });
        const auto showMode = [this] { setTools(tools(), form_.isNew() ? "저장" : "수정"); };
        connect(&form_, &Form::shown, this, showMode);
        showMode();
        classLabel_->installEventFilter(this);
        pictureLabel_->installEventFilter(this);
        pictureLabel_->setToolTip("더블클릭시 미리보기창");
    }

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonDblClick) {
            if (watched == classLabel_) readClassesAgain();
            if (watched == pictureLabel_) showStoredPicture();
        }
        return ReportScreen::eventFilter(watched, event);
    }

  private:
    void readClassesAgain()
    {
        if (agrees("대분류를 다시 갱신하시겠습니까?")) form_.offerAgain("jaje_l1_cd");
    }

    void showStoredPicture()
    {
        if (form_.hasChanged("image")) return;
        static constexpr auto stored =
            "select image from ecm_jaje_master where franchise_idx = :franchise and jaje_code = :jaje_code";
        const db::Rows rows = readRowsToShow(stored, form_.parameters(stored));
        const QImage picture = rows.isEmpty() ? QImage() : DecodePicture(rows.first().bytes("image"));
        if (picture.isNull()) return;
        struct Preview : QLabel {
            using QLabel::QLabel;
            void mousePressEvent(QMouseEvent*) override { close(); }
        };
        auto* preview = new Preview(this, Qt::Popup);
        preview->setAttribute(Qt::WA_DeleteOnClose);
        preview->setPixmap(QPixmap::fromImage(picture.scaled(picture.size().boundedTo({640, 480}),
                                                             Qt::KeepAspectRatio, Qt::SmoothTransformation)));
        preview->adjustSize();
        preview->move(mapToGlobal(rect().center()) - preview->rect().center());
        preview->show();
    }

    Form& form_;
    QLabel *classLabel_ = form_.label("jaje_l1_cd"), *pictureLabel_ = form_.label("image");
};

} // namespace

void ShowFranchiseMaterialAddForm()
{
    if (IsStoreLogin()) return ShowMsg("권한이 없습니다.");
    openScreen("TfmFranchiseMaterialAdd", [] { return new TfmFranchiseMaterialAdd; });
}
