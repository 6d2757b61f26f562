#include "platform/text/korean.h"

#include <gtest/gtest.h>

TEST(Korean, CountsBytesOfTheCodePage)
{
    EXPECT_EQ(korean::length("아메리카노 ICE"), 14);
    EXPECT_EQ(korean::length("똠뷁"), 4); // outside KS X 1001, inside CP949
    EXPECT_EQ(korean::encoded("가A😀나"), QByteArray("\xB0\xA1"
                                                    "A?\xB3\xAA"));
    EXPECT_EQ(korean::length(""), 0);
}

TEST(Korean, WrapsWithoutSplittingACharacter)
{
    const struct {
        QString text;
        int bytes;
        QString lines;
    } cases[] = {
        {"", 22, ""},
        {"가나다", 6, "가나다"},
        {QString(12, u'가'), 22, QString(11, u'가') + "\n가"},
        {QString(10, u'가') + "abc", 22, QString(10, u'가') + "ab\nc"},
        {"a" + QString(11, u'가'), 22, "a" + QString(10, u'가') + "\n가"},
        {QString(30, u'가'), 28, QString(14, u'가') + '\n' + QString(14, u'가') + "\n가가"},
        {"가나", 1, "가\n나"},
    };
    for (const auto& [text, bytes, lines] : cases)
        EXPECT_EQ(korean::wrapped(text, bytes), lines);
    EXPECT_EQ(korean::left("가나다", 5), "가나");
    EXPECT_EQ(korean::left("가나다", 1), "");
}
