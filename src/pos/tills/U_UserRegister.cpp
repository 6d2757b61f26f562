// The people who log in at the tills of a store. Nobody is deleted: who leaves is no longer employed.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/login.h"

namespace pos::tills {

static QString editUser(ReportScreen& screen, const std::optional<db::Row>& row)
{
    const QString saved =
        ShowUserRegisterDetail(screen.valueOf("owner"), row ? row->text("emp_no") : QString());
    if (!row && !saved.isEmpty()) {
        static_cast<ChoiceFilter*>(screen.filters().find("use"))->choose("Y");
        screen.search();
    }
    return saved;
}

void ShowUserRegisterForm()
{
    if (!IsStoreLogin()) return;
    showReport({
        .name = "TfmUserRegister",
        .title = "사용자 관리",
        .filters = {filter::owner(),
                    filter::choice("use", "OptionUse", "재직여부", {{"Y", "재직"}, {"N", "비재직"}}),
                    filter::textOnce("name", "OptionName", "이름"),
                    filter::textOnce("login", "OptionId", "아이디")},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {grid::Column("use_yn", "재직", grid::Centre).width(50),
                               grid::Column("emp_nm", "사용자").width(160),
                               {"id", "아이디"},
                               {"eia_amt", "시급", grid::Money},
                               {"grade", "권한", grid::Centre},
                               {"mobile", "연락처", grid::Centre.wide(130)}},
                   .statement = R"(
                       select emp_no, use_yn, emp_nm, id, eia_amt, concat(cp_no1, '-', cp_no2, '-', cp_no3) as mobile,
                              case when au_grade ~ '^0[1-6]$' then right(au_grade, 1) || '등급' else '미지정' end as grade
                       from ei_employee
                       where store_idx = :owner and upper(use_yn) = :use and has_text(emp_nm, :name) and has_text(id, :login)
                       order by emp_nm)",
                   .key = {"emp_no"},
                   .edit = editUser}},
        .actions = {{.name = "BtnLevel",
                     .caption = "권한설정",
                     .run =
                         [](ReportScreen& screen) { ShowUserLevelSetup(&screen, screen.valueOf("owner")); },
                     .shown = [](ReportScreen&) { return false; }}},
        .tools = Tool::New | Tool::Refresh | Tool::Save,
        .fillsAtOnce = true,
        .searchedBy = {"owner", "use"},
    });
}

} // namespace pos::tills
