#include "common/lookups.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/message.h"

#include <QCoreApplication>
#include <QEvent>
#include <QThread>

db::Rows readRows(const QByteArray& sql, const db::Params& params)
{
    requireServer();
    return tenant().query(sql, params);
}

db::Rows readRowsToShow(const QByteArray& sql, const db::Params& params)
{
    return tenant().isInTransaction() || IsServerConnected(false) ? tenant().query(sql, params) : db::Rows();
}

namespace {

// What was read during one action of the user. It ends with the next key or click, at the latest when the
// program waits for one.
class Action : public QObject {
  public:
    Action() { qApp->installEventFilter(this); }
    void end() { known.clear(); }

    QHash<QByteArray, db::Rows> known;

  protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->isInputEvent()) end();
        return false;
    }
};

} // namespace

db::Rows readRowsOnce(const QByteArray& sql, const db::Params& params, int changes)
{
    if (QThread::currentThread()->loopLevel() == 0) return readRowsToShow(sql, params); // nothing ends there
    static Action action;
    QByteArray question = QByteArray::number(changes) + GetLoginUserIdx().toUtf8() + sql;
    for (const db::Param& param : params)
        question += '\0' + param.name + (param.value.isNull() ? '?' : '=') + param.value.text() +
                    (param.value.name() ? param.value.name()->path.join('.').toUtf8() : QByteArray());
    db::Rows rows = action.known.value(question);
    if (rows.columns() == 0) {
        rows = action.known[question] = readRowsToShow(sql, params);
        QMetaObject::invokeMethod(&action, &Action::end, Qt::QueuedConnection);
    }
    return rows;
}

QString LookupFieldValue(const QByteArray& sql, const db::Params& params)
{
    const db::Rows rows = readRowsToShow(sql, params);
    return rows.isEmpty() ? QString() : rows.text(0, 0);
}

int ExecScalarInt(const QByteArray& sql, const db::Params& params)
{
    const db::Rows rows = readRowsToShow(sql, params);
    return rows.isEmpty() ? -1 : int(db::Decimal::parse(rows.text(0, 0)).value_or(0).toInteger());
}

QString GetStoreName(const QString& store)
{
    return LookupFieldValue("select store_nm from directory.ecm_store_info where store_idx = :store",
                            {{"store", store}});
}

QString GetStoreFranchiseIdx(const QString& store)
{
    return LookupFieldValue(R"(select b.franchise_idx
        from directory.ecm_store_info s join directory.ecm_brand b on b.brand_idx = s.brand_idx
        where s.store_idx = :store)",
                            {{"store", store}});
}

QString GetCenterName()
{
    if (!IsCenterLogin()) return {};
    return LookupFieldValue(R"(select center_name from ecm_controlcenter
        where franchise_idx = :franchise and center_code = :center)",
                            {{"center", GetCenterCode()}});
}

QString GetChulgoDangaType(const QString& store)
{
    requireServer();
    const QString column = LookupFieldValue(
        "select trim(chulgodanga_type) from directory.edm_store_erp where erp_store_idx = :store",
        {{"store", store}});
    return column.isEmpty() ? "1" : column;
}

QString GetPosEtcSaleState(const QString& voucher)
{
    return LookupFieldValue("select jeonpyo_state from erp_pos_etc_sale where jeonpyo_idx = :voucher",
                            {{"voucher", voucher}});
}

QString GetStoreVirtualAccountText(const QString& store)
{
    return LookupFieldValue("select store_virtual_account(:store)", {{"store", store}});
}

db::Decimal GetMaterialLastQty(const QString& franchise, const QString& material)
{
    const db::Rows rows = readRows(R"(
        select sum(ipgo_qty + bipgo_qty - chulgo_qty - bchulgo_qty) as qty from erp_store_balju_month_sum
        where franchise_idx = :franchise and jaje_code = :material)",
                                   {{"franchise", franchise}, {"material", material}});
    return rows.isEmpty() ? db::Decimal() : rows.first().decimal("qty");
}

int CountSubMaterials(WorkRows rows, const QString& group, const QString& material)
{
    requireServer();
    return ExecScalarInt(R"(select count(*) from ecm_jaje_master_sub s
        where s.franchise_idx = :franchise and s.jaje_code = :material and s.use_yn = 'Y'
          and s.sub_jaje_code in (select jaje_code from :rows where group_temp_idx = :group))",
                         {{"material", material},
                          {"rows", db::Name(rows == WorkRows::Materials ? "erp_jaje_master_temp"
                                                                        : "erp_store_balju_list_temp")},
                          {"group", group}});
}

std::optional<VirtualBankAccount> LoadVirtualBankAccount(const QString& brand, bool showMessages)
{
    const db::Rows rows = readRows(
        R"(
        select vbank_use_yn, trim(vbank_id) as id, trim(vbank_pwd) as password from edm_vbank
        where franchise_idx = :franchise and franchise_or_brand = :kind and trim(brand_idx) = :owner)",
        {{"kind", brand.isEmpty() ? "F" : "B"}, {"owner", brand.isEmpty() ? GetFranchiseIdx() : brand}});
    QString refusal;
    if (rows.isEmpty()) {
        refusal = "서비스가 등록되지 않았습니다.";
    } else if (!rows.first().isYes("vbank_use_yn")) {
        refusal = "서비스가 중지 상태입니다.";
    } else if (rows.first().text("id").isEmpty() || rows.first().text("password").isEmpty()) {
        refusal = "ID 또는 Password 가 존재하지 않습니다.";
    } else {
        return VirtualBankAccount{rows.first().text("id"), rows.first().text("password")};
    }
    if (showMessages) ShowMsg(refusal);
    return {};
}

bool SaveEventCalendarDay(const QString& day, bool mayOrder, const QString& note)
{
    if (!IsServerConnected()) return false;
    try {
        db::Transaction transaction(tenant());
        tenant().exec(
            R"(insert into erp_event_calendar (franchise_idx, date_value, balju_able, bigo)
            values (:franchise, :day, :able, :note)
            on conflict (franchise_idx, date_value)
            do update set balju_able = excluded.balju_able, bigo = excluded.bigo)",
            {{"day", day}, {"able", int(mayOrder)}, {"note", note}});
        transaction.commit();
        return true;
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다.", error);
        return false;
    }
}
