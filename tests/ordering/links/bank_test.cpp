#include "common/options.h"
#include "links_fixture.h"
#include "ordering/links/bookings.h"
#include "platform/folders.h"
#include "platform/text/korean.h"
#include "support/file_server.h"

#include <QAction>
#include <QComboBox>
#include <QFile>
#include <QPushButton>
#include <QTest>

using namespace test;

class Bank : public Links {
  protected:
    Bank()
    {
        QFile::copy(BANK_STAND_IN, folder.filePath("xcon30.dll"));
        qputenv("BANK_LOG", folder.filePath("log").toUtf8());
        qputenv("BANK_MOOD", "accepts");
        set("VA_TEST_HOST", "test");
        set("VA_LIVE_HOST", "live");
        set("VA_TEST_USER", "tester");
        set("VA_TEST_PASSWORD", "secret");
        set("VA_LIVE_USER", "user");
        set("VA_LIVE_PASSWORD", "word");
        // 강남점 has left the franchise FX since.
        asMaker("insert into erp_vbank (vbank_idx, franchise_idx, store_idx, vb_use_yn, vb_virtual_account, "
                "regdate) values ('FX', 'FX', 'I24010200001', 'Y', '9', '2020-01-01');"
                "insert into local_option_list (option_type, option_cd, option_nm) values ('X', '88', 'X');"
                "insert into directory.erp_file_checksum values ('XCON30.DLL', '" +
                sha256(readFile(BANK_STAND_IN)).toUtf8() + "')");
        before = oldAccounts();
    }
    void TearDown() override
    {
        EXPECT_EQ(oldAccounts(), before) << "written in accounts of other stores or franchises";
        Links::TearDown();
    }
    void fill(const QString& holder = "누리봄 강남", const QString& store = "강남점")
    {
        goTo(store);
        click(screen, "btnNew");
        type(screen, "EditHolder", holder);
        choose(screen, "CbBankList", "신한은행");
    }
    // 강남점 has the account 56200000000001, and is chosen.
    void issue()
    {
        fill();
        EXPECT_EQ(press("btnDeposit"), "가상계좌 발급이 성공하였습니다.");
    }
    void goTo(const QString& store) { clickCell(screen, "DBAdvGrid1", lineOf(store), "store_nm"); }
    // An account was asked for and the line broke off: nobody knows its number.
    void loseNumber(const char* mood = "breaks off")
    {
        qputenv("BANK_MOOD", mood);
        fill();
        click(screen, "btnDeposit");
        said();
    }
    // The bank knows of no account, so another one can be entered; the line breaks off again.
    void enterAgain()
    {
        click(screen, "BtnOpen");
        goTo("강남점");
        qputenv("BANK_MOOD", "has none");
        click(screen, "btnSearch");
        click(screen, "btnNew");
        type(screen, "EditHolder", "새이름");
        choose(screen, "CbBankList", "농협은행");
        qputenv("BANK_MOOD", "breaks off");
        said();
    }
    QByteArrayList requests() const
    {
        QByteArrayList lines = readFile(folder.filePath("log")).split('\n');
        lines.removeIf([](const QByteArray& line) { return !line.startsWith('R'); });
        return lines;
    }
    // The number of each request with its bank and holder.
    QStringList asked() const
    {
        QStringList kinds;
        for (const QByteArray& request : requests())
            kinds += korean::decoded(request.mid(9, 7) + request.mid(100, 22)).trimmed();
        return kinds;
    }
    // What the button says once a colleague has stopped the account.
    QString pressWhenStopped(const char* button)
    {
        said();
        asMaker("update erp_vbank set vb_use_yn = 'N' where store_idx = 'I24010200001'");
        const QString told = press(button);
        asMaker("update erp_vbank set vb_use_yn = 'Y' where store_idx = 'I24010200001'");
        return told;
    }
    static QString stored()
    {
        return ask("select string_agg(concat_ws(' ', vb_use_yn, vb_bank_code, vb_bank_name, "
                   "vb_account_holder, vb_virtual_account), ',') from erp_vbank "
                   "where store_nm = '강남점'");
    }
    // Issued before the test.
    static QString oldAccounts()
    {
        return ask("select string_agg(v::text, ' ' order by vbank_idx) from erp_vbank v "
                   "where regdate < current_date");
    }
    Screen& screen = open(ShowVirtualAccountForm);
    QString before;
};

TEST_F(Bank, AccountsAreListedLatestFirstForStoresPickedWithinTheBrand)
{
    goTo("분당점");
    EXPECT_EQ(column(screen, "DBAdvGrid2", "vb_virtual_account"),
              (QStringList{"00000000030002", "00000000030001"}));

    for (const char* box : {"EditIdx", "EditStoreidx", "LableStoreNM", "EditAccount"})
        EXPECT_TRUE(find<QLineEdit>(screen, box)->isReadOnly()) << box;
    choose(screen, "OptionBrand", "달보드레분식");
    inNextDialog([](QWidget& stores) {
        EXPECT_EQ(column(stores, "DBAdvGrid1", "store_nm"), (QStringList{"신촌점", "인천구월점", "홍대점"}));
        doubleClick(stores, "DBAdvGrid1", 0);
    });
    find(screen, "OptionStore")->actions().first()->trigger();
    EXPECT_EQ(column(screen, "DBAdvGrid1", "store_nm"), QStringList("신촌점"));
}

TEST_F(Bank, IssuesAnAccountAndShowsItOnceItsStoreIsChosen)
{
    issue();
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 56200000000001");
    EXPECT_EQ(requests().value(0), "RNURIBOM 1000100" + QByteArray(64, ' ') + "I24010200001        88" +
                                       korean::encoded("누리봄 강남").leftJustified(20) + "N0           ");
    EXPECT_EQ(korean::decoded(readFile(folder.filePath("log"))).simplified(),
              "SNURIBOM demo tester secret 1000 RNURIBOM 1000100 I24010200001 88누리봄 강남 N0 1000 ENURIBOM "
              "1000 closed");
    EXPECT_EQ(shown(screen, lineOf("강남점")), "2|강남점|신한은행|56200000000001|누리봄 강남");
    EXPECT_EQ(shown(screen, 0, "DBAdvGrid2"), "신한은행|56200000000001|누리봄 강남|Y");
    for (const char* closed : {"btnNew", "CbBankList"})
        EXPECT_FALSE(find(screen, closed)->isEnabled()) << closed;
    picture(screen, "accounts");
    screen.command(Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/가상계좌발급.xlsx"));

    gridOf(screen).goTo(lineOf("분당점"));
    EXPECT_EQ(find<QLineEdit>(screen, "EditHolder")->text(), "");
    EXPECT_FALSE(find(screen, "btnDel")->isEnabled());
}

TEST_F(Bank, KeepsATypedHolderUntilTheUserGivesItUp)
{
    fill();
    messages.answers = {0, 1};
    for (const char* holder : {"누리봄 강남", "분당점"}) {
        goTo("분당점");
        EXPECT_EQ(find<QLineEdit>(screen, "EditHolder")->text(), holder);
    }
    EXPECT_EQ(messages.texts.size(), 2);
}

TEST_F(Bank, RenamesTheHolder)
{
    issue();
    type(screen, "EditHolder", "새이름");
    qputenv("BANK_MOOD", "refuses");
    click(screen, "btnDeposit");
    EXPECT_EQ(messages.last(), "예금주 변경이 실패하였습니다.");
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 56200000000001");
    qputenv("BANK_MOOD", "accepts");
    EXPECT_FALSE(pressWhenStopped("btnDeposit").contains("성공"));
    click(screen, "btnDeposit");
    EXPECT_EQ(stored(), "Y 88 신한은행 새이름 56200000000001");
    EXPECT_EQ(asked(), (QStringList{"100010088누리봄 강남", "1000300  새이름", "1000300  새이름"}));
}

TEST_F(Bank, DeletesAnAccountSoThatTheNextCanBeIssued)
{
    issue();
    qputenv("BANK_MOOD", "refuses");
    click(screen, "btnDel");
    qputenv("BANK_MOOD", "accepts");
    messages.answers = {2};
    click(screen, "btnDel");
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 56200000000001");
    click(screen, "btnDel");
    EXPECT_EQ(stored(), "N 88 신한은행 누리봄 강남 56200000000001");
    EXPECT_EQ(column(screen, "DBAdvGrid2", "vb_use_yn"), QStringList{"N"});
    fill("다음");
    click(screen, "btnDeposit");
    EXPECT_EQ(column(screen, "DBAdvGrid2", "vb_use_yn"), (QStringList{"Y", "N"}));
    EXPECT_EQ(asked(), (QStringList{"100010088누리봄 강남", "100020088누리봄 강남", "100020088누리봄 강남",
                                    "100010088다음"}));
}

TEST_F(Bank, ABrandHasAccountsOfItsOwn)
{
    fill("본사", "홍대점");
    EXPECT_EQ(press("btnDeposit"), "현재 사용중인 가상계좌가 있습니다.");
    choose(screen, "OptionBrand", "누리봄밥상");
    EXPECT_FALSE(find(screen, "ControlPanel")->isEnabled());
    EXPECT_EQ(find<QLineEdit>(screen, "EditHolder")->text(), "");
    choose(screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(shown(screen, lineOf("홍대점")), "3|홍대점|농협은행|00000000060001|홍대점");
    asMaker("insert into erp_vbank (vbank_idx, franchise_idx, store_idx, vb_use_yn, vb_virtual_account) "
            "values ('V', 'F11062000001', 'I24010200007', 'Y', '1')"); // of head office
    said(); // another brand has asked for the typed holder
    fill("달보", "신촌점");
    EXPECT_EQ(press("btnDeposit"), "가상계좌 발급이 성공하였습니다.");
    EXPECT_EQ(
        ask("select concat_ws(' ', store_nm, vb_bank_code, vb_bank_name, vb_etc1, vb_issue = to_char(now(), "
            "'YYYYMMDD')) from erp_vbank where vb_account_holder = '달보'"),
        "신촌점 88 신한은행 B24010200002 t");
    EXPECT_TRUE(requests().value(0).startsWith("RDALBO "));
    EXPECT_EQ(column(screen, "DBAdvGrid2", "vb_account_holder"), QStringList("달보"));
}

TEST_F(Bank, LiveChainsUseTheLiveService)
{
    asMaker("update directory.ecm_nameserver_ext set is_demo = 'N'");
    issue();
    EXPECT_TRUE(readFile(folder.filePath("log")).contains("SNURIBOM demo    user    word    "));
}

TEST_F(Bank, AnAccountNeedsABankAndAHolderOfAtMostTenSyllablesAndIsNotGivenUpUnasked)
{
    gridOf(screen).goTo(lineOf("강남점"));
    QTest::keyClick(&gridOf(screen).table(), Qt::Key_Return);
    EXPECT_EQ(press("btnDeposit"), "신규등록 버튼을 클릭하세요.");
    click(screen, "btnNew");
    EXPECT_EQ(press("btnDeposit"), "예금주를 입력하세요.");
    type(screen, "EditHolder", "누리봄");
    EXPECT_EQ(press("btnDeposit"), "은행을 선택하세요.");
    fill("가나다라마바사아자차카");
    click(screen, "btnDeposit");
    EXPECT_EQ(messages.last(), "예금주는 한글 10자까지 입력할 수 있습니다.");
    EXPECT_TRUE(requests().isEmpty());

    fill("누리봄");
    messages.answers = {2};
    click(screen, "btnNew");
    EXPECT_EQ(find<QLineEdit>(screen, "EditHolder")->text(), "누리봄");
}

TEST_F(Bank, IsClosedWhileItsServiceIsStopped)
{
    fill();
    asMaker("update edm_vbank set vbank_use_yn = 'N'");
    EXPECT_EQ(press("btnDeposit"), "현재 가상계좌를 사용할 수 없습니다.");
    click(screen, "BtnOpen");
    EXPECT_FALSE(find(screen, "ControlPanel")->isEnabled());
}

TEST_F(Bank, RefusalsLeaveNoRow)
{
    fill();
    qputenv("BANK_MOOD", "locked");
    click(screen, "btnDeposit");
    EXPECT_TRUE(messages.texts.contains("오류메시지:locked"));
    EXPECT_TRUE(requests().isEmpty());
    qputenv("BANK_MOOD", "refuses");
    said();
    EXPECT_EQ(press("btnDeposit"), "계좌 발급이 실패하였습니다.");
    asMaker("update edm_vbank set vbank_pwd = 'too long!'");
    qputenv("BANK_MOOD", "accepts");
    EXPECT_EQ(press("btnDeposit"), "계좌 발급이 실패하였습니다.");
    EXPECT_EQ(requests().size(), 1) << "no telegram with a cut password";
    EXPECT_EQ(stored(), "");
}

TEST_F(Bank, OnlyThePublishedLibraryIsLoaded)
{
    const QString sum = ask("select sha256 from directory.erp_file_checksum where file_name = 'XCON30.DLL'");
    fill();
    for (const char* published :
         {"file_name = 'vornaerpdll.cab'", "(file_name, sha256) = ('XCON30.DLL', '0')"}) {
        asMaker(QByteArray("update directory.erp_file_checksum set ") + published + " where sha256 = '" +
                sum.toUtf8() + "'");
        EXPECT_EQ(press("btnDeposit"), "계좌 발급이 실패하였습니다.") << published;
    }
    EXPECT_TRUE(requests().isEmpty());
}

TEST_F(Bank, ASecondAccountIsRefusedWhenTwoUsersAskAtOnce)
{
    fill();
    {
        Rival rival(
            login.database,
            "select lock_owner('I24010200001'); insert into erp_vbank (vbank_idx, franchise_idx, store_idx, "
            "vb_use_yn, vb_virtual_account) values ('V', 'F11062000001', 'I24010200001', 'Y', '1')");
        click(screen, "btnDeposit");
    }
    EXPECT_EQ(messages.last(), "현재 사용중인 가상계좌가 있습니다.");
    EXPECT_TRUE(requests().isEmpty());
    asMaker("update erp_vbank set vb_virtual_account = '2' where vbank_idx = 'V'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf("강남점"), "vb_virtual_account"), "2");
}

TEST_F(Bank, AnAccountIsKeptWhileItsNumberIsUnknown)
{
    for (const char* mood : {"mutters", "breaks off", "endless"}) {
        asMaker("delete from erp_vbank where store_nm = '강남점'");
        click(screen, "BtnOpen");
        loseNumber(mood);
        EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남") << mood;
    }
    EXPECT_FALSE(find(screen, "btnDeposit")->isEnabled());
}

TEST_F(Bank, AnAccountThatTheBankDoesntKnowIsAskedForAgain)
{
    loseNumber();
    enterAgain();
    click(screen, "btnDeposit");
    EXPECT_EQ(stored(), "Y 11 농협은행 새이름");
}

TEST_F(Bank, AnAccountThatAColleagueHasFoundIsNotAskedForAgain)
{
    loseNumber();
    enterAgain();
    EXPECT_EQ(pressWhenStopped("btnDeposit"), "현재 사용중인 가상계좌가 있습니다.");
    enterAgain();
    {
        Rival rival(login.database,
                    "update erp_vbank set vb_virtual_account = '7' where store_nm = '강남점'");
        EXPECT_EQ(press("btnDeposit"), "현재 사용중인 가상계좌가 있습니다.");
    }
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 7");
}

TEST_F(Bank, AnInquiryFindsTheNumberThatNeverArrived)
{
    loseNumber();
    qputenv("BANK_MOOD", "knows another name");
    said();
    EXPECT_EQ(press("btnSearch"), "회원 정보 조회가 완료 되었습니다.");
    const auto asked = requests().size();
    EXPECT_FALSE(pressWhenStopped("btnDeposit").contains("성공"));
    EXPECT_EQ(press("btnDeposit"), "계좌조회 결과 저장이 성공하였습니다.");
    EXPECT_EQ(requests().size(), asked) << "the bank knows it already";
    EXPECT_FALSE(readFile(folder.filePath("log")).contains('\n' + QByteArray(9, ' ') + "1000"))
        << "only an account that was issued is acknowledged";
    EXPECT_EQ(stored(), "Y 88 신한은행 Kim 56200000000001") << "as the bank has it";
}

TEST_F(Bank, ALineThatBreaksAsksForAnInquiry)
{
    qputenv("BANK_MOOD", "breaks off late");
    fill();
    EXPECT_EQ(press("btnDeposit"), "계좌 발급이 실패하였습니다.\n계좌조회로 발급 여부를 확인해주십시오.");
    qputenv("BANK_MOOD", "silent");
    EXPECT_TRUE(press("btnDel").endsWith("삭제가 실패하였습니다.\n계좌조회로 처리 여부를 확인해주십시오."));
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 56200000000001");
    qputenv("BANK_MOOD", "refuses");
    EXPECT_EQ(press("btnDel"), "회원정보를 삭제 하시겠습니까?");
}

TEST_F(Bank, AnInquiryNeedsAHolderTellsWhatTheBankSaysAndFindsADeletion)
{
    issue();
    qputenv("BANK_MOOD", "refuses");
    type(screen, "EditHolder", "");
    EXPECT_EQ(press("btnSearch"), "조회 할 가맹점의 예금주를 입력하세요.");
    type(screen, "EditHolder", "누리봄 강남");
    EXPECT_EQ(press("btnSearch"), "0042,refused");

    for (const char* mood : {"has none", "accepts"}) {
        qputenv("BANK_MOOD", mood);
        click(screen, "btnSearch");
        EXPECT_EQ(find<QPushButton>(screen, "btnDeposit")->text(),
                  mood == QString("accepts") ? "예금주 변경" : "조회결과 저장");
        EXPECT_TRUE(find(screen, "btnDel")->isEnabled()) << mood;
    }
    qputenv("BANK_MOOD", "has none"); // the deletion had been carried out
    click(screen, "btnSearch");
    EXPECT_EQ(stored(), "Y 88 신한은행 누리봄 강남 56200000000001");
    EXPECT_FALSE(pressWhenStopped("btnDeposit").contains("성공"));
    EXPECT_TRUE(press("btnDeposit").endsWith("계좌조회 결과 저장이 성공하였습니다."));
    EXPECT_EQ(stored(), "N 88 신한은행 누리봄 강남 56200000000001");
}

TEST_F(Bank, AnAccountWhoseRowIsLostIsGivenBack)
{
    asMaker("alter table erp_vbank add check (vb_virtual_account <> '56200000000001')");
    fill();
    click(screen, "btnDeposit");
    EXPECT_EQ(messages.last(), "계좌 발급이 실패하였습니다.");
    EXPECT_EQ(requests().value(1).mid(9, 7), "1000200");
}

class AccountsOfOwnStores : public Links {
  protected:
    AccountsOfOwnStores() : Links("HEADSTORE") {}
    QString brand() { return find<QComboBox>(open(ShowVirtualAccountForm), "OptionBrand")->currentText(); }
};

TEST_F(AccountsOfOwnStores, AreListed)
{
    StoreBrandSelectOption.set(0); // whatever the franchise says
    EXPECT_EQ(column(open(ShowVirtualAccountForm), "DBAdvGrid1", "store_nm"),
              (QStringList{"강남역점", "분당점"}));
    StoreBrandSelectOption.set(1);
    type(*screen, "OptionStore", "분당\n");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "store_nm"), QStringList("분당점"));
}

TEST_F(AccountsOfOwnStores, BeginWithTheBrandOfWhoLooksAfterOne)
{
    become("HEADBRAND");
    EXPECT_EQ(brand(), "달보드레분식");
    for (const char* all : {"null", "'0'", "'1'"}) {
        close();
        asMaker(QByteArray("update directory.erp_user set us_ctrl_store_type = ") + all);
        EXPECT_EQ(brand(), "본사") << all;
    }
}

TEST_F(AccountsOfOwnStores, AreForHeadOffice)
{
    become("STORE1");
    ShowVirtualAccountForm();
    EXPECT_EQ(said(), "본사 전용입니다.");
}
