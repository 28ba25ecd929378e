using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// The songs on offer, when others come, and what it costs not to wait. After a play its song stands first, until it leaves.
/// </summary>
public sealed class TotaliserEvent_SongListElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    /// <summary>"hasSongs", "noSongs" and "eventComplete"</summary>
    [Authored] FlowMultiToggle state = null!;
    [Authored] TotaliserEvent_SongElement? songPrefab = null;
    /// <summary>Goes when no other songs will come by themselves.</summary>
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

    /// <param name="paidToRefresh">The player wants to see what they got.</param>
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

    /// <summary>Where it costs nothing, the button says so: nothing is claimed with it.</summary>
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
        // Below whatever the template has above its songs.
        if (rows is { NumVisibleItems: > 0 }) LastPlayedSongElement.Object.SiblingIndex = rows.GetVisibleItems.First().Object.SiblingIndex;
        ShowState();
    }

    /// <summary>The others move up. Until it has gone, there is a song.</summary>
    public void TryAnimateOutLastPlaySong()
    {
        if (LastPlayedSongElement) LastPlayedSongElement.PlayJustPlayedAniAndDestroy(() =>
        {
            LastPlayedSongElement = null;
            if (this) ShowState();
        });
    }
}
