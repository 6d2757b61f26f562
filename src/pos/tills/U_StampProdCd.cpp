// Which goods of a brand collect stamps.
#include "pos/tills/mover.h"
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/button.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>

namespace pos::tills {

bool ShowStampProdCd(QWidget* parent, const QString& brand)
{
    Mover mover({"TfmStampProdCd", "스템프 적용 상품 설정", "스템프 적용 안하는 상품",
                 "스템프 적용 하는 상품", "코드", "상품명"},
                parent);
    auto* classes = new QComboBox(&mover);
    classes->setObjectName("OptionLargeGroup");
    try {
        Choices choices{{"", "전체"}};
        for (const db::Row& row : readRows(R"(
                select prod_l1_cd, prod_l1_nm from pi_1
                where store_idx = :brand and upper(virtual) = 'N' and use_yn = 'Y' order by seq)",
                                           {{"brand", brand}}))
            choices += {row.text("prod_l1_cd"), row.text("prod_l1_nm")};
        FillCombo(classes, choices, choices.value(1).code);
    } catch (const db::Error& error) {
        ShowFailure("스탬프 관리 대분류 조회실패: %1", error);
    }
    const auto load = [&] {
        try {
            mover.setRows(readRows(R"(
                select prod_cd as code, prod_nm as name, collects as is_right from stamp_goods
                where store_idx = :brand and use_yn = 'Y' and (prod_l1_cd = :class or :class is null) order by prod_cd)",
                                   {{"brand", brand}, {"class", classes->currentData().toString()}}));
        } catch (const db::Error& error) {
            mover.setRows({});
            ShowFailure("스탬프 관리 상품 조회실패: %1", error);
        }
    };
    QObject::connect(classes, &QComboBox::activated, &mover, load);
    mover.header->addWidget(new QLabel("대분류"));
    mover.header->addWidget(classes);
    mover.header->addWidget(ui::makeButton("BtnOpen", "조회", load));
    mover.header->addStretch();

    // "매장 전송" takes these flags to the tills, but an earlier change of the goods must go on waiting for
    // them.
    const auto write = [&] {
        for (const bool collects : {true, false})
            tenant().exec(R"(
                update pi_master set dccode_use = :flag, send_yn = case send_yn when 'N' then 'N' else 'Y' end
                where store_idx = :brand and prod_cd = any(:goods)
                  and prod_cd in (select prod_cd from stamp_goods where store_idx = :brand and collects <> :collects))",
                          {{"flag", collects ? "Y" : "N"},
                           {"collects", collects},
                           {"brand", brand},
                           {"goods", mover.moved(collects)}});
    };
    mover.apply = [&] {
        if (writeFor(brand, "스탬프 관리 상품적용 변경실패: %1", write)) mover.accept();
    };
    load();
    return mover.exec() == QDialog::Accepted;
}

} // namespace pos::tills
