/*
 * Applies one player setting from an audit, choosing the setter in UserPlayerCustomisations by the
 * runtime type of the audit's data.
 */
namespace Kestrine.Rules.Cosmetics;

sealed class SetPlayerCustomisation_MorvicAuditCmd(UserPlayerCustomisations customisations)
    : AuditCommand<SetPlayerCustomisation_MorvicAudit>
{
    public override MorvicResult Execute(SetPlayerCustomisation_MorvicAudit audit)
    {
        switch (audit.Data)
        {
            // Without data nothing changes, but the command still succeeds.
            case null: break;
            case SetAccuracyModeAuditData mode: customisations.Cmd_SetAccuracyMode(mode.Enabled); break;
            case AutoShuffleEnabledCustomisationsAuditData shuffle: customisations.Cmd_SetAutoShuffleEnabled(shuffle.enabled); break;
            case SetAccuracyTextAuditData text: customisations.Cmd_SetAccuracyText(text.enabled); break;
            // Types not handled above are only logged, so audits that carry them still succeed
            // without changing a setting.
            default:
                Logger.WarnWithCode("Profile", ErrorCodes.DeprecatedAuditData, "Deprecated audit data:", audit.Data.GetType().Name);
                break;
        }
        return MorvicResult.SuccessfulResult;
    }
}
