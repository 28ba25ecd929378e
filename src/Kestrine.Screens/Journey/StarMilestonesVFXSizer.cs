namespace Kestrine.Screens.Journey;

/// <summary>Lets an effect grow with the width of a part of the road's screen.</summary>
public sealed class StarMilestonesVFXSizer : Component
{
    [Authored] UIRect? sourceRect = null;
    [Authored] SceneObject? toScaleTransform = null;
    /// <summary>The width at which the effect has its own size. Without one it stays as it is.</summary>
    [Authored] float scaleRatio = 0;

    /// <summary>Takes both as they are now for the right proportion.</summary>
    public void Capture()
    {
        if (sourceRect && toScaleTransform) scaleRatio = sourceRect.Width / toScaleTransform.LocalScale.X;
    }

    protected override void OnLateUpdate()
    {
        if (sourceRect && toScaleTransform && scaleRatio > 0) toScaleTransform.LocalScale = new(sourceRect.Width / scaleRatio);
    }
}
