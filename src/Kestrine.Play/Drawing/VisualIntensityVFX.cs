/*
 * Plays, stops, enlarges and colours particle systems as the visual intensity changes. Colours are
 * passed on at once, but a new level is only queued, and PlayQueued applies it in a frame that no
 * other component has used yet. It tries when the level arrives and again in every update until it
 * gets its turn. The definition decides from the level whether the particles play and how much is
 * added to their size.
 */
namespace Kestrine.Play.Drawing;

/// <summary>The visual intensity from which particles are shown, and by how much they are enlarged at higher levels.</summary>
public sealed class VisualIntensityVFXDefinition : Component
{
    [Authored] public int IntensityLevelForPlay = 0;
    [Authored] public int LevelForSizeMultiplierStart = 0;
    [Authored] public int LevelForSizeMultiplierEnd = 0;
    [Authored] public float SizeMultiplierStart = 0;
    [Authored] public float SizeMultiplierEnd = 0;

    /// <summary>
    /// Checking the end level first means that the division is reached only if the start lies below
    /// the end, so it can't divide by zero. With levels 2 to 6 and multipliers 0.5 to 1.5, level 3
    /// is a quarter of the way and gives 0.75, level 1 gives 0, and level 6 or more gives 1.5.
    /// </summary>
    public float GetAdditionalStartSizeMultiplier(int level) =>
        level >= LevelForSizeMultiplierEnd ? SizeMultiplierEnd
        : level < LevelForSizeMultiplierStart ? 0
        : float.Lerp(
            SizeMultiplierStart, SizeMultiplierEnd,
            (level - LevelForSizeMultiplierStart) / (float)(LevelForSizeMultiplierEnd - LevelForSizeMultiplierStart));
}

/// <summary>
/// Particles that are shown at high visual intensity. In each frame, only one of these components may start or stop its particles, since
/// doing this for a whole track at once takes too long.
/// </summary>
public sealed class VisualIntensityVFX : Component, IVisualIntensityChangeListener, IRhythmGameDataChangeListener,
    IGameStreakColorsChangeListener
{
    /// <summary>
    /// Shared by all instances, which is what limits them to one per frame together. It starts at
    /// -1 so that no real frame counts as used.
    /// </summary>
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
    /// <summary>
    /// Null if nothing waits. A newer level overwrites one that is still waiting, so levels in
    /// between are skipped.
    /// </summary>
    int? queuedVisualIntensityLevel;

    /// <summary>The colour that replaces the effect's own colour, but not its alpha. If null, the effect keeps its own colour.</summary>
    public Color? ColorOverride { get; set; }

    /// <summary>
    /// While this is off, new levels and colours are dropped, not stored. RefreshVisualIntensity
    /// fetches the present level after it is turned on again.
    /// </summary>
    public void SetProcessingEnabled(bool enabled) => processingEnabled = enabled;
    /// <summary>
    /// Takes effect when the next queued level is applied, not at once.
    /// </summary>
    public void SetTransformScale(float scale) => transformScale = scale;
    public void RefreshVisualIntensity() => visualIntensityChangeNotifier.NotifyImmediately(this);

    protected override void OnCreated()
    {
        // The authored sizes and scales are saved before anything changes them. PlayQueued always
        // calculates from these, so repeated changes don't add up.
        initialStates = Array.ConvertAll(particleSystems, particles => (particles.StartSizeMultiplier, particles.Object.LocalScale));
        colors.Setup(skinProvider.Skin, color =>
        {
            if (!processingEnabled) return;
            if (ColorOverride is { } other) color = other.WithAlpha(color.A);
            foreach (var particles in particleSystems) particles.StartColor = color;
        });
        // No immediate calls here, since OnEnabled asks all three sources for their present state.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: false);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: false);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: false);
    }

    /// <summary>Applies the changes that the effect missed while it was hidden.</summary>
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
    public void GameStreakColorsChanged(GameStreakColors colors) => this.colors.SetStreakColors(colors);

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
        // The level has already been copied, and clearing the queue keeps the next update from
        // applying it again.
        queuedVisualIntensityLevel = null;
        if (!vfxDefinition) return;
        for (var i = 0; i < particleSystems.Length; i++)
        {
            // The multiplier is added, not multiplied: a saved size of 2 and an additional 0.75
            // give 2.75.
            particleSystems[i].StartSizeMultiplier = initialStates[i].Size + vfxDefinition.GetAdditionalStartSizeMultiplier(level);
            particleSystems[i].Object.LocalScale = initialStates[i].Scale * transformScale;
            if (level < vfxDefinition.IntensityLevelForPlay) particleSystems[i].Stop();
            else particleSystems[i].Play();
        }
    }
}
