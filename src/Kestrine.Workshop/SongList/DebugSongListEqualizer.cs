using Kestrine.Game.Sound;

namespace Kestrine.Workshop.SongList;

/// <summary>An equaliser of the music: bars from low to high frequencies.</summary>
public sealed class DebugSongListEqualizer : Component, IMusicEQChangeListener
{
    const int None = -1;

    [Inject] readonly IMusicEQController musicEQController = null!;

    /// <summary>The bar from which all others are copied. Inactive in the template.</summary>
    [Authored] UIRect barPrefab = null!;
    /// <summary>The number of bars, or -1 for none. May change at any time.</summary>
    [Authored] public int numBars = 32;

    readonly List<UIRect> bars = [];
    int numBarsCreated = None;

    protected override void OnUpdate()
    {
        if (numBars != numBarsCreated) RecreateEQ();
    }

    void RecreateEQ()
    {
        Cleanup();
        numBarsCreated = numBars;
        if (numBars == None) return;

        musicEQController.AddListener(numBars, this);
        for (var i = 0; i < numBars; i++)
        {
            var bar = barPrefab.Object.Instantiate(Object);
            bar.Active = true;
            var rect = bar.Rect!;
            bars.Add(rect);

            rect.AnchorMin = new(i / (float)numBars, 0);
            rect.AnchorMax = new((i + 0.7f) / numBars, 0);
            rect.Pivot = new(0.5f, 0);
            rect.SizeDelta = default;
            rect.AnchoredPosition = default;
        }
    }

    void Cleanup()
    {
        if (numBarsCreated != None) musicEQController.RemoveListener(numBarsCreated, this);
        foreach (var bar in bars) bar.Object.Destroy();
        bars.Clear();
    }

    protected override void OnDestroyed() => Cleanup();

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        for (var i = 0; i < Math.Min(bars.Count, eqBarDataValues.Length); i++)
            bars[i].SizeDelta = new(0, eqBarDataValues[i].Value * Rect.Height);
    }
}
