# What ./run lays into VARO_HOME, the folder of the engineer's files. `root` is the folder of the repository.

# By way of a second file, so that half of one is never taken for a change of his. He may write to it, even where the
# repository is read-only. Links that lie there already are never written through: the folder may be from somebody else.
put() {
    cp -T --remove-destination --no-preserve=mode "$1" "$2.new" && mv -fT "$2.new" "$2"
}

# Texts and report templates follow the repository until he changes them; then they are his. .shipped has each as it was
# last laid there; a file without such a copy is his too.
fill_home() {
    local ours file copy
    [[ ! -L $VARO_HOME/.shipped ]] || rm -f "$VARO_HOME/.shipped" || return
    mkdir -p "$VARO_HOME/.shipped" || return
    for ours in "$root/res/Lang.ini" "$root"/res/*.html; do
        file=$VARO_HOME/${ours##*/} copy=$VARO_HOME/.shipped/${ours##*/}
        if ! cmp -s "$ours" "$file"; then
            [[ -e $file ]] && ! cmp -s "$file" "$copy" && continue
            put "$ours" "$file" || return
        fi
        cmp -s "$ours" "$copy" || put "$ours" "$copy" || return
    done
    [[ -e $VARO_HOME/VARO.ini ]] || put "$root/res/VARO.ini" "$VARO_HOME/VARO.ini"
}
