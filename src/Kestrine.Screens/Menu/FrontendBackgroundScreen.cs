using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Menu;

/// <summary>The light behind the menus, in the colours of the song that is heard.</summary>
public sealed class FrontendBackgroundScreen : UIScreen, IIgnoresBackButton
{
    [Inject] readonly Home.PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] Graphic[] lights = [];
    [Authored] Graphic[] darkLights = [];
    [Authored] CanvasGroup? spiralGraphics = null;
    [Authored] SceneObject? deluxeAnimationGraphics = null;
    [Authored] float defaultTransitionTime = 0.3f;
    /// <summary>Shows all of the colours at once.</summary>
    [Authored] GradientCore? gradientCore = null;
    /// <summary>Always in the dark colour of home's song.</summary>
    [Authored] Graphic? polyWaveImage = null;
    /// <summary>The lights take their beginning, the dark ones their end.</summary>
    [Authored] Gradient DefaultGradient = null!;
    [Authored] Gradient DarkenedGradient = null!;

    [Inject]
    void Listen()
    {
        if (gradientCore) gradientCore.Gradient = DefaultGradient;
        foreach (var light in lights) light.Color = DefaultGradient.Evaluate(0) with { A = light.Color.A };
        foreach (var light in darkLights) light.Color = DefaultGradient.Evaluate(1) with { A = light.Color.A };
        eventBus.AddListener<SetMainMenuBackgroundEvent>(OnSetBackgroundEvent, Object);
    }

    void OnSetBackgroundEvent(SetMainMenuBackgroundEvent request)
    {
        var beatmap = request.BeatmapTemplate ?? playSongScreenModel.CurrentBeatmapTemplate;
        var song = beatmap?.Song;
        GameObjectUtils.SetActiveIfExists(deluxeAnimationGraphics, beatmap.TestIsProMode(featureFlags));
        var ofSong = request.Mode is MainMenuBackgroundMode.Song or MainMenuBackgroundMode.SongWithSprial && song != null;
        var plain = request.Mode == MainMenuBackgroundMode.Darkened ? DarkenedGradient : DefaultGradient;
        var duration = ofSong && request.Duration is >= 0 and var asked ? asked : defaultTransitionTime;
        Tweens.KillAll(this);
        foreach (var light in lights) Blend(light, ofSong ? song.GetBaseColor() : plain.Evaluate(0), duration);
        foreach (var light in darkLights) Blend(light, ofSong ? song.GetDarkColor() : plain.Evaluate(1), duration);
        if (gradientCore) Blend(gradientCore, ofSong ? song.GetColorGradient() : plain, duration);
        if (polyWaveImage && playSongScreenModel.CurrentBeatmapTemplate is { Song: { } atHome }) polyWaveImage.Color = atHome.GetDarkColor();
        if (!spiralGraphics) return;
        Tweens.To(() => spiralGraphics.Alpha, alpha => spiralGraphics.Alpha = alpha,
            request.Mode == MainMenuBackgroundMode.SongWithSprial ? 1 : 0, defaultTransitionTime).SetOwner(this);
    }

    void Blend(GradientCore shown, Gradient gradient, float duration)
    {
        var before = shown.Gradient ?? gradient;
        Tweens.To(static () => 0f, share => shown.Gradient = GradientExtensions.Lerp(before, gradient, share), 1, duration)
            .SetEase(Ease.Linear).SetOwner(this);
    }

    void Blend(Graphic light, Color colour, float duration) =>
        Tweens.To(() => light.Color, shown => light.Color = shown, colour with { A = light.Color.A }, duration)
            .SetEase(Ease.Linear).SetOwner(this);
}

public enum MainMenuBackgroundMode { Song, SongWithSprial, Darkened, Default }

public readonly record struct SetMainMenuBackgroundEvent(
    MainMenuBackgroundMode Mode, BeatmapTemplate? BeatmapTemplate = null, float? Duration = null);
