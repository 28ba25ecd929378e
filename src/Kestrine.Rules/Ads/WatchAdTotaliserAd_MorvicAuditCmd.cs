/*
 * Refuses the command while the ad totaliser can't be shown, is on cooldown or has no ads left to
 * watch, and only then counts the ad, claims rewards and announces the update, so a refused
 * command changes nothing here.
 */
namespace Kestrine.Rules.Ads;

/// <summary>Advances the ladder of rewards by one step, since the player has watched an ad for it.</summary>
sealed class WatchAdTotaliserAd_MorvicAuditCmd(
    AdTotaliserSystem adTotaliserSystem, UserAdTotaliser userAdTotaliser, IMorvicEventDispatcher events)
    : AuditCommand<WatchAdTotaliserAd_MorvicAudit>
{
    public override MorvicResult Execute(WatchAdTotaliserAd_MorvicAudit audit)
    {
        if (!userAdTotaliser.ShouldShowAdTotaliser()) return Fail("Ad totaliser is in invalid state - cannot be shown.");
        if (userAdTotaliser.IsOnCooldown()) return Fail("Ad totaliser is on cooldown.");
        if (userAdTotaliser.NumberOfAdsWatchedInCurrentTotaliser >= userAdTotaliser.TotalAdCountRequired)
            return Fail("Ad totaliser is in invalid state - ads watched cannot exceed total count required.");
        userAdTotaliser.Cmd_IncrementAdsWatchedCount();
        // Claiming follows the increment so that the new ad counts, and precedes the move so that
        // the finished totaliser is still the current one.
        adTotaliserSystem.Cmd_ClaimValidRewards();
        if (userAdTotaliser.NumberOfAdsWatchedInCurrentTotaliser >= userAdTotaliser.TotalAdCountRequired)
            adTotaliserSystem.Cmd_MoveToNextTotaliser();
        events.Dispatch(new AdTotaliserUpdatedEvent());
        return MorvicResult.SuccessfulResult;
    }

    static MorvicResult Fail(string message) => MorvicResult.CreateFail(ErrorCodes.AdTotaliserInInvalidState, message);
}
