// Sends a brand's stamp rules and goods to the tills of chosen stores.
#include "pos/tills/mover.h"
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/message.h"

namespace pos::tills {

bool ShowStampSendStore(QWidget* parent, const QString& brand, const QString& brandName)
{
    Mover mover({"TfmStampSendStore", '[' + brandName + "] 스탬프 매장 전송", "매장 리스트", "적용 매장",
                 "매장코드", "매장명"},
                parent);
    try {
        mover.setRows(readRows(R"(
            select store_idx as code, store_nm as name, false as is_right from store_scope(:user, :brand)
            where store_use = 'Y' order by store_idx)",
                               {{"brand", brand}}));
    } catch (const db::Error& error) {
        ShowFailure("매장정보 조회 실패 %1", error);
        return false;
    }
    QString own; // stores whose own cards would give way
    const auto check = [&] {
        if (readRows("select from stamp_goods where store_idx = :brand and collects limit 1",
                     {{"brand", brand}})
                .isEmpty())
            throw Refusal("스탬프 적용 할 상품이 없습니다.\r\n적립상품 설정을 확인하세요.");
        if (mover.moved(true).isEmpty()) throw Refusal("적용 할 매장을 선택하세요.");
        own = readRows(R"(
            select string_agg(store_nm, ', ' order by store_nm) from dc_code join directory.ecm_store_info using (store_idx)
            where store_idx = any(:stores) and dc_cd = '900070' and use_yn = 'Y' and bigo in ('STORE', 'STNBR'))",
                       {{"stores", mover.moved(true)}})
                  .text(0, 0);
    };
    const auto send = [&] {
        check();
        tenant().exec("call send_stamps(:brand, :stores)", {{"brand", brand}, {"stores", mover.moved(true)}});
    };
    mover.apply = [&] {
        const QString failed = "매장 전송 실패 %1";
        if (writeFor(brand, failed, check) &&
            agrees((own.isEmpty() ? "" : "매장단독 스탬프가 브랜드 스탬프로 바뀌는 매장: " + own + "\r") +
                   "선택된 매장에 적용하시겠습니까?"))
            mover.done(writeFor(brand, failed, send) ? QDialog::Accepted : QDialog::Rejected);
    };
    return mover.exec() == QDialog::Accepted;
}

} // namespace pos::tills
