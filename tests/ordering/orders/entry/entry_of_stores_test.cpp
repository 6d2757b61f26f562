#include "fixture.h"

#include "common/ordering/order_rules.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"

// 강남점 may order all day.
class EntryOfStores : public OrderEntry {
  protected:
    EntryOfStores()
    {
        test::asMaker(R"(
            update ecm_baesongcourse set baesongcourse_time =
                concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '1 day', 'D'), '00');
            update directory.edm_store_erp set yeosin_enabled = 'N')");
        become("STORE1");
    }
};

TEST_F(EntryOfStores, TakesWholeUnitsAndNothingBack)
{
    open({.isNew = true}, [](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            type(picker, "무", "unit_qty", "-1");
            EXPECT_EQ(test::gridOf(picker).currentRow()->text("unit_qty"), "0");
            type(picker, "무", "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        type(dialog, "무", "unit_qty", "-3");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "1.0");
        type(dialog, "무", "unit_qty", "1.2");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "2.0");
        test::picture(dialog, "order_entry_store");
    });
}

TEST_F(EntryOfStores, LeavesPricesAndDaysAlone)
{
    open({.isNew = true}, [](QWidget& dialog) {
        add(dialog, {"무"});
        type(dialog, "무", "grelease_price", "1");
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "grelease_price"), "15,500");
        for (const char* day : {"EditBaljuDate", "EditChulgoDate"}) {
            const auto* edit = test::find<QDateEdit>(dialog, day);
            EXPECT_TRUE(edit->isReadOnly() || !edit->isEnabled()) << day;
        }
    });
}

TEST_F(EntryOfStores, StaysWithinTheirCreditAndIsSubmittedLater)
{
    const QString saved = open({.isNew = true}, [this](QWidget& dialog) {
        add(dialog, {"무"});
        test::asMaker(
            "update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 1000000"); // it owes more
        EXPECT_EQ(press("BtnOK", &dialog), "여신한도를 초과하였습니다.");
        test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'N'");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_balju where balju_idx = :saved", {{"saved", saved}}),
              "N");
}

TEST_F(EntryOfStores, NeedsNoOpenWindowForReturns)
{
    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01000100'");
    EXPECT_NE(open({.kind = EntryKind::Return, .isNew = true},
                   [](QWidget& dialog) {
                       add(dialog, {"무"});
                       test::click(dialog, "BtnOK");
                   }),
              "")
        << qPrintable(said());
}

TEST_F(EntryOfStores, OnlyShowsASubmittedOrderAndNoneOfAnotherStore)
{
    EXPECT_EQ(edit([](QWidget& dialog) { test::click(dialog, "BtnOK"); }), "");
    EXPECT_EQ(said(), "보기만 가능합니다.");
    tenant().exec("update erp_store_balju set store_idx = 'I24010200002' where balju_idx = 'V1'");
    EXPECT_EQ(ShowStoreBaljuRegisterDialog(nullptr, {.voucher = "V1"}), "");
    EXPECT_TRUE(said().startsWith("상태가 변경되어"));
}

TEST_F(EntryOfOneChain, OnlyUrgentOrdersOfAWelfareStoreWaitToBeSubmitted)
{
    test::giveFranchiseKey("F17061500001");
    become("STORE1");
    open({.isNew = true}, [](QWidget& dialog) {
        QStringList states;
        for (const char* kind : {"긴급발주", "정발주"}) {
            test::choose(dialog, "EditJeonPyoKind", kind);
            states += test::find<QComboBox>(dialog, "EditJeonPyoState")->currentText();
        }
        EXPECT_EQ(states.join(" "), "주문중 주문완료");
    });
}

TEST_F(EntryOfOneChain, WelfareStoresOrderNoGifts)
{
    test::giveFranchiseKey("F17061500001");
    become("STORE1");
    open({.isNew = true}, [this](QWidget& dialog) {
        test::choose(dialog, "EditJeonPyoKind", "증정");
        EXPECT_TRUE(press("BtnInsert", &dialog).endsWith("증정 는(은) 선택할 수 없습니다."));
    });
    test::whenDialogOpens([this](QWidget& form) {
        test::choose(form, "EditJeonPyoKind", "증정");
        EXPECT_TRUE(press("BtnGoodsMenu01", &form).endsWith("증정 는(은) 선택할 수 없습니다."));
        test::click(form, "BtnCancel");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(OrderEntry, TheCreditLeftIsTheSameWheneverDebtsBegin)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'");
    MisuConfirmTypeOption.set(0);
    const StoreCredit onConfirmation = GetStoreCreditStatus("I24010200001").value();
    MisuConfirmTypeOption.set(1);
    const StoreCredit onShipment = GetStoreCreditStatus("I24010200001").value();
    EXPECT_LT(onShipment.receivables, onConfirmation.receivables);
    EXPECT_EQ(onShipment.available, onConfirmation.available);
}
