/*
 * Builds one mesh of 32 bars and passes the music's levels to its material. OnCreated does this
 * when feature scaling allows equalizers; otherwise bars stays null, no listener is added, and the
 * colour setters just store their values. Each vertex carries its direction of growth and its
 * bar's place in the row, so the mesh needn't be rebuilt while music plays.
 */
namespace Kestrine.Game.Play.Atmosphere;

/// <summary>A row of bars that follow the music. The mesh is made once; its shader moves it.</summary>
public sealed class StraightEqualizer : Component, IMusicEQChangeListener
{
    const int NUM_VISUALIZER_BARS_PER_TRACK = 32;
    /// <summary>
    /// Share of the row, from the first bar, that is fully opaque. The rest fades evenly to
    /// nothing.
    /// </summary>
    const float OpaquePart = 0.3f;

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

    EqualizerBars? bars;

    public Color ColorA { get => colorA; set => SetColors(value, colorB); }
    public Color ColorB { get => colorB; set => SetColors(colorA, value); }

    void SetColors(Color a, Color b)
    {
        (colorA, colorB) = (a, b);
        bars?.SetColors(a, b);
    }

    protected override void OnCreated()
    {
        if (!featureScaling.GameHUDEqualizersActive) return;
        BuildMesh();
        bars = new(meshRenderer.Material!);
        bars.Material.MainTexture = sprite.Texture;
        // The material is new to these colours, whether authored or set before creation.
        SetColors(colorA, colorB);
        musicEQController?.AddListener(NUM_VISUALIZER_BARS_PER_TRACK, this);
    }

    protected override void OnDestroyed()
    {
        // A null bars means that OnCreated returned early and never added the listener.
        if (bars != null) musicEQController?.RemoveListener(NUM_VISUALIZER_BARS_PER_TRACK, this);
    }

    void BuildMesh()
    {
        Mesh mesh = meshRenderer.Mesh;
        mesh.Clear();
        Vector4 outer = sprite.OuterUV, inner = sprite.InnerUV;
        // The sprite's borders are scaled by bar width, so the end caps keep their proportions.
        // With a width of 0.3 and a ratio of 2, a bar at rest is 0.6 high.
        float least = widthPerBar * minHeightRatio, lower = widthPerBar * sprite.Border.Y / sprite.Area.Width, upper = widthPerBar * sprite.Border.W / sprite.Area.Width;
        // Both shrink alike where they don't fit.
        float fit = Math.Min(1, least / Math.Max(lower + upper, 1e-6f));
        // Half the missing height: the lower pairs move down by it and the upper ones up, which
        // makes the bar exactly maxHeight high.
        Vector3 growth = new(0, (maxHeight - least) / 2, 0);
        for (int bar = 0; bar < NUM_VISUALIZER_BARS_PER_TRACK; bar++)
        {
            float x = bar * (widthPerBar + barSpacing), along = bar / (NUM_VISUALIZER_BARS_PER_TRACK - 1f);
            // Bar 9 lies at 9/31 = 0.29 and is opaque, bar 10 at 0.32 has an alpha of about 0.97,
            // and bar 31 has 0.
            Color color = Color.White.WithAlpha(along <= OpaquePart ? 1 : 1 - (along - OpaquePart) / (1 - OpaquePart));
            int first = mesh.Vertices.Count;
            // Four pairs from bottom to top. Both pairs of a cap share one direction, so the cap
            // keeps its height and just the middle stretches.
            AddPair(-least / 2, -growth, outer.Y);
            AddPair(-least / 2 + lower * fit, -growth, inner.Y);
            AddPair(least / 2 - upper * fit, growth, inner.W);
            AddPair(least / 2, growth, outer.W);
            // Relies on AddPair adding left before right: band and band + 1 are one edge, band + 2
            // and band + 3 the next one up. Three bands use the bar's eight vertices.
            for (int band = first; band < first + 6; band += 2) mesh.Indices.AddRange([band, band + 2, band + 3, band + 3, band + 1, band]);

            void AddPair(float y, Vector3 way, float v)
            {
                Vector4 sample = new(bar, along, 0, 0);
                mesh.Vertices.Add(new() { Position = new(x, y, 0), Normal = way, Color = color, UV0 = new(outer.X, v), UV1 = sample });
                mesh.Vertices.Add(new() { Position = new(x + widthPerBar, y, 0), Normal = way, Color = color, UV0 = new(outer.Z, v), UV1 = sample });
            }
        }
        mesh.Apply();
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues) => bars?.SetLevels(rawValues);
    /// <summary>
    /// Levels are taken from MusicEQChanged alone.
    /// </summary>
    public void Thread_EqDataUpdated(float[] rawValues) { }
}
