/*
 * Pairs a song difficulty with a float, with a grade and a number, or with a highest score.
 * TopOfFunnelConfigTemplate holds the last kind in DisplayScoresForDifficulty.
 */
namespace Kestrine.Model.Play;

[Record]
public partial class DifficultyAndFloat : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    [F(2)] public float Value;
}

[Record]
public partial class DifficultyGradeAndValue : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    [F(2)] public partial Grade? Grade { get; set; }
    [F(3)] public int Value;
}

[Record]
public partial class DisplayScoreMaxValueForDifficulty : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    [F(2, ZigZag)] public int MaxScore;
}
