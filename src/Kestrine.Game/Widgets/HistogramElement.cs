namespace Kestrine.Game.Widgets;

/// <summary>A row of bars as high as their values.</summary>
public sealed class HistogramElement : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] UIRect? barContainer = null;
    [Authored] UIRect? barPrefab = null;
    [Authored] int numberOfBars = 0;
    [Authored] TamberText? labelLeft = null;
    [Authored] TamberText? labelRight = null;

    readonly List<UIRect> bars = new(32);

    /// <summary>As the template has it.</summary>
    public int GetNumBars() => numberOfBars;

    public void Setup() => Setup(numberOfBars);

    public void Setup(int numberOfBars)
    {
        foreach (UIRect bar in bars) bar.Object.Destroy();
        bars.Clear();
        if (!barPrefab || !barContainer)
        {
            Logger.Warn(barPrefab ? "There was no bar container. Aborting." : "There was no bar prefab. Aborting.");
            return;
        }
        barPrefab.Object.Active = true;
        for (int i = 0; i < numberOfBars; i++)
        {
            UIRect bar = vantorFactory.InstantiateFromPrefab(barPrefab, barContainer.Object)!;
            bar.Object.Name = $"Histogram bar: {i}/{numberOfBars}";
            bar.Height = 0;
            bars.Add(bar);
        }
        barPrefab.Object.Active = false;
    }

    public void SetupLabels(string left, string right)
    {
        if (labelLeft) labelLeft.SetLocalisedText(left);
        if (labelRight) labelRight.SetLocalisedText(right);
    }

    public void UpdateValues(IReadOnlyList<float> values, float maximumValue)
    {
        if (bars.Count == 0)
        {
            Logger.Warn("Haven't setup number of bars - call Setup().");
            return;
        }
        if (values.Count != bars.Count)
            Logger.Warn($"Giving different amount of values ({values.Count}) to the number of bars created ({bars.Count}). Using the first values.");
        if (!barContainer || maximumValue <= 0)
        {
            Logger.Warn(barContainer ? "Maximum value must be greater than 0. Aborting." : "No bar container - cannot work out the size of the bars. Aborting.");
            return;
        }
        float height = barContainer.Height;
        for (int i = 0; i < Math.Min(values.Count, bars.Count); i++) bars[i].Height = height * Math.Clamp(values[i] / maximumValue, 0, 1);
    }
}
