#include "components/ini_info.h"
#include "platform/ui/message.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLayout>
#include <QTimer>

using namespace sales::days;
using grid::Column, grid::Count, grid::Money, grid::Percent;

namespace {

// The hours that count as lunch, dinner and others. A business day runs from six to six, so hour 0 starts at
// 06:00. The limits are kept in the settings file while the box is ticked.
class TimeBands : public Filter {
  public:
    explicit TimeBands(FilterBar& bar) : Filter(bar, "bands", {})
    {
        const bool isStored = settings_.ReadString("OPTION", "TIMEUSE", "N") == "Y";
        for (Limit& limit : limits_) {
            layout()->addWidget(new QLabel(limit.label));
            limit.combo = new QComboBox;
            for (int hour = 0; hour < 24; ++hour)
                limit.combo->addItem(
                    QString("%1:00").arg((hour + 5 + limit.isEnd) % 24 + 1, 2, 10, QChar('0')));
            place(limit.combo, limit.object, 76);
            const QString initial = QString::number(limit.initial);
            bool isNumber = false;
            const int hour =
                (isStored ? settings_.ReadString("OPTION", limit.key, initial) : initial).toInt(&isNumber);
            limit.combo->setCurrentIndex(isNumber && hour >= 0 && hour < 24 ? hour : limit.initial);
        }
        save_->setChecked(isStored);
        place(save_, "chkTimeSaveYN", 0);
        connect(save_, &QCheckBox::clicked, this, &TimeBands::store);
    }
    ~TimeBands() override
    {
        if (isValid())
            write();
        else
            QTimer::singleShot(0, qApp, refuse); // once the screen is gone
    }

    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        for (const Limit& limit : limits_)
            if (parameter == limit.key.toLower()) return limit.combo->currentIndex();
        return {};
    }
    QString text() const override { return {}; }
    bool check() override
    {
        if (!isValid()) refuse();
        return isValid();
    }

  private:
    static void refuse() { ShowMsg("시간 설정을 확인해 주세요."); }
    struct Limit {
        QByteArray key;
        const char* label;
        const char* object;
        int initial;
        bool isEnd;
        QComboBox* combo = nullptr;
    };
    bool isValid() const
    {
        for (int band = 0; band < 6; band += 2)
            if (limits_[band].combo->currentIndex() > limits_[band + 1].combo->currentIndex()) return false;
        return true;
    }
    void store()
    {
        if (check()) write();
    }
    void write()
    {
        settings_.WriteString("OPTION", "TIMEUSE", save_->isChecked() ? "Y" : "N");
        if (!save_->isChecked()) return;
        for (const Limit& limit : limits_)
            settings_.WriteString("OPTION", limit.key, QString::number(limit.combo->currentIndex()));
    }

    TIniInfo settings_{"ServerConfig.Ini"};
    Limit limits_[6]{
        {"L_Start", "런치시간", "cmbLunchStart", 0, false},   {"L_End", "~", "cmbLunchEnd", 11, true},
        {"D_Start", "디너시간", "cmbDinnerStart", 12, false}, {"D_End", "~", "cmbDinnerEnd", 23, true},
        {"E_Start", "기타", "cmbEtcStart", 0, false},         {"E_End", "~", "cmbEtcEnd", 23, true}};
    QCheckBox* save_ = new QCheckBox("시간저장하기");
};

Choices shownBands(const FilterBar&)
{
    return {{"123", "전체"}, {"1", "런치"}, {"2", "디너"}, {"3", "기타"}, {"", "없음"}};
}

grid::Style bandStyle(const db::Row& row)
{
    return row.integer("band") > 0 ? grid::Style{.background = QColor(0xdd, 0xeb, 0xf7), .bold = true}
                                   : grid::Style{};
}

} // namespace

// The 24 hours of the business day, then the bands and the total; beside them what has been sold since six.
// Bills are chosen by their sale day and placed by the hour of their payment; an hour in both lunch and
// dinner is lunch.
static const Report saleInquiryForTime{
    .name = "TfmSaleInquiryForTime",
    .title = "시간대 별 매출 조회",
    .filters = {filter::brand(), filter::storeByPicker(), filter::period({.toObject = "OptionEndDate"}),
                filter::choice(
                    "shown_bands",
                    {.object = "cmbTimeSelect", .label = "런치디너표시", .choices = shownBands, .width = 60}),
                [](FilterBar& bar) { return new TimeBands(bar); }},
    .lists = {{
        .name = "AdvStringGrid5",
        .title = "매장 목록",
        .columns = {{"LABEL", "판매시간", grid::Centre.wide(95)},
                    {"AMT", "시간대별매출|매출합계", Money},
                    {"PURE", "시간대별매출|순매출", Money},
                    {"VAT", "시간대별매출|부가세", Money},
                    {"QTY", "시간대별매출|매출건수", Count},
                    {"QTY_AMT", "시간대별매출|매출단가", Money},
                    {"INWON", "시간대별매출|객수", Count},
                    {"INWON_AMT", "시간대별매출|고객단가", Money},
                    {"TURNOVER", "시간대별매출|회전율", Percent},
                    {"SHARE", "시간대별매출|비율", Percent},
                    {"SUM_AMT", "누적매출|매출합계", Money},
                    {"SUM_PURE", "누적매출|순매출", Money},
                    {"SUM_VAT", "누적매출|부가세", Money},
                    {"SUM_QTY", "누적매출|매출건수", Count},
                    {"SUM_INWON", "누적매출|객수", Count},
                    {"SUM_SHARE", "누적매출|비율", Percent}},
        .statement = R"(
            with sold as (
                select key as clock, amtsum as amt, vat, cnt as qty, inwon
                from sales_figures(:stores, :from, :to, per => 'hour', by_store => false, loose => true)
            ), whole as (
                select (select sum(amt) from sold) as amt,
                       (select count(*) from ti_master where store_idx = any(:stores) and virtual = 'N' and floor <= 10) as tables
            ), hour as (
                select h.hour, concat(h.clock, ':00~', lpad(((h.hour + 7) % 24)::text, 2, '0'), ':00') as label,
                       coalesce(amt, 0) as amt, coalesce(vat, 0) as vat, coalesce(qty, 0) as qty, coalesce(inwon, 0) as inwon
                from (select hour, lpad(((hour + 6) % 24)::text, 2, '0') as clock from generate_series(0, 23) hour) h
                left join sold s on s.clock = h.clock
            ), line as (
                select 0 as band, hour, label, amt, vat, qty, inwon,
                       sum(amt) over running as sum_amt, sum(vat) over running as sum_vat, sum(qty) over running as sum_qty,
                       sum(inwon) over running as sum_inwon
                from hour window running as (order by hour)
                union all
                select b.band, 0, b.label, coalesce(sum(amt), 0), coalesce(sum(vat), 0), coalesce(sum(qty), 0), coalesce(sum(inwon), 0), null, null, null, null
                from (values (1, '런치', :l_start::integer, :l_end::integer), (2, '디너', :d_start, :d_end),
                             (3, '기타', :e_start, :e_end), (4, '합계', 0, 23)) b(band, label, first, last)
                left join hour h on h.hour between b.first and b.last and not (b.band = 2 and h.hour between :l_start and :l_end)
                where b.band = 4 or strpos(:shown_bands, b.band::text) > 0
                group by b.band, b.label
            )
            select l.band, l.label, l.amt, l.amt - l.vat as pure, l.vat, l.qty, l.inwon,
                   case when l.qty > 0 or (l.band > 0 and l.qty <> 0) then l.amt / l.qty else l.amt end as qty_amt,
                   case when l.inwon > 0 or (l.band > 0 and l.inwon <> 0) then l.amt / l.inwon else l.amt end as inwon_amt,
                   coalesce(l.qty * 100.0 / nullif(w.tables, 0), 0) as turnover, l.amt / w.amt * 100 as share,
                   l.sum_amt, l.sum_amt - l.sum_vat as sum_pure, l.sum_vat, l.sum_qty, l.sum_inwon, l.sum_amt / w.amt * 100 as sum_share
            from line l, whole w
            where w.amt > 0
            order by l.band, l.hour)",
        .fixedOrder = true,
        .rowStyle = bandStyle,
        .excel = "시간대별매출(%period%)",
        .sheet = "%period%",
        .heading = "%brand% %store% %period%",
    }},
};

void ShowSaleInquiryForTimeForm()
{
    showReport(saleInquiryForTime);
}
