/*
 * Holds the data for choosing fonts: lists of fallback font names for different operating systems,
 * and records that replace fonts and materials for certain languages. The replacements are nested.
 * A LanguageFontOverrideTemplate names its languages, each of its LocalisedFontOverride entries
 * pairs an original font with its substitute, and the material pairs hang below that font pair.
 */
namespace Kestrine.Model.Languages;

[Database]
public partial class FontFallbackConfig : TesselDatabase
{
    [F(1000)] public string version;
    [F(1001)] public FontConfig? fontConfig;
}

[Record]
public partial class FontConfig : TesselItem
{
    [F(1), Unread] public partial VantorAsset[] fonts { get; set; }
    [F(2)] public string[] preferredFallbackFontsMacOS;
    [F(3)] public string[] preferredFallbackFontsWindows;
    [F(4)] public string[] preferredFallbackFontsAndroid;
    [F(5), Unread] public string[] preferredFallbackFontsiOS;
}

[Record]
public partial class FontSettings : TesselItem
{
    [F(1), Unread] public partial VantorAsset[] TmpFontShaders { get; set; }
}

[Record]
public partial class FontBundleDefinition : TesselItem
{
    [F(1), Unread] public partial VantorAsset? FontAsset { get; set; }
    [F(2)] public partial VantorAsset[] Materials { get; set; }
}

[Record]
public partial class LanguageFontOverrideTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// The languages that share this one set of overrides, as references to LanguageConfig rows
    /// rather than as language codes.
    /// </summary>
    [F(3)] public partial LanguageConfig[] Languages { get; set; }
    [F(4)] public partial VantorAsset? FallbackFontAsset { get; set; }
    [F(5)] public partial VantorAsset? FallbackMaterialAsset { get; set; }
    [F(6)] public LocalisedFontOverride[] FontAssetOverrides;
}

[Record]
public partial class LocalisedFontOverride : TesselItem
{
    [F(1)] public partial VantorAsset? OriginalFontAsset { get; set; }
    [F(2)] public partial VantorAsset? OverrideFontAsset { get; set; }
    /// <summary>
    /// Belongs to this font pair, so the same material can have another substitute under another
    /// font.
    /// </summary>
    [F(3)] public LocalisedFontMaterialOverride[] MaterialOverrides;
}

[Record]
public partial class LocalisedFontMaterialOverride : TesselItem
{
    [F(1)] public partial VantorAsset? OriginalMaterialAsset { get; set; }
    [F(2)] public partial VantorAsset? OverrideMaterialAsset { get; set; }
}
