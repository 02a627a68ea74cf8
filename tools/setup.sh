# Sourced by ./play, ./test, fuzz/run and other tools: installs the packages that the project needs, and configures its
# build folders.
cd "$(dirname "${BASH_SOURCE[0]}")/.."

fail() { # code, line
    echo "$2" >&2
    exit "$1"
}

packages="g++ clang-format cmake ninja-build ccache mold pkg-config libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev
    librecast-dev rapidjson-dev libsodium-dev libcurl4-openssl-dev zlib1g-dev libgtest-dev fonts-dejavu-core
    fonts-noto-core fonts-noto-cjk fonts-cherrybomb"

install_packages() {
    local package missing="" sudo=""
    for package in $packages; do
        [ -e "/var/lib/dpkg/info/$package.list" ] || ls "/var/lib/dpkg/info/$package:"*.list >/dev/null 2>&1 || missing+=" $package"
    done
    [ -n "$missing" ] || return 0
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail 1 "These packages are missing, and installing them needs root or sudo:$missing"
        sudo="sudo"
    fi
    echo "Installing$missing"
    $sudo apt-get update -qq || fail 1 "The list of packages cannot be read"
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null ||
        fail 1 "These packages cannot be installed:$missing"
}

# `BUILD=dir` uses another build folder, for parallel builds: BUILD=build-mine ./test Data
configure() { # release or sanitize
    folder=${BUILD:-build}/$1
    if [ -e "$folder/build.ninja" ]; then
        ninja -C "$folder" build.ninja >/dev/null 2>&1 || fail 1 "The build cannot be set up: see cmake $folder"
        return # with the modules that have come since
    fi
    local options=""
    [ "$1" = sanitize ] && options="-DSANITIZE=ON"
    cmake -S . -B "$folder" -G Ninja $options >/dev/null || fail 1 "The build cannot be set up"
}

# Prints nothing when everything is up to date.
build() { # targets
    (set -o pipefail; ninja -C "$folder" "$@" | sed -u '/^ninja: \(Entering\|no work\)/d; /Re-checking globbed/d') ||
        fail 1 "The build failed"
}
