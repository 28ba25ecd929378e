Scenario: "AcceptNotice"
  press button "gdpr_privacy_screen/.../Continue" once active

Scenario: "Understand"
  press button "bubble/Bubble/Body" once active
  and wait 500 milliseconds

Scenario: "GoOn"
  press button "open_case_flow/.../Accept" once active

Scenario: "PickCards"
  press button "open_case_flow/Cards/List/Option.*" once active
  and wait 2 seconds

Scenario: "TakePrize"
  press button "generic_reward_screen/.../Continue" once active
  and wait 500 milliseconds

Scenario: "WearLater"
  press button ".*_unlocked_dialog/.../Continue" once active
  and wait 500 milliseconds

Scenario: "TakeReplacement"
  press button "replacement_dialog/.../Ok" once active
  and wait 500 milliseconds

Scenario: "DeclineOffer"
  press button "boost_bundle_dialog/.../Cross" once active
  and wait 500 milliseconds

Scenario: "DeclinePack"
  press button "details_dialog/.../Cross" once active
  and wait 500 milliseconds

Scenario: "DeclineBundle"
  press button "shop_bundle_fullscreen_dialog/.../Cross" once active
  and wait 500 milliseconds

Scenario: "ChooseFreeSong"
  press button "free_song_choice/.../Songs/Song.*" once active
  and wait 500 milliseconds
  and press button "free_song_choice/.../Take" once active
  and wait 2 seconds

Scenario: "ComeBack"
  press button "reactivation_dlg/.../Claim" once active
  and wait 500 milliseconds

Scenario: "EndSeason"
  press button "season_ended_dialog/.../Collect" once active
  and wait 500 milliseconds

Scenario: "EndTour"
  press button "ended_dialog/.../Claim" once active
  and wait 500 milliseconds

Scenario: "EnterVenue"
  press button "star_milestone_venue_info_dialog/.../Ok" once active
  and wait 4 seconds
  and press button "profile_screen/.../Journey/Cross" once active
  and wait 500 milliseconds

Scenario: "AnswerAll"
  register callback "Understand" when "bubble/Bubble/Body" is active on popup layers and button "bubble/Bubble/Body" is interactive
  and register callback "GoOn" when "open_case_flow/.../Accept" is active on popup layers
  and register callback "PickCards" when "open_case_flow/Cards/List/Option.*" is active on popup layers and button "open_case_flow/Cards/List/Option.*" is interactive
  and register callback "TakePrize" when "generic_reward_screen/.../Continue" is active on popup layers
  and register callback "WearLater" when ".*_unlocked_dialog/.../Continue" is active on popup layers
  and register callback "DeclineOffer" when "boost_bundle_dialog/.../Cross" is active on popup layers
  and register callback "TakeReplacement" when "replacement_dialog/.../Ok" is active on popup layers
  and register callback "DeclinePack" when "details_dialog/.../Cross" is active on popup layers
  and register callback "DeclineBundle" when "shop_bundle_fullscreen_dialog/.../Cross" is active on popup layers
  and register callback "ChooseFreeSong" when "free_song_choice/.../Songs/Song.*" is active on popup layers
  and register callback "ComeBack" when "reactivation_dlg/.../Claim" is active on popup layers
  and register callback "EnterVenue" when "star_milestone_venue_info_dialog/.../New" is active on popup layers
  and register callback "EndSeason" when "season_ended_dialog/.../Collect" is active on popup layers
  and register callback "EndTour" when "ended_dialog/.../Claim" is active on popup layers
