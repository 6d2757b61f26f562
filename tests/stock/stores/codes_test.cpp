/*
 * Walks through the screens for a store's own master data: material classes, materials, suppliers,
 * purchase prices and recipes. Each test is one long scenario in which later steps build on the
 * rows, the current lines and the typed text that earlier ones left, so steps cannot be moved
 * freely. Messages gather until press() or said() hands them over, and a bare said() discards them
 * before the next check. Where the screens cannot produce a situation quickly, the rows are
 * changed directly and the screen is then searched, refreshed or opened again.
 */
#include "fixture.h"
#include "subjects/launchers.h"
#include "support/chain.h"
#include "support/dialog.h"

#include <QComboBox>
#include <QScopeGuard>
#include <QTest>

TEST_F(StoreStock, ClassNamesAreSingleAmongTheirSiblings)
{
    // The other store holds the same names and the code 0004 that Box will get here, so numbering
    // and name checks have to stay within one store.
    test::asMaker(R"(
        insert into erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, mat_class_name)
        select store_idx, '0004', m, s, name from directory.ecm_store_info,
               (values ('0000', '0000', 'Box'), ('0007', '0000', '채소류'), ('0001', '0007', '과일류')) c (m, s, name)
        where store_nm = '강남역점')"); // other stores use the same names and codes
    open(ShowMaterialClassInputForm);
    // Pressing the insert button first is what makes the save create a class; without it the
    // current one is renamed.
    const auto add = [&](const QByteArray& level, const QString& name) {
        press("Btn" + level + "GroupInsert");
        test::type(*screen, "Label" + level + "GroupName", name);
        return press("Btn" + level + "GroupSave");
    };
    EXPECT_EQ(add("Large", ""), "대분류 명칭을 입력해 주십시오.");
    EXPECT_EQ(add("Large", "Box"), "대분류 [Box] 신규 등록되었습니다");
    EXPECT_EQ(add("Large", "BOX"), "대분류 [BOX] 명칭이 중복되었습니다");
    // Box is current and has no middle class, so a small one has nowhere to go.
    EXPECT_EQ(add("Small", "낱개"), "상위 항목을 선택해주십시오.");
    EXPECT_EQ(add("Middle", "채소류"), "중분류 [채소류] 신규 등록되었습니다");
    EXPECT_EQ(add("Middle", "채소류"), "중분류 [채소류] 명칭이 중복되었습니다");
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 신규 등록되었습니다");
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 명칭이 중복되었습니다");
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList{"과일류"});
    EXPECT_EQ(add("Middle", "과일류"), "중분류 [과일류] 신규 등록되었습니다") << "the other is a small one";
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList());
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 신규 등록되었습니다") << "of another middle class";
    // This text is not saved: the search moves to another large class, and the name is typed again
    // after coming back.
    test::type(*screen, "LabelLargeGroupName", "box");
    test::type(*screen, "LabelLargeGroupSearch", "식재료\n");
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList());
    test::type(*screen, "LabelLargeGroupSearch", "Box\n");
    test::type(*screen, "LabelLargeGroupName", "box");
    EXPECT_EQ(press("BtnLargeGroupSave"), "대분류 [box] 수정 되었습니다");
    // The inner query must give one row. It does because it compares with regard to case, and the
    // other store's class is still called Box.
    EXPECT_EQ(
        ask(R"(select string_agg(concat(mat_class_m1_cd, mat_class_s1_cd, mat_class_name), ' ' order by mat_class_m1_cd, mat_class_s1_cd)
                     from erp_material_class_input where store_idx = :store and mat_class_l1_cd = (
                         select mat_class_l1_cd from erp_material_class_input where mat_class_name = 'box'))"),
        "00000000box 00010000채소류 00010001과일류 00020000과일류 00020001과일류");
    EXPECT_EQ(table(*screen, "GridMiddleGroup"), "0001|채소류|사용\n0002|과일류|사용");
    EXPECT_EQ(table(*screen, "GridLargeGroup"),
              "0001|식재료|사용\n0002|소모품|사용\n0003|주류·음료|사용\n0004|box|사용");
    test::choose(*screen, "ComboLargeGroupUse", "선택");
    EXPECT_EQ(press("BtnLargeGroupSave"), "사용 여부를 선택하여 주십시오.");
    test::choose(*screen, "ComboLargeGroupUse", "N");
    press("BtnLargeGroupSave");
    // A middle class can be saved although the large one above it has just been stopped.
    EXPECT_EQ(press("BtnMiddleGroupSave"), "중분류 [채소류] 수정 되었습니다");
    test::type(*screen, "LabelMiddleGroupSearch", "과일류\n");
    EXPECT_EQ(test::gridOf(*screen, "GridMiddleGroup").currentRow()->text("mat_class_name"), "과일류");
    EXPECT_EQ(table(*screen, "GridLargeGroup").section('\n', -1), "0004|box|중지");
}

// A class that is typed but not saved keeps its text and moves below a large class added
// meanwhile, so 상자 ends up under 포장재.
TEST_F(StoreStock, AClassBeingTypedFollowsTheLargeClass)
{
    open(ShowMaterialClassInputForm);
    press("BtnMiddleGroupInsert");
    test::type(*screen, "LabelMiddleGroupName", "상자");
    press("BtnLargeGroupInsert");
    test::type(*screen, "LabelLargeGroupName", "포장재");
    press("BtnLargeGroupSave");
    for (const char* combo : {"ComboMiddleGroupLargeName", "ComboSmallGroupLargeName"}) {
        const auto* classes = test::find<QComboBox>(*screen, combo);
        EXPECT_EQ(classes->currentText(), "포장재") << combo;
        EXPECT_EQ(classes->itemText(0) + classes->itemText(1), "식재료소모품") << "by their codes";
    }
    press("BtnMiddleGroupSave");
    EXPECT_EQ(test::column(*screen, "GridMiddleGroup", "mat_class_name"), QStringList{"상자"});
}

TEST_F(StoreStock, AMaterialIsCheckedAndSavedWithoutLowerClasses)
{
    // The store gets a label kind of its own, which is counted among the choices of EditBarKind
    // further down. The clause returning 1 gives ask() a value to read from a statement that
    // changes rows.
    ask("insert into erp_barcode_information (store_idx, bar_kind, bar_name) values (:store, '00', '작은 "
        "라벨') returning 1");
    ask("update erp_material_class_input set mat_class_s1_cd = '0002' where store_idx = :store and "
        "mat_class_name = '냉장' returning 1");
    open(ShowMaterialInputForm);
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditLargeGroupSh")->currentText(), "소모품");
    ASSERT_GT(screen->grid().lineCount(), 0);
    // No material is out of use yet, so this empties the list. The filter is lifted again before
    // the dialog is opened.
    test::choose(*screen, "EditUseSearch", "N");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditUseSearch", "선택");
    test::inNextDialog([&](QWidget& dialog) {
        // The dialog reports one fault at a time, in the order large class, name, barcode, so each
        // step repairs the last one to reach the next.
        test::choose(dialog, "EditLargeGroup", "선택");
        EXPECT_EQ(press("BtnOK", &dialog), "대분류코드를 확인해주십시오.");
        test::choose(dialog, "EditLargeGroup", "소모품");
        EXPECT_EQ(press("BtnOK", &dialog), "자재명을 확인해주십시오.");
        // 대파 belongs to 식재료 while 소모품 is chosen here, so a name must be single across the classes.
        test::type(dialog, "EditProdNM", "대파");
        EXPECT_EQ(press("BtnOK", &dialog), "자재명이 이미 존재합니다.");
        test::type(dialog, "EditProdNM", "Sponge A");
        // Differs from the S10001 of 대파 in case alone and is still a duplicate.
        test::type(dialog, "EditBCD_NO", "s10001");
        EXPECT_EQ(press("BtnOK", &dialog), "바코드가 이미 존재합니다.");
        for (const auto& [box, text] : {std::pair("EditBCD_NO", "8801234567890123"),
                                        {"EditProdENNM", "sponge-of-cellulose-for-glasses-and-pans"},
                                        {"EditSPEC", "3개입"},
                                        {"EditMgrCD", "M1"},
                                        {"EditORGCD", "한국"},
                                        {"EditMFRCD", "부산"},
                                        {"EditBigo", "파란색"},
                                        {"EditWT", "11"},
                                        {"EditPURTOTAMT", "12.5"},
                                        {"EditSALTOTAMT", "13"},
                                        {"EditConsumer", "14"},
                                        {"EditValidDate", "15"},
                                        {"EditSfInvQty", "16"}})
            test::type(dialog, box, text);
        test::choose(dialog, "EditSN", "박스");
        test::choose(dialog, "EditTAXSW", "면세");
        test::choose(dialog, "EditINV_YN", "Y");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    command(Tool::New);
    EXPECT_EQ(screen->grid().currentRow()->text("mat_in_name"), "Sponge A");
    EXPECT_EQ(line(*screen, "cxGrid1", screen->grid().currentLine()),
              "0104|Sponge A|소모품|||3개입|박스|11|12.50|면세|13|M1|8801234567890123|" + day(0) +
                  "|사용|01|14");
    // The cast writes the whole row as text, in column order and with quotes around values that
    // contain a space, so a column added to the table changes this string. The chosen texts are
    // stored as codes: 소모품 as 0002, 박스 as 02, 면세 as 3, and 0000 for the missing middle and small
    // classes.
    EXPECT_EQ(ask("select m::text from erp_material_input m where mat_in_name = 'Sponge A'"),
              QString("(%1,0104,\"Sponge "
                      "A\",0002,0000,0000,3개입,02,11,01,12.5,3,13,M1,8801234567890123,%2,15,한국,부산,Y,"
                      "sponge-of-cellulose-for-glasses-and-pans,16,%2,파란색,14,01,,Y)")
                  .arg(store, day(0)));
    // Joins the current texts of several boxes, so that one comparison covers them.
    const auto choices = [](const QWidget& dialog, const QList<const char*>& boxes) {
        QStringList texts;
        for (const char* box : boxes)
            texts += test::find<QComboBox>(dialog, box)->currentText();
        return texts.join(' ');
    };
    const QList<const char*> classes{"EditLargeGroup", "EditMiddleGroup", "EditSmallGroup"};
    // A new dialog starts with the classes of the material saved last. The first pass sees those
    // of Sponge A and saves 생수 under three classes; the second pass sees these.
    for (const char* remembered : {"소모품 선택 선택", "주류·음료 병제품 냉장"}) {
        test::inNextDialog([&](QWidget& dialog) {
            EXPECT_EQ(choices(dialog, classes), remembered);
            for (const char* box : {"EditRegDT", "EditLastDate"})
                EXPECT_EQ(test::find<QLineEdit>(dialog, box)->text(), day(0)) << box;
            EXPECT_EQ(choices(dialog,
                              {"EditSN", "EditUnit", "EditTAXSW", "EditINV_YN", "EditUseYN", "EditBarKind"}),
                      "개 개 부가세별도 N Y 기본 라벨");
            EXPECT_EQ(test::find<QComboBox>(dialog, "EditBarKind")->count(), 3) << "its own labels";
            said();
            test::type(dialog, "EditProdNM", "sponge a");
            EXPECT_EQ(press("BtnOK", &dialog), "자재명이 이미 존재합니다.");
            test::type(dialog, "EditProdNM", "생수");
            test::choose(dialog, "EditLargeGroup", "주류·음료");
            test::choose(dialog, "EditMiddleGroup", "병제품");
            test::choose(dialog, "EditSmallGroup", "냉장");
            press("BtnOK", &dialog);
        });
        command(Tool::New);
    }

    // Changed after a year, it keeps the day on which it was entered.
    ask("update erp_material_input set (mat_in_date, mat_in_last_date, mat_in_weight_unit) = ('2020-01-05', "
        "'2020-01-05', '99') where mat_in_name = 'Sponge A' returning 1");
    test::choose(*screen, "EditLargeGroupSh", "소모품");
    screen->grid().goTo(lineOf(*screen, "cxGrid1", "Sponge A"));
    test::inNextDialog([&](QWidget& dialog) {
        // The unit 99 written above matches no choice in the box, so the dialog asks for one
        // before it saves.
        EXPECT_EQ(press("BtnOK", &dialog), "중량단위를 확인해주십시오.");
        test::choose(dialog, "EditUnit", "박스");
        // A barcode may be taken away again. The row below then has nothing between M1 and the
        // date.
        test::type(dialog, "EditBCD_NO", "");
        press("BtnOK", &dialog);
    });
    command(Tool::Save);
    // Against the row above, the weight unit went from 01 to 02 and the barcode is gone. The day
    // of entry stays at 2020-01-05, while the day of the last change is today.
    EXPECT_EQ(
        ask("select m::text from erp_material_input m where mat_in_name = 'Sponge A'"),
        QString("(%1,0104,\"Sponge A\",0002,0000,0000,3개입,02,11,02,12.5,3,13,M1,,2020-01-05,15,한국,부산,Y,"
                "sponge-of-cellulose-for-glasses-and-pans,16,%2,파란색,14,01,,Y)")
            .arg(store, day(0)));

    QString label;
    // The launcher outlives this test and would keep a lambda that refers to its local label. The
    // guard clears it however the test ends, also after a failed assertion.
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    // Stands in for the label dialog and notes what would be printed.
    launch::ShowBarCodePrint = [&](QWidget*, const launch::PriceLabel& shown) {
        label = QStringList{shown.store, shown.material, shown.name, shown.barcode, shown.price}.join(' ');
        return true;
    };
    open(ShowMaterialInputForm);
    screen->grid().goTo(lineOf(*screen, "cxGrid1", "Sponge A"));
    EXPECT_EQ(press("BtnBar"), "바코드가 등록되어 있지 않습니다.");
    // Takes effect on the screen opened next. 소모품 then lists nothing, and the drinks list those
    // that are sold.
    test::giveFranchiseKey(login.database, "F20090300002"); // lists only what its tills sell
    open(ShowMaterialInputForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    command(Tool::Excel);
    // The message is that of the Excel command before it. With no line in the list, BtnBar adds
    // none of its own.
    EXPECT_EQ(press("BtnBar"), "엑셀저장 할 데이터가 없습니다.");
    test::choose(*screen, "EditLargeGroupSh", "주류·음료");
    EXPECT_EQ(test::column(*screen, "cxGrid1", "mat_in_name"), (QStringList{"병맥주", "사이다", "소주"}));
    // A product marked as virtual drops out of the list, although its material is still in use.
    ask("update pi_master set virtual = 'Y' where store_idx = :store and prod_nm = '사이다' returning 1");
    screen->search();
    EXPECT_EQ(test::column(*screen, "cxGrid1", "mat_in_name"), (QStringList{"병맥주", "소주"}));
    press("BtnBar");
    // Store, material code, name, barcode and price, as handed to the launcher for the first line
    // of the list.
    EXPECT_EQ(label, store + " 0102 병맥주 S10102 5500");

    become("HEAD");
    // Called directly and not through open(), since a user from head office gets a message instead
    // of a screen.
    ShowMaterialInputForm();
    EXPECT_EQ(said(), "열람 권한이 없습니다.");
}

TEST_F(StoreStock, ASuppliersNumbersKeepTheirParts)
{
    open(ShowCompanyInputForm);
    EXPECT_EQ(test::column(*screen, "GridLargeGroup", "com_in_name"),
              (QStringList{"새벽시장 채소", "한강주류", "한길주방"}));
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditDate")->text(), day(0));
        EXPECT_EQ(press("BtnOK", &dialog), "거래처명을 확인해주십시오.");
        // The address search is a dialog on top of this one, so the press has to happen inside
        // inDialog.
        test::inDialog([&] { press("BtnFind", &dialog); },
                       [](QWidget& addresses) { EXPECT_EQ(addresses.objectName(), "TfmPostCodeSearch"); });
        test::type(dialog, "EditProdNM", "한길주방");
        EXPECT_EQ(press("BtnOK", &dialog), "거래처명이 존재합니다.");
        test::type(dialog, "EditProdNM", "바다C");
        // Filling the middle part alone shows that the number keeps its empty parts: the list
        // gives -45- and not 45.
        test::type(dialog, "EditBNLicense2", "45");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    command(Tool::New);
    EXPECT_EQ(line(*screen, "GridLargeGroup", screen->grid().currentLine()),
              "0004|바다C||-45-|개인|사용|-|||||||||||||||" + day(0));
    // An old day of entry makes it visible whether the later change overwrites it.
    ask("update erp_company_input set com_in_date = '2020-01-05' where com_in_name = '바다C' returning 1");
    // The name differs in case alone and is refused. No row is added, so 바다C is still current for
    // the Save below.
    test::inNextDialog([&](QWidget& dialog) {
        test::type(dialog, "EditProdNM", "바다c");
        EXPECT_EQ(press("BtnOK", &dialog), "거래처명이 존재합니다.");
    });
    command(Tool::New);
    test::inNextDialog([&](QWidget& dialog) {
        // The first part joins the 45 entered earlier and gives 123-45-, while the registration
        // number with its first part alone reads 110111-.
        for (const auto& [box, text] : {std::pair("EditBNLicense1", "123"),
                                        {"EditCeoName", "김바다"},
                                        {"EditRegistrationNb1", "110111"},
                                        {"EditBNType", "도매"},
                                        {"EditBNCondition", "수산물"},
                                        {"EditUseCode", "B7"},
                                        {"EditRes", "박담당"},
                                        {"EditResTel", "010-1"},
                                        {"EditTel", "02-2"},
                                        {"EditFax", "02-3"},
                                        {"EditEmail", "sea@x.kr"},
                                        {"EditPost", "06901"},
                                        {"EditAddress", "노량진로 1"},
                                        {"EditDetailAdd", "2층"},
                                        {"EditBank", "수협"},
                                        {"EditAccNum", "11-22"},
                                        {"EditREMARK", "새벽 배송"}})
            test::type(dialog, box, text);
        // Appears in the list as 법인, and 미사용 from the next line as 중지.
        test::click(dialog, "EditBizKind2");
        test::choose(dialog, "EditUseYN", "미사용");
        press("BtnOK", &dialog);
    });
    command(Tool::Save);
    EXPECT_EQ(line(*screen, "GridLargeGroup", screen->grid().currentLine()),
              "0004|바다C|김바다|123-45-|법인|중지|110111-|도매|수산물|박담당|010-1|02-2|02-3|sea@x.kr|새벽 "
              "배송|06901|노량진로 1|2층|수협|11-22|B7|2020-01-05");
}

TEST_F(StoreStock, AnotherSupplierBeginsANewPrice)
{
    open(ShowMaterialCostInputForm);
    // Nothing is chosen yet. The message is followed by a jump to the grid where the choice is
    // missing.
    EXPECT_EQ(press("BtnSave"), "거래처를 선택하여 주십시오.");
    EXPECT_TRUE(test::gridOf(*screen, "GridCompany").hasFocus());
    // A click on an existing price loads it for correction, so the next save changes it instead of
    // adding one.
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "0");
    EXPECT_EQ(press("BtnSave"), "구매단가을 입력하여 주십시오.");
    // The repeated Enter leads on from the field to the save. One message shows that the price was
    // saved once.
    test::type(*screen, "EditMatCost", "3333\n\n\n");
    EXPECT_EQ(said(), "수정이 성공하였습니다.");
    // Choosing a material starts a new entry with the price from the material itself, ready to be
    // typed over.
    test::clickCell(*screen, "GridMaterial", 0, "mat_in_name");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditMatCost")->text(), "3500") << "its own purchase price";
    EXPECT_TRUE(test::find(*screen, "EditMatCost")->hasFocus());
    test::clickCell(*screen, "GridCompany", 2, "com_in_name");
    // Loaded values do not count as changes, so nothing is asked.
    EXPECT_TRUE(screen->mayDropChanges());
    EXPECT_EQ(said(), "") << "nothing has been typed";
    // Starts from an existing price and then takes another supplier by keyboard, which turns the
    // correction into a new price.
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    test::gridOf(*screen, "GridCompany").goTo(1);
    test::gridOf(*screen, "GridCompany").setFocus();
    test::keys("\n");
    test::type(*screen, "EditMatCost", "3600");
    // A refresh must keep the chosen material, the supplier and the typed price.
    screen->refresh(2);
    for (const auto& [box, name] : {std::pair("EditMatName", "대파"), {"EditComName", "한길주방"}})
        EXPECT_EQ(test::find<QComboBox>(*screen, box)->currentText(), name);
    // The message speaks of a registration, not of a correction as before.
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditDate")->text(), ask("select current_date"));
    EXPECT_EQ(test::column(*screen, "GridMatCost", "mc_mat_pu_cost"),
              (QStringList{"3,333", "3,500", "3,600"}));
    // The corrected 3,333 keeps its old date, while the new 3,600 carries today's. The number in
    // the third column counts within one material and supplier, so 한길주방 starts at 1 again.
    EXPECT_EQ(table(*screen, "GridMatCost"),
              QString("대파|새벽시장 채소|1|3,333|사용|%2|2\n대파|새벽시장 "
                      "채소|2|3,500|사용|%1|3\n대파|한길주방|1|3,600|사용|%1|12")
                  .arg(day(0), day(100)));
    EXPECT_EQ(line(*screen, "GridCompany", 2), "0003|한강주류|||사용|법인||||||||||||||||" + day(90));
    EXPECT_EQ(line(*screen, "GridMaterial", 0),
              "0001|대파|식재료|채소류||1개|Y|01|1|3,500|3|7,000|0001|S10001|" + day(240));
    EXPECT_EQ(line(*screen, "GridMaterial", 5),
              "0101|소주|주류·음료|병제품|냉장|1병|Y|01|1|1,500|2|5,000||S10101|" + day(90));
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    // This button deletes the current price, whatever its name suggests.
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    // With 3,500 deleted, 3,333 is what remains for 대파 from 새벽시장 채소.
    EXPECT_EQ(ask("select store_supplier_price(:store, '0001', '0001')"), "3333");
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "4444");
    // Clicking the supplier that is already set is no change: no question comes up and the typed
    // 4444 stays.
    test::clickCell(*screen, "GridCompany", 0, "com_in_name"); // the one whose price it is
    EXPECT_EQ(said() + test::find<QLineEdit>(*screen, "EditMatCost")->text(), "4444");
    // The one prepared answer keeps the entry at the first click. The second click finds none left
    // and gives the entry up, which brings back the material's own 3500.
    messages.answers = {2};
    for (const char* price : {"4444", "3500"}) { // first it is kept, then given up
        test::clickCell(*screen, "GridCompany", 2, "com_in_name");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "EditMatCost")->text(), price);
    }
    said();
    // The list leaves out suppliers that are not in use until the filter is set to 선택, as the
    // second search for 한 shows.
    ask("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '한길주방' returning 1");
    press("bsSkinButton1");
    EXPECT_EQ(test::column(*screen, "GridCompany", "com_in_name"),
              (QStringList{"새벽시장 채소", "한강주류"}));
    test::type(*screen, "EditComNMSh", "한\n");
    EXPECT_EQ(test::column(*screen, "GridCompany", "com_in_name"), QStringList{"한강주류"});
    test::choose(*screen, "EditComUseYN", "선택");
    press("bsSkinButton1");
    EXPECT_EQ(test::column(*screen, "GridCompany", "com_in_name"), (QStringList{"한길주방", "한강주류"}));
    // This is why 두 finds nothing below, although 두부 still exists.
    ask("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부' returning 1");
    classifyDrinks();
    expectLeft(*screen, "BtnSearch", "GridMaterial",
               {{"EditMatNMSh", "두", ""},
                {"EditMatNMSh", "행", "행주"},
                {"EditBCD_Search", "S10002", "애호박"},
                {"EditLargeGroupSh", "주류·음료", "소주 병맥주 사이다"},
                {"EditMiddleGroupSh", "병제품", "소주 사이다"},
                {"EditSmallGroupSh", "냉장", "소주"}});
    tenant().exec("delete from erp_company_input");
    // The open screen has to get through a refresh with no supplier left.
    screen->refresh(1);
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(press("BtnSave"), "거래처등록을 먼저하여 주십시오.");
    tenant().exec("delete from erp_material_input");
    open(ShowMaterialCostInputForm);
    // Both tables are empty now and the materials are reported, so they are checked before the
    // suppliers.
    EXPECT_EQ(press("BtnSave"), "자재등록을 먼저하여 주십시오.");
}

TEST_F(StoreStock, ARecipeHoldsEachMaterialOnceAndKeepsItsDecimals)
{
    // Fills columns of the first dish that the comparison of its whole line further down would
    // otherwise not cover.
    ask("update pi_master set (bcd_no, sn, wt, wt_unit_price, reg_dt) = ('880', '77', 2, 3, '2020-01-05') "
        "where "
        "store_idx = :store and prod_cd = '000001' returning 1");
    open(ShowRecipeInputForm);
    screen->activateWindow();
    // Focus and key events below go to the active window, so the test stops here if it does not
    // become active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(screen));
    // Enter saves the rate of the current line, and the Tab that follows must not save it again:
    // one message is expected.
    test::type(*screen, "EditRate", "50\n");
    QTest::keyClick(screen->focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(said(), "수정이 성공하였습니다.");
    // 0.1 x 3,500 = 350, of which the rate of 50 leaves 175.
    EXPECT_EQ(shown("대파", "ratecost", "QueryReMaste"), "175");

    EXPECT_EQ(test::column(*screen, "QueryReMaste", "mat_in_name"), (QStringList{"대파", "애호박", "두부"}));
    // Choosing a dish begins a new line, which has no amount yet.
    test::clickCell(*screen, "QueryProdMaste", 0, "prod_nm");
    EXPECT_EQ(press("BtnSave"), "사용량을 입력하여 주십시오.");
    test::clickCell(*screen, "QueryMatMaste", 1, "mat_in_name");
    EXPECT_TRUE(screen->mayDropChanges());
    EXPECT_EQ(said(), "") << "nothing has been typed";
    test::clickCell(*screen, "QueryProdMaste", 0, "prod_nm");
    test::type(*screen, "EditAmount", "0.125");
    // The amount is accepted now, so the missing material is reported and its grid gets the focus.
    // Choosing one leads back to the amount.
    EXPECT_EQ(press("BtnSave"), "자재를 선택하여 주십시오.");
    EXPECT_TRUE(test::gridOf(*screen, "QueryMatMaste").hasFocus());
    test::clickCell(*screen, "QueryMatMaste", 0, "mat_in_name");
    EXPECT_TRUE(test::find(*screen, "EditAmount")->hasFocus());
    test::type(*screen, "EditRate", "0");
    EXPECT_EQ(press("BtnSave"), "수율을 입력하여 주십시오.");
    test::type(*screen, "EditRate", "100");
    // The material is 대파, which the dish already holds. The duplicate is reported last, after
    // amount, material and rate have passed.
    EXPECT_EQ(press("BtnSave"), "이미 등록된 자재입니다! 다른 자재를 선택하여 주십시오.");
    // Row 4 is 행주, chosen with Enter instead of a click. The amount typed before the refusals is
    // kept and saved with it.
    test::gridOf(*screen, "QueryMatMaste").goTo(4);
    test::gridOf(*screen, "QueryMatMaste").setFocus();
    test::keys("\n");
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    // All three decimals survive: 0.125 x 7,700 = 962.5. Changing the rate of 대파 did not move its
    // date, and the new line has today's.
    EXPECT_EQ(table(*screen, "QueryReMaste"), QString(R"(1|우렁된장찌개|대파|0.1|50|3,500|175|사용|%2
2|우렁된장찌개|애호박|0.2|100|2,200|440|사용|%2
3|우렁된장찌개|두부|0.3|100|1,800|540|사용|%2
4|우렁된장찌개|행주|0.125|100|7,700|962.5|사용|%1)")
                                                  .arg(day(0), day(200)));
    for (const auto& [box, name] : {std::pair("EditMatName", "행주"), {"EditProdName", "우렁된장찌개"}})
        EXPECT_EQ(test::find<QComboBox>(*screen, box)->currentText(), name);
    EXPECT_EQ(line(*screen, "QueryProdMaste", 0),
              "식사|찌개|장찌개|우렁된장찌개|9,000|Y|Soybean Paste Stew|000001|2020-01-05|880|77|2|3");
    EXPECT_EQ(line(*screen, "QueryMatMaste", 0),
              "0001|대파|식재료|채소류||1개|01|1|3,500|3|7,000|0001|S10001|" + day(240) + "|Y|01|7,700");
    test::picture(*screen, "store-recipes");
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    EXPECT_TRUE(test::gridOf(*screen, "QueryReMaste").hasFocus()); // Enter deletes no other row

    // With no recipe left, the next entry is the first line of its dish, and it has to survive a
    // refresh like any other.
    ask("delete from erp_recipe_input where store_idx = :store returning 1");
    command(Tool::Refresh);
    test::clickCell(*screen, "QueryMatMaste", 0, "mat_in_name");
    test::type(*screen, "EditAmount", "7");
    command(Tool::Refresh);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "7") << "the first of its dish";
    // Another dish drops the typed amount, which belonged to the one before.
    test::clickCell(*screen, "QueryProdMaste", 1, "prod_nm");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "0");

    test::type(*screen, "EditMatNMSh", "행주");
    // Leaving the field with Tab is enough to search; no button is pressed.
    QTest::keyClick(test::find(*screen, "EditMatNMSh"), Qt::Key_Tab);
    EXPECT_EQ(test::column(*screen, "QueryMatMaste", "mat_in_name"), QStringList{"행주"});
    // 행주 is out of use from here on, so the search for 행 below finds nothing.
    ask("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '행주' returning 1");
    ask("update pi_master set use_yn = 'N' where store_idx = :store and prod_cd = '000018' returning 1");
    classifyDrinks();
    expectLeft(*screen, "BtnSearch2", "QueryMatMaste",
               {{"EditMatNMSh", "행", ""},
                {"EditMatBarSh", "S10002", "애호박"},
                {"EditLargeGroupMat", "주류·음료", "소주 병맥주 사이다"},
                {"EditMiddleGroupMat", "병제품", "소주 사이다"},
                {"EditSmallGroupMat", "냉장", "소주"}});
    // The names are joined by spaces, so 점주특선 순두부 is one dish, found by the 주 in its first word.
    // The last argument names the column to read, since this grid lists dishes and not materials.
    expectLeft(*screen, "BtnSearch", "QueryProdMaste",
               {{"EditProdNMSh", "주", "소주 점주특선 순두부"}, {"EditProdUseYN", "N", "비빔냉면 병맥주"}},
               "prod_nm");
    // Goes back to the dishes in use, because the check before left the filter at N.
    test::choose(*screen, "EditProdUseYN", "Y");
    expectLeft(*screen, "BtnSearch", "QueryProdMaste",
               {{"EditLargeGroupSh", "주류·음료", "누리막걸리 소주 사이다 매실차 공기밥"},
                {"EditMiddleGroupSh", "주류", "누리막걸리 소주"},
                {"EditSmallGroupSh", "소주", "소주"}},
               "prod_nm");
}
