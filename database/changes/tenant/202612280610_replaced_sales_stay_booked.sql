alter table erp_jaje_recipe_issue add column waiting numeric not null default 0;
