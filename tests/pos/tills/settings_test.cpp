#include "tills.h"

#include <QRegularExpression>
#include <QTabBar>

// What the tills of 강남점 do. Of "0101" and "0102" one is on.
class Options : public Tills {
  protected:
    Options()
    {
        ask("update ss_option_pos set op_set_yn = 'y' where store_idx <> :owner"); // either state would
                                                                                   // differ
        fetch("ss_option_pos");
        before_ = ask(ofOthers_);
    }
    ~Options() override { EXPECT_EQ(ask(ofOthers_), before_) << "of other stores"; }

    static QString saved(Screen& options)
    {
        options.command(Tool::Save);
        return fetch("ss_option_pos", "concat_ws(',', op_pos_no, op_idx, op_set_yn)");
    }

  private:
    const QByteArray ofOthers_ =
        "select op_set_yn from ss_option_pos where store_idx <> :owner order by store_idx, op_pos_no, op_idx";
    QString before_;
};

TEST_F(Options, OnlyChangedOnesWaitForTheirTill)
{
    Screen& options = open(ShowOptionSetupForm);
    click(options, "Option02");
    click(options, "Option03");
    EXPECT_EQ(saved(options), "001,0101,N|001,0102,Y|001,0103,Y");
    EXPECT_EQ(said(), "저장에 성공하였습니다.");
    click(options, "Option03");
    EXPECT_EQ(saved(options), "001,0103,N");
    choose(options, "OptionPos", "홀");
    click(options, "Option02");
    EXPECT_EQ(saved(options), "002,0101,N|002,0102,Y");
}

TEST_F(Options, TickedOnesAreNotDroppedUnasked)
{
    Screen& options = open(ShowOptionSetupForm);
    click(options, "Option03");
    messages.answers = {2};
    find<QTabBar>(options, "TabPages")->setCurrentIndex(1);
    EXPECT_EQ(saved(options), "001,0103,Y");
}

TEST_F(Options, OfThoseThatExcludeEachOtherOneRemains)
{
    // So does "0103", but neither "0113", which is out of use, nor "0201" on another page.
    ask("update ss_option set check_radio = 1, use_yn = case when option_idx = '0113' and store_idx = :owner "
        "then 'N' else 'Y' end where option_idx in ('0103', '0113', '0201')");
    ask("update ss_option_pos set op_set_yn = case op_idx when '0102' then 'Y' else 'N' end "
        "where store_idx = :owner and op_idx in ('0101', '0102')");
    Screen& options = open(ShowOptionSetupForm);
    ask("update ss_option_pos set op_set_yn = case when op_idx in ('0103', '0113', '0201') then 'y' else 'N' "
        "end where store_idx = :owner"); // a colleague
    click(options, "Option01");
    EXPECT_EQ(saved(options), "001,0101,Y|001,0102,N|001,0103,N");
    choose(options, "OptionPos", "홀");
    click(options, "Option03"); // is on
    EXPECT_EQ(saved(options), "");
}

TEST_F(Options, ThoseInUseStandOnTheirPages)
{
    ask("update ss_option set use_yn = 'N' where option_idx = '0113'");
    Screen& options = open(ShowOptionSetupForm);
    qsizetype shown = 0;
    auto* pages = find<QTabBar>(options, "TabPages");
    for (int page = 0; page < pages->count(); ++page) {
        pages->setCurrentIndex(page);
        const auto boxes = options.findChildren<QWidget*>(QRegularExpression("^Option\\d{2}$"));
        shown += std::ranges::count_if(boxes, &QWidget::isEnabled);
    }
    EXPECT_EQ(QString::number(shown),
              ask("select count(*) from ss_option where store_idx = :owner and use_yn = 'Y'"));
}

TEST_F(Tills, WagesAreSetForTheGradesInUse)
{
    ask("update ei_hour set use_yn = 'N' where grd_cd = '03'");
    ask("update ei_hour set grd_amt = case store_idx when :owner then 100 * grd_cd::integer else 7 end");
    Screen& wages = open(ShowHourlySetupForm);
    EXPECT_EQ(captioned(wages), "1등급 100|2등급 200|3등급 0|4등급 400|5등급 500|6등급 600");
    EXPECT_TRUE(find<QLineEdit>(wages, "Grade03")->isReadOnly());
    type(wages, "Grade02", "12345");
    wages.command(Tool::Save);
    EXPECT_EQ(messages.last(), "수정작업에 성공하였습니다.");
    EXPECT_EQ(fetch("ei_hour", "grd_cd, grd_amt"), "02,12345");
    ask("update ei_employee set eia_grd = '02', eia_amt = 12345 where emp_no in ('0001', '0005', '0006')"); // one has a salary
    type(wages, "Grade02", "12500");
    wages.command(Tool::Save);
    EXPECT_TRUE(messages.last().contains("사용자 2명의 시급액은 이전 금액입니다."));
    ask("update ei_hour set use_yn = 'N' where grd_cd = '04'");
    click(wages, "BtnOpen");
    EXPECT_TRUE(find<QLineEdit>(wages, "Grade04")->isReadOnly());
}

class StoreData : public Tills {};

TEST_F(StoreData, EachValueStandsAtItsCaption)
{
    ask("update cm_store set store_nm = 'name', ceo_nm = 'owner', biz_no = '1234567890', tel_no = '02-1-2', "
        "cp_no = '010-3-4', zip_no = '04524', addr = 'street', email_addr = 'mail', home_page = 'page', "
        "bigo = 'note' where store_idx = :owner");
    Screen& screen = open(ShowShopInfomationForm);
    EXPECT_EQ(captioned(screen), "*매장명 name|*대표자 owner|사업자번호 123-45-67890|전화번호 02-1-2|핸드폰 "
                                 "010-3-4|매장주소 04524| street|메일 mail|홈페이지 page|비고 note");
    EXPECT_TRUE(find(screen, "BtnPostCode")->isVisible());
}

TEST_F(StoreData, NumbersKeepTheFormThatTheTillsRead)
{
    Screen& screen = open(ShowShopInfomationForm);
    for (const auto& [box, text] :
         {std::pair("biz1", "12"), {"biz2", "3"}, {"biz3", "45"}, {"tel1", ""}, {"tel2", ""}, {"tel3", ""}})
        type(screen, box, text);
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("cm_store", "biz_no, tel_no"), "12 3 45   ,--");
    screen.command(Tool::Refresh);
    EXPECT_EQ(find<QLineEdit>(screen, "biz3")->text(), "45");
}

TEST_F(StoreData, AreSavedOnlyWithAnOwnerAndWhereTheyWereChanged)
{
    Screen& screen = open(ShowShopInfomationForm);
    type(screen, "ceo_nm", " ");
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "대표자명을 확인해주십시오.|수정작업이 실패하였습니다.");
    type(screen, "ceo_nm", "김");
    ask("update cm_store set bigo = '동료'"); // what was left alone stays as it is by now
    screen.command(Tool::Save);
    EXPECT_EQ(said(), "수정작업이 성공하였습니다.");
    EXPECT_EQ(fetch("cm_store", "ceo_nm, bigo"), "김,동료");
}

class TillsThatKeepTheirMasters : public Tills {
  protected:
    TillsThatKeepTheirMasters() : Tills("STORE4") {}
};

TEST_F(TillsThatKeepTheirMasters, RefuseEveryChangeButSingleBoxesAndCells)
{
    struct Window {
        void (*show)();
        QList<Tool> tools;
        QList<const char*> buttons = {};
    };
    using enum Tool;
    for (const Window& window :
         QList<Window>{{ShowOptionSetupForm, {Save}},
                       {ShowHourlySetupForm, {Save}},
                       {ShowShopInfomationForm, {Save}},
                       {ShowUserRegisterForm, {New, Save}},
                       {ShowPeripheralForm, {New, Save, Delete}, {"BtnDown"}},
                       {ShowDeviceLinkForm, {}, {"BtnSelect", "BtnUnselect"}},
                       {ShowDiscountCodeForm, {New, Save, Delete}, {"BtnNewCode", "BtnEditCode", "BtnStop"}},
                       {ShowTellerCodeForm, {Save, Delete}, {"BtnNewIn", "BtnStop"}},
                       {ShowShortCutAddressCodeForm, {New, Save, Delete}, {"BtnStop3"}},
                       {ShowOrderSaleCancelCodeForm, {Save}, {"BtnNewOrder", "BtnStop"}},
                       {ShowStampInfoForm, {}, {"BtnSave"}},
                       {ShowFunctionKeySetupForm, {}, {"BtnReset", "BtnSave"}},
                       {ShowPrintOptionForm, {}, {"BtnSaveTitle", "BtnSaveFooter"}}}) {
        Screen& screen = open(window.show);
        messages.texts.clear();
        for (const Tool tool : window.tools) {
            EXPECT_TRUE(screen.tools() & tool) << qPrintable(screen.objectName());
            screen.command(tool);
        }
        const auto lists = screen.findChildren<grid::Grid*>();
        EXPECT_TRUE(lists.isEmpty() || std::ranges::any_of(lists, &grid::Grid::lineCount))
            << qPrintable(screen.objectName()); // filled at once
        for (const char* button : window.buttons)
            click(screen, button);
        EXPECT_EQ(messages.texts,
                  QStringList(window.tools.size() + window.buttons.size(),
                              "볼나ERP에서는 사용이 제한되었습니다.\n볼나POS에서 사용해주십시오."))
            << qPrintable(screen.objectName());
    }
    const auto& screens = Workspace::instance().screens();
    inNextDialog([&](QWidget& dialog) {
        click(*find(dialog, "Level001"), "LevelSecu");
        EXPECT_TRUE(press("BtnSave", &dialog).startsWith("볼나ERP에서는 사용이 제한"));
    });
    ShowUserLevelSetup(nullptr, GetStoreIdx());
    Screen& links = **std::ranges::find(screens, QString("TfmDeviceLink"), &QObject::objectName);
    fetch("ss_device_link");
    doubleClick(links, "DBAdvGrid1", 0, "mark@PRINT_01");
    EXPECT_EQ(fetch("ss_device_link"), "1");
    click(*screens.last(), "Check700");
    EXPECT_EQ(ask("select no1 from ss_print_shadowoption where store_idx = :owner and maintitle = '2'"), "Y");
}

TEST_F(TillsOfHeadOffice, WindowsOfStoresStayClosed)
{
    for (const auto show :
         {ShowOptionSetupForm, ShowShopInfomationForm, ShowUserRegisterForm, ShowPrintOptionForm})
        show();
    EXPECT_TRUE(Workspace::instance().screens().isEmpty());
}
