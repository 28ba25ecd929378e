using System.Runtime.InteropServices;

namespace Vantor.Sound;

/// <summary>
/// The loudness of eight octaves of a song, 30 times per second, in dB below each octave's loudest moment. It is measured when a bank is
/// packed, so that reading a level is only a look-up, on any thread.
/// </summary>
public sealed class BandLevels
{
    public const int Bands = 8;
    public const float Silence = -48;
    const int Step = ISoundOutput.Rate / 30;
    const double LowestCentre = 63;

    readonly float[] levels;

    public BandLevels(SoundClip clip)
    {
        var steps = clip.Frames / Step;
        levels = new float[steps * Bands];
        for (var band = 0; band < Bands; band++) Measure(clip.Samples, band, steps);
    }

    public BandLevels(float[] written) => levels = written;

    public ReadOnlySpan<byte> Bytes => MemoryMarshal.AsBytes(levels.AsSpan());

    public float At(int band, long frame)
    {
        var index = frame / Step * Bands + band;
        return frame < 0 || index >= levels.Length ? Silence : levels[index];
    }

    void Measure(short[] samples, int band, int steps)
    {
        // This is a band-pass filter with the width of one octave, for both channels together.
        var w = 2 * Math.PI * LowestCentre * (1 << band) / ISoundOutput.Rate;
        var alpha = Math.Sin(w) * Math.Sinh(Math.Log(2) / 2 * w / Math.Sin(w));
        double b0 = alpha / (1 + alpha), a1 = -2 * Math.Cos(w) / (1 + alpha), a2 = (1 - alpha) / (1 + alpha);

        double x1 = 0, x2 = 0, y1 = 0, y2 = 0, loudest = 1;
        for (int step = 0, i = 0; step < steps; step++)
        {
            double energy = 0;
            for (var end = i + Step * 2; i < end; i += 2)
            {
                double x = samples[i] + samples[i + 1];
                var y = b0 * (x - x2) - a1 * y1 - a2 * y2;
                (x2, x1, y2, y1) = (x1, x, y1, y);
                energy += y * y;
            }
            levels[step * Bands + band] = (float)energy;
            loudest = Math.Max(loudest, energy);
        }

        for (var i = band; i < levels.Length; i += Bands)
            levels[i] = Math.Clamp((float)(10 * Math.Log10(levels[i] / loudest + 1e-9)), Silence, 0);
    }
}
