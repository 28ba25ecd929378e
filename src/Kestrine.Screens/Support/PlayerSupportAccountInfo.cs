using System.Globalization;
using Kestrine.Game.Social;

namespace Kestrine.Screens.Support;

/// <summary>Collects facts about the player that customer support would otherwise have to ask for.</summary>
public sealed class PlayerSupportAccountInfo(
    GameConfig gameConfig, MyProfileTO profileTo, IMorvicPlayerData playerData, UserBeatmaps beatmaps, UserBasicInfo userBasicInfo,
    SocialPlayers socialPlayers, LocalisedCampaignSystem localisedCampaignSystem, UserStarMilestones userStarMilestones)
{
    string? model;

    public string? Clide => userBasicInfo.Clide;
    public string? UserName => socialPlayers.User?.UniqueName;
    public string DeviceOS => Engine.Platform.Facts.OperatingSystem;
    public string AppVersion => AppConfig.AppVersion;
    public string TotalSongsUnlocked => beatmaps.NumUnlockedSongsWithoutFtueSongs.ToString(CultureInfo.InvariantCulture);
    public string JourneyMilestone => Lang.Tran(userStarMilestones.GetHighestUnlockedVenueTemplate()?.nameLoc) ?? "";
    public string? LocalisedCampaign => localisedCampaignSystem.GetCurrentCampaign()?.id.ToString(CultureInfo.InvariantCulture);
    /// <summary>The day when the profile was created. Null if the profile doesn't contain it.</summary>
    public string? CreationDate => playerData.ProfileCreationTime is var created && created > DateTime.UnixEpoch
        ? created.ToString("dd MM yyyy", CultureInfo.InvariantCulture) : null;
    public string Locale => Lang.Language;
    public bool RecentSpend() => profileTo.recentIAPs.Count > 0;

    public string GetDeviceModel()
    {
        if (model is not null) return model;
        try { model = DeviceProfile.Model; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { model = "unknown"; }
        return model;
    }

    /// <summary>Returns the facts about the player. The keys are the ids of the fields in the help desk.</summary>
    public Dictionary<long, string?> GetPlayerInfo()
    {
        var ids = gameConfig.ZendeskPlayerInfo;
        Dictionary<long, string?> info = [];
        // Fields that aren't configured have the id 0, and are skipped.
        foreach (var (id, value) in (ReadOnlySpan<(long, string?)>)
        [
            (ids.Clide, Clide), (ids.Username, UserName), (ids.Device, GetDeviceModel()), (ids.DeviceOS, DeviceOS),
            (ids.AppVersion, AppVersion), (ids.TotalSpend, ""), (ids.TotalSongsUnlocked, TotalSongsUnlocked),
            (ids.JourneyMilestone, JourneyMilestone), (ids.CampaignVersion, LocalisedCampaign), (ids.AccountCreationDate, CreationDate),
            (ids.Locale, Locale), (ids.RecentIAPs, RecentSpend() ? "true" : "false"),
        ]) if (id != 0) info[id] = value;
        return info;
    }
}
