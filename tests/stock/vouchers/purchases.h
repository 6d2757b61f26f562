#pragma once
#include "common/options.h"
#include "common/rooms.h"
#include "fixture.h"
#include "platform/print/preview.h"
#include "stock/vouchers/screens.h"
#include "support/dialog.h"
#include "support/narrowing.h"
#include "support/sheet.h"

// Head office orders, receives and sends back.
class Purchases : public VoucherTest {
  protected:
    const QString yesterday = QDate::currentDate().addDays(-1).toString(Qt::ISODate);
    const QString pork = "돼지 앞다리살", neck = "돼지 목살", paste = "누리된장";

    // An order ("1"), a return ("4") or a disposal ("5") with 10 boxes of each of the first `lines`
    // materials; the first is 돼지 앞다리살, 10 kg at 62,000.
    static void add(const QString& key, const QString& form = "1", int lines = 1,
                    const QString& center = "001")
    {
        const db::Params voucher{{"key", key}, {"form", form}, {"franchise", GetFranchiseIdx()}};
        tenant().exec(R"(
            insert into erp_purchase_order (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types,
                                            jeonpyo_state, ipgo_pre_date, reg_id, upd_id, reg_date)
            select :key, :franchise, min(purchase_code), :center, :form, 'Y', current_date, :user, :user, current_date
            from ecm_purchasecompany where franchise_idx = :franchise)",
                      voucher + db::Params{{"center", center}, {"user", GetLoginUserIdx()}});
        tenant().exec(R"(
            insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, unit_gubun,
                unit_qty, jaje_qty, release_price, buy_price1, tax_sw, money_sum, tax_sum, total_sum)
            select :key::text || jaje_code, :key, :form, jaje_code, 'R', 10, 10 * release_weight, buy_price1, buy_price1, tax_sw, s.*
            from ecm_jaje_master, split_tax(10 * buy_price1, tax_sw = '0', tax_sw = '2') s
            where franchise_idx = :franchise order by jaje_code limit :lines)",
                      voucher + db::Params{{"lines", lines}});
        tenant().exec("call sum_purchase(:key)", {{"key", key}});
    }
    // All of them, or one: "Y" is registered, "A" ordered (or sent back, thrown away), "B" received.
    static void move(const QString& state, const QString& voucher = {})
    {
        tenant().exec("update erp_purchase_order set jeonpyo_state = :state "
                      "where purchase_order_idx = coalesce(:voucher, purchase_order_idx)",
                      {{"state", state}, {"voucher", voucher}});
    }
    void becomeMember()
    {
        become("MEMBER1");
        add("P1", "1", 1, "101");
    }
    // Through the dialog of the receipts: of the first line, so many boxes have come.
    void receive(const QString& boxes)
    {
        open(ShowPurchaseIpgoForm);
        inDialog([&](QWidget& dialog) {
            test::typeCell(dialog, "DBAdvGrid1", 0, "unit_qty", boxes);
            test::click(dialog, "BtnOK");
        });
        test::click(*screen, "BtnCommand1");
    }
    // Of the ten boxes of each line that is ordered, eight have come.
    static void receiveShort()
    {
        tenant().exec("update erp_purchase_order_list set unit_qty = 8, jaje_qty = jaje_qty - 20 where "
                      "form_types = '2'");
        tenant().exec("update erp_purchase_order set jeonpyo_state = 'B' where form_types = '1' and "
                      "jeonpyo_state = 'A'");
    }
    static void taxPork()
    {
        tenant().exec("update ecm_jaje_master set tax_sw = '0' where jaje_code = '10001'");
    }

    // For each: unit, quantity, kg, price, price of a box, total.
    static QString lines(const QByteArray& form)
    {
        return ask(R"(select string_agg(concat_ws(' ', unit_gubun, trim_scale(unit_qty), trim_scale(jaje_qty),
                                                  trim_scale(release_price),
                                                  trim_scale(box_price(release_price, unit_gubun, release_weight)),
                                                  trim_scale(total_sum)), ', ' order by jaje_code, unit_gubun, release_price)
                      from purchase_voucher_line where form_types = ')" +
                   form + "'");
    }
    static QStringList listed(const Screen& screen)
    {
        return test::column(screen, "DBAdvGrid1", "purchase_order_idx");
    }

    // The picker takes the only one there is: 한아름축산, 용인물류센터.
    static void leaveOnePartnerEach()
    {
        test::asMaker(R"(delete from ecm_purchasecompany where purchase_code <> '002';
                         delete from ecm_controlcenter where center_code <> '001')");
    }
    // In the entry dialog of a new voucher, which has its partners.
    void inNewOne(void (*show)(), const std::function<void(QWidget& dialog)>& act)
    {
        leaveOnePartnerEach();
        open(show);
        test::inDialog([this] { test::click(*screen, "BtnNew"); },
                       [&](QWidget& dialog) {
                           test::click(dialog, "BtnFindPurchase");
                           test::click(dialog, "BtnFindCenter");
                           act(dialog);
                       });
    }
    // In the entry dialog of the current voucher.
    void inDialog(const std::function<void(QWidget& dialog)>& act)
    {
        test::inDialog([this] { command(*screen, Tool::Save); }, act);
    }
    static void inPicker(const QWidget& dialog, const std::function<void(QWidget& picker)>& act)
    {
        test::inDialog([&] { test::click(dialog, "BtnInsert"); },
                       [&](QWidget& picker) {
                           act(picker);
                           test::click(picker, "BtnClose");
                       });
    }
    static void pick(const QWidget& dialog, const QString& material, const QString& quantity)
    {
        inPicker(dialog, [&](QWidget& picker) {
            enter(test::gridOf(picker), test::lineOf(picker, material), "unit_qty", quantity);
            test::click(picker, "BtnSave");
        });
    }
    // In the box that asks for the quantity of the current line, in "R" (boxes) or "W" (kg).
    static void setQuantity(const QWidget& dialog, const QString& quantity, char unit)
    {
        test::whenDialogOpens([=](QWidget& box) {
            test::type(box, "EditQty", quantity);
            test::click(box, unit == 'W' ? "BtnGubun2" : "BtnGubun1");
            test::click(box, "BtnOK");
        });
        test::click(dialog, "BtnSave");
    }
    static void chooseUnit(const QWidget& window, const char* list, int line, char unit)
    {
        clickInNextDialog(unit == 'W' ? "BtnUnit2" : "BtnUnit1");
        test::doubleClick(window, list, line, "unit_gubun_text");
    }
    // Of what is missing, so many kg have come.
    void takeIn(int quantity)
    {
        open(ShowPurchaseMiIpgoForm);
        test::whenDialogOpens([=](QWidget& box) {
            test::type(box, "EditQty", QString::number(quantity));
            test::click(box, "bsSkinButton1");
        });
        test::click(*screen, "bsSkinButton1");
    }

    // The texts of each page that the current order has on paper.
    QList<QStringList> paper()
    {
        QList<QStringList> pages;
        test::inDialog([this] { test::click(*screen, "BtnReport"); },
                       [&](QWidget& dialog) {
                           const printing::Document& document =
                               static_cast<printing::Preview&>(dialog).view().document();
                           for (int page = 0; page < document.pageCount(); ++page)
                               pages += test::texts(document, page);
                           test::picture(dialog, "purchase_order_paper");
                       });
        return pages;
    }

    // Orders P1 to P3 are of today, P2 of other partners and confirmed; Old is of last week, Foreign another
    // chain's. R1 is a return, D1 a disposal.
    static void addVarious()
    {
        taxPork();
        add("R1", "4");
        add("D1", "5");
        for (const char* key : {"P1", "P2", "P3", "Old", "Foreign"})
            add(key, "1", 1, QByteArray(key) == "P2" ? "002" : "001");
        test::asMaker(R"(
            update erp_purchase_order set reg_date = current_date + time '23:30' where purchase_order_idx = 'P1';
            update erp_purchase_order set reg_date = current_date - 8 where purchase_order_idx = 'Old';
            update erp_purchase_order set franchise_idx = 'FX' where purchase_order_idx = 'Foreign';
            update erp_purchase_order set purchase_code = '002' where purchase_order_idx = 'P2';
            update erp_purchase_order set jeonpyo_state = 'A' where purchase_order_idx in ('P2', 'Old', 'Foreign'))");
    }
    // What a window shows when it opens: its filters and the first line of each list. Today is D.
    QString shownBy(const char* item)
    {
        open(room::windowOf(item));
        QStringList shown{test::filtersOf(*screen)};
        for (const List& list : screen->report().lists)
            shown += test::captioned(*screen, list.name, 0).replace(today, "D");
        return shown.join("||");
    }
    const QString amounts = "공급가 620,000|부가세 62,000|합계액 682,000";
    const QString line =
        "|단위 박스|바코드 8800888801018|규격 1kg*10|단가 62,000|금액 620,000|부가세 62,000|합계 682,000";
};

using PurchaseLists = Purchases;
using PurchasePapers = Purchases;
