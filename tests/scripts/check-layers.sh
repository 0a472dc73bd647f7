#!/bin/sh
# Each case is a tree with one source file and one include: may it stand there?
set -eu
check=$1
tree=$(mktemp -d)
trap 'rm -rf "$tree"' EXIT
failures=0

try() # allowed|refused, file, include
{
    rm -rf "${tree:?}"/*
    mkdir -p "$tree/$(dirname "$2")" "$tree/libraries/misc/files"
    echo '#pragma once' >"$tree/libraries/misc/files/Neighbour.h"
    printf '#pragma once\n#include %s\n' "$3" >"$tree/$2"

    if output=$("$check" "$tree"); then verdict=allowed; else verdict=refused; fi
    # A refusal names the place.
    case "$verdict:$output" in
        allowed:* | "refused:$2:"*) ;;
        *) verdict='refused without naming the file' ;;
    esac
    if [ "$verdict" != "$1" ]; then
        printf '%s with %s: %s, not %s\n%s\n' "$2" "$3" "$verdict" "$1" "$output"
        failures=$((failures + 1))
    fi
}

try allowed libraries/platform/files/Path.cpp          '<unistd.h>'
try allowed libraries/platform/files/Path.cpp          '<platform/windows/Window.h>'
try allowed libraries/misc/files/Ini.cpp               '<platform/files/Path.h>'
try allowed libraries/misc/files/Ini.cpp               '<misc/core/vxstring.h>'
try allowed libraries/misc/files/Ini.cpp               '"Neighbour.h"'
try allowed libraries/misc/settings/Store.cpp          '"../files/Neighbour.h"'
try allowed libraries/misc/files/Ini.cpp               '<vector>'
try allowed libraries/misc/xml/Document.h              '<tinyxml.h>'
try allowed libraries/cadcam/tools/base/Tool.cpp       '<cadcam/tools/turning/Insert.h>'
try allowed rovan/machine/loading/Loader.cpp           '<rovan/machine/model/mkdAxis.h>'
try allowed rovan/shell/core/Shell.cpp                 '<engines/collision/Engine.h>'
try allowed apps/extractor/main.cpp                    '<rovan/shell/core/Shell.h>'

try refused libraries/platform/files/Path.cpp          '<misc/core/vxstring.h>'
try refused libraries/misc/core/vxstring.h             '<misc/files/Ini.h>'
try refused libraries/misc/core/vxstring.h             '"../files/Neighbour.h"'
try refused libraries/misc/core/vxstring.h             '<unistd.h>'
try refused libraries/mmedia/drawing/Context.cpp       '<EGL/egl.h>'
try refused engines/collision/Engine.cpp               '<rovan/machine/model/mkdAxis.h>'
try refused rovan/machine/model/mkdAxis.cpp            '  <rovan/machine/loading/Loader.h>'
try refused rovan/operations/input/Input.cpp           '<rovan/operations/store/Store.h>'
try refused rovan/host/Facade.cpp                      '<tests/support/Files.h>'
try refused rovan/host/Facade.cpp                      '<rovan/elsewhere/Thing.h>'
try refused rovan/host/Facade.cpp                      '<apps/extractor/Window.h>'
try refused apps/extractor/main.cpp                    '<unistd.h>'
try refused libraries/misc/elsewhere/Thing.cpp         '<vector>'

[ "$failures" -eq 0 ]
