namespace Kestrine.Rules.Songs;

/// <summary>Reads the contents of a chart. If the chart is null, they are empty.</summary>
public static class BeatmapVariantExtensions
{
    public static InteractionData[] GetInteractionData(this BeatmapVariant? variant) =>
        variant?.InteractionsReference?.InteractionData ?? [];
    public static BeatmapStar[] GetStars(this BeatmapVariant? variant) => variant?.InteractionsReference?.Stars ?? [];
    public static BeatmapMaxHitTimeOffsetMultiplier[] GetMaxHitTimeOffsetMultipliers(this BeatmapVariant? variant) =>
        variant?.InteractionsReference?.MaxHitTimeOffsetMultipliers ?? [];
    public static BeatmapNumBeatsInHeightMultiplier[] GetNumBeatsInHeightModifiers(this BeatmapVariant? variant) =>
        variant?.InteractionsReference?.NumBeatsInHeightModifiers ?? [];
    public static BeatmapVisualImpactBeatTemplate[] GetVisualImpacts(this BeatmapVariant? variant) =>
        variant?.InteractionsReference?.VisualImpacts ?? [];

    public static void SetNumBeatsInHeightModifiers(this BeatmapVariant variant, BeatmapNumBeatsInHeightMultiplier[] multipliers) =>
        variant.InteractionsReference!.NumBeatsInHeightModifiers = multipliers;

    public static SongTemplate? GetSongForSpecialBeatmappingMode(this BeatmapVariant? variant) => variant?.Song;

    /// <summary>Whether this is the tutorial for players who found the first one easy.</summary>
    public static bool IsHarderFTUEBeatmap(this BeatmapVariant? variant) => variant?.Description.Contains("Tutorial-Harder") == true;

    /// <summary>Returns the number of lanes that the notes use. It is at least 1.</summary>
    public static int CalculateNumTapLanes(this BeatmapVariant? variant) =>
        NumTapLanes(variant.GetInteractionData(), -1) is var lanes and not -1 ? lanes : 1;

    public static int NumTapLanes(InteractionData[] interactions, int start) =>
        interactions.Aggregate(start, (lanes, note) => Math.Max(lanes, note.Track));
}
