#!/bin/sh
# A level that was killed comes back as it was left and can be finished. Started by CTest: tests/killed.sh GAME PICTURES
set -eu
. tests/saves.sh

# While a band hangs on another one.
play <<END
until playing 0 20
level crossed
wait 0.2
tap 10 480
wait 1.9
tap 98 292
until caught yes 20
wait 0.8  # the board is saved every second
shot killed-hanging.png
kill
END
play <<END
press Close  # of the daily gift
until caught yes 20
until pins 4 0
until caught no 20
kill
END

# In the middle of a bigger one, from which two bands have gone.
play <<END
until pins 4 20
level ice-cream
wait 0.2
touch 5
wait 2
shot killed.png
kill
END
play <<END
until pins 7 20
wait 3  # behind the game's name
shot back.png
solve
until gems 10 20
END

# Zips, of which one is open and another one half.
play <<END
until playing 18 20
level scarf
wait 3
touch 1
pull 0 0.5
until zips 2 20
wait 2  # they are saved every two seconds
kill
END
play <<END
until zips 2 20
wait 3
shot zips.png
solve
until gems 20 20
END

# An older level that is won again pays once, even if the game is killed in the moment of its payment.
rm -r "$work/saves"
play <<END2
until playing 0 20
solve 2
level 1
wait 2
solve
until gems 30 20
kill
END2
play <<END2
press Close
until gems 30 0
touch 0  # past the map
until playing 2 0
wait 2
until gems 30 0
END2

# Between two chests: the room is the same, and what was in them comes once. A skin that was bought is worn.
rm -r "$work/saves"
play <<END3
until playing 0 20
wait 3  # behind the game's name
debug Gems 300
run Shop
wait 1
press BuyButton
until skins 1 20
wait 6  # while chance runs over the others
press Close
until gems 0 20
solve
debug Keys 3
win
press Chest5
press Chest1
until keys 1 20
wait 1
shot room.png
kill
END3
play <<END3
press Close
until screen ChestsRoom 10  # at once, before the map
wait 2
shot room-again.png
until keys 1 0
press Chest9
until keys 0 20
press SkipButton
touch 0
until playing 2 0
until dressed 1 0
END3

# The visit to a thing goes on at once: bands that flew are on it, or still with the player. Once it has burst, it doesn't come again.
rm -r "$work/saves"
play <<END4
level 14
debug Bands 14
win
until visit stretch 30
wait 0.7
tap 270 150  # the first bands want a touch each
tap 270 150
tap 270 150
until onItem 3 20
kill
END4
play <<END4
press Close
until visit stretch 20
until onItem 3 0
until carried 14 0
until gems 10 0
wait 1
drag 270 150 270 155 6
until burst 1 10
kill
END4
play <<END4
touch 0
until playing 15 0
until burst 1 0
until carried 5 0
until hammers 20 0
END4

# A machine of the toy shop that is being paid for costs no hammer more than its price.
rm -r "$work/saves"
play <<END5
until playing 0 20
debug Hammers 12
run ToyShop
wait 2
stand 1
until hammers 2 20
kill
END5
play <<END5
press Close
until playing 0 20
run ToyShop
wait 2
stand 1
until bought 1 20
until hammers 2 0
END5

# Gems that were taken are the player's, once; the others still lie there. A band on its way to a target hasn't been thrown, or has hit.
rm -r "$work/saves"
play <<END7
until playing 0 20
level crown
wait 2
touch 6
until gems 3 20
kill
END7
play <<END7
press Close
until finds 2 20
until gems 3 0
solve
until gems 19 0  # 9 of them lay on the board
level hit2
wait 2.7
touch 1
wait 0.1
kill
END7
play <<END7
until playing 16 20
wait 3
touch 1
until targets 0 20
solve
until gems 29 0
END7

# Two of its eight bands end in the hole, and only they: a kill while some fly there or to the dish changes nothing.
for seconds in 0.78 0.87 1.8; do
  rm -r "$work/saves"
  play <<END
until playing 0 20
level galaxy
wait 2
doom $seconds
touch 8
wait 9
END
  play <<END
press Close
until playing 49 20
solve
until carried 6 2
END
done

# A key that was found is in the row, once.
rm -r "$work/saves"
play <<END8
until playing 0 20
level 15
wait 2
touch 7
until keys 1 20
kill
END8
play <<END8
press Close
until keys 1 0
until finds 0 20
solve
until keys 1 0
END8

# A challenge: while it is offered, in its middle, at its reward, and behind the film that multiplies it. It is paid once.
rm -rf "$work/saves"
play <<END7
until playing 0 20
level 32
win
until map 33 40
press StartLevelButton
until screen ChallengeOffer 20
wait 1
kill
END7
play <<END7
press Close
until screen ChallengeOffer 40
wait 1
press StartBtn
until challenge 1.1 10
solve
until challenge 1.2 0
touch 2
wait 2
kill
END7
play <<END7
until challenge 1.2 40
wait 4
shot challenge-resumed.png
solve
until challenge 1.3 0
win
until screen ChallengeComplete 10
kill
END7
play <<END7
until screen ChallengeComplete 40
wait 1
press RewardedButton  # the pointer stands at x3
wait 3.5
press AdRewardButton
wait 0.2  # what the film pays is his at once
kill
END7
play <<END7
until playing 33 40
until challenge none 0
until gems 85 20
END7

# The special event: in its middle, and when its chest is open. It is played and paid once, and the next level has its key.
rm -rf "$work/saves"
play <<END9
until playing 0 20
level 39
win
press SpecialEventButton
until event open 40
press StartEventBtn
touch 2
wait 2
kill
END9
play <<END9
press Close
until event begun 0
until pins 12 20
wait 3
shot event-resumed.png
win
until screen ChestRewardScreen 10
kill
END9
play <<END9
until event over 40
until map 40 20
until gems 110 0
touch 0
until finds 1 20
END9

# An update in the middle of a level: its board is a new one, so gems that were taken from the old one lie there again.
rm -rf "$work/saves"
play <<END
until playing 0 20
level crown
wait 2
touch 6
until gems 3 20
kill
END
play --update <<END
press Close
until finds 5 20
until gems 0 0
until carried 0 0
solve
until gems 19 0  # 9 of them lay on the board
END
rm -r "$work/saves"
play <<END
until playing 0 20
level 15
wait 2
touch 7
until keys 1 20
kill
END
play --update <<END  # the key stays his, and doesn't lie on the new board again
press Close
until playing 15 20
until finds 0 0
until keys 1 0
kill
END
play <<END
until playing 15 20
until finds 0 0
kill
END
play --update <<END
until playing 15 20
until finds 0 0
solve
until keys 1 0
END

# In the middle of a visit it goes on, and the level before it stays won.
rm -rf "$work/saves"
play <<END
level 14
debug Bands 14
win
until visit stretch 30
kill
END
play --update <<END
press Close
until visit stretch 20
until gems 10 0
END

# An update puts another level where one was won: its rewards go on, and nobody plays it again.
for levels in "crown house 27" "scarf straps 25"; do
  # shellcheck disable=SC2086
  set -- $levels
  rm -r "$work/saves"
  play <<END8
until playing 0 20
kill
END8
  sed -i "s/\"$1\"/\"$2\"/" "$work/saves/Levels.json"
  play <<END8
press Close
level $3
win pay
until screen LevelComplete 20
kill
END8
  play --update <<END8
until screen LevelComplete 20
touch 0
until playing $(($3 + 1)) 0
END8
done
