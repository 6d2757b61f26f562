-- Surveys: who was asked, what they said, and the editor's copy.

-- Stores (gubun '1') and members ('2') alike.
create view survey_respondent as
select text '1' as gubun, survey_store_idx, ss_survey_idx, ss_store_idx, ss_user_idx, ss_done,
       (select store_nm from directory.ecm_store_info where store_idx = ss_store_idx) as store_nm
from erp_survey_store
union all
select '2', survey_cust_idx, ss_survey_idx, ss_store_idx, ss_user_idx, ss_done,
       member_name((select si_franchise_idx from erp_survey where survey_idx = ss_survey_idx), ss_user_idx)
from erp_survey_cust;

create view survey_answer as
select r.*, a.sim_idx, a.sid_idx
from survey_respondent r
join (select text '1' as gubun, survey_store_idx, sim_idx, sid_idx from erp_survey_store_ans
      union all
      select '2', survey_cust_idx, sim_idx, sid_idx from erp_survey_cust_ans) a using (gubun, survey_store_idx)
where r.ss_done = 'Y';

-- The choices with their questions.
create view survey_item as
select survey_idx, sim_idx, m_seq, m_title, m_select_type, sid_idx, d_seq, d_note
from erp_survey_item_master join erp_survey_item_detail on d_sim_idx = sim_idx;

-- Questions, choices, and the open stores that the login may ask.
create procedure copy_survey_to_work(work text, survey text, login text) language sql
begin atomic
    insert into erp_survey_item_master_temp (groupidx, sim_idx, survey_idx, m_seq, m_title, m_select_type, m_item_count)
    select work, sim_idx, survey_idx, m_seq, m_title, m_select_type, m_item_count
    from erp_survey_item_master where survey_idx = survey;
    insert into erp_survey_item_detail_temp (groupidx, sid_idx, d_sim_idx, d_seq, d_note)
    select work, sid_idx, sim_idx, d_seq, d_note from survey_item where survey_idx = survey;
    insert into erp_survey_store_temp (groupidx, ss_store_idx, survey_store_idx, ss_selected)
    select work, s.store_idx, t.idx, (t.idx is not null)::integer
    from store_scope(login, open => 'Y') s
    join directory.ecm_brand b on b.brand_idx = s.brand_idx and b.brand_use = 'Y'
    cross join lateral (select min(survey_store_idx) as idx from erp_survey_store
                        where ss_survey_idx = survey and ss_store_idx = s.store_idx) t;
end;

-- After each change of the copy: numbers without gaps, and how many choices each question has.
create procedure number_survey_work(work text) language sql
begin atomic
    update erp_survey_item_detail_temp d set d_seq = n.place
    from (select sid_idx, row_number() over (partition by d_sim_idx order by d_seq nulls last) as place
          from erp_survey_item_detail_temp where groupidx = work) n
    where d.groupidx = work and d.sid_idx = n.sid_idx;
    update erp_survey_item_master_temp m
    set m_seq = n.place,
        m_item_count = (select count(*) from erp_survey_item_detail_temp where groupidx = work and d_sim_idx = m.sim_idx)
    from (select sim_idx, row_number() over (order by m_seq nulls last) as place
          from erp_survey_item_master_temp where groupidx = work) n
    where m.groupidx = work and m.sim_idx = n.sim_idx;
end;

-- The copy takes the place of what the survey had. Stores that the login doesn't see stay asked.
create procedure save_survey_work(work text, survey text, login text) language sql
begin atomic
    delete from erp_survey_item_detail
    where d_sim_idx in (select sim_idx from erp_survey_item_master where survey_idx = survey);
    delete from erp_survey_item_master where survey_idx = survey;
    insert into erp_survey_item_master (sim_idx, survey_idx, m_seq, m_title, m_select_type, m_item_count)
    select sim_idx, survey, m_seq, m_title, m_select_type, m_item_count
    from erp_survey_item_master_temp where groupidx = work;
    insert into erp_survey_item_detail (sid_idx, d_sim_idx, d_seq, d_note)
    select sid_idx, d_sim_idx, d_seq, d_note from erp_survey_item_detail_temp where groupidx = work;

    delete from erp_survey_store_ans
    where survey_store_idx in (select survey_store_idx from erp_survey_store where ss_survey_idx = survey);
    delete from erp_survey_store
    where ss_survey_idx = survey and (ss_store_idx in (select hidden_stores(login))) is not true;
    insert into erp_survey_store (survey_store_idx, ss_store_idx, ss_done, ss_survey_idx)
    select coalesce(survey_store_idx, sql_get_seq('I', 'ERPSURVEYSTORE', 5)), ss_store_idx, 'N', survey
    from erp_survey_store_temp where groupidx = work and ss_selected = 1;

    update erp_survey
    set si_item_count = (select count(*) from erp_survey_item_master where survey_idx = survey),
        question_count = (select count(*) from erp_survey_store where ss_survey_idx = survey)
    where survey_idx = survey;
end;
