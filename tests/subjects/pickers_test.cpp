/*
 * Plays the user in the pickers for partners, stores, store groups, brands, goods, discounts,
 * colours, employees and materials, and in the small boxes for units, prices and quantities. The
 * tests log in, change rows so that a wrong filter or join would show, register a handler for the
 * next dialog and then call the function under test. The handler works while that call is open;
 * afterwards the returned value and the parameters written are compared. Pickers with ticks keep
 * them in a database list under a key, which some tests read back with SQL.
 */
#include "common/dm.h"
#include "common/lists.h"
#include "common/options.h"
#include "subjects/goods_pickers.h"
#include "subjects/material_boxes.h"
#include "subjects/partner_pickers.h"
#include "subjects/store_group_picker.h"
#include "subjects/store_pickers.h"
#include "subjects/value_dialogs.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDateEdit>
#include <QHeaderView>
#include <QPushButton>
#include <QToolButton>

namespace {

const QString F = "F11062000001";

// Lets found() run three pickers that share a signature but differ in owner, grid and column;
// suppliers belong to a store, the others to a franchise.
struct PartnerKind {
    bool (*select)(const QString& owner, QString& code, QString& name);
    QString owner;
    const char *grid, *column;
};
const PartnerKind centers{SelectControlCenter, F, "bsSkinDBGrid1", "center_name"},
    companies{SelectPurchaseCompany, F, "bsSkinDBGrid1", "purchase_name"},
    suppliers{SearchClientCompany, "S", "GridLargeGroup", "com_in_name"};

// "name" when it was found without a dialog; "offered, offered > name" when the user pressed OK in the
// dialog.
QString found(const PartnerKind& kind, QString name, QString code = {})
{
    // Remains blank when the name alone settles it. name and code are copies, so a choice made
    // here doesn't reach the next call.
    QString offered;
    const auto dialog = test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        offered = test::column(dialog, kind.grid, kind.column).join(", ") + " > ";
        // With nothing offered OK would have nothing to take, so the dialog is cancelled.
        test::click(dialog, offered == " > " ? "BtnCancel" : "BtnOK");
    });
    const bool chosen = kind.select(kind.owner, code, name);
    // Without a dialog the handler would still be waiting, with references to locals that are
    // about to go.
    delete dialog;
    return offered + (chosen ? name : "none");
}

TEST(Pickers, PartnersAreFoundByNameOrPicked)
{
    const test::Login login("HEAD");
    // Partners of the neighbour and the 두부마을 of store T would appear in the lists below if a query
    // forgot its owner.
    test::addNeighbour(login.database);
    tenant().script(
        R"(insert into erp_company_input (store_idx, com_in_cd, com_in_name, com_in_use_yn, com_in_responsibility_tel)
        values ('S', '1', '새벽두부', 'Y', '031-000-0001'), ('S', '2', '두부마을', 'Y', '031-000-0002'),
               ('S', '3', '옛날두부집', 'N', '031-000-0003'), ('T', '4', '두부마을', 'Y', null))");

    EXPECT_EQ(found(centers, "용인"), "용인물류센터");
    EXPECT_EQ(found(centers, ""), "김포물류센터, 용인물류센터 > 김포물류센터");
    EXPECT_EQ(found(centers, "센터", "001"), "김포물류센터, 용인물류센터 > 용인물류센터")
        << "starts on the known code";
    EXPECT_EQ(found(centers, "부산"), " > none");
    EXPECT_EQ(found(companies, "축산"), "한아름축산");
    // % keeps its meaning as a wildcard and finds names with 산 at the end, while the quotes of the
    // next search are taken as text.
    EXPECT_EQ(found(companies, "%산"), "들마루농산, 푸른물수산, 한아름축산 > 들마루농산");
    EXPECT_EQ(found(companies, "' or ''='"), " > none");
    EXPECT_EQ(found(suppliers, "옛날"), "옛날두부집") << "also one that is out of use";
    EXPECT_EQ(found(suppliers, "두부"), "새벽두부, 두부마을 > 새벽두부");
    // Filling each column with its own name makes a mix-up of two columns visible in the long
    // comparison below.
    test::nameColumns("erp_company_input",
                      "com_in_ceo_name com_in_business_license com_in_tel com_in_registration_number "
                      "com_in_business_type com_in_business_condition com_in_responsibility com_in_fax "
                      "com_in_email com_in_remark com_in_postal_code com_in_address com_in_detail_address "
                      "com_in_bank com_in_account_number com_in_user_code",
                      "com_in_cd = '3'");
    tenant().exec("update erp_company_input set com_in_business_kind = '2', com_in_date = '2020-01-02' where "
                  "com_in_cd = '3'");
    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "EditTelSh", "031-000-0002\n");
        EXPECT_EQ(test::column(dialog, "GridLargeGroup", "com_in_name"), QStringList("두부마을"));
        test::type(dialog, "EditTelSh", "");
        test::choose(dialog, "EditUseSearch", "N");
        EXPECT_EQ(test::gridOf(dialog, "GridLargeGroup").lineCount(), 1);
        EXPECT_EQ(test::captioned(dialog, "GridLargeGroup", 0),
                  "코드 3|거래처명 옛날두부집|대표자명 com_in_ceo_name|사업자번호 com_in_business_license|"
                  "담당자연락처 031-000-0003|전화번호 com_in_tel|개인/법인 법인|"
                  "주민/법인번호 com_in_registration_number|업종 com_in_business_type|"
                  "업태 com_in_business_condition|담당자 com_in_responsibility|팩스번호 com_in_fax|"
                  "EMail com_in_email|REMARK com_in_remark|우편번호 com_in_postal_code|주소 com_in_address|"
                  "상세주소 com_in_detail_address|은행 com_in_bank|계좌번호 com_in_account_number|"
                  "사용여부 중지|관리코드 com_in_user_code|등록일자 2020-01-02");
        test::click(dialog, "BtnCancel");
    });
    QString code, name;
    EXPECT_FALSE(SearchClientCompany("S", code, name));

    test::become(LoginKind::Center, F, "002");
    EXPECT_EQ(found(centers, ""), "김포물류센터");
}

TEST(Pickers, StoresOfTheLoginAreFoundByNameOrPicked)
{
    const test::Login login("HEAD");
    test::asMaker("update directory.ecm_store_info set shop_open_date = '2020-01-02', shop_close_date = "
                  "'2025-03-04' where store_nm = '일산점'");
    // 홍대점 is of the other brand, so the name fits nothing and the dialog opens with an empty list.
    QString brand = "B24010200001", store, name = "홍대";
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList())
            << "it is of the other brand";
        test::type(dialog, "OptionStore", "강남\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList({"강남역점", "강남점"}));
        EXPECT_TRUE(dialog.isVisible()) << "Enter only searched";
        test::click(dialog, "BtnSearchStart");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 5) << "the box was emptied";
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 4),
                  "매장코드 S0005|매장명 일산점|대표자명 신현윤|사용여부 중지|개점날자 2020-01-02|"
                  "폐점날자 2025-03-04");
        test::doubleClick(dialog, "DBAdvGrid1", 4);
    });
    ASSERT_TRUE(FindOrPickStore(brand, store, name));
    EXPECT_EQ(name, "일산점");
    // Without a brand 홍대 fits one store of the franchise: no dialog opens, and brand and store are
    // filled in from it. The brand stays set for the partner picker further down.
    brand.clear(), name = "홍대";
    ASSERT_TRUE(FindOrPickStore(brand, store, name));
    EXPECT_EQ(brand + ' ' + store + ' ' + name, "B24010200002 I24010200006 홍대점");
    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '인천구월점'");
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList({"신촌점", "홍대점"}));
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0), "매장코드 S0007|매장명 신촌점") << "no more";
        test::click(dialog, "BtnClose");
    });
    name.clear();
    EXPECT_FALSE(FindOrPickPartnerStore(brand, store, name)) << "those of the brand alone";

    // The second login is offered 인천구월점 again, so it doesn't see the deletion made above. Its
    // stores stay those of its brand even with the option at 0 and a blank brand.
    const test::Login limited("HEADBRAND");
    StoreBrandSelectOption.set(0); // reports show every store
    brand.clear(), name.clear();
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"),
                  QStringList({"신촌점", "인천구월점", "홍대점"}));
        test::click(dialog, "BtnClose");
    });
    EXPECT_FALSE(FindOrPickStore(brand, store, name));
}

TEST(Pickers, GroupMastersPickStoresOfTheirMembers)
{
    const test::Login login("GROUP");
    // Returns what is shown at first and, after a fresh search, the number of lines, as in "청주점
    // 2". The dialog is closed without a choice, so the picker must report false each time.
    const auto offered = [](const QString& member, QString store, QString name = "점") {
        QString shown, brand;
        test::whenDialogOpens([&](QWidget& dialog) {
            test::picture(dialog, dialog.objectName());
            shown = test::column(dialog, "DBAdvGrid1", "store_nm").join(',');
            test::click(dialog, "BtnSearchStart");
            shown += " " + QString::number(test::gridOf(dialog).lineCount());
            test::click(dialog, "BtnClose");
        });
        EXPECT_FALSE(ShowStoreListGroup(member, brand, store, name));
        return shown;
    };
    // The master has a store of its own.
    test::asMaker(
        "update directory.ecm_store_info set brand_idx = 'B24010200005' where store_nm = '강남점';"
        "insert into ecm_franchise_group (master_franchise_idx, franchise_idx, franchise_nm, is_use) "
        "values ('FX', 'F11062000001', '남의 회원', 'Y')");
    // A blank member means the stores of both members but not the master's own. The membership
    // under FX must not bring in stores of the franchise it names.
    EXPECT_EQ(offered("", ""), "대전둔산점,청주점,대구동성로점,부산서면점 4");
    EXPECT_EQ(offered("F24010200002", ""), "대전둔산점,청주점 2");
    // 청주점 has no 산 in its name, so the first list goes by the store alone. The count after the
    // next search agrees with the name: of the four stores 대전둔산점 and 부산서면점 contain it.
    EXPECT_EQ(offered("", "I24010200010", "산"), "청주점 2") << "the store known is the first search only";
    // Asked for by its own key, the master gets the one store whose brand was changed above.
    EXPECT_EQ(offered("F24010200001", ""), "강남점 1");
    QString brand = "B24010200004", store, name;
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 2);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0).section('|', 0, 4),
                  "매장코드 S0011|브랜드 아름드리찜닭|매장명 대구동성로점|대표자명 서하아|사용여부 사용");
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowStoreListGroup("", brand, store, name, true));
    EXPECT_EQ(brand + ' ' + store + ' ' + name, "B24010200004 I24010200011 대구동성로점");
}

TEST(Pickers, StoresAreTicked)
{
    const test::Login login("HEAD");
    // A work list joins a new key with the function that clears its rows. The second list stands
    // for another user's, whose rows would double the lines if the picker didn't filter by key.
    const WorkList list(NewStoreTempIdx(), ClearStoreTempList),
        ofColleague(NewStoreTempIdx(), ClearStoreTempList);
    ASSERT_TRUE(FillStoreTempList(list.key()) && FillStoreTempList(ofColleague.key()));
    // Reads the table while the dialog is open, which shows that a tick is stored at once and not
    // on OK.
    const auto ticked = [&] {
        return tenant().value(R"(select string_agg(store_nm, ',' order by store_nm)
            from erp_store_list_temp join directory.ecm_store_info using (store_idx)
            where temp_idx = :list and check_value = 1)",
                              {{"list", list.key()}});
    };
    test::whenDialogOpens([&](QWidget& dialog) {
        test::choose(dialog, "OptionBrand", "달보드레분식");
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(ticked(), "신촌점,인천구월점,홍대점") << "those of the other brand are not shown";
        test::type(dialog, "OptionStore", "신\n");
        // A double click turns the tick over: 신촌점 was ticked, so the first clears it and the
        // second sets it again.
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "check_value_txt"), "");
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", 0, "check_value_txt"), "선택");
        // The list is narrowed to 신촌점, so it alone loses its tick and the other two remain.
        test::click(dialog, "bsSkinButton2");
        test::type(dialog, "OptionStore", "\n");
        test::picture(dialog, dialog.objectName());
        dialog.close();
    });
    EXPECT_FALSE(ShowStoreMultiSelect(list.key()));
    EXPECT_EQ(ticked(), "인천구월점,홍대점") << "ticks stay without OK";

    // A brand passed in is fixed, so the box for it is locked and its five stores are listed,
    // among them 일산점, which is out of use.
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_FALSE(test::find(dialog, "OptionBrand")->isEnabled());
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 5);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "브랜드 명칭 누리봄밥상|브랜드 사용여부 브랜드  운영|매장명칭 강남역점|"
                  "매장 사용여부 매장 운영");
        test::choose(dialog, "OptionUse", "중지");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList("일산점"));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowStoreMultiSelect(list.key(), "B24010200001"));
}

TEST(Pickers, UnitsAndPricesOfAMaterial)
{
    const test::Login login("HEAD");
    // F/M has a weight of 3 to divide by and F/N one of 0. E/M repeats the code in another
    // franchise with other units and prices, so a lookup by code alone would show.
    tenant().script(
        R"(insert into ecm_jaje_master (franchise_idx, jaje_code, release_unit, weight_unit, release_weight,
                                                    release_price2, buy_price1)
        values ('E', 'M', '포', 'g', 4, 1, 2), ('F', 'M', '박스', 'kg', 3, 10000, 7000), ('F', 'N', '박스', 'kg', 0, 10000, 7000))");
    const auto press = [](const char* button) {
        test::whenDialogOpens([button](QWidget& dialog) {
            test::picture(dialog, dialog.objectName());
            test::click(dialog, button);
        });
    };
    // R is the box and W the weight. Choosing the unit already set counts as no change and gives
    // false.
    QString unit = "R";
    press("BtnUnit1");
    EXPECT_FALSE(ShowUnitPicker("F", "M", unit)) << "it has that unit already";
    const auto caption = [](const QWidget& dialog, const char* button) {
        return test::find<QPushButton>(dialog, button)->text();
    };
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(caption(dialog, "BtnUnit1") + ' ' + caption(dialog, "BtnUnit2"), "박스 kg");
        test::click(dialog, "BtnUnit2");
    });
    EXPECT_TRUE(ShowUnitPicker("F", "M", unit));
    EXPECT_EQ(unit, "W");
    test::Messages refusals;
    // No handler is registered here, so the refusal has to come without a dialog; with a weight of
    // 0, boxes can't be turned into kilograms.
    EXPECT_FALSE(ShowUnitPicker("F", "N", unit));
    EXPECT_EQ(refusals.texts, QStringList("출고중량이 없는 자재는 단위를 바꿀 수 없습니다."));

    const auto price = [&](auto pick, const char* material, const char* unit, const char* button) {
        // A value that no price below equals, so a picker that reported success without writing
        // would be noticed.
        db::Decimal price = -1;
        press(button);
        EXPECT_TRUE(pick("F", material, unit, price));
        return price.toString();
    };
    // The second button gives release_price2. By the box it is 10000 as stored; by weight it is
    // divided, 10000 / 3 = 3333.33. With a weight of 0 there is nothing to divide by and the
    // release price is 0.
    EXPECT_EQ(price(ShowPricePicker, "M", "R", "BtnUnit2"), "10000");
    EXPECT_EQ(price(ShowPricePicker, "M", "W", "BtnUnit2"), "3333.33333333333333");
    EXPECT_EQ(price(ShowPricePicker, "N", "W", "BtnUnit2"), "0");
    // Buying prices are divided the same way, 7000 / 3 = 2333.33, but with a weight of 0 the
    // stored 7000 is returned undivided.
    EXPECT_EQ(price(ShowBuyPricePicker, "M", "W", "BtnUnit1"), "2333.33333333333333");
    EXPECT_EQ(price(ShowBuyPricePicker, "N", "W", "BtnUnit1"), "7000");

    refusals.texts.clear();
    int quantity = 12;
    test::whenDialogOpens([](QWidget& box) {
        // The range is 1 to 12. Too small, blank, too large, negative and broken numbers are
        // refused and leave the box open, which makes five messages; the blank before 11 is
        // ignored and 11 is accepted.
        for (const char* typed : {"0\n", "\n", "25\n", "-3\n", "1.5\n", " 11\n"})
            test::type(box, "EditQty", typed);
    });
    EXPECT_TRUE(InputQuantity(quantity, 1, 12));
    test::whenDialogOpens([](QWidget& box) {
        const auto* edit = test::find<QAbstractSpinBox>(box, "EditQty");
        // The box starts at the 11 accepted before, and the arrow steps to 10. The digit then
        // replaces the number instead of making 107. The cancelled 7 must not reach quantity.
        test::type(box, "EditQty", "↓");
        EXPECT_EQ(edit->text(), "10");
        test::keys("7");
        EXPECT_EQ(edit->text(), "7") << "in place of the 10";
        test::click(box, "bsSkinButton2");
    });
    EXPECT_FALSE(InputQuantity(quantity, 1, 12));
    EXPECT_EQ(quantity, 11);
    EXPECT_EQ(refusals.texts, QStringList(5, "수량을 확인해주십시오."));

    test::become(LoginKind::HeadOffice, "F"); // one that orders no negative quantities
    // unit is still W from the unit picker, so the button for kg must be checked at the start. The
    // -1 adds the sixth message, and the box stays open until it is cancelled.
    db::Decimal ordered = 3, paid = 500;
    test::whenDialogOpens([&](QWidget& box) {
        EXPECT_EQ(caption(box, "BtnGubun1") + ' ' + caption(box, "BtnGubun2"), "박스 kg");
        EXPECT_TRUE(test::find<QPushButton>(box, "BtnGubun2")->isChecked()) << "the unit of the line";
        test::type(box, "EditQty", "-1");
        test::click(box, "BtnOK");
        test::click(box, "BtnCancel");
    });
    EXPECT_FALSE(ShowStoreBaljuInputBox(true, ordered, paid, "박스", "kg", unit));
    EXPECT_EQ(refusals.texts.size(), 6);
}

TEST(Pickers, TheLinesOfVouchersTakeMaterialsOfTheirCentre)
{
    const test::Login login("HEAD");
    // The names begin with 새우 but the rows differ in centre and use: X3 is out of use, X4 has no
    // centre, and X5 copies the name and barcode of X1 in another franchise.
    test::asMaker(R"(
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, standard_type, barcode_no, center_code, jaje_use_yn,
                                     release_weight, release_price2, buy_price2)
        values ('F11062000001', 'X1', '새우 대', '1kg', '81', '001', '0', 2, 10000, 7000),
               ('F11062000001', 'X2', '새우 중', '2kg', '82', '002', '0', 2, 10000, 7000),
               ('F11062000001', 'X3', '새우 소', '3kg', '83', '001', '1', 2, 10000, 7000),
               ('F11062000001', 'X4', '새우살', '4kg', '84', null, '0', 2, 10000, 7000),
               ('FX', 'X5', '새우 대', '5kg', '81', '001', '0', 2, 10000, 7000))");
    const db::Row line = db::Rows::of({"center_code", "jaje_code", "unit_gubun", "release_price"},
                                      {{"001", "X1", "R", "10000"}})
                             .first();
    QString offered;
    // Gives the names offered, blank if no dialog opened, and the code that came out. In the
    // dialog it takes 새우살 by barcode, so a code other than X4 was found by name alone.
    const auto taken = [&](auto find, const auto& from, const QString& name) {
        offered.clear();
        const auto dialog = test::whenDialogOpens([&](QWidget& dialog) {
            offered = test::column(dialog, "DBAdvGrid1", "jaje_name").join(',');
            test::type(dialog, "OptionJajeNM", "");
            test::type(dialog, "OptionBarcode", "84\n");
            EXPECT_EQ(test::cells(dialog, "DBAdvGrid1", 0), QStringList({"새우살", "4kg"}));
            test::doubleClick(dialog, "DBAdvGrid1", 0);
        });
        const QString code = find(from, name).value_or("none");
        delete dialog;
        return offered + " > " + code;
    };
    // The same full name gives different results: a purchase finds the material out of use at
    // once, an order finds nothing and opens an empty list.
    EXPECT_EQ(taken(findPurchaseMaterial, line, "새우 소"), " > X3") << "no longer used, but it may go back";
    EXPECT_EQ(taken(findStoreMaterial, line, "새우 소"), " > X4") << "but isn't ordered";
    EXPECT_EQ(taken(findStoreMaterial, line, "새우 대"), " > X1");
    // A purchase is held to centre 001 of the line plus materials without a centre; an order takes
    // any centre until the option is set to 1.
    EXPECT_EQ(taken(findPurchaseMaterial, line, "새우"), "새우 대,새우살 > X4");
    EXPECT_EQ(taken(findStoreMaterial, line, "새우"), "새우 대,새우 중,새우살 > X4");
    BaljuCenterOption.set(1);
    EXPECT_EQ(taken(findStoreMaterial, line, "새우"), "새우 대,새우살 > X4");
    // A centre's own code goes before that of the line: X2 of 002 is offered and X1 of 001 isn't.
    test::become(LoginKind::Center, F, "002");
    EXPECT_EQ(taken(findPurchaseMaterial, line, "새우"), "새우 중,새우살 > X4");

    const auto picked = [&](auto pick, const char* button) {
        test::whenDialogOpens([button](QWidget& dialog) { test::click(dialog, button); });
        return pick(line).value_or("none");
    };
    // The line is in R, so the first button yields no new unit; both results are joined into one
    // text.
    EXPECT_EQ(picked(pickUnit, "BtnUnit1") + picked(pickUnit, "BtnUnit2"), "noneW") << "it is in boxes now";
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(dialog.focusWidget(), test::find(dialog, "Edit2"))
            << "Enter takes the price that the line has";
        test::type(dialog, "Edit2", "\n");
    });
    EXPECT_EQ(pickReleasePrice(line), "10000");
    EXPECT_EQ(picked(pickBuyPrice, "BtnUnit2"), "7000");
}

TEST(Pickers, StoresComeFromAGroupOrAreTicked)
{
    const test::Login login("HEAD");
    test::Messages messages;
    const WorkList list(NewStoreTempIdx(), ClearStoreTempList);
    ASSERT_TRUE(FillStoreTempList(list.key()));
    tenant().exec("insert into erp_store_group (esg_idx, franchise_idx, group_name, create_user) "
                  "select 'G', 'FX', ' 남의 매장', create_user from erp_store_group limit 1");
    tenant().exec("update erp_store_group set register_date = '2020-01-02'");

    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::captioned(dialog, "StoreGroupDBGrid", 0),
                  "구분형태 브랜드별|그룹명칭 누리봄밥상 매장|등록자 김하늘|등록날짜 2020-01-02|"
                  "설명 브랜드 공지용");
        EXPECT_FALSE(test::find(dialog, "BtnStoreSelect")->isEnabled());
        test::doubleClick(dialog, "StoreGroupDBGrid", 0);
    });
    const QString group = ShowStoreGroupPicker(list.key());
    EXPECT_EQ(tenant().value("select franchise_idx from erp_store_group where esg_idx = :group",
                             {{"group", group}}),
              F);

    test::whenDialogOpens([&](QWidget& dialog) {
        // Direct choice with nothing ticked is refused and the picker stays open, so the same
        // dialog can go on to the tick list.
        test::click(dialog, "OptionSelect1");
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(messages.last(), "선택한 매장이 없습니다.");
        EXPECT_TRUE(dialog.isVisible());
        // The inner handler has to be registered before BtnStoreSelect is clicked, since the tick
        // dialog opens inside that click. Closing it is enough, as ticks are kept without OK.
        test::whenDialogOpens([](QWidget& stores) {
            test::doubleClick(stores, "DBAdvGrid1", 0);
            stores.close();
        });
        test::click(dialog, "BtnStoreSelect");
        test::click(dialog, "bsSkinButton1");
    });
    EXPECT_EQ(ShowStoreGroupPicker(list.key()), "DIRECT_SELECTED");

    test::become("HEADSTORE");
    tenant().exec("insert into erp_notice (notice_idx) values ('N')");
    // The lambda takes the place of the picker. The first group is delivered; G, which belongs to
    // another franchise, yields no store, so the call returns false with a message.
    for (const QString group : {"I24010242003", "G"})
        EXPECT_EQ(deliverToStores(Delivery::Notice, "N", [&](const QString&) { return group; }),
                  group != "G");
    EXPECT_EQ(messages.last(), "선택한 매장이 없습니다.");
    EXPECT_EQ(
        tenant().value("select string_agg(to_franchise_or_store_idx, ' ' order by 1) from erp_notice_list "
                       "where notice_idx = 'N'"),
        "I24010200002 I24010200006")
        << "those of the group that the user looks after";

    test::become("HEAD");
    tenant().exec("delete from erp_store_group");
    test::whenDialogOpens([&](QWidget& dialog) {
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(messages.last(), "선태한 매장 그룹이 존재하지 않습니다.");
        test::click(dialog, "bsSkinButton2");
    });
    EXPECT_EQ(ShowStoreGroupPicker(list.key()), "");
}

TEST(Pickers, BrandsAreTickedOneByOne)
{
    const test::Login login("HEAD");
    const WorkList list(NewBrandTempIdx(), ClearBrandTempList),
        ofColleague(NewBrandTempIdx(), ClearBrandTempList);
    ASSERT_TRUE(FillBrandTempList(list.key()) && FillBrandTempList(ofColleague.key()));
    test::whenDialogOpens([&](QWidget& dialog) {
        test::type(dialog, "OptionBrand", "달보드레\n");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        // The wider search brings back both brands. The tick set in the narrowed list is still
        // there, and two lines prove that the second list isn't mixed in.
        test::click(dialog, "BtnSearch");
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "check_value_txt"), QStringList({"", "선택"}));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowBrandMultiSelect(list.key()));
}

TEST(Pickers, GoodsAreFoundByClassNameAndDay)
{
    const test::Login login("HEAD");
    const QString brand = "B24010200001";
    const WorkList list(NewGoodsTempIdx(), ClearGoodsTempList);
    tenant().exec(R"(insert into erp_goods_list_temp (temp_idx, prod_cd, check_value)
        select :list, prod_cd, 0 from pi_master where store_idx = :brand)",
                  {{"list", list.key()}, {"brand", brand}});
    // Sets the goods up for the checks below: equal days except for two changed now, one virtual,
    // one out of use with a code of its own, and one, 돌솥비빔밥, that keeps its large class only.
    tenant().script(R"(
        delete from pi_master where prod_l2_cd is null;
        update pi_master set reg_dt = '2020-01-01', upd_dt = '2020-01-01';
        update pi_master set upd_dt = now() where prod_nm in ('낙지볶음', '돌솥비빔밥');
        update pi_master set virtual = 'Y' where prod_nm = '공기밥';
        update pi_master set mgr_cd = 'M1', use_yn = 'N' where prod_nm = '물냉면';
        update pi_master set prod_l2_cd = null, prod_l3_cd = null where prod_nm = '돌솥비빔밥')");

    test::whenDialogOpens([&](QWidget& dialog) {
        const auto names = [&] { return test::column(dialog, "DBAdvGrid1", "prod_nm").join(','); };
        const auto ticks = [&] {
            return test::column(dialog, "DBAdvGrid1", "check_value_text").count("선택");
        };
        const auto sort = [&](const char* field) {
            const grid::Grid& grid = test::gridOf(dialog);
            emit test::gridOf(dialog).table().horizontalHeader()->sectionClicked(
                grid.model().columnOf(field));
        };
        test::choose(dialog, "OptionLargeGroup", "포장상품");
        EXPECT_EQ(names(), "제철나물 한봉,포기김치 1kg,햅쌀 4kg");
        test::choose(dialog, "OptionLargeGroup", "식사");
        test::choose(dialog, "OptionMiddleGroup", "찌개");
        test::choose(dialog, "OptionSmallGroup", "장찌개");
        // 돌솥비빔밥 has lost its middle and small class, yet it stays in the list at each smaller
        // choice within its large class.
        EXPECT_EQ(names(), "돌솥비빔밥,우렁된장찌개,청국장");
        test::choose(dialog, "OptionMiddleGroup", "면류");
        EXPECT_EQ(names(), "돌솥비빔밥,물냉면,비빔냉면") << "also one without a middle class";
        // The first sort goes upwards by price, the second downwards. In both 물냉면 stands before
        // 비빔냉면, so equal prices aren't simply reversed.
        sort("sal_tot_amt");
        EXPECT_EQ(names(), "돌솥비빔밥,물냉면,비빔냉면") << "equal prices stay by name";
        sort("sal_tot_amt");
        EXPECT_EQ(names(), "물냉면,비빔냉면,돌솥비빔밥");
        test::type(dialog, "OptionGoods", "냉면\n");
        // Two lines are on view and get ticks; widening the class afterwards shows that the goods
        // hidden at that moment got none.
        test::click(dialog, "bsSkinButton1");
        EXPECT_EQ(ticks(), 2);
        test::choose(dialog, "OptionLargeGroup", "선택하세요");
        EXPECT_EQ(ticks(), 2) << "only those that were shown";
        test::picture(dialog, dialog.objectName());
        // The day filter starts on today, which fits the two goods changed by now() above.
        test::click(dialog, "Date_Check");
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(names(), "돌솥비빔밥,낙지볶음");
        // The first day is the one written to the goods, and 25 of them carry it; the day after
        // fits none.
        for (const auto& [day, found] : {std::pair(QDate(2020, 1, 1), 25), {QDate(2020, 1, 2), 0}}) {
            test::find<QDateEdit>(dialog, "OptionStartDate")->setDate(day);
            test::click(dialog, "BtnSearch");
            EXPECT_EQ(test::gridOf(dialog).lineCount(), found) << "entered or changed on that day";
        }
        // OK with an empty list is still accepted, and the two ticks set before are kept for the
        // second dialog.
        test::type(dialog, "OptionGoods", "없는 상품\n");
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowGoodsMultiSelect(list.key(), brand));

    // Another list has each product ticked. If the picker didn't keep to its key, goods would be
    // listed twice or with foreign ticks.
    tenant().exec(
        "insert into erp_goods_list_temp (temp_idx, prod_cd, check_value) select 'colleague', prod_cd, 1 "
        "from pi_master where store_idx = :brand",
        {{"brand", brand}});
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_FALSE(test::column(dialog, "DBAdvGrid1", "prod_nm").contains("공기밥")) << "a blank key";
        // 물냉면 still has its tick from the first dialog, as the list under the key outlives it.
        test::choose(dialog, "OptionUse", "중지");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "prod_nm"), QStringList({"물냉면", "비빔냉면"}));
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품코드 000009|관리코드 M1|상품 명칭 물냉면|판매금액 9,500|사용여부 중지|선택 선택");
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowGoodsMultiSelect(list.key(), brand));
}

TEST(Pickers, DiscountsAreTickedWithinTheirGroup)
{
    const test::Login login("HEAD");
    const QString brand = "B24010200001";
    const WorkList list(NewDcCodeTempIdx(), ClearDcCodeTempList);
    // unnest writes each discount twice, once for the picker's list and once for another, both
    // unticked.
    tenant().exec(R"(insert into erp_dccode_list_temp (temp_idx, dcgrp_cd, dc_cd, check_value)
        select unnest(array[:list, 'colleague']), dcgrp_cd, dc_cd, 0 from dc_code where store_idx = :brand)",
                  {{"list", list.key()}, {"brand", brand}});
    test::whenDialogOpens([&](QWidget& dialog) {
        test::choose(dialog, "OptionGroupCd", "쿠폰");
        EXPECT_EQ(test::find<QComboBox>(dialog, "OptionGroupCd")->count(), 4) << "those of the brand, once";
        EXPECT_EQ(test::find<QComboBox>(dialog, "OptionDcCode")->count(), 3);
        EXPECT_EQ(test::column(dialog, "GridEIEmployee", "dc_nm"),
                  QStringList({"2천원 할인쿠폰", "개점기념 쿠폰"}));
        for (const auto& [button, state] : {std::pair("bsSkinButton1", "선택"), {"bsSkinButton2", ""}}) {
            test::click(dialog, button);
            EXPECT_EQ(test::column(dialog, "GridEIEmployee", "check_value_text"),
                      QStringList({state, state}));
        }
        // After both ticks were removed this sets the second alone; choosing its code then leaves
        // that line on view.
        test::doubleClick(dialog, "GridEIEmployee", 1);
        test::choose(dialog, "OptionDcCode", "개점기념 쿠폰");
        EXPECT_EQ(test::column(dialog, "GridEIEmployee", "check_value_text"), QStringList("선택"));
        test::choose(dialog, "OptionGroupCd", "선택하세요");
        test::type(dialog, "OptionDcNm", "개점\n");
        EXPECT_EQ(test::captioned(dialog, "GridEIEmployee", 0),
                  "구분코드 명칭 쿠폰|할인명칭 개점기념 쿠폰|선택 선택");
        EXPECT_EQ(test::gridOf(dialog, "GridEIEmployee").lineCount(), 1);
        test::picture(dialog, dialog.objectName());
        test::click(dialog, "BtnCancel");
    });
    EXPECT_FALSE(ShowDcCodeMultiSelect(list.key(), brand));
    // The query doesn't name a key, so a tick in the other list would add a second code. Cancel
    // hasn't taken the tick back.
    EXPECT_EQ(tenant().value("select string_agg(dc_cd, ',') from erp_dccode_list_temp where check_value = 1"),
              "700002");
}

TEST(Pickers, ColoursHaveNumbers)
{
    const auto pick = [](int colour, const char* swatch, const char* button) {
        test::whenDialogOpens([&](QWidget& dialog) {
            // Takes the middle pixel of each button's 30-pixel icon as its colour; a set of 11
            // means eleven different ones.
            QSet<QRgb> colours;
            for (const auto* each : dialog.findChildren<QToolButton*>())
                colours += each->icon().pixmap(30).toImage().pixel(15, 15);
            EXPECT_EQ(colours.size(), 11);
            if (swatch) {
                test::click(dialog, swatch);
                test::picture(dialog, dialog.objectName());
            }
            test::click(dialog, button);
        });
        return ShowSeatColorPicker(colour);
    };
    EXPECT_EQ(pick(3, nullptr, "BtnSave"), 3);
    EXPECT_EQ(pick(3, "Color7", "BtnSave"), 7);
    // Closing gives -1 even though a swatch was clicked, whereas a -1 passed in and saved simply
    // comes back unchanged.
    EXPECT_EQ(pick(3, "Color7", "BtnClose"), -1);
    EXPECT_EQ(pick(-1, nullptr, "BtnSave"), -1);
}

} // namespace

TEST(Pickers, TheEmployeeViewOpensOnTheUserGiven)
{
    const test::Login login("HEAD");
    const db::Rows users = tenant().query("select us_idx, us_name from directory.erp_user where "
                                          "franchise_idx = :f and us_cls0 = 'MSTR' order by us_name",
                                          {{"f", F}});
    // users[1] is read next, so the test must stop if there are fewer than two.
    ASSERT_GT(users.size(), 1);
    QString user = users[1].text("us_idx"), name;
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), users.size());
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "사용자코드 SUPER2|사용자명 강태호|근무여부 사용");
        test::type(dialog, "EditUserName", users[1].text("us_name") + '\n');
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowFranStoreUserView(F, "MSTR", user, name));
    EXPECT_EQ(name, users[1].text("us_name"));
}

TEST(Pickers, MaterialsAreThoseOfTheBrandAndOfTheOwnCentre)
{
    const test::Login login("HEAD");
    test::addNeighbour(login.database);
    // Without its smaller classes and centre 차돌박이 would be lost to a join that demands them.
    tenant().exec("update ecm_jaje_master set jaje_l2_cd = null, jaje_l3_cd = null, center_code = null "
                  "where jaje_name = '차돌박이'");
    QString code, name;
    QStringList all;
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(dialog.focusWidget()->objectName(), "OptionJajeNM");
        all = test::column(dialog, "DBAdvGrid1", "JAJE_NAME");
        EXPECT_EQ(QSet(all.begin(), all.end()).size(), all.size()) << "also those of both brands stand once";
        EXPECT_EQ(all.count("차돌박이"), 1) << "without smaller classes and centre";
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", all.indexOf("누리된장")),
                  "자재코드 10014|대분류 김치·장류|중분류 장류|소분류 된장|자재명 누리된장|관리코드 "
                  "M10014|규격 14kg|출고단위 "
                  "통|출고중량 14|중량단위 kg|바코드 8800888801148|사용여부 사용|센터 용인물류센터");
        test::choose(dialog, "OptionBrand", "달보드레분식");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), all.size());
        test::click(dialog, "BtnSearch");
        EXPECT_FALSE(test::column(dialog, "DBAdvGrid1", "JAJE_NAME").contains("돼지 앞다리살"));
        test::choose(dialog, "OptionBrand", "누리봄밥상");
        const std::tuple<const char*, const char*, int> classes[] = {
            {"OptionJajePI1", "김치·장류", 5}, {"OptionJajePI2", "장류", 2}, {"OptionJajePI3", "된장", 1}};
        // The order matters: each smaller class is chosen within the larger one, and the lines go
        // from 5 to 2 to 1.
        for (const auto& [level, name, left] : classes) {
            test::choose(dialog, level, name);
            test::click(dialog, "BtnSearch");
            EXPECT_EQ(test::gridOf(dialog).lineCount(), left) << name;
        }
        // With the large class released the smaller ones must go too, since 된장 left just 누리된장,
        // which is of another centre.
        test::choose(dialog, "OptionJajePI1", "선택");
        test::choose(dialog, "OptionCenter", "김포물류센터");
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "CENTER_NAME").count("김포물류센터"),
                  test::gridOf(dialog).lineCount());
        test::choose(dialog, "OptionCenter", "선택하세요");
        test::type(dialog, "OptionBarcode", "8800888801148\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "JAJE_NAME"), QStringList("누리된장"));
        test::click(dialog, "BtnCancel");
    });
    EXPECT_FALSE(ShowMaterialSelect(code, name));

    // Centre C gets this single material, so as that centre the picker has one line to offer.
    tenant().exec("update ecm_jaje_master set center_code = 'C' where jaje_name = '돼지 앞다리살'");
    tenant().exec(
        "insert into ecm_controlcenter (franchise_idx, center_code, center_name) values (:f, 'C', 'Own')",
        {{"f", F}});
    test::become(LoginKind::Center, F, "C");
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowMaterialSelect(code, name));
    EXPECT_EQ(code + ' ' + name, "10001 돼지 앞다리살");
}

TEST(Pickers, TheGoodsMasterPickerWaitsAndTakesWholeBarcodes)
{
    const test::Login login("HEAD");
    test::addNeighbour(login.database);
    // 880 begins with 88, so one line for 88 shows that the whole barcode is compared.
    tenant().exec(
        "update ecm_jaje_master set barcode_no = case jaje_name when '차돌박이' then '88' else '880' end");
    QString code, name;
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 0);
        test::type(dialog, "OptionBarcode", "88\n");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품코드 10003|자재명 차돌박이|바코드 88|관리코드 M10003");
        test::type(dialog, "OptionBarcode", "");
        test::type(dialog, "OptionJajeNM", "된장\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "JAJE_NAME"), QStringList("누리된장"));
        test::type(dialog, "OptionJajeNM", "");
        const std::tuple<const char*, const char*, int> classes[] = {
            {"OptionJajePI1", "육류", 5}, {"OptionJajePI2", "우육", 2}, {"OptionJajePI3", "냉동육", 1}};
        for (const auto& [level, name, left] : classes) {
            test::choose(dialog, level, name);
            test::type(dialog, "OptionBarcode", "\n");
            EXPECT_EQ(test::gridOf(dialog).lineCount(), left) << name;
        }
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "JAJE_NAME"), QStringList("차돌박이"));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowGoodsMasterPicker(nullptr, code, name));
    EXPECT_EQ(name, "차돌박이");
}

TEST(Pickers, MenuItemsAreGoodsOfTwoKinds)
{
    const test::Login login("HEAD");
    // a to d differ in kind, use and virtual. The class rows named 다른 share the parent but not the
    // code, and those of store C share the codes, so a join that left out a key would show a wrong
    // name or double a line.
    tenant().script(R"(
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb, virtual, use_yn, tax_sw, prod_l1_cd, prod_l2_cd, prod_l3_cd,
                               svc_gb, svc_amt)
        values ('B', '1', 'a', '01', 'N', 'Y', '1', '1', '2', '3', '1', 0.1), ('B', '2', 'b', '02', 'N', 'N', '3', '1', '2', '3', '2', 500),
               ('B', '3', 'c', '09', 'N', 'Y', '1', null, null, null, '0', 0), ('B', '4', 'd', '01', 'Y', 'Y', '1', null, null, null, '0', 0),
               ('C', '1', 'e', '01', 'N', 'Y', '1', null, null, null, '0', 0);
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('B', '1', '대'), ('B', '9', '다른 대'), ('C', '1', '남의 대');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('B', '1', '2', '중'), ('B', '1', '9', '다른 중'), ('C', '1', '2', '남의 중');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm) values ('B', '2', '3', '소'), ('B', '2', '9', '다른 소'), ('C', '2', '3', '남의 소');
        insert into erp_pisltitem_list_temp (temp_idx, prod_cd, check_value)
        select 'T', prod_cd, 0 from pi_master where store_idx = 'B')");
    test::whenDialogOpens([&](QWidget& dialog) {
        // b has kind 02 and is out of use, and d is virtual; neither is offered.
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "PROD_NM"), QStringList({"a", "c"}));
        test::click(dialog, "bsSkinButton1");
        // Both were ticked, and the double click takes the tick from a, which leaves code 3.
        test::doubleClick(dialog, "DBAdvGrid1", 0);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowMenuItemMultiSelect("T", "B"));
    EXPECT_EQ(tenant()
                  .query("select string_agg(prod_cd, ',') from erp_pisltitem_list_temp where check_value = 1")
                  .text(0, 0),
              "3");

    test::whenDialogOpens([&](QWidget& dialog) {
        // The search also lists b, though it is out of use, but not the virtual d.
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 3);
        // svc_gb 1 reads svc_amt as a share, 0.1 giving 10%, and 2 reads it as an amount, 500
        // giving 500원.
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품명 a|대분류 대|중분류 중|소분류 소|사용여부 사용|상품구분 선택상품|과세구분 "
                  "부가세별도|봉사료 10%");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 1),
                  "상품명 b|대분류 대|중분류 중|소분류 소|사용여부 중지|상품구분 세트상품|과세구분 "
                  "면세|봉사료 500원");
        // The capital finds b, so case doesn't matter.
        test::type(dialog, "OptionGoods", "B\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "prod_nm"), QStringList("b"));
        test::click(dialog, "BtnClose");
    });
    EXPECT_FALSE(ShowGoodsSearch("B", ""));
}
