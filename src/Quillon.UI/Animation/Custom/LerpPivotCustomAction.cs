/*
 * Moves a rectangle's pivot from one point to another, driven by the progress that the base class
 * passes to Show.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class LerpPivotCustomAction : LerpCustomAction
{
    [Authored] Vector2 from = default, to = default;
    [Authored] UIRect? target = null;

    public Vector2 From { get => from; set => from = value; }
    public Vector2 To { get => to; set => to = value; }

    public void Setup(Vector2 to)
    {
        from = to;
        this.to = to;
    }

    /// <summary>
    /// Shows the start at once, so that the target doesn't keep its old pivot until the sequence is
    /// prepared.
    /// </summary>
    public void Setup(Vector2 from, Vector2 to)
    {
        this.from = from;
        this.to = to;
        Show(0);
    }

    protected override void Show(float progress)
    {
        if (target)
            target.Pivot = Vector2.Lerp(from, to, progress);
    }
}
