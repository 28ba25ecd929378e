/*
 * Passes the audit's key and date on to the roosters as they are, then reports success.
 */
namespace Kestrine.Rules.Player;

/// <summary>Stores when something was shown to the player.</summary>
sealed class MarkSeenStringDatedRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<MarkSeenStringDatedRooster_MorvicAudit>
{
    public override MorvicResult Execute(MarkSeenStringDatedRooster_MorvicAudit audit)
    {
        roosters.Cmd_MarkSeenDated(audit.key, audit.date);
        return MorvicResult.SuccessfulResult;
    }
}
