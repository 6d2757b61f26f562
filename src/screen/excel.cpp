#include "screen/excel.h"

#include "platform/folders.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <algorithm>
#include <memory>
#include <QDir>
#include <QFile>
#include <QFileInfo>

void OpenWorkbook(const QString& path)
{
    if (!ui::openFile(path)) ShowMsg("엑셀 파일을 열 수 없습니다.\r" + path + "에 저장되었습니다.");
}

static QString uniqueName(const QString& path)
{
    const QFileInfo file(path);
    QString name = path;
    for (int n = 1; QFile::exists(name); ++n)
        name = QString("%1/%2(%3).%4")
                   .arg(file.path(), file.completeBaseName(), QString::number(n), file.suffix());
    return name;
}

QString workbookPath(const QString& folder, const QString& fileName)
{
    const QString path = workFolder(folder) + '/' + office::fileName(fileName);
    const bool keeps = QFile::exists(path) && !insists(path + "이 이미 존재합니다. 겹쳐쓰시겠습니까?");
    return keeps ? uniqueName(path) : path;
}

bool refuseExport()
{
    return refuse("엑셀전환 할 자료가 없습니다.");
}

bool ExportWorkbookToExcel(const QString& fileName, const QList<office::Sheet>& sheets, const Export& how)
{
    if (sheets.isEmpty()) return refuseExport();
    const QString path = workbookPath(how.toReport ? "Report" : "Excel", fileName);
    try {
        office::writeWorkbook(path, sheets);
    } catch (const office::Error& error) {
        ShowMsg(path + "생성에 실패하였습니다.\r" + error.message());
        return false;
    }
    if (how.toReport && how.opens && !how.tells) {
        OpenWorkbook(path);
        return true;
    }
    if (how.opens) ui::openFile(path);
    // Beside an older one that was kept, the folder alone would lead to that.
    const bool isNamed = how.toReport || QFileInfo(path).fileName() != office::fileName(fileName);
    ShowMsg(isNamed ? path + "에 저장되었습니다."
                    : QDir::toNativeSeparators(workFolder("Excel")) + " 폴더에 저장되었습니다.");
    return true;
}

bool ExportGridToExcel(const QString& fileName, const QString& sheetName, const grid::Grid& grid,
                       const Export& how)
{
    if (grid.lineCount() == 0) return refuseExport();
    return ExportWorkbookToExcel(fileName, {grid::sheetOf(grid, sheetName)}, how);
}

bool ExportDistinctToExcel(const QString& fileName, const QByteArray& key, const QByteArray& name,
                           const grid::Grid& grid)
{
    const db::Rows& rows = grid.model().rows();
    QList<std::pair<QString, QString>> values; // name, key
    for (const db::Row& row : rows)
        if (const std::pair value(row.text(name), row.text(key)); !values.contains(value)) values += value;
    std::sort(values.begin(), values.end());

    QList<office::Sheet> sheets;
    for (const auto& [sheet, value] : values) {
        const auto part = std::make_shared<grid::Grid>();
        part->setColumns(grid.model().columns());
        part->setRows(rows.where(key, value));
        sheets += grid::sheetOf(part, sheet);
    }
    return !sheets.isEmpty() && ExportWorkbookToExcel(fileName, sheets);
}
