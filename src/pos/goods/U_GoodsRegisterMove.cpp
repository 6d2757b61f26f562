// A middle or small class moves from the tree with the focus to the current parent in the other one.
#include "pos/goods/class_tree.h"

#include <QApplication>

namespace pos::goods {
namespace {

class TfmGoodsRegisterMove : public QDialog {
  public:
    TfmGoodsRegisterMove(QWidget* parent, const QString& owner, const ClassPath& at) : QDialog(parent)
    {
        QVBoxLayout* rows = beginDialog(*this, "TfmGoodsRegisterMove", "분류코드이동", {1010, 480});
        auto* between = new QWidget;
        auto* buttons = new QVBoxLayout(between);
        buttons->setContentsMargins({});
        between->setFixedWidth(36);
        for (const int side : {0, 1}) {
            arrows_[side] = ui::makeButton(side ? "BtnFromRightToLeft" : "BtnFromLeftToRight",
                                           side ? "◀" : "▶", [this, side] { moveFrom(side); });
            arrows_[side]->setFocusPolicy(Qt::NoFocus);
            arrows_[side]->setStyleSheet("min-width: 0; padding: 16px 0");
            buttons->addWidget(arrows_[side]);
            trees[side]->load(owner, at);
            trees[side]->onMoved = [this](Level) { offer(); };
        }
        rows->addWidget(inRow({trees[0], between, trees[1]}), 1);
        rows->addWidget(inRow({nullptr, ui::makeButton("BtnClose", "닫기", [this] { reject(); })}));
        focusChanges_ = connect(qApp, &QApplication::focusChanged, this, [this] { offer(); });
        offer();
    }
    ~TfmGoodsRegisterMove() override { disconnect(focusChanges_); }

    ClassTree* const trees[2] = {new ClassTree("LeftGrid%1Group", "%1"),
                                 new ClassTree("RightGrid%1Group", "%1")};

  private:
    // The level of what may leave this side now.
    std::optional<Level> movable(int side) const
    {
        const ClassPath from = trees[side]->path(), to = trees[1 - side]->path();
        for (const Level level : {Middle, Small})
            if (trees[side]->grid(level).isAncestorOf(focusWidget()) && !from[level].isEmpty() &&
                !to[level - 1].isEmpty() && to[level - 1] != from[level - 1])
                return level;
        return {};
    }

    void offer()
    {
        for (const int side : {0, 1})
            arrows_[side]->setVisible(movable(side).has_value());
    }

    void moveFrom(int side)
    {
        const auto level = movable(side);
        if (!level) return;
        ClassTree &source = *trees[side], &target = *trees[1 - side];
        ClassPath from = source.path(), to = target.path();
        const auto write = [&] {
            query("call move_goods_class(:owner, :level, :code, :parent, :target)",
                  source.values(*level) + db::Params{{"target", to[*level - 1]}});
        };
        if (!writeFor(source.owner(), workFailed, write)) return;
        const grid::Model& left = source.grid(*level).model();
        const int next = source.grid(*level).currentLine() + 1;
        to[*level] = std::exchange(from[*level], left.isData(next) ? left.row(next).text("code") : QString());
        source.reload(from);
        target.reload(to);
    }

    QPushButton* arrows_[2];
    QMetaObject::Connection focusChanges_;
};

} // namespace

ClassPath ShowClassMove(QWidget* parent, const QString& owner, const ClassPath& at)
{
    TfmGoodsRegisterMove dialog(parent, owner, at);
    dialog.exec();
    return dialog.trees[0]->path();
}

} // namespace pos::goods
