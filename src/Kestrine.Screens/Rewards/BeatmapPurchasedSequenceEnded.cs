namespace Kestrine.Screens.Rewards;

/// <summary>A song that was won has been shown.</summary>
public readonly record struct BeatmapPurchasedSequenceEnded(BeatmapTemplate Beatmap);
