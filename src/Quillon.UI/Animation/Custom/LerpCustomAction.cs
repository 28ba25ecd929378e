namespace Quillon.UI.Animation.Custom;

/// <summary>An action that can show any moment of its animation. Before the sequence plays, it shows the start.</summary>
public abstract class LerpCustomAction : UIAnimCustomActionComponent
{
    public override void ResetToCache() => Show(0);
    public override void PrepareState() => Show(0);
    public override void PerformAction(float easedValue) => Show(Math.Clamp(easedValue, 0, 1));

    /// <param name="progress">The progress, which is always between 0 and 1, even if the ease overshoots.</param>
    protected abstract void Show(float progress);
}
