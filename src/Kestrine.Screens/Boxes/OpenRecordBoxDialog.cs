using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>Whether the home screen opens when the dialog closes.</summary>
public enum SwitchToPlaySongOptionsType
{
    SwitchToPlaySongScreen = 0,
    SwitchToPlaySongScreenIfSongsRewarded = 1,
    DontSwitchToPlayScreen = 2,
}

/// <summary>Opens one box, whose songs come out of it one after the other.</summary>
public sealed class OpenRecordBoxDialog : UIDialog, IBackButtonHandler
{
    public readonly record struct OpenRecordBoxSetup
    {
        public GachaBoxTO? GachaBox { get; init; }
        /// <summary>The look of the box. Null for the look of the template.</summary>
        public BoxOpeningVisual? BoxOpeningVisual { get; init; }
        public IReadOnlyList<BeatmapTemplate>? Beatmaps { get; init; }
        public SwitchToPlaySongOptionsType SwitchToPlaySongOptions { get; init; }
        public Action? OnRecordBoxWillTransitionOut { get; init; }
        public Action? OnRecordBoxTransitionOutComplete { get; init; }
        public PostOpenRecordBoxDestinationType PostOpenRecordBoxDestination { get; init; }

        public bool ShouldSwitchToPlaySongScreen =>
            SwitchToPlaySongOptions == SwitchToPlaySongOptionsType.SwitchToPlaySongScreenIfSongsRewarded
                ? Beatmaps is { Count: > 0 } : SwitchToPlaySongOptions != SwitchToPlaySongOptionsType.DontSwitchToPlayScreen;
    }

    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly Signal<LikedBeatmapsUpdatedEvent>? likedBeatmapsUpdatedEvent = null;
    [Inject(Optional = true)] readonly Signal<FtueStateInvalidatedEvent>? invalidateFtueElements = null;

    [Authored] PrizeShowControls pace = null!;
    [Authored] BoxStage stage = null!;
    [Authored] SongReveal song = null!;
    [Authored] UIButtonText acceptButton = null!;
    [Authored] SceneObject beatmapsLeftObject = null!;
    [Authored] TamberText beatmapsLeftLabel = null!;

    OpenRecordBoxSetup setup;
    int beatmapIndex;
    bool isLikedSongs;

    public IReadOnlyList<BeatmapTemplate> Beatmaps => setup.Beatmaps ?? [];
    public int BeatmapCount => Beatmaps.Count;
    public BeatmapTemplate? CurrentBeatmap => Beatmaps.ElementAtOrDefault(beatmapIndex);
    /// <summary>Whether the dialog is visible, including its transitions.</summary>
    public bool IsAnimating { get; private set; }
    int BeatmapsLeft => Math.Max(BeatmapCount - beatmapIndex - 1, 0);

    [Inject]
    void Listen() => acceptButton.AddListener(HandleAcceptSelected);

    /// <summary>Must be called before the dialog is shown. The first song starts to play.</summary>
    public void Setup(OpenRecordBoxSetup setup)
    {
        this.setup = setup with
        {
            BoxOpeningVisual = setup.BoxOpeningVisual ?? setup.GachaBox?.box?.boxOpeningVisualRef?.OpeningVisual,
        };
        beatmapIndex = 0;
        isLikedSongs = setup.GachaBox.TestIsWishlistBox();
        Clear();
        var sounds = gameConfig!.GachaBoxSettings;
        eventBus.Fire(new PostAudioSwitch(
            isLikedSongs ? sounds.OpeningSequenceAudioSwitchWishlist : sounds.OpeningSequenceAudioSwitchNormal));
        if (CurrentBeatmap?.Song is { } first) appMusicSelector?.SelectMusic(first);
    }

    void Clear()
    {
        stage.ClearGachaBoxVisuals();
        song.Hide();
        beatmapsLeftObject.Active = false;
        acceptButton.Object.Active = false;
    }

    protected override IEnumerator TransitionIn()
    {
        using var locked = eventBus.LockInteraction("OpenRecordBoxDialog Transition In");
        IsAnimating = true;
        eventBus.Fire(new StartedOpeningRecordBox(setup.PostOpenRecordBoxDestination));
        stage.Open();
        pace.Begin();
        yield return base.TransitionIn();
        if (CurrentBeatmap is { } first) yield return song.PrepareSong(first);
        yield return stage.SetupBoxVisuals(setup.BoxOpeningVisual, cardSelection: null);
        yield return stage.DropIn();
        stage.Leave();
        yield return ShowSong();
    }

    IEnumerator ShowSong()
    {
        beatmapsLeftObject.Active = BeatmapsLeft > 0;
        beatmapsLeftLabel.SetLoc(BeatmapsLeft);
        if (CurrentBeatmap is { } beatmap) yield return song.Show(beatmap, BeatmapCount, isChosen: false, isLikedSongs);
        pace.ShowAccept(song.GetAcceptText(CurrentBeatmap, BeatmapsLeft));
    }

    public void HandleAcceptSelected()
    {
        // Ignores a second tap, and a tap before the button is shown.
        if (State != ScreenState.Active || !acceptButton.Object.Active) return;
        acceptButton.Object.Active = false;
        if (BeatmapsLeft == 0)
        {
            Close();
            return;
        }
        eventBus.Fire(new CloseRecordBoxForNextPull());
        StartRoutine(ShowNextSong());
    }

    IEnumerator ShowNextSong()
    {
        using var locked = eventBus.LockInteraction("Animate New Song In");
        beatmapIndex++;
        yield return song.Leave();
        yield return ShowSong();
    }

    /// <summary>Closes the dialog if its last song is shown. Otherwise does nothing, so that no song is skipped.</summary>
    public bool OnBackButton()
    {
        if (BeatmapsLeft == 0) HandleAcceptSelected();
        return true;
    }

    protected override IEnumerator TransitionOut()
    {
        setup.OnRecordBoxWillTransitionOut?.Invoke();
        // The songs leave the wishlist, since the player owns them now.
        if (isLikedSongs) likedBeatmapsUpdatedEvent?.Dispatch(new(-1, -1));
        invalidateFtueElements?.Dispatch(default);
        yield return base.TransitionOut();
        eventBus.Fire(new FinishedOpeningRecordBox());
    }

    protected override void OnTransitionOutComplete()
    {
        Clear();
        stage.Close();
        base.OnTransitionOutComplete();
        IsAnimating = false;
        setup.OnRecordBoxTransitionOutComplete?.Invoke();
        if (CurrentBeatmap is { } beatmap) eventBus.Fire(new BeatmapPurchasedSequenceEnded(beatmap));
        ftueTriggerDispatcher?.Dispatch(new(FtueTriggerEventType.OnGachaBoxOpeningDialogClosed));
    }
}
