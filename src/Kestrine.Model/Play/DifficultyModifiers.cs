/*
 * Pairs lists of float modifiers and multipliers with a song difficulty, which can be null, so
 * readers must allow for its absence.
 */
namespace Kestrine.Model.Play;

[Record]
public partial class NumBeatsInHeightModifiersForDifficultyTemplate : TesselItem
{
    [F(1)] public float[] NumBeatsInHeightModifiers;
    [F(2)] public partial SongDifficulty? Difficulty { get; set; }
}

[Record]
public partial class MaxHitTimeOffsetMultipliersForDifficultyTemplate : TesselItem
{
    [F(1)] public float[] MaxHitTimeOffsetMultipliers;
    [F(2)] public partial SongDifficulty? Difficulty { get; set; }
}
