#include "common/keys.h"

#include "common/dm.h"

static QString draw(const db::Name& function, const QString& prefix, const QString& sequence, int width)
{
    if (!IsServerConnected()) return {};
    return tenant().value(
        "select :function(:prefix, :sequence, :width)",
        {{"function", function}, {"prefix", prefix}, {"sequence", sequence}, {"width", width}});
}

QString GetSeqValue(const QString& prefix, const QString& sequence, int width)
{
    return draw("sql_get_seq", prefix, sequence, width);
}

QString GetSeqValueViaLink(const QString& schema, const QString& prefix, const QString& sequence, int width)
{
    return draw({schema, "sql_get_seq"}, prefix, sequence, width);
}

QString GetNameServerLinkSeq(const QString& prefix, const QString& sequence, int width)
{
    try {
        return GetSeqValueViaLink("directory", prefix, sequence, width);
    } catch (const db::Error& error) {
        qWarning("no key of %s: %s", qUtf8Printable(sequence), error.what());
        return {};
    }
}

QString NewGroupTempIdx()
{
    return GetSeqValue("I", "ERPGROUPTEMPLIST_IDX");
}

QString NewPosEtcSaleWorkIdx()
{
    return GetSeqValue("I", "ERPPOSETCSALEWORK");
}
