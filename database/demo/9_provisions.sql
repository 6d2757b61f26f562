-- Whatever else every store and brand has.
call job_provision();
