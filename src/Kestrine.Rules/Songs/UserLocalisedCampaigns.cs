/*
 * Keeps the localised campaign data in the profile's location record, which is created and stored
 * in the profile if absent; the getters read the active entry, and setting a new one moves the old
 * one into a bounded history.
 */
namespace Kestrine.Rules.Songs;

/// <summary>The player's location and campaign.</summary>
public sealed class UserLocalisedCampaigns(MyProfileTO profileTO)
{
    const int MAX_HISTORY_LENGTH = 10;

    public ProfileLocationDataTO Data { get; } = profileTO.location ??= new(profileTO.Root);

    public string GetBaseLocation() => Data.activeLocalisedCampaignData?.baseLocation ?? "";
    public string GetActiveLocation() => Data.activeLocalisedCampaignData?.activeLocation ?? "";
    public bool HasCurrentCampaign() => Data.activeLocalisedCampaignData?.localisedCampaign != null;

    public LocalisedCampaignTemplate? GetCurrentCampaign()
    {
        // This is only a warning, since an error would restart the game. Without a campaign, songs can still be sorted.
        if (!HasCurrentCampaign())
            Logger.WarnWithCode("LocalisedCampaign", ErrorCodes.LocalisedCampaignNoCampaignSet,
                "No localised campaign set. Should have happened already.");
        return Data.activeLocalisedCampaignData?.localisedCampaign;
    }

    public void Cmd_SetActiveLocalisedCampaignData(LocalisedCampaignDataTO data)
    {
        var history = Data.previousLocalisedCampaignData;
        if (Data.activeLocalisedCampaignData is { } previous) history.Add(previous);
        // Entries are appended, so the oldest are at the front. With 10 stored, the append makes
        // 11 and the first is dropped; below the limit, Math.Max keeps the number to remove at 0.
        history.RemoveRange(0, Math.Max(0, history.Count - MAX_HISTORY_LENGTH));
        Data.activeLocalisedCampaignData = data;
    }
}
