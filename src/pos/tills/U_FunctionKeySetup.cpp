// Lays out the function keys of one till, for each of its three modes. Nothing is written before "저장".
#include "pos/tills/key_panel.h"
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "common/pos_options.h"
#include "common/rights.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"

#include "platform/ui/watch.h"
#include <QEvent>
#include <QGridLayout>

namespace pos::tills {

namespace {

const QStringList modes{"선불", "후불", "유통"}; // `key_gb` counts them from 1
constexpr int placeWidth = 110, placeHeight = 52, gap = 3;

void paintKey(QWidget* key, const QColor& ground, const QColor& text)
{
    key->setStyleSheet(
        QString("background: %1; color: %2; border: 1px solid %3; border-radius: 3px; padding: 0")
            .arg(ground.name(), text.name(), ui::colour::line.name()));
}

class TfmFunctionKeySetup : public SettingsScreen {
  public:
    TfmFunctionKeySetup() : SettingsScreen("기능키관리", Tool::Refresh, {filter::owner(), tillOfOwner()})
    {
        auto* lower = new QHBoxLayout;
        lower->addWidget(buildPanel());
        lower->addLayout(buildButtons(), 1);
        panel->addWidget(buildPalette());
        panel->addLayout(lower);
        showKeys();
    }

  private:
    bool hasChanges() const override { return keys_.places() != stored_; }

    QWidget* buildPalette()
    {
        auto* box = new QGroupBox("기능키");
        auto* grid = new QGridLayout(box);
        grid->setSpacing(gap);
        for (int key = 1; key <= functionKeyCount; ++key) {
            auto* button = palette_[key] =
                ui::makeButton(QByteArray("Key") + QByteArray::number(key), functionKey(key).label,
                               [this, key] { clickKey(key); });
            button->setFixedSize(92, 38);
            button->setEnabled(functionKey(key).kind != FunctionKey::Spare);
            grid->addWidget(button, (key - 1) / 9, (key - 1) % 9);
        }
        return box;
    }

    QWidget* buildPanel()
    {
        auto* surface = new QWidget;
        surface->setFixedSize(KeyPanel::columns * (placeWidth + gap), KeyPanel::rows * (placeHeight + gap));
        for (int x = 1; x <= KeyPanel::columns; ++x)
            for (int y = 1; y <= KeyPanel::rows; ++y) {
                const QPoint place(x, y);
                auto* button = ui::makeButton(QString("Slot%1_%2").arg(x).arg(y).toLatin1(), {},
                                              [this, place] { clickPlace(place); });
                button->setParent(surface);
                button->move((x - 1) * (placeWidth + gap), (y - 1) * (placeHeight + gap));
                ui::watch(button, [this, place](QEvent& event) {
                    if (event.type() == QEvent::MouseButtonPress) wasJustPlaced_ = false;
                    if (event.type() != QEvent::MouseButtonDblClick) return false;
                    if (const int key = keys_.keyAt(place); key && !std::exchange(wasJustPlaced_, false))
                        takeOff(key, "기본키는 제거할 수 없습니다.");
                    return true;
                });
                places_.emplaceBack(place, button);
            }
        auto* box = new QGroupBox("배치");
        (new QVBoxLayout(box))->addWidget(surface);
        return box;
    }

    QLayout* buildButtons()
    {
        auto* grid = new QGridLayout;
        grid->setContentsMargins(0, 20, 0, 0);
        for (int mode = 1; mode <= modes.size(); ++mode) {
            auto* button = modeButtons_[mode] = ui::makeButton(
                QByteArray("BtnMode") + QByteArray::number(mode), modes[mode - 1], [this, mode] {
                    if (insists(modes[mode - 1] + " 데이터를 가져오시겠습니까?"))
                        read([&] { loadMode(mode); });
                    showKeys();
                });
            button->setCheckable(true);
            button->setFixedSize(80, 38);
            grid->addWidget(button, 0, mode - 1);
        }
        grid->setRowStretch(1, 1);
        grid->addWidget(ui::makeButton("BtnReset", "초기화", [this] { layStandard(); }), 2, 1);
        grid->addWidget(ui::makeButton("BtnSave", "저장", [this] { command(Tool::Save); }), 2, 2);
        return grid;
    }

    void showKeys()
    {
        using namespace ui::colour;
        for (const auto& [key, button] : palette_.asKeyValueRange()) {
            if (key == selected_)
                paintKey(button, accent, Qt::white);
            else
                keys_.has(key) || !button->isEnabled() ? paintKey(button, ui::colour::header, muted)
                                                       : paintKey(button, total, Qt::black);
        }
        for (const auto& [place, button] : places_) {
            const int key = keys_.keyAt(place);
            button->setText(key ? functionKey(key).label : QString());
            paintKey(button, key ? total : QColor(Qt::white), Qt::black);
            button->setFixedSize(placeWidth, (key ? functionKey(key).height : 1) * (placeHeight + gap) - gap);
            button->setHidden(key && keys_.places()[key] != place);
        }
        for (const auto& [mode, button] : modeButtons_.asKeyValueRange()) {
            button->setChecked(mode == mode_);
            mode == mode_ ? paintKey(button, accent, Qt::white) : paintKey(button, Qt::white, Qt::black);
        }
    }

    void lay(const KeyPanel& keys)
    {
        keys_ = keys;
        selected_ = 0;
        showKeys();
    }

    void layStandard()
    {
        if (mode_ && CheckErpMasterControl() && insists("초기화를 하시겠습니까?"))
            lay(KeyPanel::standard(mode_));
    }

    void takeOff(int key, const QString& isFixed)
    {
        if (functionKey(key).kind == FunctionKey::Fixed) return ShowMsg(isFixed);
        keys_.take(key);
        lay(keys_);
    }

    void clickKey(int key)
    {
        if (keys_.has(key)) return takeOff(key, "기본키는 변경할 수 없습니다.");
        selected_ = key == selected_ ? 0 : key;
        showKeys();
    }

    void clickPlace(QPoint place)
    {
        if (!selected_) return;
        if (!keys_.isFree(selected_, place)) return ShowMsg("메뉴가 겹쳐 넣을 수 없습니다.");
        if (place.y() + functionKey(selected_).height - 1 > KeyPanel::rows)
            return ShowMsg("상단 공간을 이용해주십시오.");
        keys_.put(selected_, place);
        wasJustPlaced_ = true;
        lay(keys_);
    }

    void load() override { loadMode(GetPosOptionSet(owner(), pos())); }

    void loadMode(int mode)
    {
        const db::Params layout{{"store_idx", owner()}, {"pos_no", pos()}, {"key_gb", mode}};
        KeyPanel keys;
        for (const db::Row& row : readRows(R"(
                select button_no, button_x, button_y, button_height from ss_keymap
                where store_idx = :store_idx and pos_no = :pos_no and key_gb = :key_gb and command <> 'NONE' and button_width = 1
                  and button_no between 1 and 45 and button_x between 1 and 5 and button_y between 1 and 4
                order by button_x, button_y)",
                                           layout)) {
            const int key = row.integer("button_no");
            const QPoint place(row.integer("button_x"), row.integer("button_y"));
            if (row.integer("button_height") == functionKey(key).height && keys.isFree(key, place))
                keys.put(key, place);
        }
        layout_ = layout;
        mode_ = mode;
        stored_ = keys.places();
        lay(keys);
    }

    void write() const
    {
        for (const char* table : {"ss_keymap", "ss_keymap_func"})
            tenant().exec(
                "delete from :table where store_idx = :store_idx and pos_no = :pos_no and key_gb = :key_gb",
                layout_ + db::Params{{"table", db::Name(table)}});
        QStringList keys, commands, heights, columns, rows; // those off the panel have no place
        const auto add = [&](int key, QPoint place) {
            keys += QString::number(key);
            commands += functionKey(key).command;
            heights += QString::number(functionKey(key).height);
            columns += place.isNull() ? QString() : QString::number(place.x());
            rows += place.isNull() ? QString() : QString::number(place.y());
        };
        for (const auto& [place, button] : places_)
            if (const int key = keys_.keyAt(place); !key || keys_.places()[key] == place)
                add(key ? key : fillerKey, place);
        for (int key = 1; key <= functionKeyCount; ++key)
            if (functionKey(key).kind == FunctionKey::Listed && !keys_.has(key)) add(key, {});
        tenant().exec(R"(
            with k as (
                select * from unnest(:keys::integer[], :commands::text[], :heights::integer[], :columns::integer[], :rows::integer[])
                    as k (button_no, command, button_height, button_x, button_y)),
            listed as (
                insert into ss_keymap_func (store_idx, pos_no, key_gb, button_no, command, button_width, button_height, send_yn)
                select :store_idx, :pos_no, :key_gb, button_no, command, 1, button_height, 'N' from k where button_x is null)
            insert into ss_keymap (store_idx, pos_no, key_gb, button_no, button_x, button_y, command, button_width, button_height, send_yn)
            select :store_idx, :pos_no, :key_gb, button_no, button_x, button_y, command, 1, button_height, 'N'
            from k where button_x is not null)",
                      layout_ + db::Params{{"keys", keys},
                                           {"commands", commands},
                                           {"heights", heights},
                                           {"columns", columns},
                                           {"rows", rows}});
        tenant().exec("update os_order_changed set functionkey_sw = '1' where store_idx = :owner",
                      {{"owner", owner()}});
    }

    void save() override
    {
        if (!mode_ || pos().isEmpty() ||
            !writeFor(owner(), "업데이트에 실패하였습니다.", [this] { write(); }))
            return;
        ShowMsg("업데이트에 성공하였습니다.");
        read([this] { loadMode(mode_); });
    }

    KeyPanel keys_;
    QMap<int, QPoint> stored_;
    db::Params layout_; // store, till and mode of these keys
    int mode_ = 0, selected_ = 0;
    bool wasJustPlaced_ = false; // by the first half of a double click
    QMap<int, QPushButton*> palette_, modeButtons_;
    QList<std::pair<QPoint, QPushButton*>> places_;
};

} // namespace

void ShowFunctionKeySetupForm()
{
    SettingsScreen::open<TfmFunctionKeySetup>("TfmFunctionKeySetup");
}

} // namespace pos::tills
