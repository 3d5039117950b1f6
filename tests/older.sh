#!/bin/sh
# The older game may be killed at any moment and goes on where it was; leaving it brings today's game back as it was. Started by
# CTest: tests/older.sh GAME PICTURES
set -eu
. tests/saves.sh

# Today's game is left in mid-level, with a skin that was bought.
play <<END
until playing 0 20
wait 3  # behind the game's name
debug Gems 300
run Shop
wait 1
press BuyButton
until skins 1 1
wait 6  # while chance runs over the others
press Close
solve
debug Gems 7
level ice-cream
wait 1
touch 5
wait 2
shot today.png
debug PlayTheOlderGame
until olderLevel 0 20
wait 2
debug TestGroupOfTheOlderGame B
wait 2
# A thing that has burst, has: its level is over, whatever was still to be seen.
win
until visit stretch 20
wait 0.7
drag 270 170 270 560 0.3
wait 0.5
drag 270 170 270 560 0.3
until olderBursts 1 20
kill
END
# Whoever had to choose what comes next, chooses it.
play <<END
scene older/game.json
until olderLevel 1 20
until olderBursts 1 0
until olderGems 10 0
wait 1
win
until visit scroll 20
kill
END
play <<END
scene older/game.json
until visit scroll 20
until olderGems 20 0
press GetBtn
until visit stretch 20
wait 1
stretch 1
until olderOnItem 1 20
kill
END
# The band is still on it. Then behind a film in mid-level, with gems from its board.
play 2> "$work/log" <<END
scene older/game.json
until visit stretch 20
until olderOnItem 1 0
until olderThing older_balloon 0
debug OlderLevel 7
wait 1
touch 8
wait 2
press Help
wait 0.5
kill
END
cat "$work/log" >&2
gems=$(sed -n 's/^soft income: 1 \([0-9]*\) collect_in_level$/\1/p' "$work/log" | tail -1)
[ "$gems" ]
# The board comes back as it was, once, and the gems are his.
play <<END
scene older/game.json
until pins 4 20
until olderGems $gems 0
wait 2.5  # behind the game's name
shot board-again.png
debug TestGroupOfTheOlderGame A  # which opens the game anew; the board is still there
wait 2
until pins 4 20
touch 1
wait 2
kill  # in the middle of it, without a film
END
play <<END
scene older/game.json
until pins 2 20
wait 3
solve
until olderLevel 8 0
kill
END
# Three chests follow a level for gems; each opens once.
play <<END
scene older/game.json
until olderLevel 8 20
wait 1
debug Gems 100
debug CarriedBands 70
debug OlderLevel 17
until screen RowOffer 20
wait 2
press Skip
wait 1
win
until visit scroll 30
press GetBtn
until visit stretch 20
wait 1
stretch
until screen Finish 20
kill  # the chests wait
END
play <<END
scene older/game.json
until screen ChestSequence 20
wait 1
press RewardButton
press AdRewardButton
wait 0.5
shot chest.png
kill
END
play <<END
scene older/game.json
until screen ChestSequence 20
debug Gems 0
press GetButton  # its film was seen
until olderGems 50 1
shot chest-again.png
press RewardButton
press AdRewardButton
wait 2.5
kill  # with the second one open, too
END
play <<END
scene older/game.json
until screen ChestSequence 20
until olderGems 50 0
press GetButton
press LaterButton
until olderLevel 18 20
wait 2
kill
END
# With three keys a room opens. It is the same after a kill, and what was in its chests comes once.
play <<END
scene older/game.json
until olderLevel 18 20
wait 1
debug Keys 3
debug OlderLevel 20
wait 2
win
until visit scroll 30
press GetBtn
until visit stretch 20
wait 1
stretch
until visit offer 20
kill
END
play <<END
scene older/game.json
until visit offer 20  # his bands are on the thing
wait 1.5
press SkipBtn
until screen ChestsRoom 20
wait 1
press Chest5
press Chest1
until olderKeys 1 1
wait 1
shot room.png
kill
END
play <<END
scene older/game.json
until screen ChestsRoom 20
wait 2
shot room-again.png
press Chest9
until olderKeys 0 1
press SkipButton
touch 0
until olderLevel 21 0
# A row of levels goes on where it was, and what it pays is paid before the wheel has turned.
solve 1
wait 1
kill
END
play <<END
scene older/game.json
wait 3
debug Gems 5
solve 2
win
until screen RowWon 20
kill
END
play <<END
scene older/game.json
until olderLevel 21 20
until olderGems 105 0
until screen none 20
debug BackToTodaysGame
until olderLevel none 20
press Close  # of the daily gift
until pins 7 20
wait 3
shot today-again.png
until gems 7 0
until dressed 1 0
solve
until gems 17 1
END
