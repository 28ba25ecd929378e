using Composer.Mixing;
using Composer.Synthesis;

namespace Composer.Tests;

public sealed class MasteringTests
{
    static Stereo Tone(double frequency, double left, double right, double phase = 0)
    {
        var tone = new Stereo(3 * Stereo.Rate);
        for (var i = 0; i < tone.Length; i++)
        {
            var value = Math.Sin(Math.Tau * frequency * i / Stereo.Rate + phase);
            tone.Left[i] = (float)(left * value);
            tone.Right[i] = (float)(right * value);
        }
        return tone;
    }

    [Theory]
    [InlineData(997, 1, 0, -3.01)] // the standard's own calibration
    [InlineData(997, 0.1, 0.1, -20)]
    [InlineData(60, 1, 0, -6.6)] // deep notes count less
    public void Loudness_is_measured_as_the_standard_says(double frequency, double left, double right, double expected) =>
        Assert.Equal(expected, Loudness.Measure(Tone(frequency, left, right)), 0.15);

    [Fact]
    public void The_limiter_also_stops_peaks_between_samples()
    {
        // A quarter of the sampling rate, an eighth of a turn off: every sample stands at 0.71 of the true peak.
        var tone = Tone(Stereo.Rate / 4.0, 1, 1, Math.PI / 4);
        Limiter.Apply(tone, 0.5);
        Assert.InRange(tone.Left.Max(Math.Abs), 0.3, 0.42);
    }
}
