using Vantor.Animation;
using static Kestrine.Play.Notes.RhythmGameTweakables;

namespace Kestrine.Play.Track;

/// <summary>
/// Bars on both sides of the track's edges that follow the music. The mesh is created once for each track, and its shader moves the bars.
/// The higher the visual intensity, the further the bars extend along the track.
/// </summary>
public sealed class TrackEqualizer :
    TrackPart, IVisualIntensityChangeListener, IVisualIntensitySongColorSetterChangeListener, ITimeBasedTweenerChangeListener,
        IMusicEQChangeListener
{
    const int NUM_VISUALIZER_BARS_PER_TRACK = 90;
    const float TIME_TO_TWEEN_EQUALIZER_FRACTION = 0.5f;
    /// <summary>The width of a bar as a fraction of the distance between two bars.</summary>
    const float BarFraction = 0.6f;

    static readonly int LocalFadeId = Shader.Property("_LocalFadeData");

    [Inject(Optional = true)] readonly IMusicEQController? musicEQController = null;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;
    [Inject] readonly RhythmGameMaterialProvider rhythmGameMaterialProvider = null!;
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] Sprite sprite = null!;
    [Authored] Color innerColor = Color.White;
    [Authored] Color offTrackColor = Color.White;
    [Authored] float offTrackAngle = 15;
    [Authored] float maxInnerBarHeightInLaneWidths = 0.4f;
    [Authored] float maxOuterBarHeightInLaneWidths = 0.3f;
    [Authored] float edgeGapInLaneWidths = 0.1f;
    [Authored] int numRealSamples = 32;
    [Authored] TrackEqualizerVisualIntensityDefinition visualIntensityDefinition = null!;
    [Authored] VisualIntensitySongColorSetter songColorSetter = null!;

    TimeBasedTweener equalizerFractionTweener = null!;
    EqualizerBars? bars;
    float fractionOfTrackForEqualizer;

    protected override Tweakable[] Groups { get; } = [Tweakable.Track, Tweakable.TrackEqualizer];
    protected override bool IsAffordable => featureScaling.GameTrackEqualizersActive;

    /// <summary>The part of the track's length that has bars, starting at the near end.</summary>
    public float FractionOfTrackForEqualizer
    {
        get => fractionOfTrackForEqualizer;
        set
        {
            fractionOfTrackForEqualizer = value;
            RefreshFadeData();
        }
    }

    protected override void OnCreated()
    {
        equalizerFractionTweener = new(this);
        bars = new(rhythmGameMaterialProvider.GetMaterial(RhythmGameMaterialType.TrackEqualizer)!);
        bars.Material.MainTexture = sprite.Texture;
        meshRenderer.SharedMaterial = bars.Material;
        base.OnCreated();
        musicEQController?.AddListener(numRealSamples, this);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        musicEQController?.RemoveListener(numRealSamples, this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
    }

    protected override void OnUpdate()
    {
        if (ProcessingEnabled) equalizerFractionTweener.Tick(0);
    }

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        var skin = trackSkinProvider.Skin;
        songColorSetter.Setup(visualIntensityDefinition, this, Choose(skin?.trackEqDefaultColor, offTrackColor),
            Choose(skin?.trackEqStreakColor, beatmap.SongTemplate.GetBaseColor()),
            Choose(skin?.trackEqStreakColor, beatmap.SongTemplate.GetDarkColor()));
        BuildMesh(track, lanes);
        // The colour setter only reacts to changes of the visual intensity, so it is notified of the current level now.
        visualIntensityChangeNotifier.NotifyImmediately(this);

        static Color Choose(int? ofSkin, Color otherwise) => ofSkin is { } packed and not 0 ? ColourUtils.ToColour(packed) : otherwise;
    }

    void BuildMesh(TrackSplineData track, TrackSplineBeatmapData lanes)
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        float slot = 1f / NUM_VISUALIZER_BARS_PER_TRACK, picture = slot * track.Spline.TotalLength / sprite.Area.Width;
        float baseSlice = picture * sprite.Border.W, tipSlice = picture * sprite.Border.Y;
        float gap = edgeGapInLaneWidths * lanes.LaneWidth, tilt = offTrackAngle * MathF.PI / 180;
        for (var i = 0; i < NUM_VISUALIZER_BARS_PER_TRACK; i++)
        {
            float middle = 1 - (i + 0.5f) * slot, half = slot * BarFraction / 2;
            // Along the track, the bars show the music's levels first in their order, then in reverse order, and so on.
            int round = i / numRealSamples, rest = i % numRealSamples, sample = round % 2 == 0 ? rest : numRealSamples - 1 - rest;
            foreach (var side in (ReadOnlySpan<float>)[1, -1])
            {
                AddBar(side, -1, 0, maxInnerBarHeightInLaneWidths, isOuter: false);
                AddBar(side, 1, tilt, maxOuterBarHeightInLaneWidths, isOuter: true);
            }

            void AddBar(float side, float outwards, float angle, float laneWidths, bool isOuter)
            {
                var first = mesh.Vertices.Count;
                var growth = Math.Max(lanes.LaneWidth * laneWidths - baseSlice - tipSlice, 0);
                AddEnd(middle + half, sprite.OuterUV.X);
                AddEnd(middle - half, sprite.OuterUV.Z);
                for (var band = first; band < first + 3; band++)
                    mesh.Indices.AddRange([band, band + 1, band + 4, band + 1, band + 5, band + 4]);

                void AddEnd(float progress, float u)
                {
                    var point = track.CalculatePositionAndOrientOnSpline(progress);
                    var way = point.side * (side * outwards * MathF.Cos(angle)) + Vector3.Normalize(point.normal) * MathF.Sin(angle);
                    var start = point.position + point.side * (side * track.fullTrackWidth / 2) + way * gap;
                    Vector4 data = new(sample, progress, isOuter ? 1 : 0, 0);
                    Add(start, default, sprite.OuterUV.W);
                    Add(start + way * baseSlice, default, sprite.InnerUV.W);
                    Add(start + way * baseSlice, way * growth, sprite.InnerUV.Y);
                    Add(start + way * (baseSlice + tipSlice), way * growth, sprite.OuterUV.Y);

                    void Add(Vector3 position, Vector3 moves, float v) =>
                        mesh.Vertices.Add(new() { Position = position, Normal = moves, Color = innerColor, UV0 = new(u, v), UV1 = data });
                }
            }
        }
        mesh.Apply();
        TrackBend.WidenBounds(mesh);
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        if (ProcessingEnabled) bars?.SetLevels(rawValues);
    }

    public void VisualIntensitySongColorSetterChanged(VisualIntensitySongColorSetter setter, Color newBaseColor, Color newDarkColor) =>
        bars?.SetColors(newDarkColor, newBaseColor);

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        songColorSetter.VisualIntensityChanged(intensityLevel, instant);
        var target = visualIntensityDefinition.GetLength(intensityLevel) ?? fractionOfTrackForEqualizer;
        if (instant)
        {
            equalizerFractionTweener.Reset();
            FractionOfTrackForEqualizer = target;
        }
        // A running tween is replaced even if the bars already have the right length, since a milestone can be reached and lost in the same
        // frame.
        else if (equalizerFractionTweener.Active || target != fractionOfTrackForEqualizer)
            equalizerFractionTweener.TweenForSystemTime(fractionOfTrackForEqualizer, target, TIME_TO_TWEEN_EQUALIZER_FRACTION, Ease.Linear);
    }

    public void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value) => FractionOfTrackForEqualizer = value;

    void RefreshFadeData()
    {
        if (TrackSplineData == null || bars == null) return;
        var end = 1 - fractionOfTrackForEqualizer;
        // The bars fade out between these two positions.
        bars.Material.Properties.Set(LocalFadeId, TrackBend.Range(TrackSplineData, end + 0.2f, end));
    }
}
