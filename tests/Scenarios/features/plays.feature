Test Scenario: "OwnChart"
  Given default start
  When play test beatmap tap 2 8 hold 1 10 12 flick 3 14 up hold flick 2 16 18 up left tap 1 20
  And rhythm game touch 8 0.5 0.2
  And rhythm game touch 10 0.2 0.2 12 0.2 0.2
  And rhythm game touch 14 0.8 0.2 14.2 0.8 0.4
  And start rhythm game
  And wait until song beats 9
  Then interaction 1 score is not 0
  And interaction 1 num score points is 1
  And interaction 1 score point 1 is not 0
  And interaction 2 score is 0
  And wait until song beats 15
  And interaction 2 score is not 0
  And interaction 3 score is not 0
  And interaction 4 score is 0
  And define [score] from rhythm game score
  And test [score] is not "0"
  And rhythm game touch { 0.5 0.2 } success count 0 fail count 1
  And set slow playback speed to on
  And rhythm game state is playing
  And skip rhythm game 2 seconds
  And skip rhythm game to end
  And wait until rhythm game ended
