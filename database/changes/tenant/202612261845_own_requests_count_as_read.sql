-- The demo's store had its own request in its list as an unread one from itself.
update erp_notice_list l set from_franchise_or_store_idx = head.to_franchise_or_store_idx, read_count = 1
from erp_notice_list head
where head.notice_idx = l.notice_idx and head.franchise_or_store = '1' and l.franchise_or_store = '2'
  and l.from_franchise_or_store_idx = l.to_franchise_or_store_idx;
