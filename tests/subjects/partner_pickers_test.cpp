/*
 * Runs the pickers of centres, purchase companies and suppliers through one helper, and searches a
 * store's suppliers and a franchise's employees directly. found() calls a picker with a name and
 * perhaps a code: a single fit is taken without a dialog, otherwise the handler notes the list and
 * presses OK. The scene adds a neighbour and a second store, so rows of others would show up in
 * the lists.
 */
#include "common/dm.h"
#include "subjects/partner_pickers.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/windows.h"

namespace {

const QString F = "F11062000001";

// What found() needs to treat the pickers alike. The owner is a franchise for centres and
// companies but a store for suppliers.
struct PartnerKind {
    bool (*select)(const QString& owner, QString& code, QString& name);
    QString owner;
    const char *grid, *column;
};
const PartnerKind centers{SelectControlCenter, F, "bsSkinDBGrid1", "center_name"},
    companies{SelectPurchaseCompany, F, "bsSkinDBGrid1", "purchase_name"},
    suppliers{SearchClientCompany, "S", "GridLargeGroup", "com_in_name"};

// Beside another franchise with partners under the same codes, and another store.
class PartnerPickers : public test::OneScreen<> {
  protected:
    PartnerPickers() : OneScreen("HEAD", {}, &scene) {}
    static inline test::Scene scene{[] {
        test::addNeighbour();
        // 두부마을 exists in both stores, so a search that ignored the store would offer it twice;
        // 옛날두부집 is the one out of use.
        tenant().script(
            R"(insert into erp_company_input (store_idx, com_in_cd, com_in_name, com_in_use_yn, com_in_responsibility_tel)
            values ('S', '1', '새벽두부', 'Y', '031-000-0001'), ('S', '2', '두부마을', 'Y', '031-000-0002'),
                   ('S', '3', '옛날두부집', 'N', '031-000-0003'), ('T', '4', '두부마을', 'Y', null))");
    }};
    // "name" when it was found without a dialog; "offered, offered > name" when the user pressed OK in the
    // dialog.
    static QString found(const PartnerKind& kind, QString name, QString code = {})
    {
        QString offered;
        const auto dialog = test::whenDialogOpens([&](QWidget& dialog) {
            test::picture(dialog, dialog.objectName());
            offered = test::column(dialog, kind.grid, kind.column).join(", ") + " > ";
            // An empty list has nothing to confirm, so Cancel ends the dialog and the result is
            // none.
            test::click(dialog, offered == " > " ? "BtnCancel" : "BtnOK");
        });
        const bool chosen = kind.select(kind.owner, code, name);
        // Ends the wait if no dialog came, since the handler refers to locals of this call.
        delete dialog;
        return offered + (chosen ? name : "none");
    }
};

} // namespace

TEST_F(PartnerPickers, APartOfOneNameIsEnough)
{
    EXPECT_EQ(found(centers, "용인"), "용인물류센터");
    EXPECT_EQ(found(companies, "축산"), "한아름축산");
    EXPECT_EQ(found(suppliers, "옛날"), "옛날두부집") << "also one that is out of use";
}

TEST_F(PartnerPickers, OfferThoseThatANameFits)
{
    EXPECT_EQ(found(centers, ""), "김포물류센터, 용인물류센터 > 김포물류센터");
    EXPECT_EQ(found(centers, "부산"), " > none");
    // The % typed by the user works as a wildcard, while the quotation marks in the next search
    // are plain text that fits nothing.
    EXPECT_EQ(found(companies, "%산"), "들마루농산, 푸른물수산, 한아름축산 > 들마루농산");
    EXPECT_EQ(found(companies, "' or ''='"), " > none");
    EXPECT_EQ(found(suppliers, "두부"), "새벽두부, 두부마을 > 새벽두부");
}

TEST_F(PartnerPickers, BeginWithTheKnownCode)
{
    // 센터 fits both centres; the code 001 moves the start to the second, and OK takes that one.
    EXPECT_EQ(found(centers, "센터", "001"), "김포물류센터, 용인물류센터 > 용인물류센터");
}

TEST_F(PartnerPickers, ACentreFindsItselfAlone)
{
    // One centre is left for this login, so no dialog opens despite the blank name.
    test::become(LoginKind::Center, F, "002");
    EXPECT_EQ(found(centers, ""), "김포물류센터");
}

TEST_F(PartnerPickers, AStoresSuppliersAreSearchedByTelephoneAndUse)
{
    // Each column listed holds its own name, so a field under the wrong caption shows at once.
    test::nameColumns("erp_company_input",
                      "com_in_ceo_name com_in_business_license com_in_tel com_in_registration_number "
                      "com_in_business_type com_in_business_condition com_in_responsibility com_in_fax "
                      "com_in_email com_in_remark com_in_postal_code com_in_address com_in_detail_address "
                      "com_in_bank com_in_account_number com_in_user_code",
                      "com_in_cd = '3'");
    tenant().exec("update erp_company_input set com_in_business_kind = '2', com_in_date = '2020-01-02' where "
                  "com_in_cd = '3'");
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "EditTelSh", "031-000-0002\n");
        EXPECT_EQ(test::column(dialog, "GridLargeGroup", "com_in_name"), QStringList("두부마을"));
        // Left in the box, the telephone number would hide 옛날두부집, which has another.
        test::type(dialog, "EditTelSh", "");
        test::choose(dialog, "EditUseSearch", "N");
        EXPECT_EQ(test::gridOf(dialog, "GridLargeGroup").lineCount(), 1);
        EXPECT_EQ(test::captioned(dialog, "GridLargeGroup", 0),
                  "코드 3|거래처명 옛날두부집|대표자명 com_in_ceo_name|사업자번호 com_in_business_license|"
                  "담당자연락처 031-000-0003|전화번호 com_in_tel|개인/법인 법인|"
                  "주민/법인번호 com_in_registration_number|업종 com_in_business_type|"
                  "업태 com_in_business_condition|담당자 com_in_responsibility|팩스번호 com_in_fax|"
                  "EMail com_in_email|REMARK com_in_remark|우편번호 com_in_postal_code|주소 com_in_address|"
                  "상세주소 com_in_detail_address|은행 com_in_bank|계좌번호 com_in_account_number|"
                  "사용여부 중지|관리코드 com_in_user_code|등록일자 2020-01-02");
        test::click(dialog, "BtnCancel");
    });
    QString code, name;
    EXPECT_FALSE(SearchClientCompany("S", code, name));
}

TEST_F(PartnerPickers, TheEmployeeViewOpensOnTheUserGiven)
{
    const db::Rows users = tenant().query("select us_idx, us_name from directory.erp_user where "
                                          "franchise_idx = :f and us_cls0 = 'MSTR' order by us_name",
                                          {{"f", F}});
    // The test searches for the second user, so it has to stop if there are fewer than two.
    ASSERT_GT(users.size(), 1);
    QString user = users[1].text("us_idx"), name;
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), users.size());
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "사용자코드 SUPER2|사용자명 강태호|근무여부 사용");
        test::type(dialog, "EditUserName", users[1].text("us_name") + '\n');
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowFranStoreUserView(F, "MSTR", user, name));
    EXPECT_EQ(name, users[1].text("us_name"));
}
