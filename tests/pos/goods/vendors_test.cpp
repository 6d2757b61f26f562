/*
 * Drives the vendor list and its edit dialog through their widgets and compares what they show,
 * say and store with the tenant database. Tests enter through inList, which runs their action
 * inside the open list. Adding or editing nests a second dialog in it, so the handler for that
 * dialog has to be in place before the button that opens it is clicked.
 */
#include "fixture.h"
#include "pos/goods/dialogs.h"

class Vendors : public GoodsRoom {
  protected:
    Vendors() { become("STORE1"); }
    // The store has one, 강남점 앞 청과.
    static void inList(const std::function<void(QWidget& list)>& act)
    {
        // Registered before the picker is opened, because the action has to run while the picker
        // is up.
        inNextDialog(act);
        ShowClientCodePicker(nullptr, store1, false);
    }
    static void add(const QWidget& list, const QString& name)
    {
        inNextDialog([&](QWidget& dialog) {
            type(dialog, "vendor_nm", name);
            click(dialog, "BtnSave");
        });
        click(list, "BtnInsert");
    }
};

TEST_F(Vendors, ShowEachDetailUnderItsCaption)
{
    // Nearly every column gets a value of its own, so a field bound to the wrong column shows up
    // in the captioned text.
    tenant().exec(R"(
        update cm_vendor set ceo_nm = 'owner', tel_no = '02-11-12', cp_no = '010-21-22', fax_no = '031-31-32', emp_no = '0003',
               io_gb = '3', biz_div_nm = 'trade', biz_kind_nm = 'kind', email_addr = 'mail', zip_no = '04524', addr = 'street',
               reg_dt = '2015-01-02', pay_ymd = 14, biz_no = '123-45-67890', acct_owner = 'holder', trs_bank_nm = 'bank',
               acct_no = 'account', reg_no = '111111-2222222', use_yn = 'N', biz_gb = '2', cms_cd = 'cms', biigo = 'note'
        where store_idx = 'I24010200001')");
    inList([](QWidget& list) {
        EXPECT_EQ(captioned(list, "GridVendor", 0),
                  "거래처코드 001701|거래처명 강남점 앞 청과|대표자명 owner|전화 02-11-12|담당자 신현진|메일 "
                  "mail|업태 trade|종목 kind");
        EXPECT_EQ(captioned(list),
                  "거래처코드 001701|거래처명 강남점 앞 청과|대표자 owner|전화 02-11-12|담당자 신현진|휴대폰 "
                  "010-21-22|구분(매입/출) 매입출/3|FAX 031-31-32|업태 trade|업종 kind|메일 mail|주소 "
                  "street|등록일 2015-01-02|결제일 14|사업자번호 123-45-67890|예금주 holder|은행 bank|계좌 "
                  "account|주민(법인)No 111111-2222222|사용여부 N/2|개인/법인 법인/2|CMS코드 cms|비고 note");
        inNextDialog([](QWidget& dialog) {
            // Unlike the detail pane of the list, the dialog stars the name and shows the zip code
            // ahead of the street.
            EXPECT_EQ(
                captioned(dialog),
                "거래처코드 001701|*거래처명 강남점 앞 청과|대표자 owner|전화 02-11-12|담당자 신현진|휴대폰 "
                "010-21-22|구분(매입/출) 매입출/3|FAX 031-31-32|업태 trade|업종 kind|메일 mail|주소 04524| "
                "street|등록일 2015-01-02|결제일 14|사업자번호 123-45-67890|예금주 holder|은행 bank|계좌 "
                "account|주민(법인)No 111111-2222222|사용여부 N/2|개인/법인 법인/2|CMS코드 cms|비고 note");
        });
        click(list, "BtnUpdate");
        const auto* shown = find<QLineEdit>(list, "vendor_nm");
        EXPECT_TRUE(shown->isReadOnly() || !shown->isEnabled());
        click(list, "BtnInit");
        // Joining both texts lets one comparison prove that each is empty.
        EXPECT_EQ(textOf(list, "vendor_nm") + textOf(list, "pay_ymd"), "");
        picture(list, "vendors");
        closeWith("BtnClose", list);
    });
}

TEST_F(Vendors, BelongToTheirStoreAndGetTheirNumbersAlsoFromTheKeysOfTheScreen)
{
    // The apostrophe must reach the table as plain text; the query below doubles it only for SQL.
    inList([](QWidget& list) { add(list, "김'상회"); });
    EXPECT_EQ(ask("select tel_no, send_yn, upd_dt = reg_dt, upd_empno = reg_empno, store_idx "
                  "from cm_vendor where vendor_nm = '김''상회'"),
              "--,N,t,t," + store1);

    inList([](QWidget& list) {
        inNextDialog([](QWidget& dialog) {
            type(dialog, "vendor_nm", "김상회");
            // The middle part is typed last, so the screen keys act on it: 9 is cleared, 13 loses
            // its 3, and 2 makes it 12. The first part stays blank, hence -12-67890.
            type(dialog, "biz_no3", "67890");
            type(dialog, "biz_no2", "9");
            for (const char* key :
                 {"KeyCommand1", "Key1", "Key3", "KeyCommand2", "Key2"}) // clear, 13, back, 2
                click(dialog, key);
            picture(dialog, "vendor");
            click(dialog, "BtnSave");
        });
        click(list, "BtnInsert");
    });
    EXPECT_EQ(ask("select biz_no from cm_vendor where vendor_nm = '김상회'"), "-12-67890");
}

TEST_F(Vendors, ShareNoNameAndArePaidOnADayOfTheMonth)
{
    inList([&](QWidget& list) {
        add(list, "김상회");
        said();
        inNextDialog([&](QWidget& dialog) {
            // 32 lies past any month and the empty text is no day; both are refused and the dialog
            // stays open for the next try.
            for (const char* day : {"32", ""}) {
                type(dialog, "pay_ymd", day);
                EXPECT_EQ(press("BtnSave", &dialog), "결제일을 확인해주십시오.") << day;
            }
            // The day is still empty here, yet the message is about the name, so a duplicate name
            // is reported ahead of a bad day.
            type(dialog, "vendor_nm", "강남점 앞 청과");
            EXPECT_EQ(press("BtnSave", &dialog), "거래처명이 이미 존재합니다.");
        });
        click(list, "BtnUpdate");
    });
}

TEST_F(Vendors, LeaveTheirCodeToNoOtherWhenTheyAreDeleted)
{
    inList([&](QWidget& list) {
        QStringList codes;
        for (int turn = 0; turn < 2; ++turn) {
            add(list, "김상회");
            codes += textOf(list, "vendor_cd");
            // One answer is queued for two presses: it declines the first deletion, and the second
            // press goes through.
            messages.answers = {2};
            for (int press = 0; press < 2; ++press) // the first time it is kept
                click(list, "BtnDelete");
        }
        // The first vendor is already gone when the second is added, so a higher code shows that
        // the freed one was not handed out again.
        EXPECT_LT(codes[0], codes[1]);
        EXPECT_EQ(column(list, "GridVendor", "VENDOR_NM"), QStringList{"강남점 앞 청과"});
    });
}
