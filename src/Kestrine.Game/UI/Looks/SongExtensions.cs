/*
 * Turns a song's configured colours, gradients and cover into values the UI can use. The colour
 * and gradient getters are extension methods that accept a null song and substitute built-in
 * defaults, so callers needn't check first. Text colours go through Parse, and built-in gradients
 * are made by Between.
 */
using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

/// <summary>Colours and covers of songs. A song without its own colours gets the game's.</summary>
public static class SongExtensions
{
    public static readonly Color DefaultBaseColor = Color.FromRgba(0xE700FFFF), DefaultDarkColor = Color.FromRgba(0x7D007DFF),
        DefaultTrackGlowColor = Color.White;

    static readonly Color defaultVfx = Color.FromRgba(0x2538D8FF), defaultVfxAlternative = Color.FromRgba(0x5564DDFF),
        defaultIntensityGlow = Color.FromRgba(0x5390DFFF);

    public static Color GetBaseColor(this SongTemplate? song) => Parse(song?.BaseColor, DefaultBaseColor);
    public static Color GetDarkColor(this SongTemplate? song) => Parse(song?.DarkColor, DefaultDarkColor);
    public static Color GetCheckpointOutlineColor(this SongTemplate? song) => Parse(song?.CheckpointOutlineColour, Color.White);
    public static Color GetVFXColor(this SongTemplate? song) => Parse(song?.VFXColor, defaultVfx);
    public static Color GetVFXAlternativeColor(this SongTemplate? song) => Parse(song?.VFXAlternativeColor, defaultVfxAlternative);
    /// <summary>
    /// Two defaults: no song at all gives the base colour, while a song without this setting gives
    /// the intensity glow default.
    /// </summary>
    public static Color GetTrackIntensityGlowColor(this SongTemplate? song) =>
        song is null ? DefaultBaseColor : Parse(song.TrackIntensityGlow, defaultIntensityGlow);

    public static Color GetTrackGlowColor(this SongTemplate? song)
    {
        if (song is null) return DefaultTrackGlowColor;
        var glow = Color.FromRgba((uint)song.TrackGlow);
        // An alpha of 0 counts as not configured. The substitute lies halfway between the base
        // colour and white, so a channel of 0 becomes 0.5 and one of 1 stays 1.
        return glow.A > 0 ? glow : Color.Lerp(song.GetBaseColor(), Color.White, 0.5f);
    }

    /// <summary>
    /// A gradient without colour keys is treated like a missing one. The reverse flag applies only
    /// to the song's own gradient, not to the built-in one.
    /// </summary>
    public static Gradient GetColorGradient(this SongTemplate? song, bool reverse = false) =>
        song?.ColorGradient is { ColorKeys.Length: > 0 } own ? own.ToGradient(reverse) : Between("002895", "2C93FF");

    /// <summary>
    /// Tries the in-game gradient, then the song's general one, which has its own default. Only a
    /// null song gets the gradient given here.
    /// </summary>
    public static Gradient GetColorGradientInGame(this SongTemplate? song, bool reverse = false) =>
        song is null ? Between("001D6E", "0097FF", 0.10293736f)
        : song.ColorGradientInGame is { ColorKeys.Length: > 0 } own ? own.ToGradient(reverse)
        : song.GetColorGradient(reverse);

    /// <summary>Returns the colours of the highest streak: those of the track skin if it has some, or else the song's.</summary>
    public static SongStreakColorTemplate? GetLastStreakConfig(this SongTemplate? song, SongStreakColorTemplate[]? ofSkin = null) =>
        ofSkin is { Length: > 0 } ? ofSkin[^1] : song?.StreakConfig.LastOrDefault();

    /// <summary>
    /// Only null or empty text selects the default; any other text is handed to the parser.
    /// </summary>
    static Color Parse(string? text, Color otherwise) =>
        string.IsNullOrEmpty(text) ? otherwise : GradientStringExtensions.GetColorFromHexString(text);

    /// <summary>
    /// Loads the song's cover. The callback isn't called if there is none: the caller then keeps the picture that it already shows.
    /// </summary>
    public static void AlbumArtworkSprite(this SongTemplate? song, VantorFactory factory, Action<Sprite?> callback)
    {
        if (song.GetCover() is { } cover) factory.LoadAsync(cover, callback);
    }

    /// <summary>
    /// The first colour key sits at start and the second at 1, while the two alpha keys keep the
    /// gradient opaque throughout.
    /// </summary>
    static Gradient Between(string from, string to, float start = 0) => new(
        [new(GradientStringExtensions.GetColorFromHexString(from), start), new(GradientStringExtensions.GetColorFromHexString(to), 1)],
        [new(1, 0), new(1, 1)]);
}
