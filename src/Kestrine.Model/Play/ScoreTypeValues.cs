/*
 * Assigns a number, a colour or a collection of colours to a judgement. TopOfFunnelConfigTemplate
 * holds arrays of these, whose entries name their own ScoreType.
 */
namespace Kestrine.Model.Play;

[Record]
public partial class FloatForScoreType : TesselItem
{
    [F(1)] public ScoreType ScoreType;
    [F(2)] public float Value;
}

[Record]
public partial class ColourForScoreType : TesselItem
{
    [F(1)] public ScoreType ScoreType;
    [F(2)] public string Colour;
}

[Record]
public partial class FeedbackColourByScoreType : TesselItem
{
    [F(1)] public ScoreType ScoreType;
    [F(2)] public partial RhythmGameScoreColourCollection? Colours { get; set; }
}
