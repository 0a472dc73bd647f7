#!/bin/sh
# Fails when the library exports what is not ours: every name must lie in one of our namespaces, or be a class of ours.
# usage: exports.sh librovan.so
set -eu

exported=$(nm --dynamic --defined-only --format=posix "$1" | cut -d ' ' -f 1)
[ -n "$exported" ] || { echo "$1 exports nothing" >&2; exit 1; }

foreign=$(echo "$exported" | c++filt |
    sed -E 's/^((typeinfo( name)?|vtable|VTT|construction vtable|guard variable|(non-)?virtual thunk) (for|to) )+//' |
    sed -E 's/^(unsigned )?(void|bool|char|short|int|long|float|double) //' | # what templates return
    grep -vE '^(cadcam|exceptions|geoDef|interact|mathdef|measures|misc|mmedia|opCollection|platform|post|rovan|tpgraphic|VerifierUtil)::|^vx[A-Za-z]' || true)
if [ -n "$foreign" ]; then
    echo "exported, but not ours:" >&2
    echo "$foreign" >&2
    exit 1
fi
