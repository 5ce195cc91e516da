# What ./run lays into VARO_HOME, the folder of the engineer's files. `root` is the folder of the repository.

# By way of a second file, so that half of one is never taken for a change of his. He may write to it, even where the
# repository is read-only.
put() {
    cp --no-preserve=mode "$1" "$2.new" && mv -f "$2.new" "$2"
}

# Also where the repository belongs to somebody else.
git_reads() {
    git -c safe.directory='*' "$@"
}

# Texts and report templates follow the repository until he changes them; then they are his. .shipped has each as it was
# last laid there. A folder from before that has no such copy: what git knows is none of his.
is_his() { # FILE COPY
    if [[ -e $2 ]]; then
        ! cmp -s "$1" "$2"
    else
        ! { git_reads -C "$root" cat-file -e "$(git_reads hash-object --no-filters "$1")"; } 2>/dev/null
    fi
}

fill_home() {
    local ours file copy
    mkdir -p "$VARO_HOME/.shipped" || return
    for ours in "$root/res/Lang.ini" "$root"/res/*.html; do
        file=$VARO_HOME/${ours##*/} copy=$VARO_HOME/.shipped/${ours##*/}
        if ! cmp -s "$ours" "$file"; then
            [[ -e $file ]] && is_his "$file" "$copy" && continue
            put "$ours" "$file" || return
        fi
        cmp -s "$ours" "$copy" || put "$ours" "$copy" || return
    done
    [[ -e $VARO_HOME/VARO.ini ]] || put "$root/res/VARO.ini" "$VARO_HOME/VARO.ini"
}
