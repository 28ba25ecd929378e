using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Turns the sound down just before a peak would exceed the ceiling, even a peak between two samples.</summary>
public static class Limiter
{
    const int Ahead = 192; // 4 ms

    public static void Apply(Stereo sound, double ceiling)
    {
        var n = sound.Length;
        var needed = new double[n];
        for (var i = 0; i < n; i++) needed[i] = Math.Min(1, ceiling / Math.Max(Peak(sound.Left, i), Peak(sound.Right, i)));

        // Takes the smallest gain of the next 4 ms, lets it recover slowly, and smooths its changes.
        var window = new LinkedList<int>();
        double recovering = 1, sum = Ahead;
        var recovery = 1 - Math.Exp(-1 / (0.09 * Stereo.Rate));
        var recent = new double[Ahead];
        Array.Fill(recent, 1);
        for (var i = 0; i < n + Ahead; i++)
        {
            if (i < n)
            {
                while (window.Last is { } last && needed[last.Value] >= needed[i]) window.RemoveLast();
                window.AddLast(i);
            }
            while (window.First is { } first && first.Value < i - Ahead) window.RemoveFirst();
            var lowest = window.First is { } held ? needed[held.Value] : 1;
            recovering = Math.Min(lowest, recovering + (1 - recovering) * recovery);
            sum += recovering - recent[i % Ahead];
            recent[i % Ahead] = recovering;
            var now = i - Ahead;
            if (now < 0) continue;
            sound.Left[now] *= (float)(sum / Ahead);
            sound.Right[now] *= (float)(sum / Ahead);
        }
    }

    /// <summary>Returns the largest value of a whole sound.</summary>
    public static double Peak(Stereo sound) => ((float[][])[sound.Left, sound.Right]).Max(
        side => Enumerable.Range(0, side.Length).Max(i => Peak(side, i)));

    /// <summary>Returns the largest value at a sample and at three points between it and the next one.</summary>
    public static double Peak(float[] x, int i)
    {
        var peak = Math.Max(Math.Abs(x[i]), 1e-9);
        if (i < 1 || i + 2 >= x.Length || Math.Max(peak, Math.Abs(x[i + 1])) < 0.4) return peak;
        double a = x[i - 1], b = x[i], c = x[i + 1], d = x[i + 2];
        for (var t = 0.25; t < 1; t += 0.25)
        {
            var between = b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            peak = Math.Max(peak, Math.Abs(between));
        }
        return peak;
    }
}
