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
    /// <summary>The song that must be selected. Null for any song.</summary>
    [F(1)] public partial BeatmapTemplate? isBeatmap { get; set; }
    [F(2)] public int numPlays;
    /// <summary>With None, <see cref="numPlays"/> is ignored.</summary>
    [F(3)] public ComparisonOperator numPlaysComparer;
    /// <summary>The difficulty that must be selected. Null for any difficulty.</summary>
    [F(4)] public partial SongDifficulty? isDifficulty { get; set; }
    [F(7)] public BeatmapRewardSource rewardSource;
    [F(8)] public YesNoAny isDeluxe;
}

[Kind(13)]
public partial class RequireStarMilestone : RequirementItem
{
    /// <summary>The milestone whose stars are compared with the player's.</summary>
    [F(1)] public partial StarMilestoneTemplate? starMilestone { get; set; }
    [F(2), Unread] public bool requireTransactionSeen;
    /// <summary>With GreaterThanOrEqual, the player must have reached the milestone. With None, any number of stars will do.</summary>
    [F(3)] public ComparisonOperator comparer;
    /// <summary>
    /// Added to the number of stars that the milestone requires. If negative, the condition is already met before the milestone.
    /// </summary>
    [F(4)] public int milestoneStarAdjustment;
    /// <summary>A number of stars that is compared with the player's. Ignored if 0.</summary>
    [F(5)] public int orExactStarCount;
}

[Kind(14)]
public partial class RequireRecordBoxTotalizer : RequirementItem
{
    [F(3)] public int numBoxesOpened;
    /// <summary>With None, <see cref="numBoxesOpened"/> is ignored.</summary>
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
    /// <summary>With None, <see cref="Value"/> is ignored.</summary>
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
    /// <summary>Counts only songs in which the player has reached one of these grades.</summary>
    [F(1)] public partial List<Grade> Grades { get; set; }
    /// <summary>Counts only songs of these difficulties. If empty, counts songs of every difficulty.</summary>
    [F(2)] public partial List<SongDifficulty> RequiredBeatmapDifficulties { get; set; }
    /// <summary>With None, <see cref="Count"/> is ignored.</summary>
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
    /// <summary>The campaign that the player must have. Null for any campaign.</summary>
    [F(1)] public partial LocalisedCampaignTemplate? Campaign { get; set; }
    [F(2)] public string BaseLocation;
    [F(3)] public string ActiveLocation;
}

[Kind(34)]
public partial class RequireOwnedDisabledSongs : RequirementItem
{
    /// <summary>The smallest number of disabled songs that the player must own; 0 means no limit.</summary>
    [F(1)] public int minDisabledSongsOwned;
    /// <summary>The largest number of disabled songs that the player may own; 0 means no limit.</summary>
    [F(2)] public int maxDisabledSongsOwned;
}

[Kind(52)]
public partial class RequireTimeInCurrentVenue : RequirementItem
{
    /// <summary>With GreaterThan, the time at the venue must exceed the duration. With None, any time will do.</summary>
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public partial TimeSpan duration { get; set; }
}

[Kind(59)]
public partial class RequireUserWeightingTags : RequirementItem
{
    [F(1)] public YesNoAny hasAnyTagsStored;
    [F(2)] public YesNoAny onLatestTaggingVersion;
}
