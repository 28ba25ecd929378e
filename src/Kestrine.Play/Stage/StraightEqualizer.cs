namespace Kestrine.Play.Stage;

/// <summary>
/// A row of bars that follow the music's levels. The mesh is created once, and its shader, bars.glsl, sets the height of each bar.
/// </summary>
public sealed class StraightEqualizer : Component, IMusicEQChangeListener
{
    const int NUM_VISUALIZER_BARS_PER_TRACK = 32;
    const float OpaquePart = 0.3f;

    static readonly int HeightsId = Shader.Property("_Heights");

    [Inject(Optional = true)] readonly IMusicEQController? musicEQController = null;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] Sprite sprite = null!;
    [Authored] Color colorA = Color.White;
    [Authored] Color colorB = Color.White;
    [Authored] float maxHeight = 0.5f;
    [Authored] float minHeightRatio = 2;
    [Authored] float widthPerBar = 0.3f;
    [Authored] float barSpacing = 0.15f;
    /// <summary>
    /// At 0, a bar's height is proportional to its level. The larger the number, the louder the music must be to move the bar.
    /// </summary>
    [Authored] int test = 1;

    EqualizerBars? bars;

    public Color ColorA { get => colorA; set => SetColors(value, colorB); }
    public Color ColorB { get => colorB; set => SetColors(colorA, value); }

    void SetColors(Color a, Color b)
    {
        colorA = a;
        colorB = b;
        bars?.SetColors(a, b);
    }

    protected override void OnCreated()
    {
        if (!featureScaling.GameHUDEqualizersActive) return;
        BuildMesh();
        bars = new(meshRenderer.Material!);
        bars.Material.MainTexture = sprite.Texture;
        SetColors(colorA, colorB);
        musicEQController?.AddListener(NUM_VISUALIZER_BARS_PER_TRACK, this);
    }

    protected override void OnDestroyed()
    {
        if (bars != null) musicEQController?.RemoveListener(NUM_VISUALIZER_BARS_PER_TRACK, this);
    }

    /// <summary>
    /// Creates the mesh. Each bar consists of three parts. The two outer ones keep the ends of the sprite undistorted. The sprite is shown
    /// upside down.
    /// </summary>
    void BuildMesh()
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        Vector4 outer = sprite.OuterUV, inner = sprite.InnerUV;
        float lowerCap = widthPerBar * sprite.Border.W / sprite.Area.Width, upperCap = widthPerBar * sprite.Border.Y / sprite.Area.Width;
        for (var bar = 0; bar < NUM_VISUALIZER_BARS_PER_TRACK; bar++)
        {
            float x = bar * (widthPerBar + barSpacing), along = bar / (NUM_VISUALIZER_BARS_PER_TRACK - 1f);
            var color = Color.White.WithAlpha(along <= OpaquePart ? 1 : 1 - (along - OpaquePart) / (1 - OpaquePart));
            var first = mesh.Vertices.Count;
            AddPair(-1, 0, outer.W);
            AddPair(-1, lowerCap, inner.W);
            AddPair(1, upperCap, inner.Y);
            AddPair(1, 0, outer.Y);
            for (var band = first; band < first + 6; band += 2) mesh.Indices.AddRange([band, band + 2, band + 3, band + 3, band + 1, band]);

            void AddPair(int end, float cap, float v)
            {
                Vector4 place = new(bar, along, cap, 0);
                Vector3 normal = new(0, end, 0);
                var y = end * maxHeight / 2;
                mesh.Vertices.Add(new() { Position = new(x, y, 0), Normal = normal, Color = color, UV0 = new(outer.X, v), UV1 = place });
                mesh.Vertices.Add(
                    new() { Position = new(x + widthPerBar, y, 0), Normal = normal, Color = color, UV0 = new(outer.Z, v), UV1 = place });
            }
        }
        mesh.Apply();
        meshRenderer.Material!.Properties.Set(
            HeightsId, new Vector4(widthPerBar * minHeightRatio, maxHeight, Math.Max(lowerCap + upperCap, 1e-6f), Math.Max(test, 0) + 1));
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues) => bars?.SetLevels(rawValues);
}
