#pragma once
#include "common/dm.h"
#include "ordering/shipments/screens.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/narrowing.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QFile>
#include <QLineEdit>
#include <QRegularExpression>

// Early 2019. 시험장 comes in boxes of 5 kg and is classed as rice, the sauce as kimchi, without weight and
// centre. Stores: 1 강남점, 2 강남역점, 6 홍대점 (the other brand, centre and vehicle), 9 and 11 of the
// group's members.
inline const char* const spring = R"(
    insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, release_unit, weight_unit,
                                 standard_type, new_code, jaje_acronym, release_weight, buy_price1, release_price1, release_price2,
                                 tax_sw, center_code, jaje_use_yn)
    select franchise_idx, code, name, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, '박스', 'kg', code || ' 규격', code || ' 품목', acronym,
           weight, buy, price, price + 1, tax, centre, '0'
    from ecm_jaje_master
    join (values ('T1', '시험장', '신동진쌀', 5, 1000, 2000, '0', '001', '001'), ('T2', '50%_''소스', '묵은지', 0, 300, 500, '1', null, '002'))
         m (code, name, classed_as, weight, buy, price, tax, centre, acronym) on classed_as = jaje_name
    where franchise_idx = 'F11062000001';
    update ecm_jaje_pi_1 set use_yn = 'N' where jaje_l1_nm = '로열티';
    -- The other brand calls their class by another name.
    update ecm_jaje_pi_1 set jaje_l1_nm = '가루' where brand_idx = 'B24010200002' and jaje_l1_nm = '면·떡·쌀';
    -- Another franchise has all of it under the same codes.
    do $$
    declare
        list text;
    begin
        foreach list in array array['ecm_jaje_master', 'ecm_controlcenter', 'ecm_baesongcar', 'ecm_jaje_pi_1', 'ecm_jaje_pi_2',
                                    'ecm_jaje_pi_3', 'ecm_sub_controlcenter'] loop
            execute format('insert into %1$s select copy.* from %1$s r, jsonb_populate_record(r, ''{"franchise_idx": "FX"}'') copy
                            where r.franchise_idx = ''F11062000001''', list);
        end loop;
    end $$;
    create temp table line (idx, shop, day, state, centre, code, unit, qty, base, price, tax, buy) as values
        ('V1', 2, date '2019-03-05', 'C', '001', 'T1', 'W', 10, 10, 400, 400, 1000),
        ('V1', 2, '2019-03-05', 'C', '001', 'T2', 'R', 3, 3, 500, 0, 300),
        ('V2', 1, '2019-03-06', 'A', '001', 'T1', 'R', 1, 5, 2000, 200, 1200),
        ('V3', 1, '2019-03-06', 'Y', '001', 'T1', 'R', 9, 45, 2000, 1800, 1000),
        ('V4', 6, '2019-03-06', 'A', '002', 'T1', 'W', 2.5, 2.5, 400, 100, 1000),
        ('V5', 2, '2019-02-27', 'C', '001', 'T1', 'R', 2, 10, 2000, 400, 1000),
        ('V6', 9, '2019-03-06', 'B', '101', '20001', 'R', 1, 10, 700, 0, 500),
        ('V7', 11, '2019-03-06', 'B', '101', '20001', 'R', 2, 20, 700, 0, 500),
        ('R1', 2, '2019-03-07', 'A', '001', 'T1', 'R', 1, 5, 2000, 200, 1000),
        ('R2', 2, '2019-03-07', 'Y', '001', 'T1', 'R', 1, 5, 2000, 200, 1000);
    create temp view head as
    select idx, 'I240102' || lpad(shop::text, 5, '0'), state, day, centre, sum(qty * price + tax) from line group by 1, 2, 3, 4, 5;
    create temp view detail as
    select idx || code as key, idx, code, unit, qty, base, price, (tax = 0)::integer, buy, qty * price as money, tax, qty * price + tax from line;
    insert into erp_store_balju (jeonpyo_code, balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
    select 'C' || idx, * from head where idx like 'V%';
    insert into erp_store_banpum (jeonpyo_code, balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
    select 'C' || idx, * from head where idx like 'R%';
    update erp_store_banpum set jeonpyo_kind = 'A' where balju_idx like 'R_';
    insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                      buy_price1, money_sum, tax_sum, total_sum) select * from detail where idx like 'V%';
    insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                       buy_price1, money_sum, tax_sum, total_sum) select * from detail where idx like 'R%';)";

inline const QDate march1(2019, 3, 1), march6(2019, 3, 6), march31(2019, 3, 31);

class Shipments : public test::OneReport {
  protected:
    explicit Shipments(const char* user = "HEAD") : OneScreen(user, {}, &scene) {}

    // Opens a window on March 2019, or the sixth, and searches.
    void open(void (*show)())
    {
        OneScreen::open(show);
        for (auto* period : screen->findChildren<PeriodFilter*>())
            period->setPeriod(march1, march31);
        for (auto* month : screen->findChildren<MonthFilter*>())
            month->setMonth(march1);
        for (auto* day : screen->findChildren<DayFilter*>())
            day->setDay(march6);
        screen->search();
    }
    void choose(const char* combo, const QString& text)
    {
        test::choose(*screen, combo, text);
        screen->search();
    }
    void type(const char* edit, const QString& text) { test::type(*screen, edit, text); }
    // The lines as "a b|a b", empty cells left out and quantities without trailing zeroes.
    QString shown(const QByteArrayList& fields, int list = 0) const
    {
        const grid::Model& model = screen->grid(list).model();
        QStringList lines;
        for (int line = 0; line < model.rowCount(); ++line) {
            QStringList cells;
            for (const QByteArray& field : fields)
                cells += plain(model.text(line, column(field, list)));
            lines += cells.join(' ').simplified();
        }
        return lines.join('|');
    }
    // Each caption with what stands there, and after a slash the sums below the list.
    QString whole(int line = 0, int list = 0) const
    {
        QStringList parts;
        for (const int row : {line, -1}) {
            QStringList cells = test::captioned(*screen, screen->report().lists[list].name, row).split('|');
            for (QString& cell : cells)
                cell = plain(cell);
            parts += cells.join('|');
        }
        parts.removeAll("");
        return parts.join(" / ");
    }
    // The same without the zeroes, where there are many columns.
    QString filled() const
    {
        QStringList parts = whole().split(" / ");
        for (QString& part : parts)
            part = part.split('|').filter(QRegularExpression("(?<! 0)$")).join('|');
        return parts.join(" / ");
    }
    QString total(const QByteArray& field, int list = 0, int row = 0) const
    {
        return plain(screen->grid(list).model().footerText(column(field, list), row));
    }
    int column(const QByteArray& field, int list = 0) const
    {
        const int found = screen->grid(list).model().columnOf(field);
        if (found < 0) throw std::runtime_error("no column " + field.toStdString());
        return found;
    }
    QString caption(int column) const { return screen->grid().model().columns()[column].caption; }
    static QString plain(QString text) { return text.remove(QRegularExpression("\\.0+$|(?<=\\.\\d)0$")); }
    QList<office::Table> exported(const char* folder, const QString& name)
    {
        const QString path = workFolder(folder) + '/' + name + ".xlsx";
        QFile::remove(path);
        screen->command(Tool::Excel);
        return office::readWorkbook(path);
    }

  private:
    static inline test::Scene scene{[] { test::asMaker(spring); }};
};
