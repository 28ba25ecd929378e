namespace Kestrine.Model.Requirements;

[Kind(7)]
public partial class RequireInteractionTypeNotSeen : RequirementItem
{
    [F(1)] public InteractionType InteractionType;
}

[Kind(10)]
public partial class RequireTotalMedalScoreMilestone : RequirementItem
{
    [F(1)] public partial PlayerTotalMedalScoreMilestone? milestone { get; set; }
    [F(2), Unread] public bool requireTransactionSeen;
    [F(3)] public ComparisonOperator comparer;
    [F(4), Unread] public int milestoneMedalAdjustment;
    [F(5)] public int orExactMedalCount;
}

[Kind(12)]
public partial class RequireSelectedBeatmap : RequirementItem
{
    /// <summary>Null for any song.</summary>
    [F(1)] public partial BeatmapTemplate? isBeatmap { get; set; }
    [F(2)] public int numPlays;
    /// <summary>With None, any value will do.</summary>
    [F(3)] public ComparisonOperator numPlaysComparer;
    /// <summary>Null for any difficulty.</summary>
    [F(4)] public partial SongDifficulty? isDifficulty { get; set; }
    [F(7)] public BeatmapRewardSource rewardSource;
    [F(8)] public YesNoAny isDeluxe;
}

[Kind(13)]
public partial class RequireStarMilestone : RequirementItem
{
    /// <summary>Compared with the milestone that the player has reached.</summary>
    [F(1)] public partial StarMilestoneTemplate? starMilestone { get; set; }
    [F(2), Unread] public bool requireTransactionSeen;
    /// <summary>GreaterThanOrEqual means that the milestone is reached. None is always met.</summary>
    [F(3)] public ComparisonOperator comparer;
    /// <summary>Added to the stars that the milestone takes; below 0, it is met before the milestone.</summary>
    [F(4)] public int milestoneStarAdjustment;
    /// <summary>Compared with the player's stars, unless it is 0.</summary>
    [F(5)] public int orExactStarCount;
}

[Kind(14)]
public partial class RequireRecordBoxTotalizer : RequirementItem
{
    [F(3)] public int numBoxesOpened;
    /// <summary>With None, any value will do.</summary>
    [F(4)] public ComparisonOperator numBoxesOpenedComparer;
}

[Kind(15)]
public partial class RequireNextCampaignGachaBox : RequirementItem
{
    [F(1)] public partial List<GachaBoxTemplate> RequiredGachaBoxes { get; set; }
}

[Kind(22)]
public partial class RequireVenueGachaBoxesSinceNewVenue : RequirementItem
{
    [F(1)] public int Value;
    /// <summary>With None, any value will do.</summary>
    [F(2)] public ComparisonOperator ValueComparer;
}

[Kind(23)]
public partial class RequireSelectedFtueSongIs : RequirementItem
{
    [F(1)] public partial BeatmapTemplate? Beatmap { get; set; }
}

[Kind(26)]
public partial class RequireGradesCount : RequirementItem
{
    /// <summary>Songs count that have one of these grades.</summary>
    [F(1)] public partial List<Grade> Grades { get; set; }
    /// <summary>Empty for every difficulty.</summary>
    [F(2)] public partial List<SongDifficulty> RequiredBeatmapDifficulties { get; set; }
    /// <summary>With None, any value will do.</summary>
    [F(3)] public ComparisonOperator ComparisonOperator;
    [F(4)] public int Count;
}

[Kind(27)]
public partial class RequireWishlistCount : RequirementItem
{
    /// <summary>Whether the player has liked enough songs to open a wishlist box.</summary>
    [F(1)] public YesNoAny selectedEnough;
}

[Kind(29)]
public partial class RequireSongsLeftToUnlock : RequirementItem
{
    /// <summary>Compared with the number of songs that the player can still win. With 0, at least one must be left.</summary>
    [F(1)] public int numSongsLeft;
    [F(2)] public ComparisonOperator numSongsLeftComparer;
}

[Kind(32)]
public partial class RequireLocalisedCampaign : RequirementItem
{
    /// <summary>Null for any campaign.</summary>
    [F(1)] public partial LocalisedCampaignTemplate? Campaign { get; set; }
    [F(2)] public string BaseLocation;
    [F(3)] public string ActiveLocation;
}

[Kind(34)]
public partial class RequireOwnedDisabledSongs : RequirementItem
{
    /// <summary>The fewest disabled songs that the player has to own; 0 has no limit.</summary>
    [F(1)] public int minDisabledSongsOwned;
    /// <summary>The most disabled songs that the player may own; 0 has no limit.</summary>
    [F(2)] public int maxDisabledSongsOwned;
}

[Kind(52)]
public partial class RequireTimeInCurrentVenue : RequirementItem
{
    /// <summary>Greater requires that the player has been at the venue for longer than that. With None, any time will do.</summary>
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public partial TimeSpan duration { get; set; }
}

[Kind(59)]
public partial class RequireUserWeightingTags : RequirementItem
{
    [F(1)] public YesNoAny hasAnyTagsStored;
    [F(2)] public YesNoAny onLatestTaggingVersion;
}
