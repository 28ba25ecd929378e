namespace Kestrine.Rules.Songs;

public static class BeatmapSelectionTOExtensions
{
    /// <summary>Whether any song was drawn.</summary>
    public static bool IsValid(this BeatmapSelectionTO? selection) => selection?.beatmaps.Count > 0;
}
