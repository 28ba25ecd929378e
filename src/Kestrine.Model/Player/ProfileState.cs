/*
 * Defines the smaller parts of a profile: identity, session, random seeds, switches, frontend
 * state, tutorial progress and location. MyProfileTO holds several of them directly, and others,
 * such as the dated items and counters, are entries in lists of those parts. They hold data and no
 * logic, so the code that fills them has to keep their values in step.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class PlayerBasicInfoTO : TesselItem
{
    [F(3)] public string qlCustomImageKey;
    [F(4)] public string facebookAppScopedId;
}

[Record]
public partial class PlayerSessionTO : TesselItem
{
    [F(1)] public string appVersion;
    [F(2)] public string environment;
    [F(3)] public string country;
}

[Record]
public partial class PlayerRandomsTO : TesselItem
{
    /// <summary>
    /// Separate seeds for separate uses, so that a draw for the shop, for instance, can move its
    /// own sequence on and leave the gacha sequence where it was.
    /// </summary>
    [F(1)] public int currencySeed;
    [F(2)] public int songSelectorSeed;
    [F(3)] public int questScoreSeed;
    [F(5)] public int gachaSeed;
    [F(6)] public int shopSeed;
}

[Record]
public partial class PlayerRoostersTO : TesselItem
{
    [F(1)] public List<string> queryStrings;
    /// <summary>
    /// Dates with an int key and dates with a string key are in two lists, because an item type has
    /// one type of key.
    /// </summary>
    [F(2)] public List<DatedRoosterItem> dates;
    [F(3)] public List<DatedRoosterStringKeyItem> stringdates;
}

[Record]
public partial class DatedRoosterItem : TesselItem
{
    /// <summary>
    /// Always has the key written even when it is 0, which would otherwise look like a value that
    /// was left out.
    /// </summary>
    [F(1, Always)] public int key;
    [F(2)] public partial DateTime date { get; set; }
}

[Record]
public partial class DatedRoosterStringKeyItem : TesselItem
{
    [F(1, Always)] public string key;
    [F(2)] public partial DateTime date { get; set; }
}

[Record]
public partial class SwitchTO : TesselItem
{
    /// <summary>
    /// A switch has no value beside it, so its presence in the array is what carries the
    /// information.
    /// </summary>
    [F(1, Repeated)] public ProfileSwitchType[] switches;
}

[Record]
public partial class FrontendStateTO : TesselItem
{
    [F(4)] public bool showLeaderboard;
    [F(6)] public ShopTO? shop;
    [F(9)] public partial BeatmapTemplate? selectedBeatmap { get; set; }
    [F(10)] public GameResumePoint resumePoint;
    [F(11)] public bool NotUsed1;
    [F(12)] public partial List<SongCollectionFilter> activeSongCollectionSortFilters { get; set; }
    [F(13)] public SongSelectSourceType lastSongSelectionSourceType;
}

[Record]
public partial class ScoreTrackerTO : TesselItem
{
    [F(2)] public int totalMedalScore;
}

[Record]
public partial class DebugDataTO : TesselItem
{
    [F(1)] public partial TimeSpan debug_TimeSpanOffset { get; set; }
    [F(2)] public bool debug_KeepSongsNotInCampaign;
    [F(3)] public List<DifficultyAndFloat> leaderboardSkillRatingCheats;
    [F(4)] public int debug_cardCaseForceAmount;
    [F(5)] public string debug_forceAdProfile;
}

[Record]
public partial class FtueFlagsTO : TesselItem
{
    /// <summary>
    /// Flags are listed by presence, while FtueCountersTO pairs a counter with its value.
    /// </summary>
    [F(1)] public partial List<FtueFlag> Flags { get; set; }
}

[Record]
public partial class FtueCountersTO : TesselItem
{
    [F(1)] public List<FtueCounterTO> Counters;
}

[Record]
public partial class FtueCounterTO : TesselItem
{
    [F(1)] public partial FtueCounter? Counter { get; set; }
    [F(2)] public int Value;
}

[Record]
public partial class ProfileLocationDataTO : TesselItem
{
    /// <summary>
    /// The current campaign is kept apart from the earlier ones, so it can be read without
    /// searching the history.
    /// </summary>
    [F(1)] public LocalisedCampaignDataTO? activeLocalisedCampaignData;
    [F(2)] public List<LocalisedCampaignDataTO> previousLocalisedCampaignData;
}

[Record]
public partial class LocalisedCampaignDataTO : TesselItem
{
    [F(1)] public string baseLocation;
    [F(2)] public string activeLocation;
    [F(3)] public partial LocalisedCampaignTemplate? localisedCampaign { get; set; }
}

[Record]
public partial class AppleMusicTO : TesselItem
{
    [F(1)] public bool syncRewardGiven;
    [F(2)] public string appleMusicPlaylistId;
}

[Record]
public partial class TimeRecordsTO : TesselItem
{
    [F(1)] public List<TimeRecordTO> Records;
}

[Record]
public partial class TimeRecordTO : TesselItem
{
    [F(9)] public int AudioEngineSongTimeMS;
    [F(10)] public int VantorSongTimeMS;
    [F(11)] public int SmoothedTimeMS;
}
