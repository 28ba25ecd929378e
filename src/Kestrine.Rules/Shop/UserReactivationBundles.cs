namespace Kestrine.Rules.Shop;

/// <summary>What players who came back were given.</summary>
public sealed class UserReactivationBundles(MyProfileTO profileTO) : BaseSubProfile<ReactivationBundlesHistoryTO>(profileTO)
{
    protected override ReactivationBundlesHistoryTO CreateInitialData(TesselRoot root) => new(root);
}
