delete from pi_master_history where virtual = 'Y';
