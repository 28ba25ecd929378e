using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Home;

/// <summary>
/// A box that lies on the way from one venue to the next is the player's as soon as they come by. What it holds waits like any other
/// reward.
/// </summary>
public sealed class StarRoadBoxes(
    StarMilestonesSystem starMilestonesSystem, UserCurrencies userCurrencies, IMorvicClient morvicClient) : IHomePopup
{
    StarMilestoneTemplate? refused;

    public HomePopupOrder Order => HomePopupOrder.StarRoadBox;

    public IEnumerator? TryShow() =>
        starMilestonesSystem.GetFirstClaimableMilestone(userCurrencies.ActualStarCurrencyAmount) is { } milestone && milestone != refused
            ? Claim(milestone) : null;

    IEnumerator Claim(StarMilestoneTemplate milestone)
    {
        if (morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone }).Value == null) refused = milestone;
        yield break;
    }
}
