#include "stock/vouchers/screens.h"

#include "common/dm.h"
#include "screen/excel.h"
#include "stock/vouchers/words.h"

static office::Row headings()
{
    QStringList texts{"종류",        "작성일자",   "공급자번호", "종번호",       "공급자상호", "공급자성명",
                      "공급자주소",  "공급자업태", "공급자종목", "공급자이메일", "받는자번호", "종번호",
                      "받는자상호",  "받는자성명", "받는자주소", "받는자업태",   "받는자종목", "받는자메일1",
                      "받는자메일2", "공급가액",   "세 액",      "비 고"};
    for (int item = 1; item <= 4; ++item)
        for (const char* name : {"일자", "품목", "규격", "수량", "단가", "공급가액", "세액", "비고"})
            texts += name + QString::number(item);
    texts += QStringList{"현금", "수표", "어음", "외상미수금", "기타"};
    office::Row row{.style = {.alignment = Qt::AlignHCenter, .background = QColor(0xc0, 0xc0, 0xc0)}};
    for (const QString& text : texts)
        row.cells += office::Cell{text};
    return row;
}

bool ExportESeroStatementExcel()
{
    office::Sheet sheet{.name = "Sheet1", .header = {office::Row{}}, .lines = false};
    for (const QString& text :
         QStringList{"국세청 전자세금계산서 e세로 엑셀 업로드 파일",
                     "주식회사 vaz " + GetInstallationSetting("ESERO_BUSINESS_NUMBER"),
                     "2012.02.01 ~ 2012.03.31 자료: 3건", GetInstallationSetting("ESERO_CONTACT")})
        sheet.header += office::Row{{office::Cell{}, office::Cell{.content = text, .columnSpan = 5}}};
    sheet.header += headings();
    sheet.columns.fill({.width = 12}, sheet.header.last().cells.size());
    return ExportWorkbookToExcel(stock::vouchers::today() + "이세로_거래명세서", {sheet});
}
