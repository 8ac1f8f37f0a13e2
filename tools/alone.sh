#!/usr/bin/env bash
# A folder is compiled as one unit, which hides a missing include. This reads each source by itself: all, or those below the named paths.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
libraries=$(pkg-config --cflags sdl2 freetype2 harfbuzz fribidi)
# shellcheck disable=SC2086
find "${@:-src}" -name '*.cpp' | xargs -P "${JOBS:-$(nproc)}" -n 4 g++ -std=c++20 -fsyntax-only -Isrc -Itests $libraries
