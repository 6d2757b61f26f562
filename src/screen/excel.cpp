#include "screen/excel.h"

#include "platform/folders.h"
#include "platform/grid/sheet.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <algorithm>
#include <memory>
#include <QDir>
#include <QFile>
#include <QFileInfo>

QList<ExcelSheet> sheetsOf(const ExcelSheet& sheet)
{
    QList<ExcelSheet> sheets;
    for (std::unique_ptr<grid::Grid>& made : sheet.grid->pages()) {
        const std::shared_ptr page = std::move(made);
        const db::Rows& rows = page->model().rows();
        sheets += {page->windowTitle(), page.get(),
                   rows.isEmpty() ? QString() : grid::expand(sheet.heading, rows.first()), page};
    }
    return sheets.isEmpty() ? QList{sheet} : sheets;
}

static QList<office::Sheet> contentsOf(const QList<ExcelSheet>& sheets)
{
    QList<office::Sheet> contents;
    QStringList names;
    for (const ExcelSheet& sheet : sheets) {
        names += office::sheetName(sheet.name, names);
        contents += grid::sheetOf(*sheet.grid, names.last());
        contents.last().title = sheet.heading;
    }
    return contents;
}

static QString write(const QString& path, const QList<office::Sheet>& sheets)
{
    try {
        return office::writeWorkbook(path, sheets);
    } catch (const office::Error& error) {
        ShowMsg(path + "생성에 실패하였습니다.\r" + error.message());
        return {};
    }
}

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
    const bool keeps = QFile::exists(path) && !mayGiveUp(path + "이 이미 존재합니다. 겹쳐쓰시겠습니까?");
    return keeps ? uniqueName(path) : path;
}

static bool toExcelFolder(const QString& fileName, const QList<office::Sheet>& sheets)
{
    const QString path = write(workbookPath("Excel", fileName), sheets);
    if (path.isEmpty()) return false;
    ui::openFile(path);
    ShowMsg(QDir::toNativeSeparators(workFolder("Excel")) + " 폴더에 저장되었습니다.");
    return true;
}

bool ExportToExcelFolder(const QString& fileName, const QList<ExcelSheet>& sheets)
{
    return toExcelFolder(fileName, contentsOf(sheets));
}

bool ExportSheetToExcelFolder(const QString& fileName, const office::Sheet& sheet)
{
    return toExcelFolder(fileName, {sheet});
}

// Writes to the folder `Report`, then opens the file or says where it lies.
static bool toReportFolder(const QString& fileName, const QList<office::Sheet>& sheets, bool open = true,
                           bool tell = false)
{
    const QString path = write(workbookPath("Report", fileName), sheets);
    if (path.isEmpty()) return false;
    if (open && !tell) {
        OpenWorkbook(path);
        return true;
    }
    if (open) ui::openFile(path);
    ShowMsg(path + "에 저장되었습니다.");
    return true;
}

bool refuseExport()
{
    return refuse("엑셀전환 할 자료가 없습니다.");
}

bool ExportGridToExcelAndTell(const QString& fileName, const QString& sheetName, const grid::Grid& grid)
{
    if (grid.lineCount() == 0) return refuseExport();
    return toReportFolder(fileName, contentsOf({{sheetName, &grid}}), true, true);
}

bool ExportGridToExcel(const QString& fileName, const QString& sheetName, const grid::Grid& grid, bool open)
{
    if (grid.lineCount() == 0) return refuseExport();
    return toReportFolder(fileName, contentsOf({{sheetName, &grid}}), open);
}

bool ExportWorkbookToExcel(const QString& fileName, const QList<ExcelSheet>& sheets, bool open)
{
    return toReportFolder(fileName, contentsOf(sheets), open);
}

bool ExportSheets(const QString& fileName, const QList<ExcelSheet>& sheets, bool toReport)
{
    if (sheets.isEmpty()) return refuseExport();
    return toReport ? ExportWorkbookToExcel(fileName, sheets) : ExportToExcelFolder(fileName, sheets);
}

bool ExportDistinctToExcel(const QString& fileName, const QByteArray& key, const QByteArray& name,
                           const grid::Grid& grid)
{
    const db::Rows& rows = grid.model().rows();
    QList<std::pair<QString, QString>> values; // name, key
    for (const db::Row& row : rows)
        if (const std::pair value(row.text(name), row.text(key)); !values.contains(value)) values += value;
    std::sort(values.begin(), values.end());

    std::vector<std::unique_ptr<grid::Grid>> parts;
    QList<ExcelSheet> sheets;
    for (const auto& [sheet, value] : values) {
        parts.push_back(std::make_unique<grid::Grid>());
        parts.back()->setColumns(grid.model().columns());
        parts.back()->setRows(rows.where(key, value));
        sheets += {QString(sheet).replace('[', '(').replace(']', ')'), parts.back().get()};
    }
    return !sheets.isEmpty() && toReportFolder(fileName, contentsOf(sheets));
}

bool ExportSheetToExcel(const QString& fileName, const office::Sheet& sheet)
{
    return toReportFolder(fileName, {sheet});
}

bool ExportSheetsToExcel(const QString& fileName, QList<office::Sheet> sheets)
{
    QStringList names;
    for (office::Sheet& sheet : sheets)
        names += sheet.name = office::sheetName(sheet.name, names);
    return toReportFolder(fileName, sheets);
}
