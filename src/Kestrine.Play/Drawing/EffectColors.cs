/*
 * Chooses two colours for an effect, one for usual and one for high visual intensity, and hands
 * them to a colour setter that reports the colour to show. Setup comes first, as it stores the
 * callback and the skin's colour. SetSong and SetStreakColors then supply the sources, and Refresh
 * resolves both and passes them on. The setter answers through VisualIntensityColorSetterChanged,
 * which forwards the colour to the callback.
 */
namespace Kestrine.Play.Drawing;

/// <summary>
/// The order matters: SetStreakColors treats StreakVFXColor and everything after it as a streak
/// colour. A new song colour must therefore come before it.
/// </summary>
public enum eColorSource
{
    White, SongBaseColor, SongDarkColor, SongVFXColor, SongAlternateVFXColor,
    StreakVFXColor, StreakGlowColor, WhizzbangColor, SpeakerConeColor, ScoreColor, UIStageColor,
}

/// <summary>Gives an effect a colour of the song or of the streak, and a different colour at high visual intensity.</summary>
public sealed class EffectColors : IVisualIntensityColorSetterChangeListener
{
    [Authored] VisualIntensityColorSetter? colorSetter = null;
    [Authored] VisualIntensityDefinition? colorDefinition = null;
    [Authored] eColorSource defaultColorSource = eColorSource.SongBaseColor;
    [Authored] eColorSource alternateColorSource = eColorSource.SongDarkColor;

    Action<Color> apply = null!;
    SongTemplate? song;
    Color? ofSkin;
    GameStreakColors streakColors;

    /// <param name="skin">If the skin has a colour for effects, this colour replaces all of the song's colours.</param>
    public void Setup(LiveOpsTrackSkinTemplate? skin, Action<Color> apply)
    {
        // Stored before the setter receives this listener, so that the callback is ready whenever
        // the setter reports a colour.
        this.apply = apply;
        // A vfxColor of 0 means that the skin has no colour of its own, so the song's colours
        // remain in use.
        ofSkin = skin is { vfxColor: not 0 } ? ColourUtils.ToColour(skin.vfxColor) : null;
        if (colorSetter) colorSetter.Setup(colorDefinition, this, Color.White, Color.White, Color.White, Color.White);
    }

    public void SetSong(SongTemplate? song)
    {
        this.song = song;
        Refresh();
    }

    public void SetStreakColors(GameStreakColors colors)
    {
        streakColors = colors;
        // Streak colours change repeatedly during a fade, so effects that use only song colours or
        // white skip the work.
        if (defaultColorSource >= eColorSource.StreakVFXColor || alternateColorSource >= eColorSource.StreakVFXColor) Refresh();
    }

    public void SetIntensity(int level, bool instant)
    {
        if (colorSetter) colorSetter.VisualIntensityChanged(level, instant);
    }

    void Refresh()
    {
        // Until a song is set, streak colours are only stored. SetSong then calls Refresh, which
        // picks them up.
        if (song == null || !colorSetter || !colorDefinition) return;
        var usual = Get(defaultColorSource);
        var lively = Get(alternateColorSource);
        colorSetter.UpdateColors(usual, usual, lively, lively);
    }

    /// <summary>
    /// The skin replaces only the four song colours, while streak colours and white ignore it.
    /// </summary>
    Color Get(eColorSource source) => source switch
    {
        eColorSource.SongBaseColor => ofSkin ?? song.GetBaseColor(),
        eColorSource.SongDarkColor => ofSkin ?? song.GetDarkColor(),
        eColorSource.SongVFXColor => ofSkin ?? song.GetVFXColor(),
        eColorSource.SongAlternateVFXColor => ofSkin ?? song.GetVFXAlternativeColor(),
        eColorSource.StreakVFXColor => streakColors.vfxColor,
        eColorSource.StreakGlowColor => streakColors.glowColor,
        eColorSource.WhizzbangColor => streakColors.whizzbangColor,
        eColorSource.SpeakerConeColor => streakColors.speakerConeColor,
        eColorSource.ScoreColor => streakColors.scoreColor,
        eColorSource.UIStageColor => streakColors.uiStageColor,
        _ => Color.White,
    };

    public void VisualIntensityColorSetterChanged(VisualIntensityColorSetter setter, Color newColorA, Color newColorB) => apply(newColorA);
}
