namespace Kestrine.Rules.Shop;

/// <summary>Purchases that have begun and aren't finished. The songs that they promise are given to nobody else.</summary>
public sealed class UserPurchasingV2(MyProfileTO profileTO) : BaseSubProfile<PurchasingProfileTO>(profileTO)
{
    protected override PurchasingProfileTO CreateInitialData(TesselRoot root) => new(root);

    // empty yet: the shop's owner fills these in
    public IReadOnlyList<BeatmapTemplate> GetAllTrackedBeatmaps() => [];
    public bool IsTrackingBeatmap(BeatmapTemplate? beatmap) => false;
    public bool HasAnyPendingPurchasingRewards() => false;
    public void Cmd_SanitisePendingIAPs() { }
    public void Cmd_Cheat_ClearAllState() { }
}
