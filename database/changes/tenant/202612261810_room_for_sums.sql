do $$ begin
    execute format('alter database %I set hash_mem_multiplier = 8', current_database());
end $$;
