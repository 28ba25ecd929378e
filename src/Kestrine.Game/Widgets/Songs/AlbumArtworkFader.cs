namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows the covers of many songs, one after another, in no order.</summary>
public sealed class AlbumArtworkFader : UIElement
{
    [Authored] SmoothSwitchSongArtworkElement artwork = null!;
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

    protected override void OnUpdate()
    {
        if (songs.Count == 0 || Time.Now < changesAt) return;
        changesAt = Time.Now + secondsEach;
        artwork.Setup(songs[nextIndex++ % songs.Count]);
    }
}
