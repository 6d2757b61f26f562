#include "platform/office/xls.h"

#include "platform/office/package.h"

#include <freexl.h>

#ifdef Q_OS_UNIX
#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#endif

namespace office {

namespace {

constexpr qint64 maxFile = 100'000'000;
constexpr qsizetype maxCells = 20'000'000; // a full sheet of this kind has 16.8 million

[[noreturn]] void failLocked()
{
    throw Error("암호가 걸린 엑셀 파일입니다. 암호를 풀고 저장한 다음 다시 여십시오.");
}

QString cellText(const FreeXL_CellValue& cell)
{
    switch (cell.type) {
    case FREEXL_CELL_INT:
        return QString::number(cell.value.int_value);
    case FREEXL_CELL_DOUBLE:
        return numberText(cell.value.double_value);
    case FREEXL_CELL_DATETIME:
        return QString::fromUtf8(cell.value.text_value).remove(" 00:00:00");
    case FREEXL_CELL_TEXT:
    case FREEXL_CELL_SST_TEXT:
    case FREEXL_CELL_DATE:
    case FREEXL_CELL_TIME:
        return QString::fromUtf8(cell.value.text_value);
    default:
        return {};
    }
}

QList<Table> readWithFreeXl(const QString& path)
{
    const void* book = nullptr;
    const auto close = qScopeGuard([&] { freexl_close(book); });
    if (freexl_open(QFile::encodeName(path), &book) != FREEXL_OK) failDamaged();
    unsigned lock = 0, sheets = 0;
    freexl_get_info(book, FREEXL_BIFF_PASSWORD, &lock);
    if (lock == FREEXL_BIFF_OBFUSCATED) failLocked();
    freexl_get_info(book, FREEXL_BIFF_SHEET_COUNT, &sheets);
    if (sheets == 0) failDamaged();

    QList<Table> tables;
    qsizetype cells = 0;
    for (unsigned short sheet = 0; sheet < sheets; ++sheet) {
        const char* name = nullptr;
        unsigned height = 0;
        unsigned short width = 0;
        if (freexl_get_worksheet_name(book, sheet, &name) != FREEXL_OK ||
            freexl_select_active_worksheet(book, sheet) != FREEXL_OK ||
            freexl_worksheet_dimensions(book, &height, &width) != FREEXL_OK)
            failDamaged();
        cells += qsizetype(height) * width;
        if (cells > maxCells) failTooBig();
        Table table{QString::fromUtf8(name), {}};
        for (unsigned row = 0; row < height; ++row) {
            QStringList texts;
            for (unsigned short column = 0; column < width; ++column) {
                FreeXL_CellValue value;
                if (freexl_get_cell_value(book, row, column, &value) != FREEXL_OK) failDamaged();
                const QString text = cellText(value);
                if (text.isEmpty()) continue;
                texts.resize(column);
                texts.append(text);
            }
            if (texts.isEmpty()) continue;
            table.rows.resize(row);
            table.rows.append(texts);
        }
        tables.append(table);
    }
    return tables;
}

#ifdef Q_OS_UNIX

void limitChild()
{
    std::signal(SIGSEGV, SIG_DFL);
    std::signal(SIGABRT, SIG_DFL);
    std::signal(SIGALRM, SIG_DFL);
    alarm(30);
    const rlimit noCore{0, 0};
    setrlimit(RLIMIT_CORE, &noCore);
    // A gigabyte more than the program has.
    QFile file("/proc/self/statm");
    if (!file.open(QFile::ReadOnly)) return;
    const rlim_t now = file.readAll().split(' ').first().toULongLong() * sysconf(_SC_PAGESIZE);
    const rlimit memory{now + (1 << 30), now + (1 << 30)};
    setrlimit(RLIMIT_AS, &memory);
}

// FreeXL trusts what it reads, and a damaged file can crash it. So it works in a process of its own, which
// sends back what it found.
QList<Table> readApart(const QString& path)
{
    int ends[2];
    if (pipe(ends) != 0) throw Error("파일을 열 수 없습니다.");
    const pid_t child = fork();
    if (child == 0) {
        limitChild();
        QByteArray answer;
        QDataStream stream(&answer, QIODevice::WriteOnly);
        try {
            const QList<Table> tables = readWithFreeXl(path);
            stream << QString() << tables.size();
            for (const Table& table : tables)
                stream << table.name << table.rows;
        } catch (const Error& error) {
            stream << error.message();
        } catch (const std::bad_alloc&) {
            _exit(1);
        }
        for (qsizetype sent = 0; sent < answer.size();) {
            const ssize_t count = ::write(ends[1], answer.data() + sent, answer.size() - sent);
            if (count <= 0) _exit(1);
            sent += count;
        }
        _exit(0);
    }
    ::close(ends[1]);
    QFile pipe;
    pipe.open(ends[0], QFile::ReadOnly, QFile::AutoCloseHandle);
    const QByteArray answer = child > 0 ? pipe.readAll() : QByteArray();
    int status = 1;
    if (child > 0) waitpid(child, &status, 0);
    if (status != 0) failDamaged();

    QDataStream stream(answer);
    QString problem;
    qsizetype count = 0;
    stream >> problem >> count;
    if (!problem.isEmpty()) throw Error(problem);
    QList<Table> tables(count);
    for (Table& table : tables)
        stream >> table.name >> table.rows;
    return tables;
}

#endif

} // namespace

QList<Table> readXls(const QString& path)
{
    QFile file(path);
    if (file.size() > maxFile) failTooBig();
    // Newer workbooks with a password are wrapped like the older kind.
    static const QString wrapped = "EncryptedPackage";
    file.open(QFile::ReadOnly);
    if (file.readAll().contains(
            QByteArray::fromRawData(reinterpret_cast<const char*>(wrapped.utf16()), wrapped.size() * 2)))
        failLocked();
#ifdef Q_OS_UNIX
    return readApart(path);
#else
    return readWithFreeXl(path);
#endif
}

} // namespace office
