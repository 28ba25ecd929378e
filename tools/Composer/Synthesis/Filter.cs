namespace Composer.Synthesis;

/// <summary>A state variable filter that stays stable while its cutoff moves.</summary>
public struct Filter
{
    double low, band, g, k, a1, a2, a3;
    double high;

    public void Set(double cutoff, double resonance)
    {
        g = Math.Tan(Math.PI * Math.Clamp(cutoff, 15, 21000) / Stereo.Rate);
        k = 1 / Math.Max(0.3, resonance);
        a1 = 1 / (1 + g * (g + k));
        a2 = g * a1;
        a3 = g * a2;
    }

    (double Low, double Band) Step(double input)
    {
        var v3 = input - low;
        var v1 = a1 * band + a2 * v3;
        var v2 = low + a2 * band + a3 * v3;
        band = 2 * v1 - band;
        low = 2 * v2 - low;
        high = input - k * v1 - v2;
        return (v2, v1);
    }

    public double LowPass(double input) => Step(input).Low;
    public double BandPass(double input) => Step(input).Band * k;

    public double HighPass(double input)
    {
        Step(input);
        return high;
    }
}
