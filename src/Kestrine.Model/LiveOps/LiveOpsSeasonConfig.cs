namespace Kestrine.Model.LiveOps;

/// <summary>All seasons, with the rewards of each level.</summary>
[Database]
public partial class LiveOpsSeasonConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(3)] public LiveOpsSeasonTemplate[] Seasons;
}

[Record]
public partial class LiveOpsSeasonTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string name;
    [F(4)] public int seasonNumber;
    [F(5)] public partial DateTime startTime { get; set; }
    [F(6)] public partial DateTime endTime { get; set; }
    [F(7), Unread] public bool draft;
    [F(9)] public partial BeatmapTemplate[] beatmaps { get; set; }
    [F(10)] public partial BaseSkuMapping? premiumPassPricePoint { get; set; }
    [F(11)] public StreamableImage? headerImage;
    [F(12)] public StreamableImage? panelMotifImage;
    [F(16)] public LiveOpsSeasonLevel[] levels;
    [F(17)] public bool enabled;
    /// <summary>The first bonus level, counted from 1. With 0, there are no bonus levels.</summary>
    [F(18)] public int firstBonusLevel;
    [F(19)] public Localisation? localisation;
    [F(20)] public partial Translation? nameLoc { get; set; }
    [F(21), Unread] public DevelopmentState developmentState;
    [F(22), Unread] public int songsRequired;
    [F(23), Unread] public bool allowCosmeticFreeRewards;
    /// <summary>
    /// Whether this season begins a new round, which replaces the previous one at startTime. A round is a list of seasons that are
    /// repeated in turn. It ends above the next row that begins a round.
    /// </summary>
    [F(100)] public bool beginsRound;
    /// <summary>Whether the season takes place only once. Repeated seasons are shortened or left out if they overlap with it.</summary>
    [F(101)] public bool once;
}

[Record]
public partial class LiveOpsSeasonLevel : TesselItem
{
    [F(1)] public uint migratedID;
    /// <summary>The total number of season points that the level requires, not the points since the last level.</summary>
    [F(4)] public int pointsRequired;
    [F(5)] public BaseRewardTemplate? freeReward;
    [F(6)] public BaseRewardTemplate? premiumReward;
    /// <summary>Whether the season's screen highlights this reward while the player hasn't scrolled to it yet.</summary>
    [F(7)] public bool freeRewardIsInteresting;
    /// <summary>Whether the season's screen highlights this reward while the player hasn't scrolled to it yet.</summary>
    [F(8)] public bool premiumRewardIsInteresting;
}
