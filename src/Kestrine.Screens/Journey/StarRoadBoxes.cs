using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Journey;

/// <summary>
/// Gives the player each box on the way from one venue to the next as soon as they come by. What it holds waits like any other reward.
/// </summary>
public sealed class StarRoadBoxes(
    StarMilestonesSystem starMilestonesSystem, UserCurrencies userCurrencies, StarMilestonesScreenController starRoad) : IHomePopup
{
    /// <summary>
    /// Boxes that were tried on this visit. None is tried twice: the player has too few wishes for it, or the rules refuse it.
    /// </summary>
    readonly HashSet<StarMilestoneTemplate> left = [];

    public HomePopupOrder Order => HomePopupOrder.StarRoadBox;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => left.Clear());

    public IEnumerator? TryShow() =>
        starMilestonesSystem.FindClaimableMilestones(userCurrencies.ActualStarCurrencyAmount).FirstOrDefault(
            milestone => !left.Contains(milestone)) is { } next ? Claim(next) : null;

    IEnumerator Claim(StarMilestoneTemplate milestone)
    {
        left.Add(milestone);
        yield return starRoad.ClaimMilestoneCoroutine(milestone);
    }
}
