#include "touch_form.h"

#include "common/ordering/order_rules.h"
#include "components/controls/month_calendar.h"

#include <QComboBox>

// The window of 강남점 is closed. Its group of materials has 무, and a royalty is due. Another store orders
// at the same time and has a royalty, a group and a material of its own.
class Parcels : public TouchForm {
  protected:
    Parcels() : TouchForm(&scene)
    {
        tenant().exec("update erp_store_balju_list_temp set royalty_idx = 'S'");
        become("STORE1");
        open(ShowStoreBaljuManageForm);
    }
    static void setOut()
    {
        OrderRoad::setOut();
        test::giveFranchiseKey("F16121200003");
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
            where jaje_name = '월 로열티')");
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

  private:
    static inline test::Scene scene{setOut};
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
}
