namespace Kestrine.Model.Songs;

[Record]
public partial class ShufflePlaySettings : TesselItem
{
    /// <summary>How many songs are chosen in advance.</summary>
    [F(1)] public int NumCalculatedFutureBeatmaps;
    /// <summary>How many of the last songs aren't drawn again.</summary>
    [F(2)] public int MaxNumRecentlySeenBeatmaps;
    /// <summary>How many songs the player can go back to.</summary>
    [F(3)] public int NumPreviousBeatmapsDisplayed;
    [F(5)] public partial List<ShufflePlayBeatmapPickerDefinition> BeatmapPickers { get; set; }
    /// <summary>
    /// The same limit as MaxNumRecentlySeenBeatmaps, as a part of the player's songs, from 0 to 1. The smaller one counts.
    /// </summary>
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
    /// <summary>How often this picker is drawn, against the weights of the others.</summary>
    [F(4)] public int Weight;
    [F(5, Never)] public int StarRequirementValue;
    /// <summary>How the song's stars have to compare with StarRequirementValue.</summary>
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
    /// <summary>The lower end of how well it plays, from 0 to 1 within the difficulty's botScoreCurve.</summary>
    [F(3)] public float scoreCurveStartPercent;
    /// <summary>The upper end of how well it plays.</summary>
    [F(4)] public float scoreCurveEndPercent;
    [F(7)] public float scoreCurveStartLerpToPercent;
    /// <summary>How active the bot is, in thousandths: with 2000, it waits half as long between its plays.</summary>
    [F(15)] public int activitySpeedMulti3dp;
    [F(16)] public int seasonEmoteChance3dp;
    /// <summary>How often it shows an emote when it has nothing to do, in thousandths.</summary>
    [F(17)] public int emoteChance3dp;
    /// <summary>How often it plays on after its last attempt, in thousandths.</summary>
    [F(18)] public int extraAttemptChance3dp;
    /// <summary>The lowest skill of players who meet the bot, in thousandths.</summary>
    [F(19)] public int skillSearchStart3dp;
    /// <summary>The highest skill of players who meet the bot, in thousandths.</summary>
    [F(20)] public int skillSearchEnd3dp;
    /// <summary>The fewest stars that its profile shows.</summary>
    [F(21)] public int minStars;
    /// <summary>The most stars that its profile shows.</summary>
    [F(22)] public int maxStars;
    [F(23)] public int seasonCallingCardChance3dp;
}
