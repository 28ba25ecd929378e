namespace Kestrine.Play.Drawing;

public enum NoteShape { Tap, Hold, HoldFlick, Flick, Checkpoint, CheckpointHold, Rim, Arrow, Glow, Haze, LongHaze }

/// <summary>
/// Builds the shapes of notes: porcelain tiles, one unit wide, with a coral dot on taps and a coral stripe on holds. When a hold is
/// stretched, its ends and the beginning of the stripe keep their proportions.
/// </summary>
static class NoteShapes
{
    const float Length = 2, Height = 0.12f, Radius = 0.22f, Bevel = 0.05f, Dot = 0.17f;
    /// <summary>The length of a hold that ends in a swipe. It needs room for an arrow.</summary>
    const float FlickLength = 3;

    static readonly Color porcelain = Color.FromRgba(0xFFFBF6FF), porcelainNear = Color.FromRgba(0xFBE9E2FF),
        porcelainShade = Color.FromRgba(0xB79AB8FF), coral = Color.FromRgba(0xFF6B5EFF), coralLight = Color.FromRgba(0xFF9474FF),
        amberLight = Color.FromRgba(0xFFD98AFF);

    public static Mesh Build(NoteShape shape) => shape switch
    {
        NoteShape.Tap => Mark(Body(Length, 0.8f, 1.2f), 1 - Dot, 1 + Dot, coral, coralLight),
        NoteShape.Hold => Mark(Body(Length, LongRows(1.2f, 1.6f)), 1 - Dot, 1.8f, coral, coralLight),
        NoteShape.HoldFlick => Mark(Body(FlickLength, LongRows(1.2f, 1.8f)), 1 - Dot, 1.9f, coral, coralLight),
        NoteShape.Flick => Body(Length, 0.8f, 1.2f).Finish(),
        NoteShape.Checkpoint => Body(Length, 0.8f, 1.2f).Finish(),
        NoteShape.CheckpointHold => Mark(Body(Length, LongRows(1.2f, 1.6f)), 1 - Dot, 1.8f, amberLight, amberLight),
        NoteShape.Rim => new ShapeBuilder(LongRows(1.2f, 1.6f)).Edge(Tile(Length), -0.07f, 0, Color.White, Color.White).Finish(),
        NoteShape.Arrow => Arrow(),
        NoteShape.Glow => Glow(Length, 0.3f, LongRows(1.2f, 1.6f)),
        NoteShape.Haze => Aura(),
        _ => Aura(Rows(0.4f, 1.6f)),
    };

    static RoundArea Tile(float length) => new(new(-0.5f, 0), new(0.5f, length), Radius);

    /// <summary>Returns the rows of vertices for long notes, which have to bend with the track.</summary>
    static float[] LongRows(float from, float to) => [0.4f, 0.8f, .. Rows(from, to)];
    static float[] Rows(float from, float to) => [.. Enumerable.Range(0, 25).Select(i => from + (to - from) * i / 24)];

    static ShapeBuilder Body(float length, params float[] rows) =>
        new ShapeBuilder(rows).Slab(Tile(length), Height, Bevel, porcelainShade, porcelainNear, porcelain);

    static Mesh Mark(ShapeBuilder body, float from, float to, Color near, Color far)
    {
        RoundArea mark = new(new(-Dot, from), new(Dot, to), Dot - 0.001f);
        return body.Edge(mark, 0.06f, Height, near.WithAlpha(0.7f), near.WithAlpha(0)).Fill(mark, Height, near, far).Finish();
    }

    static Mesh Glow(float length, float softness, params float[] rows)
    {
        var core = new RoundArea(new(-0.5f, 0), new(0.5f, length), 0.49f).Inset(softness);
        return new ShapeBuilder(rows).Edge(core, softness, 0, Color.White, Color.White.WithAlpha(0)).Fill(core, 0, Color.White).Finish();
    }

    /// <summary>A glow around a note, but not below it. Otherwise, notes side by side would seem to merge.</summary>
    static Mesh Aura(params float[] rows)
    {
        var edge = new RoundArea(new(-0.5f, 0), new(0.5f, Length), 0.35f).Inset(0.16f);
        Color bright = Color.White.WithAlpha(0.85f), clear = Color.White.WithAlpha(0);
        return new ShapeBuilder(rows).Edge(edge, 0.16f, 0, bright, clear).Edge(edge, -0.03f, 0, bright, clear).Finish();
    }

    /// <summary>An arrow whose shaft fades in, as if it were moving.</summary>
    static Mesh Arrow()
    {
        const float end = 0.5f, stroke = 0.15f, shaft = 0.11f;
        var gone = coralLight.WithAlpha(0);
        return new ShapeBuilder()
            .Strip(
                [new(-end, end), new(0, 1), new(end, end)],
                [new(stroke - end, end - stroke), new(0, 1 - 2 * stroke), new(end - stroke, end - stroke)], 0, coral, coral)
            .Strip([new(-shaft, 0), new(-shaft, 1 - 2 * stroke - shaft)], [new(0, 0), new(0, 1 - 2 * stroke)], 0, gone, coral)
            .Strip([new(0, 0), new(0, 1 - 2 * stroke)], [new(shaft, 0), new(shaft, 1 - 2 * stroke - shaft)], 0, gone, coral)
            .Finish();
    }
}
