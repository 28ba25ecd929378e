namespace Kestrine.Rules.Shop;

/// <summary>The configured shop: what is on sale now.</summary>
public sealed class ShopSystem
{
    // empty yet: the shop's owner fills these in
    public bool disableShopRefreshForInitialisation;
    public ShopItemTO? GetShopItemForTemplate(ShopItemTemplate template) => null;
    public void Cmd_RefreshShop(DateTime timeNow) { }
    public void Cmd_RefreshShopItemsIfRequired(DateTime timeNow) { }
    public void Cmd_Cheat_SkipTime(DateTime timeNow, TimeSpan timespan) { }
}
