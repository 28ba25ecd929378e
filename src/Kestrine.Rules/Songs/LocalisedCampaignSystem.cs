/*
 * Chooses a base location, maps it to an active location, and takes the campaign from that
 * mapping. InitialiseLocalisedCampaign does this on a copy of the stored data, and dispatches and
 * stores the copy only if it differs in the end. If it fails, the stored data stays untouched and
 * campaignChanged is false. The lookup methods read the configuration, except GetCurrentCampaign,
 * which reads the player's stored data.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Determines the player's location and campaign when a session starts.</summary>
public sealed class LocalisedCampaignSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserLocalisedCampaigns userLocalisedCampaigns = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public LocalisedCampaignTemplate? GetCurrentCampaign() => userLocalisedCampaigns.GetCurrentCampaign();
    public LocalisedCampaignMapping? GetDefaultCampaignMapping() => gameConfig.LocalisedCampaignSettings.DefaultCampaignMapping;
    public LocalisedCampaignTemplate? GetDefaultCampaign() => GetDefaultCampaignMapping()?.Campaign;

    public LocalisedCampaignMapping? GetLocalisedCampaignMappingForLocation(string? locationCode, bool fallbackToDefault)
    {
        var mapping = string.IsNullOrEmpty(locationCode) ? null : gameConfig.GetLocalisedCampaignMappingById(locationCode);
        // A mapping without a campaign is treated like a missing one. The default mapping isn't
        // checked this way, so its campaign can still be null.
        if (mapping?.Campaign != null) return mapping;
        return fallbackToDefault ? GetDefaultCampaignMapping() : null;
    }

    public LocalisedCampaignTemplate? GetCampaignForLocation(string? locationCode) =>
        GetLocalisedCampaignMappingForLocation(locationCode, fallbackToDefault: true)?.Campaign;

    /// <param name="countryCode">The country of the player's connection.</param>
    /// <param name="updatedCountryCode">The country that the player has chosen. It takes precedence.</param>
    /// <param name="campaignChanged">Whether the player gets another campaign.</param>
    public MorvicResult InitialiseLocalisedCampaign(string? countryCode, string? updatedCountryCode, out bool campaignChanged)
    {
        campaignChanged = false;
        var current = userLocalisedCampaigns.Data.activeLocalisedCampaignData ?? new(gameConfig.Root);
        // The original must stay unchanged, since it is compared with the copy later and sent in
        // the event.
        var next = Copy(current);
        if (!string.IsNullOrEmpty(updatedCountryCode)) next.baseLocation = updatedCountryCode.ToLowerInvariant();
        // The connection's country only fills a gap. A player stored as "gb" who connects from
        // "US" stays "gb", but choosing "DE" makes it "de".
        if (next.baseLocation == "") next.baseLocation = countryCode?.ToLowerInvariant() ?? "";
        if (next.baseLocation == "") next.baseLocation = GetDefaultCampaignMapping()?.id ?? "";
        if (next.baseLocation == "")
            return MorvicResult.CreateFail(
                ErrorCodes.LocalisedCampaignCouldNotRetrieveBaseLocation, "No countryCode and no default campaign");

        // A location that is no longer configured keeps its previous campaign.
        var mapping = GetLocalisedCampaignMappingForLocation(next.baseLocation, fallbackToDefault: true);
        // With the fallback, the active location can differ from the base: an unmapped "fr" gets
        // the id of the default mapping.
        if (mapping != null) next.activeLocation = mapping.id;
        else mapping = GetLocalisedCampaignMappingForLocation(next.activeLocation, fallbackToDefault: false);
        if (next.activeLocation == "")
            return MorvicResult.CreateFail(ErrorCodes.LocalisedCampaignCouldNotRetrieveActiveLocation,
                $"Could not map baseLocation:{next.baseLocation} to activeLocation");
        if (mapping == null)
            return MorvicResult.CreateFail(ErrorCodes.LocalisedCampaignCouldNotRetrieveActiveLocation,
                $"Could not find campaignMapping for baseLocation:{next.baseLocation} or activelocation:{next.activeLocation}");

        // While the locations stay the same, the player keeps their campaign even if the mapping
        // now names another, unless theirs is archived or listed as deprecated.
        if (!AreLocationsTheSame(current, next) || IsOutdated(next.localisedCampaign, mapping))
        {
            if (GetCampaignForLocation(next.activeLocation) is not { } campaign)
                return MorvicResult.CreateFail(
                    ErrorCodes.LocalisedCampaignActiveLocationCampaignIsNull, $"Campaign for ActiveLocation:{next.activeLocation} is null");
            // This must be compared before the next line replaces the campaign. It stays false if
            // the new location uses the same campaign.
            campaignChanged = campaign.id != next.localisedCampaign?.id;
            next.localisedCampaign = campaign;
        }
        if (AreLocationsTheSame(current, next)) return MorvicResult.SuccessfulResult;
        // The event goes out before the data is stored, so a handler that runs during the dispatch
        // still finds the old data in userLocalisedCampaigns. It gets copies, so it can't alter
        // what is stored next.
        events.Dispatch(new LocalisedCampaignChangeEvent(Copy(current), Copy(next)));
        userLocalisedCampaigns.Cmd_SetActiveLocalisedCampaignData(next);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Two nulls are the same, but null and data are not. The campaign's id counts too, not just
    /// the locations.
    /// </summary>
    public static bool AreLocationsTheSame(LocalisedCampaignDataTO? a, LocalisedCampaignDataTO? b) =>
        a == null || b == null ? a == b
        : a.activeLocation == b.activeLocation && a.baseLocation == b.baseLocation && a.localisedCampaign_id == b.localisedCampaign_id;

    static bool IsOutdated(LocalisedCampaignTemplate? campaign, LocalisedCampaignMapping mapping) =>
        campaign == null || campaign.archived || mapping.DepricatedCampaigns_id.Contains(campaign.id);

    static LocalisedCampaignDataTO Copy(LocalisedCampaignDataTO data) => (LocalisedCampaignDataTO)data.DeepCopy();
}
