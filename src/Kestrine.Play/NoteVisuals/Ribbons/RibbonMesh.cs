namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>A strip with round corners, as long as the sections that it is laid on. All in widths of a tile.</summary>
/// <param name="FrontLength">The length of the first section, which keeps its shape, as the last one does.</param>
readonly record struct RibbonOutline(float HalfWidth, float Radius, int LastSection, float FrontLength, float EndLength);

/// <summary>A line that runs all around a ribbon, inside its outline or, below 0, outside.</summary>
/// <param name="Up">0 where the surface stands upright, 1 where it lies flat.</param>
readonly record struct RibbonLine(float Inset, float Height, float Up, Color Color)
{
    public static RibbonLine Between(RibbonLine a, RibbonLine b, float at) =>
        new(
            float.Lerp(a.Inset, b.Inset, at), float.Lerp(a.Height, b.Height, at), float.Lerp(a.Up, b.Up, at),
            Color.Lerp(a.Color, b.Color, at));
}

/// <summary>
/// A ribbon's surface: what lies between its lines, from the outermost one to the middle.
/// Vertices know which section of the path they belong to and where in it, and the path is given later.
/// Normals have x along the path and z to its left.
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

    /// <summary>
    /// Adds the rows of one end: first across the lines one by one, then along the round corners until the sides run straight.
    /// </summary>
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
    /// <param name="crossed">How many lines lie between the end and the row. The other lines haven't begun there.</param>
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
