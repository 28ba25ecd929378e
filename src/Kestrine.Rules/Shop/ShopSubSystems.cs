namespace Kestrine.Rules.Shop;

/// <summary>All kinds of offers that the rules make up, in their fixed order.</summary>
public sealed class ShopSubSystems
{
    // empty yet: the shop's owner fills these in
    public void Cmd_OnSessionStarted() { }
    public void Cmd_OnSongUnlocked(BeatmapTemplate song) { }
    public void Cmd_OnIAP(ShopItemTemplate item) { }
    public void Cmd_OnNewVenueReached() { }
    public void Cmd_RefreshAfterSongAllocation() { }
}
