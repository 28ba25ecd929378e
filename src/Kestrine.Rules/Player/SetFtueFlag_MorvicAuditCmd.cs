namespace Kestrine.Rules.Player;

/// <summary>Sets or clears one of the tutorial's flags.</summary>
sealed class SetFtueFlag_MorvicAuditCmd(
    UserFtueFlags flags, LiveOpsLeaderboardEventSettings leaderboardEventSettings, LiveOpsTotaliserEventSettings totaliserEventSettings)
    : AuditCommand<SetFtueFlag_MorvicAudit>
{
    public override MorvicResult Execute(SetFtueFlag_MorvicAudit audit)
    {
        if (audit.Flag is not { } flag) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Ftue flag is null");
        if (flag.PerSessionClientOnly)
            return MorvicResult.CreateFail(ErrorCodes.FtueSetFlagLocalOnly,
                $"Trying to set client only flag {flag.idLabel} to {audit.Value}. call UserFtueFlags.SetLocalClientFlag() directly.");
        if (!IsAllowedToSet(flag, audit.Value))
            return MorvicResult.CreateFail(ErrorCodes.FtueSetFlag, $"Ftue flag is not allowed to be set: {flag.idLabel} to {audit.Value}.");
        if (audit.Value) flags.SetFlag(flag);
        else flags.ClearFlag(flag);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>Whether the flag may be set or cleared. Flags for free gifts that the player has taken can't be cleared.</summary>
    public bool IsAllowedToSet(FtueFlag flag, bool value) =>
        value || flag.id != leaderboardEventSettings.ftureFirstFreeSongGivenFlag_id
        && flag.id != totaliserEventSettings.ftueFirstSongRefreshFreeFlagUsed_id;
}
