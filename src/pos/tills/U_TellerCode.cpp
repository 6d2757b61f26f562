// What cash is put into the drawer and taken out of it for: categories and their items.
#include "pos/tills/codes.h"
#include "pos/tills/screens.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/message.h"

namespace pos::tills {

namespace {

// The lists stand in this order, so that a list's kind is `list % 2` and its items are `list + 2`.
enum { CashIn, CashOut, ItemsOfCashIn, ItemsOfCashOut };

QString kindOf(int list)
{
    return list % 2 == CashIn ? "1" : "2";
}

CodeLevel levelOf(bool isItem)
{
    const QString name = isItem ? "[%det_nm%]" : "[%acct_nm%]";
    CodeLevel level{.stored = isItem ? tillRows("ac_detail", "det_cd", {"acct_gb", "acct_cd"})
                                     : tillRows("ac_master", "acct_cd", {"acct_gb"}),
                    .name = isItem ? "det_nm" : "acct_nm",
                    .codeLabel = isItem ? "계정코드" : "분류코드",
                    .nameLabel = "명칭",
                    .empty = "명칭을 입력해 주십시오.",
                    .taken = name + " 은(는) 자료가 중복되었습니다.\r확인해주십시오.",
                    .texts = {name + "가 신규 등록되었습니다.", "신규 등록이 실패하였습니다.",
                              name + (isItem ? "가 수정되었습니다." : " 수정되었습니다."),
                              "수정이 실패하였습니다."}};
    level.stored.stamps += stamp::value("use_yn", "Y").whenNew();
    return level;
}

// A category or an item as the user names it; `where` has its owner, kind and category.
struct Named {
    bool isItem;
    db::Params where;
    QString name;
    QString code = {}; // of a row that is shown: the tills may have given two the same name
};

// None once another name was typed, which may be that of another row.
QString shownCode(const Form& form, const char* name)
{
    return form.hasChanged(name) ? QString() : form.code();
}

// Its code, or a `Refusal` that says why it can't be deleted.
QString codeToRemove(const Named& named)
{
    const char* statement = named.isItem ? R"(
        select det_cd as code, acct_gb = '1' and det_cd = '001' as is_float,
               exists (select from ac_info i where (i.store_idx, i.acct_gb, i.acct_cd, i.det_cd)
                                                   = (d.store_idx, d.acct_gb, d.acct_cd, d.det_cd)) as is_used
        from ac_detail d
        where store_idx = :owner and acct_gb = :acct_gb and acct_cd = :acct_cd
          and coalesce(det_cd = :code, upper(det_nm) = upper(:name)))"
                                         : R"(
        select acct_cd as code, false as is_float,
               exists (select from ac_detail d
                       where (d.store_idx, d.acct_gb, d.acct_cd) = (m.store_idx, m.acct_gb, m.acct_cd)) as is_used
        from ac_master m
        where store_idx = :owner and acct_gb = :acct_gb and coalesce(acct_cd = :code, upper(acct_nm) = upper(:name)))";
    const db::Rows rows = readRows(
        statement,
        collectValues(statement,
                      {valuesOf(named.where + db::Params{{"name", named.name}, {"code", named.code}})}));
    if (rows.isEmpty())
        throw Refusal('[' + named.name + "] 은(는) 자료가 존재하지 않습니다.\r확인해주십시오.");
    if (rows.first().flag("is_float")) throw Refusal("준비금은 삭제할 수 없습니다.");
    if (rows.first().flag("is_used"))
        throw Refusal(named.isItem ? "입출금 정보에 자료가 존재하여 삭제할 수 없습니다."
                                   : "계정에 자료가 존재하여 삭제할 수 없습니다.");
    return rows.first().text("code");
}

bool removeNamed(const QString& owner, Named named, const QString& question = " 삭제하시겠습니까?")
{
    const QString failed = "삭제가 실패하였습니다.";
    const CodeLevel level = levelOf(named.isItem);
    named.where += {"owner", owner};
    const auto check = [&] {
        if (named.name.isEmpty() && named.code.isEmpty()) throw Refusal(level.empty);
        codeToRemove(named);
    };
    if (!writeFor(owner, failed, check) || !agrees("경고 : " + named.name + question) ||
        !writeFor(owner, failed, [&] { StoredRows(level.stored, named.where).remove(codeToRemove(named)); }))
        return false;
    ShowMsg('[' + named.name + "]가 삭제되었습니다.");
    return true;
}

Choices categories(const Form& form)
{
    return form.choicesOf("select acct_cd, acct_nm from ac_master where store_idx = :owner and acct_gb = "
                          ":acct_gb order by acct_nm");
}

bool OpenTellerCodeDialog(ReportScreen& screen, int list, bool isNew)
{
    const QString owner = screen.valueOf("owner"), kind = kindOf(list);
    const QString categoryCode = isNew ? QString() : currentText(screen, list % 2, "acct_cd");
    const ValueSource given = valuesOf({{"owner", owner}, {"acct_gb", kind}, {"acct_cd", categoryCode}});
    LevelsDialog dialog("TfmTellerCodePopup",
                        QString(kind == "1" ? "입금코드 " : "출금코드 ") + (isNew ? " 등록" : " 수정"), isNew,
                        &screen);

    Form& category = dialog.add("그룹", levelOf(false), given, categoryCode);
    dialog.addButton("BtnDelete1", "삭제", [&] {
        return removeNamed(
            owner, {false, {{"acct_gb", kind}}, category.value("acct_nm"), shownCode(category, "acct_nm")},
            "을(를) 삭제하시겠습니까?");
    });
    Form& item = dialog.add(
        "계정", levelOf(true), given, currentText(screen, list % 2 + 2, "det_cd"),
        LevelsDialog::Above{
            Field("acct_cd", "ComboCategory", "분류코드").offering(categories),
            "분류코드에서 항목을 선택해 주십시오.",
            "select from ac_master where store_idx = :owner and acct_gb = :acct_gb and acct_cd = :acct_cd"});
    dialog.addButton("BtnDelete2", "삭제", [&] {
        return removeNamed(owner, {true,
                                   {{"acct_gb", kind}, {"acct_cd", item.value("acct_cd")}},
                                   item.value("det_nm"),
                                   shownCode(item, "det_nm")});
    });
    if (isNew) item.setValue("acct_cd", {});
    QString savedCategory, savedItem;
    dialog.written = [&](Form& form) {
        savedCategory = &form == &item ? item.value("acct_cd") : form.code();
        savedItem = item.code();
        if (!item.offerAgain("acct_cd")) item.setValue("acct_cd", {});
    };
    list >= ItemsOfCashIn && !item.isNew() ? item.focus("det_nm") : category.focus("acct_nm");
    if (dialog.exec() != QDialog::Accepted) return false;
    screen.refresh(list % 2);
    screen.grid(list % 2).goTo({{"acct_cd", savedCategory}});
    screen.grid(list % 2 + 2).goTo({{"det_cd", savedItem}});
    if (isNew) screen.grid(savedItem.isEmpty() ? list % 2 : list % 2 + 2).setFocus(); // the buttons mean it
    return true;
}

int listMeant(ReportScreen& screen)
{
    return std::max<int>(focusedList(screen), CashIn);
}

void edit(ReportScreen& screen, int list, bool isNew)
{
    if ((!isNew && !screen.rowWanted(list % 2)) || !IsServerConnected()) return;
    try {
        OpenTellerCodeDialog(screen, list, isNew);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

void removeCurrent(ReportScreen& screen)
{
    const int list = listMeant(screen);
    const bool isItem = list >= ItemsOfCashIn;
    const auto row = screen.rowWanted(list);
    if (!row ||
        !removeNamed(screen.valueOf("owner"), {isItem,
                                               {{"acct_gb", kindOf(list)}, {"acct_cd", row->text("acct_cd")}},
                                               row->text(levelOf(isItem).name),
                                               row->text(levelOf(isItem).stored.code)}))
        return;
    screen.refresh(list);
    screen.grid(list).goOn();
}

void switchCurrent(ReportScreen& screen, const QString& use)
{
    const int list = listMeant(screen);
    switchUse(screen, list, levelOf(list >= ItemsOfCashIn).stored, use);
}

List categoryList(const char* name, const QString& title, const char* statement)
{
    return {.name = name,
            .title = title,
            .columns = {{"acct_cd", "분류코드", grid::Centre},
                        grid::Column("acct_nm", "분류명칭").width(240),
                        useColumn("사용여부", "에러")},
            .statement = statement,
            .key = {"acct_cd"}};
}

List itemList(const char* name, const char* of)
{
    return {.name = name,
            .filled = List::ByRow,
            .of = of,
            .columns = {{"det_cd", "계정코드", grid::Centre},
                        grid::Column("det_nm", "계정명칭").width(240),
                        useColumn("사용여부", "에러")},
            .statement = "select * from ac_detail where store_idx = :owner and acct_gb = :acct_gb and "
                         "acct_cd = :acct_cd order by det_cd",
            .key = {"det_cd"},
            .band = 1};
}

} // namespace

void ShowTellerCodeForm()
{
    const auto refresh = [](ReportScreen& screen) {
        screen.search();
        screen.grid(CashIn).setFocus();
    };
    showReport({
        .name = "TfmTellerCode",
        .title = "입출금코드관리",
        .filters = {filter::owner()},
        .lists = {categoryList(
                      "GridIn", "입금",
                      "select * from ac_master where store_idx = :owner and acct_gb = '1' order by acct_cd"),
                  categoryList(
                      "GridOut", "출금",
                      "select * from ac_master where store_idx = :owner and acct_gb = '2' order by acct_cd"),
                  itemList("GridInItems", "GridIn"), itemList("GridOutItems", "GridOut")},
        .actions = useButtons(switchCurrent) +
                   QList<Action>{{"BtnNewIn", "입금코드등록",
                                  gated([](ReportScreen& screen) { edit(screen, CashIn, true); })},
                                 {"BtnNewOut", "출금코드등록",
                                  gated([](ReportScreen& screen) { edit(screen, CashOut, true); })}},
        .tools = Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::Refresh, refresh},
                     {Tool::Save,
                      gated([](ReportScreen& screen) { edit(screen, listMeant(screen), false); })},
                     {Tool::Delete, gated(removeCurrent)}},
        .fillsAtOnce = true,
        .searchedBy = {"owner"},
        .buttonsTakeFocus = false,
    });
}

} // namespace pos::tills
