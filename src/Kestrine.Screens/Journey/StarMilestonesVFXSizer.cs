namespace Kestrine.Screens.Journey;

/// <summary>Lets an effect grow with the width of a part of the road's screen.</summary>
public sealed class StarMilestonesVFXSizer : Component
{
    [Authored] UIRect? sourceRect = null;
    [Authored] SceneObject? toScaleTransform = null;
    /// <summary>The width at which the effect has its own size. Without one it stays as it is.</summary>
    [Authored] float scaleRatio = 0;

    /// <summary>Sets the proportion from the part's present width and the effect's present size.</summary>
    public void Capture()
    {
        if (sourceRect && toScaleTransform) scaleRatio = sourceRect.Width / toScaleTransform.LocalScale.X;
    }

    protected override void OnLateUpdate()
    {
        if (sourceRect && toScaleTransform && scaleRatio > 0) toScaleTransform.LocalScale = new(sourceRect.Width / scaleRatio);
    }
}
