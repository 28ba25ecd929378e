namespace Kestrine.Model.Requirements;

public enum LeaderboardEventSongOwnershipStatus { Any, NotOwned, Owned }

public enum AppStartupTypeConfig { Default, Performance, SongList, Beatmapping, MostlyOffline, Marketing, AutomatedTests }

[Kind(5)]
public partial class RequireCurrentTime : RequirementItem
{
    [F(1)] public partial DateTime time { get; set; }
    [F(2)] public ComparisonOperator comparison;
}

[Kind(6)]
public partial class RequireBeatmapsPlayedCount : RequirementItem
{
    /// <summary>Compared with the player's total number of plays, in all songs together.</summary>
    [F(4)] public int numPlays;
    /// <summary>With None, <see cref="numPlays"/> is ignored.</summary>
    [F(5)] public ComparisonOperator numPlaysComparer;
    /// <summary>Whether each song only counts once, however often it was played.</summary>
    [F(6)] public bool countUniquePerSong;
    /// <summary>Whether to count only songs that were played to the end, each of them once.</summary>
    [F(9)] public bool reachedEndOnly;
    /// <summary>Counts only plays of these difficulties. If empty, counts plays of every difficulty.</summary>
    [F(10)] public partial SongDifficulty[] requiredDifficulty { get; set; }
    /// <summary>Whether songs that are only available for the tutorial are ignored.</summary>
    [F(11)] public bool ignoreTutorialSongs;
    [F(12)] public partial SongGenreTemplate? genre { get; set; }
}

[Kind(8)]
public partial class RequireFtueFlag : RequirementItem
{
    [F(1)] public partial FtueFlag? Flag { get; set; }
    /// <summary>The value that the flag must have.</summary>
    [F(2)] public bool Value;
}

[Kind(9)]
public partial class RequireBeatmapHasInteractionType : RequirementItem
{
    [F(1)] public GameInteractionType InteractionType;
    [F(2)] public bool requiresDualTap;
    [F(3)] public bool requiresDiagonalFlick;
}

[Kind(17)]
public partial class RequireFtueCounter : RequirementItem
{
    [F(1)] public partial FtueCounter? Counter { get; set; }
    [F(2)] public int Value;
    /// <summary>With None, <see cref="Value"/> is ignored.</summary>
    [F(3)] public ComparisonOperator ValueComparer;
}

[Kind(18)]
public partial class RequireFriends : RequirementItem
{
    [F(1)] public int FriendCount;
    /// <summary>With None, <see cref="FriendCount"/> is ignored.</summary>
    [F(2)] public ComparisonOperator CountComparer;
}

[Kind(21)]
public partial class RequireAudioOutputType : RequirementItem
{
    [F(1)] public AudioOutputType OutputType;
}

[Kind(24)]
public partial class RequireBeatmapsOwnedCount : RequirementItem
{
    /// <summary>With None, <see cref="count"/> is ignored.</summary>
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public int count;
    /// <summary>Counts only songs in which the player has reached at least this grade.</summary>
    [F(4)] public partial Grade? minGrade { get; set; }
    /// <summary>Counts only songs in which the player hasn't reached this grade yet.</summary>
    [F(5)] public partial Grade? belowGrade { get; set; }
    /// <summary>Counts only songs of these difficulties. If empty, counts songs of every difficulty.</summary>
    [F(6)] public partial SongDifficulty[] difficulties { get; set; }
    [F(7)] public BeatmapRewardSource rewardSource;
    [F(8)] public YesNoAny isDeluxe;
}

[Kind(25)]
public partial class RequireCampaignBoxProgress : RequirementItem
{
    /// <summary>The slot to check. Null for any slot.</summary>
    [F(1)] public partial CampaignGachaBoxSlotTemplate? specificSlot { get; set; }
    /// <summary>Whether the condition accepts a box whose countdown can begin.</summary>
    [F(2)] public bool readyToOpen;
    /// <summary>Whether the condition accepts a box that is counting down.</summary>
    [F(3)] public bool isOpening;
    /// <summary>Whether the condition accepts a box that can be claimed.</summary>
    [F(4)] public bool readyToClaim;
    /// <summary>With None, <see cref="numBoxesOpened"/> is ignored.</summary>
    [F(5)] public ComparisonOperator numBoxesOpenedComparer;
    [F(6)] public int numBoxesOpened;
    /// <summary>Whether the condition accepts a box whose countdown can't begin yet.</summary>
    [F(7)] public bool notReadyToOpen;
    /// <summary>With None, <see cref="numBoxesAllocated"/> is ignored.</summary>
    [F(8)] public ComparisonOperator numBoxesAllocatedComparer;
    [F(9)] public int numBoxesAllocated;
    [F(10)] public partial GachaBoxTemplate? specificBox { get; set; }
    [F(11)] public bool allocatedBoxesMustBeWishlist;
}

[Kind(28)]
public partial class RequireFeatureFlag : RequirementItem
{
    [F(1)] public RequireFeatureFlagType FeatureFlagType;
    [F(2)] public bool RequireEnabled;
}

[Kind(33)]
public partial class RequireCardsInGachaBox : RequirementItem
{
    [F(1)] public partial CardTemplate[] cards { get; set; }
    [F(2)] public YesNoAny hasOption;
}

[Kind(43)]
public partial class RequireActiveLanguage : RequirementItem
{
    [F(1)] public partial LanguageConfig[] ActiveLanguages { get; set; }
    [F(2)] public partial LanguageConfig[] ExcludedLanguages { get; set; }
}

[Kind(44)]
public partial class RequireFeatureFlagGroup : RequirementItem
{
    [F(1)] public partial FeatureFlagGroup? featureFlagGroup { get; set; }
}

[Kind(49)]
public partial class RequireEvent_SongShuffle : RequirementItem
{
    [F(1)] public YesNoAny requiresActive;
    [F(2)] public int numAttempts;
    /// <summary>With None, <see cref="numAttempts"/> is ignored.</summary>
    [F(3)] public ComparisonOperator numAttemptsComparison;
}

[Kind(51)]
public partial class RequireAppStartupType : RequirementItem
{
    [F(1, Always)] public uint id;
    [F(2)] public AppStartupTypeConfig AppStartUpType;
    [F(3)] public bool MustBeThisType;
    [F(4)] public bool MustNotBeThisType;
}

[Kind(55)]
public partial class RequireCountryTier : RequirementItem
{
    /// <summary>The player's country has to be in one of these tiers. With none, every country will do.</summary>
    [F(1)] public partial CountryTierTemplate[] tiers { get; set; }
}

[Kind(56)]
public partial class RequireAttribution : RequirementItem
{
    /// <summary>A text that the name of the player's advertising campaign must contain. If empty, any name will do.</summary>
    [F(1)] public string campaignContainsString;
    [F(2)] public string creativeContainsString;
    [F(3)] public string adSetContainsString;
}

[Kind(57)]
public partial class RequireEvent_SongLeaderboard : RequirementItem
{
    [F(1)] public YesNoAny requiresActive;
    [F(2)] public YesNoAny hasClaimableSpins;
    [F(3)] public YesNoAny inActiveLeaderboard;
    [F(4)] public YesNoAny waitingForNextSegement;
    [F(5)] public int numSongsInSegment;
    [F(6)] public ComparisonOperator numSongsComparison;
    [F(7)] public LeaderboardEventSongOwnershipStatus songOneOwnershipStatus;
    [F(8)] public LeaderboardEventSongOwnershipStatus songTwoOwnershipStatus;
    [F(9)] public bool requireBundleBoxAvailable;
}

[Kind(60)]
public partial class RequireCurrency : RequirementItem
{
    [F(1)] public partial CurrencyDefinition? currency { get; set; }
    /// <summary>With None, <see cref="value"/> is ignored.</summary>
    [F(2)] public ComparisonOperator comparer;
    [F(3)] public int value;
}

[Kind(64)]
public partial class RequireDeluxeAvailability : RequirementItem
{
    /// <summary>Compared with the number of deluxe songs that the player can currently win.</summary>
    [F(1)] public int unlockableCount;
    /// <summary>With None, <see cref="unlockableCount"/> is ignored.</summary>
    [F(2)] public ComparisonOperator unlockableCountComparer;
}

[Kind(66)]
public partial class RequireEvent_Totaliser : RequirementItem
{
    [F(1)] public YesNoAny requiresActive;
    [F(2)] public YesNoAny requiresSongsToPlay;
}

[Kind(67)]
public partial class RequireEventTotaliserVideoAds : RequirementItem
{
    [F(1)] public YesNoAny boosterAdOffered;
}
