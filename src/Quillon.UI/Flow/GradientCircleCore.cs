/*
 * Builds the shape from angular segments, each cut into bands at the gradient's colour keys. A
 * rebuild first refills the list of band edges, then adds four vertices for each cell and has the
 * arc close them into a quad. Vertex colours are the gradient's colour times the image's.
 */
namespace Quillon.UI.Flow;

/// <summary>Draws a disc, a ring or a part of one, with a gradient from the inside to the outside.</summary>
public class GradientCircleCore : FlowImageCore
{
    [Authored] float innerOffset, innerRadius;
    [Authored] int segments = 30;
    [Authored] float segmentSize = 360;
    [Authored] Gradient? gradient;
    [Authored] bool flipGradient;
    /// <summary>The positions of the gradient's colours, from 0 to 1. Between each two of them, one ring is drawn.</summary>
    readonly List<float> rValues = [];

    public Gradient? Gradient => gradient;

    public void SetGradient(Gradient? gradient)
    {
        this.gradient = gradient;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var size = Size;
        if (size.X <= 0) return;
        gradient ??= new();
        FindBands(gradient);
        var uv = Sprite is { } sprite && sprite ? sprite.OuterUV : new(0, 0, 1, 1);
        var sweep = float.DegreesToRadians(segmentSize);
        var arc = new Arc(toFill, size, innerOffset, sweep / 2, Color);
        for (var i = 0; i < segments; i++)
        {
            var a = sweep * i / segments;
            // The next segment computes its start with the same formula, so the two meet at
            // exactly the same angle.
            var b = sweep * (i + 1) / segments;
            for (var band = 0; band + 1 < rValues.Count; band++)
            {
                var near = rValues[band];
                var far = rValues[band + 1];
                var first = Add(near, a);
                Add(far, a);
                Add(far, b);
                Add(near, b);
                arc.CloseQuad(first);
            }
        }

        int Add(float time, float angle)
        {
            var color = (gradient.Evaluate(flipGradient ? 1 - time : time) * Color).ToVertexColor();
            // The inner radius is a fraction of the outer one: at 0.5 and a width of 200, time 0.5
            // gives 100 * 0.75 = 75.
            var at = arc.PointAt(size.X / 2 * float.Lerp(innerRadius, 1, time), angle);
            return (arc with { Color = color }).Add(at, UVSetsExtensions.MapFlat(uv, at, size));
        }
    }

    /// <summary>
    /// Needs at least one colour key, and ascending times. Keys at 0.2 and 0.7 give the edges 0,
    /// 0.2, 0.7 and 1, hence three bands.
    /// </summary>
    void FindBands(Gradient gradient)
    {
        rValues.Clear();
        var keys = gradient.ColorKeys;
        if (keys[0].Time > 0) rValues.Add(0);
        for (var i = 0; i < keys.Count; i++) rValues.Add(keys[i].Time);
        if (keys[keys.Count - 1].Time < 1) rValues.Add(1);
    }
}
