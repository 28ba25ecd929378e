using System.Buffers;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Vantor.Text;

/// <summary>
/// Converts an outline into distances to its edge, which are measured exactly from the curves. 255 is far inside, 0 far outside.
/// </summary>
static class DistanceField
{
    readonly record struct Segment(Vector2 From, Vector2 To);

    [ThreadStatic] static List<Segment>? segments;

    /// <summary>
    /// Writes each pixel's distance to the outline, up to <paramref name="range"/>, in rows from the bottom up. The outline's coordinates
    /// are in pixels.
    /// </summary>
    public static void Write(SKPath outline, Span<byte> into, int width, int height, float range)
    {
        var segments = DistanceField.segments ??= [];
        segments.Clear();
        // Overlapping parts must be joined: they would cause edges inside the letter.
        using var simple = outline.Simplify() ?? new SKPath(outline);
        Flatten(simple, segments);

        var nearest = ArrayPool<float>.Shared.Rent(width * height);
        var squares = nearest.AsSpan(0, width * height);
        squares.Fill(range * range);
        foreach (var s in segments) Measure(s, squares, width, height, range);

        for (var y = 0; y < height; y++)
        {
            var row = into.Slice(y * width, width);
            row.Clear();
            // Each edge that crosses the row switches everything to its right between inside and outside.
            foreach (var s in segments)
            {
                var middle = y + 0.5f;
                if (s.From.Y <= middle == s.To.Y <= middle) continue;
                var x = s.From.X + (middle - s.From.Y) / (s.To.Y - s.From.Y) * (s.To.X - s.From.X);
                var first = Math.Max((int)MathF.Ceiling(x - 0.5f), 0);
                if (first < width) row[first] ^= 1;
            }
            byte inside = 0;
            for (var x = 0; x < width; x++)
            {
                inside ^= row[x];
                var distance = MathF.Sqrt(squares[y * width + x]) / range;
                row[x] = (byte)MathF.Round(127.5f + (inside != 0 ? distance : -distance) * 127.5f);
            }
        }
        ArrayPool<float>.Shared.Return(nearest);
    }

    // The method is optimised from the start, since it mostly runs while the game starts, before the runtime would optimise it.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Measure(Segment s, Span<float> squares, int width, int height, float range)
    {
        Vector2 min = Vector2.Min(s.From, s.To) - new Vector2(range), max = Vector2.Max(s.From, s.To) + new Vector2(range);
        int left = Math.Max((int)min.X, 0), right = Math.Min((int)max.X, width - 1);
        int bottom = Math.Max((int)min.Y, 0), top = Math.Min((int)max.Y, height - 1);
        float wayX = s.To.X - s.From.X, wayY = s.To.Y - s.From.Y, scale = 1 / Math.Max(wayX * wayX + wayY * wayY, 1e-9f);

        for (var y = bottom; y <= top; y++)
        {
            var row = squares.Slice(y * width, right + 1);
            var atY = y + 0.5f - s.From.Y;
            for (var x = left; x < row.Length; x++)
            {
                var atX = x + 0.5f - s.From.X;
                var along = Math.Min(Math.Max((atX * wayX + atY * wayY) * scale, 0), 1);
                float offX = atX - wayX * along, offY = atY - wayY * along;
                row[x] = Math.Min(row[x], offX * offX + offY * offY);
            }
        }
    }

    static void Flatten(SKPath path, List<Segment> into)
    {
        Span<SKPoint> p = stackalloc SKPoint[4];
        using var verbs = path.CreateIterator(true);
        for (var verb = verbs.Next(p); verb != SKPathVerb.Done; verb = verbs.Next(p))
        {
            Vector2 a = p[0], b = p[1], c = p[2], d = p[3];
            switch (verb)
            {
                case SKPathVerb.Line: into.Add(new(a, b)); break;
                case SKPathVerb.Quad: Curve(a, a + (b - a) * (2 / 3f), c + (b - c) * (2 / 3f), c, into); break;
                case SKPathVerb.Conic: Curve(a, a + (b - a) * (2 / 3f), c + (b - c) * (2 / 3f), c, into); break;
                case SKPathVerb.Cubic: Curve(a, b, c, d, into); break;
            }
        }
    }

    static void Curve(Vector2 a, Vector2 b, Vector2 c, Vector2 d, List<Segment> into)
    {
        var bend = Math.Max((a - 2 * b + c).Length(), (b - 2 * c + d).Length());
        // This number of lines is enough to stay within a twelfth of a pixel of the curve.
        var steps = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(bend * 9)), 1, 24);
        var last = a;
        for (var i = 1; i <= steps; i++)
        {
            float t = (float)i / steps, u = 1 - t;
            var next = u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
            into.Add(new(last, next));
            last = next;
        }
    }
}
