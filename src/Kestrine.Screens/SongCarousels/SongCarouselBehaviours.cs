using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Decides which song of a carousel is in focus, for how long, and how that is shown.</summary>
public abstract class SongCarouselBehaviourBase : UIElement
{
    Action<BeatmapTemplate, float>? playBeatmapCallback;
    double movesOnAt;

    protected IReadOnlyList<BeatmapTemplate> Beatmaps { get; private set; } = [];
    protected int FocusedIndex { get; private set; }
    public BeatmapTemplate? CurrentBeatmap => GetBeatmap(FocusedIndex);
    /// <summary>
    /// The index of the first song in focus if the previous one isn't among the new songs. By default, it stays the same.
    /// </summary>
    protected virtual int FirstIndex => FocusedIndex;
    /// <summary>Seconds until the next song comes into focus.</summary>
    public virtual double TimeLeft => Beatmaps.Count > 1 && MovesOn ? movesOnAt - Time.Now : double.PositiveInfinity;
    /// <summary>Whether new songs are played at once if the carousel is already visible.</summary>
    public virtual bool PlaysWhenSetUp => false;
    public virtual bool PlaysWhenEnabled => true;

    /// <summary>Seconds that a song stays in focus if it comes there now.</summary>
    protected abstract float TimeOnSong { get; }
    /// <summary>Whether the focus moves on by itself.</summary>
    protected virtual bool MovesOn => TimeOnSong > 0;
    protected bool HasPlayed { get; private set; }
    /// <summary>Whether the callback is told how long a song stays in focus, for components that show this elsewhere.</summary>
    protected virtual bool TellsTime => false;

    public void Setup(IReadOnlyList<BeatmapTemplate> beatmaps, Action<BeatmapTemplate, float> playBeatmapCallback)
    {
        var last = CurrentBeatmap;
        Beatmaps = beatmaps;
        this.playBeatmapCallback = playBeatmapCallback;
        // The song in focus stays there if it is among the new songs.
        FocusedIndex = FindPlace(last) is >= 0 and var known ? known : FirstIndex;
        movesOnAt = Time.Now + TimeOnSong;
        Show();
    }

    /// <summary>Removes all songs. Nothing is heard or moves until there are new ones.</summary>
    public void Clear()
    {
        Beatmaps = [];
        Show();
    }

    /// <summary>Returns the song at an index, which wraps around at both ends. Null if there are no songs.</summary>
    protected BeatmapTemplate? GetBeatmap(int index) =>
        Beatmaps.Count == 0 ? null : Beatmaps[(index % Beatmaps.Count + Beatmaps.Count) % Beatmaps.Count];

    /// <summary>-1 if the song isn't in the carousel.</summary>
    protected int FindPlace(BeatmapTemplate? beatmap)
    {
        for (var i = 0; i < Beatmaps.Count; i++)
            if (Beatmaps[i] == beatmap) return i;
        return -1;
    }

    public void PlayCurrentBeatmap()
    {
        movesOnAt = Time.Now + TimeOnSong;
        if (CurrentBeatmap is not { } beatmap) return;
        HasPlayed = true;
        playBeatmapCallback?.Invoke(beatmap, TellsTime ? TimeOnSong : 0);
    }

    /// <summary>Called after a pause, or when the carousel becomes visible.</summary>
    public virtual void DoReEnable() => PlayCurrentBeatmap();

    public void ChooseBeatmap(BeatmapTemplate beatmap)
    {
        if (FindPlace(beatmap) is not (>= 0 and var place)) return;
        FocusedIndex = place;
        Show();
        PlayCurrentBeatmap();
    }

    public virtual void DoUpdate()
    {
        if (TimeLeft > 0) return;
        FocusedIndex++;
        MoveOn();
        PlayCurrentBeatmap();
    }

    /// <summary>Draws all songs anew.</summary>
    protected abstract void Show();
    /// <summary>Called when the next song has come into focus.</summary>
    protected virtual void MoveOn() => Show();
}

/// <summary>One song at a time; its cover gives way to the next.</summary>
public sealed class SongCarouselBehaviourSingleItem : SongCarouselBehaviourBase
{
    [Authored(Inline = true)] readonly SongCarouselSlots slots = new();
    /// <summary>Seconds for which each song stays in focus. 0 if it never moves on.</summary>
    [Authored] float TimeBetweenSongs = 8;
    [Authored] bool AutoPlayFirstSong = true;
    [Authored] bool RandomizeFirstSong = true;
    /// <summary>Seconds before the first song is played, so that players who only pass by don't hear it.</summary>
    [Authored] float OnEnablePlayDelaySecs = 0;

    double? playAfterTimeSecs;

    protected override int FirstIndex =>
        AutoPlayFirstSong && RandomizeFirstSong && Beatmaps.Count > 0 ? Random.Shared.Next(Beatmaps.Count) : base.FirstIndex;
    public override bool PlaysWhenSetUp => AutoPlayFirstSong;
    /// <summary>If there are no songs yet, the later setup decides whether the first one is played.</summary>
    public override bool PlaysWhenEnabled => CurrentBeatmap != null || OnEnablePlayDelaySecs > 0;
    protected override float TimeOnSong => TimeBetweenSongs;
    protected override bool TellsTime => true;
    public override double TimeLeft => playAfterTimeSecs == null ? base.TimeLeft : double.PositiveInfinity;

    public override void DoReEnable()
    {
        if (OnEnablePlayDelaySecs > 0) playAfterTimeSecs = Time.Now + OnEnablePlayDelaySecs;
        else PlayCurrentBeatmap();
    }

    public override void DoUpdate()
    {
        if (Time.Now >= playAfterTimeSecs)
        {
            playAfterTimeSecs = null;
            PlayCurrentBeatmap();
        }
        base.DoUpdate();
    }

    protected override void Show()
    {
        if (CurrentBeatmap is { } beatmap) slots.Show(beatmap);
    }
}

/// <summary>Only moves the focus, for a list that shows its songs itself.</summary>
public sealed class SongCarouselBehaviourStaticList : SongCarouselBehaviourBase
{
    /// <summary>Seconds for which each song stays in focus. 0 if it never moves on.</summary>
    [Authored] float TimeBetweenSongs = 8;
    [Authored] bool AutoScrollBetweenSongs = true;

    public override bool PlaysWhenEnabled => false;
    protected override float TimeOnSong => AutoScrollBetweenSongs ? TimeBetweenSongs : 0;
    /// <summary>Seconds until the next song comes into focus: 0 as long as none has been played.</summary>
    public override double TimeLeft => !HasPlayed && Beatmaps.Count > 0 && MovesOn ? 0 : base.TimeLeft;

    protected override void Show() { }
}

/// <summary>A band of covers that passes by without end, with the song in focus in the middle.</summary>
public sealed class SongCarouselBehaviourAutoScroll : SongCarouselBehaviourBase
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] SongInfoElement tilePrefab = null!;
    /// <summary>The visible part of the band, in which the tiles lie.</summary>
    [Authored] UIRect band = null!;
    [Authored] SongCarouselNameDisplay? nameDisplay = null;
    [Authored] float spacing = 24;
    /// <summary>Seconds for which a song stands, once it has slid in.</summary>
    [Authored] float durationOnSong = 3;
    [Authored] float animateToNextSongDuration = 2;
    [Authored] Curve? animateToNextSongEaseCurve = null;

    readonly List<SongInfoElement> tiles = [];
    double slideBegan = double.NegativeInfinity;
    float shownWidth;

    float Pitch => tilePrefab.Rect.Width + spacing;
    int Middle => tiles.Count / 2;
    public override bool PlaysWhenSetUp => true;
    protected override float TimeOnSong => durationOnSong + (float)Math.Max(0, slideBegan + animateToNextSongDuration - Time.Now);
    /// <summary>Whether the focus moves on by itself. If songs have no time of their own, the band never stands still.</summary>
    protected override bool MovesOn => durationOnSong + animateToNextSongDuration > 0;

    [Inject]
    void Listen() => tilePrefab.Object.Active = false;

    /// <summary>As many tiles as there is room for, and one more on each side to come in from.</summary>
    void MakeTiles()
    {
        var needed = Beatmaps.Count == 1 ? 1 : (int)MathF.Ceiling(band.Width / Pitch / 2) * 2 + 3;
        tilePrefab.Object.Active = true;
        while (tiles.Count < needed) tiles.Add(vantorFactory.InstantiateFromPrefab(tilePrefab, tilePrefab.Object.Parent)!);
        tilePrefab.Object.Active = false;
        for (var i = 0; i < tiles.Count; i++) tiles[i].Object.Active = i < needed && Beatmaps.Count > 0;
        if (tiles.Count <= needed) return;
        foreach (var tile in tiles.GetRange(needed, tiles.Count - needed)) tile.Object.Destroy();
        tiles.RemoveRange(needed, tiles.Count - needed);
    }

    protected override void Show()
    {
        MakeTiles();
        shownWidth = band.Width;
        for (var i = 0; i < tiles.Count; i++)
            if (GetBeatmap(FocusedIndex + i - Middle) is { } beatmap) tiles[i].Setup(beatmap);
        if (nameDisplay) nameDisplay.Setup(CurrentBeatmap);
        Place();
    }

    protected override void MoveOn()
    {
        slideBegan = Time.Now;
        Show();
    }

    public override void DoUpdate()
    {
        base.DoUpdate();
        if (band.Width != shownWidth) Show();
        else Place();
    }

    void Place()
    {
        var time = animateToNextSongDuration > 0 ? Math.Clamp((float)(Time.Now - slideBegan) / animateToNextSongDuration, 0, 1) : 1;
        var left = 1 - (animateToNextSongEaseCurve?.Evaluate(time) ?? Ease.OutCubic.Evaluate(time));
        for (var i = 0; i < tiles.Count; i++) tiles[i].Rect.AnchoredPosition = new((i - Middle + left) * Pitch, 0);
    }
}
