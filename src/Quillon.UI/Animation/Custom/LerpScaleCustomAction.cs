/*
 * Scales an object from one size to another, driven by the progress that the base class passes to
 * Show.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class LerpScaleCustomAction : LerpCustomAction
{
    /// <summary>
    /// With these defaults, the object has no size at the start and grows to its full scale.
    /// </summary>
    [Authored] Vector3 from = default, to = Vector3.One;
    [Authored] SceneObject? scaleTransform = null;

    public Vector3 From { get => from; set => from = value; }
    public Vector3 To { get => to; set => to = value; }

    public void Setup(Vector3 to)
    {
        from = to;
        this.to = to;
    }

    public void Setup(Vector3 from, Vector3 to)
    {
        this.from = from;
        this.to = to;
        // Applies the start scale now, rather than when the sequence is next prepared or played.
        Show(0);
    }

    protected override void Show(float progress)
    {
        if (scaleTransform)
            scaleTransform.LocalScale = Vector3.Lerp(from, to, progress);
    }
}
