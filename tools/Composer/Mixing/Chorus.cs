using Composer.Synthesis;

namespace Composer.Mixing;

public static class Chorus
{
    /// <summary>
    /// Adds copies of the sound with changing delays. They are quieter than the direct sound, so that little is lost on a single speaker.
    /// </summary>
    public static void Apply(Stereo sound, double depth)
    {
        float[] left = [.. sound.Left], right = [.. sound.Right];
        for (var i = 1200; i < sound.Length; i++)
        {
            var turn = Math.Tau * 0.55 * i / Stereo.Rate;
            sound.Left[i] = (float)(left[i] * (1 - 0.25 * depth) + 0.6 * depth * Read(left, i - 620 - 170 * Math.Sin(turn)));
            sound.Right[i] = (float)(right[i] * (1 - 0.25 * depth) + 0.6 * depth * Read(right, i - 680 - 170 * Math.Sin(turn + 2.1)));
        }
    }

    static double Read(float[] line, double position)
    {
        var whole = (int)position;
        return line[whole] + (position - whole) * (line[whole + 1] - line[whole]);
    }
}
