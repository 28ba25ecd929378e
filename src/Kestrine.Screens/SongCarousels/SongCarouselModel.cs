namespace Kestrine.Screens.SongCarousels;

/// <summary>Stores the last song that a carousel has reported, for screens that open later.</summary>
public sealed class SongCarouselModel
{
    public BeatmapTemplate? LastBeatmapSet { get; private set; }
    public double LastBeatmapSetTimeSecs { get; private set; }
    public float LastBeatmapDurationSecs { get; private set; }

    [Inject]
    void Listen(Signal<SongCarouselSetMusicEvent> songCarouselSetMusicEvent) => songCarouselSetMusicEvent.Add(set =>
    {
        LastBeatmapSet = set.Beatmap;
        if (set.DurationOnSongSecs > 0)
        {
            LastBeatmapSetTimeSecs = Time.Now;
            LastBeatmapDurationSecs = set.DurationOnSongSecs;
        }
    });
}
