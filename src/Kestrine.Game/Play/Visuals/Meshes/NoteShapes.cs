using Vantor.Graphics;

namespace Kestrine.Game.Play.Visuals.Meshes;

public enum NoteShape { Tap, Hold, Flick, Checkpoint, Rim, Arrow, Haze, RibbonHaze, ArrowHaze }

/// <summary>
/// The shapes of notes: porcelain tiles, one unit wide and two long, with coral where a touch is due. Their ends and the middle fifth keep
/// their proportions on the track; what lies between stretches.
/// </summary>
static class NoteShapes
{
    const float Height = 0.12f, Radius = 0.22f, Bevel = 0.05f;

    static readonly RoundArea tile = new(new(-0.5f, 0), new(0.5f, 2), Radius);
    static readonly Color porcelain = Color.FromRgba(0xFFF6ECFF), porcelainShade = Color.FromRgba(0xB79AB8FF),
        coral = Color.FromRgba(0xFF6B5EFF), coralLight = Color.FromRgba(0xFF9C7CFF);

    public static Mesh Build(NoteShape shape) => shape switch
    {
        NoteShape.Tap => Body(0.4f, 1.6f).Edge(TapMark, 0.05f, Height, coral, coral.WithAlpha(0)).Fill(TapMark, Height, coral, coralLight).Finish(),
        NoteShape.Hold => Body(LongRows).Edge(HoldMark, 0.05f, Height, coral, coral.WithAlpha(0)).Fill(HoldMark, Height, coral, coralLight).Finish(),
        NoteShape.Flick => Body(0.4f, 1.6f).Finish(),
        NoteShape.Checkpoint => Body(LongRows).Finish(),
        NoteShape.Rim => new ShapeBuilder(LongRows).Edge(tile, -0.07f, 0, Color.White, Color.White).Finish(),
        NoteShape.Arrow => Arrow(),
        NoteShape.Haze => Glow(new(new(-0.5f, 0), new(0.5f, 2), 0.5f), 0.3f, 0.4f, 1.6f),
        NoteShape.RibbonHaze => Glow(new(new(-0.5f, 0), new(0.5f, 2), 0.5f), 0.45f, LongRows),
        _ => Glow(new(new(-0.5f, 0), new(0.5f, 1), 0.5f), 0.5f),
    };

    // Middle parts are squeezed on the track: a mark that should look round is drawn long.
    static RoundArea TapMark => new(new(-0.2f, 0.82f), new(0.2f, 1.18f), 0.1f);
    static RoundArea HoldMark => new(new(-0.13f, 0.87f), new(0.13f, 1.75f), 0.13f);

    /// <summary>Long notes follow the track over its crest.</summary>
    static float[] LongRows => [0.4f, 0.8f, 1.2f, .. Enumerable.Range(1, 24).Select(i => 1.2f + 0.4f * i / 24)];

    static ShapeBuilder Body(params float[] rows) => new ShapeBuilder(rows).Slab(tile, Height, Bevel, porcelainShade, porcelain);

    static Mesh Glow(RoundArea area, float softness, params float[] rows) =>
        new ShapeBuilder(rows).Edge(area.Inset(softness), softness, 0, Color.White, Color.White.WithAlpha(0)).Fill(area.Inset(softness), 0, Color.White).Finish();

    /// <summary>Two chevrons, the further one paler.</summary>
    static Mesh Arrow()
    {
        var builder = new ShapeBuilder();
        ReadOnlySpan<Vector2> near = [new(-0.5f, 0), new(0, 0.42f), new(0.5f, 0)], far = [new(-0.5f, 0.3f), new(0, 0.72f), new(0.5f, 0.3f)];
        builder.Strip(far, near, 0, coral);
        return builder.Finish();
    }
}
