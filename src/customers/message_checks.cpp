#include "customers/message_checks.h"

#include "customers/words.h"

namespace customers {

QString faultOfSubject(const QString& subject)
{
    if (subject.isEmpty()) return "제목을 입력하세요.";
    if (messageBytes(subject) > 40) return "제목은 40Byte(한글20자, 영문40자)를 초과할 수 없습니다.";
    return {};
}

QString faultOfReplyLength(const QString& typed)
{
    const QString number = plainNumber(typed);
    if (number.isEmpty()) return "회신번호를 입력하세요.";
    if (number.size() < 8 || number.size() > 15) return "정확한 회신번호를 입력하세요.";
    return {};
}

QString faultOfReplyForm(const QString& typed)
{
    const auto isNationalAt = [&](int place) {
        return QStringList{"15", "16", "18"}.contains(typed.mid(place, 2));
    };
    if (typed.size() < 7) return "회신번호 규칙이 잘못되었습니다.";
    if (!typed.startsWith('0')) return isNationalAt(0) ? "" : "지역번호를 입력 하셔야 합니다.";
    const bool endsInOne = QStringList{"031", "041", "051", "061"}.contains(typed.left(3));
    const bool isSeoul = typed.startsWith("02") && typed[2].isDigit(); // 025151234 is 02-515-1234
    if ((isNationalAt(3) && !isSeoul) || (isNationalAt(2) && !endsInOne))
        return "대표번호 앞에 지역번호가 있으면 안됩니다.";
    return {};
}

} // namespace customers
