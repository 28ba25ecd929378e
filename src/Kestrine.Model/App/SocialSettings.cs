/*
 * Holds the settings for social features: results sent to friends, leaderboards, gifts, and player
 * names. The records are independent of each other, except that LeaderboardsConfig keeps its
 * regular and deluxe percentiles in two separate lists of LeaderboardPercentile. Durations are
 * partly TimeSpan and partly plain numbers, so check the type before entering a value.
 */
namespace Kestrine.Model.App;

[Record]
public partial class FriendBragSettings : TesselItem
{
    [F(2), Unread] public partial PlatformNotificationTemplate? BragNotification { get; set; }
    /// <summary>How long after a play the player can send its result to friends.</summary>
    [F(3)] public partial TimeSpan BragDuration { get; set; }
    /// <summary>
    /// Brags are results that friends have sent. If the player has more of them than this at the start of a session, those older than
    /// ExpireBragsAfterDays are removed.
    /// </summary>
    [F(4)] public int TriggerRemovalAfterBrags;
    /// <summary>
    /// Counts whole days and matters only once TriggerRemovalAfterBrags is exceeded. With a trigger
    /// of 50 and 7 days here, a player with 50 brags keeps them all, while one with 51 loses those
    /// older than 7 days. If all 51 are newer, more than 50 remain.
    /// </summary>
    [F(5)] public int ExpireBragsAfterDays;
    [F(7)] public int[] NoFriendsSongPlayTriggersInts;
}

[Record]
public partial class GameHubGiftableTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public BaseRewardCollectionTemplate? rewards;
}

[Record]
public partial class LeaderboardsConfig : TesselItem
{
    [F(1)] public int countPerFetch;
    [F(2)] public int numLoadingRows;
    [F(3)] public int maxGlobalLeaderboardRows;
    [F(4)] public partial TimeSpan clearCacheDuration { get; set; }
    [F(5)] public float delayBetweenLoadingSocialPlayerRequests;
    [F(6, Repeated), Unread] public LeaderboardPercentile[] RegularPercentiles;
    /// <summary>
    /// A device group kept outside FeatureFlagsConfig, with the same matching rules and the same
    /// need for a null check.
    /// </summary>
    [F(7)] public partial FeatureFlagGroup? showCountryCodeAsFallbackTabName { get; set; }
    [F(8)] public int startSongLeaderboardAmount;
    [F(9)] public RequirementTemplate? leaderboardOnRhythmGameStartRequirement;
    [F(10, Repeated), Unread] public LeaderboardPercentile[] DeluxePercentiles;
}

[Record]
public partial class LeaderboardPercentile : TesselItem
{
    [F(1), Unread] public int MinimumScore;
    [F(2)] public int Percentile;
}

[Record]
public partial class SkillRatingSettings : TesselItem
{
    [F(2), Unread] public int HistorySize;
    [F(3), Unread] public float ScoreFractionToIgnore;
}

[Record]
public partial class PlayerNameChangeSettings : TesselItem
{
    [F(1)] public RequirementTemplate? showRequirement;
    [F(2)] public partial ShopCategoryTemplate? category { get; set; }
    [F(3)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(4)] public partial BaseSkuMapping? pricePoint { get; set; }
    /// <summary>
    /// Has a meaning only together with currency, which can be null.
    /// </summary>
    [F(5)] public int amount;
    [F(6)] public partial CurrencyDefinition? currency { get; set; }
    [F(7)] public int categoryOrdering;
    [F(8)] public partial VantorAsset? shopItemDetailsPrefab { get; set; }
    [F(9)] public partial TimeSpan cooldown { get; set; }
}

[Record]
public partial class PlayerNamingTemplate : TesselItem
{
    /// <summary>
    /// Must not exceed MaxLength, or no name could satisfy both limits.
    /// </summary>
    [F(1)] public int MinLength;
    [F(2)] public int MaxLength;
    [F(3), Unread] public string NameRemoveRegExp;
}

[Record]
public partial class SocialConfigTemplate : TesselItem
{
    [F(1)] public float PlayerSearchTimeout;
}
