#include "common/dm.h"
#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"
#include "subjects/card_companies.h"

#include <QHeaderView>

using namespace sales::receipts;

// Approvals for each card company, and the payments behind one of them or, from the first caption, behind
// all.

// One brand of the installation has the terminals' many names put together by issuer.
static const QByteArray company =
    "case when :brand::text = :issuer_brand::text then card_issuer(card_type) else card_type end";

static const QByteArray companies =
    perCardCompany("select " + company + R"( as card_company, state, is_instalment, card_month, amt
    from :payments where pay_kind = '02' and count_ymd between :from and :to and store_idx = any(:stores))");

static const QByteArray cardPayments = R"(
    select s.store_nm, p.sal_ymd, substr(p.upd_dt, 12, 8) as upd_dt, p.bill_no, p.card_no, p.card_month, p.card_apv_no,
           p.amt as pay_amt, p.cancel_yn, coalesce(p.card_type, '백업단말기') as card_type
    from :payments p join directory.ecm_store_info s using (store_idx)
    where p.pay_kind = '02' and p.sign = 1 and p.count_ymd between :from and :to and store_idx = any(:stores)
      and :company::text in ('ALL', coalesce(nullif(btrim()" +
                                       company + R"(), ''), '백업단말기'))
    order by s.store_nm, p.sal_ymd, 3, p.card_type)";

static Filter* chosenCompany(FilterBar& bar)
{
    auto* chosen = new TextFilter(bar, "company", "EdType", {}, {});
    chosen->hide();
    return chosen;
}

static void chooseCompany(ReportScreen& screen, const QString& name)
{
    screen.filters().find<TextFilter>()->setText(name);
}

// A double click on the first caption lists the approvals of every company.
static void listAllByCaption(ReportScreen& screen)
{
    QObject::connect(screen.grid().table().horizontalHeader(), &QHeaderView::sectionDoubleClicked, &screen,
                     [&screen](int column) {
                         if (column != 0) return;
                         chooseCompany(screen, "ALL");
                         screen.follow(1);
                     });
}

static void showApprovals(const char* name, const QString& title, const QString& group,
                          const QString& workbook, const db::Params& given)
{
    grid::Columns columns = cardCompanyColumns();
    columns.first().caption += "\n(전체조회)";
    const List summary{
        .name = "AdvStringGrid9",
        .title = group,
        .columns = columns,
        .statement = companies.constData(),
        .key = {"card_company"},
        .fixedOrder = true,
        .onRow = [](ReportScreen& screen, const db::Row& row,
                    const QByteArray&) { chooseCompany(screen, row.text("card_company")); },
    };
    const List details{
        .name = "DBAdvGrid3",
        .filled = List::ByDoubleClick,
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "일자", Day, RowCount},
                    {"UPD_DT", "시간", Clock},
                    {"BILL_NO", "영수증번호", Receipt},
                    {"CARD_NO", "카드번호", Receipt},
                    {"CARD_MONTH", "할부기간", Count},
                    {"CARD_APV_NO", "승인번호", Centre},
                    {"PAY_AMT", "승인금액", Money, Sum},
                    paymentState(),
                    {"CARD_TYPE", "카드사명", Centre}},
        .statement = cardPayments.constData(),
        .band = 1,
    };
    showReport({
        .name = name,
        .title = title,
        .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"}),
                    filter::storeByPicker(), filter::period(), chosenCompany},
        .lists = {exported(workbook + "승인내역", summary), exported(workbook + "상세내역", details)},
        .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 1)},
        .given = given,
        .searchButton = "BtnSearchStart",
        .onOpen = listAllByCaption,
    });
}

void ShowSearchSaleCardForm()
{
    showApprovals("TfmSearchSaleCard", "신용카드 승인내역", "신용카드 승인", "신용카드",
                  {{"payments", db::Name("payment_line")},
                   {"issuer_brand", GetInstallationSetting("CARD_ISSUER_BRAND")}});
}

void ShowFreePayReceivedCardForm()
{
    showApprovals("TfmFreePayReceivedCard", "외상입금 신용카드 승인내역", "매장 목록", "외상입금신용카드",
                  {{"payments", db::Name("collection_line")}, {"issuer_brand", QString()}});
}
