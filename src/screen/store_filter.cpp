#include "screen/store_filter.h"

#include "common/dm.h"
#include "common/login.h"

#include <QAction>
#include <QLineEdit>
#include <QStyle>

StoreFilter::StoreFilter(FilterBar& bar, const Options& options)
    : Filter(bar, "store", {}), options_(options), edit_(new QLineEdit)
{
    place(edit_, options.object, 140);
    edit_->setPlaceholderText("매장명");
    edit_->setEnabled(!IsStoreLogin());
    QAction* action = edit_->addAction(style()->standardIcon(QStyle::SP_FileDialogContentsView),
                                       QLineEdit::TrailingPosition);
    action->setToolTip("매장 찾기");
    connect(action, &QAction::triggered, this, &StoreFilter::pick);
    connect(edit_, &QLineEdit::returnPressed, this, [this] {
        if (options_.onEnter == Pick)
            pick();
        else
            emit submitted();
    });
    connect(edit_, &QLineEdit::textEdited, this, [this] {
        if (options_.typing == DropsKey) key_.clear();
    });
}

void StoreFilter::setStore(const QString& key, const QString& name)
{
    key_ = key;
    edit_->setText(name);
}

void StoreFilter::reset()
{
    setStore({}, {});
}

QString StoreFilter::text() const
{
    return edit_->text().trimmed();
}

std::optional<db::Value> StoreFilter::value(const QByteArray& parameter) const
{
    if (parameter != "stores") return {};
    return stores();
}

QStringList StoreFilter::stores() const
{
    return {};
}

void StoreFilter::pick() {}
