#include "support/sheet.h"

#include <algorithm>

namespace test {

QStringList texts(const print::Document& document, int page, const QRectF& area)
{
    std::vector<print::Text> all = document.page(page).texts;
    std::stable_sort(all.begin(), all.end(), [](const print::Text& a, const print::Text& b) {
        return std::pair(a.box.top(), a.box.left()) < std::pair(b.box.top(), b.box.left());
    });
    QStringList texts;
    for (const print::Text& text : all)
        if (area.isNull() || area.contains(text.box.center() / print::Millimetre)) texts += text.text;
    return texts;
}

QString drawn(const print::Document& document, int page)
{
    QStringList texts;
    for (const print::Text& item : document.page(page).texts)
        texts += item.text.simplified();
    return texts.join('|');
}

} // namespace test
