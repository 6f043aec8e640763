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
    $root apt-get update -qq
    DEBIAN_FRONTEND=noninteractive $root apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

build() {
    local folder=$1 target=$2
    shift 2
    install_missing
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@"
    cmake --build "$folder" --target $target
}
