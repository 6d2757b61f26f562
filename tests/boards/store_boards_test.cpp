#include "boards.h"

#include "support/narrowing.h"

#include <QAbstractButton>
#include <QTest>

namespace {

// What stores ask of head office. Some have asked about a type that is gone; customers write there too, and
// so do the stores of others.
class Inquiries : public Boards {
  protected:
    Inquiries()
    {
        tenant().script(R"(
            insert into erp_opinion_board
            select other.* from erp_opinion_board post,
                 lateral (values ('C', '2', franchise_idx), ('F', '1', 'another')) o (key, kind, franchise),
                 jsonb_populate_record(post, jsonb_build_object('opinion_idx', key || opinion_idx, 'write_type', kind,
                                                                'franchise_idx', franchise)) other;
            update erp_opinion_board set opinion_type = '009' where writer_cd = 'I24010200006';
            update erp_as_board set as_type = '009' where writer_cd = 'I24010200003')");
    }
};

class InquiryTypes : public Boards {
  protected:
    InquiryTypes() { open(ShowOpinionTypeMngForm); }
};

} // namespace

TEST_F(Inquiries, AUserOfSomeStoresReadsThoseOfThem)
{
    open(ShowOpinionBoardForm, "HEADSTORE");
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점");
}

TEST_F(Inquiries, AreNarrowedByEachFilter)
{
    open(ShowOpinionBoardForm);
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"cbOpinionType", "운영 개선", "STORE_NM", {"강남역점"}},
                           {"OptionStore", "분당점", "STORE_NM", {"분당점"}},
                           {"OptionNote", "국을", "STORE_NM", {"강남점"}}});
    test::click(*screen, "OptionDate");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점"); // of a week
    test::choose(*screen, "OptionBrand", "달보드레분식");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "STORE_NM"), "홍대점");

    open(ShowASBoardForm);
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점|강남점");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"cbASStatus", "처리중", "STORE_NM", {"강남역점"}},
                           {"cbASType", "시설", "STORE_NM", {"강남점", "강남역점"}}});
    test::choose(*screen, "cbASType", "POS");
    test::choose(*screen, "cbASType", "시설");
    test::choose(*screen, "cbASDetailType", "에어컨");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), "처리중");
}

TEST_F(Inquiries, OnlyTheOneThatIsMeantChangesItsState)
{
    open(ShowASBoardForm);
    EXPECT_EQ(buttons(*screen), "검색|덧글 달기|신청완료|처리중|처리완료|저장");
    QStringList states = column(posts, "AS_STATUS_NAME").split('|');
    states.last() = "A/S처리완료";
    test::gridOf(*screen, posts).goTo(int(states.size()) - 1);
    auto* button = test::find(*screen, "bsSkinButton3");
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::keyClick(screen->focusWidget(), Qt::Key_Return);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), states.join('|'));

    test::choose(*screen, "cbASType", "시설");
    test::choose(*screen, "cbASDetailType", "에어컨");
    test::click(*screen, "BtnSearch");
    test::click(*screen, "bsSkinButton3");
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), "A/S처리완료");
    test::choose(*screen, "cbASType", "전체");
    test::click(*screen, "BtnSearch");
    goTo("분당점", posts);
    test::click(*screen, "bsSkinButton2");
    EXPECT_EQ(ask("select string_agg(store_nm, ' ') from erp_as_board "
                  "join directory.ecm_store_info on store_idx = writer_cd where as_status = '2'"),
              "분당점");
}

TEST_F(InquiryTypes, TheCodeOfADeletedOneIsNotGivenAgain)
{
    EXPECT_EQ(buttons(*screen), "신규|수정|삭제|신규|수정|삭제|신규|수정|삭제");
    goTo("003", "GridOpinionGroup");
    EXPECT_EQ(press(*screen, "BtnOpinionDelete"), "구분항목 [기타] 삭제 되었습니다");
    QTest::keyClick(screen->focusWidget(), Qt::Key_Return); // deletes no other type
    test::type(*screen, "EditOpinionTypeName", " abc ");
    EXPECT_EQ(press(*screen, "BtnOpinionNew"), "구분항목 [abc] 신규 등록되었습니다");
    EXPECT_EQ(column("GridOpinionGroup", "opinion_type") + column("GridOpinionGroup", "use_yn"),
              "001|002|004Y|Y|Y");
}

TEST_F(InquiryTypes, AreDeletedByTheirCodeWhateverNameIsTyped)
{
    goTo("003", "GridOpinionGroup");
    test::type(*screen, "EditOpinionTypeName", "");
    press(*screen, "BtnOpinionDelete");
    EXPECT_EQ(column("GridOpinionGroup", "opinion_type"), "001|002");
}

TEST_F(InquiryTypes, HaveNamesOfTheirOwn)
{
    test::type(*screen, "EditOpinionTypeName", "abc");
    press(*screen, "BtnOpinionNew");
    test::type(*screen, "EditOpinionTypeName", "ABC");
    EXPECT_EQ(press(*screen, "BtnOpinionNew"), "구분항목 [ABC] 자료가 중복되었습니다");
    EXPECT_EQ(press(*screen, "BtnOpinionUpdate"), "구분항목 [ABC] 수정 되었습니다");
    test::type(*screen, "EditOpinionTypeName", " ");
    for (const char* button : {"BtnOpinionNew", "BtnOpinionUpdate"})
        EXPECT_EQ(press(*screen, button), "구분 항목 명칭을 입력해 주십시오.") << button;
}

TEST_F(InquiryTypes, ServicesHaveDetails)
{
    test::type(*screen, "EditASTypeName", "배달");
    EXPECT_EQ(press(*screen, "BtnASNew"), "AS 구분항목 [배달] 신규 등록되었습니다");

    goTo("POS", "GridMiddleGroup");
    test::type(*screen, "EditASDetailTypeName", "냉장고");
    press(*screen, "BtnASDetailNew");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터|냉장고");
    test::type(*screen, "EditASDetailTypeName", "모니터");
    EXPECT_EQ(press(*screen, "BtnASDetailUpdate"), "AS 상세 구분항목 [모니터] 수정 되었습니다");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터|모니터");
    goTo("모니터", "GridSmallGroup");
    EXPECT_EQ(press(*screen, "BtnASDetailDelete"), "AS 상세 구분항목 [모니터] 삭제 되었습니다");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터");
    EXPECT_EQ(ask("select count(*) from erp_afterservice_detail_type"), "3");

    for (int types = 3; types > 0; --types)
        press(*screen, "BtnASDelete");
    test::type(*screen, "EditASDetailTypeName", "고아");
    EXPECT_EQ(press(*screen, "BtnASDetailNew"), "상위 항목을 선택해주십시오.");
}
