namespace Kestrine.Rules.Shop.Purchases;

/// <summary>
/// Updates boxes, cases and offers, in a fixed order, when the songs that are reserved for unfinished purchases have changed.
/// </summary>
public sealed class PurchasingRefresher
{
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxSystem = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;
    [Inject] readonly ShopSystem shopSystem = null!;

    public void RefreshAfterChangingAllocation(DateTime auditTimestamp)
    {
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        campaignGachaBoxesSystem.Cmd_RefreshAfterSongAllocation();
        starMilestoneGachaBoxSystem.Cmd_RefreshAfterSongAllocation();
        casesSystem.Cmd_RefreshAfterSongAllocation();
        shopSubSystems.Cmd_RefreshAfterSongAllocation();
        shopSystem.Cmd_RefreshShopItemsIfRequired(auditTimestamp);
    }
}
