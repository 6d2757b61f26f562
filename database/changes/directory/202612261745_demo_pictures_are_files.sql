-- The pictures of the chain to try were held in their paths.
update msg_mms_contents set file_path = 'Mms', file_name = 'sample' || (ascii(right(mms_idx, 1)) % 4 + 1) || '.jpg'
where file_path = 'data:image';
