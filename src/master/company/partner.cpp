#include "master/company/partner.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/db/table.h"
#include "subjects/post_code.h"

namespace master::company {

QList<Field> partnerFields(const QByteArray& prefix, const QString& name, const QList<Field>& afterFax,
                           const QList<Field>& afterAddress)
{
    const Choices persons{{"1", "개인"}, {"2", "법인"}};
    return QList<Field>{
               Field(prefix + "code", "코드", 3).readOnly(),
               Field(prefix + "name", name, 120),
               Field(prefix + "id", "아이디", 12).capitals().fixed().unlisted(),
               Field(prefix + "pw", "패스워드", Field::Secret).upTo(8).beside(),
               Field(prefix + "ceo_nm", "대표자", 10),
               Field(prefix + "biz_no", "사업자번호", 12).latin(),
               Field(prefix + "corporate_no", "주민/법인번호", 15).latin().beside(),
               Field(prefix + "corporate_type", "개인/법인", persons).initially("2"),
               Field(prefix + "business_type", "업종", 50),
               Field(prefix + "business_condition", "업태", 50),
               Field(prefix + "empnm", "담당자", 12),
               Field(prefix + "emp_telno", "담당자연락처", 20).latin().beside(),
               Field(prefix + "business_telno", "전화번호", 20).latin(),
               Field(prefix + "business_fax", "FAX번호", 20).latin().beside(),
           } +
           afterFax +
           QList<Field>{
               Field(prefix + "zip_no", "우편번호", 7)
                   .filledBy("bsSkinButton1", "우편번호 찾기",
                             findAddress(prefix + "zip_no", prefix + "addr", prefix + "addrdetail")),
               Field(prefix + "addr", "주소", 100).untyped(),
               Field(prefix + "addrdetail", "상세주소", 100),
           } +
           afterAddress + QList{Field("reg_dt", "등록일자", 20).readOnly().beside()};
}

Field partnerInUse(const QByteArray& prefix)
{
    return Field(prefix + "use_yn", "사용여부", inUseOrNot).unlisted();
}

void PartnerLogin::operator()(const Form& form) const
{
    const db::Name users("directory", "erp_user");
    const db::Params key{{"franchise_idx", GetFranchiseIdx()},
                         {"us_store_idx", form.value(prefix + "code")},
                         {"us_code", form.value(prefix + "id")},
                         {"us_cls0", group},
                         {"us_fran_or_store", QString::number(int(kind))}};
    const db::Params changes = form.values();
    db::Params values;
    for (const auto& [column, ofLogin] :
         {std::pair("empnm", "us_name"), {"use_yn", "us_use_yn"}, {"pw", "us_pass"}})
        if (const auto value = valueIn(changes, prefix + column)) values += {ofLogin, *value};
    if (form.isNew())
        db::insertRow(tenant(), users, key + values);
    else if (!values.isEmpty())
        db::updateRows(tenant(), users, key, values); // older ones have no login
}

} // namespace master::company
