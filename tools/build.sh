# Shared by ./run, ./serve and ./test: installs missing packages, then builds.
# usage: build FOLDER TARGET [cmake options]     FOLDER is one in build/

install_missing() {
    local missing
    missing=$(comm -23 <(sort packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | awk '$1 == "installed" { print $2 }' | sort -u))
    [ -z "$missing" ] && return
    echo "Installing:" $missing
    local root=""
    [ "$(id -u)" = 0 ] || root=sudo
    $root apt-get update -q || true # one of several sources may be gone
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends \
        -o DPkg::Lock::Timeout=300 $missing
}

# A folder that was copied or moved with its project still names the old place.
forget_foreign() {
    local home
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null) || return 0
    [ "$home" -ef . ] && return
    echo "$1 was built for $home: building anew"
    rm -rf "$1"
}

# After a build as root the user can't go on with what it left.
check_owner() {
    local closed
    closed=$(find build ! -writable -print -quit 2>/dev/null) || true # another build takes files away meanwhile
    [ -z "$closed" ] && return
    echo "You can't write to $closed, which belongs to $(stat -c %U "$closed"). Remove build/, or take it over:" >&2
    echo "    sudo chown -R $(id -un) $(printf %q "$PWD/build")" >&2
    exit 1
}

# How many compilers or tests run at once: one for each core, if there is room. The largest take 1.4 GB.
count_jobs() {
    awk -v cores="$(nproc)" '/^MemAvailable/ { room = int($2 / 1400000) }
        END { print room < 1 ? 1 : room < cores ? room : cores }' /proc/meminfo
}

# In a subshell, which holds the lock as long as it lasts: two builds at once would break each other.
build() (
    cd "$(dirname "${BASH_SOURCE[0]}")/.."
    local folder=build/$1 target=$2
    shift 2
    mkdir -p build
    check_owner
    exec 9> build/lock
    flock -n 9 || { echo "Waiting for another build to end"; flock 9; } || true # some drives know no locks
    install_missing
    forget_foreign "$folder"
    [ -f "$folder/build.ninja" ] || CXX=g++ cmake -S . -B "$folder" -G Ninja "$@"
    # Packages that were damaged or lost since are made anew.
    (cd "$folder" && sha1sum --status -c content.stamp 2>/dev/null) || rm -f "$folder/content.stamp"
    cmake --build "$folder" --target $target --parallel "$(count_jobs)"
)
