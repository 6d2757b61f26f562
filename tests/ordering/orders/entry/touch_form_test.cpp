#include "touch_form.h"

#include "common/options.h"
#include "common/ordering/order_rules.h"
#include "common/ordering/vouchers.h"
#include "ordering/orders/entry/U_JajeView.h"
#include "ordering/orders/order_mail.h"
#include "platform/ui/busy.h"
#include "platform/ui/message.h"
#include "support/mailbox.h"
#include "support/photo.h"

#include <QComboBox>
#include <QLabel>

TEST_F(TouchForm, AnOrderMovesStockAndDebtOnItsWayToTheStore)
{
    const auto books = [] {
        return tenant()
            .query(R"(
            select receivable('I24010200001', null, 'infinity') as debt,
                   (select sum(chulgo_qty) from erp_store_balju_day_sum where jaje_code = m.jaje_code) as issued,
                   (select sum(ipgo_qty) from erp_store_goods_day_sum where jaje_code = m.jaje_code and store_idx = 'I24010200001') as received
            from ecm_jaje_master m where jaje_name = '무' and franchise_idx = 'F11062000001')")
            .first();
    };
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_name = '무'");
    const db::Row before = books();
    become("STORE1");
    ReportScreen& own = open(ShowStoreBaljuManageForm);
    inForm([](QWidget& form) {
        touchRadish(form);
        test::click(form, "BtnNum1");
        test::click(form, "BtnNum2");
        test::click(form, "BtnQtyChange");
        test::click(form, "BtnOK");
    });
    test::click(own, "BtnCommand1");
    const QString order = own.grid().currentRow()->text("balju_idx");
    const auto step = [&](const char* user, void (*show)()) {
        become(user);
        ReportScreen& screen = open(show);
        test::find<QDateEdit>(screen, "ChulgoEndDate")->setDate(QDate::currentDate().addDays(8));
        screen.search();
        goTo(screen, order);
        test::click(screen, "BtnCommand2");
        return screen.grid().currentRow()->text("jeonpyo_state") +
               test::cell(screen, "GridStoreBalju", screen.grid().currentLine(), "TOTAL_SUM");
    };
    EXPECT_EQ(step("STORE1", ShowStoreBaljuManageForm), "Y204,600");
    EXPECT_EQ(step("HEAD", ShowStoreBaljuManageForm), "A204,600");
    EXPECT_EQ(step("CENTER1", ShowStoreSujuForm), "B0");
    EXPECT_EQ(step("STORE1", ShowStoreBaljuConfirmForm), "C204,600");
    const db::Row after = books();
    for (const auto& [figure, growth] :
         {std::pair("debt", 204600), std::pair("issued", 216), std::pair("received", 216)})
        EXPECT_EQ((after.decimal(figure) - before.decimal(figure)).toInteger(), growth) << figure;
    EXPECT_EQ(ask("select count(*) from erp_jaje_master_temp where group_temp_idx <> 'ANOTHER'"), "0");
}

TEST_F(TouchForm, ClassesOfferWhatCanBeOrdered)
{
    tenant().script(R"(
        update ecm_jaje_master set jaje_use_yn = '1' where jaje_name = '쌈채소 모둠';
        update ecm_jaje_master set tax_sw = '0' where jaje_name = '무';
        update ecm_jaje_master set jaje_l2_cd = null, jaje_l3_cd = null where jaje_name = '깐마늘')");
    become("STORE1");
    inForm([](QWidget& form) {
        touchRadish(form);
        const auto keys = [&](const char* panel) {
            QStringList texts;
            for (const KeyPages::Key& key : test::find<KeyPages>(form, panel)->keys())
                texts += key.text;
            return texts.join(' ');
        };
        EXPECT_EQ(keys("MiddlePanel"), "근채 버섯") << "without those that have nothing to offer";
        EXPECT_EQ(keys("GoodsPanel"), "깐마늘 무") << "the first has no middle class";
        EXPECT_EQ(
            std::ranges::count_if(
                test::find(form, "GoodsPanel")->findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly),
                [](const auto* key) { return !key->isHidden(); }),
            19)
            << "both rows of classes take theirs from the materials";
        EXPECT_EQ(test::find<KeyPages>(form, "GoodsPanel")->keys().value(1).amount, "17,050") << "with tax";
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(TouchForm, ANumberIsTheQuantityOfTheNextMaterialOrOfTheCurrentLine)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_name = '무'");
    become("STORE1");
    inForm([this](QWidget& form) {
        touchRadish(form);
        test::click(form, "BtnNum1");
        test::click(form, "BtnNum2");
        touchRadish(form);
        EXPECT_EQ(quantities(form), "13.0");
        test::type(form, "edInput", "2.5");
        touchRadish(form);
        EXPECT_EQ(quantities(form), "13.0") << "neither 2 nor 25";
        test::click(form, "BtnNum8");
        messages.answers = {2};
        test::click(form, "BtnQtyChange");
        EXPECT_EQ(quantities(form), "13.0") << "not when refused";
        test::click(form, "BtnQtyChange");
        EXPECT_EQ(quantities(form), "8.0");
        test::click(form, "BtnNum1");
        test::click(form, "BtnNum3");
        test::click(form, "BtnQtyChange");
        test::click(form, "BtnMinus");
        EXPECT_EQ(quantities(form), "12.0");
        EXPECT_EQ(test::captioned(form, "DBAdvGrid1", 0),
                  " *|자재명 무|수량 12.0|단위 박스|낱개수량 18|단가 15,500|합계 204,600|금액 186,000|부가세 "
                  "18,600|규격 18kg");
        test::picture(form, "touch_form");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(TouchForm, WhatTheOrderComesToHasItsTax)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_name = '무'");
    become("STORE1");
    inForm([](QWidget& form) {
        test::find<QCheckBox>(form, "OptionYeoSinInfo")->setChecked(true);
        test::click(form, "BtnNum1");
        test::click(form, "BtnNum2");
        touchRadish(form);
        EXPECT_EQ(test::find<QLineEdit>(form, "OptionCurrOrder")->text(), "204,600");
        test::find<QCheckBox>(form, "OptionYeoSinInfo")->setChecked(false); // forms remember it
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(TouchForm, ANumberLeftOverIsNoOrder)
{
    become("STORE1");
    inForm([this](QWidget& form) {
        test::click(form, "BtnOK");
        EXPECT_EQ(said(), "변경된 사항이 없습니다.");
        touchRadish(form);
        for (const QString number : {"1234567", "890"}) {
            test::click(form, "BtnClear");
            for (const QChar digit : number)
                test::click(form, qPrintable("BtnNum" + QString(digit)));
            EXPECT_EQ(test::find<QLineEdit>(form, "edInput")->text().remove(','), number);
        }
        test::click(form, "BtnOK");
        EXPECT_EQ(said(), "수량을 확인해주십시오.");
        test::click(form, "BtnClear");
        test::click(form, "BtnOK");
    });
    EXPECT_NE(ShowStoreBaljuFormDialog(nullptr, {.isNew = true}), "");
}

TEST_F(TouchForm, ADeletedLineStaysWithoutQuantity)
{
    become("STORE1");
    inForm([this](QWidget& form) {
        touchRadish(form);
        press(form, "LargePanel", "육류");
        test::click(form, "BtnGoodsMenu01");
        messages.answers = {2};
        test::click(form, "BtnJajeDelete");
        EXPECT_EQ(quantities(form), "1.0 1.0") << "not when refused";
        test::click(form, "BtnJajeDelete");
        test::click(form, "BtnMinus"); // stores take nothing back here
        EXPECT_EQ(quantities(form), "1.0 0.0");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(TouchForm, EveryTapCountsWhileAnAnswerIsWrittenSlowly)
{
    become("STORE1");
    inForm([](QWidget& form) {
        const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
        touchRadish(form);
        QObject::connect(&static_cast<LiveGrid&>(test::gridOf(form)), &LiveGrid::written,
                         [] { tenant().query("select pg_sleep(0.25)"); });
        ui::setMessageHandler([](const QString&, int) {
            QCoreApplication::processEvents(); // as a question does
            return 1;
        });
        for (const char* key : {"BtnNum7", "BtnQtyChange", "BtnNum1", "BtnNum2"})
            test::click(form, key);
        EXPECT_EQ(test::find<QLineEdit>(form, "edInput")->text(), "12");
        test::click(form, "BtnClear");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
}

TEST_F(TouchForm, SavesWithinWindowAndCreditAndSubmitsWhatIsCovered)
{
    become("STORE1");
    inForm([&](QWidget& form) {
        touchRadish(form);
        test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 1000000");
        test::click(form, "BtnOK"); // it owes more
        EXPECT_EQ(messages.last(), "여신한도를 초과하였습니다.\n여신 정보를 활성화 후 확인해주세요.");
        const StoreCredit taken =
            GetStoreCreditStatus("I24010200001").value(); // and this order goes to the limit
        test::asMaker("update directory.edm_store_erp set yeosinhando = " +
                      (taken.receivables + taken.openOrders + 15500).toString().toUtf8());
        test::find<QCheckBox>(form, "OptionYeoSinInfo")->setChecked(true);
        EXPECT_EQ(test::find<QLineEdit>(form, "OptionCanOrder")->text(),
                  GetStoreCreditStatus("I24010200001")->available.toString(0));
        test::asMaker("update ecm_baesongcourse "
                      "set baesongcourse_use_yn = 'X' where baesongcourse_use_yn = 'Y'");
        test::click(form, "BtnOK");
        EXPECT_EQ(messages.texts.last(2), QStringList({"접수시간이 경과되었습니다.", "보기만 가능합니다."}));
        test::asMaker(
            "update ecm_baesongcourse set baesongcourse_use_yn = 'Y' where baesongcourse_use_yn = 'X'");
        test::click(form, "BtnOK");
    });
    const QString saved = ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
    EXPECT_EQ(readVoucherState({"erp_store_balju", saved}), "Y");
}

TEST_F(TouchForm, AClosedCourseOfAMaterialHoldsStoresOnly)
{
    BaljuJajeBaesongOption.set(1);
    test::asMaker(R"(update ecm_jaje_master set course_code = '003' where jaje_name = '무';
                     update ecm_baesongcourse set baesongcourse_time = '01000100' where baesongcourse_code = '003')");
    for (const auto& [id, isSaved] : {std::pair("HEAD", true), std::pair("STORE1", false)}) {
        become(id);
        inForm([](QWidget& form) {
            touchRadish(form);
            test::click(form, "BtnOK");
        });
        EXPECT_EQ(ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"}).isEmpty(),
                  !isSaved)
            << id;
        EXPECT_EQ(said().contains("배송일자가 존재하지 않습니다."), !isSaved) << id;
    }
}

using TouchFormOfGifts = TouchForm;

TEST_F(TouchFormOfGifts, AGiftHasItsOwnPricesFromTheFirstLineOn)
{
    test::giveFranchiseKey("F17061500001");
    tenant().exec("update ecm_jaje_master set release_price6 = 7");
    BaljuCenterOption.set(1);
    inForm([](QWidget& form) {
        test::choose(form, "EditJeonPyoKind", "증정");
        touchRadish(form);
        EXPECT_EQ(test::column(form, "DBAdvGrid1", "grelease_price"), QStringList("7"));
        test::whenDialogOpens([](QWidget& stores) {
            test::doubleClick(stores, "DBAdvGrid1",
                              test::gridOf(stores).model().find({{"store_idx", "I24010200001"}}));
        });
        test::click(form, "BtnStore"); // the same one
        EXPECT_EQ(quantities(form), "1.0");
        test::type(form, "EditNote", "개업");
        EXPECT_FALSE(test::find(form, "EditJeonPyoKind")->isEnabled());
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001", .heldCenter = "002"});
    tenant().exec("update erp_store_balju set jeonpyo_kind = 'H' where balju_idx = 'T1'");
    inForm([](QWidget& form) {
        EXPECT_EQ(test::find<KeyPages>(form, "GoodsPanel")->keys().value(0).amount, "7");
        test::click(form, "BtnPlus");
        test::click(form, "BtnOK");
    });
    EXPECT_EQ(ShowStoreBaljuFormDialog(nullptr, {.voucher = "T1"}), "T1");
    EXPECT_EQ(ask("select concat_ws(' ', unit_qty, jaje_qty, l.total_sum::float, o.total_sum::float) from "
                  "erp_store_balju o join "
                  "erp_store_balju_list l using (balju_idx) where balju_list_idx = 'T12'"),
              "3 42 6600 7700");
}

TEST_F(TouchForm, AnOrderOfAnEarlierWindowStaysAsItIs)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T1'");
    become("STORE1");
    inForm([&](QWidget& form) {
        test::click(form, "BtnPlus");
        test::whenDialogOpens([](QWidget& units) { test::click(units, "BtnUnit2"); });
        test::click(form, "BtnUnitChange");
        EXPECT_EQ(test::captioned(form, "DBAdvGrid1", 0),
                  "자재명 누리된장|수량 42.0|단위 kg|낱개수량 14|단가 143|합계 6,600|금액 6,000|부가세 "
                  "600|규격 14kg");
        test::click(form, "BtnOK");
        EXPECT_EQ(messages.last(), "접수시간이 아닙니다");
        test::click(form, "BtnCancel");
    });
    EXPECT_EQ(ShowStoreBaljuFormDialog(nullptr, {.voucher = "T1"}), "");
    EXPECT_EQ(messages.last(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
}

TEST_F(TouchForm, AChosenStoreAloneIsNothingToAskAbout)
{
    inForm([](QWidget& form) {
        test::whenDialogOpens([](QWidget& stores) { test::doubleClick(stores, "DBAdvGrid1", 0); });
        test::click(form, "BtnStore");
        EXPECT_FALSE(test::find<QLineEdit>(form, "EditStoreIdx")->text().isEmpty());
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true});
    EXPECT_EQ(said(), "");
}

TEST_F(TouchForm, AnotherStoreDropsNoLinesUnasked)
{
    inForm([this](QWidget& form) {
        touchRadish(form);
        messages.answers = {2};
        test::whenDialogOpens([](QWidget& stores) {
            test::doubleClick(stores, "DBAdvGrid1",
                              test::gridOf(stores).model().find({{"store_idx", "I24010200002"}}));
        });
        test::click(form, "BtnStore");
        EXPECT_EQ(quantities(form), "1.0");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"});
}

TEST_F(TouchForm, AConfirmedOrderOnlyShowsPictures)
{
    inForm([&](QWidget& form) {
        touchRadish(form);
        test::click(form, "BtnPlus");
        EXPECT_EQ(quantities(form), "2.0 1.0");
        test::click(form, "BtnImageView");
        touchRadish(form);
        EXPECT_TRUE(test::find(form, "TfmJajeVIew")->isVisible());
        test::picture(*test::find(form, "TfmJajeVIew"), "material_picture");
        QStringList shown;
        for (const auto* field : test::find(form, "TfmJajeVIew")->findChildren<QLineEdit*>())
            shown += field->text();
        EXPECT_EQ(shown.join(' '), "무 18kg 박스");
        EXPECT_FALSE(test::find(form, "BtnOK")->isEnabled());
        EXPECT_FALSE(test::find<QLabel>(form, "Image1")->pixmap().isNull());
    });
    ShowStoreBaljuFormDialog(nullptr, {.voucher = "T3"});
    EXPECT_EQ(messages.texts, QStringList(2, "보기만 가능합니다."));
}

TEST_F(TouchForm, APhonesPictureStandsUpright)
{
    tenant().exec("update ecm_jaje_master set image = :photo where jaje_code = '10010'",
                  {{"photo", test::phonePhoto({40, 30})}});
    QWidget form;
    TfmJajeVIew view(&form);
    view.showMaterial("10010");
    const QSize shown = test::find<QLabel>(view, "Image1")->pixmap().size();
    EXPECT_GT(shown.height(), shown.width());
}

using TouchFormWithMail = TouchForm;

TEST_F(TouchFormWithMail, ASaveMakesAnOrderAndAMailForEachCentre)
{
    const test::Mailbox mailbox(login.database);
    BaljuCenterOption.set(1);
    tenant().script(R"(update erp_config_setup set use_yn = 'Y' where option_name = 'IPGO_EMAIL';
                       update ecm_jaje_master set center_code = null where jaje_name = '무')");
    become("STORE1");
    ReportScreen& screen = open(ShowStoreBaljuManageForm);
    const int listed = screen.grid().lineCount();
    inForm([](QWidget& form) {
        touchRadish(form);
        press(form, "LargePanel", "음료");
        test::click(form, "BtnGoodsMenu01");
        test::click(form, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(screen.grid().lineCount(), listed + 2);
    EXPECT_EQ(mailbox.mails().size(), 2);
    tenant().exec("update erp_config_setup set use_yn = 'N' where option_name = 'IPGO_EMAIL'");
    ordering::orders::sendOrderMail(screen.grid().currentRow()->text("balju_idx"));
    EXPECT_EQ(mailbox.mails().size(), 2);
}

TEST_F(TouchForm, TellsTheStoreThatAnOrderBeyondItsMoneyWaits)
{
    become("STORE1"); // it owes
    inForm([](QWidget& form) {
        touchRadish(form);
        test::click(form, "BtnOK");
    });
    list().command(Tool::New);
    EXPECT_EQ(messages.last(), "주문중인 전표가 1 건 있습니다.\n발주확정(F3)을 확인해주십시오.");
}
