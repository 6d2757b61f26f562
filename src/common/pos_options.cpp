#include "common/pos_options.h"

#include "common/dm.h"
#include "common/lookups.h"

bool SaveEtcOption(const QString& store, const QString& title, const QString& value)
{
    if (!IsServerConnected(false)) return false;
    try {
        db::Transaction transaction(tenant());
        // The table has no key that would keep two first saves apart.
        tenant().query("select pg_advisory_xact_lock(hashtext('ss_etc_option'), hashtext(:store))",
                       {{"store", store}});
        tenant().exec(R"(merge into ss_etc_option o
            using (select :store::text as store_idx, :title::text as title, :value::text as note,
                          to_char(sysdate(), 'YYYY-MM-DD') as today) n
            on o.store_idx = n.store_idx and o.title = n.title and o.posno = '001'
            when matched then update set note = n.note, upddt = n.today, send_yn = 'N'
            when not matched then insert (store_idx, title, note, posno, upddt, send_yn)
                values (n.store_idx, n.title, n.note, '001', n.today, 'N'))",
                      {{"store", store}, {"title", title}, {"value", value}});
        transaction.commit();
        return true;
    } catch (const db::Error& error) {
        qWarning("till option %s not saved: %s", qUtf8Printable(title), error.what());
        return false;
    }
}

int GetPosOptionSet(const QString& store, const QString& pos)
{
    try {
        return qMax(1, ExecScalarInt(R"(select o.set_cd::integer
            from ss_option o join ss_option_pos p on p.store_idx = o.store_idx and p.op_idx = o.option_idx
            where o.store_idx = :store and o.au_grade = '01' and o.set_gb_cd = '01' and o.set_cd in ('01', '02')
              and p.op_pos_no = :pos and trim(p.op_set_yn) = 'Y'
            order by o.set_cd desc)",
                                     {{"store", store}, {"pos", pos}}));
    } catch (const db::Error& error) {
        qWarning("set of till %s: %s", qUtf8Printable(pos), error.what());
        return 1;
    }
}

bool IsIntegratedMemberStore(const QString& store)
{
    return LookupFieldValue(R"(select p.op_set_yn
        from ss_option o join ss_option_pos p on p.store_idx = o.store_idx and p.op_idx = o.option_idx
        where o.store_idx = :store and o.au_grade = '01' and o.set_gb_cd = '01' and o.set_cd = '13'
          and p.op_pos_no = (select min(pos_no) from ss_master where store_idx = :store))",
                            {{"store", store}}) == "Y";
}
