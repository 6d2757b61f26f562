#include "tills.h"

// Why 강남점 cancels orders and sales: three reasons for each, numbered from "10".
class CancelReasons : public Tills {
  protected:
    static void enter(const QStringList& names, const std::function<void()>& opening)
    {
        inNextDialog([=](QWidget& dialog) {
            for (const QString& name : names) {
                type(dialog, "clr_nm", name);
                click(dialog, "BtnOK");
            }
        });
        opening();
    }
};

TEST_F(CancelReasons, AreNumberedAndNamedOnceForEachKind)
{
    Screen& screen = open(ShowOrderSaleCancelCodeForm);
    enter({odd, odd.toUpper()}, [&] { click(screen, "BtnNewSale"); });
    EXPECT_EQ(said(), "중복된 명칭을 사용하였습니다.");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, clr_nm"), "03,13," + odd);
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("clr_nm"), odd);
    enter({odd}, [&] { click(screen, "BtnNewOrder"); });
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, use_yn"), "01,13,Y");
    EXPECT_EQ(column(screen, "GridOrder", "clr_nm"),
              (QStringList{odd, "고객 변심", "재료 소진", "주문 실수"}));
    EXPECT_EQ(gridOf(screen, "GridSale").lineCount(), 4);
}

TEST_F(CancelReasons, AreStoppedAndRenamedInTheFocusedList)
{
    Screen& screen = open(ShowOrderSaleCancelCodeForm);
    goTo(screen, "GridSale", "clr_cd", "10");
    click(screen, "BtnUse"); // it is
    EXPECT_EQ(fetch("cm_cancel"), "");
    click(screen, "BtnStop");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, use_yn"), "03,10,N");
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("use_yn"), "N");
    goTo(screen, "GridOrder", "clr_cd", "10");
    enter({"늦음"}, [&] { screen.command(Tool::Save); });
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, clr_nm, use_yn"), "01,10,늦음,Y");
    EXPECT_EQ(captioned(screen, "GridOrder", gridOf(screen, "GridOrder").currentLine()),
              "사용/중지 사용|계정명칭 늦음");
}
