#pragma once
#include "pos/goods/words.h"

namespace pos::goods {

// Levels count from 0 here, and from 1 in the database.
enum Level { Large, Middle, Small };
inline constexpr Level levels[] = {Large, Middle, Small};
inline const QStringList levelNames{"대분류", "중분류", "소분류"}, levelObjects{"Large", "Middle", "Small"};

// A code for each level, empty where there is no class.
using ClassPath = std::array<QString, 3>;

// For statements about the class of a path at one level: the names `:classes`, `:code_column`, `:name_column`
// and `:parent_column`, the values `:owner`, `:level`, `:code` and `:parent`, and `:class_1` to `:class_3`.
db::Params classValues(const QString& owner, const ClassPath& path, Level level = Large);
// Below the class that the path has one level up; returns the new code.
QString insertClass(const QString& owner, const ClassPath& path, Level level, const QString& name);
// The class that the path has at this level is still there, and below the same parent.
bool hasClass(const QString& owner, const ClassPath& path, Level level);

// The three lists of an owner's classes, each showing what lies below the current row of the one before.
class ClassTree : public QWidget {
  public:
    // The names of the grids and the titles have the level in place of %1.
    ClassTree(const QString& gridName, const QString& title, bool showsCodes = false);

    void load(const QString& owner, const ClassPath& at = {});
    void reload(const ClassPath& at) { load(owner_, at); }
    const QString& owner() const { return owner_; }
    ClassPath path() const;
    db::Params values(Level level) const { return classValues(owner_, path(), level); }
    LiveGrid& grid(Level level) const { return *grids_[level]; }
    QString name(Level level) const;
    void addBelow(Level level, QWidget* widget); // the list, in its frame

    void remove(Level level); // the current class, after a question

    // From this level down the current rows are others, or were read anew.
    std::function<void(Level)> onMoved;

  private:
    void fillFrom(int level, const ClassPath& at);

    QString owner_;
    std::array<LiveGrid*, 3> grids_;
    std::array<QWidget*, 3> frames_;
    bool isFilling_ = false;
};

// -- Dialogs about classes. They return where the user has left the tree.

ClassPath ShowClassDialog(QWidget* parent, const QString& owner, const ClassPath& at, Level level,
                          bool isNew);
ClassPath ShowClassMove(QWidget* parent, const QString& owner, const ClassPath& at);

} // namespace pos::goods
