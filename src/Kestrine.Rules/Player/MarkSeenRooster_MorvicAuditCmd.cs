namespace Kestrine.Rules.Player;

/// <summary>Removes the marker of something new, since the player has looked at it.</summary>
sealed class MarkSeenRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<MarkSeenRooster_MorvicAudit>
{
    public override MorvicResult Execute(MarkSeenRooster_MorvicAudit audit)
    {
        roosters.Cmd_MarkSeen(new(audit.query, audit.openEnded));
        foreach (var query in audit.queries) roosters.Cmd_MarkSeen(new(query, audit.openEnded));
        return MorvicResult.SuccessfulResult;
    }
}
