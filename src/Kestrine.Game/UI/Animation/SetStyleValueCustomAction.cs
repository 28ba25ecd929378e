namespace Kestrine.Game.UI.Animation;

/// <summary>Counts a value within its range, as in "2/4", and fills a bar with it.</summary>
public sealed class SetStyleValueCustomAction : LerpCustomAction
{
    [Authored] int valueFrom = 0, valueTo = 0, min = 0, max = 0;
    [Authored] TamberText? text = null;
    [Authored] ImageFillCustomAction? fillAction = null;

    public int ValueFrom { get => valueFrom; set => valueFrom = value; }
    public int ValueTo { get => valueTo; set => valueTo = value; }
    public int Min { get => min; set => min = value; }
    public int Max { get => max; set => max = value; }

    public void Setup(int value, int minVal, int maxVal)
    {
        min = minVal;
        max = maxVal;
        valueFrom = value;
        valueTo = value;
        Show(0);
    }

    protected override void Show(float progress)
    {
        var value = float.Lerp(valueFrom, valueTo, progress);
        text.TrySetUnlocalisedText($"{(int)MathF.Round(value - min)}/{max - min}");
        if (fillAction)
            fillAction.SetFill(min == max ? 0 : Math.Clamp((value - min) / (max - min), 0, 1));
    }
}
