namespace Kestrine.Rules.Shop;

/// <summary>Gifts for players who come back.</summary>
public sealed class ReactivationBundleSystem
{
    // empty yet: the shop's owner fills these in
    public void Cmd_OnSessionStarted() { }
}
