namespace Kestrine.Rules.Player;

/// <summary>The player has looked at something that goes on growing, such as a feed. What is newer is unseen.</summary>
sealed class MarkSeenDatedRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<MarkSeenDatedRooster_MorvicAudit>
{
    public override MorvicResult Execute(MarkSeenDatedRooster_MorvicAudit audit)
    {
        roosters.Cmd_MarkSeenDated((DatedRoosterType)audit.key, audit.date);
        return MorvicResult.SuccessfulResult;
    }
}
