using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Showdown;

/// <summary>Contains the player's actions in a showdown: buying a song, playing, opening the ranking, and seeing the result.</summary>
public sealed class LiveOpsLeaderboardEventsFrontEnd
{
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    // Buying a song

    public void BuySong(LiveOpsLeaderboardEvent evt, LiveOpsLeaderboardEventBeatmapSet set, Action onSuccess)
    {
        if (!IsOnOffer(evt, set)) return;
        if (!campaignSongsSystem.IsUserPlayable(set.beatmap)) playSongScreenController.ShowDisabledSongAttemptScreen(set.beatmap!);
        else if (settings.buySongDialog == null) DoTryBuySong(evt, set, onSuccess);
        else screenManager.RequestDialog<SongLeaderboardEvent_BuySongDialog>(
            dialog => dialog.Setup(evt, set, () => DoTryBuySong(evt, set, onSuccess)));
    }

    /// <summary>
    /// Whether the song can be bought now. The songs of the last day stay visible after the showdown has ended, but can't be bought any
    /// more.
    /// </summary>
    bool IsOnOffer(LiveOpsLeaderboardEvent evt, LiveOpsLeaderboardEventBeatmapSet set) =>
        !userBeatmaps.IsOwned(set.beatmap) && evt.IsBeatmapInSegmentNow(set.beatmap) && kestrineTime.Timestamp < evt.EventEndTime;

    public void DoTryBuySong(LiveOpsLeaderboardEvent evt, LiveOpsLeaderboardEventBeatmapSet set, Action onSuccess)
    {
        // The time for this song may have ended while the player was looking at the price.
        if (!IsOnOffer(evt, set)) return;
        var cost = evt.GetBuySongCost(set);
        if (evt.BuySongCurrency is { } currency
            && !buyingHelper.CanAffordOrShowDialog(currency, cost, IAPTrafficSource.SongLeaderboardEvent_BuySong)) return;
        if (cost < 1) DoBuySong(evt, set, onSuccess);
        else ShowBuySongConfirmation(evt, set, onSuccess);
    }

    public void ShowBuySongConfirmation(LiveOpsLeaderboardEvent evt, LiveOpsLeaderboardEventBeatmapSet set, Action onSuccess) =>
        popupSignal.Dispatch(new()
        {
            PrefabAsset = gameConfig.UIConfig.Screens.PopupConfirmScreen,
            TitleLoc = TamberLang.GetTranslator("songleaderboard-buysong-conf-title"),
            DescriptionLoc = TamberLang.GetTranslator("songleaderboard-buysong-conf-desc").Bind("cost", evt.GetBuySongCost(set)),
            ButtonALoc = TamberLang.GetTranslator("songleaderboard-buysong-conf-no"),
            ButtonBLoc = TamberLang.GetTranslator("songleaderboard-buysong-conf-yes"),
            ActionB = () => DoBuySong(evt, set, onSuccess), ActionBAfterClose = true,
        });

    public void DoBuySong(LiveOpsLeaderboardEvent evt, LiveOpsLeaderboardEventBeatmapSet set, Action onSuccess)
    {
        if (IsOnOffer(evt, set)) coroutineRunner.StartCoroutine(BuyAndShow(evt, set.beatmap!, onSuccess));
    }

    IEnumerator BuyAndShow(LiveOpsLeaderboardEvent evt, BeatmapTemplate beatmap, Action onSuccess)
    {
        while (morvicClient.WaitingForRpcResult) yield return null;
        // If the song's day ends in exactly this frame, the purchase is refused.
        if (!morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new BuySongForLeaderboardEvent_MorvicAudit(beatmap.Root) { beatmap = beatmap }).HasValue) yield break;
        screenManager.RequestScreen<CurrencyHUD>(hud =>
        {
            if (hud) hud.UpdateCurrencyToLastSeenValue(evt.BuySongCurrency);
        }, lockInput: false);
        yield return screenManager.ShowDialog<GenericRewardScreen>(gameConfig.UIConfig.Screens.SongUnlockedDialog, vantorFactory,
            screen => screen.Setup(
                new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = beatmap },
                continueLoc: settings.autoJoinAfterBuyingSong ? "songleaderboard-joinbtn" : null));
        onSuccess();
    }

    // Playing

    /// <summary>Starts the player's next attempt, or offers one if there is none left.</summary>
    /// <param name="attempts">If not null, this element first shows how the attempt is used up.</param>
    public void PlayEventOrShowEnergyPopup(LiveOpsLeaderboardEvent evt, SongLeaderboardEvent_AttemptsLeftElement? attempts = null)
    {
        if (evt.LeaderboardBeatmap is not { } beatmap) return;
        if (!userBeatmaps.IsOwned(beatmap))
        {
            if (!campaignSongsSystem.IsUserPlayable(beatmap)) playSongScreenController.ShowDisabledSongAttemptScreen(beatmap);
            return;
        }
        if (ShowOutOfAttemptsDialogIfRequired(evt)) return;
        if (attempts) coroutineRunner.StartCoroutine(WaitForLivesToUpdateAndPlaySongTask(evt, attempts));
        else DoGoToSong(evt);
    }

    /// <summary>If the player has no attempts left, offers another one. If they buy it, the song starts at once.</summary>
    /// <returns>Whether the player has no attempts left. This is also true if it is too late to buy one.</returns>
    public bool ShowOutOfAttemptsDialogIfRequired(LiveOpsLeaderboardEvent evt)
    {
        if (evt.NumAttemptsLeft > 0) return false;
        if (SongLeaderboardEvent_OutOfAttemptsDialog.IsThereTime(evt))
            screenManager.RequestDialog<SongLeaderboardEvent_OutOfAttemptsDialog>(
                dialog => dialog.Setup(evt, () => PlayEventOrShowEnergyPopup(evt)));
        return true;
    }

    public IEnumerator WaitForLivesToUpdateAndPlaySongTask(LiveOpsLeaderboardEvent evt, SongLeaderboardEvent_AttemptsLeftElement attempts)
    {
        using (eventBus.LockInteraction("SongLeaderboardEvent.UseAttempt"))
        {
            attempts.Set(evt.NumAttemptsLeft - 1, evt.NumAttemptsGiven, playAnimation: true);
            yield return new WaitSeconds(1);
        }
        DoGoToSong(evt);
    }

    /// <summary>Starts the song, unless the room has just closed.</summary>
    public void DoGoToSong(LiveOpsLeaderboardEvent evt)
    {
        if (evt.CanPlayMore()) liveOpsEventsFrontEnd.StartRhythmGameForEvent(evt, evt.LeaderboardBeatmap!, fromHomeScreen: false);
    }

    // Dialogs

    public void OpenLeaderboard(LiveOpsLeaderboardEvent evt, Action? onClosed = null) =>
        screenManager.RequestDialog<SongLeaderboardEvent_LeaderboardDialog>(dialog => dialog.Setup(evt, onClosed));
    public void ShowEventInfoDialog(LiveOpsLeaderboardEvent evt, Action? onClosed = null) =>
        screenManager.RequestDialog<SongLeaderboardEvent_InfoDialog>(dialog => dialog.Setup(evt, onClosed));

    /// <summary>Opens the wheel on which the player can win prizes for tickets.</summary>
    /// <param name="onClosed">Called when the player returns from the wheel, possibly with fewer tickets.</param>
    /// <param name="forceClaimAll">Whether the player has to use all spins before they can leave the wheel.</param>
    public void ShowGachaRewardsDialog(LiveOpsLeaderboardEvent evt, Action? onClosed = null, bool forceClaimAll = false) =>
        screenManager.RequestDialog<SongLeaderboardEvent_ClaimRewardsDialog>(dialog => dialog.Setup(evt, forceClaimAll, () =>
    {
        // If the player has won a song, the home screen has opened behind the dialog.
        var isHome = playSongScreenController.Active;
        kestrineAudioState.ChangeMenuAudioSubFlowState(isHome ? eMenuAudioSubFlowState.PlayTab : eMenuAudioSubFlowState.EventsTab);
        if (isHome) playSongScreenController.PlayCurrentSong();
        onClosed?.Invoke();
    }));

    // The end of a room

    /// <summary>Ends the player's room if its time is over.</summary>
    /// <returns>Whether the room is ending now.</returns>
    public bool TryEndEventIfRequired(LiveOpsLeaderboardEvent evt, Action onEnded)
    {
        if (evt.CurrentLeaderboardEnded || !evt.CanEndLeaderboardNow() || loadingScreenController.Showing) return false;
        if (!evt.ClientOnly_TryingToEndLeaderboard && !morvicClient.WaitingForRpcResult) coroutineRunner.StartCoroutine(End(evt, onEnded));
        return true;
    }

    IEnumerator End(LiveOpsLeaderboardEvent evt, Action onEnded)
    {
        evt.ClientOnly_TryingToEndLeaderboard = true;
        Transaction? tickets = null;
        ShowdownTO? room = null;
        try
        {
            yield return morvicClient.RequestWithLock(
                eventBus, "SongLeaderboardEvent.EndLeaderboard", new EndShowdown_MorvicRpcReq(evt.Template.Root) { game = evt.Template },
                answer => room = (answer as EndShowdown_MorvicRpcResp)?.showdownTO, won => tickets = won);
        }
        finally { evt.ClientOnly_TryingToEndLeaderboard = false; }
        yield return OnEndedResult(evt, tickets, room, onEnded);
    }

    /// <summary>Shows the result if the player has a score and the configuration has a dialog for the result.</summary>
    public IEnumerator OnEndedResult(LiveOpsLeaderboardEvent evt, Transaction? tickets, ShowdownTO? room, Action onEnded)
    {
        if (evt.BestScoreInt > 0 && settings.leaderboardEndedDialog != null)
        {
            if (room != null) leaderboardEvents.GetDataProvider(evt).OnShowdownDataLoaded(room);
            if (!evt.CanEndEventNow())
            {
                // This dialog opens the wheel of prizes. So onEnded isn't called until the player returns from the wheel.
                yield return screenManager.ShowDialog<SongLeaderboardEvent_LeaderboardEndedDialog>(dialog => dialog.Setup(evt, onEnded));
                yield break;
            }
            // If the whole event has ended, too, this dialog is skipped, and the tickets count as seen.
            rewardHelper.SendAllTransactionStepsSeenAudit(tickets);
        }
        onEnded();
    }
}
