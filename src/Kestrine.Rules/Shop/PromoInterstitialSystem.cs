namespace Kestrine.Rules.Shop;

/// <summary>Promotions that are shown between two screens.</summary>
public sealed class PromoInterstitialSystem
{
    // empty yet: the shop's owner fills these in
    public void Cmd_OnSessionStarted() { }
}
