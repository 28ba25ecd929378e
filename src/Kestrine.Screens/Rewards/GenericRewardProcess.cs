using System.Collections;

namespace Kestrine.Screens.Rewards;

/// <summary>Shows everything in a transaction that the player hasn't seen yet, each thing in the way that suits it.</summary>
public sealed class GenericRewardProcess
{
    public enum LocationForRewardingType { Untracked = 0, RewardWheel = 1 }

    public record struct GenericRewardProcessSetup
    {
        public Transaction? Transaction;
        /// <summary>Called once, when all has been shown.</summary>
        public Action? OnComplete;
        /// <summary>Currencies get a screen of their own instead of flying to the bar.</summary>
        public bool HandleCurrencyRewardAsPopup;
        /// <summary>Where currencies fly from.</summary>
        public UIRect? CurrencySourceTransform;
        /// <summary>What the song collection opens in when songs must be chosen for a box.</summary>
        public UIRect? OverridingParentTransform;
        /// <summary>The caller shows these itself.</summary>
        public IReadOnlyList<Type>? TransactionStepTypesToIgnore;
        public LocationForRewardingType LocationForRewarding;
    }

    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    public IEnumerator ShowRewardsProcess(GenericRewardProcessSetup setup)
    {
        if (setup.Transaction is { } transaction)
            foreach (var step in transaction.RawSteps.ToList())
                yield return ShowRewardProcess(step, setup);
        setup.OnComplete?.Invoke();
    }

    IEnumerator ShowRewardProcess(TransactionStep step, GenericRewardProcessSetup setup)
    {
        if (step.Seen || UserTransactions.ShouldLeaveTransactionStep(step, setup.TransactionStepTypesToIgnore)) yield break;
        // empty yet
        yield return rewardHelper.ShowReward(step);
    }
}
