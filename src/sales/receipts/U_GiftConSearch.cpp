#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// What was paid through partners: stores and partners, their bills, the lines of one bill.

namespace {

struct Programme {
    const char* name;
    QString title, workbook;
    const char* lines; // the view
    const char* combo = "cmbPayco";
    QString label = "할인쿠폰";
    QStringList codes; // of the partners that the combo offers
    QStringList types; // that count while none is chosen; without any, one must be
    QString total = "할인합계", amount = "할인금액", uses = "할인수량", item = "상품명";
    bool hasCoupons = false; // with their numbers; only valid payments then name the receipt
};

// Where one must be chosen, also those that were stopped: else nobody could read what was paid with them.
Choices partnersOf(const Programme& programme)
{
    try {
        return choicesOf(R"(
            select dc_seq, dc_nm from dc_code
            where store_idx in (select store_idx from store_scope(:user))
              and dcgrp_cd = '0001' and dc_cd = any(:codes) and (use_yn = 'Y' or :must_choose)
            group by dc_cd, dc_seq, dc_nm order by dc_cd, dc_nm)",
                         {{"codes", programme.codes}, {"must_choose", programme.types.isEmpty()}}, "전체");
    } catch (const db::Error& error) {
        ShowFailure("기프트콘 목록을 가져올수 없습니다.", error);
        return {{"", "전체"}};
    }
}

Report partnerUse(const Programme& programme)
{
    const Choices partners = partnersOf(programme);
    const QString first = programme.types.isEmpty() ? partners.value(1).code : QString();
    grid::Columns bills{{"BILL_NO", "영수증번호", Receipt},
                        {"CNT", programme.uses, Count, Sum},
                        {"DC_AMT", programme.amount, Money, Sum}};
    grid::Columns lines{{"SAL_YMD", "일자", Day},
                        {"PROD_NM", programme.item},
                        {"CNT", "수량", Count, Sum},
                        {"DC_AMT", programme.amount, Money, Sum}};
    if (programme.hasCoupons) {
        bills += {"SODUK_YN", "소득공제", Clock};
        lines += {"CODE_NO", "쿠폰번호", Centre.wide(110)};
    }
    const List storeList{
        .name = "AdvStringGrid8",
        .columns = {{"STORE_NM", "매장명"},
                    {"DC_NM", "할인코드", Centre},
                    {"CNT", "수량", Count, Sum},
                    {"DC_AMT", programme.total, Money, Sum}},
        .statement = R"(
            select l.store_idx, s.store_nm, l.type, c.dc_nm, l.cnt, l.dc_amt
            from (select store_idx, type, count(*) as cnt, sum(amt) as dc_amt from :lines
                  where store_idx = any(:stores) and sal_ymd between :from and :to
                    and (type = :partner or :partner is null and type = any(:types))
                  group by 1, 2) l
            join directory.ecm_store_info s on s.store_idx = l.store_idx
            cross join lateral (select min(dc_nm) as dc_nm from dc_code c
                                where c.store_idx = l.store_idx and c.dcgrp_cd = '0001' and c.dc_seq::text = l.type having count(*) > 0) c
            order by s.store_nm, l.store_idx, c.dc_nm)",
        .key = {"store_idx", "type"},
        .breaks = {{"store_nm", "소계"}},
        .totalLabel = "합계",
    };
    const List billList{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .emptiedBySubtotal = true,
        .columns = bills,
        .statement = R"(
            select l.*, p.*
            from (select sal_ymd, sal_seq, count(type_seqno) as cnt, sum(amt) as dc_amt from :lines
                  where store_idx = :store_idx and type = :type and sal_ymd between :from and :to group by 1, 2) l
            cross join lateral (
                select max(substr(bill_no, 1, 16)) as bill_no,
                       case when bool_or(pay_kind <> '02' and cancel_yn = 'N' and btrim(card_apv_no) <> '') then '공제' end as soduk_yn
                from os_pay p
                where p.store_idx = :store_idx and p.sal_ymd = l.sal_ymd and p.sal_seq = l.sal_seq
                  and (cancel_yn = 'N' or not :has_coupons)) p
            order by p.bill_no)",
        .key = {"sal_ymd", "sal_seq"},
        .sheet = "영수증별",
        .excelWhenEmpty = true,
    };
    const List lineList{
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .columns = lines,
        .statement = R"(
            select sal_ymd, prod_nm, count(type_seqno) as cnt, sum(amt) as dc_amt, code_no
            from :lines
            where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq and type = :type
            group by sal_ymd, item, prod_nm, code_no order by sal_ymd, prod_nm)",
        .band = 1,
        .sheet = "상세내역",
        .excelWhenEmpty = true,
    };
    return {
        .name = programme.name,
        .title = programme.title,
        .filters = storesAndPeriod(
            {}, {filter::choice("partner", programme.combo, programme.label, partners, first)}),
        .lists = {exported(programme.workbook, storeList), billList, lineList},
        .given = {{"lines", db::Name(programme.lines)},
                  {"types", programme.types},
                  {"has_coupons", programme.hasCoupons}},
    };
}

} // namespace

void ShowGiftConSearchForm()
{
    QString codes = "900005 900013 900014 900015 900017 900018 900019 900025 900031 900033 900034 900036 "
                    "900037 900038 900039 "
                    "900040 900042 900044 900045 900047 900048 900051 900053 900062 900064 900072 900074 "
                    "900076 900077 900079";
    QString types =
        "6 14 15 16 18 19 20 26 32 34 35 37 38 39 40 41 43 45 46 48 49 52 54 63 65 73 75 77 78 80";
    if (GetFranchiseIdx() == GetInstallationSetting("PARTNER_CARD_FRANCHISE_1")) {
        codes += " 900059";
        types += " 60";
    }
    if (GetFranchiseIdx() == GetInstallationSetting("PARTNER_CARD_FRANCHISE_2")) {
        codes += " 900055";
        types += " 56";
    }
    showReport(partnerUse({.name = "TfmGiftConSearch",
                           .title = "제휴카드 사용 내역",
                           .workbook = "기프트콘 쿠폰 내역",
                           .lines = "partner_card_line",
                           .combo = "cmbGiftCon",
                           .codes = codes.split(' '),
                           .types = types.split(' '),
                           .uses = "수량",
                           .hasCoupons = true}));
}

void ShowPaycoSearchForm()
{
    showReport(partnerUse({.name = "TfmPaycoSearch",
                           .title = "페이코 사용내역 조회",
                           .workbook = "Payco Point 사용 내역",
                           .lines = "payco_line",
                           .codes = {"900016"},
                           .types = {"17"}}));
}

void ShowSaleInquiryForMobilePayForm()
{
    Report report = partnerUse({.name = "TfmSaleInquiryForMobilePay",
                                .title = "모바일결제 사용내역 조회",
                                .workbook = "모바일 결제 사용 내역",
                                .lines = "mobile_pay_line",
                                .label = "결제방법",
                                .codes = {"900026"},
                                .types = {},
                                .total = "결제금액",
                                .amount = "결제금액",
                                .item = "결제수단"});
    report.check = [](ReportScreen& screen) {
        const bool isChosen = !screen.valueOf("partner").isEmpty();
        if (!isChosen) ShowMsg("결제 방식을 선택해 주십시요.");
        return isChosen;
    };
    report.lists.first().sheet = "매장별";
    report.commands[Tool::Excel] = [](ReportScreen& screen) {
        if (!wasFilled(screen, 0))
            refuseExport();
        else if (screen.grid().lineCount() > 0)
            ExportWorkbookToExcel(screen.expand(screen.report().lists.first().excel), screen.sheets(),
                                  {.toReport = false});
    };
    showReport(std::move(report));
}
