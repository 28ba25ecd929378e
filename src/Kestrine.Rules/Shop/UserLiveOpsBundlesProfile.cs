namespace Kestrine.Rules.Shop;

/// <summary>The bundles that the player has seen and bought.</summary>
public sealed class UserLiveOpsBundlesProfile(MyProfileTO profileTO) : BaseSubProfile<LiveOpsBundlesProfileTO>(profileTO)
{
    protected override LiveOpsBundlesProfileTO CreateInitialData(TesselRoot root) => new(root);
}
