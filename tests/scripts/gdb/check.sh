#!/bin/sh
# Looks at a program with gdb and compares what it prints.
# usage: check.sh scripts/gdb.py program
set -eu
found=$(LC_ALL=C.UTF-8 gdb -nx -batch -x "$1" -ex 'break Stop' -ex run -ex 'set print pretty off' \
    -ex 'print things.text' -ex 'print things.noText' -ex 'print things.copy' -ex 'print things.empty' \
    -ex 'print things.contour' -ex 'print things.mesh' "$2" 2>&1 | grep '^\$' || true)
expected='$1 = "5 µm"
$2 = ""
$3 = shared by 2 = {object = "5 µm"}
$4 = empty
$5 = contour of 2 = {shared by 1 = {object = line (0, 0) to (2.5, 0)}, shared by 1 = {object = arc (2.5, 0) to (2.5, 2) around (2.5, 1)}}
$6 = mesh of 3 points and 1 triangles = {points = std::vector of length 3, capacity 3 = {(0, 0, 0), (1, 0, 0), (0, 1, 0)}'
case "$found" in
    "$expected"*) ;;
    *) printf 'expected:\n%s\nfound:\n%s\n' "$expected" "$found"; exit 1 ;;
esac
