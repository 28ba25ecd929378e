namespace Kestrine.Rules.Songs;

/// <summary>What players get for songs that left the game.</summary>
public sealed class SongRemovalSystem
{
    // empty yet
    public MorvicResult Cmd_ClaimSongRemovalReward(uint removedSongId) => MorvicResult.SuccessfulResult;
    public MorvicResult Cmd_ClaimSongsDisabledReward(List<uint> disabledSongIds) => MorvicResult.SuccessfulResult;
    public TimeSpan GetUnlimitedPlayTimeSpanForDisabledSongsCount(int count) => default;
}
