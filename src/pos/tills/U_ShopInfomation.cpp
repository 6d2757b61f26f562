// What the tills of a store print and show about it.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/db/table.h"
#include "platform/ui/message.h"

#include <QVBoxLayout>

namespace pos::tills {

namespace {

QList<Field> storeFields()
{
    const auto walk = &Form::focusNext;
    return {
        Field("store_nm", "매장명", 40).group("매장 정보"),
        Field("ceo_nm", "대표자", 10),
        Field("biz_no", "biz", "사업자번호").inParts({3, 2, 5}).onEnter(walk),
        Field("tel_no", "tel", "전화번호", Field::Phone).inParts({4, 4, 4}, Field::WithDashes).onEnter(walk),
        Field("cp_no", "cp", "핸드폰", Field::Phone).inParts({4, 4, 4}, Field::WithDashes).onEnter(walk),
        postCode("매장주소"),
        Field("addr", "", 80),
        Field("email_addr", "메일", 30),
        Field("home_page", "홈페이지", 80),
        Field("bigo", "비고", 80),
        Field("installed", "설치일자", 10).readOnly(),
        Field("certified", "인증정보", 20).readOnly()};
}

constexpr auto stored = "select * from cm_store where store_idx = :owner and store_cd = :owner";

class TfmShopInfomation : public SettingsScreen {
  public:
    TfmShopInfomation() : SettingsScreen("매장 정보 관리", Tool::Refresh | Tool::Save)
    {
        form_->control("installed")->setEnabled(false);
        form_->control("certified")->setEnabled(false);
        form_->setMinimumWidth(600);
        panel->addWidget(form_);
    }

  private:
    void load() override
    {
        form_->given = {{"owner", owner()}};
        const db::Rows rows = tenant().query(stored, form_->given);
        if (rows.size() != 1) return ShowMsg("매장정보가 존재하지 않습니다.");
        form_->load(rows.first());
    }

    void save() override
    {
        const QString failed = "수정작업이 실패하였습니다.";
        if (!form_->check()) return ShowMsg(failed);
        const auto write = [this] {
            db::Params changes = form_->values() + db::Params{{"send_yn", "N"}};
            for (db::Param& change : changes)
                if (change.name == "biz_no") change.value = form_->value("biz_no").leftJustified(10);
            const db::Params key{{"store_idx", owner()}, {"store_cd", owner()}};
            if (db::updateRows(tenant(), "cm_store", key, changes) == 0) throw db::Error("the row is gone");
        };
        if (!writeFor(owner(), failed, write)) return;
        form_->countAsRead();
        ShowMsg("수정작업이 성공하였습니다.");
    }

    Form* form_ = new Form(storeFields(), {required("store_nm", "매장명을 확인해주십시오."),
                                           required("ceo_nm", "대표자명을 확인해주십시오.")});
};

} // namespace

void ShowShopInfomationForm()
{
    if (IsStoreLogin()) SettingsScreen::open<TfmShopInfomation>("TfmShopInfomation");
}

} // namespace pos::tills
