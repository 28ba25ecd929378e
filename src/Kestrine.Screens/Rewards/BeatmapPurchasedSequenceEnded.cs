namespace Kestrine.Screens.Rewards;

/// <summary>Raised after the player was shown a song that they have won.</summary>
public readonly record struct BeatmapPurchasedSequenceEnded(BeatmapTemplate Beatmap);
