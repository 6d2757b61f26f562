// Switches the options of one till, page by page. Which options there are is data.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/login.h"
#include "components/controls/RkOptionBox.h"
#include "platform/ui/message.h"

#include <QGridLayout>
#include <QTabBar>

namespace pos::tills {

namespace {

const Choices pages{{"01", "기초설정"},
                    {"06", "기초설정2"},
                    {"02", "주문시설정"},
                    {"07", "주문시설정2"},
                    {"03", "배달시설정"},
                    {"04", "계산시설정"},
                    {"08", "계산시설정2"},
                    {"05", "마감시설정"},
                    {"09", "추가설정1"},
                    {"10", "추가설정2"},
                    {"11", ""}};

constexpr auto setOption = R"(
    update ss_option_pos set op_set_yn = :state, send_yn = 'N', op_upd_dt = sysdate_text()
    where store_idx = :owner and op_idx = :option and op_pos_no = :pos)";

// A colleague may have chosen another radio of the group meanwhile.
constexpr auto switchOffRivals = R"(
    update ss_option_pos set op_set_yn = 'N', send_yn = 'N', op_upd_dt = sysdate_text()
    where store_idx = :owner and op_pos_no = :pos and upper(op_set_yn) = 'Y' and op_idx <> :option
      and op_idx in (select rival.option_idx from ss_option chosen join ss_option rival using (store_idx, set_gb_cd, check_radio)
                     where store_idx = :owner and chosen.option_idx = :option and rival.use_yn = 'Y'))";

class TfmOptionSetup : public SettingsScreen {
  public:
    TfmOptionSetup()
        : SettingsScreen("POS 옵션 관리", Tool::Refresh | Tool::Save, {filter::owner(), tillOfOwner()})
    {
        tabs_->setObjectName("TabPages");
        tabs_->setUsesScrollButtons(false);
        for (const Choice& page : pages)
            tabs_->addTab(page.text);
        connect(tabs_, &QTabBar::currentChanged, this, [this] { reload(); });
        auto* page = new QGroupBox;
        auto* places = new QGridLayout(page);
        places->setSpacing(4);
        for (int i = 0; i < 20; ++i) {
            auto* box = boxes_.emplaceBack(new TRkOptionBox);
            box->KeySetCD = QString::number(i + 1).rightJustified(2, '0');
            box->setObjectName("Option" + box->KeySetCD);
            box->setMinimumSize(329, 42);
            box->setEnabled(false);
            places->addWidget(box, i % 10, i / 10);
        }
        panel->addWidget(tabs_);
        panel->addWidget(page);
    }

  private:
    static bool isChanged(const TRkOptionBox* box) { return box->KeySetCheck() != box->KeySetCheckOld; }
    bool hasChanges() const override { return std::ranges::any_of(boxes_, isChanged); }

    // Another page or till takes the place of what was ticked here.
    void reload() override
    {
        if (!mayDropChanges()) {
            const QSignalBlocker quiet(tabs_);
            tabs_->setCurrentIndex(loadedPage_);
            return header().goBack();
        }
        SettingsScreen::reload();
    }

    void load() override
    {
        const db::Rows options =
            tenant().query(R"(
            select o.*, upper(p.op_set_yn) as op_set_yn
            from ss_option o join ss_option_pos p on p.store_idx = o.store_idx and p.op_idx = o.option_idx
            where o.store_idx = :owner and o.use_yn = 'Y' and o.set_gb_cd = :page and p.op_pos_no = :pos)",
                           {{"owner", owner()}, {"page", pages[tabs_->currentIndex()].code}, {"pos", pos()}});
        loadedPage_ = tabs_->currentIndex();
        for (TRkOptionBox* box : boxes_) {
            const QSignalBlocker quiet(box);
            const db::Rows own = options.where("set_cd", box->KeySetCD);
            const auto text = [&](const char* field) {
                return own.isEmpty() ? QString() : own.first().text(field);
            };
            box->setEnabled(!own.isEmpty());
            box->setText(text("set_nm"));
            box->KeySetGBCD = text("set_gb_cd");
            box->KeyOptionIdx = text("option_idx");
            box->KeyRadioGroup = std::max(0, text("check_radio").toInt());
            box->SetKeyRadioType(box->KeyRadioGroup > 0);
            box->SetKeySetCheck(box->KeySetCheckOld = text("op_set_yn") == "Y");
        }
    }

    void save() override
    {
        const auto write = [this] {
            for (const TRkOptionBox* box : boxes_) {
                if (!box->isEnabled() || !isChanged(box)) continue;
                const db::Params option{{"owner", owner()}, {"pos", pos()}, {"option", box->KeyOptionIdx}};
                changeRow(setOption, option + db::Params{{"state", box->KeySetCheck() ? "Y" : "N"}});
                if (box->KeySetCheck() && box->KeyRadioGroup > 0) tenant().exec(switchOffRivals, option);
            }
        };
        if (!writeFor(owner(), "저장에 실패하였습니다.", write)) return;
        for (TRkOptionBox* box : boxes_)
            box->KeySetCheckOld = box->KeySetCheck();
        ShowMsg("저장에 성공하였습니다.");
    }

    QTabBar* tabs_ = new QTabBar;
    QList<TRkOptionBox*> boxes_;
    int loadedPage_ = 0;
};

} // namespace

void ShowOptionSetupForm()
{
    if (IsStoreLogin()) SettingsScreen::open<TfmOptionSetup>("TfmOptionSetup");
}

} // namespace pos::tills
