using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Events;

/// <summary>A few songs to choose from, played for more season points. Once the plays are used up, it shows what they brought.</summary>
public sealed class SongShuffleEventElement : EventElement
{
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;

    [Authored] SongFan songs = null!;
    [Authored] UIButton playButton = null!;
    [Authored] TamberText countsLeft = null!, completedXpAmountLabel = null!;
    [Authored] SceneObject canPlay = null!, playedAll = null!;

    LiveOpsSongShuffleEvent Event => (LiveOpsSongShuffleEvent)BaseEvent;
    BeatmapTemplate? Song => songs.Chosen;

    [Inject]
    void Listen()
    {
        playButton.AddListener(Play);
        songs.Confirmed += Play;
        songs.ChosenChanged += HandleAudioFocusStart;
    }

    public override void Setup(UIScreen eventScreen)
    {
        base.Setup(eventScreen);
        Refresh();
    }

    public override void SetupForAnimateIn(ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut) => Refresh();

    public override void HandleAudioFocusStart()
    {
        if (Song?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void Refresh()
    {
        var complete = !Event.CanPlayMore();
        canPlay.Active = !complete;
        playedAll.Active = complete;
        countsLeft.SetLoc(TamberLang.GetTranslator("event-play-count").Bind("count", Event.NumAttemptsDone + 1).Bind("total", Event.NumAttemptsGiven));
        completedXpAmountLabel.SetLoc(Event.PointsEarned);
        if (!complete) songs.Setup(Event.SongChoices, Event.GetPointsMultiplierForSong);
        // Plays that were given up are all there is to show when none was finished.
        else songs.Setup(Event.CompletedBeatmaps.Count > 0 ? Event.CompletedBeatmaps : Event.IncompletedBeatmaps);
    }

    void Play()
    {
        if (Song is { } song && Event.CanPlayMore()) liveOpsEventsFrontEnd.StartRhythmGameForEvent(Event, song, fromHomeScreen: false);
    }
}
