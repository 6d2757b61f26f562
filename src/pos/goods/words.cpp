#include "pos/goods/words.h"

#include "common/login.h"
#include "common/lookups.h"
#include "common/rights.h"
#include "platform/db/table.h"
#include "platform/text/korean.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report.h"

#include <QGroupBox>
#include <QLineEdit>
#include <QValidator>

namespace pos::goods {

bool CheckOwnerChosen(const FilterBar& bar)
{
    if (IsStoreLogin()) return true;
    const bool isChosen = !bar.codeOf("owner").isEmpty();
    if (static_cast<FlagFilter*>(bar.find("owner"))->isTicked()) {
        if (!isChosen) ShowMsg("브랜드가 존재하지 않습니다.");
    } else {
        ShowMsg(isChosen ? "알림 : \r" + bar.find("store")->text() + "의 정보를 선택하셨습니다."
                         : "본사선택 체크를 선택하십시오.");
    }
    return isChosen;
}

bool mayEdit(const FilterBar& bar)
{
    return CheckOwnerChosen(bar) && CheckErpMasterControl();
}

GoodsLock goodsLock()
{
    if (!IsStoreLogin()) return GoodsLock::None;
    const int lock =
        LookupFieldValue(
            "select max(note) from ss_etc_option where store_idx = :store and title = 'PIMASTERLOCK'",
            {{"store", GetStoreIdx()}})
            .toInt();
    return lock == 1 ? GoodsLock::Prices : lock == 2 ? GoodsLock::Registration : GoodsLock::None;
}

db::Rows query(const QByteArray& statement, const db::Params& values)
{
    return tenant().query(statement, collectValues(statement, {valuesOf(values)}));
}

db::Rows readToShow(const QByteArray& statement, const db::Params& values)
{
    return readRowsToShow(statement, collectValues(statement, {valuesOf(values)}));
}

bool load(LiveGrid& grid, const QByteArray& statement, const db::Params& values)
{
    return grid.load(statement, collectValues(statement, {valuesOf(values)}));
}

db::Decimal supplyValueOf(db::Decimal price)
{
    return db::Decimal::divide(price * 10, 11, 0);
}

// -- Foreign names

static const QByteArrayList languages{"001", "002", "003"};

static QByteArray conditionOf(const db::Params& key)
{
    QByteArrayList parts;
    for (const db::Param& part : key)
        parts += part.name + " = :" + part.name;
    return parts.join(" and ");
}

static QString encoded(const QString& name, bool hasSmallHex)
{
    QByteArray text = name.toUtf8().toPercentEncoding("!$'()*@ ", "~").replace(' ', '+');
    if (hasSmallHex)
        for (qsizetype at = 0; (at = text.indexOf('%', at)) >= 0; at += 3)
            text.replace(at, 3, text.mid(at, 3).toLower());
    return QString::fromLatin1(text);
}

static QString decoded(const QString& stored)
{
    return QString::fromUtf8(
        QByteArray::fromPercentEncoding(stored.toUtf8().replace("%%", "%25").replace('+', ' ')));
}

QList<Field> ForeignNames::fields(const QString& object, int limit, const QStringList& labels)
{
    QList<Field> fields;
    for (int i = 0; const char* language : {"Eng", "Japan", "China"}) {
        fields += Field(languages[i], object.arg(language).toUtf8(), labels[i], limit).apart();
        ++i;
    }
    fields.first().latin();
    return fields;
}

void ForeignNames::show(Form& form) const
{
    for (const db::Row& row :
         readRowsToShow("select * from :table where " + conditionOf(key), key + db::Params{{"table", table}}))
        if (const QByteArray language = row.text("alt_lang_type").toUtf8(); languages.contains(language))
            form.setValue(language, decoded(row.text("alt_string")));
}

void ForeignNames::save(const Form& form) const
{
    for (const QByteArray& language : languages) {
        if (!form.isNew() && !form.hasChanged(language)) continue;
        tenant().exec("delete from :table where " + conditionOf(key) + " and alt_lang_type = :language",
                      key + db::Params{{"table", table}, {"language", language.constData()}});
        if (const QString name = form.value(language); !name.isEmpty())
            db::insertRow(tenant(), table,
                          key + db::Params{{"alt_lang_type", language.constData()},
                                           {"alt_string", encoded(name, hasSmallHex)},
                                           {"use_yn", "Y"},
                                           {"send_yn", "N"},
                                           {"encode", "Y"}});
    }
}

// -- Pieces of windows

grid::Columns goodsColumns()
{
    using namespace grid;
    constexpr Format cost = grid::Money.places(2).wide(76);
    constexpr Format flag = Centre.wide(70), word = Text.wide(80);
    // clang-format off
    return {{"PROD_NM", "상품명", Text.wide(170)}, {"YN_TXT", "사용여부", flag},
            {"SAL_TOT_AMT", "판매가", Money}, {"SAL_AMT", "공급가", Money}, {"SAL_VAT", "VAT", Money},
            {"PUR_TOT_AMT", "매입가", cost}, {"PUR_AMT", "공급가", cost}, {"PUR_VAT", "VAT", cost},
            {"ADD_AMT", "추가금액", Money}, {"MK_PRICE_SW", "시세상품", flag}, {"POINT_ADD_SW", "포인트적립", flag},
            {"DCCODE_USE1", "할인코드적용", Centre}, {"ORG_CD", "원산지", word}, {"MFR_CD", "생산지", word},
            {"PUR_CD", "거래처", flag}, {"BCD_NO", "바코드", Centre.wide(116)}, {"SPEC", "규격", word},
            {"CALORY", "칼로리", Count}, {"SN", "S/N", word}, {"IN_QTY", "입수", Count},
            {"MIN_QTY", "최소발주수량", Count}, {"SF_INV_QTY", "적정재고", Count}, {"DEP_AMT", "보증금", Money},
            {"COLOR", "색상", word}, {"PI_SIZE", "사이즈", word}, {"WT", "중량", Count},
            {"WT_UNIT_PRICE", "중량단가", Money}, {"PRT_CMD", "인쇄명칭", word}, {"PRT_SEQ", "인쇄순번", Count},
            {"INV_YN", "재고", flag}, {"REG_DT", "등록일", Moment}, {"UPD_DT", "최종수정일", Moment},
            {"D_TIME", "D-TIME", flag}, {"PIMASTER_PRODGB_NAME", "상품구분", word},
            {"PIMASTER_TAX_SW_NAME", "과/면세", word}, {"SVC_GB_TXT", "봉사료구분", word},
            {"SVC_AMT_TXT", "봉사료", word}, {"VAT_RATE_TXT", "부가세율", word}, {"PROD_EN_NM", "영문명칭"}};
    // clang-format on
}

QColor storedColour(const QString& number)
{
    const int value = number.toInt();
    return QColor(value & 255, value >> 8 & 255, value >> 16 & 255);
}

QString colourToStore(const QColor& colour)
{
    return QString::number(colour.red() | colour.green() << 8 | colour.blue() << 16);
}

void limitToBytes(const Form& form, const QList<Field>& fields)
{
    struct Bytes : QValidator {
        Bytes(int limit, QLineEdit* edit) : QValidator(edit), edit(*edit), limit(limit) {}
        // Takes as much as fits of what is typed or pasted. What is stored already is never cut.
        State validate(QString& text, int& caret) const override
        {
            while (edit.isModified() && korean::length(text) > most && caret > 0)
                text.remove(--caret, 1);
            most = std::max(limit, int(korean::length(text)));
            return Acceptable;
        }
        const QLineEdit& edit;
        const int limit;
        mutable int most = limit;
    };
    for (const Field& field : fields)
        if (field.type.kind == Field::Words && field.type.limit > 0 && field.part.isEmpty()) {
            auto* edit = form.control<QLineEdit>(field.column);
            edit->setValidator(new Bytes(field.type.limit, edit));
        }
}

LiveGrid* makeGrid(const QString& name, const grid::Columns& columns, const QList<QByteArray>& key)
{
    auto* grid = new LiveGrid;
    grid->setObjectName(name);
    grid->setColumns(columns);
    grid->setKey(key);
    return grid;
}

QWidget* framed(const QString& title, const QList<QWidget*>& parts)
{
    auto* frame = new QGroupBox(title);
    auto* rows = new QVBoxLayout(frame);
    rows->setContentsMargins(2, 2, 2, 2);
    rows->setSpacing(3);
    for (QWidget* part : parts)
        rows->addWidget(part, qobject_cast<grid::Grid*>(part) ? 1 : 0);
    return frame;
}

QWidget* inRow(const QList<QWidget*>& parts)
{
    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    for (QWidget* part : parts)
        part ? layout->addWidget(part) : layout->addStretch(1);
    return row;
}

QVBoxLayout* beginDialog(QDialog& dialog, const char* name, const QString& title, QSize size)
{
    dialog.setObjectName(name);
    dialog.setWindowTitle(title);
    if (size.isValid()) ui::sizeWindow(dialog, size);
    return new QVBoxLayout(&dialog);
}

} // namespace pos::goods
