/*
 * Builds a three-lane track from strips that share one bending shader, and moves twelve tiles
 * towards a bar. Build sets the shader's global values, creates the strips, glows and tiles, and
 * calls Update once to place them. Update derives all positions and flashes from the time alone,
 * so it can be called with any time.
 */
namespace Gallery.Scenes.Plays;

/// <summary>Tiles slide down a track that bends down behind a crest. The same shader bends the track and the tiles.</summary>
public sealed class Track : GalleryScene
{
    const float Length = 26, LaneWidth = 1, Speed = 9, Bar = 1.2f;

    readonly List<(SceneObject Tile, int Beat, int Lane)> tiles = [];
    readonly SceneObject[] flashes = new SceneObject[3];

    public override float Duration => 1.2f;

    public override void Build()
    {
        AddCamera(new(0, 4.4f, -3.1f), c => c.FieldOfView = 52).Object.LocalAngles = new(33, 0, 0);
        // The track is flat and leads towards +z. From its middle on, it bends down, and it fades out over the last third.
        Shader.SetGlobal(Shader.Property("_TrackBendDirection"), new Vector4(-1, 0, 0, 0));
        Shader.SetGlobal(Shader.Property("_TrackBendData"), new Vector4(0, 7, 0.0001f, 12));
        Shader.SetGlobal(Shader.Property("_TrackFadeData"), new Vector4(0, 13, 0.0001f, 9));

        // Lanes, bar, glows and tiles have rising queue numbers: 1000, 3001, 3002 and 3010. The
        // lanes get 40 rows for their length of 26, which is 0.65 per row.
        AddStrip("Lanes", "track/lanes", 3 * LaneWidth, Length, new(0, 0, Length / 2 - 2), 1000, Color.White, 40);
        AddStrip("Bar", null, 3 * LaneWidth, 0.07f, new(0, 0, Bar), 3001, Color.FromRgba(0xFFE9D6FF), 1);
        AddGlow("Bar glow", 4.4f, 0.9f, new(0, 0, Bar), Color.FromRgba(0xFF6B5E90));
        for (var lane = 0; lane < 3; lane++)
            flashes[lane] = AddGlow("Flash", 1.7f, 2.2f, new((lane - 1) * LaneWidth, 0, Bar), Color.FromRgba(0x6CF5C2FF));

        // One lane per beat. The same lane returns after two beats (0.6 s) at the earliest, longer
        // than a flash lasts, so two tiles never drive one flash.
        ReadOnlySpan<int> lanes = [0, 1, 2, 1, 0, 2, 1, 2, 0, 1, 0, 2];
        for (var beat = 0; beat < 12; beat++)
            tiles.Add((AddStrip("Tile", "track/tile", 0.9f, 0.9f, default, 3010, Color.White, 6), beat, lanes[beat]));
        Update(0);
    }

    public override void Update(float time)
    {
        // All flashes go off first, and the loop turns on those still needed.
        foreach (var flash in flashes) flash.Active = false;
        foreach (var (tile, beat, lane) in tiles)
        {
            // Seconds until the tile reaches the bar. Beat 2 at time 0.3 gives 0.3, which puts the
            // tile 2.7 beyond the bar.
            var away = beat * 0.3f - time;
            tile.Active = away > 0;
            tile.LocalPosition = new((lane - 1) * LaneWidth, 0.01f, Bar + away * Speed);
            if (away is > 0 or < -0.25f) continue;
            flashes[lane].Active = true;
            // From 0 to 0.25 s after the hit the flash grows from 1 to 1.5 and fades from 1 to 0.
            // At 0.1 s the scale is 1.2 and the alpha 0.6.
            flashes[lane].LocalScale = new(1 - away * 2);
            flashes[lane].Get<MeshRenderer>()!.Material!.Color = Color.White.WithAlpha(1 + away * 4);
        }
    }

    static SceneObject AddStrip(string name, string? texture, float width, float length, Vector3 at, int queue, Color color, int rows)
    {
        var o = new SceneObject(name) { LocalPosition = at };
        o.Add<MeshRenderer>(r =>
        {
            r.Mesh = Shapes.Strip(width, length, rows, color);
            // Every strip has a material of its own, so fading one flash leaves the others alone.
            r.Material = new(Assets.Load<Shader>("bendy"))
            {
                MainTexture = texture == null ? null : Assets.Load<Texture>(texture), Queue = queue,
            };
        });
        return o;
    }

    static SceneObject AddGlow(string name, float width, float length, Vector3 at, Color color)
    {
        var o = AddStrip(name, "ui/glow", width, length, at, 3002, color, 4);
        o.Get<MeshRenderer>()!.Material!.Blend = BlendMode.Additive;
        return o;
    }
}
