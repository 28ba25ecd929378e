using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.Events;

/// <summary>A few songs, fanned like cards: one comes to the front, and is played for more season points. Once the plays are used up, it shows what they brought.</summary>
public sealed class SongShuffleEventElement : EventElement
{
    const float ArrangeDuration = 0.22f;

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] SongShuffleEventSongElement songElementPrefab = null!;
    /// <summary>Of the song in front.</summary>
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] UIButton playButton = null!;
    [Authored] TamberText countsLeft = null!, completedXpAmountLabel = null!;
    [Authored] SceneObject canPlay = null!, playedAll = null!;
    [Authored] float spacing = 264, drop = 26, tilt = 7, sizeBehind = 0.88f;

    readonly List<SongShuffleEventSongElement> songElements = [];
    SongShuffleEventSongElement? chosen;

    LiveOpsSongShuffleEvent Event => (LiveOpsSongShuffleEvent)BaseEvent;
    protected override BeatmapTemplate? Song => chosen ? chosen.BeatmapTemplate : null;

    [Inject]
    void Listen()
    {
        songElementPrefab.Object.Active = false;
        playButton.AddListener(Play);
    }

    public override void Refresh()
    {
        var complete = !Event.CanPlayMore();
        canPlay.Active = !complete;
        playedAll.Active = complete;
        countsLeft.SetLoc(TamberLang.GetTranslator("event-play-count").Bind("count", Event.NumAttemptsDone + 1).Bind("total", Event.NumAttemptsGiven));
        completedXpAmountLabel.SetLoc(Event.PointsEarned);
        // Plays that were given up are all there is to show when none was finished.
        var songs = !complete ? Event.SongChoices : Event.CompletedBeatmaps.Count > 0 ? Event.CompletedBeatmaps : Event.IncompletedBeatmaps;
        ShowSongs([.. songs.Distinct()], complete);
    }

    void ShowSongs(List<BeatmapTemplate> songs, bool complete)
    {
        foreach (var element in songElements) element.Object.Destroy();
        songElements.Clear();
        foreach (var song in songs)
        {
            if (vantorFactory.InstantiateFromPrefab(songElementPrefab, songElementPrefab.Object.Parent) is not { } element || !element) continue;
            element.Object.Active = true;
            element.Setup(song, complete ? 1 : Event.GetPointsMultiplierForSong(song), Press);
            songElements.Add(element);
        }
        chosen = songElements.ElementAtOrDefault(songElements.Count / 2);
        Arrange(0);
    }

    /// <summary>What lies in front already is played.</summary>
    void Press(SongShuffleEventSongElement element)
    {
        if (element == chosen)
        {
            Play();
            return;
        }
        chosen = element;
        Arrange(ArrangeDuration);
        HandleAudioFocusStart();
    }

    void Play()
    {
        if (Song is { } song && Event.CanPlayMore()) liveOpsEventsFrontEnd.StartRhythmGameForEvent(Event, song, fromHomeScreen: false);
    }

    void Arrange(float duration)
    {
        if (Song is { } song) songInfoElement.Setup(song);
        for (var i = 0; i < songElements.Count; i++)
        {
            var (element, fromMiddle) = (songElements[i], i - (songElements.Count - 1) / 2f);
            var (cover, rect) = (element.Object, element.Rect!);
            var isChosen = element == chosen;
            Tweens.KillAll(element);
            Tweens.To(() => rect.AnchoredPosition, at => rect.AnchoredPosition = at, new(fromMiddle * spacing, isChosen ? 0 : -drop * MathF.Abs(fromMiddle)), duration).SetEase(Ease.OutBack).SetOwner(element);
            Tweens.Turn(() => cover.LocalAngles, angles => cover.LocalAngles = angles, new(0, 0, isChosen ? 0 : -fromMiddle * tilt), duration).SetEase(Ease.OutBack).SetOwner(element);
            Tweens.To(() => cover.LocalScale, scale => cover.LocalScale = scale, isChosen ? Vector3.One : new(sizeBehind, sizeBehind, 1), duration).SetEase(Ease.OutBack).SetOwner(element);
        }
        if (chosen) chosen.Object.SiblingIndex = int.MaxValue;
    }
}
