/*
 * Selects the calling card that the audit refers to and then marks that card's rooster as seen, or
 * fails with NullObject, changing nothing, if the audit's id gives no card.
 */
namespace Kestrine.Rules.Cosmetics;

sealed class SetCallingCard_MorvicAuditCmd(
    CallingCardSystem callingCardSystem, UserRoosters roosters) : AuditCommand<SetCallingCard_MorvicAudit>
{
    public override MorvicResult Execute(SetCallingCard_MorvicAudit audit)
    {
        if (audit.callingCard is not { } card)
            return MorvicResult.CreateFail(
                ErrorCodes.NullObject, $"Trying to set invalid calling card id: {audit.callingCard_id?.ToString() ?? "NA"} not found");
        callingCardSystem.Cmd_SetCallingCard(card);
        roosters.Cmd_MarkSeen(UserCallingCards.GetNewRoosterQueryFor(card));
        return MorvicResult.SuccessfulResult;
    }
}
