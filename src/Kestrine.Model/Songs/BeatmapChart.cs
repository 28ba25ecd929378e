/*
 * Stores the notes of each chart. BeatmapsConfig holds the charts, a chart holds InteractionData
 * records, and each of these has a type and one nullable data object per kind of note, which in
 * turn places the note through InteractionPoint records.
 */
namespace Kestrine.Model.Songs;

/// <summary>
/// Numbered differently from InteractionType, so convert by name: Hold is 1 here, which is Tap
/// there.
/// </summary>
public enum GameInteractionType : byte { Tap, Hold, Flick, HoldFlick, SwitchHold, SwitchHoldFlick }

public enum InteractionDataSizeCopyType : byte { None, Previous, Next }

/// <summary>
/// The deprecated members keep SwitchHold at 5. Without them it would become 3.
/// </summary>
public enum InteractionType { None, Tap, Drag, TapHold_Deprecated, BendyHold_Deprecated, SwitchHold }

/// <summary>All charts. They are stored separately from the songs, since they are large.</summary>
[Database]
public partial class BeatmapsConfig : TesselDatabase
{
    [Table(1)] public BeatmapInteractionsTemplate[] beatmapInteractions;
    [F(100)] public string version;
}

/// <summary>A chart, which contains the notes of a song and the events along them.</summary>
[Record]
public partial class BeatmapInteractionsTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// The arrays of a chart aren't parallel: their entries relate through beats, not through equal
    /// indexes.
    /// </summary>
    [F(5)] public InteractionData[] InteractionData;
    [F(6)] public BeatmapStar[] Stars;
    [F(7)] public BeatmapMaxHitTimeOffsetMultiplier[] MaxHitTimeOffsetMultipliers;
    [F(8)] public BeatmapNumBeatsInHeightMultiplier[] NumBeatsInHeightModifiers;
    [F(9)] public BeatmapVisualImpactBeatTemplate[] VisualImpacts;
}

/// <summary>One note. Beats are counted from the start of the song, and lanes from 1.</summary>
[Record]
public partial class InteractionData : TesselItem
{
    /// <summary>
    /// Tells which of the data objects to read. The class doesn't enforce that the matching one is
    /// set, so check it for null.
    /// </summary>
    [F(1)] public InteractionType InteractionType;
    [F(3)] public TapInteractionData? TapInteractionData;
    [F(4)] public DragInteractionData? DragInteractionData;
    [F(5)] public int Counter;
    [F(6)] public int Track = 1;
    [F(7)] public TapHoldInteractionData? TapHoldInteractionData;
    [F(9)] public int Angle;
    [F(10, Never)] public BendyHoldInteractionData? BendyHoldInteractionData;
    [F(11)] public AngleOverride? AngleOverride;
    [F(13)] public InteractionDataSizeCopyType CopySize;
    [F(14)] public SwitchHoldInteractionData? SwitchHoldInteractionData;
}

[Record]
public partial class InteractionPoint : TesselItem
{
    [F(1)] public float BeatOffset;
    [F(2, Never)] public Vec2? ScreenPosition;
    /// <summary>
    /// Starts at 0, unlike Track, which starts at 1. Since lanes count from 1, it has to be set.
    /// </summary>
    [F(3)] public int Lane;
}

[Record]
public partial class TapInteractionData : TesselItem
{
    [F(1)] public InteractionPoint? InteractionPoint;
    [F(2)] public FlickDirection FlickDirection;
}

[Record]
public partial class TapHoldInteractionData : TesselItem
{
    [F(1)] public InteractionPoint? StartPoint;
    [F(2)] public InteractionPoint? EndPoint;
}

[Record]
public partial class SwitchHoldInteractionData : TesselItem
{
    /// <summary>
    /// A list instead of a start and an end, so one hold can pass through several lanes, such as 1,
    /// 3 and 2.
    /// </summary>
    [F(1, Repeated)] public InteractionPoint[] InteractionPoints;
    [F(2)] public FlickDirection FlickDirection;
}
