# What run, test and bench share: they install the packages that are missing on Debian 12 or 13, and build.
cd "$(dirname "${BASH_SOURCE[0]}")/.."

build_packages="g++ cmake ninja-build ccache mold pkg-config qt6-base-dev qt6-svg-dev qt6-charts-dev
    libpq-dev libcurl4-openssl-dev libcups2-dev libzip-dev libsodium-dev libxlsxwriter-dev libzint-dev libmspack-dev
    libxcb1-dev qt6-webengine-dev libgtest-dev libgmock-dev"
run_packages="libqt6sql6-odbc tdsodbc libqt6webenginecore6-bin
    qt6-translations-l10n fonts-nanum xdg-utils"
test_packages="odbc-postgresql libreoffice-calc-nogui libreoffice-writer-nogui poppler-utils gcab vsftpd openssl zbar-tools
    cups-daemon cups-filters-core-drivers"
if grep -qs 'VERSION_ID="12"' /etc/os-release; then # later ones have them in qt6-base-dev and fonts-nanum
    build_packages+=" libqt6opengl6-dev" run_packages+=" postgresql-15 fonts-nanum-coding"
else
    run_packages+=" postgresql"
fi

fail() {
    echo "$*" >&2
    exit 1
}

# quietly SENTENCE LOG COMMAND...: shows the sentence and the reason when the command fails, else nothing.
quietly() {
    local sentence=$1 log=build/$2
    shift 2
    mkdir -p build || fail "The folder $PWD can't be written."
    LANGUAGE=C "$@" >"$log" 2>&1 </dev/null && return
    grep -aE ': error|Error at|^E:|No space left|Killed' "$log" | head -5 >&2 || true
    fail "$sentence The rest is in $log."
}

foreign=$(find build ! -type l ! -writable ! -name install_manifest.txt -print -quit 2>/dev/null || true)
[ -z "$foreign" ] || fail "$PWD/$foreign belongs to another user, perhaps since \"sudo ./run\". Delete the folder: sudo rm -r build"

install_packages() {
    local installed package missing=() administrator=()
    installed=" $(dpkg-query -W -f '${Package}:${db:Status-Status} ' "$@" 2>/dev/null || true)"
    for package in "$@"; do
        [[ $installed == *" $package:installed "* ]] || missing+=("$package")
    done
    [ ${#missing[@]} = 0 ] && return
    command -v apt-get >/dev/null || fail "This needs Debian 12 or 13 with the packages ${missing[*]}."
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null ||
            fail "Run as administrator: apt-get update && bash $PWD/scripts/install-packages.sh ${missing[*]}"
        administrator=(sudo)
    fi
    echo "Installing ${#missing[@]} packages ..."
    "${administrator[@]}" true || exit # asks for the password
    quietly "The list of packages can't be fetched: is there a network?" packages.log "${administrator[@]}" apt-get update
    quietly "These packages can't be installed: ${missing[*]}." packages.log "${administrator[@]}" \
        bash scripts/install-packages.sh "${missing[@]}"
}

# configure FOLDER CMAKE-OPTIONS...
configure() {
    local folder=build/$1 options
    shift
    options="$PWD $*" # a moved checkout is set up again
    [ -f "$folder/build.ninja" ] && [ "$(cat "$folder/options" 2>/dev/null)" = "$options" ] && return
    quietly "The build can't be set up." cmake.log cmake --fresh -G Ninja -B "$folder" "$@"
    echo "$options" >"$folder/options"
}

# Runs ninja, and tells on descriptor 3 how far it is: on a terminal in one line, else in a new one every minute.
ninja_with_progress() {
    NINJA_STATUS='[%f/%t] ' ninja "$@" | {
        local line step='' told=$SECONDS
        while IFS= read -r line; do
            printf '%s\n' "$line"
            [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]] || continue
            step="step ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}"
            if [ -t 3 ]; then
                printf '\r%s\e[K' "$step" >&3
            elif ((SECONDS - told >= 60)); then
                echo "$step" >&3
                told=$SECONDS
            fi
        done
        [ ! -t 3 ] || printf '\r\e[K' >&3
    }
    return "${PIPESTATUS[0]}"
}

# build FOLDER TARGETS...
build() {
    local folder=build/$1
    shift
    [ -z "$(find CMakeLists.txt src tests database -newer "$folder/built" -print -quit 2>&1)" ] ||
        echo "Building; the first time this takes some minutes ..."
    quietly "The build failed." ninja.log ninja_with_progress -C "$folder" "$@" 3>&1
    touch "$folder/built"
}
