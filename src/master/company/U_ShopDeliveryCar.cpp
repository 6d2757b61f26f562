#include "common/choices.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace master::company;

static const RowEditor car{
    .stored = Stored{.table = "ecm_baesongcar",
                     .code = "baesongcar_code",
                     .codes = {.by = CodeRule::Proposed, .last = 100, .ofGroup = true},
                     .stamps = {stamp::time("upd_dt").whenNew()},
                     .mayWrite = groupCodesAbove(100)},
    .newButton = "BtnNew",
    .saveButton = "BtnSave",
    .fields = {Field("baesongcar_code", "배송차량 CODE", 12).readOnly(),
               Field("baesongcar_name", "배송차량명", 120),
               Field("baesongcar_use_yn", "사용여부", inUseOrNot), Field("baesongcar_gisa", "배송기사", 120),
               Field("baesongcar_gisa_tel", "전화번호", 120)},
    .checks = {required("baesongcar_name", "배송차량명을 입력하세요."),
               whenNew(unique("baesongcar_name", "동일한 배송차량명이 있습니다."))},
    .codeTaken = "동일한 배송차량 CODE가 있습니다.",
    .texts = {"데이터 저장에 성공하였습니다.", "데이터 저장에 실패하였습니다.",
              "데이터 수정에 성공하였습니다."},
};

void ShowShopDeliveryCarForm()
{
    grid::Columns columns = columnsOf(car, 5);
    columns[1].caption = "배송차량CODE";
    showReport({
        .name = "TfmShopDeliveryCar",
        .title = "배송차량 관리",
        .filters = {filter::text("name", "EdName", "배송차량명")},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "* 배송차량CODE를 클릭하시면 해당 차량정보가 우측에 출력됩니다.",
            .columns = columns,
            .statement = R"(
                select row_number() over (order by baesongcar_code) as rownum, :fields
                from ecm_baesongcar where franchise_idx = :franchise and has_plain_text(baesongcar_name, :name)
                order by baesongcar_code)",
            .key = {"BAESONGCAR_CODE"},
            .excel = "배송차량 관리",
            .sheet = "배송차량 관리",
            .editor = &car,
        }},
        .refusesStores = true,
    });
}
