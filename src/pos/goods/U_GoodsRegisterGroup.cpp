// Classes are added or renamed, put in order and deleted.
#include "pos/goods/class_tree.h"

namespace pos::goods {
namespace {

class TfmGoodsRegisterGroup : public ui::Dialog {
  public:
    TfmGoodsRegisterGroup(QWidget* parent, bool isNew) : Dialog(parent), isNew_(isNew)
    {
        QVBoxLayout* rows = beginDialog(*this, "TfmGoodsRegisterGroup", "분류코드", {960, 560});
        rows->addWidget(tree, 1);
        const auto move = [this] { tree->reload(ShowClassMove(this, tree->owner(), tree->path())); };
        rows->addWidget(inRow({ui::makeButton("BtnGroupMove", "이동", move), nullptr,
                               ui::makeButton("BtnGoodsRegisterClose", "닫기", [this] { close(); })}));
        for (const Level level : levels)
            addEntry(level);
        tree->onMoved = [this](Level first) {
            for (const Level level : levels)
                if (level >= first) showEntry(level);
        };
    }

    ClassTree* const tree = new ClassTree("Grid%1Group", "%1 코드");
    std::array<Form*, 3> forms;

  private:
    void addEntry(Level level)
    {
        const QByteArray group = levelObjects[level].toUtf8() + "Group";
        const QList<Field> fields =
            QList{Field("name", "Edit" + group, "명칭", 40)} +
            ForeignNames::fields("Edit%1AltLangProdL" + QString::number(level + 1) + "Nm", 30);
        forms[level] = new Form(fields, {required("name", levelNames[level] + " 명칭을 입력해 주십시오.")});
        limitToBytes(*forms[level], fields);
        tree->addBelow(level, forms[level]);
        tree->addBelow(
            level,
            inRow(
                {ui::makeButton(("Btn" + group + "Save").constData(), "저장",
                                [=, this] { isNew_ ? insert(level) : rename(level); }),
                 ui::makeButton(("Btn" + group + "Delete").constData(), "삭제",
                                [=, this] { tree->remove(level); }),
                 ui::makeButton(("Btn" + group + "Up").constData(), "▲", [=, this] { shift(level, 1); }),
                 ui::makeButton(("Btn" + group + "Down").constData(), "▼", [=, this] { shift(level, 2); })}));
    }

    ForeignNames foreignNames(Level level, const ClassPath& path) const
    {
        db::Params key{{"store_idx", tree->owner()}};
        for (int i = std::max(0, level - 1); i <= level; ++i)
            key += {"prod_l" + QByteArray::number(i + 1) + "_cd", path[size_t(i)]};
        return {QString("pi_%1_alt_lang").arg(level + 1), key};
    }

    // What is being typed outlasts a new reading of the tree, unless another class stands there now.
    void showEntry(Level level)
    {
        Form& form = *forms[level];
        ClassPath at = isNew_ ? ClassPath() : tree->path();
        std::fill(at.begin() + level + 1, at.end(), QString());
        if (std::exchange(shown_[level], at) == at && form.hasChanges()) return;
        if (isNew_) return form.startNew();
        form.load(db::Rows::of({"name"}, {{tree->name(level)}}).first());
        form.setEnabled(tree->grid(level).lineCount() > 0);
        foreignNames(level, at).show(form);
        form.countAsRead();
    }

    bool isTaken(Level level, const QString& name) const
    {
        return !query(R"(
            select from :classes
            where store_idx = :owner and :parent_column = :parent and upper(:name_column) = upper(:name)
              and (:is_new or :code_column <> :code) and (upper(virtual) = 'N' or :level = 2 and not :is_new))",
                      tree->values(level) + db::Params{{"name", name}, {"is_new", isNew_}})
                    .isEmpty();
    }

    void insert(Level level)
    {
        Form& form = *forms[level];
        ClassPath at = tree->path();
        if (!form.check()) return;
        if (level != Large && at[level - 1].isEmpty())
            return ShowMsg(level == Middle ? "대분류이 존재하지 않습니다." : "중분류가 존재하지 않습니다.");
        const QString name = form.value("name"), said = " [" + name + "] ";
        const auto write = [&] {
            if (isTaken(level, name))
                throw Refusal(QStringList{"대분류", "중불류", "소불류"}[level] + said +
                              "자료가 중복되었습니다");
            at[level] = insertClass(tree->owner(), at, level, name);
            foreignNames(level, at).save(form);
        };
        if (!writeFor(tree->owner(), levelNames[level] + said + "신규 등록이 실패하였습니다.", write)) return;
        form.startNew();
        tree->reload(at);
        ShowMsg(levelNames[level] + said + "신규 등록되었습니다");
        form.focus("name");
    }

    void rename(Level level)
    {
        Form& form = *forms[level];
        if (tree->grid(level).lineCount() == 0 || !form.check()) return;
        const QString name = form.value("name"), said = "[" + name + "] ";
        const auto write = [&] {
            if (isTaken(level, name)) throw Refusal(said + "자료가 중복되었습니다");
            changeRow(R"(
                update :classes set :name_column = :name, send_yn = 'N'
                where store_idx = :owner and :parent_column = :parent and :code_column = :code
                  and upper(:name_column) is not distinct from upper(:old))",
                      tree->values(level) + db::Params{{"name", name}, {"old", tree->name(level)}});
            foreignNames(level, tree->path()).save(form);
        };
        if (!writeFor(tree->owner(), said + "수정이 실패하였습니다.", write)) return;
        form.countAsRead();
        tree->reload(tree->path());
        ShowMsg(said + "수정되었습니다");
    }

    void shift(Level level, int arrow)
    {
        const auto write = [&] {
            query("call prod_seq_change(:owner, :level, :arrow, :class_1, :class_2, :class_3)",
                  tree->values(level) + db::Params{{"arrow", arrow}});
        };
        if (tree->grid(level).lineCount() > 1 && writeFor(tree->owner(), workFailed, write))
            tree->reload(tree->path());
    }

    const bool isNew_;
    std::array<ClassPath, 3> shown_; // by the forms
};

} // namespace

ClassPath ShowClassDialog(QWidget* parent, const QString& owner, const ClassPath& at, Level level, bool isNew)
{
    TfmGoodsRegisterGroup dialog(parent, isNew);
    dialog.tree->load(owner, at);
    dialog.forms[level]->focus("name");
    dialog.exec();
    return dialog.tree->path();
}

} // namespace pos::goods
