#include "common/login.h"
#include "common/switches.h"
#include "master/company/screens.h"
#include "master/company/U_StoreInfoManagerDetail1.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

using grid::Centre, grid::Column, grid::Day;

static Column orderPermission()
{
    return Column("ERP_ORDER_ENABLE_YN", "주문여부", Centre.wide(60))
        .named({{"Y", "가능"}, {"N", "불가"}}, "기타");
}

static grid::Columns storeColumns()
{
    const grid::Format words = grid::Text.wide(70), centred = Centre.wide(60);
    grid::Columns columns{
        {"STORE_CD", "매장코드", centred},
        {"STORE_NM", "매장명"},
        {"STORE_IDX", "매장 코드(index)", centred},
        {"BONSA_CD", "본사관리코드", centred},
        {"CEO_NM", "대표자", centred},
        {"BIZ_NO", "사업자번호", centred},
        {"TEL_NO", "전화번호", words},
        {"CP_NO", "휴대번호", words},
        {"TEL_NO3", "FAX", words},
        {"EMAIL_ADDR", "이메일"},
        {"CENTER_NAME", "관할센터", words},
        {"BAESONGCOURSE_NAME", "배송코스", words},
        {"BAESONGCAR_NAME", "배송차량", words},
        {"BIZ_TYPE", "업태", words},
        {"BIZ_KIND", "업종", words},
        yesOrNo("STORE_USE", "개/폐점", "개점", "폐점"),
        orderPermission(),
        {"SANGGUN_NAME", "상권", words},
        {"ZONE_NAME", "지역", words},
        {"ADDR", "주소"},
        {"CORP_NO", "법인/주민번호"},
        {"SHOP_OPEN_DATE", HasStoreContractDates() ? "영업개시일" : "오픈일자", Day},
        {"CONTRACT_DATE", "최조계약일자", Day},
        {"TRANSFER_DATE", "양도양수일자", Day},
        {"US_NAME", "담당자", centred},
        {"US_TELNO", "담당자연락처", words},
    };
    columns.removeIf([](const Column& column) {
        return column.field == "BONSA_CD"
                   ? !ListsStoreManagementCodes()
                   : (column.field == "CONTRACT_DATE" || column.field == "TRANSFER_DATE") &&
                         !HasStoreContractDates();
    });
    return columns;
}

static List stores()
{
    return {
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = storeColumns(),
        .statement = R"(
            select s.store_idx, e.erp_idx, b.franchise_idx, s.store_cd, s.store_nm, e.bonsa_cd, s.ceo_nm, s.biz_no, s.tel_no,
                   s.cp_no, s.tel_no3, s.email_addr, s.biz_type, s.biz_kind, s.store_use, e.erp_order_enable_yn, s.corp_no,
                   s.shop_open_date, k.contract_date, k.transfer_date, u.us_name, u.us_telno, c.center_name,
                   car.baesongcar_name, region.zone_name, area.zone_name as sanggun_name,
                   concat_ws(' ', s.addr, s.addr_detail) as addr,
                   substr(s.store_idx, 2, 6) || substr(s.store_idx, 9, 4) as store_link_cd,
                   (select min(baesongcourse_name) from ecm_baesongcourse_all
                    where franchise_idx = b.franchise_idx and baesongcourse_code = e.erp_baesongcourse_idx) as baesongcourse_name
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            left join edm_store_erp2 k on k.store_idx = s.store_idx
            left join directory.erp_user u on u.franchise_idx = b.franchise_idx and u.us_idx = s.super_employee_idx
            left join ecm_controlcenter_all c on c.franchise_idx = b.franchise_idx and c.center_code = e.erp_controlcenter_idx
            left join ecm_baesongcar_all car on car.franchise_idx = b.franchise_idx and car.baesongcar_code = e.baesongcar_cd
            left join ecm_zone_all region
                   on region.franchise_idx = b.franchise_idx and region.zone_type = '1' and region.zone_code = e.erp_zone_idx
            left join ecm_zone_all area
                   on area.franchise_idx = b.franchise_idx and area.zone_type = '2' and area.zone_code = e.erp_sanggun_idx
            where s.store_idx = any(:stores)
              and (e.erp_controlcenter_idx = :center or :center is null)
              and (e.erp_baesongcourse_idx = :course or :course is null)
              and (e.bonsa_cd = :management_code or :management_code is null)
            order by s.store_nm)",
        .key = {"STORE_IDX"},
        .order = List::Order{"STORE_NM"},
        .frozen = 2,
        .excel = "매장정보_(%today%)",
        .sheet = "%today%",
        .excelToReport = true,
        .pane = atMost({280, 0}, pane::fields("StoreDetail", "상세내역",
                                              {yesOrNo("STORE_USE", "개/폐업", "개점", "폐점"),
                                               orderPermission(),
                                               {"CENTER_NAME", "관할센터"},
                                               {"ADDR", "주소"},
                                               {"CP_NO", "휴대번호"},
                                               {"STORE_LINK_CD", "연동코드"},
                                               {"BAESONGCOURSE_NAME", "배송코스"}})),
        .edit =
            [](ReportScreen&, const std::optional<db::Row>& row) {
                return row ? OpenStoreDetail(row->text("erp_idx"), row->text("store_idx"),
                                             row->text("franchise_idx"))
                           : QString();
            },
    };
}

static List virtualAccounts()
{
    return {
        .name = "DBAdvGrid2",
        .title = "가상계좌 정보",
        .filled = List::ByClick,
        .columns = {yesOrNo("VB_USE_YN", "사용", "사용", "중지"),
                    {"BANK_NAME", "은행명"},
                    {"VB_ACCOUNT_HOLDER", "예금주"},
                    {"VB_VIRTUAL_ACCOUNT", "계좌번호"},
                    Column("ISSUER_KIND", "구분", Centre).named({{"F", "본사"}, {"B", "브랜드"}}, "센터"),
                    {"OWNER_NM", "발급자"},
                    yesOrNo("VBANK_USE_YN", "서비스", "사용", "중지"),
                    {"REGDATE", "등록일", grid::Moment}},
        .statement = R"(
            with account as (select *, franchise_idx as reader from erp_vbank union all select * from erp_vbank_group),
                 service as (select *, franchise_idx as reader from edm_vbank union all select * from edm_vbank_group)
            select a.vb_use_yn, bank.option_nm as bank_name, a.vb_account_holder, a.vb_virtual_account, a.regdate,
                   s.franchise_or_brand as issuer_kind, s.vbank_use_yn,
                   coalesce(b.brand_nm, c.center_name, case issuer.place when 1 then '본사' end) as owner_nm
            from account a
            cross join lateral (select idx, case left(idx, 1) when 'F' then 1 when 'B' then 2 else 3 end as place
                                from coalesce(a.vb_etc1, a.franchise_idx) idx) issuer
            join service s on (s.reader, s.franchise_idx, s.brand_idx) = (a.reader, a.franchise_idx, issuer.idx)
            join local_option_list bank on bank.option_type = 'VIRTUALACCOUNT' and bank.option_cd = a.vb_bank_code
            left join directory.ecm_brand b on b.brand_idx = issuer.idx
            left join ecm_controlcenter_all c on c.franchise_idx = s.franchise_idx and c.center_code = issuer.idx
            where a.store_idx = :store_idx and a.reader = :franchise
            order by a.vb_use_yn desc, issuer.place, owner_nm)",
        .band = 1,
    };
}

void ShowStoreInfoManagerForm()
{
    const auto ofHeadOffice = [](const MakeFilter& make) {
        return IsStoreLogin() ? filter::disabled(make) : make;
    };
    QList filters{filter::member(filter::Members::WithOwn, {.first = ""}), filter::memberLink(),
                  filter::brand(filter::BrandFirst::ByLogin), filter::store(), storeUseFilter()};
    if (ListsStoreManagementCodes())
        filters += filter::text("management_code", "EditBonsaCD", "관리코드", {.width = 80});
    filters += {ofHeadOffice(courseFilter()), ofHeadOffice(filter::center()),
                ofHeadOffice(filter::tradeArea({"OptionSangGun", "상권"})),
                ofHeadOffice(filter::region({.label = "지역"}))};
    showReport({
        .name = "TfmStoreInfoManager",
        .title = "매장정보 관리",
        .filters = filters,
        .lists = {stores(), virtualAccounts()},
        .tools = Tools(Tool::Refresh) | Tool::Save | Tool::Excel,
        .given = {{"management_code", nullptr}},
        .fillsAtOnce = true,
        .searchedBy = {"*"},
    });
}
