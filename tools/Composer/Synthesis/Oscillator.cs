namespace Composer.Synthesis;

public enum Wave { Saw, Pulse, Triangle, Sine, Organ }

/// <summary>Basic waveforms whose corners are rounded, so that high notes don't alias.</summary>
public struct Oscillator(double phase)
{
    private double phase = phase;

    public double Next(Wave wave, double step, double width = 0.5)
    {
        phase += step;
        if (phase >= 1) phase -= 1;
        return wave switch
        {
            Wave.Saw => 2 * phase - 1 - Corner(phase, step),
            Wave.Pulse => (phase < width ? 1 : -1) + Corner(phase, step) - Corner(phase + 1 - width is var p && p >= 1 ? p - 1 : p, step),
            Wave.Triangle => 1 - 4 * Math.Abs(phase - 0.5),
            Wave.Organ => 0.6 * Math.Sin(Math.Tau * phase) + 0.35 * Math.Sin(2 * Math.Tau * phase) + 0.2 * Math.Sin(3 * Math.Tau * phase) + 0.1 * Math.Sin(6 * Math.Tau * phase),
            _ => Math.Sin(Math.Tau * phase),
        };
    }

    private static double Corner(double t, double step)
    {
        if (t < step)
        {
            t /= step;
            return t + t - t * t - 1;
        }
        if (t > 1 - step)
        {
            t = (t - 1) / step;
            return t * t + t + t + 1;
        }
        return 0;
    }
}
