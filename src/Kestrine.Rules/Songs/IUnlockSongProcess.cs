namespace Kestrine.Rules.Songs;

/// <summary>
/// Adds a song to the player's collection, and notifies everything that depends on the collection. Songs must not be added in any other
/// way.
/// </summary>
interface IUnlockSongProcess
{
    void Cmd_UnlockSong(BeatmapTemplate song, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep);
}
