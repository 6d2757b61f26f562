#include "common/dm.h"
#include "common/login.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "subjects/post_code.h"

#include <QVBoxLayout>

using namespace master::company;

namespace {

const QList<Field> franchiseFields{
    Field("franchise_cd", "EditFranChiseCD", "업체 코드", 20).readOnly().group("본사정보"),
    Field("franchise_nm", "EditFranChiseName", "업체 상호", 60),
    Field("franchise_telno", "EditFranChiseTelNo1", "전화번호 1", Field::Phone),
    Field("franchise_telno2", "EditFranChiseTelNo2", "전화번호 2", Field::Phone),
    Field("franchise_ceoname", "EditCeoName", "대표자"),
    Field("franchise_biz_no", "EditBizNo", "사업자번호").inParts({3, 2, 5}),
    Field("franchise_biz_type", "EditBizType", "업태"),
    Field("franchise_biz_kind", "EditBizKind", "종목"),
    Field("franchise_email1", "EditEmail1", "E-MAIL"),
    Field("franchise_homepage", "EditHomepage", "홈페이지"),
    Field("franchise_zipcode", "EditZipNo", "우편번호", 7)
        .button("BtnZipSearch", "찾기", findAddress("franchise_zipcode", "franchise_addr")),
    Field("franchise_addr", "EditBaseAddr", "주소"),
};

class TfmFranchise : public Screen {
  public:
    TfmFranchise()
    {
        setWindowTitle("본사정보 관리");
        setTools(Tools(Tool::Refresh) | Tool::Save, "저장");
        form_->setObjectName("MainScreen");
        form_->setFixedWidth(fontMetrics().height() * 36);
        (new QVBoxLayout(this))->addWidget(form_, 0, Qt::AlignTop | Qt::AlignHCenter);
        LoadFranchise();
    }

    void command(Tool tool) override
    {
        if (tool == Tool::Refresh) LoadFranchise();
        if (tool == Tool::Save) SaveFranchise();
    }

  private:
    void LoadFranchise()
    {
        if (!IsServerConnected()) return;
        try {
            for (const db::Row& row : form_->rows().read(GetFranchiseIdx()))
                form_->load(row);
        } catch (const db::Error& error) {
            ShowFailure("데이터 조회에 실패하였습니다.", error);
        }
    }

    void SaveFranchise()
    {
        if (form_->isNew() || !agrees("변경하시겠습니까?")) return;
        if (form_->save({"수정에 성공하였습니다.", "수정에 실패하였습니다."})) LoadFranchise();
    }

    Form* form_ = new Form({.table = {"directory", "ecm_franchise"}, .code = "franchise_idx", .owner = {}},
                           franchiseFields, {required("franchise_nm", "업체 상호를 확인해주십시오.")}, {});
};

} // namespace

void ShowFranchiseForm()
{
    if (!IsStoreLogin()) openScreen("TfmFranchise", [] { return new TfmFranchise; });
}
