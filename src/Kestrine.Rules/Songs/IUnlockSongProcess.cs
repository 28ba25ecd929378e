namespace Kestrine.Rules.Songs;

/// <summary>The one way in which a song becomes the player's. Everything that depends on the collection hears of it.</summary>
interface IUnlockSongProcess
{
    void Cmd_UnlockSong(BeatmapTemplate beatmap, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep);
}
