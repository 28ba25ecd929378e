using Composer.Scores;
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Brings a mix to the loudness that all songs share.</summary>
public static class Mastering
{
    /// <summary>The loudness of all songs, in LUFS.</summary>
    public const double Target = -14;
    public const double Ceiling = 0.76; // −2.4 dB: encoding makes peaks a little higher

    public static Stereo Finish(Stereo mix, Colour colour, double tone, double brightness, double width, double loudness)
    {
        Shape(mix, brightness);
        Tone.Balance(mix, colour, tone);
        Widen(mix, width);
        mix.Scale(Math.Pow(10, (-17 - Loudness.Measure(mix)) / 20));
        Glue(mix);

        double gain = 1;
        var master = new Stereo(mix.Length);
        for (var attempt = 0; attempt < 5; attempt++)
        {
            gain *= Math.Pow(10, (loudness - (attempt == 0 ? Loudness.Measure(mix) : Loudness.Measure(master))) / 20);
            for (var i = 0; i < mix.Length; i++)
            {
                master.Left[i] = Round(mix.Left[i] * gain);
                master.Right[i] = Round(mix.Right[i] * gain);
            }
            Limiter.Apply(master, Ceiling);
        }
        return master;
    }

    public static Stereo FinishEffect(Stereo mix, double brightness)
    {
        Shape(mix, brightness);
        double peak = Math.Max(mix.Left.Max(Math.Abs), mix.Right.Max(Math.Abs));
        mix.Scale(Math.Min(Ceiling / peak, Math.Pow(10, (Target - Loudness.Loudest(mix)) / 20)));
        var length = mix.Length;
        while (length > 1 && Math.Max(Math.Abs(mix.Left[length - 1]), Math.Abs(mix.Right[length - 1])) < 0.002) length--;
        var effect = new Stereo(length);
        for (var i = 0; i < length; i++)
        {
            var fade = Math.Min(1, (length - i) / 480f);
            effect.Left[i] = mix.Left[i] * fade;
            effect.Right[i] = mix.Right[i] * fade;
        }
        return effect;
    }

    /// <summary>
    /// Removes inaudible low frequencies that would only shake speakers, keeps the bass in the middle, and raises or lowers the highest
    /// frequencies.
    /// </summary>
    static void Shape(Stereo mix, double brightness)
    {
        Filter rumbleL = default, rumbleR = default, side = default, airL = default, airR = default, topL = default, topR = default;
        rumbleL.Set(30, 0.7);
        rumbleR.Set(30, 0.7);
        side.Set(140, 0.7);
        airL.Set(7000, 0.6);
        airR.Set(7000, 0.6);
        topL.Set(15500, 0.7);
        topR.Set(15500, 0.7);
        var air = Math.Pow(10, brightness / 20) - 1;

        for (var i = 0; i < mix.Length; i++)
        {
            double l = rumbleL.HighPass(mix.Left[i]), r = rumbleR.HighPass(mix.Right[i]);
            double middle = 0.5 * (l + r), wide = 1.3 * side.HighPass(0.5 * (l - r));
            l = middle + wide;
            r = middle - wide;
            mix.Left[i] = (float)topL.LowPass(l + air * airL.HighPass(l));
            mix.Right[i] = (float)topR.LowPass(r + air * airR.HighPass(r));
        }
    }

    /// <summary>
    /// Widens the stereo image: raises the difference of both sides until it has the wanted level, in decibels, compared with their sum.
    /// The gain is limited, since a nearly mono mix needs instruments in different places instead. A mix that is wider than wanted is only
    /// narrowed if it would sound wrong on one speaker.
    /// </summary>
    static void Widen(Stereo mix, double wanted)
    {
        const double Most = 7, Widest = -6.5; // decibels; the compressor adds up to half a decibel of width
        var width = Width(mix);
        var gain = Math.Pow(10, (width > Widest ? Widest - width : Math.Clamp(wanted - width, 0, Most)) / 20);
        for (var i = 0; i < mix.Length; i++)
        {
            double middle = 0.5 * (mix.Left[i] + mix.Right[i]), side = 0.5 * gain * (mix.Left[i] - mix.Right[i]);
            mix.Left[i] = (float)(middle + side);
            mix.Right[i] = (float)(middle - side);
        }
    }

    /// <summary>Returns how loud the difference of both sides is compared with their sum, in decibels.</summary>
    public static double Width(Stereo sound)
    {
        double middle = 1e-9, side = 1e-9;
        for (var i = 0; i < sound.Length; i++)
        {
            middle += Math.Pow(sound.Left[i] + sound.Right[i], 2);
            side += Math.Pow(sound.Left[i] - sound.Right[i], 2);
        }
        return 10 * Math.Log10(side / middle);
    }

    /// <summary>A slow, gentle compressor over everything.</summary>
    static void Glue(Stereo mix)
    {
        double level = 0;
        for (var i = 0; i < mix.Length; i++)
        {
            var power = 0.5 * (mix.Left[i] * mix.Left[i] + mix.Right[i] * mix.Right[i]);
            level += (power - level) * (power > level ? 1 / (0.03 * Stereo.Rate) : 1 / (0.16 * Stereo.Rate));
            var over = 10 * Math.Log10(level + 1e-9) + 16;
            var gain = over <= 0 ? 1 : Math.Pow(10, -over * 0.3 / 20);
            mix.Left[i] *= (float)gain;
            mix.Right[i] *= (float)gain;
        }
    }

    /// <summary>Rounds off short peaks, without moving them: values up to half of full scale stay, and larger ones bend gently.</summary>
    static float Round(double x)
    {
        var size = Math.Abs(x);
        return (float)(size < 0.5 ? x : Math.Sign(x) * (0.5 + 0.75 * Math.Tanh((size - 0.5) / 0.75)));
    }
}
