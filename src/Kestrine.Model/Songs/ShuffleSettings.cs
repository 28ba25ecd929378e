namespace Kestrine.Model.Songs;

[Record]
public partial class ShufflePlaySettings : TesselItem
{
    /// <summary>The number of songs that are chosen in advance.</summary>
    [F(1)] public int NumCalculatedFutureBeatmaps;
    /// <summary>The number of recent songs that aren't chosen again.</summary>
    [F(2)] public int MaxNumRecentlySeenBeatmaps;
    /// <summary>The number of previous songs that the player can go back to.</summary>
    [F(3)] public int NumPreviousBeatmapsDisplayed;
    [F(5)] public partial List<ShufflePlayBeatmapPickerDefinition> BeatmapPickers { get; set; }
    /// <summary>The largest share of the player's songs that can count as recent, from 0 to 1. Recent songs aren't chosen again.</summary>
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
    /// <summary>How often this picker is chosen, relative to the weights of the other pickers.</summary>
    [F(4)] public int Weight;
    [F(5, Never)] public int StarRequirementValue;
    /// <summary>How the player's stars in the song are compared with StarRequirementValue.</summary>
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
    /// <summary>The lower end of the bot's skill range, as a position from 0 to 1 on the difficulty's botScoreCurve.</summary>
    [F(3)] public float scoreCurveStartPercent;
    /// <summary>The upper end of the bot's skill range, as a position from 0 to 1 on the difficulty's botScoreCurve.</summary>
    [F(4)] public float scoreCurveEndPercent;
    [F(7)] public float scoreCurveStartLerpToPercent;
    /// <summary>How active the bot is, in thousandths: with 2000, it waits half as long between its plays.</summary>
    [F(15)] public int activitySpeedMulti3dp;
    [F(16)] public int seasonEmoteChance3dp;
    /// <summary>How often the bot shows an emote when it is idle, in thousandths.</summary>
    [F(17)] public int emoteChance3dp;
    /// <summary>How often the bot plays another song after its last regular attempt, in thousandths.</summary>
    [F(18)] public int extraAttemptChance3dp;
    /// <summary>The lowest skill of players who meet the bot, in thousandths.</summary>
    [F(19)] public int skillSearchStart3dp;
    /// <summary>The highest skill of players who meet the bot, in thousandths.</summary>
    [F(20)] public int skillSearchEnd3dp;
    /// <summary>The smallest number of stars in the bot's profile.</summary>
    [F(21)] public int minStars;
    /// <summary>The largest number of stars in the bot's profile.</summary>
    [F(22)] public int maxStars;
    [F(23)] public int seasonCallingCardChance3dp;
}
