using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Menu;

/// <summary>The light behind the menus, in the colours of the song that is heard.</summary>
public sealed class FrontendBackgroundScreen : UIScreen
{
    [Inject] readonly Home.PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] Graphic[] lights = [];
    [Authored] Graphic[] darkLights = [];
    [Authored] CanvasGroup spiralGraphics = null!;
    [Authored] SceneObject? deluxeAnimationGraphics = null;
    [Authored] float defaultTransitionTime = 0.3f;
    [Authored] Color defaultColour = Color.White;
    [Authored] Color darkenedColour = Color.Black;

    [Inject]
    void Listen() => eventBus.AddListener<SetMainMenuBackgroundEvent>(OnSetBackgroundEvent, Object);

    void OnSetBackgroundEvent(SetMainMenuBackgroundEvent request)
    {
        var beatmap = request.BeatmapTemplate ?? playSongScreenModel.CurrentBeatmapTemplate;
        var song = beatmap?.Song;
        GameObjectUtils.SetActiveIfExists(deluxeAnimationGraphics, beatmap.TestIsProMode(featureFlags));
        var ofSong = request.Mode is MainMenuBackgroundMode.Song or MainMenuBackgroundMode.SongWithSprial && song != null;
        var plain = request.Mode == MainMenuBackgroundMode.Darkened ? darkenedColour : defaultColour;
        var duration = ofSong ? request.Duration ?? defaultTransitionTime : defaultTransitionTime;
        Tweens.KillAll(this);
        foreach (var light in lights) Blend(light, ofSong ? song.GetBaseColor() : plain, duration);
        foreach (var light in darkLights) Blend(light, ofSong ? song.GetDarkColor() : plain, duration);
        Tweens.To(() => spiralGraphics.Alpha, alpha => spiralGraphics.Alpha = alpha,
            request.Mode == MainMenuBackgroundMode.SongWithSprial ? 1 : 0, defaultTransitionTime).SetOwner(this);
    }

    void Blend(Graphic light, Color colour, float duration) =>
        Tweens.To(() => light.Color, shown => light.Color = shown, colour with { A = light.Color.A }, duration).SetOwner(this);
}

public enum MainMenuBackgroundMode { Song, SongWithSprial, Darkened, Default }

public readonly record struct SetMainMenuBackgroundEvent(
    MainMenuBackgroundMode Mode, BeatmapTemplate? BeatmapTemplate = null, float? Duration = null);
