#pragma once
#include "order_road.h"

#include "common/ordering/vouchers.h"
#include "platform/print/preview.h"

// Vouchers of a week in which nothing else happened.
class StoreVouchers : public test::OneScreen<> {
  protected:
    explicit StoreVouchers(test::Scene* scene = &shared) : OneScreen("HEAD", {}, scene) {}
    // pg_temp.voucher(…), for this session.
    static void defineVoucher()
    {
        tenant().script(R"(
            create or replace function pg_temp.voucher(code text, store integer, state text, kind text, note text) returns void
            language sql as $$
                insert into erp_store_balju
                    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, center_code,
                     money_sum, tax_sum, total_sum, note, reg_id, upd_id, reg_date, upd_date)
                select code, code, s.store_idx, state, kind, '2020-03-02 10:30', '2020-03-04', e.erp_controlcenter_idx,
                       5000, 500, 5500, voucher.note, u.us_idx, u.us_idx, '2020-03-02 10:30', '2020-03-02 10:30'
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx, directory.erp_user u
                where s.store_idx = 'I240102' || lpad(store::text, 5, '0') and u.us_code = 'HEAD';
                insert into erp_store_balju_list
                    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, money_sum, tax_sum,
                     total_sum)
                select code || i, code, 'Z000' || i, 'R', i, i * 10, 1000 * i, 1000 * i * i, 100 * i * i, 1100 * i * i
                from generate_series(1, 2) i
            $$;)");
    }

    Screen& open(void (*show)())
    {
        Screen& screen = openBeside(show);
        for (auto* edit : screen.findChildren<QDateEdit*>())
            edit->setDate(edit->objectName().contains("nd") ? QDate(2020, 3, 8) : QDate(2020, 3, 1));
        return screen;
    }
    Screen& list(void (*show)())
    {
        Screen& screen = open(show);
        test::click(screen, "BtnOpen");
        return screen;
    }
    static QStringList orders(const Screen& screen)
    {
        return test::column(screen, "GridStoreBalju", "BALJU_IDX");
    }
    static QStringList reported(const Screen& screen)
    {
        QStringList vouchers = test::column(screen, "AdvStringGrid8", "JEONPYO_CODE");
        vouchers.removeAll("");
        return vouchers;
    }
    static QString state(const QString& code)
    {
        return readVoucherState({.table = "erp_store_balju", .code = code});
    }
    static void tick(Screen& screen, const QList<int>& lines)
    {
        for (const int line : lines)
            test::gridOf(screen, "GridStoreBalju").model().tick(line, true);
    }
    // What the preview shows that the button opens.
    static printing::Document paperOf(const Screen& screen, const char* button)
    {
        printing::Document paper;
        test::whenDialogOpens([&](QWidget& dialog) {
            paper = static_cast<printing::Preview&>(dialog).view().document();
            dialog.close();
        });
        test::click(screen, button);
        return paper;
    }
    static int pagesOf(const Screen& screen, const char* button)
    {
        return paperOf(screen, button).pageCount();
    }

    static void setOut()
    {
        defineVoucher();
        tenant().script(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, release_unit, weight_unit, standard_type)
            select f, code, case f when 'F24010200001' then '본부 자재' else name end, '박스', 'kg', '1kg*10'
            from (values ('F11062000001'), ('F24010200001'), ('F24010200002'), ('F24010200003')) f (f),
                 (values ('Z0001', '가래떡'), ('Z0002', '국수')) m (code, name);

            select pg_temp.voucher('T01', 1, 'A', 'A', '문 앞에 놓아 주세요'), pg_temp.voucher('T02', 1, 'A', 'A', null),
                   pg_temp.voucher('T03', 2, 'A', 'B', null), pg_temp.voucher('T04', 3, 'B', 'A', null),
                   pg_temp.voucher('T05', 6, 'C', 'A', null), pg_temp.voucher('T06', 6, 'Y', 'A', null),
                   pg_temp.voucher('T07', 9, 'A', 'A', null), pg_temp.voucher('T08', 11, 'A', 'A', null);

            insert into erp_store_banpum
                (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, center_code)
            select replace(balju_idx, 'T', 'R'), replace(balju_idx, 'T', 'R'), store_idx,
                   case balju_idx when 'T01' then 'N' else 'A' end, 'A', balju_date, center_code
            from erp_store_balju where balju_idx in ('T01', 'T02');
            insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, jaje_qty)
            select balju_idx, balju_idx, 'Z0001', 3 from erp_store_banpum where balju_idx in ('R01', 'R02'))");
    }

  private:
    static inline test::Scene shared{setOut};
};
