/*
 * Keeps two families of markers in UserRoosters, told apart by the prefix of their ids. A marker's
 * id is the prefix followed by the template's id, and GetId builds it both when a marker is added
 * and when old ones are cleared, so a change to the format affects both steps. Counting goes by
 * prefix alone.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Markers for new and for free items of the configured shop.</summary>
public sealed class LegacyShopSystemRoosters
{
    const string NewPrefix = UserRoosters.NewShopItems_Prefix, ClaimablePrefix = UserRoosters.NewShopItemsClaimable_Prefix;

    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly ShopSystem shopSystem = null!;

    public static string GetNewItemsPrefix() => NewPrefix;
    public static string GetNewItemsClaimablePrefix() => ClaimablePrefix;
    public static string? GetNewItemId(ShopItemTemplate? template) => GetId(NewPrefix, template);
    public static string? GetNewItemClaimableId(ShopItemTemplate? template) => GetId(ClaimablePrefix, template);
    public static string? GetId(string prefix, ShopItemTemplate? template) => template == null ? null : prefix + template.id;

    public int GetRoosterCountForNewItems() => roosters.SearchCount(new(NewPrefix, true));
    public int GetRoosterCountForNewItemClaimable() => roosters.SearchCount(new(ClaimablePrefix, true));

    /// <summary>
    /// The item has to be in the shop's item list already, with a CollectionInfo, or no marker is
    /// added. The two flags are independent, so an item can get both markers; the claimable one
    /// also needs an in-game currency purchase whose Cost is null.
    /// </summary>
    public void Cmd_NewShopItemAdded(ShopItemTemplate template)
    {
        if (shopSystem.FindShopItemInItemList(template)?.CollectionInfo is not { } collection) return;
        if (collection.ContributesToShopRooster) roosters.Cmd_Add(new(GetNewItemId(template), false));
        if (collection.UnClaimedContributesToShopRooster
            && template.PurchasableTemplate is InGameCurrencyPurchasableTemplate { Cost: null })
            roosters.Cmd_Add(new(GetNewItemClaimableId(template), false));
    }

    /// <summary>Removes the markers of items that have left the shop.</summary>
    public void Cmd_SanitiseRoosters()
    {
        Sanitise(NewPrefix);
        Sanitise(ClaimablePrefix);
    }

    /// <summary>
    /// The first query covers the whole family, and the list names the markers of items still in
    /// the shop, which are to stay.
    /// </summary>
    void Sanitise(string prefix) => roosters.Cmd_SanitiseRoosters(
        new(prefix, true),
        [.. shopSystem.GetCurrentShopItems().Select(item => new RoosterQuery(GetId(prefix, item.GetTemplate()), false))]);
}
