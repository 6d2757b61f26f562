#include "pos/tills/key_panel.h"
#include "pos/tills/receipt_forms.h"
#include "tills.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QPlainTextEdit>
#include <QRegularExpression>
#include <QSet>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>

TEST_F(Tills, OnlyChangedOptionsAndWagesWaitForTheTills)
{
    ask("update ss_option_pos set op_set_yn = 'N' where store_idx <> :owner");
    fetch("ss_option_pos");
    Screen& options = open(ShowOptionSetupForm);
    click(options, "Option02");
    click(options, "Option03");
    options.command(Tool::Save);
    EXPECT_EQ(said(), "저장에 성공하였습니다.");
    EXPECT_EQ(fetch("ss_option_pos", "op_idx, op_set_yn"), "0101,N|0102,Y|0103,Y");
    click(options, "Option03");
    messages.answers = {2};
    find<QTabBar>(options, "TabPages")->setCurrentIndex(1); // would drop it
    options.command(Tool::Save);
    EXPECT_EQ(fetch("ss_option_pos", "op_idx, op_pos_no, op_set_yn"), "0103,001,N");

    ask("update ss_option set check_radio = 1, use_yn = case when option_idx = '0113' and store_idx = :owner "
        "then 'N' else 'Y' end "
        "where option_idx in ('0103', '0113', '0201')");
    options.command(Tool::Refresh);
    ask("update ss_option_pos set op_set_yn = case when op_idx in ('0103', '0113', '0201') then 'y' else 'N' "
        "end"); // a colleague
    const QByteArray ofOthers =
        "select op_set_yn from ss_option_pos where store_idx <> :owner order by store_idx, op_pos_no, op_idx";
    const QString before = ask(ofOthers);
    click(options, "Option01");
    options.command(Tool::Save);
    EXPECT_EQ(fetch("ss_option_pos", "op_idx, op_set_yn"), "0101,Y|0102,N|0103,N");
    choose(options, "OptionPos", "홀");
    click(options, "Option03"); // is on
    options.command(Tool::Save);
    EXPECT_EQ(fetch("ss_option_pos"), "");
    click(options, "Option01");
    options.command(Tool::Save);
    EXPECT_EQ(fetch("ss_option_pos", "op_pos_no, op_idx, op_set_yn"), "002,0101,Y|002,0103,N");
    EXPECT_EQ(ask(ofOthers), before);
    choose(options, "OptionPos", "카운터");

    qsizetype shown = 0;
    auto* pages = find<QTabBar>(options, "TabPages");
    for (int page = 0; page < pages->count(); ++page) {
        pages->setCurrentIndex(page);
        const auto boxes = options.findChildren<QWidget*>(QRegularExpression("^Option\\d{2}$"));
        shown += std::ranges::count_if(boxes, &QWidget::isEnabled);
    }
    EXPECT_EQ(QString::number(shown),
              ask("select count(*) from ss_option where store_idx = :owner and use_yn = 'Y'"));

    ask("update ei_hour set use_yn = 'N' where grd_cd = '03'");
    ask("update ei_hour set grd_amt = case store_idx when :owner then 100 * grd_cd::integer else 7 end");
    Screen& wages = open(ShowHourlySetupForm);
    EXPECT_EQ(captioned(wages), "1등급 100|2등급 200|3등급 0|4등급 400|5등급 500|6등급 600");
    EXPECT_TRUE(find<QLineEdit>(wages, "Grade03")->isReadOnly());
    type(wages, "Grade02", "12345");
    wages.command(Tool::Save);
    EXPECT_EQ(messages.last(), "수정작업에 성공하였습니다.");
    EXPECT_EQ(fetch("ei_hour", "grd_cd, grd_amt"), "02,12345");
    ask("update ei_hour set use_yn = 'N' where grd_cd = '04'");
    click(wages, "BtnOpen");
    EXPECT_TRUE(find<QLineEdit>(wages, "Grade04")->isReadOnly());
}

TEST_F(Tills, StoreDataKeepTheFormThatTheTillsRead)
{
    ask("update cm_store set store_nm = 'name', ceo_nm = 'owner', biz_no = '1234567890', tel_no = '02-1-2', "
        "cp_no = '010-3-4', zip_no = '04524', addr = 'street', email_addr = 'mail', home_page = 'page', "
        "bigo = 'note' where store_idx = :owner");
    Screen& screen = open(ShowShopInfomationForm);
    EXPECT_EQ(captioned(screen), "*매장명 name|*대표자 owner|사업자번호 123-45-67890|전화번호 02-1-2|핸드폰 "
                                 "010-3-4|매장주소 04524| street|메일 mail|홈페이지 page|비고 note");
    for (const auto& [box, text] : {std::pair("biz1", "12"),
                                    {"biz2", "3"},
                                    {"biz3", "45"},
                                    {"tel1", ""},
                                    {"tel2", ""},
                                    {"tel3", ""},
                                    {"ceo_nm", " "}})
        type(screen, box, text);
    screen.command(Tool::Save);
    EXPECT_EQ(messages.texts, (QStringList{"대표자명을 확인해주십시오.", "수정작업이 실패하였습니다."}));
    EXPECT_TRUE(find(screen, "BtnPostCode")->isVisible());
    type(screen, "ceo_nm", "김");
    ask("update cm_store set bigo = '동료'"); // what was left alone stays as it is by now
    screen.command(Tool::Save);
    EXPECT_EQ(messages.last(), "수정작업이 성공하였습니다.");
    EXPECT_EQ(fetch("cm_store", "biz_no, tel_no, bigo"), "12 3 45   ,--,동료");
    screen.command(Tool::Refresh);
    EXPECT_EQ(find<QLineEdit>(screen, "biz3")->text(), "45");
}

TEST_F(Tills, AnIdIsGivenOnce)
{
    ask("update ei_hour set grd_amt = 1 where store_idx <> :owner");
    ask("insert into ei_employee (store_idx, emp_no, id) values ('I24010200003', 'x', 'new2')");
    Screen& screen = open(ShowUserRegisterForm);
    inNextDialog([&](QWidget& dialog) {
        const auto press = [&](const char* button) { return click(dialog, button), messages.last(); };
        EXPECT_EQ(captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
                  "사원번호 자동생성|입사일자 |퇴사일자  |재직여부 Y/2|사원분류 정직원/4|권한등급 "
                  "6등급/6|시급등급 1등급/6|시급액 0|급여액 0");
        type(dialog, "emp_nm", odd);
        type(dialog, "pwd", "Abc1");
        choose(dialog, "eia_grd", "3등급");
        find(dialog, "cp_no1")->setFocus();
        for (const char digit : QByteArray("010x12345678"))
            QTest::keyClick(dialog.focusWidget(), digit);
        type(dialog, "id", "abc");
        EXPECT_EQ(press("BtnOK"), "ID를 4자리 이상으로 등록해주십시오.");
        type(dialog, "id", "ADMIN");
        EXPECT_EQ(press("BtnOK"), "아이디 중복 체크를 해주십시오.");
        EXPECT_EQ(press("BtnCheckId"), "사용할 수 없는 아이디 입니다.");
        type(dialog, "id", "new1");
        press("BtnCheckId");
        messages.texts.clear();
        {
            const QByteArray store = '\'' + GetStoreIdx().toUtf8() + '\'';
            Rival rival(login.database, "select lock_owner(" + store +
                                            "); insert into ei_employee (store_idx, id) values (" + store +
                                            ", 'new1')");
            EXPECT_EQ(press("BtnOK"), "사용할 수 없는 아이디 입니다.");
        }
        type(dialog, "id", "New2");
        press("BtnCheckId");
        press("BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(
        fetch("ei_employee", "id, pwd, eia_amt, au_grade, seq_no >= (select max(seq_no) from ei_employee)"),
        "new2,abc1,12000,06,t");
    type(screen, "OptionName", "5% \\\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "emp_nm"), QStringList{odd});
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", 0),
              "재직 Y|사용자 " + odd + "|아이디 new2|시급 12,000|권한 6등급|연락처 010-1234-5678");
    ask("update ei_employee set emp_nm = 'name', emp_cardno = 'card', emg_telno1 = '02', cp_no1 = '011', "
        "st_ymd = '2015-01-02', to_ymd = '2015-03-04', zip_no = '04524', addr = 'street', dept_nm = 'dept', "
        "duty_nm = 'duty', "
        "emp_type = '03', emp_upno = 'up', au_grade = '02', eia_grd = '04', eia_amt = 5, emp_payamt = 6 "
        "where store_idx = :owner and id = 'new2'");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(
            captioned(dialog),
            "사원번호 0008|사원코드번호 card|*이름 name|전화번호 02|휴대번호 011-1234-5678|입사일자 "
            "2015-01-02|퇴사일자 2015-03-04|재직여부 Y/2|주소 04524| street|부서 dept|직책 duty|사원분류 "
            "일용직/4|상위코드 up|권한등급 2등급/6|시급등급 4등급/6|시급액 5|급여액 6|ID new2|*PASS abc1");
        EXPECT_TRUE(find<QLineEdit>(dialog, "id")->isReadOnly());
        click(dialog, "BtnNoLeaving");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select to_ymd from ei_employee where store_idx = :owner and id = 'new2'"), "");
    ask("update ei_employee set use_yn = 'N' where emp_no = '0003'");
    type(screen, "OptionId", "pos\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "id").size(), 5);
    choose(screen, "OptionUse", "비재직");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "emp_payamt", "7");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "id"), QStringList{"pos3"}); // still among those who have left

    fetch("ml_1");
    ask("update ml_1 set level1_auth = case store_idx when :owner then 1 else 0 end, "
        "level1_secu = case store_idx when :owner then 0 else 1 end where ml1_cd = '003'");
    const QByteArray rightsOfOthers =
        "select count(*) from ml_1 where store_idx <> :owner and level3_auth = '1'";
    const QString before = ask(rightsOfOthers);
    inNextDialog([&](QWidget& dialog) {
        EXPECT_TRUE(find<QAbstractButton>(*find(dialog, "Level003"), "LevelAuth")->isChecked());
        EXPECT_FALSE(find<QAbstractButton>(*find(dialog, "Level003"), "LevelSecu")->isChecked());
        const auto levels = dialog.findChildren<QWidget*>(QRegularExpression("^Level\\d{3}$"));
        EXPECT_EQ(QString::number(std::ranges::count_if(levels, &QWidget::isEnabled)),
                  ask("select count(*) from ml_1 where store_idx = :owner"));
        click(*find(dialog, "Level001"), "LevelSecu");
        messages.answers = {2};
        click(dialog, "BtnLevel3"); // would drop it
        EXPECT_TRUE(find<QAbstractButton>(dialog, "BtnLevel1")->isChecked());
        click(dialog, "BtnLevel3");
        for (const char* right : {"LevelAuth", "LevelSecu"})
            click(*find(dialog, "Level002"), right);
        click(dialog, "BtnSave");
        EXPECT_EQ(messages.last(), "저장에 성공하였습니다.");
    });
    click(screen, "BtnLevel");
    EXPECT_EQ(fetch("ml_1", "ml1_cd, level3_auth, level3_secu, level4_auth"), "002,1,1,0");
    EXPECT_EQ(ask(rightsOfOthers), before);
}

// 강남점 has printers for the kitchen and for drinks. Other stores have devices with the same numbers.
class Devices : public Tills {
  protected:
    Devices()
    {
        ask("update bf_kind set kind_type = 'KITCHEN' where store_idx = 'I24010200003'");
        ask("insert into ss_peripheral (store_idx, pos_no) select 'I24010200002', to_char(n, 'FM000') "
            "from generate_series(4, 30) n");
        ask("insert into tst_name (store_idx, fieldname, field_posno) select 'I24010200002', "
            "to_char(n, '\"PRINT_\"FM00'), to_char(n, 'FM000') from generate_series(3, 30) n");
        before_ = ask(ofOthers_);
    }
    ~Devices() override { EXPECT_EQ(ask(ofOthers_), before_) << "columns of other stores' printers"; }

    // A second one for the kitchen, at the other till. Returns the column that tells which goods it prints.
    static QByteArray addPrinter()
    {
        ask("insert into ss_peripheral select copy.* from ss_peripheral p, jsonb_populate_record(p, "
            "'{\"pos_no\": \"099\", \"pos_gb\": \"002\", \"peripheral_nm\": \"새 주방\"}') copy "
            "where p.store_idx = :owner and p.peripheral_nm = '주방 프린터'");
        return ask("select fieldname from linked_printer where store_idx = :owner and label = '002-새 주방'")
            .toUtf8();
    }

  private:
    const QByteArray ofOthers_ = "select count(*) from tst_name where store_idx <> :owner";
    QString before_;
};

TEST_F(Devices, GoodsLeaveADeletedPrinter)
{
    ask("update pi_master g set multiprint_com = case prod_nm when '청국장' then '099' else pos_no end, "
        "send_yn = 'Y' from ss_peripheral p "
        "where g.store_idx in (:owner, 'I24010200003') and p.store_idx = :owner and peripheral_nm = '주방 "
        "프린터'");
    Screen& screen = open(ShowPeripheralForm);
    goTo(screen, "DBAdvGrid1", "peripheral_nm", "주방 프린터");
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select distinct store_idx, coalesce(multiprint_com, 'none'), send_yn from pi_master "
                  "where store_idx in (:owner, 'I24010200003') order by 1, 2"),
              "I24010200001,099,Y|I24010200001,none,N|I24010200003,001,Y|I24010200003,099,Y");
}

TEST_F(Devices, EachChoiceOfANewOneIsAskedFor)
{
    Screen& screen = open(ShowPeripheralForm);
    inNextDialog([&](QWidget& dialog) {
        for (const auto& [box, text, missing] : {std::tuple("pos_gb", "002", "POS구분을 선택"),
                                                 {"dvc_no", "프린터", "주변장치를 선택"},
                                                 {"dvcm_no", "감열 프린터", "모델명을 선택"},
                                                 {"dvc_config", "PORT;시리얼", "연결방식을 선택"},
                                                 {"port_no", "COM2", "포트를 선택"},
                                                 {"port_rate", "9600", "속도를 선택"},
                                                 {"dvc_kind", "주방주문서", "출력을 선택"}}) {
            EXPECT_EQ(press("BtnOK", &dialog), QString(missing) + "해 주십시오.");
            choose(dialog, box, text);
        }
        EXPECT_EQ(press("BtnOK", &dialog), "설명을 확인해 주십시오.");
        EXPECT_EQ(QString::number(find<QComboBox>(dialog, "dvcm_no")->count() - 1),
                  ask("select count(*) from ss_device_model join ss_device using (store_idx) "
                      "where store_idx = :owner and dvcm_dvc_no = dvc_no and dvc_nm = '프린터'"));
        type(dialog, "peripheral_nm", "새 주방");
        choose(dialog, "dvc_config", "USB;USB");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(fetch("ss_peripheral", "peripheral_nm, port_no, port_rate"), "새 주방,,") << "USB has no port";
}

TEST_F(Devices, OnlyWhatWasTypedIsWritten)
{
    ask("update ss_peripheral set port_no = 'COM9' where store_idx <> :owner");
    Screen& screen = open(ShowPeripheralForm);
    fetch("ss_peripheral");
    goTo(screen, "DBAdvGrid1", "peripheral_nm", "음료 프린터");
    inNextDialog([&](QWidget& dialog) {
        ask("update ss_peripheral set dvc_config = '001', port_no = 'COM2', port_rate = '9600' "
            "where store_idx = :owner and peripheral_nm = '음료 프린터'"); // by a colleague
        type(dialog, "peripheral_nm", "음료");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("ss_peripheral", "peripheral_nm, port_no"), "음료,COM2");
    EXPECT_EQ(
        captioned(screen, "DBAdvGrid1", gridOf(screen).currentLine()),
        "POS구분 001|주변장치 프린터|모델명 감열 프린터|연결방식 PORT|장치 COM2|출력 주방주문서|설명 음료");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog),
                  "No. 002|POS구분 001/3|주변장치 프린터/4|모델명 감열 프린터/3|연결방식 PORT;시리얼/4|포트 "
                  "COM2/13|속도 9600/17|출력 주방주문서/4|사용여부 Y/2|*설명 음료");
        choose(dialog, "dvc_config", "USB;USB");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("ss_peripheral", "peripheral_nm, port_no"), "음료,");
    EXPECT_EQ(ask("select count(*) from ss_peripheral where store_idx <> :owner and port_no is distinct from "
                  "'COM9'"),
              "0");
}

TEST_F(Devices, ChangePlaces)
{
    addPrinter();
    Screen& screen = open(ShowPeripheralForm);
    goTo(screen, "DBAdvGrid1", "peripheral_nm", "새 주방");
    for (const auto& [button, names] :
         {std::pair("BtnUp", "새 주방, 주방 프린터, 음료 프린터, 카운터 단말기"),
          {"BtnDown", "주방 프린터, 새 주방, 음료 프린터, 카운터 단말기"}}) {
        click(screen, button);
        EXPECT_EQ(column(screen, "DBAdvGrid1", "peripheral_nm").join(", "), names);
    }
}

TEST_F(Devices, OneMayStandAtTwoTillsButNotTwiceAtOne)
{
    addPrinter();
    Screen& screen = open(ShowPeripheralForm);
    goTo(screen, "DBAdvGrid1", "peripheral_nm", "음료 프린터");
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "peripheral_nm", "새 주방");
        for (const auto& [till, answer] :
             {std::pair("002", "자료가 이미 존재합니다."), {"001", "수정에 성공하였습니다."}}) {
            for (const auto& [box, text] : {std::pair("pos_gb", till),
                                            {"dvcm_no", "감열 프린터"},
                                            {"dvc_config", "LAN;네트워크"},
                                            {"dvc_kind", "주방주문서"}})
                choose(dialog, box, text);
            EXPECT_EQ(press("BtnOK", &dialog), answer);
        }
    });
    screen.command(Tool::Save);
}

TEST_F(Devices, GoodsAreTickedForEachPrinter)
{
    ask("insert into pi_master (store_idx, prod_nm, prod_l1_cd) values (:owner, 'Zero 1', '0001'), (:owner, "
        "'ZERO 2', '0001')");
    ask("insert into pi_master (store_idx, prod_cd, prod_nm) select 'I24010200003', prod_cd, prod_nm "
        "from pi_master where store_idx = :owner and prod_nm ilike 'zero _' on conflict do nothing");
    const QByteArray flag = addPrinter(),
                     ofNeighbour = "select count(*) from ss_device_link where store_idx = "
                                   "'I24010200003' and " +
                                   flag + " = '1'";
    fetch("ss_device_link");
    const QString flagsOfNeighbour = ask(ofNeighbour);
    Screen& links = open(ShowDeviceLinkForm);
    EXPECT_FALSE(column(links, "DBAdvGrid1", "mark@" + flag).contains("선택"));
    EXPECT_EQ(find<QComboBox>(links, "OptionPrinter")->count(), 4) << "no card terminal";
    EXPECT_EQ((click(links, "BtnSelect"), messages.last()), "항목을 선택해주십시오.");
    choose(links, "OptionPrinter", "002-새 주방");
    type(links, "OptionGoods", "zero");
    click(links, "BtnSelect");
    EXPECT_EQ(fetch("ss_device_link", flag), "1|1");
    EXPECT_EQ(ask(ofNeighbour), flagsOfNeighbour);
    doubleClick(links, "DBAdvGrid1", 1, "mark@" + flag);
    EXPECT_EQ(column(links, "DBAdvGrid1", "mark@" + flag), (QStringList{"선택", ""}));
    EXPECT_EQ(fetch("ss_device_link", flag), "0");
    type(links, "OptionGoods", "zero 2");
    click(links, "BtnSearch");
    test::keys("\n"); // one too many
    EXPECT_EQ(column(links, "DBAdvGrid1", "mark@" + flag), QStringList("선택"));
    click(links, "BtnUnselect");
    EXPECT_EQ(fetch("ss_device_link", flag), "0");
    for (const char* other : {"prodcd", "PRINT_29"}) { // the first by a till
        ask("insert into tst_name (store_idx, fieldname) values (:owner, 'prodcd') on conflict do nothing");
        EXPECT_THROW(ask("call set_printer_flags(:owner, '" + QByteArray(other) + "', '{}', '1')"), db::Error)
            << other;
    }
}

TEST_F(Devices, GoodsAreFoundByTheirClass)
{
    Screen& links = open(ShowDeviceLinkForm);
    EXPECT_EQ(captioned(links, "DBAdvGrid1", 0), "대분류 식사|상품명 계란찜|001-주방 프린터 선택");
    choose(links, "OptionLargeGroup", "식사");
    choose(links, "OptionMiddleGroup", "찌개");
    choose(links, "OptionSmallGroup", "장찌개");
    click(links, "BtnSearch");
    EXPECT_EQ(column(links, "DBAdvGrid1", "prod_nm"),
              (QStringList{"우렁된장찌개", "점주특선 순두부", "청국장"}));
    choose(links, "OptionLargeGroup", "선택하세요");
    type(links, "OptionGoods", "탕");
    choose(links, "OptionLargeGroup", "식사");
    EXPECT_EQ(find<QLineEdit>(links, "OptionGoods")->text(), "");
    click(links, "BtnOpen");
    for (const auto& [goodsClass, goods] : {std::pair("식사", "청국장"), {"주류·음료", "소주"}})
        EXPECT_EQ(cell(links, "DBAdvGrid1", gridOf(links).model().find({{"prod_nm", goods}}), "prod_l1_nm"),
                  goodsClass);
}

// Codes of goods and numbers of printers are given again.
TEST_F(Devices, NeitherNewGoodsNorANewPrinterInheritTicks)
{
    QByteArray flag = addPrinter();
    ask("update ss_device_link set " + flag + " = '1'");
    fetch("ss_device_link");
    ask("delete from pi_master where store_idx = :owner and prod_cd = '900001'");
    ask("insert into pi_master (store_idx, prod_nm) values (:owner, 'a'), (:owner, 'b')");
    EXPECT_EQ(fetch("ss_device_link", flag), "0|0");
    EXPECT_EQ(ask("select prod_nm from pi_master g where store_idx = :owner and not exists "
                  "(select from ss_device_link l where l.store_idx = g.store_idx and prodcd = prod_cd)"),
              "");
    ask("update ss_device_link set " + flag + " = '1', send_yn = 'Y' where store_idx = :owner");
    ask("delete from ss_peripheral where store_idx = :owner and pos_no = '099'");
    flag = addPrinter();
    EXPECT_EQ(ask("select distinct " + flag + ", send_yn from ss_device_link where store_idx = :owner"),
              "0,N");
    EXPECT_EQ(ask("select label from linked_printer where store_idx = :owner order by 1"),
              "001-음료 프린터|001-주방 프린터|002-새 주방")
        << "each has a column of its own";
}

TEST_F(Tills, ReceiptBoxesAreWrittenAtOnce)
{
    ask("update ss_print_useoption set no1 = 'y', no26 = 'N'");
    ask("insert into ss_etc_option (store_idx, title, posno, note) values (:owner, 'BADAK', '001', '2')");
    const QByteArray ofOthers =
        "select t::text from ss_print_useoption t where store_idx <> :owner union all "
        "select t::text from ss_etc_option t where store_idx <> :owner order by 1";
    const QString before = ask(ofOthers);
    Screen& screen = open(ShowPrintOptionForm);
    EXPECT_FALSE(find<QAbstractButton>(screen, "Check100")->isChecked());
    for (const char* box : {"BtnPrintAll1", "Check107", "Check302", "Check202"})
        click(screen, box);
    picture(screen, "receipt");
    const auto number = [&] { // beside the one in the queue, and as large
        const QImage paper = find<QLabel>(screen, "Preview")->pixmap().toImage();
        return paper.copy(paper.width() / 2, 0, paper.width() / 2, paper.height());
    };
    const QImage small = number();
    click(screen, "Check200");
    EXPECT_NE(number(), small);
    ask("update ss_print_useoption set title = 'new' where store_idx = :owner"); // a colleague
    click(screen, "BtnSaveTitle");
    EXPECT_EQ(ask("select distinct title from ss_print_useoption where store_idx = :owner"), "new");
    EXPECT_EQ(
        ask("select no1, no8, no26 from ss_print_useoption where store_idx = :owner and maintitle = '1'"),
        "Y,N,N");
    auto* pages = find<QTabWidget>(screen, "PageControl1");
    pages->setCurrentIndex(2);
    for (QAbstractButton* box :
         pages->currentWidget()->findChildren<QAbstractButton*>(QRegularExpression("^Check")))
        for (int turn = 0; turn < 2; ++turn) {
            const QImage before = find<QLabel>(screen, "Preview")->pixmap().toImage();
            box->click();
            EXPECT_NE(find<QLabel>(screen, "Preview")->pixmap().toImage(), before)
                << qPrintable(box->objectName());
        }
    click(screen, "Check1006");
    picture(screen, "kitchen");
    EXPECT_EQ(ask("select maintitle from ss_print_fontoption where store_idx = :owner and no7 = 'Y'"), "3");

    pages->setCurrentIndex(3);
    const QString footer = " 감사, \"또\"\n\n오세요";
    find<QPlainTextEdit>(screen, "EditFooter")->setPlainText(footer);
    const auto owner = login.database.owner();
    owner->script("alter table ss_print_useoption rename to away");
    pages->setCurrentIndex(0); // looks at the receipt in between, which can't be read
    owner->script("alter table away rename to ss_print_useoption");
    pages->setCurrentIndex(3);
    click(screen, "BtnSaveFooter");
    EXPECT_TRUE(find(screen, "Sample")->isVisible());
    picture(screen, "footer");
    const QString note = ask("select note from ss_etc_option where store_idx = :owner and title = 'YSMSG'");
    EXPECT_EQ(note, "\" 감사, \"\"또\"\"\",,오세요");
    EXPECT_EQ(ask("select note from ss_etc_option where store_idx = :owner and title = 'BADAK'"), "2");
    pages->setCurrentIndex(0);
    pages->setCurrentIndex(3);
    EXPECT_EQ(find<QPlainTextEdit>(screen, "EditFooter")->toPlainText(), footer);
    find<QPlainTextEdit>(screen, "EditFooter")->clear();
    click(screen, "BtnSaveFooter");
    EXPECT_EQ(ask("select note from ss_etc_option where store_idx = :owner and title = 'YSMSG'"), "");

    pages->setCurrentIndex(0);
    EXPECT_EQ(find<QLineEdit>(screen, "EditTitle1")->text(), "new");
    type(screen, "EditTitle1", "typed");
    pages->setCurrentIndex(3);
    pages->setCurrentIndex(0);
    messages.answers = {2};
    EXPECT_FALSE(screen.close());
    click(screen, "BtnSaveTitle");
    EXPECT_EQ(ask("select title from ss_print_useoption where store_idx = :owner order by maintitle"),
              "typed|new|new");
    EXPECT_EQ(ask(ofOthers), before);
}

// The tills know the switches by their numbers.
TEST(ReceiptForms, HaveASwitchForEachLine)
{
    QStringList forms;
    for (const receipt::Sheet& sheet : receipt::sheets()) {
        QMap<int, const receipt::Line*> lines;
        for (const receipt::Line& line : sheet.lines)
            lines[line.columns[receipt::Printed]] = &line;
        ASSERT_EQ(lines.size(), sheet.lines.size()) << qPrintable(sheet.name);
        EXPECT_EQ(lines.lastKey(), sheet.lines.size()) << qPrintable(sheet.name);
        QStringList labels;
        int last[] = {0, 0, 0};
        for (const receipt::Line* line : std::as_const(lines)) {
            labels += line->label;
            for (const receipt::Switch kind : {receipt::Large, receipt::Shaded}) {
                const int number = line->columns[kind]; // below 0 it is that of the line before
                last[kind] += number > 0;
                EXPECT_EQ(std::abs(number), number ? last[kind] : 0) << qPrintable(line->label);
            }
        }
        forms += labels.join(' ');
    }
    EXPECT_EQ(forms,
              QStringList({"대기번호 영수증번호 상호 사업자번호 전화번호 대표자 주소 매출일자 시간 라인1 "
                           "항목 라인2 상품내용 라인3 순매출 봉사료 부가세 총매출 라인4 계산담당자 라인5 "
                           "승인내용 라인6 하단문구 바코드 주문자",
                           "타이틀 테이블번호 주문번호 객수 주문담당자 라인1 항목 라인2 내용 라인3 추가내용 "
                           "라인4 순매출 봉사료 부가세 총매출 라인5 매출일자",
                           "타이틀 테이블번호 주문번호 주문자 객수 라인1 항목 라인2 내용 라인3 주문시간"}));
}

TEST(KeyPanels, BeginFull)
{
    for (const int mode : {1, 2, 3}) {
        const KeyPanel panel = KeyPanel::standard(mode);
        int filled = 0;
        for (const auto& [key, place] : panel.places().asKeyValueRange())
            filled += functionKey(key).height;
        EXPECT_EQ(filled, KeyPanel::columns * KeyPanel::rows) << mode;
        for (const int needed : {27, 45})
            EXPECT_TRUE(panel.has(needed)) << mode;
    }
    QStringList keys;
    for (int key = 1; key <= functionKeyCount; ++key)
        keys += functionKey(key).label;
    EXPECT_EQ(
        keys.join(' '),
        "관리메뉴 영업메뉴 수량 +/- 승인취소 비고 포장 현금(대) 카드(대) 주문완료(대) 현금 카드 외상 상품권 "
        "할인 할인취소 주문완료 제휴카드 보류/복원 배달 봉사료 서비스 수표조회 영수증재발행 주방재인쇄 "
        "상품검색 환전 추가기능 변경 회원카드 긴급등록 곱빼기 객수 담당자변경 경과시간 예약          종료");
}

TEST_F(Tills, TheKeyPanelOpensWithTheModeAndKeysOfItsTill)
{
    ask("update ss_option_pos p set op_set_yn = case when set_nm like '후불%' and op_pos_no = '002' then 'Y' "
        "else 'N' end from ss_option o where o.store_idx = p.store_idx and option_idx = op_idx");
    ask("insert into ss_keymap select store, '002', mode, key, 1, y, 'SHIP', 1, 1, 'Y' from (values "
        "(:owner, '2', 19, 1), (:owner, '1', 20, 2), ('I24010200003', '2', 21, 3)) k (store, mode, key, y)");
    Screen& screen = open(ShowFunctionKeySetupForm);
    const auto column = [&] {
        QStringList keys;
        for (const char* place : {"Slot1_1", "Slot1_2", "Slot1_3"})
            keys += find<QAbstractButton>(screen, place)->text();
        return keys;
    };
    EXPECT_TRUE(find<QAbstractButton>(screen, "BtnMode1")->isChecked());
    EXPECT_EQ(column(), (QStringList{"관리메뉴", "수량 +/-", "승인취소"}));
    EXPECT_GT(find(screen, "Slot4_1")->height(), 2 * find(screen, "Slot1_1")->height()); // "카드(대)"
    choose(screen, "OptionPos", "홀");
    EXPECT_TRUE(find<QAbstractButton>(screen, "BtnMode2")->isChecked());
    EXPECT_EQ(column(), (QStringList{"배달", "", ""}));
}

TEST_F(Tills, OneKeyLayoutRemainsOfTwo)
{
    ask("insert into ss_keymap values (:owner, '002', '3', 19, 1, 4, 'SHIP', 1, 1, 'Y')");
    Screen& screen = open(ShowFunctionKeySetupForm);
    click(screen, "BtnMode3");
    click(screen, "Key7");
    click(screen, "Slot1_4");
    EXPECT_EQ(messages.last(), "상단 공간을 이용해주십시오.");
    click(screen, "BtnReset");
    click(screen, "Key45");
    EXPECT_EQ(messages.last(), "기본키는 변경할 수 없습니다.");
    QTest::mouseDClick(find(screen, "Slot1_1"), Qt::LeftButton);
    click(screen, "Key1");
    click(screen, "Slot1_1");
    auto* corner = find<QAbstractButton>(screen, "Slot1_1");
    for (const char* key : {"관리메뉴", ""}) { // the second click of the one that laid it takes nothing off
        QMouseEvent second(QEvent::MouseButtonDblClick, {5, 5}, corner->mapToGlobal(QPointF(5, 5)),
                           Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(corner, &second);
        EXPECT_EQ(corner->text(), key);
    }
    click(screen, "Key9");
    click(screen, "Slot1_1");
    EXPECT_EQ(messages.last(), "메뉴가 겹쳐 넣을 수 없습니다.");
    picture(screen, "keys");
    messages.answers = {2, 2};
    for (const char* button : {"BtnMode1", "BtnReset"}) { // would drop them
        click(screen, button);
        EXPECT_TRUE(find<QAbstractButton>(screen, "BtnMode3")->isChecked());
        EXPECT_EQ(corner->text(), "");
    }
    {
        const QByteArray store = '\'' + GetStoreIdx().toUtf8() + '\'';
        Rival rival(login.database, "select lock_owner(" + store + "); insert into ss_keymap values (" +
                                        store + ", '001', '3', 19, 1, 1, 'SHIP', 1, 1, 'N')");
        click(screen, "BtnSave");
    }
    click(screen, "BtnSave"); // again
    EXPECT_EQ(messages.last(), "업데이트에 성공하였습니다.");
    EXPECT_EQ(ask("select command from ss_keymap where store_idx = :owner and key_gb = '3' and button_y = 1 "
                  "order by button_x"),
              "NONE|SAL_MENU|TOKEN|CARD_LARGE|CASH_LARGE");
    EXPECT_EQ(fetch("ss_keymap", "sum(button_height)"), "20");
    EXPECT_EQ(ask("select count(*) from ss_keymap where store_idx = :owner and pos_no = '002'"), "1");
    EXPECT_EQ(fetch("ss_keymap_func", "count(*), min(button_no)"), "15,1");
    EXPECT_EQ(ask(R"(with keys as (select key_gb, button_no, command from ss_keymap where store_idx = :owner
                                   union select key_gb, button_no, command from ss_keymap_func where store_idx = :owner)
                     select count(*), count(*) filter (where n.command = old.command)
                     from keys n join keys old using (button_no) where n.key_gb = '3' and old.key_gb = '1')"),
              "33,33");
    EXPECT_EQ(ask("select store_idx = :owner from os_order_changed where functionkey_sw = '1'"), "t");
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
