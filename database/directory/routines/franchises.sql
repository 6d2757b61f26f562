-- What whoever runs the installation adds, since no window does. Each is false, and changes nothing, when there is one
-- of that name.

-- False when somebody has that login.
create function is_free_login(tenant text, login text) returns boolean language plpgsql stable
set search_path from current as $$
begin
    if not exists (select from ecm_nameserver where server_idx = tenant) then
        raise 'there is no tenant %', tenant;
    end if;
    return not exists (select from erp_user where upper(us_code) = upper(login));
end $$;

create function franchise_of_login(login text) returns text language plpgsql stable
set search_path from current as $$
declare
    franchise constant text := (select franchise_idx from erp_user where upper(us_code) = upper(login));
begin
    if franchise is null then
        raise 'there is no login %', login;
    end if;
    return franchise;
end $$;

-- The rows that windows expect. A tenant on another server gets them from the jobs there.
create procedure provision_tenant(franchise text) language plpgsql set search_path from current as $$
declare
    job constant text := (select format('%I.job_provision()', brand_nameserver) from ecm_franchise
                          where franchise_idx = franchise);
begin
    if to_regprocedure(job) is not null then
        execute 'call ' || job;
    end if;
end $$;

create function add_brand(name text, login text) returns boolean language plpgsql set search_path from current as $$
declare
    franchise constant text := franchise_of_login(login);
begin
    if exists (select from ecm_brand where (franchise_idx, brand_nm) = (franchise, name)) then
        return false;
    end if;
    insert into ecm_brand (brand_idx, franchise_idx, brand_nm, brand_use, create_date)
    values (sql_get_seq('B', 'BRAND', 5), franchise, name, 'Y', sysdate());
    call provision_tenant(franchise);
    return true;
end $$;

-- Needs the brand's name where the franchise has several.
create function add_store(name text, login text, brand text default null) returns boolean language plpgsql
set search_path from current as $$
declare
    franchise constant text := franchise_of_login(login);
    brands constant text[] := array(select brand_idx from ecm_brand
                                    where franchise_idx = franchise and (brand is null or brand_nm = brand));
    store text;
begin
    if cardinality(brands) <> 1 then
        raise 'name one of these brands: %', (select string_agg(brand_nm, ', ' order by brand_idx) from ecm_brand
                                              where franchise_idx = franchise);
    elsif exists (select from ecm_store_info where (brand_idx, store_nm) = (brands[1], name)) then
        return false;
    end if;
    store := sql_get_seq('I', 'STORE', 5);
    insert into ecm_store_info (store_idx, store_cd, store_nm, brand_idx, store_use)
    values (store, store, name, brands[1], 'Y');
    -- The editor takes a credit limit that isn't switched off for one in use.
    insert into edm_store_erp (erp_idx, erp_store_idx, erp_use, erp_master_control, erp_order_enable_yn, yeosin_enabled,
                               yeosinhando, operate_gubun, chulgodanga_type)
    values (sql_get_seq('I', 'STOREERP', 5), store, 'Y', 'E', 'Y', 'N', 0, '가맹', '1');
    call provision_tenant(franchise);
    return true;
end $$;

-- With a brand and a store of the same name, and the login of its head office.
create function add_franchise(tenant text, name text, login text, password text) returns boolean language plpgsql
set search_path from current as $$
declare
    franchise text;
begin
    if not is_free_login(tenant, login) then
        return false;
    end if;
    franchise := sql_get_seq('F', 'FRANCHISE', 5);
    insert into ecm_franchise (franchise_idx, franchise_nm, franchise_use, brand_nameserver)
    values (franchise, name, 'Y', tenant);
    insert into erp_user (franchise_idx, us_code, us_name, us_pass, us_cls0, us_fran_or_store, us_use_yn)
    values (franchise, upper(login), name, password_hash(password), 'MSTR', '1', 'Y');
    perform add_brand(name, login);
    return add_store(name, login);
end $$;
