#pragma once
#include "fixture.h"

// What the tills sell, and what is produced, takes materials by the recipes.
class RecipeIssues : public Stock {
  protected:
    static void sell(const QString& goods, int ago, int quantity)
    {
        const db::Params bill{{"store", GetStoreIdx()}, {"ago", ago}, {"number", 9000 + quantity}};
        tenant().exec(R"(insert into os_master (store_idx, sal_ymd, sal_seq)
                         values (:store, to_char(current_date - :ago::integer, 'YYYYMMDD'), :number))",
                      bill);
        tenant().exec(R"(
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, qty)
            select store_idx, to_char(current_date - :ago::integer, 'YYYYMMDD'), :number, 1, prod_cd, :quantity
            from pi_master where store_idx = :store and prod_nm = :goods)",
                      bill + db::Params{{"goods", goods}, {"quantity", quantity}});
    }
    static void runJob() { test::asMaker("call job_recipe_issues()"); }
    static void runJobAfterMidnight()
    {
        test::asMaker(R"(
            select set_config('timezone', format('<night>%s', round(extract(epoch from
                now() - (current_date + 1 + time '03:00') at time zone 'UTC') / 3600)), false);
            call job_recipe_issues())");
    }
    static void setRecipe(const QString& material, const char* quantity)
    {
        tenant().exec("update erp_jaje_recipe set used_qty = :quantity::numeric where jaje_code = :code",
                      {{"code", code(material)}, {"quantity", quantity}});
    }
    // Ten stews with 0.5 kg of 누리된장 and twenty with 0.8 are booked; the next would take 2.
    db::Decimal sellByTwoRecipes(int ago)
    {
        for (const auto& [recipe, quantity] : {std::pair("0.5", 10), {"0.8", 20}}) {
            setRecipe(paste, recipe);
            sell("우렁된장찌개", ago, quantity);
            runJob();
        }
        setRecipe(paste, "2");
        return issued(paste, ago);
    }
    static void registerProduction(const QString& goods, int ago, int produced, int discarded = 0)
    {
        const db::Params store{{"store", GetStoreIdx()}};
        tenant().exec(
            R"(insert into erp_jaje_recipe_product_temp (group_idx, prod_cd, product_qty, discard_qty, is_change)
                         select 'W', prod_cd, :produced, :discarded, 'Y' from pi_master where store_idx = :store and prod_nm = :goods)",
            store + db::Params{{"goods", goods}, {"produced", produced}, {"discarded", discarded}});
        EXPECT_EQ(ask("select fn_recipe_product_reg('W', (current_date - :ago::integer)::text, :store, null)",
                      store + db::Params{{"ago", ago}}),
                  "1");
        tenant().exec("delete from erp_jaje_recipe_product_temp");
    }
    static db::Params dayOf(const QString& material, int ago)
    {
        return {{"store", GetStoreIdx()}, {"code", code(material)}, {"ago", ago}};
    }
    static void count(const QString& material, int ago, const db::Value& quantity)
    {
        tenant().exec(
            R"(insert into erp_store_jaje_temp (group_idx, store_idx, jaje_code, user_set_date, silsa_qty, mat_data_change)
                         values ('W', :store, :code, current_date - :ago::integer, :quantity, 'Y'))",
            dayOf(material, ago) + db::Params{{"quantity", quantity}});
        tenant().script("call erp_store_jaje_mng_silsa('W'); delete from erp_store_jaje_temp");
    }
    // All that is stored of other days and stores.
    static QString besides(int ago)
    {
        return ask(R"(
            select string_agg(md5(line), ' ' order by line)
            from (select store_idx, base_day, p::text from erp_jaje_recipe_product p
                  union all select store_idx, base_day, p::text from erp_jaje_recipe_product_plan p
                  union all select store_idx, base_day, i::text from erp_jaje_recipe_issue i
                  union all select store_idx, base_day, s::text from erp_store_goods_day_sum s) r (store_idx, base_day, line)
            where (store_idx, base_day) <> (:store, current_date - :ago::integer))",
                   {{"store", GetStoreIdx()}, {"ago", ago}});
    }
    static db::Decimal onDay(const QString& material, int ago, const char* field)
    {
        return tenant()
            .query(
                R"(select * from stock_on('store', :store, current_date - :ago::integer, current_date - :ago::integer)
                      where jaje_code = :code)",
                dayOf(material, ago))
            .first()
            .decimal(field);
    }
    static db::Decimal issued(const QString& material, int ago) { return onDay(material, ago, "chulgo_qty"); }
    static db::Decimal stockOf(const QString& material, int ago) { return onDay(material, ago, "late_qty"); }
};
