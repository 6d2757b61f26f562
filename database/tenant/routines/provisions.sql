-- Rows that windows change or offer, but never create. A table is filled only while the owner has nothing in it, so
-- all this can be repeated, and what somebody has deleted stays away.

create function lacks(list regclass, owner text) returns boolean language plpgsql stable as $$
declare
    is_empty boolean;
begin
    execute format('select not exists (select from %s where store_idx = $1)', list) into is_empty using owner;
    return is_empty;
end $$;

-- Ten floors, each with the 54 slots of the standard grid: new tables take a free one.
create procedure provision_seats(owner text) language plpgsql set search_path from current as $$
begin
    if lacks('fi_master', owner) then
        insert into fi_master (store_idx, floor, use_yn, send_yn)
        select owner, n, case n when 1 then 'Y' else 'N' end, 'N' from generate_series(1, 10) n;
    end if;
    if lacks('fi_design', owner) then
        insert into fi_design (store_idx, floor, floor_nm, st_x, st_y, width, height, clipart_cd, use_yn, send_yn)
        select owner, floor, floor || '층', floor * 66 - 60, 640, 60, 59, 1, use_yn, 'N' from fi_master where store_idx = owner;
    end if;
    if lacks('ti_master', owner) then
        insert into ti_master (store_idx, floor, tbl_no, tbl_nm, tbl_gb, virtual, use_yn, send_yn)
        select owner, n, to_char(slot, 'FM000'), '테이블 ' || slot, '1', 'N', 'N', 'N'
        from generate_series(1, 10) n, generate_series(n * 100 - 99, n * 100 - 46) slot;
    end if;
    if lacks('ti_design', owner) then
        insert into ti_design (store_idx, floor, tbl_no, design_style_cd, color_style_cd, width, height, st_x, st_y,
                               color1, color2, color3, color4, color5, color6, use_yn, send_yn)
        select owner, floor, tbl_no, '01', '01', 131, 66, 6, 18, 0, 0, 0, 0, 0, 0, use_yn, 'N'
        from ti_master where store_idx = owner;
    end if;
    -- Deliveries have numbers instead of seats. Lists of bills leave out a number that isn't here.
    if not exists (select from ti_master where store_idx = owner and length(tbl_no) > 3) then
        insert into ti_master (store_idx, floor, tbl_no, tbl_nm, tbl_gb, virtual, use_yn, send_yn)
        select owner, 11, n::text, '배달 ' || n - 1000, '1', 'Y', 'Y', 'N' from generate_series(1000, 1999) n;
    end if;
end $$;

-- Discount groups with the codes that no window enters, the float of the cash drawer, and the names by which profit and loss
-- knows what was bought from it.
create procedure provision_codes(owner text) language plpgsql set search_path from current as $$
begin
    if lacks('dc_groupcode', owner) then
        insert into dc_groupcode (store_idx, dcgrp_cd, dcgrp_nm, sep_cd, user_sw, use_yn, send_yn)
        select owner, *, 'Y', 'N'
        from (values ('0001', '제휴', 'ASSO', 0), ('0002', '쿠폰', 'COUP', 0), ('0003', '회원등급', 'USER', 1)) g;
    end if;
    if lacks('dc_code', owner) then
        insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq, use_sw, use_yn, send_yn, upd_dt)
        select owner, '0001', *, 0, 'N', 'N', sysdate()
        from (values ('900016', '페이코', 17), ('900026', '모바일결제', 27), ('900070', '스탬프', 71)) c;
    end if;
    if lacks('ac_master', owner) and lacks('ac_detail', owner) then
        insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm, use_yn, send_yn)
        select owner, *, 'Y', 'N' from (values ('1', '001', '시재'), ('2', '001', '본사공급'), ('2', '002', '점포자재구입')) a;
        insert into ac_detail (store_idx, acct_gb, acct_cd, det_cd, det_nm, use_yn, send_yn)
        values (owner, '1', '001', '001', '준비금', 'Y', 'N');
    end if;
end $$;

-- What can be connected to a till: kinds of devices, their models, and what they put out.
create procedure provision_devices(owner text) language plpgsql set search_path from current as $$
begin
    if not (lacks('ss_device', owner) and lacks('ss_device_model', owner) and lacks('ss_device_option', owner)
            and lacks('ss_device_config', owner)) then
        return;
    end if;
    insert into ss_device (store_idx, dvc_no, dvc_nm, dvc_seq, dvc_cd)
    select owner, * from (values ('001', '프린터', 1, 'PRINTER'), ('002', '카드단말기', 2, 'CARD'), ('003', '저울', 3, 'SCALE')) d;
    insert into ss_device_model (store_idx, dvcm_no, dvcm_nm, dvcm_dvc_no)
    select owner, * from (values ('001', '감열 프린터', '001'), ('002', '도트 프린터', '001'), ('003', 'IC 단말기', '002'),
                                 ('004', '전자 저울', '003')) m;
    insert into ss_device_option (store_idx, dvco_no, dvco_dvc_cd, dvco_nm)
    select owner, * from (values ('001', 'PORT', '시리얼'), ('002', 'USB', 'USB'), ('003', 'LAN', '네트워크')) o;
    insert into ss_device_config (store_idx, dvcc_no, dvcc_dvcm_no, dvcc_dvco_no)
    select owner, * from (values ('001', '001', '001'), ('002', '001', '002'), ('003', '001', '003'), ('004', '002', '001'),
                                 ('005', '003', '001'), ('006', '003', '002'), ('007', '004', '001')) c;
    insert into bf_kind (store_idx, kind_cd, kind_nm, kind_gb, kind_seq, kind_type)
    select owner, * from (values ('001', '영수증', 'PRINTER', 1, null), ('002', '주방주문서', 'PRINTER', 2, 'KITCHEN'),
                                 ('003', '고객주문서', 'PRINTER', 3, null), ('004', '카드승인', 'CARD', 1, null),
                                 ('005', '중량', 'SCALE', 1, null)) k
    on conflict do nothing;
end $$;

-- The options of the tills, by page and position, and who may use which of their functions.
create procedure provision_options(owner text) language plpgsql set search_path from current as $$
begin
    if lacks('ss_option', owner) then
        insert into ss_option (store_idx, option_idx, set_gb_cd, set_cd, au_grade, set_nm, check_radio, use_yn)
        select owner, page || place, page, place, '01', caption, radio, 'Y'
        from (values ('01', '01', '선불제 (주문과 함께 계산)', 1), ('01', '02', '후불제 (테이블 주문)', 1),
                     ('01', '03', '개점시 준비금 입력', 0), ('01', '13', '통합회원 사용', 0),
                     ('02', '01', '주문시 객수 입력', 0), ('02', '02', '주문 취소시 사유 입력', 0),
                     ('03', '01', '배달 주문시 배달원 지정', 0),
                     ('04', '01', '계산시 영수증 출력', 0), ('04', '02', '현금 계산시 현금영수증 확인', 0),
                     ('05', '01', '마감시 시재 입력', 0), ('05', '02', '마감시 정산서 출력', 0)) o (page, place, caption, radio);
    end if;
    -- Also for a terminal or an option that came later.
    insert into ss_option_pos (store_idx, op_idx, op_pos_no, op_set_yn, send_yn)
    select owner, o.option_idx, t.pos_no, case when (o.set_gb_cd, o.set_cd) = ('01', '01') then 'Y' else 'N' end, 'N'
    from ss_option o join ss_master t using (store_idx)
    where store_idx = owner
    on conflict do nothing;

    -- Management is for the first two grades.
    if lacks('ml_1', owner) then
        insert into ml_1 (store_idx, ml1_cd, ml1_nm, level1_auth, level2_auth, level3_auth, level4_auth, level5_auth, level6_auth,
                          level1_secu, level2_secu, level3_secu, level4_secu, level5_secu, level6_secu, send_yn)
        select owner, to_char(base + n, 'FM000'), title, '1', '1', staff, staff, staff, staff, '0', '0', '0', '0', '0', '0', 'N'
        from (values (0, '0', '{매장정보, 사용자관리, 상품분류, 상품관리, 세트상품, 선택메뉴, 터치키설정, 좌석키설정, 기능키설정, 할인코드, 취소사유,
                                입출금계정, 간편주소, 주변장치, 주방프린터, 영수증설정, 옵션설정, 시급설정, 회원관리, 자료수신, 자료송신}'::text[]),
                     (100, '1', '{개점, 판매, 배달, 예약, 중간정산, 마감, 입출금, 외상관리, 근태등록, 영수증조회, 매출조회, 상품매출,
                                  시간대매출, 카드승인내역, 취소내역, 발주}'),
                     (200, '1', '{주문취소, 전체취소, 반품, 할인, 서비스, 단가변경, 돈통열기, 자리이동, 재출력}')) m (base, staff, titles),
             unnest(titles) with ordinality t (title, n);
    end if;
end $$;

-- Receipt, order sheet and kitchen sheet print every line, none of them large or shaded.
create procedure provision_receipt_forms(store text) language plpgsql set search_path from current as $$
declare
    form record;
begin
    for form in values ('ss_print_useoption', 'Y'), ('ss_print_fontoption', 'N'), ('ss_print_shadowoption', 'N') loop
        continue when not lacks(form.column1::regclass, store);
        execute format($q$insert into %1$I
                          select r.* from unnest(array['영수증', '고객주문서', '주방주문서']) with ordinality s (title, n),
                               jsonb_populate_record(null::%1$I,
                                                     (select jsonb_object_agg('no' || line, $2) from generate_series(1, 26) line)
                                                     || jsonb_build_object('store_idx', $1, 'maintitle', n, 'title', title)) r$q$,
                       form.column1)
        using store, form.column2;
    end loop;
end $$;

-- All that a store needs, or a brand for the set that head office keeps.
create procedure provision_store(owner text) language plpgsql set search_path from current as $$
declare
    store directory.ecm_store_info;
begin
    perform pg_advisory_xact_lock(hashtext('provision'), hashtext(current_schema()));
    select * into store from directory.ecm_store_info where store_idx = owner;
    if found then
        if lacks('ss_master', owner) then
            insert into ss_master (store_idx, pos_no, pos_nm, aff_nm) values (owner, '001', '카운터', store.store_nm);
        end if;
        insert into cm_store (store_idx, store_cd, store_nm, ceo_nm, biz_no, tel_no, cp_no, zip_no, addr, email_addr, send_yn)
        values (owner, owner, store.store_nm, store.ceo_nm, store.biz_no, store.tel_no, store.cp_no, store.zip_no, store.addr,
                store.email_addr, 'N')
        on conflict do nothing;
        if lacks('os_order_changed', owner) then
            insert into os_order_changed (store_idx, functionkey_sw) values (owner, '0');
        end if;
        if lacks('ei_hour', owner) then
            insert into ei_hour (store_idx, grd_cd, grd_nm, grd_amt, use_yn, send_yn)
            select owner, '0' || grade, grade || '등급', 0, 'Y', 'N' from generate_series(1, 6) grade;
        end if;
        if lacks('erp_barcode_information', owner) then
            insert into erp_barcode_information
                (store_idx, bar_kind, bar_name, bar_top, bar_height, bar_mat_yn, bar_mat_x, bar_mat_y, bar_sale_x, bar_sale_y,
                 bar_consumer_x, bar_consumer_y, bar_line_yn, bar_line_x)
            values (owner, '01', '기본 라벨', 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0);
        end if;
        if lacks('erp_maintenance_fee_info', owner) then
            insert into erp_maintenance_fee_info (store_idx, maintenance_idx, maintenance_nm, maintenance_type)
            select owner, * from (values ('000', '카드수수료', '1'), ('001', '급여', '2'), ('002', '기타', '2')) i;
        end if;
        call provision_receipt_forms(owner);
    end if;
    call provision_seats(owner);
    call provision_codes(owner);
    call provision_devices(owner);
    call provision_options(owner);
end $$;

-- The maker enters franchises, brands, stores and terminals in the directory and the tables; this gives them the rest.
create procedure job_provision() language plpgsql set search_path from current as $$
declare
    franchises constant text[] := array(select franchise_idx from home_franchise);
    owner text;
begin
    insert into erp_message_master (franchise_idx, msg_code, fran_or_store, note_text, max_count, use_yn)
    select unnest(franchises), 'STOREBALJU', 'F', '주문 전 안내', 200, 'Y'
    on conflict do nothing;
    insert into erp_store_banpum_reason_link (franchise_idx, minor_cd, minor_nm)
    select franchise, code, name
    from unnest(franchises) franchise,
         (values ('01', '파손'), ('02', '유통기한 임박'), ('03', '오배송'), ('04', '품질 불량'), ('05', '기타')) r (code, name)
    where not exists (select from erp_store_banpum_reason_link where franchise_idx = franchise)
    on conflict do nothing;
    insert into erp_jaje_master_bill_info (franchise_idx, option_type, print_bill_code)
    select franchise, 1, '001' from unnest(franchises) franchise
    where not exists (select from erp_jaje_master_bill_info where franchise_idx = franchise and option_type = 1)
    on conflict do nothing;
    -- Materials may be older than the centre. Their editor offers no other choice either.
    update ecm_jaje_master m set center_code = c.code
    from (select franchise_idx, min(center_code) from ecm_controlcenter
          where franchise_idx = any (franchises) group by franchise_idx having count(*) = 1) c (franchise_idx, code)
    where m.franchise_idx = c.franchise_idx and m.center_code is null;
    for owner in select brand_idx from directory.ecm_brand where franchise_idx = any (franchises)
                 union all
                 select store_idx from home_store
                 order by 1 loop
        call provision_store(owner);
    end loop;
end $$;
