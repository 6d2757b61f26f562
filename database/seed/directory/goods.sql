-- The columns of goods that a label may show.
insert into edm_barcode_form (form_type, seq_no, field_code, field_name, is_barcode, is_number)
select 'GOOD_BARCODE', *
from (values (1, 'PROD_NM', '상품명', 'N', 'N'), (2, 'BCD_NO', '바코드', 'Y', 'N'), (3, 'SAL_TOT_AMT', '판매가', 'N', 'Y'),
             (4, 'PROD_CD', '상품코드', 'N', 'N'), (5, 'PROD_EN_NM', '영문명칭', 'N', 'N'), (6, 'SPEC', '규격', 'N', 'N'),
             (7, 'ORG_CD', '원산지', 'N', 'N'), (8, 'MFR_CD', '생산지', 'N', 'N'), (9, 'COLOR', '색상', 'N', 'N'),
             (10, 'PI_SIZE', '사이즈', 'N', 'N'), (11, 'WT', '중량', 'N', 'Y'), (12, 'CALORY', '칼로리', 'N', 'Y')) item;
