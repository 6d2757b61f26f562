#include "common/dm.h"
#include "common/login.h"
#include "common/pos_options.h"
#include "master/company/screens.h"
#include "master/company/words.h"

using namespace master::company;

static const QByteArrayList marks{"SELECT_YN", "IS_SUPERVISOR", "VIRTUALBANK_SMS"};

static void setMark(const QString& store, const QString& user, const QByteArray& mark, bool isOn)
{
    tenant().exec(R"(
        merge into erp_store_supervisor v using (select) n on v.store_idx = :store and v.user_idx = :user
        when matched then update set :mark = :value, update_date = sysdate(), update_user_idx = :writer
        when not matched then insert (ss_idx, store_idx, user_idx, :mark, reg_date, update_date, update_user_idx)
            values (sql_get_seq('I', 'STORE_SUPERVISOR', 5), :store, :user, :value, sysdate(), sysdate(), :writer))",
                  {{"store", store},
                   {"user", user},
                   {"mark", db::Name(QString(mark.toLower()))},
                   {"value", int(isOn)},
                   {"writer", GetLoginUserIdx()}});
}

// A store has one at most, whose name and number its tills show.
static void setMainSupervisor(const QString& store, const QString& user, bool isOn)
{
    const auto mainOnes = [&] {
        return tenant().query(R"(
            select v.user_idx, u.us_name, u.us_cellphone
            from erp_store_supervisor v left join directory.erp_user u on u.us_idx = v.user_idx
            where v.store_idx = :store and v.is_supervisor = 1)",
                              {{"store", store}});
    };
    if (isOn)
        for (const db::Row& earlier : mainOnes())
            setMark(store, earlier.text("user_idx"), "IS_SUPERVISOR", false);
    setMark(store, user, "IS_SUPERVISOR", isOn);
    const db::Rows now = mainOnes();
    for (const auto& [title, column] :
         {std::pair("FRANEMPNM", "us_name"), std::pair("FRANTELNO", "us_cellphone")})
        if (!SaveEtcOption(store, title, now.isEmpty() ? QString() : now.first().text(column)))
            throw Refusal(workFailed);
}

static void turn(ReportScreen& screen, const db::Row& row, const QByteArray& mark)
{
    if (!marks.contains(mark)) return;
    const QString store = row.text("store_idx"), user = row.text("us_idx");
    const bool isOn = row.integer(mark) == 0;
    const auto write = [&] {
        mark == "IS_SUPERVISOR" ? setMainSupervisor(store, user, isOn) : setMark(store, user, mark, isOn);
    };
    if (inTransaction(workFailed, write)) screen.refresh();
}

static grid::Column markColumn(const QByteArray& mark, const QString& caption)
{
    return grid::Column(mark, caption, grid::Centre).named({{"1", "선택"}}).marked();
}

void ShowStoreSupervisorForm()
{
    const List stores{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"BRAND_NM", "브랜드명"},
                    {"STORE_NM", "매장명"},
                    {"SUPERVISOR_NAME", "슈퍼바이져", grid::Centre},
                    yesOrNo("STORE_USE", "개/폐점", "개점", "폐점"),
                    yesOrNo("ERP_USE", "ERP 사용", "사용", "미사용")},
        .statement = R"(
            select s.store_idx, b.brand_nm, s.store_nm, s.store_use, e.erp_use, u.us_name as supervisor_name
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            left join erp_store_supervisor v on v.store_idx = s.store_idx and v.select_yn = 1 and v.is_supervisor = 1
            left join directory.erp_user u
                   on u.us_idx = v.user_idx and u.franchise_idx = :franchise and u.us_fran_or_store in ('1', '3')
            where s.store_idx = any(:stores) and (e.erp_use = :erp_in_use or :erp_in_use is null)
              and (e.erp_controlcenter_idx = :center or :center is null)
            order by b.brand_nm, s.store_nm)",
        .key = {"STORE_IDX"},
    };
    const List users{
        .name = "DBAdvGrid2",
        .title = "관리자 목록",
        .filled = List::ByRow,
        .columns = {{"US_NAME", "사용자명"},
                    yesOrNo("US_USE_YN", "근무상태", "근무"),
                    markColumn(marks[0], "매장선택"),
                    markColumn(marks[1], "주관리자"),
                    markColumn(marks[2], "가상계좌 SMS")},
        .statement = R"(
            select :store_idx::text as store_idx, u.us_idx, u.us_name, u.us_use_yn, v.select_yn, v.is_supervisor,
                   v.virtualbank_sms
            from directory.erp_user u
            left join erp_store_supervisor v on v.user_idx = u.us_idx and v.store_idx = :store_idx
            where u.franchise_idx = :franchise and u.us_fran_or_store = '1'
            order by u.us_name)",
        .key = {"US_IDX"},
        .excel = "매장정보_(%today%)",
        .sheet = "%today%",
        .excelToReport = true,
        .onDoubleClick = turn,
    };
    showReport(
        storeMarks("TfmStoreSupervisor", "매장 슈퍼바이저 설정", centerAndUseFilters(), {stores, users}));
}
