# Sourced by ./play and ./test from the project's folder: installs what is missing and builds. With nothing to do, both
# take a moment.

packages=(
    build-essential cmake ninja-build ccache mold pkg-config
    libglfw3-dev libglew-dev libgl1-mesa-dri libimgui-dev libmozjs-102-dev libchipmunk-dev
    libvlc-dev vlc-plugin-base libvlc-bin libopenal-dev libsndfile1-dev libvorbis-dev libfreetype-dev
    libgif-dev libpng-dev libjpeg-dev libstb-dev rapidjson-dev libtomcrypt-dev zlib1g-dev libutfcpp-dev
    libgtest-dev libgmock-dev libbenchmark-dev xvfb xauth xdotool
    fonts-migmix fonts-liberation
)

install_packages() {
    if ! command -v apt-get >/dev/null; then
        echo "This is no Debian: the packages that tools/prepare.sh lists must be there already."
        return
    fi
    local missing as_root=""
    missing=$(comm -13 <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u) \
        <(printf '%s\n' "${packages[@]}" | sort))
    [[ -n $missing ]] || return 0
    ((EUID == 0)) || as_root=sudo
    echo "Installing" $missing
    $as_root apt-get update -q
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends \
        -o DPkg::Lock::Timeout=300 $missing
}

# build PRESET [TARGET...]
build() {
    local folder=build/$1
    [[ -f $folder/build.ninja ]] || cmake --preset "$1"
    ninja -C "$folder" "${@:2}"
}

install_packages
