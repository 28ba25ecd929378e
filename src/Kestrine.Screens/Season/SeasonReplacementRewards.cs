using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Screens.Season;

/// <summary>
/// Remembers on this device which rewards the player really got for the season's levels. These may be replacements for rewards that the
/// player already owned, or the contents of random rewards. The profile only stores that a level was claimed.
/// </summary>
public sealed class SeasonReplacementRewards
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly IPrefsStorage prefs = null!;

    /// <summary>
    /// A copy of the season that contains only the rewards that were really given. Its levels have the same ids as in the profile.
    /// </summary>
    LiveOpsSeasonTemplate given = null!;

    // The key contains the player's id, since several players may use the device.
    string Key => $"{basicInfo.Clide}_SeasonReplacementRewards";

    [Inject]
    void Load()
    {
        given = new(gameConfig.Root);
        if (prefs.GetString(Key, "") is not { Length: > 0 } stored) return;
        try { given = ProtoItem.FromBytes<LiveOpsSeasonTemplate>(Convert.FromBase64String(stored), gameConfig.Root); }
        catch (Exception broken) { Logger.Warn("What the season gave in place of its rewards can't be read: " + broken.Message); }
    }

    public BaseRewardTemplate? Find(LevelRewardPointer claimed) => FindLevel(claimed).GetReward(claimed.RewardType);

    public void Add(LevelRewardPointer claimed, BaseRewardTemplate reward)
    {
        if (given.id != claimed.Season!.id) given = new(gameConfig.Root) { id = claimed.Season.id };
        var level = FindLevel(claimed);
        if (level == null)
        {
            level = new(gameConfig.Root) { migratedID = claimed.GetLevelIdForStorage() };
            given.levels = [.. given.levels, level];
        }
        if (claimed.RewardType == RewardType.Premium) level.premiumReward = reward;
        else level.freeReward = reward;
        prefs.SetString(Key, Convert.ToBase64String(given.ToBytes()));
        prefs.Save();
    }

    /// <summary>Deletes the stored rewards when the season is over.</summary>
    public void Clear()
    {
        given = new(gameConfig.Root);
        prefs.DeleteKey(Key);
    }

    LiveOpsSeasonLevel? FindLevel(LevelRewardPointer claimed) => given.id != claimed.Season?.id ? null
        : Array.Find(given.levels, level => level.migratedID == claimed.GetLevelIdForStorage());
}
