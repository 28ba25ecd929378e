namespace Kestrine.Rules.Shop;

/// <summary>The player's items in the configured shop, with their rewards and numbers of purchases.</summary>
public sealed class UserShopItems(MyProfileTO profileTO, ShopSettings shopSettings, UserDebugData userDebugData)
{
    public ShopItemsTO Data { get; } = profileTO.shopItems ??= new(profileTO.Root);

    /// <summary>The songs of the latest special offers, which aren't offered again soon.</summary>
    public List<BeatmapTemplate> PreviouslyFeaturedSongs
    {
        get => Data.previouslyFeaturedSongs;
        set => Data.previouslyFeaturedSongs = value;
    }

    public List<ShopItemTO> GetItems() => Data.shopItems;
    public List<BeatmapTemplate> GetPreviouslyFeaturedSongs() => PreviouslyFeaturedSongs;

    public void AddPreviouslyFeaturedSong(BeatmapTemplate beatmap) =>
        PreviouslyFeaturedSongs = [.. PreviouslyFeaturedSongs.Append(beatmap).TakeLast(shopSettings.PreviouslyFeaturedSongsListSize)];

    public void ClearFeaturedSongsHistoryOfNullReferences() =>
        PreviouslyFeaturedSongs = PreviouslyFeaturedSongs.FindAll(beatmap => beatmap != null);

    public void Cmd_ClearShopItemsDueToLocalisedCampaignChange() => Data.shopItems = [];

    public ShopItemTO? GetItem(ShopItemTemplate? template) => FindItem(template);
    public ShopItemTO? FindItem(ShopItemTemplate? template) =>
        template == null ? null : Data.shopItems.Find(item => item.Template?.id == template.id);
    public bool HasItem(ShopItemTemplate? template) => FindItem(template) != null;
    public void AddNewItem(ShopItemTO item) => Data.shopItems.Add(item);
    public bool CanPurchaseItem(ShopItemTemplate? template) => LegacyShopItem.IsWithinMaxPurchases(FindItem(template));

    /// <param name="isIapExpiredOrRemoved">
    /// Whether the item was paid for in a store, but has left the shop since. The maximum number of purchases is then ignored.
    /// </param>
    public bool Cmd_PurchasedItem(LegacyShopItem item, DateTime timeOfPurchase, bool isIapExpiredOrRemoved)
    {
        if (item.GetTemplate() is not { } template || !isIapExpiredOrRemoved && !CanPurchaseItem(template)) return false;
        if (FindItem(template) is not { } record) return true;
        record.TimesPurchased++;
        record.LastPurchaseTime = timeOfPurchase + userDebugData.GetDebugCheatSkipTimespan();
        return true;
    }
}
