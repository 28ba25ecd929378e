/*
 * Keeps ads loaded ahead of the moment they are needed, by combining the player's ad profile,
 * feature flags, requirements and live events. Signals about used-up ads, loading screens and game
 * states lead to LoadVideoAdsIfNecessary, mostly through SetAllowVideoAdLoad, which first tells
 * VideoAdController whether loading is allowed. For each ad type that is neither ready nor
 * loading, ShouldLoadVideoOfType gives the decision, and for interstitials it searches the
 * placements with FindPlacement. The checks read the profile anew each time, so loading screens
 * update it before they ask for ads. Listening starts on injection and ends in OnDiDestroyed.
 */
using Kestrine.Game.Commands;

namespace Kestrine.Game.Ads;

/// <summary>
/// Unknown comes first and is therefore the default value. Results carry it when no ad should be
/// loaded, and for rewarded ads, whose placement isn't looked up.
/// </summary>
public enum VideoAdPlacementType
{
    Unknown, BoxSpeedup, Shop, BonusCards, SongResults, HardGateUnlock, SongContinue, SongChoiceEvent, SongStart,
    LiveOpsLeaderboardEventExtraTurn, AdTotaliser, LiveOpsTotaliserEventBonusPoints, LiveOpsTotaliserEventSongSwap,
}

/// <summary>Decides which ads are loaded in advance, and when: never while a song is played.</summary>
public sealed class LumoraVideoAdController : IDiDestroyedHandler
{
    const string Channel = "VideoAds";

    /// <param name="VideoAdPlacement">The first placement that would show the ad now. Only determined for interstitials.</param>
    public readonly record struct ShouldLoadVideoResult(
        VideoAdType VideoAdType, VideoAdPlacementType VideoAdPlacement, bool ShouldLoadVideo)
    {
        public static ShouldLoadVideoResult CreateSuccess(VideoAdType type, VideoAdPlacementType placement) => new(type, placement, true);
        public static ShouldLoadVideoResult CreateFail(VideoAdType type) => new(type, VideoAdPlacementType.Unknown, false);
    }

    [Inject] readonly VideoAdController videoAdController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly VideoAdsProfileSystem videoAdsProfileSystem = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly Signal<VideoAdDepletedEvent> videoAdDepletedSignal = null!;
    [Inject] readonly Signal<Performance_AppStateChangedEvent> appStateChanged = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>
    /// Read from the player's data on each access, so a new profile counts from the next check on.
    /// While it is null, every placement check below is false and no interstitial is requested.
    /// </summary>
    VideoAdsProfileTemplate? Profile => userVideoAds.ActiveVideoAdsProfile;

    [Inject]
    void Listen(IDiDestroyer destroyer)
    {
        // Registering here is what gets OnDiDestroyed called, which undoes the three subscriptions
        // that follow.
        destroyer.AddDestroyable(this);
        videoAdDepletedSignal.Add(OnVideoAdDepletedEvent);
        appStateChanged.Add(OnAppStateChanged);
        eventBus.AddListener<GameControllerStateChangedEvent>(GameStateChanged);
    }

    /// <summary>
    /// Must mirror Listen: a listener left on a signal or bus that outlives this object would keep
    /// calling it after its session.
    /// </summary>
    public void OnDiDestroyed()
    {
        videoAdDepletedSignal.Remove(OnVideoAdDepletedEvent);
        appStateChanged.Remove(OnAppStateChanged);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(GameStateChanged);
    }

    // When ads are loaded

    void OnVideoAdDepletedEvent(VideoAdDepletedEvent _) => LoadVideoAdsIfNecessary();

    void OnAppStateChanged(Performance_AppStateChangedEvent change)
    {
        // Only the two loading stages matter here, the one into the main menu and the one into a
        // song. Other stages change neither the profile nor the permission to load.
        if (change.CurrentStage is not (Performance_AppStateChangedEvent.Stage.LoadingIntoMainMenu
            or Performance_AppStateChangedEvent.Stage.LoadingIntoRhythmGame)) return;
        // The profile comes first, since the line below may start loads at once, and the choice of
        // interstitials depends on the profile.
        UpdateVideoAdsProfileIfNecessary();
        SetAllowVideoAdLoad(true);
    }

    /// <summary>
    /// Every change to a state other than Playing allows loading and also looks for missing ads
    /// again, so an interstitial that had no placement before gets another chance.
    /// </summary>
    void GameStateChanged(GameControllerStateChangedEvent change) => SetAllowVideoAdLoad(change.NewState != GameControllerState.Playing);

    /// <summary>
    /// Called when the ad library reports that it has started, which can be after the session start
    /// has stopped waiting for it. The ads that couldn't be requested until then are requested now.
    /// </summary>
    public void VideoAdsConsentGiven() => SetAllowVideoAdLoad(true);

    /// <summary>
    /// The permission is passed on before any load is requested, so the controller already knows it
    /// when the requests arrive. With false, nothing is requested.
    /// </summary>
    public void SetAllowVideoAdLoad(bool allow)
    {
        videoAdController.SetAllowVideoAdLoad(allow);
        if (allow) LoadVideoAdsIfNecessary();
    }

    /// <summary>
    /// Can be called at any time and repeatedly, since types with an ad that is ready or on its way
    /// are skipped. It doesn't change whether loading is allowed.
    /// </summary>
    public void LoadVideoAdsIfNecessary()
    {
        foreach (var (type, tracking) in videoAdController.AdTrackingForAdType)
        {
            if (tracking.IsAdReady || tracking.IsLoadingAd) continue;
            var result = ShouldLoadVideoOfType(type);
            if (result.ShouldLoadVideo)
                Logger.LogCh(Channel, $"LoadVideoAdsIfNecessary For {type} ShouldLoadVideo:True Placement:{result.VideoAdPlacement}");
            else Logger.LogCh(Channel, $"LoadVideoAdsIfNecessary For {type} ShouldLoadVideo:False");
            if (result.ShouldLoadVideo) tracking.LoadAdIfNecessary();
        }
    }

    /// <summary>Updates the player's ad profile, which depends on what they have done so far.</summary>
    public void UpdateVideoAdsProfileIfNecessary()
    {
        // With the flag off, the stored profile stays as it is, and ShouldLoadVideoOfType refuses
        // every type by the same flag.
        if (!featureFlags.VideoAdsEnabled)
        {
            Logger.LogCh(Channel, "UpdateVideoAdsProfileIfNecessary but VideoAdsEnabled=false");
            return;
        }

        // No command can run while the server's answer is awaited. The next loading screen tries again.
        if (morvicClient.WaitingForResult) return;

        // The result may be null, which is treated like any other profile: if one was active
        // before, the command below is sent with null.
        var profile = videoAdsProfileSystem.DetermineVideoAdsProfile().Profile;
        var label = profile?.id ?? "NULL";
        // Without this test, each loading screen would send a command, even for an unchanged
        // profile.
        if (profile == Profile)
        {
            Logger.LogCh(Channel, "UpdateVideoAdsProfileIfNecessary but VideoAdsEnabled has not changed - still ", label);
            return;
        }

        Logger.LogCh(Channel, "UpdateVideoAdsProfileIfNecessary Profile Changing to ", label);
        // Unlike Execute, this doesn't end the session if the rules refuse the profile.
        morvicClient.ExecuteAndCaptureEvent<VideoAdsProfileUpdatedEvent>(
            new SetActiveVideoAdsProfile_MorvicAudit(Config.Root) { profile = profile });
    }

    // Which ads are loaded

    /// <summary>
    /// Decides whether an ad of this type should be loaded. Rewarded ads are always loaded, since players can choose one at any time. Other
    /// ads are only loaded if the game could show them now.
    /// </summary>
    public ShouldLoadVideoResult ShouldLoadVideoOfType(VideoAdType type)
    {
        // Tested before the ad type, so switching the feature off stops rewarded ads too.
        if (!featureFlags.VideoAdsEnabled) return ShouldLoadVideoResult.CreateFail(type);
        if (type == VideoAdType.RewardedAd) return ShouldLoadVideoResult.CreateSuccess(type, VideoAdPlacementType.Unknown);
        // Null is what means that no placement was found. For example, an interstitial whose only
        // fulfilled check is the shop's gives success with Shop, and one with no fulfilled check
        // gives a failure with Unknown.
        return FindPlacement(type) is { } placement
            ? ShouldLoadVideoResult.CreateSuccess(type, placement) : ShouldLoadVideoResult.CreateFail(type);
    }

    /// <summary>
    /// Returns at the first check that holds, so the order decides which placement is reported, but
    /// not whether an ad is loaded. If the shop and the song start would both show an ad, the
    /// result is Shop. A new placement needs a line here before it can cause an interstitial to be
    /// loaded.
    /// </summary>
    VideoAdPlacementType? FindPlacement(VideoAdType type)
    {
        if (ShouldLoadVideoOfType_AdTotaliser(type)) return VideoAdPlacementType.AdTotaliser;
        if (ShouldLoadVideoOfType_BoxSpeedup(type)) return VideoAdPlacementType.BoxSpeedup;
        if (ShouldLoadVideoOfType_Shop(type)) return VideoAdPlacementType.Shop;
        if (ShouldLoadVideoOfType_BonusCards(type)) return VideoAdPlacementType.BonusCards;
        if (ShouldLoadVideoOfType_SongResults(type)) return VideoAdPlacementType.SongResults;
        if (ShouldLoadVideoOfType_HardGateUnlock(type)) return VideoAdPlacementType.HardGateUnlock;
        if (ShouldLoadVideoOfType_SongContinue(type)) return VideoAdPlacementType.SongContinue;
        if (ShouldLoadVideoOfType_SongChoiceEvent(type)) return VideoAdPlacementType.SongChoiceEvent;
        if (ShouldLoadVideoOfType_SongStart(type)) return VideoAdPlacementType.SongStart;
        if (ShouldLoadVideoOfType_LiveOpsLeaderboardEventExtraTurn(type)) return VideoAdPlacementType.LiveOpsLeaderboardEventExtraTurn;
        if (ShouldLoadVideoOfType_LiveOpsTotaliserEventBonusPoints(type) || ShouldLoadVideoOfType_LiveOpsTotaliserEventSongSwap(type))
            return VideoAdPlacementType.LiveOpsTotaliserEventBonusPoints;
        return null;
    }

    public bool ShouldLoadVideoOfType_AdTotaliser(VideoAdType type) =>
        Profile?.AdTotaliserSettings is { enabled: true } settings && settings.adType == type && IsMet(settings.canShowRequirement);
    /// <summary>
    /// This check and those for song results, continuing, song choice and song start take the last
    /// condition from UserVideoAds, where the others evaluate a requirement from the profile's
    /// settings.
    /// </summary>
    public bool ShouldLoadVideoOfType_BoxSpeedup(VideoAdType type) =>
        Profile?.boxSpeedupSettings is { enabled: true } settings && settings.adType == type && userVideoAds.CanShowCampaignBoxSpeedupAd;
    /// <summary>
    /// Like its neighbours, this is false without a profile, without settings for the placement or
    /// with these disabled, and also if the settings name the other ad type.
    /// </summary>
    public bool ShouldLoadVideoOfType_Shop(VideoAdType type) =>
        Profile?.shopSettings is { enabled: true } settings && settings.freeGemAdType == type && IsMet(settings.canShowRequirement);
    public bool ShouldLoadVideoOfType_BonusCards(VideoAdType type) =>
        Profile?.bonusCardSettings is { enabled: true } settings && settings.adType == type && IsMet(settings.canShowRequirement);
    public bool ShouldLoadVideoOfType_SongResults(VideoAdType type) =>
        Profile?.resultsSettings is { enabled: true } settings && settings.videoAdType == type && userVideoAds.CanShowPostResultsAd;
    public bool ShouldLoadVideoOfType_HardGateUnlock(VideoAdType type) =>
        Profile?.hardGateSettings is { enabled: true } settings && settings.adType == type && IsMet(settings.canShowRequirement);
    public bool ShouldLoadVideoOfType_SongContinue(VideoAdType type) =>
        Profile?.continueGameplaySettings is { enabled: true } settings && settings.videoAdType == type
        && userVideoAds.CanShowContinueGameplayAd;
    public bool ShouldLoadVideoOfType_SongChoiceEvent(VideoAdType type) =>
        Profile?.songChoiceEventSettings is { enabled: true } settings && settings.videoAdType == type
        && userVideoAds.CanShowSongChoiceEventAd;
    public bool ShouldLoadVideoOfType_SongStart(VideoAdType type) =>
        Profile?.startSongSettings is { enabled: true } settings && settings.videoAdType == type && userVideoAds.CanShowStartSongAd;

    /// <summary>
    /// Two levels have to agree: the profile must allow the placement in general, and at least one
    /// leaderboard event that is active now must offer the extra turn.
    /// </summary>
    public bool ShouldLoadVideoOfType_LiveOpsLeaderboardEventExtraTurn(VideoAdType type) =>
        Profile?.liveOpsLeaderboardExtraTurnSettings is { enabled: true } settings && settings.videoAdType == type
        && IsMet(settings.canShowRequirement)
        && IsAnyActive<LiveOpsLeaderboardEvent>(running => ShouldLoadVideoOfType_LiveOpsLeaderboardEventExtraTurn(running, type));
    public bool ShouldLoadVideoOfType_LiveOpsLeaderboardEventBuyPrizeToken(VideoAdType type) =>
        Profile?.liveOpsLeaderboardBuyPrizeTokenSettings is { enabled: true } settings && settings.videoAdType == type
        && IsMet(settings.canShowRequirement)
        && IsAnyActive<LiveOpsLeaderboardEvent>(running => ShouldLoadVideoOfType_LiveOpsLeaderboardEventBuyPrizeToken(running, type));

    /// <summary>Whether this event offers an extra turn for watching an ad. The ad's type is ignored.</summary>
    public static bool ShouldLoadVideoOfType_LiveOpsLeaderboardEventExtraTurn(LiveOpsLeaderboardEvent running, VideoAdType _) =>
        running.CanWatchAdForExtraTurn;
    /// <summary>Whether this event offers a prize token for watching an ad. The ad's type is ignored.</summary>
    public static bool ShouldLoadVideoOfType_LiveOpsLeaderboardEventBuyPrizeToken(LiveOpsLeaderboardEvent running, VideoAdType _) =>
        running.CanWatchAdToBuyPrizeToken;

    /// <summary>
    /// The limit is exclusive: with two ads per song refresh, counts of 0 and 1 pass and 2 doesn't.
    /// A limit of 0 turns the offer off. One active event below the limit is enough.
    /// </summary>
    public bool ShouldLoadVideoOfType_LiveOpsTotaliserEventBonusPoints(VideoAdType type) =>
        FindTotaliserSettings(type) is { } settings && IsAnyActive<LiveOpsTotaliserEvent>(
            running => running.NumPointBoostAdsShownSinceSongRefresh < settings.numBonusPointAdsPerSongRefresh);
    /// <summary>
    /// Uses its own counter and limit, so players who have used up their bonus point ads can still
    /// be offered a song swap.
    /// </summary>
    public bool ShouldLoadVideoOfType_LiveOpsTotaliserEventSongSwap(VideoAdType type) =>
        FindTotaliserSettings(type) is { } settings && IsAnyActive<LiveOpsTotaliserEvent>(
            running => running.NumSongSwapAdsShownSinceSongRefresh < settings.numSongSwapAdsPerSongRefresh);

    /// <summary>
    /// Holds the conditions that both totaliser offers share. Null means that neither is available
    /// for this ad type, so the callers don't look at the events.
    /// </summary>
    VideoAdsLiveOpsTotaliserEventSettings? FindTotaliserSettings(VideoAdType type) =>
        Profile?.liveOpsTotaliserEventSettings is { enabled: true } settings && settings.videoAdType == type && IsMet(settings.requirement)
            ? settings : null;

    /// <summary>
    /// Picks the events of one kind out of all active ones. Without any of that kind the result is
    /// false.
    /// </summary>
    bool IsAnyActive<T>(Func<T, bool> wants) => userLiveOpsEvents.ActiveEvents.OfType<T>().Any(wants);
    /// <summary>
    /// Settings may leave the requirement null, and it is passed on as it is, so Requirements
    /// decides what that means.
    /// </summary>
    bool IsMet(RequirementTemplate? requirement) => requirements.IsRequirementsMet(requirement);

    // For screens: each property tells whether an ad for one part of the game is ready. The rules decide whether the player may watch it.

    public bool IsAdAvailableForAdTotaliser => videoAdController.IsAdReady(Profile?.AdTotaliserSettings?.adType ?? default);
    /// <summary>
    /// Only the readiness of the configured ad type is asked for, not whether the settings are
    /// enabled or their requirement is met. Parts of the game that use the same type share its ad,
    /// so their properties change together. Without a profile or settings, the question is about
    /// the enum's default type.
    /// </summary>
    public bool IsAdAvailableForBonusCards => videoAdController.IsAdReady(Profile?.bonusCardSettings?.adType ?? default);
    public bool IsAdAvailableForHardGateUnblock => videoAdController.IsAdReady(Profile?.hardGateSettings?.adType ?? default);
    public bool IsAdAvailableForGachaboxSpeedup => videoAdController.IsAdReady(Profile?.boxSpeedupSettings?.adType ?? default);
    public bool IsAdAvailableForDailyGems => videoAdController.IsAdReady(Profile?.shopSettings?.freeGemAdType ?? default);
}
