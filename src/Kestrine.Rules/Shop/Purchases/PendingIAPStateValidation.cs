namespace Kestrine.Rules.Shop.Purchases;

public sealed class PendingIAPStateValidation(ShopSettings shopSettings, KestrineTime kestrineTime)
{
    /// <summary>Whether a purchase can't be completed any more, because it began too long ago or in the future.</summary>
    public bool PendingIAPInvalid(DateTime dateCreated)
    {
        if (dateCreated == DateTime.MinValue) return true;
        var keep = shopSettings.TimeToKeepPendingIAPStateInProfile;
        var elapsed = kestrineTime.Timestamp - dateCreated;
        return keep != TimeSpan.Zero && (elapsed <= TimeSpan.Zero || elapsed >= keep);
    }
}
