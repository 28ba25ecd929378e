namespace Kestrine.Rules.Shop;

/// <summary>Buys offers, and keeps the songs promised to pending purchases valid.</summary>
public sealed class PurchasingSystemV2
{
    public void Cmd_EnsureAllocatedBeatmapsValid() { } // empty yet
}
