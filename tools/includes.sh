#!/usr/bin/env bash
# Checks which module includes which. Prints every include that isn't allowed.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
features='game|scenes|store|account|rooms|teams|social|progress'
base='core|net|ui|engine|platform|match'
bad=$(grep -rnE '^\s*#include "' src --include='*.h' --include='*.cpp' | awk -v features="$features" -v base="$base" '
  {
    split($0, part, ":"); file = part[1]; split(file, at, "/"); module = at[2]
    match($0, /"[^"]+"/); name = substr($0, RSTART + 1, RLENGTH - 2)
    if (index(name, "/")) { split(name, to, "/"); target = to[1] } else target = module
    if (target == module) next
    if (module == "match" || module == "engine") ok = 0
    else if (file ~ "^src/net/[^/]*$") ok = target ~ "^(engine|match)$" || name ~ "^core/(Commands|Json|Stored|Version)\\.h$"
    else if (module == "platform") ok = target == "engine"
    else if (target ~ "^(" base ")$") ok = 1
    else if (module ~ "^(" base ")$") ok = 0
    else ok = target ~ "^(" features ")$" && name ~ "^[a-z]+/[a-z]+/Api\\.h$" || file == "src/app/GameApp.cpp" && name == target "/Start.h"
    if (!ok) print file ":" part[2] ": " module " may not include " name
  }')
[ -z "$bad" ] && exit
echo "$bad" >&2
echo 'Of another feature include the Api.h of the subject you need, like "store/money/Api.h". What the base needs of a feature belongs in src/app.' >&2
exit 1
