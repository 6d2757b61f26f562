// The keys of the till as it lays them out: their colours, their order, and blank ones between them.
#include "components/controls/key_pages.h"
#include "components/controls/painting.h"
#include "platform/ui/window_size.h"
#include "pos/goods/class_tree.h"
#include "pos/goods/screens.h"
#include "screen/screen.h"
#include "subjects/filters.h"
#include "subjects/value_dialogs.h"

#include <QLabel>

namespace pos::goods {
namespace {

enum Mode { None, Colour, InsertBlank, Move, DeleteBlank };
constexpr int keyRow = 59; // pixels

constexpr auto insertBlank = R"(
    with here as (select seq from pi_master where store_idx = :owner and prod_cd = :goods),
         later as (update pi_master g set seq = g.seq + 1, send_yn = 'N', upd_dt = sysdate()
                   from here where store_idx = :owner and g.seq >= here.seq)
    insert into pi_master
        (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, seq, virtual, bg_color_cd, amt_color_cd, menu_color_cd,
         mk_price_sw, point_add_sw, inv_yn, aowner, svc_gb, d_time, pur_amt, pur_vat, pur_tot_amt, sal_amt, sal_vat, sal_tot_amt,
         add_amt, vat_rate, svc_amt, calory, in_qty, min_qty, sf_inv_qty, dep_amt, wt, wt_unit_price, prt_seq)
    select :owner, :class_1, :class_2, :class_3, '공란', seq, 'Y', '00', '0', '0', 'N', 'N', 'N', 'N', '0', '00:00:00',
           0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0
    from here)";

constexpr auto deleteBlank = R"(
    with here as (select seq from pi_master where store_idx = :owner and prod_cd = :goods and virtual = 'Y'),
         later as (update pi_master g set seq = g.seq - 1, send_yn = 'N', upd_dt = sysdate()
                   from here where store_idx = :owner and g.seq > here.seq)
    delete from pi_master where store_idx = :owner and prod_cd = :goods and virtual = 'Y')";

// New goods are placed by the count of rows, so two may share a place: then all are numbered anew.
constexpr auto separatePlaces = R"(
    update pi_master g set seq = place, send_yn = 'N', upd_dt = sysdate()
    from (select prod_cd, row_number() over (order by seq, prod_cd) as place from pi_master where store_idx = :owner) n
    where store_idx = :owner and g.prod_cd = n.prod_cd and seq is distinct from place
      and (select count(distinct seq) < count(*) from pi_master where store_idx = :owner))";

constexpr auto swapPlaces = R"(
    update pi_master g set seq = other.seq, send_yn = 'N', upd_dt = sysdate()
    from pi_master other
    where g.store_idx = :owner and other.store_idx = :owner and (g.prod_cd, other.prod_cd) in ((:goods, :first), (:first, :goods)))";

constexpr auto paintKey = R"(
    update pi_master set bg_color_cd = to_char(:colour::integer, 'FM00'), send_yn = 'N', upd_dt = sysdate()
    where store_idx = :owner and prod_cd = :goods)";

class TfmGoodsKeySetup : public Screen {
  public:
    TfmGoodsKeySetup()
    {
        setWindowTitle("상품키설정");
        setTools(Tool::Refresh);
        owner_->add(ui::makeButton("BtnOpen", "조회", [this] { command(Tool::Refresh); }));
        connect(owner_, &FilterBar::changed, this, [this] { RefreshKeyMap(); });
        connect(owner_, &FilterBar::submitted, this, [this] { RefreshKeyMap(); });

        auto* area = new QWidget;
        area->setObjectName("PanelAllMenu");
        area->setFixedSize(558, 8 * keyRow - 2);
        auto* panels = new QVBoxLayout(area);
        panels->setContentsMargins({});
        panels->setSpacing(2);
        for (const Level level : levels) {
            classes_[level]->setObjectName("Panel" + levelObjects[level] + "Group");
            classes_[level]->setFixedHeight((level == Large ? 2 : 1) * keyRow - 2);
            panels->addWidget(classes_[level]);
            connect(classes_[level], &KeyPages::choiceChanged, this, [this, level] {
                if (classes_[level]->chosenCode() != path_[level]) loadFrom(level + 1);
            });
        }
        goods_->setObjectName("PanelGoodsGroup");
        panels->addWidget(goods_, 1);
        connect(goods_, &KeyPages::pressed, this, [this](int index) { ApplyKeyEdit(index); });
        connect(goods_, &KeyPages::turned, this, [this] { goods_->choose(first_); });

        addMode(Colour, "BtnColorChange", "색상변경", "상품을 선택하세요");
        addMode(InsertBlank, "BtnInsertBlank", "빈칸삽입", "상품을 선택하세요");
        addMode(DeleteBlank, "BtnDeleteBlank", "빈칸삭제", "상품의 공란을 선택하세요");
        addMode(Move, "BtnMove", "이동", "이동할 상품을 2개 선택하세요");
        message_->setObjectName("EditMessage");
        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->addWidget(owner_);
        rows->addWidget(framed("상품키", {ui::scrolling(*area),
                                          inRow({buttons_[Colour], buttons_[InsertBlank],
                                                 buttons_[DeleteBlank], buttons_[Move], message_, nullptr})}),
                        0, Qt::AlignHCenter);
        rows->addStretch(1);
        RefreshKeyMap();
    }

    void command(Tool) override
    {
        if (owner_->check() && IsServerConnected()) RefreshKeyMap();
    }

  private:
    void addMode(Mode mode, const char* name, const QString& caption, const QString& hint)
    {
        buttons_[mode] = ui::makeButton(name, caption, [=, this] {
            SetEditMode(mayEdit(*owner_) && mode != mode_ ? mode : None);
            if (mode_ == mode) message_->setText(caption + " : " + hint);
        });
        buttons_[mode]->setCheckable(true);
    }

    void SetEditMode(Mode mode)
    {
        mode_ = mode;
        goods_->choose(first_ = -1);
        message_->clear();
        for (const auto& [other, button] : buttons_.asKeyValueRange())
            button->setChecked(other == mode);
        for (KeyPages* keys : classes_)
            keys->setEnabled(mode == None);
    }

    db::Params values(Level level = Large) const
    {
        return classValues(owner_->codeOf("owner"), path_, level);
    }

    void RefreshKeyMap()
    {
        SetEditMode(None);
        loadFrom(Large);
    }

    // A row of classes without one to choose leaves its room to the goods.
    void loadFrom(int first)
    {
        int rows = 4;
        for (const Level level : levels) {
            if (level >= first) {
                QList<KeyPages::Key> keys;
                for (const db::Row& row : readToShow(R"(
                        select :code_column as code, :name_column as name, virtual from :classes
                        where store_idx = :owner and :parent_column = :parent and upper(use_yn) = 'Y' order by seq)",
                                                     values(level)))
                    keys += {.code = row.text("code"),
                             .text = row.text("name"),
                             .colour = QColor(0xdd, 0xeb, 0xf7),
                             .isBlank = row.isYes("virtual")};
                classes_[level]->setKeys(keys);
            }
            path_[level] = classes_[level]->chosenCode();
            const bool isHidden =
                level != Large && std::ranges::all_of(classes_[level]->keys(), &KeyPages::Key::isBlank);
            classes_[level]->setHidden(isHidden);
            rows += isHidden;
        }
        goods_->setRows(rows);
        LoadGoodsKeyPage(KeyPages::FirstPage);
    }

    void LoadGoodsKeyPage(KeyPages::Page page)
    {
        rows_ = readToShow(R"(
            select prod_cd, prod_nm, sal_tot_amt, virtual, bg_color_cd, menu_color_cd from pi_master
            where store_idx = :owner and upper(use_yn) = 'Y' and prod_l1_cd = :class_1
              and (prod_l2_cd = :class_2) is not false and (prod_l3_cd = :class_3) is not false
            order by seq, prod_cd)",
                           values());
        QList<KeyPages::Key> keys;
        for (const db::Row& row : rows_) {
            KeyPages::Key key{.code = row.text("prod_cd"),
                              .text = row.text("prod_nm"),
                              .amount = row.decimal("sal_tot_amt").toString(0),
                              .isBlank = row.isYes("virtual")};
            if (const int colour = row.text("bg_color_cd").toInt(); colour >= 1 && colour <= 10) {
                key.colour = controls::tableColour(colour, palette());
                key.amountColour = storedColour(row.text("menu_color_cd"));
            }
            if (key.isBlank) key.amount.clear();
            keys += key;
        }
        goods_->setKeys(keys, page);
    }

    void ApplyKeyEdit(int index)
    {
        const db::Row key = rows_[index];
        if (mode_ == None || (mode_ == DeleteBlank && !key.isYes("virtual"))) return;
        if (mode_ == Move && (first_ < 0 || first_ == index)) return goods_->choose(first_ = index);
        const int colour = mode_ == Colour ? ShowSeatColorPicker(key.text("bg_color_cd").toInt()) : 0;
        if (colour < 0) return;
        const db::Params edit = values() + db::Params{{"goods", key.text("prod_cd")},
                                                      {"first", goods_->keys().value(first_).code},
                                                      {"colour", colour}};
        writeFor(owner_->codeOf("owner"), workFailed, [&] {
            if (mode_ != Colour) query(separatePlaces, edit);
            changeRow(mode_ == Colour        ? paintKey
                      : mode_ == InsertBlank ? insertBlank
                      : mode_ == Move        ? swapPlaces
                                             : deleteBlank,
                      edit);
        });
        SetEditMode(None);
        LoadGoodsKeyPage(KeyPages::SamePage);
    }

    FilterBar* const owner_ = new FilterBar(filter::anyOwner(), this);
    KeyPages* const classes_[3] = {
        new KeyPages({"BtnLargeMenu", "BtnLargeGroupLeft", "BtnLargeGroupRight", 5, 2, true}),
        new KeyPages({"BtnMiddleMenu", "BtnMiddleGroupLeft", "BtnMiddleGroupRight", 5, 1, true}),
        new KeyPages({"BtnSmallMenu", "BtnSmallGroupLeft", "BtnSmallGroupRight", 5, 1, true})};
    KeyPages* const goods_ = new KeyPages({"BtnGoodsMenu", "BtnGoodsGroupLeft", "BtnGoodsGroupRight", 5, 6});
    QLabel* const message_ = new QLabel;
    QMap<Mode, QPushButton*> buttons_;
    ClassPath path_;
    db::Rows rows_; // of the goods keys
    Mode mode_ = None;
    int first_ = -1; // of the two keys that change places
};

} // namespace

void ShowGoodsKeySetupForm()
{
    openScreen("TfmGoodsKeySetup", [] { return new TfmGoodsKeySetup; });
}

} // namespace pos::goods
