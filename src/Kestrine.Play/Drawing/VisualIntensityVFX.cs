namespace Kestrine.Play.Drawing;

/// <summary>From which visual intensity on particles fly, and how much larger they get with each level.</summary>
public sealed class VisualIntensityVFXDefinition : Component
{
    [Authored] public int IntensityLevelForPlay = 0;
    [Authored] public int LevelForSizeMultiplierStart = 0;
    [Authored] public int LevelForSizeMultiplierEnd = 0;
    [Authored] public float SizeMultiplierStart = 0;
    [Authored] public float SizeMultiplierEnd = 0;

    public float GetAdditionalStartSizeMultiplier(int level) =>
        level >= LevelForSizeMultiplierEnd ? SizeMultiplierEnd
        : level < LevelForSizeMultiplierStart ? 0
        : float.Lerp(
            SizeMultiplierStart, SizeMultiplierEnd,
            (level - LevelForSizeMultiplierStart) / (float)(LevelForSizeMultiplierEnd - LevelForSizeMultiplierStart));
}

/// <summary>
/// Particles that are shown at high visual intensity. Only one of these components starts or stops per frame, since a whole track of them
/// is too much at once.
/// </summary>
public sealed class VisualIntensityVFX : Component, IVisualIntensityChangeListener, IRhythmGameDataChangeListener,
    IGameStreakColorsChangeListener
{
    static int lastParticleSystemPlayedFrame = -1;

    [Authored] ParticleSystem[] particleSystems = [];
    [Authored] VisualIntensityVFXDefinition? vfxDefinition = null;
    [Authored(Inline = true)] readonly EffectColors colors = new();

    [Inject] readonly RhythmGameTrackSkinProvider skinProvider = null!;
    [Inject] readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;

    (float Size, Vector3 Scale)[] initialStates = [];
    float transformScale = 1;
    bool processingEnabled = true;
    int? queuedVisualIntensityLevel;

    /// <summary>Replaces the effect's own, but for its alpha.</summary>
    public Color? ColorOverride { get; set; }

    public void SetProcessingEnabled(bool enabled) => processingEnabled = enabled;
    public void SetTransformScale(float scale) => transformScale = scale;
    public void RefreshVisualIntensity() => visualIntensityChangeNotifier.NotifyImmediately(this);

    protected override void OnCreated()
    {
        initialStates = Array.ConvertAll(particleSystems, particles => (particles.StartSizeMultiplier, particles.Object.LocalScale));
        colors.Setup(skinProvider.Skin, color =>
        {
            if (!processingEnabled) return;
            if (ColorOverride is { } other) color = other.WithAlpha(color.A);
            foreach (var particles in particleSystems) particles.StartColor = color;
        });
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: false);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: false);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: false);
    }

    /// <summary>Catches up on the changes that the effect missed while it was hidden.</summary>
    protected override void OnEnabled()
    {
        rhythmGameDataChangeNotifier.NotifyImmediately(this);
        visualIntensityChangeNotifier.NotifyImmediately(this);
        gameStreakColorController.NotifyImmediately(this);
    }

    protected override void OnDestroyed()
    {
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
    }

    public void RhythmGameDataChanged(TrackSplineData? track, TrackSplineBeatmapData? lanes, BeatmapInstance? beatmapInstance) =>
        colors.SetSong(beatmapInstance?.SongTemplate);
    public void GameStreakColorsChanged(GameStreakColors streakColors) => colors.SetStreakColors(streakColors);

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        if (!processingEnabled) return;
        colors.SetIntensity(intensityLevel, instant);
        queuedVisualIntensityLevel = intensityLevel;
        PlayQueued();
    }

    protected override void OnUpdate() => PlayQueued();

    void PlayQueued()
    {
        if (!processingEnabled || queuedVisualIntensityLevel is not { } level || lastParticleSystemPlayedFrame == Time.FrameCount) return;
        lastParticleSystemPlayedFrame = Time.FrameCount;
        queuedVisualIntensityLevel = null;
        if (!vfxDefinition) return;
        for (var i = 0; i < particleSystems.Length; i++)
        {
            particleSystems[i].StartSizeMultiplier = initialStates[i].Size + vfxDefinition.GetAdditionalStartSizeMultiplier(level);
            particleSystems[i].Object.LocalScale = initialStates[i].Scale * transformScale;
            if (level < vfxDefinition.IntensityLevelForPlay) particleSystems[i].Stop();
            else particleSystems[i].Play();
        }
    }
}
