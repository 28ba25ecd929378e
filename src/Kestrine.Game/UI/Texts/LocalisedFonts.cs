using System.Collections;
using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>
/// Provides the fonts and materials that labels use instead of their own in some languages, and keeps them loaded. If a font only lacks
/// single characters, its fallback fonts are used.
/// </summary>
public sealed class LocalisedFonts
{
    const string Channel = "Fonts";

    [Inject] readonly TesselAssetLoader tesselAssetLoader = null!;
    [Inject(Optional = true)] ConfigHandle<GameConfig>? gameConfigHandle = null;
    [Inject(Optional = true)] LangConfigHandle? langConfigHandle = null;

    /// <summary>Loaded fonts and materials by id, each with the reference that keeps its bundle open.</summary>
    readonly Dictionary<string, (Asset Asset, IDisposable Wrapper)> loadedAssets = [];
    readonly Dictionary<Font, Font> fontAssetOverrides = [];
    readonly Dictionary<string, Material> fontMaterialOverrides = [];
    Font? fallbackFontAsset;
    /// <summary>The material for the fallback font. Null for the font's own.</summary>
    Material? fallbackFontMaterial;
    int loadingCount;

    /// <summary>
    /// Loads the fonts at the start of the game: only those already on the device, since the start doesn't wait for downloads.
    /// </summary>
    public IEnumerator Initialise(string language) => LoadLocalisedFonts(language, downloadIfRequired: false);

    public IEnumerator ReinitialiseForSession(string language, ConfigHandle<GameConfig>? gameConfig, LangConfigHandle? langConfig)
    {
        gameConfigHandle = gameConfig;
        langConfigHandle = langConfig;
        return LoadLocalisedFonts(language, downloadIfRequired: true);
    }

    public IEnumerator LoadLocalisedFonts(string language, bool downloadIfRequired)
    {
        // Set because the same characters look different in Chinese and Japanese.
        Font.Language = language.Split('-', '_')[0];
        fontAssetOverrides.Clear();
        fontMaterialOverrides.Clear();
        fallbackFontAsset = null;
        fallbackFontMaterial = null;

        foreach (var settings in OverridesFor(language))
        {
            foreach (var replaced in settings.FontAssetOverrides)
                // A font is replaced only together with its materials.
                if (downloadIfRequired || GetAssets(replaced).All(IsAssetDownloaded)) LoadOverride(replaced);

            if (!downloadIfRequired
                && !(IsAssetDownloaded(settings.FallbackFontAsset) && IsAssetDownloaded(settings.FallbackMaterialAsset))) continue;
            LoadFontAsset(settings.FallbackFontAsset, font =>
            {
                fallbackFontAsset = font;
                LoadMaterial(settings.FallbackMaterialAsset, material => fallbackFontMaterial = material);
            });
        }

        // Failed loads reduce the count, too, so this wait always ends.
        while (loadingCount > 0)
            yield return null;
    }

    /// <summary>
    /// Loads a font's replacement, and then the materials that are made for it. When the font doesn't load, labels keep their own
    /// materials.
    /// </summary>
    void LoadOverride(LocalisedFontOverride replaced) =>
        LoadPair<Font>(replaced.OriginalFontAsset, replaced.OverrideFontAsset, (originalFont, font) =>
        {
            fontAssetOverrides[originalFont] = font;
            foreach (var look in replaced.MaterialOverrides)
                LoadPair<Material>(
                    look.OriginalMaterialAsset, look.OverrideMaterialAsset,
                    (original, material) => fontMaterialOverrides[original.Name] = material);
        });

    /// <summary>Returns the font overrides for a language. An override is skipped if one of its languages doesn't exist.</summary>
    IEnumerable<LanguageFontOverrideTemplate> OverridesFor(string language)
    {
        var row = Array.Find(
            (langConfigHandle ?? Config.LangConfigHandle).Data.languages, row => row.id == language || row.transifexId == language);
        return row is null ? [] : (gameConfigHandle ?? Config.GameConfigHandle).Data.LocalisationSettings.LanguageFontOverrides
            .Where(settings => !settings.Languages.Contains(null) && settings.Languages.Any(known => known.id == row.id));
    }

    static IEnumerable<VantorAsset?> GetAssets(LocalisedFontOverride replaced) =>
        [replaced.OriginalFontAsset, replaced.OverrideFontAsset,
            .. replaced.MaterialOverrides.SelectMany(
                static look => (VantorAsset?[])[look.OriginalMaterialAsset, look.OverrideMaterialAsset])];

    public bool IsAssetDownloaded(VantorAsset? asset) =>
        asset?.bundle is not { } bundle || tesselAssetLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true);

    // Loaded fonts and materials are kept until a new session doesn't need them. If a load fails, the error is logged, and the callback
    // isn't called.

    public void LoadFontAsset(VantorAsset? asset, Action<Font> callback) => Load(asset, callback);
    public void LoadMaterial(VantorAsset? asset, Action<Material> callback) => Load(asset, callback);

    void LoadPair<T>(VantorAsset? original, VantorAsset? replacement, Action<T, T> add) where T : Asset =>
        Load<T>(original, first => Load<T>(replacement, second => add(first, second)));

    void Load<T>(VantorAsset? asset, Action<T> callback) where T : Asset
    {
        if (asset is null) return;

        loadingCount++;
        tesselAssetLoader.LoadObjectAsync<T>(asset, result =>
        {
            loadingCount--;
            if (result.Object is { Object: { } loaded } wrapper)
            {
                // Only one reference is kept, however many sessions load the font.
                if (!loadedAssets.TryAdd(asset.id, (loaded, wrapper))) wrapper.Dispose();
                callback(loaded);
            }
            else
                Logger.ErrorCh(
                    Channel, ErrorCodes.UIFailedToLoadFontAsset,
                    $"Failed to load font asset {(typeof(T) == typeof(Material) ? "material " : "")}{asset.id}: {result.Error}");
        });
    }

    public Font? GetLocalisedFontAsset(Font? current) =>
        current != null && fontAssetOverrides.TryGetValue(current, out var replacement) ? replacement
        : fallbackFontAsset != null ? fallbackFontAsset
        : current;

    /// <param name="font">The text's original font. If it has an override of its own, the fallback font's material isn't used.</param>
    public Material? GetLocalisedFontMaterial(Material? current, Font? font) =>
        current != null && fontMaterialOverrides.TryGetValue(current.Name, out var replacement) ? replacement
        : current == null && font != null && fontAssetOverrides.ContainsKey(font) ? null
        : fallbackFontAsset != null ? fallbackFontMaterial
        : current;

    /// <summary>Returns all loaded fonts. Some of them may be meant for the previous language.</summary>
    public List<Font> GetLocalisedFonts() => [.. loadedAssets.Values.Select(static loaded => loaded.Asset).OfType<Font>()];
    public List<Material> GetLocalisedMaterials() => [.. loadedAssets.Values.Select(static loaded => loaded.Asset).OfType<Material>()];

    public List<VantorAsset> GetFontAssetsRequiredForLanguage(string language)
    {
        List<VantorAsset?> required = [];
        foreach (var settings in OverridesFor(language))
        {
            required.AddRange([settings.FallbackFontAsset, settings.FallbackMaterialAsset]);
            foreach (var font in settings.FontAssetOverrides)
                required.AddRange(
                    [font.OverrideFontAsset, .. font.MaterialOverrides.Select(static material => material.OverrideMaterialAsset)]);
        }
        return [.. required.OfType<VantorAsset>()];
    }

    /// <summary>Releases the fonts and materials that the next session's language doesn't need.</summary>
    public void ResetForRestart()
    {
        var required = GetFontAssetsRequiredForLanguage(Lang.Language).Select(static asset => asset.id).ToHashSet();
        foreach (var (id, (asset, wrapper)) in loadedAssets.Where(loaded => !required.Contains(loaded.Key)).ToArray())
        {
            Logger.LogCh(Channel, "Disposing Font: " + asset.Name + " as it is no longer required");
            wrapper.Dispose();
            loadedAssets.Remove(id);
        }
    }
}
