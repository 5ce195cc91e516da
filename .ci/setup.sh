# What ./run and ./test have in common. They set `root` to the folder of the repository.

fail() {
    printf '%s\n' "$@" >&2
    exit 1
}

# install_packages LIST...: those of .ci/packages, and of the further lists in .ci that are named.
# Asks for root rights only when a package is missing, and only once.
install_packages() {
    local -a wanted missing command
    mapfile -t wanted < <(cd "$root/.ci" && sed 's/#.*//' packages "$@" | tr -s ' \t' '\n' | grep .)
    if ! command -v apt-get >/dev/null; then
        printf '%s\n' "This is no Debian system, so nothing is installed. VARO needs the like of: ${wanted[*]}" >&2
        return
    fi
    mapfile -t missing < <(printf '%s\n' "${wanted[@]}" | grep -vxF -f <(
        dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${wanted[@]}" 2>/dev/null | sed -n 's/^installed //p'))
    ((${#missing[@]})) || return 0

    echo "Installing ${missing[*]}"
    # An update that fails in part may still be good enough: the installation tells.
    local steps='apt-get update -q; apt-get install -y -q --no-install-recommends -o DPkg::Lock::Timeout=300 "$@"'
    command=(env DEBIAN_FRONTEND=noninteractive sh -c "$steps" sh "${missing[@]}")
    if ((EUID == 0)); then
        "${command[@]}"
    elif command -v sudo >/dev/null; then
        sudo "${command[@]}"
    else
        echo "This needs the password of root."
        su root -c "$(printf '%q ' "${command[@]}")"
    fi
    case $? in
    0) ;;
    100) fail "" "The packages could not be installed; apt-get says why above. Is there a connection to the network?" ;;
    *) fail "" "Packages are missing, and there is no right to install them. Somebody who has it can run:" \
        "  apt-get install --no-install-recommends ${missing[*]}" ;;
    esac
}

# build FOLDER OPTION...: everything, in build/FOLDER.
build() {
    local folder=$root/build/$1 said
    shift
    mkdir -p "$folder" 2>/dev/null && [[ -w $folder ]] ||
        fail "The folder $folder cannot be written." "If it was made with root rights, this helps: sudo rm -r '$root/build'"
    # A copy of the repository brings along a build folder that belongs to another place.
    if [[ -e $folder/CMakeCache.txt ]] && ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        rm -rf "$folder"
    fi
    # The compiler's cache serves all checkouts, wherever they lie.
    export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1
    # Once prepared, ninja sees by itself when it must be prepared anew: a start need not wait for it.
    if ! [[ -e $folder/build.ninja && -e $folder/options && $(<"$folder/options") == "$*" ]]; then
        said=$(cmake -G Ninja -S "$root" -B "$folder" -DCMAKE_BUILD_TYPE=Release "$@" 2>&1) ||
            fail "$said" "" "The build could not be prepared: see above."
        echo "$*" >"$folder/options"
    fi
    ninja -C "$folder" || fail "" "VARO could not be built: see above."
}
