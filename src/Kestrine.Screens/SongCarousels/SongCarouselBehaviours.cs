using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Determines which song of a carousel is the current one, for how long, and how it is shown.</summary>
public abstract class SongCarouselBehaviourBase : UIElement
{
    Action<BeatmapTemplate, float>? playBeatmapCallback;
    double movesOnAt;

    protected IReadOnlyList<BeatmapTemplate> Beatmaps { get; private set; } = [];
    protected int FocusedIndex { get; private set; }
    public BeatmapTemplate? CurrentBeatmap => GetBeatmap(FocusedIndex);
    /// <summary>
    /// The index of the current song after new songs were set, if the old current song isn't among them. By default, the index doesn't
    /// change.
    /// </summary>
    protected virtual int FirstIndex => FocusedIndex;
    /// <summary>Seconds until the carousel changes to the next song.</summary>
    public virtual double TimeLeft => Beatmaps.Count > 1 && MovesOn ? movesOnAt - Time.Now : double.PositiveInfinity;
    /// <summary>Whether a visible carousel plays its new songs as soon as they are set.</summary>
    public virtual bool PlaysWhenSetUp => false;
    public virtual bool PlaysWhenEnabled => true;

    /// <summary>
    /// How many seconds a new current song is shown. By default, 0 means that the carousel doesn't change songs by itself.
    /// </summary>
    protected abstract float TimeOnSong { get; }
    /// <summary>Whether the carousel changes to the next song by itself.</summary>
    protected virtual bool MovesOn => TimeOnSong > 0;
    protected bool HasPlayed { get; private set; }
    /// <summary>
    /// Whether the callback of <see cref="Setup"/> also receives how many seconds a song stays the current one. Otherwise, it receives 0.
    /// </summary>
    protected virtual bool TellsTime => false;

    public void Setup(IReadOnlyList<BeatmapTemplate> beatmaps, Action<BeatmapTemplate, float> playBeatmapCallback)
    {
        var last = CurrentBeatmap;
        Beatmaps = beatmaps;
        this.playBeatmapCallback = playBeatmapCallback;
        // If the current song is among the new songs, it stays the current one.
        FocusedIndex = FindPlace(last) is >= 0 and var known ? known : FirstIndex;
        movesOnAt = Time.Now + TimeOnSong;
        Show();
    }

    /// <summary>Removes all songs. Nothing is played or moves until there are new ones.</summary>
    public void Clear()
    {
        Beatmaps = [];
        Show();
    }

    /// <summary>Returns the song with this index. Indices outside the list continue at its other end. Null if there are no songs.</summary>
    protected BeatmapTemplate? GetBeatmap(int index) =>
        Beatmaps.Count == 0 ? null : Beatmaps[(index % Beatmaps.Count + Beatmaps.Count) % Beatmaps.Count];

    /// <summary>Returns the index of a song. -1 if it isn't in the carousel.</summary>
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

    /// <summary>Restarts the carousel after a pause, or when it becomes visible.</summary>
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

    /// <summary>Updates all visible songs.</summary>
    protected abstract void Show();
    /// <summary>Called when the carousel has changed to the next song.</summary>
    protected virtual void MoveOn() => Show();
}

/// <summary>Shows only the cover of the current song.</summary>
public sealed class SongCarouselBehaviourSingleItem : SongCarouselBehaviourBase
{
    [Authored(Inline = true)] readonly SongCarouselSlots slots = new();
    /// <summary>How many seconds each song is shown. If 0, the carousel doesn't change songs by itself.</summary>
    [Authored] float TimeBetweenSongs = 8;
    [Authored] bool AutoPlayFirstSong = true;
    [Authored] bool RandomizeFirstSong = true;
    /// <summary>Seconds before the first song is played, so that players who open the screen only briefly don't hear it.</summary>
    [Authored] float OnEnablePlayDelaySecs = 0;

    double? playAfterTimeSecs;

    protected override int FirstIndex =>
        AutoPlayFirstSong && RandomizeFirstSong && Beatmaps.Count > 0 ? Random.Shared.Next(Beatmaps.Count) : base.FirstIndex;
    public override bool PlaysWhenSetUp => AutoPlayFirstSong;
    /// <summary>
    /// Whether the current song is played when the carousel becomes visible. If there is no song yet, this is true only if there is a
    /// delay.
    /// </summary>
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

/// <summary>Determines the current song of a carousel whose template shows all songs at once.</summary>
public sealed class SongCarouselBehaviourStaticList : SongCarouselBehaviourBase
{
    /// <summary>How many seconds each song stays the current one. If 0, the carousel doesn't change songs by itself.</summary>
    [Authored] float TimeBetweenSongs = 8;
    [Authored] bool AutoScrollBetweenSongs = true;

    public override bool PlaysWhenEnabled => false;
    protected override float TimeOnSong => AutoScrollBetweenSongs ? TimeBetweenSongs : 0;
    /// <summary>Seconds until the carousel changes to the next song. 0 if no song has been played yet.</summary>
    public override double TimeLeft => !HasPlayed && Beatmaps.Count > 0 && MovesOn ? 0 : base.TimeLeft;

    protected override void Show() { }
}

/// <summary>Shows the covers in an endless row that moves sideways. The current song is in the middle.</summary>
public sealed class SongCarouselBehaviourAutoScroll : SongCarouselBehaviourBase
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] SongInfoElement tilePrefab = null!;
    /// <summary>The visible part of the row, which contains the covers.</summary>
    [Authored] UIRect band = null!;
    [Authored] SongCarouselNameDisplay? nameDisplay = null;
    [Authored] float spacing = 24;
    /// <summary>Seconds for which the row stands still after it has moved to a song.</summary>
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
    /// <summary>
    /// Whether the carousel changes to the next song by itself. This is possible even if <see cref="durationOnSong"/> is 0: the row then
    /// moves without stopping.
    /// </summary>
    protected override bool MovesOn => durationOnSong + animateToNextSongDuration > 0;

    [Inject]
    void Listen() => tilePrefab.Object.Active = false;

    /// <summary>Creates as many covers as fit into the row, and an additional one on each side that can move into view.</summary>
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
