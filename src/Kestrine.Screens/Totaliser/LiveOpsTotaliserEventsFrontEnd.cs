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

/// <summary>What a totaliser's screens do for the player: they open it, play its songs or get others, and claim its rewards.</summary>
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
    /// <summary>The time of the refresh that the rules have refused, so that it isn't requested again in every frame.</summary>
    DateTime refusedRefresh;
    /// <summary>
    /// The number of played songs at which an offer of boosters was held back, since the player couldn't play with them. Null if none was.
    /// </summary>
    int? offerHeldBackAt;

    /// <summary>The tab from which the event was opened last.</summary>
    public MainMenuState? OpenedFrom { get; private set; }

    public void ShowInfoDialog(LiveOpsTotaliserEvent evt) =>
        screenManager.RequestDialog<TotaliserEvent_InfoDialog>(dialog => dialog.Setup(evt));

    // The dialog

    /// <param name="fromMenu">Null if the player doesn't come from a tab. Then they go back to the previous one.</param>
    public void ShowMainDialog(LiveOpsTotaliserEvent evt, MainMenuState? fromMenu = null)
    {
        OpenedFrom = fromMenu ?? OpenedFrom;
        liveOpsEventsFrontEnd.MarkEventSeen(evt);
        if (OpenedFrom == MainMenuState.PlaySong) appMusicSelector.StopMusic();
        OpenMainDialog(evt, postResults: false, hasRewards: false, null, OnMainDialogClosed);
    }

    /// <summary>Opens the event's dialog after a play. It begins with what the play has brought.</summary>
    /// <param name="playedBeatmap">Null if the song wasn't finished.</param>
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

    /// <summary>If no music is playing, plays the event's next song, or one of those that were played if none is left.</summary>
    public void PlaySongIfSilent(LiveOpsTotaliserEvent evt)
    {
        if (appMusicSelector.SongTemplate != null) return;
        var beatmap = evt.GetPlayableBeatmapAtIndex(0) ?? evt.GetPlayedBeatmapAtIndex(0)?.beatmap;
        if (beatmap?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public bool AreThereAnyRewardsPostResults() =>
        userTransactions.GetSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd).Any()
        || userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd).Any() || FindUnseenPoints().Count > 0;

    /// <summary>Points that the player hasn't been shown yet, from plays, ads and purchases.</summary>
    public List<CurrencyTransactionStep> FindUnseenPoints() =>
        [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => step.Currency != null && step.Currency == settings.pointsCurrency)];

    void OnMainDialogClosed()
    {
        if (OpenedFrom != MainMenuState.PlaySong || !mainMenuController.SongFlowActive) return;
        playSongScreenController.PlayCurrentSong();
        playSongScreenController.ShowQueuedHardGateAnimation();
    }

    /// <summary>Goes back to the home screen if the player came from there, since the play has led to the events' tab.</summary>
    void OnMainDialogClosedFromRewardFlow()
    {
        if (OpenedFrom != MainMenuState.PlaySong) return;
        mainMenuModel.AnimateInFromSongShown = false;
        mainMenuController.Open(MainMenuModel.Tab.Main);
    }

    // Its songs

    public void EventSongSelected(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap)
    {
        if (!mainDialog || mainDialog.State != ScreenState.Active) DoEventSongSelected(evt, beatmap, fromHomeScreen: true);
        else mainDialog.DisplayAnimationsWhenEventSongSelected(() => DoEventSongSelected(evt, beatmap, fromHomeScreen: false));
    }

    /// <summary>Starts the song at once, without the dialog's animation.</summary>
    public void DoEventSongSelected(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, bool fromHomeScreen) =>
        liveOpsEventsFrontEnd.StartRhythmGameForEvent(evt, beatmap, fromHomeScreen);

    /// <summary>Replaces the event's songs when that is due, every few hours, but not while the player is busy.</summary>
    /// <returns>Whether the songs were replaced.</returns>
    public bool TryRefreshSongsIfRequired(LiveOpsTotaliserEvent evt, bool ignoreUILocks, bool ignoreDialogs)
    {
        var due = evt.NextRefreshTime;
        // An event whose songs stay has no refresh duration.
        if (evt.Template.refreshDuration <= TimeSpan.Zero || kestrineTime.Timestamp <= due || due == refusedRefresh || evt.CanEndEventNow())
            return false;
        // On the way into a play, the song that was chosen has to stay on offer until its notes begin.
        if (liveOpsEventsFrontEnd.IsGoingIntoRhythmGame || morvicClient.WaitingForResult || morvicClient.WaitingForRpcResult
            || !ignoreUILocks && interactionLocker.Locked || !ignoreDialogs && gameCanvas.ShowingDialogs)
            return false;
        morvicClient.Execute(new LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit(evt.Template.Root) { game = evt.Template });
        if (evt.NextRefreshTime > due) return true;
        Logger.Warn("We still need to refresh songs after audit is called.");
        refusedRefresh = due;
        return false;
    }

    /// <summary>Buys new songs before the free refresh is due.</summary>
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

    /// <summary>Swaps a song for another one. Without a dialog that asks how to pay, the player watches an ad for it.</summary>
    public void ShowSwapSong(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, Action onSuccess)
    {
        if (settings.swapSongDialog == null) SwapSongViaAd(evt, beatmap, onSuccess);
        else screenManager.RequestDialog<TotaliserEvent_SwapSongDialog>(dialog => dialog.Setup(evt, beatmap, onSuccess));
    }

    /// <summary>Swaps a song for another one, and pays with gems. Returns whether that has worked.</summary>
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

    /// <param name="onSuccess">Called after the song has been swapped.</param>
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

    // Its rewards

    /// <summary>
    /// Claims a reward, and shows it. If it differs from the one that the ladder showed, a dialog tells the player first.
    /// </summary>
    /// <param name="onComplete">Called once the reward has been shown, but not if the claim was refused.</param>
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

    /// <summary>Offers boosters after every few songs to a player who has none. The song begins in onClose, whatever they choose.</summary>
    public void TryAutoShowBoostBundle(LiveOpsTotaliserEvent evt, Action onClose)
    {
        var played = evt.TotalPlayedBeatmapsCount - (int)settings.songsUntilInitialBundlePopupShow;
        var isDue = played == 0 || played > 0 && settings.songsPerBundlePopupShow > 0 && played % settings.songsPerBundlePopupShow == 0;
        // The offer was held back in another event, which has a count of its own.
        if (offerHeldBackAt > evt.TotalPlayedBeatmapsCount) offerHeldBackAt = null;
        // A player who couldn't play gets the offer with the next song.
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

    /// <summary>Shows boosters in the event's own dialog, which explains them.</summary>
    public bool TryOpen(IShopItem item)
    {
        if (item is not TotaliserEvtBoosterShopItem boosters) return false;
        ShowBoostBundle(boosters.Event, static () => { });
        return true;
    }

    /// <param name="onClose">Called when the dialog has closed, and also if it can't be shown.</param>
    /// <param name="backAvailable">False on the way into a song, where leaving the offer leads on, and not back.</param>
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
