/*
 * Turns the colour texts and gradients of a song's configuration into values for drawing, and
 * accepts a null song throughout. Plain colours go through Parse, which uses the fallback only for
 * missing or empty text. Track glow and gradients have longer chains, which try the song's other
 * colours before a fixed default.
 */
using Vantor.Animation;

namespace Kestrine.Game.Configuration;

/// <summary>A song's colours, with something to fall back on.</summary>
public static class SongExtensions
{
    static readonly Color DefaultBaseColor = Color.FromRgba(0xE700FFFF);
    static readonly Color DefaultDarkColor = Color.FromRgba(0x7D007DFF);
    static readonly Color DefaultVFXColor = Color.FromRgba(0x2538D8FF);
    static readonly Color DefaultVFXAlternativeColor = Color.FromRgba(0x5564DDFF);
    static readonly Color DefaultTrackIntensityGlowColor = Color.FromRgba(0x5390DFFF);

    public static Color GetBaseColor(this SongTemplate? song) => Parse(song?.BaseColor, DefaultBaseColor);
    public static Color GetDarkColor(this SongTemplate? song) => Parse(song?.DarkColor, DefaultDarkColor);
    public static Color GetCheckpointOutlineColor(this SongTemplate? song) => Parse(song?.CheckpointOutlineColour, Color.White);
    public static Color GetVFXColor(this SongTemplate? song) => Parse(song?.VFXColor, DefaultVFXColor);
    public static Color GetVFXAlternativeColor(this SongTemplate? song) => Parse(song?.VFXAlternativeColor, DefaultVFXAlternativeColor);

    /// <summary>
    /// The glow default applies only to a song whose own text is missing or empty. Without a song,
    /// the result is the default base colour.
    /// </summary>
    public static Color GetTrackIntensityGlowColor(this SongTemplate? song) =>
        song == null ? DefaultBaseColor : Parse(song.TrackIntensityGlow, DefaultTrackIntensityGlowColor);

    public static Color GetTrackGlowColor(this SongTemplate? song)
    {
        if (song == null) return Color.White;
        Color glow = ColourUtils.ToColour(song.TrackGlow);
        // An alpha of 0 counts as not set. The glow is then halfway between the base colour and
        // white: E700FF gives about F380FF.
        return glow.A > 0 ? glow : Color.Lerp(song.GetBaseColor(), Color.White, 0.5f);
    }

    /// <param name="reverse">Mirrors a gradient of the song's own.</param>
    public static Gradient GetColorGradient(this SongTemplate? song, bool reverse = false) =>
        song?.ColorGradient?.ToGradient(reverse) ?? Default("002895", "2C93FF");

    /// <summary>
    /// The default here is only for a null song. A song without an in-game gradient gets its
    /// ordinary one, or the ordinary default.
    /// </summary>
    public static Gradient GetColorGradientInGame(this SongTemplate? song, bool reverse = false) =>
        song == null ? Default("001D6E", "0097FF") : song.ColorGradientInGame?.ToGradient(reverse) ?? song.GetColorGradient(reverse);

    /// <summary>
    /// The skin's last entry wins. A skin without entries falls through to the song, and the result
    /// is null if neither has one.
    /// </summary>
    public static SongStreakColorTemplate? GetLastStreakConfig(this SongTemplate? song, LiveOpsTrackSkinTemplate? trackSkin) =>
        trackSkin?.StreakConfig.LastOrDefault() ?? song?.StreakConfig.LastOrDefault();

    static Gradient Default(string from, string to) => GradientExtensions.CreateBlendGradient(from.ToColor(), to.ToColor());

    static Color Parse(string? text, Color fallback) => string.IsNullOrEmpty(text) ? fallback : text.ToColor();

    public static Color ToColor(this string text) => GradientStringExtensions.GetColorFromHexString(text);
}
