namespace Kestrine.Rules.Ads;

/// <summary>How far the player is on the meter of watched ads.</summary>
public sealed class UserAdTotaliser(MyProfileTO profileTO)
{
    public AdTotaliserTO? Data => profileTO.adTotaliser;
    public int NumberOfAdsWatchedInCurrentTotaliser => Data?.numberOfAdsWatchedInCurrentTotaliser ?? 0;

    // empty yet: all from here on
    public TotaliserTemplate? CurrentTotaliser => null;
    public int TotalAdCountRequired => CurrentTotaliser?.totalCountRequired ?? 0;
    public bool AdTotaliserEnabled() => false;
    public bool IsActive() => false;
    public bool HasTotaliserExpired() => false;
    public bool IsOnCooldown() => false;
    public bool ShouldShowAdTotaliser() => false;
    public void Cmd_IncrementAdsWatchedCount() { }
}
