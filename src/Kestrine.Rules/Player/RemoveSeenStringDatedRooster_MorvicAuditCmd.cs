namespace Kestrine.Rules.Player;

/// <summary>Removes the dates at which things were shown to the player.</summary>
sealed class RemoveSeenStringDatedRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<RemoveSeenStringDatedRooster_MorvicAudit>
{
    public override MorvicResult Execute(RemoveSeenStringDatedRooster_MorvicAudit audit)
    {
        roosters.Cmd_RemoveSeenDated(new(audit.query, audit.openEnded));
        foreach (var query in audit.queries) roosters.Cmd_RemoveSeenDated(new(query, audit.openEnded));
        return MorvicResult.SuccessfulResult;
    }
}
