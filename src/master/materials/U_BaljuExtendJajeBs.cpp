// Materials that are delivered on some weekdays only, each of them with two windows in which stores order.
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/db/table.h"
#include "screen/forms/form.h"
#include "subjects/goods_pickers.h"
#include "subjects/order_windows.h"

using namespace master::materials;

static const QString weekdays = "일월화수목금토";
static const QString overtaken = "수정 작업에 실패하였습니다.\r이미 변경되었거나 삭제된 자료입니다.";

// The columns of one delivery day; its fields have the number of the day behind them, from 0 for Sunday.
static const QByteArrayList windowColumns{"store_po_week_day",  "from_time_start", "from_time_end",
                                          "store_po_week_day2", "to_time_start",   "to_time_end"};

static QByteArray of(const QByteArray& column, qsizetype day)
{
    return column + '_' + QByteArray::number(day);
}

static QList<int> tickedDays(const Form& form)
{
    QList<int> days;
    for (int day = 0; day < 7; ++day)
        if (form.value(of("delivers", day)) == "Y") days += day;
    return days;
}

static void pickMaterial(Form& form)
{
    QString code = form.value("jaje_code"), name = form.value("jaje_name");
    if (!ShowGoodsMasterPicker(&form, code, name)) return;
    form.setValue("jaje_code", code);
    form.setValue("jaje_name", name);
}

// At first from 19:00 two days before a delivery until 14:00 on the day before it.
static QList<Field> fields(bool isNew)
{
    Choices days;
    for (const QChar day : weekdays)
        days += {day, day + QString("요일")};
    QList<Field> fields{Field("jaje_name", "자재")
                            .filledBy("BtnJajeSearch", "찾기", pickMaterial)
                            .closedWhen([isNew](const Form&) { return !isNew; }),
                        Field("jaje_code", QString()).unseen()};
    for (int day = 0; day < 7; ++day) {
        const auto weekday = [&](int column, int before) {
            return Field(of(windowColumns[column], day), QString(), days)
                .initially(weekdays[(day + 7 - before) % 7]);
        };
        const auto time = [&](int column, const QString& initial) {
            return Field(of(windowColumns[column], day), QString(), Field::Time)
                .storedAs("HH:mm:ss")
                .initially(initial)
                .beside();
        };
        fields += {day == 0 ? weekday(0, 2).group("주문 일자  →  배송일 사용여부 체크") : weekday(0, 2),
                   time(1, "19:00:00").unit("~"),
                   time(2, "23:59:59").unit(","),
                   weekday(3, 1).beside(),
                   time(4, "00:00:00").unit("~"),
                   time(5, "14:00:00").unit("→"),
                   Field(of("delivers", day), QString(), Field::Tick).unit(days[day].text).beside()};
    }
    return fields;
}

static bool beginOnDifferentDays(const Form& form)
{
    QStringList firstDays;
    for (const int day : tickedDays(form))
        firstDays += form.value(of(windowColumns.first(), day));
    return firstDays.removeDuplicates() == 0;
}

static constexpr auto storedDays =
    "select * from edm_balju_jaje where franchise_idx = :franchise and jaje_code = :jaje_code";
static constexpr auto deleteDays =
    "delete from edm_balju_jaje where franchise_idx = :franchise and jaje_code = :jaje_code";
static constexpr auto deleteDay = R"(
    delete from edm_balju_jaje where franchise_idx = :franchise_idx and jaje_code = :jaje_code
                                 and store_delivery_week_day = :store_delivery_week_day)";

static constexpr auto brokenDays = R"(
    select from edm_balju_jaje where franchise_idx = :franchise and jaje_code = :jaje_code
    having count(*) = 0 or count(*) > count(distinct store_po_week_day))";

// Days and hours that weren't touched here stay as they are by now.
static void writeDays(const Form& form, const char* operation)
{
    const QList<int> ticked = tickedDays(form);
    for (int day = 0; day < 7; ++day) {
        const bool isTurned = form.hasChanged(of("delivers", day)), isTicked = ticked.contains(day);
        const db::Params key{{"franchise_idx", GetFranchiseIdx()},
                             {"jaje_code", form.value("jaje_code")},
                             {"store_delivery_week_day", QString(weekdays[day])}};
        if (isTurned) tenant().exec(deleteDay, key);
        db::Params row;
        for (const QByteArray& column : isTicked ? windowColumns : QByteArrayList()) {
            if (!isTurned && !form.hasChanged(of(column, day))) continue;
            const QString value = form.value(of(column, day));
            if (column.contains("week_day") && (value.size() != 1 || !weekdays.contains(value)))
                throw db::Error("no weekday: " + value);
            row += {column, value};
        }
        if (row.isEmpty()) continue;
        row += {{"iud_type", operation}, {"reg_date", GetServerDate()}, {"reg_user", GetLoginUserIdx()}};
        if (isTurned)
            db::insertRow(tenant(), "edm_balju_jaje", key + row);
        else if (db::updateRows(tenant(), "edm_balju_jaje", key, row) == 0)
            throw Refusal(overtaken);
    }
    if (!tenant().query(brokenDays, form.parameters(brokenDays)).isEmpty()) throw Refusal(overtaken);
}

static void showDays(Form& form, const db::Row& material)
{
    form.setValue("jaje_code", material.text("jaje_code"));
    form.setValue("jaje_name", material.text("jaje_name"));
    for (const db::Row& row : readRows(storedDays, form.parameters(storedDays))) {
        const QString code = row.text("store_delivery_week_day");
        const qsizetype day = code.size() == 1 ? weekdays.indexOf(code) : -1;
        if (day < 0) continue;
        form.setValue(of("delivers", day), "Y");
        for (const QByteArray& column : windowColumns)
            form.setValue(of(column, day), row.text(column));
    }
}

// Those of the material rest while its field is closed.
static QList<Check> deliveryDayChecks()
{
    QList<Check> checks{required("jaje_name", "자재를 선택해주십시오."),
                        {{},
                         [](const Form& form) { return !tickedDays(form).isEmpty(); },
                         "배송일 사용여부 체크가 존재하지 않습니다."},
                        {{}, beginOnDifferentDays, "주문 일자가 중복되었습니다."},
                        noRowIn("jaje_name", "이미 등록된 자재입니다.", storedDays)};
    for (int day = 0; day < 7; ++day) {
        QByteArrayList times;
        for (const QByteArray& column : windowColumns)
            times += of(column, day);
        checks += storedWithTick(of("delivers", day), weekdays[day] + QString("요일"), times);
    }
    return checks;
}

static QString ShowBaljuExtendJajeBsRegDialog(ReportScreen& screen, const std::optional<db::Row>& material)
{
    FormDialog dialog("TfmBaljuExtendJajeBsReg", "자재 별 배송일자 등록", fields(!material),
                      deliveryDayChecks(), &screen);
    dialog.setButtons({"저장"});
    dialog.texts.failed = "수정 작업에 실패하였습니다.";
    dialog.save = [&](Form& form) {
        writeDays(form, material ? "UPDATE" : "INSERT");
        return true;
    };
    try {
        if (material) showDays(dialog.form(), *material);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return {};
    }
    return dialog.exec() == QDialog::Accepted ? dialog.form().value("jaje_code") : QString();
}

void ShowBaljuExtendJajeBsForm()
{
    Columns columns{{"JAJE_NAME", "자재명"}};
    for (int n = 1; n <= 7; ++n)
        columns += Column("DAY" + QByteArray::number(n), QString("요일 %1").arg(n), Text.wide(350));
    showReport({
        .name = "TfmBaljuExtendJajeBs",
        .title = "자재 별 배송일자 관리",
        .filters = {},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = columns,
                   .statement = R"(
            select jaje_code, jaje_name, days[1] as day1, days[2] as day2, days[3] as day3, days[4] as day4,
                   days[5] as day5, days[6] as day6, days[7] as day7
            from (select franchise_idx, jaje_code,
                         array_agg(format('%s요일 %s~%s, %s요일 %s~%s - %s요일 배송',
                                          store_po_week_day, left(from_time_start, 5), left(from_time_end, 5),
                                          store_po_week_day2, left(to_time_start, 5), left(to_time_end, 5),
                                          store_delivery_week_day)
                                   order by strpos('월화수목금토일', store_delivery_week_day)) as days
                  from edm_balju_jaje where franchise_idx = :franchise group by 1, 2) d
            join ecm_jaje_master using (franchise_idx, jaje_code)
            order by jaje_name)",
                   .key = {"JAJE_CODE"},
                   .frozen = 1,
                   .excel = "자재별배송일자관리_(%today%)",
                   .sheet = "%today%",
                   .excelToReport = true,
                   .edit = ShowBaljuExtendJajeBsRegDialog,
                   .remove = Removal{.statement = deleteDays, .failed = "삭제 작업이 실패하였습니다."}}},
        .tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete | Tool::Excel,
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}
