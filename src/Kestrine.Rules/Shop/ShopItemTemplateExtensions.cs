/*
 * Answers questions about a configured shop item from its template alone, without the player's
 * state. The extensions accept a null item and then return false, null, an empty string or a
 * result based on no rewards.
 */
namespace Kestrine.Rules.Shop;

public static class ShopItemTemplateExtensions
{
    public static bool IsGenericShopItem(this ShopItemTemplate? item) => item?.InclusionType == ShopItemInclusionType.Generic;

    /// <summary>
    /// Rewards lie in different places for store products and for items bought with game currency.
    /// Any other kind of purchasable gives null.
    /// </summary>
    public static BaseRewardTemplate[]? GetRewards(this ShopItemTemplate? item) => item?.PurchasableTemplate switch
    {
        IAPPurchasableTemplate iap => iap.IAPTemplate?.rewards?.Rewards,
        InGameCurrencyPurchasableTemplate inGame => inGame.Rewards?.Rewards,
        _ => null,
    };

    public static int GetCurrencyRewardAmount(this ShopItemTemplate? item, CurrencyDefinition? currency) =>
        item.GetRewards().GetCurrencyAmount(currency);

    /// <summary>Whether the item is only for players who usually spend a certain amount.</summary>
    public static bool IsModeSpendItem(this ShopItemTemplate? item) =>
        item?.ShowRequirements is { } shown && (Lists(shown.sharedRequirement) || Lists(shown));

    /// <summary>The offer's id among all offers of the shop.</summary>
    public static string GetUniqueShopId(this ShopItemTemplate? item) => item == null ? "" : $"legacy-shop-{item.id}";

    public static BeatmapUsageData CollateBeatmapRewards(this ShopItemTemplate? item, BeatmapUsageData? beatmaps = null) =>
        (item.GetRewards() ?? []).GetAllBeatmapRewards(beatmaps);

    /// <summary>
    /// Looks only at the direct entries of the given requirement, which is why IsModeSpendItem
    /// checks the shared requirement separately.
    /// </summary>
    static bool Lists(RequirementTemplate? requirement) => requirement?.requirements.OfType<RequireModeSpend>().Any() == true;
}

public static class ShopItemTOExtensions
{
    /// <summary>The name of the item's picture.</summary>
    public static string GetTextureID(this ShopItemTO item) => $"ShopItem_{item.Template_id}";
}
