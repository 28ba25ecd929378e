namespace Kestrine.Rules.Rewards;

/// <summary>The source of a reward, with the shop item that contained it, if any.</summary>
public readonly record struct RewardSourceData(
    RewardSource rewardSource, ShopItemTemplate? shopItemTemplate, string? shopItemTitle, string? shopItemSubtitle)
{
    public static RewardSourceData CreateFromRewardSystemSource(Transaction transaction)
    {
        var item = transaction.ShopItemTrackingData;
        return new(transaction.Source, item?.shopItem, item?.shopItemTitle, item?.shopItemSubtitle);
    }
}
