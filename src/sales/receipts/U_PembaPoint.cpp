#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Each use of a partner's points, with the customer.
void ShowPembaPointForm()
{
    const List uses{
        .name = "cxGrid1",
        .columns = {{"STORE_NM", "매장명", Name},
                    {"SAL_YMD", "일자", Day},
                    {"CODE_NO", "바코드번호", Receipt},
                    {"USER_NAME", "고객명", Centre},
                    {"TEL_NO", "전화번호", Centre.wide(110)},
                    {"USE_POINT", "포인트사용금액", Money}},
        .statement = R"(
            select s.store_nm, a.sal_ymd, a.code_no, a.user_name, a.tel_no, a.use_point
            from os_associates a join directory.ecm_store_info s using (store_idx)
            where store_idx = any(:stores) and a.sal_ymd between :from and :to
              and ltrim(btrim(a.type), '0') = '61' and a.dc_type = '0' and a.cancel_yn = 'N'
            order by s.store_nm, a.sal_ymd, a.upd_dt)",
        .fixedOrder = true,
    };
    showReport({
        .name = "TfmPembaPoint",
        .title = "펨바 포인트 사용내역",
        .filters = storesAndPeriod(),
        .lists = {exported("펨바포인트사용내역 ", uses)},
        .commands = {{Tool::Excel, exportOrSay(0, "엑셀저장 할 데이터가 없습니다.")}},
    });
}
