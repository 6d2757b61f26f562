-- When the line to the directory dies, both sides give up what they hold after twenty seconds, as programs do. Upgrades
-- repeat this.
do $$
begin
    alter server directory options (
        add keepalives_idle '10', add keepalives_interval '3', add tcp_user_timeout '20000',
        add options '-c tcp_keepalives_idle=10 -c tcp_keepalives_interval=3 -c tcp_user_timeout=20000');
exception when duplicate_object then null;
end $$;
