using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.Ads;

/// <summary>
/// Shows the ads that the game offers, and informs the rules when an ad begins and ends. If an ad reports its success very late, the
/// callback for success is called even after the one for failure.
/// </summary>
public sealed class VideoAdShowHelper
{
    const string Channel = "VideoAds", LockName = "ShowVideoAdCoroutine";
    /// <summary>
    /// Longest waits in seconds: for the profile to reach the server, for an ad to appear, and for its result after the game has become
    /// visible again.
    /// </summary>
    const double LongestSync = 5, LongestStart = 10, LongestSilence = 10;

    [Inject] readonly LumoraVideoAdController lumoraVideoAdController = null!;
    [Inject] readonly VideoAdController videoAdController = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject(Optional = true)] readonly CommsBootstrap? commsBootstrap = null;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly QuillAudio quillAudio = null!;

    bool hasClickedAdvertSinceStarted;
    /// <summary>The last ad, if the game has stopped waiting for its result, which may still arrive. Otherwise null.</summary>
    VideoAdInProgressTO? unanswered;

    VideoAdsProfileTemplate? Profile => userVideoAds.ActiveVideoAdsProfile;

    // Ads for each place in the game

    public void ShowVideoAdForResults(Action? onComplete, Action? onFail) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForResultsCoroutine(onComplete, onFail));
    public IEnumerator ShowVideoAdForResultsCoroutine(Action? onComplete, Action? onFail) =>
        Show(Create(VideoAdInProgressType.Results, Profile?.resultsSettings?.videoAdType), onComplete, onFail);

    public IEnumerator ShowVideoAdForAdTotaliserCoroutine(Action? onComplete, Action? onFail) =>
        Show(Create(VideoAdInProgressType.AdTotaliser, Profile?.AdTotaliserSettings?.adType), onComplete, onFail);

    public void ShowVideoAdForStartSong(Action? onComplete, Action? onFail) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForStartSongCoroutine(onComplete, onFail));
    public IEnumerator ShowVideoAdForStartSongCoroutine(Action? onComplete, Action? onFail) =>
        Show(Create(VideoAdInProgressType.StartSong, Profile?.startSongSettings?.videoAdType), onComplete, onFail);

    public void ShowVideoAdForContinueGameplay(Action? onComplete, Action? onFail) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForContinueGameplayCoroutine(onComplete, onFail));
    public IEnumerator ShowVideoAdForContinueGameplayCoroutine(Action? onComplete, Action? onFail) =>
        Show(Create(VideoAdInProgressType.ContinueGameplay, Profile?.continueGameplaySettings?.videoAdType), onComplete, onFail);

    public void ShowVideoAdForShopItem(
        ShopItemTemplate? shopItemTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForShopItemCoroutine(shopItemTemplate, onComplete, onFail, placement));
    public IEnumerator ShowVideoAdForShopItemCoroutine(
        ShopItemTemplate? shopItemTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement)
    {
        var ad = Create(VideoAdInProgressType.DailyFreeGems, Profile?.shopSettings?.freeGemAdType);
        ad.FreeGemsShopItemTemplate = shopItemTemplate;
        return Show(ad, onComplete, onFail, placement);
    }

    public void ShowVideoAdForBonusCardsSelection(
        int selectionIndex, Action? onComplete, Action? onFail, VideoAdInProgressType placement) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForBonusCardsSelectionCoroutine(selectionIndex, onComplete, onFail, placement));
    /// <summary>Shows an ad for bonus cards. Afterwards, the cards are no longer offered, unless the reward may still arrive.</summary>
    public IEnumerator ShowVideoAdForBonusCardsSelectionCoroutine(
        int selectionIndex, Action? onComplete, Action? onFail, VideoAdInProgressType placement)
    {
        var ad = Create(VideoAdInProgressType.BonusCards, Profile?.bonusCardSettings?.adType);
        ad.BonusCardsSelectionIndex = selectionIndex;
        return Show(ad, () =>
        {
            onComplete?.Invoke();
            Expire();
        }, () =>
        {
            if (!MayStillPay) Expire();
            onFail?.Invoke();
        }, placement);

        void Expire() => morvicClient.Execute(new ExpireBonusCardsSystem_MorvicAudit(Config.Root));
    }

    public void ShowVideoAdForCampaignBoxSpeedup(
        CampaignGachaBoxSlotTemplate? slotTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForCampaignBoxSpeedupCoroutine(slotTemplate, onComplete, onFail, placement));
    public IEnumerator ShowVideoAdForCampaignBoxSpeedupCoroutine(
        CampaignGachaBoxSlotTemplate? slotTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement)
    {
        var ad = Create(VideoAdInProgressType.SpeedupBoxUnlock, Profile?.boxSpeedupSettings?.adType);
        ad.CampaignBoxSpeedupSlot = slotTemplate;
        return Show(ad, onComplete, onFail, placement);
    }

    public void ShowVideoAdForSongChoiceEvent(
        BaseLiveOpsEventTemplate? eventTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement) =>
        coroutineRunner.StartCoroutine(ShowVideoAdForSongChoiceEventCoroutine(eventTemplate, onComplete, onFail, placement));
    public IEnumerator ShowVideoAdForSongChoiceEventCoroutine(
        BaseLiveOpsEventTemplate? eventTemplate, Action? onComplete, Action? onFail, VideoAdInProgressType placement)
    {
        var ad = Create(VideoAdInProgressType.SongChoiceEvent, Profile?.songChoiceEventSettings?.videoAdType);
        ad.SongChoiceEvent = eventTemplate;
        return Show(ad, onComplete, onFail, placement);
    }

    public void ShowVideoAdHardGateUnblock(Action? onComplete, Action? onFail) => coroutineRunner.StartCoroutine(
        Show(Create(VideoAdInProgressType.HardGateUnblock, Profile?.hardGateSettings?.adType), onComplete, onFail));

    public void ShowVideoAdForSongLeaderboardEventExtraTurn(
        BaseLiveOpsEventTemplate? eventTemplate, Action? onComplete, Action? onFail)
    {
        var ad = Create(VideoAdInProgressType.SongLeaderboardEventAttempt, VideoAdType.RewardedAd);
        ad.SongLeaderboardEvent = eventTemplate;
        coroutineRunner.StartCoroutine(Show(ad, onComplete, onFail));
    }

    public void ShowVideoAdForSongLeaderboardEventBuyToken(
        BaseLiveOpsEventTemplate? eventTemplate, Action<Optional<VideoAdWatchResultEvent>>? onComplete, Action? onFail)
    {
        var ad = Create(VideoAdInProgressType.SongLeaderboardEventBuyPrizeTokens, VideoAdType.RewardedAd);
        ad.SongLeaderboardEvent = eventTemplate;
        coroutineRunner.StartCoroutine(Show(ad, onComplete, onFail, ad.WatchType));
    }

    /// <param name="populate">Has to set at least the ad's WatchType.</param>
    public void ShowVideoAdGeneric(
        Action<VideoAdInProgressTO> populate, Action<Optional<VideoAdWatchResultEvent>>? onComplete, Action? onFail)
    {
        var ad = Create(VideoAdInProgressType.None, VideoAdType.RewardedAd);
        populate(ad);
        if (ad.WatchType == VideoAdInProgressType.None)
            throw new InvalidOperationException("You must at least populate progressTO.WatchType");
        coroutineRunner.StartCoroutine(Show(ad, onComplete, onFail, ad.WatchType));
    }

    static VideoAdInProgressTO Create(VideoAdInProgressType watchType, VideoAdType? type) =>
        new(Config.Root) { WatchType = watchType, VideoAdType = type ?? VideoAdType.RewardedAd };

    // Which ads can be offered

    /// <summary>Whether the last ad may still report that it was watched. While this is true, its reward has to stay available.</summary>
    public bool MayStillPay => userVideoAds.IsAdInProgress || unanswered != null;
    public bool IsAdReady(VideoAdType type) => videoAdController.IsAdReady(type);
    public bool CanShowResultsAd(VideoAdsResultsTiming timing) =>
        Profile?.resultsSettings is { enabled: true } settings && settings.timing == timing && userVideoAds.CanShowPostResultsAd
        && IsAdReady(settings.videoAdType);
    public bool CanShowStartSongAd =>
        Profile?.startSongSettings is { enabled: true } settings && userVideoAds.CanShowStartSongAd && IsAdReady(settings.videoAdType);
    public bool CanShowHardGateAd => hardGates.CanWatchAdToUnblockNow() && lumoraVideoAdController.IsAdAvailableForHardGateUnblock;
    public bool CanSpeedUp(GachaBoxTemplate? box) =>
        lumoraVideoAdController.IsAdAvailableForGachaboxSpeedup && userVideoAds.CanShowCampaignBoxSpeedupAd
        && userVideoAds.CampaignBoxSpeedupRequirementsPass(box);
    public bool CanGiveExtraTry(LiveOpsSongShuffleEvent running) =>
        userVideoAds.SongChoiceEventRequirementsPass(running) && IsAdReady(Profile!.songChoiceEventSettings!.videoAdType);
    public bool CanBoostPoints(LiveOpsTotaliserEvent running) =>
        userVideoAds.TotaliserEventCanBoostByVideoAd(running.NumPointBoostAdsShownSinceSongRefresh)
        && IsAdReady(Profile!.liveOpsTotaliserEventSettings!.videoAdType);
    public bool CanSwapSong(LiveOpsTotaliserEvent running) =>
        running.CanShowSongSwapAd && IsAdReady(Profile!.liveOpsTotaliserEventSettings!.videoAdType);
    public bool CanAutoPopupBonusCardsVideoAd() =>
        lumoraVideoAdController.IsAdAvailableForBonusCards && userVideoAds.CanCollectBonusRewards
        && (Profile?.bonusCardSettings?.homeScreenWidgetEnabled != true || userVideoAds.HasBonusCardsCollectableBoxInProgress);
    public bool ReadyToWatchAdForSongLeaderboardEventExtraTurn(LiveOpsLeaderboardEvent game) =>
        Profile?.liveOpsLeaderboardExtraTurnSettings is { } settings && videoAdController.IsAdReady(settings.videoAdType)
        && game.CanWatchAdForExtraTurn;
    public bool ReadyToWatchAdForSongLeaderboardEventBuyToken(LiveOpsLeaderboardEvent game) =>
        Profile?.liveOpsLeaderboardBuyPrizeTokenSettings is { prizeTokenCount: > 0 } settings
        && videoAdController.IsAdReady(settings.videoAdType) && game.CanWatchAdToBuyPrizeToken;

    /// <summary>Counts an offer that the player sees, whether they take it or not.</summary>
    public void TrackOffer(VideoAdInProgressType placement, VideoAdType type, string? reward = null)
    {
        var offer = analytics.GetEvent<AnalyticsEventDynamicTO>(AdOfferEvent).Add(Ad_Placement, placement.ToString())
            .Add(Ad_Type, UserVideoAds.GetAdTypeForAnalytics(type));
        if (reward != null) offer.Add(Ad_Reward, reward);
        analytics.TrackEvent(offer);
        coroutineRunner.StartCoroutine(CountOffer());
    }

    IEnumerator CountOffer()
    {
        // Waits until after drawing, since an offer may be shown while a command runs, and commands can't be nested.
        yield return WaitForDrawing.Instance;
        while (featureFlags.OfferAdWaitForRPCs && morvicClient.WaitingForRpcResult) yield return null;
        morvicClient.Execute(new OfferAd_MorvicAudit(Config.Root));
    }

    // Showing an ad

    /// <summary>Interstitials need no loading screen, since they cover the game at once.</summary>
    public static bool VideoAdTypeShowsLoadingScreen(VideoAdType type) => type != VideoAdType.Interstitial;

    IEnumerator Show(VideoAdInProgressTO ad, Action? onComplete, Action? onFail, VideoAdInProgressType? placement = null) =>
        Show(ad, _ => onComplete?.Invoke(), onFail, placement ?? ad.WatchType);

    IEnumerator Show(
        VideoAdInProgressTO ad, Action<Optional<VideoAdWatchResultEvent>>? onComplete, Action? onFail, VideoAdInProgressType placement)
    {
        Begin(ad);
        unanswered = null;
        // The lock is released even if the session ends meanwhile.
        using (eventBus.LockInteraction(LockName))
        {
            var start = Time.Unscaled;
            var isSynced = false;
            coroutineRunner.StartCoroutine(FlushAuditsAndRpcs(() => isSynced = true));
            if (VideoAdTypeShowsLoadingScreen(ad.VideoAdType))
            {
                yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
                while (!isSynced && Time.Unscaled - start < LongestSync) yield return null;
                if (!isSynced) Logger.WarnCh(Channel, "Timeout during profile sync before video ad show");
            }

            hasClickedAdvertSinceStarted = false;
            var isOver = false;
            videoAdController.ShowAd(ad.VideoAdType, () => Answer(rewarded: true), () => Answer(rewarded: false), OnRewardedAdClicked,
                placement.ToString());
            yield return WaitForAnswer(ad.VideoAdType, () => isOver);
            if (isOver) yield break;
            Logger.WarnCh(Channel, "The ad doesn't answer");
            isOver = true;
            unanswered = ad;
            // An ad that has appeared may still report its result. If it doesn't, the next session decides about the reward. An ad that
            // never appeared has failed.
            coroutineRunner.StartCoroutine(videoAdController.GetAdTracking(ad.VideoAdType) is { HasAppeared: true }
                ? Uncover(ad.VideoAdType, () => onFail?.Invoke())
                : ShowVideoAdComplete(ad.VideoAdType, rewarded: false, _ => onFail?.Invoke()));

            void Answer(bool rewarded)
            {
                if (isOver)
                    coroutineRunner.StartCoroutine(AnswerLate(rewarded));
                else
                    coroutineRunner.StartCoroutine(
                        ShowVideoAdComplete(ad.VideoAdType, rewarded, rewarded ? onComplete : _ => onFail?.Invoke()));
                isOver = true;
            }

            // The game no longer waits for this result, but a player who has watched the ad still gets the reward.
            IEnumerator AnswerLate(bool rewarded)
            {
                if (unanswered == ad) unanswered = null;
                while (morvicClient.WaitingForRpcResult) yield return null;
                if (userVideoAds.IsAdInProgress && userVideoAds.WatchTypeInProgress != ad.WatchType) yield break;
                if (rewarded && !userVideoAds.IsAdInProgress) Begin(ad);
                var result = End(rewarded);
                quillAudio.EnsureAudioIsNotMuted();
                if (rewarded) onComplete?.Invoke(result);
            }
        }
    }

    void Begin(VideoAdInProgressTO ad) => morvicClient.Execute(new StartAdWatch_MorvicAudit(Config.Root) { AdInProgress = ad });

    /// <summary>Waits for the ad's result: as long as the ad is shown, but only some seconds if no ad is visible.</summary>
    IEnumerator WaitForAnswer(VideoAdType type, Func<bool> isAnswered)
    {
        var tracking = videoAdController.GetAdTracking(type);
        for (var deadline = Time.Unscaled + LongestStart; !isAnswered() && tracking is { HasAppeared: false };)
        {
            if (Time.Unscaled >= deadline) yield break;
            yield return null;
        }
        for (var lastAway = Time.Unscaled; !isAnswered() && Time.Unscaled - lastAway < LongestSilence;)
        {
            if (tracking is { IsGameInFront: false }) lastAway = Time.Unscaled;
            yield return null;
        }
    }

    IEnumerator ShowVideoAdComplete(VideoAdType type, bool rewarded, Action<Optional<VideoAdWatchResultEvent>>? onComplete)
    {
        while (morvicClient.WaitingForRpcResult) yield return null;
        var result = End(rewarded);
        yield return Uncover(type, () => onComplete?.Invoke(result));
    }

    Optional<VideoAdWatchResultEvent> End(bool rewarded) => morvicClient.ExecuteAndCaptureEvent<VideoAdWatchResultEvent>(
        new EndAdWatch_MorvicAudit(Config.Root) { adWasRewarded = rewarded });

    IEnumerator Uncover(VideoAdType type, Action onComplete)
    {
        quillAudio.EnsureAudioIsNotMuted();
        if (VideoAdTypeShowsLoadingScreen(type)) yield return loadingScreenController.HideCoroutine();
        quillAudio.EnsureAudioIsNotMuted();
        // The reward is often given by another command, and no command can run while the server's answer is awaited.
        while (morvicClient.WaitingForRpcResult) yield return null;
        onComplete();
    }

    /// <summary>Sends to the server what the player did before the ad, in case the game crashes during the ad.</summary>
    IEnumerator FlushAuditsAndRpcs(Action onComplete)
    {
        commsBootstrap?.FlushServicesAndComms();
        while (commsBootstrap is { IsBusy: true }) yield return null;
        while (morvicClient.WaitingForRpcResult) yield return null;
        onComplete();
    }

    void OnRewardedAdClicked()
    {
        if (hasClickedAdvertSinceStarted)
        {
            Logger.LogCh(Channel, "Ignoring click for ad as already sent analytics for this ad click");
            return;
        }
        hasClickedAdvertSinceStarted = true;
        MorvicAnalyticEvent click = new(AdClickEvent);
        userVideoAds.PopulateInProgressAnalyticParams(click);
        var report = analytics.GetEvent<AnalyticsEventDynamicTO>(AdClickEvent);
        foreach (var (name, value) in click.Attributes) report.Add(name, value?.ToString() ?? "");
        analytics.TrackEvent(report);
    }
}
