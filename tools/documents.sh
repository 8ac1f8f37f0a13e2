#!/usr/bin/env bash
# Finds what the documents name and nobody has: paths, and names of the code. One with "Hello" in it is made up.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
documents=(ARCHITECTURE.md README.md assets/README.md tests/standin/README.md)
words=$(grep -hoE '`[^`]+`|^// .*|#include "[^"]+"' "${documents[@]}" | grep -oE '[^] `"(),[]+' | sed 's/\.$//' | grep -v Hello | sort -u)

missing=$(grep -xE '[a-z]\w*(/\w+)+(\.[a-z]{1,3})?/?' <<<"$words" | grep -vE '^(build|button)/|\.(png|jpg)$' | while read -r path; do
  ls -d {,src/,tests/,assets/}"$path"{,.h} 2>/dev/null | grep -q . || echo "$path"
done)
names=$(grep -oE '\b[a-zA-Z]*[a-z][A-Z]\w*' <<<"$words" | sort -u)
known=$( (find src tests tools bench -printf '%f\n'; grep -rhowF --include='*.'{h,cpp,sh} "$names" src tests tools bench) | grep -oE '\w+' | sort -u)
missing+=$'\n'$(comm -23 <(echo "$names") <(echo "$known"))

missing=$(grep . <<<"$missing") || exit 0
grep -noF "$missing" "${documents[@]}" >&2
echo "There is no such path or name any more: say what has taken its place." >&2
exit 1
