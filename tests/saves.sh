# For tests that end the game and start it again: `play <<END` plays the script that follows, always with the same saves in $work/saves,
# and `play --update <<END` after an update of the game.
# They are started with the game and a folder for pictures.
game=$1
pictures=$2
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

play() {
  cat > "$work/script"
  "$game" --saves "$work/saves" --pictures "$pictures" --script "$work/script" "$@"
}
