using System.Collections;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shop;
using Kestrine.Screens.SongCarousels;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_SongElementState.State;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_SongElementState : TypedFlowMultiToggle<SongLeaderboardEvent_SongElementState.State>
{
    public enum State { owned, buyable, gachabuyable, notbuyable }
}

/// <summary>Shows a song with which the player can take part today if they own it. Some songs can be bought here.</summary>
public sealed class SongLeaderboardEvent_SongElement : SongFanCard
{
    public enum SelectionType { Join = 0, Preview = 1 }

    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd leaderboardEventsFrontEnd = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem boxSystem = null!;
    [Inject] readonly LeaderboardEventBundleSettings eventBundleSettings = null!;
    [Inject] readonly LeaderboardEventBundleClientSystem intendedPurchase = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly EventBus eventBus = null!;

    [Authored] FlowMultiToggle? state = null;
    [Authored] SongInfoElement? songElement = null;
    [Authored] UIButton joinBtn = null!, previewBtn = null!;
    /// <summary>Buys the song. The button's label, if it has one, shows the price.</summary>
    [Authored] UIButton buySongBtn = null!;
    /// <summary>Opens the offer of the showdown's box, which may contain the song.</summary>
    [Authored] UIButton? unlockViaGachaBtn = null;
    [Authored] CostElement? unlockViaGachaBtnCostElement = null;
    /// <summary>Shows the time until the showdown changes to other songs.</summary>
    [Authored] TimeElement? timerElement = null;
    [Authored] FlowMotion? songBoughtAni = null;

    LiveOpsLeaderboardEvent leaderboardEvent = null!;
    int segment;
    LiveOpsLeaderboardEventBeatmapSet? beatmapSet;
    Action<BeatmapTemplate, SelectionType>? clickedCb;
    Action? refreshMainElementStateCallback;

    [Inject]
    void Listen(Signal<BeatmapUnlockedEvent> unlocked)
    {
        // The element is updated while a dialog still shows the new song, so that the song is already marked as owned when the dialog
        // closes. Songs from a box don't cause an update, since it would reveal them before the box opens.
        unlocked.Add(won =>
        {
            if (won.Template == BeatmapTemplate && won.rewardSource == BeatmapRewardSource.SongLeaderboardEvent) UpdateState();
        }, this);
        joinBtn.AddListener(() => clickedCb?.Invoke(BeatmapTemplate!, SelectionType.Join));
        previewBtn.AddListener(() => clickedCb?.Invoke(BeatmapTemplate!, SelectionType.Preview));
        buySongBtn.AddListener(() =>
        {
            if (beatmapSet != null && leaderboardEvent.CanBuySong(beatmapSet))
                leaderboardEventsFrontEnd.BuySong(leaderboardEvent, beatmapSet, OnBought);
        });
        if (unlockViaGachaBtn) unlockViaGachaBtn.AddListener(() => coroutineRunner.StartCoroutine(ShowBox(BeatmapTemplate!)));
    }

    /// <summary>Shows a song of the showdown.</summary>
    /// <param name="refreshMainElementStateCallback">Called when the player may have got another one of the day's songs.</param>
    public void Populate(
        LiveOpsLeaderboardEvent game, int segmentIndex, LiveOpsLeaderboardEventBeatmapSet beatmap,
        Action<BeatmapTemplate, SelectionType> clickCB, Action refreshMainElementStateCallback)
    {
        leaderboardEvent = game;
        segment = segmentIndex;
        clickedCb = clickCB;
        this.refreshMainElementStateCallback = refreshMainElementStateCallback;
        if (songElement && beatmap != beatmapSet) songElement.Setup(beatmap.beatmap!);
        beatmapSet = beatmap;
        BeatmapTemplate = beatmap.beatmap;
        UpdateState();
    }

    public void UpdateState()
    {
        if (timerElement) timerElement.InitialiseWithDebugOffset(leaderboardEvent.GetSegmentIndexEndTime(segment));

        var owned = beatmaps.IsOwned(BeatmapTemplate);
        if (state)
        {
            var shown = owned ? State.owned
                : leaderboardEvent.CanBuySong(beatmapSet!) ? State.buyable
                : State.notbuyable;
            state.Choose(shown, State.owned, State.notbuyable);
        }
        if (unlockViaGachaBtn)
            unlockViaGachaBtn.Object.Active = !owned && boxSystem.CanPotentiallyBuyBeatmap(leaderboardEvent.Template, BeatmapTemplate!);

        if (owned) return;
        if (songBoughtAni) songBoughtAni.Rewind(true);
        if (buySongBtn is UIButtonText labelled)
            labelled.ShowPrice(leaderboardEvent.BuySongCurrency, leaderboardEvent.GetBuySongCost(beatmapSet!));
        if (unlockViaGachaBtnCostElement)
            unlockViaGachaBtnCostElement.ShowBoxPrice(
                boxSystem.GetBundleShopItem(leaderboardEvent.Template), eventBundleSettings.defaultBundleCurrencyCost);
    }

    IEnumerator ShowBox(BeatmapTemplate wanted)
    {
        intendedPurchase.TrackIntendedPurchase(wanted);
        try
        {
            yield return shopItemDialogs.Show(boxSystem.GetBundleShopItem(leaderboardEvent.Template));
            // The offer's dialog closes as soon as the player has paid, and before the box has opened.
            while (purchaseHandler.IsBuying) yield return null;
        }
        finally { intendedPurchase.ClearTracking(); }
        if (beatmaps.IsOwned(wanted)) OnBought();
        else refreshMainElementStateCallback?.Invoke();
    }

    void OnBought()
    {
        if (!this) return;
        // All songs have to be updated: this one can't be bought any more, and if it was free, the others aren't free any longer.
        if (GetInParents<SongLeaderboardEvent_MainElement>() is { } panel)
            foreach (var card in panel.Object.GetAllInChildren<SongLeaderboardEvent_SongElement>()) card.UpdateState();
        StartRoutine(ShowBought());
    }

    IEnumerator ShowBought()
    {
        if (songBoughtAni)
            using (eventBus.LockInteraction("SongLeaderboardEvent.SongBought"))
                yield return songBoughtAni.PlayCoroutine(SequenceEventActions.PlayFromStart);
        if (settings.autoJoinAfterBuyingSong) clickedCb?.Invoke(BeatmapTemplate!, SelectionType.Join);
    }
}
