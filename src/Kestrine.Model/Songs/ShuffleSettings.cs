namespace Kestrine.Model.Songs;

[Record]
public partial class ShufflePlaySettings : TesselItem
{
    [F(1)] public int NumCalculatedFutureBeatmaps;
    [F(2)] public int MaxNumRecentlySeenBeatmaps;
    [F(3)] public int NumPreviousBeatmapsDisplayed;
    [F(5)] public partial List<ShufflePlayBeatmapPickerDefinition> BeatmapPickers { get; set; }
    [F(6)] public float MaxPercentageOfRecentlySeenBeatmaps;
    [F(7)] public RequirementTemplate? CanAutoShuffleFlagRequirement;
    [F(8)] public RequirementTemplate? AutoShuffleOnSessionStartRequirement;
    [F(9)] public float DelayBeforeShowingSongRankElement;
}

[Record]
public partial class ShufflePlayBeatmapPickerDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public RequirementTemplate? Requirement;
    [F(4)] public int Weight;
    [F(5, Never)] public int StarRequirementValue;
    [F(6, Never)] public ComparisonOperator StarRequirementComparer;
    [F(7)] public float AverageScoreRequirementPercentage;
    [F(8)] public ComparisonOperator AverageScoreRequirementComparer;
    [F(9)] public bool MustBeLiked;
    [F(10)] public bool MustHaveUnbeatenBrag;
    [F(11)] public bool PickDeluxeIfAvailable;
    [F(12)] public ComparisonOperator GradeRankRequirementComparer;
    [F(13)] public partial Grade? GradeRankRequirementValue { get; set; }
}

[Record]
public partial class ShowdownBot : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public float scoreCurveStartPercent;
    [F(4)] public float scoreCurveEndPercent;
    [F(7)] public float scoreCurveStartLerpToPercent;
    [F(15)] public int activitySpeedMulti3dp;
    [F(16)] public int seasonEmoteChance3dp;
    [F(17)] public int emoteChance3dp;
    [F(18)] public int extraAttemptChance3dp;
    [F(19)] public int skillSearchStart3dp;
    [F(20)] public int skillSearchEnd3dp;
    [F(21)] public int minStars;
    [F(22)] public int maxStars;
    [F(23)] public int seasonCallingCardChance3dp;
}
