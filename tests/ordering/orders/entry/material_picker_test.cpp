#include "common/dm.h"
#include "common/options.h"
#include "ordering/orders/entry/U_EcmJajeMasterSelect.h"
#include "ordering/orders/order_road.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "support/screen.h"
#include "support/workbook.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QFileDialog>
#include <QLabel>
#include <QTemporaryDir>
#include <QTest>

using namespace ordering::orders;

// 강남점 orders from the demo chain's list of materials.
class MaterialPicker : public testing::Test {
  protected:
    MaterialPicker()
    {
        BaljuShowMoneyFranchiseOption.set(0);
        orderElsewhere();
    }

    // Opens the picker, lets `act` work in it and closes it. True when lines were added.
    bool pick(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([&](QWidget& dialog) {
            act(dialog);
            test::click(dialog, "BtnClose");
        });
        const QString elsewhere = orderedElsewhere();
        const bool isAdded = ShowMaterialPicker(entry);
        EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
        return isAdded;
    }
    static void chooseUnit(QWidget& dialog, const char* material, const char* unit)
    {
        test::whenDialogOpens([unit](QWidget& units) { test::click(units, unit); });
        test::doubleClick(dialog, "DBAdvGrid1", test::lineOf(dialog, material), "unit_gubun_text");
    }
    static QString row(QWidget& dialog, const char* material)
    {
        QStringList cells;
        for (const char* field :
             {"unit_qty", "unit_gubun_text", "grelease_price", "gmoney_sum", "gtax_sum", "gtotal_sum"})
            cells += test::cell(dialog, "DBAdvGrid1", test::lineOf(dialog, material), field);
        return cells.join(' ');
    }
    QString lines() const
    {
        return ask(R"(
            select string_agg(concat_ws(' ', jaje_name, l.unit_gubun, trim_scale(l.unit_qty), trim_scale(l.jaje_qty),
                                        total_sum::float, balju_idx), ', ' order by jaje_name)
            from erp_store_balju_list_temp l join ecm_jaje_master using (franchise_idx, jaje_code)
            where group_temp_idx = 'G1')");
    }

    QString said() { return std::exchange(messages.texts, {}).join('|'); }

    const test::Login login{"HEAD", &test::sharedDemo};
    test::Messages messages;
    Entry entry{.isNew = true, .voucher = "V1", .group = "G1", .store = "I24010200001", .orderKind = "A"};
};

TEST_F(MaterialPicker, CountsWhatIsTyped)
{
    pick([this](QWidget& dialog) {
        const int line = test::lineOf(dialog, "누리된장"); // 14 kg at 46,000, tax on top
        test::typeCell(dialog, "DBAdvGrid1", line, "unit_qty", "2");
        EXPECT_EQ(::line(dialog, "DBAdvGrid1", line), "누리된장|2|통|14kg|46,000|92,000|9,200|101,200");
        EXPECT_EQ(test::gridOf(dialog).currentLine(), line);
        EXPECT_EQ(test::gridOf(dialog).currentField(), "unit_qty");
        test::typeCell(dialog, "DBAdvGrid1", line, "grelease_price", "50,000");
        test::typeCell(dialog, "DBAdvGrid1", line, "unit_qty", "-x"); // nothing that one could type
        EXPECT_EQ(said(), "숫자를 확인해주십시오.");
        EXPECT_EQ(row(dialog, "누리된장"), "2 통 50,000 100,000 10,000 110,000");
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "냉면육수"), "unit_qty",
                       "1.5"); // tax included
        const grid::Model& model = test::gridOf(dialog).model();
        EXPECT_EQ(model.footerText(model.columnOf("unit_qty")), "73"); // base quantities: 28 kg and 45 bags
        EXPECT_EQ(model.footerText(model.columnOf("gtotal_sum")), "149,600");
        test::picture(dialog, "material_picker");
    });
}

TEST_F(MaterialPicker, AUnitOfWeightCostsItsShare)
{
    pick([](QWidget& dialog) {
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "grelease_price", "50,000");
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "unit_qty", "2");
        chooseUnit(dialog, "누리된장", "BtnUnit2");
        EXPECT_EQ(row(dialog, "누리된장"), "2 kg 3,571 7,143 714 7,857");
    });
}

TEST_F(MaterialPicker, SavedQuantitiesBecomeLinesAndAddUpInTheUnitOfTheFirst)
{
    EXPECT_TRUE(pick([](QWidget& dialog) {
        const auto save = [&](const char* paste, const char* broth, const char* unitOfPaste,
                              const char* unitOfBroth) {
            chooseUnit(dialog, "누리된장", unitOfPaste);
            chooseUnit(dialog, "냉면육수", unitOfBroth);
            test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "unit_qty", paste);
            test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "냉면육수"), "unit_qty", broth);
            test::click(dialog, "BtnSave");
        };
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "grelease_price", "50,000");
        save("2", "1.5", "BtnUnit2", "BtnUnit1");
        EXPECT_EQ(row(dialog, "냉면육수"), "0 박스 26,400 0 0 0") << "ready for more";
        save("3", "3", "BtnUnit1", "BtnUnit2");
    }));
    EXPECT_EQ(lines(), "냉면육수 R 1.6 48 42240 V1, 누리된장 W 44 44 172857.14285714287 V1");
}

TEST_F(MaterialPicker, WhatIsNotSavedIsAskedAboutAndLeftOut)
{
    EXPECT_FALSE(pick([](QWidget& dialog) { test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", "1"); }));
    EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
    EXPECT_EQ(lines(), "");
    EXPECT_EQ(ask("select count(*) from erp_jaje_master_temp where group_temp_idx <> 'ANOTHER'"), "0");
}

TEST_F(MaterialPicker, QuantitiesAreTypedDownTheList)
{
    pick([](QWidget& dialog) {
        QTableView& table = test::gridOf(dialog).table();
        test::gridOf(dialog).goTo(0, test::gridOf(dialog).model().columnOf("unit_qty"));
        for (const Qt::Key key : {Qt::Key_3, Qt::Key_4, Qt::Key_5}) {
            QTest::keyClick(&table, key);
            QTest::keyClick(table.viewport()->findChild<QLineEdit*>(), Qt::Key_Down);
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "unit_qty").mid(0, 4),
                  QStringList({"3", "4", "5", "0"}));
        EXPECT_EQ(test::gridOf(dialog).currentLine(), 3);
    });
}

TEST_F(MaterialPicker, OffersWhatTheStoreMayOrder)
{
    using Change = std::function<void(Entry&)>;
    const auto asStore = [] { test::become(LoginKind::Store, "F11062000001", "I24010200001"); };
    test::addNeighbour();
    const struct {
        const char *what, *material;
        bool isOffered;
        Change change = {};
        const char* sql = ""; // also holds for the cases below
    } cases[] = {
        {"as it is", "차돌박이", true},
        {"barred by another franchise",
         "차돌박이",
         true,
         {},
         "update ecm_jaje_store set store_idx = 'I24010200001' where store_idx = 'I24010200003' and "
         "franchise_idx = 'FX'"},
        {"barred for the store",
         "차돌박이",
         false,
         {},
         "update ecm_jaje_store set store_idx = 'I24010200001' where store_idx = 'I24010200003' and "
         "franchise_idx <> 'FX'"},
        {"of another brand", "무", false, [](Entry& entry) { entry.store = "I24010200006"; }},
        {"no longer supplied", "위생장갑", false},
        {"not carried by a course of another franchise",
         "쌈채소 모둠",
         true,
         {},
         "update ecm_jaje_baesongcourse set baesongcourse_code = '001' where franchise_idx = 'FX'"},
        {"carried by the course again",
         "쌈채소 모둠",
         true,
         {},
         "update ecm_jaje_baesongcourse set baesongcourse_code = '001', baesongcourse_type = 'N'"},
        {"not carried by the course",
         "쌈채소 모둠",
         false,
         {},
         "update ecm_jaje_baesongcourse set baesongcourse_type = 'Y'"},
        {"which returns don't mind", "쌈채소 모둠", true,
         [](Entry& entry) { entry.kind = EntryKind::Return; }},
        {"of the voucher's centre", "콜라 캔", false,
         [](Entry& entry) {
             entry.isNew = false;
             entry.center = "001";
             BaljuCenterOption.set(1);
         }},
        {"of the centre that the caller holds", "콜라 캔", false,
         [](Entry& entry) { entry.heldCenter = "001"; }},
        {"with a calendar: Sunday morning", "보리굴비", true,
         [&](Entry& entry) {
             asStore();
             entry.opened = QDateTime({2024, 6, 2}, {9, 0});
         }},
        {"with a calendar: Saturday",
         "보리굴비",
         false,
         {},
         "insert into edm_balju_jaje (franchise_idx, jaje_code, store_po_week_day, from_time_start, "
         "from_time_end) "
         "select 'FX', jaje_code, '토', '00:00:00', '23:59:59' from ecm_jaje_master "
         "where jaje_name in ('보리굴비', '무') and franchise_idx = 'FX'"},
        {"with a calendar of another franchise", "무", true},
        {"with a calendar, for a saved order", "보리굴비", false,
         [](Entry& entry) {
             entry.isNew = false;
             entry.opened = QDateTime({2024, 6, 2}, {9, 0});
         }},
        {"beside the only one of an order with its calendar", "무", false,
         [](Entry& entry) { entry.onlyMaterial = "10006"; }},
        {"the only one of an order with its calendar", "보리굴비", true,
         [](Entry& entry) {
             entry.isNew = false;
             entry.onlyMaterial = "10006";
         }},
        {"without a calendar, outside the window", "무", false,
         [](Entry& entry) { entry.isOutsideWindow = true; }},
    };
    for (const auto& [what, material, isOffered, change, sql] : cases) {
        Entry changed = entry;
        changed.opened = QDateTime({2024, 6, 1}, {12, 0}); // a Saturday
        if (change) change(changed);
        if (*sql) tenant().exec(sql);
        offerMaterials(changed, {});
        EXPECT_EQ(
            ask("select count(*) from erp_jaje_master_temp where jaje_name = :name", {{"name", material}}),
            isOffered ? "1" : "0")
            << what;
        tenant().exec("delete from erp_jaje_master_temp");
    }
}

// Sunday to Monday noon for Tuesday, Wednesday to Thursday noon for Friday; another one on Friday for Monday.
TEST_F(MaterialPicker, CalendarsOpenForTheirDayOfDelivery)
{
    tenant().exec(R"(
        insert into edm_balju_jaje (franchise_idx, jaje_code, store_po_week_day, from_time_start, from_time_end, store_delivery_week_day)
        values ('F11062000001', '10007', '금', '00:00:00', '23:59:59', '월'))");
    EXPECT_EQ(ask(R"(
        select string_agg(concat(moment::date, '>', chulgo_date), ' ' order by moment)
        from unnest('{2024-06-02 09:00,2024-06-03 11:59,2024-06-03 12:01,2024-06-05 10:00,2024-06-07 10:00}'::timestamp[]) moment,
             open_material_days('F11062000001', moment))"),
              "2024-06-02>2024-06-04 2024-06-03>2024-06-04 2024-06-05>2024-06-07 "
              "2024-06-07>2024-06-10");
}

// The kind of order decides on the prices; units other than the release unit cost their share of it.
TEST_F(MaterialPicker, PricesFollowStoreAndKind)
{
    tenant().script(R"(
        update directory.edm_store_erp set chulgodanga_type = '2';
        update ecm_jaje_master set release_price2 = 2000, release_price6 = 6000, release_price8 = 8000, buy_price1 = 10,
                                   buy_price2 = 20, release_weight = case jaje_name when '무' then 0 else 4 end,
                                   unit_gubun = case jaje_name when '묵은지' then 'R' else 'W' end)");
    for (const auto& [kind, prices] : {std::pair{"A", "500 10 20, 2000 10 20, 2000 10 20"},
                                       {"H", "1500 0 0, 6000 0 0, 6000 0 0"},
                                       {"I", "2000 20 10, 8000 20 10, 8000 20 10"}}) {
        entry.orderKind = kind;
        offerMaterials(entry, {});
        EXPECT_EQ(ask(R"(
            select string_agg(concat_ws(' ', trim_scale(release_price), buy_price1, buy_price2), ', ' order by jaje_name desc)
            from erp_jaje_master_temp where jaje_name in ('묵은지', '무', '새송이버섯'))"),
                  prices);
        tenant().exec("delete from erp_jaje_master_temp");
    }
}

TEST_F(MaterialPicker, ClassesNarrowTheListAndEachOther)
{
    tenant().exec("update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '음료'");
    pick([](QWidget& dialog) {
        EXPECT_EQ(test::find<QComboBox>(dialog, "OptionJajePI1")->findText("음료"), -1);
        test::choose(dialog, "OptionJajePI1", "김치·장류");
        test::choose(dialog, "OptionJajePI2", "장류");
        EXPECT_GT(test::gridOf(dialog).lineCount(), 20); // nothing is searched yet
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "jaje_name"), QStringList({"누리된장", "비빔고추장"}));
    });
}

TEST_F(MaterialPicker, NamesAndBarcodesFindMaterials)
{
    pick([](QWidget& dialog) {
        test::type(dialog, "OptionJajeNM", "고추\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "jaje_name"), QStringList({"비빔고추장"}));
        EXPECT_EQ(test::find<QLineEdit>(dialog, "OptionJajeNM")->text(), "");
        test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", "1"); // the row is read again by what was asked
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "gtotal_sum"), QStringList({"54,450"}));
        test::type(dialog, "OptionBarcode", "801148\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "jaje_name"), QStringList({"누리된장"}));
    });
}

TEST_F(MaterialPicker, StandsByClassAndCodeWhenToldSo)
{
    GoodsSortOption.set(1);
    tenant().exec(
        "update ecm_jaje_master m set jaje_l1_cd = o.jaje_l1_cd from ecm_jaje_master o "
        "where m.jaje_name = '무' and o.jaje_name = '콜라 캔' and o.franchise_idx = m.franchise_idx");
    pick([](QWidget& dialog) {
        const QStringList names = test::column(dialog, "DBAdvGrid1", "jaje_name");
        EXPECT_EQ(names.filter(QRegularExpression("^(누리된장|무|묵은지)$")).join(' '), "묵은지 누리된장 무")
            << "by class and code";
    });
}

TEST_F(MaterialPicker, AnotherOfferTakesThePlaceOfQuantitiesOnlyWhenTold)
{
    pick([this](QWidget& dialog) {
        const auto* use = test::find<QComboBox>(dialog, "OptionJajeUse");
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "unit_qty", "1");
        messages.answers = {2};
        for (const char* shown : {"사용 1", "전체 0"}) {
            test::choose(dialog, "OptionJajeUse", "전체");
            EXPECT_EQ(use->currentText() + ' ' + row(dialog, "누리된장").section(' ', 0, 0), shown);
        }
    });
    EXPECT_EQ(messages.texts.size(), 2) << "nothing is left to ask about";
}

TEST_F(MaterialPicker, TakesWhatTheStoreUsuallyOrders)
{
    entry.shipDay = {2030, 3, 15};
    tenant().script(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, jeonpyo_kind, chulgo_date)
        select i, 'I24010200001', 'C', case i when 4 then 'G' else 'A' end, date '2030-03-15' - i * 7
        from generate_series(0, 9) i;
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, jeonpyo_kind, chulgo_date)
        values ('11', 'I24010200002', 'C', 'A', '2030-03-01'), ('12', 'I24010200001', 'Y', 'A', '2030-03-01'),
               ('13', 'I24010200001', 'C', 'B', '2030-03-01'), ('14', 'I24010200001', 'C', 'A', '2030-03-02');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty)
        select i, week, jaje_code, unit, qty
        from (values (1, 1, '묵은지', 'R', 5), (2, 6, '묵은지', 'R', 2), (3, 8, '묵은지', 'R', 2), (4, 9, '묵은지', 'R', 99),
                     (5, 0, '묵은지', 'R', 99), (6, 2, '무', 'R', 3), (7, 4, '무', 'R', 4), (8, 3, '깐마늘', 'R', 1),
                     (9, 1, '깐마늘', 'W', 4), (12, 1, '위생장갑', 'R', 4), (13, 2, '위생장갑', 'R', 4),
                     (10, 1, '누리된장', 'W', 5), (11, 2, '누리된장', 'W', 5), (14, 11, '무', 'R', 99), (15, 12, '무', 'R', 99),
                     (16, 13, '무', 'R', 99), (17, 14, '무', 'R', 99)) l (i, week, name, unit, qty)
        join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001';
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name) -- the code means another thing elsewhere
        select 'FX', jaje_code, '새우' from ecm_jaje_master where jaje_name = '무' and franchise_idx = 'F11062000001')");
    pick([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& list) {
            test::picture(list, "usual_quantities");
            EXPECT_EQ(test::column(list, "DBAdvGrid3", "jaje_name"),
                      QStringList({"누리된장", "무", "묵은지"}));
            EXPECT_EQ(test::captioned(list, "DBAdvGrid3", 1),
                      "자재명 무|4주 건수 2|4주 수량 7|8주 건수 2|8주 수량 7|기준 4주|적용 수량 4");
            EXPECT_EQ(test::captioned(list, "DBAdvGrid3", 2),
                      "자재명 묵은지|4주 건수 1|4주 수량 5|8주 건수 3|8주 수량 9|기준 8주|적용 수량 3");
            test::click(list, "BtnOK");
        });
        test::click(dialog, "OptionAutoCalc");
        EXPECT_EQ(row(dialog, "무").section(' ', 0, 0), "4");
        EXPECT_EQ(row(dialog, "묵은지").section(' ', 0, 0), "3");
        EXPECT_EQ(row(dialog, "누리된장"), "5 kg 3,286 16,429 1,643 18,071");
    });
    EXPECT_EQ(messages.texts.mid(1), QStringList({"3 건이 적용되었습니다.",
                                                  "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?"}));
}

class OrderLineImport : public MaterialPicker {
  protected:
    // Chooses a file in the dialog that the button opens.
    static void import(QWidget& dialog, const QString& path)
    {
        test::whenDialogOpens([&](QWidget& files) {
            static_cast<QFileDialog&>(files).selectFile(path);
            static_cast<QDialog&>(files).accept();
        });
        test::click(dialog, "BtnExcelIn");
    }
    QString write(const QList<QStringList>& lines) const
    {
        return test::writeWorkbook(folder.filePath("order.xlsx"),
                                   QList<QStringList>{{"번호", "바코드", "자재코드", "수량"}} + lines);
    }
    static QString counts(QWidget& dialog)
    {
        QStringList counts;
        for (const char* name : {"LblCount1", "LblCount2", "LblCount3"})
            counts += test::find<QLabel>(dialog, name)->text();
        return counts.join(' ').remove(QRegularExpression("<[^>]*>"));
    }
    QTemporaryDir folder;
};

TEST_F(OrderLineImport, ChecksEveryLineAndAddsTheGoodOnes)
{
    const auto material = [](const char* field, const char* name) {
        return ask(
            "select :field from ecm_jaje_master where jaje_name = :name and franchise_idx = 'F11062000001'",
            {{"field", db::Name(field)}, {"name", name}});
    };
    const QString soy = material("jaje_code", "누리된장"), radish = material("barcode_no", "무");
    tenant().exec("update ecm_jaje_master set barcode_no = '880' where jaje_name in ('돼지 목살', '깐마늘')");
    const QString path = write({{"1", "", soy, "1.5"},
                                {"2", radish, "없음", "1,200"},
                                {"3", "880", "", "1"},
                                {"4", "", "", "abc"},
                                {"5", "999", "", ""},
                                {"6", "", soy, ""},
                                {"7", "", soy, "-3"},
                                {},
                                {"8", radish, soy, "2"}});
    pick([&](QWidget& dialog) {
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, "누리된장"), "unit_qty", "1");
        test::click(dialog, "BtnExcelIControl");
        import(dialog, path);
        test::picture(dialog, "order_line_import");
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  QStringList({"정상", "정상", "바코드중복", "바코드미기입,수량오타", "바코드없음,수량미기입",
                               "수량미기입", "수량오타", "정상"}));
        EXPECT_EQ(test::column(dialog, "GridExcel", "jaje_name"),
                  QStringList({"누리된장", "무", "", "", "", "누리된장", "누리된장", "누리된장"}));
        EXPECT_EQ(test::column(dialog, "GridExcel", "quantity"),
                  QStringList({"1.5", "1,200", "1", "abc", "", "", "-3", "2"}));
        EXPECT_EQ(line(dialog, "GridExcel", 1).replace(radish, "880"), "2|880|없음|1,200|정상|10010|무");
        EXPECT_EQ(marked(dialog, "GridExcel", 2) + ' ' + marked(dialog, "GridExcel", 6),
                  "입력바코드 상태 입력수량 상태");
        EXPECT_EQ(counts(dialog), "8 3 5");
        test::click(dialog, "BtnInsert");
        EXPECT_EQ(row(dialog, "누리된장").section(' ', 0, 0), "4.5");
        EXPECT_EQ(row(dialog, "무").section(' ', 0, 0), "1,200");
        EXPECT_FALSE(test::find(dialog, "BtnInsert")->isEnabled());
    });
    EXPECT_EQ(messages.texts.mid(0, 2),
              QStringList({"오류가 존재합니다. 저장하시겠습니까?", "저장에 성공하였습니다."}));
}

TEST_F(OrderLineImport, RefusesADamagedFile)
{
    const QString path = write({{"1", "", "10001", "1"}});
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::ReadWrite) && file.resize(file.size() / 2));
    file.close();
    pick([&](QWidget& dialog) {
        import(dialog, path);
        EXPECT_EQ(counts(dialog), "0 0 0");
        EXPECT_FALSE(test::find(dialog, "BtnInsert")->isEnabled());
        EXPECT_EQ(test::gridOf(dialog).model().footerText(2), "0");
    });
    EXPECT_EQ(messages.texts.size(), 1) << messages.last().toStdString();
}
