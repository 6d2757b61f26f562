#include "customers/screens.h"
#include "send_window.h"
#include "support/captions.h"
#include "support/windows.h"

#include <QComboBox>

using namespace test;

namespace {

class KakaoBindings : public OneReport {
  protected:
    KakaoBindings() : OneReport("HEAD", {}, &sharedDemo) { open(ShowKakaoAlMngForm); }
    void search(const char* filter, const QString& choice)
    {
        choose(*screen, filter, choice);
        screen->search();
    }
    QString codes() const { return column(*screen, "DBAdvGrid3", "USER_CODE").join(' '); }
    QString payers() const { return column(*screen, "DBAdvGrid3", "US_NAME").join(' '); }
    void change(const std::function<void(QWidget& binding)>& act)
    {
        inNextDialog(act);
        command(Tool::Save);
    }
    static QString names(const QWidget& offer) { return column(offer, "DBAdvGrid1", "US_NAME").join(' '); }
};

// Of a store's user in March 2020: 9 failed and 10 has lost its template. The others are a colleague's, head
// office's and the group's.
class KakaoHistory : public OneReport {
  protected:
    KakaoHistory() : OneReport("HEAD", {}, &scene) {}
    static void setOut()
    {
        asMaker(R"(set role darevodu_owner; set search_path to message;
            create table kakao_log_202003 (like kakao_log_yyyymm);
            insert into kakao_log_202003 (msgkey, rslt, alim_templatecode, phone, subject, msg)
            values ('9', '201', 'NRB_JOIN', '010', '가입', E'둘\n셋'), ('10', '299', 'LOST', null, null, null),
                   ('11', '100', null, null, null, null), ('12', '100', null, null, null, null), ('13', '100', null, null, null, null);
            insert into send_cost_info_kakao (msgkey, user_idx, fran_or_vendor, al_fr, cost_vfs_al, cost_vfs_fr, etc1)
            values ('9', 'I24010220101', 'S', 'AL', 9.5, 18, 1), ('10', 'I24010220101', 'S', 'FR', 9.5, 18, 0),
                   ('11', 'I24010220102', 'S', 'AL', 1, 1, 0), ('12', 'I24010220001', 'F', 'AL', 1, 1, 0);
            update send_cost_info_kakao set reg_date = '1999-12-31 08:30', pay_type = '20' where msgkey = '9';
            insert into kakao_al_template (template_idx, template_code, template_title) values ('twin', 'NRB_JOIN', '회원가입 안내 2');
            insert into send_cost_info_kakao (msgkey, user_idx, fran_or_vendor, al_fr, cost_vfs_al)
            select '13', us_idx, 'F', 'AL', 13 from directory.erp_user where us_code = 'GROUP')");
    }
    void search(const char* user)
    {
        become(user);
        open(ShowKakaoAlFrSendListForm);
        choose(*screen, "OptionYear", "2020");
        choose(*screen, "OptionStartMonth", "03");
        command(Tool::Refresh);
    }
    QString costs() const { return column(*screen, "DBAdvGrid1", "COST").join('|'); }

    static inline Scene scene{setOut};
};

} // namespace

TEST_F(KakaoBindings, AreOnesOwnOfTheChosenGroups)
{
    nameColumns("message.kakao_al_master", "store_yn franchise_yn vendor_yn common_yn master_use_yn", "true");
    nameColumns("message.kakao_al_pos", "use_yn", "true");
    screen->search();
    EXPECT_EQ(codes(), "HEAD-1 HEAD-2 HEAD-3");
    EXPECT_EQ(captioned(*screen, "DBAdvGrid3", 1),
              "대그룹 회원|중그룹 포인트적립|포스설명 포인트적립 때 발송|설명 기본 문구|템플릿 제목 "
              "포인트적립 안내|과금 사용자 김하늘|"
              "사용여부 use_yn|마스터 사용여부 master_use_yn|매장 허용 store_yn|프랜차이즈 허용 "
              "franchise_yn|지사 허용 vendor_yn|"
              "VFS 공용 허용 common_yn|템플릿 구분코드 POINT|사용자 관리코드 HEAD-2");
    search("OptionLarge3", "회원");
    EXPECT_EQ(codes(), "HEAD-1 HEAD-2");
    search("OptionMiddle3", "포인트적립");
    EXPECT_EQ(codes(), "HEAD-2");

    become("STORE1");
    open(ShowKakaoAlMngForm);
    EXPECT_EQ(codes(), "STORE1-1 STORE1-2 STORE1-3");
}

TEST_F(KakaoBindings, ArePaidByAColleagueWhoMaySend)
{
    screen->grid().goTo(1);
    change([&](QWidget& binding) {
        EXPECT_EQ(find<QComboBox>(binding, "EditMasterIdx")->currentText(), "회원 : 포인트적립 : 기본 문구");
        EXPECT_EQ(find<QComboBox>(binding, "EditFranOrVendor")->currentText(), "프랜차이즈");
        behind(binding, "BtnUserSelect", [](QWidget& offer) {
            picture(offer, "payers");
            EXPECT_EQ(names(offer), "강태호 김하늘 이도윤 정유진 최민준 조은우 박서연 신예준");
            EXPECT_EQ(captioned(offer, "DBAdvGrid1", 0),
                      "직원명 강태호|근무여부 Y|전송 여부 Y|선/후불 선불|요금 설명 선불|상품명 선불 "
                      "충전|기본설정 Y|충전금액 40,000.00");
            for (const char* name : {"조은우", "박서연", "이도윤"})
                doubleClick(offer, "DBAdvGrid1", test::lineOf(offer, name));
        });
        click(binding, "BtnOK");
    });
    EXPECT_EQ(said(), "퇴사된 직원은 선택할 수 없습니다.|선택한 사용자는 전송이 불가합니다.");
    EXPECT_EQ(payers(), "김하늘 이도윤 김하늘");
    EXPECT_EQ(
        ask("select string_agg(concat_ws(' ', user_code, upd_vfs, upd_date::date - current_date), '|') from "
            "message.kakao_al_pos where upd_user = :user"),
        "HEAD-2 F 0");

    become("STORE1");
    open(ShowKakaoAlMngForm);
    change([](QWidget& binding) {
        behind(binding, "BtnUserSelect",
               [](QWidget& offer) { EXPECT_EQ(names(offer), "장서빈 오수아 한도현"); });
    });
}

TEST_F(KakaoBindings, KeepThePayerOfAColleagueWhereNoneWasChosen)
{
    asMaker("update message.kakao_al_pos set pay_user_idx = 'I24010220002'");
    screen->search();
    change([](QWidget& binding) {
        tenant().exec("update message.kakao_al_pos set pay_user_idx = (select us_idx from directory.erp_user "
                      "where us_name = '김하늘' limit 1)"); // a colleague
        click(binding, "BtnOK");
    });
    EXPECT_EQ(payers(), "김하늘 김하늘 김하늘");
}

TEST_F(KakaoBindings, ShowTheirTemplate)
{
    screen->grid().goTo(1);
    inNextDialog([](QWidget& view) {
        EXPECT_EQ(textOf(view, "EditTemplateCode") + textOf(view, "EditPosCommand") +
                      textOf(view, "EditParamText2"),
                  "NRB_POINTPOINT매장 이름");
        QStringList choices;
        for (const char* choice : {"EditPlusFriend", "EditLarge", "EditMiddle", "EditUseYn"})
            choices += find<QComboBox>(view, choice)->currentText();
        EXPECT_EQ(choices.join('|') + textOf(view, "EditTemplateTitle") + textOf(view, "EditTemplateName"),
                  "@누리봄|회원|포인트적립|사용포인트적립 안내누리봄 포인트적립");
        EXPECT_FALSE(find(view, "EditParamCode3")->isVisible());
    });
    command(Tool::Preview);
}

TEST_F(KakaoHistory, ShowsEachOwnMessageOnce)
{
    search("STORE1");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "TEMPLATE_TITLE").join('|'), "템플릿 오류|회원가입 안내");
    search("HEAD"); // which doesn't see the stores' own
    EXPECT_EQ(costs(), "1");
}

TEST_F(KakaoHistory, TellsWhyAMessageFailedAndWhatItCost)
{
    search("STORE1");
    EXPECT_EQ(costs(), "18|9.5");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "REFUND").join('|'), "정산대기|");
    EXPECT_EQ(captioned(*screen, "DBAdvGrid1", 1),
              "구분 매장|프랜/지사명 누리봄에프앤비|매장명 강남점|사용자 장서빈|MSGKEY 9|등록일자 1999-12-31 "
              "08:30:00|알림/친구 알림톡|"
              "전송 제목 가입|전화번호 010|템플릿 제목 회원가입 안내|내용 둘 셋|전송결과 실패|실패 사유 "
              "메신저를 사용하지 않는 번호|요금제 선불|금액 9.5");
    doubleClick(*screen, "DBAdvGrid1", 1, "MESSAGE");
    EXPECT_EQ(messages.last(), "둘\n셋");
}

TEST_F(KakaoHistory, StaysAsItIsWithoutALogAndIsEmptyWithoutAServer)
{
    search("STORE1");
    choose(*screen, "OptionStartMonth", "04");
    command(Tool::Refresh);
    EXPECT_EQ(said(), "기간에 해당 데이터가 존재하지 않습니다(2).");
    EXPECT_EQ(screen->grid().lineCount(), 2);
    loseConnection();
    command(Tool::Refresh);
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}
