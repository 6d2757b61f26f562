#include "fixture.h"
#include "screen/forms/form.h"
#include "support/chain.h"

namespace {

class MaterialLabels : public Materials {
  protected:
    MaterialLabels()
    {
        neighbour_.emplace();
        open(ShowLabelForJajeForm);
    }
    void edit(const std::function<void(QWidget&)>& act)
    {
        test::inNextDialog(act);
        test::doubleClick(*screen, first, lineOf(pork));
    }
    static Form& formOf(QWidget& dialog) { return *dialog.findChild<Form*>(); }

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(MaterialLabels, BeginWithTheSampleAndNeedAShelfLife)
{
    edit([this](QWidget& dialog) {
        test::picture(dialog, "material-label");
        test::type(dialog, "expiration_date", "0");
        EXPECT_EQ(press("BtnOK", &dialog), "유통기간을 확인해주십시오.");
        test::type(dialog, "expiration_date", "3");
        test::type(dialog, "nutrient", " 단백질");
        formOf(dialog).setValue("materials", "  쌀");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(ask(
                  R"(select concat_ws(' ', expiration_date, fail_tel, nutrient, keep_condition, materials)
                                from edm_jaje_label where jaje_code = '10001' and franchise_idx = 'F11062000001')"),
              "3 1399  단백질   쌀");
}

TEST_F(MaterialLabels, AreReadInTheListAndInTheEditor)
{
    edit([this](QWidget& dialog) { EXPECT_EQ(press("BtnOK", &dialog), ""); });
    test::nameColumns("edm_jaje_label", R"(
        materials sales_text banpum keep_condition pack_type fail_tel counseling_tel jaje_note nutrient suger box_text)",
                      "jaje_code = '10001' and franchise_idx = 'F11062000001'");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)),
              "자재코드 10001|대분류 육류|중분류 돈육|소분류 냉장육|자재명 돼지 앞다리살|규격 "
              "1kg*10|유통기간 7|원재료명 및 함량 materials|성분 box_text|소분/제조 "
              "소분/판매원|소분/제조/판매원 내용 sales_text|반품 및 교환 banpum|보관조건 "
              "keep_condition|포장재질 pack_type|부정불량식품신고 fail_tel|소비자상담실 counseling_tel|보관 "
              "및 취급 시 주의사항 jaje_note|영양성분 nutrient|1회제공량당함량 suger");
    edit([](QWidget& dialog) {
        EXPECT_EQ(
            test::captioned(dialog),
            "자재명 돼지 앞다리살|성분 box_text|유통기간 7|소분/제조구분 소분/판매원/2|소분/제조/판매원내용 "
            "sales_text|반품및교환 banpum|보관조건 keep_condition|포장재질 pack_type|부정불량식품신고 "
            "fail_tel|소비자상담실 counseling_tel|영양성분 nutrient");
        EXPECT_EQ(formOf(dialog).value("materials") + formOf(dialog).value("jaje_note") +
                      formOf(dialog).value("suger"),
                  "materialsjaje_notesuger");
    });
}
