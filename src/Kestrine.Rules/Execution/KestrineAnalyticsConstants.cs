namespace Kestrine.Rules.Execution;

/// <summary>The names that rules and client use in analytics reports. The evaluation of the reports relies on them.</summary>
public static class KestrineAnalyticsConstants
{
    // Names of events
    public const string
        Event_SessionStart = "session.start", BeatmapStartEvent = "beatmap.start", BeatmapEndEvent = "beatmap.end",
        StageProgress = "stage.progress", BeatmapFailEvent = "beatmap.fail", BeatmapStreakLostEvent = "beatmap.streak_lost",
        BeatmapContinueEvent = "beatmap.continue", BeatmapQuitEvent = "beatmap.quit", BeatmapLikeEvent = "beatmap.like",
        BeatmapUnlikeEvent = "beatmap.unlike", BeatmapPreviewEvent = "beatmap.preview", UserBalances = "user.balances",
        UserProperties = "user.properties", AppViewEvent = "app.view", PurchaseEvent = "ig.purchase", CollectEvent = "ig.collect",
        ChoiceEvent = "ig.choice", UnlockEvent = "ig.unlock", IAPBundleStartEvent = "iap.bundle_start",
        IAPBundleEndEvent = "iap.bundle_end", ShowdownBattle_Start = "battle.start", ShowdownBattle_End = "battle.player_end",
        ShowdownBattle_BotEnd = "battle.bot_end", ShowdownBattle_Beatmap = "battle.beatmap", CalibrationStartEvent = "calibration.start",
        CalibrationEndEvent = "calibration.end", TutorialProgressEvent = "tutorial.progress", BeatmapGameplayTapEvent = "beatmap.tap",
        BeatmapGameplaySwipeEvent = "beatmap.swipe", BeatmapGameplayHoldEvent = "beatmap.hold",
        BeatmapGameplayHoldSwipeEvent = "beatmap.holdswipe", BeatmapGameplaySwitchHoldEvent = "beatmap.switchhold",
        BeatmapGameplaySwitchHoldSwipeEvent = "beatmap.switchholdswipe", AdStartEvent = "ad.start", AdClickEvent = "ad.click",
        AdCompleteEvent = "ad.complete", AdRewardRecoveryEvent = "ad.reward_recovery", AdOfferEvent = "ad.offer",
        CampaignSessionEvent = "campaign.session", AppleMusicSignupEvent = "apple_music.signup", AppleMusicLoginEvent = "apple_music.login",
        AppleMusicSyncEvent = "apple_music.sync", TouchBugEvent = "tap.bug",
        DisableAdInterstitialDialogSeenEvent = "dialog.disable_interstitials", RecordBox_Progress = "record_box.progress",
        RecordBox_Queue = "record_box.queue", RecordBox_Complete = "record_box.complete", SessionSocialPlatform = "session.social_platform",
        SocialCopyTagEvent = "social.copy_tag", liveEventJoinEvent = "live_event.player_join",
        liveEventEndedEvent = "live_event.player_end", testNextGenStructureEvent = "test.nextgen_structure",
        DisableAdInterstitialDialogAction = "disable_interstitials.action";

    // Attributes
    public const string
        RecordBox_EndTime = "record_box_end_time", RecordBox_QueuedType = "record_box_queued_type", ArtistName = "artist_name",
        BeatmapId = "beatmap_id", GradeId = "grade_id", BeatmapUnlocked = "beatmap_unlocked", GeoIpCountryCode = "geoip_country_code",
        PointsScored = "beatmap_score", LeaderboardRegularScoreTotal = "leaderboard_score_total",
        LeaderboardDeluxeScoreTotal = "deluxe_leaderboard_score_total", MaxStreak = "streak_maximum", StreakLevel = "streak_level",
        MultiplierMaximum = "multiplier_maximum", StageIndex = "stage_id", BeatId = "beat_id", LaneId = "lane_id", ActionId = "action_id",
        NotesEarly = "notes_early", NotesTooEarly = "notes_early_high", NotesLate = "notes_late", NotesOK = "notes_ok",
        NotesGreat = "notes_great", NotesPerfect = "notes_perfect", NotesPerfectPlus = "notes_perfect_plus", NotesMiss = "notes_miss",
        Stutter_Fps_Total = "fps_stutter_total", Stutter_Audio_Total = "audio_stutter_total", Cpu_Mhz_Capability = "cpu_mhz_capability",
        Cpu_Mhz_Usage = "cpu_mhz_usage", WishlistBeatmapTotal = "wishlist_beatmap_total",
        AllDeluxeBeatmapsInUserCampaign = "all_deluxe_beatmaps_in_user_campaign",
        UnlockedDeluxeBeatmapsInUserCampaign = "unlocked_deluxe_beatmaps_in_user_campaign",
        OwnedDeluxeBeatmapsInUserCampaign = "owned_deluxe_beatmaps_in_user_campaign", DeluxeCardsBalance = "deluxe_cards_balance",
        DeluxeModeUnlocked = "deluxe_mode_unlocked", DeluxeLeaderboardId = "deluxe_leaderboard_id", DeluxeMedalTotal = "deluxe_medal_total",
        ModeUnlock = "mode_unlock", DiagonalSwipeScore = "diagonal_swipe_score",
        DiagonalSwipePossibleScore = "diagonal_swipe_possible_score", SwitchHoldStartScore = "switch_hold_start_score",
        SwitchHoldPossibleStartScore = "switch_hold_possible_start_score",
        SwitchHoldIntermediateBeatsScore = "switch_hold_intermediate_beats_score",
        SwitchHoldPossibleIntermediateBeatsScore = "switch_hold_possible_intermediate_beats_score",
        SwitchHoldSwipeScore = "switch_hold_swipe_score", SwitchHoldSwipePossibleScore = "switch_hold_swipe_possible_score",
        AllBeatmapsInUserCampaign = "all_beatmaps_in_user_campaign", OwnedBeatmapsInUserCampaign = "owned_beatmaps_in_user_campaign",
        TouchBug_TapBelowMissesCount = "tap_below_misses_count",
        TouchBug_TapBelowMissesThatCausedFailCount = "tap_below_misses_that_caused_fail_count",
        TouchBug_SingleTapWouldHaveConsumedAdjacentTileCount = "single_tap_would_have_consumed_adjacent_tile_count",
        TouchBug_AverageTouchStartTimestampOffset = "average_touch_start_timestamp_offset",
        TouchBug_MaxTouchStartTimestampOffset = "max_touch_start_timestamp_offset",
        TouchBug_AverageTouchTimestampOffset = "average_touch_timestamp_offset",
        TouchBug_MaxTouchTimestampOffset = "max_touch_timestamp_offset",
        TouchBug_TouchOffsetDeltaFromPerfect = "touch_offset_delta_from_perfect", LocCampaignBaseLocation = "base_location",
        LocCampaignActiveLocation = "active_base_location", LocCampaignLocalisedCampaign = "campaign_id", LeaderboardId = "leaderboard_id",
        MedalTotal = "medal_total", MedalPerfectScoreTotal = "perfect_score_total", PlayId = "play_id", AudioOutput = "audio_output",
        AudioVolume = "audio_volume", CalibrationOffsetSecs = "calibration_offset", CalibrationTotalPressesUp = "calibration_total_up",
        CalibrationTotalPressesDown = "calibration_total_down", VibrationMode = "vibration_mode", FriendsTotal = "friends_total",
        app_funnel_page = "app_funnel_page", Item = "ig_item", PLAYER_PAID_HARD_BALANCE = "ig_currency_paid_hard_balance",
        ItemGroup = "ig_item_group", ItemQuantity = "ig_item_quantity", CurrencySpendType = "ig_currency_type_spend",
        CurrencySpendAmount = "ig_currency_quantity_spend", RewardSource = "reward_source", iap_game_product_id = "iap_game_product_id",
        iap_purchase_id = "iap_purchase_id", iap_bundle_end_time = "iap_bundle_end_time", play_number_all = "play_number_all",
        play_number_beatmap = "play_number_beatmap", play_selection_type = "selection_type",
        play_selection_shuffle_forward_count = "shuffle_forward_count", play_selection_shuffle_backward_count = "shuffle_backward_count",
        promo_id = "promo_id", view_profile_source = "view_profile_source", view_profile = "view_profile", Venue_ID = "venue_id",
        ShowdownBattle_ID = "battle_id", ShowdownBattle_EndTime = "battle_end_time", ShowdownEnergyBalance = "ig_currency_energy_balance",
        Battle_Type = "battle_type", ShowdownBattle_BeatmapRank = "battle_beatmap_rank", ShowdownBattle_BeatmapScore = "beatmap_score",
        ShowdownBattle_Points = "battle_points", ShowdownBattle_OverallRank = "battle_overall_rank", Bot_ID = "bot_id",
        Bot_Name = "bot_name", Choice_ID = "choice_id", Ad_Placement = "ad_placement", Ad_Type = "ad_type", Ad_Reward = "ad_reward",
        Reward_Success = "reward_success", Ad_Watch_Reward_Success = "attempt_success", Apple_Placement = "apple_placement",
        Signup_Success = "signup_success", Rank_Beatmap = "rank_beatmap", TutorialFlow = "tutorial_flow",
        TutorialPhaseId = "tutorial_phase_id", TutorialPhaseName = "tutorial_phase_name", tour_season_id = "tour_season_id",
        tour_level_id = "tour_level_id", tour_level = "tour_level", tour_days_remaining = "tour_days_remaining",
        tour_premium_active = "tour_premium_active", live_event_slot_id = "live_event_slot_id",
        live_event_rewarded_type = "live_event_rewarded_type", PlayerLanguage = "player_language", copy_source = "copy_source",
        AdProfile = "ad_profile", live_event_id = "live_event_id", live_event_index = "live_event_index",
        live_event_room_id = "live_event_room_id", live_event_type = "live_event_type", live_event_type_leaderboard = "Leaderboard",
        live_event_type_totaliser = "TotaliserEvent", live_event_beatmap_id = "beatmap_id",
        live_event_skill_rating = "skill_rating", live_event_skill_bucket = "skill_bucket", live_event_max_song_score = "max_song_score",
        live_event_player_rank = "player_rank", TotaliserTokenBalance = "ig_totaliserevent_token_balance",
        TotaliserBoosterBalance = "ig_totaliserevent_boosterscount_balance";

    // Values of attributes
    public const string
        StarRoadRewardSource = "StarRoad", ModeUnlock_Deluxe = "Deluxe", ShopRewardSource = "Shop", IAPRewardSource = "IAP",
        PopupInterstitialRewardSource = "popup_interstitial", BattleType_Showdown = "showdown", Ad_Type_Rewarded = "Rewarded",
        Ad_Type_Interstitial = "Interstitial", ShuffleTypeVideoAd = "VideoAd", live_event_item_extra_play = "event-extra-play",
        live_event_item_prize_draw = "event-prize-wheel", live_event_item_event_song = "live-event-song";

    // Prefixes and suffixes of composed names
    public const string
        RecordBox_Slot_Prefix = "record_box_slot_", MedalTotalSuffix = "_total", CURRENCY_BALANCE_PREFIX = "ig_",
        CURRENCY_BALANCE_SUFFIX = "_balance", LockedCardsPrefix = "CardTotaliser-", season_change_rewardsource_prefix = "SeasonChange-",
        season_free_rewardsource_prefix = "SeasonFree-", season_premium_rewardsource_prefix = "SeasonPremium-";

    // Names of totaliser events
    public const string
        TotaliserSongSwap = "TotaliserSongSwap", TotaliserRefreshSongs = "TotaliserSongRefresh",
            TotaliserEventToken = "TotaliserEvent_Token";
}
