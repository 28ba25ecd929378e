/*
 * Carries an optional beatmap to the loading screen and derives the song and two gradient colours
 * from it on each read.
 */
namespace Kestrine.Game.UI.Loading;

/// <summary>Describes what is being loaded, for the loading screen.</summary>
public sealed class LoadingScreenDataProvider(BeatmapTemplate? beatmap = null)
{
    const float BaseColorAt = 0.07f, DarkColorAt = 0.58f;

    public static LoadingScreenDataProvider Default => new();
    public static LoadingScreenDataProvider CreateForBeatmap(BeatmapTemplate? beatmap) => new(beatmap);

    public BeatmapTemplate? Beatmap => beatmap;
    public SongTemplate? Song => beatmap?.Song;
    public bool HasGradientValues => Song is not null;
    public Color GradientBaseColor => Evaluate(BaseColorAt);
    public Color GradientDarkColor => Evaluate(DarkColorAt);

    /// <summary>
    /// Without a song this is plain white, not the gradient that GetColorGradient returns for a
    /// null song.
    /// </summary>
    Color Evaluate(float time) => Song is { } song ? song.GetColorGradient().Evaluate(time) : Color.White;
}
