namespace Kestrine.Model.LiveOps;

[Record]
public partial class LiveOpsEventSettings : TesselItem
{
    /// <summary>The number of songs from earlier events that are stored.</summary>
    [F(3)] public int recentSongsHistoryCount;
    [F(4)] public RequirementTemplate? requirement;
    [F(11)] public ShuffleLiveOpsEventSettings? shuffleEvt;
    [F(12), Unread] public partial GachaBoxTemplate[] EventGachaBoxTemplates { get; set; }
}

[Record]
public partial class ShuffleLiveOpsEventSettings : TesselItem
{
    [F(1)] public RequirementTemplate? requirement;
    [F(2)] public int maxIncompleteSongsAllowed;
    [F(3)] public DifficultyAndFloat[] pointMultiplierByDifficulties;
    [F(4)] public partial List<Grade> gradesToShowOnIntroScreen { get; set; }
    [F(5)] public bool showNewRoosterIfPlaysLeft = true;
    [F(6)] public partial VantorAsset? listElement { get; set; }
    [F(7)] public partial VantorAsset? songIntroOverlay { get; set; }
    /// <summary>If less time than this is left, the event can no longer begin for a player.</summary>
    [F(8)] public partial TimeSpan preventStartingNearEndDuration { get; set; }
}

[Record]
public partial class LiveOpsEventSongSelectionGroupSet : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, Repeated)] public EventSongSelectionGrouping[] selections;
}

[Record]
public partial class EventSongSelectionGrouping : TesselItem
{
    [F(3)] public partial LiveOpsEventSongSelectionGroup? selectionGroup { get; set; }
    /// <summary>How often a song is chosen from this group, relative to the weights of the other groups.</summary>
    [F(4)] public float weighting;
}

[Record]
public partial class LiveOpsEventSongSelectionGroup : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The difficulty of the group's songs. Null for every difficulty.</summary>
    [F(4)] public partial SongDifficulty? difficulty { get; set; }
    [F(5, Repeated)] public EventSongSelectionScoreWeighting[] weightings;
    [F(6)] public bool deluxe;
}

[Record]
public partial class EventSongSelectionScoreWeighting : TesselItem
{
    [F(1)] public partial Grade? grade { get; set; }
    /// <summary>
    /// How often a song is chosen if the player's best grade in it is <see cref="grade"/>, relative to the weights of the other grades.
    /// </summary>
    [F(2)] public float weighting;
}
