namespace Kestrine.Rules.Player;

/// <summary>Stores the id of the playlist that the game has created in the player's music library.</summary>
sealed class SetAppleMusicPlaylistId_MorvicAuditCmd(UserMusicKit musicKit) : AuditCommand<SetAppleMusicPlaylistId_MorvicAudit>
{
    public override MorvicResult Execute(SetAppleMusicPlaylistId_MorvicAudit audit)
    {
        musicKit.Cmd_SetAppleMusicPlaylistId(audit.playlistId);
        return MorvicResult.SuccessfulResult;
    }
}
