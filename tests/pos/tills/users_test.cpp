#include "tills.h"

#include <QAbstractButton>
#include <QRegularExpression>
#include <QTest>

// The people who log in at the tills of 강남점.
class Users : public Tills {
  protected:
    // A new one with a name and a password; the rest is up to the test.
    void enter(Screen& screen, const std::function<void(QWidget& dialog)>& fill) const
    {
        inNextDialog([&](QWidget& dialog) {
            type(dialog, "emp_nm", odd);
            type(dialog, "pwd", "Abc1");
            fill(dialog);
        });
        screen.command(Tool::New);
    }
    static void giveId(QWidget& dialog, const QString& id)
    {
        type(dialog, "id", id);
        click(dialog, "BtnCheckId");
        click(dialog, "BtnOK");
    }
};

TEST_F(Users, ANewOneIsAnEmployeeWithTheLowestRightsAndTheWageOfItsGrade)
{
    ask("update ei_hour set grd_amt = 1 where store_idx <> :owner");
    enter(open(ShowUserRegisterForm), [this](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
                  "사원번호 자동생성|*이름 " + odd +
                      "|입사일자 |퇴사일자  |재직여부 Y/2|사원분류 정직원/4|권한등급 "
                      "6등급/6|시급등급 1등급/6|시급액 0|급여액 0|*PASS abc1");
        choose(dialog, "eia_grd", "3등급");
        giveId(dialog, "new1");
    });
    EXPECT_EQ(
        fetch("ei_employee", "emp_nm, eia_amt, au_grade, seq_no >= (select max(seq_no) from ei_employee)"),
        odd + ",12000,06,t");
}

TEST_F(Users, TypeNumbersAcrossTheirBoxesAndLoginsInLowerCase)
{
    enter(open(ShowUserRegisterForm), [](QWidget& dialog) {
        find(dialog, "cp_no1")->setFocus();
        for (const char digit : QByteArray("010x12345678"))
            QTest::keyClick(dialog.focusWidget(), digit);
        giveId(dialog, "New1");
    });
    EXPECT_EQ(fetch("ei_employee", "id, pwd, cp_no1, cp_no2, cp_no3"), "new1,abc1,010,1234,5678");
}

TEST_F(Users, AnIdIsGivenOnceInAStoreOrNeverWhenReserved)
{
    ask("insert into ei_employee (store_idx, emp_no, id) values ('I24010200003', 'x', 'new2')");
    enter(open(ShowUserRegisterForm), [&](QWidget& dialog) {
        const auto press = [&](const char* button) { return click(dialog, button), messages.last(); };
        type(dialog, "id", "abc");
        EXPECT_EQ(press("BtnOK"), "ID를 4자리 이상으로 등록해주십시오.");
        type(dialog, "id", "ADMIN");
        EXPECT_EQ(press("BtnOK"), "아이디 중복 체크를 해주십시오.");
        EXPECT_EQ(press("BtnCheckId"), "사용할 수 없는 아이디 입니다.");
        type(dialog, "id", "new1");
        press("BtnCheckId");
        messages.texts.clear();
        {
            const Rival rival = meanwhile("insert into ei_employee (store_idx, id) values (:owner, 'new1')");
            EXPECT_EQ(press("BtnOK"), "사용할 수 없는 아이디 입니다.");
        }
        giveId(dialog, "new2"); // another store's
    });
    EXPECT_EQ(fetch("ei_employee", "id"), "new2");
}

TEST_F(Users, EachValueStandsAtItsCaption)
{
    ask("update ei_employee set emp_nm = 'name', emp_cardno = 'card', emg_telno1 = '02', cp_no1 = '011', "
        "cp_no2 = '1234', cp_no3 = '5678', st_ymd = '2015-01-02', to_ymd = '2015-03-04', zip_no = '04524', "
        "addr = 'street', dept_nm = 'dept', duty_nm = 'duty', emp_type = '03', emp_upno = 'up', au_grade = "
        "'02', eia_grd = '04', eia_amt = 5000, emp_payamt = 6, id = 'login', pwd = 'secret' "
        "where store_idx = :owner and emp_no = '0003'");
    Screen& screen = open(ShowUserRegisterForm);
    goTo(screen, "DBAdvGrid1", "emp_no", "0003");
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", gridOf(screen).currentLine()),
              "재직 Y|사용자 name|아이디 login|시급 5,000|권한 2등급|연락처 011-1234-5678");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(
            captioned(dialog),
            "사원번호 0003|사원코드번호 card|*이름 name|전화번호 02|휴대번호 011-1234-5678|입사일자 "
            "2015-01-02|퇴사일자 2015-03-04|재직여부 Y/2|주소 04524| street|부서 dept|직책 duty|사원분류 "
            "일용직/4|상위코드 up|권한등급 2등급/6|시급등급 4등급/6|시급액 5,000|급여액 6|ID login|*PASS "
            "secret");
        EXPECT_TRUE(find<QLineEdit>(dialog, "id")->isReadOnly());
    });
    screen.command(Tool::Save);
}

TEST_F(Users, AreNotLeftWithoutAWageUnasked)
{
    enter(open(ShowUserRegisterForm), [this](QWidget& dialog) {
        messages.answers = {2};
        giveId(dialog, "new1"); // in the first grade, which nobody has chosen
        EXPECT_EQ(said(), "시급액과 급여액이 모두 0원입니다.\n저장하시겠습니까?");
        choose(dialog, "eia_grd", "1등급");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(fetch("ei_employee", "eia_amt"),
              ask("select grd_amt from ei_hour where store_idx = :owner and grd_cd = '01'"));
}

TEST_F(Users, GetNoPasswordThatWasCutUnseen)
{
    enter(open(ShowUserRegisterForm), [this](QWidget& dialog) {
        type(dialog, "pwd", "abcdefghijklm");
        giveId(dialog, "new1");
        EXPECT_EQ(said(), "최대 12자리까지 가능합니다.");
        click(dialog, "BtnCancel");
    });
}

TEST_F(Users, ANewPasswordIsNotTypedBehindTheOldOne)
{
    Screen& screen = open(ShowUserRegisterForm);
    goTo(screen, "DBAdvGrid1", "emp_no", "0003");
    for (const bool byMouse : {true, false}) {
        inNextDialog([&](QWidget& dialog) {
            test::activate(dialog);
            auto* password = find<QLineEdit>(dialog, "pwd");
            if (byMouse)
                QTest::mouseClick(password, Qt::LeftButton);
            else
                password->setFocus(Qt::TabFocusReason);
            QCoreApplication::processEvents(); // the other boxes put their caret later
            test::keys("new1");
            EXPECT_EQ(password->text(), "new1") << byMouse;
            click(dialog, "BtnCancel");
        });
        screen.command(Tool::Save);
    }
}

TEST_F(Users, WhoLeavesKeepsNoLoginUnasked)
{
    Screen& screen = open(ShowUserRegisterForm);
    goTo(screen, "DBAdvGrid1", "emp_no", "0003");
    inNextDialog([this](QWidget& dialog) {
        type(dialog, "to_ymd", "2015-03-04");
        messages.answers = {2};
        click(dialog, "BtnOK");
        EXPECT_TRUE(said().startsWith("재직여부가 Y이면"));
        choose(dialog, "use_yn", "N");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select use_yn from ei_employee where store_idx = :owner and emp_no = '0003'"), "N");
}

TEST_F(Users, WhoReturnsIsNotPaidAsBeforeARaiseUnasked)
{
    ask("update ei_employee set use_yn = 'N', eia_grd = '03', eia_amt = 9000 where store_idx = :owner and "
        "emp_no = '0003'");
    Screen& screen = open(ShowUserRegisterForm);
    choose(screen, "OptionUse", "비재직");
    inNextDialog([this](QWidget& dialog) {
        choose(dialog, "use_yn", "Y");
        messages.answers = {2};
        click(dialog, "BtnOK");
        EXPECT_TRUE(said().startsWith("시급액이 시급등급의 현재 금액보다 적습니다."));
        choose(dialog, "eia_grd", "3등급");
        click(dialog, "BtnOK");
        EXPECT_EQ(said(), "");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select use_yn, eia_amt from ei_employee where store_idx = :owner and emp_no = '0003'"),
              "Y,12000");
}

TEST_F(Users, ADayOfLeavingCanBeTakenBack)
{
    ask("update ei_employee set to_ymd = '2015-03-04' where emp_no = '0003'");
    Screen& screen = open(ShowUserRegisterForm);
    goTo(screen, "DBAdvGrid1", "emp_no", "0003");
    inNextDialog([](QWidget& dialog) {
        click(dialog, "BtnNoLeaving");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select to_ymd from ei_employee where store_idx = :owner and emp_no = '0003'"), "");
}

TEST_F(Users, AreFoundByNameByIdAndAmongThoseWhoHaveLeft)
{
    ask("update ei_employee set use_yn = 'N' where emp_no = '0003'");
    tenant().exec("update ei_employee set emp_nm = :name where emp_no = '0004'", {{"name", odd}});
    Screen& screen = open(ShowUserRegisterForm);
    type(screen, "OptionName", "5% \\\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "emp_nm"), QStringList{odd});
    type(screen, "OptionId", "pos\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "id").size(), 5);
    choose(screen, "OptionUse", "비재직");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "emp_payamt", "7");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "id"), QStringList{"pos3"}) << "a change leaves the list there";
}

TEST_F(Users, RightsAreThoseOfOneGradeInThisStore)
{
    fetch("ml_1");
    ask("update ml_1 set level1_auth = case store_idx when :owner then 1 else 0 end, "
        "level1_secu = case store_idx when :owner then 0 else 1 end where ml1_cd = '003'");
    const QByteArray ofOthers = "select count(*) from ml_1 where store_idx <> :owner and level3_auth = '1'";
    const QString before = ask(ofOthers);
    inNextDialog([&](QWidget& dialog) {
        EXPECT_TRUE(find<QAbstractButton>(*find(dialog, "Level003"), "LevelAuth")->isChecked());
        EXPECT_FALSE(find<QAbstractButton>(*find(dialog, "Level003"), "LevelSecu")->isChecked());
        const auto levels = dialog.findChildren<QWidget*>(QRegularExpression("^Level\\d{3}$"));
        EXPECT_EQ(QString::number(std::ranges::count_if(levels, &QWidget::isEnabled)),
                  ask("select count(*) from ml_1 where store_idx = :owner"));
        click(dialog, "BtnLevel3");
        for (const char* right : {"LevelAuth", "LevelSecu"})
            click(*find(dialog, "Level002"), right);
        EXPECT_EQ(press("BtnSave", &dialog), "저장에 성공하였습니다.");
    });
    click(open(ShowUserRegisterForm), "BtnLevel");
    EXPECT_EQ(fetch("ml_1", "ml1_cd, level3_auth, level3_secu, level4_auth"), "002,1,1,0");
    EXPECT_EQ(ask(ofOthers), before);
}

TEST_F(Users, TickedRightsOfAGradeAreNotDroppedUnasked)
{
    fetch("ml_1");
    inNextDialog([&](QWidget& dialog) {
        click(*find(dialog, "Level001"), "LevelSecu");
        messages.answers = {2};
        click(dialog, "BtnLevel3");
        EXPECT_TRUE(find<QAbstractButton>(dialog, "BtnLevel1")->isChecked());
        click(dialog, "BtnLevel3"); // now it is dropped
        click(*find(dialog, "Level002"), "LevelAuth");
        click(dialog, "BtnSave");
    });
    ShowUserLevelSetup(nullptr, GetStoreIdx());
    EXPECT_EQ(fetch("ml_1", "ml1_cd"), "002");
}
