# Shared by `play`, `serve` and `check`: installs missing packages, configures and builds.
# Sourced from the project's root; every step says in plain words what it does.

say() { printf '%s\n' "$*" >&2; }

# Shows how far the packages are: one line that changes on a terminal.
show_packages() {
    local kind percent
    while IFS=: read -r kind _ percent _; do
        case $kind in
            dlstatus) kind=downloaded ;;
            pmstatus) kind=installed ;;
            *) continue ;;
        esac
        [ ! -t 2 ] || printf '\r\033[K%s%% %s' "${percent%%.*}" "$kind" >&2
    done
    [ ! -t 2 ] || printf '\r\033[K' >&2
}

# install_packages [PACKAGE...]: those of tools/packages.txt, and these
install_packages() {
    command -v dpkg-query >/dev/null || return 0  # not Debian or Ubuntu: the packages are the user's affair
    local wanted missing
    wanted=$(grep -v '^#' tools/packages.txt | tr '\n' ' ')$*
    # shellcheck disable=SC2086
    missing=$({ dpkg-query -W -f '${Package} ${db:Status-Status}\n' $wanted 2>/dev/null || true; } |  # fails for new names
        awk -v wanted="$wanted" '$2 == "installed" { have[$1] } END { n = split(wanted, w); for (i = 1; i <= n; i++) if (!(w[i] in have)) print w[i] }')
    [ -n "$missing" ] || return 0
    say "Installing $(echo "$missing" | wc -w) packages that the game is built with (once):" $missing
    local root=""
    if [ "$(id -u)" != 0 ]; then
        root=sudo
        command -v sudo >/dev/null || { say "That needs root rights. As root, run:  apt-get install" $missing; return 1; }
    fi
    $root apt-get update -qq || say "The list of packages could not be renewed; trying with the old one."
    # shellcheck disable=SC2086
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends -o APT::Status-Fd=1 $missing |
        show_packages
}

# prepare PRESET: packages, and the build folder of that preset, anew where the whole folder was moved or copied
prepare() {
    install_packages
    local preparedIn
    preparedIn=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$1/CMakeCache.txt" 2>/dev/null || true)
    [ ! -f "build/$1/build.ninja" ] || [ ! "$preparedIn" -ef . ] || return 0
    say "Preparing the $1 build in build/$1 ..."
    rm -f "build/$1/build.ninja"  # or a folder whose preparing failed would pass for prepared
    cmake --fresh --preset "$1" >"build/$1/configure.log" 2>&1 || { cat "build/$1/configure.log" >&2; return 1; }
}

# Shows what ninja does: one line that changes on a terminal, nothing when there was nothing to do.
show_progress() {
    local line started=""
    while IFS= read -r line; do
        case $line in
            "ninja: Entering"* | "ninja: no work"* | *"Re-checking globbed"* | *"Re-running CMake"* | "-- "*) continue ;;
        esac
        [ -n "$started" ] || say "Building what is missing. The first time takes some minutes, later ones seconds."
        started=yes
        if [ ! -t 2 ]; then
            say "$line"
        elif [[ $line == "["* ]]; then
            printf '\r\033[K%.100s' "$line" >&2
        else
            printf '\r\033[K%s\n' "$line" >&2
        fi
    done
    [ -z "$started" ] || [ ! -t 2 ] || printf '\r\033[K' >&2
}

# build PRESET [TARGET...]; JOBS limits how many compilers run at once
build() {
    local preset=$1 target
    shift
    # In somebody else's folder, what he has built is used as it is.
    if ! { mkdir -p "build/$preset" && [ -w "build/$preset" ]; } 2>/dev/null; then
        for target in "$@"; do
            [ -x "build/$preset/bin/$target" ] ||
                { say "$target isn't built yet, and only $(stat -c %U .) may write in $PWD."; return 1; }
        done
        return 0
    fi
    (   # one at a time: two builds in one folder spoil each other's files
        flock -n 9 || { say "Another build is at work in build/$preset; this one follows it."; flock 9; }
        prepare "$preset"
        ninja -C "build/$preset" -j "${JOBS:-$(nproc)}" "$@" 2>&1 | show_progress
    ) 9>"build/$preset/lock"
}
