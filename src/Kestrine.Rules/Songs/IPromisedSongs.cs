namespace Kestrine.Rules.Songs;

/// <summary>The songs that purchases have promised and not given yet. Nothing else may give them meanwhile.</summary>
interface IPromisedSongs
{
    bool HasAnyPendingPurchasingRewards();
    bool IsTrackingBeatmap(BeatmapTemplate? beatmap);
    IReadOnlyList<BeatmapTemplate> GetAllTrackedBeatmaps();
}
