namespace Composer.Charts;

/// <summary>
/// How dense a chart may become, and which gestures it asks for. Calm and Busy are notes per second, for the quietest and the loudest
/// section.
/// </summary>
public sealed record Difficulty(
    string Name, int Id, double Gap, double Calm, double Busy, double ShortestHold, double FlickEvery, bool Pairs, bool HoldsWithTaps,
    bool Ribbons = false)
{
    /// <summary>Seconds between touches of the one thumb that is free beside a hold.</summary>
    public double LoneThumb { get; private init; }

    /// <summary>Whether stressed notes are tapped with both thumbs, and only few notes are held.</summary>
    public bool IsForMasters { get; private init; }

    public static readonly Difficulty[] All =
    [
        new("easy", 1, Gap: 0.44, Calm: 0.8, Busy: 1.5, ShortestHold: 0.55, FlickEvery: 16, Pairs: false, HoldsWithTaps: false),
        new("medium", 2, Gap: 0.225, Calm: 1.4, Busy: 2.7, ShortestHold: 0.42, FlickEvery: 8, Pairs: true, HoldsWithTaps: false),
        new("hard", 3, Gap: 0.155, Calm: 2, Busy: 4.4, ShortestHold: 0.34, FlickEvery: 4, Pairs: true, HoldsWithTaps: true),
        new(
            "deluxe", 3, Gap: 0.225, Calm: 1.4, Busy: 2.8, ShortestHold: 0.42, FlickEvery: 8, Pairs: true, HoldsWithTaps: false,
            Ribbons: true),
    ];

    /// <summary>
    /// Returns this difficulty for a song of a certain level, from 1 for beginners to 5 for masters. The level changes hard charts most,
    /// and easy ones hardly.
    /// </summary>
    public Difficulty At(int level)
    {
        // In gentle songs, medium charts stay gentle, too: otherwise, hard charts would hardly differ from them.
        var fullness = Math.Pow(fullnessByLevel[level - 1], Id == 2 && level < 3 ? 1 : Id / 3.0);
        var isForMasters = HoldsWithTaps && level > 3;
        return this with
        {
            Calm = Calm * fullness,
            Busy = Busy * fullness,
            Gap = isForMasters ? 0.12 // sixteenths at 125 beats a minute
                : (Id == 2 || Ribbons) && level > 2 ? QuickTune
                : Gap,
            LoneThumb = loneThumbByLevel[level - 1],
            IsForMasters = isForMasters,
        };
    }

    /// <summary>
    /// Seconds between the eighths of a quick tune. With a larger gap, medium charts would follow the beat instead of the tune.
    /// </summary>
    const double QuickTune = 0.155;

    static readonly double[] fullnessByLevel = [0.6, 0.8, 1, 1.3, 1.7], loneThumbByLevel = [0.39, 0.31, 0.215, 0.21, 0.17];

    /// <summary>Beats between the end of a hold and the next touch.</summary>
    public double GetBreath(double secondsPerBeat) => Math.Max(0.25, Gap * 0.8 / secondsPerBeat);
}
