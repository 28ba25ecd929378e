using System.Collections;
using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Lets fonts of the device draw the characters that the game's own lack: names come from everywhere.</summary>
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

    /// <summary>Reading large files would be seen as a stutter. Who begins it early needn't wait for it.</summary>
    public void ReadAhead()
    {
        if (!ShouldFallbackFontsEnabled || fallbackFontsEnabled) return;
        var names = PreferredNames;
        reading ??= Task.Run(() => names == null ? [] : CreateFallbackFonts(names));
    }

    /// <summary>At the start of the game and of each session. What is there already stays.</summary>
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
        // A restart may stop this; the next session then begins it anew.
        try
        {
            ReadAhead();
            // Where frames make the time, minutes would go by meanwhile.
            if (Time.Step is not null) reading!.Wait();
            yield return reading;
            fallbackFonts.AddRange(reading!.Result);
        }
        finally { (initialising, reading) = (false, null); }
        SetGlobalFallbackFont();
        fallbackFontsEnabled = true;
        localisationChangedEvent.Dispatch(new(null));
    }

    /// <summary>Every font falls back on these, so none needs a list of its own.</summary>
    void SetGlobalFallbackFont()
    {
        foreach (var font in fallbackFonts)
        {
            Logger.LogCh(Channel, "Adding font to fallback list: " + font.Name);
            Font.GlobalFallbacks.Add(font);
        }
    }

    /// <summary>Null where the configuration wants no fonts of the device.</summary>
    string[]? PreferredNames
    {
        get
        {
            if ((fontFallbackConfigHandle ?? Config.FontFallbackConfigHandle).Data.fontConfig is not { } config) return null;
            return OperatingSystem.IsWindows() ? config.preferredFallbackFontsWindows
                : OperatingSystem.IsMacOS() ? config.preferredFallbackFontsMacOS : config.preferredFallbackFontsAndroid;
        }
    }

    /// <summary>One for each name that fits a file; when none does, any font that can be read.</summary>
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
            : OperatingSystem.IsMacOS() ? ["/System/Library/Fonts", "/Library/Fonts"] : ["/usr/share/fonts", "/usr/local/share/fonts"];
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
