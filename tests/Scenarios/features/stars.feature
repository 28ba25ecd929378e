Test Scenario: "Experienced"
  Given default start with 12 stars
  When press button "play_song_screen/Play" once active
  And start rhythm game
  And wait until song time 5
  Then rhythm game state is playing
