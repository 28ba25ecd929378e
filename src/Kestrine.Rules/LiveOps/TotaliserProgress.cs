namespace Kestrine.Rules.LiveOps;

/// <summary>
/// The ladder of a totaliser event: its points, and the rewards that they reach. The points may be a currency of their own.
/// </summary>
public sealed class TotaliserProgress(TotaliserReward[] rewards, TotaliserTO totaliserTo, CurrencyDefinition? currency)
{
    public enum CollectionState { Invalid = 0, NotReached = 1, Collectable = 2, Collected = 3 }

    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public TotaliserReward[] Rewards => rewards;
    public TotaliserTO TotaliserTo => totaliserTo;
    public CurrencyDefinition? CurrencyDefinition => currency;

    public int MaxCollectablePoints => rewards.LastOrDefault()?.countRequired ?? 0;
    public int TotalPointsCollected => currency != null ? currencies.GetActualValue(currency) : totaliserTo.totalPointsCollected;
    public int PointsLeft => Math.Max(0, MaxCollectablePoints - TotalPointsCollected);

    public TotaliserReward? GetTotaliserAtIndex(int index) => rewards.GetArraySafe(index);
    public BaseRewardTemplate? GetRewardAtIndex(int index) => GetTotaliserAtIndex(index)?.reward;
    public bool IsLastReward(int index) => index + 1 == rewards.Length;

    public CollectionState GetStateAtIndex(int index) => GetStateAtIndexForPoints(index, TotalPointsCollected);
    public CollectionState GetStateAtIndexForPoints(int index, int points)
    {
        if (totaliserTo.collectedRewardIndexes.Contains((uint)index)) return CollectionState.Collected;
        if (GetTotaliserAtIndex(index) is not { } step) return CollectionState.Invalid;
        return points < step.countRequired ? CollectionState.NotReached : CollectionState.Collectable;
    }

    public int GetRewardIndexWorkingTowards() => GetRewardIndexWorkingTowardsAt(TotalPointsCollected);
    /// <summary>The last reward's index if all are reached.</summary>
    public int GetRewardIndexWorkingTowardsAt(int points) =>
        Array.FindIndex(rewards, step => step.countRequired > points) is var index and >= 0 ? index : rewards.Length - 1;

    public int FindNumClaimableRewards(int? pointLimit = null) => Enumerable.Range(0, rewards.Length)
        .Count(i => GetStateAtIndexForPoints(i, pointLimit ?? TotalPointsCollected) == CollectionState.Collectable
        && CanGetReward(rewards[i].reward));
    public int FindNumClaimedRewards() => CountInState(CollectionState.Collected);
    public int FindNumUnreachedRewards() => CountInState(CollectionState.NotReached);

    public bool CanGetReward(BaseRewardTemplate? reward) => FindRewardToGive(reward) != null;

    /// <summary>The reward, or its replacement if the player has all that it could give. A box is replaced as on the star road.</summary>
    public BaseRewardTemplate? FindRewardToGive(BaseRewardTemplate? reward)
    {
        if (reward == null || rewardSystem.HasContentToBeRewarded(reward)) return reward;
        var other = reward is GachaBoxRewardTemplate box
            ? starMilestoneGachaBoxes.FindRewardToGive(box) : rewardSystem.TryCreateReplacementRewardTemplate(reward);
        var fallback = settings.secondaryCosmeticsFallbackReward;
        return other ?? (rewardSystem.HasContentToBeRewarded(fallback) ? fallback : null);
    }

    /// <summary>
    /// The reward that is shown for a step of the ladder. A claimed cosmetic is shown as it was given, although the player owns it by now.
    /// What a claimed box gave isn't stored, so this shows what it would give now.
    /// </summary>
    public BaseRewardTemplate? FindRewardToShow(int index)
    {
        var reward = GetRewardAtIndex(index);
        return GetStateAtIndex(index) == CollectionState.Collected && reward is not GachaBoxRewardTemplate
            ? reward : FindRewardToGive(reward) ?? reward;
    }

    /// <summary>
    /// Gives points, but no more than the last reward needs. The events for the rewards that are reached by this are raised before the
    /// points are added.
    /// </summary>
    public CurrencyTransactionStep? Cmd_GivePoints(int numPoints, Transaction? transaction, TransactionStep? parentStep = null,
        RewardSource? overwriteSource = null)
    {
        var amount = Math.Min(PointsLeft, numPoints);
        if (amount < 1) return null;
        for (var i = 0; i < rewards.Length; i++)
            if (GetStateAtIndex(i) == CollectionState.NotReached
                && GetStateAtIndexForPoints(i, TotalPointsCollected + amount) == CollectionState.Collectable) AnnounceUnlocked(i);
        if (currency != null) return currencies.Increase(currency, amount, transaction, parentStep, overwriteSource);
        totaliserTo.totalPointsCollected += amount;
        return null;
    }

    public bool Cmd_MarkRewardIndexClaimed(int index)
    {
        if (GetStateAtIndex(index) != CollectionState.Collectable) return false;
        totaliserTo.collectedRewardIndexes.Add((uint)index);
        return true;
    }

    int CountInState(CollectionState state) => Enumerable.Range(0, rewards.Length).Count(i => GetStateAtIndex(i) == state);

    void AnnounceUnlocked(int index)
    {
        var reward = GetRewardAtIndex(index);
        foreach (var totaliser in userLiveOpsEvents.ActiveEvents.OfType<LiveOpsTotaliserEvent>())
        {
            events.Dispatch(new TotaliserEventRewardUnlockedEvent(totaliser.Template, index, reward));
            if (reward == null) continue;
            var evt = new MorvicAnalyticEvent(KestrineAnalyticsConstants.UnlockEvent)
                .Add(KestrineAnalyticsConstants.Item, reward.GetTypeString())
                .Add(KestrineAnalyticsConstants.ItemQuantity, reward.GetAmount());
            totaliser.AddAnalytics(evt);
            analytics.Track(evt);
        }
    }
}
