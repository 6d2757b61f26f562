#include "stock/stores/barcode_import.h"

#include "platform/db/statement.h"
#include "platform/ui/message.h"

namespace stock::stores {

static void chooseMaterial(ImportPanel& panel, const db::Row& row, const Picker& picker)
{
    if (row.text("faults") != "중복실패") return;
    db::Params given;
    for (const QByteArray& name : db::parameterNames(picker.statement))
        given += {name, name == "barcode" ? row.text("barcode") : panel.valueOf(name)};
    std::optional<db::Row> chosen;
    do
        chosen = pickRow(picker, {}, given);
    while (chosen && !chosen->isYes("mat_in_use_yn") &&
           !agrees("사용하지 않는 자재입니다.\r그래도 선택하시겠습니까?"));
    if (!chosen) return;
    const QString code = chosen->text("mat_in_cd");
    if (!panel.rows().where("mat_in_cd", code).isEmpty())
        return ShowMsg("자재가 존재합니다. 중복 선택되었습니다.");
    panel.amend(row, "chosen", code);
}

Import byBarcodes(Import sheet, const Picker& sharedBarcodes)
{
    using Fields = QList<Import::Field>;
    sheet.fields = Fields{{"no", "번호", 12},
                          {.name = "barcode",
                           .caption = "바코드",
                           .width = 20,
                           .codes = "select mat_in_barcode from erp_material_input where store_idx = :owner"},
                          {"quantity", "수량"}} +
                   sheet.fields + Fields{{"chosen"}};
    sheet.firstRow = 3;
    sheet.accepts = [accepts = sheet.accepts](ImportPanel& panel, const office::Table& table) {
        return table.rows.size() > 2 ? accepts(panel, table) : refuse("엑셀IN 형식이 아닙니다.");
    };
    sheet.onRow = [&sharedBarcodes](ImportPanel& panel, const db::Row& row) {
        chooseMaterial(panel, row, sharedBarcodes);
    };
    sheet.result = {"%1_결과", "검색결과"};
    sheet.texts = {.note = "중복실패는 더블클릭하여 선택가능합니다.",
                   .found = "%1건의 오류가 발견되었습니다.",
                   .question = {},
                   .despiteFaults = "오류가 존재합니다. 그래도 저장하시겠습니까?",
                   .noneGood = "등록할 자재가 존재하지 않습니다."};
    sheet.stepsToFaults = true;
    return sheet;
}

} // namespace stock::stores
