namespace Kestrine.Rules.Shop;

/// <summary>The song on special offer in this cycle.</summary>
public sealed class UserFeaturedSongProfile(MyProfileTO profileTO) : BaseSubProfile<FeaturedSongProfileTO>(profileTO)
{
    protected override FeaturedSongProfileTO CreateInitialData(TesselRoot root) => new(root);

    public bool IsCachedDataTheSame(long cycle) => Data.cycle == cycle;
}
