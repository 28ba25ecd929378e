namespace Kestrine.Rules.Shop;

/// <summary>Marks on new items of the configured shop.</summary>
public sealed class LegacyShopSystemRoosters
{
    // empty yet: the shop's owner fills these in
    public void Cmd_SanitiseRoosters() { }
}
