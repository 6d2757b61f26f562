#include "components/controls/painting.h"
#include "components/controls/RkImgButton.h"
#include "fixture.h"

#include <QAbstractButton>

class Keys : public GoodsRoom {
  protected:
    Keys()
    {
        tenant().script(R"(
            -- Out of use: a key and a class, each the first one.
            update pi_master set use_yn = 'N' where prod_nm = '치즈 소';
            insert into pi_1 (store_idx, prod_l1_nm, seq, use_yn) values ('I24010200011', '옛', 0, 'N');
            -- Small classes are numbered within their middle class.
            update pi_3 set prod_l3_cd = '0001' where store_idx = 'I24010200011' and prod_l3_nm in ('사리', '볶음밥');
            update pi_master set prod_l3_cd = '0001' where store_idx = 'I24010200011' and prod_nm in ('당면사리', '누룽지볶음밥');
            -- Another class has the first place, and other stores have other places.
            update pi_master set prod_l1_cd = '0001', seq = 0 where store_idx = 'I24010200011' and prod_cd = '001771';
            update pi_master set seq = seq + 500 where store_idx <> 'I24010200011')");
        misplaced("seq");
        before_ = ask(ofOthers);
    }
    ~Keys() override
    {
        EXPECT_EQ(ask(ofOthers), before_) << "keys of other stores";
        EXPECT_EQ(ask("select count(*) from pi_master_history where virtual = 'Y'"), "0")
            << "blank keys are no goods";
    }
    // The page that begins with 치즈 중.
    Screen& openPage()
    {
        Screen& screen = open("STORE11", ShowGoodsKeySetupForm);
        click(screen, "BtnLargeMenu04");
        return screen;
    }
    QString key(const char* name) const { return find<TRkImgButton>(*screen, name)->Txt(); }
    // Before the second key.
    void insertBlank()
    {
        click(*screen, "BtnInsertBlank");
        click(*screen, "BtnGoodsMenu02");
    }
    static QByteArray placeOfBlank() // the new one
    {
        return ask("select seq from pi_master" + ofStore + " and sn is null").toUtf8();
    }
    // Keys that stand elsewhere than at this place, and those that have moved without a mark for the tills or
    // the other way round. `sn` is the place of each at the last call.
    static QString misplaced(const QByteArray& place)
    {
        const QString found = ask("select prod_nm from pi_master" + ofStore + " and (seq <> " + place +
                                  " or (seq <> sn::integer) <> (send_yn = 'N' and upd_dt > '2015-01-02'))");
        tenant().exec("update pi_master set sn = seq, send_yn = 'Y', upd_dt = '2015-01-02'" + ofStore);
        return found;
    }
    void rememberOthers() { before_ = ask(ofOthers); }

    static inline const QByteArray ofStore = " where store_idx = 'I24010200011'";

  private:
    static inline const QByteArray ofOthers =
        "select md5(string_agg(g::text, '' order by store_idx, prod_cd)) from pi_master g "
        "where store_idx <> 'I24010200011'";
    QString before_;
};

TEST_F(Keys, BelongToTheClassesAboveThemAndChangePlacesThereAcrossPages)
{
    Screen& screen = open("STORE11", ShowGoodsKeySetupForm);
    click(screen, "BtnLargeMenu02");
    click(screen, "BtnMiddleMenu02");
    EXPECT_EQ(key("BtnGoodsMenu01"), "누룽지볶음밥");
    EXPECT_EQ(QStringList({key("BtnLargeMenu02"), key("BtnMiddleMenu02"), key("BtnSmallMenu01")}),
              QStringList({"곁들임", "밥", "볶음밥"}));

    click(screen, "BtnLargeMenu04");
    for (const bool isOn : {true, false}) {
        click(screen, "BtnMove");
        EXPECT_EQ(find<QAbstractButton>(screen, "BtnMove")->isChecked(), isOn);
        EXPECT_EQ(find(screen, "PanelLargeGroup")->isEnabled(), !isOn);
    }

    picture(screen, "keys");
    const QString first = key("BtnGoodsMenu01");
    EXPECT_EQ(first, "치즈 중");
    click(screen, "BtnMove");
    for (const char* button : {"BtnGoodsMenu01", "BtnGoodsGroupRight", "BtnGoodsGroupLeft"})
        click(screen, button);
    EXPECT_FALSE(find<TRkImgButton>(screen, "BtnGoodsMenu01")->ButtonUpState()); // still chosen
    click(screen, "BtnGoodsGroupLeft");
    const QString other = key("BtnGoodsMenu02");
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(key("BtnGoodsMenu02"), first);
    EXPECT_FALSE(find<QAbstractButton>(screen, "BtnMove")->isChecked());
    EXPECT_EQ(ask("select count(*) from pi_master where store_idx = 'I24010200011' and send_yn = 'N'"), "2");
    EXPECT_EQ(misplaced("seq"), "");
    click(screen, "BtnGoodsGroupRight");
    EXPECT_EQ(key("BtnGoodsMenu01"), other);
}

TEST_F(Keys, InOnePlaceAreToldApartWhenTheyMove)
{
    Screen& screen = openPage();
    tenant().exec("update pi_master set seq = 140" + ofStore + " and prod_nm in ('" +
                  key("BtnGoodsMenu01").toUtf8() + "', '" + key("BtnGoodsMenu02").toUtf8() +
                  "')"); // as two new ones may
    click(screen, "BtnMove");
    click(screen, "BtnGoodsMenu01");
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(ask("select max(seq) = count(*) and max(seq) = count(distinct seq) from pi_master" + ofStore),
              "t");
    EXPECT_EQ(misplaced("seq"), "");
}

TEST_F(Keys, MakeRoomForABlankOneAndCloseItsGap)
{
    Screen& screen = openPage();
    const QString first = key("BtnGoodsMenu01"), second = key("BtnGoodsMenu02");
    {
        const Rival rival(login.database, R"(select lock_owner('I24010200011');
                                              update pi_master set seq = seq + 1, sn = seq + 1 where store_idx = 'I24010200011')");
        insertBlank();
    }
    EXPECT_EQ(QStringList({key("BtnGoodsMenu01"), key("BtnGoodsMenu02"), key("BtnGoodsMenu03")}),
              QStringList({first, "공란", second}));
    EXPECT_EQ(find<TRkImgButton>(screen, "BtnGoodsMenu02")->Amt(), "");
    EXPECT_NE(find<TRkImgButton>(screen, "BtnGoodsMenu01")->Amt(), "");
    const QByteArray place = placeOfBlank();
    EXPECT_EQ(ask("select string_agg(key || ' ' || value, '|' order by key) from pi_master g, "
                  "jsonb_each_text(to_jsonb(g) - '{prod_cd, seq, reg_dt, upd_dt}'::text[])" +
                  ofStore + " and sn is null and value <> '0'"),
              "aowner N|bg_color_cd 00|d_time 00:00:00|dccode_use Y|inv_yn N|mk_price_sw N|point_add_sw "
              "N|prod_gb 00|prod_l1_cd 0017|"
              "prod_nm 공란|send_yn N|store_idx I24010200011|tax_sw 2|use_yn Y|virtual Y");
    EXPECT_EQ(misplaced("sn::integer + (sn::integer >= " + place + ")::integer"), "");

    // Another store has a blank key of the same code.
    tenant().exec("insert into pi_master select (jsonb_populate_record(g, '{\"store_idx\": \"I24010200012\", "
                  "\"seq\": 1}')).* from pi_master g" +
                  ofStore + " and seq = " + place);
    rememberOthers();
    click(screen, "BtnDeleteBlank");
    click(screen, "BtnGoodsMenu01"); // not blank, so it stays
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(misplaced("sn::integer - (sn::integer > " + place + ")::integer"), "");
    EXPECT_EQ(ask("select count(*) from pi_master" + ofStore + " and virtual = 'Y'"), "2");
    EXPECT_EQ(QStringList({key("BtnGoodsMenu01"), key("BtnGoodsMenu02")}), QStringList({first, second}));
}

TEST_F(Keys, TakeTheChosenColour)
{
    Screen& screen = openPage();
    click(screen, "BtnColorChange");
    inNextDialog([](QWidget& picker) {
        click(picker, "Color7");
        click(picker, "BtnSave");
    });
    click(screen, "BtnGoodsMenu01");
    EXPECT_EQ(
        ask("select bg_color_cd, upd_dt > '2015-01-02' from pi_master" + ofStore + " and send_yn = 'N'"),
        "07,t");
    EXPECT_EQ(find(screen, "BtnGoodsMenu01")->palette().color(QPalette::Button),
              controls::tableColour(7, screen.palette()));
    EXPECT_EQ(ask("select count(*) from pi_master where store_idx = 'I24010200011' and bg_color_cd = '07'"),
              "2"); // one had it before
}
