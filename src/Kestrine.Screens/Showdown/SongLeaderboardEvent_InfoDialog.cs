/*
 * Shows a showdown's days with their songs and times, lets the player listen to the songs, and
 * leads to the wheel of prizes and the box of songs. Setup has to run first, since it stores the
 * showdown that the other methods read; it fills a pool with one item per day and then has the
 * items draw their songs. A click on a song goes from the item back to the dialog, which changes
 * the music and redraws the items, so that the mark moves. Each item checks the time on its own in
 * every update and changes its look when its day starts or ends.
 */
using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shop;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Showdown;

/// <summary>Explains a showdown: when each song can be played, and what can be won.</summary>
public sealed class SongLeaderboardEvent_InfoDialog : UIDialog
{
    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd frontEnd = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem leaderboardEventBundleBoxSystem = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] EventHeaderElement eventHeaderElement = null!;
    [Authored] SongLeaderboardEvent_InfoSongItem? itemPrefab = null;
    /// <summary>Plays the songs one after another. If null, songs are played only if the player chooses them.</summary>
    [Authored] SongCarouselView? carouselView = null;
    [Authored] TamberText flavourTxt = null!;
    /// <summary>Shows how long the wheel of prizes can still be used. Tickets stay valid for longer than the songs of a day.</summary>
    [Authored] TimeLeftElement? wheelTimeLeft = null;
    [Authored] UIButton rewardsBtn = null!, viewBoxButton = null!;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>
    /// Created by the first Setup that has a prefab, and reused by later ones. It stays null
    /// without a prefab, in which case no days are listed.
    /// </summary>
    LocalPrefabPool<SongLeaderboardEvent_InfoSongItem>? localPrefabPool;
    LiveOpsLeaderboardEvent leaderboardEvent = null!;
    /// <summary>
    /// The song marked as playing when there is no carousel. With a carousel, the carousel's own
    /// current song counts instead.
    /// </summary>
    BeatmapTemplate? previewingBeatmap;
    /// <summary>
    /// Must be called at most once per Setup, so whoever takes it over or calls it sets this field
    /// to null first.
    /// </summary>
    Action? onClose;

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated)
    {
        likedBeatmapsUpdated.Add(_ =>
        {
            if (State == ScreenState.Active) ShowSongs();
        }, this);
        AddExits(closeButtons);
        rewardsBtn.AddListener(ShowRewards);
        viewBoxButton.AddListener(() => coroutineRunner.StartCoroutine(ShowBox()));
    }

    IEnumerator ShowBox()
    {
        yield return shopItemDialogs.Show(leaderboardEventBundleBoxSystem.GetBundleShopItem(leaderboardEvent.Template));
        // The dialog may have been destroyed while the box was on show.
        if (!this) yield break;
        // This also updates the box button, whose state the next check reads, so it has to come
        // first.
        ShowSongs();
        // If the player now has all songs, the dialog closes, so that they can play them.
        if (!viewBoxButton.Object.Active) TryClose();
    }

    public void Setup(LiveOpsLeaderboardEvent game, Action? onClose)
    {
        leaderboardEvent = game;
        this.onClose = onClose;
        var template = game.Template;

        // If the showdown has no description of its own, the general one is used.
        if (template.eventFlavour is { } flavour) flavourTxt.SetLoc(flavour);
        else if (template.eventFlavourTxt != "") flavourTxt.TrySetUnlocalisedText(template.eventFlavourTxt);
        else flavourTxt.SetLoc(featureFlags.FriendListEnabled ? "event-showdown-flavour-people" : "event-showdown-flavour");

        eventHeaderElement.Setup(template);
        eventHeaderElement.SetEndTimeDisplay(game.EventEndTime);
        if (wheelTimeLeft) wheelTimeLeft.Show(game.CanEndFromTime, "wheel-ends-in");
        ShowSegments();

        // The songs are in the order of the days in the template, and sets without a song are left
        // out.
        List<BeatmapTemplate> beatmaps = [.. template.segments
            .SelectMany(static segment => segment.beatmaps).Select(static set => set.beatmap).OfType<BeatmapTemplate>()];
        // If one of the songs is already being played, it continues.
        previewingBeatmap = beatmaps.Find(beatmap => beatmap.Song == appMusicSelector.SongTemplate);
        if (carouselView)
        {
            carouselView.Setup(beatmaps, _ => ShowSongs());
            if (previewingBeatmap != null) carouselView.ChooseBeatmap(previewingBeatmap);
        }
        // The items must exist by now, since their own Setup doesn't draw any songs.
        ShowSongs();
    }

    /// <summary>Lists the showdown's days, beginning with the current one. Days that are over come last.</summary>
    void ShowSegments()
    {
        if (!itemPrefab) return;
        localPrefabPool ??= new(vantorFactory, itemPrefab);
        localPrefabPool.ResetIndex();
        var count = leaderboardEvent.Template.segments.Length;
        // A negative index, when no day is current, becomes 0, so the list begins with the first
        // day. With 3 days and index 1, the loop below shows the days 1, 2, 0.
        var now = Math.Max(0, leaderboardEvent.GetSegmentIndexNow());
        for (var i = 0; i < count; i++) localPrefabPool.GetNext()!.Setup(leaderboardEvent, (now + i) % count, SongPreviewClicked);
        localPrefabPool.HideRemaining();
    }

    public void SongPreviewClicked(BeatmapTemplate beatmap)
    {
        previewingBeatmap = beatmap;
        if (carouselView) carouselView.ChooseBeatmap(beatmap);
        else if (beatmap.Song is { } song) appMusicSelector.SelectMusic(song);
        ShowSongs();
    }

    /// <summary>Opens the wheel of prizes, and closes this dialog, since it would cover the wheel.</summary>
    void ShowRewards()
    {
        // Without this check, the wheel could open while this dialog stays in front of it.
        if (!CanClose()) return;
        frontEnd.ShowGachaRewardsDialog(leaderboardEvent, onClose);
        // The wheel now calls the callback when the player returns from it. If it weren't cleared
        // before Close, it would also run as soon as this dialog has closed.
        onClose = null;
        Close();
    }

    public BeatmapTemplate? GetCurrentBeatmapPlaying() => carouselView ? carouselView.CurrentBeatmap : previewingBeatmap;

    public void RefreshEventBundleBoxButton() =>
        viewBoxButton.Object.Active = leaderboardEventBundleBoxSystem.HasEligibleSongsToGive(leaderboardEvent.Template);

    /// <summary>Updates the songs, and marks the one that can be heard now.</summary>
    public void ShowSongs()
    {
        RefreshEventBundleBoxButton();
        var playing = GetCurrentBeatmapPlaying();
        foreach (var item in localPrefabPool?.GetVisibleItems ?? []) item.ShowSongs(playing);
    }

    /// <summary>
    /// The callback is read only once the dialog has closed, and runs after onComplete. The field
    /// is cleared before the call, so closing again can't repeat it.
    /// </summary>
    public override void Close(Action? onComplete = null) => base.Close(() =>
    {
        var closed = onClose;
        onClose = null;
        onComplete?.Invoke();
        closed?.Invoke();
    });
}

public sealed class SongLeaderboardEvent_InfoSongItemState : TypedFlowMultiToggle<SongLeaderboardEvent_InfoSongItemState.State>
{
    public enum State { notstarted, started, played, ended }
}

/// <summary>Shows the songs of one of a showdown's days, and when they can be played.</summary>
public sealed class SongLeaderboardEvent_InfoSongItem : UIElement
{
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly SongLikes songLikes = null!;

    [Authored] ShopSongListSongElement[] songElements = [];
    [Authored] TimeElement timeElement = null!;
    [Authored] FlowMultiToggle state = null!;

    LiveOpsLeaderboardEvent game = null!;
    int segmentIndex;
    /// <summary>
    /// The state drawn last. Null makes the next UpdateState draw in any case.
    /// </summary>
    SongLeaderboardEvent_InfoSongItemState.State? shown;
    Action<BeatmapTemplate>? onPreview;

    [Inject]
    void Listen()
    {
        foreach (var song in songElements)
        {
            // The field is read at the time of the click, so the listener is added only once, even
            // though Setup can give a reused item another callback.
            song.Chosen += beatmap => onPreview?.Invoke(beatmap);
            song.LikeToggled += beatmap => songLikes.Toggle(beatmap);
        }
    }

    public void Setup(LiveOpsLeaderboardEvent game, int segmentIndex, Action<BeatmapTemplate> onPreview)
    {
        this.game = game;
        this.segmentIndex = segmentIndex;
        this.onPreview = onPreview;
        // A reused item may now stand for another day with the same state but other times, so it
        // has to be drawn again.
        shown = null;
        UpdateState();
    }

    public void ShowSongs(BeatmapTemplate? playing)
    {
        var songs = game.Template.segments[segmentIndex].beatmaps;
        // Elements without a song are hidden: with 3 elements and 2 songs, the third one is off.
        // Songs beyond the number of elements aren't shown.
        for (var i = 0; i < songElements.Length; i++)
        {
            songElements[i].Object.Active = i < songs.Length;
            if (i < songs.Length) songElements[i].Setup(songs[i].beatmap!, isPlaying: songs[i].beatmap == playing);
        }
    }

    protected override void OnUpdate() => UpdateState();

    void UpdateState()
    {
        var now = time.Timestamp;
        var start = game.GetSegmentIndexStartTime(segmentIndex);
        var end = game.GetSegmentIndexEndTime(segmentIndex);
        // Both limits are outside the playable time. If a day runs from 100 to 200, it is
        // notstarted at 100, started at 101 and ended at 200. It counts as played only in between,
        // if the player's room belongs to this day and has ended.
        var next = now <= start ? SongLeaderboardEvent_InfoSongItemState.State.notstarted
            : now >= end ? SongLeaderboardEvent_InfoSongItemState.State.ended
            : game.LeaderboardSegmentIndex == segmentIndex && game.CurrentLeaderboardEnded
                ? SongLeaderboardEvent_InfoSongItemState.State.played : SongLeaderboardEvent_InfoSongItemState.State.started;
        // This runs in every update, so the toggle and the countdown are touched only when the
        // state changes.
        if (next == shown) return;
        shown = next;
        state.Choose(next, SongLeaderboardEvent_InfoSongItemState.State.notstarted, SongLeaderboardEvent_InfoSongItemState.State.ended);
        // The countdown runs to the start of a day that is still to come, and otherwise to its
        // end. For a day that is over, there is nothing left to count.
        if (next != SongLeaderboardEvent_InfoSongItemState.State.ended)
            timeElement.InitialiseWithDebugOffset(next == SongLeaderboardEvent_InfoSongItemState.State.notstarted ? start : end);
    }
}
