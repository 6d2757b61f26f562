#include "platform/ui/message.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QScrollArea>

using namespace sales::days;

namespace {

struct Figure {
    const char* label;
    const char* field;
};

struct Group {
    const char* title;
    QString name; // within the names of its boxes
    QList<Figure> figures;
};

const Group groups[]{{"매출정보",
                      "Sale",
                      {{"총매출", "tot"},
                       {"현금매출", "cash"},
                       {"카드매출", "card"},
                       {"외상매출", "cre"},
                       {"외상수금(현금)", "cre_rcv"},
                       {"외상수금(카드)", "cre_rcv_card"},
                       {"예약금(현금)", "dep"},
                       {"예약금(카드)", "dep_card"},
                       {"선수금", "use_dep"},
                       {"상품권매출", "rtn_gcard"},
                       {"할인", "dc"},
                       {"포인트할인", "point_dc"},
                       {"예치금", "balance_dc"},
                       {"서비스", "svc"},
                       {"봉사료", "svc_charge"},
                       {"매출합계", "tot_sum"},
                       {"부가세", "vat"},
                       {"순매출", "pure_sum"},
                       {"프로모션할인", "prom_dc"}}},
                     {"시제정보",
                      "Tense",
                      {{"준비금", "res"},
                       {"입금", "rcv"},
                       {"외상수금(현금)", "cre_rcv"},
                       {"예약금(현금)", "dep"},
                       {"출금", "snd"},
                       {"상품권환불액", "gc_rep"},
                       {"보유현금", "curr_money"}}},
                     {"기타정보",
                      "Etc",
                      {{"매출취소", "sal_clr"},
                       {"주문취소", "ord_clr"},
                       {"카드취소", "card_clr"},
                       {"카드수동승인", "card_mnu"},
                       {"현금영수증(승인)", "cashbill_apv"},
                       {"현금영수증(취소)", "cashbill_clr"},
                       {"상품권판매매출", "gc_sal"},
                       {"상품권반품", "gc_rtn"},
                       {"반품금액", "refunds"}}}};

// Two rows, of counts and of amounts; none without a closing. Of several closings they are the latest of the
// lowest till, while the times are the latest of all.
const char* const closing = R"(
    with closing as (
        select * from oc_register where store_idx = any(:stores) and sal_ymd = :day and oc_gb = '2' and cancel_yn = 'N'
    ), shown as (
        select c.store_idx, c.pos_no, c.reg_seq, c.close_dt
        from closing c join directory.ecm_store_info s using (store_idx)
        order by c.sum_gb = '2' desc, s.store_nm, c.store_idx, c.pos_no <> '001', c.pos_no, c.close_dt desc nulls last, c.reg_seq desc
        limit 1
    )
    select r.*, kind, times.*, case kind when '1' then returned.cnt else returned.amt end as refunds
    from shown s
    cross join (select max(open_dt) as opened, max(close_dt) as closed from closing) times
    cross join (values ('1'), ('2')) k (kind)
    cross join lateral (select count(sal_seq) as cnt, sum(pay_amt) as amt from os_pay
                        where store_idx = s.store_idx and sal_ymd = :day and allpay_yn = 'Z' and cancel_yn = 'Z') returned
    left join lateral (select * from closing c
                       where c.store_idx = s.store_idx and c.pos_no is not distinct from s.pos_no and c.sum_gb = kind
                       order by c.reg_seq = s.reg_seq desc nulls last, c.close_dt desc nulls last limit 1) r on true
    where times.closed is not null
    order by kind)";

// The day closing of a store, as the till counted it.
class DaySettle : public SalesForm {
  public:
    DaySettle()
        : SalesForm(
              "일일 마감현황",
              {filter::brand(),
               filter::store(
                   {.isOne = true, .onEnter = StoreFilter::Pick, .waits = true, .required = chooseStore}),
               filter::day(false, {"OptionStartDate"})}) // today, which no till has closed yet
    {
        auto* form = new QWidget;
        auto* columns = new QHBoxLayout(form);
        for (const Group& group : groups)
            columns->addWidget(build(group));
        auto* area = new QScrollArea;
        area->setFrameShape(QFrame::NoFrame);
        area->setWidgetResizable(true);
        area->setWidget(form);
        box_ = setBody({}, area);
        clear();
    }

  private:
    struct Boxes {
        const Group* group;
        Figure figure;
        QLineEdit *count, *amount;
    };

    static QLineEdit* makeBox(const QString& name)
    {
        auto* box = new QLineEdit;
        box->setObjectName(name);
        box->setReadOnly(true);
        box->setAlignment(Qt::AlignRight);
        return box;
    }

    QWidget* build(const Group& group)
    {
        auto* frame = new QGroupBox(group.title);
        auto* grid = new QGridLayout(frame);
        grid->setVerticalSpacing(2);
        grid->setColumnStretch(1, 1);
        grid->setColumnStretch(2, 2);
        int row = 0;
        if (&group == groups)
            for (const auto& [label, box] : times_) {
                grid->addWidget(new QLabel(label), row, 0);
                grid->addWidget(box, row++, 1, 1, 2);
            }
        int number = 0;
        for (const Figure& figure : group.figures) {
            const QString place = QString::number(++number);
            auto* label = new QLabel(figure.label);
            label->setObjectName(number == 19 ? "Label1" : "Lb" + group.name + place);
            boxes_ += {&group, figure, makeBox("Ed" + group.name + "Qty" + place),
                       makeBox("Ed" + group.name + "Cost" + place)};
            grid->addWidget(label, row, 0);
            grid->addWidget(boxes_.last().count, row, 1);
            grid->addWidget(boxes_.last().amount, row++, 2);
        }
        grid->setRowStretch(row, 1);
        return frame;
    }

    // Others may have closed too, or be still open: then these aren't the sales of the day.
    void showTill(const QString& till)
    {
        box_->setTitle("마감 현황 정보" + (till.isEmpty() ? QString() : " (POS " + till + ')'));
    }

    void clear() override
    {
        showTill({});
        day_ = filters().expand("%day%");
        for (const auto& time : times_)
            time.second->clear();
        for (const Boxes& boxes : std::as_const(boxes_))
            for (QLineEdit* box : {boxes.count, boxes.amount})
                box->setText("0");
    }

    bool load() override
    {
        const db::Rows rows = read(closing);
        if (rows.isEmpty()) {
            ShowMsg("일일마감 데이터가 없습니다.\r\n조회일자를 확인해 주세요.");
            return false;
        }
        const db::Row counts = rows[0], amounts = rows[1];
        showTill(amounts.text("pos_no"));
        times_[0].second->setText(amounts.time("opened").toString("MM월 dd일 HH:mm"));
        times_[1].second->setText(amounts.time("closed").toString("MM월 dd일 HH:mm"));
        for (const Boxes& boxes : std::as_const(boxes_)) {
            boxes.count->setText(grid::Count.text(counts.decimal(boxes.figure.field)));
            boxes.amount->setText(grid::Money.text(amounts.decimal(boxes.figure.field)));
        }
        return true;
    }

    // The three groups side by side, with an empty column between them.
    void exportSheet() override
    {
        office::Sheet sheet{.name = day_};
        for (const int width : {14, 9, 12, 2, 14, 8, 11, 2, 15, 8, 11})
            sheet.columns += office::Column{.width = double(width)};
        const office::Row empty{.cells = QList<office::Cell>(sheet.columns.size())};
        sheet.header = {empty, empty};
        sheet.rows = QList<office::Row>(std::size(times_) + groups[0].figures.size(), empty);
        int column = 0;
        for (const Group& group : groups) {
            sheet.header[1].cells[column] = {
                QString(group.title), {.alignment = Qt::AlignCenter, .bold = true, .points = 11}, 3};
            int row = 0;
            if (&group == groups)
                for (const auto& [label, box] : times_) {
                    sheet.rows[row].cells[0] = {QString(label)};
                    sheet.rows[row++].cells[1] = {box->text(), {.alignment = Qt::AlignCenter}, 2};
                }
            for (const Boxes& boxes : std::as_const(boxes_)) {
                if (boxes.group != &group) continue;
                QList<office::Cell>& cells = sheet.rows[row++].cells;
                cells[column] = {QString(boxes.figure.label)};
                cells[column + 1] = {boxes.count->text(), {.alignment = Qt::AlignRight}};
                cells[column + 2] = {boxes.amount->text(), {.alignment = Qt::AlignRight}};
            }
            column += 4;
        }
        ExportWorkbookToExcel("일일 마감현황(" + day_ + ')', {sheet}, {.toReport = false});
    }

    QGroupBox* box_;
    const std::pair<const char*, QLineEdit*> times_[2]{{"개점시간", makeBox("EdOpenDay")},
                                                       {"마감시간", makeBox("EdCloseDay")}};
    QList<Boxes> boxes_;
    QString day_; // that is shown
};

} // namespace

void ShowSaleDaySettleForm()
{
    openScreen("TfmSaleDaySettle", [] { return new DaySettle; });
}
