@first-hour
Test Scenario: "FirstSong"
  Given default start
  And all flawless is on
  When press button "play_song_screen/Play" once active
  And start rhythm game
  And wait until rhythm game results ended
  And press button ".../Continue" once active
  Then ".../Words/Score" text is not "Not played yet" >> "The play left no score"

Scenario: "PlaySong"
  Given cheat "Bot/Play this song"
  When wait until rhythm game results ended
  And press button "rhythm_game_results_screen/.../Continue" once active
  Then wait until "play_song_screen/Play" interactive
  And define [stars] from actual currency "stars"
  And test [stars] is greater than 0 >> "The play brought no stars"

@first-hour
Test Scenario: "FirstHour"
  Given register callback "popups.Understand" when "bubble/Bubble/Body" is active on popup layers
  And register callback "popups.AcceptNotice" when "gdpr_privacy_screen/.../Continue" is active
  When press button "intro_questionnaire_dialog/.../Answers/Answer.*#1" once active
  And press button "intro_questionnaire_dialog/.../Continue" once active
  And remove callback "AcceptNotice"
  And press button "how_to_play/.../Ok" once active
  And press button "ftue_select_song_screen/Page/Songs/Song.*#2" once active
  And press button "ftue_select_song_screen/Play" once active
  And scenario "PlaySong"
  And press button "open_case_flow/.../Accept" once active
  And press button "play_song_screen/Song/Row/Next" once active
  And press button "play_song_screen/Play" once active
  And scenario "PlaySong"
  And press button "main_menu/Bar/Tabs/Shop" once active
  Then wait until "shop_screen" interactive
