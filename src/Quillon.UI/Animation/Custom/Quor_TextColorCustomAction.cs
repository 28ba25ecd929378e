namespace Quillon.UI.Animation.Custom;

public sealed class Quor_TextColorCustomAction : UIAnimCustomActionComponent
{
    [Authored] TextLabel? txt = null;
    /// <summary>The colour at the start. Before the sequence plays, it is replaced by the text's own colour.</summary>
    [Authored] Color fromColor = Color.White;
    [Authored] Color toColor = Color.White;

    public override void CacheValues()
    {
        if (txt)
            fromColor = txt.Color;
    }

    public override void ResetToCache() => Show(fromColor);
    public override void PrepareState() { }
    public override void PerformAction(float easedValue) => Show(Color.Lerp(fromColor, toColor, Math.Clamp(easedValue, 0, 1)));

    void Show(Color colour)
    {
        if (txt) txt.Color = colour;
    }
}
