#include "common/choices.h"
#include "common/dm.h"
#include "master/company/partner.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace master::company;

static const Choices orderDays{{"1", "일"}, {"2", "월"}, {"3", "화"}, {"4", "수"},
                               {"5", "목"}, {"6", "금"}, {"7", "토"}};

// One column holds all days, also those that somebody else has changed meanwhile.
static Check orderDaysStay()
{
    Check check = noRowIn("purchase_order_day",
                          "데이터 수정에 실패하였습니다.\r이미 변경되었거나 삭제된 자료입니다.", R"(
            select from ecm_purchasecompany
            where franchise_idx = :franchise and purchase_code = :old_purchase_code
              and nullif(purchase_order_day, '') is distinct from :old_purchase_order_day)");
    check.fields = {"purchase_order_day"};
    return check;
}

static const RowEditor supplier{
    .stored = Stored{.table = "ecm_purchasecompany",
                     .code = "purchase_code",
                     .codes = {.by = CodeRule::Proposed, .ofGroup = true},
                     .stamps = {stamp::time("reg_dt").whenNew(), stamp::time("upd_dt")},
                     .mayWrite = groupCodesAbove(100)},
    .newButton = "BtnPurchaseNew",
    .saveButton = "BtnPurchaseSave",
    .fields = partnerFields(
        "purchase_", "매입처명", {Field("purchase_email", "E-MAIL", 30), Field("purchase_bigo", "비고", 100)},
        {
            Field("purchase_bank", "은행", 30),
            Field("purchase_bankno", "계좌번호", 30).beside(),
            Field("purchase_order_day", "발주일자", {Field::Ticks, orderDays}).coded("1", "0"),
            Field("purchase_direct_order", "직발주여부", inUseOrNot),
            Field("purchase_normal_order", "일반발주여부", inUseOrNot).beside(),
            Field("purchase_use_yn", "사용여부", inUseOrNot),
            Field("purchase_tax_type", "과세/비과세", Choices{{"0", "선택"}, {"1", "과세"}, {"2", "비과세"}})
                .beside(),
            Field("purchase_distribution_caltype", "물류정산여부", inUseOrNot),
            Field("purchase_store_caltype", "매장정산여부", inUseOrNot),
        }),
    .checks =
        {
            unique("purchase_name", "동일한 매입처명이 있습니다.", {.anyCase = true}),
            whenNew(required("purchase_pw", "패스워드를 입력하세요.")),
            required("purchase_name", "거래처명을 입력하세요."),
            whenNew(required("purchase_id", "ID를 입력해 주세요.")),
            whenNew(unique("purchase_id", "동일한 ID가 있습니다.",
                           "select from ecm_purchasecompany where upper(purchase_id) = :purchase_id")),
            orderDaysStay(),
        },
    .onShown =
        [](Form& form) { // without a text every day is an order day
            if (!form.code().isEmpty() && form.value("purchase_order_day").isEmpty())
                form.setValue("purchase_order_day", "1111111");
        },
    .onProposed =
        [](Form& form) {
            form.setValue("purchase_id", form.value("purchase_code"));
            form.setValue("purchase_pw", GetInstallationSetting("SUPPLIER_PASSWORD"));
        },
};

static grid::Columns columns()
{
    grid::Columns columns = columnsOf(supplier, 2);
    for (grid::Column& column : columns) {
        if (column.field == "purchase_order_day") column.field = "order_day_text";
        if (column.field == "purchase_tax_type") column.otherCode.clear();
    }
    return columns;
}

void ShowShopPurchaseForm()
{
    showReport({
        .name = "TfmShopPurchase",
        .title = "매입처 관리",
        .filters = {filter::text("name", "EdName", "매입처명"),
                    filter::choice("use", "OptionUseYn", "사용여부", Choices{{"", "전체"}} + inUseOrNot)},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "* 코드를 클릭하시면 해당 매입처 정보가 우측에 출력됩니다.",
            .columns = columns(),
            .statement = R"(
                select row_number() over (order by purchase_code) as rownum, :fields,
                       (select string_agg(day, '' order by n)
                        from unnest(array['일 ', '월 ', '화 ', '수 ', '목 ', '금 ', '토']) with ordinality d (day, n)
                        where substr(purchase_order_day, n::integer, 1) is distinct from '0') as order_day_text
                from ecm_purchasecompany
                where franchise_idx = :franchise and has_plain_text(purchase_name, :name)
                  and (purchase_use_yn = :use or :use is null)
                order by purchase_code)",
            .key = {"PURCHASE_CODE"},
            .excel = "매입처관리",
            .sheet = "매입처 관리",
            .editor = &supplier,
        }},
        .refusesStores = true,
    });
}
