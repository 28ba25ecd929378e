namespace Kestrine.Rules.Play;

/// <summary>The moments of a hold that count while it is held.</summary>
public static class HoldBeats
{
    public static float CalculateBeatTimeOffset(BeatTimeFrequencyType type) => type switch
    {
        BeatTimeFrequencyType.EveryQuaterBeat => 0.25f,
        BeatTimeFrequencyType.EveryHalfBeat => 0.5f,
        BeatTimeFrequencyType.EveryDoubleBeat => 2,
        _ => 1,
    };

    /// <summary>A grid of song times from one beat to another.</summary>
    public static double[] GenerateHapticBeatTimes(
        double startBeat, double endBeat, double secondsPerBeat, BeatTimeFrequencyType type, bool ignoreFirst)
    {
        var step = CalculateBeatTimeOffset(type);
        var first = startBeat + startBeat % step;
        // Allows for rounding, which late in a song puts a start this far beside its beat.
        if (ignoreFirst && first - startBeat <= 1e-6 * first) first += step;
        var last = endBeat - endBeat % step;
        var times = new double[Math.Max(0, (int)MathF.Floor((float)((last - first) / step)) + 1)];
        for (var i = 0; i < times.Length; i++) times[i] = (first + step * i) * secondsPerBeat;
        return times;
    }

    /// <summary>
    /// A switch hold's last beat scores together with the one before it, so that nobody loses it by lifting the finger on time.
    /// </summary>
    public static double[] GenerateSwitchHoldIntermediateBeatScoringTimes(
        double startBeat, double endBeat, double secondsPerBeat, BeatTimeFrequencyType type)
    {
        var times = GenerateHapticBeatTimes(startBeat, endBeat, secondsPerBeat, type, ignoreFirst: true);
        if (times.Length > 1) times[^1] = times[^2];
        return times;
    }
}
