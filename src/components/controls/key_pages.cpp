/*
 * Shows a list of keys on a fixed set of buttons, one page at a time. The buttons are made once;
 * setKeys, setRows and turn only change the page or the number of rows and let showPage fill them
 * again. Indexes given to choose and sent by pressed count through the whole list, not the page.
 * showPage also resets the choice, so a caller that wants a certain key down calls choose
 * afterwards.
 */
#include "components/controls/key_pages.h"

#include "components/controls/RkImgButton.h"
#include "platform/ui/busy.h"

#include <QGridLayout>

static constexpr int gap = 2;

static TRkImgButton* makeKey(const QString& name, QWidget* parent)
{
    auto* key = new TRkImgButton(parent);
    key->setObjectName(name);
    key->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    key->setMinimumSize(32, 44);
    return key;
}

KeyPages::KeyPages(const Options& options, QWidget* parent)
    : QWidget(parent), options_(options), grid_(new QGridLayout(this)), arrows_(new QWidget(this))
{
    grid_->setContentsMargins(0, 0, 0, 0);
    grid_->setSpacing(gap);
    for (int place = 0; place < keysPerPage(); ++place) {
        TRkImgButton* key =
            makeKey(options.keyObject + QString::number(place + 1).rightJustified(2, '0'), this);
        // page_ is read at the time of the click, so one connection serves every page.
        connect(key, &QAbstractButton::clicked, this,
                [this, place] { press(page_ * keysPerPage() + place); });
        grid_->addWidget(key, place / options.columns, place % options.columns);
        buttons_ += key;
    }
    for (int column = 0; column < options.columns; ++column)
        grid_->setColumnStretch(column, 1);

    auto* pair = new QHBoxLayout(arrows_);
    pair->setContentsMargins(0, 0, 0, 0);
    pair->setSpacing(gap);
    for (const int step : {-1, 1}) {
        TRkImgButton* arrow = makeKey(step < 0 ? options.leftObject : options.rightObject, arrows_);
        arrow->SetTxt(step < 0 ? "◀" : "▶");
        connect(arrow, &QAbstractButton::clicked, this, [this, step] { turn(step); });
        pair->addWidget(arrow);
    }
    setRows(options.rows);
}

void KeyPages::setRows(int rows)
{
    // The buttons plus the arrow cell give the rows built at first: with 4 columns and 11 buttons,
    // 12 / 4 = 3 is the most.
    options_.rows = std::clamp(rows, 1, int(buttons_.size() + 1) / options_.columns);
    for (int place = 0; place < buttons_.size(); ++place)
        buttons_[place]->setVisible(place < keysPerPage());
    grid_->removeWidget(arrows_);
    grid_->addWidget(arrows_, options_.rows - 1, options_.columns - 1);
    page_ = 0;
    showPage();
}

void KeyPages::setKeys(const QList<Key>& keys, Page page)
{
    keys_ = keys;
    // A shorter list may no longer have the old page, so the last one left is shown.
    page_ = page == SamePage ? std::min(page_, pageCount() - 1) : 0;
    showPage();
}

int KeyPages::pageCount() const
{
    // Rounds up: 12 keys at 11 per page give (12 + 10) / 11 = 2. An empty list still has one page,
    // which keeps the remainder in turn defined.
    return std::max(1, (int(keys_.size()) + keysPerPage() - 1) / keysPerPage());
}

void KeyPages::showPage()
{
    int first = -1;
    for (int place = 0; place < keysPerPage(); ++place) {
        const int index = page_ * keysPerPage() + place;
        // Past the end of the list this is an empty key, which wipes what the previous page left
        // on the button.
        const Key key = keys_.value(index);
        TRkImgButton& button = *buttons_[place];
        button.SetTxt(key.text);
        button.SetTxt1(key.second);
        button.SetAmt(key.amount);
        QPalette colours;
        if (key.colour.isValid()) colours.setColor(QPalette::Button, key.colour);
        if (key.amountColour.isValid()) colours.setColor(QPalette::WindowText, key.amountColour);
        button.setPalette(colours);
        button.setEnabled(index < keys_.size() && !(key.isBlank && options_.choosesOne));
        if (first < 0 && index < keys_.size() && !key.isBlank) first = index;
    }
    arrows_->setEnabled(pageCount() > 1);
    choose(options_.choosesOne ? first : -1);
}

void KeyPages::choose(int index)
{
    chosen_ = index;
    for (int place = 0; place < keysPerPage(); ++place)
        buttons_[place]->SetButtonUpState(page_ * keysPerPage() + place != index);
}

void KeyPages::press(int index)
{
    ui::keepInput();
    choose(options_.choosesOne ? index : chosen_);
    // The choice is already set when the signals go out, so a receiver can read chosenCode.
    if (options_.choosesOne) emit choiceChanged();
    emit pressed(index);
}

void KeyPages::turn(int pages)
{
    ui::keepInput();
    // Adding the count avoids a negative remainder: from page 0 of 3, a step back gives (0 - 1 +
    // 3) % 3 = 2.
    page_ = (page_ + pages + pageCount()) % pageCount();
    showPage();
    if (options_.choosesOne) emit choiceChanged();
    emit turned();
}
