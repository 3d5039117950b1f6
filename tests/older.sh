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
until skins 1 20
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
until olderLevel 0 10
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
play <<END
scene older/game.json
until olderLevel 1 20
until olderBursts 1 0
until olderGems 10 0
wait 1
# Behind a film in mid-level, with gems from its board.
debug OlderLevel 7
wait 1
touch 8
until olderGems 11 20
until pins 4 20
press Help
wait 0.5
kill
END
# The board comes back as it was, once, and the gems are his.
play <<END
scene older/game.json
until pins 4 10
until olderGems 11 0
wait 2.5  # behind the game's name
shot board-again.png
debug TestGroupOfTheOlderGame A  # which opens the game anew
until pins 18 10
wait 2
solve
until olderLevel 8 0
kill
END
# With three keys a room opens. It is the same after a kill, and what was in its chests comes once.
play <<END
scene older/game.json
until olderLevel 8 20
wait 1
debug OlderKeys 3
debug OlderLevel 20
until screen RowOffer 20
wait 2
press Skip
wait 1
win
until visit scroll 30
press GetBtn
until visit stretch 10
wait 1
drag 270 150 270 155 6
until visit offer 10
kill
END
play <<END
scene older/game.json
until visit offer 20  # his bands are on the thing
wait 1.5
press SkipBtn
until screen ChestsRoom 10
wait 1
press Chest5
press Chest1
until olderKeys 1 20
wait 1
shot room.png
kill
END
play <<END
scene older/game.json
until screen ChestsRoom 10
wait 2
shot room-again.png
press Chest9
until olderKeys 0 20
press SkipButton
touch 0
until olderLevel 21 0
debug BackToTodaysGame
until olderLevel none 20
press Close  # of the daily gift
until pins 7 20
wait 3
shot today-again.png
until gems 7 0
until dressed 1 0
solve
until gems 17 20
END
