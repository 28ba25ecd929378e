using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Contains the actions on the screens of totaliser events: opening the event's dialog, playing its songs or replacing them, and claiming
/// its rewards.
/// </summary>
public sealed class LiveOpsTotaliserEventsFrontEnd : IOfferDialog
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly TotaliserEvtBoosterShopSystem boosterShop = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;

    TotaliserEvent_MainDialog? mainDialog;
    /// <summary>
    /// If the rules refused to change the event's songs, the time when this change was due. Without this field, the change would be
    /// requested again in each frame.
    /// </summary>
    DateTime refusedRefresh;
    /// <summary>
    /// How many songs the player had played when an offer of boosters was postponed, because they couldn't play at that time. Null if no
    /// offer was postponed.
    /// </summary>
    int? offerHeldBackAt;

    /// <summary>The tab from which the event's dialog was last opened.</summary>
    public MainMenuState? OpenedFrom { get; private set; }

    public void ShowInfoDialog(LiveOpsTotaliserEvent evt) =>
        screenManager.RequestDialog<TotaliserEvent_InfoDialog>(dialog => dialog.Setup(evt));

    // The event's dialog

    /// <summary>Opens the event's dialog.</summary>
    /// <param name="fromMenu">The tab to which the player returns. Null to use the same one as the last time.</param>
    public void ShowMainDialog(LiveOpsTotaliserEvent evt, MainMenuState? fromMenu = null)
    {
        OpenedFrom = fromMenu ?? OpenedFrom;
        liveOpsEventsFrontEnd.MarkEventSeen(evt);
        if (OpenedFrom == MainMenuState.PlaySong) appMusicSelector.StopMusic();
        OpenMainDialog(evt, postResults: false, hasRewards: false, null, OnMainDialogClosed);
    }

    /// <summary>Opens the event's dialog after a play. It first shows what the player has earned with the play.</summary>
    /// <param name="playedBeatmap">The song that was played. Null if it wasn't finished.</param>
    public void ShowMainDialogRewardFlow(LiveOpsTotaliserEvent evt, BeatmapTemplate? playedBeatmap)
    {
        appMusicSelector.StopMusic();
        OpenMainDialog(
            evt, postResults: true, playedBeatmap != null && AreThereAnyRewardsPostResults(), playedBeatmap,
            OnMainDialogClosedFromRewardFlow);
    }

    void OpenMainDialog(LiveOpsTotaliserEvent evt, bool postResults, bool hasRewards, BeatmapTemplate? played, Action onClosed) =>
        screenManager.RequestDialog<TotaliserEvent_MainDialog>(dialog =>
        {
            mainDialog = dialog;
            dialog.Setup(evt, postResults, hasRewards, onClosed);
            dialog.AddLastPlayedSongToAnimate(played);
            PlaySongIfSilent(evt);
        });

    /// <summary>
    /// If no music is playing, starts the music of the event's next song. If the event has no song left, chooses one that the player has
    /// already played.
    /// </summary>
    public void PlaySongIfSilent(LiveOpsTotaliserEvent evt)
    {
        if (appMusicSelector.SongTemplate != null) return;
        var beatmap = evt.GetPlayableBeatmapAtIndex(0) ?? evt.GetPlayedBeatmapAtIndex(0)?.beatmap;
        if (beatmap?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public bool AreThereAnyRewardsPostResults() =>
        userTransactions.GetSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd).Any()
        || userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd).Any() || FindUnseenPoints().Count > 0;

    /// <summary>Returns all points that the player hasn't seen yet. They come from plays, ads and purchases.</summary>
    public List<CurrencyTransactionStep> FindUnseenPoints() =>
        [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => step.Currency != null && step.Currency == settings.pointsCurrency)];

    void OnMainDialogClosed()
    {
        if (OpenedFrom != MainMenuState.PlaySong || !mainMenuController.SongFlowActive) return;
        playSongScreenController.PlayCurrentSong();
        playSongScreenController.ShowQueuedHardGateAnimation();
    }

    /// <summary>Opens the home screen if the player started the song there, since the play has led to the Events tab.</summary>
    void OnMainDialogClosedFromRewardFlow()
    {
        if (OpenedFrom != MainMenuState.PlaySong) return;
        mainMenuModel.AnimateInFromSongShown = false;
        mainMenuController.Open(MainMenuModel.Tab.Main);
    }

    // The event's songs

    public void EventSongSelected(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap)
    {
        if (!mainDialog || mainDialog.State != ScreenState.Active) DoEventSongSelected(evt, beatmap, fromHomeScreen: true);
        else mainDialog.DisplayAnimationsWhenEventSongSelected(() => DoEventSongSelected(evt, beatmap, fromHomeScreen: false));
    }

    /// <summary>Starts a song immediately, without the dialog's animation.</summary>
    public void DoEventSongSelected(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, bool fromHomeScreen) =>
        liveOpsEventsFrontEnd.StartRhythmGameForEvent(evt, beatmap, fromHomeScreen);

    /// <summary>
    /// Replaces the event's songs when they are due to change, which happens every few hours. Does nothing while the player is busy.
    /// </summary>
    /// <returns>Whether the songs were replaced.</returns>
    public bool TryRefreshSongsIfRequired(LiveOpsTotaliserEvent evt, bool ignoreUILocks, bool ignoreDialogs)
    {
        var due = evt.NextRefreshTime;
        // If the event's songs never change, its refresh duration is zero.
        if (evt.Template.refreshDuration <= TimeSpan.Zero || kestrineTime.Timestamp <= due || due == refusedRefresh || evt.CanEndEventNow())
            return false;
        // If the player is starting a song, that song has to remain part of the event until its notes begin.
        if (liveOpsEventsFrontEnd.IsGoingIntoRhythmGame || morvicClient.WaitingForResult || morvicClient.WaitingForRpcResult
            || !ignoreUILocks && interactionLocker.Locked || !ignoreDialogs && gameCanvas.ShowingDialogs)
            return false;
        morvicClient.Execute(new LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit(evt.Template.Root) { game = evt.Template });
        if (evt.NextRefreshTime > due) return true;
        Logger.Warn("We still need to refresh songs after audit is called.");
        refusedRefresh = due;
        return false;
    }

    /// <summary>Replaces the event's songs before they change for free. The player may have to pay for this.</summary>
    public bool PayToRefreshSongs(LiveOpsTotaliserEvent evt)
    {
        if (!evt.CanRefreshSongs || !evt.CanRefreshBringNewSongs() || evt.CanEndEventNow()
            || !TryPay(evt.PayToRefreshSongsCurrency, evt.PayToRefreshAllSongsCost, IAPTrafficSource.TotaliserEvent_RefreshSongs))
            return false;
        var before = evt.GetPlayableBeatmaps();
        morvicClient.Execute(new LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit(evt.Template.Root) { game = evt.Template });
        ShowBalance(evt.PayToRefreshSongsCurrency);
        return evt.GetPlayableBeatmaps() != before;
    }

    /// <summary>
    /// Replaces a song with another one. If the configuration has no dialog that lets the player choose how to pay, they watch an ad for
    /// it.
    /// </summary>
    public void ShowSwapSong(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, Action onSuccess)
    {
        if (settings.swapSongDialog == null) SwapSongViaAd(evt, beatmap, onSuccess);
        else screenManager.RequestDialog<TotaliserEvent_SwapSongDialog>(dialog => dialog.Setup(evt, beatmap, onSuccess));
    }

    /// <summary>Replaces a song with another one, for gems. Returns whether this has worked.</summary>
    public bool SwapSongViaGem(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap)
    {
        if (evt.PayToSingleSongSwapCost < 1 || evt.FindReplacement(beatmap) == null || evt.CanEndEventNow()
            || !TryPay(evt.PayToSwapSongCurrency, evt.PayToSingleSongSwapCost, IAPTrafficSource.TotaliserEvent_SwapSong))
            return false;
        morvicClient.Execute(
            new LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit(evt.Template.Root) { game = evt.Template, beatmap = beatmap });
        ShowBalance(evt.PayToSwapSongCurrency);
        return !evt.IsBeatmapActive(beatmap);
    }

    /// <summary>Replaces a song with another one after the player has watched an ad.</summary>
    /// <param name="onSuccess">Called after the song was replaced.</param>
    public void SwapSongViaAd(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, Action onSuccess) =>
        videoAdShowHelper?.ShowVideoAdGeneric(ad =>
        {
            ad.WatchType = VideoAdInProgressType.TotaliserEventSongReroll;
            ad.LiveOpEvent = evt.Template;
            ad.Beatmap = beatmap;
        }, _ => onSuccess(), null);

    bool TryPay(CurrencyDefinition? currency, int cost, IAPTrafficSource trafficSource) =>
        cost < 1 || currency != null && buyingHelper.CanAffordOrShowDialog(currency, cost, trafficSource);

    void ShowBalance(CurrencyDefinition? currency) => screenManager.RequestScreen<Game.Widgets.Currencies.CurrencyHUD>(hud =>
    {
        if (hud) hud.UpdateCurrencyToLastSeenValue(currency);
    }, lockInput: false);

    // The event's rewards

    /// <summary>
    /// Claims a reward and shows it. If the player gets another reward than the one that was displayed, a dialog tells them first.
    /// </summary>
    /// <param name="onComplete">Called after the reward was shown. Not called if the rules refused the claim.</param>
    public IEnumerator ClaimTotaliserReward(LiveOpsTotaliserEvent evt, TotaliserRewardElement step, Action? onComplete)
    {
        var claimed = morvicClient.ExecuteAndCaptureEvent<TotaliserEventRewardClaimedEvent>(
            new LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit(evt.Template.Root)
            {
                game = evt.Template, rewardIndex = step.RewardIndex,
            });
        if (!claimed.HasValue) yield break;
        if (evt.TotaliserProgress.GetRewardAtIndex(step.RewardIndex) is { } promised && promised == step.Reward
            && promised != claimed.Value.ReceivedReward)
            yield return screenManager.ShowDialog<ReplacementRewardDialog>(dialog => dialog.Setup(promised, claimed.Value.ReceivedReward));
        yield return genericRewardProcess.ShowRewardsProcess(
            new() { Transaction = claimed.Value.Transaction, CurrencySourceTransform = step.Rect, OnComplete = onComplete });
    }

    // Boosters

    /// <summary>
    /// Before some songs, offers boosters to a player who has none. The song starts in onClose, no matter what the player chooses.
    /// </summary>
    public void TryAutoShowBoostBundle(LiveOpsTotaliserEvent evt, Action onClose)
    {
        var played = evt.TotalPlayedBeatmapsCount - (int)settings.songsUntilInitialBundlePopupShow;
        var isDue = played == 0 || played > 0 && settings.songsPerBundlePopupShow > 0 && played % settings.songsPerBundlePopupShow == 0;
        // If the stored number of songs is higher than this event's, it comes from another event, in which the offer was postponed.
        if (offerHeldBackAt > evt.TotalPlayedBeatmapsCount) offerHeldBackAt = null;
        // If the offer was postponed, the player gets it with the next song.
        if (offerHeldBackAt is { } heldBackAt) isDue = evt.TotalPlayedBeatmapsCount > heldBackAt;

        if (!isDue || evt.NumberBoostersLeft > 0 || evt.HasBoostBundleBeenAutoSeenForCurrentPlayedSongsCount
            || boosterShop.GetShopItemForEvent(evt.Template) is not { HasExpired: false } offer || boosterShop.IsSoldOut(offer))
        {
            onClose();
            return;
        }

        if (hardGates.IsUserHardGated())
        {
            offerHeldBackAt = evt.TotalPlayedBeatmapsCount;
            onClose();
            return;
        }

        offerHeldBackAt = null;
        evt.SetBoosterBundleAutoSeenForCurrentPlayedSongsCount();
        ShowBoostBundle(evt.Template, onClose, backAvailable: false);
    }

    /// <summary>Shows an offer of boosters in its own dialog, which also explains what boosters do.</summary>
    public bool TryOpen(IShopItem item)
    {
        if (item is not TotaliserEvtBoosterShopItem boosters) return false;
        ShowBoostBundle(boosters.Event, static () => { });
        return true;
    }

    /// <summary>Opens the offer of boosters.</summary>
    /// <param name="onClose">Called when the dialog has closed, or if it can't be shown.</param>
    /// <param name="backAvailable">
    /// Whether the player returns to the previous screen when they close the dialog. False if the dialog appears before a song, which then
    /// starts.
    /// </param>
    public void ShowBoostBundle(LiveOpsTotaliserEventTemplate template, Action onClose, bool backAvailable = true)
    {
        coroutineRunner.StartCoroutine(Show());

        IEnumerator Show()
        {
            if (settings.boostBundlePopupPrefab != null)
                yield return screenManager.ShowDialog<TotaliserEvent_BoostBundleDialog>(dialog => dialog.Setup(template, backAvailable));
            onClose();
        }
    }
}
