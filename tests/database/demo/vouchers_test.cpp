#include "database/fixture.h"
#include "platform/db/installation.h"

using Demo = DatabaseTest;

// Screens find a voucher in every state, and each says what its lines say.
TEST_F(Demo, VouchersStandInEveryState)
{
    const struct {
        const char *table, *key, *condition, *states;
    } vouchers[] = {
        {"erp_store_balju", "balju_idx", "true", "A,B,C,N,Y"},
        {"erp_store_banpum", "balju_idx", "true", "A,N,Y"},
        {"erp_store_disuse", "balju_idx", "true", "A,N,Y"},
        {"erp_purchase_order", "purchase_order_idx", "form_types = '1'", "A,B,Y"},
        {"erp_purchase_order", "purchase_order_idx", "form_types = '4'", "A,Y"},
        {"erp_purchase_order", "purchase_order_idx", "form_types = '5'", "A,Y"},
    };
    for (const auto& [table, key, condition, states] : vouchers) {
        const QByteArray rows = QByteArray(" from ") + table + " h where " + condition;
        EXPECT_EQ(ask("select string_agg(distinct jeonpyo_state, ',' order by jeonpyo_state)" + rows), states)
            << table;
        EXPECT_EQ(ask("select count(*)" + rows + " and money_sum + tax_sum <> total_sum"), "0");
        EXPECT_EQ(ask("select count(*)" + rows +
                      " and total_sum is distinct from (select sum(total_sum) from " + table +
                      "_list l where l." + key + " = h." + key +
                      (qstrcmp(table, "erp_purchase_order") ? ")" : " and l.form_types = h.form_types)")),
                  "0")
            << table;
    }
}

// The same settings give the same rows; only the histories tell when they were written.
TEST_F(Demo, IsTheSameEveryTime)
{
    const char* const fingerprints = R"(
        select string_agg(concat(table_schema, '.', table_name, ' ',
                   (xpath('//r/text()', query_to_xml(format('select md5(string_agg(t::text, '''' order by t::text)) as r from %I.%I t',
                                                            table_schema, table_name), true, true, '')))[1]),
                   E'\n' order by table_schema, table_name)
        from information_schema.tables
        where table_schema in ('directory', 'tenant') and table_type = 'BASE TABLE' and table_name not like 'elg_%'
          and table_name not like '%_history' and table_name not in ('ecm_nameserver', 'ess_upgrade'))";
    const test::Database first;
    const db::Server server = test::server("postgres");
    const QString again = first.server().database + "_again";
    db::Session one, other;
    one.open(test::server(first.server().database));
    db::Installation installation(server);
    installation.timeZone = one.value("show timezone"); // the server may have been started in another
    installation.create(again, "tenant", db::Installation::Demo());
    other.open(test::server(again));
    const QStringList expected = one.value(fingerprints).split('\n'),
                      actual = other.value(fingerprints).split('\n');
    other.close();
    db::Session admin;
    admin.open(server);
    admin.exec("drop database :name", {{"name", db::Name(again)}});
    for (int i = 0; i < expected.size(); ++i)
        EXPECT_EQ(expected[i], actual.value(i));
}
