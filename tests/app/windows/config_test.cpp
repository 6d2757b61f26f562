/*
 * Drives the configuration dialog by its widget names and checks what a save leaves in the
 * database, in the program's options and among the message boxes. Control runs through onPage: it
 * registers what to do once the dialog is open, lets ShowConfigSetup open it, turns to a page,
 * acts and clicks BtnOK. Results are then read by SQL, through option objects or by opening the
 * dialog a second time. Tests of the Config fixture start as HEAD and change to another login with
 * test::become, while those of ConfigOfLogins bring a login or a whole program of their own.
 */
#include "app/main_window.h"
#include "app/scaling.h"
#include "app/screens.h"
#include "common/choices.h"
#include "common/dm.h"
#include "common/main_menu.h"
#include "common/options.h"
#include "common/ordering/goods_payment.h"
#include "support/captions.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QComboBox>
#include <QCoreApplication>
#include <QInputDialog>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabWidget>

namespace {

// The values serve as tab indexes of PageControl1, General being 0 and GoodsPayment 5, so their
// order has to follow the order of the tabs. A tab inserted in the middle needs its value at the
// same place here.
enum Page { General, Orders, Purchasing, ICube, IU, GoodsPayment };
// What a contract with the payment service consists of.
const std::pair<const char*, const char*> contract[]{{"EditOptionKSANPCompNo", "4711"},
                                                     {"EditOptionKSANPBankKey", "7"},
                                                     {"EditOptionKSANPCompName", "누리봄"}};
// What the dialog says when a changed option could not be written. The first-screen row has
// another text for its failure.
const QString notChanged = "수정 작업에 실패하였습니다.";

// The page is an int so that both a Page and a plain loop counter fit.
void turnTo(QWidget& dialog, int page)
{
    test::find<QTabWidget>(dialog, "PageControl1")->setCurrentIndex(page);
}

// The handler has to be registered before ShowConfigSetup, since that call opens the dialog and
// the handler works within it. That is also why capturing page and act by reference is enough, and
// why tests can check results as soon as onPage has returned.
void onPage(Page page, const std::function<void(QWidget&)>& act)
{
    test::whenDialogOpens([&](QWidget& dialog) {
        turnTo(dialog, page);
        act(dialog);
        test::click(dialog, "BtnOK");
    });
    ShowConfigSetup();
}

bool isChecked(const QWidget& dialog, const char* box)
{
    return test::find<QAbstractButton>(dialog, box)->isChecked();
}

// Reads the rows of the franchise for one option as "use_yn/data_01". concat turns a null into
// nothing, so a row with the code 0 and no tick reads "/0", and a ticked sum reads "Y/50000". No
// row at all gives an empty string, which differs from "N/", a row without a value. Two rows would
// appear side by side with a blank between them, so a save that adds a row instead of changing one
// is noticed.
QString stored(const char* option)
{
    return tenant().value(R"(select string_agg(concat(use_yn, '/', data_01), ' ') from erp_config_setup
                             where store_idx = :franchise and option_name = :option)",
                          {{"franchise", GetFranchiseIdx()}, {"option", option}});
}

// login is declared first, so it exists before messages begins to collect and outlives it. Both
// are made anew for each test, hence texts starts empty and no option saved by one test is counted
// on by another.
class Config : public testing::Test {
  protected:
    test::Login login{"HEAD"};
    test::Messages messages;
};

} // namespace

// Sixteen rows go through one open dialog: pick the choice, compare its caption, press the save
// button of that row, read the option back. Reading straight after the click ties a wrong option
// name or code to the row that caused it.
TEST_F(Config, EachRowSavesItsOwnOption)
{
    const struct {
        Page page;
        const char *choice, *caption, *button, *option, *code;
    } rows[] = {
        {General, "EditStoreBrandSelectType1", "일반 방식", "bsSkinButton3",
         "STORE_BRAND_SELECT_TYPE_FRANCHISE", "UNSELECT"},
        {General, "EditFranchiseNewBaljuPopup2", "사용", "bsSkinButton4", "FRANCHISE_NEW_BALJU_POPUP", "Y"},
        {Orders, "EditBaljuQtyType3", "자동", "BtnBaljuQtyType", "BALJU_QTY_TYPE_COMMON", "0"},
        {Orders, "EditBaljuCenterType2", "센터별 분류 전표 방식", "BtnBaljuCenterType", "BALJU_CENTER",
         "PART_CENTER"},
        {Orders, "EditBaljuJajeType2", "자재별 분류 전표 방식", "BtnBaljuJajeType", "BALJU_JAJE_BAESONG",
         "PART_BAESONG"},
        {Orders, "EditBaljuShowMoneyStore2", "금액 감추기", "BtnBaljuShowMoneyStore", "BALJU_SHOWMONEY_STORE",
         "MONEY_HIDE"},
        {Orders, "EditBaljuFormTypeFranchise3", "직접 입력 방식", "BtnBaljuFormTypeFranchise",
         "BALJU_FORM_TYPE_FRANCHISE", "EXCEL_TYPE"},
        {Orders, "EditGongGupJaType2", "센터", "BtnGongGupJaType", "BALJU_GONGGUPJA", "CENTER"},
        {Orders, "EditOptionBaljuNoticeCheck3", "긴급공지", "BtnBaljuNoticeCheck", "BALJU_NOTICE_CHECK",
         "URGENCY"},
        {Orders, "OptionPrintBank2", "가상계좌", "BtnPrintBank", "PRINT_BANK_INFO", "VBANK"},
        {Orders, "EditBaljuFormTypeStore1", "목록 선택 방식", "BtnBaljuFormTypeStore",
         "BALJU_FORM_TYPE_STORE", "GRID_TYPE"},
        {Orders, "EditBaljuGoodsSortType2", "코드 정렬", "BtnBaljuGoodsSortType", "SUBALJU_GOODS_SORT",
         "CODE_SORT"},
        {Orders, "EditPurchaseRegType2", "직접 입력 방식", "bsSkinButton1", "PURCHASE_FORM_TYPE_FRANCHISE",
         "EXCEL_TYPE"},
        {Orders, "EditOptionBaljuTaxInclude2", "부가세 제외 표현", "BtnOptionBaljuTaxInclude",
         "BALJU_TAX_INCLUDE", "TAX_NOT_INCLUDE"},
        {Orders, "EditBaljuBillListType2", "A4 1장 출력", "BtnBaljuBillListType", "BILL_LIST_TYPE",
         "FULL_PAGE"},
        {Purchasing, "EditOptionCenterPurchaseShowMoneyType2", "감추기",
         "BtnOptionCenterPurchaseShowMoneyType", "CENTER_PURCHASE_SHOW_MONEY", "N"},
    };
    onPage(Orders, [&](QWidget& dialog) {
        test::click(dialog, "EditBaljuShowMoneyFranchise2"); // and never saved
        for (const auto& row : rows) {
            turnTo(dialog, row.page);
            test::click(dialog, row.choice);
            EXPECT_EQ(test::find<QAbstractButton>(dialog, row.choice)->text(), row.caption);
            test::click(dialog, row.button);
            EXPECT_EQ(ReadConfigOption(OptionOwner::Franchise, row.option), row.code);
        }
    });
    // Sixteen saves leave a single message, so an ordinary save is silent and a new message box
    // after a success would fail here.
    EXPECT_EQ(messages.texts.size(), 1); // it is asked about
    // Had some save taken the unsaved choice along, money would be hidden by now. The rows did
    // save MONEY_HIDE for the stores, so this also shows that the stores' option does not bind
    // this login.
    EXPECT_TRUE(IsBaljuMoneyShown());
}

// Saves one choice on each of two pages in the same dialog, then looks at their effect through the
// eyes of two other logins.
TEST_F(Config, HeadOfficeLimitsItsUsersAndHidesPricesFromStores)
{
    StoreBrandSelectOption.set(0);
    onPage(General, [](QWidget& dialog) {
        for (const char* button : {"EditStoreBrandSelectType1", "bsSkinButton3"})
            test::click(dialog, button);
        turnTo(dialog, Orders);
        for (const char* button : {"EditBaljuShowMoneyStore2", "BtnBaljuShowMoneyStore"})
            test::click(dialog, button);
    });
    // Kept before the login changes, so that both later calls of test::become name the same
    // franchise.
    const QString franchise = GetFranchiseIdx();
    // This login carries a user as well, looked up by code, since the number of brands offered is
    // checked for that very user.
    test::become(LoginKind::HeadOffice, franchise, {},
                 ask("select us_idx from directory.erp_user where us_code = 'HEADBRAND'"));
    EXPECT_EQ(brandChoices().size(), 2);
    test::become(LoginKind::Store, franchise, "I24010200001");
    EXPECT_FALSE(IsBaljuMoneyShown());
    // No values are passed for the two names, so the query layer has to supply them from the
    // current login. The casts turn true and false into 1 and 0: this store gets no prices but
    // does get amounts.
    EXPECT_EQ(ask("select :prices::integer, :amounts::integer"), "0,1");
}

TEST_F(Config, AStoreSavesOptionsOfItsOwn)
{
    // Written while HEAD is still logged in, so that the store's save below meets an existing row
    // of the franchise for the same option.
    UpdateConfigOption(OptionOwner::Franchise, "BALJU_QTY_TYPE_COMMON", "0");
    const QString franchise = GetFranchiseIdx();
    test::become(LoginKind::Store, franchise, "I24010200001");
    onPage(Orders, [](QWidget& dialog) {
        for (const char* button :
             {"EditOptionWebBalju2", "BtnOptionWebBalju", "EditBaljuQtyType2", "BtnBaljuQtyType"})
            test::click(dialog, button);
    });
    // ask joins columns by commas and rows by bars; the sorting keeps the expected text
    // independent of the order of saving. The store's 2 stands in a row under its own store_idx,
    // while the franchise still has 0.
    EXPECT_EQ(ask("select option_name, data_01 from erp_config_setup where store_idx = 'I24010200001' "
                  "order by option_name"),
              "BALJU_QTY_TYPE_COMMON,2|WEB_BALJU,FIRST");
    EXPECT_EQ(stored("BALJU_QTY_TYPE_COMMON"), "/0") << "the head office keeps its own";
}

// For this franchise two save buttons are locked. The third one, on the same page, must stay
// enabled, which shows that the lock concerns those two rows and not the page as a whole.
TEST_F(Config, AFranchiseThatAlwaysSplitsItsVouchersHasNoChoiceThere)
{
    test::become(LoginKind::HeadOffice, "F18031900001");
    onPage(Orders, [](QWidget& dialog) {
        for (const char* button : {"BtnBaljuCenterType", "BtnBaljuJajeType"})
            EXPECT_FALSE(test::find(dialog, button)->isEnabled()) << button;
        EXPECT_TRUE(test::find(dialog, "BtnBaljuFormTypeStore")->isEnabled());
    });
}

TEST_F(Config, APageShowsWhatOthersSavedAndAnUnknownCodeCanBeReplaced)
{
    // A code that belongs to none of the choices, as another program might have stored it. The
    // page has to open with it nevertheless.
    UpdateConfigOption(OptionOwner::Franchise, "BILL_LIST_TYPE", "POSTCARD");
    onPage(Orders, [&](QWidget& dialog) {
        // With an unknown code no choice is picked, so saving at once brings a request to check
        // the row instead of a write.
        test::click(dialog, "BtnBaljuBillListType");
        EXPECT_EQ(messages.texts, QStringList{"거래명세서 출력 방식을 확인해주십시오."});
        // Changes an option behind the open dialog. Indexes count from zero, so 1 is the second
        // choice, the one whose button name ends in 2.
        TaxIncludeOption.set(1);
        test::click(dialog, "EditBaljuBillListType2");
        test::click(dialog, "BtnBaljuBillListType");
        // Leaving the page and coming back makes it read the options again. Without these two
        // turns the tax row would still show what it held when the page was first filled.
        turnTo(dialog, General);
        turnTo(dialog, Orders);
        EXPECT_TRUE(isChecked(dialog, "EditOptionBaljuTaxInclude2"));
        EXPECT_TRUE(isChecked(dialog, "EditBaljuBillListType2"));
    });
}

// Tries five ways through the same button: cancelled, empty password, wrong password, right
// password with a no, right password with a yes. Only the last may change the option.
TEST_F(Config, TheStageOfReceivablesNeedsThePasswordAndAYes)
{
    onPage(Orders, [&](QWidget& dialog) {
        // A null password stands for pressing cancel, while "" is an empty entry that was
        // confirmed. The result tells whether the option now holds TYPE_B, so each call shows at
        // once if the change went through.
        const auto save = [&](const char* password) {
            // Registered before the click, because the button opens the password box and waits for
            // it.
            test::whenDialogOpens([&](QWidget& asking) {
                auto& input = static_cast<QInputDialog&>(asking);
                input.setTextValue(password);
                input.done(password ? QDialog::Accepted : QDialog::Rejected);
            });
            test::click(dialog, "BtnBaljuMisuConfirmType");
            return MisuConfirmTypeOption.is("TYPE_B");
        };
        test::click(dialog, "EditBaljuMisuConfirmType2");
        EXPECT_FALSE(save(nullptr));
        EXPECT_FALSE(save(""));
        EXPECT_FALSE(save("wrong"));
        // Three attempts but two messages: cancelling ends the matter silently, while an empty and
        // a wrong entry are both complained about.
        EXPECT_EQ(messages.texts, QStringList(2, "비밀번호를 확인해주십시오."));
        // 2 is the answer no, meant for the next question. The following attempt finds no prepared
        // answer left and counts as a yes.
        messages.answers = {2};
        EXPECT_FALSE(save("demo"));
        EXPECT_TRUE(messages.last().contains("[미수금 확정 단계] (을)를 [출고완료](으)로 설정합니다."));
        EXPECT_TRUE(save("demo"));
    });
    EXPECT_EQ(ask("select count(*) from directory.system_option_list where option_type = 'ADMIN_PASSWORD'"),
              "0"); // it can't be read
    // With no password stored the check has to answer false, not null and not true, even for the
    // word that was accepted a moment ago.
    test::asMaker("delete from directory.system_option_list where option_type = 'ADMIN_PASSWORD'");
    EXPECT_EQ(ask("select directory.is_admin_password('demo')"), "f");
}

// Compares the credit figures of one store before and after the stage is changed. Suppose
// receivables are 5000 and the order of 1234 is the only one waiting: they fall to 3766, while the
// available credit stays as it was, since a confirmed order still uses it up.
TEST_F(Config, AtTheStageOfShippingConfirmedOrdersAreNoReceivablesYet)
{
    // The expression may be a column of store_credit or a whole subquery in parentheses. Rounding
    // leaves integers, so the differences below can be compared exactly.
    const auto amount = [](const QByteArray& expression) {
        return ask("select round(" + expression + ") from store_credit('I24010200003', null, null)")
            .toLongLong();
    };
    // Makes sure that at least one confirmed order is waiting; with none, both stages could give
    // the same figures and the test would prove nothing.
    tenant().exec(R"(insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum)
                     values ('STAGE', 'I24010200003', 'A', current_date, 1234))");
    // These have to be read before the stage changes. The waiting sum covers whatever confirmed
    // orders the store already has and not just the new one, because the change of stage takes out
    // all of them.
    const qint64 debt = amount("receivables"), available = amount("available"),
                 waiting =
                     amount(R"((select sum(total_sum) from erp_store_balju where store_idx = 'I24010200003'
                                      and jeonpyo_state = 'A' and chulgo_date < sysdate() + interval '30 days'))");
    MisuConfirmTypeOption.set(1);
    EXPECT_EQ(amount("receivables"), debt - waiting);
    EXPECT_EQ(amount("available"), available);
}

TEST_F(Config, TicksGovernTheirOwnBoxes)
{
    // Starts from options that were never saved, so that what opening the dialog does to them can
    // be seen.
    tenant().exec(
        "delete from erp_config_setup where option_name in ('IPGO_EMAIL', 'BALJU_LIMIT_MIN_SUM_MONEY')");
    onPage(Orders, [&](QWidget& dialog) {
        // Opening the page is enough to create the row for the mail, unticked and without an
        // address, whereas the minimum sum gets no row until it is saved.
        EXPECT_EQ(stored("IPGO_EMAIL"), "N/");
        EXPECT_EQ(stored("BALJU_LIMIT_MIN_SUM_MONEY"), "");
        for (const char* box : {"EditIpGoEmailName", "EditBaljuLimitMinTotalSumMoney"})
            EXPECT_TRUE(test::find<QLineEdit>(dialog, box)->isReadOnly()) << box;
        // The tick comes before the typing, as the box is read-only without it. The grouping comma
        // is dropped on saving: "50,000" is stored as 50000.
        test::click(dialog, "EditBaljuLimitMinTotalSumUseYn");
        test::type(dialog, "EditBaljuLimitMinTotalSumMoney", "50,000");
        test::click(dialog, "BtnBaljuLimitMinTotalSum");
        test::click(dialog, "EditIpGoEmailUseYN");
        // Ticked but still without an address, so this save is refused and gives the one message
        // expected below. The next one succeeds, and the blanks around the address are cut off.
        test::click(dialog, "BtnIpGoEmail");
        test::type(dialog, "EditIpGoEmailName", " a@example.com ");
        test::click(dialog, "BtnIpGoEmail");
    });
    onPage(Orders, [&](QWidget& dialog) { EXPECT_TRUE(isChecked(dialog, "EditIpGoEmailUseYN")); });
    EXPECT_EQ(messages.texts, QStringList{"Email을 확인해주십시오."});
    EXPECT_EQ(stored("IPGO_EMAIL"), "Y/a@example.com");
    EXPECT_EQ(stored("BALJU_LIMIT_MIN_SUM_MONEY"), "Y/50000");

    // A click reverses a tick, so this relies on both ticks having been restored from the saved
    // rows. Unticking changes Y to N but keeps the address and the sum for a later return.
    onPage(Orders, [&](QWidget& dialog) {
        for (const char* control : {"EditIpGoEmailUseYN", "BtnIpGoEmail", "EditBaljuLimitMinTotalSumUseYn",
                                    "BtnBaljuLimitMinTotalSum"})
            test::click(dialog, control);
    });
    EXPECT_EQ(stored("IPGO_EMAIL"), "N/a@example.com");
    EXPECT_EQ(stored("BALJU_LIMIT_MIN_SUM_MONEY"), "N/50000");
}

TEST_F(Config, TheDepositMessageNeedsAUserAndANumber)
{
    // The operator ^@ means "starts with", so user, number and tick of this message go together.
    tenant().exec("delete from erp_config_setup where option_name ^@ 'VIRTUALBANK_SMS'");
    // Taken from whatever row the picker has preselected, so the test depends on no particular
    // user; the reopened dialog merely has to show the same one.
    QString name;
    onPage(General, [&](QWidget& dialog) {
        test::click(dialog, "EditVirtualBankSmsUse");
        // Neither user nor number is there yet, and only the user is asked for: the checks run in
        // that order and stop at the first gap.
        test::click(dialog, "BtnVirtualBankSms");
        test::whenDialogOpens([](QWidget& picker) { static_cast<QDialog&>(picker).accept(); });
        test::click(dialog, "bsSkinButton5");
        name = test::find<QLineEdit>(dialog, "EditVirtualBankSmsUser")->text();
        // The first text contains no digit and is refused. From the second, digits and hyphens are
        // kept and the rest is dropped: "Tel (02) 123-4567" becomes "02123-4567".
        for (const char* number : {"없음", "Tel (02) 123-4567"}) {
            test::type(dialog, "EditVirtualBankSmsTel", number);
            test::click(dialog, "BtnVirtualBankSms");
        }
    });
    EXPECT_EQ(messages.texts, QStringList({"사용자를 선택해주십시오.", "발신번호를 확인해주십시오."}));
    onPage(General, [&](QWidget& dialog) {
        EXPECT_TRUE(isChecked(dialog, "EditVirtualBankSmsUse"));
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditVirtualBankSmsUser")->text(), name);
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditVirtualBankSmsTel")->text(), "02123-4567");
    });
}

TEST_F(Config, AnIncompleteContractIsSavedOnlyAfterAYes)
{
    // Stores an empty contract first, so that neither the tick nor a field comes from prepared
    // data.
    SaveGoodsPaymentSettings(GetFranchiseIdx(), {});
    onPage(GoodsPayment, [&](QWidget& dialog) {
        test::click(dialog, "EditOptionKSANP2");
        test::type(dialog, "EditOptionKSANPCompName", "누리봄");
        // The answers are used up in order: no to the first question, yes to the second. The no
        // must leave the service disabled; the yes stores the contract with two empty fields.
        messages.answers = {2, 1};
        test::click(dialog, "BtnOptionKSANP");
        EXPECT_FALSE(IsGoodsPaymentEnabled());
        test::click(dialog, "BtnOptionKSANP");
        EXPECT_EQ(GetGoodsPaymentSettings(GetFranchiseIdx()), (GoodsPaymentSettings{true, "누리봄", "", ""}));
        for (const auto& [box, text] : contract)
            test::type(dialog, box, text);
        // Empties one field at a time and fills it again before the next, so the single question
        // can only be due to that field. The texts are cleared each time because the count is
        // taken per save.
        for (const auto& [box, text] : contract) {
            test::type(dialog, box, "");
            messages.texts.clear();
            test::click(dialog, "BtnOptionKSANP");
            EXPECT_EQ(messages.texts.size(), 1) << box;
            test::type(dialog, box, text);
        }
    });
}

TEST_F(Config, AContractIsReadAsItWasSaved)
{
    SaveGoodsPaymentSettings(GetFranchiseIdx(), {});
    onPage(GoodsPayment, [&](QWidget& dialog) {
        test::click(dialog, "EditOptionKSANP2");
        for (const auto& [box, text] : contract)
            test::type(dialog, box, text);
        test::click(dialog, "BtnOptionKSANP");
        // A complete contract is saved without a question, unlike one with a gap.
        EXPECT_EQ(messages.texts, QStringList());
    });
    onPage(GoodsPayment, [&](QWidget& dialog) {
        EXPECT_TRUE(isChecked(dialog, "EditOptionKSANP2"));
        // captioned puts each caption before its value, so a value shown in the wrong box fails
        // even if the three values themselves are right.
        EXPECT_EQ(test::captioned(*test::find<QTabWidget>(dialog, "PageControl1")->currentWidget()),
                  "계약회사명 누리봄|고유관리코드 4711|고유계좌코드 7");
    });
    EXPECT_EQ(GetGoodsPaymentSettings(GetFranchiseIdx()),
              (GoodsPaymentSettings{true, "누리봄", "4711", "7"}));
    // The same two codes must also stand in the table of the directory schema, so the saving
    // function and the reading one cannot agree on a wrong place unnoticed.
    EXPECT_EQ(
        ask("select ksanp_compno, ksanp_bankkey from directory.edm_ksanp where franchise_idx = :franchise"),
        "4711,7");
}

TEST_F(Config, WithTheServerGoneEverySaveSaysThatItFailed)
{
    onPage(Orders, [&](QWidget& dialog) {
        // The connection is cut after the page has been filled, so its buttons are still enabled
        // and the saves are really attempted.
        test::loseConnection();
        for (const char* button : {"BtnBaljuQtyType", "BtnBaljuCenterType", "BtnBaljuLimitMinTotalSum"})
            test::click(dialog, button);
        turnTo(dialog, General);
        test::click(dialog, "BtnVirtualBankSms");
        // Three saves on the orders page and one on the general page, each with exactly one
        // message.
        EXPECT_EQ(messages.texts, QStringList(4, notChanged));
        test::click(dialog, "BtnLoginFirstForm");
        EXPECT_EQ(messages.last(), "저장에 실패하였습니다.");
        // Coming back makes the page read again, which now fails. Its buttons must then be locked,
        // as a save would put whatever the boxes show over values nobody could read.
        turnTo(dialog, Orders);
        for (const char* button : {"BtnBaljuCenterType", "BtnIpGoEmail"})
            EXPECT_FALSE(test::find(dialog, button)->isEnabled());
    });
}

TEST(ConfigOfLogins, AccountingLinksThatCannotBeReadCannotBeOverwritten)
{
    const test::Login login("STORE1");
    const test::Messages messages;
    onPage(General, [](QWidget& dialog) {
        // Cut before the two pages are turned to, so their values are missing from the start and
        // their save buttons have to be locked.
        test::loseConnection();
        for (const auto& [page, button] : {std::pair(ICube, "BtnDuzonStore"), {IU, "BtnDuzoniUStore"}}) {
            turnTo(dialog, page);
            EXPECT_FALSE(test::find(dialog, button)->isEnabled()) << button;
        }
    });
}

// Opens the dialog from the main menu once for each kind of login and looks at size, scroll bars
// and rows. It leaves by close instead of BtnOK and therefore does not use onPage.
TEST(ConfigOfLogins, EveryPageIsWholeAndHasTheRowsOfItsLogin)
{
    test::Program program;
    for (const QString id : {"HEAD", "GROUP", "MEMBER1", "STORE1", "CENTER1", "CONSIGN1"}) {
        TfmMain window;
        ASSERT_TRUE(window.start({id, "demo"}));
        // Logins whose code begins with C get no dialog, so the handler would keep waiting and
        // catch a later one. It is deleted after the click; the QPointer is null if the timer has
        // already gone, and deleting null does nothing.
        const QPointer<QTimer> waiting = test::whenDialogOpens([&](QWidget& dialog) {
            EXPECT_LE(dialog.height(), 700);
            auto* tabs = test::find<QTabWidget>(dialog, "PageControl1");
            EXPECT_EQ(tabs->count(), 6);
            for (int page = 0; page < tabs->count(); ++page) {
                turnTo(dialog, page);
                // Lets the layout settle first, as the scroll ranges are not final before that.
                QCoreApplication::processEvents();
                const auto* frame = static_cast<QScrollArea*>(tabs->currentWidget());
                // A scroll bar that starts at zero has a maximum of 0 when nothing is hidden, so a
                // sum of 0 means that the page fits both ways.
                EXPECT_EQ(frame->verticalScrollBar()->maximum() + frame->horizontalScrollBar()->maximum(), 0)
                    << page;
                test::picture(dialog, QString("config-%1-%2").arg(id).arg(page));
            }
            for (const char* ofStores : {"BtnOptionWebBalju", "BtnDuzonStore", "BtnDuzoniUStore"})
                EXPECT_EQ(dialog.findChild<QWidget*>(ofStores) != nullptr, IsStoreLogin()) << ofStores;
            EXPECT_EQ(dialog.findChild<QWidget*>("BtnPrintBank") == nullptr, IsStoreLogin());
            dialog.close();
        });
        EXPECT_EQ(MainMenu::instance().click("MENU_fmConfigSetup"), !id.startsWith('C'));
        delete waiting;
        window.close();
    }
    EXPECT_EQ(program.messages.texts, QStringList());
}

TEST(ConfigOfLogins, TheFirstScreenNeedsAnItemWhileItIsSwitchedOn)
{
    test::Program program;
    MenuItem* item = MainMenu::instance().find("MENU_fmSaleInquiryForToday");
    item->open = [] {}; // its room is not here
    // A row of another user, whose values must come out of both saves unchanged.
    program.database.owner()->exec(R"(
        insert into directory.erp_user_info (us_idx, erp_login_first_sub_menu, erp_login_first_use)
        select us_idx, 'MENU_fmNotice', 'Y' from directory.erp_user where us_code = 'STORE2')"); // another's
    // Inside this test the name hides the function above: it lists the first-screen settings of
    // the store users, with a bar between users.
    const auto stored = [] {
        return ask(R"(
            select us_code, erp_caption_use, erp_login_first_menu, erp_login_first_sub_menu, erp_login_first_use
            from directory.erp_user_info join directory.erp_user using (us_idx) where us_code ^@ 'STORE' order by 1)");
    };
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    onPage(General, [&](QWidget& dialog) {
        test::click(dialog, "BtnLoginFirstForm"); // it is off
        EXPECT_EQ(program.messages.texts, QStringList());
        test::click(dialog, "MenuUseYn");
        test::click(dialog, "BtnLoginFirstForm");
        EXPECT_EQ(program.messages.texts, QStringList("메뉴 또는 항목을 선택해주십시오."));
        test::choose(dialog, "MenuGroupName", "판매 매출관리");
        test::choose(dialog, "MenuListName", item->caption);
        test::click(dialog, "BtnLoginFirstForm");
    });
    // Still the one message from the attempt without an item; the complete choice was saved
    // silently.
    EXPECT_EQ(program.messages.texts.size(), 1) << "all is saved";
    EXPECT_EQ(stored(), "STORE1,N,N48,MENU_fmSaleInquiryForToday,Y|STORE2,N,,MENU_fmNotice,Y");
    onPage(General, [&](QWidget& dialog) {
        EXPECT_TRUE(isChecked(dialog, "MenuUseYn"));
        EXPECT_EQ(test::find<QComboBox>(dialog, "MenuListName")->currentText(), item->caption);
        // Switching off needs no new choice. The comparison below differs from the earlier one in
        // a single letter, Y to N, so menu and item are kept.
        test::click(dialog, "MenuUseYn");
        test::click(dialog, "BtnLoginFirstForm");
    });
    EXPECT_EQ(stored(), "STORE1,N,N48,MENU_fmSaleInquiryForToday,N|STORE2,N,,MENU_fmNotice,Y");
    window.close();
}

TEST(ConfigOfLogins, TheChosenFirstScreenOpensAtTheNextLogin)
{
    test::Program program;
    int opened = 0;
    // Has to be in place before the window starts, because the start itself opens the chosen
    // screen. Counting instead of setting a flag also catches a second opening.
    MainMenu::instance().find("MENU_fmSaleInquiryForToday")->open = [&] { ++opened; };
    program.database.owner()->exec(R"(
        insert into directory.erp_user_info (us_idx, erp_caption_use, erp_login_first_sub_menu, erp_login_first_use)
        select us_idx, 'N', 'MENU_fmSaleInquiryForToday', 'Y' from directory.erp_user where us_code = 'STORE1')");
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    EXPECT_EQ(window.windowTitle(), "강남점 DarevODU 외식");
    EXPECT_EQ(opened, 1);
    window.close();
}

TEST(ConfigOfLogins, ScalingIsAnOptionOfThisComputer)
{
    const test::Program program;
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    onPage(General, [](QWidget& dialog) {
        test::click(dialog, "FormScaleUse");
        test::click(dialog, "BtnFormScaleUse");
    });
    // ReadScaleOption is given neither user nor store, so the value does not depend on who is
    // logged in.
    EXPECT_TRUE(ReadScaleOption());
    window.close();
}
