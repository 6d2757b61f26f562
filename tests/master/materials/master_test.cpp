#include "fixture.h"
#include "master/materials/material_dialogs.h"
#include "screen/reports/row_editor.h"
#include "support/chain.h"
#include "support/file_server.h"

#include <QComboBox>
#include <QLabel>
#include <QTest>

namespace {

class MaterialMaster : public Materials {
  protected:
    void SetUp() override { open(ShowFranchiseMaterialAddForm); }
    void load(const QString& name) { test::clickCell(*screen, first, lineOf(name), "JAJE_NAME"); }
    void type(const char* box, const QString& text) { test::type(*screen, box, text); }
    QString shown(const char* box) { return test::find<QLineEdit>(*screen, box)->text(); }
    QString save() { return command(Tool::Save); }
    QString entries(const char* name)
    {
        const auto* combo = test::find<QComboBox>(*screen, name);
        QStringList texts;
        for (int i = 0; i < combo->count(); ++i)
            texts += combo->itemText(i);
        return texts.join(' ');
    }
    QStringList suppliers()
    {
        return ask("select string_agg(purchase_name, ',' order by purchase_code) from ecm_purchasecompany "
                   "where franchise_idx = 'F11062000001'")
            .split(',');
    }
    const QString changed = "데이터 수정에 성공하였습니다.";
};

// Each text of 돼지 앞다리살 holds its own name, each price a figure of its own.
class MaterialRecords : public MaterialMaster {
  protected:
    void SetUp() override
    {
        test::asMaker("insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm) "
                      "select distinct 'FX', jaje_l1_cd, 'BX', '가' from ecm_jaje_pi_1");
        test::nameColumns(
            "ecm_jaje_master",
            "standard_type purchase_unit release_unit weight_unit jaje_eng_name jaje_origin jaje_area bigo",
            "jaje_code = '10001'");
        tenant().exec(R"(
        update ecm_jaje_master
        set buy_price1 = 31, buy_price2 = 32, store_price = 33, branch_price = 34, base_price = 35, profit_price = 36, release_price2 = 12,
            release_price3 = 13, release_price4 = 14, release_price5 = 15, release_price6 = 16, release_price7 = 17, release_price8 = 18,
            base_stock = 41, proper_stock = 42, profit_type = '1', tax_sw = '2', direct_delivery_yn = '1', store_move_yn = '0',
            store_account_yn = '1', distribute_account_yn = '0', sample_type = 'S', jaje_acronym = '002', course_code = '002', reg_dt = 'then', upd_dt = 'later'
        where jaje_code = '10001')");
        tenant().exec(
            "update elg_ecm_jaje_master set jaje_l2_cd = null, jaje_l3_cd = null, center_code = null, "
            "upd_user = null where jaje_name = '깐마늘'");
        neighbour_.emplace();
        MaterialMaster::SetUp();
    }

  private:
    std::optional<test::Neighbour> neighbour_;
};

// One chain gives its stores the materials of their groups. Beside 돼지 앞다리살 there are stopped links, and
// those of another franchise.
class MaterialLinks : public MaterialMaster {
  protected:
    void SetUp() override
    {
        test::giveFranchiseKey("F16121200003");
        tenant().exec("update ecm_purchasecompany set purchase_use_yn = 'N' where purchase_code = '006'");
        tenant().script(
            "update ecm_jaje_purchase set purchase_use_yn = 'N' where jaje_code = '10001';"
            "insert into ecm_jaje_purchase values ('F16121200003', '10002', '003', null, null, 'N'), "
            "('FX', '10001', '001', null, null, 'N'), ('FX', '10001', '002', null, null, 'N')");
        ofOthers_ = ask(others_);
        MaterialMaster::SetUp();
    }
    ~MaterialLinks() override { EXPECT_EQ(ask(others_), ofOthers_) << "of other materials"; }

    QString links() const
    {
        return stored(pork, R"(bigo,
        (select string_agg(sj_group_code, ',') from erp_storejaje_jaje where jaje_code = m.jaje_code),
        (select count(*) filter (where purchase_use_yn = 'Y') || '/' || count(distinct reg_dt) from ecm_jaje_purchase where jaje_code = m.jaje_code))");
    }
    void choose(const char* suppliers, const char* groups)
    {
        load(pork);
        editorOf(*screen).form().setValue("suppliers", suppliers);
        editorOf(*screen).form().setValue("groups", groups);
    }

  private:
    const char* const others_ = "select (select count(*) from ecm_jaje_purchase where jaje_code <> '10001' "
                                "and purchase_use_yn = 'Y') "
                                "+ (select count(*) from erp_storejaje_jaje where jaje_code <> '10001')";
    QString ofOthers_;
};

} // namespace

TEST_F(MaterialMaster, ANewOneIsAskedForWhatItNeeds)
{
    test::addNeighbour();
    EXPECT_EQ(screen->saveCaption(), "저장");
    EXPECT_EQ(save(), "대분류를 선택하세요.");
    test::choose(*screen, "CbL1cd", "육류");
    EXPECT_EQ(save(), "자재명을 입력하세요.");
    type("EditJajeName", pork);
    EXPECT_EQ(save(), "중복되는 자재명이 있습니다.");
    type("EditJajeName", "항정살");
    type("EditBoxQty", "2");
    EXPECT_EQ(save(), "박스수량을 확인해주십시오.(기본값:1)");
    type("EditBoxQty", "1");
    type("EditReleaseWeight", "0.5");
    EXPECT_EQ(save(), "출고중량을 확인해주십시오.");
    type("EditReleaseWeight", "2.5");
    type("EditNewCode", "M10001");
    EXPECT_EQ(save(), "중복되는 관리코드가 있습니다.");
    type("EditNewCode", "");
    messages.answers = {2};
    EXPECT_TRUE(save().startsWith("매입처 선택이 안되어 있습니다."));
    messages.answers = {1, 2};
    EXPECT_TRUE(save().contains("|출고단가가 없어"));
    type("EditReleasePrice2", "52000");
    EXPECT_TRUE(save().endsWith("|데이터 저장에 성공하였습니다."));
}

TEST_F(MaterialMaster, AClassOffersThoseBelowItThatAreInUse)
{
    test::addNeighbour();
    tenant().script("update ecm_jaje_pi_2 set use_yn = 'N' where jaje_l2_nm = '가공육' and franchise_idx = "
                    "'F11062000001'; "
                    "insert into ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd, jaje_l3_nm, use_yn) "
                    "select franchise_idx, jaje_l2_cd, '옛 소분류', 'N' from ecm_jaje_pi_3 where jaje_l3_nm "
                    "= '냉동육' and franchise_idx = 'F11062000001'");
    test::choose(*screen, "CbL1cd", "육류");
    EXPECT_EQ(entries("CbL2cd"), "중분류 돈육 우육");
    EXPECT_EQ(entries("CbSubCenter"), "선택 상온 냉장 냉동");
    test::choose(*screen, "CbL2cd", "우육");
    EXPECT_EQ(entries("CbL3cd"), "소분류 냉동육 냉장육우");
}

TEST_F(MaterialMaster, ANewOneIsOfferedToTheBrandsOfItsClass)
{
    const test::Neighbour neighbour;
    test::choose(*screen, "CbL1cd", "육류");
    type("EditJajeName", "항정살");
    type("EditReleaseWeight", "2.5");
    chooseAmong("BtnPurchase", "ListBox1", {suppliers()[1], suppliers()[0], suppliers()[1]});
    type("EditReleasePrice1", "52000");
    type("EditExpiryDay1", "12");
    test::choose(*screen, "CbExpiryDay1", "일");
    EXPECT_EQ(save(), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(
        stored("항정살", R"(box_qty, release_weight, tax_sw, jaje_use_yn, direct_delivery_yn, store_move_yn,
                                  store_account_yn, distribute_account_yn, profit_type, buy_price1, release_price2, base_stock)"),
        "1 2.5 0 0 0 0 0 0 0 0 0 0");
    EXPECT_EQ(
        stored("항정살", R"(jaje_expiryday1, jaje_expiryday2, coalesce(course_code, 'none'), sample_type,
        (select string_agg(purchase_code, ',' order by purchase_code) from ecm_jaje_purchase p
         where (p.franchise_idx, p.jaje_code) = (m.franchise_idx, m.jaje_code)))"),
        "121 00 none N 001,002");
    EXPECT_EQ(offered("강남점", "항정살"), "52000");
    EXPECT_EQ(offered("홍대점", "항정살"), "");
    EXPECT_EQ(shown("EditJajeName"), "");
    test::choose(*screen, "ComboPurchase", suppliers()[1]);
    EXPECT_TRUE(test::column(*screen, first, "JAJE_NAME").contains("항정살"));
}

TEST_F(MaterialMaster, AClassOutOfUseIsLeftToItsMaterials)
{
    test::addNeighbour();
    tenant().exec(
        "update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '육류' and franchise_idx = 'F11062000001'");
    load(pork);
    EXPECT_TRUE(entries("CbL1cd").contains("육류")) << "it keeps its class";
    command(Tool::New);
    EXPECT_FALSE(entries("CbL1cd").contains("육류"));
    tenant().exec(
        "update ecm_jaje_pi_1 set use_yn = 'Y' where jaje_l1_nm = '육류' and franchise_idx = 'F11062000001'");
    QTest::mouseDClick(editorOf(*screen).form().label("jaje_l1_cd"), Qt::LeftButton);
    EXPECT_EQ(said(), "대분류를 다시 갱신하시겠습니까?");
    EXPECT_TRUE(entries("CbL1cd").contains("육류"));
}

TEST_F(MaterialMaster, ANewOneBeginsWithTheChoicesOfTheLast)
{
    const auto chosen = [this] {
        QStringList texts;
        for (const char* combo : {"CbL1cd", "CbCenter", "CbSubCenter", "CbStoreMove", "CbTax"})
            texts += test::find<QComboBox>(*screen, combo)->currentText();
        return texts.join(' ');
    };
    test::choose(*screen, "CbL1cd", "음료");
    test::choose(*screen, "CbCenter", "김포물류센터");
    test::choose(*screen, "CbSubCenter", "냉장");
    test::choose(*screen, "CbStoreMove", "미사용");
    test::choose(*screen, "CbTax", "비과세");
    const QString kept = "음료 김포물류센터 냉장 미사용 부가세별도";
    for (const char* name : {"식혜", "수정과"}) {
        type("EditJajeName", name);
        EXPECT_TRUE(save().endsWith("데이터 저장에 성공하였습니다."));
        EXPECT_EQ(stored(name, "center_code, jaje_acronym, store_move_yn"), "002 005 1");
        EXPECT_EQ(chosen(), kept);
    }
    command(Tool::New);
    EXPECT_EQ(chosen(), kept);
    test::clickCell(*screen, first, 3, "JAJE_CODE");
    EXPECT_EQ(chosen(), kept);
}

TEST_F(MaterialMaster, TheSuccessorOfAStoppedOneIsOffered)
{
    load(pork);
    test::choose(*screen, "CbJajeUse", "미사용");
    EXPECT_TRUE(save().startsWith("이 자재를 사용하는 상품 레시피가 있습니다."));
    type("EditJajeName", "항정살");
    type("EditReleasePrice1", "52000");
    EXPECT_TRUE(save().endsWith("데이터 저장에 성공하였습니다."));
    EXPECT_EQ(offered("강남점", "항정살"), "52000");
}

TEST_F(MaterialMaster, ASupplierThatAMemberDroppedStaysDropped)
{
    become("GROUP");
    open(ShowFranchiseMaterialAddForm);
    const auto give = [this](const char* suppliers) {
        load(pork);
        editorOf(*screen).form().setValue("suppliers", suppliers);
        EXPECT_EQ(save(), changed);
        return ask(
            R"(select string_agg(purchase_code, ',' order by purchase_code) from ecm_jaje_purchase
                                 where franchise_idx = 'F24010200003' and jaje_code = '20001')");
    };
    EXPECT_EQ(give("102"), "102");
    test::asMaker("delete from ecm_jaje_purchase where franchise_idx = 'F24010200003'");
    EXPECT_EQ(give("101,102"), "101");
}

TEST_F(MaterialMaster, WhatAGroupAddsOrStopsHoldsForTheStoresOfItsMembers)
{
    become("GROUP");
    open(ShowFranchiseMaterialAddForm);
    test::choose(*screen, "CbL1cd", "육류");
    type("EditJajeName", "항정살");
    type("EditReleasePrice1", "52000");
    chooseAmong("BtnPurchase", "ListBox1", {"통합농산"});
    EXPECT_EQ(save(), "데이터 저장에 성공하였습니다.");
    load(pork);
    editorOf(*screen).form().setValue("jaje_use_yn", "1");
    EXPECT_TRUE(save().contains("목록에 없습니다")); // only those in use are listed
    become("STORE9");
    EXPECT_EQ(offered("대전둔산점", "항정살"), "52000");
    EXPECT_EQ(offered("대전둔산점", pork), "");
}

TEST_F(MaterialMaster, TheSlowerOfTwoWithOneNameIsTold)
{
    test::choose(*screen, "CbL1cd", "육류");
    type("EditJajeName", "항정살");
    const test::Rival rival(login.database, R"(select lock_owner('F11062000001');
        insert into ecm_jaje_master (franchise_idx, jaje_name) values ('F11062000001', '항정살'))");
    EXPECT_TRUE(save().endsWith("중복되는 자재명이 있습니다."));
    EXPECT_EQ(ask("select count(*) from ecm_jaje_master where jaje_name = '항정살'"), "1");
}

TEST_F(MaterialRecords, AreReadInTheListAndInTheEditor)
{
    EXPECT_EQ(
        test::captioned(*screen, first, lineOf(pork)),
        "순번 5|자재코드 10001|자재명 돼지 앞다리살|입고가 31|출고가 1 74,000|출고가 2 12|출고가 3 13|출고가 "
        "4 14|출고가 5 15|출고가 6 16|출고가 7 17|출고가 8 18|과세구분 부가세포함|마진 36|관리코드 "
        "M10001|구매단위 purchase_unit|출고단위 release_unit|규격 standard_type|출고센터 용인물류센터");
    load("누리된장");
    test::picture(*screen, "material-master");
    EXPECT_EQ(shown("EditImage"), "이미지 있음");
    load(pork);
    EXPECT_EQ(test::captioned(editorOf(*screen).form()),
              "분류 육류/9| 돈육/4| 냉장육/2|적용될브랜드 누리봄밥상/1|*자재명 돼지 앞다리살| 002|매입처 "
              "한아름축산/1|출고센터 용인물류센터/2|센터구분 냉장/4|배송코스 월수금배송/4|과세구분 "
              "부가세포함/3|사용여부 사용/2|규격 standard_type|구매단위 purchase_unit|출고단위 "
              "release_unit|박스수량 1|출고중량 10|원산지 jaje_origin|생산지 jaje_area|중량단위 "
              "weight_unit|유효기간1 7| 일/4|유효기간2 0| 일/4|구매단가01 31|구매단가02 32|매장단가 "
              "33|지사단가 34|기초단가 35|출고단가1 74,000|출고단가2 12|출고단가3 13|출고단가4 14|출고단가5 "
              "15|출고단가6 16|출고단가7 17|출고단가8 18|마진구분 금액/3|마진금액 36|직송사용여부 "
              "미사용/2|점간이동 사용/2|로얄티여부 미사용/2|물류정산여부 사용/2|기초재고 41|적정재고 "
              "42|바코드번호 8800888801018|관리코드 M10001|영문명칭 jaje_eng_name|비고 bigo|등록일자 "
              "then|수정일자 later");
    EXPECT_EQ(screen->saveCaption(), "수정");
    EXPECT_EQ(shown("EditExpiryDay1"), "7");
}

TEST_F(MaterialRecords, AChangeLeavesTheRestAlone)
{
    const char* stock = "select sum(chulgo_qty) || ' ' || (select sum(jaje_qty) from erp_store_balju_list) "
                        "from erp_store_balju_day_sum";
    const QString before = ask(stock);
    load(pork);
    tenant().exec("update ecm_jaje_master set release_price1 = 75000 where jaje_code = '10001' and "
                  "franchise_idx = 'F11062000001'");
    type("EditBigo", "새 비고");
    type("EditReleaseWeight", "5");
    type("EditBuyPrice1", "31.25");
    type("EditBuyPrice2", "32.75");
    test::choose(*screen, "CbExpiryDay1", "월");
    EXPECT_TRUE(save().endsWith(changed));
    EXPECT_EQ(stored(pork, "release_price1, release_weight, bigo, jaje_expiryday1, buy_price1, buy_price2"),
              "75000 5 새 비고 72 31.25 32.75");
    EXPECT_EQ(ask(stock), before);
    offered("강남점", pork);
    EXPECT_EQ(ask(R"(update erp_jaje_master_temp set unit_qty = 1 where jaje_code = '10001'
                                returning trim_scale(jaje_qty))"),
              "5");
}

TEST_F(MaterialRecords, EachChangeIsInTheHistory)
{
    tenant().exec(
        "insert into elg_ecm_jaje_master (create_date, franchise_idx, jaje_code) select sysdate() + days * "
        "interval '1 day', "
        "'F11062000001', '10001' from unnest('{-9,1}'::integer[]) days"); // beside the week that is shown
    load(pork);
    type("EditBigo", "새 비고");
    EXPECT_EQ(save(), changed);
    test::inNextDialog([](QWidget& history) {
        EXPECT_EQ(test::faultsOf(*history.findChild<ReportScreen*>()), "");
        EXPECT_EQ(test::gridOf(history).lineCount(), 1);
        EXPECT_TRUE(
            test::gridOf(history).parentWidget()->property("title").toString().contains("저장하기 직전"))
            << "else who corrects a price seems to have typed the wrong one";
        EXPECT_EQ(test::captioned(history, first, 0).section('|', 1, -3),
                  "등록자 김하늘|자재코드 10001|대분류 육류|중분류 돈육|소분류 냉장육|자재명 돼지 "
                  "앞다리살|출고센터 용인물류센터|배송코스 월수금배송|규격 standard_type|과세구분 "
                  "부가세포함|구매단위 purchase_unit|박스수량 1|출고단위 release_unit|출고중량 10|중량단위 "
                  "weight_unit|구매단가1 31|구매단가2 32|매장단가 33|지사단가 34|출고단가1 74,000|출고단가2 "
                  "12|출고단가3 13|출고단가4 14|출고단가5 15|출고단가6 16|출고단가7 17|출고단가8 18|사용여부 "
                  "사용|영문명칭 jaje_eng_name|약칭 002|원산지 jaje_origin|생산지 jaje_area|유효기간1 "
                  "7일|유효기간2 0일|비고 bigo|기초단가 35|기초재고 41|적정재고 42|직송사용여부 "
                  "미사용|마진구분 금액|마진금액 36|바코드번호 8800888801018|점간이동 사용|샘플여부 "
                  "샘플|관리코드 M10001|로얄티여부 미사용|물류정산여부 사용|등록일 then");
        test::click(history, "OptionAll");
        test::click(history, "BtnOpen");
        EXPECT_TRUE(test::column(history, first, "JAJE_NAME").contains("깐마늘"));
    });
    EXPECT_EQ(press("BtnJajeHistoryView"), "");
}

TEST_F(MaterialMaster, OneInARecipeIsStoppedOrMeasuredAnewAfterAQuestion)
{
    tenant().exec("insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, jaje_code, use_yn) "
                  "select 'R1', store_idx, min(prod_cd), '20001', 'Y' from pi_master where store_idx = "
                  "'B24010200003' group by store_idx");
    for (const char* user : {"HEAD", "GROUP"}) { // the master of whoever cooks with it
        become(user);
        open(ShowFranchiseMaterialAddForm);
        const QString before = stored(pork, "jaje_use_yn, weight_unit");
        for (const auto& [field, value] : {std::pair("jaje_use_yn", "1"), {"weight_unit", "g"}}) {
            load(pork);
            editorOf(*screen).form().setValue(field, value);
            messages.answers = {2};
            EXPECT_TRUE(save().startsWith("이 자재를 사용하는 상품 레시피가 있습니다.")) << user << field;
            editorOf(*screen).form().countAsRead();
        }
        EXPECT_EQ(stored(pork, "jaje_use_yn, weight_unit"), before);
    }
}

TEST_F(MaterialMaster, OneOnOrderIsPackedAnewAfterAQuestion)
{
    tenant().exec("update erp_purchase_order set ipgo_pre_date = current_date - 40"); // long forgotten
    for (const auto& [state, asked] : {std::pair("Y", "111"), {"C", "000"}}) {
        tenant().exec(
            "update erp_store_balju set jeonpyo_state = :state, chulgo_date = current_date "
            "where balju_idx in (select balju_idx from erp_store_balju_list where jaje_code = '10028')",
            {{"state", state}});
        QString questions;
        for (const auto& [field, value] :
             {std::pair("weight_unit", "팩"), {"release_unit", "팩"}, {"release_weight", "100"}}) {
            load("로고 냅킨");
            editorOf(*screen).form().setValue(field, value);
            messages.answers = {2};
            questions += QString::number(save().startsWith("진행 중인 발주가 있는 자재입니다."));
            editorOf(*screen).form().countAsRead();
        }
        EXPECT_EQ(questions, asked) << state;
    }
}

TEST_F(MaterialMaster, AnEmptiedPriceIsZero)
{
    load(pork);
    type("EditReleasePrice1", "");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(offered("강남점", pork), "0");
}

TEST_F(MaterialMaster, AShelfLifeNeedsItsUnit)
{
    tenant().exec("update ecm_jaje_master set jaje_expiryday2 = null where jaje_code = '10001'");
    load(pork);
    type("EditExpiryDay2", "3");
    EXPECT_EQ(save(), "유효기간2의 단위를 선택하세요.");
}

TEST_F(MaterialMaster, APictureStaysUntilItIsDeleted)
{
    const QString path = folder.filePath("pork.jpg");
    QImage picture(40, 30, QImage::Format_RGB32);
    picture.fill(Qt::red);
    ASSERT_TRUE(picture.save(path));
    test::writeFile(path, test::readFile(path).leftJustified(1'000'000));
    load(pork);
    editorOf(*screen).form().chooseFile("image", path);
    EXPECT_EQ(save(), changed);
    load(pork);
    type("EditBigo", "x");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(stored(pork, "length(image)").toLongLong(), QFileInfo(path).size());
    load(pork);
    press("BtnDelete");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(stored(pork, "length(image)"), "");
}

TEST_F(MaterialMaster, InAnotherLargeClassItIsNoLongerWithheld)
{
    const test::Neighbour neighbour;
    load("차돌박이");
    test::choose(*screen, "CbL2cd", "돈육");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(offered("분당점", "차돌박이"), "");
    load("차돌박이");
    tenant().exec("insert into ecm_jaje_store values ('F11062000001', 'I24010200003', '10001', 'Y')");
    test::choose(*screen, "CbL1cd", "수산물");
    messages.answers = {2};
    EXPECT_TRUE(save().startsWith("출고 취소된 매장이 있는 자재입니다."));
    EXPECT_EQ(offered("분당점", "차돌박이"), "");
    EXPECT_TRUE(save().endsWith(changed));
    EXPECT_NE(offered("분당점", "차돌박이"), "");
    EXPECT_EQ(offered("분당점", pork), "");
}

TEST_F(MaterialLinks, AreSavedWithTheMaterialOrNotAtAll)
{
    choose("002,003", "002");
    type("EditBigo", "x");
    test::asMaker("alter table ecm_jaje_purchase add constraint never check (false) not valid");
    const QString before = links();
    EXPECT_EQ(save(), "데이터 수정에 실패하였습니다.");
    EXPECT_EQ(links(), before);
    test::asMaker("alter table ecm_jaje_purchase drop constraint never");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(links(), "x 002 2/1");
}

TEST_F(MaterialLinks, ThoseThatAColleagueChangesMeanwhileStayAsTheyAre)
{
    choose("002,003", "002");
    EXPECT_EQ(save(), changed);
    choose("003,001", "001,002"); // 001 for 002

    // A colleague is faster.
    tenant().script(R"(delete from ecm_jaje_purchase where jaje_code = '10001' and purchase_code = '003';
                       insert into ecm_jaje_purchase values ('F16121200003', '10001', '004', null, null, 'Y');
                       delete from erp_storejaje_jaje where jaje_code = '10001')");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(links(), "001 2/1");
    EXPECT_EQ(ask("select string_agg(purchase_code, ' ' order by purchase_code) from ecm_jaje_purchase "
                  "where jaje_code = '10001'"),
              "001 001 002 004")
        << "two are another franchise's";
}

TEST_F(MaterialLinks, AStoppedSupplierStaysSo)
{
    choose("001,004", "001");
    EXPECT_EQ(save(), changed);
    tenant().exec("update ecm_jaje_purchase set purchase_use_yn = 'N' where jaje_code = '10001' and "
                  "purchase_code = '001'");
    load(pork);
    editorOf(*screen).form().setValue("groups", "002");
    EXPECT_EQ(save(), changed);
    EXPECT_EQ(links(), "002 1/1");
}

TEST_F(MaterialLinks, OnlySuppliersInUseAreOffered)
{
    EXPECT_TRUE(entries("ComboPurchase").endsWith("새참음료")); // the last in use
}

TEST_F(MaterialMaster, BarcodesFollowTheHighestNumber)
{
    const std::pair<const char*, const char*> cases[]{
        {"null", "1000000000000"},
        {"case jaje_code when '10001' then '100' else '99' end", "0000000000101"},
        {"case jaje_code when '10001' then '12A' else '880' end", "0000000000881"}};
    for (const auto& [stored, next] : cases) {
        tenant().exec("update ecm_jaje_master set barcode_no = case franchise_idx when 'F11062000001' then " +
                      QByteArray(stored) + " else '7000' end");
        press("BtnBarcode");
        EXPECT_EQ(shown("EditBarCodeNo"), next);
    }
    tenant().exec("update ecm_jaje_master set barcode_no = 'A1' where jaje_code = '10002'");
    EXPECT_EQ(press("BtnBarcode"), "기존 바코드에 문자가 포함되어 있어 자동생성이 불가능 합니다.");
}

TEST_F(MaterialMaster, RepeatedManagementCodesAreListed)
{
    tenant().exec(
        "update ecm_jaje_master set new_code = case jaje_code when '10001' then 'AB' else 'Ab' end "
        "where jaje_code in ('10001', '10002', '10003', '20001')"); // one of them another franchise's
    tenant().exec("update ecm_jaje_master set jaje_l1_cd = 'gone' where jaje_code = '10003'");
    type("EditNewCode", "X");
    EXPECT_EQ(press("BtnCodeChk"), "사용 가능한 관리코드 입니다.");
    type("EditNewCode", "aB");
    QStringList listed;
    test::inNextDialog([&](QWidget& dialog) { listed = test::column(dialog, first, "JAJE_CODE"); });
    press("BtnCodeChk");
    EXPECT_EQ(listed, (QStringList{"10002", "10001"}));
}

TEST_F(MaterialMaster, MembersLeaveTheGroupsMaterialsAlone)
{
    become("MEMBER1");
    open(ShowFranchiseMaterialAddForm);
    EXPECT_FALSE(screen->tools().testFlag(Tool::New));
    load(pork);
    const QString refused = "통합 코드는 수정할 수 없습니다.";
    EXPECT_EQ(save(), refused);
    {
        TfmJajeMasterExcelIn dialog(screen);
        dialog.read(workbook({{"JAJE_CODE", "BIGO"}, {"20001", "x"}}));
        EXPECT_EQ(press("BtnUpdate", &dialog), refused);
        dialog.read(workbook({{"JAJE_CODE", "BIGO"}, {"10001", "x"}}));
        EXPECT_EQ(press("BtnUpdate", &dialog), "") << "its own";
    }

    open(ShowFranchiseGoodsGroupForm);
    EXPECT_FALSE(test::find(*screen, "BtnLargeGroupInsert")->isEnabled());
    test::clickCell(*screen, first, 0, "jaje_l1_nm");
    EXPECT_EQ(press("BtnLargeGroupSave"), refused);
}

TEST_F(MaterialMaster, OneChainTypesNoPricesAndAddsNoMaterials)
{
    close();
    test::giveFranchiseKey("F17061500001");
    open(ShowFranchiseMaterialAddForm);
    load(pork);
    EXPECT_TRUE(test::find<QLineEdit>(*screen, "EditReleasePrice1")->isReadOnly());
    type("EditBigo", "x");
    EXPECT_EQ(save(), changed);
    type("EditJajeName", "항정살");
    EXPECT_EQ(save(), "권한이 없습니다.");
}

TEST_F(MaterialMaster, OneChainStartsMaterialsWithoutRoyalty)
{
    close();
    test::giveFranchiseKey("F16121200003");
    open(ShowFranchiseMaterialAddForm);
    EXPECT_EQ(test::find<QComboBox>(*screen, "CbStoreAccountUse")->currentText(), "미사용");
}

TEST_F(MaterialMaster, SomeChainsListThemWithNamesAndColumnsOfTheirOwn)
{
    close();
    test::giveFranchiseKey("F17061500001");
    open(ShowFranchiseMaterialAddForm);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)).section('|', 4, 11),
              "촐고(가맹) 74,000|촐고(직영) 76,200|출고가 3 74,000|출고가 4 74,000|출고가 5 "
              "74,000|촐고(증정) 74,000|촐고(가맹할인) 74,000|촐고(직영할인) 74,000");
    close();
    test::giveFranchiseKey("F18051400004");
    open(ShowFranchiseMaterialAddForm);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)).section('|', -3),
              "대분류 육류|매입처 한아름축산|출고센터 용인물류센터");
}

TEST_F(MaterialMaster, ASheetChangesAllOrNothing)
{
    const test::Neighbour neighbour;
    TfmJajeMasterExcelIn dialog(screen);
    EXPECT_FALSE(test::find(dialog, "BtnUpdate")->isEnabled());
    const auto update = [&](const QString& path) {
        dialog.read(path);
        return press("BtnUpdate", &dialog);
    };
    test::writeFile(folder.filePath("damaged.xls"), "no workbook");
    EXPECT_EQ(update(folder.filePath("damaged.xls")), "엑셀 파일이 아닙니다.");
    dialog.read(workbook({{"JAJE_CODE", "BIGO"}, {"10001", "x"}}));
    dialog.read(folder.filePath("damaged.xls"));
    EXPECT_FALSE(test::find(dialog, "BtnUpdate")->isEnabled());
    said();
    const QString otherFormat = "형식 또는 데이터가 다릅니다.";
    const std::pair<QList<QStringList>, QString> refused[]{
        {{{"BIGO", "JAJE_CODE"}, {"x", "10001"}}, otherFormat},
        {{{"JAJE_CODE", "BIGO", "FRANCHISE_IDX"}, {"10001", "x", "F1"}}, otherFormat},
        {{{"JAJE_CODE", "BIGO", "bigo"}, {"10001", "x", "y"}}, otherFormat},
        {{{"JAJE_CODE", "BIGO", "JAJE_NAME"}, {"10001", "x", ""}}, otherFormat + "\n10001 JAJE_NAME: ''"},
        {{{"JAJE_CODE", "BIGO", "JAJE_L1_CD"}, {"10001", "x", ""}}, otherFormat + "\n10001 JAJE_L1_CD: ''"},
        {{{"JAJE_CODE", "BIGO", "JAJE_NAME"}, {"10001", "x", "무"}}, "중복되는 자재명이 있습니다."},
        {{{"JAJE_CODE", "BIGO", "RELEASE_PRICE1"}, {"10001", "x", "1"}, {"10002", "x", "1o0"}},
         otherFormat + "\n10002 RELEASE_PRICE1: '1o0'"},
    };
    for (const auto& [lines, message] : refused) {
        EXPECT_EQ(update(workbook(lines)), message);
        EXPECT_EQ(stored(pork, "release_price1, bigo"), "74000");
    }
    const QString sheet = workbook({{"jaje_code ", "RELEASE_PRICE1", "JAJE_AREA", "CENTER_CODE",
                                     "COURSE_CODE", "JAJE_ACRONYM", "JAJE_NAME"},
                                    {"99", "1", "", "", "", "", "x"},
                                    {"", "", "", "", "", "", ""},
                                    {"10001", "1", "강원", "1", "1", "1", pork},
                                    {"10001 ", "76,000", "", "2", "3", "5", pork}});
    EXPECT_EQ(update(sheet), "");
    EXPECT_EQ(
        stored(pork, "release_price1, jaje_area, center_code, course_code, jaje_acronym, length(upd_dt)"),
        "76000 002 003 005 10");
}
