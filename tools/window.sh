# Sourced by tools/play-in-window.sh: a display of its own, and eyes and hands for the games on it.
# A game goes by a name ("who"). `look` reads its screen; `shows`, `place` and `text` search what was read last, by regular expression.
window_packages="xvfb xdotool netpbm"
out=build/window
width=640 height=360 # small, for the software renderer
patience=300         # seconds for a step: a minute is the most on a machine that isn't overrun

declare -A folder window number clicked clicked_at idle
screen= program= held= scratch= display=

# ---- Steps

step() { # what is to be shown
  [ -n "$scratch" ] || open_display
  doing=$1
  deadline=$((SECONDS + patience))
  printf '%3d s  %s\n' $SECONDS "$doing"
}

photograph() { xwdtopnm -quiet "$scratch/Xvfb_screen0" | pnmtopng -quiet >"$out/$1.png"; }

# A blank window packs into a few kilobytes.
picture() { # name
  until photograph "$1" && (($(stat -c %s "$out/$1.png") > 30000)); do pause "the window shows nothing"; done
}

fail() {
  echo "FAILED: $doing: $1." >&2
  photograph failed
  for who in "${!folder[@]}"; do cp "${folder[$who]}/screen.txt" "$out/failed-$who.txt" 2>/dev/null; done
  tail -n 10 "$out"/*.log >&2
  echo "See $out/failed.png, and beside it what the screens said." >&2
  exit 1
}

# Every wait goes through here, so none is endless.
pause() { # what to report if the time is up
  ((SECONDS < deadline)) || fail "${1:-that did not happen in time}"
  sleep .02
}

# ---- Programs

open_display() {
  set -m # a process group for each program, with all that it starts
  trap clean_up EXIT
  trap 'exit 1' INT TERM HUP
  rm -rf "$out"
  mkdir -p "$out"
  scratch=$(mktemp -d)
  mkfifo "$scratch/display"
  # -r: no key repeats, however late its release comes.
  Xvfb -displayfd 3 -screen 0 $((2 * width))x${height}x24 -fbdir "$scratch" -noreset -r 3>"$scratch/display" >"$out/display.log" 2>&1 &
  display=$!
  set +m
  read -r DISPLAY <"$scratch/display" || { cat "$out/display.log" >&2; exit 1; }
  export DISPLAY=:$DISPLAY SDL_AUDIODRIVER=dummy LP_NUM_THREADS=1
  export BRISKO_SERVER=127.255.$(($$ / 250 % 250)).$(($$ % 250 + 1)) # where no test and no other stand-in listens
  unset WAYLAND_DISPLAY
  SECONDS=0
}

clean_up() {
  [ -z "$program" ] || kill -KILL -- -"$program"
  kill "$display"
  wait
  rm -rf "$scratch"
} 2>/dev/null

start() { # name of its log, switches of ./play; leaves its folder in $data
  data=$scratch/$1
  set -m
  ./play "${@:2}" --data "$data" --size ${width}x$height --lang en --describe </dev/null >"$out/$1.log" 2>&1 &
  program=$!
  set +m
}

find_window() { # who, its data folder, where its left edge goes
  folder[$1]=$2
  look "$1"
  while pause "$1 has no window"; do
    for id in $(xdotool search --name 'Online Brisko'); do
      # If --data is given twice, the last one counts.
      [ "$(grep -za "^$scratch" "/proc/$(xdotool getwindowpid "$id")/cmdline" | tail -zn 1 | tr -d '\0')" = "$2" ] || continue
      window[$1]=$id
      xdotool windowmove "$id" "$3" 0
      return
    done
  done
}

finish() { # who...
  for who in "$@"; do kill "$(xdotool getwindowpid "${window[$who]}")"; done
  while kill -0 "$program" 2>/dev/null; do pause "it still runs"; done
  wait "$program" || fail "it ended with status $?"
  program=
}

# ---- Eyes

# Waits for a description that is newer than the last. Of a page with popups it keeps the front one, as no click gets past that.
look() { # who
  local now
  until pause && read -r now 2>/dev/null <"${folder[$1]}/screen.txt" && [ "$now" != "${number[$1]}" ]; do
    kill -0 "$program" 2>/dev/null || fail "the program has ended"
  done
  number[$1]=$now
  screen=$(awk '$3 == "Popup" { popup = $4; lines = "" } !popup || index($4, popup) == 1 { lines = lines $0 "\n" } END { printf "%s", lines }' \
    "${folder[$1]}/screen.txt")
}

shows() { grep -qE "$1" <<<"$screen"; }
place() { read -r x y _ < <(grep -E "$1" <<<"$screen" | sed -n "${2:-1}p"); } # pattern, which of several; leaves $x and $y
text() { grep -E "$1" <<<"$screen" | sed -n "${2:-1}"'s/^[^"]*"\(.*\)"$/\1/p'; }

# ---- Hands

note() { echo "$SECONDS s: $*" >>"$out/hands.log"; }
hand() { xdotool windowfocus "${window[$1]}" "${@:2}"; }
press() { hand "$1" key "${@:2}"; }

hold() { # who, key; until another is held
  [ "$held" = "$2" ] && ((++holds % 5)) && return # pressed again now and then, because the game ignores a key that went down too early
  let_go
  hand "$1" keydown "$2"
  held=$2
}

let_go() {
  [ -z "$held" ] || xdotool keyup "$held"
  held=
}

# Clicks only what has stopped moving, because otherwise the click would hit something else.
click() { # who, pattern, which of several
  place "$2" "$3" || return
  local x0=$x y0=$y
  look "$1"
  place "$2" "$3" && (((x - x0) ** 2 + (y - y0) ** 2 <= 8)) || return
  note "$1 clicks $2"
  hand "$1" mousemove --window "${window[$1]}" "$x" "$y" click 1
  look "$1"
}

swipe_left() { # who, pattern
  place "$2"
  note "$1 swipes $2"
  hand "$1" mousemove --window "${window[$1]}" $((width * 9 / 10)) "$y" mousedown 1
  for tenths in 7 4 1; do
    look "$1"
    xdotool mousemove --window "${window[$1]}" $((width * tenths / 10)) "$y"
  done
  xdotool mouseup 1
}

fill_in() { # who, which field, text, how the field then shows it
  until look "$1" && [ "$(text '/TextInput ' "$2")" = "$4" ]; do
    click "$1" '/MyTextField$' "$2" || continue
    look "$1" # by now the field has the keyboard
    press "$1" --delay 0 --repeat 30 BackSpace
    hand "$1" type "$3"
    look "$1"
    look "$1"
  done
}

# One move on the screen that was read last: a click on the first of the targets that it shows. While the same texts stay, the click is
# repeated every twenty descriptions. A popup of the home page that has none of the targets is an offer or a reward, and is closed.
nudge() { # who, targets
  local who=$1 closer='/close$|"Later"' target move
  for target in "${@:2}"; do
    shows "$target" || continue
    idle[$who]=0
    move=$target$(grep -o '".*' <<<"$screen")
    [ "$move" = "${clicked[$who]}" ] && ((number[$who] < clicked_at[$who] + 20)) && return
    click "$who" "$target" && clicked[$who]=$move clicked_at[$who]=${number[$who]}
    return
  done
  if ! shows ' Popup HomePage/' || shows '/loading$|"Waiting For Player"'; then
    idle[$who]=0
  elif ((++idle[$who] > 5)); then
    if shows "$closer"; then click "$who" "$closer" || return; else press "$who" Escape; fi
    idle[$who]=0
  fi
}

# The games take turns, so that none waits for the other's screens.
go_on() { # "who who", what all are to show, the function that makes a move, its further arguments
  local who waiting=1
  while ((waiting)); do
    waiting=0
    for who in $1; do
      look "$who"
      shows "$2" && continue
      waiting=1
      "$3" "$who" "${@:4}"
    done
  done
}

reach() { go_on "$1" "$2" nudge "${@:3}"; } # "who who", what all are to show, the targets on the way from the last to the first
