namespace Kestrine.Rules.Rewards;

/// <summary>The season in which a song was won.</summary>
public sealed record BeatmapUnlockedSeasonData(LiveOpsSeasonTemplate? optionalSeason, int seasonId, int optionalSeasonLevelIndex);

/// <param name="optionalGachaSource">The box that the song came from.</param>
public readonly record struct BeatmapUnlockedEvent(
    BeatmapTemplate Template, BeatmapRewardSource rewardSource, GachaBoxTemplate? optionalGachaSource, BeatmapUnlockedSeasonData? optionalSeasonData);

/// <summary>The one way in which a song becomes the player's. Everything that depends on the collection hears of it.</summary>
public sealed class UnlockSongProcess
{
    public void Cmd_UnlockSong(BeatmapTemplate song, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep) { } // empty yet
}
