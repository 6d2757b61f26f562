#include "sales/goods/U_ERPGoodsRegister.h"

#include "common/lookups.h"
#include "platform/ui/button.h"
#include "platform/ui/window_size.h"
#include "screen/forms/form.h"

#include <QGroupBox>
#include <QHBoxLayout>
#include <QScopedValueRollback>

using Register = TfmERPGoodsRegister;

namespace {

Stored storedClasses(int level)
{
    static const char* const codes[] = {"prod_l1_cd", "prod_l2_cd", "prod_l3_cd"};
    return {.table = QString("pi_%1_erp_group").arg(level + 1),
            .code = codes[level],
            .owner = {"store_idx", "brand"},
            .parents = level > 0 ? QByteArrayList{codes[level - 1]} : QByteArrayList(),
            .codes = {.by = CodeRule::Database},
            .stamps = {stamp::forTills(), stamp::value("use_yn", "Y").whenNew()}};
}

// One level: its list as the screen has it, a name and the buttons.
class LevelBox : public QGroupBox {
  public:
    LevelBox(Register& screen, int level, bool isNew)
        : QGroupBox(Register::levelName(level)),
          screen_(screen),
          level_(level),
          isNew_(isNew),
          name_(Register::nameField(level)),
          list_(new grid::Grid)
    {
        const QByteArray suffix = QByteArrayList{"Large", "Middle", "Small"}[level];
        form_ = new Form(storedClasses(level), {Field(name_, "Edit" + suffix, "명칭", 40)}, checks(),
                         [this](const QByteArray& name) { return valueOf(name); });
        list_->setObjectName("Grid" + suffix);
        list_->setColumns(screen.report().lists[level].columns.mid(1));
        list_->setKey(screen.grid(level).key());
        list_->setSortable(false);

        auto* buttons = new QHBoxLayout;
        buttons->addWidget(ui::makeButton("BtnSave" + suffix, "저장", [this] { save(); }));
        buttons->addWidget(
            ui::makeButton("BtnDelete" + suffix, "삭제", [this] { screen_.deleteClass(level_); }));
        buttons->addWidget(
            ui::makeButton("BtnUp" + suffix, "▲", [this] { screen_.moveClass(level_, true); }));
        buttons->addWidget(
            ui::makeButton("BtnDown" + suffix, "▼", [this] { screen_.moveClass(level_, false); }));
        auto* rows = new QVBoxLayout(this);
        rows->addWidget(list_, 1);
        rows->addWidget(form_);
        rows->addLayout(buttons);

        connect(&screen.grid(level), &grid::Grid::filled, this, &LevelBox::followScreen);
        connect(&screen.grid(level), &grid::Grid::currentRowChanged, this, &LevelBox::followScreen);
        connect(list_, &grid::Grid::currentRowChanged, this, [this] {
            if (isFollowing_ || list_->currentLine() < 0) return;
            const QScopedValueRollback leading(isLeading_, true);
            screen_.grid(level_).goTo(list_->currentLine());
        });
        followScreen();
    }
    void focusName() { form_->focus(name_); }

  private:
    QString parentCode() const { return level_ > 0 ? screen_.currentCode(level_ - 1) : QString(); }

    std::optional<db::Value> valueOf(const QByteArray& name) const
    {
        if (level_ > 0 && name == Register::codeField(level_ - 1)) return parentCode();
        return screen_.filters().value(name);
    }

    db::Rows classesOf(int level) const
    {
        return readRows("select code, parent_cd, upper(name) as name from erp_class where brand_idx = :brand "
                        "and level = :level and is_listed",
                        {{"brand", screen_.filters().codeOf("brand")}, {"level", level + 1}});
    }

    QString shownName() const { return "[%" + name_ + "%] "; }

    QList<Check> checks() const
    {
        const auto hasParent = [this](const Form&) {
            return level_ == 0 || !classesOf(level_ - 1).where("code", parentCode()).isEmpty();
        };
        const auto isSingle = [this](const Form& form) {
            const db::Rows same =
                classesOf(level_).where("parent_cd", parentCode()).where("name", form.value(name_).toUpper());
            return same.size() == same.where("code", form.code()).size();
        };
        // Who renames has seen the name that is stored.
        const auto isAsRead = [this](const Form& form) {
            return isNew_ ||
                   !classesOf(level_).where("code", form.code()).where("name", readName_.toUpper()).isEmpty();
        };
        const QString ofLevel = isNew_ ? QStringList{"대분류 ", "중불류 ", "소불류 "}[level_] : QString();
        return {
            required(name_, Register::levelName(level_) + " 명칭을 입력해 주십시오."),
            {name_, hasParent, level_ == 1 ? "대분류이 존재하지 않습니다." : "중분류가 존재하지 않습니다."},
            {name_, isSingle, ofLevel + shownName() + "자료가 중복되었습니다"},
            {name_, isAsRead, shownName() + "수정이 실패하였습니다.\r이미 변경되었거나 삭제된 자료입니다."}};
    }

    void followScreen()
    {
        const grid::Grid& source = screen_.grid(level_);
        const auto row = source.currentRow();
        if (!isLeading_) {
            const QScopedValueRollback following(isFollowing_, true);
            list_->setRows(source.model().rows());
            if (row) list_->goTo(source.currentLine());
        }
        readName_ = row ? row->text(name_) : QString();
        // What is being typed outlasts a new reading of the list, unless another class stands there now.
        const QStringList shown = isNew_ || !row
                                      ? QStringList()
                                      : QStringList{parentCode(), row->text(Register::codeField(level_))};
        if (std::exchange(shown_, shown) == shown && form_->hasChanges()) return;
        row && !isNew_ ? form_->load(*row) : form_->startNew();
        form_->setEnabled(isNew_ || row);
    }

    void save()
    {
        if (!form_->isEnabled()) return;
        const QString entered = Register::levelName(level_) + ' ' + shownName();
        if (!form_->save({entered + "신규 등록되었습니다", entered + "신규 등록이 실패하였습니다.",
                          shownName() + "수정되었습니다", shownName() + "수정이 실패하였습니다."}))
            return;
        const QString code = form_->code();
        isNew_ ? form_->startNew() : form_->countAsRead();
        screen_.showClass(level_, code);
        if (!isNew_) screen_.renamed(level_);
        focusName();
    }

    Register& screen_;
    const int level_;
    const bool isNew_;
    const QByteArray name_; // the column
    grid::Grid* list_;
    Form* form_;
    QString readName_;
    QStringList shown_; // the codes of the class in the form
    bool isFollowing_ = false, isLeading_ = false;
};

} // namespace

void ShowERPGoodsRegisterGroup(TfmERPGoodsRegister& screen, int level, bool isNew)
{
    ui::Dialog dialog(&screen);
    dialog.setObjectName("TfmERPGoodsRegisterGroup");
    dialog.setWindowTitle("ERP집계분류코드");
    auto* rows = new QVBoxLayout(&dialog);
    auto* boxes = new QHBoxLayout;
    rows->addLayout(boxes, 1);
    rows->addWidget(ui::makeButton("BtnClose", "닫기", [&] { dialog.close(); }), 0, Qt::AlignRight);
    for (int i = 0; i < Register::levels; ++i) {
        auto* box = new LevelBox(screen, i, isNew);
        boxes->addWidget(box, 1);
        if (i == level) box->focusName();
    }
    ui::sizeWindow(dialog, {960, 420});
    dialog.exec();
}
