/*
 * Sets a name only after PlayerNames.Check accepts it; otherwise the check's own result is
 * returned before anything is written.
 */
namespace Kestrine.Rules.Player;

/// <summary>Sets a new player's name without asking a server.</summary>
sealed class SetPlayerName_MorvicAuditCmd(MyProfileTO profileTO, FrontendStateData frontendState, PlayerNames names)
    : AuditCommand<SetPlayerName_MorvicAudit>
{
    public override MorvicResult Execute(SetPlayerName_MorvicAudit audit)
    {
        var check = names.Check(audit.name);
        if (!check.IsSuccessful) return check;
        // With 0, UserBasicInfo.GetUniqueName returns the bare name, without separator or number.
        profileTO.nameUid = 0;
        frontendState.ResumePoint = GameResumePoint.HomeView;
        names.Cmd_Set(audit.name);
        return MorvicResult.SuccessfulResult;
    }
}
