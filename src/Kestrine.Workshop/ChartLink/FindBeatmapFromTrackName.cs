namespace Kestrine.Workshop.ChartLink;

/// <summary>
/// Finds a beatmap by its track name: a song's id or label, which may be followed by a dash and any text. If there is no such beatmap,
/// creates an empty one, which exists until the game ends.
/// </summary>
public sealed class FindBeatmapFromTrackName
{
    public const int Lanes = 3;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    public BeatmapTemplate? GetBeatmap(string trackName)
    {
        if (GetSong(trackName) is { } song) return GetBeatmapFromVariant(GetBeatmapVariant(trackName, song));
        popupSignal.Dispatch(new()
        {
            PrefabAsset = gameConfig.UIConfig.Screens.PopupScreen, Title = "Song ID not valid",
            Description = "Not a valid SongId, restart game and try a different id.", ButtonA = "Ok",
        });
        return null;
    }

    public SongTemplate? GetSong(string trackName)
    {
        var name = trackName.Split('-', StringSplitOptions.RemoveEmptyEntries).FirstOrDefault();
        return int.TryParse(name, out var id) ? songConfig.Songs.FirstOrDefault(song => song.id == id)
            : songConfig.Songs.FirstOrDefault(song => string.Equals(song.idLabel, name, StringComparison.InvariantCultureIgnoreCase));
    }

    public BeatmapVariant GetBeatmapVariant(string trackName, SongTemplate song) =>
        songConfig.BeatmapVariants.FirstOrDefault(
            variant => string.Equals(variant.idLabel, trackName, StringComparison.InvariantCultureIgnoreCase))
        ?? CreateVariant(trackName, song);

    /// <summary>Returns the beatmap of a variant, or creates one if there is none.</summary>
    public BeatmapTemplate GetBeatmapFromVariant(BeatmapVariant variant) =>
        songConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.BeatmapVariantReference == variant) ?? CreateBeatmap(variant);

    BeatmapVariant CreateVariant(string trackName, SongTemplate song)
    {
        BeatmapVariant variant = new(songConfig.Root)
        {
            id = songConfig.BeatmapVariants.Max(static variant => variant.id) + 1, idLabel = trackName, Song = song, MaxNumLanes = Lanes,
            Difficulty = songConfig.SongDifficulties.FirstOrDefault(),
            InteractionsReference = new(songConfig.Root),
        };
        songConfig.BeatmapVariants = [.. songConfig.BeatmapVariants, variant];
        return variant;
    }

    BeatmapTemplate CreateBeatmap(BeatmapVariant variant)
    {
        BeatmapTemplate beatmap = new(songConfig.Root)
        {
            id = songConfig.Beatmaps.Max(static beatmap => beatmap.id) + 1, idLabel = variant.idLabel, Song = variant.Song,
            BeatmapVariantReference = variant,
        };
        songConfig.Beatmaps = [.. songConfig.Beatmaps, beatmap];
        return beatmap;
    }
}
