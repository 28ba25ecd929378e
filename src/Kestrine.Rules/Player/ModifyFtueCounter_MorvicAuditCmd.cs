namespace Kestrine.Rules.Player;

/// <summary>The tutorial counts something that the player does.</summary>
sealed class ModifyFtueCounter_MorvicAuditCmd(UserFtueCounters counters) : AuditCommand<ModifyFtueCounter_MorvicAudit>
{
    public override MorvicResult Execute(ModifyFtueCounter_MorvicAudit audit)
    {
        if (audit.counter is not { } counter) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Ftue counter is null");
        if (audit.resetToZero || audit.resetToZeroAndApplyDelta) counters.ClearCounter(counter);
        if (!audit.resetToZero) counters.ModifyCounter(counter, audit.changeDelta);
        return MorvicResult.SuccessfulResult;
    }
}
