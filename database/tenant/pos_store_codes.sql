-- Codes, staff, working hours and cash accounts of a store.

create table cm_store (
    store_idx  text,  -- store key
    store_cd   text,  -- same value as store_idx
    store_nm   text,  -- at most 40 characters, required
    ceo_nm     text,  -- at most 10 characters, required
    biz_no     text,  -- stored as 10 characters: each part left-aligned and blank-padded to 3, 2 and 5 characters
    tel_no     text,  -- stored as part1-part2-part3; max 14
    cp_no      text,  -- stored as part1-part2-part3; max 14
    zip_no     text,  -- at most 6 characters
    addr       text,  -- at most 80 characters
    email_addr text,  -- at most 30 characters
    home_page  text,  -- at most 80 characters
    bigo       text,  -- at most 80 characters
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx)
);
comment on table cm_store is 'Store data printed by the POS; created with the store';

create table cm_addr1 (
    store_idx text,  -- ref ecm_store_info
    addr1_cd  text,  -- given by the database
    addr1_nm  text,  -- max 40
    use_yn    text default 'Y',
    send_yn   text default 'N',
    primary key (store_idx, addr1_cd)
);
comment on table cm_addr1 is 'Short addresses, groups';

create table cm_addr2 (
    store_idx text,  -- ref ecm_store_info
    addr1_cd  text,  -- ref cm_addr1
    addr2_cd  text,  -- given by the database
    addr2_nm  text,  -- max 40
    use_yn    text default 'Y',
    send_yn   text default 'N',
    primary key (store_idx, addr1_cd, addr2_cd)
);
comment on table cm_addr2 is 'Short addresses, neighbourhoods';

create table cm_addr3 (
    store_idx text,  -- ref ecm_store_info
    addr1_cd  text,  -- ref cm_addr1
    addr2_cd  text,  -- ref cm_addr2
    addr3_cd  text,  -- given by the database
    addr3_nm  text,  -- max 40
    use_yn    text default 'Y',
    send_yn   text default 'N',
    primary key (store_idx, addr1_cd, addr2_cd, addr3_cd)
);
comment on table cm_addr3 is 'Short addresses, areas';

create table cm_cancel (
    store_idx text,  -- store key (or brand key for a head-office set)
    clr_gb    text,  -- kind: '01' order cancel, '03' sale cancel
    clr_cd    integer,  -- unique within the kind
    clr_nm    text,  -- reason text, up to 40 characters, unique within kind
    use_yn    text,  -- 'Y' in use, 'N' stopped; written 'Y' at insert
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, clr_gb, clr_cd)
);
comment on table cm_cancel is 'Reasons for cancelling orders and sales';

create table cm_idblacklist (
    store_idx text,  -- ref ecm_store_info
    id        text,
    primary key (store_idx, id)
);
comment on table cm_idblacklist is 'Login IDs not allowed for POS users; entered by the maker';

create table ei_employee (
    store_idx  text,  -- store key
    emp_no     text,  -- employee number; with store_idx it identifies the row
    seq_no     integer,  -- running number over all stores
    emp_nm     text,  -- max 50
    emp_cardno text,  -- employee code or card number; max 36
    jumin_no1  text,  -- resident number, first 6 digits
    jumin_no2  text,  -- resident number, last 7 digits
    emg_telno1 text,  -- telephone, three groups
    emg_telno2 text,
    emg_telno3 text,
    cp_no1     text,  -- mobile telephone, three groups
    cp_no2     text,
    cp_no3     text,
    st_ymd     date,  -- date of joining, may be empty
    to_ymd     date,  -- date of leaving, may be empty
    zip_no     text,  -- post code
    addr       text,  -- address; max 80
    dept_nm    text,  -- department; max 40
    duty_nm    text,  -- duty or title; max 20
    emp_type   text,  -- kind of employment: '01', '02', '03', '04'
    emp_upno   text,  -- code of the superior
    au_grade   text,  -- authority '01' to '06': selects the level columns of ml_1
    eia_grd    text,  -- hourly wage grade, a grd_cd of the store's ei_hour
    eia_amt    numeric,  -- hourly wage (integer)
    emp_payamt numeric,  -- salary (integer)
    id         text,  -- POS login ID: 4 to 8 characters, letters and digits, letters entered in lower case
    pwd        text,  -- POS login password: 1 to 12 characters, letters and digits, letters entered in lower case
    use_yn     text,  -- 'Y' employed, 'N' not employed
    send_yn    text,  -- 'N' = the terminals still have to fetch the row
    upd_dt     timestamp,  -- day of the last change
    primary key (store_idx, emp_no)
);
create index on ei_employee (store_idx, id);
comment on table ei_employee is 'POS users and staff of a store';

create table ei_hour (
    store_idx text,  -- store key (or brand key for a head-office set)
    grd_cd    text,  -- grade code, two digits '01' to '06' for the six grades shown
    grd_nm    text,  -- grade name, shown in the user dialog's choice
    grd_amt   numeric,  -- hourly amount, a whole number
    use_yn    text,  -- 'Y' grade in use; only 'Y' rows are shown
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, grd_cd)
);
comment on table ei_hour is 'Hourly-wage grades of a store; created with the store';

create table ml_1 (
    store_idx   text,  -- store key
    ml1_cd      text,  -- three-digit code of a POS menu or function button
    ml1_nm      text,  -- title shown in the level editor
    level1_auth text,  -- grade 1 may use it: '1' yes, '0' no
    level2_auth text,  -- grade 2 may use it: '1' yes, '0' no
    level3_auth text,  -- grade 3 may use it: '1' yes, '0' no
    level4_auth text,  -- grade 4 may use it: '1' yes, '0' no
    level5_auth text,  -- grade 5 may use it: '1' yes, '0' no
    level6_auth text,  -- grade 6 may use it: '1' yes, '0' no
    level1_secu text,  -- grade 1 must confirm it: '1' yes, '0' no
    level2_secu text,  -- grade 2 must confirm it: '1' yes, '0' no
    level3_secu text,  -- grade 3 must confirm it: '1' yes, '0' no
    level4_secu text,  -- grade 4 must confirm it: '1' yes, '0' no
    level5_secu text,  -- grade 5 must confirm it: '1' yes, '0' no
    level6_secu text,  -- grade 6 must confirm it: '1' yes, '0' no
    send_yn     text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, ml1_cd)
);
comment on table ml_1 is 'POS functions and the user levels that may use them; created with the store';

create table ei_working (
    store_idx   text,  -- ref ecm_store_info
    emp_no      text,  -- staff number; ref ei_employee
    wk_date     timestamp,  -- date of the punch
    wk_ymd      text,  -- 'YYYYMMDD'
    wk_datetime text,  -- time of the punch as text
    wk_cd       text,  -- '01' clock-in
    sum_flag    text  -- 'N' not yet summarised
);
create index on ei_working (store_idx, emp_no, wk_date);
create index on ei_working (store_idx, emp_no) where sum_flag = 'N';
comment on table ei_working is 'Clock-ins and clock-outs; written by the POS terminals';

create table ei_working_sum (
    store_idx     text,  -- ref ecm_store_info
    wkymd         text,  -- working day, 'YYYYMMDD'
    empno         text,  -- employee number (emp_no of ei_employee)
    emp_nm        text,
    id            text,  -- POS login
    workstarttime text,  -- clocked in, 'YYYY-MM-DD HH24:MI:SS'
    workendtime   text,  -- clocked out, 'YYYY-MM-DD HH24:MI:SS'
    outcnt        integer,  -- number of times out during the day
    outtime       integer,  -- minutes out
    intime        integer,  -- minutes in
    tottime       integer,  -- working time in minutes
    totsum        numeric,  -- pay of the day
    eia_amt       numeric  -- hourly wage applied
);
create index on ei_working_sum (store_idx, wkymd, empno);
create index on ei_working_sum (replace(left(workstarttime, 10), '-', ''));
comment on table ei_working_sum is 'Working time per employee and day; written by the POS terminals';

create table t_secom_person (
    juminno text,  -- resident number; personal data
    name    text,  -- name; 미등록 사용자 and 미등록사원 are never listed
    sabun   text  -- ref ecm_store_info
);
create index on t_secom_person (juminno);
create index on t_secom_person (sabun);
comment on table t_secom_person is 'Persons registered at the fingerprint reader; written by its service';

create table erp_secom (
    secom_idx   text,  -- key of the record
    work_date   date,  -- working day (date)
    store_idx   text,  -- ref ecm_store_info
    store_nm    text,  -- store name
    juminno     text,  -- ref t_secom_person
    name        text,  -- person
    time_cash   numeric,  -- hourly pay ("#,##0")
    time_gb     text,  -- kind of day as stored
    time_s_mg   text,  -- scheduled start 'HH:MM'
    time_e_mg   text,  -- scheduled end 'HH:MM'
    secom_s     text,  -- start read by the reader 'HH:MM'
    secom_e     text,  -- end read by the reader 'HH:MM'
    day_s       text,  -- start at day closing 'HH:MM'
    day_e       text,  -- end at day closing 'HH:MM'
    break_time  text,  -- break, 'HH:MM' (shown as '00:00' when empty)
    time_tot    text,  -- working hours (text)
    time_yg     text,  -- overtime hours (text)
    time_car    numeric,  -- transport allowance ("#,##0")
    create_date timestamp,
    update_date timestamp,
    primary key (secom_idx)
);
create index on erp_secom (store_idx, work_date);
create index on erp_secom (juminno, work_date);
comment on table erp_secom is 'Day records of the fingerprint reader; written by its service';

create table erp_secom_temp (
    group_idx  text,  -- key of one use of the screen
    juminno    text,  -- ref t_secom_person
    day1_start text,  -- day 1: planned start 'HH:MM'
    day2_start text,  -- day 2: planned start 'HH:MM'
    day3_start text,  -- day 3: planned start 'HH:MM'
    day4_start text,  -- day 4: planned start 'HH:MM'
    day5_start text,  -- day 5: planned start 'HH:MM'
    day6_start text,  -- day 6: planned start 'HH:MM'
    day7_start text,  -- day 7: planned start 'HH:MM'
    day1_end   text,  -- day 1: planned end 'HH:MM'
    day2_end   text,  -- day 2: planned end 'HH:MM'
    day3_end   text,  -- day 3: planned end 'HH:MM'
    day4_end   text,  -- day 4: planned end 'HH:MM'
    day5_end   text,  -- day 5: planned end 'HH:MM'
    day6_end   text,  -- day 6: planned end 'HH:MM'
    day7_end   text,  -- day 7: planned end 'HH:MM'
    db_change  text,  -- 'Y' once a value of the row was edited
    first_day  date,  -- day 1
    old_starts text[],  -- the seven starts as they were read or last stored
    old_ends   text[],  -- the same for the ends
    sabun      text  -- the store whose plan it is; ref ecm_store_info
);
create index on erp_secom_temp (group_idx, juminno);
comment on table erp_secom_temp is 'Work table: week plan of the fingerprint schedules; filled by sp_secom_insert_temp';

create table ac_master (
    store_idx text,  -- store or brand key
    acct_gb   text,  -- '1' cash in, '2' cash out
    acct_cd   text,  -- given by the database
    acct_nm   text,  -- name, at most 40 characters, trimmed; unique within kind and key, compared upper-cased
    aowner    text,  -- not used
    use_yn    text,  -- 'Y' in use, 'N' stopped (any other value)
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, acct_gb, acct_cd)
);
comment on table ac_master is 'Categories of cash in and cash out';

create table ac_detail (
    store_idx text,  -- store or brand key
    acct_gb   text,  -- '1' cash in, '2' cash out
    acct_cd   text,  -- category; ref ac_master
    det_cd    text,  -- assigned by the database; cash-in item '001' is the float and cannot be deleted
    det_nm    text,  -- name, at most 40 characters, trimmed; unique within its category, compared upper-cased
    aowner    text,  -- not used
    use_yn    text,  -- 'Y' in use
    send_yn   text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, acct_gb, acct_cd, det_cd)
);
comment on table ac_detail is 'Items of cash in and cash out';

create table ac_info (
    store_idx text,  -- ref ecm_store_info
    reg_dt    text,  -- day, 'YYYYMMDD'
    acct_gb   text,  -- '1' cash in, '2' cash out
    acct_cd   text,  -- account code, three characters; ref ac_master
    det_cd    text,  -- item code, three characters; ref ac_detail
    amt       numeric,  -- amount
    bigo      text  -- free memo, up to 80 characters
);
create index on ac_info (store_idx, reg_dt);
comment on table ac_info is 'Cash in and cash out entries; written by the POS terminals';
