#!/usr/bin/env bash
# A folder is compiled as one unit, which hides missing includes. This compiles each source by itself, and each header without a source:
# all, those below the named paths, or with --changed those that differ from main and are newer than the last run without a fault.
# It uses clang, as editors do, which refuses some code that the build accepts.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
. tools/setup.sh
need $packages clang
[ $# -gt 0 ] || set -- src tests
begin=$EPOCHSECONDS
if [ "$1" = --changed ]; then
  {
    main=$(git merge-base HEAD origin/main || git merge-base HEAD main || echo HEAD)
    git diff --name-only --diff-filter=d "$main" src tests
    git ls-files --others --exclude-standard src tests
  } 2>/dev/null | while read -r file; do [ "$file" -nt build/alone ] && echo "$file"; done
else
  find "$@"
fi | grep -E '\.(cpp|h)$' | sort | awk -F. '!read[$1]++' |
  xargs -r -P "${JOBS:-$(nproc)}" -n 4 clang++ -std=c++20 -fsyntax-only -fno-crash-diagnostics -ferror-limit=3 -w -x c++ -Isrc -Itests \
    $(pkg-config --cflags sdl2 freetype2 harfbuzz fribidi) || exit 1
[ "$1" != --changed ] || { mkdir -p build && touch -d "@$begin" build/alone; }
