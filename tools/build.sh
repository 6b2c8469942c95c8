# Used by ./play, ./test and package/build. Installs missing packages, and builds the programs that are named. If nothing
# has changed, that takes seconds.
# JOBS=3 in the environment limits the processes for building and testing.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

missing=$(comm -13 <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u) \
    <(sort -u tools/packages.txt))
if [ -n "$missing" ]; then
    install="apt-get install -y --no-install-recommends $(echo $missing)"
    if [ "$(id -u)" != 0 ]; then
        echo "Some packages are missing. Install them with this command, then start again:"
        echo "  sudo sh -c 'apt-get update && $install'"
        exit 1
    fi
    echo "Installing packages ..."
    export DEBIAN_FRONTEND=noninteractive
    log=$(mktemp)
    { apt-get -o DPkg::Lock::Timeout=300 update && apt-get -o DPkg::Lock::Timeout=300 ${install#apt-get }; } \
        >"$log" 2>&1 </dev/null || { tail -20 "$log"; echo "installing packages failed"; exit 1; }
    rm -f "$log"
fi

# Lists the sources that are compiled on their own: all that had uncommitted changes at any build here. The others are joined
# (see tools/join.cmake). A joined source may use names of its neighbours by mistake. To find that, APART=40 in the
# environment also compiles the 40 latest changed sources on their own, and 40 others in turn.
set_apart() {
    touch build/apart.txt
    {
        git status --porcelain -uall -- src tests | sed 's/^...//'
        if [ -n "${APART:-}" ]; then
            git log --format= --name-only -- 'src/*.cpp' | awk '!seen[$0]++' | head -n "$APART"
            git ls-files 'src/*.cpp' | awk -v turn="$(git rev-list --count HEAD)" -v most="$APART" \
                '{ all[NR] = $0 } END { for (i = 1; i <= most; ++i) print all[(turn * most + i) % NR + 1] }'
        fi
    } 2>/dev/null | grep '\.cpp$' | sort -u - build/apart.txt >build/apart.new
    cmp -s build/apart.new build/apart.txt || cp build/apart.new build/apart.txt
}

build() {
    mkdir -p build
    set_apart
    { [ -f build/build.ninja ] || cmake -S . -B build -G Ninja -DJOIN_SOURCES=ON; } >build/configure.log 2>&1 ||
        { cat build/configure.log; exit 1; }
    local quiet=--quiet  # logs only show errors, terminals also the progress
    [ -t 1 ] && quiet=
    ninja -C build ${JOBS:+-j"$JOBS"} $quiet "$@" || exit 1
}
