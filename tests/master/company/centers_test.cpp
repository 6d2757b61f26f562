#include "windows.h"

namespace {

using Values = QList<std::pair<const char*, QString>>;

class Centers : public Company {
  protected:
    void open(const char* id, const char* preparation = "")
    {
        become(id);
        tenant().script(preparation);
        Company::open(ShowDistributionCenterForm);
        test::click(*screen, "BtnOpen");
    }
    QString shown(const char* name) { return test::find<QLineEdit>(*screen, name)->text(); }
    // Returns what the user is told.
    QString save(const Values& values)
    {
        for (const auto& [name, value] : values)
            test::type(*screen, name, value);
        return press("BtnSaveCenter");
    }

    const Values newCenter{{"center_name", "부산센터"},
                           {"center_id", "busan"},
                           {"center_pw", "Pw1"},
                           {"center_empnm", "나담당"}};
    const QByteArray written =
        "select concat((select count(*) from ecm_controlcenter where center_name = '부산센터'), "
        "(select count(*) from directory.erp_user where us_code = 'BUSAN' and us_idx <> 'X'))";
};

} // namespace

TEST_F(Centers, ANewOneComesWithItsLogin)
{
    open("HEAD");
    EXPECT_EQ(save({}), "신규등록 버튼을 클릭하세요.");
    test::click(*screen, "BtnCenterNew");
    test::picture(*screen, "centers-new");
    EXPECT_EQ(save({newCenter[0], newCenter[1], newCenter[3]}), "패스워드를 입력하세요.");
    EXPECT_EQ(test::captioned(*screen),
              "코드 003|*센터명 부산센터|*아이디 busan|개인/법인 법인/2|*담당자 나담당|사용여부 사용/2");
    test::type(*screen, "center_pw", "Pw1");
    expectRequired(*screen, "BtnSaveCenter",
                   {{"center_name", "거래처명을 입력하세요."},
                    {"center_id", "사용자아이디를 입력하세요."},
                    {"center_empnm", "담당자를 입력하세요."}});
    EXPECT_EQ(save(newCenter), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(ask(R"(
        select concat_ws(' ', center_code, center_id, us_name, us_cls0, us_fran_or_store, us_use_yn,
                         directory.is_password(us_idx, 'pW1'), reg_dt = upd_dt)
        from ecm_controlcenter c join directory.erp_user u on u.us_store_idx = center_code and u.franchise_idx = c.franchise_idx
        where center_name = '부산센터')"),
              "003 BUSAN 나담당 CNTR 3 Y t t");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("center_code"), "003");
    EXPECT_EQ(shown("center_code"), "004"); // ready for the next one
}

TEST_F(Centers, OneThatAColleagueHasDeletedIsToldInPlainWords)
{
    open("HEAD");
    test::clickCell(*screen, "DBAdvGrid1", 1, "CENTER_CODE");
    test::asMaker("delete from ecm_controlcenter where center_code = '002'");
    EXPECT_EQ(save({{"center_name", "김포센터"}}),
              "데이터 수정에 실패하였습니다.이미 변경되었거나 삭제된 자료입니다.");
}

TEST_F(Centers, ChangesReachTheLogin)
{
    test::nameColumns("ecm_controlcenter", R"(
        center_ceo_nm center_biz_no center_corporate_no center_business_type center_business_condition center_emp_telno
        center_business_telno center_business_fax center_addr center_addrdetail)",
                      "center_code = '002'");
    open("HEAD");
    test::clickCell(*screen, "DBAdvGrid1", 1, "CENTER_CODE");
    EXPECT_EQ(test::captioned(*screen).section('|', 0, -2),
              "코드 002|*센터명 김포물류센터|아이디 CENTER2|대표자 center_ceo_nm|사업자번호 "
              "center_biz_no|주민/법인번호 center_corporate_no|개인/법인 법인/2|업종 "
              "center_business_type|업태 center_business_condition|*담당자 정유빈|담당자연락처 "
              "center_emp_telno|전화번호 center_business_telno|FAX번호 center_business_fax|우편번호 "
              "17000|주소 center_addr|상세주소 center_addrdetail|사용여부 사용/2");
    EXPECT_TRUE(test::find<QLineEdit>(*screen, "center_id")->isReadOnly());
    EXPECT_TRUE(test::find(*screen, "bsSkinButton1")->isEnabled()) << "finds an address";
    screen->resize(1024, 700);
    test::picture(*screen, "centers-edit");
    test::choose(*screen, "center_use_yn", "미사용");
    EXPECT_EQ(save({{"center_name", "용인물류센터"}}), "동일한 물류센터명이 있습니다.");
    EXPECT_EQ(save({{"center_name", "김포물류센터"}, {"center_empnm", "새담당"}}),
              "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask("select concat(us_name, us_use_yn, directory.is_password(us_idx, 'demo')) from "
                  "directory.erp_user "
                  "where us_code = 'CENTER2'"),
              "새담당Nt");

    expectKept("BtnSaveCenter", "CENTER_CODE", "002");
    test::clickCell(*screen, "DBAdvGrid1", 1, "CENTER_CODE");
    test::gridOf(*screen).goTo(0); // another row empties the editor
    EXPECT_EQ(shown("center_name"), "");
    EXPECT_EQ(save({{"center_name", "어디에도"}}), "신규등록 버튼을 클릭하세요.");
}

TEST_F(Centers, ANewFaxNumberLeavesTheLoginAsItIs)
{
    open("HEAD");
    test::clickCell(*screen, "DBAdvGrid1", 0, "CENTER_CODE");
    tenant().exec(
        "update directory.erp_user set us_use_yn = 'N', us_name = '후임' where us_code = 'CENTER1'");
    EXPECT_EQ(save({{"center_business_fax", "02-1"}}), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask("select us_name || us_use_yn from directory.erp_user where us_code = 'CENTER1'"), "후임N");
    test::clickCell(*screen, "DBAdvGrid1", 0, "CENTER_CODE");
    save({{"center_pw", "Pw2"}});
    EXPECT_EQ(ask("select string_agg(us_code, '') from directory.erp_user where "
                  "directory.is_password(us_idx, 'pw2')"),
              "CENTER1");
}

TEST_F(Centers, HaveANameAndAnIdOfTheirOwn)
{
    open("GROUP", "update directory.erp_user set us_code = 'BUSAN1' where us_code = 'MEMBER1'; "
                  "update ecm_controlcenter set center_id = 'Daejeon', center_name = 'Daejeon' where "
                  "center_code = '101'");
    const struct {
        Values changes;
        QString message;
    } cases[]{
        {{{"center_name", "DAEJEON"}}, "동일한 물류센터명이 있습니다."},
        {{{"center_name", "부산센터"}, {"center_id", "daejeon"}}, "동일한 ID가 있습니다."},
        {{{"center_id", "store1"}}, "사용자 아이디가 존재하여 사용할 수 없습니다."},
        // the ID of the first member of the group
        {{{"center_id", "busan"}}, "사용자 아이디가 존재하여 사용할 수 없습니다."},
    };
    test::click(*screen, "BtnCenterNew");
    save(newCenter);
    for (const auto& refused : cases)
        EXPECT_EQ(save(refused.changes), refused.message);
    EXPECT_EQ(ask(written), "00");
}

TEST_F(Centers, TheSlowerOfTwoUsersWithOneCodeOrIdIsTold)
{
    open("HEAD");
    test::click(*screen, "BtnCenterNew");
    {
        test::Rival rival(login.database,
                          "insert into directory.erp_user (us_idx, us_code) values ('X', 'BUSAN')");
        EXPECT_EQ(save(newCenter), "사용자 아이디가 존재하여 사용할 수 없습니다.");
    }
    EXPECT_EQ(ask(written), "00"); // the centre was not written either
    {
        test::Rival rival(
            login.database,
            "insert into ecm_controlcenter (franchise_idx, center_code, center_name) "
            "select franchise_idx, '003', '남의센터' from directory.erp_user where us_code = 'HEAD'");
        EXPECT_EQ(save({{"center_id", "busan2"}}),
                  "동일한 물류센터코드가 있습니다.\n신규버튼을 다시 클릭해 주세요.");
    }
    test::click(*screen, "BtnCenterNew");
    EXPECT_EQ(shown("center_code"), "004");
}

TEST_F(Centers, OnlyTheMasterOfAGroupAddsThemAndCountsFrom101)
{
    const char* more =
        "insert into ecm_controlcenter (franchise_idx, center_code) select franchise_idx, code "
        "from directory.erp_user, unnest(array['003', '105']) code where us_code in ('HEAD', 'GROUP')";
    tenant().exec(more);
    for (const auto& [id, code] : {std::pair("HEAD", "004"), std::pair("GROUP", "106")}) {
        open(id);
        test::click(*screen, "BtnCenterNew");
        EXPECT_EQ(shown("center_code"), code);
    }
    open("MEMBER1");
    EXPECT_FALSE(test::find(*screen, "BtnCenterNew")->isEnabled());
    test::clickCell(*screen, "DBAdvGrid1", 0, "CENTER_CODE");
    EXPECT_EQ(save({{"center_empnm", "새담당"}}), "데이터 수정에 성공하였습니다.");
}

TEST_F(Centers, AreFoundByNameAndListedWithEveryField)
{
    open("HEAD",
         "update ecm_controlcenter set center_name = 'Gimpo Center' where center_name = '김포물류센터'");
    test::type(*screen, "EdName", "gimpo\n");
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "CENTER_CODE"), QStringList("002"));
    QStringList captions;
    for (const grid::Column& column : test::gridOf(*screen).model().columns())
        captions += column.caption;
    EXPECT_EQ(
        captions.join(' '),
        "순번 코드 센터명 대표자 사업자번호 주민/법인번호 개인/법인 업종 업태 담당자 담당자연락처 전화번호 "
        "FAX번호 우편번호 주소 상세주소 등록일자");
    EXPECT_EQ(test::cell(*screen, "DBAdvGrid1", 0, "CENTER_CORPORATE_TYPE"), "법인");
}
