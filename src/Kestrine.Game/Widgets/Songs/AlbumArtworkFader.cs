using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>
/// Shows the covers of many songs one after another, in random order: the upper cover fades out and reveals the next one below.
/// </summary>
public sealed class AlbumArtworkFader : UIElement
{
    [Authored] DynamicContextImage? artworkElementA = null;
    [Authored] DynamicContextImage? artworkElementB = null;
    [Authored] float secondsEach = 4;
    [Authored] float fadeOutSecs = 0.3f;

    readonly List<SongTemplate> songs = [];
    int nextIndex, upperIndex;
    double fadesAt, givesWayAt;

    public void Setup(IEnumerable<BeatmapTemplate?> beatmaps)
    {
        songs.Clear();
        songs.AddRange(beatmaps.Select(static beatmap => beatmap?.Song).OfType<SongTemplate>().Distinct());
        songs.Shuffle();
        nextIndex = 0;
        SetNextArtwork(0);
        SetNextArtwork(1);
        BeginTurn(0);
    }

    /// <summary>Adds a song after the others, which keep their order.</summary>
    public void AddBeatmap(BeatmapTemplate beatmap)
    {
        if (beatmap.Song is { } song && !songs.Contains(song)) songs.Add(song);
    }

    void BeginTurn(int index)
    {
        upperIndex = index;
        fadesAt = Time.Now + secondsEach;
        givesWayAt = fadesAt + secondsEach;
    }

    protected override void OnUpdate()
    {
        var (upper, lower) = upperIndex == 0 ? (artworkElementA, artworkElementB) : (artworkElementB, artworkElementA);
        if (Time.Now < fadesAt || !upper || !lower) return;

        if (lower.ImageObject is not { Active: true })
        {
            // The upper cover stays until the lower one is loaded. If that takes too long, the next song is tried.
            fadesAt = Time.Now;
            if (Time.Now < givesWayAt) return;
            givesWayAt = Time.Now + secondsEach;
            SetNextArtwork(1 - upperIndex);
            return;
        }

        var faded = (float)(Time.Now - fadesAt) / fadeOutSecs;
        upper.SetColour(Color.White.WithAlpha(1 - Math.Min(1, faded)));
        if (faded < 1) return;
        OnTriggerArtworkChange(upperIndex);
        BeginTurn(1 - upperIndex);
    }

    public void OnTriggerArtworkChange(int artworkIndex) => SetNextArtwork(artworkIndex);

    public void SetNextArtwork(int artworkIndex)
    {
        if (songs.Count == 0) return;
        var artwork = artworkIndex % 2 == 0 ? artworkElementA : artworkElementB;
        if (artwork)
        {
            artwork.SetImage(songs[nextIndex % songs.Count]);
            artwork.SetColour(Color.White);
            artwork.Object.SiblingIndex = 0;
        }
        nextIndex = (nextIndex + 1) % songs.Count;
    }
}
