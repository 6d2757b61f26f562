#include "order_road.h"

#include "common/options.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"

#include <QCheckBox>

using ordering::orders::Entry, ordering::orders::EntryKind;

class VoucherRules : public OrderRoad {
  protected:
    void become(const QString& id, const QString& franchise)
    {
        OrderRoad::become("HEAD");
        if (GetFranchiseIdx() != franchise) test::giveFranchiseKey(franchise);
        OrderRoad::become(id);
    }
    // The materials that can be added to it.
    static QStringList offeredFor(const Entry& entry)
    {
        QStringList offered;
        test::whenDialogOpens([&](QWidget& dialog) {
            test::whenDialogOpens([&](QWidget& picker) {
                offered = test::column(picker, "DBAdvGrid1", "jaje_name");
                test::click(picker, "BtnClose");
            });
            test::click(dialog, "BtnInsert");
            test::click(dialog, "BtnCancel");
        });
        ShowStoreBaljuRegisterDialog(nullptr, entry);
        return offered;
    }
};

// Orders are named after their centre, kind and state: K1AY.
TEST_F(VoucherRules, EachLoginConfirmsAndTakesBackItsKindsUntilAPartnerIsTold)
{
    test::asMaker(R"(
        insert into erp_store_balju
        select m.* from erp_store_balju o, unnest('{A,B,C,E,G,H,I,N,null}'::text[]) kind, generate_series(1, 2) center,
             unnest('{N,Y,A,B,C}'::text[]) state, concat('K', center, coalesce(kind, '-'), state) key,
             jsonb_populate_record(o, jsonb_build_object('balju_idx', key, 'jeonpyo_code', key, 'jeonpyo_kind', kind,
                                                         'center_code', '00' || center)) m
        where o.balju_idx = 'T1' and (state in ('N', 'Y', 'A') or kind = 'A');
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
        values ('T', 'F17061500001', '1', 'PRAMO_SYNC_CENTER', '001'))");
    constexpr auto all = "1A 1B 1C 1E 1G 1H 1I 2A 2B 2C 2E 2G 2H 2I"; // N are those of stores
    const struct {
        const char *franchise, *login, *button;
        QString moved;
    } cases[] = {
        {"F11062000001", "STORE1", "BtnCommand2", "NY 1A 1B 2A 2B"},
        {"F11062000001", "STORE1", "BtnCommand3", "YN 1A 1B 2A 2B"},
        {"F11062000001", "HEAD", "BtnCommand2", QString("YA ") + all},
        {"F11062000001", "HEAD", "BtnCommand3", "AY 1A 1B 1C 2A 2B 2C"},
        {"F11062000001", "CENTER1", "BtnCommand3", "AY 1A 1B 1C"},
        {"F17061500001", "STORE1", "BtnCommand2", "NY 1A 1G 2A 2G"},
        {"F17061500001", "STORE1", "BtnCommand3", "YN 1A 1G 2A 2G"},
        {"F17061500001", "HEAD", "BtnCommand2", QString("YA ") + all},
        {"F17061500001", "HEAD", "BtnCommand3", "AY 2A 2G 2H 2I"}, // the partner's centre has been told
        {"F16121200003", "STORE1", "BtnCommand2", "NY 1- 1A 1B 1C 1E 1G 1H 1I 1N 2- 2A 2B 2C 2E 2G 2H 2I 2N"},
        {"F16121200003", "HEAD", "BtnCommand3", QString("AY ") + all},
    };
    for (const auto& [franchise, id, button, moved] : cases) {
        become(id, franchise);
        test::asMaker(
            "update erp_store_balju set jeonpyo_state = right(balju_idx, 1) where balju_idx like 'K%'");
        ReportScreen& screen = list();
        for (QCheckBox* kind : test::find(screen, "OptionJeonpyoKind")->findChildren<QCheckBox*>())
            kind->setChecked(false);
        screen.search();
        const bool hidesGifts = franchise == QString("F17061500001") && id == QString("STORE1");
        for (const char* gift : {"K1HN", "K1IY"})
            EXPECT_EQ(orders(screen).contains(gift), !hidesGifts) << franchise << id;
        for (int row = 0; row < screen.grid().lineCount(); ++row)
            screen.grid().model().tick(row,
                                       screen.grid().model().rows()[row].text("balju_idx").startsWith('K'));
        test::click(screen, button);
        EXPECT_EQ(ask(R"(
            select string_agg(move || ' ' || orders, ', ' order by move)
            from (select right(balju_idx, 1) || jeonpyo_state as move, string_agg(substr(balju_idx, 2, 2), ' ' order by balju_idx collate "C") as orders
                  from erp_store_balju where balju_idx like 'K%' and jeonpyo_state <> right(balju_idx, 1) group by 1) m)"),
                  moved)
            << franchise << ' ' << id << ' ' << button << qPrintable(said());
    }
}

TEST_F(VoucherRules, OrdersAreDeletedWhileTheyAreOpen)
{
    const struct {
        const char *franchise, *login, *left;
    } cases[] = {{"F11062000001", "STORE1", "KA KB KC KY"},
                 {"F11062000001", "HEAD", "KA KB KC"},
                 {"F18121900001", "STORE1", "KA KB KC KN"},
                 {"F18121900001", "HEAD", "KA KB KC KN"},
                 {"F21102600003", "HEAD", "KA KB KC KN KY"}}; // one user there deletes for all
    for (const auto& [franchise, id, left] : cases) {
        become(id, franchise);
        test::asMaker(R"(
            insert into erp_store_balju
            select m.* from erp_store_balju o, unnest('{N,Y,A,B,C}'::text[]) state,
                 jsonb_populate_record(o, jsonb_build_object('balju_idx', 'K' || state, 'jeonpyo_code', 'K' || state, 'jeonpyo_state', state)) m
            where o.balju_idx = 'T1' on conflict do nothing)");
        ReportScreen& screen = list();
        for (const char* order : {"KN", "KY", "KA", "KB", "KC"})
            if (screen.grid().goTo({{"balju_idx", order}})) screen.command(Tool::Delete);
        EXPECT_EQ(
            ask(R"(select string_agg(balju_idx, ' ' order by balju_idx collate "C") from erp_store_balju where balju_idx like 'K_')"),
            left)
            << franchise << ' ' << id << qPrintable(said());
    }
}

TEST_F(VoucherRules, OrdersOpenInTheFormThatIsChosenForTheLogin)
{
    const struct {
        const char *franchise, *login;
        int office, store;
        const char* form;
    } cases[] = {{"F11062000001", "HEAD", 0, 1, "TfmStoreBaljuRegister"},
                 {"F11062000001", "HEAD", 1, 0, "TfmStoreBaljuForm"},
                 {"F11062000001", "STORE1", 0, 1, "TfmStoreBaljuForm"},
                 {"F11062000001", "STORE1", 1, 0, "TfmStoreBaljuRegister"},
                 {"F18121900001", "HEAD", 1, 1, "TfmStoreBaljuRegister"},
                 {"F18121900001", "STORE1", 1, 1, "TfmStoreBaljuRegister"}};
    for (const auto& [franchise, id, office, store, form] : cases) {
        become("HEAD", franchise);
        BaljuFormTypeFranchiseOption.set(office);
        BaljuFormTypeStoreOption.set(store);
        OrderRoad::become(id);
        ReportScreen& screen = list();
        if (id == QString("HEAD")) test::type(screen, "OptionStore", "강남점");
        goTo(screen, "T1");
        QStringList opened;
        for (const Tool tool : {Tool::New, Tool::Save}) {
            const auto waiting = test::whenDialogOpens([&](QWidget& dialog) {
                opened += dialog.objectName();
                test::click(dialog, "BtnCancel");
            });
            screen.command(tool);
            delete waiting;
        }
        EXPECT_EQ(opened, QStringList(2, form)) << franchise << ' ' << id << qPrintable(said());
    }
}

// 콜라 캔 comes from the other centre.
TEST_F(VoucherRules, ACentreIsOfferedItsOwnMaterialsOrAll)
{
    const struct {
        const char* franchise;
        bool isByCenter, isNew, isOffered;
    } cases[] = {{"F11062000001", false, true, false},
                 {"F12022400001", false, true, true},
                 {"F12022400001", false, false, true},
                 {"F12022400001", true, true, false}};
    for (const auto& [franchise, isByCenter, isNew, isOffered] : cases) {
        become("HEAD", franchise);
        BaljuCenterOption.set(isByCenter);
        OrderRoad::become("CENTER1");
        const QStringList offered =
            offeredFor(isNew ? Entry{.isNew = true, .store = "I24010200001"} : Entry{.voucher = "T1"});
        EXPECT_TRUE(offered.contains("무")) << franchise << isNew;
        EXPECT_EQ(offered.contains("콜라 캔"), isOffered) << franchise << isByCenter << isNew;
    }
}

TEST_F(VoucherRules, CentresOfSomeChainsSeeNoPricesInThePicker)
{
    for (const auto& [franchise, isHidden] : {std::pair("F11062000001", true), {"F12022400001", false}}) {
        become("CENTER1", franchise);
        test::whenDialogOpens([&](QWidget& dialog) {
            test::whenDialogOpens([&](QWidget& picker) {
                test::typeCell(picker, "DBAdvGrid1", 0, "unit_qty", "1");
                for (const char* field : {"grelease_price", "gmoney_sum", "gtotal_sum"})
                    EXPECT_EQ(test::cell(picker, "DBAdvGrid1", 0, field) == "0", isHidden)
                        << franchise << field;
                test::click(picker, "BtnClose");
            });
            test::click(dialog, "BtnInsert");
            test::click(dialog, "BtnCancel");
        });
        ShowStoreBaljuRegisterDialog(nullptr, {.isNew = true, .store = "I24010200001"});
    }
}

TEST_F(VoucherRules, ACentreOpensNoOrderOfAnother)
{
    become("CENTER1", "F11062000001");
    EXPECT_EQ(ShowStoreBaljuRegisterDialog(nullptr, {.voucher = "T4"}), "");
    EXPECT_TRUE(messages.last().startsWith("상태가 변경되어"));
}

TEST_F(VoucherRules, StoresOfOneChainReturnWhatIsNoLongerSupplied)
{
    for (const auto& [franchise, isReturned] : {std::pair("F11062000001", false), {"F18051400004", true}}) {
        become("STORE1", franchise);
        EXPECT_FALSE(offeredFor({.isNew = true}).contains("위생장갑")) << franchise;
        const QStringList offered = offeredFor({.kind = EntryKind::Return, .isNew = true});
        EXPECT_TRUE(offered.contains("무")) << franchise;
        EXPECT_EQ(offered.contains("위생장갑"), isReturned) << franchise;
    }
}
