#include "support/sheet.h"

#include <algorithm>

namespace test {

QStringList texts(const printing::Document& document, int page, const QRectF& area)
{
    std::vector<printing::Text> all = document.page(page).texts;
    std::stable_sort(all.begin(), all.end(), [](const printing::Text& a, const printing::Text& b) {
        return std::pair(a.box.top(), a.box.left()) < std::pair(b.box.top(), b.box.left());
    });
    QStringList texts;
    for (const printing::Text& text : all)
        if (area.isNull() || area.contains(text.box.center() / printing::Millimetre)) texts += text.text;
    return texts;
}

QString drawn(const printing::Document& document, int page)
{
    QStringList texts;
    for (const printing::Text& item : document.page(page).texts)
        texts += item.text.simplified();
    return texts.join('|');
}

} // namespace test
