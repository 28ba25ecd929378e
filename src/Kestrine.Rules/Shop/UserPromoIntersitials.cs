/*
 * Keeps a record for each promotion shown, with a count and the time of the last showing.
 * Cmd_SetPromoInterstitialSeen creates the record at the first showing and updates it at later
 * ones. The getters only read, and the cleanup drops records whose template is null.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Stores how often and when the player has seen each promotion.</summary>
public sealed class UserPromoIntersitials(MyProfileTO profileTO, KestrineTime time) : BaseSubProfile<PlayerPromoIntersitialsTO>(profileTO)
{
    protected override PlayerPromoIntersitialsTO CreateInitialData(TesselRoot root) => new(root);

    public PromoInterstitialStateTO? GetPromoInterstatialState(PromoInterstitialTemplate? template) =>
        template == null ? null : Data.InterstitialStates.Find(state => state.PromoInterstitial_id == template.id);

    /// <summary>
    /// Null if nothing has been shown yet.
    /// </summary>
    public PromoInterstitialStateTO? GetMostRecentlyShowedPromoInterstatialState() =>
        Data.InterstitialStates.MaxBy(state => state.LastSeen);

    public void Cmd_SetPromoInterstitialSeen(PromoInterstitialTemplate? template)
    {
        if (template == null) return;
        // A new record joins the list first, then gets the same update as an old one.
        if (GetPromoInterstatialState(template) is not { } state)
            Data.InterstitialStates.Add(state = new(Data.Root) { PromoInterstitial = template });
        state.ShowCount++;
        state.LastSeen = time.Timestamp;
    }

    public void Cmd_CleanupNullPromoInterstitials() => Data.InterstitialStates.RemoveAll(state => state.PromoInterstitial == null);
}
