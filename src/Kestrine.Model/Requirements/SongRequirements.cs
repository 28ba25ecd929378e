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
    [F(2)] public bool requireTransactionSeen;
    [F(3)] public ComparisonOperator comparer;
    [F(4)] public int milestoneMedalAdjustment;
    [F(5)] public int orExactMedalCount;
}

[Kind(12)]
public partial class RequireSelectedBeatmap : RequirementItem
{
    [F(1)] public partial BeatmapTemplate? isBeatmap { get; set; }
    [F(2)] public int numPlays;
    [F(3)] public ComparisonOperator numPlaysComparer;
    [F(4)] public partial SongDifficulty? isDifficulty { get; set; }
    [F(7)] public BeatmapRewardSource rewardSource;
    [F(8)] public YesNoAny isDeluxe;
}

[Kind(13)]
public partial class RequireStarMilestone : RequirementItem
{
    [F(1)] public partial StarMilestoneTemplate? starMilestone { get; set; }
    [F(2)] public bool requireTransactionSeen;
    [F(3)] public ComparisonOperator comparer;
    [F(4)] public int milestoneStarAdjustment;
    [F(5)] public int orExactStarCount;
}

[Kind(14)]
public partial class RequireRecordBoxTotalizer : RequirementItem
{
    [F(3)] public int numBoxesOpened;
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
    [F(1)] public partial List<Grade> Grades { get; set; }
    [F(2)] public partial List<SongDifficulty> RequiredBeatmapDifficulties { get; set; }
    [F(3)] public ComparisonOperator ComparisonOperator;
    [F(4)] public int Count;
}

[Kind(27)]
public partial class RequireWishlistCount : RequirementItem
{
    [F(1)] public YesNoAny selectedEnough;
}

[Kind(29)]
public partial class RequireSongsLeftToUnlock : RequirementItem
{
    [F(1)] public int numSongsLeft;
    [F(2)] public ComparisonOperator numSongsLeftComparer;
}

[Kind(32)]
public partial class RequireLocalisedCampaign : RequirementItem
{
    [F(1)] public partial LocalisedCampaignTemplate? Campaign { get; set; }
    [F(2)] public string BaseLocation;
    [F(3)] public string ActiveLocation;
}

[Kind(34)]
public partial class RequireOwnedDisabledSongs : RequirementItem
{
    [F(1)] public int minDisabledSongsOwned;
    [F(2)] public int maxDisabledSongsOwned;
}

[Kind(52)]
public partial class RequireTimeInCurrentVenue : RequirementItem
{
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public partial TimeSpan duration { get; set; }
}

[Kind(59)]
public partial class RequireUserWeightingTags : RequirementItem
{
    [F(1)] public YesNoAny hasAnyTagsStored;
    [F(2)] public YesNoAny onLatestTaggingVersion;
}
