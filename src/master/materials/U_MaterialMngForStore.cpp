#include "master/materials/screens.h"
#include "platform/ui/message.h"
#include "screen/report.h"
#include "screen/subjects.h"

// A store may order every material of its brand but those that are withheld from it.
static constexpr auto withhold = R"(
    insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code, chulgo_type, reg_dt, upd_dt)
    select :franchise, :store_idx, material, 'Y', now_text, now_text
    from unnest(:keys::text[]) material, to_char(sysdate(), 'YYYY-MM-DD HH24:MI:SS') now_text
    on conflict (franchise_idx, store_idx, jaje_code) do update set chulgo_type = 'Y')";
static constexpr auto release = R"(
    delete from ecm_jaje_store
    where franchise_idx = :franchise and store_idx = :store_idx and jaje_code = any(:keys))";

static void turn(ReportScreen& screen, const db::Row& material, const QByteArray&)
{
    screen.write(material.isNull("chulgo_type_text") ? release : withhold, ReportScreen::Current, 1);
}

// Every material listed, after a question.
static std::function<void(ReportScreen&)> all(const char* statement, const QString& question)
{
    return [=](ReportScreen& screen) {
        if (screen.grid(1).lineCount() > 0 && ShowMsg(question + "\r진행하시겠습니까?", 2) == 1)
            screen.write(statement, ReportScreen::All, 1);
    };
}

static const Report materialMngForStore{
    .name = "TfmMaterialMngForStore",
    .title = "매장 별 자재관리",
    .filters = {filter::brand(filter::BrandFirst::ByLogin), filter::store({.servesOnce = true}),
                filter::choice("open", "OptionStoreUse", "오픈구분", {{"Y", "개점"}, {"N", "폐점"}}),
                filter::choice("orders", "OptionOrderEnable", "주문여부", {{"Y", "가능"}, {"N", "불가능"}}),
                filter::center()},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "가맹점명",
                  .columns = {{"STORE_NM", "매장명"}, {"CENTER_NAME", "센터명"}},
                  .statement = R"(
                select s.store_idx, s.store_nm, s.brand_idx, c.center_name
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                left join ecm_controlcenter c
                  on c.franchise_idx = :franchise and c.center_code = e.erp_controlcenter_idx
                where s.store_idx = any(:stores) and e.erp_order_enable_yn = :orders
                  and (e.erp_controlcenter_idx = :center or :center is null)
                order by s.store_nm)",
                  .key = {"STORE_IDX"},
              },
              {
                  .name = "DBAdvGrid2",
                  .title = "자재명 관리 목록",
                  .filled = List::ByClick,
                  .columns =
                      {{"JAJE_CODE", "자재코드", grid::Centre},
                       {"JAJE_NAME", "자재명"},
                       {"JAJE_L1_NM", "대분류명"},
                       {"JAJE_L2_NM", "중분류명"},
                       {"JAJE_L3_NM", "소분류명"},
                       {"CHULGO_TYPE_TEXT", "관리여부", grid::Centre},
                       grid::Column("JAJE_USE_YN", "사용여부", grid::Centre).named({{"0", "사용"}}, "중지")},
                  .statement = R"(
                select m.jaje_code, m.jaje_name, m.jaje_use_yn, l1.jaje_l1_nm, l2.jaje_l2_nm, l3.jaje_l3_nm,
                       case when w.chulgo_type = 'Y' then null else '출고' end as chulgo_type_text
                from ecm_jaje_master m
                join ecm_jaje_pi_1 l1 on l1.franchise_idx = m.franchise_idx and l1.jaje_l1_cd = m.jaje_l1_cd
                                     and l1.brand_idx = :brand_idx
                left join ecm_jaje_pi_2 l2 on l2.franchise_idx = m.franchise_idx and l2.jaje_l2_cd = m.jaje_l2_cd
                left join ecm_jaje_pi_3 l3 on l3.franchise_idx = m.franchise_idx and l3.jaje_l3_cd = m.jaje_l3_cd
                left join ecm_jaje_store w on w.franchise_idx = m.franchise_idx and w.jaje_code = m.jaje_code
                                          and w.store_idx = :store_idx
                where m.franchise_idx = :franchise
                  and (m.jaje_l1_cd = :class_1 or :class_1 is null)
                  and (m.jaje_l2_cd = :class_2 or :class_2 is null)
                  and (m.jaje_l3_cd = :class_3 or :class_3 is null)
                  and (strpos(upper(m.jaje_name), upper(:material)) > 0 or :material is null)
                  and (m.jaje_use_yn = :use or :use is null)
                order by m.jaje_name)",
                  .key = {"JAJE_CODE"},
                  .excel = "매장별자재관리(%today%)",
                  .sheet = "자재목록",
                  .excelToReport = true,
                  .onRow = turn,
                  .filters = {filter::materialClasses(), filter::text("material", "OptionJajeNM", "자재명"),
                              filter::choice("use", "OptionJajeUseYn", "사용여부",
                                             {{"", "전체"}, {"0", "사용"}, {"1", "중지"}}, "0")},
                  .actions = {{"BtnGoodsSearch", "상품조회", [](ReportScreen& screen) { screen.follow(1); }},
                              {"BtnAllSelect", "전체선택", all(release, "전체 선택을 선택하셨습니다.")},
                              {"BtnAllCancel", "전체취소",
                               all(withhold, "[주의]\r전체 취소를 선택하였습니다.")}},
              }},
    .search = "가맹점선택",
    .fillsAtOnce = true,
    .refusesStores = true,
    .searchedBy = {"*"},
};

void ShowMaterialMngForStoreForm()
{
    showReport(materialMngForStore);
}
