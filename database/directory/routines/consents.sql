-- Notes that a consent was put before a franchise ('F') or a store ('S'), and says whether it is still open.
create function present_consent(consent text, side text, party text) returns boolean language plpgsql volatile
security definer set search_path from current as $$
begin
    if not is_own_party(party) then
        raise insufficient_privilege;
    end if;
    -- One after the other: two rows for one addressee would hide the consent for good.
    perform from erp_store_consent where consent_idx = consent for update;
    if not found then
        return false;
    end if;
    if exists (select from erp_store_consent_list where (consent_idx, g_fsv, fsv_idx) = (consent, side, party)) then
        update erp_store_consent_list set check_count = coalesce(check_count, 0) + 1
        where (consent_idx, g_fsv, fsv_idx) = (consent, side, party) and coalesce(data_info, 'N') = 'N';
    else
        insert into erp_store_consent_list (consent_idx, g_fsv, fsv_idx, data_info, data_info_reg_date)
        values (consent, side, party, 'N', localtimestamp(0));
    end if;
    return found;
end $$;
