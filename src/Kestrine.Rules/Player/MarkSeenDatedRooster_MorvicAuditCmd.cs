namespace Kestrine.Rules.Player;

/// <summary>Stores when the player last looked at something that gets new entries, such as a feed. Later entries count as unseen.</summary>
sealed class MarkSeenDatedRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<MarkSeenDatedRooster_MorvicAudit>
{
    public override MorvicResult Execute(MarkSeenDatedRooster_MorvicAudit audit)
    {
        roosters.Cmd_MarkSeenDated((DatedRoosterType)audit.key, audit.date);
        return MorvicResult.SuccessfulResult;
    }
}
