#!/usr/bin/env bash
# tools/monkey.sh [minutes] [processes]: the monkey plays the whole game with fresh seeds, under the sanitizers.
# Each finding leaves its output, moves and picture in build/monkey/. MONKEY_MOVES sets the length of one run.
cd "$(dirname "$(readlink -f "$0")")/.." || exit 1
minutes=${1:-10}
processes=${2:-$(nproc)}
. tools/setup.sh
need $packages libgtest-dev libgmock-dev
build check test_monkey -DTESTS=ON -DSANITIZE=address -DCMAKE_BUILD_TYPE=Debug

export ASAN_OPTIONS=handle_abort=1:use_sigaltstack=0 UBSAN_OPTIONS=abort_on_error=1:print_stacktrace=1  # so that every crash leaves a picture
program=build/check/test_monkey
tests=(WholeGame.StandsTheMonkey{Offline,AsARichCaptain,AsAPoorNewcomer})
for _ in {1..7}; do tests+=(AnyScreen.StandsTheMonkey); done  # its runs are short
out=build/monkey/$(date +%Y%m%d-%H%M%S)
mkdir -p "$out"
end=$((SECONDS + minutes * 60))

play() { # with which test to begin
  local turn=$1 seed name run
  while [ $SECONDS -lt $end ]; do
    seed=$((SRANDOM % 1000000000))
    name=${tests[turn++ % ${#tests[@]}]}
    run=$out/$seed
    echo "$name $seed" >>"$out/runs"
    MONKEY_SEED=$seed FAILED_TESTS=$run timeout --foreground $((${MONKEY_MOVES:-400} + 200)) $program --gtest_filter="$name" >"$run.out" 2>&1
    if [ $? = 0 ] && grep -q 'PASSED  ] 1' "$run.out"; then  # the game may also have quit in the midst of it
      sed -n 's/^seen  //p' "$run.out" >>"$out/seen"
      rm "$run.out"
    else
      mkdir -p "$run"
      mv "$run.out" "$run/output"
      echo "$run: MONKEY_SEED=$seed ${MONKEY_MOVES:+MONKEY_MOVES=$MONKEY_MOVES }$program --gtest_filter=$name" | tee -a "$out/findings"
    fi
  done
}

trap 'kill $(jobs -p) 2>/dev/null' INT TERM
touch "$out"/{runs,seen,findings}
for ((i = 0; i < processes; ++i)); do play $i & done
wait
echo "$(wc -l <"$out/runs") runs, $(sort -u "$out/seen" | wc -l) pages and popups, $(wc -l <"$out/findings") findings: $out"
[ ! -s "$out/findings" ]
