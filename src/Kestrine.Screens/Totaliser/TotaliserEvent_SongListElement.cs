using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Lists the event's songs, and shows when they change and what it costs to change them earlier. After a play, the played song is first in
/// the list until it leaves.
/// </summary>
public sealed class TotaliserEvent_SongListElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    /// <summary>Has the states "hasSongs", "noSongs" and "eventComplete".</summary>
    [Authored] FlowMultiToggle state = null!;
    [Authored] TotaliserEvent_SongElement? songPrefab = null;
    /// <summary>Hidden if the songs don't change by themselves.</summary>
    [Authored] SceneObject? timedRefresh = null;
    [Authored] TimeElement refreshTime = null!;
    [Authored] UIButton payToRefreshBtn = null!;
    [Authored] CostElement? payToRefreshCost = null;

    LiveOpsTotaliserEvent totaliserEvent = null!;
    LocalPrefabPool<TotaliserEvent_SongElement>? rows;

    public TotaliserEvent_SongElement? LastPlayedSongElement { get; private set; }

    [Inject]
    void Listen() => payToRefreshBtn.AddListener(
        () => screenManager.RequestDialog<TotaliserEvent_RefreshSongsConfirmationDlg>(dialog => dialog.Setup(totaliserEvent, Pay)));

    void Pay()
    {
        if (totaliserFrontEnd.PayToRefreshSongs(totaliserEvent) && this) RefreshElements(paidToRefresh: true);
    }

    public void Setup(LiveOpsTotaliserEvent evt)
    {
        totaliserEvent = evt;
        RefreshElements(paidToRefresh: false);
    }

    /// <summary>Updates the list of songs.</summary>
    /// <param name="paidToRefresh">Whether the player has paid for new songs. If so, there is an animation for them.</param>
    public void RefreshElements(bool paidToRefresh)
    {
        GameObjectUtils.SetActiveIfExists(timedRefresh, !totaliserEvent.IsTotaliserComplete && totaliserEvent.WillSongsChangeByThemselves);
        refreshTime.InitialiseWithDebugOffset(totaliserEvent.NextRefreshTime);
        payToRefreshBtn.Object.Active =
            totaliserEvent.CanRefreshSongs && !totaliserEvent.IsTotaliserComplete && totaliserEvent.CanRefreshBringNewSongs();
        ShowRefreshPrice(totaliserEvent, payToRefreshBtn, payToRefreshCost);
        if (!songPrefab) return;
        rows ??= new(vantorFactory, songPrefab);
        rows.ResetIndex();
        for (var i = 0; i < totaliserEvent.NumPlayableBeatmaps; i++) rows.GetNext()!.Setup(totaliserEvent, i, paidToRefresh);
        rows.HideRemaining();
        ShowState();
    }

    /// <summary>Shows the price of new songs. If they cost nothing, the button says "free" and not "claim".</summary>
    public static void ShowRefreshPrice(LiveOpsTotaliserEvent evt, UIButton button, CostElement? tag = null)
    {
        PriceDisplay.Show(button, tag, evt.PayToRefreshSongsCurrency, evt.PayToRefreshAllSongsCost);
        if (evt.FreeToRefreshSongs && button is UIButtonText labelled) labelled.SetLoc("price-free");
    }

    void ShowState()
    {
        var hasRows = rows is { NumVisibleItems: > 0 } || LastPlayedSongElement;
        state["eventComplete"] = totaliserEvent.IsTotaliserComplete;
        state["hasSongs"] = !totaliserEvent.IsTotaliserComplete && hasRows;
        state["noSongs"] = !totaliserEvent.IsTotaliserComplete && !hasRows;
    }

    public void AddLastPlayedSongAndAnimateOut(BeatmapTemplate beatmap)
    {
        if (LastPlayedSongElement) LastPlayedSongElement.Object.Destroy();
        if (!songPrefab) return;
        LastPlayedSongElement = vantorFactory.InstantiateFromPrefab(songPrefab, songPrefab.Object.Parent)!;
        LastPlayedSongElement.SetPlayedBeatmap(totaliserEvent, beatmap);
        // The song is placed first in the list, but after all elements that the template has above the songs.
        if (rows is { NumVisibleItems: > 0 }) LastPlayedSongElement.Object.SiblingIndex = rows.GetVisibleItems.First().Object.SiblingIndex;
        ShowState();
    }

    /// <summary>
    /// Removes the last played song from the list with an animation. Until the animation has ended, the list doesn't count as empty.
    /// </summary>
    public void TryAnimateOutLastPlaySong()
    {
        if (LastPlayedSongElement) LastPlayedSongElement.PlayJustPlayedAniAndDestroy(() =>
        {
            LastPlayedSongElement = null;
            if (this) ShowState();
        });
    }
}
