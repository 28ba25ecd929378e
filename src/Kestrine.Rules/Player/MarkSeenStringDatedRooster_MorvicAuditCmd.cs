namespace Kestrine.Rules.Player;

/// <summary>Notes when something was shown to the player.</summary>
sealed class MarkSeenStringDatedRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<MarkSeenStringDatedRooster_MorvicAudit>
{
    public override MorvicResult Execute(MarkSeenStringDatedRooster_MorvicAudit audit)
    {
        roosters.Cmd_MarkSeenDated(audit.key, audit.date);
        return MorvicResult.SuccessfulResult;
    }
}
