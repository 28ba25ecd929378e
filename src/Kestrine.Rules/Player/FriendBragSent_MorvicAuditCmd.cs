namespace Kestrine.Rules.Player;

/// <summary>Records that the player has told a friend about a result.</summary>
sealed class FriendBragSent_MorvicAuditCmd(UserBeatmaps userBeatmaps) : AuditCommand<FriendBragSent_MorvicAudit>
{
    public override MorvicResult Execute(FriendBragSent_MorvicAudit audit)
    {
        if (userBeatmaps.GetOwnedBeatmap(audit.beatmap)?.BragState is { } state && !state.braggedToPlayers.Contains(audit.targetPlayerId))
            state.braggedToPlayers.Add(audit.targetPlayerId);
        return MorvicResult.SuccessfulResult;
    }
}
