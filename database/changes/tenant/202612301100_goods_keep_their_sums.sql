alter table goods_day_sum drop column prod_l1_cd, drop column is_component;
