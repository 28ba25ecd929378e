/*
 * Turns one array of band levels into a fixed number of bar levels and passes them to listeners
 * along two paths. The constructor works out once which two bands each bar mixes, so a measurement
 * only has to interpolate. Thread_DataTick fills the output arrays and notifies listeners on the
 * measuring thread, and Tick hands the same arrays out again on its own caller's thread. The
 * arrays are reused, so a listener that wants to keep values must copy them.
 */
using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>
/// Calculates the levels of equaliser bars for all listeners that need the same number of bars. A bar's level is interpolated between the
/// two frequency bands whose middles are nearest to it.
/// </summary>
public class EQListenerData
{
    readonly record struct Blend(int Lower, int Upper, float Fraction);

    readonly ListenerList<IMusicEQChangeListener> eqListeners = new();
    readonly Blend[] blends;
    readonly EQBarData[] barOutputData;
    readonly float[] rawOutputData;
    readonly Curve? curveForMapping;
    int listenerCount;

    /// <param name="bandWidths">For each frequency band, from low to high: its share of the bars.</param>
    public EQListenerData(int numBars, float[] bandWidths, Curve? curveForMapping)
    {
        this.curveForMapping = curveForMapping;
        rawOutputData = new float[numBars];
        barOutputData = new EQBarData[numBars];
        blends = new Blend[numBars];
        for (var i = 0; i < numBars; i++)
        {
            barOutputData[i] = new();
            blends[i] = FindBlend((i + 0.5f) / numBars, bandWidths);
        }
    }

    /// <summary>
    /// Finds the first band whose middle is not below the bar's centre. For widths 1, 1 and 2 the
    /// middles are 0.125, 0.375 and 0.75, so a centre of 0.25 gives bands 0 and 1 with fraction
    /// 0.5. Before the first middle, both indices are 0 and the fraction has no effect.
    /// </summary>
    static Blend FindBlend(float center, float[] bandWidths)
    {
        float total = bandWidths.Sum(), start = 0, previousMiddle = 0;
        for (var band = 0; band < bandWidths.Length; band++)
        {
            var middle = start + bandWidths[band] / total / 2;
            if (center <= middle)
                return new(Math.Max(band - 1, 0), band, (center - previousMiddle) / Math.Max(middle - previousMiddle, 1e-6f));
            start += bandWidths[band] / total;
            previousMiddle = middle;
        }
        // A centre beyond the last middle takes the last band's level unchanged.
        return new(bandWidths.Length - 1, bandWidths.Length - 1, 0);
    }

    public bool HasListeners => listenerCount > 0;

    public void AddListener(IMusicEQChangeListener listener)
    {
        lock (eqListeners) eqListeners.Add(listener);
        listenerCount++;
    }

    public void RemoveListener(IMusicEQChangeListener listener)
    {
        lock (eqListeners)
            if (eqListeners.Remove(listener)) listenerCount--;
    }

    /// <summary>
    /// Runs only during a measurement and not in the constructor, so an override may use fields
    /// that its own constructor fills.
    /// </summary>
    protected virtual float GetLevel(int bar, float[] levels)
    {
        (var lower, var upper, var fraction) = blends[bar];
        return float.Lerp(levels[lower], levels[upper], fraction);
    }

    /// <summary>Called on the equaliser's thread.</summary>
    public void Thread_DataTick(float[] levels)
    {
        for (var i = 0; i < blends.Length; i++)
        {
            var level = GetLevel(i, levels);
            if (curveForMapping != null) level = curveForMapping.Evaluate(level);
            rawOutputData[i] = level;
            barOutputData[i].Value = level;
        }
        lock (eqListeners) foreach (var listener in eqListeners) listener.Thread_EqDataUpdated(rawOutputData);
    }

    public void Tick()
    {
        lock (eqListeners) foreach (var listener in eqListeners) listener.MusicEQChanged(barOutputData, rawOutputData);
    }
}
