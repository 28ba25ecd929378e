namespace Kestrine.Rules.Rewards;

/// <summary>What gave a reward, and the shop item that it came with if there was one.</summary>
public readonly record struct RewardSourceData(
    RewardSource rewardSource, ShopItemTemplate? shopItemTemplate, string? shopItemTitle, string? shopItemSubtitle)
{
    public static RewardSourceData CreateFromRewardSystemSource(Transaction transaction)
    {
        var item = transaction.ShopItemTrackingData;
        return new(transaction.Source, item?.shopItem, item?.shopItemTitle, item?.shopItemSubtitle);
    }
}
