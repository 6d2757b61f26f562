#include "customers/library.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/pictures.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"
#include "screen/forms/form.h"

#include <memory>
#include <QButtonGroup>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QScrollArea>
#include <QToolButton>

namespace customers {

namespace {

// clang-format off
const Choices categories[]{
    {{"EC1203020001", "저장문구"}, {"EC1203020002", "감사/행운"}, {"EC1203020003", "축하/기념"}, {"EC1203020004", "날씨/시즌"},
     {"EC1203020005", "만남/연락"}, {"EC1203020006", "사과/격려"}, {"EC1203020007", "사랑/우정"}, {"EC1203020008", "유머/패러디"}},
    {{"EC1203120001", "저장문구"}, {"EC1203120002", "감사＆답례"}, {"EC1203120003", "축하☆기념"}, {"EC1203120004", "날씨♤계절"},
     {"EC1203120005", "초대☏만남"}, {"EC1203120006", "안부♧격려"}, {"EC1203120007", "사랑♡우정"}, {"EC1203120008", "유머ㆀ장난"},
     {"EC1203120017", "좋은글♬시"}},
    {{"EC1203120009", "저장문구"}, {"EC1203120010", "감사＆답례"}, {"EC1203120011", "축하☆기념"}, {"EC1203120012", "날씨♤계절"},
     {"EC1203120013", "초대☏만남"}, {"EC1203120014", "안부♧격려"}, {"EC1203120015", "사랑♡우정"}, {"EC1203120016", "유머ㆀ장난"},
     {"EC1204020001", "업무"}, {"EC1204020002", "기타"}}};
// clang-format on

const char* const entries = R"(
    select * from (
        select emo_idx as idx, emo_type as kind, emo_cate_idx, top_lev_idx, user_idx, emo_subject as subject,
               emo_content as content, null as path, coalesce(emo_hit, 0) as hit, reg_date
        from directory.msg_emoticon where emo_type <> 'MMS'
        union all
        select mms_idx, mms_type, emo_cate_idx, top_lev_idx, user_idx, mms_subject, mms_content,
               concat(file_path, '/', file_name), coalesce(mms_hit, 0), reg_date
        from directory.msg_mms_contents) entry
    where kind = :kind and emo_cate_idx = :category and top_lev_idx = :franchise and user_idx = :user
      and has_text(case :column when '1' then subject else content end, :search)
    order by case :order when '2' then hit end desc, reg_date desc, idx desc)";

constexpr int cardsInRow = 3, tabsInRow = 5;
constexpr QSize cardPicture(480, 480); // enough for a card and for a slot

QLabel* makeLabel(const QString& text, Qt::Alignment alignment)
{
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(alignment);
    label->setWordWrap(true);
    label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    return label;
}

} // namespace

Library::Library(MessageKind kind, const std::function<void(const LibraryEntry&)>& take)
    : kind_(kind),
      take_(take),
      tabs_(new QButtonGroup(this)),
      order_(new QComboBox),
      column_(new QComboBox),
      search_(new QLineEdit),
      cards_(new QScrollArea)
{
    setObjectName("P_" + nameOf(kind));
    auto* tabs = new QGridLayout;
    tabs->setSpacing(2);
    for (int i = 0; const Choice& category : categories[int(kind)]) {
        auto* tab = new QToolButton;
        tab->setObjectName(QString("OptionPage_%1").arg(i));
        tab->setText(category.text);
        tab->setCheckable(true);
        tab->setStyleSheet("QToolButton { padding-left: 1px; padding-right: 1px }");
        tab->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        tabs_->addButton(tab, i);
        tabs->addWidget(tab, i / tabsInRow, i % tabsInRow);
        ++i;
    }
    tabs_->button(kind == MessageKind::Mms ? 6 : 1)->setChecked(true);

    order_->setObjectName("CbSortOption");
    column_->setObjectName("CbEmoSearchCul");
    search_->setObjectName("EdEmoSearchStr");
    FillCombo(order_, {{"1", "등록순"}, {"2", "전송순"}}, "1");
    FillCombo(column_, {{"1", "제목"}, {"2", "내용"}}, "1");
    auto* searching = new QHBoxLayout;
    searching->addWidget(order_);
    searching->addWidget(column_);
    searching->addWidget(search_, 1);
    searching->addWidget(ui::makeButton("btnEmoSearch", "검색", [this] { load(); }));

    cards_->setWidgetResizable(true);
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->addLayout(tabs);
    rows->addLayout(searching);
    rows->addWidget(cards_, 1);

    connect(tabs_, &QButtonGroup::idClicked, this, &Library::showTab);
    connect(order_, &QComboBox::activated, this, &Library::load);
    connect(search_, &QLineEdit::returnPressed, this, &Library::load);
}

// Pictures take time to fetch, and most messages need none.
void Library::showEvent(QShowEvent*)
{
    if (!cards_->widget()) load();
}

void Library::showOwn()
{
    showTab(0);
}

void Library::showTab(int tab)
{
    tabs_->button(tab)->setChecked(true);
    order_->setCurrentIndex(0);
    search_->clear();
    load();
}

void Library::load()
{
    if (!IsServerConnected()) return;
    const int tab = tabs_->checkedId();
    auto* page = new QWidget;
    auto* grid = new QGridLayout(page);
    try {
        const PictureServer server = kind_ == MessageKind::Mms ? PictureServer::read() : PictureServer();
        const db::Rows rows = tenant().query(entries, {{"kind", nameOf(kind_)},
                                                       {"category", categories[int(kind_)][tab].code},
                                                       {"franchise", tab == 0 ? GetFranchiseIdx() : "ALL"},
                                                       {"user", tab == 0 ? GetLoginUserIdx() : "ALL"},
                                                       {"column", column_->currentData().toString()},
                                                       {"search", search_->text().trimmed()},
                                                       {"order", order_->currentData().toString()}});
        for (const db::Row& row : rows)
            grid->addWidget(makeCard(row, server), row.index() / cardsInRow, row.index() % cardsInRow);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    for (int column = 0; column < cardsInRow; ++column)
        grid->setColumnStretch(column, 1);
    grid->setRowStretch(grid->rowCount(), 1);
    cards_->setWidget(page);
}

QWidget* Library::makeCard(const db::Row& row, const PictureServer& server)
{
    const bool isPicture = kind_ == MessageKind::Mms;
    const auto entry = std::make_shared<LibraryEntry>(
        LibraryEntry{row.text("idx"), row.text(isPicture ? "path" : "content")});
    QLabel* content =
        isPicture ? makeLabel("이미지 없음", Qt::AlignCenter) : makeLabel(entry->content, Qt::AlignTop);
    content->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    const QString use = isPicture                   ? row.text("hit")
                        : kind_ == MessageKind::Sms ? row.text("user_idx") + " (" + row.text("hit") + ")"
                                                    : QString();

    QPushButton* card =
        ui::makeButton("vFrm" + QByteArray::number(row.index()), {}, [this, entry] { take_(*entry); });
    if (isPicture) {
        card->setEnabled(false); // until its picture has come
        content->setScaledContents(true);
        LoadPicture(server.address(entry->content), card, [=](const QImage& picture) {
            if (picture.isNull()) return;
            entry->picture = QPixmap::fromImage(
                picture.scaled(cardPicture, Qt::KeepAspectRatio, Qt::SmoothTransformation));
            content->setPixmap(entry->picture);
            card->setEnabled(true);
        });
    }
    card->setToolTip("<p style='white-space: pre-wrap'>" + row.text("content").toHtmlEscaped());
    card->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    card->setStyleSheet(
        QString("QPushButton { min-height: %1px; max-height: %1px }").arg(fontMetrics().height() * 10));
    QLabel* subject = makeLabel(row.text("subject"), Qt::AlignHCenter);
    subject->setStyleSheet("font-weight: bold");
    QLabel* counter = makeLabel(use, Qt::AlignRight);
    counter->setStyleSheet("color: " + ui::colour::muted.name());
    auto* rows = new QVBoxLayout(card);
    rows->setContentsMargins(6, 6, 6, 4);
    rows->addWidget(subject);
    rows->addWidget(content, 1);
    rows->addWidget(counter);
    return card;
}

Field ownCategory(MessageKind kind)
{
    const Choices choices = choicesOf(R"(
        select emo_cate_idx, emo_cate_name from directory.msg_emo_category
        where emo_cate_name = '저장문구' and emo_cate_type = :kind
          and top_lev_idx in ('ALL', :franchise) and user_idx in ('ALL', :user)
        order by emo_cate_idx)",
                                      {{"kind", nameOf(kind)}}, "선택하세요");
    return Field("emo_cate_idx", "CbEmoCate", "카테고리", choices)
        .initially(categories[int(kind)].first().code);
}

QString chosenCategoryName(const Form& form)
{
    return form.chosen("emo_cate_idx").value_or(Choice()).text;
}

} // namespace customers
