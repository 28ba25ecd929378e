/*
 * Holds what belongs to certain beats of a song besides its notes. A BeatmapInteractionsTemplate
 * keeps the stars, multipliers and visual impacts in one array each. BeatIndex is a float, so 2.5
 * lies halfway between beats 2 and 3. BeatmapOverrideTemplate instead collects overrides of
 * modifiers by difficulty.
 */
namespace Kestrine.Model.Songs;

public enum BeatEventType { None, CameraCut, EquipClothing }

[Record]
public partial class BeatmapStar : TesselItem
{
    [F(1)] public float BeatIndex;
}

[Record]
public partial class BeatmapMaxHitTimeOffsetMultiplier : TesselItem
{
    [F(1)] public float BeatIndex;
    /// <summary>
    /// Starts at 0 in a new instance, not at the neutral 1, so whoever creates a record has to set
    /// it.
    /// </summary>
    [F(2)] public float Multiplier;
}

[Record]
public partial class BeatmapNumBeatsInHeightMultiplier : TesselItem
{
    [F(1)] public float BeatIndex;
    [F(2)] public float Multiplier;
}

[Record]
public partial class BeatmapVisualImpactBeatTemplate : TesselItem
{
    [F(1)] public float BeatIndex;
    /// <summary>
    /// An array, so that several effects can share one beat.
    /// </summary>
    [F(4, Repeated)] public partial BeatmapVisualImpactTemplate[] Impacts { get; set; }
}

[Record]
public partial class BeatmapVisualImpactTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The effect that weaker devices show instead. Null if they show the same one.</summary>
    [F(3)] public partial BeatmapVisualImpactTemplate? lowLodAlternative { get; set; }
}

[Record]
public partial class BeatmapEvent : TesselItem
{
    [F(1)] public float BeatIndex;
    [F(2)] public BeatEventType ID;
    /// <summary>
    /// The type of the event, not an identifier like the id of other records.
    /// </summary>
    [F(3)] public string StringParam;
    [F(4)] public int IntParam;
    [F(5)] public float FloatParam;
}

[Record]
public partial class BeatmapOverrideTemplate : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// Fields 2 to 4 are for standard songs, and 5 to 7 repeat the same three kinds in the same
    /// order for deluxe ones.
    /// </summary>
    [F(2)] public NumBeatsInHeightModifiersForDifficultyTemplate[] NumBeatsInHeightModifierOverridesStandard;
    [F(3)] public MaxHitTimeOffsetMultipliersForDifficultyTemplate[] MaxHitTimeOffsetMultiplierOverridesStandard;
    [F(4)] public ThresholdModifiersForDifficultyTemplate[] ThresholdModifierOverridesStandard;
    [F(5)] public NumBeatsInHeightModifiersForDifficultyTemplate[] NumBeatsInHeightModifierOverridesDeluxe;
    [F(6)] public MaxHitTimeOffsetMultipliersForDifficultyTemplate[] MaxHitTimeOffsetMultiplierOverridesDeluxe;
    [F(7)] public ThresholdModifiersForDifficultyTemplate[] ThresholdModifierOverridesDeluxe;
}
