#include "common/lists.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"

static void markUse(const QString& key, bool isUsed)
{
    if (key.isEmpty() || !tenant().isOpen()) return;
    try {
        tenant().exec("select use_work_key(:key, :used)", {{"key", key}, {"used", isUsed}});
    } catch (const std::exception& error) {
        qWarning("use of the work key %s: %s", qUtf8Printable(key), error.what());
    }
}

WorkList::WorkList(const QString& key, const Clear& clear) : key_(key), clear_(clear)
{
    markUse(key, true);
    reconnected_ = QObject::connect(&tenant(), &db::Session::opened, [key] { markUse(key, true); });
}

WorkList::~WorkList()
{
    QObject::disconnect(reconnected_);
    try {
        if (tenant().isOpen()) clear();
    } catch (const std::exception& error) {
        qWarning("rows of the work key %s not deleted: %s", qUtf8Printable(key_), error.what());
    }
    markUse(key_, false);
}

GroupTemp::GroupTemp(const QStringList& keys, const QStringList& infos1, const QStringList& infos2)
    : WorkList(NewGroupTempIdx(), ClearGroupTemp)
{
    if (!*this || keys.isEmpty()) return;
    tenant().exec(R"(insert into erp_group_temp (group_temp_idx, data_idx, info1, info2, seq)
        select :key, k.* from unnest(:keys::text[], :infos1::text[], :infos2::text[]) with ordinality k)",
                  {{"key", key()}, {"keys", keys}, {"infos1", infos1}, {"infos2", infos2}});
}

QString NewStoreTempIdx()
{
    return GetSeqValue("I", "ERPSTORELISTTEMP");
}

QString NewBrandTempIdx()
{
    return GetSeqValue("I", "ERPBRANDLISTTEMP");
}

QString NewGoodsTempIdx()
{
    return GetSeqValue("I", "ERPGOODSLISTTEMP");
}

QString NewDcCodeTempIdx()
{
    return GetSeqValue("I", "ERPDCCODELISTTEMP");
}

QString NewMenuItemTempIdx()
{
    return GetSeqValue("I", "ERPPISLTITEMLISTTEMP");
}

static bool fill(const QByteArray& sql, const db::Params& params)
{
    if (!IsServerConnected(false)) return false;
    try {
        db::Transaction transaction(tenant());
        tenant().exec(sql, params);
        transaction.commit();
        return true;
    } catch (const db::Error& error) {
        qWarning("selection list not filled: %s", error.what());
        return false;
    }
}

bool FillStoreTempList(const QString& key)
{
    // Closed stores too: the pickers filter them.
    return fill(R"(insert into erp_store_list_temp (temp_idx, store_idx, check_value)
        select :key, s.store_idx, 0
        from directory.ecm_store_info s join directory.ecm_brand b on b.brand_idx = s.brand_idx
        where b.franchise_idx = :franchise and (s.store_idx = :store or :store is null))",
                {{"key", key}, {"store", IsStoreLogin() ? GetStoreIdx() : QString()}});
}

bool FillBrandTempList(const QString& key)
{
    return fill(R"(insert into erp_brand_list_temp (temp_idx, brand_idx, check_value)
        select :key, brand_idx, 0 from directory.ecm_brand where franchise_idx = :franchise)",
                {{"key", key}});
}

void clearWorkTable(const char* table, const char* keyColumn, const QString& key)
{
    if (key.isEmpty()) return;
    db::Transaction transaction(tenant());
    tenant().exec("delete from :table where :column = :key",
                  {{"table", db::Name(table)}, {"column", db::Name(keyColumn)}, {"key", key}});
    transaction.commit();
}

void ClearGroupTemp(const QString& key)
{
    clearWorkTable("erp_group_temp", "group_temp_idx", key);
}

void ClearStoreTempList(const QString& key)
{
    clearWorkTable("erp_store_list_temp", "temp_idx", key);
}

void ClearBrandTempList(const QString& key)
{
    clearWorkTable("erp_brand_list_temp", "temp_idx", key);
}

void ClearGoodsTempList(const QString& key)
{
    clearWorkTable("erp_goods_list_temp", "temp_idx", key);
}

void ClearDcCodeTempList(const QString& key)
{
    clearWorkTable("erp_dccode_list_temp", "temp_idx", key);
}

void ClearMenuItemTempList(const QString& key)
{
    clearWorkTable("erp_pisltitem_list_temp", "temp_idx", key);
}
