-- What goes on between the franchises and the maker, with the names behind the keys.

-- Kinds of parties: 'F' a franchise, 'S' a store, 'V' the maker.
create function party_name(party text, kind text) returns text language sql stable
return case kind
    when 'F' then (select franchise_nm from directory.ecm_franchise where franchise_idx = party)
    when 'S' then (select store_nm from directory.ecm_store_info where store_idx = party)
    when 'V' then (select vendor_nm from directory.ecm_vendor where vendor_idx = party)
end;

create function person_name(person text, kind text) returns text language sql stable
return case kind
    when 'V' then (select employee_nm from directory.ecm_employee where employee_idx = person)
    else (select us_name from directory.erp_user where us_idx = person)
end;

create view work_request as
select r.*, party_name(fsv_code_idx, fsv_gubun) as from_name, party_name(fsv_to_code_idx, fsv_to_gubun) as to_name,
       person_name(user_idx, fsv_gubun) as user_name, concat(fsv_code_idx, ',', fsv_gubun) as from_party,
       concat(fsv_to_code_idx, ',', fsv_to_gubun) as to_party, kind.option_nm as claim_type_text,
       work.option_nm as claim_state_text, final.option_nm as job_state_text
from directory.esv_claim_manager r
join local_option_list kind on (kind.option_type, kind.option_cd) = ('CLAIM_TYPE', r.fsv_gubun)
join local_option_list work on (work.option_type, work.option_cd) = ('STATE_TYPE', r.claim_state)
join local_option_list final on (final.option_type, final.option_cd) = ('STATE_TYPE', r.job_state);

-- The A/S requests of the stores.
create view service_request as
select a.*, s.store_nm, b.brand_nm, b.franchise_idx, charge.employee_nm as mng_employee_nm, charge.employee_telno,
       charge.employee_cpno, worker.employee_nm, state.option_nm as as_state_text, visit.option_nm as as_visit_yn_text,
       claim.option_nm as as_claim_text
from directory.esv_store_afterservice a
join directory.ecm_store_info s on s.store_idx = a.as_store_idx
join directory.ecm_brand b on b.brand_idx = s.brand_idx
left join directory.ecm_employee charge on charge.employee_idx = s.mng_employee_idx
left join directory.ecm_employee worker on worker.employee_idx = a.as_employee_idx
left join local_option_list state on (state.option_type, state.option_cd) = ('AS_STATE', a.as_state)
left join local_option_list visit on (visit.option_type, visit.option_cd) = ('AS_VISIT', a.as_visit_yn)
left join local_option_list claim on (claim.option_type, claim.option_cd) = ('AS_CLAIM', a.as_claim);
