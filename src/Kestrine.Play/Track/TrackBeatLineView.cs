namespace Kestrine.Play.Track;

/// <summary>
/// Shows a line across the track at the start of each bar of the music. The lines are created with the track and then reused.
/// </summary>
public sealed class TrackBeatLineView : TrackPart
{
    readonly record struct BeatLineData(int BeatIndex, RhythmGameSpriteElement BeatLineSprite);

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] RhythmGameSpriteElement beatLineSpritePrefab = null!;

    readonly Queue<RhythmGameSpriteElement> beatLineSprites = new();
    readonly Queue<BeatLineData> activeBeatLines = new();
    int nextBeatIndex;

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        Reset();
        var count = (int)((lanes.DefaultTimeForBeatBetweenPerfectAndBottomOfScreen + lanes.DefaultTimeForBeatBetweenVisibleAndPerfect)
            * beatmap.SecondsToBeatIndex + 4);
        while (beatLineSprites.Count > count) beatLineSprites.Dequeue().Object.Destroy();
        while (beatLineSprites.Count < count)
            beatLineSprites.Enqueue(vantorFactory.InstantiateFromPrefab(beatLineSpritePrefab, beatLineSpritePrefab.Object.Parent)!);
        activeBeatLines.EnsureCapacity(count);
        foreach (var line in beatLineSprites)
        {
            line.Initialise(track.PixelsPerUnit);
            line.Create(track.fullTrackWidth, line.GetHeightForWidth(track.fullTrackWidth));
        }
    }

    public void Tick(double songTime)
    {
        if (!ProcessingEnabled || TrackSplineData is not { } track || TrackSplineBeatmapData is not { } lanes
            || BeatmapInstance is not { } beatmap) return;
        if (beatmap.SongTemplate is not { BPM: > 0 } song) return;
        double beat = beatmap.BeatIndexToSeconds;
        var bar = (int)Math.Max(1, song.TimeSignature);
        songTime -= song.SilentBeats * beat;
        var travelTime = lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var first = bar * (((int)Math.Ceiling((songTime - lanes.DefaultTimeForBeatBetweenPerfectAndBottomOfScreen) / beat) - 1) / bar);
        var last = bar * (((int)Math.Ceiling((songTime + travelTime) / beat) + 1) / bar);

        // After a rewind, the lines in use may all be too far ahead, so that none would be left for the earlier bars.
        if (activeBeatLines.Count > 0 && activeBeatLines.Peek().BeatIndex > first && beatLineSprites.Count > 0) Reset();
        while (activeBeatLines.Count > 0 && activeBeatLines.Peek().BeatIndex < first) Retire();
        if (activeBeatLines.Count == 0) nextBeatIndex = first;
        for (; nextBeatIndex <= last && beatLineSprites.TryDequeue(out var line); nextBeatIndex += bar)
        {
            line.Object.Active = true;
            activeBeatLines.Enqueue(new(nextBeatIndex, line));
        }
        foreach ((var beatIndex, var line) in activeBeatLines)
        {
            var ownTravelTime = travelTime * beatmap.GetTimeToTravelBetweenVisibleAndPerfectModifierForBeatIndex(beatIndex);
            var progress = track.SplineProgressOfPerfect
                + (songTime - beat * beatIndex) * (track.SplineProgressOfPerfect - track.SplineProgressOfVisibleStart) / ownTravelTime;
            track.PositionAndOrientTransformOnSpline((float)progress, line.Object);
        }
    }

    public void Reset()
    {
        while (activeBeatLines.Count > 0) Retire();
    }

    void Retire()
    {
        var line = activeBeatLines.Dequeue().BeatLineSprite;
        line.Object.Active = false;
        beatLineSprites.Enqueue(line);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Reset();
        foreach (var line in beatLineSprites) line.Object.Destroy();
    }
}
