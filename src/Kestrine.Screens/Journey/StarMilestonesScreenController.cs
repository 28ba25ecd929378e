using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Journey;

/// <summary>Opens the star road, and claims what lies along it.</summary>
public sealed class StarMilestonesScreenController
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;

    public void Show() => coroutineRunner.StartCoroutine(ShowCoroutine());

    /// <summary>Ends when the player has left it.</summary>
    public IEnumerator ShowCoroutine() => screenManager.ShowDialog<StarMilestonesScreen>();

    /// <param name="source">Where currencies fly from.</param>
    /// <returns>False when the rules refused; then nothing is shown.</returns>
    public bool ClaimMilestone(StarMilestoneTemplate milestone, UIRect? source, Action onComplete)
    {
        if (morvicClient.ExecuteAndCaptureEvent<Transaction>(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone }).Value is not { } transaction) return false;
        coroutineRunner.StartCoroutine(genericRewardProcess.ShowRewardsProcess(new() { Transaction = transaction, CurrencySourceTransform = source, OnComplete = onComplete }));
        return true;
    }

    public IEnumerator ShowVenueInfo(VenueTemplate venue, bool isNew) =>
        screenManager.ShowDialog<StarMilestoneVenueInfoDialog>(dialog => dialog.Setup(venue, isNew));
}
