/*
 * Links the beatmap that a player owns to the chart that is played. The path to the notes runs
 * from BeatmapTemplate through BeatmapVariantReference and InteractionsReference to the chart's
 * InteractionData, and each reference on it can be null. Scores, ratings and replacements are
 * separate small records.
 */
namespace Kestrine.Model.Songs;

public enum BeatmapVariantType : byte { Regular, Promode }

/// <summary>
/// NotAvailable is 0, so a new BeatmapTemplate counts as not available until this is set.
/// </summary>
public enum BeatmapAvailability : byte { NotAvailable, InCampaign, OutsideCampaign, Tutorial, Calibration, ComingSoon }

/// <summary>A song in one difficulty, as players own and play it. Its chart can be replaced by a newer variant.</summary>
[Record]
public partial class BeatmapTemplate : TesselItem
{
    /// <summary>
    /// BeatmapUsageData compares beatmaps by this id, so two objects with the same id count as one
    /// beatmap there.
    /// </summary>
    [F(1, Always)] public uint id;
    [F(5)] public BeatmapAvailability availability;
    [F(21)] public partial SongTemplate? Song { get; set; }
    [F(37, Always)] public string idLabel;
    [F(46)] public partial BeatmapVariant? BeatmapVariantReference { get; set; }
}

/// <summary>One version of a beatmap's chart, with the data for playing and scoring it.</summary>
[Record]
public partial class BeatmapVariant : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial SongTemplate? Song { get; set; }
    [F(4)] public int MaxNumLanes = 1;
    [F(5)] public int MaxScore;
    /// <summary>
    /// BeatmapTemplate has no difficulty field of its own, so its difficulty is found through its
    /// variant.
    /// </summary>
    [F(6)] public partial SongDifficulty? Difficulty { get; set; }
    [F(8)] public int Version = 1;
    [F(9)] public bool IsComplete;
    [F(10)] public partial BeatmapInteractionsTemplate? InteractionsReference { get; set; }
    [F(12)] public int NumStars;
    [F(13)] public partial VantorAsset? InteractionsAsset { get; set; }
    [F(14)] public AnimationCurveTO? botScoreCurve;
    [F(15)] public string Description;
    [F(16)] public BeatmapVariantType BeatmapType;
}

[Record]
public partial class GameSKU : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class BeatmapScore : TesselItem
{
    [F(1)] public double normalizedScore;
    [F(2)] public int absoluteScore;
}

[Record]
public partial class BeatmapRating : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
}

[Record]
public partial class BeatmapReplacementTemplate : TesselItem
{
    /// <summary>
    /// Both sides refer to beatmaps, not to variants. A newer chart for the same beatmap is instead
    /// set through BeatmapVariantReference.
    /// </summary>
    [F(1)] public partial BeatmapTemplate? OldBeatmap { get; set; }
    [F(2)] public partial BeatmapTemplate? NewBeatmap { get; set; }
}

[Record]
public partial class BeatmapConfigTemplate : TesselItem
{
    [F(3)] public partial VantorAsset? BeatmapDebugCanvas { get; set; }
    [F(4), Unread] public int DisableTouchUnderYpos;
    [F(5)] public partial List<BeatmapVariant> BeatmapDebugList { get; set; }
}
