namespace Kestrine.Rules.Songs;

/// <summary>Where the player is, and the campaign that they play there.</summary>
public sealed class UserLocalisedCampaigns(MyProfileTO profileTO)
{
    const int MAX_HISTORY_LENGTH = 10;

    public ProfileLocationDataTO Data { get; } = profileTO.location ??= new(profileTO.Root);

    public string GetBaseLocation() => Data.activeLocalisedCampaignData?.baseLocation ?? "";
    public string GetActiveLocation() => Data.activeLocalisedCampaignData?.activeLocation ?? "";
    public bool HasCurrentCampaign() => Data.activeLocalisedCampaignData?.localisedCampaign != null;

    public LocalisedCampaignTemplate? GetCurrentCampaign()
    {
        // Only a warning, since an error would restart the game. Songs can be ordered without a campaign.
        if (!HasCurrentCampaign())
            Logger.WarnWithCode("LocalisedCampaign", ErrorCodes.LocalisedCampaignNoCampaignSet,
                "No localised campaign set. Should have happened already.");
        return Data.activeLocalisedCampaignData?.localisedCampaign;
    }

    public void Cmd_SetActiveLocalisedCampaignData(LocalisedCampaignDataTO data)
    {
        var history = Data.previousLocalisedCampaignData;
        if (Data.activeLocalisedCampaignData is { } previous) history.Add(previous);
        history.RemoveRange(0, Math.Max(0, history.Count - MAX_HISTORY_LENGTH));
        Data.activeLocalisedCampaignData = data;
    }
}
