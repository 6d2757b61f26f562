// The floor plans that the tills show. Every floor has a fixed set of slots: a new table takes a free one.
#include "common/choices.h"
#include "common/lookups.h"
#include "common/rights.h"
#include "components/controls/RkImgTableEditCtr.h"
#include "pos/goods/screens.h"
#include "pos/goods/U_SeatInfo.h"
#include "pos/goods/words.h"
#include "screen/screen.h"
#include "subjects/filters.h"

#include <QComboBox>
#include <QLabel>
#include <QScrollArea>

namespace pos::goods {
namespace {

using Item = TRkImgTableEdit;
using Commands = TRkImgTableEditCtr;
constexpr int floors = 10, mostTables = 49;
const QString noSlot = "이 층에는 더 이상 좌석을 추가할 수 없습니다.";

// The floor with its tiles. A click on it unselects all.
class Layer : public QWidget {
  public:
    int tile = 0;

  protected:
    void mousePressEvent(QMouseEvent*) override { Commands::CommandAllUnSelect(this); }
    void paintEvent(QPaintEvent*) override
    {
        const QColor grounds[] = {0xf3f4f6, 0xe3ebf0, 0xeedfc4, 0xd9bd98};
        const bool isWood = tile >= 2;
        const QSize size = isWood ? QSize(160, 28) : QSize(59, 59);
        QPainter painter(this);
        painter.fillRect(rect(), grounds[tile]);
        painter.setPen(grounds[tile].darker(108));
        for (int row = 0; row * size.height() < height(); ++row)
            for (int x = isWood && row % 2 ? -size.width() / 2 : 0; x < width(); x += size.width())
                painter.drawRect(QRect({x, row * size.height()}, size));
    }
};

class TfmSeatKeySetup : public Screen {
  public:
    TfmSeatKeySetup()
    {
        setWindowTitle("좌석키설정");
        setTools(Tool::Refresh);
        bar_->add(ui::makeButton("BtnOpen", "조회", [this] { command(Tool::Refresh); }));
        connect(bar_, &FilterBar::changed, this, [this] { command(Tool::Refresh); });
        layer_->setObjectName("PanelLayer");
        layer_->setFixedSize(826, 706);
        layer_->setEnabled(CheckErpMasterControl({}, false));
        auto* plan = new QScrollArea;
        plan->setWidget(layer_);
        plan->setAlignment(Qt::AlignHCenter);
        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins(0, 0, 4, 0);
        rows->addWidget(bar_);
        rows->addWidget(inRow({plan, makeTools()}), 1);
        RefreshSeatLayout();
    }

    void command(Tool) override { mayDropChanges() ? RefreshSeatLayout() : bar_->goBack(); }

  protected:
    bool hasChanges() const override
    {
        return isAnyChanged([](const Item&) { return true; }) ||
               (!pos_.isEmpty() && layer_->tile != savedTile_);
    }

  private:
    // -- The window

    QWidget* makeTools()
    {
        const auto edit = [](const char* name, const QString& caption, const std::function<void()>& run) {
            return ui::makeButton(name, caption, [run] {
                if (CheckErpMasterControl()) run();
            });
        };
        const auto arrange = [&](const char* name, const QString& caption, void (*run)(QWidget*)) {
            return edit(name, caption, [this, run] { run(layer_); });
        };
        const auto choice = [this](const char* name, const QString& title, const QStringList& entries,
                                   const std::function<void(int)>& apply) {
            auto* combo = new QComboBox;
            combo->setObjectName(name);
            combo->addItems(entries);
            combo->setCurrentIndex(-1);
            combo->setEnabled(layer_->isEnabled());
            combo->setFixedWidth(140);
            connect(combo, &QComboBox::activated, this, apply);
            choices_ += combo;
            return inRow({nullptr, new QLabel(title), combo});
        };
        QStringList colours;
        for (int colour = 1; colour <= 10; ++colour)
            colours += QString("색상 %1").arg(colour);
        floorLabel_->setObjectName("LabelCursorFloor");
        floorLabel_->setAlignment(Qt::AlignCenter);

        auto* tools = new QWidget;
        tools->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
        auto* column = new QVBoxLayout(tools);
        column->setContentsMargins({});
        column->addWidget(
            framed("층", {inRow({ui::makeButton("BtnFloorDec", "◀", [this] { turnFloor(-1); }), floorLabel_,
                                 ui::makeButton("BtnFloorInc", "▶", [this] { turnFloor(1); })})}));
        column->addWidget(
            framed("좌석", {inRow({edit("BtnInsert", "새좌석", [this] { insert(); }),
                                   edit("BtnCopy", "복사", [this] { copy(); }),
                                   edit("BtnDelete", "삭제", [this] { remove(); })}),
                            inRow({edit("BtnEdit", "좌석", [this] { editSelected(); }),
                                   edit("BtnClipArt", "고정 좌석", [this] { layOutAllSlots(); }),
                                   edit("BtnSave", "저장", [this] { save(); })})}));
        column->addWidget(framed(
            "정렬", {inRow({arrange("CommandLeftLayer", "왼쪽", Commands::CommandLeftLayer),
                            arrange("CommandRightLayer", "오른쪽", Commands::CommandRightLayer),
                            arrange("CommandStepHLayer", "가로 간격", Commands::CommandStepHLayer)}),
                     inRow({arrange("CommandTopLayer", "위", Commands::CommandTopLayer),
                            arrange("CommandBottomLayer", "아래", Commands::CommandBottomLayer),
                            arrange("CommandStepVLayer", "세로 간격", Commands::CommandStepVLayer)}),
                     inRow({arrange("CommandSizeHLayer", "같은 너비", Commands::CommandSizeHLayer),
                            arrange("CommandSizeVLayer", "같은 높이", Commands::CommandSizeVLayer),
                            arrange("CommandSizeVHLayer", "같은 크기", Commands::CommandSizeHVLayer)})}));
        column->addWidget(
            framed("디자인", {choice("SelectColor", "색선택", colours,
                                     [this](int i) { Commands::CommandTablesColorChange(layer_, i + 1); }),
                              choice("SelectShape", "모양선택", {"사각테이블", "원형테이블"},
                                     [this](int i) { Commands::CommandTablesDesignChange(layer_, i + 1); }),
                              choice("SelectIcon", "아이콘", {"계단"}, [this](int i) { setIcon(i + 1); }),
                              choice("SelectTile", "바닥선택",
                                     {"타일 스타일1", "타일 스타일2", "타일 스타일3", "타일 스타일4"},
                                     [this](int i) { showTile(i); })}));
        column->addStretch(1);
        tile_ = choices_.takeLast();
        for (int i = 0; i < 10; ++i) {
            QPixmap swatch(16, 16);
            swatch.fill(controls::tableColour(i + 1, palette()));
            choices_.first()->setItemIcon(i, swatch);
        }
        return tools;
    }

    void showTile(int tile)
    {
        tile_->setCurrentIndex(layer_->tile = tile >= 0 && tile < tile_->count() ? tile : 0);
        layer_->update();
    }

    // -- Items

    QList<Item*> items(const std::function<bool(const Item&)>& holds) const
    {
        QList<Item*> found = layer_->findChildren<Item*>();
        found.removeIf([&](const Item* item) { return !holds(*item); });
        return found;
    }
    static bool isTable(const Item& item) { return item.DesignStyle() != FloorIcon; }
    static bool isChanged(const Item& item) { return item.ResultMode() != Item::ibNormal; }
    static void markChanged(Item& item)
    {
        if (!isChanged(item)) item.SetResultMode(Item::ibUpdate);
    }
    static Seat seatOf(const Item& item)
    {
        return {QString("%1-%2").arg(item.FloorNo()).arg(item.TableNo), item.IconText(), item.Use(),
                item.DesignStyle(), item.ColorStyle()};
    }
    static void dress(Item& item, const Seat& seat)
    {
        item.SetDesignStyle(seat.design);
        item.SetColorStyle(seat.colour);
        item.SetIconText(seat.name);
        item.SetUse(seat.isUsed);
    }

    Item& add(const Seat& seat, const QRect& bounds, bool isNew)
    {
        auto* item = new Item(layer_);
        dress(*item, seat);
        item->SetFloorNo(floor_);
        item->CurrentMode = isNew ? Item::ibInsert : Item::ibUpdate;
        if (isNew) markChanged(*item);
        item->setGeometry(bounds);
        read_[item] = isNew ? db::Params() : lookOf(*item);
        item->show();
        item->AutoPosCheck = true;
        connect(item, &Item::OnPanelMoved, this, [item] { markChanged(*item); });
        connect(item, &Item::OnMouseDown, this,
                [this, item](Qt::MouseButton button, Qt::KeyboardModifiers keys) {
                    if (button != Qt::LeftButton) return;
                    for (QComboBox* choice : choices_)
                        choice->setCurrentIndex(-1);
                    if (!(keys & Qt::ControlModifier)) {
                        Commands::CommandAllUnSelect(layer_);
                        item->raise();
                    }
                    item->SetBoss(Commands::GetSelectedCount(layer_) == 0);
                    item->SetUseHitTest(true);
                });
        return *item;
    }

    // -- Reading

    static QRect boundsOf(const db::Row& row)
    {
        return {row.integer("st_x"), row.integer("st_y"), row.integer("width"), row.integer("height")};
    }

    bool isAnyChanged(const std::function<bool(const Item&)>& isMeant) const
    {
        return !items([&](const Item& item) { return isChanged(item) && isMeant(item); }).isEmpty();
    }
    bool mayDropTables() const { return !isAnyChanged(isTable) || mayDropChanges(); }

    void RefreshSeatLayout()
    {
        owner_ = bar_->codeOf("owner");
        pos_ = bar_->codeOf("pos");
        IsServerConnected();
        LoadFloorItems();
        LoadFloorTables(1);
        showTile(LookupFieldValue("select note from ss_etc_option where store_idx = :owner and title = "
                                  "'BADAK' and posno = :pos",
                                  {{"owner", owner_}, {"pos", pos_}})
                     .toInt());
        savedTile_ = layer_->tile;
        bar_->searched();
    }

    void LoadFloorItems()
    {
        placed_ = 0;
        Commands::CommandRemoveItems(layer_, FloorIcon);
        for (const db::Row& row : readRowsToShow(R"(
                select d.*, m.use_yn = 'Y' as is_used from fi_design d join fi_master m using (store_idx, floor)
                where store_idx = :owner order by floor desc)",
                                                 {{"owner", owner_}}))
            add({{}, row.text("floor_nm"), row.flag("is_used"), FloorIcon, row.integer("clipart_cd")},
                boundsOf(row), false)
                .SetFloorNo(row.integer("floor"));
    }

    db::Rows slotsOfFloor() const
    {
        return readRowsToShow(R"(
            select d.*, tbl_nm, tbl_gb, m.use_yn = 'Y' as is_taken from ti_master m join ti_design d using (store_idx, floor, tbl_no)
            where store_idx = :owner and floor = :floor and virtual = 'N' order by length(tbl_no), tbl_no)",
                              {{"owner", owner_}, {"floor", floor_}});
    }

    Item& addTable(const db::Row& slot)
    {
        const bool isNew = !slot.flag("is_taken");
        Item& table = add({{},
                           slot.text("tbl_nm"),
                           isNew || slot.text("tbl_gb") == "1",
                           slot.integer("design_style_cd") == Round ? Round : Box,
                           slot.integer("color_style_cd")},
                          boundsOf(slot), isNew);
        table.TableNo = slot.integer("tbl_no");
        return table;
    }

    void LoadFloorTables(int floor)
    {
        floor_ = floor;
        floorLabel_->setNum(floor);
        qDeleteAll(items(isTable));
        for (const db::Row& slot : slotsOfFloor())
            if (slot.flag("is_taken")) addTable(slot);
    }

    void turnFloor(int step)
    {
        if (mayDropTables()) LoadFloorTables((floor_ - 1 + step + floors) % floors + 1);
    }

    // -- Changing

    void layOutAllSlots()
    {
        if (!mayDropTables()) return;
        qDeleteAll(items(isTable));
        for (const db::Row& slot : slotsOfFloor()) {
            const QRect standard(slot.index() % 6 * 137 + 6, slot.index() / 6 % 9 * 76 + 18, 131, 66);
            Item& table = addTable(slot);
            if (table.DesignStyle() != Box || boundsOf(slot) != standard) markChanged(table);
            table.SetDesignStyle(Box);
            table.setGeometry(standard);
        }
    }

    bool hasRoom() const
    {
        const qsizetype tables = items([](const Item& item) {
                                     return isTable(item) && item.ResultMode() != Item::ibDelete;
                                 }).size();
        if (tables >= mostTables)
            ShowMsg(QString("최대 %1개를 초과할 수 없습니다.").arg(mostTables));
        else if (tables >= slotsOfFloor().size())
            ShowMsg(noSlot);
        else
            return true;
        return false;
    }

    void place(const Seat& seat, QSize size)
    {
        add(seat, {QPoint(placed_ % 6 * 131, placed_ / 6 % 7 * 98), size}, true);
        ++placed_;
    }

    void insert()
    {
        if (Seat seat; hasRoom() && ShowSeatInfo(this, seat)) place(seat, {131, 66});
    }

    void copy()
    {
        if (!hasRoom()) return;
        QString message;
        const Item* source = Commands::CommandTableCopy(layer_, message);
        if (!source) return ShowMsg(message);
        Seat seat = seatOf(*source);
        seat.name += QString("(%1)").arg(placed_);
        place(seat, source->size());
    }

    void remove()
    {
        if (agrees("삭제하시겠습니까?")) Commands::CommandTablesDelete(layer_);
    }

    void editSelected()
    {
        const QList<Item*> selected = items(&Item::UseHitTest);
        if (selected.size() != 1)
            return ShowMsg(selected.isEmpty() ? "테이블을 선택해주십시오."
                                              : "다중 선택은 수정할 수 없습니다.");
        Seat seat = seatOf(*selected.first());
        if (!ShowSeatInfo(this, seat)) return;
        dress(*selected.first(), seat);
        selected.first()->SetResultMode(Item::ibUpdate);
    }

    void setIcon(int icon)
    {
        for (Item* item : items([](const Item& item) { return item.UseHitTest() && !isTable(item); })) {
            item->SetColorStyle(icon);
            markChanged(*item);
        }
    }

    // -- Saving

    static db::Params lookOf(const Item& item)
    {
        return {{"name", item.IconText()},
                {"x", item.x()},
                {"y", item.y()},
                {"width", item.width()},
                {"height", item.height()},
                {"design", item.DesignStyle()},
                {"colour", item.ColorStyle()},
                {"use", item.Use() ? "Y" : "N"}};
    }

    // Null is what its user has left as it was read: a colleague may have changed it.
    db::Params valuesOf(const Item& item) const
    {
        const db::Value unchanged;
        const db::Params read = read_.value(&item);
        db::Params values = lookOf(item);
        for (qsizetype i = 0; i < read.size(); ++i)
            if (values[i].value.text() == read[i].value.text()) values[i].value = unchanged;
        return values + db::Params{{"owner", owner_},
                                   {"floor", item.FloorNo()},
                                   {"stays", item.ResultMode() == Item::ibDelete ? "N" : "Y"}};
    }

    void saveTable(const Item& table) const
    {
        const bool isNew = table.CurrentMode == Item::ibInsert;
        if (isNew && table.ResultMode() == Item::ibDelete) return;
        const db::Rows slot =
            query(R"(
            select tbl_no from ti_master
            where store_idx = :owner and floor = :floor and virtual = 'N'
              and case when :is_new then use_yn = 'N' else use_yn = 'Y' and tbl_no::integer = :number end
            order by length(tbl_no), tbl_no limit 1)",
                  valuesOf(table) + db::Params{{"is_new", isNew}, {"number", table.TableNo}});
        if (slot.isEmpty())
            throw Refusal("저장에 실패하였습니다.\r" +
                          (isNew ? noSlot : "이미 변경되었거나 삭제된 자료입니다."));
        changeRow(R"(
            with slot as (update ti_master
                          set tbl_nm = coalesce(:name, tbl_nm), use_yn = :stays, send_yn = 'N',
                              tbl_gb = coalesce(case :use when 'Y' then '1' when 'N' then '2' end, tbl_gb)
                          where store_idx = :owner and floor = :floor and tbl_no = :slot)
            update ti_design
            set design_style_cd = coalesce(to_char(:design::integer, 'FM00'), design_style_cd),
                color_style_cd = coalesce(to_char(:colour::integer, 'FM00'), color_style_cd),
                width = coalesce(:width, width), height = coalesce(:height, height), st_x = coalesce(:x, st_x),
                st_y = coalesce(:y, st_y), use_yn = :stays, send_yn = 'N',
                color1 = 0, color2 = 0, color3 = 0, color4 = 0, color5 = 0, color6 = 0
            where store_idx = :owner and floor = :floor and tbl_no = :slot)",
                  valuesOf(table) + db::Params{{"slot", slot.text(0, 0)}});
    }

    void SaveSeatLayout() const
    {
        // New tables come last: they may take the slots of deleted ones.
        for (const Item::TEditModes mode : {Item::ibUpdate, Item::ibInsert})
            for (const Item* table : items([=](const Item& item) {
                     return isTable(item) && isChanged(item) && item.CurrentMode == mode;
                 }))
                saveTable(*table);
        for (const Item* icon : items([](const Item& item) { return !isTable(item) && isChanged(item); }))
            changeRow(R"(
                with floors as (update fi_master set use_yn = coalesce(:use, use_yn), send_yn = 'N'
                                where store_idx = :owner and floor = :floor)
                update fi_design
                set floor_nm = coalesce(:name, floor_nm), st_x = coalesce(:x, st_x), st_y = coalesce(:y, st_y),
                    width = coalesce(:width, width), height = coalesce(:height, height),
                    clipart_cd = coalesce(:colour, clipart_cd), use_yn = coalesce(:use, use_yn), send_yn = 'N'
                where store_idx = :owner and floor = :floor)",
                      valuesOf(*icon));
        if (pos_.isEmpty() || layer_->tile == savedTile_) return;
        query(R"(
            with stored as (update ss_etc_option set note = :tile, upddt = current_date::text, send_yn = 'N'
                            where store_idx = :owner and title = 'BADAK' and posno = :pos returning 1)
            insert into ss_etc_option (store_idx, title, posno, note, upddt)
            select :owner, 'BADAK', :pos, :tile, current_date::text where not exists (select from stored))",
              {{"owner", owner_}, {"pos", pos_}, {"tile", layer_->tile}});
    }

    void save()
    {
        if (!writeFor(owner_, "저장에 실패하였습니다.", [this] { SaveSeatLayout(); })) return;
        ShowMsg("저장에 성공하였습니다.");
        savedTile_ = layer_->tile;
        LoadFloorItems();
        LoadFloorTables(floor_);
    }

    FilterBar* const bar_ = new FilterBar(
        {filter::owner(),
         filter::choice("pos", {"OptionPOS", "POS",
                                [](const FilterBar& bar) { return posChoices(bar.codeOf("owner")); }})},
        this);
    Layer* const layer_ = new Layer;
    QLabel* const floorLabel_ = new QLabel;
    QList<QComboBox*> choices_; // that act on the selected items
    QComboBox* tile_;
    QString owner_, pos_; // of what is shown
    QHash<const Item*, db::Params> read_;
    int floor_ = 1, placed_ = 0, savedTile_ = 0;
};

} // namespace

void ShowSeatKeySetupForm()
{
    openScreen("TfmSeatKeySetup", [] { return new TfmSeatKeySetup; });
}

} // namespace pos::goods
