using System.Collections;
using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Uses the device's fonts for characters that the game's fonts lack, since players' names come in any script.</summary>
public sealed class FontFallbackHandler
{
    const string Channel = "Fonts";

    [Inject] readonly Signal<LocalisationChangedEvent> localisationChangedEvent = null!;
    [Inject(Optional = true)] readonly ConfigHandle<FontFallbackConfig>? fontFallbackConfigHandle = null;
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;
    [Inject(Optional = true)] readonly KestrineFeatureScaling? featureScaling = null;

    readonly List<Font> fallbackFonts = [];
    Task<List<Font>>? reading;
    bool initialising, fallbackFontsEnabled;

    public bool ShouldFallbackFontsEnabled => (gameConfigHandle ?? Config.GameConfigHandle).Data.Config.EnableFallbackFonts
        && featureScaling?.EnableFontFallbacks != false;

    /// <summary>Starts reading the fonts on another thread, since reading such large files would cause a stutter.</summary>
    public void ReadAhead()
    {
        if (!ShouldFallbackFontsEnabled || fallbackFontsEnabled) return;
        var names = PreferredNames;
        reading ??= Task.Run(() => names == null ? [] : CreateFallbackFonts(names));
    }

    /// <summary>Loads the fallback fonts, unless they are loaded already. Called at the start of the game and of each session.</summary>
    public IEnumerator SetupFallbackFonts()
    {
        if (initialising)
        {
            Logger.ErrorCh(
                "UI", ErrorCodes.UIFallbackFontsAlreadyInitialising,
                "Trying to initialise fallback fonts whilst in the process of initialising them");
            yield break;
        }
        if (!ShouldFallbackFontsEnabled)
        {
            ResetFallbackFonts();
            yield break;
        }
        if (fallbackFontsEnabled)
            yield break;

        Logger.LogCh(Channel, "Setting up fallback fonts");
        initialising = true;

        // If a restart stops this routine, the next session begins it again.
        try
        {
            ReadAhead();
            // With a fixed time step, minutes of game time could pass during the wait, so the thread is blocked instead.
            if (Time.Step is not null) reading!.Wait();
            yield return reading;
            fallbackFonts.AddRange(reading!.Result);
        }
        finally
        {
            initialising = false;
            reading = null;
        }

        SetGlobalFallbackFont();
        fallbackFontsEnabled = true;
        localisationChangedEvent.Dispatch(new(null));
    }

    /// <summary>Makes the device's fonts the fallback of all other fonts, so that no font needs a list of its own.</summary>
    void SetGlobalFallbackFont()
    {
        foreach (var font in fallbackFonts)
        {
            Logger.LogCh(Channel, "Adding font to fallback list: " + font.Name);
            Font.GlobalFallbacks.Add(font);
        }
    }

    /// <summary>Names of the device's fonts to prefer. Null if the configuration wants none.</summary>
    string[]? PreferredNames
    {
        get
        {
            if ((fontFallbackConfigHandle ?? Config.FontFallbackConfigHandle).Data.fontConfig is not { } config) return null;
            if (OperatingSystem.IsWindows()) return config.preferredFallbackFontsWindows;
            if (OperatingSystem.IsMacOS()) return config.preferredFallbackFontsMacOS;
            return config.preferredFallbackFontsAndroid;
        }
    }

    /// <summary>Loads a font for each name that matches a file. If no name matches, loads any font that can be read.</summary>
    public static List<Font> CreateFallbackFonts(string[] preferredNames)
    {
        var files = GetSystemFontPaths();
        List<Font> fonts = [.. preferredNames
            .Select(name => Array.Find(files, path => path.Contains(name, StringComparison.OrdinalIgnoreCase)))
            .OfType<string>().Distinct().Select(CreateFontAsset).OfType<Font>()];
        if (fonts.Count == 0 && files.Select(CreateFontAsset).FirstOrDefault(static font => font != null) is { } any)
            fonts.Add(any);
        return fonts;
    }

    public static string[] GetSystemFontPaths()
    {
        string[] folders = OperatingSystem.IsWindows() ? [Environment.GetFolderPath(Environment.SpecialFolder.Fonts)]
            : OperatingSystem.IsMacOS() ? ["/System/Library/Fonts", "/Library/Fonts"]
            : ["/usr/share/fonts", "/usr/local/share/fonts"];
        EnumerationOptions options = new() { RecurseSubdirectories = true, IgnoreInaccessible = true };
        return [.. folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*", options))
            .Where(static path => Path.GetExtension(path).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc").Order(StringComparer.Ordinal)];
    }

    public static Font? CreateFontAsset(string path)
    {
        var font = Font.FromFile(path);
        if (font == null)
            Logger.WarnCh(Channel, "Failed creating fallback font: " + path);
        else
            Logger.LogCh(Channel, "Creating fallback font: " + font.Name);
        return font;
    }

    public void ResetFallbackFonts()
    {
        Logger.LogCh(Channel, "Clearing all fallback fonts");
        foreach (var font in fallbackFonts)
            Font.GlobalFallbacks.Remove(font);
        fallbackFonts.Clear();
        fallbackFontsEnabled = false;
    }

    public void ResetForRestart()
    {
        if (!ShouldFallbackFontsEnabled)
            ResetFallbackFonts();
    }
}
