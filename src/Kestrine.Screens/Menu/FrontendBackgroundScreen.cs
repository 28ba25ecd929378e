/*
 * Colours the menu background from a gradient, either at once through SetGradient or gradually
 * through LerpTo. Listen applies the default gradient, then subscribes to
 * SetMainMenuBackgroundEvent, whose mode decides between a song's colours, the darkened gradient
 * and the default one. Colour blends are owned by this screen and the spiral's fade by its canvas
 * group, so either can be restarted without stopping the other.
 */
using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Menu;

/// <summary>The light behind the menus, in the colours of the song that is playing.</summary>
public sealed class FrontendBackgroundScreen : UIScreen, IIgnoresBackButton
{
    /// <summary>Stands for <see cref="defaultTransitionTime"/>, as every negative duration does.</summary>
    const float UsualTime = -1;

    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] Graphic[] lights = [];
    [Authored] Graphic[] darkLights = [];
    [Authored] CanvasGroup? spiralGraphics = null;
    [Authored] SceneObject? deluxeAnimationGraphics = null;
    [Authored] float defaultTransitionTime = 0.3f;
    /// <summary>Shows the background's colours as a gradient.</summary>
    [Authored] GradientCore? gradientCore = null;
    /// <summary>A graphic that always has the dark colour of the home screen's song.</summary>
    [Authored] Graphic? polyWaveImage = null;
    /// <summary>The default colours. Lights take the gradient's first colour, dark lights its last.</summary>
    [Authored] Gradient DefaultGradient = null!;
    [Authored] Gradient DarkenedGradient = null!;

    [Inject]
    void Listen()
    {
        SetGradient(DefaultGradient);
        eventBus.AddListener<SetMainMenuBackgroundEvent>(OnSetBackgroundEvent, Object);
    }

    public void SetGradient(Gradient gradient)
    {
        if (gradientCore) gradientCore.Gradient = gradient;
        // Only the colour comes from the gradient. Each light keeps its own alpha, so a light
        // authored at 0.4 stays at 0.4.
        foreach (var light in lights) light.Color = gradient.Evaluate(0) with { A = light.Color.A };
        foreach (var light in darkLights) light.Color = gradient.Evaluate(1) with { A = light.Color.A };
    }

    void OnSetBackgroundEvent(SetMainMenuBackgroundEvent request)
    {
        var atHome = playSongScreenModel.CurrentBeatmapTemplate;
        // A request without a beatmap falls back to the home screen's one, which may be null too.
        var beatmap = request.BeatmapTemplate ?? atHome;
        if (request.Mode is MainMenuBackgroundMode.Song or MainMenuBackgroundMode.SongWithSprial)
            LerpToSongGradient(beatmap, showSpiral: request.Mode == MainMenuBackgroundMode.SongWithSprial, request.Duration ?? UsualTime);
        else
        {
            // These two modes ignore the request's duration and blend in the usual time.
            LerpTo(request.Mode == MainMenuBackgroundMode.Darkened ? DarkenedGradient : DefaultGradient);
            ShowSpiralGraphics(false);
        }
        // Depends on the beatmap alone, so it is updated in every mode, even when the song's
        // colours aren't shown.
        GameObjectUtils.SetActiveIfExists(deluxeAnimationGraphics, beatmap.TestIsProMode(featureFlags));
        if (polyWaveImage && atHome != null) polyWaveImage.Color = atHome.Song.GetDarkColor();
    }

    public void LerpToSongGradient(BeatmapTemplate? beatmap, bool showSpiral, float duration = UsualTime)
    {
        // The song supplies its light colours separately, so they needn't equal the ends of its
        // gradient. Without a song, the default gradient supplies all three.
        if (beatmap?.Song is { } song) LerpTo(song.GetColorGradient(), song.GetBaseColor(), song.GetDarkColor(), duration);
        else LerpTo(DefaultGradient, duration);
        ShowSpiralGraphics(showSpiral);
    }

    /// <summary>Blends from the colours that are shown now, even in the middle of another blend.</summary>
    public void LerpTo(Gradient gradient, float duration = UsualTime) =>
        LerpTo(gradient, gradient.Evaluate(0), gradient.Evaluate(1), duration);

    void LerpTo(Gradient gradient, Color bright, Color dark, float duration)
    {
        // Stops the previous colour blends first, since two blends on the same light would both
        // write its colour.
        Tweens.KillAll(this);
        foreach (var light in lights) Blend(light, bright, Seconds(duration));
        foreach (var light in darkLights) Blend(light, dark, Seconds(duration));
        if (gradientCore) Blend(gradientCore, gradient, Seconds(duration));
    }

    public void ShowSpiralGraphics(bool enabled, float duration = UsualTime)
    {
        if (!spiralGraphics) return;
        // A fade that is still running is stopped, and the new one continues from the alpha
        // reached so far.
        Tweens.KillAll(spiralGraphics);
        Tweens.To(() => spiralGraphics.Alpha, alpha => spiralGraphics.Alpha = alpha, enabled ? 1 : 0, Seconds(duration))
            .SetOwner(spiralGraphics);
    }

    /// <summary>
    /// Zero is kept as a duration of its own. With the default of 0.3, -1 gives 0.3, 0 gives 0 and
    /// 2 gives 2.
    /// </summary>
    float Seconds(float duration) => duration < 0 ? defaultTransitionTime : duration;

    /// <summary>
    /// If no gradient is shown yet, the target also serves as the start, so there is no visible
    /// change of colour during the blend.
    /// </summary>
    void Blend(GradientCore shown, Gradient gradient, float duration) =>
        GradientExtensions.Blend(shown.Gradient ?? gradient, gradient, duration, blend => shown.Gradient = blend).SetOwner(this);

    /// <summary>
    /// The target takes the light's current alpha, so the blend changes only red, green and blue.
    /// </summary>
    void Blend(Graphic light, Color colour, float duration) =>
        Tweens.To(() => light.Color, shown => light.Color = shown, colour with { A = light.Color.A }, duration)
            .SetEase(Ease.Linear).SetOwner(this);
}

public enum MainMenuBackgroundMode { Song, SongWithSprial, Darkened, Default }

public readonly record struct SetMainMenuBackgroundEvent(
    MainMenuBackgroundMode Mode, BeatmapTemplate? BeatmapTemplate = null, float? Duration = null);
