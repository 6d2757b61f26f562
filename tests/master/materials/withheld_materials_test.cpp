/*
 * Checks which materials are withheld from a store, on a screen with a grid of stores and one of
 * materials. SetUp removes the marks of all stores and puts the cursor on 강남점, whose materials
 * then fill the second grid. The tests click and search there and compare the grid with
 * withheld(), which reads the database itself, so a change that is merely painted doesn't pass.
 */
#include "common/dm.h"
#include "master/materials/screens.h"
#include "screen/screen.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>

namespace {

class WithheldMaterials : public test::OneReport {
  protected:
    void SetUp() override
    {
        tenant().exec("delete from ecm_jaje_store");
        open(ShowMaterialMngForStoreForm);
        test::clickCell(*screen, stores, 1, "STORE_NM");
    }
    // The materials that the database withholds from the store of that name.
    QStringList withheld(const QString& store = "강남점")
    {
        QStringList names;
        for (const db::Row& row : tenant().query(R"(
                select jaje_name from ecm_jaje_store w join directory.ecm_store_info using (store_idx)
                join ecm_jaje_master m on m.franchise_idx = w.franchise_idx and m.jaje_code = w.jaje_code
                where store_nm = :store and chulgo_type = 'Y' order by jaje_name)",
                                                 {{"store", store}}))
            names += row.text("jaje_name");
        return names;
    }
    QStringList names() { return test::column(*screen, materials, "JAJE_NAME"); }
    // Reads 출고 for a material that is delivered and nothing for one that is withheld, the reverse
    // of withheld().
    QString mark(int line) { return test::cell(*screen, materials, line, "CHULGO_TYPE_TEXT"); }

    const char *stores = "DBAdvGrid1", *materials = "DBAdvGrid2";
};

} // namespace

TEST_F(WithheldMaterials, ADoubleClickTurnsOne)
{
    const QString name = names()[3];
    test::doubleClick(*screen, materials, 3);
    EXPECT_EQ(withheld(), QStringList(name));
    EXPECT_EQ(mark(3), "");
    EXPECT_EQ(test::gridOf(*screen, materials).currentLine(), 3);
    test::doubleClick(*screen, materials, 3);
    EXPECT_EQ(withheld(), QStringList());
    EXPECT_EQ(mark(3), "출고");

    // Somebody else withholds it meanwhile: it ends as this user wants it, not the other way round.
    tenant().exec(R"(insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code, chulgo_type)
                     select b.franchise_idx, s.store_idx, m.jaje_code, 'Y'
                     from directory.ecm_store_info s join directory.ecm_brand b using (brand_idx)
                     join ecm_jaje_master m using (franchise_idx) where store_nm = '강남점' and jaje_name = :name)",
                  {{"name", name}});
    // The grid still shows 출고, so this double click means withhold. The row is there already, and
    // saving must neither fail on it nor turn it back.
    test::doubleClick(*screen, materials, 3);
    EXPECT_EQ(withheld(), QStringList(name));
}

TEST_F(WithheldMaterials, AllMeansTheRowsListed)
{
    const int all = int(names().size());
    test::doubleClick(*screen, materials, int(names().indexOf("무"))); // outside of what follows
    test::choose(*screen, "OptionJajePI1", "육류");
    test::type(*screen, "OptionJajeNM", "없는 자재\n");
    EXPECT_EQ(names(), QStringList());
    test::click(*screen, "BtnAllCancel"); // nothing listed: no question
    test::find<QLineEdit>(*screen, "OptionJajeNM")->clear();
    test::choose(*screen, "OptionJajePI2", "돈육");
    test::click(*screen, "BtnGoodsSearch");
    const QStringList pork{"돼지 목살", "돼지 앞다리살"};
    EXPECT_EQ(names(), pork);
    EXPECT_EQ(messages.texts, QStringList());

    // The first click is answered with 2 and changes nothing, the second with 1 and goes through.
    messages.answers = {2, 1};
    test::click(*screen, "BtnAllCancel");
    EXPECT_EQ(withheld(), QStringList("무"));
    test::click(*screen, "BtnAllCancel");
    // The query sorts by name, which puts both kinds of pork before 무.
    EXPECT_EQ(withheld(), pork + QStringList("무"));
    EXPECT_EQ(withheld("강남역점"), QStringList());
    test::click(*screen, "BtnAllSelect");
    // 무 isn't listed under the filter, so releasing all leaves it withheld.
    EXPECT_EQ(withheld(), QStringList("무"));
    EXPECT_EQ(messages.texts.size(), 3);

    test::choose(*screen, "OptionJajePI1", "선택");
    // Without a first group the second box has just one entry left, so 돈육 can't go on filtering
    // unseen.
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionJajePI2")->count(), 1);
    test::click(*screen, "BtnGoodsSearch");
    EXPECT_EQ(names().size(), all);
}

TEST_F(WithheldMaterials, TheListBelongsToTheStoreUnderTheCursor)
{
    // Moving the cursor without a click empties the materials, so those of the former store can't
    // be changed for this one. A search then fills the list for the new store.
    test::gridOf(*screen, stores).goTo(0);
    EXPECT_EQ(names(), QStringList());
    test::type(*screen, "OptionJajeNM", "돼지\n");
    EXPECT_EQ(names().size(), 2);

    test::type(*screen, "OptionStore", "분당\n");
    EXPECT_EQ(test::column(*screen, stores, "STORE_NM"), QStringList("분당점"));
    EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionStore")->text(), "");
    // Another brand brings other stores, so the materials and the text searched for go as well.
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(names(), QStringList());
    EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionJajeNM")->text(), "");
    EXPECT_EQ(test::column(*screen, stores, "STORE_NM"), (QStringList{"신촌점", "홍대점"}));

    test::choose(*screen, "OptionBrand", "누리봄밥상");
    // A material with jaje_use_yn 1 drops out of the usual list and is found under 중지 only.
    tenant().exec("update ecm_jaje_master set jaje_use_yn = '1' where jaje_name = '무'");
    test::clickCell(*screen, stores, 1, "STORE_NM");
    EXPECT_FALSE(names().contains("무"));
    test::choose(*screen, "OptionJajeUseYn", "중지");
    test::click(*screen, "BtnGoodsSearch");
    EXPECT_EQ(names(), (QStringList{"무", "위생장갑"}));
    EXPECT_EQ(test::cell(*screen, materials, 0, "JAJE_USE_YN"), "중지");
    EXPECT_EQ(messages.texts, QStringList());
}
