using Composer.Mixing;
using Composer.Pictures;
using Composer.Scores;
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
    public void The_limiter_reduces_peaks_even_if_they_lie_between_two_samples()
    {
        // The tone's frequency is a quarter of the sampling rate, and it is shifted by an eighth of a period: every sample is at 0.71 of
        // the true peak.
        var tone = Tone(Stereo.Rate / 4.0, 1, 1, Math.PI / 4);
        Limiter.Apply(tone, 0.5);
        Assert.InRange(tone.Left.Max(Math.Abs), 0.3, 0.42);
    }

    [Fact]
    public void The_equaliser_brings_a_mix_without_treble_closer_to_the_usual_balance()
    {
        var noise = new Noise(5);
        Filter dull = default;
        dull.Set(900, 0.7);
        var mix = new Stereo(4 * Stereo.Rate);
        for (var i = 0; i < mix.Length; i++) mix.Left[i] = mix.Right[i] = (float)(0.2 * dull.LowPass(noise.Next()));
        static double Worst(Stereo sound) => Mixing.Tone.Difference(sound, Colour.Plain)[1..9].Max(Math.Abs);
        var before = Worst(mix);
        Mixing.Tone.Balance(mix, Colour.Plain, 0.6);
        Assert.True(Worst(mix) < 0.6 * before);
    }

    [Fact]
    public void A_synthetic_singer_is_in_tune_and_on_time()
    {
        var singer = new Singer(new("voice", "sung", new(["words=ta", "voices=1"])));
        var sound = singer.Play([new Note(2, 2, 69, 0.9f)], 0.5, 3 * Stereo.Rate);
        double Level(int from, int to) => Math.Sqrt(sound.Left[from..to].Average(x => x * x));
        int onset = Stereo.Rate, tick = Stereo.Rate / 50;
        Assert.True(Level(onset + tick, onset + 2 * tick) > 5 * Level(onset - 2 * tick, onset - tick));
        // Counts how often the lowest partial crosses zero in half a second, which gives its frequency.
        Filter once = default, twice = default;
        once.Set(250, 0.7);
        twice.Set(250, 0.7);
        double[] tone = [.. sound.Left.Select(x => twice.LowPass(once.LowPass(x)))];
        var crossings = Enumerable.Range(onset + 10 * tick, Stereo.Rate / 2).Count(i => tone[i] < 0 && tone[i + 1] >= 0);
        Assert.InRange(crossings, 215, 225);
    }

    [Fact]
    public void Sung_vowels_sound_clearly_different()
    {
        double[] edges = [.. Enumerable.Range(0, 13).Select(i => 250 * Math.Pow(2, i / 3.0))];
        double[][] vowels = [.. "aeiou".Select(vowel =>
        {
            var sound = new Singer(new("voice", "sung", new([$"words={vowel}"]))).Play([new Note(1, 3, 61, 0.8f)], 0.5, 3 * Stereo.Rate);
            double[] bands = [.. Enumerable.Range(0, 8).Select(look => Spectrum.Bands(sound, Stereo.Rate * (8 + look) / 8, edges))
                .Aggregate((a, b) => [.. a.Zip(b, (x, y) => x + y)]).Select(sum => sum / 8)];
            return bands.Select(band => band - bands.Average()).ToArray();
        })];
        double[] distances = [.. vowels.SelectMany((a, i) => vowels.Skip(i + 1).Select(b => SoundProfile.Distance(a, b)))];
        Assert.True(distances.Average() > 10, $"{distances.Average():0.0} dB; {string.Join(' ', distances.Select(d => $"{d:0.0}"))}");
    }
}
