namespace Kestrine.Rules.Shop;

/// <summary>Boxes with a theme, changing with each cycle.</summary>
public sealed class ThemedBoxesShopSystem
{
    // empty yet: the shop's owner fills these in
    public void InvalidateCache() { }
}
