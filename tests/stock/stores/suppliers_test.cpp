#include "fixture.h"
#include "support/dialog.h"

#include <QLineEdit>

namespace {

class Suppliers : public StoreStock {
  protected:
    Suppliers() { open(ShowCompanyInputForm); }
    void inNew(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        command(Tool::New);
    }
    // In the dialog of the one on which the list stands.
    void change(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        command(Tool::Save);
    }
    QString current() const { return test::captioned(*screen, list, screen->grid().currentLine()); }

    static constexpr auto list = "GridLargeGroup";
};

using SupplierList = Suppliers;

} // namespace

TEST_F(SupplierList, SuppliersStandByNamesOfTheirOwn)
{
    EXPECT_EQ(test::column(*screen, list, "com_in_name"),
              (QStringList{"새벽시장 채소", "한강주류", "한길주방"}));

    tenant().exec("update erp_company_input set com_in_name = '바다C' where com_in_name = '한강주류'");
    inNew([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "거래처명을 확인해주십시오.");
        for (const char* taken : {"한길주방", "바다c"}) {
            test::type(dialog, "EditProdNM", taken);
            EXPECT_EQ(press("BtnOK", &dialog), "거래처명이 존재합니다.");
        }
    });
}

TEST_F(Suppliers, NumbersKeepTheirParts)
{
    inNew([&](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditDate")->text(), day(0));
        test::type(dialog, "EditProdNM", "바다C");
        test::type(dialog, "EditBNLicense2", "45");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(
        current(),
        "코드 0004|거래처명 바다C|사업자번호 -45-|개인/법인 개인|사용여부 사용|주민/법인번호 -|등록일자 " +
            day(0));
    change([&](QWidget& dialog) {
        test::type(dialog, "EditBNLicense1", "123");
        test::type(dialog, "EditRegistrationNb1", "110111");
        press("BtnOK", &dialog);
    });
    EXPECT_EQ(current(), "코드 0004|거래처명 바다C|사업자번호 123-45-|개인/법인 개인|사용여부 사용|"
                         "주민/법인번호 110111-|등록일자 " +
                             day(0));
}

TEST_F(Suppliers, KeepEveryFieldAndTheDayOfTheirEntry)
{
    tenant().exec("update erp_company_input set com_in_date = '2020-01-05' where com_in_name = '한길주방'");
    screen->grid().goTo(lineOf("한길주방", list));
    change([&](QWidget& dialog) {
        for (const auto& [box, text] : {std::pair("EditCeoName", "김바다"),
                                        {"EditBNType", "도매"},
                                        {"EditBNCondition", "수산물"},
                                        {"EditUseCode", "B7"},
                                        {"EditRes", "박담당"},
                                        {"EditResTel", "010-1"},
                                        {"EditTel", "02-2"},
                                        {"EditFax", "02-3"},
                                        {"EditEmail", "sea@x.kr"},
                                        {"EditPost", "06901"},
                                        {"EditAddress", "노량진로 1"},
                                        {"EditDetailAdd", "2층"},
                                        {"EditBank", "수협"},
                                        {"EditAccNum", "11-22"},
                                        {"EditREMARK", "새벽 배송"}})
            test::type(dialog, box, text);
        test::click(dialog, "EditBizKind1");
        test::choose(dialog, "EditUseYN", "미사용");
        press("BtnOK", &dialog);
    });
    EXPECT_EQ(current(), "코드 0002|거래처명 한길주방|대표자명 김바다|사업자번호 999-88-07012|"
                         "개인/법인 개인|사용여부 중지|업종 도매|업태 수산물|담당자 박담당|"
                         "담당자연락처 010-1|전화번호 02-2|팩스번호 02-3|EMail sea@x.kr|REMARK 새벽 배송|"
                         "우편번호 06901|주소 노량진로 1|상세주소 2층|은행 수협|계좌번호 11-22|"
                         "관리코드 B7|등록일자 2020-01-05");
}

TEST_F(SupplierList, AnAddressIsSearchedByItsPostCode)
{
    inNew([&](QWidget& dialog) {
        test::inDialog([&] { press("BtnFind", &dialog); },
                       [](QWidget& addresses) { EXPECT_EQ(addresses.objectName(), "TfmPostCodeSearch"); });
    });
}
