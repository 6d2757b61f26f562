#include "order_road.h"

// Of 강남점 and the monthly royalty. Others are of long ago, of another store, material or franchise.
class Royalties : public OrderRoad {
  protected:
    Royalties()
    {
        tenant().script(R"(
            delete from erp_store_balju_royalty;
            update ecm_jaje_master set store_account_yn = '0' where jaje_name = '월 로열티';
            insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date)
            select '0', franchise_idx, 'I24010200001', jaje_code, '2020-01' from ecm_jaje_master where jaje_name = '월 로열티';
            insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date)
            select store || jaje_code, franchise_idx, store, jaje_code, to_char(sysdate(), 'YYYY-MM')
            from (values ('I24010200002', '월 로열티'), ('I24010200001', '누리된장')) o (store, name)
            join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001';
            insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date)
            select 'X', 'FX', 'I24010200001', jaje_code, '2020-01' from ecm_jaje_master where jaje_name = '0 무')");
        open(ShowBaljuStoreRoyaltyForm);
        test::type(*screen, "OptionStore", "강남점\n");
        show();
    }
    void show()
    {
        screen->search();
        screen->grid().goTo(1);
    }
    // That of this month, which the order has billed.
    void enter(const char* order = nullptr)
    {
        add();
        tenant().exec("update erp_store_balju_royalty set balju_idx = :order where r_idx = 'R'",
                      {{"order", order}});
        show();
    }
    static void add()
    {
        tenant().exec(R"(
            insert into erp_store_balju_royalty
                (r_idx, franchise_idx, store_idx, jaje_code, pay_date, pay_money, note_text, apply_date, reg_date, upd_date, reg_user, upd_user)
            select 'R', franchise_idx, 'I24010200001', jaje_code, to_char(sysdate(), 'YYYY-MM'), 300000, '3월분',
                   '2020-03-02 11:00', '2020-03-01 09:00', '2020-03-02 11:00',
                   (select us_idx from directory.erp_user where us_code = 'HEAD'),
                   (select us_idx from directory.erp_user where us_code = 'STORE1')
            from ecm_jaje_master where jaje_name = '월 로열티')");
    }
    // Changes it in its dialog; returns what is said.
    QString edit(const std::function<void(QWidget&)>& act)
    {
        test::inNextDialog([&](QWidget& dialog) {
            act(dialog);
            test::click(dialog, "BtnOK");
        });
        command(Tool::Save);
        return said();
    }
    // Takes it off its order.
    QString free()
    {
        return edit([](QWidget& dialog) { test::click(dialog, "BtnBaljuDelete"); });
    }
    QString state() const { return test::cell(*screen, "GridRoyalty", 0, "shown_state"); }
    static QString stored() { return ask("select count(*) from erp_store_balju_royalty"); }
};

TEST_F(Royalties, AreOfMaterialsThatAreBilledMonthlyOrOnceWere)
{
    EXPECT_EQ(test::column(*screen, "GridJaje", "jaje_name"), QStringList({"누리된장", "월 로열티"}));
}

TEST_F(Royalties, AreRegisteredForAStoreAndMonth)
{
    EXPECT_EQ(test::column(*screen, "GridRoyalty", "shown_state"), QStringList(""));
    edit([](QWidget& dialog) {
        test::type(dialog, "EditPayMoney", "300000");
        test::type(dialog, "EditNoteText", "3월분");
    });
    EXPECT_EQ(line(*screen, "GridRoyalty").section('|', 2, 6) + ' ' + sums(*screen, "GridRoyalty"),
              "미적용|300,000|||3월분 300,000");
}

TEST_F(Royalties, AreRegisteredOnceAMonth)
{
    EXPECT_EQ(edit([](QWidget&) { add(); }), "이미 등록되어 있습니다.") << "by a colleague";
}

TEST_F(Royalties, AreNarrowedByTheirState)
{
    enter();
    for (const int listed : {0, 1}) {
        test::find<QCheckBox>(*screen, "OptionRegState_READY")->click();
        show();
        EXPECT_EQ(screen->grid(1).lineCount(), listed);
    }
}

TEST_F(Royalties, TellWhichOrderBilledThem)
{
    enter("T3");
    EXPECT_EQ(
        test::captioned(*screen, "GridRoyalty", 0).remove(ask("select to_char(sysdate(), 'YYYY-MM')")),
        "매장명 강남점|적용월 |전표상태 수주확정|금액 300,000|발주전표 T3|적용일 2020-03-02 11:00:00|설명 "
        "3월분|등록일 2020-03-01 09:00:00|등록자 김하늘|수정일 2020-03-02 11:00:00|수정자 장서빈");
    test::picture(*screen, "royalties");
}

TEST_F(Royalties, AreNotChangedBehindTheOrderThatBilledThem)
{
    enter("T3");
    messages.answers = {2};
    const auto raise = [](QWidget& dialog) { test::type(dialog, "EditPayMoney", "330000"); };
    EXPECT_EQ(edit(raise), "전표(T3)에 청구된 금액은 변경되지 않습니다.\n저장하시겠습니까?");
    EXPECT_EQ(sums(*screen, "GridRoyalty"), "300,000");
}

TEST_F(Royalties, AreTakenOffTheirOrderWhenToldSo)
{
    enter("T3");
    messages.answers = {2};
    EXPECT_TRUE(free().startsWith("발주전표가 있습니다."));
    EXPECT_EQ(state(), "수주확정");
    free();
    EXPECT_EQ(state(), "미적용");
    EXPECT_EQ(test::cell(*screen, "GridRoyalty", 0, "changer"), "김하늘");
    EXPECT_EQ(test::cell(*screen, "GridRoyalty", 0, "reg_date"), "2020-03-01 09:00:00");
}

TEST_F(Royalties, OfAnOrderThatIsGoneAreInError)
{
    enter("gone");
    EXPECT_EQ(state(), "오류");
    messages.answers = {2};
    EXPECT_TRUE(free().startsWith("발주중이거나"));
}

TEST_F(Royalties, AreDeletedUnlessAnOrderHasBilledThem)
{
    enter("T3");
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제하시겠습니까?|삭제할 수 없는 상태입니다.");
    tenant().exec("update erp_store_balju_royalty set balju_idx = null");
    show();
    tenant().exec("update erp_store_balju_royalty set balju_idx = 'T2'");
    command(Tool::Delete);
    EXPECT_EQ(stored(), "5") << "an order has billed it meanwhile";
    tenant().exec("update erp_store_balju_royalty set balju_idx = null");
    show();
    messages.answers = {2};
    command(Tool::Delete);
    EXPECT_EQ(state(), "미적용");
    command(Tool::Delete);
    EXPECT_EQ(state(), "");
    EXPECT_EQ(stored(), "4") << "the others stay";
}

TEST_F(Royalties, AreNotForStores)
{
    become("STORE1");
    ShowBaljuStoreRoyaltyForm();
    EXPECT_EQ(said(), "권한이 없습니다.");
}
