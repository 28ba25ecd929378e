namespace Kestrine.Rules.Shop;

/// <summary>What the shop has offered the player, and how often they bought it.</summary>
public sealed class UserShopItems(MyProfileTO profileTO)
{
    public ShopItemsTO Data { get; } = profileTO.shopItems ??= new(profileTO.Root);

    // empty yet: the shop's owner fills these in
    public List<BeatmapTemplate> GetPreviouslyFeaturedSongs() => Data.previouslyFeaturedSongs;
    public void ClearFeaturedSongsHistoryOfNullReferences() { }
    public void Cmd_ClearShopItemsDueToLocalisedCampaignChange() { }
    public ShopItemTO? GetItem(ShopItemTemplate? template) => null;
}
