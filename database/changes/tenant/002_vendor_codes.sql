create sequence cm_vendor_code maxvalue 999999;
