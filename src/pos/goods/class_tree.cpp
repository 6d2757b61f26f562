#include "pos/goods/class_tree.h"

#include "common/lookups.h"

#include <QScopedValueRollback>

namespace pos::goods {

db::Params classValues(const QString& owner, const ClassPath& path, Level level)
{
    const auto column = [](int level, const char* what) {
        return db::Name(QString("prod_l%1_%2").arg(level + 1).arg(what));
    };
    return {{"classes", db::Name(QString("pi_%1").arg(level + 1))},
            {"code_column", column(level, "cd")},
            {"name_column", column(level, "nm")},
            {"parent_column", level == Large ? db::Name("store_idx") : column(level - 1, "cd")},
            {"owner", owner},
            {"level", level + 1},
            {"code", path[level]},
            {"parent", level == Large ? owner : path[level - 1]},
            {"class_1", path[Large]},
            {"class_2", path[Middle]},
            {"class_3", path[Small]}};
}

QString insertClass(const QString& owner, const ClassPath& path, Level level, const QString& name)
{
    const db::Params values = classValues(owner, path, level) + db::Params{{"name", name}};
    if (level == Large)
        return query("insert into pi_1 (store_idx, prod_l1_nm) values (:owner, :name) returning prod_l1_cd",
                     values)
            .text(0, 0);
    if (query("select from :classes where store_idx = :owner and :code_column = :code",
              classValues(owner, path, Level(level - 1)))
            .isEmpty())
        throw db::Error("the class above is gone");
    return query(
               R"(insert into :classes (store_idx, :parent_column, :name_column) values (:owner, :parent, :name)
                    returning :code_column)",
               values)
        .text(0, 0);
}

bool hasClass(const QString& owner, const ClassPath& path, Level level)
{
    return !query("select from :classes where store_idx = :owner and :parent_column = :parent and "
                  ":code_column = :code",
                  classValues(owner, path, level))
                .isEmpty();
}

ClassTree::ClassTree(const QString& gridName, const QString& title, bool showsCodes)
{
    auto* columns = new QHBoxLayout(this);
    columns->setContentsMargins({});
    columns->setSpacing(4);
    grid::Columns shown{grid::Column("NAME", "명칭").stretching(),
                        {"YN_TXT", "사용여부", grid::Centre.wide(64)}};
    if (showsCodes) shown.prepend({"CODE", "코드", grid::Centre.wide(56)});
    for (const Level level : levels) {
        LiveGrid* grid = grids_[level] = makeGrid(gridName.arg(levelObjects[level]), shown, {"code"});
        grid->setSortable(false);
        frames_[level] = framed(title.arg(levelNames[level]), {grid});
        columns->addWidget(frames_[level], 1);
        connect(grid, &grid::Grid::currentRowChanged, this, [this, level] {
            if (isFilling_) return;
            fillFrom(level + 1, {});
            if (onMoved) onMoved(level);
        });
    }
}

void ClassTree::addBelow(Level level, QWidget* widget)
{
    frames_[level]->layout()->addWidget(widget);
}

void ClassTree::load(const QString& owner, const ClassPath& at)
{
    owner_ = owner;
    fillFrom(Large, at);
    if (onMoved) onMoved(Large);
}

void ClassTree::fillFrom(int first, const ClassPath& at)
{
    const QScopedValueRollback filling(isFilling_, true);
    for (const Level level : levels) {
        if (level < first) continue;
        grid(level).clear();
        if (level == Large ? owner_.isEmpty() : path()[level - 1].isEmpty()) continue;
        pos::goods::load(grid(level), R"(
            select :code_column as code, :name_column as name, use_yn,
                   case upper(use_yn) when 'Y' then '사용' when 'N' then '중지' else '에러' end as yn_txt
            from :classes where store_idx = :owner and :parent_column = :parent and upper(virtual) = 'N' order by seq, 1)",
                         values(level));
        if (!grid(level).goTo({{"code", at[level]}})) grid(level).goTo(0);
    }
}

ClassPath ClassTree::path() const
{
    ClassPath path;
    for (const Level level : levels)
        if (const auto row = grid(level).currentRow()) path[level] = row->text("code");
    return path;
}

QString ClassTree::name(Level level) const
{
    const auto row = grid(level).currentRow();
    return row ? row->text("name") : QString();
}

void ClassTree::remove(Level level)
{
    ClassPath at = path();
    const QString code = at[level];
    if (code.isEmpty() || !IsServerConnected()) return;
    const auto refusal = [&] {
        return LookupFieldValue("select class_refusal(:owner, :level, :code)",
                                {{"owner", owner_}, {"level", level + 1}, {"code", code}});
    };
    if (const QString reason = refusal(); !reason.isEmpty()) return ShowMsg(reason);
    if (!agrees("경고 : " + code + " 삭제하시겠습니까?")) return;
    const auto erase = [&] {
        const db::Rows result =
            query("call pi_delete(:owner, :level, :class_1, :class_2, :class_3, null, null, null, null)",
                  values(level));
        if (result.first().integer("return_value") < 0) throw Refusal(refusal());
        if (result.first().integer("return_value") == 0) throw db::Error("the class is gone");
        at[level] = result.text(0, 1 + level);
    };
    if (!writeFor(owner_, "삭제가 실패하였습니다.", erase)) return;
    reload(at);
    if (at[level].isEmpty()) grid(level).goTo(grid(level).lineCount() - 1);
    grid(level).setFocus(); // one Enter too many must not mean the next class
    ShowMsg("[" + code + "]가 삭제되었습니다.");
}

} // namespace pos::goods
