namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Stores when the player last bought something from a store.</summary>
public sealed class UserIAPs(MyProfileTO profileTO) : BaseSubProfile<IapTO>(profileTO)
{
    public DateTime LastPurchaseTime => Data.LastPurchaseTime;

    protected override IapTO CreateInitialData(TesselRoot root) => new(root);

    public void Cmd_SetLastPurchaseTime(DateTime purchaseTime) => Data.LastPurchaseTime = purchaseTime;
}
