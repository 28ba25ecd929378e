namespace Kestrine.Rules.Authoring;

/// <summary>A chart built from a note track, and the song's settings from the same track.</summary>
public struct BeatmapBuilderData
{
    public BeatmapInteractionsTemplate Interactions;
    public int SilentBeats;
    public float Tempo;
    public int TimeSignature;
    public string Lyrics;
    public SongDifficulty? SongDifficulty;

    public readonly bool IsProModeBeatmap => !string.IsNullOrEmpty(Lyrics) && Lyrics.StartsWith("Pro", StringComparison.Ordinal);
    public readonly BeatmapVariantType BeatmapVariantType => IsProModeBeatmap ? BeatmapVariantType.Promode : BeatmapVariantType.Regular;
}
