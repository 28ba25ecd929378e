/*
 * Builds a row of bars by cloning a prefab into a container, then sizes them by values. Setup has
 * to run before UpdateValues, because the bars list it fills decides how many values can be drawn.
 * Setup can be repeated: it replaces the earlier bars, and the new ones start with no height. A
 * missing prefab or container gives a warning instead of an exception.
 */
namespace Kestrine.Game.Widgets;

/// <summary>A row of bars that are as high as their values.</summary>
public sealed class HistogramElement : Component
{
    [Authored] UIRect? barContainer = null;
    [Authored] UIRect? barPrefab = null;
    [Authored] int numberOfBars = 10;
    [Authored] TamberText? labelLeft = null;
    [Authored] TamberText? labelRight = null;

    readonly List<UIRect> bars = new(32);

    /// <summary>Returns the number of bars that the template asks for.</summary>
    public int GetNumBars() => numberOfBars;

    public void Setup() => Setup(numberOfBars);

    public void Setup(int count)
    {
        foreach (var bar in bars) bar.Object.Destroy();
        bars.Clear();

        if (!barPrefab)
        {
            Logger.Warn("There was no bar prefab. Aborting.");
            return;
        }
        if (!barContainer)
        {
            Logger.Warn("There was no bar container. Aborting.");
            return;
        }

        // Active only while it is copied, then hidden so that the prefab itself doesn't show as an
        // extra bar.
        barPrefab.Object.Active = true;
        for (var i = 0; i < count; i++)
        {
            var bar = barPrefab.Object.Instantiate(barContainer.Object);
            bar.Name = $"Histogram bar: {i}/{count}";
            bar.Rect!.SetSize(1, 0);
            bars.Add(bar.Rect);
        }
        barPrefab.Object.Active = false;
    }

    public void SetupLabels(string left, string right)
    {
        if (labelLeft) labelLeft.SetLocalisedText(left);
        if (labelRight) labelRight.SetLocalisedText(right);
    }

    /// <param name="maximumValue">The value at which a bar fills the whole height.</param>
    public void UpdateValues(IReadOnlyList<float> values, float maximumValue)
    {
        if (bars.Count == 0)
        {
            Logger.Warn("Haven't setup number of bars - call Setup().");
            return;
        }
        // Only a warning: surplus values are ignored, and bars without a value keep their height.
        if (values.Count != bars.Count)
            Logger.Warn(
                $"Giving different amount of values ({values.Count}) to the number of bars created ({bars.Count}). Using the first values.");
        if (!barContainer)
        {
            Logger.Warn("No bar container - cannot work out the size of the bars. Aborting.");
            return;
        }
        if (maximumValue <= 0)
        {
            Logger.Warn("Maximum value must be greater than 0. Aborting.");
            return;
        }

        // In a container 200 high with a maximum of 50, a value of 20 gives a height of 80. Values
        // above 50 fill the container, and negative ones give 0.
        for (var i = 0; i < Math.Min(values.Count, bars.Count); i++)
            bars[i].SetSize(1, barContainer.Height * Math.Clamp(values[i] / maximumValue, 0, 1));
    }
}
