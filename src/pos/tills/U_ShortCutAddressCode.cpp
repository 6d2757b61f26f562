// Short delivery addresses: groups, their neighbourhoods, and the areas of these.
#include "pos/tills/codes.h"
#include "pos/tills/screens.h"

#include "common/dm.h"
#include "platform/ui/message.h"

#include <QBoxLayout>
#include <QLineEdit>

namespace pos::tills {

namespace {

enum { AreaGroups, Neighbourhoods, Areas };

CodeLevel levelOf(int list)
{
    const auto level = [](const Stored& stored, const char* name, const QString& word,
                          const QString& codeLabel, const QString& nameLabel) {
        return CodeLevel{stored,
                         name,
                         codeLabel,
                         nameLabel,
                         word + "명칭을 확인해주십시오.",
                         "자료가 중복되었습니다.",
                         {"등록이 성공하였습니다.", "등록이 실패하였습니다.", "수정이 성공하였습니다.",
                          "수정이 실패하였습니다."}};
    };
    if (list == AreaGroups)
        return level(tillRows("cm_addr1", "addr1_cd"), "addr1_nm", "그룹", "그룹코드", "그룹명칭");
    if (list == Neighbourhoods)
        return level(tillRows("cm_addr2", "addr2_cd", {"addr1_cd"}), "addr2_nm", "동", "동  코  드",
                     "동  명  칭");
    return level(tillRows("cm_addr3", "addr3_cd", {"addr1_cd", "addr2_cd"}), "addr3_nm", "지역", "지역코드",
                 "지역명칭");
}

Choices groups(const Form& form)
{
    return form.choicesOf(
        "select addr1_cd, addr1_nm from cm_addr1 where store_idx = :owner order by addr1_nm");
}

Choices neighbourhoods(const Form& form)
{
    return form.choicesOf("select addr2_cd, addr2_nm from cm_addr2 where store_idx = :owner and addr1_cd = "
                          ":addr1_cd order by addr2_nm");
}

void editLevels(ReportScreen& screen, int focused, bool isNew)
{
    const QString group = currentText(screen, AreaGroups, "addr1_cd");
    const QString neighbourhood = currentText(screen, Neighbourhoods, "addr2_cd");
    const ValueSource given =
        valuesOf({{"owner", screen.valueOf("owner")}, {"addr1_cd", group}, {"addr2_cd", neighbourhood}});
    Form* forms[3] = {};
    const auto chooseGroup = [&](Form& form) {
        form.setValue("addr2_nm", {});
        forms[Areas]->setChoices("addr2_cd", neighbourhoods(*forms[Areas]));
        forms[Areas]->setValue("addr3_nm", {});
    };
    const auto ofArea = [&](const QByteArray& name) -> std::optional<db::Value> {
        return name == "addr1_cd" ? db::Value(forms[Neighbourhoods]->value(name)) : given(name);
    };

    LevelsDialog dialog("TfmShortCutAddrDetail", "단축주소등록", isNew, &screen);
    forms[AreaGroups] = &dialog.add("그룹", levelOf(AreaGroups), given, group);
    forms[Neighbourhoods] = &dialog.add(
        "동", levelOf(Neighbourhoods), given, neighbourhood,
        LevelsDialog::Above{
            Field("addr1_cd", "ComboGroup", "그        룹").offering(groups).onChange(chooseGroup),
            "그룹이 존재하지 않습니다.",
            "select from cm_addr1 where store_idx = :owner and addr1_cd = :addr1_cd"});
    forms[Areas] = &dialog.add(
        "지역", levelOf(Areas), ofArea, currentText(screen, Areas, "addr3_cd"),
        LevelsDialog::Above{
            Field("addr2_cd", "ComboDong", "동  그  룹").offering(neighbourhoods).onChange([](Form& form) {
                form.setValue("addr3_nm", {});
            }),
            "동이 존재하지 않습니다.",
            "select from cm_addr2 where store_idx = :owner and addr1_cd = :addr1_cd and addr2_cd = "
            ":addr2_cd"});
    QStringList saved; // the row written last, after those above it
    dialog.written = [&](Form& form) {
        saved = {forms[Neighbourhoods]->value("addr1_cd"), forms[Areas]->value("addr2_cd")};
        saved = saved.first(std::ranges::find(forms, &form) - forms) << form.code();
        forms[Neighbourhoods]->offerAgain("addr1_cd");
        forms[Areas]->offerAgain("addr2_cd");
    };
    forms[focused]->focus(levelOf(focused).name);
    if (dialog.exec() != QDialog::Accepted) return;
    screen.refresh(AreaGroups);
    for (int list = 0; list < saved.size(); ++list)
        screen.grid(list).goTo({{levelOf(list).stored.code, saved[list]}});
}

void edit(ReportScreen& screen, bool isNew)
{
    const int list = focusedList(screen);
    if (list < 0 || !IsServerConnected()) return;
    if (!isNew && !screen.rowWanted(list, "수정할 자료가 없습니다.")) return;
    if (list != AreaGroups &&
        !screen.rowWanted(list - 1, list == Areas ? "동이 존재하지 않습니다." : "그룹이 존재하지 않습니다."))
        return;
    if (screen.grid(list).model().rows().columns() == 0) return ShowMsg("등록할 수 없습니다.");
    try {
        editLevels(screen, list, isNew);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

void removeFocused(ReportScreen& screen)
{
    if (const int list = focusedList(screen); list >= 0) screen.remove(list);
}

// The name of the current row stands below the list.
MakePane nameBox(const char* field)
{
    return [field](grid::Grid& grid) {
        auto* box = new QLineEdit;
        box->setObjectName(QByteArray("Shown_") + field);
        box->setReadOnly(true);
        box->setFocusPolicy(Qt::NoFocus);
        box->setFixedHeight(box->sizeHint().height());
        pane::follow(grid, box, [=](const std::optional<db::Row>& row) {
            box->setText(row ? row->text(field) : QString());
        });
        return box;
    };
}

List level(int list, const char* name, const QString& caption, const char* statement, const char* removal)
{
    const CodeLevel level = levelOf(list);
    const auto isLeaf = [list](ReportScreen& screen, const db::Row&) {
        if (list == Areas || screen.grid(list + 1).lineCount() == 0) return true;
        ShowMsg("삭제할 수가 없습니다.");
        return false;
    };
    return {.name = name,
            .filled = list == AreaGroups ? List::BySearch : List::ByRow,
            .columns = {grid::Column(level.name, caption).width(200),
                        useColumn("사용여부", list == AreaGroups ? "미지정" : "에러")},
            .statement = statement,
            .key = level.stored.parents + QByteArrayList{level.stored.code},
            .pane = nameBox(level.name),
            .stacked = true,
            .remove = Removal{.statement = removal,
                              .done = "삭제가 성공하였습니다.",
                              .failed = "삭제가 실패하였습니다.",
                              .nothing = "삭제할 자료가 없습니다.",
                              .check = isLeaf},
            .actions = useButtons(
                [=](ReportScreen& screen, const QString& use) { switchUse(screen, list, level.stored, use); },
                list)};
}

} // namespace

void ShowShortCutAddressCodeForm()
{
    showReport({
        .name = "TfmShortCutAddressCode",
        .title = "단축주소코드",
        .filters = {filter::owner()},
        .lists =
            {level(AreaGroups, "GridAddr1", "명칭",
                   "select * from cm_addr1 where store_idx = :owner order by addr1_nm", R"(
                      delete from cm_addr1 where store_idx = :owner and addr1_cd = :addr1_cd
                      and not exists (select from cm_addr2 where store_idx = :owner and addr1_cd = :addr1_cd))"),
             level(
                 Neighbourhoods, "GridAddr2", "동구분",
                 "select * from cm_addr2 where store_idx = :owner and addr1_cd = :addr1_cd order by addr2_nm",
                 R"(
                      delete from cm_addr2 where store_idx = :owner and addr1_cd = :addr1_cd and addr2_cd = :addr2_cd
                      and not exists (select from cm_addr3 where store_idx = :owner and addr1_cd = :addr1_cd and addr2_cd = :addr2_cd))"),
             level(Areas, "GridAddr3", "지역구분", R"(
                      select * from cm_addr3 where store_idx = :owner and addr1_cd = :addr1_cd and addr2_cd = :addr2_cd
                      order by addr3_nm)",
                   R"(
                      delete from cm_addr3
                      where store_idx = :owner and addr1_cd = :addr1_cd and addr2_cd = :addr2_cd and addr3_cd = :addr3_cd)")},
        .tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::New, gated([](ReportScreen& screen) { edit(screen, true); })},
                     {Tool::Save, gated([](ReportScreen& screen) { edit(screen, false); })},
                     {Tool::Delete, gated(removeFocused)}},
        .fillsAtOnce = true,
        .searchedBy = {"owner"},
        .buttonsTakeFocus = false,
        .onOpen = [](ReportScreen& screen) { screen.grid(AreaGroups).setFocus(); },
    });
}

} // namespace pos::tills
