namespace Kestrine.Rules.Rewards;

/// <summary>Rewards of the same kind, shown as one list entry with their total number.</summary>
public sealed class RewardTemplateWrapper
{
    readonly List<BaseRewardTemplate> rewards = [];

    public int Count { get; private set; }
    public BaseRewardTemplate? FirstReward => rewards.FirstOrDefault();

    /// <summary>Creates a wrapper with this reward. The wrapper stays empty if the reward has no configured content.</summary>
    public static RewardTemplateWrapper Create(BaseRewardTemplate? reward)
    {
        RewardTemplateWrapper wrapper = new();
        wrapper.TryAddToCount(reward);
        return wrapper;
    }

    public bool TryAddToCount(BaseRewardTemplate? otherReward)
    {
        if (!otherReward.IsValid() || FirstReward is { } first && !AreAlike(first, otherReward!)) return false;
        // Passes aren't added up: only the first one is shown.
        if (FirstReward is HardGatePassRewardTemplate) return true;
        rewards.Add(otherReward!);
        Count += otherReward.GetAmount();
        return true;
    }

    public bool AllRewardsPass(Predicate<BaseRewardTemplate>? func) => func != null && rewards.TrueForAll(func);

    static bool AreAlike(BaseRewardTemplate first, BaseRewardTemplate other) => (first, other) switch
    {
        (CurrencyRewardTemplate one, CurrencyRewardTemplate two) => one.Currency_id == two.Currency_id,
        (GachaBoxRewardTemplate one, GachaBoxRewardTemplate two) =>
            one.TryExtractFixedCards() is { } cards && cards.card_id == two.TryExtractFixedCards()?.card_id
                || one.GachaBox_id == two.GachaBox_id,
        (SeasonSongRewardTemplate, SeasonSongRewardTemplate) => true,
        (HardGatePassRewardTemplate, HardGatePassRewardTemplate) => true,
        _ => false,
    };
}
