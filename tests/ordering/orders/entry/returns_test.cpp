#include "fixture.h"

#include "ordering/orders/paper/statement_page.h"
#include "support/sheet.h"

#include <QLabel>

using Returns = OrderEntry;

TEST_F(Returns, LikeDisposalsAreEnteredChangedAndPrinted)
{
    BaljuCenterOption.set(1);
    tenant().exec("update ecm_jaje_master set buy_price2 = 50 where jaje_name in ('무', '콜라 캔')");
    for (const EntryKind kind : {EntryKind::Return, EntryKind::Disposal}) {
        const KindTraits& traits = traitsOf(kind);
        const QString saved =
            open({.kind = kind, .isNew = true, .store = "I24010200001"}, [&](QWidget& dialog) {
                EXPECT_EQ(dialog.windowTitle(), "매장 " + traits.word + " 등록");
                QStringList labels;
                for (const auto* label : dialog.findChildren<QLabel*>())
                    labels += label->text();
                EXPECT_TRUE(labels.contains(traits.word + "사유")) << qPrintable(labels.join('|'));
                add(dialog, {"무", "누리된장", "콜라 캔", "깐마늘"});
                type(dialog, "깐마늘", "unit_qty", "0");
                test::click(dialog, "BtnOK");
            });
        const auto vouchers = [&] {
            return ask(R"(
                select string_agg(concat_ws(' ', center_code, store_idx, jeonpyo_state, jeonpyo_kind, chulgo_date = sysdate()::date,
                                            (money_sum, tax_sum, total_sum) = (money, tax, total), lines), ', ' order by center_code)
                from :headers join (select balju_idx, sum(money_sum) as money, sum(tax_sum) as tax, sum(total_sum) as total,
                                           string_agg(concat_ws(' ', '+', jaje_name, trim_scale(unit_qty), 'kg', trim_scale(jaje_qty),
                                                                'tax', tax_sw, 'bought at', buy_price1, buy_price2), ' '
                                                      order by jaje_name) as lines
                                    from :lines join test_material using (jaje_code) group by balju_idx) l using (balju_idx)
                where reg_date > sysdate() - interval '1 hour' and group_idx is not null)",
                       {{"headers", db::Name(traits.headers)}, {"lines", db::Name(traits.lines)}});
        };
        const QString entered = "001 I24010200001 Y A t t + 누리된장 1 kg 14 tax 0 bought at 38000 38000 + "
                                "무 1 kg 18 tax 1 bought at 12500 50, "
                                "002 I24010200001 Y A t t + 콜라 캔 1 kg 24 tax 2 bought at 13500 50";
        EXPECT_EQ(vouchers(), entered);
        open({.kind = kind, .voucher = saved}, [](QWidget& dialog) {
            type(dialog, "무", "unit_qty", "4");
            test::click(dialog, "BtnOK");
        });
        EXPECT_EQ(vouchers(), QString(entered).replace("무 1 kg 18", "무 4 kg 72"));
        StatementRows printed(static_cast<StatementKind>(kind), false);
        printed.BuildRowsFromList({saved});
        const printing::Document paper = drawStatements(printed);
        ASSERT_EQ(paper.pageCount(), 1);
        const QString text = test::drawn(paper, 0);
        EXPECT_EQ(text.section(" 명", 0, 0).remove(' '), traits.word);
        EXPECT_TRUE(text.contains(
            "|1|누리된장|1|통|14kg|46,000|46,000|4,600|50,600|2|무|4|박스|18kg|15,500|62,000|0|62,000|"
            "공급가액|108,000|부 가 세|4,600|합 계|112,600|"))
            << qPrintable(text);
    }
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(EntryOfOneChain, ReturnsHaveAReasonForEachLine)
{
    test::giveFranchiseKey("F17061500001");
    tenant().script(R"(
        insert into erp_store_banpum (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, balju_date, chulgo_date)
        values ('R1', 'R1', 'I24010200001', 'Y', '2024-06-03', '2024-06-03');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, minor_cd)
        values ('R11', 'R1', 'A', 'R', 1, 1, '01'), ('R12', 'R1', 'B', 'R', 1, 1, '02');
        update erp_store_balju_list_temp set balju_list_idx = 'R12')"); // another user has this line open
    const auto giveReason = [](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& reasons) {
            test::type(reasons, "EditMinorNM", "배송");
            test::click(reasons, "BtnOpen");
            EXPECT_EQ(test::column(reasons, "GridStoreBalju", "minor_nm"), QStringList("오배송"));
            test::click(reasons, "BtnOK");
        });
        const int last = test::gridOf(dialog).lineCount() - 1;
        test::doubleClick(dialog, "DBAdvGrid1", last, "minor_nm");
    };
    const auto reasonsOf = [](const QString& saved) {
        return ask("select string_agg(minor_cd, ' ' order by jaje_code) from erp_store_banpum_list "
                   "where balju_idx = :saved",
                   {{"saved", saved}});
    };
    open({.kind = EntryKind::Return, .voucher = "R1"}, [&](QWidget& dialog) {
        giveReason(dialog);
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "minor_nm"), QStringList({"파손", "오배송"}));
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(reasonsOf("R1"), "01 03");
    EXPECT_EQ(reasonsOf(open({.kind = EntryKind::Return, .isNew = true, .store = "I24010200001"},
                             [&](QWidget& dialog) {
                                 add(dialog, {"무"});
                                 giveReason(dialog);
                                 test::click(dialog, "BtnOK");
                             })),
              "03");
}

TEST_F(EntryOfOneChain, ReturnsHaveFixedPrices)
{
    test::giveFranchiseKey("F17061500001");
    open({.kind = EntryKind::Return, .isNew = true, .store = "I24010200001"}, [](QWidget& dialog) {
        add(dialog, {"무"});
        type(dialog, "무", "grelease_price", "1");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "grelease_price"), "15,500");
    });
}
