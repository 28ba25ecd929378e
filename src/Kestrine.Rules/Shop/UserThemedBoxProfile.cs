/*
 * Tells whether the stored boxes still fit the shop: the cycle must be equal, and the templates
 * the same in the same order.
 */
namespace Kestrine.Rules.Shop;

/// <summary>The themed boxes on sale in this cycle.</summary>
public sealed class UserThemedBoxProfile(MyProfileTO profileTO) : BaseSubProfile<ThemedBoxProfileTO>(profileTO)
{
    protected override ThemedBoxProfileTO CreateInitialData(TesselRoot root) => new(root);

    public bool IsCachedDataTheSame(long cycle, ThemedBoxShopItem[] shopItems) =>
        Data.cycle == cycle && Data.Boxes.SequenceEqual(shopItems.Select(item => item.Template));
}
