#!/usr/bin/env bash
# Plays the real program in a window, by mouse and keys: into an offline match, then two programs against each other through the
# stand-in server. It goes by what --describe tells of the screen, never by the time. Pictures and logs stay in build/window/.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
. tools/setup.sh
. tools/window.sh || exit 1
need $packages $window_packages
build play all

# ---- The pitch

# Finds the figure of the player with this name on the score board. The name blinks while his line is weak. Sets $figure, its keys
# $forward and $back, and $way: 1 if it plays to the right.
figure_of() { # who looks, name
  until look "$1" && place "ScoreBoard/Label \"$2\""; do pause "the score board doesn't name $2"; done
  if ((x < width / 2)); then figure=player1 forward=d back=a way=1; else figure=player2 forward=a back=d way=-1; fi
}

# Presses the key until the watcher has seen the figure go that way.
moves() { # who, key, watcher, way along x, way along y
  local start= now
  while look "$3"; do
    if place "Game/$figure\$"; then
      now=$((x * $4 + y * $5))
      ((now < ${start:=$now})) && start=$now # a goal or the opponent has set it back
      ((now - start >= 25)) && break
    fi
    hold "$1" "$2"
  done
  let_go
}

clock_runs() { # who
  local first= now
  while look "$1"; do
    now=$(text 'ScoreBoard/clock')
    [[ $now =~ ^[0-9]+$ ]] && ((now <= ${first:=$now} - 2)) && return
  done
}

# Goes behind the ball, then towards it, and kicks.
attack() { # who
  local ball
  place 'Game/ball$' && ball=$x && place "Game/$figure\$" || return
  if (((ball - x) * way > 0)); then hold "$1" $forward; else hold "$1" $back; fi
  press "$1" s
}

level() { [ "$(text 'ScoreBoard/goals1')" = "$(text 'ScoreBoard/goals2')" ]; }

result_of() { # who; leaves $own and $other
  reach "$1" '/ownGoals '
  own=$(text /ownGoals)
  other=$(text /opponentGoals)
}

# ---- The menus

type_account() { # who
  local password
  password=$(sed -n "s/^  $1, password \([^ ]*\) .*/\1/p" "$out/online.log")
  fill_in "$1" 1 "$1" "$1"
  fill_in "$1" 2 "$password" "${password//?/•}"
}

# The friends are behind the last card of the home page's row.
towards_friends() { # who
  if shows '/modes$' && ! shows '/modes/social/Label'; then swipe_left "$1" '/modes$'; else nudge "$1" '/modes/social/Label'; fi
}

# ---- Offline

step "A fresh start leads to the home page"
start offline
find_window player "$data" 0
reach player '/modes/offline$' '"Play Offline"'
picture home

step "The first cup leads into a match"
reach player 'ScoreBoard/clock' '"Continue"' '"Start"' '/step 1$' '"Beginner"' '/modes/offline$'

step "The clock runs, and the keys move the figure"
clock_runs player
figure_of player Player
moves player $back player $((-way)) 0 # first where nobody is in the way
moves player $forward player $way 0
moves player space player 0 -1
picture offline-match

step "The program ends when it is asked to"
finish player

# ---- Online

step "Two programs log in at the stand-in server"
start online --with-server --two
find_window ada "$data" 0
find_window bob "$data/second" $width
for who in ada bob; do # one click must do, even if the last one was in the other window
  until look $who && click $who '"Stand-in"'; do :; done
  until look $who && shows '"Tap to play"'; do :; done
done
reach 'ada bob' '"Sign In"' '"Log In"' '"Tap to play"'
type_account ada
type_account bob
reach 'ada bob' ' HomePage' '"Sign In"' '"OK"'

step "Bob asks his friend Ada for a short match"
go_on 'ada bob' '/friendsTab$' towards_friends # Ada too: on her home page the wheel may open, which declines the request
reach bob '/seconds/Label "45"' '/seconds/down$' '/playMatch$' '/friend ada/ButtonImage$' '/friendsTab$' '/modes/social/Label'
reach bob '/number of wins/Label "1"' '/number of wins/down$'
until look ada && shows '"bob wants to play'; do
  shows '/friendsTab$' || nudge ada # closes a late offer
  look bob
  nudge bob '"Request Match"'
done
picture request

step "Ada says yes, and the match begins"
reach ada ' Game' '"Yes"'
reach 'ada bob' 'ScoreBoard/clock' '"Continue"'

step "Each sees the other's figure follow the keys"
figure_of ada bob
moves bob $back ada $((-way)) 0
figure_of bob ada
moves ada $back bob $((-way)) 0
picture online-match

step "The match is played to its end"
until look ada && shows '/ownGoals '; do
  shows 'ScoreBoard/clock "[0-9]+"' && seconds_left=$(text 'ScoreBoard/clock')
  if level; then attack ada; else let_go; fi # a draw would prove nothing, because it looks the same from both sides
done
let_go
((seconds_left <= 15)) || fail "it was broken off with $seconds_left s on the clock"

step "Both show the same result"
result_of ada
ada_says=$own:$other
result_of bob
bob_says=$other:$own
picture result
[ "$ada_says" = "$bob_says" ] || fail "Ada's window says $ada_says, Bob's $bob_says"

step "Both programs and the server end when they are asked to"
finish ada bob
echo "Played in $SECONDS s; Ada and Bob ended $ada_says. The pictures are in $out/."
