// Goods from a workbook. Each row is saved by itself, with the classes that it names; existing goods stay as
// they are.
#include "platform/db/table.h"
#include "platform/office/reader.h"
#include "platform/text/korean.h"
#include "pos/goods/dialogs.h"

#include <QCoreApplication>
#include <QFileDialog>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QScopeGuard>

namespace pos::goods {
namespace {

using db::Decimal;

struct Cell {
    const char* column = nullptr; // null: not read, or not as it stands
    enum Kind { Text, Key, Number, Whole, Code } kind = Text;
    const char* standard = "";
    int limit = 0;          // of a text, in the bytes of the tills
    bool hasCommas = false; // between the thousands
};
constexpr Cell text(const char* column, int limit, const char* standard = "")
{
    return {column, Cell::Text, standard, limit};
}
constexpr Cell key(const char* column)
{
    return {column, Cell::Key, "", 6};
}
// A spreadsheet makes 1 of a typed 000001.
QString keyOf(const QString& cell)
{
    const bool isNumber =
        !cell.isEmpty() && std::ranges::all_of(cell, [](QChar c) { return c >= '0' && c <= '9'; });
    return isNumber ? cell.rightJustified(6, '0') : cell;
}
constexpr Cell flag(const char* column, const char* standard)
{
    return text(column, 1, standard);
}
constexpr Cell code(const char* column, const char* standard)
{
    return {column, Cell::Code, standard, 2};
}
constexpr Cell price(const char* column, Cell::Kind kind = Cell::Number)
{
    return {.column = column, .kind = kind, .hasCommas = true};
}

// The columns A to BI.
// clang-format off
constexpr Cell cells[] = {
    {}, {}, {}, {}, {}, {}, key("prod_cd"), text("prod_nm", 40), text("prod_en_nm", 40), code("prod_gb", "0"),
    flag("mk_price_sw", "N"), {}, {}, price("pur_tot_amt"), {}, {}, price("sal_tot_amt", Cell::Whole),
    price("add_amt"), flag("tax_sw", "2"), {"vat_rate", Cell::Number, "0.1"}, flag("svc_gb", "0"),
    {"svc_amt", Cell::Number}, flag("point_add_sw", "Y"), text("org_cd", 80), text("mfr_cd", 80), key("pur_cd"),
    text("bcd_no", 20), text("spec", 40), code("bg_color_cd", "0"), {"amt_color_cd", Cell::Text, "0"},
    {"menu_color_cd", Cell::Text, "0"}, {"calory", Cell::Number}, text("sn", 20), {"in_qty", Cell::Number},
    {"min_qty", Cell::Number}, {"sf_inv_qty", Cell::Number}, {"dep_amt", Cell::Number}, text("color", 40),
    text("pi_size", 40), text("mgr_cd", 40), {"wt", Cell::Number}, {"wt_unit_price", Cell::Number},
    text("prt_cmd", 40), {"prt_seq", Cell::Whole}, flag("use_yn", "Y"), key("rel_cd"), flag("inv_yn", "N"),
    text("d_time", 8, "00:00:00"), code("unit_spec", "1"), code("unit_wt", "1"), code("unit_sf_inv_qty", "1"),
    code("unit_in_qty", "1"), code("unit_min_qty", "1"), {}, {"base_time", Cell::Whole}, {"past_time", Cell::Whole},
    {"past_money", Cell::Number}, flag("guestgubun_yn", "N"), flag("aowner", "Y"), flag("multiprint_use", "N"),
    {"multiprint_com"}};
// clang-format on
constexpr int width = std::size(cells), firstRow = 3, codeCell = 6, nameCell = 7, taxCell = 18,
              barcodeCell = 26;
static_assert(width == 61);

QString faultOf(const QStringList& line, const QString& reason)
{
    return "상품등록에러-> " + line.value(nameCell) + " (" + reason + ")";
}

void checkLength(const QStringList& line, const QString& column, const QString& text, int limit)
{
    if (korean::length(text) > limit) throw Refusal(faultOf(line, column.toUpper() + " 길이 초과: " + text));
}

db::Params goodsOf(const QStringList& line)
{
    db::Params goods;
    QHash<QByteArray, Decimal> numbers;
    for (int i = 0; i < width; ++i) {
        const Cell& cell = cells[i];
        if (!cell.column) continue;
        QString text = line.value(i).isEmpty() ? QString(cell.standard) : line[i];
        if (cell.kind == Cell::Key) {
            text = keyOf(text);
        } else if (cell.kind != Cell::Text) {
            const auto number = text.isEmpty() ? Decimal() : Decimal::parse(text);
            if (!number || (text.contains(',') && !cell.hasCommas) ||
                (cell.kind != Cell::Number && number->rounded(0) != *number))
                throw Refusal(faultOf(line, QString(cell.column).toUpper() + " 숫자 오류: " + text));
            numbers[cell.column] = *number;
            text = (cell.kind == Cell::Number ? *number : number->rounded(0)).toString();
            if (cell.kind == Cell::Code) text = text.rightJustified(2, '0');
        }
        if (cell.limit > 0) checkLength(line, cell.column, text, cell.limit);
        goods += {cell.column, text};
    }
    for (const QByteArray& prefix : QByteArrayList{"pur", "sal"}) {
        const Decimal price = numbers[prefix + "_tot_amt"];
        const Decimal supply = prefix == "sal" && line.value(taxCell) == "3" ? price : supplyValueOf(price);
        goods += db::Params{{prefix + "_amt", supply}, {prefix + "_vat", price - supply}};
    }
    return goods;
}

// The classes are named in the columns A, C and E; missing ones are made.
ClassPath classesOf(const QString& owner, const QStringList& line)
{
    ClassPath path;
    for (const Level level : levels) {
        const QString name = line.value(2 * level);
        if (name.trimmed().isEmpty()) break;
        checkLength(line, QString("prod_l%1_nm").arg(level + 1), name, 40);
        const db::Params values = classValues(owner, path, level) + db::Params{{"name", name}};
        const db::Rows found = query(R"(
            select :code_column from :classes
            where store_idx = :owner and :parent_column = :parent and upper(:name_column) = upper(:name) and upper(virtual) = 'N'
            order by seq)",
                                     values);
        path[level] = found.isEmpty() ? insertClass(owner, path, level, name) : found.text(0, 0);
    }
    return path;
}

// Throws why not; the classes stay even then.
void importGoods(const QString& owner, const QStringList& line)
{
    db::Transaction ofClasses(tenant());
    lockOwner(owner);
    const ClassPath path = classesOf(owner, line);
    ofClasses.commit();

    db::Transaction transaction(tenant());
    lockOwner(owner);
    const QString code = keyOf(line.value(codeCell));
    const db::Row known = query(R"(
        select count(*) + 1 as place, count(*) filter (where :barcode in (bcd_no, ltrim(bcd_no, '0'))) as twins,
               count(*) filter (where prod_cd = :code) as bearers, is_named_nearby(:owner, 'prod_cd', :code) as is_taken
        from pi_master where store_idx = :owner)",
                                {{"owner", owner}, {"barcode", line.value(barcodeCell)}, {"code", code}})
                              .first();
    if (known.integer("twins") > 0)
        throw Refusal("바코드중복 상품대분류코드->" + path[Large] + "\n바코드중복 상품명->" +
                      line.value(nameCell));
    if (path[Large].isEmpty()) throw Refusal(faultOf(line, "대분류 없음"));
    if (line.value(nameCell).trimmed().isEmpty()) throw Refusal(faultOf(line, "상품명 없음"));
    db::Params goods = goodsOf(line);
    // A dish of head office under a store's code, or the other way round, would one day replace that one.
    const bool isOfStores = code.size() == 6 && code.startsWith('9');
    if (known.integer("bearers") == 0 && (isOfStores != owner.startsWith('I') || known.flag("is_taken")))
        goods.removeIf([](const db::Param& value) { return value.name == "prod_cd"; });
    db::insertRow(tenant(), "pi_master",
                  goods + db::Params{{"store_idx", owner},
                                     {"prod_l1_cd", path[Large]},
                                     {"prod_l2_cd", path[Middle]},
                                     {"prod_l3_cd", path[Small]},
                                     {"seq", known.integer("place")}});
    transaction.commit();
}

// Goods that come in again are refused by their code or barcode. Without either they would stand there twice.
bool mayRepeat(const QString& owner, const QList<QStringList>& lines)
{
    QStringList classes, names, codes, barcodes;
    for (const QStringList& line : lines) {
        classes += line.value(0);
        names += line.value(nameCell);
        codes += keyOf(line.value(codeCell));
        barcodes += line.value(barcodeCell);
    }
    const int count = query(R"(
        select count(*)
        from unnest(:classes::text[], :names::text[], :codes::text[], :barcodes::text[]) l (class, name, code, barcode)
        where exists (select from pi_master g join pi_1 using (store_idx, prod_l1_cd)
                      where store_idx = :owner and g.virtual = 'N' and (upper(prod_nm), upper(prod_l1_nm)) = (upper(name), upper(class)))
          and not exists (select from pi_master where store_idx = :owner
                                                  and (prod_cd = code or barcode in (bcd_no, ltrim(bcd_no, '0')))))",
                            {{"owner", owner},
                             {"classes", classes},
                             {"names", names},
                             {"codes", codes},
                             {"barcodes", barcodes}})
                          .text(0, 0)
                          .toInt();
    return count == 0 ||
           insists(QString("이름이 같은 상품이 이미 %1건 있습니다.\r중복하여 등록하시겠습니까?").arg(count));
}

class TfmGoodsDataInOut : public QDialog {
  public:
    TfmGoodsDataInOut(QWidget* parent, const QString& owner) : QDialog(parent), owner_(owner)
    {
        QVBoxLayout* rows = beginDialog(*this, "TfmGoodsDataInOut", "엑셀IN", {1008, 690});
        buttons_ = inRow({ui::makeButton("BtnOpen", "열기", [this] { choose(); }),
                          ui::makeButton("BtnSave", "저장", [this] { save(); }), nullptr,
                          ui::makeButton("BtnClose", "닫기", [this] { reject(); })});
        rows->addWidget(buttons_);
        rows->addWidget(grid_, 3);
        rows->addWidget(progress_);
        rows->addWidget(inRow({inserted_, errors_}), 1);
        grid_->setSortable(false);
        progress_->setObjectName("AdvProgressBar1");
        inserted_->setObjectName("Memo1");
        errors_->setObjectName("Memo2");
        inserted_->setReadOnly(true);
        errors_->setReadOnly(true);
    }
    void reject() override
    {
        if (buttons_->isEnabled()) QDialog::reject(); // not in the middle of an import
    }

  private:
    void choose()
    {
        QFileDialog dialog(this, "열기", {}, "EXCEL Files(*.xls *.xlsx)");
        dialog.setFileMode(QFileDialog::ExistingFile);
        if (dialog.exec() != QDialog::Accepted) return;
        sheet_ = {};
        try {
            sheet_ = office::readWorkbook(dialog.selectedFiles().first()).value(0);
        } catch (const office::Error& error) {
            ShowMsg(error.message());
        }
        QStringList names;
        grid::Columns columns;
        for (int i = 0; i < usedWidth(); ++i) {
            names += QString("c%1").arg(i);
            columns += {names.last().toUtf8().constData(), sheet_.cell(1, i) + "|" + sheet_.cell(2, i),
                        grid::Text.wide(100)};
        }
        QList<QStringList> lines = sheet_.rows.mid(firstRow);
        for (QStringList& line : lines)
            line.resize(names.size());
        grid_->clear();
        grid_->setColumns(columns);
        if (!names.isEmpty()) grid_->setRows(db::Rows::of(names, lines));
        inserted_->clear();
        errors_->clear();
        progress_->reset();
    }

    qsizetype usedWidth() const
    {
        qsizetype used = 0;
        for (const QStringList& row : sheet_.rows)
            used = std::max(used, row.size());
        return used;
    }

    void save()
    {
        if (sheet_.rows.isEmpty() || !IsServerConnected()) return;
        if (sheet_.cell(1, 0).trimmed().isEmpty() || usedWidth() != pos::goods::width)
            return ShowMsg("엑셀IN 형식이 아닙니다.");
        if (!mayRepeat(owner_, sheet_.rows.mid(firstRow))) return;
        inserted_->setPlainText("-----상품명 리스트-----");
        errors_->setPlainText("-----에러 리스트-----");
        progress_->setRange(0, int(sheet_.rows.size()));
        buttons_->setEnabled(false);
        const auto done = qScopeGuard([this] { buttons_->setEnabled(true); });
        int count = 0;
        for (int row = firstRow; row < sheet_.rows.size(); ++row) {
            const QStringList& line = sheet_.rows[row];
            progress_->setValue(row + 1);
            QCoreApplication::processEvents();
            if (line.join("").trimmed().isEmpty()) continue;
            try {
                importGoods(owner_, line);
                inserted_->appendPlainText("상품명->" + line.value(nameCell));
                ++count;
            } catch (const Refusal& refusal) {
                errors_->appendPlainText(refusal.message());
            } catch (const db::ConnectionLost& error) {
                errors_->appendPlainText("Error Open Fail");
                return ShowFailure("작업에 실패하였습니다.", error);
            } catch (const db::Error& error) {
                errors_->appendPlainText(faultOf(
                    line, error.isDuplicate() ? "상품코드 중복" : error.message().section('\n', 0, 0)));
            }
        }
        ShowMsg(count > 0 ? "상품 전송이 완료되었습니다." : "전송된 상품이 없습니다.");
    }

    const QString owner_;
    office::Table sheet_;
    QWidget* buttons_;
    LiveGrid* const grid_ = makeGrid("AdvStringGrid1", {});
    QProgressBar* const progress_ = new QProgressBar;
    QPlainTextEdit *const inserted_ = new QPlainTextEdit, *const errors_ = new QPlainTextEdit;
};

} // namespace

void ShowGoodsImport(QWidget* parent, const QString& owner)
{
    TfmGoodsDataInOut(parent, owner).exec();
}

} // namespace pos::goods
