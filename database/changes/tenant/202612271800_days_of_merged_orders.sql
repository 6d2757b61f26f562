update erp_store_balju o set ipgo_date = null
from erp_store_balju_add_his h
where h.balju_idx = o.balju_idx and o.jeonpyo_state <> 'C' and o.ipgo_date < h.work_date;
