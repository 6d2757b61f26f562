// A forgotten ID or password, found by the business number and the user's resident number.
#include "app/screens.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QPushButton>
#include <QScopeGuard>

namespace {

class TfmLoginSearch : public FormDialog {
  public:
    TfmLoginSearch(QWidget* owner, LoginSearch mode)
        : FormDialog("TfmLoginSearch", "ID, Password",
                     {Field("business", "EditBizNo", "사업자번호", 12)
                          .group(mode == LoginSearch::Id ? "ID 찾기" : "Password 찾기"),
                      Field("resident", "EditJuminNo", "주민번호", 14)},
                     {required("business", "사업자번호를 확인해주십시오."),
                      required("resident", "주민번호를 확인해주십시오.")},
                     owner),
          question_(mode == LoginSearch::Id ? "select directory.find_logins(:business, :resident)"
                                            : "select directory.reset_passwords(:business, :resident)")
    {
        setButtons({"검색", "닫기"});
    }

    void accept() override
    {
        if (!form().check() || !PrepareNameServerSession()) return;
        db::Session& directory = TDM::instance().NameServer;
        const auto leave = qScopeGuard([&] { directory.close(); });
        try {
            directory.open(TDM::instance().DirectoryServer);
        } catch (const db::Error& error) {
            return ShowFailure("서버에 접속되어있지 않습니다.", error);
        }
        try {
            db::Transaction transaction(directory);
            const QString answer = directory.value(
                question_, {{"business", form().value("business")}, {"resident", form().value("resident")}});
            transaction.commit();
            ShowMsg(answer.isEmpty() ? "사업자번호 또는 주민번호를 확인해주십시오."
                                     : "요청 응답은 다음과 같습니다.\r\r[ " + answer + " ]");
        } catch (const db::Error& error) {
            ShowFailure("서버에 접속 실패하였습니다.", error);
        }
    }

  protected:
    bool hasChanges() const override { return false; } // it saves nothing

  private:
    const char* question_;
};

} // namespace

void ShowLoginSearch(QWidget* owner, LoginSearch mode)
{
    TfmLoginSearch(owner, mode).exec();
}
