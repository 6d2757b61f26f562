#include "pos/tills/key_panel.h"

namespace pos::tills {

const FunctionKey& functionKey(int number)
{
    using enum FunctionKey::Kind;
    static const FunctionKey spare{"NONE", "", Spare};
    static const QList<FunctionKey> keys{{"MGR_MENU", "관리메뉴"},
                                         {"SAL_MENU", "영업메뉴"},
                                         {"PLUS_MINUS", "수량 +/-"},
                                         {"APP_CANCEL", "승인취소"},
                                         {"PAS_REMARK", "비고"},
                                         {"TAKE_OUT", "포장"},
                                         {"CASH_LARGE", "현금(대)", Unlisted, 2},
                                         {"CARD_LARGE", "카드(대)", Unlisted, 2},
                                         {"ORD_DONE_LARGE", "주문완료(대)", Unlisted, 2},
                                         {"CASH_SMALL", "현금", Unlisted},
                                         {"CARD_SMALL", "카드", Unlisted},
                                         {"CREDIT_SMALL", "외상"},
                                         {"TOKEN", "상품권"},
                                         {"DC", "할인"},
                                         {"DC_CANCEL", "할인취소"},
                                         {"ORD_DONE_SMALL", "주문완료", Unlisted},
                                         {"REL_CARD", "제휴카드"},
                                         {"HOLD_RESTORE", "보류/복원"},
                                         {"SHIP", "배달"},
                                         {"SVC_AMT", "봉사료"},
                                         {"SERVICE", "서비스"},
                                         {"CHECK_INQUIRY", "수표조회"},
                                         {"BILL_REPUB", "영수증재발행"},
                                         {"KIC_REPRINT", "주방재인쇄"},
                                         {"GOODS_SEARCH", "상품검색"},
                                         {"MONEYCHANGE", "환전"},
                                         {"ADD_FUNC", "추가기능", Fixed},
                                         {"CHANGED", "변경"},
                                         {"CUST_CARD", "회원카드"},
                                         {"EMR_REG", "긴급등록"},
                                         {"DOUBLE_WT", "곱빼기"},
                                         {"GUESTCOUNT", "객수"},
                                         {"MANAGERCHANGE", "담당자변경"},
                                         {"PASTTIME", "경과시간"},
                                         {"RESERVATION", "예약"},
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         spare,
                                         {"EXIT", "종료", Fixed}};
    return keys[number - 1];
}

KeyPanel KeyPanel::standard(int mode)
{
    // Column by column, from the top.
    static const QList<int> layouts[] = {{1, 3, 4, 6, 2, 14, 15, 18, 13, 17, 5, 28, 8, 29, 27, 7, 23, 45},
                                         {3, 4, 14, 15, 13, 17, 5, 6, 12, 26, 21, 28, 8, 29, 27, 7, 16, 45},
                                         {1, 4, 3, 25, 2, 22, 14, 15, 13, 18, 29, 28, 8, 17, 27, 7, 30, 45}};
    KeyPanel panel;
    int filled = 0;
    for (const int key : layouts[mode - 1]) {
        panel.put(key, {filled / rows + 1, filled % rows + 1});
        filled += functionKey(key).height;
    }
    return panel;
}

int KeyPanel::keyAt(QPoint place) const
{
    for (const auto& [key, top] : places_.asKeyValueRange())
        if (top.x() == place.x() && place.y() >= top.y() && place.y() < top.y() + functionKey(key).height)
            return key;
    return 0;
}

bool KeyPanel::isFree(int key, QPoint place) const
{
    return !keyAt(place) && !keyAt(place + QPoint(0, functionKey(key).height - 1));
}

} // namespace pos::tills
