#pragma once
#include "platform/grid/column.h"
#include "platform/net/json.h"
#include "screen/forms/form.h"

namespace ordering::links {

using net::Json;

// A window of the maker's web shop: a store, the form of a new request, and the earlier ones. The shop keeps
// them.
struct ShopRequests {
    const char* name; // class name of the screen
    QString title;
    // Behind key and name of the store. Those named like a column of the store begin with it.
    QList<Field> fields;
    QByteArrayList digitsOnly;
    QList<Check> checks;
    const char* goodsType = nullptr; // the shop's goods of this kind are offered and ordered

    struct {
        const char* path;
        std::function<Json::Members(const Form&)> members; // behind the store's key, before the goods
        QString done, refused, failed;
    } order;
    struct {
        const char *path, *type, *member;
        grid::Columns columns; // named like the members of each element
        QString failed, excel;
    } list;
};

void showShopRequests(const ShopRequests& requests);

} // namespace ordering::links
