/*
 * Cuts a section around the image's fill amount to the range 0 to 1, and uses the same limits for
 * the range test and for the stretched sprite it draws.
 */
namespace Quillon.UI.Flow;

/// <summary>Shows a section of a bar, centred on the image's fill amount.</summary>
public class PercentileCore : FlowImageCore
{
    /// <summary>
    /// The values serve as vector indices: 0 for X, 1 for Y.
    /// </summary>
    public enum Directions { Horizontal = 0, Vertical = 1 }

    [Authored] Directions direction;
    [Authored] float sizePercent = 1;
    /// <summary>If set, this rectangle is moved to the middle of the bar's visible section.</summary>
    [Authored] UIRect? percentileLocator;

    float Fill => image ? image.FillAmount : 0;
    public float SizePercent => sizePercent;
    /// <summary>
    /// With a fill of 0.9 and a size of 0.4, the section runs from 0.7 to 1: at an end it gets
    /// shorter instead of moving.
    /// </summary>
    public float MinPercent => Math.Max(Fill - sizePercent / 2, 0);
    public float MaxPercent => Math.Min(Fill + sizePercent / 2, 1);

    public void SetPositionAndSize(float sizePercent, float position)
    {
        this.sizePercent = sizePercent;
        if (image) image.FillAmount = position;
        MarkMesh();
    }

    public bool IsInPercentile(float amount) => MinPercent <= amount && amount <= MaxPercent;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (!image) return;
        var area = image.Rect.Area;
        var axis = (int)direction;
        if (percentileLocator)
        {
            var at = area.Min + area.Size / 2;
            // Follows the fill itself, even where the section is cut short.
            at[axis] = area.Min[axis] + area.Size[axis] * Fill;
            percentileLocator.AnchoredPosition = at;
        }
        if (image.Type == ImageType.Sliced)
            StretchedBar.Add(
                toFill, image, axis, area.Min[axis] + area.Size[axis] * MinPercent, area.Size[axis] * (MaxPercent - MinPercent));
    }
}
