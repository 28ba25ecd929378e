namespace Kestrine.Game.Delivery.Bundles;

/// <summary>For the tools of those who make the game: where bundles come from in place of what the catalogue says.</summary>
public static class AssetBundleOverrides
{
    /// <summary>Without bundles, everything is loaded from what was shipped.</summary>
    public static Func<bool>? AssetBundlesEnabled { get; set; }
    /// <summary>A folder or an address with all bundles. An empty text changes nothing.</summary>
    public static Func<string>? AssetBundleLocation { get; set; }
    public static Func<Platform>? RuntimePlatformOverride { get; set; }
    /// <summary>All bundles lie beside the game's own files.</summary>
    public static Func<bool>? IsLocalBundleOverride { get; set; }
    /// <summary>Seconds that each download waits first, as on a slow line.</summary>
    public static Func<float>? ExtraTimeDelay { get; set; }
}
