#include "fixture.h"
#include "platform/office/reader.h"

#include <QCheckBox>
#include <QComboBox>
#include <QTemporaryDir>
#include <QTest>

namespace {

class OtherShipments : public Stock {
  protected:
    // The stew takes 누리된장, 무 and a material that is gone. "OTHER" is beside each voucher.
    OtherShipments()
    {
        test::asMaker(R"(
            update ecm_jaje_master set tax_sw = '2' where jaje_name = '무';
            update pi_master set spec = '1인분', pur_amt = 11, pur_vat = 12, pur_tot_amt = 13 where prod_nm = '우렁된장찌개';
            insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, jaje_code, yield_rate, used_qty, use_yn)
            select 'R', store_idx, prod_cd, 'gone', 100, 1, 'Y' from erp_jaje_recipe where jaje_code = '10014';
            insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, sale_type, sale_date, note_text)
            select 'OTHER', store_idx, 'Y', 'S', current_date, '그대로' from directory.ecm_store_info where store_nm = '강남점';
            insert into erp_pos_etc_sale_list (jeonpyo_list_idx, jeonpyo_idx, prod_cd) values ('O', 'OTHER', 'gone');
            insert into erp_pos_etc_sale_recipe (jeonpyo_list_idx, jeonpyo_idx, jaje_code) values ('O', 'OTHER', '10001'))");
        neighbour_.emplace();
        become("STORE1");
        open(ShowErpPosEtcSaleForm);
    }
    void pick(const QWidget& editor, const QString& dish, const QString& quantity, const QString& price = {})
    {
        test::inNextDialog([&](QWidget& picker) {
            const int line = test::lineOf(picker, dish, goods);
            test::typeCell(picker, goods, line, "qty", quantity);
            if (!price.isEmpty()) test::typeCell(picker, goods, line, "sal_danga", price);
            press("BtnOK", &picker);
        });
        press("BtnInsert", &editor);
    }
    // 강남점 has thrown away ten stews at 8,800. Leaves the list on them, while a colleague is entering
    // others.
    QString enter()
    {
        test::inNextDialog([&](QWidget& editor) {
            test::choose(editor, "OptionSaleType", "폐기");
            test::type(editor, "EditNote", "시식");
            test::type(editor, "EditSaleDate", yesterday);
            pick(editor, stew, "10", "8800");
            test::workBeside("erp_pos_etc_sale_list_temp", "group_idx", "qty");
            EXPECT_EQ(press("BtnOK", &editor), "");
        });
        command(Tool::New);
        return screen->grid().currentRow()->text("jeonpyo_idx");
    }
    static QString value(const QByteArray& columns, const QString& voucher)
    {
        return ask("select " + columns + " from erp_pos_etc_sale where jeonpyo_idx = :key",
                   {{"key", voucher}});
    }
    // The note, goods and material of the one beside it.
    static QString storedOther()
    {
        return ask("select concat(note_text, l.prod_cd, jaje_code) from erp_pos_etc_sale "
                   "join erp_pos_etc_sale_list l using (jeonpyo_idx) "
                   "join erp_pos_etc_sale_recipe r using (jeonpyo_idx) where jeonpyo_idx = 'OTHER'");
    }
    // Whether the database lets a store change it.
    static QString saveFor(const QString& store, const QString& voucher)
    {
        return ask("select result from fn_erp_pos_etc_sale('UPDATE', 'ERP', :store, :key, 'none', null, 'S', "
                   "'2020-01-01', null)",
                   {{"store", storeKey(store)}, {"key", voucher}});
    }

    static constexpr auto goods = "GridStoreBaljuList";
    const QString stew = "우렁된장찌개", yesterday = QDate::currentDate().addDays(-1).toString(Qt::ISODate);

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(OtherShipments, AStorePicksItsDishesThatHaveARecipe)
{
    tenant().script(R"(
        update pi_master set use_yn = 'N' where prod_nm = '떡갈비';
        update pi_master set virtual = 'Y' where prod_nm = '공기밥')");
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "BtnStoreSearch")->isEnabled()) << "a store ships its own";
        EXPECT_EQ(test::find<QLineEdit>(editor, "OptionStore")->text(), gangnam);
        EXPECT_EQ(test::find<QComboBox>(editor, "OptionSaleType")->currentText(), "판매");
        EXPECT_EQ(press("BtnOK", &editor), "등록된 상품이 없습니다.");
        test::inNextDialog([&](QWidget& picker) {
            EXPECT_EQ(press("BtnOK", &picker), "변경사항이 없습니다.");
            const auto offered = [&] { return test::column(picker, goods, "prod_nm"); };
            for (const char* other : {"소주", "떡갈비", "공기밥"}) // without recipe, out of use, no dish
                EXPECT_FALSE(offered().contains(other)) << other;
            test::type(picker, "EditName", "찌개\n");
            EXPECT_EQ(offered().join(' '), "묵은지김치찌개 우렁된장찌개 차돌김치찌개");
            test::type(picker, "EditName", "\n");
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionPI1")->findText("분식"), -1); // of another brand
            test::choose(picker, "OptionPI1", "식사");
            EXPECT_FALSE(offered().contains("고등어구이"));
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionPI2")->findText("구이"), -1); // of 일품요리
            test::choose(picker, "OptionPI2", "찌개");
            EXPECT_FALSE(offered().contains("물냉면"));
            EXPECT_TRUE(offered().contains("차돌김치찌개"));
            test::choose(picker, "OptionPI3", "장찌개");
            EXPECT_EQ(offered(), QStringList{stew});
        });
        press("BtnInsert", &editor);
    });
    command(Tool::New);
}

TEST_F(OtherShipments, PickedDishesAddUpAtTheLastPrice)
{
    test::inNextDialog([&](QWidget& editor) {
        test::inNextDialog([&](QWidget& picker) {
            const int line = test::lineOf(picker, stew, goods);
            test::typeCell(picker, goods, line, "qty", "7");
            EXPECT_EQ(test::captioned(picker, goods, line),
                      "상품명 우렁된장찌개|규격 1인분|수량 7|단가 9,000|판매공급가 57,273|판매부가세 "
                      "5,727|판매합계 63,000");
            test::picture(picker, "shipment-picker");
            press("BtnOK", &picker);
        });
        press("BtnInsert", &editor);
        test::inNextDialog([&](QWidget& picker) {
            test::workBeside("erp_pos_etc_sale_pm_temp", "group_idx", "qty");
            test::choose(picker, "OptionPI1", "식사"); // reads them again
            EXPECT_EQ(test::column(picker, goods, "prod_nm").count(stew), 1);
            test::typeCell(picker, goods, test::lineOf(picker, stew, goods), "qty", "2");
            EXPECT_EQ(ask("select count(*) from erp_pos_etc_sale_pm_temp where qty = 2"), "1");
            test::typeCell(picker, goods, test::lineOf(picker, stew, goods), "sal_danga", "8700");
            press("BtnOK", &picker);
        });
        press("BtnInsert", &editor);
        EXPECT_EQ(test::gridOf(editor, goods).lineCount(), 1);
        EXPECT_EQ(test::captioned(editor, goods, 0),
                  "상품명 우렁된장찌개|규격 1인분|수량 9|단가 8,700|판매공급가 71,182|판매부가세 "
                  "7,118|판매합계 78,300");
        EXPECT_EQ(test::captioned(editor, goods, -1),
                  "수량 9|판매공급가 71,182|판매부가세 7,118|판매합계 78,300");
        EXPECT_EQ(ask("select count(*) from erp_pos_etc_sale_list_temp"), "1")
            << "what a colleague is picking isn't taken";
        test::picture(editor, "shipment-editor");
        messages.answers = {0};
        EXPECT_FALSE(editor.close()) << "the picked goods would be lost";
        EXPECT_NE(said(), "");
    });
    command(Tool::New);
}

TEST_F(OtherShipments, BelongToTheirStore)
{
    const QString voucher = enter();
    EXPECT_TRUE(voucher.startsWith('E')) << voucher.toStdString();
    const QStringList stores = test::column(*screen, firstGrid(), "store_nm");
    EXPECT_EQ(stores.count(gangnam), stores.size()) << "a store sees its own";
    EXPECT_EQ(
        value(
            R"(concat_ws(' ', store_idx, jeonpyo_state, reg_type, sale_type, sale_date, round(money_sum), round(tax_sum),
                                 total_sum, note_text, reg_date::date = current_date, upd_date::date = current_date, upd_user))",
            voucher),
        QString("%1 Y ERP D %2 80000 8000 88000 시식 t t %3")
            .arg(GetStoreIdx(), yesterday, GetLoginUserIdx()));
    EXPECT_EQ(saveFor("강남역점", voucher), "0");
    EXPECT_EQ(saveFor(gangnam, voucher), "1");
}

TEST_F(OtherShipments, AreChangedFromWhatWasStored)
{
    const QString voucher = enter();
    tenant().exec("update erp_pos_etc_sale_list set sal_amt = 71000, sal_vat = 7300 where jeonpyo_idx = :key",
                  {{"key", voucher}});
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(test::captioned(editor, goods, 0),
                  "상품명 우렁된장찌개|규격 1인분|수량 10|단가 8,800|판매공급가 71,000|판매부가세 "
                  "7,300|판매합계 88,000");
        test::typeCell(editor, goods, 0, "qty", "0");
        EXPECT_EQ(press("BtnOK", &editor), "현재 수량이 없습니다.");
        test::typeCell(editor, goods, 0, "qty", "5");
        QTest::keyClick(&editor, Qt::Key_Escape);
        EXPECT_TRUE(editor.isVisible()) << "with what was typed";
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    EXPECT_EQ(value("concat_ws(' ', sale_type, total_sum)", voucher), "D 44000");
    EXPECT_EQ(storedOther(), "그대로gone10001");
}

TEST_F(OtherShipments, ATypedQuantityIsThatOfItsLine)
{
    enter();
    test::inNextDialog([&](QWidget& editor) {
        tenant().exec(R"(
            insert into erp_pos_etc_sale_list_temp
            select (jsonb_populate_record(l, '{"prod_cd": "other"}')).* from erp_pos_etc_sale_list_temp l)");
        test::typeCell(editor, goods, 0, "qty", "0");
        EXPECT_EQ(ask("select count(*) from erp_pos_etc_sale_list_temp where qty = 0"), "1");
    });
    command(Tool::Save);
}

TEST_F(OtherShipments, AreChangedUnlessSomebodyElseWasFaster)
{
    const QString voucher = enter();
    test::inNextDialog([&](QWidget& editor) {
        for (const auto& [change, told] :
             {std::pair("jeonpyo_state = 'A'", "수정할 수 없는 상태입니다."),
              {"jeonpyo_state = 'Y', note_text = '2', reg_type = 'POS'", "다른 사용자가"}}) {
            tenant().exec(QByteArray("update erp_pos_etc_sale set ") + change + " where jeonpyo_idx = :key",
                          {{"key", voucher}});
            EXPECT_TRUE(press("BtnOK", &editor).startsWith(told));
        }
    });
    command(Tool::Save);
}

TEST_F(OtherShipments, TakeTheirRecipesMaterialsWhileTheyAreConfirmed)
{
    const db::Decimal before = stock(gangnam, paste), radish = stock(gangnam, "무");
    const QString voucher = enter();
    EXPECT_EQ(stock(gangnam, paste), before);
    EXPECT_EQ(press("BtnConfirm"), "전표확정을 하시겠습니까?");
    EXPECT_EQ(stock(gangnam, paste), before - number("0.8"));
    EXPECT_EQ(stock(gangnam, "무"), radish - 1);
    EXPECT_EQ(ask("select string_agg(jeonpyo_idx, ' ') from erp_pos_etc_sale "
                  "where store_idx = :store and confirm_date = current_date",
                  {{"store", GetStoreIdx()}}),
              voucher);

    tenant().exec("update erp_pos_etc_sale set reg_type = 'POS'");
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    screen->grid().goTo({{"jeonpyo_idx", voucher}});
    EXPECT_EQ(press("BtnCancel"), "확정취소를 하시겠습니까?");
    EXPECT_EQ(stock(gangnam, paste), before);
    EXPECT_EQ(value("concat_ws(' ', reg_type, upd_user)", voucher), "ERP " + GetLoginUserIdx());
    EXPECT_EQ(value("concat_ws(' ', reg_type, upd_user)", "OTHER"), "POS");
}

TEST_F(OtherShipments, KeepWhatADishAndItsMaterialsCost)
{
    const QString voucher = enter();
    press("BtnConfirm");
    const auto costs = [&](const char* table) {
        return ask(R"(
            select string_agg(concat_ws(' ', tax_sw, round(pur_amt), round(pur_vat), round(pur_tot_amt)), '|' order by pur_amt)
            from :table where jeonpyo_idx = :key)",
                   {{"table", db::Name(table)}, {"key", voucher}});
    };
    EXPECT_EQ(costs("erp_pos_etc_sale_list"), "2 11 12 13");
    EXPECT_EQ(costs("erp_pos_etc_sale_recipe"), "0 0 0|2 63 6 69|0 217 22 239") << "of one dish";
}

TEST_F(OtherShipments, ConfirmedOnesAreClosed)
{
    const QString voucher = enter();
    press("BtnConfirm");
    EXPECT_EQ(press("BtnConfirm"), "이미 확정된 상태입니다.");
    EXPECT_EQ(saveFor(gangnam, voucher), "0");
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.|삭제할 수 없는 상태입니다.");
}

TEST_F(OtherShipments, HeadOfficeSeesWhatTheyTook)
{
    const QString voucher = enter();
    press("BtnConfirm");
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    screen->grid().goTo({{"jeonpyo_idx", voucher}});
    test::choose(*screen, "OptionJaje", "보이기");
    EXPECT_EQ(current().section('|', 1, 3), "매장명 강남점|구분 폐기|상태 확정");
    EXPECT_EQ(current().section('|', 5),
              "매출일 " + yesterday + "|공급가 80,000|부가세 8,000|합계 88,000|비고 시식");
    const char* lines[] = {
        "상품명 우렁된장찌개|규격 1인분|수량 10|단가 8,800|판매공급가 80,000|판매부가세 8,000|판매합계 "
        "88,000",
        "자재명 무|규격 18kg|수량 1|단가 783|판매공급가 783|판매부가세 78|판매합계 861",
        "자재명 누리된장|규격 14kg|수량 1|단가 3,286|판매공급가 2,629|판매부가세 263|판매합계 2,891",
        "수량 10|단가 0|판매공급가 0|판매부가세 0|판매합계 0"}; // a material that is gone
    for (int line = 0; line < 4; ++line)
        EXPECT_EQ(test::captioned(*screen, goods, line), lines[line]);
    test::picture(*screen, "shipments");
}

TEST_F(OtherShipments, ShowGoodsThatTheStoreNoLongerHas)
{
    screen->grid().goTo({{"jeonpyo_idx", "OTHER"}});
    EXPECT_EQ(screen->grid(1).lineCount(), 1);
    test::inNextDialog([&](QWidget& editor) { EXPECT_EQ(test::gridOf(editor, goods).lineCount(), 1); });
    command(Tool::Save);
}

TEST_F(OtherShipments, TheCurrentOneIsExportedByItsGoods)
{
    const QString voucher = enter();
    press("BtnConfirm");
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    screen->grid().goTo({{"jeonpyo_idx", voucher}});
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    command(Tool::Excel);
    qunsetenv("DAREVODU_FOLDER");
    const QString file = "Report/기타출고_(" + QDate::currentDate().toString(Qt::ISODate) + ").xlsx";
    const QList<QStringList> sheet = office::readWorkbook(folder.filePath(file)).first().rows;
    ASSERT_EQ(sheet.size(), 2);
    EXPECT_EQ(sheet[1].mid(0, 4), QStringList({voucher, gangnam, "폐기", "확정"}));
    EXPECT_EQ(sheet[1].mid(5), QStringList({yesterday, stew, "10", "8800", "80000", "8000", "88000"}));
}

TEST_F(OtherShipments, ShowTheirRecipesToHeadOfficeOnly)
{
    EXPECT_FALSE(test::find(*screen, "OptionJaje")->isVisibleTo(screen));
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    EXPECT_TRUE(test::find(*screen, "OptionJaje")->isVisibleTo(screen));
}

TEST_F(OtherShipments, AreListedByTheirKindAndTheDayOfTheirEntry)
{
    tenant().exec(R"(
        insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, sale_type, reg_date, sale_date)
        select kind, :store, 'Y', kind, current_date - 5, current_date from unnest(array['S', 'C']) kind)",
                  {{"store", GetStoreIdx()}});
    screen->filters().find<ChecksFilter>()->setCodes({"C"});
    test::find<QCheckBox>(*screen, "OptionBaljuDate")->setChecked(true);
    for (const auto& [ago, listed] : {std::pair{5, "C"}, {4, ""}}) {
        const QDate day = QDate::currentDate().addDays(-ago);
        screen->findChildren<PeriodFilter*>().first()->setPeriod(day, day);
        screen->search();
        EXPECT_EQ(test::column(*screen, firstGrid(), "jeonpyo_idx").join(' '), listed) << ago;
    }
}

TEST_F(OtherShipments, TheCurrentOneIsDeletedWhateverIsTicked)
{
    const QString voucher = enter();
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    screen->grid().goTo({{"jeonpyo_idx", voucher}});
    {
        const test::Rival store(login.database,
                                "update erp_pos_etc_sale set jeonpyo_state = 'A' where jeonpyo_idx = '" +
                                    voucher.toUtf8() + "'");
        command(Tool::Delete);
        EXPECT_TRUE(said().contains("삭제할 수 없는 상태입니다. 확인해주십시오."));
    }
    tenant().exec("update erp_pos_etc_sale set jeonpyo_state = 'Y' where jeonpyo_idx = :key",
                  {{"key", voucher}});
    const int all = screen->grid().lineCount();
    screen->grid().model().tickAll(true);
    messages.answers = {2};
    for (const int left : {all, all - 1}) {
        command(Tool::Delete);
        EXPECT_TRUE(said().contains("삭제하시겠습니까?"));
        EXPECT_EQ(screen->grid().lineCount(), left);
    }
    EXPECT_EQ(
        ask("select count(*) from erp_pos_etc_sale_recipe where jeonpyo_idx = :key", {{"key", voucher}}),
        "0");
}

TEST_F(OtherShipments, HeadOfficeShipsForTheStoreThatItPicks)
{
    become("HEAD");
    open(ShowErpPosEtcSaleForm);
    test::type(*screen, "OptionStore", gangnam + '\n');
    test::inNextDialog([&](QWidget& editor) {
        test::type(editor, "OptionStore", "분당");
        EXPECT_FALSE(test::find(editor, "BtnInsert")->isEnabled()) << "no store yet";
        test::inNextDialog([&](QWidget& picker) { press("BtnOK", &picker); });
        press("BtnStoreSearch", &editor);
        EXPECT_EQ(test::find<QLineEdit>(editor, "OptionStore")->text(), "분당점");
        pick(editor, stew, "1");
        pick(editor, "물냉면", "1");
        EXPECT_EQ(test::column(editor, goods, "prod_nm").join(' '), "물냉면 우렁된장찌개");
        EXPECT_FALSE(test::find(editor, "BtnStoreSearch")->isEnabled()) << "the goods are that store's";
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    command(Tool::New);
    EXPECT_EQ(ask("select count(*) from erp_pos_etc_sale where store_idx = :store",
                  {{"store", storeKey("분당점")}}),
              "1");
}

TEST_F(OtherShipments, TickedOnesAreConfirmedAllOrNone)
{
    test::asMaker("update erp_pos_etc_sale set jeonpyo_state = 'Y', reg_date = now() - interval '1 year', "
                  "sale_date = current_date");
    open(ShowErpPosEtcSaleForm);
    screen->search();
    const int last = screen->grid().lineCount() - 1;
    ASSERT_GT(last, 0);
    EXPECT_TRUE(std::ranges::is_sorted(test::column(*screen, firstGrid(), "jeonpyo_idx"),
                                       std::greater())); // newest first
    const QByteArray isLast =
        "jeonpyo_idx = '" + screen->grid().model().row(last).text("jeonpyo_idx").toUtf8() + "'";
    test::asMaker("update erp_pos_etc_sale set jeonpyo_state = 'A' where " + isLast); // by somebody else
    for (const auto& [button, told] : {std::pair("BtnConfirm", "전표확정을 하시겠습니까?"),
                                       {"BtnConfirm", "전표확정을 하시겠습니까?"},
                                       {"BtnCancel", "확정취소를 하시겠습니까?"}}) {
        screen->grid().model().tickAll(true);
        EXPECT_EQ(press(button), told);
    }
    test::asMaker("alter table erp_pos_etc_sale add check (jeonpyo_state = 'Y' or not " + isLast + ")");
    screen->grid().model().tickAll(true);
    EXPECT_EQ(press("BtnConfirm"), "전표확정을 하시겠습니까?|작업에 실패하였습니다.");
    EXPECT_EQ(ask("select count(*) from erp_pos_etc_sale where jeonpyo_state = 'A'"), "0");
}
