#include "fixture.h"
#include "screen/forms/form.h"
#include "support/chain.h"

namespace {

// On which days a material is delivered, and when stores order it for them. Another franchise has others.
class DeliveryDays : public Materials {
  protected:
    DeliveryDays()
    {
        test::asMaker("insert into edm_balju_jaje (franchise_idx, jaje_code, store_delivery_week_day) "
                      "select 'FX', '10001', day from unnest(array['일', '월']) day");
        neighbour_.emplace();
    }
    static Form& formOf(QWidget& dialog) { return *dialog.findChild<Form*>(); }
    // 돼지 앞다리살 comes on Sundays.
    void enter()
    {
        open(ShowBaljuExtendJajeBsForm);
        test::inNextDialog([this](QWidget& dialog) {
            test::inNextDialog([this](QWidget& picker) {
                test::type(picker, "OptionJajeNM", pork + '\n');
                test::doubleClick(picker, first, 0);
            });
            test::click(dialog, "BtnJajeSearch");
            test::click(dialog, "delivers_0");
            test::click(dialog, "BtnOK");
        });
        EXPECT_EQ(command(Tool::New), "");
    }
    const QString sunday = "금요일 19:00~23:59, 토요일 00:00~14:00 - 일요일 배송";

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(DeliveryDays, AStoreIsOfferedAMaterialWithinItsOrderWindows)
{
    enter();

    const QDate friday(2024, 3, 1), saturday(2024, 3, 2), sunday(2024, 3, 3);
    const QDateTime tooLate(saturday, {14, 0, 1});
    EXPECT_NE(offered("강남점", pork, tooLate), ""); // head office may always order
    become("STORE1");
    const std::pair<QDateTime, bool> cases[]{{{friday, {18, 59, 59}}, false},
                                             {{friday, {19, 0}}, true},
                                             {{saturday, {14, 0}}, true},
                                             {tooLate, false},
                                             {{sunday, {10, 0}}, false}};
    for (const auto& [when, isOpen] : cases)
        EXPECT_EQ(!offered("강남점", pork, when).isEmpty(), isOpen) << qPrintable(when.toString());

    become("HEAD");
    open(ShowBaljuExtendJajeBsForm);
    test::clickCell(*screen, first, lineOf(pork), "JAJE_NAME");
    command(Tool::Delete);
    become("STORE1");
    EXPECT_NE(offered("강남점", pork, tooLate), "");
}

TEST_F(DeliveryDays, NeedAMaterialAndOrderDaysOfTheirOwn)
{
    open(ShowBaljuExtendJajeBsForm);
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "자재를 선택해주십시오.");
        formOf(dialog).setValue("jaje_name", "보리굴비");
        formOf(dialog).setValue("jaje_code", "10006");
        EXPECT_EQ(press("BtnOK", &dialog), "배송일 사용여부 체크가 존재하지 않습니다.");
        test::click(dialog, "delivers_0");
        test::click(dialog, "delivers_1");
        test::picture(dialog, "material-days");
        test::choose(dialog, "store_po_week_day_1", "금요일");
        EXPECT_EQ(press("BtnOK", &dialog), "주문 일자가 중복되었습니다.");
        test::choose(dialog, "store_po_week_day_1", "토요일");
        EXPECT_EQ(press("BtnOK", &dialog), "이미 등록된 자재입니다.");
        formOf(dialog).setValue("jaje_code", "10001");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(command(Tool::New), "");
}

TEST_F(DeliveryDays, AreListedFromMonday)
{
    enter();
    EXPECT_EQ(test::cell(*screen, first, lineOf(pork), "DAY1"), sunday);
    test::inNextDialog([this](QWidget& dialog) {
        test::click(dialog, "delivers_1");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(command(Tool::Save), "");
    EXPECT_EQ(test::cell(*screen, first, lineOf(pork), "DAY2"), sunday);
    command(Tool::Delete);
    EXPECT_EQ(test::column(*screen, first, "JAJE_NAME"), QStringList("보리굴비"));
}

TEST_F(DeliveryDays, AChangeKeepsTheHoursThatAColleagueSet)
{
    enter();
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(formOf(dialog).value("jaje_name"), pork);
        tenant().exec( // a colleague
            "update edm_balju_jaje set from_time_start = '20:00:00' "
            "where franchise_idx = 'F11062000001' and jaje_code = '10001'");
        test::type(dialog, "to_time_end_0", "13:00:00");
        test::type(dialog, "to_time_end_3", "13:00:00"); // not ticked
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(command(Tool::Save),
              "수요일은 배송일로 체크되지 않아 주문시간이 저장되지 않습니다.\n계속하시겠습니까?");
    EXPECT_EQ(test::cell(*screen, first, lineOf(pork), "DAY1"),
              QString(sunday).replace("19", "20").replace("14", "13"));
}
