#!/usr/bin/env bash
# Lays the sources out as .clang-format says. With --check it changes none, and names those that differ.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
. tools/setup.sh
need clang-format
clang-format --version | grep -q 'version 14\.' || { echo "The sources are laid out by clang-format 14. This one differs, and is not asked." >&2; exit; }
how=(-i)
[ "$1" != --check ] || how=(--dry-run -Werror)
find src tests tools bench -name '*.cpp' -o -name '*.h' | xargs -P "${JOBS:-$(nproc)}" -n 40 clang-format "${how[@]}"
