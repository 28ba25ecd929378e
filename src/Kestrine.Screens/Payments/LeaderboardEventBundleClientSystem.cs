namespace Kestrine.Screens.Payments;

/// <summary>Remembers the song that the player hopes to get from a showdown's box.</summary>
public sealed class LeaderboardEventBundleClientSystem
{
    public BeatmapTemplate? IntendedBeatmap { get; private set; }
    public bool TrackingIntendedPurchase => IntendedBeatmap != null;
    public bool PurchasingLeaderboardEventBundle => IntendedBeatmap != null;

    public void TrackIntendedPurchase(BeatmapTemplate beatmap) => IntendedBeatmap = beatmap;
    public void ClearTracking() => IntendedBeatmap = null;
}
