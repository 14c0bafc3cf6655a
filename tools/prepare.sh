# ./play and ./test source this file in the project's folder. It installs missing packages and builds the program. With
# nothing to do, both take a moment.

packages=(
    build-essential cmake ninja-build ccache mold pkg-config
    libglfw3-dev libglew-dev libgl1-mesa-dri libsdl2-dev libimgui-dev libmozjs-102-dev libchipmunk-dev
    libvlc-dev vlc-plugin-base libvlc-bin libopenal-dev libsndfile1-dev libvorbis-dev libfreetype-dev
    vorbis-tools libgif-dev libpng-dev libjpeg-dev libstb-dev rapidjson-dev libtomcrypt-dev zlib1g-dev libutfcpp-dev
    libgtest-dev libgmock-dev libbenchmark-dev xvfb xauth xdotool
    fonts-migmix fonts-liberation python3
    ${also_needed-}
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

# After a build with sudo, some files can only be written with sudo.
take_back_build() {
    [[ -d build && -n $(find build ! -type l ! -writable -print -quit 2>&1) ]] || return 0
    echo "Some files in $PWD/build belong to another user, as they do after a start with sudo."
    [[ -O . ]] && sudo chown -hR "$(id -u):$(id -g)" build && return
    echo "Remove that folder, or make a clone of your own." >&2
    exit 1
}

# build PRESET [TARGET...]
build() {
    local folder=build/$1 built_from
    # The build of a moved or copied clone still names the old place, and would build the files there.
    built_from=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [[ -f $folder/build.ninja && $built_from -ef . ]] || cmake --fresh --preset "$1"
    # Silent when there is nothing to do.
    ninja -C "$folder" "${@:2}" | sed -u '/^ninja: Entering/d; /Re-checking globbed/d; /^ninja: no work/d'
}

install_packages
take_back_build
