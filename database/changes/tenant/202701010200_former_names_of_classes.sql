create table pi_former_name (
    brand_idx text, class_cd text, class_nm text, primary key (brand_idx, class_cd, class_nm));
