using Composer.Scores;
using Composer.Synthesis;

namespace Composer.Pictures;

/// <summary>Measures the sound of each bar of a song, or of each quarter of a bar: the loudness of 27 third-octaves, in decibels.</summary>
public static class SoundProfile
{
    static readonly double[] Edges = [.. Enumerable.Range(0, 28).Select(i => 40 * Math.Pow(2, i / 3.0))];

    public static double[][] OfBars(Score score, Stereo sound) => Of(score, sound, 1);

    public static double[][] OfQuarterBars(Score score, Stereo sound) => Of(score, sound, 4);

    static double[][] Of(Score score, Stereo sound, int partsOfBar) =>
        [.. Enumerable.Range(0, score.Bars * partsOfBar).AsParallel().AsOrdered().WithDegreeOfParallelism(3)
            .Select(i => Of(score, sound, i, partsOfBar))];

    static double[] Of(Score score, Stereo sound, int index, int partsOfBar)
    {
        var looks = 16 / partsOfBar;
        var power = new double[Edges.Length - 1];
        for (var look = 0; look < looks; look++)
        {
            var bands = Spectrum.Bands(sound, score.SampleAt((index + (look + 0.5) / looks) * score.BeatsPerBar / partsOfBar), Edges);
            for (var b = 0; b < power.Length; b++) power[b] += Math.Pow(10, bands[b] / 10) / looks;
        }
        return [.. power.Select(p => 10 * Math.Log10(p + 1e-7))];
    }

    /// <summary>Returns how different two profiles sound, in decibels.</summary>
    public static double Distance(double[] a, double[] b) => a.Zip(b, (x, y) => Math.Abs(x - y)).Average();
}
