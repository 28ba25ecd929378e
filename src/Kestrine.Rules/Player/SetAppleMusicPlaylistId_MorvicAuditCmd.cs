namespace Kestrine.Rules.Player;

/// <summary>The game has made a playlist in the player's own music library.</summary>
sealed class SetAppleMusicPlaylistId_MorvicAuditCmd(UserMusicKit musicKit) : AuditCommand<SetAppleMusicPlaylistId_MorvicAudit>
{
    public override MorvicResult Execute(SetAppleMusicPlaylistId_MorvicAudit audit)
    {
        musicKit.Cmd_SetAppleMusicPlaylistId(audit.playlistId);
        return MorvicResult.SuccessfulResult;
    }
}
