#!/bin/sh
# usage: starts.sh GAME
# Each start of the game finds another city, also those that begin within the same second.
set -eu
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
printf '30 tell\n31 end\n' > "$folder/script"
export ASAN_OPTIONS=detect_leaks=0 # it can crash on the graphics driver's threads; the test programs look for leaks

start() {
    "$1" --offscreen --data "$folder/data$2" --config '{"openCityConfig": {"openCity": true}, "startEnemyNum": 0}' \
        --play "$folder/script" > "$folder/city$2"
}
start "$1" 1 & first=$!
start "$1" 2 & second=$!
start "$1" 3
wait $first
wait $second

different=$(md5sum "$folder"/city? | cut -d ' ' -f 1 | sort -u | wc -l)
[ "$different" = 3 ] && exit
echo "some starts found the same city:"
cat "$folder"/city?
exit 1
