#include "tills.h"

#include <QComboBox>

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
    EXPECT_TRUE(said().startsWith("상품 18건이 이 프린터로 인쇄됩니다."));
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
    EXPECT_EQ(messages.last(), "항목을 선택해주십시오.") << "no tick is lost";
    EXPECT_EQ(fetch("ss_device_link", flag), "1|1");
    EXPECT_EQ(ask(ofNeighbour), flagsOfNeighbour);
    doubleClick(links, "DBAdvGrid1", 1, "mark@" + flag);
    EXPECT_EQ(column(links, "DBAdvGrid1", "mark@" + flag), (QStringList{"선택", ""}));
    EXPECT_EQ(fetch("ss_device_link", flag), "0");
    messages.answers = {2};
    click(links, "BtnSelect");
    EXPECT_EQ(messages.last(), "002-새 주방\n상품 2건을 모두 선택하시겠습니까?");
    EXPECT_EQ(fetch("ss_device_link", flag), "");
    type(links, "OptionGoods", "zero 2");
    click(links, "BtnSearch");
    test::keys("\n"); // one too many
    EXPECT_EQ(column(links, "DBAdvGrid1", "mark@" + flag), QStringList("선택"));
    click(links, "BtnUnselect");
    EXPECT_EQ(fetch("ss_device_link", flag), "0");
}

TEST_F(Devices, OnlyColumnsOfPrintersAreTicked)
{
    ask("insert into tst_name (store_idx, fieldname) values (:owner, 'prodcd')"); // by a till
    for (const char* other : {"prodcd", "PRINT_29"}) {
        const db::Transaction step(tenant());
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
