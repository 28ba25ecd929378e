using Composer.Pictures;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Moves a mix towards the balance of low and high frequencies that its score asks for.</summary>
public static class Tone
{
    const double Furthest = 6; // decibels; a mix that needs more is wrong in itself

    public static void Balance(Stereo mix, Colour colour, double amount)
    {
        for (var pass = 0; pass < 2; pass++)
        {
            var off = Difference(mix, colour);
            for (var octave = 0; octave < off.Length; octave++)
            {
                // The lowest and the highest octave are never lifted, since few speakers play them, and few ears hear them.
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

    /// <summary>Returns by how many decibels each octave is above the wanted balance.</summary>
    public static double[] Difference(Stereo sound, Colour colour)
    {
        var octaves = Spectrum.Octaves(sound);
        double[] off = [.. octaves.Zip(colour.Octaves, (level, wanted) => level - wanted)];
        var middle = off[1..9].Average();
        return [.. off.Select(value => value - middle)];
    }
}
