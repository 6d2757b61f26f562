update ti_master set tbl_nm = '테이블 ' || ltrim(tbl_no, '0'), send_yn = 'N'
where virtual = 'N' and use_yn is distinct from 'Y' and coalesce(trim(tbl_nm), '') = '';
