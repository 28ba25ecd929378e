namespace Quillon.UI.Animation.Custom;

/// <summary>Animates an image's fill amount between levels, which needn't be equally far apart on the image.</summary>
public sealed class StyleLevelFillCustomAction : LerpCustomAction
{
    [Authored] int levelFrom = 0, levelTo = 0;
    [Authored] Image? fill = null;
    /// <summary>The image's fill amount at each whole level.</summary>
    [Authored] float[] fillFractionPerLevel = [];

    public int LevelFrom { get => levelFrom; set => levelFrom = value; }
    public int LevelTo { get => levelTo; set => levelTo = value; }

    protected override void Show(float progress) => SetLevel(float.Lerp(levelFrom, levelTo, progress));

    public void SetLevel(float level) => SetFill(ConvertLevelToFillAmount(level));

    public void SetFill(float amount)
    {
        if (fill)
            fill.FillAmount = amount;
    }

    public float ConvertLevelToFillAmount(float level)
    {
        if (fillFractionPerLevel.Length < 2) return fillFractionPerLevel.FirstOrDefault();
        var i = Math.Clamp((int)level, 0, fillFractionPerLevel.Length - 2);
        return float.Lerp(fillFractionPerLevel[i], fillFractionPerLevel[i + 1], Math.Clamp(level - i, 0, 1));
    }
}
