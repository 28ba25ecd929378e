namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>The outline of a ribbon with round corners. It is as long as its path. All lengths are in tile widths.</summary>
/// <param name="FrontLength">The length of the first section, which keeps its shape.</param>
/// <param name="EndLength">The length of the last section, which keeps its shape.</param>
readonly record struct RibbonOutline(float HalfWidth, float Radius, int LastSection, float FrontLength, float EndLength);

/// <summary>A line all around a ribbon. Inset is its distance from the outline; if negative, the line lies outside.</summary>
/// <param name="Up">0 if the ribbon's surface is vertical at this line, and 1 if it is horizontal.</param>
readonly record struct RibbonLine(float Inset, float Height, float Up, Color Color)
{
    public static RibbonLine Between(RibbonLine a, RibbonLine b, float at) =>
        new(
            float.Lerp(a.Inset, b.Inset, at), float.Lerp(a.Height, b.Height, at), float.Lerp(a.Up, b.Up, at),
            Color.Lerp(a.Color, b.Color, at));
}

/// <summary>
/// Builds a ribbon's surface from strips between its <see cref="RibbonLine"/>s. Each vertex stores its section of the path and its position
/// in this section, and a shader places it on the path. The normals' x points along the path, and their z to its left.
/// </summary>
sealed class RibbonMesh(RibbonOutline outline, float depthValue, params RibbonLine[] lines)
{
    const int StepsBetweenLines = 3, StepsAfterThem = 5;

    readonly Mesh mesh = new() { Bounds = new(Vector3.Zero, new(1000)) };

    float Reach => Math.Max(0, -lines[0].Inset);

    public Mesh Build(float tileWidth)
    {
        AddEnd(section: 0, isFront: true);
        for (var section = 1; section < outline.LastSection; section++) AddRow(section, 1, outline.Radius, lines.Length, 0);
        AddEnd(outline.LastSection, isFront: false);
        foreach (ref var vertex in mesh.Vertices.Span) vertex.Position *= tileWidth;
        mesh.Apply();
        return mesh;
    }

    /// <summary>Adds the rows of vertices for one end of the ribbon: the part with the round corners.</summary>
    void AddEnd(int section, bool isFront)
    {
        int crossing = (lines.Length - 1) * StepsBetweenLines, count = crossing + StepsAfterThem;
        for (var i = 0; i <= count; i++)
        {
            var step = isFront ? i : count - i;
            float crossed = Math.Min(step, crossing) / (float)StepsBetweenLines,
                after = Math.Max(0, step - crossing) / (float)StepsAfterThem;
            float from = GetLineAt(crossed).Inset, at = from + (outline.Radius - from) * after * after;
            var along = (at + Reach) / ((isFront ? outline.FrontLength : outline.EndLength) + Reach);
            if (isFront) AddRow(section, along, at, crossed, direction: -1);
            else AddRow(section, 1 - along, at, crossed, direction: 1);
        }
    }

    RibbonLine GetLineAt(float crossed)
    {
        var line = Math.Min((int)crossed, lines.Length - 1);
        return RibbonLine.Between(lines[line], lines[Math.Min(line + 1, lines.Length - 1)], crossed - line);
    }

    /// <param name="at">The row's distance from the ribbon's end.</param>
    /// <param name="crossed">The number of lines between the ribbon's end and the row. Fractional for a row between two lines.</param>
    void AddRow(int section, float along, float at, float crossed, int direction)
    {
        int first = mesh.Vertices.Count, count = lines.Length * 2;
        for (var i = 0; i < count; i++)
        {
            var isLeft = i < lines.Length;
            var number = isLeft ? i : count - 1 - i;
            var line = number < crossed ? lines[number] : GetLineAt(crossed);
            var radius = outline.Radius - line.Inset;
            var ahead = Math.Min(Math.Max(0, outline.Radius - at), radius);
            var aside = MathF.Sqrt(radius * radius - ahead * ahead);
            var side = (outline.HalfWidth - outline.Radius + aside) * (isLeft ? -1 : 1);
            var outwards = new Vector3(direction * ahead, 0, isLeft ? aside : -aside) / Math.Max(radius, 0.0001f);
            mesh.Vertices.Add(new()
            {
                Position = new(0, line.Height, 0), Normal = Vector3.Normalize(
                    outwards * (1 - line.Up) + Vector3.UnitY * line.Up), Tangent = new(depthValue, 0, 0, 0),
                Color = line.Color, UV1 = new(section, 0, 0, 0), UV2 = new(0.5f + side / (1 + 2 * Reach), along, 0, 0),
            });
        }

        for (var i = 0; first > 0 && i + 1 < count; i++)
        {
            int near = first - count + i, far = first + i;
            mesh.Indices.AddRange([near, far, far + 1, near, far + 1, near + 1]);
        }
    }
}
