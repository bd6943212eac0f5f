# Sourced by the scripts in the root folder: which packages of Debian 12 they need, and the build.
# shellcheck shell=bash disable=SC2034
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

game_packages=(
  clang-16 cmake ninja-build ccache mold pkg-config
  nlohmann-json3-dev libglm-dev libasio-dev libcurl4-openssl-dev libssl-dev ca-certificates libcpp-httplib-dev
  libpugixml-dev libsqlite3-dev libsqlitecpp-dev libcli11-dev
  libxlsxwriter-dev libfmt-dev libspdlog-dev libgtest-dev libgmock-dev libbenchmark-dev
  libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libepoxy-dev libegl1 libgl1-mesa-dri fonts-noto-cjk
)
test_packages=(clang-format clang-tidy-16)

# Installs those of the given packages that are missing.
need() {
  local missing=() installed name
  installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' "$@" 2>/dev/null || true)
  for name in "$@"; do
    grep -qxF "$name installed" <<<"$installed" || missing+=("$name")
  done
  ((${#missing[@]})) || return 0
  if ((EUID != 0)); then
    local install="apt-get update && apt-get install -y --no-install-recommends ${missing[*]}" as_root="su -c"
    if command -v sudo >/dev/null; then as_root="sudo sh -c"; fi
    echo "Some packages are missing. Please type this line once, then start again:" >&2
    echo "  $as_root '$install'" >&2
    exit 1
  fi
  echo "Installing ${missing[*]}" >&2
  apt-get update -q >&2
  DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}" >&2
}

# build PRESET [TARGET...]; without targets everything.
build() {
  local preset=$1
  shift
  if [[ $PWD == *[]\[\"\#\;\<\>\|\\]* ]]; then
    echo "CMake can't build in '$PWD': please give it a name without any of [ ] < > \" # ; | \\" >&2
    exit 1
  fi
  usable "build/$preset" || cmake --fresh --preset "$preset" >&2
  ninja -C "build/$preset" "$@" >&2
}

# Whether Ninja can go on in this build. It wouldn't notice that the folder was copied or moved and still builds the old
# one, nor headers of an upgraded package, whose files are older than what was built with them.
usable() {
  local source headers=$1/CMakeFiles/engine.dir/cmake_pch.hxx.pch
  [[ $1/build.ninja -nt CMakePresets.json ]] || return
  source=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt")
  [[ $source -ef . ]] || return
  [[ ! -e $headers || -z $(find /var/lib/dpkg/info -name '*-dev*.list' -newer "$headers" -print -quit) ]]
}
