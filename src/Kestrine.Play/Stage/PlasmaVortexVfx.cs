using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>Defines whether the vortex is visible at a level of visual intensity and above.</summary>
public sealed class VortexAtVisualIntensityLevel
{
    [Authored] public int VisualIntensityLevel;
    [Authored] public bool VfxEnabled;
}

/// <summary>A vortex of plasma behind the vinyl record above the track. It is visible at high visual intensity in deluxe plays.</summary>
public sealed class PlasmaVortexVfx : Component, IVisualIntensityChangeListener, ITimeBasedTweenerChangeListener
{
    const float TIME_TO_TWEEN_ALPHA = 0.75f;

    static readonly int TintId = Shader.Property("_Tint");

    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly RhythmGameTrackSkinProvider skinProvider = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;

    [Authored] Renderer renderer = null!;
    /// <summary>The entries are sorted by their level, from low to high.</summary>
    [Authored] VortexAtVisualIntensityLevel[] visualIntensityData = [new(), new() { VisualIntensityLevel = 3, VfxEnabled = true }];

    TimeBasedTweener vfxFadeTweener = null!;
    Color tint;
    bool vfxEnabled;

    protected override void OnCreated()
    {
        vfxFadeTweener = new(this);
        var song = gameSetup.BeatMap?.Song;
        tint = song.GetLastStreakConfig(skinProvider.Skin?.StreakConfig) is { GlowColor: { Length: > 0 } glow }
            ? GradientStringExtensions.GetColorFromHexString(glow) : song.GetDarkColor();
        SetAlpha(0);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed() => visualIntensityChangeNotifier.RemoveChangeListener(this);

    protected override void OnUpdate() => vfxFadeTweener.Tick(0);

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        var wanted = vfxEnabled;
        foreach (var row in visualIntensityData)
        {
            if (intensityLevel < row.VisualIntensityLevel) break;
            wanted = row.VfxEnabled;
        }
        if (wanted == vfxEnabled) return;
        vfxEnabled = wanted;
        vfxFadeTweener.Reset();
        if (instant) SetAlpha(wanted ? 1 : 0);
        else vfxFadeTweener.TweenForSystemTime(tint.A, wanted ? 1 : 0, TIME_TO_TWEEN_ALPHA, Ease.Linear);
    }

    /// <summary>Shows the vortex before the play begins, since drawing it for the first time takes long.</summary>
    public void EnableForPrewarm() => Prewarm(true);
    public void DisableForPrewarm() => Prewarm(false);

    /// <summary>Shows or hides the vortex. Plays that aren't deluxe have none, so this does nothing there.</summary>
    void Prewarm(bool on)
    {
        if (IsActiveAndEnabled) VisualIntensityChanged(on ? int.MaxValue : 0, instant: true);
    }

    void SetAlpha(float alpha)
    {
        tint = tint.WithAlpha(alpha);
        renderer.Enabled = alpha > 0;
        renderer.Material!.Properties.Set(TintId, tint);
    }

    public void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value) => SetAlpha(value);
}
