using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Home;

/// <summary>
/// A box that lies on the way from one venue to the next is the player's as soon as they come by. What it holds waits like any other
/// reward.
/// </summary>
public sealed class StarRoadBoxes(
    StarMilestonesSystem starMilestonesSystem, UserCurrencies userCurrencies, IMorvicClient morvicClient,
    GenericRewardProcess genericRewardProcess) : IHomePopup
{
    /// <summary>On this visit: the player has too few wishes for them, or the rules refuse them.</summary>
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
        if (milestone.reward is GachaBoxRewardTemplate { GachaBox: { } box } && box.TestIsWishlistBox() && genericRewardProcess.LacksLikes)
        {
            yield return genericRewardProcess.EnsureEnoughSongsLikedForWishlistBox(box);
            if (genericRewardProcess.LacksLikes) yield break;
        }
        morvicClient.ExecuteAndCaptureEvent<Transaction>(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
    }
}
