#!/bin/sh
# Fails when the library exports what is not ours: every name must lie in one of our namespaces, or be a class of ours.
# Also when it hides an operator for a class that it exports: friends aren't exported with their class.
# usage: exports.sh librovan.so lib*.a        (the libraries of which it was made)
set -eu

exported=$(nm --dynamic --defined-only --format=posix "$1" | cut -d ' ' -f 1)
[ -n "$exported" ] || { echo "$1 exports nothing" >&2; exit 1; }

foreign=$(echo "$exported" | c++filt |
    sed -E 's/^((typeinfo( name)?|vtable|VTT|construction vtable|guard variable|(non-)?virtual thunk) (for|to) )+//' |
    sed -E 's/^(unsigned )?(void|bool|char|short|int|long|float|double) //' | # what templates return
    grep -vE '^(cadcam|exceptions|geoDef|interact|mathdef|measures|misc|mmedia|opCollection|platform|post|rovan|tpgraphic|verifier|VerifierUtil)::|^vx[A-Za-z]' || true)
if [ -n "$foreign" ]; then
    echo "exported, but not ours:" >&2
    echo "$foreign" >&2
    exit 1
fi
shift

names=$(echo "$exported" | c++filt)
missing=$(nm --defined-only --format=posix "$@" | awk '$2 == "T" { print $1 }' | c++filt |
    grep -E '^([A-Za-z0-9_]+::)*operator[^ (]+\([A-Za-z0-9_:]+ const&' | sort -u |
    while read -r operator; do
        class=$(echo "$operator" | sed -E 's/^[^(]*\(([A-Za-z0-9_:]+).*/\1/')
        [ "${operator%%operator*}" = "${class%"${class##*::}"}" ] || continue # a member of another class
        echo "$names" | grep -qF "$class::" || continue
        echo "$names" | grep -qxF "$operator" || echo "$operator"
    done)
if [ -n "$missing" ]; then
    echo "not exported with their class:" >&2
    echo "$missing" >&2
    exit 1
fi
