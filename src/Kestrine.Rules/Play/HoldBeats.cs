namespace Kestrine.Rules.Play;

/// <summary>Calculates the beats within a hold at which points are given or the device vibrates.</summary>
public static class HoldBeats
{
    public static float CalculateBeatTimeOffset(BeatTimeFrequencyType type) => type switch
    {
        BeatTimeFrequencyType.EveryQuaterBeat => 0.25f,
        BeatTimeFrequencyType.EveryHalfBeat => 0.5f,
        BeatTimeFrequencyType.EveryDoubleBeat => 2,
        _ => 1,
    };

    /// <summary>Returns the song times of a hold's beats, which lie on a regular grid.</summary>
    public static double[] GenerateHapticBeatTimes(
        double startBeat, double endBeat, double secondsPerBeat, BeatTimeFrequencyType type, bool ignoreFirst)
    {
        var step = CalculateBeatTimeOffset(type);
        var first = startBeat + startBeat % step;
        // Late in a song, rounding errors can move a hold's start this far away from its beat.
        if (ignoreFirst && first - startBeat <= 1e-6 * first) first += step;
        var last = endBeat - endBeat % step;
        var times = new double[Math.Max(0, (int)MathF.Floor((float)((last - first) / step)) + 1)];
        for (var i = 0; i < times.Length; i++) times[i] = (first + step * i) * secondsPerBeat;
        return times;
    }

    /// <summary>
    /// Returns the song times at which a switch hold's beats score. The last beat scores together with the one before it. Otherwise,
    /// players who lift their finger exactly at the end could lose it.
    /// </summary>
    public static double[] GenerateSwitchHoldIntermediateBeatScoringTimes(
        double startBeat, double endBeat, double secondsPerBeat, BeatTimeFrequencyType type)
    {
        var times = GenerateHapticBeatTimes(startBeat, endBeat, secondsPerBeat, type, ignoreFirst: true);
        if (times.Length > 1) times[^1] = times[^2];
        return times;
    }
}
