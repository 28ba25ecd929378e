@first-hour
Test Scenario: "FirstSong"
  Given default start
  And all flawless is on
  When press button "play_song_screen/Play" once active
  And start rhythm game
  And wait until rhythm game results ended
  And press button ".../Continue" once active
  Then ".../Words/Score" text is not "Not played yet" >> "The play left no score"
