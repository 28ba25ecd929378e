/*
 * Pays out what a play or a totaliser event has earned. After a play, the gains are unseen
 * transaction steps: the season points fly to the bar, and then their steps are marked as seen.
 * Totaliser rewards are claimed by a command, and the transaction that it raises goes to the
 * reward process, which the claiming coroutine waits for.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Events;

// The rewards of plays and events.
public sealed partial class LiveOpsEventsFrontEnd
{
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserRoostersClient userRoostersClient = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;

    /// <summary>
    /// Steps of any amount come back, whichever event the play was for. HasXpGainsInLastPlay
    /// therefore tests both: amounts of 0 and 30 count as a gain, a lone 0 doesn't.
    /// </summary>
    List<CurrencyTransactionStep> FindUnseenGains(CurrencyDefinition? currency) =>
        [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd).Where(step => step.Currency == currency)];

    public bool HasXpGainsInLastPlay(IBaseLiveOpsEvent game) =>
        IsLastPlayedEvent(game) && FindUnseenGains(userSeasons.SeasonPointsCurrency).Exists(static step => step.AmountGained > 0);

    /// <summary>Lets the last play's season points fly to the season's bar. The play's stars and medal are only marked as seen.</summary>
    public IEnumerator AnimateSeasonPassXp(IBaseLiveOpsEvent game, UIRect? source)
    {
        // Listed once, before the animation, so exactly the steps that flew are marked as seen,
        // even if others arrive meanwhile.
        var points = FindUnseenGains(userSeasons.SeasonPointsCurrency);
        yield return currencyCollector.SpendCurrencies(source, points, waitUntilComplete: true);
        rewardHelper.SendTransactionStepsSeenAudit(points);
        var stars = gameConfig.CommonCurrencies.StarsCurrency;
        rewardHelper.SendTransactionStepsSeenAudit(
            [.. userTransactions.GetUnseenSteps<GradeAchievedTransactionStep>(RewardSource.SongEnd), .. FindUnseenGains(stars)]);
        // Comes after the stars' steps are marked, because the display takes the last seen value.
        if (uiContainer.GetScreen<CurrencyHUD>() is { } hud && hud) hud.UpdateCurrencyToLastSeenValue(stars);
    }

    // Totalisers

    public void MarkEventSeen(LiveOpsTotaliserEvent game) =>
        userRoostersClient.SetSeen(LiveOpsEventUtils.GetEventStartedRoosterQueryFor(game));

    /// <summary>Claims all rewards of a totaliser event one after another, the lowest first.</summary>
    public IEnumerator ClaimAllRewardsTask(LiveOpsTotaliserEvent game)
    {
        // The input stays unlocked for the whole series of claims, and the lock resumes even if
        // one throws.
        interactionLocker.ForceUnlock();
        try
        {
            foreach (var index in game.GetClaimableRewards()) yield return ClaimRewardAndWait(game, index);
        }
        finally { interactionLocker.ResumeLock(); }
    }

    public IEnumerator ClaimRewardAndWait(LiveOpsTotaliserEvent game, int rewardIndex)
    {
        var claimed = morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit(game.Template.Root)
            {
                game = game.Template, rewardIndex = rewardIndex,
            });
        // Without a captured transaction nothing is shown, and ClaimAllRewardsTask goes on to the
        // next index.
        if (claimed.Value is { } transaction) yield return ShowForUnseenTransactionTask(transaction, null, null);
    }

    /// <param name="source">Where currencies fly from.</param>
    public IEnumerator ShowForUnseenTransactionTask(Transaction transaction, UIRect? source, Action? onComplete) =>
        genericRewardProcess.ShowRewardsProcess(
            new() { Transaction = transaction, CurrencySourceTransform = source, OnComplete = onComplete });
}
