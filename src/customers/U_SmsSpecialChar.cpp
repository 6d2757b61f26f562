#include "customers/dialogs.h"
#include "customers/message_memo.h"
#include "platform/ui/button.h"

#include <QDialog>
#include <QGridLayout>
#include <QTabWidget>
#include <QToolButton>

namespace customers {

namespace {

struct Tab {
    QString caption;
    int columns;
    QStringList entries;
};

// clang-format off
const QList<Tab> palette{
    {"특수문자", 15, {
        "§", "※", "☆", "★", "○", "●", "◎", "◇", "◆", "□", "■", "△", "▲", "▽", "▼",
        "→", "←", "↑", "↓", "↔", "◀", "♥", "♠", "♡", "♤", "▶", "▷", "♪", "◁", "〓",
        "♧", "♣", "⊙", "◈", "▣", "◐", "◑", "▒", "▦", "♨", "☏", "☎", "☞", "☜", "♬",
        "㈜", "™", "℡", "ㆀ", "ε", "『", "』", "ⓛ", "∏", "ご", "♂", "↗", "↙", "↖", "↘",
        "ψ", "＼", "∑", "†", "㏘", "㏂", "㉿", "づ", "￥", "‡", "Ω", "▤", "π", "Ø", "♀",
    }},
    {"웃음", 4, {
        "⌒⌒", "^_^", "^0^", "s(￣▽￣)/", "(/^^)/", "^o^~♬",
        "*^^*", "ㅎ.ㅎ", "^.~", "^-^b", "^▽^", "^ε^",
        "^▽^", "(~^^)~", "=^.^=", "n_n", "~_~", "(^^)γ",
        "☆(~.^)/", "(*^o^*)", "↖(^▽^)↗", "(￣∇￣)", "(*^.^)♂", "(=^▽^)/ ♪ ",
    }},
    {"사랑", 4, {
        "♥.♥", "^o^~♬", "(*^}{^*)", "ⓛⓞⓥⓔ", "(づ￣ ³￣)づ", "(づ^.^)づ~♡",
        "@-m-m--", "☞♡☜", "(*..)(..*)", "*♥o♥*", "(♡.♡)", "ε♡₃ε♥",
        "(^*^)kiss", ">>------▷♡", "(*_*)", "(*^^)σ(^_^)", "(*^-^)♡(^o^*)", "(~.^)s",
        "＼(*^▽^*)ノ", "(/^o^)/♡", "(*'-⌒*)ⓥ ♡", "*⌒З^)^.⌒*)", "づ￣ ³￣~♡ ",
    }},
    {"슬픔/상처", 4, {
        "(づ_T)", "(ㅠ.ㅠ)", "(#_-)", "o(T^T)o", "ㅠ.ㅠ", "(-_-メ)",
        "(o_Φ)", "(X_X)", "Θ_Θ", "(∏.∏)", "(づ_ど)", "Y.Y",
        "(￣^￣)", "(♨_♨)", "TmT", "ご.ご", "(=_=;)", "⊇.⊆",
        "∋.∈", "(_ __)_", "(-.￥)", "@_O", "●⊙",
    }},
    {"화남/놀람", 4, {
        "Θ_Θ", "-_-a", "('o')", "(｀へ´)", "(-ヘㅡメ)凸", "┏(-_-メ)┓",
        "~(> <ㆀ )/", "--メ凸", "( ` _)乂(_′ )", "⊙⊙ㆀ", "⊙.⊙", "ㅡㅡ+",
        "s(` o´)y", "づºДº)つ", "( ;￢_￢)", "┏(;-_-)┛", "(*｀Д´)/", "( -_-)c<+_=)",
        "O_O", "(@.@)", "★.★", "s( ─━┘Д└━─)z",
    }},
    {"기타", 4, {
        "<:3)--", "(^(oo)^)", "(:::[ ]:::)", "(``)( :)(..)(: )(``)", "((ど( ^0^ )つ))", "[(￣.￣)]zZ",
        "■■■■■□90%", "(￣_￣>-(^▽^;)", "(`` )( ``)", "(T(oo)T)", "(^.^)=O)#.#)", "?‥…─━★",
        "∑⊙)++333=◀", "(ノ^_^)ノ~~⑩", "(__)zzz", "( ^▽^)/＼(^_^ )", "(っㅡ ㅡ)つ━●", "(*.*)@==(`.`)",
    }},
};
// clang-format on

} // namespace

void ShowSpecialCharacters(MessageMemo& memo, const char* name)
{
    QDialog dialog(memo.window());
    dialog.setObjectName(name);
    dialog.setWindowTitle("특수문자 / 이모티콘");
    auto* tabs = new QTabWidget;
    for (const Tab& tab : palette) {
        auto* page = new QWidget;
        auto* grid = new QGridLayout(page);
        grid->setSpacing(2);
        for (int i = 0; i < tab.entries.size(); ++i) {
            auto* button = new QToolButton;
            button->setText(tab.entries[i]);
            button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
            QObject::connect(button, &QToolButton::clicked, &memo,
                             [&memo, button] { memo.insert(button->text()); });
            grid->addWidget(button, i / tab.columns, i % tab.columns);
        }
        tabs->addTab(page, tab.caption);
    }
    auto* rows = new QVBoxLayout(&dialog);
    rows->addWidget(tabs);
    rows->addWidget(ui::makeButton("BtnCancel", "닫기", [&] { dialog.reject(); }), 0, Qt::AlignRight);
    dialog.exec();
    memo.setFocus();
}

} // namespace customers
