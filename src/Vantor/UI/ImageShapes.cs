/*
 * Turns an area, a colour, sprite UVs and borders into quads or triangles that it appends to the
 * caller's mesh builder. Nothing is kept between calls, so a result depends only on the arguments.
 * Image.Populate picks the entry point by image type; it has already shrunk the borders to fit and
 * left out empty areas. Sliced and tiled images share a 3 × 3 split into corners, sides and
 * middle, and tiling falls back to slicing. Partial fills become either one cropped quad or a fan
 * of triangles around a hub.
 */
namespace Vantor.UI;

/// <summary>Builds the mesh of each type of image. UVs and borders are given as left, bottom, right, top.</summary>
static class ImageShapes
{
    /// <summary>If more tiles than this were needed, the sprite is stretched instead.</summary>
    const int MaxTiles = 4096;

    /// <summary>
    /// Cuts the area at its borders and the sprite at the matching UVs, then pairs the cells one to
    /// one. Corners thus keep their border size, while sides and middle stretch to take up the
    /// rest.
    /// </summary>
    public static void AddSliced(MeshBuilder mesh, Rect area, Color color, Vector4 outer, Vector4 inner, Vector4 border, bool center)
    {
        Span<float> x = [area.X, area.X + border.X, area.Max.X - border.Z, area.Max.X];
        Span<float> y = [area.Y, area.Y + border.Y, area.Max.Y - border.W, area.Max.Y];
        Span<float> u = [outer.X, inner.X, inner.Z, outer.Z];
        Span<float> v = [outer.Y, inner.Y, inner.W, outer.W];
        for (var i = 0; i < 3; i++)
        {
            for (var k = 0; k < 3; k++)
            {
                // A border of 0 gives a column or row without extent, which adds no quad.
                if (i == 1 && k == 1 && !center || x[i + 1] <= x[i] || y[k + 1] <= y[k]) continue;
                mesh.AddQuad(new(x[i], y[k]), new(x[i + 1], y[k + 1]), color, new(u[i], v[k], u[i + 1], v[k + 1]));
            }
        }
    }

    /// <summary>Repeats the sprite's middle in both directions, and each side along its length. Corners are drawn once.</summary>
    public static void AddTiled(
        MeshBuilder mesh, Rect area, Color color, Vector4 outer, Vector4 inner, Vector4 border, Vector2 tile, bool center)
    {
        // The size of one repeat is the sprite's middle alone, since its borders are drawn
        // separately.
        var step = tile - new Vector2(border.X + border.Z, border.Y + border.W);
        var middle = area.Size - new Vector2(border.X + border.Z, border.Y + border.W);
        // A step of 0 or less would keep Repeat from ever reaching the far edge. The count is that
        // of the middle: 1000 × 1000 units with a step of 10 need 100 × 100 = 10000 tiles, so the
        // sprite is stretched.
        if (step.X <= 0 || step.Y <= 0 || MathF.Ceiling(middle.X / step.X) * MathF.Ceiling(middle.Y / step.Y) > MaxTiles)
        {
            AddSliced(mesh, area, color, outer, inner, border, center);
            return;
        }

        for (var i = 0; i < 3; i++)
        {
            for (var k = 0; k < 3; k++)
            {
                if (i == 1 && k == 1 && !center) continue;
                var (left, right, u0, u1) = Part(i, area.X, area.Max.X, border.X, border.Z, outer.X, inner.X, inner.Z, outer.Z);
                var (bottom, top, v0, v1) = Part(k, area.Y, area.Max.Y, border.Y, border.W, outer.Y, inner.Y, inner.W, outer.W);
                if (right <= left || top <= bottom) continue;

                // Across a border, the step equals the full thickness, so Repeat makes one pass
                // there; corners get one quad.
                var size = new Vector2(i == 1 ? step.X : right - left, k == 1 ? step.Y : top - bottom);
                Repeat(mesh, new(left, bottom), new(right, top), size, color, new(u0, v0, u1, v1));
            }
        }
    }

    static (float From, float To, float UV0, float UV1) Part(
        int part, float min, float max, float low, float high, float a, float b, float c, float d) => part switch
    {
        0 => (min, min + low, a, b),
        1 => (min + low, max - high, b, c),
        _ => (max - high, max, c, d),
    };

    static void Repeat(MeshBuilder mesh, Vector2 min, Vector2 max, Vector2 step, Color color, Vector4 uv)
    {
        // The tolerance prevents a sliver of a tile where rounding leaves the last step just short
        // of the edge.
        for (var y = min.Y; y < max.Y - 0.001f; y += step.Y)
        {
            for (var x = min.X; x < max.X - 0.001f; x += step.X)
            {
                var end = Vector2.Min(new(x + step.X, y + step.Y), max);
                // The last tile is cropped, not squeezed: a width of 250 with a step of 100 gives
                // shares of 1, 1 and 0.5, and the UVs are cut to the same shares.
                var shown = (end - new Vector2(x, y)) / step;
                mesh.AddQuad(new(x, y), end, color, new(uv.X, uv.Y, float.Lerp(uv.X, uv.Z, shown.X), float.Lerp(uv.Y, uv.W, shown.Y)));
            }
        }
    }

    public static void AddFilled(
        MeshBuilder mesh, Rect area, Color color, Vector4 uv, FillMethod method, int origin, bool clockwise, float amount)
    {
        if (amount <= 0) return;
        if (amount >= 1)
        {
            mesh.AddQuad(area.Min, area.Max, color, uv);
            return;
        }
        if (method <= FillMethod.Vertical)
        {
            // Position and UV use the same fractions, so the picture is uncovered in place.
            // Horizontal from origin 1 with amount 0.25 draws x from 0.75 to 1.
            Vector2 from = Vector2.Zero, to = Vector2.One;
            var axis = method == FillMethod.Horizontal ? 0 : 1;
            if (origin == 0) to[axis] = amount;
            else from[axis] = 1 - amount;
            mesh.AddQuad(area.Min + from * area.Size, area.Min + to * area.Size, color,
                new(float.Lerp(uv.X, uv.Z, from.X), float.Lerp(uv.Y, uv.W, from.Y), float.Lerp(uv.X, uv.Z, to.X),
                    float.Lerp(uv.Y, uv.W, to.Y)));
            return;
        }

        // Builds a fan around a centre. Angles are measured as if the area were square, so that the fan reaches a corner at the same fill
        // amount in every image.
        var (center, reach, start, sweep) = GetFan(method, origin & 3, clockwise);
        var turn = clockwise ? -1 : 1;
        var end = start + turn * sweep * amount;
        var hub = AddPoint(mesh, area, color, uv, center);
        var last = AddPoint(mesh, area, color, uv, center + reach * OnSquare(start));
        // Corners lie at 45° plus multiples of 90°; this is the first one strictly beyond the
        // start in the turning direction. From 90°, it is 45° clockwise and 135°
        // counter-clockwise.
        var corner = clockwise ? MathF.Ceiling((start - 45) / 90) * 90 - 45 : MathF.Floor((start - 45) / 90) * 90 + 135;
        // Each corner passed needs its own point, or the fan's edge would cut across it. Radial360
        // from -90° to 90° counter-clockwise visits -45° and 45°, then ends at 90°.
        for (; (end - corner) * turn > 0.001f; corner += 90 * turn) Turn(corner);
        Turn(end);

        void Turn(float angle)
        {
            var next = AddPoint(mesh, area, color, uv, center + reach * OnSquare(angle));
            // Swapping the last two points gives the triangles the same winding in both
            // directions.
            if (clockwise) mesh.AddTriangle(hub, last, next);
            else mesh.AddTriangle(hub, next, last);
            last = next;
        }
    }

    /// <summary>
    /// Returns the shape of a radial fill: its centre and reach in fractions of the area, and its angles in degrees, counter-clockwise from
    /// the right.
    /// </summary>
    static (Vector2 Center, Vector2 Reach, float Start, float Sweep) GetFan(FillMethod method, int origin, bool clockwise)
    {
        if (method == FillMethod.Radial360) return (new(0.5f), new(0.5f), origin * 90 - 90, 360);
        if (method == FillMethod.Radial180)
        {
            // The hub is the middle of a side and faces inwards. Origin 0 clockwise starts at 90 +
            // 90 = 180°, the left, and sweeps over the top to 0°.
            var (center, facing) = origin switch
            {
                0 => (new Vector2(0.5f, 0), 90f), 1 => (new(0, 0.5f), 0), 2 => (new(0.5f, 1), -90), _ => (new(1, 0.5f), 180),
            };
            Vector2 reach = origin % 2 == 0 ? new(0.5f, 1) : new(1, 0.5f);
            return (center, reach, facing + (clockwise ? 90 : -90), 180);
        }

        // The hub is a corner, and the angle is its diagonal into the area; starting 45° to one
        // side of it makes the sweep cover exactly the quarter between two edges.
        var (corner, middle) = origin switch
        {
            0 => (Vector2.Zero, 45f), 1 => (Vector2.UnitY, -45), 2 => (Vector2.One, -135), _ => (Vector2.UnitX, 135),
        };
        return (corner, Vector2.One, middle + (clockwise ? 45 : -45), 90);
    }

    static Vector2 OnSquare(float degrees)
    {
        // Dividing by the larger component moves the point from the circle to the square from -1
        // to 1: 45° gives (1, 1), 30° about (1, 0.58). The divisor can't be 0, as sine and cosine
        // never vanish together.
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new Vector2(cos, sin) / Math.Max(MathF.Abs(cos), MathF.Abs(sin));
    }

    static int AddPoint(MeshBuilder mesh, Rect area, Color color, Vector4 uv, Vector2 at) =>
        mesh.Add(new(area.Min + area.Size * at, 0), color, new(float.Lerp(uv.X, uv.Z, at.X), float.Lerp(uv.Y, uv.W, at.Y)));
}
