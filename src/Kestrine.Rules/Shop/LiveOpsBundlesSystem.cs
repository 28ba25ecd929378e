namespace Kestrine.Rules.Shop;

/// <summary>The bundles on sale.</summary>
public sealed class LiveOpsBundlesSystem
{
    // empty yet: the shop's owner fills these in
    public void InvalidateCache() { }
    public void Cmd_NewDeluxeSongsAdded() { }
    public void Cmd_NewCardsReceived() { }
}
