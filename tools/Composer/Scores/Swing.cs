namespace Composer.Scores;

/// <summary>Makes the first half of each pair (of eighths or sixteenths) longer than the second.</summary>
public readonly record struct Swing(double Pair, double Share)
{
    public double Apply(double beat)
    {
        double start = Math.Floor(beat / Pair + 1e-9) * Pair, phase = Math.Max(0, (beat - start) / Pair);
        return start + Pair * (phase < 0.5 ? phase * 2 * Share : Share + (phase - 0.5) * 2 * (1 - Share));
    }
}
