namespace Kestrine.Play.Stage;

/// <summary>
/// Calculates a bar's level without interpolation, as the average of the bands that it covers. The bands are weighted by their shares of
/// the bar.
/// </summary>
public sealed class EQListenerData_SimpleFlat : EQListenerData
{
    readonly float[][] shares;

    public EQListenerData_SimpleFlat(int numBars, float[] bandWidths) : base(numBars, bandWidths, null)
    {
        var total = bandWidths.Sum();
        shares = new float[numBars][];
        for (var bar = 0; bar < numBars; bar++)
        {
            shares[bar] = new float[bandWidths.Length];
            float start = 0;
            for (var band = 0; band < bandWidths.Length; band++)
            {
                var end = start + bandWidths[band] / total * numBars;
                shares[bar][band] = Math.Max(0, Math.Min(end, bar + 1) - Math.Max(start, bar));
                start = end;
            }
        }
    }

    protected override float GetLevel(int bar, float[] levels)
    {
        float level = 0;
        for (var band = 0; band < levels.Length; band++) level += levels[band] * shares[bar][band];
        return level;
    }
}
