#include "ordering/orders/order_road.h"

#include "common/options.h"
#include "common/ordering/order_rules.h"
#include "components/controls/key_pages.h"
#include "components/controls/month_calendar.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"
#include "ordering/orders/order_mail.h"
#include "screen/dialogs/import.h"
#include "support/mailbox.h"
#include "support/workbook.h"

#include <QComboBox>
#include <QLabel>

class TouchForm : public OrderRoad {
  protected:
    TouchForm() { orderElsewhere("T1"); }

    // Does something in the form that comes next, and leaves it.
    static void inForm(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([act](QWidget& form) {
            const QString elsewhere = orderedElsewhere();
            act(form);
            EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
            if (form.isVisible()) test::click(form, "BtnCancel");
        });
    }
    static void press(QWidget& form, const char* panel, const QString& text)
    {
        auto* keys = test::find<KeyPages>(form, panel);
        const auto index = std::ranges::find(keys->keys(), text, &KeyPages::Key::text) - keys->keys().begin();
        ASSERT_LT(index, keys->keys().size()) << qPrintable(text);
        const auto buttons = keys->findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly);
        while (keys->page() != index / buttons.size())
            keys->findChild<QAbstractButton*>(QString(panel).replace("Panel", "Left").prepend("Btn"))
                ->click();
        buttons[index % buttons.size()]->click();
    }
    static void touchRadish(QWidget& form)
    {
        press(form, "LargePanel", "채소");
        press(form, "MiddlePanel", "근채");
        press(form, "GoodsPanel", "무");
    }
    static QString quantities(QWidget& form)
    {
        return test::column(form, "DBAdvGrid1", "d_unit_qty").join(' ');
    }
};

TEST_F(TouchForm, AnOrderGoesTheWholeRoad)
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
        EXPECT_EQ(line(form, "DBAdvGrid1"), "*|무|12.0|박스|18|15,500|204,600|186,000|18,600|18kg");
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

TEST_F(TouchForm, AGiftHasItsOwnPricesFromTheFirstLineOn)
{
    test::giveFranchiseKey(login.database, "F17061500001");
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
        EXPECT_EQ(line(form, "DBAdvGrid1"), "|누리된장|42.0|kg|14|143|6,600|6,000|600|14kg");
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

// Boxes of 무 came at several prices; a code of theirs is a barcode here, and 누리된장 came for nothing.
class SuppliersSheet : public TouchForm {
  protected:
    SuppliersSheet()
    {
        test::asMaker(R"(
            update ecm_jaje_master set barcode_no = '880', new_code = '880' where jaje_name = '깐마늘';
            update ecm_jaje_master set new_code = 'G', release_price3 = 46000 where jaje_name = '누리된장';
            update ecm_jaje_master set new_code = 'R', buy_price2 = 50, course_code = '003' where jaje_name = '무';
            update directory.edm_store_erp set chulgodanga_type = '3')");
        QList<QStringList> lines(4, {"머리"});
        for (const QString line :
             {"1|||R|무||2|1,000|2001|2001|2001", "2|||R|무||1|1,100|1100|1000||1000|100",
              "3|||없음|||1|1|1|1", "4|||R|||많이||1|1", "5|||R|무||1|0|0|0|0", "6|||880||||1|1|1|1",
              "7|||G|누리된장||1|0|0|0|0"})
            lines += line.split('|');
        path_ = test::writeWorkbook(folder.filePath("supplier.xlsx"), lines);
    }
    // Reads the sheet in its dialog and takes the good rows; then `act` works in the form.
    void insert(
        const std::function<void(QWidget&)>& act, const std::function<void(QWidget&)>& look = [](QWidget&) {})
    {
        const QString elsewhere = orderedElsewhere();
        inForm([&](QWidget& form) {
            test::whenDialogOpens([&](QWidget& dialog) {
                test::find<ImportPanel>(dialog, "PanelExcel")->read(path_);
                look(dialog);
                test::click(dialog, "BtnInsert");
                test::click(dialog, "BtnOK");
            });
            test::click(form, "BtnExcelInput");
            act(form);
        });
        ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"});
        EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
    }

  private:
    QString path_;
};

TEST_F(SuppliersSheet, IsCheckedRowByRow)
{
    insert([](QWidget&) {},
           [](QWidget& dialog) {
               EXPECT_EQ(test::column(dialog, "GridExcel", "result"),
                         QStringList({"무", "무", "식재코드 없음", "무, 수량 문자, 평균단가 미기입", "무",
                                      "깐마늘, 수량 미기입", "누리된장"}));
               EXPECT_EQ(test::captioned(dialog, "GridExcel", 1),
                         "No 2|식재코드 R|상품명 무|수량 1|평균단가 1,100|계 1,100|계(VAT제외) 1,000|과세 "
                         "1,000|VAT 100|상태 정상|자재코드 10010|결과 내용 무");
               EXPECT_EQ(marked(dialog, "GridExcel", 2) + ' ' + marked(dialog, "GridExcel", 3),
                         "식재코드 수량 평균단가");
               test::picture(dialog, "supplier_sheet");
           });
}

TEST_F(SuppliersSheet, AddsUpItsGoodRowsOnce)
{
    insert([](QWidget& form) {
        EXPECT_EQ(line(form, "DBAdvGrid1"), "*|무|4.0|박스|18|1,000|3,101|3,001|100|18kg");
        EXPECT_EQ(
            ask("select jaje_qty, 'bought at', buy_price1, buy_price2, 'centre', center_code, 'course', "
                "baesong_idx "
                "from erp_store_balju_list_temp where group_temp_idx <> 'ANOTHER' order by balju_list_idx"),
            "72,bought at,12500,50,centre,001,course,003|14,bought at,38000,38000,centre,001,course,001");
        EXPECT_FALSE(test::find(form, "BtnExcelInput")->isEnabled());
    });
}

TEST_F(SuppliersSheet, SetsTodaysPricesExceptOfWhatCameForNothing)
{
    insert([](QWidget& form) {
        press(form, "LargePanel", "채소");
        press(form, "MiddlePanel", "근채");
        EXPECT_EQ(test::find<KeyPages>(form, "GoodsPanel")->keys().value(0).amount, "1,210")
            << "the last price, taxed as there";
        EXPECT_EQ(ask("select count(*) from erp_jaje_master_temp where release_price = 1100"), "1");
        test::click(form, "BtnPlus");
        EXPECT_EQ(test::column(form, "DBAdvGrid1", "gtotal_sum"), QStringList({"5,000", "0"}));
    });
    EXPECT_EQ(ask("select string_agg(release_price3::text, ' ' order by jaje_code) from ecm_jaje_master "
                  "where jaje_name in ('무', '누리된장') and franchise_idx = 'F11062000001'"),
              "1100 46000");
    EXPECT_EQ(ask("select count(*) from ecm_jaje_master where release_price3 = 1100"), "1");
}

TEST_F(TouchForm, TheCalendarRefusesPastAndClosedDays)
{
    tenant().exec(R"(
        insert into erp_event_calendar (franchise_idx, date_value, balju_able)
        values ('F11062000001', '2099-01-05', 0), ('F11062000001', '2099-01-10', 1), ('FX', '2099-01-05', 1), ('FX', '2099-01-10', 0))");
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "MsgBox")->text(), "지정발주불가");
        for (const QDate day :
             {QDate(2020, 3, 2), QDate(2099, 1, 3), QDate(2099, 1, 5), QDate(2099, 1, 10)}) {
            test::find<MonthCalendar>(dialog, "MonthCalendar")->setDay(day);
            test::click(dialog, "BtnOK");
        }
        dialog.close();
    });
    EXPECT_EQ(ShowFranchiseCalendar(nullptr, {2099, 1, 5}), QDate(2099, 1, 10));
    EXPECT_TRUE(messages.texts.value(0).endsWith("부터 선택이 가능합니다."));
    EXPECT_EQ(messages.texts.mid(1), QStringList(2, "출고일이 아닙니다."));
}

TEST_F(TouchForm, TheCalendarOfAStoreBeginsWithTheNextDayOfItsCourse)
{
    tenant().script(R"(
        insert into erp_event_calendar (franchise_idx, date_value, balju_able) -- whatever weekdays these are
        select 'F11062000001', to_char(sysdate() + days * interval '1 day', 'YYYY-MM-DD'), 1 from generate_series(0, 3) days;
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F11062000001', '001', to_char(sysdate() + interval '3 days', '"0"D'), '01000724'))");
    const QDate first = QDate::currentDate().addDays(3);
    test::whenDialogOpens([first](QWidget& dialog) {
        for (const QDate day : {first.addDays(-1), first}) {
            test::find<MonthCalendar>(dialog, "MonthCalendar")->setDay(day);
            test::click(dialog, "BtnOK");
        }
        dialog.close();
    });
    EXPECT_EQ(ShowFranchiseCalendar(nullptr, first, "I24010200001", "A"), first);
    EXPECT_EQ(messages.last(), first.toString(Qt::ISODate) + "부터 선택이 가능합니다.");
}

// The window of 강남점 is closed. Its group of materials has 무, and a royalty is due. Another store orders
// at the same time and has a royalty, a group and a material of its own.
class Parcels : public TouchForm {
  protected:
    Parcels()
    {
        test::giveFranchiseKey(login.database, "F16121200003");
        test::asMaker(R"(
            insert into edm_franchise_erp_option values ('F16121200003', 'BALJU_STORE_CHULGO_EDIT', null, 'Y');
            update ecm_baesongcourse set baesongcourse_time = '01000100';
            delete from erp_storejaje_jaje; delete from erp_storejaje_store; delete from erp_store_balju_royalty;
            insert into erp_storejaje_store (sj_group_code, store_idx) values ('T', 'I24010200001'), ('U', 'I24010200002');
            insert into erp_storejaje_jaje (sj_group_code, franchise_idx, jaje_code)
            select case jaje_name when '누리된장' then 'U' else 'T' end, franchise_idx, jaje_code
            from ecm_jaje_master where jaje_name in ('무', '월 로열티', '누리된장');
            insert into erp_storejaje_jaje (sj_group_code, franchise_idx, jaje_code) -- another material, elsewhere
            select 'T', 'FX', jaje_code from ecm_jaje_master where jaje_name = '0 누리된장';
            update ecm_jaje_master set release_weight = 5, course_code = '003' where jaje_name = '월 로열티';
            insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date, pay_money)
            select code, franchise_idx, store, jaje_code, '2020-01', money
            from ecm_jaje_master, (values ('R', 'I24010200001', 1000), ('S', 'I24010200002', 5000)) o (code, store, money)
            where jaje_name = '월 로열티';
            update erp_store_balju_list_temp set royalty_idx = 'S')");
        become("STORE1");
        open(ShowStoreBaljuManageForm);
    }
    // Begins an order, and works in its form.
    void order(const std::function<void(QWidget&)>& act)
    {
        inForm(act);
        screen->command(Tool::New);
    }
    static void chooseDay(QWidget& form, const QDate& day)
    {
        test::whenDialogOpens([day](QWidget& calendar) {
            auto* month = test::find<MonthCalendar>(calendar, "MonthCalendar");
            month->setDay(day);
            emit month->activated(); // a double click is enough
            calendar.close();
        });
        test::click(form, "BtnBaesongView");
    }
    static QString billed()
    {
        return ask("select r_idx, jeonpyo_kind, chulgo_date, round(total_sum) from erp_store_balju "
                   "join erp_store_balju_royalty using (balju_idx)");
    }
};

TEST_F(Parcels, AreAllThatCanBeOrderedOutsideTheWindow)
{
    order([this](QWidget& form) {
        EXPECT_EQ(said(), "접수시간이 아닙니다. 주문 종류가 제한됩니다.");
        EXPECT_EQ(test::find<QComboBox>(form, "EditJeonPyoKind")->count(), 2);
        chooseDay(form, {2099, 1, 6});
        test::click(form, "BtnGoodsMenu01");
        test::click(form, "BtnOK");
    });
    EXPECT_EQ(billed(), "R,E,2099-01-06,16600") << qPrintable(said());
}

TEST_F(Parcels, HaveTheMaterialsOfTheStoresGroup)
{
    order([](QWidget& form) {
        EXPECT_EQ(test::find<KeyPages>(form, "LargePanel")->keys().size(), 1) << "royalties are not ordered";
        test::click(form, "BtnGoodsMenu01");
        EXPECT_EQ(test::column(form, "DBAdvGrid1", "gtotal_sum"), QStringList({"1,100", "15,500"}));
    });
}

TEST_F(Parcels, BillTheRoyaltyThatIsDueAsItIsByThen)
{
    order([](QWidget& form) {
        test::click(form, "BtnJajeDelete"); // it stays
        EXPECT_EQ(test::column(form, "DBAdvGrid1", "gtotal_sum"), QStringList("1,100"));
        EXPECT_EQ(
            ask("select unit_gubun, unit_qty, 'kg', jaje_qty, 'centre', center_code, 'course', baesong_idx "
                "from erp_store_balju_list_temp where royalty_idx = 'R'"),
            "R,1,kg,5,centre,001,course,003");
        test::click(form, "BtnGoodsMenu01");
        chooseDay(form, {2099, 1, 6});
        test::asMaker("update erp_store_balju_royalty set pay_money = 2000"); // head office, meanwhile
        test::click(form, "BtnOK");
    });
    EXPECT_EQ(billed(), "R,E,2099-01-06,17700") << qPrintable(messages.last());
}

TEST_F(Parcels, AreNotOrderedOnAHoliday)
{
    order([this](QWidget& form) {
        test::click(form, "BtnGoodsMenu01");
        chooseDay(form, {2099, 1, 6});
        said();
        tenant().script(R"(
            insert into erp_event_calendar (franchise_idx, date_value, balju_able, bigo) values ('F16121200003', '2099-01-06', 0, '휴무');
            insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, use_yn)
            values ('T', 'F16121200003', '1', 'BALJU_HOLIDAY_USE', 'Y'))");
        test::click(form, "BtnOK");
        EXPECT_EQ(said(), "발주등록을 할 수 없습니다(휴무)");
    });
}

TEST_F(Parcels, RemindTheStoreOfWhatHeadOfficeWrote)
{
    tenant().exec(R"(
        insert into erp_message_list (franchise_idx, msg_code, fran_store_idx, fran_or_store, msg_text, use_yn)
        values ('F16121200003', 'STOREBALJU', 'F16121200003', 'F', '재고를 확인해주세요.', 'Y'))");
    order([this](QWidget& form) {
        test::click(form, "BtnGoodsMenu01");
        test::click(form, "BtnOK");
        EXPECT_EQ(messages.last(), "재고를 확인해주세요.");
    });
}

TEST_F(Parcels, LeaveTodayWhileAllElseWaitsForItsCourse)
{
    test::asMaker(R"(
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F16121200003', '001', to_char(sysdate() + interval '3 days', '"0"D'), '01000724');
        insert into erp_event_calendar (franchise_idx, date_value, balju_able) -- whatever weekdays these are
        select 'F16121200003', to_char(sysdate() + days * interval '1 day', 'YYYY-MM-DD'), 1 from generate_series(0, 3) days)");
    order([this](QWidget& form) {
        const auto chooseTomorrow = [&](const char* kind) {
            test::choose(form, "EditJeonPyoKind", kind);
            said();
            chooseDay(form, QDate::currentDate().addDays(1));
            return said();
        };
        EXPECT_TRUE(chooseTomorrow("정발주").endsWith("부터 선택이 가능합니다."));
        EXPECT_EQ(chooseTomorrow("퀵"), "");
        test::choose(form, "EditJeonPyoKind", "정발주");
        EXPECT_EQ(said(), "출고일이 재조정되었습니다.");
    });
}

// 강남점 has an order with the royalty that it hasn't submitted yet.
class UnsubmittedOrders : public Parcels {
  protected:
    UnsubmittedOrders()
    {
        test::asMaker(R"(
            update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 0;
            update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T1';
            update erp_store_balju_royalty set pay_money = 2000, balju_idx = 'T1', apply_date = '2020-03-02' where r_idx = 'R')");
        goTo(list(), "T1");
    }
};

TEST_F(UnsubmittedOrders, AreNotSubmittedBeyondTheCredit)
{
    EXPECT_TRUE(OrderRoad::press("BtnCommand2").endsWith("여신을 초과하였습니다."));
}

TEST_F(UnsubmittedOrders, GiveTheirRoyaltyBackWhenTheyAreDeleted)
{
    screen->command(Tool::Delete);
    EXPECT_EQ(ask("select concat(count(*), min(apply_date)) from due_royalty"), "2");
    QStringList figures;
    for (const auto* figure : test::find(*screen, "OptionYeoSinInfo")->findChildren<QLineEdit*>())
        figures += figure->text();
    EXPECT_EQ(figures.mid(4, 2).join(' '),
              (GetStoreCreditStatus("I24010200001")->available - 2000).toString(0) + " 2,000");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_delete"), "0")
        << "only head office keeps what it deletes";
}

TEST_F(TouchForm, EachOrderOfASaveHasACentreAndAMail)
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
