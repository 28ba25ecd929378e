/*
 * Passes the audit's query and its openEnded flag to the player's roosters as one entry, then
 * reports success.
 */
namespace Kestrine.Rules.Player;

/// <summary>Marks something as new.</summary>
sealed class AddRooster_MorvicAuditCmd(UserRoosters roosters) : AuditCommand<AddRooster_MorvicAudit>
{
    public override MorvicResult Execute(AddRooster_MorvicAudit audit)
    {
        roosters.Cmd_Add(new(audit.query, audit.openEnded));
        return MorvicResult.SuccessfulResult;
    }
}
