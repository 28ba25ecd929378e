Test Scenario: "Songs"
  Given default start with 12 stars
  When define [id] from cms "songconfig.Beatmaps#0.idLabel"
  And unlock song [id]
  And set song [id]
  And set song [id] to diamondplus
  Then define [score] from active song score
  And test [score] is "100,000" >> "A perfect play is worth [score]"
  And define [home] as homescreen beatmap
  And define [row] from cms "songconfig.Beatmaps#0.id"
  And test [home] is [row]
  And song audio is [id]
  When set all songs to five stars
  And set rank to 0
  And define [colour] from song colour
  And define [title] from song [id] title translation
  And define [cover] from song [id] album texture
  And define [songs] as song total
  And test [songs] is greater than 3
  And define [cards] from owned count of "wishlist" cards

Test Scenario: "Boxes"
  Given default start
  When 2 cases
  And case "song" in slot 3
  And scenario "popups.AnswerAll"
  And skip 3 hours
  And open slot 0

Test Scenario: "NewVenue"
  // The next song opens the rooftop.
  Given define [stars] from cms "gameconfig.StarMilestones#rooftop.starsRequired"
  And [stars]--
  And default start with [stars] stars
  And scenario "popups.AnswerAll"
  And unlock song "copper_kettle-easy"
  And set song "copper_kettle-easy"
  When press button "play_song_screen/Play" once active
  And start rhythm game
  And skip rhythm game to end
  And wait until rhythm game results ended
  And press button "rhythm_game_results_screen/.../Continue" once active
  And wait 7 seconds
  And wait until "play_song_screen/Play" interactive
  And wait 5 seconds
  And define [now] from actual currency "stars"
  Then test [now] is greater than [stars] >> "No venue opens yet"
  And press button "play_song_screen/Play" once active
  And start rhythm game

Test Scenario: "Tabs"
  Given default start with 60 stars
  And scenario "popups.AnswerAll"
  When active tab is social in friends
  Then "social_screen/Friends" is active
  And active tab is social in news
  And "social_screen/Friends" is not active
  And skip 30 seconds
  And active tab is home
  And active tab is social in friends
  And active tab is home
  And active tab is social
  And "social_screen/Friends" is not active

Test Scenario: "Settings"
  Given default start
  When set device settings "HapticFeedback" to off
  And set feature flags "SeasonsEnabled" on
  And define [flag] from feature flags "SeasonsEnabled"
  Then test [flag] is "on"
  And set feature flags "SeasonsEnabled" off
  And define [flag] from feature flags "SeasonsEnabled"
  And test [flag] is "off"
  And define [flag] from feature flags "FailingKeepsStreak"
  And test [flag] is "off"
  And set ftue flags 1 to 1
  And cheat "Bot/Stop"
  And close all ftue
  And show touch debug
  And wait 1 seconds
  And hide touch debug
  And skip to date "31/12/2026 12:00:00"
  And set time to 30000 days
  And set language to "de"
  And wait until "play_song_screen/Play" interactive

Test Scenario: "Numbers"
  Given default start with 12 stars
  When set language to "de"
  And wait until "play_song_screen/Play" interactive
  And define [id] from cms "songconfig.Beatmaps#0.idLabel"
  And unlock song [id]
  And set song [id] to diamondplus
  And set song [id]
  And wait 1 seconds
  Then define [score] from active song score
  And test [score] is "100.000"
  And define [shown] as text at "play_song_screen/.../Words/Score"
  And test [shown] is greater than 99999

Test Scenario: "AfterAMonth"
  Given default start with 12 stars
  And scenario "popups.AnswerAll"
  When define [songs] as song total
  And define [gems] from actual currency "gems"
  And skip 31 days
  And restart session
  And wait 20 seconds
  Then define [now] as song total
  And test [now] is greater than [songs] >> "No free song came"
  And define [now] from actual currency "gems"
  And test [now] is greater than [gems] >> "Nobody was welcomed back"
