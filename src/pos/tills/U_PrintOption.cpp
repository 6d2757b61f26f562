// Which lines the tills print on their three sheets and how, and the footer of the receipt.
#include "pos/tills/receipt_forms.h"
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/text/comma_text.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPlainTextEdit>
#include <QStackedWidget>
#include <QTabWidget>

namespace pos::tills {

using namespace receipt;

namespace {

constexpr QSize paper(287, 433);

// The title and the boxes of one sheet. A box is written as soon as it is clicked.
class SheetPage : public QWidget, public ui::HoldsWork {
  public:
    SheetPage(int number, const std::function<void()>& changed)
        : number_(number), sheet_(sheets()[number - 1]), changed_(changed)
    {
        title_->setObjectName(QString("EditTitle%1").arg(number));
        title_->setMaxLength(20);
        title_->setAlignment(Qt::AlignCenter);
        auto* blocks = new QHBoxLayout;
        blocks->addLayout(block(sheet_.lines.first(sheet_.leftLines), true));
        blocks->addSpacing(16);
        if (sheet_.leftLines < sheet_.lines.size())
            blocks->addLayout(block(sheet_.lines.sliced(sheet_.leftLines), false));
        blocks->addStretch();
        auto* rows = new QVBoxLayout(this);
        rows->addWidget(title_);
        rows->addLayout(blocks, 1);
    }

    void load()
    {
        for (const Switch kind : {Printed, Large, Shaded}) {
            const db::Rows rows =
                readRows("select * from :table where store_idx = :store and maintitle = :sheet", rowIn(kind));
            if (rows.isEmpty()) continue;
            if (kind == Printed && !title_->isModified()) title_->setText(rows.first().text("title"));
            for (const auto& [column, box] : boxes_[kind].asKeyValueRange())
                box->setChecked(rows.first().isYes("no" + QByteArray::number(column)));
        }
    }

    bool hasChanges() const override { return title_->isModified(); }
    void countAsRead() override { title_->setModified(false); }

    void saveTitle()
    {
        const auto write = [this] {
            if (!title_->isModified()) return;
            changeRow("update :table set title = :title where store_idx = :store and maintitle = :sheet",
                      rowIn(Printed) + db::Params{{"title", title_->text().trimmed()}});
        };
        if (!writeFor(GetStoreIdx(), "저장이 실패하였습니다.", write)) return;
        countAsRead();
        changed_();
        ShowMsg("저장되었습니다.");
    }

    // The sheet as the boxes have it.
    void draw(QPainter& painter, const QDateTime& now) const
    {
        QRect row(10, 8, paper.width() - 20, 18);
        const auto next = [&row] { row.translate(0, row.height()); };
        if (number_ == 1) {
            drawText(painter, row, title_->text(), Qt::AlignHCenter, {.isBold = true, .points = 10});
            next();
        }
        const QList<Line>& lines = sheet_.lines;
        for (qsizetype first = 0, end = 0; first < lines.size(); first = end, next()) {
            while (++end < lines.size() && lines[end].isJoined) {
            }
            const int width = row.width() / int(end - first);
            for (qsizetype i = first; i < end; ++i)
                drawLine(painter, {row.left() + int(i - first) * width, row.top(), width, row.height()},
                         lines[i], i > first && i == end - 1 ? Qt::AlignRight : Qt::AlignLeft, now);
        }
    }

  private:
    struct Look {
        bool isPrinted = true, isBold = false;
        int points = 8;
    };

    static void drawText(QPainter& painter, const QRect& place, const QString& text, Qt::Alignment side,
                         const Look& look)
    {
        QFont font("Arial");
        // The paper doesn't grow with the screen's resolution.
        font.setPixelSize(qRound(look.points * 4 / 3.0));
        font.setBold(look.isBold);
        font.setStrikeOut(!look.isPrinted);
        painter.setFont(font);
        painter.setPen(look.isPrinted ? Qt::black : Qt::red);
        painter.drawText(place, int(side | Qt::AlignVCenter), text);
    }

    void drawLine(QPainter& painter, const QRect& place, const Line& line, Qt::Alignment side,
                  const QDateTime& now) const
    {
        const bool isTitle = line.sample.startsWith("%title%"), isHuge = isOn(Large, line.hugeColumn);
        const Look look{isOn(Printed, line.columns[Printed]), isHuge || isOn(Large, line.columns[Large]),
                        isTitle || isHuge ? 10 : 8};
        if (isOn(Shaded, line.columns[Shaded])) painter.fillRect(place, QColor(128, 128, 128));
        QStringList parts = line.sample.split('\t');
        for (int i = 0; i < parts.size(); ++i) {
            parts[i]
                .replace("%date%", now.toString("yyyy-MM-dd"))
                .replace("%time%", now.toString("HH:mm:ss"))
                .replace("%title%", title_->text());
            if (i == 0)
                drawText(painter, place, parts[i], isTitle ? Qt::AlignHCenter : side, look);
            else
                drawText(painter, place.adjusted(0, 0, -50 * int(parts.size() - 1 - i), 0), parts[i],
                         Qt::AlignRight, look);
        }
    }

    bool isOn(Switch kind, int column) const { return column && boxes_[kind][std::abs(column)]->isChecked(); }

    db::Params rowIn(Switch kind) const
    {
        return {{"table", db::Name(switchTables[kind])}, {"store", GetStoreIdx()}, {"sheet", number_}};
    }

    QLayout* block(const QList<Line>& lines, bool isFirst)
    {
        static const QString captions[] = {"사용", "크게", "음영", "영문"};
        auto* grid = new QGridLayout;
        grid->setVerticalSpacing(8);
        for (int i = 0; i < 4; ++i) {
            QWidget* header =
                i == Printed && sheet_.tickedByHeader ? printAllButton(isFirst) : new QLabel(captions[i]);
            header->setFixedHeight(24);
            grid->addWidget(header, 0, i + 1, Qt::AlignCenter);
        }
        int row = 0;
        for (const Line& line : lines) {
            grid->addWidget(new QLabel(line.label), ++row, 0);
            for (const Switch kind : {Printed, Large, Shaded})
                if (line.columns[kind] > 0)
                    grid->addWidget(box(kind, line.columns[kind]), row, kind + 1, Qt::AlignCenter);
            if (line.columns[Shaded]) {
                auto* english = new QCheckBox; // no till asks for it
                english->setEnabled(false);
                grid->addWidget(english, row, 4, Qt::AlignCenter);
            }
            if (line.hugeColumn) grid->addWidget(box(Large, line.hugeColumn, "아주크게"), row, 5);
        }
        grid->setRowStretch(row + 1, 1);
        return grid;
    }

    QWidget* printAllButton(bool isFirst)
    {
        auto* button = ui::makeButton(
            isFirst ? QByteArray("BtnPrintAll") + QByteArray::number(number_) : QByteArray(), "사용", [this] {
                for (int column = 1; column <= sheet_.tickedByHeader; ++column)
                    if (!isOn(Printed, column) && !set(Printed, column, true)) return;
            });
        button->setStyleSheet("min-width: 0; padding: 2px 6px");
        return button;
    }

    QCheckBox* box(Switch kind, int column, const QString& caption = {})
    {
        static constexpr int firstTags[3][3] = {{100, 200, 300}, {500, 600, 700}, {900, 1000, 1100}};
        auto* box = boxes_[kind][column] = new QCheckBox(caption);
        box->setObjectName(QString("Check%1").arg(firstTags[number_ - 1][kind] + column - 1));
        connect(box, &QCheckBox::clicked, this, [=, this](bool on) { set(kind, column, on); });
        return box;
    }

    bool set(Switch kind, int column, bool on)
    {
        const bool isWritten = writeFor(GetStoreIdx(), "저장이 실패하였습니다.", [&] {
            tenant().exec(
                "update :table set :column = :state where store_idx = :store and maintitle = :sheet",
                rowIn(kind) +
                    db::Params{{"column", db::Name(QString("no%1").arg(column))}, {"state", on ? "Y" : "N"}});
        });
        boxes_[kind][column]->setChecked(isWritten ? on : !on);
        changed_();
        return isWritten;
    }

    const int number_;
    const Sheet& sheet_;
    const std::function<void()> changed_;
    QLineEdit* title_ = new QLineEdit;
    QMap<int, QCheckBox*> boxes_[3];
};

class TfmPrintOption : public SettingsScreen {
  public:
    TfmPrintOption() : SettingsScreen("영수증 폼 관리", Tool::Refresh, {})
    {
        tabs_->setObjectName("PageControl1");
        for (int i = 0; i < sheets().size(); ++i)
            tabs_->addTab(new SheetPage(i + 1, [this] { drawPreview(); }), sheets()[i].name);
        auto* footerPage = new QWidget;
        auto* footerRows = new QVBoxLayout(footerPage);
        footerRows->addWidget(footer_);
        footerRows->addWidget(ui::makeButton("BtnSaveFooter", "저장", [this] { saveFooter(); }), 0,
                              Qt::AlignRight);
        footerRows->addStretch();
        tabs_->addTab(footerPage, "영수증 하단문구");
        connect(tabs_, &QTabWidget::currentChanged, this, [this] { reload(); });

        preview_->setObjectName("Preview");
        sample_->setObjectName("Sample");
        sample_->setReadOnly(true);
        papers_->setFixedSize(paper);
        papers_->addWidget(preview_);
        papers_->addWidget(sample_);
        auto* beside = new QGridLayout;
        beside->addWidget(papers_, 0, 0, 1, 2);
        beside->addWidget(saveTitle_, 1, 0);
        beside->addWidget(ui::makeButton("BtnPreview", "미리보기", [this] { drawPreview(); }), 1, 1);
        beside->setRowStretch(2, 1);
        auto* sides = new QHBoxLayout;
        sides->addWidget(tabs_);
        sides->addLayout(beside);
        panel->addLayout(sides);
    }

  private:
    // Every page is read when it comes to the front: "갱신" is only for one that could not be.
    void reload() override
    {
        SettingsScreen::reload();
        setTools(isLoaded() ? Tools() : Tools(Tool::Refresh), saveCaption());
    }

    SheetPage* page() const { return dynamic_cast<SheetPage*>(tabs_->currentWidget()); }

    void load() override
    {
        saveTitle_->setVisible(page());
        papers_->setCurrentIndex(page() ? 0 : 1);
        if (page()) {
            page()->load();
        } else if (!hasFooter_ || !footer_->hasChanges()) { // what was typed waits for "저장"
            const QString note =
                tenant().value("select note from ss_etc_option where store_idx = :store and title = 'YSMSG'",
                               {{"store", GetStoreIdx()}});
            footer_->setValue("note", fromCommaText(note).join('\n'));
            footer_->countAsRead();
            hasFooter_ = true;
        }
        drawPreview();
    }

    // As typed: blanks before the first line centre it on the paper.
    QString footer() const { return footer_->value("note"); }

    void drawPreview()
    {
        if (!page()) {
            const QString rule = RepeatText("-", 42);
            return sample_->setPlainText(QStringList{rule, "품명\t수량\t금액", rule, "비빔밥\t1\t11,000",
                                                     rule, "순매출\t\t10,000", "부가세\t\t1,000",
                                                     "봉사료\t\t0", "총매출\t\t11,000", rule,
                                                     "계산담당자 : 홍길동", rule, footer()}
                                             .join('\n'));
        }
        QPixmap picture(paper * devicePixelRatioF());
        picture.setDevicePixelRatio(devicePixelRatioF());
        picture.fill(Qt::white);
        QPainter painter(&picture);
        painter.setPen(Qt::lightGray);
        painter.drawRect(QRect({0, 0}, paper - QSize(1, 1)));
        page()->draw(painter, opened_);
        painter.end();
        preview_->setPixmap(picture);
    }

    void saveFooter()
    {
        const QString note = footer().isEmpty() ? QString() : toCommaText(footer().split('\n')).left(2000);
        const db::Params row{{"store", GetStoreIdx()}, {"note", note}};
        const auto write = [&] {
            if (!footer_->hasChanges()) return;
            tenant().exec(R"(
                with changed as (update ss_etc_option set note = :note, upddt = sysdate_text()
                                 where store_idx = :store and title = 'YSMSG' returning 1)
                insert into ss_etc_option (store_idx, title, note, posno, upddt)
                select :store, 'YSMSG', :note, '001', sysdate_text()
                where not exists (select from changed))",
                          row);
        };
        if (!maySave() || !writeFor(GetStoreIdx(), "영수증 하단 문구 저장에 실패하였습니다.", write)) return;
        footer_->countAsRead();
        drawPreview();
        ShowMsg("영수증 하단 문구를 저장하였습니다.");
    }

    const QDateTime opened_ = QDateTime::currentDateTime();
    QTabWidget* tabs_ = new QTabWidget;
    Form* footer_ = new Form({Field("note", "EditFooter", "", Field::Memo).untrimmed().upTo(1900).lines(20)});
    bool hasFooter_ = false; // it was read, whatever has become of the other pages
    QStackedWidget* papers_ = new QStackedWidget;
    QLabel* preview_ = new QLabel;
    QPlainTextEdit* sample_ = new QPlainTextEdit;
    QPushButton* saveTitle_ = ui::makeButton("BtnSaveTitle", "저장", [this] {
        if (maySave()) page()->saveTitle();
    });
};

} // namespace

void ShowPrintOptionForm()
{
    if (!IsStoreLogin()) return ShowMsg("매장용 메뉴입니다.");
    SettingsScreen::open<TfmPrintOption>("TfmPrintOption");
}

} // namespace pos::tills
