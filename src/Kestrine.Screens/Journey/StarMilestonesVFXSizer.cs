namespace Kestrine.Screens.Journey;

/// <summary>Scales an effect in proportion to the width of another object on the star road's screen.</summary>
public sealed class StarMilestonesVFXSizer : Component
{
    [Authored] UIRect? sourceRect = null;
    [Authored] SceneObject? toScaleTransform = null;
    /// <summary>The width of <see cref="sourceRect"/> at which the effect has its original size. 0 to never scale the effect.</summary>
    [Authored] float scaleRatio = 0;

    /// <summary>
    /// Sets <see cref="scaleRatio"/> so that the effect keeps its current size while <see cref="sourceRect"/> has its current width.
    /// </summary>
    public void Capture()
    {
        if (sourceRect && toScaleTransform) scaleRatio = sourceRect.Width / toScaleTransform.LocalScale.X;
    }

    protected override void OnLateUpdate()
    {
        if (sourceRect && toScaleTransform && scaleRatio > 0) toScaleTransform.LocalScale = new(sourceRect.Width / scaleRatio);
    }
}
