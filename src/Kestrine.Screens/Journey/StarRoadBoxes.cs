using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Journey;

/// <summary>
/// Claims each box between two venues as soon as the player has reached it. Its content is shown like all rewards that the player hasn't
/// seen yet.
/// </summary>
public sealed class StarRoadBoxes(
    StarMilestonesSystem starMilestonesSystem, UserCurrencies userCurrencies, StarMilestonesScreenController starRoad) : IHomePopup
{
    /// <summary>
    /// The boxes that this class has already tried to claim on this visit. They aren't tried again, since the wishlist has too few songs
    /// for them, or the rules refuse the claim.
    /// </summary>
    readonly HashSet<StarMilestoneTemplate> tried = [];

    public HomePopupOrder Order => HomePopupOrder.StarRoadBox;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => tried.Clear());

    public IEnumerator? TryShow() =>
        starMilestonesSystem.FindClaimableMilestones(userCurrencies.ActualStarCurrencyAmount).FirstOrDefault(
            milestone => !tried.Contains(milestone)) is { } next ? Claim(next) : null;

    IEnumerator Claim(StarMilestoneTemplate milestone)
    {
        tried.Add(milestone);
        yield return starRoad.ClaimMilestoneCoroutine(milestone);
    }
}
