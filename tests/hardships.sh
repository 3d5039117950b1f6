#!/bin/sh
# The game goes on without a sound device, without a place for saves, without anything that draws, and with damaged data; it says so
# once. Killed in a level, it begins there again. Started by CTest: tests/hardships.sh GAME
set -eu
game=$1
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

# said TEXT: exactly one line of what the game told has it.
said() {
  [ "$(grep -c "$1" "$work/told")" = 1 ] && return
  echo "expected one line with \"$1\", but the game told:"
  cat "$work/told"
  exit 1
}

# What can't work is refused before anything is built.
./play --help | grep -q -- "--script FILE"
for options in "--nonsense" "--size 12" "--script" "--script nowhere.txt"; do
  # shellcheck disable=SC2086
  ./play $options 2> "$work/told" && exit 1
  said "./play --help"
done

"$game" --size 540x960x3 --script nowhere.txt 2> "$work/told" && exit 1
said "can't be \"540x960x3\""

echo "in the way" > "$work/file"
ALSOFT_DRIVERS=nothing timeout --preserve-status -s INT 3 \
  "$game" --scene showcase/poster.json --saves "$work/file/saves" 2> "$work/told"
said "there is no sound device"
said "could not be written"
XDG_DATA_HOME="$work/file" timeout --preserve-status -s INT 3 "$game" --scene showcase/poster.json 2> "$work/told"
said "could not be written"

printf 'wait 0.1\nshot a.png\nshot b.png\nwait 0.1\n' > "$work/script"
__EGL_VENDOR_LIBRARY_DIRS=/nowhere "$game" --scene showcase/poster.json --script "$work/script" 2> "$work/told"
said "nothing can be drawn here"

# A script sees a mistake as an error, but plays to its end.
cat > "$work/scene.json" <<END
{ "name": "Scene", "children": [
  { "template": "showcase/camera.json" },
  { "name": "Plain", "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball" }] } } } },
  { "name": "Ball", "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball" }] }, "material": { "template": "looks/glossy.json", "_MainTex": "no.svg" } } } },
  { "name": "Source", "components": { "AudioSource": { "sound": "no.json", "playsWhenEnabled": true } } }
] }
END
printf 'scene ../%s/scene.json\nwait 0.1\nshot a.png\n' "$(realpath --relative-to=. "$work")" > "$work/script"
if "$game" --pictures "$work" --script "$work/script" 2> "$work/told"; then
  echo "a script must not pass over damaged data"
  exit 1
fi
said "scene.json:4: .*_MainTex: no.svg: there is no such file"
said "scene.json:5: .*sound: no.json: there is no such file"
[ -f "$work/a.png" ] || { echo "the game has stopped:"; cat "$work/told"; exit 1; }

# Without some levels the others are played, and a board that can't be cleared is left behind.
mkdir "$work/game"
cp -r assets "$work/game"
rm "$work/game/assets/levels/crossed.json" "$work/game/assets/zip/levels/scarf.json"
cat > "$work/game/assets/levels/tick.json" <<END
{ "name": "Two bands on one layer of a pin", "pins": [{ "id": 1 }, { "id": 2, "y": 2 }, { "id": 3, "z": 2 }],
  "bands": [{ "id": 1, "pins": [1, 2] }, { "id": 2, "pins": [1, 3] }] }
END
cat > "$work/game/assets/levels/umbrella.json" <<END
{ "name": "Half a band", "pins": [{ "id": 1 }], "bands": [{ "id": 1, "pins": [1, 2] }] }
END
printf 'until playing 0 20\nsolve\nuntil playing 1 20\nsolve\nuntil playing 2 20\nsolve\nuntil playing 3 20\n' > "$work/script"
(cd "$work/game" && "$game" --script "$work/script" 2> "$work/told") && exit 1
said "a level is left out: levels/crossed.json: there is no such file"
said "a level is left out: zip/levels/scarf.json: there is no such file"
said "levels/umbrella.json:1: .*\"Half a band\" has no pin 2"
said "loop CollectRubbers doesn't end"
if grep " after 20 seconds" "$work/told"; then exit 1; fi

# With damaged services, and without the bands that one wins, it's played all the same. Each damage is told once, and nothing else.
# cut FILE...: only the first half of it is left.
cut() {
  rm -rf "$work/game/assets"
  cp -r assets "$work/game"
  for file; do head -c $(($(wc -c < "assets/$file") / 2)) "assets/$file" > "$work/game/assets/$file"; done
}
files="services/texts/en.json services/remote_config.json services/levels.json services/omb_kit_settings.json band_challenge/rubber/rubber.json"
cut $files
printf 'until playing 0 20\nsolve\nuntil playing 1 20\n' > "$work/script"
(cd "$work/game" && "$game" --script "$work/script" 2> "$work/told") && exit 1
for file in $files; do said "$file:.*syntax error"; done
said "the game has logged 5 errors"

# With a file of each kind gone and another one cut, 17 levels are won, with all that comes between them, also a room of chests without
# chests.
gone="rewards/chest.json rewards/win/level-complete.json ui/plates/pill.svg fonts/Quicksand-Bold.ttf shaders/toon.frag"
files="band_challenge/items/watermelon.json stage/environments/waves.svg shaders/whole.glsl"
cut $files
for file in $gone; do rm "$work/game/assets/$file"; done
printf 'until playing 0 20\nsolve\nshot a.png\ndebug Keys 3\nsolve 16\nuntil playing 17 20\n' > "$work/script"
(cd "$work/game" && "$game" --script "$work/script" --pictures "$work" 2> "$work/told") && exit 1
for file in $gone $files; do said "error: .*$file"; done
said "the game has logged 8 errors"

# What can't be played isn't won, either.
cut
rm "$work/game/assets/puzzle/board/pin/pin.json"
printf 'wait 3\nuntil level 0 0\nuntil gems 0 0\n' > "$work/script"
(cd "$work/game" && "$game" --script "$work/script" 2> "$work/told") && exit 1
said "pin/pin.json: there is no such file"
said "the game can't start"
said "the game has logged 2 errors"

printf 'until playing 0 20\nsolve\nuntil playing 1 20\nkill\n' > "$work/script"
"$game" --saves "$work/saves" --script "$work/script" 2> "$work/told"
printf 'press Close\nuntil playing 1 20\n' > "$work/script"
"$game" --saves "$work/saves" --script "$work/script" 2> "$work/told" || { cat "$work/told"; exit 1; }

# A second game on the same saves would write over what is won in the first. It says so and ends.
printf 'until level 99 100000\n' > "$work/endless"
"$game" --saves "$work/shared" --script "$work/endless" 2> /dev/null &
first=$!
until [ -f "$work/shared/preferences" ]; do sleep 0.1; done
"$game" --saves "$work/shared" --script "$work/script" 2> "$work/told" && echo "a second game has been played" > "$work/told"
kill $first
said "already running"
