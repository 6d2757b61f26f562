#include "books.h"

#include <QLabel>

using namespace test;

namespace {

// The link of 강남점 to its iCube is being entered, beside those of its franchise and of 강남역점.
class ICubeLink : public StoreLinks {
  protected:
    ICubeLink()
    {
        set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
        asMaker("insert into directory.edm_store_duzon (dzn_store_idx, dzn_fran_or_store, dzn_id) "
                "values ('I24010200001', '1', 'ours'), ('I24010200002', '2', 'theirs')");
        type(*page, "EditDuzonIP", books.host);
        type(*page, "EditDuzonPort", books.port);
        type(*page, "EditDuzonID", "NEOE");
        type(*page, "EditDuzonPassword", secret);
    }
    // Its second division, and the accounts that are offered first.
    void saveWithPickedCodes()
    {
        inNextDialog([](QWidget& companies) {
            EXPECT_EQ(shown(companies, 1), "1000|누리봄|1009|역삼|20240101|20241231");
            doubleClick(companies, "DBAdvGrid1", 1);
            inNextDialog([](QWidget& accounts) {
                EXPECT_EQ(column(accounts, "DBAdvGrid1", "acct_cd"), (QStringList{"10100", "10300"}));
                EXPECT_EQ(column(accounts, "DBAdvGrid2", "acct_cd"), (QStringList{"40100", "40150"}));
                click(accounts, "BtnOK");
            });
        });
        EXPECT_EQ(press("BtnDuzonStore", page.get()), "저장에 성공하였습니다.");
    }
    QString codes() const
    {
        QString texts;
        for (const char* box : {"EditDuzonCoCd", "EditDuzonDivCd", "EditDuzonAcctLeft", "EditDuzonAcctRight"})
            texts += find<QLineEdit>(*page, box)->text() + ' ';
        return texts.trimmed();
    }
    static QString stored()
    {
        return ask("select string_agg(concat_ws(' ', dzn_id, dzn_co_cd, dzn_div_cd, dzn_acct_cd_left, "
                   "dzn_acct_cd_right, dzn_tax_cd, dzn_send_auto, dzn_jeonja_yn, dzn_send_pause, dzn_use_yn, "
                   "dzn_password), ',' order by dzn_id) from directory.edm_store_duzon");
    }
    const Books& books = Books::emptied();
    const QString secret = booksPassword + ";DATABASE=other";
    const std::unique_ptr<QWidget> page{MakeDuzonICubePage()};
};

// The link of 강남점 to its iU, where none is entered yet.
class IULink : public StoreLinks {
  protected:
    // All that has no first value gets a number.
    void fill()
    {
        for (int i = 0; i < 10; ++i)
            type(*page, boxes[i].first, QString::number(i + 1));
    }
    const QList<std::pair<const char*, QString>> boxes{
        {"EditDuzoniUIP", "더존 IP를 확인해주십시오."},
        {"EditDuzoniUPort", "더존 PORT를 확인해주십시오."},
        {"EditDuzoniUID", "더존 ID를 확인해주십시오."},
        {"EditDuzoniUPwd", "더존 PASSWORD를 확인해주십시오."},
        {"EditDuzoniUCoCd", "회사코드를 확인해주십시오."},
        {"EditDuzoniUDivCd", "사업장코드를 확인해주십시오."},
        {"EditDuzoniUAcctLeft3", "차변계정(상품권)을 확인해주십시오."},
        {"EditDuzoniUAcctLeft4", "차변계정(외상)을 확인해주십시오."},
        {"EditDuzoniUWDept", "부서코드를 확인해주십시오."},
        {"EditDuzoniUWrite", "사원코드를 확인해주십시오."},
        {"EditDuzoniUAcctLeft1", "차변계정(현금)을 확인해주십시오."},
        {"EditDuzoniUAcctLeft2", "차변계정(카드)을 확인해주십시오."},
        {"EditDuzoniUAcctRight1", "대변계정(기본)을 확인해주십시오."},
        {"EditDuzoniUAcctRight2", "대변계정(부가)을 확인해주십시오."}};
    const std::unique_ptr<QWidget> page{MakeDuzonIUPage()};
};

// How the kinds of payment of 강남점 are booked in its iU. Another store and the franchise have the same.
class CardPartners : public StoreLinks {
  protected:
    CardPartners()
    {
        asMaker("update edm_store_duzon_iu_partner set card_type = '현금' where pay_kind = '03';"
                "update edm_store_duzon_iu_partner set dzn_partner_nm = 'unseen' where pay_kind = '01';"
                "insert into edm_store_duzon_iu_partner select 'I24010200002', '2', pay_kind, card_type from "
                "edm_store_duzon_iu_partner union all select 'I24010200001', '1', pay_kind, card_type from "
                "edm_store_duzon_iu_partner");
        page.reset(MakeDuzonIUPage());
    }
    // Which rows have it then.
    QString saveCode(const QString& code)
    {
        type(*page, "EditDuzonIUCardCode", code);
        click(*page, "BtnDuzonIUCardSave");
        return ask("select concat_ws(' ', dzn_store_idx, dzn_fran_or_store, pay_kind, card_type, "
                   "dzn_no_company, dzn_partner_nm) "
                   "from edm_store_duzon_iu_partner where dzn_partner_cd = :code",
                   {{"code", code}});
    }
    static constexpr auto partners = "GridDuzonIUPartner";
    std::unique_ptr<QWidget> page;
};

} // namespace

TEST_F(ICubeLink, IsSavedWithCodesPickedFromTheAccountingDatabaseAndReadAgainToBeChanged)
{
    saveWithPickedCodes();
    EXPECT_EQ(stored(), "NEOE 1000 1009 10300 40100 25500 Y 0 N Y " + secret + ",ours,theirs");
    picture(*page, "icube");

    const std::unique_ptr<QWidget> again(MakeDuzonICubePage());
    choose(*again, "EditDuzonPause", "멈춤");
    choose(*again, "EditDuzonJeonja", "부");
    EXPECT_EQ(press("BtnDuzonStore", again.get()), "저장에 성공하였습니다.");
    EXPECT_EQ(stored(), "NEOE 1000 1009 10300 40100 25500 Y 1 Y Y " + secret + ",ours,theirs");
}

TEST_F(ICubeLink, IsNotSavedWhenNoCodesArePicked)
{
    whenDialogOpens([](QWidget& companies) { static_cast<QDialog&>(companies).reject(); });
    EXPECT_EQ(press("BtnDuzonStore", page.get()), "회사 및 사업장 선택 실패");
    click(*page, "BtnDuzonAcct");
    for (const auto& [box, code] :
         {std::pair("EditDuzonCoCd", "1000"), {"EditDuzonDivCd", "1009"}, {"EditDuzonAcctRight", "40150"}})
        type(*page, box, code);
    whenDialogOpens([](QWidget& accounts) {
        EXPECT_EQ(gridOf(accounts, "DBAdvGrid2").currentRow()->text("acct_cd"), "40150");
        static_cast<QDialog&>(accounts).reject();
    });
    EXPECT_EQ(press("BtnDuzonStore", page.get()), "매입 및 매출 계정 선택 실패");
    EXPECT_EQ(ask("select count(*) from directory.edm_store_duzon"), "2");
}

TEST_F(ICubeLink, NeedsAServerAndALoginWhosePasswordIsNeverShown)
{
    expectNeeded(*page, "BtnDuzonStore",
                 {{"EditDuzonIP", "더존 IP를 확인해주십시오."},
                  {"EditDuzonPort", "더존 PORT를 확인해주십시오."},
                  {"EditDuzonID", "더존 ID를 확인해주십시오."},
                  {"EditDuzonPassword", "더존 PASSWORD를 확인해주십시오."}});

    EXPECT_EQ(find<QLineEdit>(*page, "EditDuzonPassword")->echoMode(), QLineEdit::Password);
    type(*page, "EditDuzonID", "nobody");
    click(*page, "BtnDuzonStore");
    EXPECT_TRUE(messages.last().startsWith("더존(iCube) 서버 접속에 실패하였습니다."));
    EXPECT_FALSE(messages.last().contains(booksPassword));
}

TEST_F(ICubeLink, DeletingTheCompanyDeletesItsAccountsToo)
{
    const auto enter = [&] {
        for (const char* box : {"EditDuzonCoCd", "EditDuzonAcctLeft", "EditDuzonAcctRight"})
            type(*page, box, "1");
    };
    enter();
    click(*page, "BtnDuzonCompany");
    EXPECT_EQ(codes(), "");
    enter();
    click(*page, "BtnDuzonAcct");
    EXPECT_EQ(codes(), "1");
}

TEST_F(IULink, NeedsAllItsBoxes)
{
    EXPECT_EQ(find<QLineEdit>(*page, "EditDuzoniUPwd")->echoMode(), QLineEdit::Password);
    fill();
    expectNeeded(*page, "BtnDuzoniUStore", boxes);
}

TEST_F(IULink, IsSavedWithoutItsServerWhileOff)
{
    fill();
    set("ACCOUNTING_DRIVER", "none");
    click(*page, "BtnDuzoniUStore");
    EXPECT_TRUE(messages.last().startsWith("더존(iU) 서버 접속에 실패하였습니다."));
    EXPECT_EQ(ask("select count(*) from directory.edm_store_duzon_iu"), "0");
    choose(*page, "EditDuzoniUUse", "미사용");
    click(*page, "BtnDuzoniUStore");
    EXPECT_EQ(ask("select * from directory.edm_store_duzon_iu"),
              "I24010200001,2,1,2,3,4,5,6,10100,10803,7,8,40403,25500,9,10,N");
}

TEST_F(IULink, KeepsWhatAColleagueHasChangedMeanwhile)
{
    fill();
    choose(*page, "EditDuzoniUUse", "미사용");
    click(*page, "BtnDuzoniUStore");
    asMaker("update directory.edm_store_duzon_iu set dzn_write = 'E55'");
    for (const char* department : {"D1", ""}) {
        type(*page, "EditDuzoniUWDept", department);
        click(*page, "BtnDuzoniUStore");
        EXPECT_EQ(ask("select dzn_wdept, dzn_write from directory.edm_store_duzon_iu"),
                  department + QString(",E55"));
    }
}

TEST_F(IULink, IsNotSavedOverWhenItCantBeRead)
{
    asMaker("alter table directory.edm_store_duzon_iu rename to gone");
    const std::unique_ptr<QWidget> unread(MakeDuzonIUPage());
    EXPECT_TRUE(messages.last().startsWith("데이터 조회에 실패하였습니다."));
    EXPECT_FALSE(find(*unread, "BtnDuzoniUStore")->isEnabled());
}

TEST_F(CardPartners, AreListedByKindOfPaymentAndSayWhoseNumberIsMeant)
{
    EXPECT_EQ(column(*page, partners, "card_type"),
              (QStringList{"현금", "국민카드", "신한카드", "현금", "외상"}));
    EXPECT_EQ(shown(*page, 1, partners), "국민카드|국민카드(주)|99601|9998802602");
    picture(*page, "iu");

    for (const int line : {0, 3, 4, 2}) {
        clickCell(*page, partners, line, "card_type");
        EXPECT_EQ(find<QLabel>(*page, "LblDuzonIU")->text(),
                  line == 2 ? "메시지 : 카드 사업자번호는 더존 iU에 등록한 카드사의 사업자번호입니다."
                            : "메시지 : 카드 사업자번호는 업체 사업자등록번호입니다.")
            << line;
        EXPECT_EQ(find<QLineEdit>(*page, "EditDuzonIUCardName")->text(),
                  line == 0 ? "" : cell(*page, partners, line, "dzn_partner_nm"));
    }
}

TEST_F(CardPartners, StaySelectedWhenSavedAndKeepWhatAColleagueHasChangedAndWhatIsNotShown)
{
    asMaker("update edm_store_duzon_iu_partner set dzn_no_company = '1112233333'"); // a colleague
    EXPECT_EQ(saveCode("77"), "I24010200001 2 01 현금 1112233333 unseen");

    clickCell(*page, partners, 2, "card_type");
    EXPECT_TRUE(saveCode("88").startsWith("I24010200001 2 02 신한카드"));
    EXPECT_EQ(gridOf(*page, partners).currentRow()->text("dzn_partner_cd"), "88");
}
