namespace Kestrine.Rules.Songs;

/// <summary>The songs that are reserved for purchases. Nothing else may give them until the purchase is completed or removed.</summary>
interface IPromisedSongs
{
    bool HasAnyPendingPurchasingRewards();
    bool IsTrackingBeatmap(BeatmapTemplate? beatmap);
    IReadOnlyList<BeatmapTemplate> GetAllTrackedBeatmaps();
}
