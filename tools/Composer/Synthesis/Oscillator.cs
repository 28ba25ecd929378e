/*
 * Produces one sample of a waveform per call, from a phase that runs from 0 to 1 in each period.
 * Next changes that phase, so it must be called on the stored oscillator and not on a copy.
 */
namespace Composer.Synthesis;

public enum Wave { Saw, Pulse, Triangle, Sine, Organ }

/// <summary>Basic waveforms whose corners are rounded, so that high notes don't alias.</summary>
public struct Oscillator(double phase)
{
    double phase = phase;

    public double Next(Wave wave, double step, double width = 0.5)
    {
        phase = Wrap(phase + step);
        return wave switch
        {
            Wave.Saw => 2 * phase - 1 - Corner(phase, step),
            Wave.Pulse => (phase < width ? 1 : -1) + Corner(phase, step) - Corner(Wrap(phase + 1 - width), step),
            Wave.Triangle => 1 - 4 * Math.Abs(phase - 0.5),
            Wave.Organ => 0.6 * Partial(1) + 0.35 * Partial(2) + 0.2 * Partial(3) + 0.1 * Partial(6),
            _ => Partial(1),
        };
    }

    readonly double Partial(int number) => Math.Sin(number * Math.Tau * phase);

    /// <summary>
    /// Subtracts one period at most, so a step has to stay below 1.
    /// </summary>
    static double Wrap(double phase) => phase >= 1 ? phase - 1 : phase;

    /// <summary>
    /// Bends the samples within one step of a jump. For a saw at phase 0, this is -1, so the sample
    /// becomes 0, halfway through the jump.
    /// </summary>
    static double Corner(double t, double step)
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
