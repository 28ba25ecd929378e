/*
 * Assigns sounds to the moments of the game, from the boot logo through menus, gameplay and shop
 * to live events. Nearly all of it is references to AudioTrigger rows, so a sound can be swapped
 * in the data while the code keeps asking for the same field. Values that change continuously are
 * WwiseRtpc parameters instead, and a few plain floats hold times and thresholds. The references
 * are nullable, so whoever fires a trigger has to allow for a moment without one.
 */
namespace Kestrine.Model.Audio;

[Record]
public partial class AudioTemplate : TesselItem
{
    [F(11)] public float PositiveFeedbackSoundThreshold;
    [F(21, Always), Unread] public float SongRepriseVolume;
    [F(33)] public partial VantorAsset? Wwise { get; set; }
    /// <summary>
    /// Enter and Exit are two independent triggers here and in the pairs below. A Wwise switch or
    /// parameter set on entry stays as it is until something sets it again, so the exit, or the
    /// next entry, has to undo it.
    /// </summary>
    [F(34)] public partial AudioTrigger? BootLogoFlowEnter { get; set; }
    [F(35)] public partial AudioTrigger? BootLogoFlowExit { get; set; }
    [F(36)] public partial AudioTrigger? MainMenuFlowEnter { get; set; }
    [F(37)] public partial AudioTrigger? MainMenuFlowExit { get; set; }
    [F(38)] public partial AudioTrigger? LoadingFlowEnter { get; set; }
    [F(39)] public partial AudioTrigger? LoadingFlowExit { get; set; }
    [F(40)] public partial AudioTrigger? InGameFlowEnter { get; set; }
    [F(41)] public partial AudioTrigger? InGameFlowExit { get; set; }
    [F(42)] public partial AudioTrigger? PreholdFlowEnter { get; set; }
    [F(43)] public partial AudioTrigger? PreholdFlowExit { get; set; }
    [F(44)] public partial AudioTrigger? GameplayFlowEnter { get; set; }
    [F(45)] public partial AudioTrigger? GameplayFlowExit { get; set; }
    [F(46)] public partial AudioTrigger? ResultsFlowEnter { get; set; }
    [F(47)] public partial AudioTrigger? ResultsFlowExit { get; set; }
    [F(48)] public partial AudioTrigger? GachaEnter { get; set; }
    [F(49)] public partial AudioTrigger? GachaExit { get; set; }
    [F(50)] public partial AudioTrigger? MusicSystemStart { get; set; }
    [F(51), Unread] public partial AudioTrigger? MusicSystemStop { get; set; }
    [F(52)] public partial AudioTrigger? GameplayMusicFail { get; set; }
    /// <summary>
    /// The rewind has a trigger at each end, so a sound that loops in between can be started by one
    /// and stopped by the other.
    /// </summary>
    [F(53)] public partial AudioTrigger? GameplayMusicRewindStart { get; set; }
    [F(54)] public partial AudioTrigger? GameplayMusicRewindEnd { get; set; }
    /// <summary>
    /// A plain number, held apart from the two rewind triggers, so changing it leaves their sounds
    /// as they are.
    /// </summary>
    [F(55)] public float MusicRewindTime;
    [F(56)] public partial AudioTrigger? GameplayPause { get; set; }
    [F(57)] public partial AudioTrigger? GameplayUnpause { get; set; }
    /// <summary>
    /// One trigger serves the countdown, with no slot for each number, unlike the star counts
    /// further down.
    /// </summary>
    [F(58)] public partial AudioTrigger? CountdownTick { get; set; }
    [F(59)] public partial AudioTrigger? CollectionTabExpand { get; set; }
    [F(60), Unread] public partial AudioTrigger? CollectionTabShrink { get; set; }
    [F(61)] public partial AudioTrigger? GameplayQuitSong { get; set; }
    [F(62), Unread] public WwiseRtpc? MusicPlaybackSpeed;
    [F(63)] public partial AudioTrigger? PlaybackSpeedIncrease { get; set; }
    [F(64)] public partial AudioTrigger? PlaybackSpeedDecrease { get; set; }
    /// <summary>
    /// The beatmap editor has its own pair, so its music can be paused without the effects of
    /// GameplayPause.
    /// </summary>
    [F(65)] public partial AudioTrigger? PauseBeatmapEditorMusic { get; set; }
    [F(66)] public partial AudioTrigger? ResumeBeatmapEditorMusic { get; set; }
    [F(70)] public partial AudioTrigger? TapInteraction { get; set; }
    [F(71)] public partial AudioTrigger? FlickInteraction { get; set; }
    [F(72)] public partial AudioTrigger? StarInteraction { get; set; }
    [F(73)] public partial AudioTrigger? BeatmappingInteraction { get; set; }
    /// <summary>
    /// A hold lasts, so it has two triggers where a tap, flick or star has one. If the sound at the
    /// start loops, the end is what has to stop it.
    /// </summary>
    [F(74)] public partial AudioTrigger? HoldInteractionStart { get; set; }
    [F(75)] public partial AudioTrigger? HoldInteractionEnd { get; set; }
    /// <summary>
    /// A curve and not a single factor, so the step from gain to EQ need not be linear.
    /// </summary>
    [F(76)] public AnimationCurveTO? GainToEQMap;
    [F(77)] public partial AudioTrigger? ShopFlowEnter { get; set; }
    [F(78)] public partial AudioTrigger? ShopFlowExit { get; set; }
    /// <summary>
    /// rtpcId says which parameter to drive. The one rtpcValue in the record cannot follow the
    /// tempo from song to song.
    /// </summary>
    [F(79)] public WwiseRtpc? MusicBPM;
    [F(80)] public WwiseRtpc? MusicBPMRatio;
    [F(81), Unread] public partial AudioTrigger? CompanyLogoFlowEnter { get; set; }
    [F(82), Unread] public partial AudioTrigger? CompanyLogoFlowExit { get; set; }
    [F(83)] public partial AudioTrigger? MainMenuSongChange { get; set; }
    /// <summary>
    /// A yes or no is passed as a number here, because an RTPC takes a float.
    /// </summary>
    [F(84)] public WwiseRtpc? IsMusicPlayingRtpc;
    [F(85)] public partial VantorAsset? InteractionVantorAsset { get; set; }
    /// <summary>
    /// This and the next trigger stand for opposite states. Neither resets the other, so one has to
    /// be fired whenever the state changes.
    /// </summary>
    [F(86)] public partial AudioTrigger? AudioIsDownloadedStateTrigger { get; set; }
    [F(87)] public partial AudioTrigger? AudioNotDownloadedStateTrigger { get; set; }
    [F(88)] public partial AudioTrigger? GachaBoxOpeningBoxClosed { get; set; }
    [F(89)] public partial AudioTrigger? PlaySongFlowEnter { get; set; }
    [F(90)] public partial AudioTrigger? PlaySongFlowExit { get; set; }
    [F(91)] public partial AudioTrigger? LeaderboardFlowEnter { get; set; }
    [F(92)] public partial AudioTrigger? LeaderboardFlowExit { get; set; }
    [F(93)] public partial AudioTrigger? EventsFlowEnter { get; set; }
    [F(94)] public partial AudioTrigger? EventsFlowExit { get; set; }
    [F(95)] public partial AudioTrigger? SocialHubFlowEnter { get; set; }
    [F(96)] public partial AudioTrigger? SocialHubFlowExit { get; set; }
    /// <summary>
    /// Idle and resume belong together: whatever the first one changes in the sound, the second has
    /// to bring back when the player returns.
    /// </summary>
    [F(97)] public partial AudioTrigger? PlayerActivityIdle { get; set; }
    [F(98)] public partial AudioTrigger? PlayerActivityResume { get; set; }
    /// <summary>
    /// Measured in seconds. It has no initializer, so it is 0 until the data gives a value.
    /// </summary>
    [F(99)] public float PlayerTimeoutSeconds;
    [F(100)] public partial AudioTrigger? FailContinueFlowEnter { get; set; }
    [F(101)] public partial AudioTrigger? FailContinueFlowExit { get; set; }
    [F(102), Unread] public partial AudioTrigger? UIOverlayChallengeAppear { get; set; }
    [F(103), Unread] public partial AudioTrigger? UIOverlayChallengeDisappear { get; set; }
    /// <summary>
    /// Each overlay has its own pair, so the sound for one can change without touching the others
    /// or the generic popup's.
    /// </summary>
    [F(104)] public partial AudioTrigger? UIOverlayCollectionAppear { get; set; }
    [F(105)] public partial AudioTrigger? UIOverlayCollectionDisappear { get; set; }
    [F(106), Unread] public partial AudioTrigger? UIOverlayGeniusAppear { get; set; }
    [F(107), Unread] public partial AudioTrigger? UIOverlayGeniusDisappear { get; set; }
    [F(108)] public partial AudioTrigger? UIOverlayProfileAppear { get; set; }
    [F(109)] public partial AudioTrigger? UIOverlayProfileDisappear { get; set; }
    [F(110)] public partial AudioTrigger? UIOverlaySettingsAppear { get; set; }
    [F(111)] public partial AudioTrigger? UIOverlaySettingsDisappear { get; set; }
    /// <summary>
    /// A parameter suits a value that keeps moving, where a trigger marks a single moment. The
    /// record does not state the range, so it has to agree with the setup in Wwise.
    /// </summary>
    [F(113)] public WwiseRtpc? RTPCCurrencyMedalFlockSeqPercent;
    [F(117), Unread] public partial AudioEvent? UICurrencyMedalAnimFlockStart { get; set; }
    [F(118), Unread] public partial AudioEvent? UICurrencyMedalAnimFlockFinish { get; set; }
    [F(119), Unread] public partial AudioEvent? UICurrencyMedalAnim { get; set; }
    [F(120)] public partial AudioTrigger? FtueOpenerFlowEnter { get; set; }
    [F(121)] public partial AudioTrigger? FtueOpenerFlowExit { get; set; }
    /// <summary>
    /// Two directions at two speeds make four triggers, and the caller has to choose by both: a
    /// slow hide needs FtueGameplayOverlayHideSlow.
    /// </summary>
    [F(122)] public partial AudioTrigger? FtueGameplayOverlayShowFast { get; set; }
    [F(123)] public partial AudioTrigger? FtueGameplayOverlayShowSlow { get; set; }
    [F(124)] public partial AudioTrigger? FtueGameplayOverlayHideFast { get; set; }
    [F(125)] public partial AudioTrigger? FtueGameplayOverlayHideSlow { get; set; }
    /// <summary>
    /// Each thumb has its own down and up, so the sounds can follow the left and right hand
    /// separately. The completion trigger after them belongs to neither thumb.
    /// </summary>
    [F(126)] public partial AudioTrigger? GameplayIntroLeftThumbDown { get; set; }
    [F(127)] public partial AudioTrigger? GameplayIntroLeftThumbUp { get; set; }
    [F(128)] public partial AudioTrigger? GameplayIntroRightThumbDown { get; set; }
    [F(129)] public partial AudioTrigger? GameplayIntroRightThumbUp { get; set; }
    [F(130)] public partial AudioTrigger? GameplayIntroInteractionComplete { get; set; }
    [F(131)] public partial AudioTrigger? GameplayStreakReduction { get; set; }
    [F(132)] public partial AudioTrigger? UIGenericPopupAppear { get; set; }
    [F(133)] public partial AudioTrigger? UIGenericPopupDisappear { get; set; }
    [F(134)] public partial AudioTrigger? UISongLike { get; set; }
    [F(135)] public partial AudioTrigger? UISongUnlike { get; set; }
    /// <summary>
    /// The counts 0 to 5 are separate fields and not an array, so the caller has to map a count to
    /// a field: 3 stars choose TargetStars3. No stars is a case with its own trigger, and a count
    /// above 5 has no field.
    /// </summary>
    [F(136)] public partial AudioTrigger? TargetStars0 { get; set; }
    [F(137)] public partial AudioTrigger? TargetStars1 { get; set; }
    [F(138)] public partial AudioTrigger? TargetStars2 { get; set; }
    [F(139)] public partial AudioTrigger? TargetStars3 { get; set; }
    [F(140)] public partial AudioTrigger? TargetStars4 { get; set; }
    [F(141)] public partial AudioTrigger? TargetStars5 { get; set; }
    /// <summary>
    /// Refers to a definition of a flying currency and not to a sound, unlike the trigger that
    /// follows it.
    /// </summary>
    [F(142)] public partial FlyingCurrencyDefinition? StarsFlyToSongFlyingCurrency { get; set; }
    [F(143)] public partial AudioTrigger? StarsFinishAwardingToSong { get; set; }
    [F(144)] public partial AudioTrigger? JourneyFillStart { get; set; }
    [F(145)] public partial AudioTrigger? JourneyFillEnd { get; set; }
    /// <summary>
    /// A second run from 0 to 5, independent of TargetStars. A change to the highest number of
    /// stars has to be made in both.
    /// </summary>
    [F(146)] public partial AudioTrigger? NewStars0 { get; set; }
    [F(147)] public partial AudioTrigger? NewStars1 { get; set; }
    [F(148)] public partial AudioTrigger? NewStars2 { get; set; }
    [F(149)] public partial AudioTrigger? NewStars3 { get; set; }
    [F(150)] public partial AudioTrigger? NewStars4 { get; set; }
    [F(151)] public partial AudioTrigger? NewStars5 { get; set; }
    /// <summary>
    /// The screen and the progress have separate pairs, so the progress sound can end while the
    /// screen stays open.
    /// </summary>
    [F(168)] public partial AudioTrigger? AppleMusicSyncUIStart { get; set; }
    [F(169)] public partial AudioTrigger? AppleMusicSyncUIEnd { get; set; }
    [F(170)] public partial AudioTrigger? AppleMusicSyncProgressStart { get; set; }
    [F(171)] public partial AudioTrigger? AppleMusicSyncProgressEnd { get; set; }
    [F(172)] public partial AudioTrigger? RetryLoadEnter { get; set; }
    [F(173)] public partial AudioTrigger? RetryLoadExit { get; set; }
    /// <summary>
    /// A bare switch, with no trigger around it, so it can set a state but not play an event. In
    /// Wwise a state only has meaning within its switch, so the two ids have to be changed
    /// together.
    /// </summary>
    [F(174)] public WwiseSwitch? ResetMusicSwitch;
    [F(175)] public partial AudioTrigger? SeasonBarFillStart { get; set; }
    [F(176)] public partial AudioTrigger? SeasonBarFillEnd { get; set; }
    [F(177)] public partial AudioTrigger? SeasonLevelUnlockScroll { get; set; }
    /// <summary>
    /// Goes with SongChangeAnticipationEvent, which has to come ahead of the song change, so the
    /// two should be tuned together.
    /// </summary>
    [F(178, Always)] public float SongChangeAnticipationTime;
    [F(179)] public partial AudioTrigger? SongChangeAnticipationEvent { get; set; }
    [F(180)] public partial AudioTrigger? SetMusicPreviewEvent { get; set; }
    [F(181)] public partial AudioTrigger? SeasonRewardOpenFinished { get; set; }
    [F(182), Unread] public partial AudioTrigger? DebugResetSongSpeed { get; set; }
    [F(183), Unread] public partial AudioTrigger? DebugDecreaseSongSpeed { get; set; }
    /// <summary>
    /// The default and the diamond prize have separate triggers, so the code that awards the prize
    /// has to know which kind was won.
    /// </summary>
    [F(184)] public partial AudioTrigger? PrizeWheelRewardDefaultPrizeWin { get; set; }
    [F(185)] public partial AudioTrigger? PrizeWheelRewardDiamondPrizeWin { get; set; }
    /// <summary>
    /// Passing from one segment to the next is a single moment and gets a trigger. The speed of the
    /// wheel changes all the time, so it is the parameter PrizeWheelSpinSpeed below.
    /// </summary>
    [F(186)] public partial AudioTrigger? PrizeWheelSpinSegmentChange { get; set; }
    [F(187)] public partial AudioTrigger? PrizeWheelCoinSpend { get; set; }
    [F(188)] public partial AudioTrigger? PrizeWheelSpinUp { get; set; }
    [F(189)] public partial AudioTrigger? PrizeWheelSpinDown { get; set; }
    [F(190)] public WwiseRtpc? PrizeWheelSpinSpeed;
    [F(191)] public partial AudioTrigger? LiveOpsEventWheelEnter { get; set; }
    [F(192)] public partial AudioTrigger? LiveOpsEventWheelExit { get; set; }
    [F(193)] public partial AudioTrigger? LiveOpsLeaderboardEventResultsEnter { get; set; }
    [F(194)] public partial AudioTrigger? LiveOpsLeaderboardEventResultsExit { get; set; }
    /// <summary>
    /// The states of a leaderboard event have one trigger each and no exit, so the trigger of the
    /// next state has to replace what the last one set. LeaderboardEventFindingPlayersState,
    /// further down, belongs to the same set.
    /// </summary>
    [F(195)] public partial AudioTrigger? LeaderboardEventChooseSongState { get; set; }
    [F(196)] public partial AudioTrigger? LeaderboardEventPlayingSongState { get; set; }
    [F(197)] public partial AudioTrigger? LeaderboardEventWrappingUpState { get; set; }
    [F(198)] public partial AudioTrigger? LeaderboardEventWaitingForNextSongState { get; set; }
    [F(199)] public partial AudioTrigger? LeaderboardEventEndOfEventState { get; set; }
    [F(200), Unread] public partial AudioTrigger? LeaderboardEventFocusTrue { get; set; }
    [F(201), Unread] public partial AudioTrigger? LeaderboardEventFocusFalse { get; set; }
    [F(202)] public partial AudioTrigger? MusicPreviewEnabled { get; set; }
    [F(203)] public partial AudioTrigger? MusicPreviewDisabled { get; set; }
    /// <summary>
    /// An alternative to MainMenuSongChange, held in its own field so that the caller can choose
    /// between them.
    /// </summary>
    [F(204)] public partial AudioTrigger? MainMenuSongChangeSilence { get; set; }
    /// <summary>
    /// The modes have no exit trigger either. The mode has to be set for each kind of play, or the
    /// sound engine keeps the last one. GameplayModeTotaliserEvent below is one more of them.
    /// </summary>
    [F(205)] public partial AudioTrigger? GameplayModeRegular { get; set; }
    [F(206)] public partial AudioTrigger? GameplayModeDailyShuffle { get; set; }
    [F(207)] public partial AudioTrigger? GameplayModeLeaderboardEvent { get; set; }
    /// <summary>
    /// The three outcomes of comparing two positions. A better position is a lower number, so going
    /// from 5 to 3 is an improvement.
    /// </summary>
    [F(208)] public partial AudioTrigger? LeaderboardEventPositionImprove { get; set; }
    [F(209)] public partial AudioTrigger? LeaderboardEventPositionWorsen { get; set; }
    [F(210)] public partial AudioTrigger? LeaderboardEventPositionStaySame { get; set; }
    [F(211), Unread] public partial AudioTrigger? LeaderboardEventJoinComplete { get; set; }
    /// <summary>
    /// Chosen by where the loading starts and where it leads. Going from one song straight to
    /// another has its own trigger, so it need not pass through the frontend's sounds.
    /// </summary>
    [F(212)] public partial AudioTrigger? LoadingFrontendToRhythmGame { get; set; }
    [F(213)] public partial AudioTrigger? LoadingRhythmGameToFrontend { get; set; }
    [F(214)] public partial AudioTrigger? LoadingRhythmGameToRhythmGame { get; set; }
    [F(215)] public partial AudioTrigger? LeaderboardEmotePop { get; set; }
    [F(216)] public partial AudioTrigger? LeaderboardEventFindingPlayersState { get; set; }
    [F(217), Unread] public partial AudioTrigger? DebugIncreaseSongSpeed { get; set; }
    /// <summary>
    /// The version of the beatmap is told apart while loading, separately from the gameplay mode
    /// and the direction of the loading.
    /// </summary>
    [F(218)] public partial AudioTrigger? LoadingStandardBeatmap { get; set; }
    [F(219)] public partial AudioTrigger? LoadingDeluxeBeatmap { get; set; }
    [F(220)] public partial AudioTrigger? GameplayModeTotaliserEvent { get; set; }
    [F(221)] public partial AudioTrigger? CustomisationsFlowEnter { get; set; }
    [F(222)] public partial AudioTrigger? CustomisationsFlowExit { get; set; }
    [F(223)] public partial AudioTrigger? LiveOpsTotaliserEventEnter { get; set; }
    [F(224)] public partial AudioTrigger? LiveOpsTotaliserEventExit { get; set; }
}
