using System.Collections;
using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>
/// Tells labels which font and material stand in for their own in the current language, and keeps those loaded. Characters that a font
/// lacks come from its fallbacks; this is for languages that want another look.
/// </summary>
public sealed class LocalisedFonts
{
    const string Channel = "Fonts";
    const int LoadFailed = 2704;

    [Inject] readonly TesselAssetLoader tesselAssetLoader = null!;
    [Inject(Optional = true)] ConfigHandle<GameConfig>? gameConfigHandle = null;
    [Inject(Optional = true)] LangConfigHandle? langConfigHandle = null;

    readonly Dictionary<string, Asset> loadedAssets = [];
    readonly Dictionary<Font, Font> fontAssetOverrides = [];
    readonly Dictionary<string, Material> fontMaterialOverrides = [];
    Font? fallbackFontAsset;
    Material? fallbackFontMaterial;
    int loadingCount;

    public IEnumerator Initialise(string language) => LoadLocalisedFonts(language);

    public IEnumerator ReinitialiseForSession(string language, ConfigHandle<GameConfig>? gameConfig, LangConfigHandle? langConfig)
    {
        (gameConfigHandle, langConfigHandle) = (gameConfig, langConfig);
        return LoadLocalisedFonts(language);
    }

    public IEnumerator LoadLocalisedFonts(string language)
    {
        fontAssetOverrides.Clear();
        fontMaterialOverrides.Clear();
        fallbackFontAsset = null;
        fallbackFontMaterial = null;
        foreach (var settings in OverridesFor(language))
        {
            foreach (var replaced in settings.FontAssetOverrides)
                LoadPair<Font>(
                    replaced.OriginalFontAsset, replaced.OverrideFontAsset, (original, font) => fontAssetOverrides[original] = font);
            foreach (var replaced in settings.FontAssetOverrides.SelectMany(static font => font.MaterialOverrides))
                LoadPair<Material>(
                    replaced.OriginalMaterialAsset, replaced.OverrideMaterialAsset,
                    (original, material) => fontMaterialOverrides[original.Name] = material);
            Load<Font>(settings.FallbackFontAsset, font => fallbackFontAsset = font);
            Load<Material>(settings.FallbackMaterialAsset, material => fallbackFontMaterial = material);
        }
        // Loads that fail are counted too.
        while (loadingCount > 0)
            yield return null;
    }

    /// <summary>A record with a language that isn't there is left out whole.</summary>
    IEnumerable<LanguageFontOverrideTemplate> OverridesFor(string language)
    {
        var row = Array.Find(langConfigHandle?.Data.languages ?? [], row => row.id == language || row.transifexId == language);
        return row is null ? [] : gameConfigHandle?.Data.LocalisationSettings.LanguageFontOverrides.Where(settings =>
            !settings.Languages.Contains(null) && settings.Languages.Any(known => known.id == row.id)) ?? [];
    }

    void LoadPair<T>(VantorAsset? original, VantorAsset? replacement, Action<T, T> add) where T : Asset =>
        Load<T>(original, first => Load<T>(replacement, second => add(first, second)));

    void Load<T>(VantorAsset? asset, Action<T> callback) where T : Asset
    {
        if (asset is null) return;
        loadingCount++;
        tesselAssetLoader.LoadObjectAsync<T>(asset, result =>
        {
            loadingCount--;
            if (result.Object?.Object is { } loaded)
            {
                loadedAssets[asset.id] = loaded;
                callback(loaded);
            }
            else
                Logger.ErrorCh(Channel, LoadFailed, "Failed to load font asset " + asset.id + ": " + result.Error);
        });
    }

    public Font? GetLocalisedFontAsset(Font? current) =>
        current != null && fontAssetOverrides.TryGetValue(current, out var replacement) ? replacement
        : fallbackFontAsset != null ? fallbackFontAsset : current;

    public Material? GetLocalisedFontMaterial(Material? current) =>
        current != null && fontMaterialOverrides.TryGetValue(current.Name, out var replacement) ? replacement
        : fallbackFontMaterial != null ? fallbackFontMaterial : current;

    /// <summary>All that are loaded, for this language and perhaps for the last one.</summary>
    public List<Font> GetLocalisedFonts() => [.. loadedAssets.Values.OfType<Font>()];
    public List<Material> GetLocalisedMaterials() => [.. loadedAssets.Values.OfType<Material>()];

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

    /// <summary>Lets go of what the next session's language doesn't need.</summary>
    public void ResetForRestart()
    {
        var required = GetFontAssetsRequiredForLanguage(Lang.Language).Select(static asset => asset.id).ToHashSet();
        foreach (var (id, asset) in loadedAssets.Where(loaded => !required.Contains(loaded.Key)).ToArray())
        {
            Logger.LogCh(Channel, "Disposing Font: " + asset.Name + " as it is no longer required");
            loadedAssets.Remove(id);
        }
    }
}
