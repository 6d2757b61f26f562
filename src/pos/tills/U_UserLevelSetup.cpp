// Which menus and functions of the tills each grade of users may use, and has to confirm.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/lookups.h"
#include "common/rights.h"
#include "components/controls/RkSetLevel.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"

#include <QVBoxLayout>

namespace pos::tills {

namespace {

class TfmUserLevelSetup : public ui::Dialog {
  public:
    TfmUserLevelSetup(QWidget* parent, const QString& store) : Dialog(parent), store_(store)
    {
        setObjectName("TfmUserLevelSetup");
        setWindowTitle("권한설정");
        auto *grades = new QHBoxLayout, *menus = new QHBoxLayout;
        for (int grade = 1; grade <= 6; ++grade) {
            auto* button = ui::makeButton(QByteArray("BtnLevel") + QByteArray::number(grade),
                                          QString("%1등급").arg(grade), [this, grade] { showGrade(grade); });
            button->setCheckable(true);
            button->setAutoExclusive(true);
            button->setChecked(grade == grade_);
            grades->addWidget(button);
        }
        menus->addWidget(column("관리메뉴", 1, 21));
        menus->addWidget(column("영업메뉴", 101, 116));
        menus->addWidget(column("기능버튼", 201, 209));
        auto* buttons = new QHBoxLayout;
        buttons->addStretch();
        buttons->addWidget(ui::makeButton("BtnSave", "저장", [this] { save(); }));
        buttons->addWidget(ui::makeButton("BtnClose", "닫기", [this] { close(); }));
        auto* rows = new QVBoxLayout(this);
        for (QLayout* row : {grades, menus, buttons})
            rows->addLayout(row);
        load();
    }
    void reject() override { done(hasSaved_ ? Accepted : Rejected); }

  private:
    bool hasChanges() const override { return std::ranges::any_of(setters_, &TRkSetLevel::DataChangeCheck); }

    // What was ticked for the grade before is given up only after a question.
    void showGrade(int grade)
    {
        if (grade == grade_) return;
        if (!hasChanges() || mayReplaceWork()) {
            grade_ = grade;
            load();
        }
        findChild<QAbstractButton*>("BtnLevel" + QString::number(grade_))->setChecked(true);
    }

    QWidget* column(const QString& title, int first, int last)
    {
        auto* box = new QGroupBox(title);
        box->setMinimumWidth(200);
        auto* rows = new QVBoxLayout(box);
        rows->setSpacing(0);
        for (int code = first; code <= last; ++code) {
            auto* setter = setters_.emplaceBack(new TRkSetLevel);
            setter->ML1_CD = QString::number(code).rightJustified(3, '0');
            setter->setObjectName("Level" + setter->ML1_CD);
            rows->addWidget(setter);
        }
        rows->addStretch();
        return box;
    }

    db::Params columns() const
    {
        return {{"store", store_},
                {"auth", db::Name(QString("level%1_auth").arg(grade_))},
                {"secu", db::Name(QString("level%1_secu").arg(grade_))}};
    }

    void load()
    {
        const db::Rows rows = readRowsToShow(
            "select ml1_cd, ml1_nm, :auth as auth, :secu as secu from ml_1 where store_idx = :store",
            columns());
        for (TRkSetLevel* setter : setters_) {
            const db::Rows own = rows.where("ml1_cd", setter->ML1_CD);
            const auto text = [&](const char* field) {
                return own.isEmpty() ? QString() : own.first().text(field);
            };
            setter->setEnabled(!own.isEmpty());
            setter->SetTitleName(text("ml1_nm"));
            setter->SetLevelAuth(text("auth").toInt() != 0);
            setter->SetLevelSecu(text("secu").toInt() != 0);
            setter->DataChangeCheck = false;
        }
    }

    void save()
    {
        const auto write = [this] {
            for (const TRkSetLevel* setter : setters_)
                if (setter->DataChangeCheck)
                    changeRow("update ml_1 set :auth = :may, :secu = :asks, send_yn = 'N' where store_idx = "
                              ":store and ml1_cd = :code",
                              columns() + db::Params{{"may", int(setter->LevelAuth())},
                                                     {"asks", int(setter->LevelSecu())},
                                                     {"code", setter->ML1_CD}});
        };
        if (!CheckErpMasterControl() || std::ranges::none_of(setters_, &TRkSetLevel::DataChangeCheck) ||
            !writeFor(store_, "저장에 실패하였습니다.", write))
            return;
        hasSaved_ = true;
        load();
        ShowMsg("저장에 성공하였습니다.");
    }

    const QString store_;
    QList<TRkSetLevel*> setters_;
    int grade_ = 1;
    bool hasSaved_ = false;
};

} // namespace

bool ShowUserLevelSetup(QWidget* parent, const QString& store)
{
    return TfmUserLevelSetup(parent, store).exec() == QDialog::Accepted;
}

} // namespace pos::tills
