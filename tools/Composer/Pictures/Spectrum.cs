using System.Numerics;
using Composer.Synthesis;

namespace Composer.Pictures;

/// <summary>Measures how loud each frequency band of a stretch of sound is, in decibels.</summary>
public static class Spectrum
{
    const int Size = 4096;

    public static double[] Bands(Stereo sound, int centre, double[] edges)
    {
        var values = new Complex[Size];
        for (var i = 0; i < Size; i++)
        {
            var at = centre - Size / 2 + i;
            var window = 0.5 - 0.5 * Math.Cos(Math.Tau * i / Size);
            values[i] = at < 0 || at >= sound.Length ? 0 : 0.5 * window * (sound.Left[at] + sound.Right[at]);
        }
        Transform(values);

        var bands = new double[edges.Length - 1];
        for (var b = 0; b < bands.Length; b++)
        {
            var first = Math.Max(1, (int)(edges[b] * Size / Stereo.Rate));
            var last = Math.Max(first + 1, (int)(edges[b + 1] * Size / Stereo.Rate));
            double power = 0;
            for (var k = first; k < last; k++) power += values[k].Magnitude * values[k].Magnitude;
            bands[b] = 10 * Math.Log10(power / Size / Size * 8 + 1e-12);
        }
        return bands;
    }

    public static double Centre(int octave) => 31.25 * Math.Pow(2, octave);

    /// <summary>Returns the loudness of the ten octaves above 22 Hz, over the whole sound.</summary>
    public static double[] Octaves(Stereo sound)
    {
        double[] edges = [.. Enumerable.Range(0, 11).Select(i => Centre(i) / Math.Sqrt(2))], power = new double[10];
        for (var at = Size / 2; at < sound.Length; at += Size)
        {
            var bands = Bands(sound, at, edges);
            for (var b = 0; b < power.Length; b++) power[b] += Math.Pow(10, bands[b] / 10);
        }
        return [.. power.Select(p => 10 * Math.Log10(p + 1e-12))];
    }

    /// <summary>Returns how loud a stretch of sound is in twenty bands that ears find equally wide, relative to the bands' mean.</summary>
    public static double[] Mel(Stereo sound, int start, int length)
    {
        const int Bands = 20;
        const double Lowest = 64, Highest = 3460; // mel, from 41 Hz to 14 kHz
        double[] edges = [.. Enumerable.Range(0, Bands + 1)
            .Select(band => 700 * (Math.Pow(10, (Lowest + band * (Highest - Lowest) / Bands) / 2595) - 1))], levels = new double[Bands];
        var looks = length / Size;
        for (var look = 0; look < looks; look++)
        {
            var bands = Spectrum.Bands(sound, start + Size / 2 + look * Size, edges);
            for (var b = 0; b < Bands; b++) levels[b] += Math.Pow(10, bands[b] / 10) / looks;
        }
        for (var b = 0; b < Bands; b++) levels[b] = 10 * Math.Log10(levels[b] + 1e-10);
        return [.. levels.Select(level => level - levels.Average())];
    }

    static void Transform(Complex[] x)
    {
        for (int i = 1, j = 0; i < x.Length; i++)
        {
            var bit = x.Length >> 1;
            for (; (j & bit) != 0; bit >>= 1) j ^= bit;
            j ^= bit;
            if (i < j) (x[i], x[j]) = (x[j], x[i]);
        }

        for (var length = 2; length <= x.Length; length <<= 1)
        {
            var turn = Complex.FromPolarCoordinates(1, -Math.Tau / length);
            for (var i = 0; i < x.Length; i += length)
            {
                Complex w = 1;
                for (var k = 0; k < length / 2; k++)
                {
                    Complex even = x[i + k], odd = x[i + k + length / 2] * w;
                    x[i + k] = even + odd;
                    x[i + k + length / 2] = even - odd;
                    w *= turn;
                }
            }
        }
    }
}
