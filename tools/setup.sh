# Sourced by ./play and ./check: installs what is missing on a Debian 12 machine, and builds.
packages="g++ cmake ninja-build pkg-config ccache mold git ca-certificates
  libsdl2-dev libsdl2-mixer-dev libgles-dev libegl-dev libgl1-mesa-dri libegl-mesa0
  libfreetype-dev libharfbuzz-dev libfribidi-dev libfontconfig-dev libpng-dev libjpeg-dev
  libcurl4-openssl-dev libsqlite3-dev libcrypto++-dev rapidjson-dev
  librsvg2-dev libcairo2-dev libfluidsynth-dev libsndfile1-dev fluidr3mono-gm-soundfont"

need() {
  local missing
  missing=$(printf '%s\n' "$@" | grep -vxF "$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p')" | tr '\n' ' ')
  [ -z "$missing" ] && return
  echo "Installing from Debian: $missing"
  local root=
  [ "$(id -u)" = 0 ] || root=sudo
  if [ -n "$root" ] && ! command -v sudo >/dev/null; then
    echo "This needs root once. Run as root: apt-get install $missing" >&2
    exit 1
  fi
  $root apt-get update -qq && $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null || {
    echo "Debian's packages could not be installed." >&2
    exit 1
  }
}

# build KIND "TARGETS" CMAKE-OPTIONS...: quiet unless it fails or takes a while
build() {
  local dir=build/$1 targets=$2 quiet=
  shift 2
  [ -t 1 ] || quiet=--quiet  # a log needs no progress
  export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
  [ -w "$HOME/." ] || export CCACHE_DIR=${CCACHE_DIR:-$PWD/build/ccache}  # services have no home to keep it in
  mkdir -p build
  (
    flock -n 9 || { echo "Waiting for another build like this."; flock 9; }
    # Begins anew in a folder that was renamed or copied, because CMake would go on building where it was first called.
    [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$dir/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$dir"
    mkdir -p "$dir"
    if [ ! -f "$dir/build.ninja" ]; then
      cmake -S . -B "$dir" -G Ninja "$@" >"$dir/configure.log" 2>&1 || { cat "$dir/configure.log" >&2; exit 1; }
    fi
    # shellcheck disable=SC2086
    cmake --build "$dir" ${JOBS:+-j "$JOBS"} --target $targets -- -k 0 $quiet
  ) 9>"$dir.lock" || exit 1
}
