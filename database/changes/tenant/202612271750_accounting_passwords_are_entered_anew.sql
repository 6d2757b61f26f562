-- They were sealed in a way that is read no more.
update edm_franchise_duzon_iu set dzn_password = null where dzn_password like 'protected:%';
