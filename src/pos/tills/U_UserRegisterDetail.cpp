// One user of the tills. The password is stored as typed, because the tills compare it themselves.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/lookups.h"

#include "platform/ui/typing.h"
#include "platform/ui/watch.h"
#include <QFocusEvent>
#include <QLineEdit>
#include <QRegularExpressionValidator>

namespace pos::tills {

namespace {

struct LoginLetters : QRegularExpressionValidator {
    explicit LoginLetters(QObject* parent)
        : QRegularExpressionValidator(QRegularExpression("[a-z0-9]*"), parent)
    {
    }
    State validate(QString& text, int& position) const override
    {
        text = text.toLower();
        return QRegularExpressionValidator::validate(text, position);
    }
};

Check isFree()
{
    return unique("id", "사용할 수 없는 아이디 입니다.", R"(
        select from (select store_idx, id from ei_employee union all select store_idx, id from cm_idblacklist) taken
        where store_idx = :owner and upper(id) = upper(:id))");
}

void checkId(Form& form)
{
    form.setValue("checked_id", {});
    if (form.check({required("id", "아이디를 확인해주십시오."), isFree()}))
        form.setValue("checked_id", form.value("id"));
}

QString wageOfGrade(const Form& form)
{
    const char* wage =
        "select coalesce(grd_amt, 0) from ei_hour where store_idx = :owner and grd_cd = :eia_grd";
    return LookupFieldValue(wage, form.parameters(wage));
}

void takeWage(Form& form)
{
    if (const QString amount = wageOfGrade(form); !amount.isEmpty()) form.setValue("eia_amt", amount);
}

// The first grade stands there from the beginning, but its wage comes only when it is chosen.
bool isPaid(const Form& form)
{
    return !form.number("eia_amt").isZero() || !form.number("emp_payamt").isZero() ||
           wageOfGrade(form).toDouble() == 0;
}

// The reminder after a raise leaves out those who have left.
bool returnsBelowGrade(const Form& form)
{
    return !form.isNew() && form.value("use_yn").toUpper() == "Y" && form.number("emp_payamt").isZero() &&
           !form.number("eia_amt").isZero() &&
           form.number("eia_amt").toDouble() < wageOfGrade(form).toDouble();
}

// The tills go by "재직여부" alone.
bool leavesWithLogin(const Form& form)
{
    return !form.value("to_ymd").isEmpty() && form.value("use_yn").toUpper() == "Y";
}

QList<Field> userFields()
{
    Choices grades;
    for (int grade = 1; grade <= 6; ++grade)
        grades += {QString("0%1").arg(grade), QString("%1등급").arg(grade)};
    const auto wages = [](const Form& form) {
        return form.choicesOf("select grd_cd, grd_nm from ei_hour where store_idx = :owner order by grd_cd");
    };
    return {
        givenCode("emp_no", "사원번호").group("사원정보"),
        Field("emp_cardno", "사원코드번호", 36),
        Field("emp_nm", "이         름", 50),
        Field("jumin_no", "주민등록번호").inParts({6, 7}, Field::InColumns).leftWhenFull(),
        Field("emg_telno", "전화번호", Field::Phone).inParts({3, 4, 4}, Field::InColumns).leftWhenFull(),
        Field("cp_no", "휴대번호", Field::Phone).inParts({3, 4, 4}, Field::InColumns).leftWhenFull(),
        Field("st_ymd", "입사일자", Field::Date)
            .optional()
            .initially(QDate::currentDate().toString(Qt::ISODate)),
        Field("to_ymd", "퇴사일자", Field::Date)
            .optional()
            .button("BtnNoLeaving", "제거", [](Form& form) { form.setValue("to_ymd", {}); }),
        Field("use_yn", "재직여부", Choices{{"Y", "Y"}, {"N", "N"}}),
        postCode("주         소"),
        Field("addr", "", 80),
        Field("dept_nm", "부         서", 40).groupBeside("근무정보"),
        Field("duty_nm", "직         책", 20),
        Field("emp_type", "사원분류",
              Choices{{"01", "정직원"}, {"02", "계약직"}, {"03", "일용직"}, {"04", "시간알바"}}),
        Field("emp_upno", "상위코드", 4),
        Field("au_grade", "권한등급", grades).initially("06"),
        Field("eia_grd", "시급등급").offering(wages).initially("01").onChoice(takeWage),
        Field("eia_amt", "시  급  액", Field::Number).initially("0"),
        Field("emp_payamt", "급  여  액", Field::Number).initially("0"),
        Field("id", "I D", 8).latin().fixed().button("BtnCheckId", "중복확인", checkId).group("POS 로그인"),
        Field("checked_id", "").unseen().apart(),
        Field("pwd", "PASS", 12)};
}

QList<Check> userChecks()
{
    return {whenNew(required("id", "아이디를 확인해주십시오.")),
            whenNew({"id", [](const Form& form) { return form.value("id").size() > 3; },
                     "ID를 4자리 이상으로 등록해주십시오."}),
            whenNew({"id", [](const Form& form) { return form.value("checked_id") == form.value("id"); },
                     "아이디 중복 체크를 해주십시오."}),
            whenNew(isFree()),
            required("pwd", "패스워드를 확인해주십시오."),
            required("emp_nm", "이름을 확인해주십시오."),
            asking({"eia_amt", isPaid, "시급액과 급여액이 모두 0원입니다.\r저장하시겠습니까?", Check::Nothing,
                    true, QByteArrayList{"eia_grd", "eia_amt", "emp_payamt"}}),
            asking({"eia_amt", std::not_fn(returnsBelowGrade),
                    "시급액이 시급등급의 현재 금액보다 적습니다.\r저장하시겠습니까?", Check::Nothing, true,
                    QByteArrayList{"use_yn"}}),
            asking({"use_yn", std::not_fn(leavesWithLogin),
                    "재직여부가 Y이면 퇴사일자 후에도 POS에 로그인할 수 있습니다.\r저장하시겠습니까?",
                    Check::Nothing, true, QByteArrayList{"to_ymd", "use_yn"}})};
}

void guideTyping(FormDialog& dialog)
{
    Form& form = dialog.form();
    auto* password = form.control<QLineEdit>("pwd");
    password->setEchoMode(QLineEdit::Password);
    password->setMaxLength(32767); // a longer one than fits is refused, not cut
    ui::typeOver(password);
    for (const char* column : {"id", "pwd"})
        form.control<QLineEdit>(column)->setValidator(new LoginLetters(&form));
    for (const Field& field : userFields())
        for (QWidget* control : form.controls(field.column))
            if (auto* edit = qobject_cast<QLineEdit*>(control); edit && edit != password)
                ui::watch(edit,
                          [edit](QEvent& event) { // Tab selects the text, and the next key would replace it
                              if (event.type() == QEvent::FocusIn &&
                                  static_cast<QFocusEvent&>(event).reason() == Qt::TabFocusReason)
                                  QMetaObject::invokeMethod(
                                      edit, [edit] { edit->end(false); }, Qt::QueuedConnection);
                              return false;
                          });
    ui::watch(form.control("id"), [&form](QEvent& event) {
        const bool isEntered = event.type() == QEvent::FocusIn &&
                               static_cast<QFocusEvent&>(event).reason() != Qt::ActiveWindowFocusReason;
        if (isEntered) form.setValue("checked_id", {});
        return false;
    });
}

db::Value nextRunningNumber(const QDateTime&)
{
    lockOwner("ei_employee"); // it runs over all stores
    return tenant().value("select coalesce(max(seq_no), 0) + 1 from ei_employee");
}

} // namespace

QString ShowUserRegisterDetail(const QString& store, const QString& user)
{
    Stored users = tillRows("ei_employee", "emp_no");
    users.stamps +=
        {Stamp{"seq_no", nextRunningNumber}.whenNew(), stamp::time("upd_dt", "yyyy-MM-dd").whenChanged()};
    return editTillRow(
        {.name = "TfmUserRegisterDetail",
         .title = "사원등록",
         .stored = users,
         .fields = userFields(),
         .checks = userChecks(),
         .texts = {.failed = "등록작업에 실패하였습니다.", .changeFailed = "수정작업에 실패하였습니다."},
         .staysOpen = true,
         .onOpen = guideTyping},
        user, {{"owner", store}});
}

} // namespace pos::tills
