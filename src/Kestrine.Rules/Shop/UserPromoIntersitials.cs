namespace Kestrine.Rules.Shop;

/// <summary>Which promotions the player has seen.</summary>
public sealed class UserPromoIntersitials(MyProfileTO profileTO) : BaseSubProfile<PlayerPromoIntersitialsTO>(profileTO)
{
    protected override PlayerPromoIntersitialsTO CreateInitialData(TesselRoot root) => new(root);
}
