/*
 * Builds a mesh from one quad for the image's area and one for each visible tab, then maps the
 * texture across their common bounds. The quads come first because the bounds, and so the UVs,
 * depend on all of them. Nothing is kept between rebuilds, so the shape follows the current area
 * and tab settings.
 */
namespace Quillon.UI.Flow;

/// <summary>Draws a rectangle with tabs that extend beyond its sides. The texture is stretched over the whole shape.</summary>
public class ExtrusionCore : FlowImageCore
{
    public enum RectangleSide { Left = 0, Top = 1, Right = 2, Bottom = 3 }

    public sealed class ExtrusionInfo
    {
        [Authored] public RectangleSide Side;
        /// <summary>The positions at which the tab begins and ends, as fractions of the side from the left or from below.</summary>
        [Authored] public float MinPos, MaxPos;
        [Authored] public float Distance;
        [Authored] public bool Visible = true;
    }

    [Authored] List<ExtrusionInfo> extrusionInfos = [];

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var area = Area;
        var color = Color.ToVertexColor();
        toFill.AddQuad(area.Min, area.Max, color, Vector4.Zero);
        foreach (var tab in extrusionInfos)
        {
            if (!tab.Visible) continue;
            // The axis on which the side runs: 1 is Y, 0 is X. On a 100 by 50 area at the origin,
            // a top tab from 0.25 to 0.5 with distance 10 spans X 25 to 50 and Y 50 to 60.
            var along = tab.Side is RectangleSide.Left or RectangleSide.Right ? 1 : 0;
            var isFar = tab.Side is RectangleSide.Right or RectangleSide.Top;
            Vector2 min = default, max = default;
            min[along] = area.Min[along] + area.Size[along] * tab.MinPos;
            max[along] = area.Min[along] + area.Size[along] * tab.MaxPos;
            var edge = isFar ? area.Max[1 - along] : area.Min[1 - along];
            (min[1 - along], max[1 - along]) = isFar ? (edge, edge + tab.Distance) : (edge - tab.Distance, edge);
            toFill.AddQuad(min, max, color, Vector4.Zero);
        }

        Vector2 low = area.Min, high = area.Max;
        foreach (ref var vertex in toFill.Vertices.Span)
        {
            var at = new Vector2(vertex.Position.X, vertex.Position.Y);
            low = Vector2.Min(low, at);
            high = Vector2.Max(high, at);
        }
        // A flat shape would divide by zero below, so it keeps the zero UVs.
        if (high.X <= low.X || high.Y <= low.Y) return;
        foreach (ref var vertex in toFill.Vertices.Span)
            vertex.UV0 = (new Vector2(vertex.Position.X, vertex.Position.Y) - low) / (high - low);
    }
}
