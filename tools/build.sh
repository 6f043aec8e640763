# Shared by ./run and ./test: installs missing packages, then builds.
# usage: build FOLDER TARGET [cmake options]

install_missing() {
    local missing
    missing=$(comm -23 <(sort packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | awk '$1 == "installed" { print $2 }' | sort -u))
    [ -z "$missing" ] && return
    echo "Installing:" $missing
    local root=""
    [ "$(id -u)" = 0 ] || root=sudo
    $root apt-get update -q
    DEBIAN_FRONTEND=noninteractive $root apt-get install -y -q --no-install-recommends $missing
}

# A folder that was copied or moved with its project still names the old place.
forget_foreign() {
    local home
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null) || return 0
    [ "$home" = "$(pwd -P)" ] && return
    echo "$1 was built for $home: building anew"
    rm -rf "$1"
}

build() {
    local folder=$1 target=$2
    shift 2
    install_missing
    forget_foreign "$folder"
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@"
    # Packages that were damaged or lost since are made anew.
    (cd "$folder" && sha1sum --status -c content.stamp 2>/dev/null) || rm -f "$folder/content.stamp"
    cmake --build "$folder" --target $target
}
