#!/usr/bin/env bash
# Finds paths and names of the code that the documents mention but that don't exist. A name with "Hello" in it is made up.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
documents=(ARCHITECTURE.md README.md assets/README.md tests/standin/README.md)
words=$(grep -hoE '`[^`]+`|^// .*|#include "[^"]+"' "${documents[@]}" | grep -oE '[^] `"(),[]+' | sed 's/\.$//' | grep -v Hello | sort -u)

missing=$(grep -xE '[a-z]\w*(/\w+)+(\.[a-z]{1,3})?/?' <<<"$words" | grep -vE '^(build|button)/|\.(png|jpg)$' | while read -r path; do
  ls -d {,src/,tests/,assets/}"$path"{,.h} 2>/dev/null | grep -q . || echo "$path"
done)
names=$(grep -oE '\b[a-zA-Z]*[a-z][A-Z]\w*' <<<"$words" | sort -u)
known=$( (find src tests tools bench -printf '%f\n'; grep -rhowF --include='*.'{h,cpp,sh} "$names" src tests tools bench) | grep -oE '\w+' | sort -u)
missing+=$'\n'$(comm -23 <(echo "$names") <(echo "$known"))

# Finds lines of ARCHITECTURE.md's first popup that its test doesn't have, except the picture and those in which the newcomer chooses names.
untried=$(sed -n '/^## A first popup/,/^## /{/^```cpp/,/^```$/p}' ARCHITECTURE.md | grep -vE '^($|```|//|#include|on\(|struct |TEST_F)|png\(' |
  grep -vxFf tests/core/FirstPopupTest.cpp)
if [ -n "$untried" ]; then
  printf '%s\n' "$untried" "ARCHITECTURE.md shows this in its first popup, and tests/core/FirstPopupTest.cpp doesn't try it." >&2
  exit 1
fi

missing=$(grep . <<<"$missing") || exit 0
grep -noF "$missing" "${documents[@]}" >&2
echo "There is no such path or name any more: say what has taken its place." >&2
exit 1
