namespace Kestrine.Screens.SongCarousels;

/// <summary>The last song that a carousel told of, for screens that come later.</summary>
public sealed class SongCarouselModel
{
    public BeatmapTemplate? LastBeatmapSet { get; private set; }
    public double LastBeatmapSetTimeSecs { get; private set; }
    public float LastBeatmapDurationSecs { get; private set; }

    [Inject]
    void Listen(Signal<SongCarouselSetMusicEvent> songCarouselSetMusicEvent) => songCarouselSetMusicEvent.Add(set =>
    {
        LastBeatmapSet = set.Beatmap;
        if (set.DurationOnSongSecs > 0) (LastBeatmapSetTimeSecs, LastBeatmapDurationSecs) = (Time.Now, set.DurationOnSongSecs);
    });
}
