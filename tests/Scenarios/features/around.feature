Test Scenario: "ShopAndBack"
  Given default start
  When active tab is shop
  Then "play_song_screen" is not active
  And active tab is home
  And "play_song_screen" is active
  When restart session
  And wait until "play_song_screen/Play" interactive
  Then button "play_song_screen/Play" is interactive
