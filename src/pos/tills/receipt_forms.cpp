#include "pos/tills/receipt_forms.h"

#include <QRegularExpression>

namespace receipt {

static Line rule(int number, int column)
{
    return {QString("라인%1").arg(number), {column}, RepeatText("-", 65)};
}

const QList<Sheet>& sheets()
{
    constexpr bool joined = true;
    // clang-format off
    static const QList<Sheet> sheets{
        {"영수증", {
            {"대기번호", {1, 1, 1}, "대기번호 : 12"},
            {"영수증번호", {2, -1, 2}, "영수증번호 : 0034", joined},
            {"상호", {3, 2, 3}, "상호 : 우리식당"},
            {"사업자번호", {4, 3, 4}, "123-45-67890"},
            {"전화번호", {5, -3, 5}, "02-123-4567", joined},
            {"대표자", {6, -3, 6}, "홍길동", joined},
            {"주소", {7, 4, 7}, "주소 : 서울특별시 중구 중앙로 1"},
            {"주문자", {26, 15, 19}, "테이블 : 5\t주문자 : 홍길동"},
            {"매출일자", {8, 5, 8}, "매출일자 : %date%"},
            {"시간", {9, -5, 9}, "%time%", joined},
            rule(1, 10),
            {"항목", {11, 6, 10}, "품명\t수량\t할인\t금액"},
            rule(2, 12),
            {"상품내용", {13, 7, 11}, "비빔밥\t1\t0\t11,000"},
            rule(3, 14),
            {"순매출", {15, 8, 12}, "순매출\t10,000"},
            {"부가세", {17, 10, 14}, "부가세\t1,000"},
            {"봉사료", {16, 9, 13}, "봉사료\t0"},
            {"총매출", {18, 11, 15}, "총매출\t11,000"},
            rule(4, 19),
            {"계산담당자", {20, 12, 16}, "계산담당자 : 홍길동"},
            rule(5, 21),
            {"승인내용", {22, 13, 17}, "카드승인 : 12345678\t11,000"},
            rule(6, 23),
            {"하단문구", {24, 14, 18}, "이용해 주셔서 감사합니다."},
            {"바코드", {25}}}, 14, 25},
        {"고객주문서", {
            {"타이틀", {1, 1, 1}, "%title%"},
            {"테이블번호", {2, 2, 2}, "테이블 : 5"},
            {"주문번호", {3, -2, 3}, "주문번호 : 0034", joined},
            {"객수", {4, 3, 4}, "객수 : 2"},
            {"주문담당자", {5, 4, 5}, "주문담당자 : 홍길동"},
            rule(1, 6),
            {"항목", {7, 5, 6}, "품명\t수량\t금액"},
            rule(2, 8),
            {"내용", {9, 6, 7}, "비빔밥\t1\t9,000"},
            rule(3, 10),
            {"추가내용", {11, 7, 8}, "(추가) 사이다\t1\t2,000"},
            rule(4, 12),
            {"순매출", {13, 8, 9}, "순매출\t10,000"},
            {"봉사료", {14, 9, 10}, "봉사료\t0"},
            {"부가세", {15, 10, 11}, "부가세\t1,000"},
            {"총매출", {16, 11, 12}, "총매출\t11,000"},
            rule(5, 17),
            {"매출일자", {18, 12, 13}, "매출일자 : %date%"}}, 14, 18},
        {"주방주문서", {
            {"타이틀", {1, 1, 1}, "%title%\t(추가)"},
            {"테이블번호", {2, 2, 2}, "테이블 : 5"},
            {"주문번호", {3, -2, 3}, "주문번호 : 0034", joined},
            {"주문자", {4, 3, 4}, "주문자 : 홍길동"},
            {"객수", {5, -3, 5}, "객수 : 2", joined},
            rule(1, 6),
            {"항목", {7, 4, 6}, "품명\t수량"},
            rule(2, 8),
            {"내용", {9, 5, 7}, "비빔밥\t1", !joined, 7},
            rule(3, 10),
            {"주문시간", {11, 6, 8}, "주문시간 : %date% %time%"}}, 11, 0}};
    // clang-format on
    return sheets;
}

QString RepeatText(const QString& piece, int count)
{
    return piece.repeated(count);
}

QString toCommaText(const QStringList& lines)
{
    static const QRegularExpression special(R"([\s,"])");
    QStringList parts;
    for (QString line : lines)
        parts += line.contains(special) ? QString('"' + line.replace('"', "\"\"") + '"') : line;
    return parts.join(',');
}

QStringList fromCommaText(const QString& text)
{
    QStringList lines{QString()};
    bool isQuoted = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (isQuoted && text.mid(i, 2) == "\"\"")
            lines.last() += text[i++];
        else if (text[i] == '"')
            isQuoted = !isQuoted;
        else if (text[i] == ',' && !isQuoted)
            lines += QString();
        else
            lines.last() += text[i];
    }
    return lines;
}

} // namespace receipt
