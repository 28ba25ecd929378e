/*
 * Moves the player on to the next ladder and announces the change. The checks before it only log
 * errors: a state that doesn't fit is still replaced, and the result is still a success.
 */
namespace Kestrine.Rules.Ads;

/// <summary>Replaces an expired ladder of rewards by the next one.</summary>
sealed class AdTotaliserExpired_MorvicAuditCmd(
    AdTotaliserSystem adTotaliserSystem, UserAdTotaliser userAdTotaliser, IMorvicEventDispatcher events)
    : AuditCommand<AdTotaliserExpired_MorvicAudit>
{
    public override MorvicResult Execute(AdTotaliserExpired_MorvicAudit audit)
    {
        if (!userAdTotaliser.ShouldShowAdTotaliser()) Complain("Ad totaliser is in invalid state - cannot be shown.");
        // Equality counts as well: 10 ads watched of 10 required is reported.
        if (userAdTotaliser.NumberOfAdsWatchedInCurrentTotaliser >= userAdTotaliser.TotalAdCountRequired)
            Complain("Ad totaliser is in invalid state - ads watched cannot exceed total count required.");
        adTotaliserSystem.Cmd_MoveToNextTotaliser();
        // Sent after the move, so that listeners find the new state.
        events.Dispatch(new AdTotaliserUpdatedEvent());
        return MorvicResult.SuccessfulResult;
    }

    static void Complain(string message) => Logger.ErrorCh("VideoAds", ErrorCodes.AdTotaliserInInvalidState, message);
}
