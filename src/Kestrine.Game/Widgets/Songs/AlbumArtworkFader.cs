namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows the covers of many songs, one after another, in no order.</summary>
public sealed class AlbumArtworkFader : UIElement
{
    [Authored] SmoothSwitchSongArtworkElement? artwork = null;
    /// <summary>At 0, a motion of its template asks for each cover.</summary>
    [Authored] float secondsEach = 4;

    readonly List<SongTemplate> songs = [];
    int nextIndex;
    double changesAt;

    public void Setup(IEnumerable<BeatmapTemplate?> beatmaps)
    {
        songs.Clear();
        songs.AddRange(beatmaps.Select(static beatmap => beatmap?.Song).OfType<SongTemplate>().Distinct());
        Random.Shared.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(songs));
        (nextIndex, changesAt) = (0, 0);
    }

    /// <summary>Behind the others, which keep their order.</summary>
    public void AddBeatmap(BeatmapTemplate beatmap)
    {
        if (beatmap.Song is { } song && !songs.Contains(song)) songs.Add(song);
    }

    protected override void OnUpdate()
    {
        if (Time.Now >= changesAt) OnTriggerArtworkChange();
    }

    public void OnTriggerArtworkChange()
    {
        if (songs.Count == 0) return;
        changesAt = secondsEach > 0 ? Time.Now + secondsEach : double.MaxValue;
        if (artwork) artwork.Setup(songs[nextIndex++ % songs.Count]);
    }
}
