/*
 * Holds the colours of a song's streaks in two records: shared defaults, and the entries that each
 * song lists in StreakConfig.
 */
namespace Kestrine.Model.Songs;

[Record]
public partial class SongStreakColorDefaultsTemplate : TesselItem
{
    [F(1)] public string DefaultBaseColor;
    [F(2)] public string DefaultGlowColor;
    [F(3)] public string DefaultPerfectBarColor;
    [F(4)] public string DefaultPerfectTextColor;
    [F(5)] public string DefaultPerfectTextInvertColor;
    /// <summary>The duration of the change between two streak colours, in seconds.</summary>
    [F(6)] public float TweenBetweenStreakColorsDuration;
    [F(7)] public string DefaultVFXColor;
    [F(8)] public string DefaultWhizzbangColor;
    [F(9)] public string DefaultSpeakerConeColor;
    [F(10)] public string DefaultScoreColor;
    [F(11)] public string DefaultUIStageColor;
}

[Record]
public partial class SongStreakColorTemplate : TesselItem
{
    [F(2)] public string GlowColor;
    [F(3)] public string PerfectBarColor;
    [F(4)] public bool InvertPerfectBar;
    [F(5)] public string VFXColor;
    /// <summary>
    /// This and the next three fields are ints, while the defaults of the same names are strings,
    /// so a default can't be assigned here without a conversion.
    /// </summary>
    [F(10)] public int WhizzbangColor;
    [F(11)] public int SpeakerConeColor;
    [F(12)] public int ScoreColor;
    [F(13)] public int UIStageColor;
}
