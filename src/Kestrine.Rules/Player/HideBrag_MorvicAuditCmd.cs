namespace Kestrine.Rules.Player;

/// <summary>Hides a brag that the player doesn't want to see any more.</summary>
sealed class HideBrag_MorvicAuditCmd(UserFriendBrags friendBrags) : AuditCommand<HideBrag_MorvicAudit>
{
    public override MorvicResult Execute(HideBrag_MorvicAudit audit)
    {
        if (friendBrags.Get(audit.bragId) is { } brag) brag.hidden = true;
        return MorvicResult.SuccessfulResult;
    }
}
