/*
 * Reduces a sound to one loudness value. Energy filters both channels and adds up their power for
 * each tenth of a second; Measure averages this over the blocks that are loud enough, while
 * Loudest takes the highest tenth.
 */
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Integrated loudness after ITU-R BS.1770, in LUFS.</summary>
public static class Loudness
{
    public static double Measure(Stereo sound)
    {
        var energy = Energy(sound);
        // A block is four tenths long and starts at each tenth, so one second gives seven. Sounds
        // under 0.4 s have none and return −70.
        double[] blocks = [.. Enumerable.Range(0, Math.Max(0, energy.Length - 3)).Select(i => energy.AsSpan(i, 4).ToArray().Average())];
        double[] loud = [.. blocks.Where(b => Level(b) > -70)];
        if (loud.Length == 0) return -70;
        // Averages energies, not decibels: if they average −14, blocks at −24 or below are left
        // out.
        var gate = Level(loud.Average()) - 10;
        return Level(loud.Where(b => Level(b) > gate).Average());
    }

    /// <summary>Returns the loudness of the loudest tenth of a second, by which short effects are compared.</summary>
    public static double Loudest(Stereo sound) => Level(Energy(sound).Max());

    static double[] Energy(Stereo sound)
    {
        var hop = Stereo.Rate / 10;
        var energy = new double[sound.Length / hop];
        foreach (var channel in (float[][])[sound.Left, sound.Right])
        {
            double x1 = 0, x2 = 0, y1 = 0, y2 = 0, z1 = 0, z2 = 0;
            for (var i = 0; i < energy.Length * hop; i++)
            {
                double x = channel[i];
                var y = 1.53512485958697 * x - 2.69169618940638 * x1 + 1.19839281085285 * x2
                    + 1.69065929318241 * y1 - 0.73248077421585 * y2;
                var z = y - 2 * y1 + y2 + 1.99004745483398 * z1 - 0.99007225036621 * z2;
                (x2, x1, y2, y1, z2, z1) = (x1, x, y1, y, z1, z);
                energy[i / hop] += z * z / hop;
            }
        }
        return energy;
    }

    /// <summary>
    /// The tiny addend keeps silence finite, at about −120.7.
    /// </summary>
    static double Level(double energy) => -0.691 + 10 * Math.Log10(energy + 1e-12);
}
