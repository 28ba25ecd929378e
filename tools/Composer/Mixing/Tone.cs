using Composer.Pictures;
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Leads a mix towards the balance of low and high that all songs share, so that none sounds dull or thin after another.</summary>
public static class Tone
{
    /// <summary>Ten octaves from 22 Hz up, in decibels against the one around 1 kHz.</summary>
    public static readonly double[] Usual = [-6, 6, 6.5, 4, 2, 0, -2.5, -5, -9, -17];

    const double Furthest = 6; // decibels; a mix that needs more is wrong in itself

    public static void Balance(Stereo mix, double amount)
    {
        for (var pass = 0; pass < 2; pass++)
        {
            var off = Difference(mix);
            for (var octave = 0; octave < off.Length; octave++)
            {
                // What few speakers play, and few ears hear, is never lifted.
                var lift = octave is 0 or 9 ? 0 : Furthest;
                var gain = Math.Pow(10, Math.Clamp(-off[octave] * amount, -Furthest, lift) / 20) - 1;
                Filter left = default, right = default;
                left.Set(Spectrum.Centre(octave), 1.1);
                right.Set(Spectrum.Centre(octave), 1.1);
                for (var i = 0; i < mix.Length; i++)
                {
                    mix.Left[i] += (float)(gain * left.BandPass(mix.Left[i]));
                    mix.Right[i] += (float)(gain * right.BandPass(mix.Right[i]));
                }
            }
        }
    }

    /// <summary>How far each octave lies above the usual balance.</summary>
    public static double[] Difference(Stereo sound)
    {
        var octaves = Spectrum.Octaves(sound);
        double[] off = [.. octaves.Zip(Usual, (level, usual) => level - usual)];
        var middle = off[1..9].Average();
        return [.. off.Select(value => value - middle)];
    }
}
