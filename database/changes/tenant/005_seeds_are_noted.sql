-- The only seed from the time before seeds were noted.
insert into public.schema_change values (current_schema(), 'seed lists') on conflict do nothing;
