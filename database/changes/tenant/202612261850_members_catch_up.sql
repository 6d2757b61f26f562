-- Until now nothing that a master changed has reached its members.
alter table ecm_franchise_group add is_behind boolean default true;
alter table ecm_franchise_group alter is_behind set default false;
