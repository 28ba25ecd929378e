/*
 * Clears a tutorial counter, applies a delta to it, or does both in that order, as the audit's
 * flags say.
 */
namespace Kestrine.Rules.Player;

/// <summary>Changes one of the tutorial's counters.</summary>
sealed class ModifyFtueCounter_MorvicAuditCmd(UserFtueCounters counters) : AuditCommand<ModifyFtueCounter_MorvicAudit>
{
    public override MorvicResult Execute(ModifyFtueCounter_MorvicAudit audit)
    {
        if (audit.counter is not { } counter) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Ftue counter is null");
        if (audit.resetToZero || audit.resetToZeroAndApplyDelta) counters.ClearCounter(counter);
        // With resetToZero the delta is ignored, even if the other flag is set too.
        if (!audit.resetToZero) counters.ModifyCounter(counter, audit.changeDelta);
        return MorvicResult.SuccessfulResult;
    }
}
