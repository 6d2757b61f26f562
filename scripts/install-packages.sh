# usage, as root: bash install-packages.sh PACKAGES...
# Only their programs are wanted: no service starts, now or with the machine, and PostgreSQL gets no cluster.
set -euo pipefail

temporary=()
trap 'rm -f "${temporary[@]}"' EXIT

# for_now FILE TEXT: a file that is there already is the administrator's, and holds.
for_now() {
    [ ! -e "$1" ] || return 0
    temporary+=("$1")
    mkdir -p "$(dirname "$1")"
    echo "$2" >"$1"
    chmod 755 "$1"
}
for_now /usr/sbin/policy-rc.d $'#!/bin/sh\nexit 101'
for_now /etc/postgresql-common/createcluster.d/darevodu.conf 'create_main_cluster = false'

DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "$@"
[[ " $* " != *" vsftpd "* ]] || update-rc.d vsftpd disable
[[ " $* " != *" cups-daemon "* ]] || update-rc.d cups disable
