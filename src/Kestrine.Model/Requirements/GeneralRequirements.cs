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
    [F(4)] public int numPlays;
    [F(5)] public ComparisonOperator numPlaysComparer;
    [F(6)] public bool countUniquePerSong;
    [F(9)] public bool reachedEndOnly;
    [F(10)] public partial SongDifficulty[] requiredDifficulty { get; set; }
    [F(11)] public bool ignoreTutorialSongs;
    [F(12)] public partial SongGenreTemplate? genre { get; set; }
}

[Kind(8)]
public partial class RequireFtueFlag : RequirementItem
{
    [F(1)] public partial FtueFlag? Flag { get; set; }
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
    [F(3)] public ComparisonOperator ValueComparer;
}

[Kind(18)]
public partial class RequireFriends : RequirementItem
{
    [F(1)] public int FriendCount;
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
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public int count;
    [F(4)] public partial Grade? minGrade { get; set; }
    [F(5)] public partial Grade? belowGrade { get; set; }
    [F(6)] public partial SongDifficulty[] difficulties { get; set; }
    [F(7)] public BeatmapRewardSource rewardSource;
    [F(8)] public YesNoAny isDeluxe;
}

[Kind(25)]
public partial class RequireCampaignBoxProgress : RequirementItem
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? specificSlot { get; set; }
    [F(2)] public bool readyToOpen;
    [F(3)] public bool isOpening;
    [F(4)] public bool readyToClaim;
    [F(5)] public ComparisonOperator numBoxesOpenedComparer;
    [F(6)] public int numBoxesOpened;
    [F(7)] public bool notReadyToOpen;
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
    [F(1)] public partial CountryTierTemplate[] tiers { get; set; }
}

[Kind(56)]
public partial class RequireAttribution : RequirementItem
{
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
    [F(2)] public ComparisonOperator comparer;
    [F(3)] public int value;
}

[Kind(64)]
public partial class RequireDeluxeAvailability : RequirementItem
{
    [F(1)] public int unlockableCount;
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
