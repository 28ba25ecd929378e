Scenario: "OwnAllSongs"
  define [rows] from cms "songconfig.Beatmaps"
  foreach [row] in [rows]
    define [label] from cms "[row].idLabel"
    if [label] is not "calibration.*"
      unlock song [label]
    end
  end

Scenario: "Events"
  When restart session
  And scenario "OwnAllSongs"
  And press button "main_menu/Bar/Tabs/Events" once active

Scenario: "PlayForEvent"
  When start rhythm game
  And skip rhythm game to end
  And wait until rhythm game results ended
  And press button "rhythm_game_results_screen/.../Continue" once active

Scenario: "Showdown"
  When press button "events_screen/.../panel/.../Join" once active
  And press button "events_screen/.../panel/.../Play" once active
  And scenario "PlayForEvent"
  And wait until "events_screen" interactive
  And define [hours] as 24
  And while "leaderboard_ended_dialog/.../Go" is not active
    skip 1 hours
    and wait 2 seconds
    and [hours]--
  End
  And press button "leaderboard_ended_dialog/.../Go" once active
  And define [tickets] from actual currency "tickets"
  And press button "claim_rewards_dialog/.../Spin" once active
  And press button "claim_rewards_dialog/.../Back" once active
  Then define [left] from actual currency "tickets"
  And test [left] is less than [tickets] >> "The wheel took no ticket"
  And skip [hours] hours

Scenario: "TourSong"
  When press button "main_dialog/.../Songs/.../Song/.../Play" once active
  And scenario "PlayForEvent"
  And wait until "main_dialog" interactive

Test Scenario: "Week"
  // A new venue on the way would lead home.
  Given default start with 250 stars
  And set ftue flags 5 to 1
  And scenario "popups.AnswerAll"
  And scenario "Events"
  When repeat 5
    scenario "Showdown"
  End
  And press button "events_screen/.../event_panel/.../Open" once active
  And scenario "TourSong"
  And scenario "TourSong"
  And define [coins] from actual currency "coins"
  And wait until "main_dialog/.../Content/Level.*#0/Ready" interactive
  And press button "main_dialog/.../Content/Level.*#0/Press" once active
  And wait 2 seconds
  And define [now] from actual currency "coins"
  And test [now] is greater than [coins] >> "Saturday's stop paid nothing"
  And skip 1 days
  And scenario "TourSong"
  And scenario "TourSong"
  And define [gems] from actual currency "gems"
  And wait until "main_dialog/.../Content/Level.*#1/Ready" interactive
  And press button "main_dialog/.../Content/Level.*#1/Press" once active
  And wait 2 seconds
  And define [now] from actual currency "gems"
  And test [now] is greater than [gems] >> "Sunday's stop paid nothing"
  And press button "main_dialog/.../Cross" once active

Test Scenario: "YearsAhead"
  Given default start with 60 stars
  And scenario "popups.AnswerAll"
  When skip to date "12/06/2031 12:00:00"
  And restart session
  And press button "play_song_screen/Season/.../Open" once active
  And wait until "season_pass_dialog" interactive
