using Vantor.Sound;

namespace Composer.Scores;

/// <summary>The weight of a place in a bar, from the lightest to the heaviest.</summary>
public enum Stress { None, Eighth, Pulse, Half, Bar }

static class MetreExtensions
{
    public static Stress GetStress(this Metre metre, double beat)
    {
        const double Loose = 0.05;
        var within = (beat + 0.001) % metre.BeatsPerBar;
        var pulse = metre.Pulses.Last(pulse => pulse <= within);
        if (within - pulse >= Loose) return Math.Abs((within - pulse) % 0.5 - 0.001) < 0.01 ? Stress.Eighth : Stress.None;
        if (pulse == 0) return Stress.Bar;
        return 2 * pulse == metre.BeatsPerBar ? Stress.Half : Stress.Pulse;
    }
}
